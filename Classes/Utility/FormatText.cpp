#include "Utility/FormatText.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <optional>

namespace {

constexpr std::size_t longestText = 102'399;
constexpr int largestCount = 2048; // of a width, a precision or a position

bool isOneOf(char letter, std::string_view letters) { return letters.find(letter) != letters.npos; }

struct Placeholder {
    std::size_t argument = 0;
    std::string flags;
    int width = 0;
    int precision = -1;
    char conversion = 0;

    char kind() const { return conversion == 's' ? 's' : isOneOf(conversion, "diuoxXc") ? 'd' : 'f'; }
};

int takeCount(std::string_view& rest) {
    int count = 0;
    for (; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; rest.remove_prefix(1)) {
        count = std::min(count * 10 + (rest[0] - '0'), largestCount);
    }
    return count;
}

std::string_view takeAny(std::string_view& rest, std::string_view letters) {
    const std::string_view taken = rest.substr(0, rest.find_first_not_of(letters));
    rest.remove_prefix(taken.size());
    return taken;
}

// Reads what follows a percent sign, and moves on only if it is a placeholder.
std::optional<Placeholder> takePlaceholder(std::string_view& format, std::size_t& nextArgument) {
    Placeholder placeholder;
    std::string_view rest = format;
    const int position = takeCount(rest);
    const bool numbered = position > 0 && rest.starts_with('$');
    rest = numbered ? rest.substr(1) : format;

    // The flag ' ' is left out on purpose: "50% damage" is a sentence.
    placeholder.flags = takeAny(rest, "-+#0");
    placeholder.width = takeCount(rest);
    if (rest.starts_with('.')) {
        rest.remove_prefix(1);
        placeholder.precision = takeCount(rest);
    }
    takeAny(rest, "hlLqjzt");
    if (rest.empty() || !isOneOf(rest[0], "diuoxXcfFeEgGs")) return std::nullopt;

    placeholder.conversion = rest[0];
    placeholder.argument = numbered ? position - 1 : nextArgument++;
    format = rest.substr(1);
    return placeholder;
}

template <class OnText, class OnPlaceholder>
void walk(std::string_view format, OnText onText, OnPlaceholder onPlaceholder) {
    std::size_t nextArgument = 0;
    for (auto percent = format.find('%'); percent != format.npos; percent = format.find('%')) {
        onText(format.substr(0, percent));
        format.remove_prefix(percent + 1);
        if (const auto placeholder = takePlaceholder(format, nextArgument)) {
            onPlaceholder(*placeholder);
        } else {
            onText("%");
            if (format.starts_with('%')) format.remove_prefix(1);
        }
    }
    onText(format);
}

template <class Number>
std::string printNumber(const Placeholder& place, const std::string& conversion, Number number) {
    const std::string format = "%" + place.flags + "*.*" + conversion;
    const int size = std::snprintf(nullptr, 0, format.c_str(), place.width, place.precision, number);
    std::string text(std::max(size, 0), '\0');
    std::snprintf(text.data(), text.size() + 1, format.c_str(), place.width, place.precision, number);
    return text;
}

std::string print(const Placeholder& place, std::string_view text, bool = false) {
    if (place.kind() == 's' && place.precision >= 0) text = text.substr(0, place.precision);
    const std::string padding(std::max<std::size_t>(place.width, text.size()) - text.size(), ' ');
    return isOneOf('-', place.flags) ? std::string(text) + padding : padding + std::string(text);
}

std::string print(const Placeholder& place, double number, bool = false) {
    if (place.kind() == 'f') return printNumber(place, {place.conversion}, number);
    if (place.kind() == 's') return printNumber(place, "g", number);
    Placeholder whole = place;
    whole.precision = 0;
    return printNumber(whole, "f", std::trunc(number) + 0.0); // the sum turns "-0" into "0"
}

std::string print(const Placeholder& place, std::uint64_t number, bool = false) {
    if (place.kind() == 'f') return print(place, static_cast<double>(number));
    if (place.conversion == 'c') return print(place, std::string(1, static_cast<char>(number)));
    if (isOneOf(place.conversion, "di") && number <= INT64_MAX) { // only these show the flag '+'
        return printNumber(place, "lld", static_cast<long long>(number));
    }
    const char conversion = isOneOf(place.conversion, "oxX") ? place.conversion : 'u';
    return printNumber(place, {'l', 'l', conversion}, static_cast<unsigned long long>(number));
}

std::string print(const Placeholder& place, std::int64_t number, bool wide) {
    if (place.kind() == 'f') return print(place, static_cast<double>(number));
    if (isOneOf(place.conversion, "dis")) return printNumber(place, "lld", static_cast<long long>(number));
    return print(place, static_cast<std::uint64_t>(number) & (wide ? UINT64_MAX : UINT32_MAX));
}

} // namespace

std::string formatArguments(std::string_view format, std::span<const FormatArgument> arguments) {
    std::string text;
    const auto append = [&](std::string_view piece) { text += piece.substr(0, longestText - text.size()); };
    walk(format, append, [&](const Placeholder& place) {
        if (place.argument >= arguments.size()) return;
        const FormatArgument& argument = arguments[place.argument];
        append(std::visit([&](auto value) { return print(place, value, argument.wide); }, argument.value));
    });
    return text;
}

std::string formatSignature(std::string_view format) {
    constexpr char unused = ' ';
    std::string signature;
    const auto note = [&](const Placeholder& place) {
        if (place.argument >= signature.size()) signature.resize(place.argument + 1, unused);
        char& kind = signature[place.argument];
        kind = kind == unused || kind == place.kind() ? place.kind() : '?';
    };
    walk(
        format, [](std::string_view) {}, note);
    std::ranges::replace(signature, unused, '?');
    return signature;
}
