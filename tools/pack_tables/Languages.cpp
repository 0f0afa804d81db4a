/*
 * Walks the English and the Chinese document in step and gathers the pairs of values by attribute
 * and element name. Each such column is then judged as a whole, as words for readers or as signs.
 * Pairs of words without proper Chinese are reported, while signs have to be equal in both
 * languages, or it throws. One sentence in a column thus puts all its values under the rule for
 * words.
 */
#include "Languages.h"

#include <algorithm>
#include <cctype>
#include <fmt/format.h>
#include <map>
#include <stdexcept>
#include <tinyxml2.h>

namespace {

using Element = tinyxml2::XMLElement;

struct Wording {
    std::string english, chinese;
    auto operator<=>(const Wording&) const = default;
};
using Column = std::set<Wording>; // what one attribute of all elements of a name says

// Goes in document order: first child, next sibling, or the next sibling of the closest ancestor
// that has one. Above the root stands the document, which is no element, and that ends the walk.
const Element* next(const Element* element) {
    if (const Element* child = element->FirstChildElement()) return child;
    while (element && !element->NextSiblingElement())
        element = element->Parent() ? element->Parent()->ToElement() : nullptr;
    return element ? element->NextSiblingElement() : nullptr;
}

std::map<std::string, Column>
columnsOf(const std::string& source, const Element* english, const Element* chinese) {
    std::map<std::string, Column> columns;
    for (; english && chinese; english = next(english), chinese = next(chinese)) {
        const auto *one = english->FirstAttribute(), *other = chinese->FirstAttribute();
        for (; one && other; one = one->Next(), other = other->Next())
            columns[fmt::format("{} of <{}>", one->Name(), english->Name())].insert(
                {one->Value(), other->Value()});
        // Leaving here keeps both pointers set, so the check below throws just as it does when one
        // document ends early.
        if (one || other || english->Name() != std::string_view(chinese->Name())) break;
    }
    return english || chinese ? throw std::runtime_error(source + ": the Chinese has other rows") : columns;
}

// Looks for the first byte of a UTF-8 character. The bytes that follow it stay below 0xC0, and
// curly quotes begin with 0xE2, so neither counts.
bool isChinese(std::string_view text) {
    return std::ranges::any_of(text, [](unsigned char byte) { return byte >= 0xE3; }); // from U+3000 on
}

bool hasLetters(std::string_view text) {
    return std::ranges::any_of(text, [](unsigned char byte) { return std::isalpha(byte); });
}

bool isCapitalised(std::string_view word) {
    return !word.empty() && std::isupper(static_cast<unsigned char>(word.front())) &&
           std::ranges::all_of(word.substr(1), [](unsigned char byte) { return std::islower(byte); });
}

// File names and other signs have neither blanks nor capitals.
bool isForReaders(const Column& column) {
    const auto isSentence = [](const Wording& one) {
        return isChinese(one.chinese) ||
               (hasLetters(one.english) && one.english.find(' ') != std::string::npos);
    };
    return std::ranges::any_of(column, isSentence) ||
           std::ranges::all_of(column, isCapitalised, &Wording::english);
}

// The listed names may stay in Chinese text; other Latin letters may not. Without any Chinese it
// passes only if the English has no letters either, as with '100%'.
bool isTranslated(const Wording& text) {
    std::string rest = text.chinese;
    for (const std::string_view name : {"VIP", "QQ", "Lv."})
        for (size_t at; (at = rest.find(name)) != rest.npos;) rest.erase(at, name.size());
    return !hasLetters(rest) && (isChinese(rest) || !hasLetters(text.english));
}

} // namespace

std::set<std::string>
untranslatedTexts(const std::string& source, const std::string& english, const std::string& chinese) {
    tinyxml2::XMLDocument first, second;
    first.Parse(english.c_str());
    second.Parse(chinese.c_str());

    std::set<std::string> found;
    for (const auto& [name, column] : columnsOf(source, first.RootElement(), second.RootElement())) {
        const bool isText = isForReaders(column);
        for (const Wording& one : column) {
            if (isText && !isTranslated(one)) found.insert(one.english);
            if (!isText && one.english != one.chinese)
                throw std::runtime_error(
                    fmt::format("{}: {} is {}, but in Chinese {}", source, name, one.english, one.chinese));
        }
    }
    return found;
}
