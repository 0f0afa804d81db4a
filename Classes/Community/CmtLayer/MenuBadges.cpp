/*
 * Decides from the player's state whether a menu shows a dot, and for one menu also a number. A
 * table pairs menus with tests; hasMenuDot finds the row, rejects a menu that isIgnorMenu names,
 * and then runs the test. Nothing is stored here, so an answer holds for the moment of the call
 * and must be asked for again after a change. The test of the functions menu calls hasMenuDot for
 * two other menus, so rows may build on one another as long as they form no circle.
 */
#include "Community/CmtLayer/MenuBadges.h"

#include "Community/MenuTag.h"
#include "Global.h"
#include "TimerManager.h"
#include "Tutorial/MenuFunctions.h"
#include "UserDataEx.h"

namespace {
using Player = const UserDataEx&;

// A bonus is due once its ID is not 0 and its timer has come down to 0 or below. With an ID of 0
// the timer is not even read.
bool isOnlineBonusDue(Player) {
    const TimerManager* const clock = TimerManager::getInstance();
    return clock->getOnlineBonusID() != 0 && clock->getOlineBonusTimer() <= 0;
}

bool isHarvestRipe(Player) { return TimerManager::getInstance()->getHasHarvest(); }

// The menu is a template argument because MenuDot holds a plain function pointer, which cannot
// carry a captured value.
template <kUIMenuTag preview> bool isUnseen(Player ex) { return !ex.isForeshowKnown(preview); }

struct MenuDot {
    kUIMenuTag menu;
    bool (*waits)(Player);
};

// The search stops at the first row of a menu, so a second row for the same menu would have no
// effect.
constexpr MenuDot menuDots[] = {
    // The bar
    {MenuTag::friends,
     [](Player ex) { return ex.friendRequests != 0 || (Global::isShareEnabled() && ex.hasInviteBonus()); }},
    {MenuTag::eventBoard, [](Player ex) { return ex.hasInviteBonus(); }},
    {MenuTag::onlineBonus, isOnlineBonusDue},
    {MenuTag::activities, [](Player ex) { return ex.activityFlag != 0; }},
    {MenuTag::functions,
     [](Player) { return hasMenuDot(MenuTag::wantedTasks) || hasMenuDot(MenuTag::fairy); }},
    {MenuTag::welfare, // whatever marks a tab of its window
     [](Player ex) {
         return ex.hasSealedLvBonus() || ex.hasCanGetGiveVIP() || ex.hasHelpAward() ||
                ex.hasOpenTargetBonus() || ex.giftBoxes != 0;
     }},
    {MenuTag::worldMap, [](Player ex) { return ex.hasCanGetMapStarReward().has_value(); }},
    {MenuTag::mallItems, [](Player ex) { return ex.isSaleNews(); }},
    {MenuTag::updateGift, [](Player ex) { return ex.hasUpdateBonus(); }},
    {MenuTag::arenaPreview, isUnseen<MenuTag::arenaPreview>},
    {MenuTag::guildPreview, isUnseen<MenuTag::guildPreview>},
    {MenuTag::dharmaPreview, isUnseen<MenuTag::dharmaPreview>},
    {MenuTag::teamPreview, isUnseen<MenuTag::teamPreview>},
    {MenuTag::uniqueKungFuPreview, isUnseen<MenuTag::uniqueKungFuPreview>},
    {MenuTag::secondActivityPreview, isUnseen<MenuTag::secondActivityPreview>},

    // The pop-up
    {MenuTag::sealedWindow, [](Player ex) { return ex.hasSealedBonus(); }},
    {MenuTag::loginStreak, [](Player ex) { return ex.hasSealedLoginBonus(); }},
    {MenuTag::farm, isHarvestRipe},
    {MenuTag::wantedTasks, [](Player ex) { return ex.hasCanCommitWantedTask(); }},
    {MenuTag::fairy, [](Player ex) { return !ex.hasWorshipFairy(); }},
    {MenuTag::sealedWindowAlias, [](Player ex) { return ex.hasPlatformBonus(); }},
    {MenuTag::offlineExp, [](Player ex) { return ex.hasWelfareBonus(); }},
    {MenuTag::welfareActivity4, [](Player ex) { return ex.hasOpenTargetBonus(); }},
    {MenuTag::vip6Gift, [](Player ex) { return ex.hasOpenVip6Bonus(); }},
    {MenuTag::openingGift, [](Player ex) { return ex.hasOpenCountryBonus(); }},
};
} // namespace

// A menu without a row has no dot. The end of the table must be ruled out before dot is
// dereferenced.
bool hasMenuDot(kUIMenuTag menu) {
    const auto* const dot = std::ranges::find(menuDots, menu, &MenuDot::menu);
    return dot != std::end(menuDots) && !isIgnorMenu(menu) && dot->waits(*UserDataEx::shareInstance());
}

int menuCount(kUIMenuTag menu) {
    return menu == MenuTag::wantedTasks ? UserDataEx::shareInstance()->hasCanAcceptWantedTask() : 0;
}
