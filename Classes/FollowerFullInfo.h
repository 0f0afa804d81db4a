// A follower or an experience card as the follower panels show it: its record and what the tables add.
#pragma once

#include <cstdint>

struct FollowerFullInfo {
    std::int32_t followerId = -1; // -1: none; of an experience card, its item id
    std::int32_t itemId = 0;
    std::int32_t exp = 0;
    std::int32_t position = 0;   // -1 for an experience card
    std::int32_t skillLevel = 0; // likewise
    std::int32_t itemLevel = 0;
    std::int32_t level = 0;
    std::int32_t quality = 0;
    std::int32_t partnerId = 0;
    std::int32_t feedExp = 0; // what it gives to the follower who is fed with it

    bool operator==(const FollowerFullInfo&) const = default;
};
