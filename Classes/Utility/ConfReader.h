// What every table is read with. A record lists its fields once, and that gives both its members and their
// reading, in this order:
//
//     struct PartnerConf_t {
//         CONF_FIELDS((i32, ID, required),                 // without it the load fails
//                     (i32, ARENAID, 7),                   // a default other than zero or empty
//                     (Str<31>, name),                     // a std::string, cut to 31 bytes
//                     (Point, start, optional, "startX"))  // the attribute has another name than the member
//     };
//
// The first word says how the attribute is written, and with that what the member is:
//
//     i32, u16, u64 ...  a whole number; what is none is 0       bool         a number that is not 0
//     f32                a real number                           WholeFloat   a whole number, kept as f32
//     Str<N>             a text of at most N bytes               T[N]         a list, as a std::array
//     Point, Size, Rect  two or four real numbers                IntList<N>   a list, as a std::vector<i32>
//     Parsed<function>   what the function makes of the text     CommaList<N> N whole numbers between commas
//     Elements<Record>   no attribute, but the child elements of that name, as a std::vector<Record>
//
// A table keeps its records in a RecordMap, which says what a repeated id does, and loads with loadTable().
#pragma once

#include "Utility/byte_array.h"
#include "engine/each.h"
#include "engine/geometry.h"

#include <array>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#define CONF_FIELDS(...)                                                                                     \
    static constexpr Conf::Presence optional = Conf::optional, required = Conf::required;                    \
    EACH(CONF_EACH, CONF_MEMBER, __VA_ARGS__)                                                                \
    bool readFields(const auto& element) { return true EACH(CONF_EACH, CONF_READ, __VA_ARGS__); }

// For a record that has CONF_FIELDS too: the members of its base class that its element fills, read first.
#define CONF_BASE_FIELDS(...)                                                                                \
    bool readBaseFields(const auto& element) {                                                               \
        EACH(CONF_EACH, CONF_RESET, __VA_ARGS__)                                                             \
        return true EACH(CONF_EACH, CONF_READ, __VA_ARGS__);                                                 \
    }

