// The one value type for JSON and the fields of a query: nothing, a truth value, a number, a text, a list or
// a map. Every value can be read as any kind, and what is missing is nothing, so an answer needs no checking:
//
//     answer["inform"]["cnt"].intValue()     0 when there is no such thing; 7 for the number and for "7"
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

class QzString {
public:
    enum class ValueType { text, boolean, integer, unsignedInteger, single, real, nothing, list, map };

    struct Entry;
    using List = std::vector<QzString>;
    using Map = std::vector<Entry>; // in order of insertion

    QzString();
    QzString(std::string text);
    QzString(const char* text);
    QzString(bool truth);
    QzString(std::int64_t number);
    QzString(std::uint64_t number);
    template <std::signed_integral T> QzString(T number);
    template <std::unsigned_integral T> QzString(T number);
    QzString(float number);
    QzString(double number);
    QzString(List elements);
    QzString(Map entries); // whose keys differ

    ValueType getValueType() const { return static_cast<ValueType>(value.index()); }
    bool isNothing() const { return getValueType() == ValueType::nothing; }

    std::string text() const; // "true", "-3", "1.500000"; empty for nothing, lists and maps
    std::int64_t int64Value() const;
    std::int32_t intValue() const { return static_cast<std::int32_t>(int64Value()); }
    std::uint32_t uintValue() const { return static_cast<std::uint32_t>(int64Value()); }
    double doubleValue() const;
    bool boolValue() const; // false for nothing, zero, "", "0" and "false"

    const List& elements() const;  // none unless it is a list
    void append(QzString element); // what is no list becomes one

    const Map& entries() const; // none unless it is a map
    const QzString& operator[](std::string_view key) const;
    bool has(std::string_view key) const { return !(*this)[key].isNothing(); }
    void set(std::string_view key,
             QzString member); // a known key keeps its place; what is no map becomes one

    bool operator==(const QzString& other) const;

private:
    // In the order of ValueType.
    std::variant<std::string, bool, std::int64_t, std::uint64_t, float, double, std::monostate, List, Map>
        value;
};

struct QzString::Entry {
    std::string key;
    QzString value;

    bool operator==(const Entry&) const = default;
};

// Here, where an Entry is known whole.
template <std::signed_integral T> QzString::QzString(T number) : QzString(std::int64_t{number}) {}
template <std::unsigned_integral T> QzString::QzString(T number) : QzString(std::uint64_t{number}) {}
