// Finding things in the plain lists that the server keeps, where a map could not be saved or sent.
#pragma once

#include <algorithm>
#include <functional>

namespace Server {

// The first record whose member has this value, or null.
template <class Records, class Value, class Member>
auto* findBy(Records& records, Member member, const Value& value) {
    const auto found = std::ranges::find_if(
        records, [&](const auto& record) { return std::invoke(member, record) == value; });
    return found == records.end() ? nullptr : &*found;
}

template <class Records, class Value, class Member>
void eraseBy(Records& records, Member member, Value value) {
    std::erase_if(records, [&](const auto& record) { return std::invoke(member, record) == value; });
}

template <class Values, class Value> bool contains(const Values& values, const Value& value) {
    return std::ranges::find(values, value) != std::ranges::end(values);
}

// Appends, and forgets the oldest beyond so many.
template <class Records>
void appendAtMost(Records& records, typename Records::value_type record, std::size_t most) {
    records.push_back(std::move(record));
    if (records.size() > most) records.erase(records.begin());
}

} // namespace Server
