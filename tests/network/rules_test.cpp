// The local server's rules, asked by bare connections: what they refuse, and what they tell other players.
#include "Network/CommandInfo.h"
#include "Network/Messages/All.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/BossRules.h"
#include "Rules/BountyRules.h"
#include "Rules/CostFormulas.h"
#include "Rules/EventRules.h"
#include "engine/clock.h"
#include "localserver/Heroes.h"
#include "localserver/Rules/Boss.h"
#include "localserver/Rules/Common.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/SecondPlayer.h"

#include <fmt/format.h>

using testing::AllOf, testing::Contains, testing::ElementsAre, testing::Ge, testing::IsEmpty, testing::Le,
    testing::Not, testing::Pair, testing::SizeIs, testing::StartsWith, testing::Test,
    testing::UnorderedElementsAre;

namespace {

constexpr u32 medicine = 10001, chest = 10091, chestKey = 10092, spear = 40101, robe = 40701;

class RulesThreads : public Test {
protected:
    // Goes past prices and past the limit of the bag, which is how a test gets a bag that has run
    // over.
    void give(const SecondPlayer& player, const List<item_unit_t>& items) {
        server.edit(player.userId, [&](Server::Role& role) { role.give(items); });
    }
    // Sets the total experience that belongs to the level. It replaces what the role had and does
    // not add to it.
    void raiseTo(const SecondPlayer& player, u32 level) {
        server.edit(player.userId, [&](Server::Role& role) { role.exp = GameData::getLVExp(level); });
    }
    // A victory takes both commands, as a battleOver with no battle started is refused. The report
    // is a copy, so a test can fill in whatever it wants to claim, and the result is set here.
    cli_user_battle_over_out win(cli_user_battle_over_in report) {
        mei.ask(Cmd::battleStart, {report.mission_id});
        report.result = 1;
        return mei.ask(Cmd::battleOver, report);
    }
    // Returns a copy of the stored role, so one taken earlier still shows the old state after
    // further requests.
    Server::Role kept() { return server.role(mei.userId); }

