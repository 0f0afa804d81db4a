// Chance that comes out the same in every build: dice, and the cloudy noise that washes and paper are made
// of.
#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>
#include <string_view>

uint64_t hashOf(std::string_view bytes);

// Of two throws in one call, or of a throw and a copy of the dice, the compiler chooses which comes first. So
// each has a statement of its own, or stands in braces.
class Dice {
public:
    explicit Dice(uint64_t seed) : state(seed) {}

    double between(double low, double high);
    bool chance(double part) { return between(0, 1) < part; }
    template <class List> auto oneOf(const List& list) { return list[size_t(between(0, std::size(list)))]; }

private:
    uint64_t state;
};

// From 0 to 1, mostly near the middle. Its largest clouds are 32 units wide, and it repeats after 256.
double noise(double x, double y);

// 0 up to `from`, 1 from `to` on, and an S between them.
inline double ramp(double from, double to, double value) {
    const double t = std::clamp((value - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}
