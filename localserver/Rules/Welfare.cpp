// The gifts for staying and for coming back, the targets of the first week, and gift codes.
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/WelfareRules.h"
#include "TimerManager.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {
namespace {

// The due time is the earliest second at which the next gift may be taken, apart from the grace in
// claimOnlineGift.
RECORD(Welfare, (u32, online_date), (u32, online_due), (u32, codes_used))
const RoleState<Welfare> welfareOf("welfare");

// Time on line

// A new round begins when the game can be told: with the login's extension, which it also asks at midnight.
void beginOnlineGifts(Role& role) {
    Welfare& welfare = welfareOf(role);
    const u32 today = role.progress.last_login_date;
    // The exchange stores today and answers the date before, so a second login on the same day
    // changes nothing and the gifts go on where they were.
    if (std::exchange(welfare.online_date, today) == today) return;
    role.progress.online_bonus_id = 1;
    welfare.online_due = 0;
}

Claim claimOnlineGift(World& world, Role& role, u32 gift) {
    constexpr u32 grace = 5; // seconds by which the game's clock may be ahead
    u32& next = role.progress.online_bonus_id;
    require(gift != 0 && gift == next && world.now() + grace >= welfareOf(role).online_due, Error::notEarned);
    // The wait below is that of the gift to come, so next has to move on before the timer is
    // looked up. After the last gift it is 0 until beginOnlineGifts starts a new day.
    next = gift < WelfareRules::onlineGifts ? gift + 1 : 0;
    welfareOf(role).online_due = world.now() + TimerManager::getOnlineTimerByID(int(next));
    return grantRecipe(world, role, WelfareRules::onlineRecipe(gift));
}

// Coming back

void countVisit(World& world, Role& role) {
    using namespace WelfareRules;
    login_extension_t& kept = role.progress.extension;
    // The days are counted in the low 8 bits. Stopping at freeVipDays also keeps the count from
    // running over into the claimed bit in the same word.
    if (bitField(kept.give_vip, 0, 8) < freeVipDays) ++kept.give_vip;

    const u32 today = dateOf(world.now()), last = role.progress.last_login_date;
    // If at least as many days have passed as the weekday's number, the last visit was before this
    // week: on weekday 3, a visit 3 days ago clears the bits and one 2 days ago keeps them.
    if (last != 0 && daysBetween(last, today) >= weekdayOf(today)) kept.sealed_login_bits = 0;
}

Claim claimSignIn(World& world, Role& role, u32 id) {
    using namespace WelfareRules;
    u32& week = role.progress.extension.sealed_login_bits;
    // The last digit is a day or a tier, and the rest tells the kind: an id that ends in 3 has
    // number 3 and kind id - 3.
    const u32 number = id % 10, kind = id - number, today = u32(weekdayOf(role.progress.last_login_date));

    if (kind == streakIds) {
        require(longestStreak(week) >= tierOf(RewardTiers::loginStreak, number), Error::notEarned);
        claimBit(week, signInBit(id));
        return grantRecipe(world, role, streakRecipe(number));
    }

    // On weekday 4 he may repair days 1 to 3; day 4 itself comes only under todayIds.
    const bool repairs = kind == repairIds && number >= 1 && number < today;
    require(repairs || id == todayIds + today, Error::notEarned);
    claimBit(week, signInBit(id));
    if (repairs) {
        role.take(ItemId::gold, repairPrice);
        world.push(role.user_id, Cmd::signIn, {.gold_cost = repairPrice}); // only so does the game pay
    }
    return grantRecipe(world, role, dayRecipe(number));
}

// The level comes as gold that counts without having been paid, so his first payment is still to come.
Claim claimFreeVip(World& world, Role& role, u32) {
    using namespace WelfareRules;
    u16& word = role.progress.extension.give_vip;
    const u32 level = role.vipLevel();
    require(level > 0 || bitField(word, 0, 8) >= freeVipDays, Error::notEarned);
    claimBit(word, freeVipClaimedBit);

    const Claim reply = grantItems(role, {{ItemId::gold, freeVipGold(level)}});
    if (level == 0) {
        // This fills the gap up to the first level: if that asked for 100 and he had bought 30, he
        // would be credited with 70.
        role.buy_gold_spec = u32(GameData::getVipFunction(1, vipNeedGold)) - role.buy_gold;
        pushGoldBalance(world, role);
    }
    return reply;
}

// The first week, which is each role's own

u32 openingDay(const World& world, const Role& role) {
    // The day of creation is day 1, and two days later is day 3. The max keeps a clock set back
    // before the creation from giving less than 1.
    return u32(std::max(WelfareRules::daysBetween(dateOf(role.created), dateOf(world.now())), 0)) + 1;
}

Claim claimTarget(World& world, Role& role, u32 number) {
    using namespace WelfareRules;
    require(number >= 1 && number <= targetCount, Error::badData);
    require(openingDay(world, role) <= targetDays, Error::notOpen);

    const Target target = targetOf(number);
    // The order has to match the numbers of target.kind: 0 the sword, 1 the recharges, 2 the VIP
    // level.
    const u32 reached[] = {role.sword_level, rechargesIn(role.progress.new_target), role.vipLevel()};
    require(reached[target.kind] >= target.goal, Error::notEarned);
    // The same word holds the recharges that rechargesIn reads, so the bits of the targets must
    // stay clear of them.
    claimBit(role.progress.new_target, number - 1);
    return grantRecipe(world, role, targetRecipe(number));
}

// The best ever: one who is fed to another takes nothing back.
void noteBestFollower(World&, Role& role) {
    u32& word = role.progress.open_server_window;
    for (const follower_info_t& follower : role.followers) {
        const item* const card = GameData::getItem(follower.item_id);
        const u32 level = card ? GameData::getFollowerLevelByExp(follower.exp, card->quarty) : 0;
        // The old best is the lower bound, so it cannot fall, and the upper bound is the most that
        // the field can hold: with 40 kept, level 35 leaves 40 and level 300 gives 255.
        setBitField(word, 16, 8, std::clamp<u32>(level, bitField(word, 16, 8), 255));
        setBitField(word, 12, 4, std::clamp<u32>(follower.skill_level, bitField(word, 12, 4), 15));
    }
}

Claim claimPartnerGoal(World& world, Role& role, u32 goal) {
    using namespace WelfareRules;
    require(goal >= 1 && goal <= partnerGoals, Error::badData);
    // The goal is judged by the bests that noteBestFollower packed into the word, not by the
    // followers he has now.
    require(meetsPartnerGoal(role.progress.open_server_window, goal), Error::notEarned);
    claimBit(role.progress.open_server_window, partnerGoalBit(goal));
    return grantRecipe(world, role, partnerGoalRecipe(goal));
}

Claim claimVipSixGift(World& world, Role& role, u32) {
    require(role.vipLevel() >= WelfareRules::vipSixLevel, Error::notEarned);
    claimBit(role.progress.open_server_window, WelfareRules::vipSixBit);
    return grantRecipe(world, role, WelfareRules::vipSixRecipe);
}

void tellWelfareTimes(World& world, Role& role, cli_user_login_ex_out& reply) {
    // This goes first, since it may start a new round and change both of the online values below.
    beginOnlineGifts(role);
    reply.online_bonus_id = role.progress.online_bonus_id;
    // The max stops the unsigned difference from wrapping: a gift due at 1000 gives 60 at 940 and
    // 0 at 1040.
    reply.online_bonus_timer = std::max(welfareOf(role).online_due, world.now()) - world.now();
    reply.target_day = openingDay(world, role);
}

// Gift codes

cli_user_get_cdkey_prize_out
claimGiftCode(World& world, Role& role, const cli_user_get_cdkey_prize_in& request) {
    struct GiftCode {
        std::string_view code;
        u32 recipe;
    };
    constexpr GiftCode codes[] = {{"WELCOME", 3401}, {"FIFTHBELL", 3402}}; // new ones go to the end

    std::string typed(request.code.view());
    for (char& letter : typed) letter = char(std::toupper(static_cast<unsigned char>(letter)));
    const GiftCode* const found = std::ranges::find(codes, typed, &GiftCode::code);
    require(found != std::end(codes), Error::unknownCode);
    // The bit is the code's place in the table, so moving a code would make a used one pass for
    // another. The word has room for 32.
    require(!hasBit(welfareOf(role).codes_used, found - codes), Error::codeUsed);
    setBit(welfareOf(role).codes_used, found - codes);

    const List<item_unit_t> items = grantRecipe(world, role, found->recipe).items;
    pushGoods(world, role, items);
    return {.items = items};
}

const Rules welfareRules = {
    claim(PlatformBonusType::onlineTime, claimOnlineGift),
    claim(WelfareRules::signInType, claimSignIn),
    claim(PlatformBonusType::giveVip, claimFreeVip),
    claim(WelfareRules::targetType, claimTarget),
    claim(WelfareRules::partnerGoalType, claimPartnerGoal),
    claim(WelfareRules::vipSixType, claimVipSixGift),
    rule(Cmd::claimGiftCode, claimGiftCode),
    at(Occasion::newDay, countVisit),
    at(Occasion::login, noteBestFollower),
    inLogin(tellWelfareTimes),
};

} // namespace
} // namespace Server
