// What the command line says.
#pragma once

#include "engine/device.h"
#include "engine/from_chars.h"
#include "engine/geometry.h"

#include <optional>
#include <span>
#include <string>

struct Options {
    static const char* const usage;
    static Options parse(std::span<char*> arguments); // throws what is wrong with them

    bool help = false;
    bool fullScreen = false;
    std::optional<Size> size;
    std::optional<Device::Language> language;
    std::optional<std::uint32_t> seed;
    std::string dataFolder, server, drive; // empty: not given
};

// Nothing unless the whole word is such a number.
template <class Number> std::optional<Number> numberIn(std::string_view word) {
    Number number{};
    const auto [end, error] = from_chars(word.data(), word.data() + word.size(), number);
    if (error != std::errc() || end != word.data() + word.size()) return std::nullopt;
    return number;
}
