// Chance, the same on every machine for the same seed. Not for secrets.
#pragma once

#include <cstdint>

// A generator with 48 bits of state, which draws the numbers of POSIX's lrand48.
class Dice {
public:
    explicit constexpr Dice(std::uint32_t seed = 0) : state(std::uint64_t(seed) << 16 | 0x330E) {}

    std::int32_t next();                    // 0 to 2^31 - 1
    std::int32_t below(std::int32_t limit); // 0 to limit - 1; 0 when there is no such number
    float between(float low, float high);

private:
    std::uint64_t state;
};

// The generator of the whole process. What is only decoration (particles) has Dice of its own, so that no
// outcome depends on it.
namespace Random {

std::int32_t next();
std::int32_t below(std::int32_t limit);
float between(float low, float high);

void seed(std::uint32_t seed);    // does nothing once the seed is fixed
void fixSeed(std::uint32_t seed); // for tests and replays

} // namespace Random
