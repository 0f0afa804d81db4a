// printf for formats that come from a file. The values carry their types, so a format that does not fit them
// gives a poor text and nothing worse. Any thread may use it.
//
//     formatText("%s reached level %d", nickname, level)
//     formatText("%2$d: %1$s", nickname, level)            for a language that needs another order
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

// One value for a format: a number, an enum or a text, which it only looks at.
struct FormatArgument {
    template <std::signed_integral T>
    FormatArgument(T number) : value(std::int64_t{number}), wide(sizeof(T) > 4) {}
    template <std::unsigned_integral T> FormatArgument(T number) : value(std::uint64_t{number}) {}
    template <std::floating_point T> FormatArgument(T number) : value(static_cast<double>(number)) {}
    template <class T>
    requires std::is_enum_v<T> FormatArgument(T name)
        : FormatArgument(static_cast<std::underlying_type_t<T>>(name)) {}

    FormatArgument(const char* text) : value(std::string_view(text ? text : "")) {}
    template <class T>
    requires std::is_class_v<T> && std::convertible_to<const T&, std::string_view>
    FormatArgument(const T& text) : value(std::string_view(text)) {}

    std::variant<std::int64_t, std::uint64_t, double, std::string_view> value;
    bool wide = false; // "%u" and "%x" show a negative number in 64 bits, not in 32
};

// The value decides how large a number is, so "%d" does for all of them. A placeholder without a value stays
// empty; one that printf does not know, "%n" too, stays as it is. The text is cut at 100 KB.
std::string formatArguments(std::string_view format, std::span<const FormatArgument> arguments);

template <class... Values> std::string formatText(std::string_view format, const Values&... values) {
    return formatArguments(format, std::array<FormatArgument, sizeof...(Values)>{FormatArgument(values)...});
}

// What a format asks for, a letter for each value in order: 'd' a whole number, 'f' a real one, 's' a text,
// '?' a value that it skips or uses in two ways.
std::string formatSignature(std::string_view format);
