/*
 * Answers what icon, button and menu belong to a function, and works out which menus are hidden
 * from the player. The lookups all search one table, by function or by menu, and fall back to an
 * empty entry. The hidden menus are kept in a map in TutorialManager, from the menu to the
 * function that hides it. refreshIgnorMenu() builds this map anew and isIgnorMenu() only reads it,
 * so a change in the player's state has no effect until the next refresh.
 */
#include "Tutorial/MenuFunctions.h"

#include "Community/MenuTag.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/Functions.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/FormatText.h"

#include <algorithm>

namespace {

using namespace MenuTag;

// The defaults are also the answer for a function or menu without a row: id 0, no image and no
// tags.
struct Entry {
    int id = 0;
    const char* image = nullptr;
    // The button is the one to press in the town, the menu is what it leads to. They differ for a
    // panel that is reached through another: the farm has the button `functions` and the menu
    // `farm`.
    Tag button = none, menu = none;
};

// Where several share a menu, the first stands for it.
constexpr Entry functionTable[] = {
    {Function::training, "role_unselect.png", none, role},
    {Function::smithy, "strengthen_unselect.png", smithy, smithy},
    {Function::upgrading, "strengthen_unselect.png", smithy, smithy},
    {Function::gems, "strengthen_unselect.png", smithy, smithy},
    {Function::washing, "strengthen_unselect.png", smithy, smithy},
    {Function::refining, "strengthen_unselect.png", smithy, smithy},
    {Function::skills, "skill_unselect.png", skills, skills},
    {Function::ultimateSkill, "skill_unselect.png", skills, skills},
    {Function::meridians, "meridians.png", helper, meridians}, // they have no button of their own
    {Function::followers, "partner_get.png", followerDraws, followers},
    {Function::prestige, "prestige_unselect.png", none, role},
    {Function::moneyTree, "tree.png", functions, moneyTree},
    {Function::rankings, "hero_rank_unselect.png", rankings, rankings},
    {Function::farm, "plant.png", functions, farm},
    {Function::eliteBosses, "elite_mission.png", functions, eliteBosses},
    {Function::arena, "sports.png", arena, arena},
    {Function::activities, "active.png", activities, activities},
    {Function::wantedTasks, "wanted_btn.png", functions, wantedTasks},
    {Function::tower, "tower.png", functions, tower},
    {Function::fairy, "fairy_unselect.png", functions, fairy},
    {Function::friends, "friend.png", friends, friends},
    {Function::escort, "bodyguard.png", functions, escort},
    {Function::starStones, "star_house.png", starStones, starStones},
    {Function::dailyActivity, "welfare_unselect.png", welfare, welfare},
    {Function::hardMissions, "hard_mission.png", worldMap, hardMissions},
    {Function::updateGift, "update_gift_icon.png", updateGift, updateGift},
    {Function::flySword, "flysword.png", flySwordPreview, flySword},
    {Function::worldMap, "map_unselect.png", worldMap, worldMap},
    {Function::helper, "little_helper.png", helper, helper},
    {Function::bag, "item_40701.png", bag, bag},
    {Function::treasureMissions, "treasures.png", functions, treasureMissions},
    {Function::uniqueKungFu, "unique_kungfu.png", uniqueKungFu, uniqueKungFu},
    {Function::firstRecharge, "first_recharge_gift_get.png", activityPreview, activityPreview},
    {Function::secondRecharge, "second_recharge_gift_get.png", secondActivityPreview, secondActivityPreview},
    {Function::flySwordPreview, "flysword.png", flySwordPreview, flySwordPreview},
    {Function::arenaPreview, "sports_2.png", arenaPreview, arenaPreview},
    {Function::followerDraws, "partner_get.png", followerDraws, followerDraws},
    {Function::guildPreview, "gang.png", guildPreview, guildPreview},
    {Function::guild, "gang.png", guild, guild},
    {Function::templePreview, "dharma.png", dharmaPreview, dharmaPreview},
    {Function::temple, "dharma.png", activities, activities},
    {Function::teamPreview, "group.png", teamPreview, teamPreview},
    {Function::teamMissions, "group.png", functions, teamMissions},
    {Function::uniqueKungFuPreview, "unique_kungfu.png", uniqueKungFuPreview, uniqueKungFuPreview},
    {Function::heroTitles, "herotitle.png", heroTitles, heroTitles},
};

// The menus that wait for a function to open.
constexpr std::pair<int, Tag> gates[] = {
    {Function::guild, guild},
    {Function::worldMap, worldMap},
    {Function::helper, helper},
    {Function::skills, skills},
    {Function::smithy, smithy},
    {Function::rankings, rankings},
    {Function::moneyTree, moneyTree},
    {Function::meridians, meridians},
    {Function::fairy, functions},
    {Function::treasureMissions, treasureMissions},
    {Function::farm, farm},
    {Function::eliteBosses, eliteBosses},
    {Function::activities, activities},
    {Function::fairy, fairy},
    {Function::followers, followers},
    {Function::arena, arena},
    {Function::friends, friends},
    {Function::escort, escort},
    {Function::tower, tower},
    {Function::starStones, starStones},
    {Function::wantedTasks, wantedTasks},
    {Function::teamMissions, teamMissions},
    {Function::flySword, flySword},
    {Function::uniqueKungFu, uniqueKungFu},
    {Function::heroTitles, heroTitles},
};

// Searches by whichever column is passed and returns a copy of the first match, so the order of
// the rows matters. The menu `smithy` gives Function::smithy and not upgrading or gems, which come
// later; `role` gives training and not prestige.
template <class Key> Entry firstWith(Key Entry::*column, Key value) {
    const auto found = std::ranges::find(functionTable, value, column);
    return found == std::end(functionTable) ? Entry{} : *found;
}

std::string imageOf(const Entry& function) {
    // Training shows the portrait of the player's hero: role 3 gives headicon/headicon_3.png. The
    // menu `role` gets the same picture, because training is its first row.
    if (function.id == Function::training)
        return formatText("headicon/headicon_%d.png", UserData::sharedInstance()->hero->roleId);
    // An entry that was not found has a null image and gives an empty string, which callers test
    // before they set an icon.
    return function.image ? std::string("CCBCommunityResource/") + function.image : "";
}

} // namespace

