/*
 * Loads small hand-written XML fragments into the game's data tables and checks what the tables
 * answer afterwards. Faults that must end a load are gathered in one list of cases, each with a
 * fresh table and its own log capture. The other tests build a table with tableOf and read it
 * through its getters, which pins down the faults that are tolerated, the values that replace
 * absent ones, and the row that wins when a key is repeated. No table is shared between tests.
 */
#include "ResourcesManager/AIConfig.h"
#include "ResourcesManager/ActivityConf.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "ResourcesManager/BulletinBoardConf.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/FlySwordConfig.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/LVConf.h"
#include "ResourcesManager/MagicStoreConf.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/PartnerSynthesisConf.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/RoleForceConfig.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/ShopConf.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/ThrowAttackConfig.h"
#include "ResourcesManager/VipConf.h"
#include "engine/log.h"
#include "tests/gamedata/TableFiles.h"

using testing::ElementsAre;
using testing::IsEmpty;
using Items = std::vector<ItemUnit_t>;
using Drops = std::vector<itemDrop_t>;

namespace {

// The table is a temporary, so only the success of its load survives. Each instance of the
// template converts to a plain function pointer, which lets one array hold loads of different
// table types.
template <class Table> bool loads(const std::string& rows) {
    return Table().loadFromFile(writeTable("table", rows));
}

std::string items(const std::string& rows) { return "<ITEMS_KIND>" + rows + "</ITEMS_KIND>"; }

std::string nerve(int id, int type, int value) {
    return fmt::format("<NERVE id='{}' name='n' need_air='1' rate='1' effect_type='{}' effect_value='{}' "
                       "cooldown='0' need_level='1'/>",
                       id,
                       type,
                       value);
}

} // namespace

// Each of these faults has to make the load return false and leave its text in the log. The rules
// differ by table: a repeated ID ends the load of missions, towns and award tasks, yet items,
// cards and maps accept one in the tests below.
TEST(Tables, FaultsThatEndALoad) {
    const std::string mission = "<MISSION ID='105' name='m' missionType='1' passTime='9'/>";
    const std::string town = "<COMMUNITY ID='3' needLevel='1' name='t'/>";
    // Numbered rows must follow each other without a gap: nerve 3 as the second row fails, and so
    // does a skill whose first level is 2. Award task IDs -1, 1201 and a second 7 share one
    // message. Effect type 11 is refused because the totals of a nerve have 11 places, the last of
    // which is 10.
    const struct {
        bool (*loads)(const std::string&);
        std::string rows;
        const char* logged;
    } cases[] = {
        {loads<ItemConfig>, items("<ITEM item_id='40001' item_name='i'/>"), "prop=item_type"},
        {loads<ItemConfig>,
         items("<ITEM item_id='20105' item_name='i' item_type='103'/>"),
         "gem position err item_id = 20105 gem_pos = 0"},
        {loads<ItemConfig>, "<ITEMS_KIND ID='20'/>", ""},
        {loads<SwapItemConfig>,
         "<SWAP_ENTRY ID='1' swapType='2'><ITEM_OUT><ITEM ID='1' randStart='0'/></ITEM_OUT></SWAP_ENTRY>",
         "prop=randEnd"},
        {loads<LVConf>, "<LEVEL LV='1' EXP='1'/><LEVEL LV='3' EXP='1'/>", ""},
        {loads<VipConf>, "<VIP VIP0='0'/>", "prop=VIP1"},
        {loads<BattleMissionConf>, mission + mission, "mission aleady exists ID = 105"},
        {loads<SkillConf>,
         "<SKILL ID='1001' name='s'><LEVEL skillLevel='2'/></SKILL>",
         "SKILL level ERR: ID=1001 i=0 level=2 max_level=110"},
        {loads<SkillConf>, "<SKILL ID='1001' name='s'><LEVEL skillLevel='1'/></SKILL>", "prop=costPower"},
        {loads<MonsterConf>, "<MONSTER ID='1'/>", "prop=ResourceID"},
        {loads<AwardTaskConfig>, "<Task ID='1201' desc=''/>", "Award taskId too large 1201"},
        {loads<AwardTaskConfig>, "<Task ID='-1' desc=''/>", "Award taskId too large"},
        {loads<AwardTaskConfig>, "<Task ID='7' desc=''/><Task ID='7' desc=''/>", "Award taskId too large 7"},
        {loads<RoleNerveConfig>, nerve(1, 0, 0) + nerve(3, 0, 0), "rows 2 not equal nerve_id 3"},
        {loads<RoleNerveConfig>, nerve(1, 11, 0), "invalid effect_type 11"},
        {loads<RoleNerveConfig>, nerve(1, -1, 0), "load nerve config err i=1"},
        {loads<AIConfig>,
         "<AI_TREE ID='1'><TREE_NODE nodeID='1' nodeType='WAIT'/></AI_TREE>",
         "nodeType error!"},
        {loads<BattleSceneConf>, "<SCENE ID='1'><BG_SCENE/></SCENE>", "prop=SCENE_TYPE"},
        {loads<ThrowAttackConfig>,
         "<THROW_ATTACK ID='1' resID='1' throwType='2' attackType='1' attackValue='1'><THROW_BEZIER "
         "throwSpeed='1'/></THROW_ATTACK>",
         "prop=throwHeight"},
        {loads<CommunitymapConf>, town + town, "CommunityID already exists ID = 3"},
        {loads<FlySwordConfig>, "<strong><param lv='1' name='n'><item/></param></strong>", "prop=id"},
        {loads<HeroTitleConfig>, "<param id='1'><extern><condition/></extern></param>", "prop=id"},
    };
    for (const auto& fault : cases) {
        // Made anew in each round, so that lines logged by an earlier case cannot satisfy this
        // one.
        LogCapture log;
        EXPECT_FALSE(fault.loads(fault.rows)) << fault.rows;
        EXPECT_GE(log.count(fault.logged), 1) << fault.rows;
    }
}

