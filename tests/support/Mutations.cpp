#include "tests/support/Mutations.h"

#include "engine/random.h"

#include <algorithm>
#include <array>

namespace {

enum Fault { flippedBit, extremeBytes, extremeNumber, lostPiece, doubledPiece, cutEnd, faultCount };

void damage(std::string& bytes, Dice& dice) {
    constexpr std::array extremes{'\x00', '\x7F', '\x80', '\xFF'};
    constexpr std::array numbers{"0", "-1", "65536", "2147483647", "-2147483648", "1e38", "nan", ""};
    constexpr auto digits = "0123456789";

    if (bytes.empty()) return bytes.push_back(char(dice.below(256)));
    const std::size_t at = dice.below(std::int32_t(bytes.size()));
    const std::size_t piece = 1 + dice.below(16);

    switch (dice.below(faultCount)) {
    case flippedBit:
        bytes[at] = char(bytes[at] ^ 1 << dice.below(8));
        break;
    case extremeBytes:
        std::fill_n(
            &bytes[at], std::min(1 + piece % 4, bytes.size() - at), extremes[dice.below(extremes.size())]);
        break;
    case extremeNumber:
        if (const std::size_t from = bytes.find_first_of(digits, at); from != bytes.npos)
            bytes.replace(
                from, bytes.find_first_not_of(digits, from) - from, numbers[dice.below(numbers.size())]);
        break;
    case lostPiece:
        bytes.erase(at, piece);
        break;
    case doubledPiece:
        bytes.insert(at, bytes.substr(at, piece));
        break;
    case cutEnd:
        bytes.resize(at);
        break;
    }
}

} // namespace

std::vector<std::string> mutations(std::string_view original, int count, std::uint32_t seed) {
    Dice dice(seed);
    std::vector<std::string> copies;
    while (std::ssize(copies) < count) {
        std::string copy(original);
        for (int faults = 1 + dice.below(3); faults > 0; --faults) damage(copy, dice);
        if (copy != original) copies.push_back(std::move(copy));
    }
    return copies;
}
