// Nearly every reward is claimed with one command, whose type says what the reply does. Beside it: gift
// codes, signing in, and the platform's membership.
#include "Network/Messages/Bonus.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/Reward.h"

namespace {

using Claim = cli_user_get_platform_bonus_out;

// The ids of the membership's gifts. Those for levels count from 1.
enum BlueVipGiftId : u32 {
    lastLevelGiftId = 20,
    newbieGiftId = 25,
    dailyLevelGiftId = 33,
    dailyYearGiftId = 34
};

} // namespace

// Requests

int OnlineManager::userGetPlatformBonusToOnline(u32 bonusType, u32 bonusId) {
    return sendDataToOnline(Cmd::claimBonus, {.bonus_type = bonusType, .bonus_id = bonusId});
}

int OnlineManager::userGetNewbieBlueVipGift() {
    return userGetPlatformBonusToOnline(PlatformBonusType::blueVip, newbieGiftId);
}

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

// What a claim can do

namespace {

void nothing(const Claim&) {}
void addItems(const Claim& claim) { CommonUtility::addLocalItems(claim.items); }
void showItems(const Claim& claim) { networkHooks().showRewardTip(claim.items); }
void markTitlePrize(const Claim&) { UserDataEx::shareInstance()->titlePrize = UserDataEx::prizeClaimed; }
void markChaosPrize(const Claim&) { UserDataEx::shareInstance()->chaosPrize = UserDataEx::prizeClaimed; }

// The recipe has the amounts, so of the list only the partners' cards count.
void applyRecipe(const Claim& claim) {
    constexpr u32 partnerUnit = 7;

    if (const SwapItem_t* recipe = GameData::getSwapItem(claim.recipe_id)) {
        for (const auto& [id, count] : recipe->itemsIn) applyCost(id, count);
        CommonUtility::addLocalItems(recipe->itemsOut);
    }
    for (const item_unit_t& entry : claim.items) {
        if (itemClassOf(entry.item_id) != ItemClass::card) continue;
        PartnerData* const partner = PartnerData::create();
        partner->unit.unitType = partnerUnit;
        UserData::sharedInstance()->partners.push_back(partner);
    }
}

void applyBlueVipGift(const Claim& claim) {
    applyRecipe(claim);
    addItems(claim);

    UserDataEx& ex = *UserDataEx::shareInstance();
    const u32 gift = claim.bonus_id;
    if (gift >= 1 && gift <= lastLevelGiftId) setBit(ex.blueVipLevelGifts, gift - 1);
    if (gift == newbieGiftId) ex.blueVipGot[UserDataEx::newbieGift] = 1;
    if (gift == dailyLevelGiftId) ex.blueVipGot[UserDataEx::dailyLevelGift] = 1;
    if (gift == dailyYearGiftId) ex.blueVipGot[UserDataEx::dailyYearGift] = 1;
}

struct BonusRule {
    enum Payload { withClaim, alone };

    u32 type;
    void (*apply)(const Claim&);
    const char* note = nullptr;
    Payload payload = withClaim;
};

const BonusRule& ruleFor(u32 bonusType) {
    using namespace PlatformBonusType;
    static constexpr BonusRule anyOther = {0, applyRecipe};
    static constexpr BonusRule rules[] = {
        {onlineTime, addItems, "GET_BONUS_DAILY_ONLINE_TYPE"},
        {1103, addItems},
        {loginDays, addItems},
        {secondRecharge, addItems},
        {levelTarget, addItems, "GET_PLATFORM_BONUS_EARLY_NOT"},
        {fightTarget, addItems, "GET_PLATFORM_BONUS_EARLY_NOT"},
        {fairy, addItems},
        {dailyVip, showItems, "GET_DAILY_VIP_FAKE_NOTE"},
        {invitation, addItems},
        {activeDegree, addItems, "GET_ACTIVE_DEGREE_NOTE"},
        {update, addItems, "GET_UPDATE_BONUS_NOTE"},
        {missionStars, addItems, "GET_MISSION_STARS_PRIZE"},
        {treasureBowl, addItems},
        {goldPackage, addItems},
        {weekend, nothing},
        {blueVip, applyBlueVipGift, "QQ_BLUE_VIP_GIFT_NOTE"},
        {giveVip, addItems},
        {gratitude, nothing, "GRATITUDE_FEEDBACK_AWARD"},
        {titlePrize, markTitlePrize, "GET_PLATFORM_HEROTITLE_PRIZE", BonusRule::alone},
        {guildBoss, addItems},
        {chaosPrize, markChaosPrize, "GET_PLATFORM_CHAOS_PRIZE", BonusRule::alone},
        {vipShop, addItems, "VIP_BONUS_VIP_SHOP_GET_NOT"},
        {exEvent, showItems, "EVENT_EX_DATA_STATE_BONUS_GET_SUCC", BonusRule::alone},
        {godOfWealth, nothing, "GET_GOD_OF_WEATHS_GET", BonusRule::alone},
    };
    const auto* rule = std::ranges::find(rules, bonusType, &BonusRule::type);
    return rule == std::end(rules) ? anyOther : *rule;
}

} // namespace

// Replies

static void userGetPlatformBonusToOnlineCbk(const Claim& claim) {
    const BonusRule& rule = ruleFor(claim.bonus_type);
    rule.apply(claim);
    if (rule.note && rule.payload == BonusRule::withClaim) post(rule.note, claim);
    else if (rule.note) post(rule.note);

    if (rule.type == PlatformBonusType::activeDegree || rule.type == PlatformBonusType::blueVip)
        networkHooks().showAwardLayer(claim.items, true);
    post("GET_PLATFORM_ONLINE_BONUS_NOTE", claim);
    post("GET_PLATFORM_BONUS_NOTE", claim);
}

static void claimRefused() { post("GET_PLATFORM_RAND_BONUS_NOTE"); }

static void userLoginSignInToOnlineCbk(const cli_user_login_sign_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("LOG_IN_SIGN_IN_NOTE");
}

static void userGetQQVipCbk(const cli_user_get_qq_vip_out& reply) {
    constexpr i32 blue = 4;
    const auto membership = std::ranges::find(reply.memberships, blue, &qq_vip_info_t::vip_kind);
    if (membership == reply.memberships.end()) return;

    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.blueVip = membership->is_vip > 0 ? u8(membership->vip_level) : 0;
    ex.yearBlueVip = u8(membership->is_year_vip);
}

static const Replies bonusReplies = {
    handled(Cmd::claimBonus, userGetPlatformBonusToOnlineCbk, checked).onError(claimRefused),
    handled(Cmd::signIn, userLoginSignInToOnlineCbk, checked),
    posted(Cmd::claimGiftCode, "GET_CD_KEY_PRIZE_NOTE"),
    handled(Cmd::getMembership, userGetQQVipCbk),
};