TEST(Tables, AnItemReadsTheFieldsOfItsClass) {
    // The id decides which attributes count: life='5' is dropped for 10001 but kept for 70001,
    // whose effect='9' is dropped in turn. The second row with id 10001 does not replace the
    // first.
    const auto table = tableOf<ItemConfig>(items(R"(
        <ITEM item_id='10001' item_name='first' used='1' life='5' missionid='0,12,0,15'/>
        <ITEM item_id='10001' item_name='second'/>
        <ITEM item_id='40001' item_name='blade' item_type='1' base_outatt='2.5'/>
        <ITEM item_id='110001' item_name='star' base_outatt='2.5'/>
        <ITEM item_id='70001' item_name='book' life='5' effect='9'/>
        <ITEM item_id='0' item_name='silver'/>
        <ITEM item_id='60003' item_name='card without a fragment'/>
        <ITEM item_id='100001' item_name='before its card'/>
        <ITEM item_id='60001' item_name='card' chip_id='100001' helper='3,,5'/>
        <ITEM item_id='60002' item_name='card' chip_id='100002'/>
        <ITEM item_id='100002' item_name='after its card'/>)"));
    const item& potion = *table.getItem(10001);
    EXPECT_EQ(std::tuple(potion.item_name, potion.quarty, potion.max, potion.used, potion.life),
              std::tuple("first", 1, 1, 1, 0u));
    // Zeros are left out of the list, not stored as gaps.
    EXPECT_THAT(potion.missionid, ElementsAre(12, 15));
    EXPECT_EQ(table.getItem(40001)->base_outatt, 2.5);
    EXPECT_EQ(table.getItem(110001)->base_outatt, 2);
    EXPECT_EQ(table.getUniqueKungFuMap().at(70001)->life, 5u);
    EXPECT_EQ(table.getItem(70001)->effect, 0);
    EXPECT_THAT(table.getItem(60001)->helper, ElementsAre(3, 5, 0, 0, 0, 0, 0));
    // Reading a card writes its id into the item named by chip_id, which works only if that item
    // is already in the table. 100001 stands before its card and gets 60001; 100002 stands after
    // its card and keeps 0.
    EXPECT_EQ(table.getItem(100001)->card_id, 60001u);
    EXPECT_EQ(table.getItem(100002)->card_id, 0u);
    // Card 60003 gives no chip_id. That must not be taken for item 0, which is a real item and
    // already loaded at that point.
    EXPECT_EQ(table.getItem(0)->card_id, 0u);
}

TEST(Tables, GemChainsAndFirstEquipment) {
    std::string rows;
    const std::array<int, 4> stock[] = {// id, type, level, profession
                                        {20101, 101, 1},
                                        {20102, 101, 2},
                                        {20001, 101, 1},
                                        {20002, 101, 2},
                                        {20050, 101, 3},
                                        {20060, 101, 15},
                                        {20061, 101, 16},
                                        {40009, 1, 1, 2},
                                        {40005, 1, 1, 0},
                                        {40002, 1, 1, 2},
                                        {40001, 1, 10, 2}};
    // Position cannot be dropped from the rows: a gem without it is reported with gem_pos = 0 and
    // ends the load, as in the fault cases above.
    for (const auto& [id, type, level, profession] : stock)
        rows += fmt::format(
            "<ITEM item_id='{}' item_name='i' item_type='{}' level='{}' profession='{}' Position='1'/>",
            id,
            type,
            level,
            profession);
    const auto table = tableOf<ItemConfig>(items(rows));

    EXPECT_EQ(table.getNextLvGem(20001), table.getItem(20002));
    EXPECT_EQ(table.getNextLvGem(20002), table.getItem(20050));
    // Level 2 exists twice, and the two directions choose differently. 20002 leads up to 20050,
    // but 20050 leads down to 20102, so a step up and a step down do not cancel out.
    EXPECT_EQ(table.getPreLvGem(20050), table.getItem(20102));
    EXPECT_FALSE(table.getPreLvGem(20001));
    // The chain stops at level 15, even with a gem of level 16 in the table.
    EXPECT_FALSE(table.getNextLvGem(20060));

    // 40009, 40005 (profession 0 fits anyone) and 40002 all qualify, and the lowest id wins. 40001
    // is lower still, but its level is 10.
    EXPECT_EQ(table.getEquipmentWithProfessionAndType(2, 1), table.getItem(40002));
    EXPECT_EQ(table.getEquipmentWithProfessionAndType(3, 1), table.getItem(40005));
    EXPECT_FALSE(table.getEquipmentWithProfessionAndType(2, 2));
}

TEST(Tables, RecipesShopsAndMaterials) {
    const auto recipes = tableOf<SwapItemConfig>(R"(
        <SWAP_ENTRY ID='1'><ITEM_IN><ITEM ID='7'/></ITEM_IN><ITEM_IN><ITEM ID='8' count='2'/></ITEM_IN>
            <ITEM_OUT><ITEM ID='9'/></ITEM_OUT></SWAP_ENTRY>
        <SWAP_ENTRY ID='2' swapType='2'><ITEM_OUT><ITEM ID='9' randStart='0' randEnd='0.5'/></ITEM_OUT></SWAP_ENTRY>)");
    // A second ITEM_IN replaces the first instead of adding to it.
    EXPECT_EQ(recipes.getSwapItem(1)->itemsIn, (Items{{8, 2}}));
    // A count left out of a recipe reads as 0, whereas the shop below reads it as 1.
    EXPECT_EQ(recipes.getSwapItem(1)->itemsOut, (Items{{9, 0}}));
    EXPECT_THAT(recipes.getSwapItem(2)->itemsOut, IsEmpty());
    EXPECT_EQ(recipes.getSwapItem(2)->randItemsOut.at(0).randEnd, 0.5);

    EXPECT_EQ(*tableOf<ShopConf>("<SHOP ID='1'><ITEM ID='5'/></SHOP><SHOP ID='1'/>").getItemVec(1),
              (Items{{5, 1}}));

    const auto upgrades = tableOf<EquipUpgradeConfig>(
        "<ITEM equip_id='1' next_equip='2' book_id='3' need='30001,5,30002,0,30003,1'/>");
    // A pair with count 0 ends the list, so 30003 behind it is lost as well.
    EXPECT_EQ(upgrades.getEquipUpgrade(1)->need, (Items{{30001, 5}}));

    const auto cards = tableOf<PartnerSynthesisConf>(
        "<Card ID='1' Name='old'/><Card ID='1' Name='new' Part1='102000' Part3='5,5'/>");
    EXPECT_EQ(cards.getSynthesisConfByID(1)->parts, (std::array<ItemUnit_t, 8>{{{102000, 1}}}));
}

TEST(Tables, LevelsFollowFromExperience) {
    // The # becomes the row number, so the three levels cost 100, 200 and 300. The costs add up:
    // level 2 starts at 100, level 3 at 300, and all three are paid for at 600.
    const auto hero = tableOf<LVConf>(numbered(3, "<LEVEL LV='#' EXP='#00'/>"));
    const auto guild = tableOf<GuildLevelConf>(numbered(3, "<LEVEL lv='#' exp='#00'/>"));
    const auto force = tableOf<RoleForceConfig>(numbered(3, "<FORCE_CONF id='#' forceExp='#00' life='#'/>"));
    const auto follower =
        tableOf<FollowerConfig>(numbered(2, "<LEVEL LV='#' green_exp='#00'/>") + "<LEVEL LV='3'/>");
    const std::pair<u32, u32> levels[] = {{0, 1}, {99, 1}, {100, 2}, {299, 2}, {300, 3}, {650, 3}};
    for (const auto& [exp, level] : levels) {
        EXPECT_EQ(hero.getLevelFromExp(exp), level) << exp;
        EXPECT_EQ(guild.GetGuildLevelFromTribute(exp), int(level)) << exp;
        EXPECT_EQ(follower.getLevelByExp(exp, 2), level) << exp;
        // Force counts the levels already paid for, not the one in progress, so it lags by one:
        // 100 gives 1 where the others give 2. From 600 on the third is paid for too.
        EXPECT_EQ(force.getRoleForceLevel(exp), exp < 600 ? level - 1 : 3) << exp;
    }
    EXPECT_EQ(hero.getLVExp(2), 100u);
    EXPECT_EQ(hero.getLVExp(4), hero.getExpLimit());
    // Level 2 begins at 100 and costs 200, so 150 is 50 / 200.
    EXPECT_EQ(hero.getExpPercent(150), 0.25);
    EXPECT_EQ(hero.getExpPercent(400), 0);
    EXPECT_EQ(force.getRoleForceSum(3)->life, 6);
    EXPECT_EQ(follower.getFollowerExpPrecent(50, 2), 50u);
    EXPECT_EQ(follower.getFollowerExpPrecent(150, 2), 25u);
    // The rows have a column for quality 2 only. Level and percent are unsigned, so a sum of 0
    // checks both at once.
    for (int quality : {1, 3, 10})
        EXPECT_EQ(follower.getLevelByExp(50, quality) + follower.getFollowerExpPrecent(50, quality), 0u);
}

TEST(Tables, VipRowsAreCountedAndTheLastHoldsTexts) {
    // The inner call runs first and fills VIP1 to VIP16 with 10 to 160, which leaves no # for the
    // outer one: it makes 20 equal rows. The text row is joined on outside both calls, so its
    // 'a#b' keeps the sign. The row after it may lack its columns, although a first row without
    // VIP1 ends the load.
    const auto table = tableOf<VipConf>(numbered(20, "<VIP VIP0='0'" + numbered(16, " VIP#='#0'") + "/>") +
                                        "<VIP VIP0='none' VIP2='a#b'/><VIP/>");
    const std::pair<int, int> levels[] = {{9, 0}, {10, 1}, {159, 15}, {9999, 16}};
    for (const auto& [gold, level] : levels) EXPECT_EQ(table.getVipLvByCostGold(gold), level);
    // Rows are addressed by position: 19 is the last with numbers, and 20, the text row, answers
    // 0.
    EXPECT_EQ(table.getVipFunction(16, eVipFunc(19)), 160);
    EXPECT_EQ(table.getVipFunction(3, eVipFunc(20)), 0);
    EXPECT_EQ(table.getVipFunction(-1, vipNeedGold), 0);
    EXPECT_EQ(table.getVipText(2), "a#b");
    EXPECT_EQ(table.getVipText(20), "none");
}

TEST(Tables, AMissionSurvivesFaultsInItsLists) {
    const auto table = tableOf<BattleMissionConf>(R"(
        <THIEF_DROP><THIEF_LIMIT itemList='1,2'/><DROP_LIMIT itemList='40001,2,50,40002,1'/></THIEF_DROP>
        <MISSION ID='101' name='m' missionType='1' passTime='9' needItem='20001,2,0,3,0,0,20005,1'>
            <BG_SCENE SCENE_TYPE='LAND' posY='5'><PICTURE pic='a' flipX='2'/><PICTURE/><PICTURE pic='b'/></BG_SCENE>
            <BG_SCENE SCENE_TYPE='SKY'/>
            <PASS_PRIZE prize='101,5,102,3' changePrize='101,5,30'/>
            <TRAPS><TRAP ID='4'/></TRAPS>
            <MISSION_STAGE clipScreenX='0'/>
            <MISSION_STAGE clipScreenX='0' clipScreenLen='960'>
                <BORN_MONSTER><MONSTER ID='8' count='3'/><MONSTER ID='2'/><MONSTER count='-1'/></BORN_MONSTER>
                <BORN_MONSTER><MONSTER ID='8'/></BORN_MONSTER>
            </MISSION_STAGE>
        </MISSION>)");
    EXPECT_THAT(table.thiefLimits, ElementsAre(1, 2, 0, 0));
    EXPECT_EQ(table.dropLimits, (Drops{{40001, 2, 50}, {40002, 1, -1}}));

    const MissionConf_t& mission = *table.getBattleMission(101);
    // Only a pair of two zeros ends this list: {0, 3} is kept, but 20005 behind 0,0 is not read.
    EXPECT_EQ(mission.needItem, (Items{{20001, 2}, {0, 3}}));
    // A picture without pic ends the list, so b is lost. The size is asserted because the next
    // check indexes the vector.
    ASSERT_EQ(mission.landLayer.pictures.size(), 1u);
    EXPECT_TRUE(mission.landLayer.pictures[0].flipX);
    EXPECT_EQ(mission.passPrize, (Drops{{101, 5, 100}, {102, 3, 100}}));
    EXPECT_EQ(mission.passChangePrize, (Drops{{101, 5, 30}}));
    const TrapUnit& trap = mission.traps.at(0);
    EXPECT_EQ(std::tuple(trap.resourceId, trap.maxHP, trap.inDef), std::tuple(4u, 4u, 1));
    EXPECT_EQ(mission.stages.size(), 1u);
    // Counts are summed per monster over the whole stage, in order of first appearance. Monster 8
    // gets 3 + 1, as a missing count means one, and the row without an ID adds nothing.
    EXPECT_THAT(table.getMonsterCountInfo(101),
                ElementsAre(MonsterCountInfo_t{8, 4}, MonsterCountInfo_t{2, 1}));
}

TEST(Tables, MapsAndTowns) {
    const auto maps = tableOf<MapConf>(R"(<map id='1'/>
        <map id='1'><chapter id='2'><mission id='102'/><mission id='101' type='1'/></chapter></map>)");
    EXPECT_THAT(maps.getMissions(MissionType::main, 1, 2), ElementsAre(101, 102));
    // Only the mission of type 1 has a hard counterpart, whose id is 30000 higher.
    EXPECT_THAT(maps.getMissions(MissionType::hard, 1, 2), ElementsAre(30101));
    EXPECT_THAT(maps.getMissions(MissionType::main, 1, 3), IsEmpty());

    const auto towns = tableOf<CommunitymapConf>(R"(<COMMUNITY ID='2' needLevel='11' name='far'/>
        <COMMUNITY ID='1' needLevel='10' name='near'>
            <NPCS><NPC npcID='101' ResourceID='1' name='a' say='b'/><NPC npcID='102' ResourceID='1' name='mute'/>
                <NPC npcID='103' ResourceID='1' name='a' say='b'/></NPCS>
            <BOSS_MISSIONS ID='1,2,3'/><STARS_REWARD_SWAP_ID HARD_REWARDS='5,6'/>
        </COMMUNITY>)");
    const CommunitymapConf_t* town = towns.getCmdMapConf(1);
    ASSERT_THAT(towns.getCmdMapConfByLevel(10), ElementsAre(town));
    // NPC 102 has no say, which ends the list: 103 is complete but is not read either.
    EXPECT_THAT(town->npcIds, ElementsAre(101));
    EXPECT_TRUE(towns.getNpcConf(101));
    EXPECT_THAT(town->bossMissions, ElementsAre(CmtBossMission{1, 2}, CmtBossMission{3, -1}));
    EXPECT_THAT(town->hardRewards, ElementsAre(5, 6, 0));
}

TEST(Tables, ActivitiesAndBulletins) {
    const auto activities = tableOf<ActivityConf>(
        "<activity id='1' name='a' des='d' start_end_date='2026-5-1 2026-5-7' prizes='3001,3002'/>");
    EXPECT_THAT(activities.getActivityByID(1)->start_end_date, ElementsAre(StartEnd_t{20260501, 20260507}));
    EXPECT_THAT(activities.getActivityByID(1)->prizes, ElementsAre(3001, 3002));

    // Acts 1 and 2 are dropped without ending the load: the first has no zone, and no zone of the
    // second gives a start_time.
    const auto board = tableOf<BulletinBoardConf>(R"(<act ID='1'/>
        <act ID='2'><zone><node zone_id='2'/></zone><zone><node/></zone></act>
        <act ID='3' state='5' start_time='20200101'><info><node/></info><zone><node start_time='20260501'/></zone>
            <info zone_id='2'><node/></info><info><node content='20001,5,0,0,20002,1'/></info></act>)");
    ASSERT_THAT(board.getActIds(), ElementsAre(3));
    const Act_t& act = *board.getBulletinAct(3);
    // The date comes from the zone's node, not from the 20200101 on the act, and the given state 5
    // is not taken over. tm counts years from 1900 and months from 0, hence 126 and 4 for May
    // 2026.
    EXPECT_EQ(std::tuple(act.state, act.startDate.tm_year, act.startDate.tm_mon, act.startDate.tm_mday),
              std::tuple(0, 126, 4, 1));
    ASSERT_EQ(act.nodes.size(), 1u);
    EXPECT_EQ(act.nodes[0].items, (Items{{20001, 5}}));
}

TEST(Tables, SkillLevelsAndWhatUnlocksASkill) {
    const auto table = tableOf<SkillConf>("<SKILL ID='2005' name='long' preSkill='1001,1002'>" +
                                          numbered(112, "<LEVEL skillLevel='#' costPower='#' desc=''/>") +
                                          "</SKILL><SKILL ID='9001' name='of no role'><LEVEL skillLevel='1' "
                                          "costPower='1' HPValue='5'/></SKILL>");
    EXPECT_EQ(table.getSkill(2005)->levelCount, 110);
    EXPECT_EQ(table.getSkillLevel(2005, 110)->costPower, 110u);
    EXPECT_FALSE(table.getSkillLevel(2005, 0));
    EXPECT_FALSE(table.getSkillLevel(2005, 111));
    EXPECT_EQ(table.getSkillLevel(9001, 1)->base.HPValue, 0u);
    // Only level 1 is in the file, yet level 50 answers with default values. A non-null result
    // therefore does not prove that the level was given.
    EXPECT_EQ(table.getSkillLevel(9001, 50)->base.cdTime, 1);
    EXPECT_THAT(table.getHeroSkillVec(2), ElementsAre(table.getSkill(2005)));
    EXPECT_THAT(table.getHeroSkillVec(9), IsEmpty());

    // The callback has to answer at least 10 for both 1001 and 1002; a single 9 refuses the skill.
    // Without preSkill nothing is required.
    EXPECT_TRUE(table.isEnableUnlockSkill(2005, [](u32) { return 10; }));
    EXPECT_FALSE(table.isEnableUnlockSkill(2005, [](u32 id) { return id == 1002 ? 9 : 10; }));
    EXPECT_TRUE(table.isEnableUnlockSkill(9001, [](u32) { return 0; }));
}

TEST(Tables, TasksKeepRewardsBySlotAndTalksInOrder) {
    const auto table = tableOf<TaskConfig>(R"(<Task ID='1' name='t' swapID='0,5001,1,5002'/>
        <Task ID='2' name='t' swapID='1,5001,9,5002,3,5003'><NpcTalk idx='3' msg='last'/><NpcTalk idx='0' msg='lost'/>
            <Stage npcID='4' overIndex='1'><Talk msg='a'/></Stage><Stage npcID='5'><Talk msg='b'/></Stage></Task>)");
    // The text holds pairs of slot and id. The pair for slot 0 is the last one read here, so 5002
    // is lost, while slot 9 in the next task is skipped and 5003 behind it still counts.
    EXPECT_THAT(table.getTaskConfig(1)->swapID, ElementsAre(5001, 0, 0, 0));
    const TaskConfig_t& task = *table.getTaskConfig(2);
    EXPECT_THAT(task.swapID, ElementsAre(0, 5001, 0, 5003));
    EXPECT_THAT(task.npcTalk, ElementsAre("", "", "last"));
    // The last stage sets npcID and overIndex, the latter back to 0 because it gives none, whereas
    // the talks of both stages are joined in order.
    EXPECT_EQ(std::tuple(task.npcID, task.overIndex, task.talks.at(0).msg, task.talks.at(1).msg),
              std::tuple(5, 0, "a", "b"));
}

TEST(Tables, RoleAttributesAndMeridians) {
    const auto roles = tableOf<RoleAttrConf>(R"(<ROLE_TYPE ID='2' roleFactor='0.5,2,3,4,5,6'>
        <LEVEL LV='30' life='1000' outAttack='1' inAttack='1' outDef='1' inDef='1' toughness='1'/></ROLE_TYPE>)");
    // Each value of the level is multiplied by its factor: 1000 * 0.5 = 500. The others are 1 and
    // so show the factors themselves; the third and fourth change places, as the result is ordered
    // differently from roleFactor.
    EXPECT_EQ(roles.getRoleAttrConf(30, 2)->maxTrain, (RoleMaxTrainAttr_t{500, 2, 4, 3, 5, 6}));

    const auto nerves = tableOf<RoleNerveConfig>(nerve(1, 1, 10) + nerve(2, 1, 5) + nerve(3, 3, 7));
    EXPECT_EQ(nerves.getRoleNerve(3)->totals, (std::array<u32, 11>{0, 15, 0, 7}));
    // An index without a row yields an entry with id 0 instead of null, so the result can be
    // dereferenced.
    for (u32 index : {0, 4, 7000}) EXPECT_EQ(nerves.getRoleNerve(index)->id, 0);
}

TEST(Tables, SwordAttributesComeFromTheirRule) {
    SwordAttrConf table;
    table.loadFromFile();
    const std::tuple<int, int, RoleAttrConf_t> rows[] = {
        {1, 0, {500, 35, 30, 35, 30, 30, 60, 2, 2, 2}},
        {1, 10, {1980, 121, 104, 117, 100, 115, 298, 7, 7, 6}},
        {2, 0, {2306, 144, 121, 140, 117, 139, 332, 11, 10, 8}},
        {7, 0, {34617, 2076, 1548, 2052, 1524, 2081, 4208, 164, 142, 38}},
        {12, 10, {154888, 9201, 6692, 9153, 6644, 9296, 16976, 654, 550, 72}},
    };
    for (const auto& [sword, level, attributes] : rows)
        EXPECT_EQ(*table.getSwordAttr(sword, level), attributes) << sword << ", " << level;
    EXPECT_FALSE(table.getSwordAttr(13, 0));
    // Level 0 is valid for a sword, unlike for a skill, and 10 is the last.
    EXPECT_FALSE(table.getSwordAttr(1, 11));
}

TEST(Tables, DrawsTakeNoMoreThanThereIs) {
    const auto gifts = tableOf<GiftItemConf>(R"(<GIFT ID='1' cost_gold='0'>
        <ITEMS select_num='2' items='1,1,9,2,1,9,3,1,9'/><ITEMS select_num='9' items='4,1,9,5,1'/>
        <ITEMS select_num='-1' items='6,1,9'/><ITEMS select_num='0'/><ITEMS select_num='1' items='7,1,9'/></GIFT>)");
    // A random source fixed at 0 makes the draw predictable: 3, then 1. The second group asks for
    // 9 but holds one whole triple, so it gives just item 4 and leaves out the incomplete 5,1. The
    // groups asking for -1 and 0 give nothing, and item 7 behind them is not drawn either.
    EXPECT_EQ(gifts.getBattleGift(1, [] { return 0; }), (Drops{{3, 1, 9}, {1, 1, 9}, {4, 1, 9}}));
    EXPECT_THAT(gifts.getBattleGift(2), IsEmpty());

    const auto store = tableOf<MagicStoreConf>(numbered(9, "<ITEM ID='#' level='1' count='1' price='1'/>") +
                                               numbered(3, "<ITEM ID='5' level='2' count='#' price='1'/>"));
    std::set<i32> ids;
    for (const storeItemInfo_t& good : store.getRandStoreArray(1)) ids.insert(good.ID);
    EXPECT_EQ(ids.size(), 6u);
    // The three rows of level 2 share ID 5, and one ID is drawn at most once.
    EXPECT_EQ(store.getRandStoreArray(2).size(), 1u);
    EXPECT_THAT(store.getRandStoreArray(3), IsEmpty());
}

TEST(Tables, GuildSkillPagesCountTheFirstGuildLevel) {
    std::string rows;
    for (const auto& [level, page] : {std::pair{1, 1}, {1, 1}, {1, 3}, {2, 4}, {1, 0}, {1, -5}})
        rows += fmt::format("<SKILL ID='{0}0{0}' name='s' guild_level='{0}' page='{1}'/>", level, page);
    const auto table = tableOf<GuildSkillConf>(rows);
    // Pages 1 to 3 hold 2, 0 and 1 skills, the empty page keeping its place. The skill of guild
    // level 2 and the pages 0 and -5 are not counted.
    EXPECT_THAT(table.getPageCounts(), ElementsAre(2, 0, 1));
    EXPECT_EQ(table.getGuildSkillData(101), &table.getGuildSkillVec()[0]);
    EXPECT_EQ(table.getGuildSkillData(202)->page, 4);
}
