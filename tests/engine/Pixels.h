// For tests that look at pictures.
#pragma once

#include "engine/image.h"

#include <gmock/gmock.h>

#include <map>

inline constexpr Rgba clear{}, black{0, 0, 0, 255}, white{255, 255, 255, 255};
inline constexpr Rgba red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255};

inline void PrintTo(const Rgba& pixel, std::ostream* out) {
    *out << "rgba(" << +pixel.r << ", " << +pixel.g << ", " << +pixel.b << ", " << +pixel.a << ")";
}

// Renderers round differently.
inline bool isAbout(Rgba a, Rgba b) {
    return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)}) <=
           4;
}

MATCHER_P(IsAbout, expected, "") { return isAbout(arg, expected); }

// Small pictures are written as rows of letters, one a pixel.
using Sketch = std::vector<std::string>;
inline const std::map<char, Rgba> sketchColors{
    {'.', clear}, {'K', black}, {'W', white}, {'R', red}, {'G', green}, {'B', blue}};

inline Image imageOf(const Sketch& rows) {
    Image image{int(rows[0].size()), int(rows.size())};
    for (const std::string& row : rows) {
        for (const char letter : row) image.pixels.push_back(sketchColors.at(letter));
    }
    return image;
}

// A pixel of any other colour is a question mark.
inline Sketch sketchOf(const Image& image) {
    Sketch rows(image.height, std::string(image.width, '?'));
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            for (const auto& [letter, color] : sketchColors) {
                if (isAbout(image.at(x, y), color)) rows[y][x] = letter;
            }
        }
    }
    return rows;
}

// The box around all that is not clear, from the upper left.
inline Rect inkedBox(const Image& image) {
    int left = image.width, top = image.height, right = 0, bottom = 0;
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            if (image.at(x, y).a < 64) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = std::max(bottom, y + 1);
        }
    }
    return right ? Rect{float(left), float(top), float(right - left), float(bottom - top)} : Rect{};
}
