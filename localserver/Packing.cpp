/*
 * Turns named states into one encoded list of names and values, and back; the StateKind found by
 * name handles the value, and a name without a kind is noted with its path.
 */
#include "localserver/Packing.h"

#include "localserver/State.h"

namespace Server {

Bytes pack(States& states) {
    List<PackedField> fields;
    // Each name has to belong to a kind, or there is nothing to call pack() on.
    for (auto& [name, state] : states.byName) fields.push_back({name, StateKind::named(name)->pack(state)});
    return encoded(fields);
}

void Unpacker::unpack(const Bytes& bytes, States& states, const std::string& place) {
    for (const PackedField& field : read<List<PackedField>>(bytes, place)) {
        if (const StateKind* const kind = StateKind::named(field.name))
            states.byName[field.name] = kind->unpack(*this, field.value, below(place, field.name));
        else unknownPlaces.insert(below(place, field.name));
    }
}

// Moves the value out and erases its field, so what remains in the list is what nobody took.
std::optional<Bytes> Unpacker::take(List<PackedField>& fields, std::string_view name) {
    const auto found =
        std::ranges::find_if(fields, [&](const PackedField& field) { return field.name == name; });
    if (found == fields.end()) return {};
    Bytes value = std::move(found->value);
    fields.erase(found);
    return value;
}

// Place a and name b give a.b; an empty place gives just b.
std::string Unpacker::below(const std::string& place, std::string_view name) {
    return (place.empty() ? "" : place + ".") + std::string(name);
}

} // namespace Server
