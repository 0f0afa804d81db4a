// The game's own connection and state against the local server: after each step both must agree.
#include "Network/BattleReport.h"
#include "Network/Messages/All.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Rules/EscortRules.h"
#include "localserver/World.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/SecondPlayer.h"

#include <fmt/format.h>

using testing::Contains, testing::ElementsAre, testing::Field, testing::HasSubstr, testing::IsEmpty,
    testing::SizeIs, testing::UnorderedElementsAreArray;

namespace {

constexpr u32 pill = 10001, fan = 40201, gown = 40701;

// Fixture for the stories that the game itself plays. Requests go out through `online`, the game's
// picture of the role stands in `user`, and kept() gives the server's. A test that only compares
// figures of its own can miss a drift between the two, so most steps end in expectAgreement().
class PlayingThreads : public OnlineGame {
protected:
    // What the game has worked out from the replies is what the server keeps.
    void expectAgreement() {
        // The requests must be answered before anything is compared; without this the game could
        // still show the state from before the deed.
        settle();
        // One copy of the role serves for all the comparisons below, so they speak of the same
        // moment.
        const Server::Role role = kept();
        // A refused request also leaves both sides equal, so agreement alone would not show it.
        // For that reason this function does not suit a test that provokes refusals on purpose.
        EXPECT_THAT(refused->refusals, IsEmpty());
        EXPECT_EQ(user.getyxb(), role.silver);
        EXPECT_EQ(user.getGold(), role.gold);
        EXPECT_EQ(user.getPower(), role.power);
        EXPECT_EQ(user.getEnery(), role.energy);
        EXPECT_EQ(user.hero->getExp(), role.exp);
        EXPECT_EQ(user.bagUsed, int(role.usedCells()));
        EXPECT_EQ(user.bagCapacity, int(role.bag_capacity));
        // Just the pieces are compared, in any order; the key under which the game files a piece
        // plays no part.
        EXPECT_THAT(valuesOf(user.hero->equipment), UnorderedElementsAreArray(role.equipment));
        EXPECT_THAT(valuesOf(user.bagEquips), UnorderedElementsAreArray(role.spare_equipment));
        // The server's stacks decide which items are asked for, and the item's id is printed with
        // a count that differs.
        for (const package_item_t& stack : role.stacks)
            EXPECT_EQ(user.getItemCount(stack.item_id), stack.count) << stack.item_id;
    }

    // Copies the values out in the map's own order. The view on the next line refers to the map
    // without copying it, but the vector that is returned no longer depends on the map.
    template <class Map> static std::vector<typename Map::mapped_type> valuesOf(const Map& map) {
        const auto values = std::views::values(map);
        return {values.begin(), values.end()};
    }

