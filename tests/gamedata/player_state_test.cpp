/*
 * Drives a player, his hero and the extended data in ex through their setters and rewards, and
 * checks the balances, gear, bag, tasks and red dots that result. Tests start from the SmallWorld
 * fixture and load inline XML where a table matters. expectNews compares, in order, the notes,
 * tips and requests sent since the previous expectNews, so moving a call across such a check
 * shifts its news into another one. Within a test later figures build on earlier steps, so
 * changing one amount near the top alters expectations further down.
 */
#include "Global.h"
#include "HelpUtility.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/HelpConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Reward.h"
#include "Rules/Limits.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "engine/settings.h"
#include "tests/gamedata/SmallWorld.h"
#include "tests/support/Stage.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Key;
using testing::StartsWith;

using PlayerState = SmallWorld;

TEST_F(PlayerState, ASessionKeepsItsBalancesAndAnnouncesEachChangeInOrder) {
    std::string thresholds;
    // Level n costs 100 * n, so the account below can be worked out by hand: 250 with 10 reaches
    // only the 200 mark, and it takes the special 60 as well to pass 300 and give level 3.
    for (int level = 0; level <= 16; ++level) thresholds += formatText(R"( VIP%d="%d")", level, 100 * level);
    load(GameData::pVipConf, "<VIP" + thresholds + "/>");
    loadGear();
    load(GameData::pEquipUpgradeConfig,
         R"(<ITEM equip_id="40010" next_equip="40020" book_id="1" money="300"/>)");

    player->resetData();
    player->setyxb(1000);
    player->setGold(80);
    player->setNerveValue(50);
    player->setEnery(20);
    player->resetBuyGold(250);
    player->setBuyGold(10);
    player->setBuyGoldSpec(60);
    hero->addEquipItem({.key = 1003, .item_id = 40010, .strengthen_level = 4});
    EXPECT_EQ(player->getVipLevel(), 3);
    expectNews("SETUSERATTR_NOTE false", "SETUSERATTR_NOTE", "HAS_DAILY_NOTE", "EQUIPCHANGE_NOTE");

    // The low eight bits are claim flags and the spent gold is counted from bit 8 upwards.
    // Spending 30 must therefore add 30 << 8 and leave 0b101 as it was. Adding 0 sends no news,
    // which is why two calls produce one note.
    ex->consumeActivity = 0b101;
    player->addGold(0);
    player->addGold(-30);
    EXPECT_EQ(ex->consumeActivity, 30u << 8 | 0b101);
    expectNews("SETUSERATTR_NOTE");

    // 400 of the 1000 silver go and level 4 becomes 6. The upgrade then takes the 300 of the table
    // row, which leaves the 300 checked below.
    player->strengthenEquipment(hero->equipment.at(3).key, 400, 2);
    expectNews("strengthened 6", "SETUSERATTR_NOTE", "ATTRBITECHANGE_NOTE", "EQUIPMENT_CHANGE_NOTE");
    player->upgradeEquipment(hero->equipment.at(3).key, 1003, 40020, 1);
    expectNews("ask bag", "SETUSERATTR_NOTE", "ATTRBITECHANGE_NOTE", "EQUIPMENT_CHANGE_NOTE");
    EXPECT_EQ(hero->equipment.at(3).item_id, 40020u);
    EXPECT_EQ(player->getyxb(), 300u);
    // The price is one more than the 300 left, so the balance stops at 0 instead of wrapping.
    // Level 2 also shows that the upgrade had put the level back to 1, its last argument, since 6
    // + 1 would be 7.
    player->strengthenEquipment(1003, 301, 1);
    EXPECT_EQ(hero->equipment.at(3).strengthen_level, 2u) << "what the server has done is entered";
    EXPECT_EQ(player->getyxb(), 0u);
    expectNews("strengthened 2", "SETUSERATTR_NOTE", "ATTRBITECHANGE_NOTE", "EQUIPMENT_CHANGE_NOTE");

    // The server has opened the points, even where the game's own qi looks short.
    player->nerveUpgrade(20, 5, 0);
    // The first call leaves 30 of the 50 points, so this one asks for 10 more than there are and
    // ends at 0. Each call also costs 5 gold: 30 + 5 + 5 is the 40 expected in the upper bits.
    player->nerveUpgrade(40, 5, 2);
    EXPECT_EQ(hero->getNerveLevel(), 2u);
    EXPECT_EQ(player->getNerveValue(), 0u);
    EXPECT_EQ(ex->consumeActivity >> 8, 40u) << "the gold counts as spent";
    expectNews("SETUSERATTR_NOTE",
               "SETUSERATTR_NOTE",
               "SETUSERATTR_NOTE",
               "SETUSERATTR_NOTE",
               "ATTRBITECHANGE_NOTE");

    // Marks level 1 as already celebrated, so that the level gained from the 250 experience is the
    // one still waiting.
    ex->celebratedLevel = 1;
    applyReward(ItemId::heroExp, 250);
    ex->setCurTask(2);
    EXPECT_TRUE(ex->hasLevelToCelebrate());
    expectNews("EXPCHANGE_NOTE", "LVCHANGE_NOTE 1", "ATTRBITECHANGE_NOTE", "ask tasks", "CURRENT_TASK_NOTE");

    // 80 - 30 - 5 - 5 leaves 40 gold, one short of 41. The balance drops to 0, yet the cost stays
    // at the 40 spent before; counting even the part that was there would make it 80.
    player->addGold(-41);
    EXPECT_EQ(player->getGold(), 0u);
    EXPECT_EQ(player->getCostGold(), 40) << "what could not be paid does not count as spent";
}

