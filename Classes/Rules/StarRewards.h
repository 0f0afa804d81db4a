// The stars of a map's missions, and the three rewards that they earn, for its normal and for its hard
// missions. Town, chapter map and server all count by these.
#pragma once

#include <array>
#include <cstdint>

// One map's missions of one kind.
struct StarMap {
    static constexpr std::uint32_t mapCount = 5;
    static constexpr int rewardCount = 3; // numbered from 1

    std::uint32_t mapId = 1;
    bool hard = false;

    bool operator==(const StarMap&) const = default;

    std::uint32_t totalStars() const;
    std::uint32_t recipeOf(int reward) const; // 0 where the tables have none

    // In the mask of this kind. A claim marks the lower rewards too.
    bool isClaimed(std::uint32_t mask, int reward) const;
    void markClaimed(std::uint32_t& mask, int reward) const;

    // A claim names reward, map and kind in a byte each.
    std::uint32_t claimId(int reward) const { return reward + (mapId << 8) + (hard << 16); }
    static StarMap ofClaim(std::uint32_t id) { return {id >> 8 & 0xFF, id >> 16 != 0}; }
    static int rewardOfClaim(std::uint32_t id) { return int(id & 0xFF); }
};

// Each third of the stars earns a reward.
constexpr std::array<std::uint32_t, StarMap::rewardCount> starThresholds(std::uint32_t total) {
    return {total / 3, total / 3 * 2, total / 3 * 3};
}