    // Keeps the text of the lines in the order of the store and drops their slots, so ElementsAre
    // on the result checks the order and the number of lines too.
    static std::vector<std::string> linesIn(const UserData::MessageStore& store) {
        std::vector<std::string> lines;
        for (const auto& [slot, line] : store) lines.push_back(line.Msg);
        return lines;
    }
};

TEST_F(PlayingThreads, LoginBringsWhatTheServerKeeps) {
    logIn([](Server::Role& role) {
        role.gold = 777;
        // The piece is stored under the server's key for place 3 and with level 4; below, the game
        // must find it under plain 3 with the same level.
        role.equipment = {{role.wornKey(3), gown, 4}};
        role.give(pill, 5);
        role.progress.extension.tutorial_words = {7, 8, 9};
    });

    EXPECT_EQ(loginsCompleted, 1);
    EXPECT_EQ(user.userId, me.userId);
    EXPECT_EQ(user.nickname, "Li");
    EXPECT_EQ(user.getGold(), 777u);
    EXPECT_EQ(user.getCurCommunityID(), 1u);
    EXPECT_EQ(user.hero->equipment.at(3).strengthen_level, 4u);
    // Compared with the server's count and not with 5, because the role may hold pills besides
    // those given here.
    EXPECT_EQ(user.getItemCount(pill), kept().count(pill));
    EXPECT_EQ(user.ex->getCurTask(), 1);
    EXPECT_EQ(user.ex->lastLoginDate, 20260601u);
    EXPECT_FALSE(waitingShown);
    EXPECT_THAT(tips, IsEmpty());
}

// Follows a role made by the login itself through a lost connection: the second login has to find
// the same role without the player's doing anything but reconnecting.
TEST_F(PlayingThreads, ANewRoleIsLoggedInAgainWhenTheServerComesBack) {
    connectAs(server.addAccount("li"));
    online.userLoginToOnline(me.zoneId, 0, 2, "Li");
    settle();
    EXPECT_EQ(user.hero->roleId, 2);

    // The game is not told of this change by the test. The 5 gold expected at the end show that it
    // has taken over the server's state again.
    server.edit(user.userId, [](Server::Role& role) { role.gold = 5; });
    // This message is what makes the game give up the connection; the next line waits until it has
    // done so, as reconnecting earlier would test something else.
    server.send(Cmd::keepAlive, {.length = 17});
    waitFor(ConnectStatus::lost);
    // The reconnection is asked for while the server turns connections away, and the door opens
    // afterwards. So the game has to get in without a second call of onReconnectOnline().
    server.refuseConnections();
    online.onReconnectOnline();
    server.refuseConnections(false);
    waitUntil([&] { return loginsCompleted == 2; });
    expectAgreement();
    EXPECT_EQ(user.getGold(), 5u);
}

TEST_F(PlayingThreads, AScriptedLoginNeedsNoRole) {
    // The answer is laid ready before connecting, since the login goes out with the connection.
    // Ghost and user 42 exist in this reply alone; no account was added for them.
    server.reply(Cmd::login, {.user_id = 42, .nickname = "Ghost", .role_id = 3});
    connectAs({.accountId = 1, .zoneId = 1, .userId = 42});
    EXPECT_EQ(user.nickname, "Ghost");
    EXPECT_EQ(loginsCompleted, 1);
    EXPECT_THAT(tips, IsEmpty());
}

// Plays a chain of deeds on one role and compares both sides after each, so that a difference is
// reported at the deed that caused it and not at the end.
TEST_F(PlayingThreads, TradingAndWearingLeaveBothSidesWithTheSame) {
    logIn([](Server::Role& role) {
        role.exp = GameData::getLVExp(10);
        role.give({{ItemId::silver, 90'000}, {ItemId::power, 500}, {gown, 2}, {10002, 2}, {21101, 3}});
    });
    constexpr u32 dressingStep = 0x6000F;
    // The hook and the last deed use the same constant, so the step that the game reports and the
    // one it sets cannot drift apart.
    hooks.getServerStepValue = [](u32) { return dressingStep; };
    hooks.getCurSubStep = [] { return u16(1); };
    // Looked up when a deed runs, not when the list is built, because the pieces in the bag change
    // with each wearing and selling. The bag must hold a spare piece at that moment, as begin() of
    // an empty map may not be read.
    const auto anySpare = [&] { return user.bagEquips.begin()->first; };
    // The order counts. Three of 21001 are bought and then sold as one and two, which uses them
    // up; the second sale needs what the first one left. Likewise a piece must be taken off before
    // it can be sold as a spare.
    const std::function<void()> deeds[] = {
        [&] { online.userBuyItemToOnline(21001, 3), online.userGetPackageToOnline(); },
        [&] { online.userSellItemToOnline(user.getFirstItem(21001)->key, 21001, 1); },
        [&] { online.userSellItemToOnline(user.getFirstItem(21001)->key, 21001, 2); },
        [&] { online.userUseItem(0, 10002, 2); },
        [&] { online.userSwap(10331, 1); },
        [&] { online.userExpandPackageToOnline(63); },
        [&] { online.equipmentChangeToOnline(1, anySpare(), gown, 1); },
        [&] { online.equipmentChangeToOnline(1, anySpare(), gown, 1); },
        [&] { online.equipmentChangeToOnline(1, 1003, gown, 0); },
        [&] { online.userSellItemToOnline(anySpare(), gown, 1); },
        [&] { online.equipmentWearToOnline(gown); },
        [&] { online.equipmentChangeToOnline(1, 1001, fan, 2); },
        [&] { online.userUpgradeSkillToOnline(1001, 2); },
        [&] { online.userSetGuideStep(dressingStep, 0, 1, 0, {}); },
    };
    for (const auto& deed : deeds) {
        // The index of the deed, from 0, is printed with a failure. The subtraction works because
        // `deed` is a reference into the array; a copy would have an address of its own.
        SCOPED_TRACE(&deed - deeds);
        deed();
        expectAgreement();
    }
    // Cells 61, 62 and 63 of the bag cost 1, 2 and 3 gold. Nothing else in the list takes gold, so
    // 94 of the first 100 remain.
    EXPECT_EQ(user.getGold(), 100u - 1 - 2 - 3);
    EXPECT_EQ(user.hero->getSKillLv(1001), 2);
    EXPECT_THAT(user.hero->equipment, SizeIs(7));
}

// Five requests that the server must turn down. The game may neither announce a success nor change
// its own figures in advance.
TEST_F(PlayingThreads, WhatTheServerCannotDoChangesNothingInTheGame) {
    logIn([](Server::Role& role) {
        role.red_hearts = 4;
        role.sword_level = 2;
    });
    // The listener has to exist before the requests are sent, or a notice that came early would go
    // unheard.
    const auto heard = Heard::of({"USER_BUY_FUND_SUCC", "ARENAFIGHT_NOTE", "GET_PLATFORM_BONUS_NOTE"});
    online.userBuyRedHeart(); // without the gold
    online.userProcessSword(SwordOperation::show);
    online.userBuyFundWithType(0);
    online.userStartArenaBattle(7, 1);
    online.userGetPlatformBonusToOnline(PlatformBonusType::missionStars, 0x101);
    settle();

    // One refusal for each of the five requests: none was carried out, and none went without an
    // answer.
    EXPECT_THAT(refused->refusals, SizeIs(5));
    EXPECT_THAT(heard->take(), IsEmpty());
    EXPECT_EQ(user.getredHearts(), 4u);
    EXPECT_EQ(user.hero->swordLevel, 2);
}

TEST_F(PlayingThreads, AMissionIsWonForItsTask) {
    logIn([](Server::Role& role) { role.tasks_done = {1}; });
    cli_user_battle_over_out outcome;
    // Must be set before the battle ends. It keeps the reply for the checks below and asks for the
    // attributes again, and the settle() inside expectAgreement() waits for both.
    hooks.battleOverToOnlineSucc = [&](const cli_user_battle_over_out& reply) {
        outcome = reply;
        online.getUserAttrToOnline();
    };
    // Taken before the task and the battle, so that the checks can name gains and costs without
    // knowing what a role starts with.
    const Server::Role before = kept();

    online.userAcceptTask(2);
    online.userBattleStart(101, user.hero->getFightPoint());
    settle();
    EXPECT_EQ(user.medicineCount, 2);
    online.battleOverToOnline({.missionId = 101,
                               .result = BattleReport::won,
                               .medicinesUsed = 1,
                               .pickedItems = {{ItemId::silver, 50}, {20201, 1}},
                               .hpPercent = 100});
    expectAgreement();

    EXPECT_EQ(outcome.stars, 1u); // a pill leaves one star
    EXPECT_EQ(user.ex->getMaxMission(), 101);
    // The 50 are the silver listed in the report as picked up; the 550 come on top of it.
    EXPECT_EQ(user.getyxb(), before.silver + 550 + 50);
    EXPECT_EQ(user.getEnery(), before.energy - 5);
    // Two pills went into the battle and the report names one as used.
    EXPECT_EQ(user.getItemCount(pill), 1u);
    EXPECT_EQ(user.getItemCount(20201), 2u);
    // Winning does not close the task: it stays accepted until userFinishTask() is called below.
    EXPECT_EQ(user.ex->tasks.at(2), (task_info_t{2, 1, taskAccepted, 1, 1}));

    online.userFinishTask(2, 0);
    settle();
    online.getUserAttrToOnline(); // brings the reward of the new level
    expectAgreement();
    EXPECT_EQ(user.hero->getLV(), 2u);
    EXPECT_EQ(user.ex->getCurTask(), 3);
    EXPECT_THAT(valuesOf(user.bagEquips), ElementsAre(Field(&package_equipment_t::item_id, gown)));
}

TEST_F(PlayingThreads, TwoPlayersSeeAndHearEachOther) {
    std::vector<std::string> seen;
    // Set before the login so that the first sight of another player is caught too. Each entry
    // holds the action, the nickname and the x position.
    hooks.setplayer = [&](int action, const user_pos_info_t& player) {
        seen.push_back(fmt::format("{} {} {}", action, player.nick.view(), player.x));
    };
    logIn();
    const auto heard = Heard::of({"FRIEND_REQUEST_NOTE", "FRIEND_MESSAGE_UPDATE"});
    {
        // Mei lives in a block of her own. Her end at the closing brace happens while the game is
        // still on line, and the settle() after it lets that news arrive as the last entry of
        // `seen`.
        SecondPlayer mei(server, "Mei");
        mei.ask(Cmd::townAction, {5, 0, 250, 90});
        online.userActionToOnline(30, 40, 5, 0);
        online.userChatToOnline(1, 0, "Good morning");
        EXPECT_EQ(mei.next(Cmd::townAction).players.at(0).x, 450) << "beside her";
        EXPECT_EQ(mei.next(Cmd::chat).text, "Good morning");

        mei.ask(Cmd::addFriend, {.target_id = user.userId});
        mei.ask(Cmd::chat, {2, user.userId, "Only for you"});
    }
    settle();
    EXPECT_THAT(seen, ElementsAre("3 Mei 560", "5 Mei 350", "5 Mei 350", "4 Mei 350"));
    // The player's own line comes back to him once, and Mei's private one is not among the public
    // lines. Channel 1 leads here, channel 2 to the friends' messages.
    EXPECT_THAT(linesIn(user.globalMessages), ElementsAre("Good morning"));
    EXPECT_THAT(linesIn(user.friendMessages), ElementsAre("Only for you"));
    EXPECT_THAT(heard->take(), ElementsAre("FRIEND_REQUEST_NOTE", "FRIEND_MESSAGE_UPDATE"));
}

TEST_F(PlayingThreads, ATeamMeetsThroughItsRecruitingLine) {
    constexpr u32 banditFair = 80101;
    logIn();
    const auto heard = Heard::of({"JOIN_TEAM", "LEAVE_TEAM_NOTI", "TEAM_BATTLE_START_NOTI"});
    SecondPlayer mei(server, "Mei"), bo(server, "Bo");
    const u32 team = mei.ask(Cmd::createTeam, {banditFair}).team_id;
    mei.ask(Cmd::recruit);
    settle();

    // A copy, so it stays valid whatever the store does later. The settle() above is needed:
    // without the line the map could be empty.
    const messageBody line = user.globalMessages.begin()->second;
    EXPECT_THAT(line.Msg, HasSubstr("Bandit Fair"));
    // Both arguments come from the chat line itself. The later call with `team` and `banditFair`
    // shows what they have to be.
    online.userJoinTeam(line.TargetID, line.Level);
    EXPECT_EQ(mei.next(Cmd::teamEntered).member.nick, "Li");
    // Bo is refused while Li is in the team. After Li has been removed, the same request from Li
    // goes through again.
    EXPECT_EQ(bo.result(Cmd::joinTeam, {team, banditFair}), 10071u);
    mei.ask(Cmd::kickTeamMember, {user.userId});
    online.userJoinTeam(team, banditFair);
    // Waits until Li is back in the team; the battle started next would otherwise begin without
    // him.
    mei.next(Cmd::teamEntered);
    mei.ask(Cmd::startTeamBattle);
    settle();

    EXPECT_THAT(heard->take(),
                ElementsAre("JOIN_TEAM", "LEAVE_TEAM_NOTI", "JOIN_TEAM", "TEAM_BATTLE_START_NOTI"));
    user.hero->refreshBaseAttr();
    // The server works out Li's life for Mei, and it must equal what the game has just worked out
    // for itself.
    EXPECT_EQ(mei.ask(Cmd::getFightInfo, {user.userId}).hp, user.hero->getMaxHp());

    // Takes the first recruiting message out of Bo's way, so that hasReceived() below can speak of
    // the second one alone.
    bo.next(Cmd::teamRecruits);
    bo.ask(Cmd::addFriend, {.target_id = mei.userId, .list_kind = 1}); // the black list
    mei.ask(Cmd::createTeam, {banditFair});
    mei.ask(Cmd::recruit);
    // A question and its answer. Whatever the server sent to Bo before the answer has then
    // arrived, which gives the missing message its meaning.
    bo.ask(Cmd::keepAlive);
    EXPECT_FALSE(bo.hasReceived(Cmd::teamRecruits));
    server.hangUp(mei.userId);
    EXPECT_THAT(bo.ask(Cmd::getTeams, {banditFair}).teams, IsEmpty());
}

TEST_F(PlayingThreads, JoiningAGuildAndBeingExpelledShowOnTheOtherSide) {
    logIn();
    SecondPlayer mei(server, "Mei");
    server.edit(mei.userId, [](Server::Role& role) {
        // Exactly the price of founding a guild: 2,000,000 silver and 500 gold.
        role.give({{ItemId::silver, 2'000'000}, {ItemId::gold, 500}});
    });
    const u32 guild = mei.ask(Cmd::createGuild, {"Pines"}).guild_id;

    online.userApplyToJoinUnionByUnionId({.guild_id = guild});
    settle();
    EXPECT_EQ(mei.ask(Cmd::getGuildApplicants).applicants.at(0).nick, "Li");
    mei.ask(Cmd::answerGuildApplicant, {user.userId});
    mei.ask(Cmd::chat, {3, guild, "Welcome"});
    settle();
    EXPECT_EQ(user.guildId, guild);
    EXPECT_EQ(user.guildName, "Pines");
    EXPECT_EQ(user.ex->guild.member_count, 2);
    // Contains and not ElementsAre, because other lines may stand in the guild's channel as well.
    EXPECT_THAT(linesIn(user.unionMessages), Contains("Welcome"));

    // Renaming uses up a card, so one is given just before it.
    server.edit(mei.userId, [](Server::Role& role) { role.give(LIB_FORMULA::guildNameCard, 1); });
    mei.ask(Cmd::renameGuild, {"Firs"});
    settle();
    EXPECT_EQ(user.guildName, "Firs");

    mei.ask(Cmd::expelFromGuild, {user.userId});
    settle();
    EXPECT_EQ(user.guildId, 0u);
    EXPECT_EQ(user.guildLeaveTime, kept().guild_apply);
    EXPECT_THAT(refused->refusals, IsEmpty());
}

// Rules between players only, whatever the game shows of them.
struct RivalsThreads : OnlineGame {
    // Made in this order for each test, after the server in the base class, which they need.
    SecondPlayer mei{server, "Mei"}, bo{server, "Bo"}, lin{server, "Lin"};

    // Compares the head of the ladder with the users given, the first of them at rank 1. The
    // ladder must be at least as long as the list, since [] does not check.
    void expectRanks(const std::vector<u32>& userIds) {
        const auto ladder = lin.ask(Cmd::getArenaTop, {1}).players;
        for (std::size_t place = 0; place < userIds.size(); ++place)
            EXPECT_EQ(ladder[place].user_id, userIds[place]) << "rank " << place + 1;
    }
};

// The ladder starts as Mei, Bo, Lin. Lin challenges Bo at rank 2, but before her duel ends Bo
// beats Mei and becomes first. Lin's victory then brings her rank 2, not 1: Bo stays first and Mei
// falls to third.
TEST_F(RivalsThreads, ADuelIsForTheRankThatTheChallengerSaw) {
    for (SecondPlayer* const one : {&mei, &bo, &lin}) one->ask(Cmd::getArena);
    lin.ask(Cmd::startArenaBattle, {bo.userId});
    bo.ask(Cmd::startArenaBattle, {mei.userId});
    bo.ask(Cmd::endArenaBattle, {1, mei.userId});
    expectRanks({bo.userId, mei.userId, lin.userId});
    lin.ask(Cmd::endArenaBattle, {1, bo.userId});
    expectRanks({bo.userId, lin.userId, mei.userId});
    constexpr u32 forTheFirst = 1 << 9;
    // 512 - 1 sets the nine lower bits and leaves bit 9 clear: Lin came as far as rank 2, and the
    // first rank is not credited to her although she beat the one who held it.
    EXPECT_EQ(lin.ask(Cmd::getArena).ranks_reached, forTheFirst - 1);
    EXPECT_EQ(bo.ask(Cmd::getArenaReports).reports.at(0).rank, 0u) << "he has lost none";
    const user_arena_file_info_t told = mei.ask(Cmd::getArenaReports).reports.at(0);
    EXPECT_EQ(std::pair(told.nick.str(), told.rank), std::pair(std::string("Lin"), 3u)) << "she has";
    EXPECT_TRUE(mei.hasReceived(Cmd::systemMessages));
}

TEST_F(RivalsThreads, ACaravanThatHasArrivedIsItsOwnersAlone) {
    mei.ask(Cmd::chooseHorse);
    mei.ask(Cmd::startEscort);
    // 595 of the 600 seconds, so both interceptions begin while the caravan is still on the road.
    server.advanceTime(EscortRules::roadSeconds - 5);
    bo.ask(Cmd::startInterception, {mei.userId});
    lin.ask(Cmd::startInterception, {mei.userId});
    EXPECT_EQ(bo.ask(Cmd::endInterception, {1, mei.userId}).amount, 1u);
    server.advanceTime(5);
    // Read after Bo's robbery and after the arrival. Lin began in time but ends too late; the
    // claim must then pay exactly this load.
    const auto load = mei.ask(Cmd::getEscortGifts).gains;
    EXPECT_EQ(lin.result(Cmd::endInterception, {1, mei.userId}), 10128u);
    EXPECT_EQ(mei.ask(Cmd::claimEscortGift).gains, load);
}

TEST_F(RivalsThreads, OfThoseWhoWantTheSameInAGuildTheOtherLearnsWhy) {
    constexpr u32 rich = 2'000'000;
    // All three get the same, so a later refusal cannot come from a lack of gold: Bo and Lin both
    // have the 500 for an impeachment.
    for (const u32 userId : {mei.userId, bo.userId, lin.userId})
        server.edit(userId, [](Server::Role& role) {
            role.give({{ItemId::silver, rich}, {ItemId::gold, 900}});
        });
    const u32 guild = mei.ask(Cmd::createGuild, {"Pines"}).guild_id;
    bo.ask(Cmd::applyToGuild, {guild});
    // Fills the list to its limit behind Bo, who applied first. Lin's application then pushes him
    // out, and he is told so.
    server.edit(
        [&](Server::World& world) { world.guilds.edit(guild).applicants.resize(mostGuildApplicants, 5); });
    lin.ask(Cmd::applyToGuild, {guild});
    EXPECT_EQ(bo.next(Cmd::guildAnswered).result, 1);

    bo.ask(Cmd::applyToGuild, {guild});
    for (const u32 userId : {lin.userId, bo.userId}) mei.ask(Cmd::answerGuildApplicant, {userId});
    server.hangUp(mei.userId);
    server.advanceTime(8 * 24 * 3600);
    bo.ask(Cmd::impeachGuildLeader);
    // Bo was quicker, so Lin's own attempt is refused although she meets the same terms.
    EXPECT_EQ(lin.result(Cmd::impeachGuildLeader), 1264u);
}

} // namespace