    // Has to stand before mei: she connects to it while she is being built, and members are
    // destroyed in reverse order.
    LocalServer server{testServerSettings()};
    SecondPlayer mei{server, "Mei"};
};

TEST_F(RulesThreads, ARefusedRequestChangesNothing) {
    give(mei, {{chest, 2}, {chestKey, 1}, {spear, 1}, {robe, 1}});
    // Leaves no free cell in the bag, on which some of the refusals below depend.
    server.edit(mei.userId, [](Server::Role& role) { role.bag_capacity = role.usedCells(); });
    // Both snapshots are compared after the last refusal. A request that takes or pays first and
    // fails later must therefore have put everything back.
    const cli_user_get_package_out bag = mei.ask(Cmd::getPackage);
    const cli_user_get_attr_item_out wealth = mei.ask(Cmd::getAttributes);
    const u32 spearKey = bag.equipment.at(0).key, robeKey = bag.equipment.at(1).key;

    EXPECT_EQ(mei.result(Cmd::buyItem, {medicine, 9999}), 10008u);
    EXPECT_EQ(mei.result(Cmd::buyItem, {21001, 1}), 10016u) << "paid for, and then no room";
    EXPECT_EQ(mei.result(Cmd::buyItem, {40705, 1}), 10068u) << "sold in the last town only";
    // Two chests are held but one key, so this fails halfway through.
    EXPECT_EQ(mei.result(Cmd::useItem, {0, chest, 2}), 10025u) << "the chests are taken before the keys";
    EXPECT_EQ(mei.result(Cmd::useItem, {0, 10104, 1}), 10011u);
    EXPECT_EQ(mei.result(Cmd::swap, {22041, 1}), 10068u) << "a reward, not a trade";
    EXPECT_EQ(mei.result(Cmd::sellItem, {bag.items.at(0).key, bag.items.at(0).item_id, 99}), 10025u);
    // The key is the robe's but the id is that of another piece, and the two have to agree.
    EXPECT_EQ(mei.result(Cmd::sellItem, {robeKey, 40705, 1}), 10007u);
    EXPECT_EQ(mei.result(Cmd::expandPackage, {150}), 10013u);
    EXPECT_EQ(mei.result(Cmd::changeEquipment, {1, 1, spearKey, spear}), 10036u);
    EXPECT_EQ(mei.result(Cmd::strengthenEquipment, {0, robeKey, robe}), 10011u);
    EXPECT_EQ(mei.result(Cmd::upgradeSkill, {2001, 2}), 10007u) << "another hero's";
    EXPECT_EQ(mei.result(Cmd::upgradeSkill, {1002, 1}), 10068u) << "not yet taught";
    EXPECT_EQ(mei.result(Cmd::buyEnergy, {1}), 10098u);
    EXPECT_EQ(mei.result(Cmd::battleStart, {81001}), 10105u) << "a guild's war";
    EXPECT_EQ(mei.result(Cmd::battleStart, {101}), 10016u) << "no room for its spoils";
    EXPECT_EQ(mei.result(Cmd::battleOver, {101, 1}), 10100u);
    EXPECT_EQ(mei.result(Cmd::acceptTask, {2}), 10068u);
    EXPECT_EQ(mei.result(Cmd::finishTask, {1}), 10034u);
    EXPECT_EQ(mei.result(Cmd::townAction, {3, 5}), 10011u);
    EXPECT_EQ(mei.result(Cmd::chat, {619, 0, "a notice of my own"}), 10007u);
    EXPECT_EQ(mei.result(Cmd::createGuild, {"Pines"}), 10013u);

    EXPECT_EQ(mei.ask(Cmd::getPackage), bag);
    EXPECT_EQ(mei.ask(Cmd::getAttributes), wealth);
}

TEST_F(RulesThreads, TheWholeStoryCanBePlayed) {
    // Follows afterTaskID from the first task until it is 0. On the way each task must refuse to
    // finish before its goal is met, pay once it is, and refuse to be accepted a second time.
    for (u32 id = 1; id != 0;) {
        SCOPED_TRACE(id);
        const TaskConfig_t& task = *GameData::getTaskConf(id);
        mei.ask(Cmd::acceptTask, {id});
        ASSERT_EQ(mei.result(Cmd::finishTask, {id}), 10099u);
        // A task that asks for a mission takes a real victory. For the others the client itself
        // reports the progress.
        if (task.finishType == TaskConfig_t::passMission) win({u32(task.needID)});
        else mei.ask(Cmd::setTask, {id, 1});
        ASSERT_THAT(mei.ask(Cmd::finishTask, {id}).rewards, Not(IsEmpty()));
        ASSERT_NE(mei.result(Cmd::acceptTask, {id}), 0u);
        id = task.afterTaskID;
    }
    EXPECT_THAT(mei.ask(Cmd::getMaxMissions).values, ElementsAre(507, 0, 30101));
    EXPECT_THAT(mei.ask(Cmd::getMissions, {5, 0}).missions, SizeIs(7));
    EXPECT_THAT(kept().skills, ElementsAre(1001001, 1002001, 1003001, 1004001));
    EXPECT_EQ(kept().skill_slot_0, 1100001u);
    EXPECT_THAT(mei.ask(Cmd::getFollowers).followers, SizeIs(1));
}

TEST_F(RulesThreads, ABattleIsBelievedOnlyAsFarAsItsLimits) {
    raiseTo(mei, 50);
    // The level alone does not open it, since mission 101 has not been won yet.
    EXPECT_EQ(mei.result(Cmd::battleStart, {102}), 10069u);
    EXPECT_EQ(mei.result(Cmd::battleStart, {30101}), 10069u);

    const Server::Role before = kept();
    // Claims far more than the mission can yield. Of the fifty pieces two to four are kept, of
    // 9999 gold at most 15, and of the robe nothing. The 41 percent of health are believed and
    // give two stars.
    const auto outcome =
        win({.mission_id = 101, .gold = 9999, .hp_percent = 41, .picked_items = {{21001, 50}, {robe, 1}}});
    EXPECT_EQ(outcome.stars, 2u);
    EXPECT_THAT(kept().count(21001), AllOf(Ge(2u), Le(4u)));
    EXPECT_LE(kept().gold, before.gold + 15);
    EXPECT_EQ(kept().count(robe), 0u);
    EXPECT_EQ(mei.result(Cmd::battleOver, {101, 1}), 10100u) << "the same victory again";

    // The card has to be among the prizes that the outcome has already named. After it the others
    // are bought together for dial_price, and neither request works a second time.
    EXPECT_THAT(outcome.dial_prizes, Contains(mei.ask(Cmd::getCardPrize).prize));
    EXPECT_EQ(mei.result(Cmd::getCardPrize), 10028u);
    EXPECT_EQ(mei.ask(Cmd::getAllBattlePrizes).gold_cost, outcome.dial_price);
    EXPECT_EQ(mei.result(Cmd::getAllBattlePrizes), 10028u);

    win({101});
    // The second report leaves hp_percent at zero, yet the two stars of the first stay on record
    // beside two victories.
    EXPECT_THAT(mei.ask(Cmd::getMissions, {1, 1}).missions, ElementsAre(user_mission_t{101, 2, 2}));
}

TEST_F(RulesThreads, AThiefsCoinsCountOnce) {
    raiseTo(mei, 50);
    win({101});
    // Taken after a first victory, so that prize is what a repeated one brings.
    const u32 before = kept().silver;
    win({101});
    const u32 prize = kept().silver - before;

    // The same seven coins appear twice in the report, as silver and as a special item. Expected
    // are the prizes of the second and third victory plus 7, not plus 14.
    win({.mission_id = 101, .silver = 7, .special_items = {{0, 7}}});
    EXPECT_EQ(kept().silver, before + 2 * prize + 7);
}

TEST_F(RulesThreads, BattlesThatCostNoEnergyHaveTheirOrderAndTheirNumberADay) {
    constexpr u32 firstFloor = 20001, vault = 90002;
    EXPECT_EQ(mei.result(Cmd::battleStart, {firstFloor + 1}), 10069u);
    win({firstFloor});
    win({firstFloor + 1});
    for (int i = 0; i < GameData::getVipFunction(0, vipTreasureFights); ++i) win({vault});

    // This floor is behind her until the tower is reset, and the vault has used up its visits for
    // the day. So two different things are needed below: resetTower for the one and a new day for
    // the other.
    EXPECT_EQ(mei.result(Cmd::battleStart, {firstFloor}), 10069u);
    EXPECT_EQ(mei.result(Cmd::battleStart, {vault}), 10029u);
    mei.ask(Cmd::resetTower);
    server.advanceTime(24 * 60 * 60);
    for (const u32 mission : {firstFloor, vault}) EXPECT_EQ(mei.result(Cmd::battleStart, {mission}), 0u);
}

TEST_F(RulesThreads, AVictoryCountsForTheFloorThatWasStarted) {
    constexpr u32 firstFloor = 20001;
    win({firstFloor});
    win({firstFloor + 1});
    mei.ask(Cmd::resetTower);
    // Started before the sweep and reported after it. The sweep leads past the two floors she had
    // won to the third. If the late victory counted for the place reached by then, the tower would
    // stand at 4.
    mei.ask(Cmd::battleStart, {firstFloor});
    mei.ask(Cmd::sweepTower, {0});
    mei.ask(Cmd::battleOver, {firstFloor, 1});
    EXPECT_EQ(mei.ask(Cmd::getTower).floor, 3u);
}

TEST_F(RulesThreads, NoPieceIsSoldForMoreThanItHasCost) {
    raiseTo(mei, 20);
    give(mei, {{ItemId::silver, 1'000'000}, {21001, 7}});
    for (const int strengthenings : {0, 1, 6}) {
        const u32 before = kept().silver;
        mei.ask(Cmd::buyItem, {robe, 1});
        // The piece of the round before has been sold, so the new one is again the first in the
        // list.
        const u32 key = kept().spare_equipment.at(0).key;
        for (int i = 0; i < strengthenings; ++i) mei.ask(Cmd::strengthenEquipment, {0, key, robe});
        EXPECT_GE(mei.ask(Cmd::sellItem, {key, robe, 1}).silver_gain, 6000u)
            << "the tip's price for a new one";
        // Compares the silver over buying, strengthening and selling together. A refund for the
        // strengthenings may thus not exceed what they have cost, whether there were none, one or
        // six.
        EXPECT_LE(kept().silver, before) << strengthenings;
    }
}

TEST_F(RulesThreads, ABagThatHasRunOverIsFilledNoFurther) {
    give(mei, {{ItemId::silver, 100'000}, {robe, 60}});
    mei.ask(Cmd::changeEquipment, {2, 1, 1003, robe});
    EXPECT_EQ(mei.result(Cmd::changeEquipment, {2, 1, 1003, robe}), 10016u) << "the worn one has no cell";
    EXPECT_EQ(mei.result(Cmd::battleStart, {101}), 10016u);
    EXPECT_EQ(mei.ask(Cmd::getArena).rank_prize, 1);
    EXPECT_EQ(mei.result(Cmd::getArenaPrize, {2, 0}), 0u) << "prestige takes no cell";

    constexpr u32 buns = 1001;
    give(mei, {{ItemId::gold, 1000}});
    EXPECT_EQ(mei.result(Cmd::buyInShop, {buns, 1}), 0u) << "they wait in a gift box";
    // One box is already waiting from the purchase above, so this sends one more than there is
    // room for. The list still holds mostGiftBoxes, and the next purchase has nowhere to wait.
    server.edit([&](Server::World& world) {
        for (std::size_t box = 0; box < Server::mostGiftBoxes; ++box)
            sendGiftBox(world, world.roles.edit(mei.userId), "A prize", {{ItemId::silver, 1}});
    });
    EXPECT_THAT(mei.ask(Cmd::getGiftBoxes, {1}).boxes, SizeIs(Server::mostGiftBoxes));
    EXPECT_EQ(mei.result(Cmd::buyInShop, {buns, 1}), 10016u);
}

TEST_F(RulesThreads, StrangersRequestsLeaveRoomForFriendsAndEnemies) {
    std::vector<Server::Credentials> strangers;
    while (strangers.size() < 52) strangers.push_back(server.addPlayer(fmt::format("N{}", strangers.size())));
    server.edit(mei.userId, [&](Server::Role& role) {
        // The list is full of strangers' requests. When Bo asks, the oldest goes and his takes its
        // place, which leaves 50. Accepting him changes the kind of that entry, and the blocked
        // player makes 51.
        for (int i = 0; i < 50; ++i) role.relations.push_back({strangers[i].userId, Server::asking});
    });
    SecondPlayer bo(server, strangers[50]);
    bo.ask(Cmd::addFriend, {.target_id = mei.userId});
    mei.ask(Cmd::answerFriendRequests, {1, {bo.userId}});
    mei.ask(Cmd::addFriend, {.target_id = strangers[51].userId, .list_kind = 1});

    const auto relations = kept().relations;
    EXPECT_THAT(relations, SizeIs(51)) << "the oldest request has made way";
    EXPECT_EQ(relations.back().kind, Server::blocked);

    // One id a thousand times over: the length of the list alone is enough for the refusal.
    const List<add_friend_info_t> everybody(1000, {.user_id = strangers[0].userId});
    EXPECT_EQ(mei.result(Cmd::addFriends, {everybody}), 10007u) << "more than are ever recommended";
}

TEST_F(RulesThreads, ANameThatCouldPassForAnotherIsRefused) {
    // Enough to found a guild, so that the name is the one reason left to refuse.
    give(mei, {{ItemId::silver, 2'000'000}, {ItemId::gold, 500}});
    // A bare space, two in a row, one at the end, a zero-width space, a mark that turns the
    // writing direction, an ideographic space and a byte order mark. On a screen these look like
    // nothing at all or much like "Pines".
    for (const char* name :
         {" ", "Pi  nes", "Pines ", "Pi\u200Bnes", "\u202EPines", "\u3000", "\uFEFFPines"}) {
        EXPECT_EQ(mei.result(Cmd::createGuild, {name}), 10081u) << name;
        // The same rule holds for players. Each name gets an account of its own, and the login
        // that would create the role is refused.
        EXPECT_EQ(SecondPlayer(server.gamePort()).logIn(server.addAccount(name), name, 1), 10081u) << name;
    }
}

TEST_F(RulesThreads, ANameIsFoundWithOtherCapitalsIfNobodyBearsItAsWritten) {
    const u32 wu = server.addPlayer("Wu").userId, twin = server.addPlayer("mei").userId;
    // A name exactly as written comes first. "MEI" fits both Mei and mei if capitals are ignored,
    // and then the one who asks is passed over. A mere beginning such as "me" finds nobody.
    const auto found = [&](const char* nick) { return mei.ask(Cmd::findUser, {nick}).user_id; };
    EXPECT_EQ(found("wu"), wu);
    EXPECT_EQ(found("mei"), twin);
    EXPECT_EQ(found("MEI"), twin) << "not she herself";
    EXPECT_EQ(found("Mei"), mei.userId);
    EXPECT_EQ(found("me"), 0u);
}

TEST_F(RulesThreads, TimeBringsEnergyBackAndOpensTheForgeAndTheDay) {
    give(mei, {{ItemId::silver, 900'000'000}, {ItemId::gold, 1000}, {robe, 1}});
    give(mei, {{21001, 70}, {21002, 60}, {21003, 60}});
    raiseTo(mei, 100);
    constexpr u32 twentyMinutes = 20 * 60;
    // Moves to ten seconds after a point of recovery. This is why the next one is later twenty
    // minutes less ten seconds away.
    server.advanceTime(mei.ask(Cmd::recoverEnergy).energy_time + 10);
    mei.ask(Cmd::keepAlive);
    server.edit(mei.userId, [](Server::Role& role) { role.energy = 3; });
    EXPECT_EQ(mei.result(Cmd::battleStart, {101}), 10018u);
    server.advanceTime(twentyMinutes);
    // Twenty minutes bring 5, so 3 becomes 8. Another 23 such spans would make 123, and the energy
    // stops at 120.
    EXPECT_EQ(mei.ask(Cmd::recoverEnergy), (cli_user_recover_enery_out{8, 120, twentyMinutes - 10}));
    server.advanceTime(23 * twentyMinutes);
    EXPECT_EQ(mei.ask(Cmd::recoverEnergy), (cli_user_recover_enery_out{120, 120, twentyMinutes - 10}));

    const u32 key = kept().spare_equipment.at(0).key;
    cli_user_strengthen_equipment_out forged;
    // Nine calls of ten levels lead from 1 to 91, and the tenth can add just 9 up to the hero's
    // 100. It also leaves a cooldown, which is why the single step after it is refused until
    // cd_seconds have passed.
    for (int i = 0; i < 10; ++i) forged = mei.ask(Cmd::strengthenEquipment, {1, key, robe});
    EXPECT_EQ(forged.levels_gained, 9u) << "ten at a time, up to the hero's level";
    EXPECT_EQ(mei.result(Cmd::strengthenEquipment, {0, key, robe}), 10035u);
    server.advanceTime(forged.cd_seconds);
    EXPECT_FALSE(mei.ask(Cmd::getCooldown, {1000}).cd_locked);

    const auto buy = [&](u32 bought) {
        // The request names the price the client expects, reckoned from the number already bought.
        return mei.result(Cmd::buyEnergy, {LIB_FORMULA::cal_buy_energy_cost_gold(bought)});
    };
    // Braces evaluate their elements from left to right, so the purchases are made in this order
    // and the third is the one too many. After a day the first price is right again.
    EXPECT_THAT((std::vector{buy(0), buy(1), buy(2)}), ElementsAre(0, 0, 10029));
    server.advanceTime(24 * 60 * 60);
    EXPECT_EQ(buy(0), 0u);
    EXPECT_EQ(mei.ask(Cmd::loginEx).target_day, 2u);
}

TEST_F(RulesThreads, TheLoginDaysAreCountedFromMonday) {
    std::vector<u32> days; // the first is a Monday
    // One day more than a week, to see the count go from 7 back to 1.
    while (days.size() < 8) {
        days.push_back(mei.ask(Cmd::getBulletin, {EventKind::loginDays}).nodes.at(0).progress);
        server.advanceTime(24 * 60 * 60);
    }
    EXPECT_THAT(days, ElementsAre(1, 2, 3, 4, 5, 6, 7, 1));
}

TEST_F(RulesThreads, ARaidIsOfTheDayAndTheHourInWhichItRuns) {
    constexpr u32 ford = 101, vault = 90002, evening = 22 * 60 * 60, night = 10 * 60 * 60;
    const u32 visits = GameData::getVipFunction(0, vipTreasureFights);
    raiseTo(mei, 50);
    server.edit(mei.userId, [](Server::Role& role) { role.missions = {{ford, 3, 1}}; });
    // Moves to ten in the evening. The ten hours of night then end at eight in the morning, so a
    // raid begins on one day and is looked at on the next.
    server.advanceTime(Clock::midnight() + evening - Clock::now());

    for (const auto& [mission, rounds] : {std::pair(ford, 20u), std::pair(vault, visits)}) {
        SCOPED_TRACE(mission);
        mei.ask(Cmd::startRaid, {mission, rounds});
        // Twenty rounds at 5 energy each take 120 down to 20, while the vault costs nothing.
        EXPECT_EQ(mei.ask(Cmd::getAttributes).energy, mission == ford ? 20u : 120u);
        server.advanceTime(night);
        const cli_user_login_ex_out morning = mei.ask(Cmd::loginEx); // brings an hour of double experience
        EXPECT_GT(morning.extension.double_exp_timer, 0u);
        const List<auto_battle_t> fights = mei.ask(Cmd::getRaidRounds).fights;
        ASSERT_THAT(fights, SizeIs(rounds));
        // The first fight was over long before the morning's login began the hour of double
        // experience. It has to be reckoned by the time at which it ran, not by the time of
        // asking.
        EXPECT_EQ(fights.at(0).bonus_exp, 0u);
        EXPECT_EQ(mei.ask(Cmd::getAttributes).energy, 120u);
        // Completes the 24 hours, so the next raid starts at ten in the evening again and with a
        // new day's visits.
        server.advanceTime(24 * 60 * 60 - night);
    }

    mei.ask(Cmd::startRaid, {vault, visits});
    server.advanceTime(70);
    EXPECT_GT(mei.ask(Cmd::getRaidRounds).fights.at(0).prizes.size(), 0u);
    mei.ask(Cmd::stopRaid);
    EXPECT_EQ(mei.result(Cmd::startRaid, {vault, visits}), 10029u) << "one was fought";
    EXPECT_EQ(mei.result(Cmd::startRaid, {vault, visits - 1}), 0u) << "the others come back";
}

TEST_F(RulesThreads, OnlyALoginOrANewDayBeginsAnHourOfDoubleExperienceAndOnlyALoginCallsForATeam) {
    constexpr u32 ford = 101, hour = EventRules::doubledSeconds;
    server.edit(Server::addResidents);
    const Server::Credentials me = server.addPlayer("Bo");
    server.edit(me.userId, Server::makeVeteran);
    server.advanceTime(Clock::midnight() + 36 * 60 * 60 - Clock::now()); // noon

    std::vector<u32> clocks;
    // The logins fall at noon, 14:00, 16:00 and midnight, and each is followed by a second reading
    // after the pause. The first two logins begin an hour; the third on the same day does not. At
    // midnight the new day begins one without a login, and by 02:00 it has run out.
    for (const u32 pause : {2 * hour, 2 * hour, 8 * hour, 2 * hour}) { // the third leads past midnight
        SecondPlayer bo(server, me);
        EXPECT_TRUE(bo.hasReceived(Cmd::teamRecruits));
        bo.next(Cmd::teamRecruits);
        clocks.push_back(bo.next(Cmd::loginEx).extension.double_exp_timer);
        server.advanceTime(pause);

        bo.ask(Cmd::startRaid, {ford, 1});
        bo.ask(Cmd::stopRaid);
        // This loginEx reaches a player who has been connected all along, so it may bring a new
        // timer but no call for a team.
        clocks.push_back(bo.next(Cmd::loginEx).extension.double_exp_timer);
        EXPECT_FALSE(bo.hasReceived(Cmd::teamRecruits));
    }
    EXPECT_THAT(clocks, ElementsAre(hour, 0, hour, 0, 0, hour, hour, 0));
}

TEST_F(RulesThreads, OnlyTheFirstRoundOfADayWithTheYearEaterPaysInFull) {
    constexpr i64 tenMinutesToMidnight = 24 * 60 * 60 - 10 * 60;
    server.edit(mei.userId, Server::makeVeteran);
    // Starts at ten minutes to midnight. The waits of 10 and 300 seconds in the first two rounds
    // alone make 620 seconds, so the third round begins on the next day.
    server.advanceTime(Clock::midnight() + tenMinutesToMidnight - Clock::now());

    std::vector<u32> prizes, gains; // of two rounds on either side of midnight
    for (int round = 0; round < 4; ++round) {
        const u32 before = kept().silver;
        mei.ask(Cmd::checkBoss, {BossKind::world});
        server.advanceTime(10);
        // Reports as much harm as the field can hold, until hp_left is 0. The wait stands in the
        // loop's step, so it also follows the last battle, before the condition is tested.
        for (u32 life = 1; life != 0; server.advanceTime(BossRules::freeReviveSeconds)) {
            mei.ask(Cmd::startBossBattle, {BossKind::world, 0, 1});
            life = mei.ask(Cmd::endBossBattle, {BossKind::world, UINT32_MAX}).hp_left;
        }
        const cli_user_world_boss_over_noti_out news = mei.next(Cmd::bossOver);
        EXPECT_EQ(news.own_silver, news.tops[0].silver + news.tops[1].silver);
        prizes.push_back(news.own_silver);
        gains.push_back(kept().silver - before);
        server.advanceTime(300);
    }
    EXPECT_THAT(prizes, ElementsAre(280'000, 28'000, 280'000, 28'000));
    // The gains cover a whole round and not just the final prize, and the 4 leaves room for
    // rounding. The full rounds on the two days must agree exactly.
    EXPECT_NEAR(gains[1], gains[0] / 10, 4);
    EXPECT_EQ(gains[2], gains[0]);
}

TEST_F(RulesThreads, WhatWasEarnedAndNotTakenWaitsUnderItsDate) {
    constexpr u32 temple = 90011, day = 24 * 60 * 60;
    const award_task_info_t paidFor = {5, 1, 2, Bounty::mostStars, wantedAccepted};
    raiseTo(mei, 50);
    give(mei, {{ItemId::silver, 2'000'000}, {ItemId::gold, 500}});
    const u32 guild = mei.ask(Cmd::createGuild, {"Pines"}).guild_id;
    server.edit([&](Server::World& world) {
        world.guilds.edit(guild).war_progress = 100;
        // The first bounty is full at 2 of 2 and comes as a gift later. The other two stand at 1
        // of 2, and of these paidFor must still be on the list after the days have passed.
        world.roles.edit(mei.userId).progress.wanted = {
            {{1, 2, 2, 1, wantedAccepted}, {4, 1, 2, 2, wantedAccepted}, paidFor}};
        world.roles.edit(mei.userId).progress.activity_counters.fill(50); // enough for all chests
        world.roles.edit(mei.userId).progress.last_main_task = 8;         // which tells him of them
    });
    // Three chests are taken by hand, and what is left of them comes as one gift.
    for (const u32 chest : {1, 2, 4}) mei.ask(Cmd::claimBonus, {PlatformBonusType::activeDegree, chest});
    mei.ask(Cmd::battleStart, {temple});
    mei.ask(Cmd::endTempleWave, {1, 5000});
    mei.ask(Cmd::checkBoss, {BossKind::guild});
    server.advanceTime(BossRules::freeReviveSeconds);
    mei.ask(Cmd::startBossBattle, {BossKind::guild});

    server.advanceTime(8 * day); // the first is a Monday
    std::vector<std::pair<std::string, u32>> gifts;
    // Days are counted from the midnight before the test began. 0 is the Monday on which the
    // things were earned, although the boxes are opened eight days later, and 6 is the Sunday that
    // ends the temple's week.
    for (const gift_box_t& box : mei.ask(Cmd::getGiftBoxes, {1}).boxes)
        gifts.emplace_back(box.title.str(), (box.time - Clock::midnight()) / day);
    EXPECT_THAT(gifts,
                UnorderedElementsAre(Pair("From your school", 0),
                                     Pair("For fighting Hall Breaker", 0),
                                     Pair("From the guild war", 0),
                                     Pair("From the guild war", 0),
                                     Pair("For a bounty you fulfilled", 0),
                                     Pair("From a daily chest", 0),
                                     Pair("Your waves in the temple", 0),
                                     Pair("Your week in the temple", 6)));
    EXPECT_EQ(mei.ask(Cmd::getGuildBoss).state, BossRules::citiesAreOpen);
    EXPECT_THAT(mei.ask(Cmd::getWantedTasks).tasks, Contains(paidFor));

    // The counters are full again, but last_main_task is now 7 and not 8. The next day therefore
    // adds no gift for the chests.
    server.edit(mei.userId, [](Server::Role& role) {
        role.progress.activity_counters.fill(50);
        role.progress.last_main_task = 7;
    });
    server.advanceTime(day);
    EXPECT_EQ(mei.ask(Cmd::getGiftBoxes, {1}).boxes.size(), gifts.size()) << "he has not heard of chests";
}

TEST_F(RulesThreads, ADayThatComesAgainOnTheWayWestIsNoNewOne) {
    const auto travel = [&](const char* zone) {
        // tzset makes the C library take up the new zone. A plus sign in TZ means west of
        // Greenwich, so "West+5" is five hours behind UTC.
        server.edit([zone](Server::World&) {
            setenv("TZ", zone, 1);
            tzset();
        });
        return mei.ask(Cmd::getBulletin, {EventKind::loginDays}).nodes.at(0).progress;
    };
    // One in the morning of the second day in UTC is 20:00 of the first day in West+5. The count
    // has to stay at 2 there and after the return, or the same day would be counted twice.
    server.advanceTime(Clock::midnight() + 25 * 60 * 60 - Clock::now()); // an hour after midnight
    EXPECT_EQ(travel("UTC"), 2u);
    EXPECT_EQ(travel("West+5"), 2u);
    EXPECT_EQ(travel("UTC"), 2u);
}

TEST_F(RulesThreads, WhatTheGameTakesOverFromAReplyIsWhatIsKept) {
    give(mei, {{ItemId::prestige, 70}});
    // The nine bytes come back under 1412 as two little-endian words and a single byte: 1, 0, 0, 0
    // is 1, then 0, 2, 0, 0 is 512, then 3. The 5, 6 and 7 come back unchanged under 1405.
    mei.ask(Cmd::setGuideStep, {0, 5, 6, 7, {1, 0, 0, 0, 0, 2, 0, 0, 3}});

    EXPECT_EQ(mei.ask(Cmd::getEventCount, {1405}), (cli_user_get_daily_event_out{1405, 5, 6, 7}));
    EXPECT_EQ(mei.ask(Cmd::getEventCount, {1412}), (cli_user_get_daily_event_out{1412, 1, 512, 3}));
    EXPECT_EQ(mei.ask(Cmd::getArena).prestige, 70u);
    EXPECT_EQ(mei.ask(Cmd::getTemple).state_date, mei.ask(Cmd::loginEx).last_login_date);
    EXPECT_THAT(mei.ask(Cmd::claimBonus, {1103, 33}).items, IsEmpty()) << "the welcome came with the role";
}

TEST_F(RulesThreads, ABillPaysOnceAndOnlyItsOwner) {
    SecondPlayer bo(server, "Bo");
    const u32 gold = kept().gold;
    const auto [id, number] = mei.ask(Cmd::orderBill, {1});

    EXPECT_EQ(bo.ask(Cmd::checkBill, {id, number}).check_ret, 2u);
    EXPECT_EQ(mei.ask(Cmd::checkBill, {id, "another"}).check_ret, 2u);
    // The first purchase adds 180 gold and the second, for the same order, just 60. A bill already
    // paid is answered with 2, like a stranger's question or a wrong number, so repeating the
    // check adds nothing.
    EXPECT_EQ(mei.ask(Cmd::checkBill, {id, number}).gold, (gold_balance_t{gold + 180, 0, 0, 60, 0, 1, 60}));
    EXPECT_EQ(mei.ask(Cmd::checkBill, {id, number}).check_ret, 2u);

    const auto second = mei.ask(Cmd::orderBill, {1});
    EXPECT_EQ(mei.ask(Cmd::checkBill, {second.bill_id, second.bill_no}).gold.balance, gold + 240);
}

TEST_F(RulesThreads, WhatHeHasPaidForIsNotLostWithTheReply) {
    const Server::Credentials me = server.addPlayer("Bo");
    server.edit(Server::addResidents);
    server.edit(me.userId, Server::makeVeteran);
    // Held by pointer because it is replaced: a new player on the same credentials stands for a
    // login after a lost connection.
    auto bo = std::make_unique<SecondPlayer>(server, me);
    const u32 neighbour = bo->ask(Cmd::getArena).opponents[0].user_id;
    const u32 caravan = bo->ask(Cmd::getEscortRoad).caravans.at(0).user_id;
    const package_equipment_t blade = server.role(me.userId).equipment.at(0);
    // The last deed in the table revives him, and that needs a battle under way.
    bo->ask(Cmd::battleStart, {101});

    // Gathers whatever a price may be taken from. The getEscortRoad in it is itself a request and
    // so tells the server that he has gone on. It must not stand between a reply and the login
    // that is meant to lose it.
    const auto spent = [&] {
        const Server::Role role = server.role(me.userId);
        return std::tuple(role.energy,
                          role.silver,
                          role.gold,
                          role.count(LIB_FORMULA::trainingPill),
                          bo->ask(Cmd::getEscortRoad).intercepts_done);
    };
    const struct {
        u16 command;
        // Encoded once, so that the repeated request is the same to the byte.
        Server::Bytes request;
        bool comesBack; // the price; else the same request gets what was paid for
    } deeds[] = {{Cmd::washEquipment,
                  encoded(cli_user_train_equipment_in{WashMode::forSilver, blade.key, blade.item_id}),
                  true},
                 {Cmd::train, encoded(cli_user_train_base_attr_in{server.role(me.userId).role_id, 2}), true},
                 {Cmd::startArenaBattle, encoded(cli_user_start_arena_battle_in{neighbour}), false},
                 {Cmd::startInterception, encoded(cli_user_start_keap_horse_in{caravan}), false},
                 {Cmd::reviveInBattle, encoded(cli_user_revive_in_battle_in{0, 20}), false}};
    for (const auto& [command, request, comesBack] : deeds) {
        SCOPED_TRACE(findCommand(command)->name);
        const auto answer = [&] {
            bo->send(command, request);
            const SecondPlayer::Received reply = bo->receive(command);
            EXPECT_EQ(reply.head.result, 0u);
            return reply.body;
        };
        const auto before = spent();
        // The test reads this reply, but to the server it may as well be lost, since no further
        // request comes before the new login.
        const Server::Bytes lost = answer();
        bo = std::make_unique<SecondPlayer>(server, me);
        const auto paid = spent();
        // Washing and training give their price back. The other deeds stay paid, and the same
        // request then returns the same bytes without costing anything more.
        if (comesBack) {
            EXPECT_EQ(paid, before);
        } else {
            EXPECT_NE(paid, before);
            EXPECT_EQ(answer(), lost);
            EXPECT_EQ(bo->next(Cmd::getAttributes).energy, server.role(me.userId).energy)
                << "the game's is less";
            EXPECT_EQ(spent(), paid);
        }
        // Does the deed again, this time with the request inside spent() after it. The login that
        // follows must no longer take anything back.
        answer();
        const auto paidAgain = spent(); // and he has gone on since
        EXPECT_NE(paidAgain, paid);
        bo = std::make_unique<SecondPlayer>(server, me);
        EXPECT_EQ(spent(), paidAgain);
    }
}

TEST_F(RulesThreads, TheWaitForABossIsPaidOnceWhetherOrNotTheReplyComes) {
    raiseTo(mei, 50);
    give(mei, {{ItemId::gold, 100}});
    mei.ask(Cmd::checkBoss, {BossKind::world});
    server.advanceTime(10); // until the fire line falls
    mei.ask(Cmd::startBossBattle, {BossKind::world});
    server.advanceTime(BossRules::paidReviveSeconds);

    const u32 gold = kept().gold;
    // The first pass pays. The second finds the wait already paid for and starts the battle
    // without taking gold again.
    for (int tries = 0; tries < 2; ++tries) {
        mei.ask(Cmd::checkBoss, {BossKind::world}); // as after each login
        mei.ask(Cmd::startBossBattle, {BossKind::world, BossRules::reviveGold, 1});
        EXPECT_EQ(kept().gold, gold - BossRules::reviveGold);
    }
    EXPECT_GT(mei.ask(Cmd::endBossBattle, {BossKind::world, 1000}).harm, 0u);
    // The battle just ended has used up the paid start, and paidReviveSeconds must pass before
    // gold helps again.
    EXPECT_EQ(mei.result(Cmd::startBossBattle, {BossKind::world, BossRules::reviveGold, 1}), 10035u);
}

TEST_F(RulesThreads, AFriendsLinesWaitForHimAndABlockedPlayersNeverCome) {
    const Server::Credentials bo = server.addPlayer("Bo");
    mei.ask(Cmd::addFriend, {.target_id = bo.userId});
    // She answers a request that she has made herself, which must have no effect.
    mei.ask(Cmd::answerFriendRequests, {1, {bo.userId}});
    EXPECT_THAT(mei.ask(Cmd::getFriends, {0}).friends, IsEmpty()) << "she cannot accept in his place";
    mei.ask(Cmd::chat, {2, bo.userId, "Are you there?"});
    server.advanceTime(3600);

    // Each call is a login that ends without a further request, so the server keeps the line and
    // sends it again the next time.
    const auto hear = [&] { EXPECT_EQ(SecondPlayer(server, bo).next(Cmd::chat).text, "Are you there?"); };
    for (int login = 0; login < 2; ++login) hear(); // whether it has reached him, nobody knows
    {
        SecondPlayer awake(server, bo);
        // A request made after some time online settles that the line has arrived, and the next
        // login no longer brings it.
        server.advanceTime(16);
        awake.ask(Cmd::keepAlive);
    }
    SecondPlayer back(server, bo);
    EXPECT_EQ(back.next(Cmd::loginEx).flags, 2u);
    EXPECT_FALSE(back.hasReceived(Cmd::chat));
    back.ask(Cmd::answerFriendRequests, {1, {mei.userId}});
    EXPECT_EQ(mei.result(Cmd::addFriend, {.target_id = bo.userId}), 1224u);

    back.ask(Cmd::addFriend, {.target_id = mei.userId, .list_kind = 1});
    EXPECT_THAT(mei.ask(Cmd::getFriends, {0}).friends, IsEmpty());
    // He has blocked her, and removing and adding him anew does not get round that: even what she
    // says to everybody stays away from him.
    mei.ask(Cmd::removeFriend, {.target_id = bo.userId});
    mei.ask(Cmd::addFriend, {.target_id = bo.userId});
    mei.ask(Cmd::chat, {1, 0, "Anybody?"});
    EXPECT_FALSE(back.hasReceived(Cmd::chat));
    EXPECT_EQ(back.ask(Cmd::getFriends, {3}).friends.at(0).nick, "Mei");
}

TEST_F(RulesThreads, AGuildHearsOfApplicantsAndThatItsBossIsOut) {
    server.edit(mei.userId, Server::makeVeteran);
    const u32 guild = mei.ask(Cmd::createGuild, {"Two Pines"}).guild_id;
    const Server::Credentials credentials = server.addPlayer("Bo");
    // The connection lasts for this one request, so Bo is away when he is admitted and when the
    // cities fall.
    SecondPlayer(server, credentials).ask(Cmd::applyToGuild, {guild});
    EXPECT_THAT(mei.next(Cmd::chat).text, StartsWith("Somebody asks to join"));
    mei.ask(Cmd::answerGuildApplicant, {credentials.userId});

    // Runs twice for the same city. After the first victory no news comes, and after the second
    // the boss is out.
    const auto winCity = [&](Server::World& world) {
        Server::winCity(world, world.roles.edit(mei.userId), BossRules::firstCity + 2);
    };
    server.edit(winCity);
    EXPECT_FALSE(mei.hasReceived(Cmd::chat));
    server.edit(winCity);
    EXPECT_THAT(mei.next(Cmd::chat).text, StartsWith("The cities have fallen"));
    EXPECT_FALSE(SecondPlayer(server, credentials).hasReceived(Cmd::chat)) << "he may not fight it yet";
    server.edit(credentials.userId, Server::makeVeteran);
    // The login makes up for news that came while he could not receive it, now that he is allowed
    // to fight.
    SecondPlayer bo(server, credentials);
    EXPECT_THAT(bo.next(Cmd::chat).text, StartsWith("The cities have fallen")) << "he was away";
}

TEST_F(RulesThreads, AGuildIsRunByThoseWhoHoldItsPosts) {
    SecondPlayer bo(server, "Bo"), an(server, "An");
    give(mei, {{ItemId::silver, 2'000'000}, {ItemId::gold, 500}});
    const u32 guild = mei.ask(Cmd::createGuild, {"Pines"}).guild_id;
    EXPECT_EQ(bo.result(Cmd::createGuild, {"Pines"}), 1252u);
    EXPECT_EQ(bo.result(Cmd::chat, {3, guild, "Let me in"}), 10105u);
    EXPECT_EQ(mei.result(Cmd::answerGuildApplicant, {bo.userId}), 1262u);

    for (SecondPlayer* player : {&bo, &an}) player->ask(Cmd::applyToGuild, {guild});
    mei.ask(Cmd::answerGuildApplicant, {bo.userId});
    // An ordinary member may not admit anybody, but once he has a post the same request succeeds.
    // The post still gives him no power to expel the leader or to dismiss the guild.
    EXPECT_EQ(bo.result(Cmd::answerGuildApplicant, {an.userId}), 1258u);
    mei.ask(Cmd::assignGuildPost, {bo.userId, 1});
    bo.ask(Cmd::answerGuildApplicant, {an.userId});
    EXPECT_EQ(bo.result(Cmd::expelFromGuild, {mei.userId}), 1257u);
    EXPECT_EQ(bo.result(Cmd::dismissGuild), 1257u);

    an.ask(Cmd::quitGuild);
    // An has only just left, and the way back is closed to him for now.
    EXPECT_EQ(an.result(Cmd::applyToGuild, {guild}), 1261u);
    EXPECT_THAT(bo.ask(Cmd::getGuildMembers).members, SizeIs(2));
    mei.ask(Cmd::dismissGuild);
    // The dismissal reaches the members too: Bo gets the same code as when he spoke in the guild's
    // channel without belonging to it.
    EXPECT_EQ(bo.result(Cmd::getGuild), 10105u);
    EXPECT_THAT(bo.ask(Cmd::getGuildRanking).guilds, IsEmpty());
}

} // namespace
