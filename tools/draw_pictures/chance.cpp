/*
 * Makes repeatable chance: a hash, dice that depend on nothing but their seed, and a noise read
 * from one tile of clouds that makeClouds paints with such dice.
 */
#include "chance.h"

#include <cmath>
#include <vector>

namespace {
constexpr int period = 256;

std::vector<float> makeClouds() {
    std::vector<float> clouds(period * period, 0.5f);
    Dice dice(1);
    double strength = 0.34;
    for (int cell = 32; cell >= 2; cell /= 2, strength *= 0.56) {
        const int cells = period / cell;
        std::vector<double> corners(cells * cells);
        for (double& corner : corners) corner = dice.between(-strength, strength);
        for (int y = 0; y < period; ++y) {
            for (int x = 0; x < period; ++x) {
                // The remainder wraps the last corner round to the first, so the tile joins itself
                // without a seam: for cell 32 and x 255, column 7 has column 0 at its right.
                const auto at = [&](int right, int down) {
                    return corners[(y / cell + down) % cells * cells + (x / cell + right) % cells];
                };
                const double across = ramp(0, cell, x % cell), down = ramp(0, cell, y % cell);
                clouds[y * period + x] += std::lerp(
                    std::lerp(at(0, 0), at(1, 0), across), std::lerp(at(0, 1), at(1, 1), across), down);
            }
        }
    }
    // The five strengths add up to about 0.73, so sums around 0.5 can leave the range.
    for (float& value : clouds) value = std::clamp(value, 0.0f, 1.0f);
    return clouds;
}
} // namespace

uint64_t hashOf(std::string_view bytes) { // FNV-1a
    uint64_t hash = 0xcbf29ce484222325;
    for (unsigned char byte : bytes) hash = (hash ^ byte) * 0x100000001b3;
    return hash;
}

double Dice::between(double low, double high) { // SplitMix64
    uint64_t bits = state += 0x9e3779b97f4a7c15;
    bits = (bits ^ bits >> 30) * 0xbf58476d1ce4e5b9;
    bits = (bits ^ bits >> 27) * 0x94d049bb133111eb;
    // The top 53 bits fill a double exactly and stay below 1, so oneOf never picks past the end.
    return low + (high - low) * double((bits ^ bits >> 31) >> 11) * 0x1p-53;
}

double noise(double x, double y) {
    static const std::vector<float> clouds = makeClouds();
    // A multiple of the period, so it shifts nothing: -0.25 becomes 1048575.75, three quarters of
    // the way from column 255 to column 0.
    constexpr double positive = period * 4096; // so that cutting off the fraction rounds down
    x += positive;
    y += positive;
    const unsigned left = unsigned(x), top = unsigned(y);
    const auto row = [&](unsigned index) {
        const float* values = &clouds[index % period * period];
        return values[left % period] + (values[(left + 1) % period] - values[left % period]) * (x - left);
    };
    const double upper = row(top);
    return upper + (row(top + 1) - upper) * (y - top);
}
