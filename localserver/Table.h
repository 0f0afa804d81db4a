// The accounts, roles or guilds, by their ids. Everybody may look; to change one, ask for it with edit(). So
// the store knows what a request has touched, and a rule that forgets to ask does not compile.
#pragma once

#include <cstdint>
#include <map>
#include <ranges>
#include <set>

namespace Server {

template <class Row> class Table {
public:
    using Id = std::uint32_t;

    auto begin() const { return std::views::values(rows).begin(); }
    auto end() const { return std::views::values(rows).end(); }
    std::size_t size() const { return rows.size(); }
    Id nextId(Id first) const { return rows.empty() ? first : rows.rbegin()->first + 1; }

    const Row* find(Id id) const {
        const auto found = rows.find(id);
        return found == rows.end() ? nullptr : &found->second;
    }

    Row& edit(Id id) { // throws when there is none
        Row& row = rows.at(id);
        edited.insert(id);
        return row;
    }

    Row& add(Id id, Row row = {}) {
        edited.insert(id);
        return rows.insert_or_assign(id, std::move(row)).first->second;
    }

    void remove(Id id) {
        edited.insert(id);
        rows.erase(id);
    }

    void renumber(Id id, Id newId) { // the row stays where it is in memory
        edited.insert({id, newId});
        auto moved = rows.extract(id);
        moved.key() = newId;
        rows.insert(std::move(moved));
    }

    std::set<Id> edited; // since the store last wrote; also those that are gone

private:
    std::map<Id, Row> rows;
};

} // namespace Server
