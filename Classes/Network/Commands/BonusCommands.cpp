// Nearly every reward is claimed with one command. One table says for each type what it brings, and where the
// player's state keeps that it is claimed. Beside it: gift codes, signing in, and the platform's membership.
#include "HelpUtility.h"
#include "Network/Messages/Bonus.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Rules/GiftRules.h"
#include "Rules/PastimeRules.h"
#include "Rules/WelfareRules.h"
#include "TimerManager.h"
#include "UpdateAbility.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"

namespace {

using Claim = cli_user_get_platform_bonus_out;

// The ids of the membership's gifts. Those for levels count from 1.
enum BlueVipGiftId : u32 {
    // Level gifts 1 to 20 take bits 0 to 19 of blueVipLevelGifts. The ids below must stay above
    // this one, or a single claim would set two marks in markBlueVipGift.
    lastLevelGiftId = 20,
    newbieGiftId = 25,
    dailyLevelGiftId = 33,
    dailyYearGiftId = 34
};

} // namespace

// Requests

int OnlineManager::userGetPlatformBonusToOnline(u32 bonusType, u32 bonusId, const Price& price) {
    // The price stays on this side until the reply comes, and is paid then unless the claim's
    // recipe names its own inputs.
    return sendDataToOnline(Cmd::claimBonus, {.bonus_type = bonusType, .bonus_id = bonusId}, price);
}

int OnlineManager::userGetNewbieBlueVipGift() {
    return userGetPlatformBonusToOnline(PlatformBonusType::blueVip, newbieGiftId);
}

// The level is the gift's id, so it must stay within 1 to 20; 25, for one, would ask for the
// newbie gift.
int OnlineManager::userGetLevelBlueVipGift(u32 level) {
    return userGetPlatformBonusToOnline(PlatformBonusType::blueVip, level);
}

int OnlineManager::userGetDailyBlueVipLvGift() {
    return userGetPlatformBonusToOnline(PlatformBonusType::blueVip, dailyLevelGiftId);
}

int OnlineManager::userGetDialyYearBlueVipGift() {
    return userGetPlatformBonusToOnline(PlatformBonusType::blueVip, dailyYearGiftId);
}

int OnlineManager::userLoginSignInToOnline(u32 value) {
    return sendDataToOnline(Cmd::signIn, {.value = value});
}

int OnlineManager::userGetCDKeyPrize(std::string_view code) {
    return sendDataToOnline(Cmd::claimGiftCode, {.code = code});
}

int OnlineManager::userGetQQVip(u32 value) { return sendDataToOnline(Cmd::getMembership, {.value = value}); }

// What a claim brings

