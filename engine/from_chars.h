// std::from_chars for fractions too. Where libc++, the standard library of phones, does not promise that,
// fast_float stands in, of which g++'s own is made.
#pragma once

#include <charconv>

#ifdef __cpp_lib_to_chars
using std::from_chars;
#else
#include <concepts>
#include <fast_float/fast_float.h>

template <std::floating_point Number> auto from_chars(const char* begin, const char* end, Number& number) {
    return fast_float::from_chars(begin, end, number);
}

template <std::integral Number>
auto from_chars(const char* begin, const char* end, Number& number, int base = 10) {
    return std::from_chars(begin, end, number, base);
}
#endif
