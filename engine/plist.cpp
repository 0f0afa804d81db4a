#include "engine/plist.h"

#include "engine/files.h"
#include "engine/from_chars.h"
#include "engine/log_file.h"

#include <tinyxml2.h>

#include <algorithm>
#include <cmath>

using tinyxml2::XMLElement;

namespace {

bool isNamed(const XMLElement* element, std::string_view name) { return element && element->Name() == name; }

std::string textOf(const XMLElement& element) { return element.GetText() ? element.GetText() : ""; }

// The parser limits the depth of a document, and with it this recursion.
bool readValue(const XMLElement& element, Plist& value) {
    if (!isNamed(&element, "dict")) {
        value.text =
            isNamed(&element, "true") || isNamed(&element, "false") ? element.Name() : textOf(element);
        return true;
    }
    for (const XMLElement* key = element.FirstChildElement(); key;) {
        const XMLElement* const content = key->NextSiblingElement();
        if (!isNamed(key, "key") || !content || isNamed(content, "key")) return false;
        value.entries.push_back({.key = textOf(*key)});
        if (!readValue(*content, value.entries.back())) return false;
        key = content->NextSiblingElement();
    }
    return true;
}

} // namespace

std::optional<Plist> Plist::load(const std::string& file) {
    auto list = Files::load(file, [](const std::string& path) -> std::optional<Plist> {
        const std::string bytes = Files::readPath(path).value_or("");
        tinyxml2::XMLDocument document;
        if (document.Parse(bytes.data(), bytes.size()) != tinyxml2::XML_SUCCESS) return {};
        if (!isNamed(document.RootElement(), "plist")) return {};
        const XMLElement* const outermost = document.RootElement()->FirstChildElement();
        Plist read;
        return isNamed(outermost, "dict") && readValue(*outermost, read) ? std::optional(read) : std::nullopt;
    });
    if (!list) logFault("Property list %s is %s", file.c_str(), Files::exists(file) ? "damaged" : "missing");
    return list;
}

const Plist* Plist::find(std::string_view wanted) const {
    const auto found = std::ranges::find(entries, wanted, &Plist::key);
    return found == entries.end() ? nullptr : &*found;
}

std::vector<float> Plist::numbers() const {
    constexpr auto separators = ", \t\r\n";
    std::vector<float> all;
    for (std::size_t at = text.find_first_not_of(separators); at != text.npos;) {
        float number = 0;
        const auto [end, error] = from_chars(text.data() + at, text.data() + text.size(), number);
        if (error != std::errc() || !std::isfinite(number)) return {};
        all.push_back(number);
        at = text.find_first_not_of(separators, end - text.data());
    }
    return all;
}
