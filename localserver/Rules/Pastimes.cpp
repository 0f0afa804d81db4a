// The activities' hours, the dice, the money tree and the fairy.
#include "Network/Messages/Villa.h"
#include "ResourcesManager/ActivityConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/PastimeRules.h"
#include "engine/clock.h"
#include "localserver/Rules/Claims.h"
#include "localserver/State.h"

namespace Server {
namespace {

constexpr u32 fairyRecipe = 3060;

RECORD(DiceDay, (u32, throws_today))
const RoleState<DiceDay> diceOf("dice");

// The one that runs, or else the next; the whole day for an activity that names no hours.
activity_time_t windowOf(const World& world, const ActivityConf_t& activity) {
    constexpr i64 day = Clock::secondsADay;
    const auto at = [](i64 midnight, i32 time) {
        return u32(midnight + time / 10000 * 3600 + time / 100 % 100 * 60 + time % 100);
    };
    const i64 today = Clock::midnight(world.now()), tomorrow = Clock::midnight(today + day + day / 2);
    for (const i64 midnight : {today, tomorrow})
        for (const StartEndTime_t& hours : activity.start_end_time)
            if (at(midnight, hours.end) > world.now())
                return {activity.id, at(midnight, hours.start), at(midnight, hours.end)};
    return {activity.id, u32(today), u32(tomorrow)};
}

cli_user_get_activity_info_out
getActivityTimes(World& world, Role&, const cli_user_get_activity_info_in& request) {
    cli_user_get_activity_info_out reply;
    for (const auto& [id, activity] : GameData::getActivityMap())
        if (contains(request.activity_ids, id)) reply.activities.push_back(windowOf(world, activity));
    return reply;
}

Counter throwsLeft(World&, Role& role) { return {.value = Pastimes::diceThrows - diceOf(role).throws_today}; }

cli_user_activity_dice_out throwDice(World& world, Role& role, const cli_user_activity_dice_in&) {
    const ActivityConf_t& dice =
        required(GameData::getActivityMap().find(Pastimes::diceActivity), Error::notOpen);
    require(windowOf(world, dice).start_time <= world.now(), Error::notOpen);
    require(++diceOf(role).throws_today <= Pastimes::diceThrows, Error::limitReached);
    const u32 energy = world.below(2) ? Pastimes::bigThrow : Pastimes::smallThrow;
    role.give(ItemId::energy, energy);
    return {.energy = energy};
}

Counter shakesMade(World&, Role& role) { return {.value = role.progress.money_tree}; }

cli_user_shake_money_out shakeMoneyTree(World& world, Role& role, const cli_user_shake_money_in&) {
    require(std::cmp_less(role.progress.money_tree,
                          GameData::getVipFunction(role.vipLevel(), vipMoneyTreeShakes)),
            Error::limitReached);
    ++role.progress.money_tree;

    const u32 multiplier = world.below(5) == 0 ? 2 : 1;
    const cli_user_shake_money_out reply = {
        .silver = (2000 + 250 * role.level()) * multiplier, .prestige = 40, .multiplier = multiplier};
    role.give({{ItemId::silver, reply.silver}, {ItemId::prestige, reply.prestige}});
    return reply;
}

Claim worshipFairy(World& world, Role& role, u32) {
    claimBit(role.progress.worship, Pastimes::worshippedBit);
    role.progress.worship += 1u << Pastimes::worshipCountBit;
    return grantRecipe(world, role, fairyRecipe);
}

void beginPastimesDay(World&, Role& role) {
    diceOf(role) = {};
    role.progress.money_tree = 0;
    const u32 worships = role.progress.worship >> Pastimes::worshipCountBit;
    role.progress.worship = fairyRecipe | (worships < Pastimes::worshipsInARound ? worships : 0)
                                              << Pastimes::worshipCountBit;
}

const Rules pastimesRules = {
    rule(Cmd::getActivityTimes, getActivityTimes),
    rule(Cmd::throwDice, throwDice),
    rule(Cmd::shakeMoneyTree, shakeMoneyTree),
    counter(DailyEvent::diceThrows, throwsLeft),
    counter(DailyEvent::moneyTreeShakes, shakesMade),
    claim(PlatformBonusType::fairy, worshipFairy),
    at(Occasion::newDay, beginPastimesDay),
};

} // namespace
} // namespace Server
