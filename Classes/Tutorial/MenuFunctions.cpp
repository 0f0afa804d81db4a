#include "Tutorial/MenuFunctions.h"

#include "Community/MenuTag.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/FormatText.h"

#include <algorithm>

namespace {

using namespace MenuTag;

constexpr int roleFunction = 1001;
constexpr int updateGiftFunction = 2013;

struct Function {
    int id = 0;
    const char* image = nullptr;
    Tag button = none, menu = none;
};

// Where several share a menu, the first stands for it.
constexpr Function functionTable[] = {
    {roleFunction, "role_unselect.png", none, role},
    {1002, "strengthen_unselect.png", smithy, smithy},
    {1014, "strengthen_unselect.png", smithy, smithy},
    {2009, "strengthen_unselect.png", smithy, smithy},
    {1017, "strengthen_unselect.png", smithy, smithy},
    {2019, "strengthen_unselect.png", smithy, smithy},
    {1003, "skill_unselect.png", skills, skills},
    {1032, "skill_unselect.png", skills, skills},
    {1004, "meridians.png", helper, meridians}, // they have no button of their own
    {1006, "partner_get.png", followerDraws, followers},
    {1007, "prestige_unselect.png", none, role},
    {2002, "tree.png", functions, moneyTree},
    {1011, "hero_rank_unselect.png", rankings, rankings},
    {1012, "plant.png", functions, farm},
    {1013, "elite_mission.png", functions, eliteBosses},
    {1015, "sports.png", arena, arena},
    {1016, "active.png", activities, activities},
    {1019, "wanted_btn.png", functions, wantedTasks},
    {1020, "tower.png", functions, tower},
    {2005, "fairy_unselect.png", functions, fairy},
    {2006, "friend.png", friends, friends},
    {2008, "bodyguard.png", functions, escort},
    {2010, "star_house.png", starStones, starStones},
    {2012, "welfare_unselect.png", welfare, welfare},
    {2011, "hard_mission.png", worldMap, hardMissions},
    {updateGiftFunction, "update_gift_icon.png", updateGift, updateGift},
    {1021, "flysword.png", flySwordPreview, flySword},
    {2015, "map_unselect.png", worldMap, worldMap},
    {2016, "little_helper.png", helper, helper},
    {2017, "item_40701.png", bag, bag},
    {2018, "treasures.png", functions, treasureMissions},
    {2025, "unique_kungfu.png", uniqueKungFu, uniqueKungFu},
    {1022, "first_recharge_gift_get.png", activityPreview, activityPreview},
    {1033, "second_recharge_gift_get.png", secondActivityPreview, secondActivityPreview},
    {1023, "flysword.png", flySwordPreview, flySwordPreview},
    {1024, "sports_2.png", arenaPreview, arenaPreview},
    {1027, "partner_get.png", followerDraws, followerDraws},
    {1028, "gang.png", guildPreview, guildPreview},
    {2022, "gang.png", guild, guild},
    {1029, "dharma.png", dharmaPreview, dharmaPreview},
    {2023, "dharma.png", activities, activities},
    {1030, "group.png", teamPreview, teamPreview},
    {2024, "group.png", functions, teamMissions},
    {1031, "unique_kungfu.png", uniqueKungFuPreview, uniqueKungFuPreview},
    {2026, "herotitle.png", heroTitles, heroTitles},
};

// The menus that wait for a function to open.
constexpr std::pair<int, Tag> gates[] = {
    {2022, guild},       {2015, worldMap},
    {2016, helper},      {1003, skills},
    {1002, smithy},      {1011, rankings},
    {2002, moneyTree},   {1004, meridians},
    {2005, functions},   {2018, treasureMissions},
    {1012, farm},        {1013, eliteBosses},
    {1016, activities},  {2005, fairy},
    {1006, followers},   {1015, arena},
    {2006, friends},     {2008, escort},
    {1020, tower},       {2010, starStones},
    {1019, wantedTasks}, {2024, teamMissions},
    {1021, flySword},    {2025, uniqueKungFu},
    {2026, heroTitles},
};

template <class Key> Function firstWith(Key Function::*column, Key value) {
    const auto found = std::ranges::find(functionTable, value, column);
    return found == std::end(functionTable) ? Function{} : *found;
}

std::string imageOf(const Function& function) {
    if (function.id == roleFunction)
        return formatText("headicon/headicon_%d.png", UserData::sharedInstance()->hero->roleId);
    return function.image ? std::string("CCBCommunityResource/") + function.image : "";
}

} // namespace

std::string getFuncImg(int funcId) { return imageOf(firstWith(&Function::id, funcId)); }
std::string getMenuImg(kUIMenuTag menu) { return imageOf(firstWith(&Function::menu, menu)); }

int getButtonTag(int funcId, kUIMenuTag& menu) {
    const Function function = firstWith(&Function::id, funcId);
    menu = function.menu;
    return function.button;
}

kUIMenuTag getMenuTag(int funcId) { return firstWith(&Function::id, funcId).menu; }
int getMenuFuncId(kUIMenuTag menu) { return firstWith(&Function::menu, menu).id; }

void addOpeningGlow(Node* button) {
    constexpr int glowTag = 1000;

    button->removeChildByTag(glowTag);
    if (Sprite* const glow =
            place(button, EffectResource::spriteWithEffect(23, 5.0f), button->getContentSize().centre()))
        glow->tag = glowTag;
}

bool isIgnorMenu(int menu) { return TutorialManager::getInstance()->ignoredMenus.contains(menu); }

void refreshIgnorMenu() {
    const UserDataEx& player = *UserDataEx::shareInstance();
    auto& ignored = TutorialManager::getInstance()->ignoredMenus;
    const auto before = std::exchange(ignored, {});

    for (int preview = activityPreview; preview <= secondActivityPreview; ++preview) {
        const int function = getMenuFuncId(Tag(preview));
        if (!player.isForeShowFuncEnabled(function)) ignored[preview] = function;
    }
    for (const auto& [function, menu] : gates) {
        if (player.isFuncEnabled(function)) continue;
        if (!before.contains(menu)) logLine("apple......func %d is invisible", function);
        ignored[menu] = function;
    }
    if (!player.hasUpdateBonus()) ignored[updateGift] = updateGiftFunction;
}
