// Pixels in memory.
#pragma once

#include "engine/geometry.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Its colour multiplied by its alpha.
constexpr Rgba premultiplied(Rgba pixel) {
    const auto scaled = [&](std::uint8_t channel) { return std::uint8_t((channel * pixel.a + 127) / 255); };
    return {scaled(pixel.r), scaled(pixel.g), scaled(pixel.b), pixel.a};
}

struct Image {
    int width = 0, height = 0;
    std::vector<Rgba> pixels; // row after row from the top; the colours are not multiplied by their alpha

    static Image filled(int width, int height, Rgba fill = {});

    // PNG or JPEG, whatever the name says. What is neither, or damaged, is one log line and nothing.
    static std::optional<Image> decode(std::string_view bytes);
    static std::optional<Image> load(const std::string& file);
    static std::optional<Size> measure(std::string_view bytes); // as their head says; no log line
    std::string toPng() const;

    Size size() const { return {float(width), float(height)}; }
    Rgba& at(int x, int y) { return pixels[std::size_t(y) * width + x]; }
    Rgba at(int x, int y) const { return pixels[std::size_t(y) * width + x]; }
    Image part(Rect rect) const; // clear where the rectangle reaches outside
};
