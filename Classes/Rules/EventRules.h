// What the event board and the server both know of its events.
#pragma once

#include <cstdint>

// A heading's `bulletin_id`.
namespace EventKind {
enum : std::uint32_t {
    overview = 0,
    treasureBowl = 1,
    feedback = 2,
    limitedPurchase = 3,
    weeklyOffers = 4,
    vipGifts = 5,
    rechargeTotal = 6,
    consumeTotal = 7,
    share = 8,
    doubleExp = 9,
    prayer = 10,
    loginDays = 11,
    invitation = 12,
    giftExchange = 14,
    godOfWealth = 16,
    troubleHero = 18,
    last = troubleHero,
};
}

namespace EventRules {

// Of an event's line; also of the prizes for a second payment, a title and the troubled hero, as the login
// has them.
enum PrizeState : std::uint32_t { notReached, claimable, claimed };
inline constexpr std::uint32_t isOver = 2; // a heading's `list_state`

// The claims of the three that reward sums.
inline constexpr std::uint32_t feedbackClaim = 1122, rechargeClaim = 1124, consumeClaim = 1125;

// A prayer is paid with slips where they suffice, else with gold.
struct Prayer {
    std::uint32_t claimId, draws, slips, gold;
};
inline constexpr Prayer onePrayer{33, 1, 1, 20}, tenPrayers{34, 10, 9, 180};
inline constexpr std::uint32_t prayerSlip = 10004;

inline constexpr int doubledSeconds = 60 * 60; // that a claim of double experience adds

inline constexpr int wealthDays = 5; // of spending, before the bag opens

// The word of the login days has their number above the claimed bits.
inline constexpr std::uint32_t oneLoginDay = 10000;
constexpr std::uint32_t loginDaysIn(std::uint32_t word) { return word / oneLoginDay; }
constexpr std::uint32_t loginClaimsIn(std::uint32_t word) { return word % oneLoginDay; }

} // namespace EventRules