TEST_F(PlayerState, EachRewardReachesItsOwnBalanceAndNoneWrapsAround) {
    // Listed in the order of the reward ids, so position n is the balance that id n feeds. A
    // lambda, because the values have to be read afresh after each round.
    const auto balances = [&] {
        return std::vector<u64>{player->getyxb(),
                                hero->getExp(),
                                player->getGold(),
                                player->getPower(),
                                player->getNerveValue(),
                                player->getEnery(),
                                player->getPrestige(),
                                hero->getInForceExp(),
                                player->getStarStoneExp()};
    };
    // Each id gets a different amount, 10 + id, so two rewards that were swapped would show up in
    // the list. Id 9 is the first one without a balance and is refused.
    for (u32 id = 0; id <= 8; ++id) EXPECT_TRUE(applyReward(id, 10 + id));
    EXPECT_FALSE(applyReward(9, 1));
    EXPECT_THAT(balances(), ElementsAre(10, 11, 12, 13, 14, 15, 16, 17, 18));

    LogCapture log;
    // INT32_MIN has no positive counterpart in 32 bits, so code that negates the amount before
    // comparing would overflow. Balances stop at 0, while experience refuses a negative amount,
    // logs it and keeps its 11.
    for (u32 id = 0; id <= 8; ++id) applyReward(id, INT32_MIN);
    EXPECT_THAT(balances(), ElementsAre(0, 11, 0, 0, 0, 0, 0, 0, 0));
    EXPECT_EQ(log.count("Exp can't be negative number."), 1);

    // A single grant still fits a signed 32-bit number, but two make 4,000,000,000, which does
    // not. Both are needed to show that the sum is capped rather than wrapped.
    for (u32 id = 0; id <= 8; ++id) {
        applyReward(id, 2'000'000'000);
        applyReward(id, 2'000'000'000);
    }
    constexpr auto most = Limits::mostHeld;
    EXPECT_THAT(balances(),
                ElementsAre(most, GameData::getExpLimit(), most, most, most, most, most, most, most));

    // The counter above the flags is already full at 0xFFFFFF. Adding 30 << 8 would wrap it round
    // to a small number, so it has to stay where it is, with the flags 0x05 untouched.
    ex->consumeActivity = 0xFFFFFF05;
    player->addGold(-30);
    EXPECT_EQ(ex->consumeActivity, 0xFFFFFF05u);
    hero->trainAttribute.outAttack = -1;
    EXPECT_EQ(hero->getTrainAddedFightPoint(), 0);
}

TEST_F(PlayerState, LargeAmountsAreShortenedAndWarnedOf) {
    // Numbers keep all their digits up to 99,999. Beyond that at most three digits remain and the
    // rest is cut off, not rounded: 1,239,999 gives 1.23M and not 1.24M. M is the largest unit, so
    // the 64-bit version just grows more digits before it.
    EXPECT_EQ(UserData::getShortNum(99'999), "99999");
    EXPECT_EQ(UserData::getShortNum(123'456), "123K");
    EXPECT_EQ(UserData::getShortNum(2'000'000), "2M");
    EXPECT_EQ(UserData::getShortNum(1'239'999), "1.23M");
    EXPECT_EQ(UserData::getShortNum(43'880'000), "43.8M");
    EXPECT_EQ(UserData::getShortNum(147'480'000), "147M");
    EXPECT_EQ(UserData::getShortNum64(50'000'000'000'000), "50000000M");

    player->setyxb(2'099'999'999);
    expectNews();
    // 2,099,999,999 + 2 is 2,100,000,001, and the tip comes before the note of the change. Taking
    // 1 away still leaves 2,100,000,000, but a falling balance gives no tip.
    player->addYXB(2);
    expectNews(AllOf(StartsWith("tip: "), HasSubstr(LocalLanguage::getLocalString("str_silver"))),
               "SETUSERATTR_NOTE");
    player->addYXB(-1); // who spends has understood
    expectNews("SETUSERATTR_NOTE");
}

TEST_F(PlayerState, OnlyPartnersInBattleShareExperience) {
    const auto partner = [](int roleId) {
        PartnerData* const role = PartnerData::create();
        role->roleId = roleId;
        return role;
    };
    // Slot 3 is filled before slot 1 on purpose: the list checked below must follow the slots and
    // not the order of filling.
    player->battlePartners[3] = partner(13);
    player->battlePartners[1] = partner(11);
    player->partners = {partner(20)};

    applyReward(ItemId::heroExp, 5);
    // Nothing to share means no news at all, so the single note expected next belongs to the 5
    // given to the hero alone.
    applyReward(ItemId::heroExp, 0, RewardScope::battleRoles);
    expectNews("EXPCHANGE_NOTE");
    // The hero gets the 7 on top of his 5, and each of the two partners in battle gets the full 7,
    // not a part of it. Partner 20 is owned but not in battle and stays at 0.
    applyReward(ItemId::heroExp, 7, RewardScope::battleRoles);
    expectNews(
        "EXPCHANGE_NOTE", "ATTRBITECHANGE_NOTE", "partner grew", "ATTRBITECHANGE_NOTE", "partner grew");
    EXPECT_EQ(hero->getExp(), 12u);
    EXPECT_EQ(player->getRoleByID(13)->getExp(), 7u);
    EXPECT_EQ(player->getRoleByID(20)->getExp(), 0u);

    EXPECT_EQ(player->getBattleRoleByID(20), nullptr);
    // The argument names the partner to leave out. Those in battle come first, then the others.
    EXPECT_THAT(player->getAllPartner(13), ElementsAre(player->getRoleByID(11), player->getRoleByID(20)));
    player->removePartnerByID(20);
    EXPECT_EQ(player->getAllPartner().size(), 2u);
}

TEST_F(PlayerState, TheBagStacksCountsAndEmpties) {
    player->setBagItems({{1, 10001, 5}, {2, 10002, 1}, {4, 10001, 2}});
    player->setBagStuff({{1, 30001, 9}});
    player->setEquips({{.key = 7, .item_id = 40010, .strengthen_level = 9}});
    expectNews("BAGITEMCHANGE_NOTE", "BAGSTUFFCHANGE_NOTE", "BAGEQUIPCHANGE_NOTE");

    // Slots 1 and 2 hold other kinds and slot 4 is taken, so the 4 pieces land in slot 3. The slot
    // in the argument is only where the search begins.
    player->increaseBag({1, 10003, 4}); // past two other items, into the gap
    player->increaseBag({2, 10001, 3}); // on to a stack of its own kind
    player->increaseBag({1, 30001, 1}); // materials only come from the server
    EXPECT_EQ(player->getFirstItem(10003), (package_item_t{3, 10003, 4}));
    // 5 + 2 + 3: the count runs over all stacks of the kind, not just the first.
    EXPECT_EQ(player->getItemCount(10001), 10u);
    EXPECT_EQ(player->getItemCount(30001), 9u);

    player->removeBagItemByID(10002);
    // Slot 1 holds 5, so taking 6 empties and removes it. This also shows where the 3 pieces added
    // above went: on slot 1 they would have made 8 and left 2 behind, so they joined slot 4.
    player->reduceBag(1, 10001, 6);
    // No slot 99 exists and nothing of this id is held, yet the card news is still sent, as the
    // last of the three below.
    player->reduceBag(99, 60001, 1);
    EXPECT_THAT(player->bagItems, ElementsAre(Key(3), Key(4)));
    expectNews("BAGITEMCHANGE_NOTE", "BAGITEMCHANGE_NOTE", "BAGCARDCHANGE_NOTE");

    hero->equipment[3] = {.key = 1003, .item_id = 40010};
    player->setLastEquips();
    player->addBagEquipItem({.key = 8, .item_id = 40010});
    player->addBagUniqueKungFuItem({5, 70001});
    player->setLastEquips();
    // Three pieces of 40010 exist by now, but only keys 7 and 8 lie in the bag. The one the hero
    // wears is not counted.
    EXPECT_EQ(player->getItemCount(40010), 2u);
    EXPECT_EQ(player->getItemCount(70001), 1u);
    EXPECT_EQ(player->bagUsed, 2);
    player->reduceBag(7, 40010, 1);
    player->removeBagEquipItem(7);
    EXPECT_THAT(player->lastEquips, ElementsAre(Key(1003)));
    expectNews("BAGSIZECHANGE_NOTE", "BAGEQUIPCHANGE_NOTE", "BAGEQUIPCHANGE_NOTE");
}

TEST_F(PlayerState, EnergyIsAskedForUntilTheRequestIsOut) {
    int requests = 0;
    // The hook's result tells whether the request went out. It fails once and then succeeds, so
    // the final count of 2 means one retry and no further request after the success.
    gameHooks().requestEnergyRecovery = [&] { return ++requests >= 2; };
    player->setMaxEnery(10);
    player->setEnery(10);
    // Setting the time twice must not start a second timer. In 4.5 seconds one timer ticks four
    // times and goes from 2 to -2; two of them would reach -6.
    player->setEneryTime(2);
    player->setEneryTime(2);
    Stage::seconds(4.5);
    EXPECT_EQ(player->getEneryTime(), -2) << "one timer, which goes on while the energy is full";
    EXPECT_EQ(requests, 0);
    // Another tick at the lowest int would overflow, so the countdown has to stand still there.
    player->setEneryTime(INT32_MIN);
    Stage::seconds(1);
    EXPECT_EQ(player->getEneryTime(), INT32_MIN);

    // One point below the maximum with the countdown long run out: now each tick asks, until the
    // hook says yes.
    player->addEnery(-1);
    Stage::seconds(5);
    EXPECT_EQ(requests, 2);
}

TEST_F(PlayerState, BossMapsHideTheTownUntilThePlayerReturns) {
    // The id passed in is the town the player comes from. It is remembered in prevMapId, while the
    // current id becomes the boss map's 99.
    player->setCurCommunityID(5, UserData::atWorldBoss);
    EXPECT_EQ(player->getCurCommunityID(), 99u);
    EXPECT_EQ(player->prevMapId, 5u);
    player->setCurCommunityID(2, UserData::inTown);
    EXPECT_EQ(player->getCurBattleCommunityID(), 2u);

    LogCapture log;
    // 100 is not a town, so it is reported and must not be remembered: prevMapId names town 2, to
    // which the player can return.
    player->setCurCommunityID(100, UserData::atGuildBoss);
    EXPECT_EQ(log.count("curID must be community ID"), 1);
    EXPECT_EQ(player->getCurCommunityID(), 100u);
    EXPECT_EQ(player->prevMapId, 2u);

    player->findTarget = {1, 101, -1};
    ex->setWantedTask(4);
    // Clears the walking target and the wanted task together; -1 stands for no task.
    player->resetFindTarget();
    EXPECT_FALSE(player->hasTarget());
    EXPECT_EQ(ex->getWantedTask(), -1);
    expectNews("USER_FINDROAD_NOTE false", "task tips");
}

TEST_F(PlayerState, ChoicesOutlastALoginAndBelongingsDoNot) {
    player->zoneId = 3;
    player->userId = 77;
    EXPECT_EQ(player->settingsKey("start"), "3_77_start");
    player->setHiddenPlayer(true);
    expectNews("CHANGEHIDDENPLAYER_NOTE", "ask hide 1");
    // Reading the settings again drops what is only in memory, so the value found afterwards must
    // have been stored.
    Settings::reload();
    EXPECT_TRUE(Settings::getBool("hidden_player"));

    player->setBagItems({{1, 10001, 5}});
    // The three counters belong to the ids 69001 to 69003, with index id - 69001. 69002 fills the
    // middle one, while 69000 and 69004 lie just outside on either side and must not be written.
    ex->initFollowerList({{1, 60001}}, {{69000, 1}, {69002, 4}, {69004, 1}});
    EXPECT_THAT(ex->expCards, ElementsAre(0, 4, 0));
    ex->setGuildDetail({.guild = {.guild_id = 4}, .contribution = 9});
    ex->serverTime = 1'800'000'000;
    hero->trainAttribute.toughness = 7;

    // After a cut the same hero comes back, and finds all as he left it but what the login's reply lists.
    constexpr u32 himself = 77, another = 78;
    // The order matters: the other hero's login wipes what the first pass expects to find. No term
    // of the sum can be negative, so 19 and 0 cannot come about by one value making up for
    // another.
    for (const u32 next : {himself, another}) {
        player->userId = himself;
        player->medicineCount = ex->eliteLeft = 2;
        player->resetData(next);
        EXPECT_EQ(player->getItemCount(10001) + ex->followers.size() + ex->expCards[1] + ex->contribution,
                  next == himself ? 5u + 1 + 4 + 9 : 0u);
        EXPECT_EQ(hero->trainAttribute.toughness, 0u);
        // The id of a different hero is not taken over here; it is 0 after the reset, not 78.
        EXPECT_EQ(player->userId, next == himself ? himself : 0u);
        EXPECT_EQ(player->hero, hero) << "panels watch him";
        EXPECT_EQ(player->zoneId, 3);
        EXPECT_EQ(ex->serverTime, 1'800'000'000u);
        EXPECT_EQ(player->medicineCount + ex->eliteLeft, next == himself ? 4 : 0);
    }
}

// Tasks

class PlayerTasks : public SmallWorld {
protected:
    // Task 5 has two lines and overIndex 2, task 6 one line and overIndex 0, so their lines fall
    // on opposite sides of a battle. 720 and 721 are errands, and 101 and 102 appear in several
    // roles, so one person can have several tasks.
    PlayerTasks() {
        load(GameData::pTaskConfig, R"(
            <Task ID="5" name="a" needLevel="8" accpeptNPC="101" finishNPC="102" finishType="2">
                <Stage npcID="103" overIndex="2"><Talk msg="x"/><Talk msg="y"/></Stage></Task>
            <Task ID="6" name="b" accpeptNPC="102" finishNPC="101" finishType="2">
                <Stage npcID="104" overIndex="0"><Talk msg="x"/></Stage></Task>
            <Task ID="720" name="c" taskType="2" accpeptNPC="102" finishNPC="101"/>
            <Task ID="721" name="d" taskType="2" accpeptNPC="102"><Stage stageType="1" npcID="101"/></Task>)");
    }

    // Replaces an entry with the same id, so a test moves a task on by giving it again with more
    // progress.
    void give(u32 id, u8 state, u8 progress, u8 goal) { ex->tasks[id] = {id, 1, state, progress, goal}; }
};

TEST_F(PlayerTasks, WhatCanBeHandedInComesFirst) {
    EXPECT_EQ(ex->getOptimalTask(), -1);
    give(5, taskAccepted, 2, 3);
    give(721, taskAccepted, 0, 1);
    give(999, taskOffered, 0, 1); // which the table lacks
    EXPECT_EQ(ex->getOptimalTask(), 5);
    // At 3 of 3 the errand is complete and goes before task 5, which stands at 2 of 3. With no
    // usable task the answer is -1, as at the start.
    give(720, taskAccepted, 3, 3);
    EXPECT_EQ(ex->getOptimalTask(), 720);

    // Person 101 gave out task 5, takes back 720 and is the goal of 721. The dialog wants another
    // order than the list, hence the separate comparison.
    std::vector<TaskState> states = ex->getNpcTasks(101);
    const TaskState running{5, npcTaskRunning}, done{720, npcTaskToHandIn}, target{721, npcTaskTarget};
    EXPECT_THAT(states, ElementsAre(target, done, running));
    std::ranges::sort(states, UserDataEx::cmpTaskDialog);
    EXPECT_THAT(states, ElementsAre(running, target, done));

    give(6, taskOffered, 0, 1);
    // Person 102 would take back task 5, but it is unfinished, and 720 is complete and so no
    // longer his. That leaves the offer of 6 and the running 721.
    EXPECT_THAT(ex->getNpcTasks(102),
                ElementsAre(TaskState{6, npcTaskOffered}, TaskState{721, npcTaskRunning}));
}

TEST_F(PlayerTasks, AStoryPlaysOnTheSideOfTheBattleThatHasLines) {
    const auto clips = [&](int mission) {
        // The first of the pair asks for the true side of the battle, the second for the false
        // side; -1 means that nothing is played.
        return std::pair(ex->getTaskClipByMissionID(mission, true),
                         ex->getTaskClipByMissionID(mission, false));
    };
    give(5, taskAccepted, 0, 1);
    give(6, taskAccepted, 0, 1);
    EXPECT_EQ(clips(103), std::pair(5, -1));
    EXPECT_EQ(clips(104), std::pair(-1, 6));
    // With the goal reached the story is over, on both sides.
    give(5, taskAccepted, 1, 1);
    EXPECT_EQ(clips(103), std::pair(-1, -1));
}

TEST_F(PlayerTasks, FunctionsOpenWithTasksAndLevelsAndSayWhyNot) {
    load(GameData::pTutorialConfig, R"(<tutorial step="1" func_id="1002" task_id="5" trigger_when_got="1"/>
                                       <tutorial step="2" func_id="2022" need_level="12"/>)");
    // Without the second argument a refusal is silent, so the two tips below come from the two
    // calls that pass true.
    EXPECT_FALSE(ex->isFuncEnabled(1002));
    EXPECT_FALSE(ex->isFuncEnabled(1002, true));
    EXPECT_FALSE(ex->isFuncEnabled(2022, true));
    expectNews("tip: " + LocalLanguage::formatLocalString("tip_cannot_open_by_task", "a"),
               "tip: " + LocalLanguage::formatLocalString("tip_cannot_open_by_level", 12));

    give(5, taskAccepted, 0, 1);
    ex->setCurTask(5);
    EXPECT_TRUE(ex->isFuncEnabled(1002));
    EXPECT_TRUE(ex->isStepEnabled(1));
    // The errand becomes the current task, but 1002 stays open because task 5 is still held. Only
    // erasing task 5 closes it.
    give(720, taskAccepted, 0, 1);
    ex->setCurTask(720);
    EXPECT_TRUE(ex->isFuncEnabled(1002));
    ex->tasks.erase(5);
    EXPECT_FALSE(ex->isFuncEnabled(1002)) << "an errand opens nothing";

    EXPECT_TRUE(ex->isForeShowFuncEnabled(1028));
    EXPECT_FALSE(ex->isForeShowFuncEnabled(1024));
    setLevel(12);
    EXPECT_FALSE(ex->isForeShowFuncEnabled(1028));

    // 503 sets bit 2, so the bits count from 501. By that rule 600 would be bit 99, far outside
    // the word, and it must change nothing.
    ex->setForeshowKnown(503);
    ex->setForeshowKnown(600);
    EXPECT_EQ(ex->foreshowKnown, 0b100u);
}

TEST_F(PlayerTasks, WantedTasksCountTheirOwnDeedsUpToTheGoal) {
    load(GameData::pAwardTaskConfig, R"(<Task ID="1" finishType="1" desc="x"/>
                                        <Task ID="2" finishType="2" needID="105" desc="x"/>
                                        <Task ID="3" finishType="13" desc="x"/>
                                        <Task ID="4" finishType="13" desc="x"/>)");
    for (const u16 id : {1, 2, 3, 4}) ex->wantedTasks[id] = {id, 0, 3, 1, wantedAccepted};
    ex->wantedTasks[4].state = wantedOffered;
    ex->wantedAcceptsLeft = 2;
    // The answer is a number and not just yes or no. The 2 acceptances left limit it here; with 20
    // left it is 5, so another limit applies as well.
    EXPECT_EQ(ex->hasCanAcceptWantedTask(), 2);
    ex->wantedAcceptsLeft = 20;
    EXPECT_EQ(ex->hasCanAcceptWantedTask(), 5);

    ex->execWantedTask(1, 5);
    // The battle target is not yet the 105 that task 2 needs, so this call must not count. The
    // same call after the target is set adds its 2.
    ex->execWantedTask(2, 5);
    ex->battleTarget = 105;
    ex->execWantedTask(2, 2);
    EXPECT_FALSE(ex->hasFinishWantedTask());
    // 65536 is 0 in 16 bits, so a narrowed amount would add nothing. It fills task 3 to its goal
    // of 3, and the next call finds it full and sends no second note. Task 4 shares the type but
    // is only offered, so it stays at 0.
    ex->execWantedTask(13, 65536);
    ex->execWantedTask(13, 1);
    EXPECT_TRUE(ex->hasFinishWantedTask());
    expectNews("WANTED_TASK_FINISH_NODE");

    std::vector<int> progress;
    for (const auto& [id, task] : ex->wantedTasks) progress.push_back(task.progress);
    EXPECT_THAT(progress, ElementsAre(0, 2, 3, 0));
}

// Red dots

using RedDots = SmallWorld;

TEST_F(RedDots, LightWhenATierIsReachedAndGoOutWhenItIsClaimed) {
    using Ex = UserDataEx;
    using Reach = std::function<void(u32)>;
    const Reach level = [&](u32 value) { setLevel(value); };
    const Reach vip = [&](u32 value) { player->setVipLevel(value); };
    const Reach bought = [&](u32 value) { player->resetBuyGold(value); };
    const Reach spent = [&](u32 value) { player->setCostGold(value); };
    const Reach sword = [&](u32 value) { hero->swordLevel = value; };
    const Reach fight = [&](u32 value) { hero->trainAttribute.toughness = value; };
    // Reads freshFundTime when called, not when defined, so the start time may be set further
    // down, as long as that happens before the loop.
    const Reach fundDays = [&](u32 value) { ex->serverTime = ex->freshFundTime + value * 86400; };
    // Fills the signed days from bit 2 upwards: 3 days give 0b11100.
    const Reach signedIn = [&](u32 days) { ex->bookedBits = lowBits(days) << 2; };
    const auto field = [](u32& word, u32 first, u32 count) -> Reach {
        // word is captured by reference and refers to the member itself, so it stays valid after
        // field returns. first and count are parameters and have to be copied.
        return [&word, first, count](u32 value) { setBitField(word, first, count, value); };
    };

    // One row per group of rewards: the dot to ask, how to reach a value, the word with the
    // claims, the bit of the first tier, and the tiers in bit order. claimed is a reference, so
    // the loop marks the real data. Rows share words and values, so their order counts:
    // hasOpenTargetBonus stays dark at the start of a later row only because the tiers of the
    // earlier rows are claimed.
    const struct {
        bool (Ex::*dot)() const;
        const Reach reach;
        u32& claimed;
        int firstBit;
        std::vector<u32> tiers;
    } families[] = {
        {&Ex::hasSealedBonus,
         level,
         ex->levelClaimed,
         0,
         {10, 15, 20, 25, 30, 35, 40, 50, 60, 70, 80, 90, 100, 110}},
        {&Ex::hasSealedBattleValueBonus,
         fight,
         ex->fightClaimed,
         0,
         {5000, 10000, 20000, 30000, 50000, 70000}},
        {&Ex::hasLevelFundBonus, level, ex->levelFundClaimed, 0, {10, 20, 30, 40, 50, 60, 70}},
        {&Ex::hasFreshmanFundBonus, fundDays, ex->freshFundClaimed, 0, {3, 5, 7, 10, 14}},
        {&Ex::isLevelBlueVipGiftCanGet, level, ex->blueVipLevelGifts, 0, {5, 10, 15}},
        {&Ex::hasVipLevelBonus, vip, ex->vipGiftClaimed, 0, {1, 2, 3}},
        {&Ex::hasRechargeTotalBonus, bought, ex->rechargeFlags, 0, {150, 350, 650, 1000, 1550}},
        {&Ex::hasRechargeFirstBonus, bought, ex->rechargeFlags, 16, {1}},
        {&Ex::hasDailyRechargeBonus, field(ex->rechargeFlags, 18, 1), ex->rechargeFlags, 19, {1}},
        {&Ex::hasRechargeBonus,
         bought,
         ex->rechargeActivity,
         0,
         {60, 300, 500, 1000, 2000, 5000, 10000, 30000}},
        {&Ex::hasConsumeBonus, spent, ex->consumeActivity, 0, {60, 300}},
        {&Ex::hasOpenTargetBonus, sword, ex->newTarget, 0, {2, 3, 4, 5, 6}},
        {&Ex::hasOpenTargetBonus, field(ex->newTarget, 16, 8), ex->newTarget, 5, {1, 2, 3, 5, 10}},
        {&Ex::hasOpenTargetBonus, vip, ex->newTarget, 10, {5, 7, 9, 11, 13, 15}},
        {&Ex::hasOpenVip6Bonus, vip, ex->openServer, 24, {6}},
        {&Ex::hasOpenCountryBonus, field(ex->openServer, 16, 8), ex->openServer, 8, {30}},
        {&Ex::hasOpenCountryBonus, field(ex->openServer, 12, 4), ex->openServer, 9, {5, 10}},
        {&Ex::hasOpenDoubleBonus, field(ex->openServer, 0, 5), ex->openServer, 7, {31}},
        {&Ex::hasInviteBonus, field(ex->invite, 19, 1), ex->invite, 3, {1}},
        {&Ex::hasBookedBonus, signedIn, ex->bookedClaimed, 0, {3, 5, 7, 14, 21, 28}},
    };

    ex->freshFundTime = 1'700'000'000;
    // Without these the fund and blue gift rows would stay dark at any level. Day 7 still belongs
    // to the opening week; day 8 below does not.
    ex->levelFund = ex->blueVip = 1;
    ex->openDay = 7;
    for (const auto& family : families) {
        int bit = family.firstBit;
        for (const u32 tier : family.tiers) {
            SCOPED_TRACE(formatText("family %d, tier %d", &family - families, tier));
            // One short of the tier also proves that the claims so far hold. For level 15, 14 is
            // dark because tier 10 is claimed, 15 lights the dot, and setting bit 1 puts it out.
            family.reach(tier - 1);
            EXPECT_FALSE((ex->*family.dot)());
            family.reach(tier);
            EXPECT_TRUE((ex->*family.dot)());
            setBit(family.claimed, bit++);
            EXPECT_FALSE((ex->*family.dot)());
        }
    }

    // The low byte counts the days and bit 8 marks the gift as taken, so 7 waits while 1 << 8 | 7
    // does not.
    for (const auto& [days, waits] : {std::pair(6, false), {7, true}, {1 << 8 | 7, false}}) {
        ex->giveVip = u16(days);
        EXPECT_EQ(ex->hasCanGetGiveVIP(), waits) << days;
    }

    // Takes back the claims while the high values reached in the loop remain, so only the day can
    // keep the dots dark.
    ex->newTarget = ex->rechargeActivity = ex->consumeActivity = 0;
    ex->openDay = 8;
    EXPECT_FALSE(ex->hasOpenTargetBonus() || ex->hasActivityBonus()) << "the opening week is over";
}

TEST_F(RedDots, FollowTheCalendar) {
    constexpr u32 newYear = 1'704'067'200, hour = 3600; // a Monday

    ex->limitShop = 1;
    // Each pair lies on one side of an edge: open in the last minute before 12:00 and before
    // 23:30, closed from those minutes on.
    for (const auto& [minute, open] : {std::pair(10 * 60 + 59, false),
                                       {11 * 60 + 59, true},
                                       {12 * 60, false},
                                       {23 * 60 + 29, true},
                                       {23 * 60 + 30, false}}) {
        ex->serverTime = newYear + 60 * minute;
        EXPECT_EQ(ex->hasLimitShopTip(), open) << minute;
    }

    // One hour before midnight to midnight counts as a day, so the calendar date decides and not
    // 24 full hours.
    ex->freshFundTime = newYear - hour;
    ex->serverTime = newYear;
    EXPECT_EQ(ex->getFreshmanFundDays(), 1);
    // The last second of the leap year 2024, with the fund bought on the last day of 2023.
    // Comparing days of the year alone would give 366 - 365 = 1 instead of 366.
    ex->serverTime = newYear + 366 * 24 * hour - 1;
    ex->freshFundClaimed = 0b11111;
    EXPECT_TRUE(ex->hasFreshmanFundBonusAllGotYet()) << "a year later";

    ex->lastLoginDate = 20240107;
    // From bit 8 the days run Monday to Sunday: here Monday, Tuesday, Thursday and Friday. The
    // last login was Sunday the 7th and its bit 14 is still missing, so there is something to do.
    ex->weekLogin = 0b0011011 << 8;
    EXPECT_TRUE(ex->hasSealedLoginBonus());
    setBit(ex->weekLogin, 14);
    EXPECT_FALSE(ex->hasSealedLoginBonus()) << "Sunday is signed, and does not run on into Monday";
    // Wednesday closes the gap, and Monday to Friday make five. Bit 0 claims the first reward, so
    // the dot has to come from a later one.
    setBit(ex->weekLogin, 10);
    setBit(ex->weekLogin, 0);
    EXPECT_TRUE(ex->hasSealedLoginBonus()) << "five in a row";

    // The days stand in the ten-thousands and the claims in the bits below: 3 days with two
    // claimed leave one. Nine days with all seven claimed leave nothing.
    ex->loginBonus = 30000 + 0b011;
    EXPECT_TRUE(ex->hasLoginBonus());
    ex->loginBonus = 90000 + 0b1111111;
    EXPECT_FALSE(ex->hasLoginBonus());
}

TEST_F(RedDots, TheDaysActivityScoresFullCountersOfTheFirstTwenty) {
    load(GameData::pHelpConf, R"(<ACTIVE_DEGREE><DEGREE_ITEM name="a" id="4" points="3" max_points="20"/>
                                 <DEGREE_ITEM name="b" id="21" points="1" max_points="50"/></ACTIVE_DEGREE>)");
    // Position p is kept at index p - 1, so 0 has no place. Item 4 gets 2 of its 3 points and
    // scores nothing yet; 21 is full, but lies past the first twenty.
    for (const int position : {0, 4, 4, 5, 21, 61}) ex->setActiveDgreeValue(position, 1);
    EXPECT_FALSE(ex->hasHelpAward());
    // 2 + 254 is 256, which is 0 in a byte. The counter has to stop at its 3 points, and only then
    // are the 20 scored.
    ex->setActiveDgreeValue(4, 254);
    EXPECT_EQ(ex->activityCounters[3], 3);
    EXPECT_EQ(ex->getActiveDegreeTotal(), 20);
    EXPECT_TRUE(ex->hasHelpAward());
    ex->helpClaimed = 1;
    EXPECT_FALSE(ex->hasHelpAward());
}

TEST_F(RedDots, StarRewardsLeadToTheirChapter) {
    // Each chapter has three claim bits, so bit 3 is the first of chapter 2. The stars sit at the
    // thirds of the total: 6 of 21 misses the first, 14 reaches the second, 3 of 9 the first.
    // Chapter 1 on hard has no stars to win, and 0 of 0 must not count as reached.
    ex->normalStars = {{1, {6, 21}}, {2, {14, 21}}};
    ex->hardStars = {{1, {0, 0}}, {2, {3, 9}}};
    ex->normalStarClaimed = 0b001'000;
    EXPECT_EQ(ex->hasCanGetMapStarReward(), (StarMap{2, false}));

    ex->normalStarClaimed = 0b011'000;
    // Hard chapters are looked at only after the normal ones have nothing left.
    EXPECT_EQ(ex->hasCanGetMapStarReward(), (StarMap{2, true}));
    ex->hardStarClaimed = 0b001'000;
    EXPECT_FALSE(ex->hasCanGetMapStarReward());
}

TEST_F(RedDots, TheAtlasIgnoresPartnersOutsideIt) {
    // Five bits per partner from 1001 on: (1002 - 1001) * 5 + 4 is 9.
    setBit(ex->collected, 9);
    EXPECT_TRUE(ex->isCollect(1002, 4) && ex->hasAward(1002));
    ex->setAward(1002, 4);
    EXPECT_TRUE(ex->isCollectOne(1002) && !ex->hasAward(1002));

    const auto claimed = ex->collectionClaimed;
    // One below the first partner, one beyond the atlas, and a number whose bit position would
    // overflow an int. None may touch the claims of the others.
    for (const int partner : {1000, 1053, INT32_MAX}) {
        ex->setAward(partner, 0);
        EXPECT_FALSE(ex->isCollectOne(partner));
    }
    EXPECT_EQ(ex->collectionClaimed, claimed);
}