std::string getFuncImg(int funcId) { return imageOf(firstWith(&Entry::id, funcId)); }
std::string getMenuImg(kUIMenuTag menu) { return imageOf(firstWith(&Entry::menu, menu)); }

// One lookup answers both tags. For an unknown function `menu` is overwritten too, with `none`.
int getButtonTag(int funcId, kUIMenuTag& menu) {
    const Entry function = firstWith(&Entry::id, funcId);
    menu = function.menu;
    return function.button;
}

kUIMenuTag getMenuTag(int funcId) { return firstWith(&Entry::id, funcId).menu; }
int getMenuFuncId(kUIMenuTag menu) { return firstWith(&Entry::menu, menu).id; }

void addOpeningGlow(Node* button) {
    // LiftedControl looks for the glow under this same number, so the two constants must stay
    // equal.
    constexpr int glowTag = 1000;

    // A second call replaces the glow, and so starts its time again, instead of laying another on
    // top.
    button->removeChildByTag(glowTag);
    if (Sprite* const glow =
            place(button, EffectResource::spriteWithEffect(23, 5.0f), button->getContentSize().centre()))
        glow->tag = glowTag;
}

bool isIgnorMenu(int menu) { return TutorialManager::getInstance()->ignoredMenus.contains(menu); }

void refreshIgnorMenu() {
    const UserDataEx& player = *UserDataEx::shareInstance();
    auto& ignored = TutorialManager::getInstance()->ignoredMenus;
    // The map is emptied but its old content kept, so that the loop over the gates can tell a
    // newly hidden menu from one that was hidden before.
    const auto before = std::exchange(ignored, {});

    // Counts through the tags themselves, so it relies on the preview tags standing next to each
    // other in MenuTag, with these two as the first and last.
    for (int preview = activityPreview; preview <= secondActivityPreview; ++preview) {
        const int function = getMenuFuncId(Tag(preview));
        if (!player.isForeShowFuncEnabled(function)) ignored[preview] = function;
    }
    // A function may guard more than one menu: the fairy stands in the list twice, so `functions`
    // and `fairy` open together.
    for (const auto& [function, menu] : gates) {
        if (player.isFuncEnabled(function)) continue;
        // Logged when a menu becomes hidden, not again at each refresh while it stays so.
        if (!before.contains(menu)) logLine("apple......func %d is invisible", function);
        ignored[menu] = function;
    }
    // The gift depends on a bonus that is waiting, not on an open function, and so has no gate.
    if (!player.hasUpdateBonus()) ignored[updateGift] = Function::updateGift;
}