namespace {

// Fills the credit of a rule that brings no items, since the reply's handler calls credit without
// testing for null.
void nothing(const Claim&) {}
void addItems(const Claim& claim) { CommonUtility::addLocalItems(claim.items); }
// Displays the items but adds none of them to the local state.
void showItems(const Claim& claim) { networkHooks().showRewardTip(claim.items); }
// Asks the server for the attributes instead of adding up the claim's items here.
void fetchAttributes(const Claim&) { OnlineManager::sharedManager()->getUserAttrToOnline(); }

void buyItems(const Claim& claim) {
    addItems(claim);
    OnlineManager::sharedManager()->userGetPackageToOnline();
}

// The recipe has the amounts, so of the list only the partners' cards count.
void addByRecipe(const Claim& claim) {
    constexpr u32 partnerUnit = 7;

    const SwapItem_t* const recipe = GameData::getSwapItem(claim.recipe_id);
    // Without a recipe the claim's own list supplies the amounts.
    CommonUtility::addLocalItems(recipe ? recipe->itemsOut : claim.items);
    // Runs with or without a recipe. Each card entry makes one partner, whatever its count, and
    // other classes are passed over.
    for (const item_unit_t& entry : claim.items) {
        if (itemClassOf(entry.item_id) != ItemClass::card) continue;
        PartnerData* const partner = PartnerData::create();
        partner->unit.unitType = partnerUnit;
        UserData::sharedInstance()->partners.push_back(partner);
    }
}

// Also the credit for every type that has no rule of its own, hence the fetch of the bag to bring
// in what was exchanged.
void trade(const Claim& claim) {
    addByRecipe(claim);
    OnlineManager::sharedManager()->userGetPackageToOnline();
}

void addBlueVipGift(const Claim& claim) {
    addByRecipe(claim);
    // Without a recipe, addByRecipe has already added the claim's list, and adding it again would
    // double the gift.
    if (GameData::getSwapItem(claim.recipe_id)) addItems(claim); // both, where there are two
}

// Where the player's state keeps that it is claimed

// Above its bits, a word may count something else.
template <auto word, u32 bits = 32> void setClaimedBit(UserDataEx& ex, u32 id) {
    // Ids count from 1, so id 3 sets bit 2. With a limit of 8, id 9 is ignored and the bits above
    // stay as they are.
    if (id <= bits) setBit(ex.*word, i64(id) - 1);
}

// For prizes that are claimed once as a whole: the field takes a fixed state and the id is not
// used.
template <auto state> void setPrizeClaimed(UserDataEx& ex, u32) { ex.*state = EventRules::claimed; }

void startNextOnlineGift(UserDataEx&, u32 gift) {
    // Each gift leads to the next, and the last one to 0. The timer is then set for that new
    // number, not for the gift just claimed.
    const int next = gift < WelfareRules::onlineGifts ? int(gift) + 1 : 0;
    TimerManager& clock = *TimerManager::getInstance();
    clock.setOnlineBonusID(next);
    clock.setOlineBonusTimer(TimerManager::getOnlineTimerByID(next));
}

void markLoginDay(UserDataEx& ex, u32 day) {
    constexpr u32 days = 7;
    // The bit is added, not set, so it must be tested first: day 3 adds 4, and adding 4 a second
    // time would carry into day 4's bit.
    if (day >= 1 && day <= days && !hasBit(EventRules::loginClaimsIn(ex.loginBonus), day - 1))
        ex.loginBonus += 1 << (day - 1);
}

void markSignIn(UserDataEx& ex, u32 id) { setBit(ex.weekLogin, WelfareRules::signInBit(id)); }
void markFreeVip(UserDataEx& ex, u32) { setBit(ex.giveVip, WelfareRules::freeVipClaimedBit); }
void markVipSix(UserDataEx& ex, u32) { setBit(ex.openServer, WelfareRules::vipSixBit); }
// Shares the word openServer with the flag of markVipSix, so the two bit numbers must not meet.
void markPartnerGoal(UserDataEx& ex, u32 goal) { setBit(ex.openServer, WelfareRules::partnerGoalBit(goal)); }
void markGratitude(UserDataEx& ex, u32) { setBit(ex.gratitude, 0); }

void markWorship(UserDataEx& ex, u32) {
    using namespace Pastimes;
    // The word holds a flag and, from worshipCountBit up, a counter. The counter rises while the
    // flag is still clear, so this test has to come before the flag is set; a second claim then
    // changes nothing.
    if (!hasBit(ex.fairy, worshippedBit)) ex.fairy += 1u << worshipCountBit;
    setBit(ex.fairy, worshippedBit);
}

void markStars(UserDataEx& ex, u32 id) {
    // One claim id encodes both the map and the reward on it. The map says whether the hard or the
    // normal record is marked.
    const StarMap map = StarMap::ofClaim(id);
    map.markClaimed(map.hard ? ex.hardStarClaimed : ex.normalStarClaimed, StarMap::rewardOfClaim(id));
}

// Takes over the number of the shake instead of counting up, so the same reply twice gives the
// same result.
void countShake(UserDataEx& ex, u32 shake) { ex.treasureBowl = i32(shake); }

void countPrayers(UserDataEx& ex, u32 id) {
    // The id tells how many draws were bought; an id that matches neither kind adds none.
    for (const EventRules::Prayer& prayer : {EventRules::onePrayer, EventRules::tenPrayers})
        if (id == prayer.claimId) ex.prayCount += prayer.draws;
}

void addDoubledTime(UserDataEx&, u32) {
    TimerManager& clock = *TimerManager::getInstance();
    // Added to the time still left, so a claim made while the bonus runs extends it.
    clock.setDoubleExpTimer(clock.getDoubleExpTimer() + EventRules::doubledSeconds);
}

void markBlueVipGift(UserDataEx& ex, u32 gift) {
    // Gift 20 sets bit 19. An id outside the levels and the three below, such as 0 or 22, marks
    // nothing.
    if (gift >= 1 && gift <= lastLevelGiftId) setBit(ex.blueVipLevelGifts, gift - 1);
    if (gift == newbieGiftId) ex.blueVipGot[UserDataEx::newbieGift] = 1;
    if (gift == dailyLevelGiftId) ex.blueVipGot[UserDataEx::dailyLevelGift] = 1;
    if (gift == dailyYearGiftId) ex.blueVipGot[UserDataEx::dailyYearGift] = 1;
}

// One row of the claim table: how a type is credited, how it is marked as claimed, and which note
// tells of it. Credit is required, as it is called unchecked; mark and note may be null and are
// then skipped.
struct BonusRule {
    enum Payload { withClaim, alone };

