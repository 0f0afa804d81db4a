/*
 * Checks the queries of GameData and how its tables are loaded, reloaded and replaced when one is
 * unusable. Most tests write small tables with loadTables or writeTables and then ask for results
 * that follow from those rows. The loading tests tell a first load from a reload, and a downloaded
 * table from the shipped one. The shared rows for the tutorial tests are in loadTutorial, and the
 * comments there and at the cases explain how the steps compete.
 */
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "tests/gamedata/TableFiles.h"

#include <thread>

using testing::ElementsAre;
using testing::IsEmpty;
using testing::ResultOf;

namespace {

// Makes rows that differ in nothing but their ID. The tests for missions rely on the ID alone to
// tell kind and group, as missionType is 1 throughout.
std::string missions(std::initializer_list<int> ids) {
    std::string rows;
    for (int id : ids)
        rows += fmt::format("<MISSION ID='{}' name='m' missionType='1' passTime='9' communityID='4'/>", id);
    return rows;
}

// Maps "no such mission" to 0, so that a missing result can be compared like a number.
u32 idOf(const MissionConf_t* mission) { return mission ? mission->ID : 0; }

// Function 1 opens by level 20 or by task 5, function 2 by receiving task 6, by level 20, or by
// step 5, which ties level 30 to task 5. Function 3 names task 77, which has no row. Step 2 is
// written before step 1, so the order in the table differs from the step numbers.
void loadTutorial() {
    loadTables({{"mission_config", missions({101})},
                {"tasks", R"(<Task ID='5' name='t' needLevel='20' finishType='2' needID='101'/>
                             <Task ID='6' name='t' needLevel='21' finishType='1' needID='101'/>)"},
                {"tutorial", R"(<tutorial step='2' func_id='1' need_level='20'/>
                                <tutorial step='1' func_id='1' task_id='5'><operate/><operate count='3'/></tutorial>
                                <tutorial step='3' func_id='2' task_id='6' trigger_when_got='1'/>
                                <tutorial step='4' func_id='2' need_level='20'/>
                                <tutorial step='5' func_id='2' need_level='30' task_id='5' depend='1'/>
                                <tutorial step='6' func_id='3' task_id='77'/>)"}});
}

} // namespace

// Before a load, lookups give null and numbers fall back to 0, except that a follower's level is
// 1. getRoleNerve is dereferenced directly, so it has to return a record even here.
TEST(GameData, AnswersNotFoundBeforeAnyLoad) {
    EXPECT_FALSE(GameData::getItemConfig());
    EXPECT_FALSE(GameData::getUniqueKungFuMap());
    EXPECT_FALSE(GameData::getNextMainMission(0));
    EXPECT_EQ(GameData::getLV(500), 0u);
    EXPECT_EQ(GameData::getExpPercent(500), 0);
    EXPECT_EQ(GameData::getLVExp(3), 0u);
    EXPECT_EQ(GameData::getRoleNerve(1)->need_air, 0);
    EXPECT_EQ(GameData::getFollowerLevelByExp(500, 2), 1u);
    EXPECT_EQ(GameData::pGuildLevelConf->GetGuildLevelFromTribute(500), 0);
}

TEST(GameData, ADamagedTableNamesItselfAndEndsTheLoad) {
    Files::setResourceFolder(Files::writableFolder()); // what lies there is the shipped game
    writeTables({{"item", "<ITEMS_KIND><ITEM item_id='10091' item_name='box'/></ITEMS_KIND>"},
                 {"swap", "<SWAP_ENTRY ID='10203'/>"}});
    // One more byte at the end makes the trailer invalid. With the writable folder acting as the
    // shipped game, there is no other copy to fall back on.
    writeFile("config_dat/shop.dat", Files::read("config_dat/shop.dat").value_or("") + ' ');
    LogCapture log;
    EXPECT_FALSE(GameData::loadAllConf());
    EXPECT_EQ(log.count("init config_dat/shop.dat config error"), 1);
    // Items are read before the shop and stay available. The swap and map tables come later and
    // are not reached, although the swap table written here is sound.
    EXPECT_TRUE(GameData::getItem(10091));
    EXPECT_FALSE(GameData::getSwapItem(10203));
    EXPECT_FALSE(GameData::getMapConfig());
}

TEST(GameData, AReloadThatFailsKeepsEveryTable) {
    Files::setResourceFolder(Files::writableFolder());
    loadTables({{"mission_config", missions({101})}, {"swap", "<SWAP_ENTRY ID='1'/>"}});
    writeTable("mission_config", missions({102}));
    // The second ITEM lacks its ID, so this table fails even though its first row can be read.
    writeTable("item", "<ITEMS_KIND><ITEM item_id='10001' item_name='new'/><ITEM/></ITEMS_KIND>");
    writeTable("swap", "");
    EXPECT_FALSE(GameData::loadAllConf());
    // The new mission table is good by itself, yet 101 is still answered: when a reload fails, no
    // table is exchanged, so the set stays consistent.
    EXPECT_THAT(GameData::getCmtMissionIDVec(MissionType::main, 1), ElementsAre(101));
    EXPECT_FALSE(GameData::getItem(10001));
    EXPECT_TRUE(GameData::getSwapItem(1));
}

TEST(GameData, ADownloadThatIsNoGoodIsSetAsideForTheShippedTable) {
    const std::string damaged = "config_dat/shop.dat", incomplete = "config_dat/item.dat";
    const std::string whole = writeTable("mission_config", missions({102}));
    // The resource folder is not redirected in this test, so files in the writable folder count as
    // downloads. This one has no digest trailer, while the item table below has one but lacks a
    // required ID.
    writeFile(damaged, "<root/>");
    writeTable("item", "<ITEMS_KIND><ITEM/></ITEMS_KIND>");
    EXPECT_TRUE(GameData::loadAllConf());
    EXPECT_THAT(GameData::getCmtMissionIDVec(MissionType::main, 1), ElementsAre(102));
    // This item is not in the table written above, so it comes from the shipped one. Just the two
    // bad downloads are set aside; the good mission table stays in use.
    EXPECT_TRUE(GameData::getItem(10001));
    EXPECT_THAT((std::array{damaged, incomplete, whole}),
                ElementsAre(ResultOf(Files::wasSetAside, true),
                            ResultOf(Files::wasSetAside, true),
                            ResultOf(Files::wasSetAside, false)));
    EXPECT_THAT(Device::messageBoxes(), IsEmpty());
}

TEST(GameData, FindsMissionsByKind) {
    loadTables({{"mission_config", missions({0, 100, 101, 205, 10205, 10102, 10101, 10601, 30101, 99901})}});
    // IDs 0 and 100 are passed over, so the first main mission is 101. After 205 the answer is
    // none, although higher IDs of other kinds exist.
    EXPECT_EQ(idOf(GameData::getNextMainMission(0)), 101u);
    EXPECT_EQ(idOf(GameData::getNextMainMission(101)), 205u);
    EXPECT_EQ(idOf(GameData::getNextMainMission(205)), 0u);
    // The ID passed in need not exist: the search takes the next higher one of that kind, from
    // 10150 to 10205.
    EXPECT_EQ(idOf(GameData::getNextEliteMission(10150)), 10205u);
    EXPECT_EQ(idOf(GameData::getNextHardMission(0)), 30101u);
    // The result goes by the digits before the last two, 101 ahead of 102, and keeps the table's
    // order inside a group. So 10102 stays before 10101, while 10205 moves to the end.
    EXPECT_THAT(GameData::getBossMissionIDVec(), ElementsAre(10102, 10101, 10205));
    // The group is given by the two digits before the last two, which are 99 in 99901. A group of
    // 100 cannot occur and must give an empty list.
    EXPECT_THAT(GameData::getCmtMissionIDVec(MissionType::boss, 99), ElementsAre(99901));
    EXPECT_THAT(GameData::getCmtMissionIDVec(MissionType::boss, 100), IsEmpty());
}

TEST(GameData, AFunctionIsOpenOnceOneOfItsStepsIs) {
    loadTutorial();
    using enum TutorialConfig::OpenState;
    const struct {
        u32 function, lastTask, level;
        i32 gotTask;
        TutorialConfig::OpenState state;
    } cases[] = {
        {9, 0, 1, -1, opened},
        {1, 4, 19, 5, needsLevel},
        {1, 5, 1, -1, opened},
        {1, 0, 20, -1, opened},
        {2, 5, 1, -1, needsLevel},
        {2, 5, 1, 6, opened},
        {3, 76, 99, -1, needsTask},
    };
    for (const auto& [function, lastTask, level, gotTask, state] : cases)
        EXPECT_EQ(GameData::pTutorialConfig->checkFuncOpened(function, lastTask, level, gotTask), state)
            << function << ' ' << lastTask << ' ' << level;
}

TEST(GameData, TellsWhatOpensAFunctionOrAStep) {
    loadTutorial();
    // Starts with -1 and false, so the expected values below show what the call writes, even when
    // it finds no step.
    const auto opener = [](u32 function) {
        int level = -1;
        bool fromTask = false;
        const auto* step = GameData::pTutorialConfig->getTutorialConfByFuncID(function, &level, &fromTask);
        return std::tuple(step ? step->step : 0, level, fromTask);
    };
    EXPECT_EQ(opener(1), std::tuple(1, 20, true)); // a tie goes to the task
    // Step 3 would need level 21 through task 6, and step 5 names level 30, so step 4 with level
    // 20 is the earliest.
    EXPECT_EQ(opener(2), std::tuple(4, 20, false));
    // Task 77 is unknown and so sets no level; the answer is 1, still marked as coming from a
    // task.
    EXPECT_EQ(opener(3), std::tuple(6, 1, true));
    EXPECT_EQ(opener(9), std::tuple(0, 1, false));

    bool fromTask = true;
    EXPECT_EQ(GameData::getNeedLevelByStep(2, fromTask), 20);
    EXPECT_FALSE(fromTask);
    // Step 5 names level 30 and task 5. The level reported is the task's own needLevel of 20.
    EXPECT_EQ(GameData::getNeedLevelByStep(5, fromTask), 20);
    EXPECT_TRUE(fromTask);
    // Steps 2 and 4 both need level 20, and the first of them is returned.
    EXPECT_EQ(GameData::getTutorialConfWithLevel(20)->step, 2);
    // Operations are counted from 1: the second one has count 3, and 0 finds nothing.
    EXPECT_EQ(GameData::pTutorialConfig->getSubOperConf(1, 2)->count, 3);
    EXPECT_FALSE(GameData::pTutorialConfig->getSubOperConf(1, 0));

    int town = 0;
    // Task 6 has finishType 1, so its needID is not taken for a mission and town is left alone.
    // Task 5 has finishType 2 and leads to mission 101 in town 4.
    EXPECT_EQ(GameData::getMissionIdByTutorialStep(3, &town), -1);
    EXPECT_EQ(town, 0);
    EXPECT_EQ(GameData::getMissionIdByTutorialStep(1, &town), 101);
    EXPECT_EQ(town, 4);
}

TEST(GameData, TitlesAreIndexedByKindAndPlace) {
    loadTables({{"herotitle_config",
                 numbered(9, "<param id='20#'><extern><condition id='2' value='1,2'/></extern></param>") +
                     "<param id='101'><extern><condition id='3' count='4'/><condition "
                     "id='1'/></extern></param><param id='7'/>"}});
    // Kinds have eight places each, so 203 gives (2 - 1) * 8 + 3 = 11, and 101 gives 1.
    EXPECT_EQ(GameData::getHTindex(203), 11);
    EXPECT_EQ(GameData::getHTFromIndex(11), GameData::getHeroTitle(203));
    // Title 101 has two conditions. The count of 0 belongs to the second, which has none, and not
    // to the first with its 4.
    EXPECT_EQ(GameData::getHTFromIndex(1)->count, 0);
    EXPECT_THAT(GameData::getAllHTID(), ElementsAre(101, 201, 202, 203, 204, 205, 206, 207, 208));
    EXPECT_EQ(GameData::getHTindex(7), -1);
    // Index 2 would be title 102 and 17 title 301, neither of which is in the table.
    for (u32 index : {0, 2, 17, 65}) EXPECT_FALSE(GameData::getHTFromIndex(index));
}

TEST(GameData, PricesTheMissingPartsOfACard) {
    loadTables({{"item",
                 "<ITEMS_KIND>" + numbered(3, "<ITEM item_id='6000#' item_name='c' level='#' quarty='4'/>") +
                     "<ITEM item_id='30001' item_name='no card' level='1' quarty='4'/></ITEMS_KIND>"}});
    // Prices are for two parts. 30001 has the same quarty as the cards but is no card and costs
    // nothing; 60004 has no row and gives 0 too.
    const std::pair<u32, u32> prices[] = {
        {102000, 300}, {60001, 5400}, {60002, 32400}, {60003, 0}, {60004, 0}, {30001, 0}};
    for (const auto& [card, gold] : prices)
        EXPECT_EQ(GameData::getPartnerSynthesisPartNeedGold(card, 2), gold) << card;
}

TEST(GameData, SkillsRaiseAMonstersValues) {
    const std::string level =
        R"(<LEVEL skillLevel='1' costPower='0' desc='' OutAttackValue='20' OutAttackPrecent='0.5'
        InAttackPrecent='0.1' InDefPrecent='1' AddhurtValue='3' AddhurtPrecent='1' CritPrecent='10'/></SKILL>)";
    loadTables(
        {{"skill", "<SKILL ID='1001' name='s'>" + level + "<SKILL ID='1100' name='plain'>" + level},
         {"monster_config", R"(<MONSTER ID='1' ResourceID='1' monsterType='1' hp='3000000000' level='10'
                    attackout='100' attackin='19' crit='40' defcrit='450'/>)"}});
    const UnitBaseConf& unit = *GameData::getMonsterConf(1);
    // A skill argument joins ID and level as ID * 1000 + level, so 1001'001 is skill 1001 at level
    // 1. No row exists for skill 7.
    constexpr int skill = 1001'001, plain = 1100'001, unknown = 7'001;
    // The value exceeds a signed 32-bit integer, so hit points must not pass through one.
    EXPECT_EQ(unit.getMaxHP(), 3'000'000'000u);
    // As second argument the skill adds its value and then its share: (100 + 20) * 1.5 = 180.
    // Alone as first argument it brings the share only, 100 * 1.5 = 150. With the plain skill
    // second, neither share counts, which leaves 100 + 20 = 120.
    EXPECT_EQ(unit.getOutAttack(0, skill), 180);
    EXPECT_EQ(unit.getOutAttack(skill, 0), 150);
    EXPECT_EQ(unit.getOutAttack(skill, plain), 120);
    EXPECT_EQ(unit.getOutAttack(unknown, unknown), 100);
    // 19 * 1.1 is 20.9, cut to 20, and 20 * 1.1 is 22. Multiplying without the cut would give
    // 22.99.
    EXPECT_EQ(unit.getInAttack(skill, skill), 22); // 20.9 is cut before the second skill counts
    EXPECT_EQ(unit.getInDef(skill), 2);
    EXPECT_EQ(unit.getAddhurt(skill), 6);
    EXPECT_EQ(unit.getCritChance(skill, unit), 0.025f);
}

TEST(GameDataThreads, AnyThreadMayDrawAGift) {
    loadTables({{"gift_items",
                 "<GIFT ID='1' cost_gold='0'><ITEMS select_num='2' items='1,1,9,2,1,9,3,1,9'/></GIFT>"}});
    // Every thread has its own Dice, so the loaded gift table is what they share. The load has to
    // be finished before the second thread starts.
    const auto drawGifts = [] {
        Dice dice;
        for (int round = 0; round < 100; ++round)
            EXPECT_EQ(GameData::pGiftItemConf->getBattleGift(1, [&] { return dice.next(); }).size(), 2u);
    };
    // A jthread joins when it goes out of scope, so the test cannot end while this thread is still
    // drawing.
    const std::jthread server(drawGifts);
    drawGifts();
}
