/*
 * Makes text from elsewhere fit for display, replacing characters one at a time, and checks names
 * for blanks and punctuation.
 */
#include "Utility/ForeignText.h"

#include "engine/utf8.h"

#include <algorithm>

static bool isControl(char32_t character) {
    constexpr char32_t lineSeparator = 0x2028, paragraphSeparator = 0x2029;
    return character < 0x20 || (character >= 0x7F && character < 0xA0) || character == lineSeparator ||
           character == paragraphSeparator;
}

std::string fitToShow(std::string_view foreign) {
    std::string shown;
    while (!foreign.empty()) {
        // Saved before take() shortens the view from the front. The bytes from here to the new
        // data() are then the character just read, copied unchanged.
        const char* const start = foreign.data();
        const char32_t character = Utf8::take(foreign);
        if (isControl(character)) shown += ' ';
        else if (character == Utf8::broken) shown += '?';
        else if (character == '$') shown += "＄"; // its wide twin parts no segments
        else shown.append(start, foreign.data());
    }
    // Only a segment that is nothing but an icon's name becomes that icon.
    if (shown == "GOLD_ICON" || shown == "YXB_ICON") shown += ' ';
    return shown;
}

bool hasIllegalSign(std::string_view name) {
    constexpr std::string_view signs[] = {" ", ",", ".", "，", "。", "\u3000"};
    // Comparing bytes is enough, as in valid UTF-8 one character's bytes never match inside
    // another's.
    return std::ranges::any_of(signs, [&](std::string_view sign) { return name.find(sign) != name.npos; });
}