    u32 type;
    void (*credit)(const Claim&);
    void (*mark)(UserDataEx&, u32 id) = nullptr;
    const char* note = nullptr;
    // Decides whether the note carries the claim or goes out with no data. A listener relies on
    // one or the other, so changing it in a row changes what that listener receives.
    Payload payload = withClaim;
};

// Finds a rule for any type, so callers need no null check. Both the fallback and the table are
// static, which keeps the returned reference valid.
const BonusRule& ruleFor(u32 bonusType) {
    using namespace PlatformBonusType;
    using Ex = UserDataEx;
    // Neither marks nor notes. Its type 0 stands in for the claim's real type, so a caller
    // comparing rule.type sees 0 for a type without a row.
    static constexpr BonusRule anyOther = {0, trade};
    static constexpr BonusRule rules[] = {
        {onlineTime, addItems, startNextOnlineGift, "GET_BONUS_DAILY_ONLINE_TYPE"},
        {welcome, addItems},
        {loginDays, addItems, markLoginDay},
        {GiftRules::vipGiftType, addByRecipe, setClaimedBit<&Ex::vipGiftClaimed>},
        {WelfareRules::targetType, addByRecipe, setClaimedBit<&Ex::newTarget, 16>},
        {secondRecharge, addItems, setPrizeClaimed<&Ex::secondRecharge>},
        {WelfareRules::vipSixType, addByRecipe, markVipSix},
        {WelfareRules::partnerGoalType, addByRecipe, markPartnerGoal},
        {levelTarget, addItems, setClaimedBit<&Ex::levelClaimed>, "GET_PLATFORM_BONUS_EARLY_NOT"},
        {fightTarget, addItems, setClaimedBit<&Ex::fightClaimed>, "GET_PLATFORM_BONUS_EARLY_NOT"},
        {fairy, addItems, markWorship},
        {dailyVip, showItems, nullptr, "GET_DAILY_VIP_FAKE_NOTE"},
        {invitation, addItems, setClaimedBit<&Ex::invite, 8>},
        {activeDegree, addItems, setClaimedBit<&Ex::helpClaimed>, "GET_ACTIVE_DEGREE_NOTE"},
        {CommerceRules::giftType, addByRecipe, setClaimedBit<&Ex::rechargeFlags>}, // and the board's feedback
        {update, addItems, nullptr, "GET_UPDATE_BONUS_NOTE"},
        {EventRules::rechargeClaim, addByRecipe, setClaimedBit<&Ex::rechargeActivity, 8>},
        {EventRules::consumeClaim, addByRecipe, setClaimedBit<&Ex::consumeActivity, 8>},
        {WelfareRules::signInType, addByRecipe, markSignIn},
        {missionStars, addItems, markStars, "GET_MISSION_STARS_PRIZE"},
        {treasureBowl, addItems, countShake},
        {goldPackage, buyItems, countPrayers},
        {weekend, nothing, addDoubledTime},
        {CommerceRules::freshmanFund.claimType, addByRecipe, setClaimedBit<&Ex::freshFundClaimed>},
        {CommerceRules::levelFund.claimType, addByRecipe, setClaimedBit<&Ex::levelFundClaimed>},
        {blueVip, addBlueVipGift, markBlueVipGift, "QQ_BLUE_VIP_GIFT_NOTE"},
        {giveVip, addItems, markFreeVip},
        {gratitude, fetchAttributes, markGratitude, "GRATITUDE_FEEDBACK_AWARD"},
        {titlePrize,
         fetchAttributes,
         setPrizeClaimed<&Ex::titlePrize>,
         "GET_PLATFORM_HEROTITLE_PRIZE",
         BonusRule::alone},
        {guildBoss, addByRecipe},
        {chaosPrize,
         fetchAttributes,
         setPrizeClaimed<&Ex::chaosPrize>,
         "GET_PLATFORM_CHAOS_PRIZE",
         BonusRule::alone},
        {vipShop, addItems, nullptr, "VIP_BONUS_VIP_SHOP_GET_NOT"},
        {exEvent, showItems, nullptr, "EVENT_EX_DATA_STATE_BONUS_GET_SUCC", BonusRule::alone},
        {godOfWealth, fetchAttributes, nullptr, "GET_GOD_OF_WEATHS_GET", BonusRule::alone},
    };
    // The search below stops at the first match, so a second row with the same type would never be
    // used.
    static_assert(std::ranges::all_of(rules,
                                      [](const BonusRule& rule) {
                                          return std::ranges::count(rules, rule.type, &BonusRule::type) == 1;
                                      }),
                  "two claims have one number");
    const auto* rule = std::ranges::find(rules, bonusType, &BonusRule::type);
    return rule == std::end(rules) ? anyOther : *rule;
}

} // namespace

