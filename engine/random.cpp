#include "engine/random.h"

std::int32_t Dice::next() {
    state = (state * 0x5DEECE66D + 0xB) & 0xFFFF'FFFF'FFFF;
    return state >> 17;
}

std::int32_t Dice::below(std::int32_t limit) { return limit > 0 ? next() % limit : 0; }

float Dice::between(float low, float high) { return low + (high - low) * (next() / 2147483648.0); }

static constinit Dice shared;
static bool fixed = false;

std::int32_t Random::next() { return shared.next(); }
std::int32_t Random::below(std::int32_t limit) { return shared.below(limit); }
float Random::between(float low, float high) { return shared.between(low, high); }

void Random::seed(std::uint32_t seed) {
    if (!fixed) shared = Dice(seed);
}

void Random::fixSeed(std::uint32_t seed) {
    shared = Dice(seed);
    fixed = true;
}
