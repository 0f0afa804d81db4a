// What gold costs, and what paying brings: the products, their gifts and the two funds. The panels show
// these, and the server decides by the same.
#pragma once

#include "Rules/RewardTiers.h"
#include "Utility/byte_array.h"

namespace CommerceRules {

// Products count from 1. The profile's "RechargePlatform" chooses the list of round prices.
inline constexpr u32 productCount = 6, goldPerYuan = 10;

constexpr u32 priceOf(u32 product, bool roundPrices) { // in yuan
    constexpr u32 prices[][productCount] = {{6, 30, 98, 198, 328, 648}, {10, 50, 100, 500, 1000, 2000}};
    return prices[roundPrices][product - 1];
}

// A product's first purchase brings its gold three times over, each later one this much more.
constexpr u32 bonusGoldOf(u32 product) {
    constexpr u32 bonus[productCount] = {0, 0, 49, 198, 492, 1296};
    return bonus[product - 1];
}
constexpr u32 goldWithBonus(u32 product, u32 gold, bool isFirst) {
    return isFirst ? 3 * gold : gold + bonusGoldOf(product);
}

// The bits of the recharge flags.
enum Flag : u32 { firstGiftTaken = 16, hasPaid, paidToday, dailyGiftTaken, firstTripleUsed = 24 };
inline constexpr u32 tripleBits = 0x3F << firstTripleUsed;
constexpr u32 tripleBitOf(u32 product) { return firstTripleUsed + product - 1; }

// The gifts for paying. The second is a bonus type of its own.
inline constexpr u32 giftType = 1122, firstGiftId = 17, dailyGiftId = 20;
inline constexpr u32 firstGiftRecipe = 22041, secondGiftRecipe = 22043;
constexpr u32 dailyGiftRecipe(u32 weekday) { return 22021 + (weekday + 6) % 7; } // 0 and 7 are Sunday

struct Fund {
    u32 type; // with which it is bought
    u32 price;
    u32 claimType;
    u32 recipeBefore;            // + the stage, which counts from 1
    std::span<const u32> stages; // days since the purchase, or hero levels
};
inline constexpr Fund freshmanFund = {0, 500, 1132, 22081, RewardTiers::freshmanFund};
inline constexpr Fund levelFund = {1, 1000, 1133, 22090, std::span(RewardTiers::levelFund).first(7)};
inline constexpr u32 fundVipLevel = 3;

// The mall
enum Shop : u32 { itemShop = 1, giftShop = 2, limitedShop = 3 };
enum Currency : u32 { inSilver = 1, inGold = 2 };
inline constexpr u32 goodsPerPage = 4, mostPerPurchase = 99;
inline constexpr u32 limitedOnSale = 2, limitedShown = 4; // the others are only a preview
inline constexpr i32 soldOut = -1;                        // as what remains of a good

constexpr u32 itemOfCurrency(u32 currency) { return currency == inSilver ? 0 : 2; }

// Of one piece of a shop_item_info_t.
constexpr u32 unitPriceOf(const auto& good, u32 vipLevel) {
    if (good.discount_price != 0) return good.discount_price;
    return good.vip_price != 0 && vipLevel >= good.vip_level ? good.vip_price : good.price;
}

} // namespace CommerceRules
