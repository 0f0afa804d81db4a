/*
 * Holds the table of routes and looks tags up in it. findMenuRoute() walks the rows from the top
 * and takes the first whose tag fits and whose condition, if it has one, holds at that moment. A
 * tag may therefore have several rows, and the conditional one must stand above the general one.
 * The small functions before the table are the conditions and extra actions that rows point to;
 * they read and change shared state such as UserData and Global, not the table.
 */
#include "Community/MenuRoutes.h"

#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Global.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "platform/ThirdPlatform.h"

namespace {

using Steps = MenuRoute::Steps;

// The inner braces make a list of the numbers: closes(41, 76) holds the two steps 41 and 76, not
// 41 copies of 76, and closes(74) holds one step. Only plain ints are accepted, so a step number
// of another type fails to compile instead of being converted.
Steps closes(std::same_as<int> auto... steps) { return {Steps::close, {steps...}}; }
Steps closesShown(std::same_as<int> auto... steps) { return {Steps::closeShown, {steps...}}; }
Steps confirms(std::same_as<int> auto... steps) { return {Steps::confirm, {steps...}}; }

// Asked anew at each lookup, so the guild tag leads to the list of applications while the id is 0
// and to the guild's main panel as soon as it is not.
bool hasNoGuild() { return UserData::sharedInstance()->guildId == 0; }
// Every state below swordWorn counts as having none. From swordWorn on, the flySword tag falls
// through to its second row, the upgrade panel.
bool hasNoSword() { return UserData::sharedInstance()->swordState < UserData::swordWorn; }

// The whole effect of the worldBoss row, which names no panel class. Routes hold plain function
// pointers, so an action like this can capture nothing and has to fetch what it needs from the
// shared instances.
void askForWorldBoss() { OnlineManager::sharedManager()->userCheckWorldBoss(1, false); }
// The two event board rows name the same panel class, and a row has no field for an argument, so
// the tab travels through this global. It stays at 9 until something else sets it.
void chooseEventTab9() { Global::_bulletin_tab_index = 9; }

// Matches the signature of addOwnPanel: it gets the menu's node and hands back whatever node the
// platform returns.
Node* addBulletin(Node* menuNode) {
    return ThirdPlatform::getInstance()->onShowBulletin(menuNode, "", false);
}

// With no unread messages the chat stays on the page it opened with. The count is only read here,
// not reset.
void showUnreadMessages(Node* chat) {
    if (UserDataEx::shareInstance()->unreadFriendMessages != 0)
        RoutedPanel::turnTo(chat, RoutedPanel::Page::friendChannel);
}

} // namespace

