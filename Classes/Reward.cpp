/*
 * Books gains and costs on the player by item id. Costs take the same path as rewards with a
 * negative amount: pay goes through a price list, applyCost turns the sign, and applyReward picks
 * the matching method of the player or his hero.
 */
#include "Reward.h"

#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "engine/log.h"

static void giveExp(UserData* player, std::int64_t amount, RewardScope scope) {
    // Tested before the casts below, as -1 would become a huge unsigned number.
    if (amount < 0) logLine("Assert failed: %s", "Exp can't be negative number.");
    else if (scope == RewardScope::hero) player->hero->addExp(u64(amount));
    else player->addExp(u64(amount));
}

bool applyReward(std::uint32_t id, std::int64_t amount, RewardScope scope) {
    UserData* const player = UserData::sharedInstance();
    switch (id) {
    case ItemId::silver:
        player->addYXB(amount);
        break;
    case ItemId::heroExp:
        giveExp(player, amount, scope);
        break;
    case ItemId::gold:
        player->addGold(amount);
        break;
    case ItemId::power:
        player->addPower(amount);
        break;
    case ItemId::nerve:
        player->addNerve(amount);
        break;
    case ItemId::energy:
        player->addEnery(amount);
        break;
    case ItemId::prestige:
        player->addPrestige(amount);
        break;
    case ItemId::forceExp:
        player->hero->addInForceExp(amount);
        break;
    case ItemId::starExp:
        player->addStarStoneExp(amount);
        break;
    default:
        return false;
    }
    return true;
}

// Widened to 64 bits before the sign is turned; an unsigned 32-bit 5 would become 4294967291
// instead of -5.
bool applyCost(std::uint32_t id, std::uint32_t amount) { return applyReward(id, -std::int64_t(amount)); }

void pay(const Price& price, u32 times) {
    // Multiplied in 64 bits and then capped: 100000 taken 50000 times is 5000000000 and becomes
    // 4294967295, where 32 bits would wrap to 705032704. Ids that applyReward does not handle are
    // skipped, since its answer is ignored.
    for (const auto& [id, count] : price) applyCost(id, u32(std::min<u64>(u64(count) * times, UINT32_MAX)));
}