#define CONF_EACH(macro, ...) __VA_OPT__(macro __VA_ARGS__)
#define CONF_MEMBER(Form, ...) Conf::Value<Form> CONF_RESET(Form, __VA_ARGS__)
#define CONF_RESET(Form, name, ...) name = Conf::initial<Conf::Value<Form>>(__VA_ARGS__);
#define CONF_READ(Form, name, ...)                                                                           \
    and element.template field<Form>(name, Conf::attribute(#name __VA_OPT__(, ) __VA_ARGS__))

struct WholeFloat;
template <std::size_t N> struct IntList;
template <std::size_t N> struct CommaList;
template <auto function> struct Parsed;
template <class Record> struct Elements;

namespace Conf {

std::int64_t parseInteger(const char* text);
float parseFloat(const char* text);
std::string parseText(std::string_view text, std::size_t capacity); // says so when it has to cut it

// At most `capacity` numbers. Whatever is no digit separates them, so only the first can be negative.
std::vector<i32> parseIntList(const char* text, std::size_t capacity);

// Whatever is neither digit nor minus separates. Slots without a number stay; answers how many had one.
std::size_t parseFloatList(const char* text, std::span<float> slots);

// Empty pieces are skipped, and slots without a piece stay.
void parseCommaList(const char* text, std::span<i32> slots);

// How each form is read; the type that parse() answers is the member's.
template <class Form> struct Syntax {
    static_assert(std::is_arithmetic_v<Form>);
    static Form parse(const char* text) {
        if constexpr (std::is_floating_point_v<Form>) return parseFloat(text);
        else return static_cast<Form>(parseInteger(text));
    }
};
template <> struct Syntax<WholeFloat> {
    static float parse(const char* text) { return static_cast<float>(parseInteger(text)); }
};
template <u32 N> struct Syntax<Str<N>> {
    static std::string parse(const char* text) { return parseText(text, N); }
};
template <class T, std::size_t N> struct Syntax<T[N]> {
    static std::array<T, N> parse(const char* text) {
        std::array<T, N> slots{};
        if constexpr (std::is_floating_point_v<T>) parseFloatList(text, slots);
        else std::ranges::copy(parseIntList(text, N), slots.begin());
        return slots;
    }
};
template <> struct Syntax<Point> { static Point parse(const char* text); };
template <> struct Syntax<Size> { static Size parse(const char* text); };
template <> struct Syntax<Rect> { static Rect parse(const char* text); };
template <std::size_t N> struct Syntax<IntList<N>> {
    static std::vector<i32> parse(const char* text) { return parseIntList(text, N); }
};
template <std::size_t N> struct Syntax<CommaList<N>> {
    static std::array<i32, N> parse(const char* text) {
        std::array<i32, N> slots{};
        parseCommaList(text, slots);
        return slots;
    }
};
template <auto function> struct Syntax<Parsed<function>> {
    static auto parse(const char* text) { return function(text); }
};
template <class Record> struct Syntax<Elements<Record>> {
    static constexpr bool fromChildren = true;
    static std::vector<Record> parse(const char*); // only names the type
};

template <class Form> using Value = decltype(Syntax<Form>::parse(""));

// What CONF_FIELDS makes of the words after a member's name.
enum Presence { optional, required };
struct Attribute {
    const char* name;
    bool isRequired;
};

template <class Rule = Presence>
constexpr Attribute attribute(const char* member, Rule rule = optional, const char* name = nullptr) {
    if constexpr (std::is_same_v<Rule, Presence>) return {name ? name : member, rule == required};
    else return {name ? name : member, false};
}

template <class T, class Rule = Presence> constexpr T initial(Rule rule = optional, const char* = nullptr) {
    if constexpr (std::is_same_v<Rule, Presence>) return T{};
    else return T(rule);
}

} // namespace Conf

// What a record does whose id is in the table already.
enum class OnRepeat { keepFirst, replace, fail };

// Records by id, in the order of their ids. They stay where they are while others are added.
template <class Key, class Record, OnRepeat policy = OnRepeat::keepFirst> class RecordMap {
public:
    // False when the load is to fail.
    bool add(Key key, Record&& record) {
        if constexpr (policy == OnRepeat::replace) {
            records.insert_or_assign(key, std::move(record));
            return true;
        } else {
            return records.try_emplace(key, std::move(record)).second || policy == OnRepeat::keepFirst;
        }
    }

    bool add(Key key, const Record& record) { return add(key, Record(record)); }

    // Null when there is none.
    const Record* find(Key key) const { return at(records.find(key)); }
    const Record* after(Key key) const { return at(records.upper_bound(key)); }
    Record* edit(Key key) { return const_cast<Record*>(find(key)); }

    auto begin() const { return records.begin(); }
    auto end() const { return records.end(); }
    std::size_t size() const { return records.size(); }
    bool empty() const { return records.empty(); }
    void clear() { records.clear(); }

private:
    const Record* at(auto place) const { return place == records.end() ? nullptr : &place->second; }

    std::map<Key, Record> records;
};

struct _xmlNode;

// One element of a document, good while the document is. What answers false has logged the attribute that was
// missing; what had been read by then stays.
class ConfReader {
public:
    explicit ConfReader(const _xmlNode* node) : node(node) {}

    bool is(const char* name) const;
    std::vector<ConfReader> children(const char* name = nullptr) const; // the elements, or those of one name
    std::string content() const;                                        // the text between its tags
    const char* find(const char* attribute) const;                      // null when it is absent

    // Single attributes, for what does not go into a member of its own.
    template <class Form>
    Conf::Value<Form> get(const char* attribute, Conf::Value<Form> fallback = {}) const {
        field<Form>(fallback, {attribute, false});
        return fallback;
    }
    template <class Form> bool require(const char* attribute, Conf::Value<Form>& value) const {
        return field<Form>(value, {attribute, true});
    }

    template <class Record> bool read(Record& record) const {
        if constexpr (requires { record.readBaseFields(*this); })
            if (!record.readBaseFields(*this)) return false;
        return record.readFields(*this);
    }

    // Appends a record for each child of that name, up to the first that fails.
    template <class Record> bool readList(const char* name, std::vector<Record>& list) const {
        for (ConfReader child : children(name)) {
            Record record;
            if (!child.read(record)) return false;
            list.push_back(std::move(record));
        }
        return true;
    }

    // The same into a map, each under its member `id`.
    template <class Key, class Record, OnRepeat policy>
    bool readMap(const char* name, RecordMap<Key, Record, policy>& map, auto id) const {
        for (ConfReader child : children(name)) {
            Record record;
            if (!child.read(record)) return false;
            if (!map.add(record.*id, std::move(record))) return false;
        }
        return true;
    }

    // Appends one required attribute of each child of that name, up to the first that lacks it.
    template <class Form>
    bool collect(const char* name, const char* attribute, std::vector<Conf::Value<Form>>& list) const {
        for (ConfReader child : children(name)) {
            Conf::Value<Form> value{};
            if (!child.require<Form>(attribute, value)) return false;
            list.push_back(std::move(value));
        }
        return true;
    }

    template <class Form> bool field(Conf::Value<Form>& value, Conf::Attribute attribute) const {
        if constexpr (requires { Conf::Syntax<Form>::fromChildren; }) {
            return readList(attribute.name, value);
        } else {
            const char* text = find(attribute.name);
            if (text) value = Conf::Syntax<Form>::parse(text);
            else if (attribute.isRequired) logMissing(attribute.name);
            return text || !attribute.isRequired;
        }
    }

private:
    static void logMissing(const char* attribute);

    const _xmlNode* node;
};

// What a table logs when its file gives no document, and when that has no root element.
struct TableMessages {
    const char* unreadable;
    const char* rootless = nullptr; // null for the common text, which names the path
};

// Looks for a file in the search paths and hands its root element to `visitor`, which says whether all is
// well.
bool loadTable(const std::string& path,
               bool scrambled,
               TableMessages messages,
               const std::function<bool(ConfReader root)>& visitor);
