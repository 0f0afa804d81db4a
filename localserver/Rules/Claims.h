// Nearly every reward is claimed with one command, and nearly every count is asked for with another. Each
// feature adds its types as lines of its own table:
//
//     Claim claimLevelGift(World& world, Role& role, u32 id) {
//         role.requireLevel(tierOf(RewardTiers::level, id));
//         claimBit(role.progress.sealed_level_claimed, id - 1);
//         return grantRecipe(world, role, 3006 + id);
//     }
//
//     Counter throwsLeft(World&, Role& role) { return {.value = 3 - diceOf(role).throws}; }
//
//     const Rules giftRules = {
//         claim(PlatformBonusType::levelTarget, claimLevelGift),
//         counter(DailyEvent::diceThrows, throwsLeft),
//     };
//
// The reply's type and id are filled in afterwards, and the bag and the followers are pushed where the claim
// has changed them. A claim that has no line is refused as not open; a counter without one is 0.
#pragma once

#include "Network/Messages/Activity.h"
#include "Network/Messages/Bonus.h"
#include "localserver/Rules.h"

namespace Server {

using Claim = cli_user_get_platform_bonus_out;
using Counter = cli_user_get_daily_event_out;

Rule claim(u32 type, Claim (*answer)(World&, Role&, u32 id));
Rule claim(u32 type, u32 firstId, u32 lastId, Claim (*answer)(World&, Role&, u32 id)); // of a shared type
Rule anyOtherClaim(Claim (*answer)(World&, Role&, u32 type, u32 id)); // a trade names its recipe as its type

Rule counter(u32 id, Counter (*answer)(World&, Role&));

// Both give, and answer the reply that lists it. A recipe's price is taken, and the reply names the recipe.
Claim grantRecipe(World& world, Role& role, u32 recipeId);
Claim grantItems(Role& role, List<item_unit_t> items);

// What step `number` of a reward asks for, counted from 1. Throws when there is no such step.
u32 tierOf(std::span<const u32> tiers, u32 number);

// Sets the bit. Throws when it was set, or lies outside the word.
template <std::unsigned_integral Word> void claimBit(Word& word, u32 bit) {
    require(bit < 8 * sizeof word, Error::badData);
    require(!(word >> bit & 1), Error::alreadyTaken);
    word |= Word(1) << bit;
}

} // namespace Server
