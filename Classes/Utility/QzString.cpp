#include "Utility/QzString.h"

#include <algorithm>
#include <cstdlib>

QzString::QzString() : value(std::monostate{}) {}
QzString::QzString(std::string text) : value(std::move(text)) {}
QzString::QzString(const char* text) : value(std::string(text ? text : "")) {}
QzString::QzString(bool truth) : value(truth) {}
QzString::QzString(std::int64_t number) : value(number) {}
QzString::QzString(std::uint64_t number) : value(number) {}
QzString::QzString(float number) : value(number) {}
QzString::QzString(double number) : value(number) {}
QzString::QzString(List elements) : value(std::move(elements)) {}
QzString::QzString(Map entries) : value(std::move(entries)) {}

std::string QzString::text() const {
    const auto write = []<class T>(const T& held) -> std::string {
        if constexpr (std::same_as<T, std::string>) return held;
        else if constexpr (std::same_as<T, bool>) return held ? "true" : "false";
        else if constexpr (std::is_arithmetic_v<T>) return std::to_string(held);
        else return {};
    };
    return std::visit(write, value);
}

std::int64_t QzString::int64Value() const {
    const auto read = [&]<class T>(const T& held) -> std::int64_t {
        if constexpr (std::integral<T>) return static_cast<std::int64_t>(held);
        else return std::strtoll(text().c_str(), nullptr, 10); // which also bounds a huge real number
    };
    return std::visit(read, value);
}

double QzString::doubleValue() const {
    const auto read = [&]<class T>(const T& held) -> double {
        if constexpr (std::is_arithmetic_v<T>) return static_cast<double>(held);
        else return std::strtod(text().c_str(), nullptr);
    };
    return std::visit(read, value);
}

bool QzString::boolValue() const {
    const auto* words = std::get_if<std::string>(&value);
    return words ? !words->empty() && *words != "0" && *words != "false" : doubleValue() != 0;
}

const QzString::List& QzString::elements() const {
    static const List none;
    const auto* list = std::get_if<List>(&value);
    return list ? *list : none;
}

void QzString::append(QzString element) {
    if (getValueType() != ValueType::list) value = List{};
    std::get<List>(value).push_back(std::move(element));
}

const QzString::Map& QzString::entries() const {
    static const Map none;
    const auto* map = std::get_if<Map>(&value);
    return map ? *map : none;
}

const QzString& QzString::operator[](std::string_view key) const {
    static const QzString nothing;
    const auto found = std::ranges::find(entries(), key, &Entry::key);
    return found != entries().end() ? found->value : nothing;
}

void QzString::set(std::string_view key, QzString member) {
    if (getValueType() != ValueType::map) value = Map{};
    Map& map = std::get<Map>(value);
    const auto found = std::ranges::find(map, key, &Entry::key);
    if (found != map.end()) found->value = std::move(member);
    else map.push_back({std::string(key), std::move(member)});
}

bool QzString::operator==(const QzString& other) const { return value == other.value; }
