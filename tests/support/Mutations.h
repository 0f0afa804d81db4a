// Damaged copies of a good file, for short fuzz runs over a reader:
//
//     for (const std::string& bytes : mutations(goodFile, 500)) read(bytes);
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Each has one to three faults: a flipped bit, extreme bytes, an extreme number in place of a written one, a
// piece lost or doubled, a cut end. None equals the original, and the same seed gives the same ones.
std::vector<std::string> mutations(std::string_view original, int count, std::uint32_t seed = 1);
