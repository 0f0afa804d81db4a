#include "localserver/SaveFile.h"

#include "Network/Frame.h"
#include "engine/files.h"
#include "engine/log.h"
#include "localserver/Lists.h"

#include <filesystem>

namespace Server {

namespace {

constexpr std::string_view signature = "localserver 1";

using Bytes = List<u8>;
RECORD(Field, (Str<>, name), (Bytes, value))
RECORD(Envelope, (Text<16>, signature), (u32, sum), (Bytes, content))

template <class T>
concept RecordList = requires(T list) {
    list.clear();
    requires Cmessage<typename T::value_type>;
};

// A record becomes a list of fields, a list of records a list of those; all else lies as it would travel.
template <class T> Bytes pack(T& value) {
    if constexpr (Cmessage<T>) {
        List<Field> fields;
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

template <class T> bool unpack(const Bytes& bytes, T& value) {
    if constexpr (Cmessage<T>) {
        List<Field> fields;
        const auto fill = [&](std::string_view name, auto& member) {
            const Field* const field = findBy(fields, &Field::name, name);
            return !field || unpack(field->value, member);
        };
        return decode(bytes, fields) && value.fields(fill);
    } else if constexpr (RecordList<T>) {
        List<Bytes> records;
        value.clear();
        const auto add = [&](const Bytes& record) { return unpack(record, value.emplace_back()); };
        return decode(bytes, records) && std::ranges::all_of(records, add);
    } else {
        return decode(bytes, value);
    }
}

} // namespace

void SaveFile::load(SavedWorld& world) {
    if (path.empty() || !std::filesystem::exists(path)) return;
    written = Files::readPath(path).value_or("");

    Envelope file;
    if (!decode(Bytes(written.begin(), written.end()), file) || file.signature != signature ||
        file.sum != calc_sum(0, file.content) || !unpack(file.content, world))
        throw std::runtime_error(path + " cannot be read as a save file; move it away to begin anew");
}

bool SaveFile::save(SavedWorld& world) {
    if (path.empty()) return true;
    Envelope file = {.signature = signature, .content = pack(world)};
    file.sum = calc_sum(0, file.content);

    const Bytes bytes = encoded(file);
    std::string latest(bytes.begin(), bytes.end());
    if (latest == written) return true;
    if (!Files::writeSafely(path, latest, true)) {
        logLine("localserver: cannot write %s", path.c_str());
        return false;
    }
    written = std::move(latest);
    return true;
}

} // namespace Server
