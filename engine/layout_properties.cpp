#include "engine/layout.h"

#include "engine/from_chars.h"
#include "engine/layout_file.h"
#include "engine/log_file.h"

#include <algorithm>
#include <cmath>

namespace {

std::function<std::string(const std::string&)> lookUpText;

bool skip(std::string_view& text, char wanted) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    if (!text.starts_with(wanted)) return false;
    text.remove_prefix(1);
    return true;
}

template <class Number> bool takeNumber(std::string_view& text, Number& number, auto... base) {
    skip(text, '+');
    const auto [end, error] = from_chars(text.data(), text.data() + text.size(), number, base...);
    text.remove_prefix(end - text.data());
    return error == std::errc();
}

// "12", "50%" or "100%-20"
bool takeLength(std::string_view& text, float whole, float& length) {
    if (!takeNumber(text, length)) return false;
    if (skip(text, '%')) {
        float more = 0;
        if (!text.empty() && !text.starts_with(',') && !takeNumber(text, more)) return false;
        length = length * whole / 100 + more;
    }
    return std::isfinite(length);
}

} // namespace

void Layouts::setTextLookUp(std::function<std::string(const std::string&)> lookUp) {
    lookUpText = std::move(lookUp);
}

LayoutProperties::LayoutProperties(const std::string& file, const LayoutNode& node, Size parentSize)
    : file(file), node(node), parentSize(parentSize) {}

const std::string* LayoutProperties::take(const char* name) {
    const auto found = node.properties.find(name);
    return found == node.properties.end() ? nullptr : taken.emplace_back(&found->second);
}

bool LayoutProperties::refuse(const char* name) const {
    logFault("%s: a %s cannot have %s=\"%s\"",
             file.c_str(),
             node.kind.c_str(),
             name,
             node.properties.at(name).c_str());
    return false;
}

void LayoutProperties::reportUnread() const {
    for (const auto& [name, value] : node.properties) {
        if (!std::ranges::count(taken, &value)) refuse(name.c_str());
    }
}

bool LayoutProperties::read(const char* name, std::string& value) {
    const std::string* const text = take(name);
    if (text) value = *text;
    return text;
}

bool LayoutProperties::readText(const char* name, std::string& value) {
    if (!read(name, value)) return false;
    if (value.starts_with('@') && lookUpText) value = lookUpText(value.substr(1));
    return true;
}

std::optional<int> LayoutProperties::choose(const char* name, std::span<const std::string_view> words) {
    const std::string* const text = take(name);
    if (!text) return std::nullopt;
    const auto found = std::ranges::find(words, *text);
    if (found != words.end()) return found - words.begin();
    refuse(name);
    return std::nullopt;
}

bool LayoutProperties::read(const char* name, bool& value) { return read(name, value, {"false", "true"}); }

bool LayoutProperties::read(const char* name, int& value) {
    const std::string* const text = take(name);
    if (!text) return false;
    std::string_view rest = *text;
    int number;
    if (!takeNumber(rest, number) || !rest.empty()) return refuse(name);
    value = number;
    return true;
}

bool LayoutProperties::readNumbers(const char* name, std::span<float> numbers) {
    const std::string* const text = take(name);
    if (!text) return false;
    std::string_view rest = *text;
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const float whole = i % 2 ? parentSize.height : parentSize.width;
        if ((i > 0 && !skip(rest, ',')) || !takeLength(rest, whole, numbers[i])) return refuse(name);
    }
    return rest.empty() || refuse(name);
}

bool LayoutProperties::read(const char* name, float& value) {
    float n[1];
    return readNumbers(name, n) && (value = n[0], true);
}

bool LayoutProperties::read(const char* name, Point& value) {
    float n[2];
    return readNumbers(name, n) && (value = {n[0], n[1]}, true);
}

bool LayoutProperties::read(const char* name, Size& value) {
    float n[2];
    return readNumbers(name, n) && (value = {n[0], n[1]}, true);
}

bool LayoutProperties::read(const char* name, Rect& value) {
    float n[4];
    return readNumbers(name, n) && (value = {n[0], n[1], n[2], n[3]}, true);
}

bool LayoutProperties::read(const char* name, Rgba& value) {
    const std::string* const text = take(name);
    if (!text) return false;
    const std::string withAlpha = text->size() == 7 ? *text + "ff" : *text;
    std::string_view rest = withAlpha;
    std::uint32_t bits;
    if (rest.size() != 9 || !skip(rest, '#') || !takeNumber(rest, bits, 16) || !rest.empty())
        return refuse(name);
    value = {std::uint8_t(bits >> 24), std::uint8_t(bits >> 16), std::uint8_t(bits >> 8), std::uint8_t(bits)};
    return true;
}

bool LayoutProperties::read(const char* name, Color& value) {
    Rgba full;
    return read(name, full) && (value = full.color(), true);
}
