// The martial-arts books are numbered from 1 to at most 32. By its number each has a bit in the words of the
// collection, a recipe that composes it, and one that rewards its first owning.
#pragma once

#include <cstdint>

namespace BookCollection {

inline constexpr std::uint32_t beforeFirstBook = 70000, rewardRecipes = 7000, composeRecipes = 7100;

constexpr std::uint32_t numberOf(std::uint32_t bookId) { return bookId - beforeFirstBook; }
constexpr std::int64_t bitOf(std::uint32_t bookId) { return std::int64_t(bookId) - beforeFirstBook - 1; }

constexpr std::uint32_t composeRecipe(std::uint32_t bookId) { return composeRecipes + numberOf(bookId); }
constexpr std::uint32_t rewardRecipe(std::uint32_t bookId) { return rewardRecipes + numberOf(bookId); }

} // namespace BookCollection
