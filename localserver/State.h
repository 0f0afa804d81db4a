// What a feature keeps for each role, or for the whole world, declared in the feature's own file:
//
//     RECORD(Farm, (u32, open_plots), (List<Plot>, plots))
//     const RoleState<Farm> farmOf("farm", {.open_plots = 2});
//
//     ++farmOf(role).open_plots;
//
// It is saved under its name by the rules at the top of Role.h, and begins as the value given, also in a role
// that is older than the feature. A role's state is put back with the role when a rule refuses. One that
// other files or tests need stands in a header, as `inline const`.
#pragma once

#include "localserver/Packing.h"
#include "localserver/World.h"

namespace Server {

// All that the save file needs to know of a state.
class StateKind {
public:
    static const StateKind* named(const std::string& name); // null: no feature keeps it

    virtual Bytes pack(std::any& state) const = 0;
    virtual std::any unpack(Unpacker& unpacker, const Bytes& bytes, const std::string& place) const = 0;

protected:
    explicit StateKind(std::string name);
    ~StateKind() = default;

    const std::string name;
};

template <class Owner, class T> class State final : StateKind {
public:
    explicit State(std::string name, T first = {}) : StateKind(std::move(name)), first(std::move(first)) {}

    T& operator()(Owner& owner) const {
        return std::any_cast<T&>(owner.states.byName.try_emplace(name, first).first->second);
    }

    const T& operator()(const Owner& owner) const {
        const auto found = owner.states.byName.find(name);
        return found == owner.states.byName.end() ? first : std::any_cast<const T&>(found->second);
    }

private:
    Bytes pack(std::any& state) const override { return Server::pack(std::any_cast<T&>(state)); }

    std::any unpack(Unpacker& unpacker, const Bytes& bytes, const std::string& place) const override {
        T state = first;
        unpacker.unpack(bytes, state, place);
        return state;
    }

    const T first;
};

template <class T> using RoleState = State<Role, T>;
template <class T> using WorldState = State<World, T>;

} // namespace Server
