#include "engine/notifications.h"

#include <algorithm>

struct Observer::Entry {
    const Object* owner;
    const Observer* observer;
    Callback<const Payload&> call;
};

static std::uint64_t nextAge = 0;
static std::size_t observers = 0;

std::size_t Observer::count() { return observers; }

std::map<std::uint64_t, Observer::Entry>& Observer::entriesFor(const std::string& name) {
    static auto& all =
        *new std::map<std::string, std::map<std::uint64_t, Entry>>; // outlives those in statics
    return all[name];
}

void post(const std::string& name, const Payload& payload) {
    auto& entries = Observer::entriesFor(name);
    const std::uint64_t end = nextAge;
    for (auto next = entries.begin(); next != entries.end() && next->first < end;) {
        const std::uint64_t age = next->first;
        next->second.call(payload);
        next = entries.upper_bound(age); // not ++next: the call may have ended any observation, its own too
    }
}

Observer::Observer(const std::string& name, const Object* owner, Callback<const Payload&> call)
    : entries(entriesFor(name)) {
    const auto first =
        std::ranges::find(entries, owner, [](const auto& entry) { return entry.second.owner; });
    age = first == entries.end() ? nextAge++ : first->first;
    entries.insert_or_assign(age, Entry{owner, this, call});
    ++observers;
}

Observer::~Observer() {
    --observers;
    const auto mine = entries.find(age);
    if (mine != entries.end() && mine->second.observer == this) entries.erase(mine);
}
