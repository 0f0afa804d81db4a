// The shipped tables hold together, and a new player can play through them.
#include "ResourcesManager/AIConfig.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSkillConf.h"
#include "ResourcesManager/ResourcesManager.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/ThrowAttackConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "Rules/FarmRules.h"
#include "Rules/MissionRules.h"
#include "Rules/StartingEquipment.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "tests/support/Sandbox.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdlib>
#include <ranges>

namespace {

using std::views::values;
using testing::Contains;
using testing::HasSubstr;

constexpr int talk = 4, defeatMonsters = 1, passElite = 13; // a task's finishType

// Loads the shipped tables anew before each test. A failed ASSERT in SetUp keeps the test's body
// from running, so the tests can rely on loaded tables.
class World : public testing::Test {
protected:
    void SetUp() override {
        // Must exist before loading starts, since it is the captured log that shows the errors a
        // loader passes over.
        const LogCapture log;
        ASSERT_TRUE(GameData::loadAllConf());
        ResourcesManager::initResources();
        ASSERT_EQ(log.count("xml parse error"), 0); // some loaders only say so, and go on
        ASSERT_EQ(log.count("text is too long"), 0);
    }
};

// Takes any list whose entries have item_id and count, which covers prizes, drops, recipes and
// shops alike. An empty list passes, so a caller that needs contents has to ask for them itself.
void expectItems(const auto& list) {
    for (const auto& entry : list) {
        EXPECT_TRUE(GameData::getItem(entry.item_id)) << "item " << entry.item_id;
        EXPECT_GT(entry.count, 0) << "item " << entry.item_id;
    }
}

// A recipe that exists but gives nothing would leave the player without a reward, so it fails too.
void expectReward(u32 id) {
    const SwapItem_t* recipe = GameData::getSwapItem(id);
    EXPECT_TRUE(recipe && !recipe->itemsOut.empty()) << "recipe " << id;
}

// Whatever the unit throws must fly and have a look too.
void expectLook(u32 unitId) {
    const UnitResource_t* unit = ResourcesManager::getUnitResConf(unitId);
    // The ASSERT leaves only this function. The calling test goes on with its next unit.
    ASSERT_TRUE(unit) << "unit " << unitId;

    const auto expectMissiles = [](const std::vector<AttackInfo_t>& attacks) {
        for (const AttackInfo_t& attack : attacks) {
            for (const int id : attack.throwIds) {
                // Two lookups in a row: the id leads to the missile's own record, and its resID to
                // the way it looks. Either one missing fails.
                const ThrowAttackConfig_t* thrown = GameData::getThrowAttackConf(id);
                EXPECT_TRUE(thrown && ResourcesManager::getThrowConf(thrown->resID)) << "missile " << id;
            }
        }
    };
    expectMissiles(unit->attacks);
    expectMissiles(unit->airAttacks);
    for (const SkillInfo_t& skill : unit->skills | values) expectMissiles(skill.attacks);
}

// Follows the references from recipes and items to what they name. In the item table 0 stands for
// no reference, which is why several checks begin with a negated field.
TEST_F(World, RecipesShopsAndUpgradesNameRealItems) {
    for (const SwapItem_t& recipe : GameData::pSwapItemConfig->getSwapMap() | values) {
        SCOPED_TRACE(recipe.ID);
        expectItems(recipe.itemsIn);
        expectItems(recipe.itemsOut);
        expectItems(recipe.randItemsOut);
        EXPECT_FALSE(recipe.cliReq && recipe.itemsIn.empty()) << "free for the asking";
    }

    for (const auto& [id, thing] : GameData::getItemConfig()->getItemMap()) {
        SCOPED_TRACE(id);
        // For an item that can be used, effect holds the id of the recipe that is carried out.
        EXPECT_TRUE(!thing.used || GameData::getSwapItem(thing.effect));
        EXPECT_TRUE(!thing.partnerID || GameData::getPartnerConf(thing.partnerID));
        if (thing.chip_id) {
            // The link has to hold both ways: the item names its chip, and the chip's card_id
            // leads back to the item.
            EXPECT_EQ(GameData::getItem(thing.chip_id)->card_id, id);
        }
        for (const u32 source : thing.missionid) { // the smithy sends the player there for it
            const MissionConf_t* const mission = GameData::getBattleMission(source);
            ASSERT_TRUE(mission) << source;
            // Only the first two common prizes count, so an item placed third would send the
            // player to a mission that does not seem to offer it. Exactly one match also rules out
            // naming it twice.
            const auto named = mission->commonPrize | std::views::take(2); // in the list of missions
            EXPECT_EQ(std::ranges::count(named, id, &itemDrop_t::item_id), 1) << "mission " << source;
        }

        // The last two digits of an equipment id are its step. One ending in 24 must have an
        // upgrade and one ending in 25 must not; the comparison below checks both directions.
        const bool upgradable = thing.itemClass() == ItemClass::equipment && id % 100 < 25;
        const EquipUpgradeConf_t* upgrade = GameData::getEquipmentUpgradeConf(id);
        ASSERT_EQ(upgrade != nullptr, upgradable);
        if (!upgrade) continue;
        ASSERT_TRUE(GameData::getItem(upgrade->next_equip) && GameData::getItem(upgrade->book_id));
        // An upgrade may not change the type, or the piece would no longer belong in the slot it
        // came from.
        EXPECT_EQ(GameData::getItem(upgrade->next_equip)->item_type, thing.item_type);
        expectItems(upgrade->need);

        // Gathers what upgrading and refining consume. A piece that cannot be refined adds
        // nothing.
        std::vector<item_unit_t> materials = LIB_FORMULA::get_upgrade_materials(*upgrade);
        if (const auto refining = LIB_FORMULA::get_refining(id))
            materials.insert(materials.end(), refining->materials.begin(), refining->materials.end());
        // A material without a source mission could not be obtained through the smithy. Together
        // with the check of missionid above, a listed source is also known to exist and to show
        // the item.
        for (const item_unit_t& material : materials)
            EXPECT_FALSE(GameData::getItem(material.item_id)->missionid.empty()) << material.item_id;
    }
}

TEST_F(World, EachStepOfStrengtheningRaisesAnAttribute) {
    constexpr u32 lastLevel = 100;
    for (const auto& [id, thing] : GameData::getItemConfig()->getItemMap()) {
        if (thing.itemClass() != ItemClass::equipment) continue;
        for (u32 level = 0; level < lastLevel; ++level) {
            // Both arrays start at zero, so attributes the formula leaves alone compare equal and
            // only a real gain makes a difference. A gain lost to rounding between two levels
            // would fail here.
            AttrArray before{}, after{};
            LIB_FORMULA::get_equipment_base_attrs(id, level, before);
            LIB_FORMULA::get_equipment_base_attrs(id, level + 1, after);
            EXPECT_NE(before, after) << id << " at level " << level;
        }
    }
}

// Heroes, monsters and partners all pass through expectLook. Those that act by themselves also
// need a judge tree, which is looked up by their AI id.
TEST_F(World, FightersHaveALookAndAMind) {
    for (const u32 hero : {1, 2, 3}) expectLook(hero);
    for (const auto& [id, monster] : GameData::pMonsterConf->getMonsterMap()) {
        SCOPED_TRACE(id);
        expectLook(monster.resourceId);
        EXPECT_TRUE(GameData::getAiJudgeTree(monster.aiId));
        expectItems(monster.drop);
    }
    for (const auto& [id, partner] : GameData::getPartnerMap()) {
        SCOPED_TRACE(id);
        expectLook(partner.resourceID);
        EXPECT_TRUE(GameData::getAiJudgeTree(partner.aiID));
        EXPECT_TRUE(GameData::getPartnerSkillConf(partner.skillID));
        for (const u32 card : partner.item_id) {
            ASSERT_TRUE(GameData::getItem(card));
            // The level limit comes from the card's quarty. A limit of 1 would mean a partner who
            // could never be raised.
            EXPECT_GT(GameData::getFollowerMaxLv(GameData::getItem(card)->quarty), 1u);
        }
    }
}

// Besides naming real scenes, gifts, prizes and traps, a mission must contain as many deciding
// monsters as it asks the player to defeat.
TEST_F(World, EveryMissionCanBeWon) {
    for (const auto& [id, mission] : GameData::pBattleMissionConf->getMissionMap()) {
        SCOPED_TRACE(id);
        EXPECT_TRUE(GameData::getSceneConf(mission.scenesResourceID));
        EXPECT_TRUE(GameData::pGiftItemConf->getMissionGift(mission.passGiftID));
        // A bossID of 0 means that the mission has no boss.
        EXPECT_TRUE(!mission.bossID || GameData::getMonsterConf(mission.bossID));
        for (const auto& prizes :
             {mission.passPrize, mission.firstPrize, mission.commonPrize, mission.dropLimit})
            expectItems(prizes);
        for (const TrapUnit& trap : mission.traps) expectLook(trap.resourceId);
        ASSERT_FALSE(mission.stages.empty());

        const auto monsters = GameData::getMonsterCountInfo(id);
        int decisive = 0;
        for (const auto [monsterId, count] : monsters) {
            const MonsterUnitConf* monster = GameData::getMonsterConf(monsterId);
            ASSERT_TRUE(monster) << "monster " << monsterId;
            // Compares the values themselves whatever the signedness of the two fields, so a
            // negative number cannot match a huge unsigned one. Only monsters of the type named by
            // winType count towards victory.
            if (std::cmp_equal(monster->unitType, mission.winType)) decisive += count;
        }
        if (!monsters.empty()) {
            // With eight such monsters and a killCnt of 9 the mission could not be finished; with
            // ten it would end before the last two fell. Missions without counted monsters are
            // exempt.
            EXPECT_EQ(decisive, mission.killCnt);
        }
    }
}

TEST_F(World, TownsHaveTheirPeopleShopsAndRewards) {
    for (const auto& [id, town] : GameData::pCommunitymapConf->getTownMap()) {
        SCOPED_TRACE(id);
        for (const int npcId : town.npcIds) {
            const CommunityNPC_t* npc = GameData::getNpcConf(npcId);
            EXPECT_TRUE(GameData::getNpcResourceConf(npc->ResourceID));
            // The town is the NPC's id without its last two digits: NPC 312 would stand in town 3.
            EXPECT_TRUE(GameData::getCmdMapConf(npcId / 100));
            // A shop of 0 marks someone who sells nothing, so there are no goods to look up.
            if (!npc->shop) continue;
            ASSERT_TRUE(GameData::getShopItem(npc->shop));
            expectItems(*GameData::getShopItem(npc->shop));
            for (const auto& [itemId, count] : *GameData::getShopItem(npc->shop)) {
                const item& good = *GameData::getItem(itemId);
                if (Farm::isSeed(itemId) && Farm::harvestOf(good.item_type) == ItemId::silver) {
                    // For such a seed, effect is the silver it yields. Bought for 100 and yielding
                    // 120, it would earn 20 with each harvest.
                    EXPECT_GE(good.price_buy, good.effect) << "silver without end, once it ripens at once";
                }
            }
        }
        // Rewards are asked for only where there are missions to earn them.
        if (town.missionIds.empty()) continue;
        for (const int recipe : town.normalRewards) expectReward(recipe);
        for (const int recipe : town.hardRewards) expectReward(recipe);
    }
}

// What needID refers to depends on finishType: a monster for defeating, a mission for the two
// passing kinds. Talking uses npcID instead.
TEST_F(World, TasksAndLessonsNameWhatExists) {
    for (const auto& [id, task] : GameData::pTaskConfig->getTaskMap()) {
        SCOPED_TRACE(id);
        if (id != MissionRules::openingMission) { // whose talk is nobody's task
            EXPECT_TRUE(GameData::getNpcConf(task.accpeptNPC) && GameData::getNpcConf(task.finishNPC));
            // A recipe in swapID[0] serves all heroes. If that is 0, each hero has a slot of their
            // own: {0, 11, 12, 13} gives hero 2 recipe 12.
            for (const int hero : {1, 2, 3}) expectReward(task.swapID[task.swapID[0] ? 0 : hero]);
        }

        if (task.finishType == talk) {
            EXPECT_TRUE(GameData::getNpcConf(task.npcID));
        } else if (task.finishType == defeatMonsters) {
            EXPECT_TRUE(GameData::getMonsterConf(task.needID));
        } else {
            // Any other finishType fails here, so a new kind of task needs a branch of its own in
            // this chain.
            EXPECT_THAT(task.finishType, testing::AnyOf(TaskConfig_t::passMission, passElite));
            EXPECT_TRUE(GameData::getBattleMission(task.needID));
            // A line with talkRoleID 0 has no monster as its speaker and needs no lookup.
            for (const RoleTalk_t& line : task.talks)
                EXPECT_TRUE(!line.talkRoleID || GameData::getMonsterConf(line.talkRoleID));
        }
    }
    // Bounties are numbered from 1 without gaps, and the first id that is not found ends the loop.
    for (u32 id = 1; const AwardTaskConfig_t* bounty = GameData::getAwardTaskConfig(id); ++id) {
        // The five star grades use consecutive recipes. With a swapID of 500, three stars pay out
        // recipe 502.
        for (int stars = 1; stars <= 5; ++stars) expectReward(bounty->swapID + stars - 1);
    }
    for (const auto& [id, step] : GameData::pTutorialConfig->getStepMap()) {
        EXPECT_LE(id, 88u) << "later steps cannot be marked as done";
        // A lesson begins at a level or with a task, so one without a level has to name an
        // existing task.
        EXPECT_TRUE(step.need_level || GameData::getTaskConf(step.task_id)) << "step " << id;
        for (const int itemId : step.need_item_id) EXPECT_TRUE(GameData::getItem(itemId)) << "step " << id;
    }
}

// On the tasks' experience alone, without one mission fought twice.
TEST_F(World, ANewPlayerCanFollowTheStoryToItsEnd) {
    constexpr u32 missions = 2015, hardMissions = 2011; // functions
    // The state of the imagined player: experience so far, the last finished task and the furthest
    // main mission won. The checks in the loop look at this state before the task's reward is
    // added.
    u64 exp = 0;
    int done = 0, won = 0;
    // Follows afterTaskID from task 1 until it leads to no task.
    for (const auto* task = GameData::getTaskConf(1); task; task = GameData::getTaskConf(task->afterTaskID)) {
        SCOPED_TRACE(task->name);
        const int level = GameData::getLV(exp);
        // Each task must name the one just finished, and the first must name 0. A chain that
        // turned back to an earlier task would fail here, so the walk cannot go round for ever.
        ASSERT_EQ(task->preTaskID, done);
        ASSERT_GE(level, task->needLevel);
        // Along with the check above it, this keeps the level within two of what the task asks
        // for: a task for level 10 may be met at 10, 11 or 12.
        EXPECT_LE(level, task->needLevel + 2) << "the story has become too easy";
        // Both people must live in towns the player may already enter, or the task could not be
        // accepted or handed in.
        for (const int npc : {task->accpeptNPC, task->finishNPC})
            ASSERT_GE(level, GameData::getCmdMapConf(npc / 100)->needLevel);

        if (task->finishType == TaskConfig_t::passMission) {
            const MissionConf_t* mission = GameData::getBattleMission(task->needID);
            const bool hard = mission->missionType == MissionKind::hard;
            ASSERT_GE(level, mission->enterLevel);
            // The button for this kind of mission must be open by now. The story so far is passed
            // as done, since the current task is not finished yet.
            ASSERT_EQ(GameData::pTutorialConfig->checkFuncOpened(
                          hard ? hardMissions : missions, done, level, task->ID),
                      TutorialConfig::opened);
            if (hard) {
                // A hard mission is the main one plus 30000. Mission 30105 thus needs 105 to have
                // been won.
                ASSERT_LE(task->needID - 30000, won);
            } else {
                // The story must ask for precisely the next main mission. Skipping one would leave
                // a fight that no task explains.
                ASSERT_EQ(GameData::getNextMainMission(won), mission);
                won = task->needID;
            }
        }
        // Takes the shared recipe, or else the first hero's. Of its items only heroExp moves the
        // level.
        for (const ItemUnit_t& reward :
             GameData::getSwapItem(task->swapID[task->swapID[0] ? 0 : 1])->itemsOut) {
            if (reward.item_id == ItemId::heroExp) exp += reward.count;
        }
        done = task->ID;
    }
    // The last task has to come after the last main mission, so the table holds none that the
    // story leaves out.
    EXPECT_FALSE(GameData::getNextMainMission(won));
    EXPECT_GT(GameData::getLV(exp), GameData::getTaskConf(done)->needLevel)
        << "the last task pays too little";
}

// These ids are fixed in code, where no table check would notice them missing. A screen that
// starts to use another one needs it added here.
TEST_F(World, HoldsTheIdsThatScreensKnowByHeart) {
    const auto expectAll =
        [](const char* what, auto find, std::initializer_list<std::pair<u32, u32>> ranges) {
            // Both ends belong to the range, so a single id is written twice, as in {45, 45}.
            for (const auto& [first, last] : ranges) {
                for (u32 id = first; id <= last; ++id) EXPECT_TRUE(find(id)) << what << ' ' << id;
            }
        };
    // clang-format off
    expectAll("mission", GameData::getBattleMission,
              {{0, 0}, {20001, 20150}, {80101, 80107}, {81001, 81003}, {90001, 90004}, {90011, 90011},
               {99901, 99901}, {100001, 100001}});
    expectAll("monster", GameData::getMonsterConf, {{90006, 90006}, {90008, 90009}});
    expectAll("tree", GameData::getAiJudgeTree, {{7, 7}, {27, 28}, {45, 45}});
    expectAll("town", GameData::getCmdMapConf, {{1, 5}, {99, 100}});
    expectAll("title", GameData::getHeroTitle, {{901072, 901072}});
    expectAll("item", GameData::getItem,
              {{10004, 10006}, {10060, 10068}, {10082, 10082}, {10091, 10098}, {10104, 10109}, {20001, 20009},
               {20701, 20805}, {21001, 21003}, {21101, 21108}, {30626, 30626}, {40701, 40701}, {60061, 60061},
               {60069, 60069}, {60101, 60101}, {69001, 69003}, {70025, 70030}, {100033, 100033},
               {100100, 100101}, {101000, 101000}, {102000, 102000}, {102015, 102015}, {102022, 102022},
               {102028, 102028}});
    expectAll("recipe", GameData::getSwapItem,
              {{3007, 3020}, {3046, 3052}, {3118, 3132}, {3161, 3164}, {3171, 3187}, {3191, 3197}, {3201, 3206},
               {3233, 3233}, {4601, 4616}, {7001, 7030}, {7101, 7130}, {8001, 8004}, {8011, 8015}, {9002, 9110},
               {9601, 9601}, {10110, 10113}, {10203, 10203}, {10331, 10332}, {10401, 10408}, {10501, 10504},
               {10601, 10820}, {20011, 20020}, {21001, 21003}, {21104, 21107}, {22021, 22027}, {22041, 22041},
               {22043, 22043}, {22082, 22086}, {22091, 22097}, {25007, 25007}, {26001, 26014}, {50001, 50011}});
    // clang-format on
}

TEST_F(World, TheStartingEquipmentFitsItsSlotsAndItsHero) {
    for (const i32 profession : {1, 2, 3}) {
        for (const package_equipment_t& piece : startingEquipment(profession)) {
            const item* record = GameData::getItem(piece.item_id);
            ASSERT_TRUE(record) << piece.item_id;
            // The last three digits of the key are the slot and must match the item's type: a key
            // of 2005 asks for type 5.
            EXPECT_EQ(record->item_type, piece.key % 1000) << piece.item_id;
            // A profession of 0 means that any hero may wear the piece.
            EXPECT_THAT(record->profession, testing::AnyOf(0, profession)) << piece.item_id;
        }
    }
}

std::string packed(const std::string& file) {
    return Files::readPath(Files::writableFolder() + file).value();
}

TEST_F(World, FitsIntoItsRecordsInChineseToo) {
    Device::setLanguage(Device::Language::chinese);
    // Has to come after the language and before loading, because the tables are found through the
    // search paths.
    CommonUtility::setSearchpath();
    const LogCapture log;
    EXPECT_TRUE(GameData::loadAllConf());
    // A name in Chinese shows that the other tables were really read. Without this check the test
    // would pass on the English ones again.
    EXPECT_EQ(GameData::getNextMainMission(100)->name, "松林道");

    // The star window knows these two by their names.
    LocalLanguage::loadLocalString();
    EXPECT_EQ(std::string(GameData::getItem(110098)->item_name), LocalLanguage::getLocalString("starcalc_7"));
    EXPECT_EQ(std::string(GameData::getItem(110099)->item_name), LocalLanguage::getLocalString("starcalc_8"));
    EXPECT_EQ(log.count("text is too long"), 0);
}

// The expanded table, or else the packer's complaint.
std::string pack(const std::string& body) {
    writeFile("sources/table.xml", "<t>\n" + body + "</t>");
    const std::string command = fmt::format("cd {} && {} sources {} plain packed 2>said",
                                            shellWord(Files::writableFolder()),
                                            shellWord(programPath("pack_tables")),
                                            shellWord(Files::resourceFolder() + "deployment.cfg"));
    // The exit code decides what is returned: the expanded table on success, otherwise what the
    // packer wrote to its error output. Calls share one folder, and a later one overwrites the
    // earlier table.
    return packed(std::system(command.c_str()) == 0 ? "plain/table.xml" : "said");
}

TEST(PackTables, WorksFormulasOutOrSaysWhereTheyFail) {
    // In the first case 2 ^ 2 is worked out first, so 2 + 3 * 4 gives 14. 7 / 2 is cut to 3 unless
    // ":2" asks for two decimals, yet 100 * 1.15 must give 115, though in binary it falls just
    // short. In the second, the row with k = 2 looks up l[1] and yields two-one. A name set by let
    // ends with its each, and a complaint names the line where a define is used.
    const std::pair<std::string, std::string> cases[] = {
        {R"(<r v="{2 + 3 * 2 ^ 2},{100 * 1.15},{7 / 2},{7 / 2:2},{1 > 2 ? 'a' : 'b'}"/>)", "14,115,3,3.50,b"},
        {"<list name='l'>k | v\n1 | one\n2 | two</list><each of='l' where='k > 1'><r v='{v}-{l[k - "
         "1].v}'/></each>",
         "<t>\n    <r v=\"two-one\"/>\n</t>"},
        {"<each n='1..1'><let a='1'/></each>\n<r v='{a}'/>", "table.xml:3: unknown name 'a'"},
        {"<list name='l'>k | v\n1</list>", "table.xml:2: 1 cells for 2 columns"},
        {"<r v='{1 2}'/>", "table.xml:2: cannot read '2'"},
        {"<define name='d'><r ID='1' n='{n}'/></define><d n='1'/>\n<d n='2'/>",
         "table.xml:3: there is another <r ID=\"1\"> already"},
        {"<r><ITEM item_id='1'/></r>\n<r><ITEM item_id='1' n='2'/></r>",
         "table.xml:3: there is another <ITEM item_id=\"1\">"},
        {"<g><NPC npcID='1'/><NPC ResourceID='1'/></g><g>\n<NPC ResourceID='1' n='2'/></g>",
         "table.xml:3: there is another <NPC ResourceID=\"1\">"},
        {"<r id='1'><m id='2'/><m id='2' n='3'/></r><r id='4'/><r id='4'/><s id='1'/>", "<s id=\"1\"/>"},
    };
    // The last case is the accepted one: repeated lower-case id attributes are allowed, while a
    // second ID, item_id, npcID or ResourceID is refused.
    for (const auto& [source, expected] : cases) EXPECT_THAT(pack(source), HasSubstr(expected));

    const std::string fits(127, '-');
    EXPECT_THAT(pack("<NpcTalk msg='" + fits + "'/>"), HasSubstr(fits));
    EXPECT_THAT(pack("<NpcTalk msg='" + fits + "'/>\n<NpcTalk msg='" + fits + "-'/>"),
                HasSubstr("table.xml:3: longer than 127 bytes: -"));
}

TEST(PackTables, WritesBothLanguagesThatDifferInNothingButWords) {
    // The line with an empty k translates the row above it. Its empty cells take over the
    // original's values, so the Chinese row keeps k = 1 and the look wheel and changes only the
    // name.
    const std::string towns = "<list name='l'>k | name | look\n1 | Mill | wheel\n | 磨坊 | </list>";
    const std::string row =
        "<each of='l'><r k='{k}' name='{name}' say='To {name}' say.zh='往{name}' look='{look}'/></each>";
    EXPECT_THAT(pack(towns + row), HasSubstr(R"(<r k="1" name="Mill" say="To Mill" look="wheel"/>)"));
    EXPECT_THAT(packed("plain/zh/table.xml"),
                HasSubstr(R"(<r k="1" name="磨坊" say="往磨坊" look="wheel"/>)"));

    // All untranslated texts are reported in one run, not just the first. 老 oak still contains an
    // English word and counts as untranslated, while the capitals in VIP大人 are accepted.
    EXPECT_THAT(pack("<r n='Old Oak' n.zh='老 oak'/><r n='Ash'/><r n='The VIP' n.zh='VIP大人'/>"),
                testing::AllOf(HasSubstr("no Chinese for 'Old Oak'"),
                               HasSubstr("no Chinese for 'Ash'"),
                               testing::Not(HasSubstr("VIP"))));
    // Numbers are not words: an attribute that is a number must be the same in both languages.
    EXPECT_THAT(pack("<r n='1' n.zh='2'/>"), HasSubstr("n of <r> is 1, but in Chinese 2"));
    // A translation cannot stand alone; the attribute it belongs to has to be there as well.
    EXPECT_THAT(pack("<r n.zh='二'/>"), HasSubstr("table.xml:2: <r> needs 'n'"));
}

} // namespace
