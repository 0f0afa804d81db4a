/*
 * Decodes UTF-8 strictly, one character at a time; length and first call take until their text or
 * their count runs out.
 */
#include "engine/utf8.h"

#include <bit>

char32_t Utf8::take(std::string_view& text) {
    const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(text[at]); };
    // The number of leading ones is the length of the sequence: 0xC3 gives 2, ASCII gives 0, and a
    // stray continuation byte gives 1, which is refused.
    const std::size_t size = std::countl_one(byte(0));
    char32_t code = byte(0) & (0x7F >> size);

    bool valid = size == 0 || (size >= 2 && size <= 4 && size <= text.size());
    for (std::size_t at = 1; valid && at < size; ++at) {
        valid = byte(at) >> 6 == 2;
        code = code << 6 | (byte(at) & 0x3F);
    }
    constexpr char32_t least[] = {0, 0, 0x80, 0x800, 0x10000};
    // Overlong forms fail here: 0xC0 0x80 decodes to 0, below the 0x80 that two bytes need.
    valid = valid && code >= least[size] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);

    text.remove_prefix(valid && size > 0 ? size : 1);
    return valid ? code : broken;
}

std::size_t Utf8::length(std::string_view text) {
    std::size_t count = 0;
    for (; !text.empty(); ++count) take(text);
    return count;
}

std::string_view Utf8::first(std::string_view text, std::size_t characters) {
    std::string_view rest = text;
    while (!rest.empty() && characters-- > 0) take(rest);
    return text.substr(0, text.size() - rest.size());
}