// Callers share this one table by const reference, and findMenuRoute() hands out pointers into it.
const std::vector<MenuRoute>& menuRoutes() {
    using namespace MenuTag;
    using enum MenuRoute::Position;

    // Built on the first call and never destroyed, so a pointer to a row stays good until the
    // program ends. The short rows fill the fields in the order of their declaration: tag, class,
    // position, steps. A row that skips a field or needs a function names its fields instead, and
    // the language wants those in declaration order too. Fields left out keep their defaults, so a
    // row such as settings opens as built and touches no tutorial step. The paired rows for guild
    // and flySword must keep their order: with the general row first, the conditional one would
    // never be reached.
    static const auto& routes = *new std::vector<MenuRoute>{
        {role, "CCBRoleLayer", asBuilt, confirms(38)},
        {.tag = guild, .panelClass = "CCBUnionApplyListLayer", .steps = closes(74), .applies = hasNoGuild},
        {guild, "CCBUnionMainUILayer", asBuilt, closes(74)},
        {smithy,
         "CCBEquipmentTitleLayer",
         centred,
         confirms(5, 8, 22, 29, 34, 10, 13, 16, 20, 23, 26, 30, 63, 36, 52)},
        {skills, "CCBSkillLayer", asBuilt, confirms(15, 25)},
        {followers, "CCBFollowerLayer", centred},
        {settings, "SettingsLayer"},
        {mainTasks, "CCBMainTaskLayer"},
        {.tag = flySword, .panelClass = "CCBFlySwordGet", .steps = closes(33), .applies = hasNoSword},
        {flySword, "CCBFlySwordUpgrade", asBuilt, closes(33)},
        {starStones, "CCBStarTitle", centred, closes(61)},
        {meridians, "CCBNerveDetailNew", centred, confirms(57)},
        {uniqueKungFu, "CCBUniqueKungFuMainLayer", middleAnchored, closes(82)},
        {friends, "CCBFriendFrame", centred, closes(18)},
        {helper, "CCBHelperLayer", asBuilt, closes(4)},
        {heroTitles, "CCBHeroTitleLayer", centred, confirms(85)},

        {onlineBonus, "CCBOnlineBonusLayer"},
        {activities, "CCBActivityLayerNew", centred, closes(41, 76)},
        {arena, "CCBSportsLayer", asBuilt, closes(46)},
        {functions, "CommonPanelLayer"},
        {rankings, "CCBRankLayer", centred},
        {welfare, "CCBWelfareLayer", centred, closes(66)},
        {worldMap, "MapChapter", asBuilt, closesShown(2, 9)},
        {guildMembers, "CCBUnionMemberLayer"},
        {guildRanking, "CCBUnionRankLayer"},
        {guildJoin, "CCBUnionJoinLayer"},

        {bag, "CCBRoleLayer", asBuilt, confirms(38)},
        {helperAwards, "CCBHelperAwardLayer"},
        {mallItems, "MallLayer"},
        {mallGifts, "MallLayer"},
        {sealedWindow, "CCBSealedWindow", centred},
        {loginStreak, "CCBLoginContinue", centred},
        {eliteBosses, "CCBEliteBossLayer", asBuilt, closes(54)},
        {tower, "TowerActivityLayer", asBuilt, closes(59)},
        {moneyTree, "MoneyTreeLayer", asBuilt, closes(43)},
        {farm, "FarmlandLayer", asBuilt, closes(55)},
        {keptActivities, "CCBActivityLayerNew", centred},
        {escort, "CCBBodyGuardLayer", asBuilt, closes(48)},
        {wantedTasks, "CCBWantedTaskLayer", asBuilt, closes(65)},
        {.tag = worldBoss, .before = askForWorldBoss},
        {fairy, "FairyLayer", asBuilt, confirms(78)},
        {hardMissions, "CCBHardMissionLayerNew", asBuilt, closes(9)},
        {sealedWindowAlias, "CCBSealedWindow", centred},
        {offlineExp, "CCBWelfareLayer", centred},
        {rechargePackage, "CCBRechargePackage", centred},
        {welfareActivity4, "CCBWelfareLayer", centred},
        {vip6Gift, "CCBVip6Window", centred},
        {openingGift, "CCBOneWindow", centred},
        {secretShop, "CCBSecretShop", centred},
        {.tag = chat, .panelClass = "CCBChatLayer1", .position = centred, .after = showUnreadMessages},
        {missions, "CCBSelectMissionLayerNew"},
        {activityWindow, "CCBActivityWindow", centred},
        {npcShop, "CCBNpcShop"},
        {prestigeShop, "CCBPrestigeShop", centred},
        {recharge, "CCBRechargeLayer"},
        {npcDialog, "NpcDialog"},
        {taskAward, "TaskAwardLayer"},
        {.tag = serverBulletin, .addOwnPanel = addBulletin},
        {feedback, "CCBFeedback", centred},
        {eventBoard, "CCBBulletinBoardLayer", centred},
        {attributeHelp, "CCBHelp", centred},
        {todo, "CCBTodo", centred},
        {defeatGuide, "CCBPanelFailureGuide", centred},
        {cheat, "CheatLayer"},
        {treasureMissions, "CCBTreasuresLayer", centred},
        {starRewards, "CCBCollectStarLayer", centred},
        {bossRewards, "BossBattleRewardLayer", centred},

        {activityPreview, "CCBActivityWindow", centred, closes(67)},
        {arenaPreview, "CCBSportsForeshow", asBuilt, closes(69)},
        {followerDraws, "CCBFollowerGetLayer", asBuilt, closes(50)},
        {guildPreview, "CCBUnionForeshow", asBuilt, closes(73)},
        {dharmaPreview, "CCBDharmaForeshow", asBuilt, closes(75)},
        {flySwordPreview, "CCBFlySwordGet", asBuilt, closes(68, 33)},
        {teamPreview, "CCBGroupForeshow", asBuilt, closes(79)},
        {uniqueKungFuPreview, "CCBUniqueKungFuForeshow", middleAnchored, closes(81)},
        {secondActivityPreview, "CCBActivityWindow", centred, closes(67)},

        {guildShop, "CCBUnionShop"},
        {guildDonations, "CCBUnionDonate"},
        {guildLog, "CCBUnionLogs"},
        {guildSkills, "CCBUnionSkillLayer"},
        {guildWar, "CCBUnionWarActivityUILayer"},
        {guildWarRewards1, "CCBUnionWarRewardRankLayer"},
        {guildWarRewards2, "CCBUnionWarRewardRankLayer"},
        {guildWarField, "CCBUnionWarMainUILayer"},
        {guildWarPage1, "CCBUnionWarRankAndOtherUILayer"},
        {guildWarPage2, "CCBUnionWarRankAndOtherUILayer"},
        {guildWarPage3, "CCBUnionWarRankAndOtherUILayer"},
        {temple, "LimiteLessMissionActiveLayer"},
        {templeRewards, "CCBDharmaReward", centred},
        {templeRanking, "CCBDharmaRank", centred},
        {introduction, "CCBIntroduction", centred},
        {.tag = eventBoardTab9,
         .panelClass = "CCBBulletinBoardLayer",
         .position = centred,
         .before = chooseEventTab9},
        {bindAccount, "CCBPlayWithTry", centred},
        {followerLevelUp, "CCBFollowerLvUpLayer", centred},
        {followerCards, "CCBFollowerSelectCardLayer", centred},
        {followerHelpers, "CCBFollowerHelperSelectorLayer", centred},
        {teamMissions, "TeamMissionLayer"},
        {friendRecommendations, "CCBFriendRecommand"},
        {renamePlayer, "CCBChangeName"},
        {renameGuild, "CCBChangeName"},
        {levelUpGift, "CCBLevelUpAward", atMiddle},
        {paymentMode, "CCBRechargeModeLayer"},
        {activityWindowTab3, "CCBActivityWindow", centred},
        {activityWindowTab1, "CCBActivityWindow", centred},
    };
    return routes;
}

const MenuRoute* findMenuRoute(kUIMenuTag tag) {
    for (const MenuRoute& route : menuRoutes()) {
        // A row without a condition always applies. For a player in guild 7, the first guild row
        // is passed over because hasNoGuild() is false, and the next one is returned.
        if (route.tag == tag && (!route.applies || route.applies())) return &route;
    }
    // Reached by tags that have no row, such as updateGift, so callers have to allow for null.
    return nullptr;
}
