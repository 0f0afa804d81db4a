// Texts by characters. A byte that belongs to no valid character counts as one of its own, so nothing here
// reads past a text's end.
#pragma once

#include <string_view>

namespace Utf8 {

inline constexpr char32_t broken = 0xFFFD;

char32_t take(std::string_view& text); // removes the first character of a text that is not empty
std::size_t length(std::string_view text);
std::string_view first(std::string_view text, std::size_t characters);

} // namespace Utf8
