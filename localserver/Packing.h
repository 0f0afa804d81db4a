// How values lie in the save file. A record is a list of named fields, a list of records a list of those; all
// else lies as it would travel.
#pragma once

#include "Utility/byte_array.h"
#include "localserver/Lists.h"

#include <optional>
#include <set>

namespace Server {

struct States;

using Bytes = std::vector<u8>;
RECORD(PackedField, (Str<>, name), (Bytes, value))

template <class T>
concept RecordList = requires(T list) {
    list.clear();
    requires Cmessage<typename T::value_type>;
};

Bytes pack(States& states);

template <class T> Bytes pack(T& value) {
    if constexpr (Cmessage<T>) {
        List<PackedField> fields;
        const auto add = [&](const char* name, auto& member) {
            fields.push_back({name, pack(member)});
            return true;
        };
        value.fields(add);
        return encoded(fields);
    } else if constexpr (RecordList<T>) {
        List<Bytes> records;
        for (auto& record : value) records.push_back(pack(record));
        return encoded(records);
    } else {
        return encoded(value);
    }
}

// A field that the bytes lack keeps the value that it has. A `place` is a path of names: "roles.fight.dial".
class Unpacker {
public:
    struct Unreadable {
        std::string place;
    };

    std::set<std::string> unknownPlaces; // skipped

    void unpack(const Bytes& bytes, States& states, const std::string& place);

    static std::optional<Bytes> take(List<PackedField>& fields, std::string_view name);

    template <class T> void unpack(const Bytes& bytes, T& value, const std::string& place) {
        if constexpr (Cmessage<T>) {
            auto fields = read<List<PackedField>>(bytes, place);
            const auto fill = [&](std::string_view name, auto& member) {
                if (const auto found = take(fields, name)) unpack(*found, member, below(place, name));
                return true;
            };
            value.fields(fill);
            for (const PackedField& left : fields) unknownPlaces.insert(below(place, left.name));
        } else if constexpr (RecordList<T>) {
            value.clear();
            for (const Bytes& record : read<List<Bytes>>(bytes, place))
                unpack(record, value.emplace_back(), place);
        } else {
            value = read<T>(bytes, place);
        }
    }

private:
    template <class T> static T read(const Bytes& bytes, const std::string& place) {
        T value{};
        if (!decode(bytes, value)) throw Unreadable{place};
        return value;
    }

    static std::string below(const std::string& place, std::string_view name);
};

} // namespace Server