// Replies

static void userGetPlatformBonusToOnlineCbk(const Claim& claim, const Price& price) {
    const SwapItem_t* const exchange = GameData::getSwapItem(claim.recipe_id);
    // A recipe with inputs decides the cost, and the price kept with the request is then ignored.
    // It is paid if there is no recipe or the recipe takes nothing in.
    pay(exchange && !exchange->itemsIn.empty() ? exchange->itemsIn : price);

    const BonusRule& rule = ruleFor(claim.bonus_type);
    rule.credit(claim);
    // The daily note follows the mark, so listeners find the claim already recorded; types without
    // a mark do not post it.
    if (rule.mark) {
        rule.mark(*UserDataEx::shareInstance(), claim.bonus_id);
        post("HAS_DAILY_NOTE");
    }
    if (rule.note && rule.payload == BonusRule::withClaim) post(rule.note, claim);
    else if (rule.note) post(rule.note);

    if (rule.type == PlatformBonusType::activeDegree || rule.type == PlatformBonusType::blueVip)
        networkHooks().showAwardLayer(claim.items, true);
    // These two go out for every claim, after the type's own note, including types that have no
    // rule.
    post("GET_PLATFORM_ONLINE_BONUS_NOTE", claim);
    post("GET_PLATFORM_BONUS_NOTE", claim);
}

// Leaves the player's state alone: nothing was deducted when asking, so there is nothing to give
// back.
static void claimRefused() { post("GET_PLATFORM_RAND_BONUS_NOTE"); }

static void userLoginSignInToOnlineCbk(const cli_user_login_sign_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("LOG_IN_SIGN_IN_NOTE");
}

static void userGetCDKeyPrizeCbk(const cli_user_get_cdkey_prize_out& reply) {
    UpdateAbility::Update(reply.items);
    post("GET_CD_KEY_PRIZE_NOTE", reply);
}

static void userGetQQVipCbk(const cli_user_get_qq_vip_out& reply) {
    constexpr i32 blue = 4;
    const auto membership = std::ranges::find(reply.memberships, blue, &qq_vip_info_t::vip_kind);
    // A reply without a blue entry leaves the membership known so far unchanged.
    if (membership == reply.memberships.end()) return;

    UserDataEx& ex = *UserDataEx::shareInstance();
    // The level counts only while the membership is active; otherwise 0 is stored, even if the
    // entry still names a level.
    ex.blueVip = membership->is_vip > 0 ? u8(membership->vip_level) : 0;
    ex.yearBlueVip = u8(membership->is_year_vip);
}

// Claiming is the one command here with an error handler.
static const Replies bonusReplies = {
    handled(Cmd::claimBonus, userGetPlatformBonusToOnlineCbk, checked).onError(claimRefused),
    handled(Cmd::signIn, userLoginSignInToOnlineCbk, checked),
    handled(Cmd::claimGiftCode, userGetCDKeyPrizeCbk),
    handled(Cmd::getMembership, userGetQQVipCbk),
};
