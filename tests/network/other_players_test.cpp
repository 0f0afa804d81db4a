// The town, friends, the arena, escorts and bosses.
#include "Network/Messages/Arena.h"
#include "Network/Messages/Boss.h"
#include "Network/Messages/Escort.h"
#include "Network/Messages/Friend.h"
#include "Network/Messages/Town.h"
#include "tests/network/ConnectedPlayer.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

using OtherPlayers = ConnectedPlayer;

TEST_F(OtherPlayers, OnlySoundPlayersOfThisTownAreShown) {
    std::vector<u32> shown;
    hooks.setplayer = [&](int, const user_pos_info_t& player) { shown.push_back(player.user_id); };
    const auto heard = Heard::of({"POST_USER_CNT_NOTE"});
    user.setCurCommunityID(2, UserData::inTown);
    // Unit 0 is not a valid figure, so player 7 is left out and logged, without holding up player
    // 9 behind him.
    const List<user_pos_info_t> players = {{.user_id = 7, .unit_id = 0}, {.user_id = 9, .unit_id = 1}};

    // The list is for town 1 while the player is in town 2. Nobody is shown and nothing is logged,
    // but the note is posted for both replies.
    arrives(Cmd::townAction, {.community = 1, .players = players});
    EXPECT_THAT(shown, IsEmpty());
    arrives(Cmd::townAction, {.community = 2, .players = players});
    EXPECT_THAT(shown, ElementsAre(9));
    EXPECT_EQ(log.count("Server data error!"), 1);
    EXPECT_THAT(heard->take(), SizeIs(2));
}

// The reply is empty, so whether the black list was meant is remembered with each request, and the
// answers are taken in the same order. On the wire the flag travels as list kind 1.
TEST_F(OtherPlayers, EachAddedPlayerIsReportedForHisOwnList) {
    const auto black = Payloads<bool>::of("ADD_FRIEND_NOTE");
    online.userAddFriendToOnline(zone, 7, true);
    online.userAddFriendToOnline(zone, 9, false);
    EXPECT_EQ(server.expect(Cmd::addFriend),
              (cli_user_add_friend_in{.target_id = 7, .zone_id = zone, .list_kind = 1}));

    arrives(Cmd::addFriend);
    arrives(Cmd::addFriend);
    EXPECT_THAT(black->values, ElementsAre(true, false));
}

TEST_F(OtherPlayers, RequestsWhoseBytesAreNotInTheOrderOfTheirArguments) {
    const auto sent = [&] { return server.receive().body; };
    // Encodes the numbers one after another without a count in front, as a fixed array has none.
    const auto words = []<std::size_t N>(const u32(&values)[N]) { return encoded(std::to_array(values)); };

    // The count 2 goes first, then the answer 0 for a refusal, then the ids.
    online.userRefuseFriendRequest({7, 9});
    EXPECT_EQ(sent(), words({2, 0, 7, 9}));
    online.userDealFriendRequestToOnline(7, true);
    EXPECT_EQ(sent(), words({1, 1, 7}));
    // The two whole numbers go before the coordinates, which are sent as the bits of their floats:
    // 1.0 is 0x3F800000 and 2.0 is 0x40000000.
    online.userActionToOnline(1.0f, 2.0f, 5, 3);
    EXPECT_EQ(sent(), words({5, 3, 0x3F800000, 0x40000000}));
    // The boss kind is the last argument but the first word, here 2 for the guild's boss.
    online.userWorldBossBTLStart(10, true, BossKind::guild);
    EXPECT_EQ(sent(), words({2, 10, 1}));
    online.userWorldBossBTLOver(777, BossKind::world);
    EXPECT_EQ(sent(), words({1, 777}));
}

TEST_F(OtherPlayers, AFriendIsChallengedWithTodaysStrengthAndMayRefuse) {
    const auto opponents = Payloads<cli_user_start_arena_battle_out>::of("USER_START_FRIEND_FIGHT_NOTE");
    // Raised just before the challenge, so that the strength sent has to be worked out at that
    // moment.
    user.hero->trainAttribute.outAttack = 500;
    online.userStartFriendFight(900, other);
    const u32 strength = server.expect(Cmd::startFriendFight).fight_point;
    EXPECT_GT(strength, 0);
    EXPECT_EQ(strength, user.hero->getFightPoint());

    // The refusal waits in front of the acceptance and both are read by the next call. It reaches
    // the listeners as a note without an opponent, so that they can stop waiting.
    server.send(Cmd::startFriendFight, {}, 1243);
    const cli_user_start_arena_battle_out opponent = {.user_id = other, .nick = "Lin"};
    arrives(Cmd::startFriendFight, opponent);
    EXPECT_THAT(opponents->values, ElementsAre(std::nullopt, opponent));
}

// Each reply touches several purses, so the sums at the end would also show an amount booked to
// the wrong one or counted twice.
TEST_F(OtherPlayers, RepliesPayAndCharge) {
    user.setyxb(1000);
    user.setGold(100);
    arrives(Cmd::worship, {.silver_cost = 100, .gold_cost = 1, .prestige_gain = 50});
    arrives(Cmd::buyRedHearts, {.gold_cost = 50, .red_hearts = 8});
    arrives(Cmd::refreshHorse, {.gold_cost = 10});
    arrives(Cmd::collectEnergy, {.count = 3});
    // Gain 6 is prestige, which gets 4 here.
    arrives(Cmd::getArenaPrize, {.gains = {{6, 4}, {10001, 2}}});
    arrives(Cmd::startBossBattle, {.silver_gain = 7, .nerve_gain = 20});
    arrives(Cmd::endBossBattle, {.silver_gain = 30, .prestige_gain = 100});
    // The 9 prestige in this gift must not arrive, which is why the sum below is 50 + 4 + 100. The
    // full bag also gives the only tip.
    arrives(Cmd::claimEscortGift, {.bag_full = 1, .gains = {{0, 5000}, {6, 9}, {10001, 2}}}); // silver only

    EXPECT_EQ(user.getyxb(), 1000 - 100 + 7 + 30 + 5000);
    EXPECT_EQ(user.getGold(), 100 - 1 - 50 - 10);
    EXPECT_EQ(user.getPrestige(), 50 + 4 + 100);
    EXPECT_EQ(user.getNerveValue(), 20);
    EXPECT_EQ(user.getredHearts(), 8);
    // One collected portion is worth 5 energy, so 3 give 15.
    EXPECT_EQ(user.getEnery(), 15);
    EXPECT_THAT(tips, ElementsAre(testing::HasSubstr("bag is full")));
}

TEST_F(OtherPlayers, TheOwnCaravanJoinsTheRoadAfterItHasBeenShown) {
    const auto heard = Heard::of({"USER_GET_ESCORT_INFO_NOTE"});
    std::vector<std::string> steps;
    escort_info own;
    hooks.setHorse = [&](const List<escort_info>&) { steps.push_back("set"); };
    hooks.increaseHorse = [&](const List<escort_info>&) { steps.push_back("more"); };
    hooks.addHorse = [&](const escort_info& caravan) {
        steps.push_back("own");
        own = caravan;
        // Checked inside the hook, because only there can it be seen that the note was posted
        // before the caravan was added.
        EXPECT_THAT(heard->take(), SizeIs(1));
    };

    // With more to come, the part is only added to the road: no note and no caravan of the
    // player's own yet, or it would be added once for each part.
    arrives(Cmd::getEscortRoad, {.own_seconds = 600, .more = 1});
    EXPECT_THAT(heard->take(), IsEmpty());
    arrives(Cmd::getEscortRoad, {.own_seconds = 600, .own_quality = 3});
    // No seconds left means that the player has no caravan under way, so the road is set and
    // nothing follows.
    arrives(Cmd::getEscortRoad, {.own_seconds = 0});
    EXPECT_THAT(steps, ElementsAre("more", "set", "own", "set"));
    // The reply gives only quality and time; the id and the name are filled in from the player.
    EXPECT_EQ(own, (escort_info{.user_id = me, .nick = "Mei", .quality = 3, .seconds_left = 600}));
}

TEST_F(OtherPlayers, TheBossCheckMovesOnlyWhoAskedToGo) {
    const rank_info_t rank;
    // The place and the request together decide the move. From town the player goes to the boss if
    // it is neither closed nor has ranks to show. From the boss's place the player goes home if it
    // is closed, again without ranks. Who only looks stays put.
    struct Case {
        int place;
        bool looks;
        cli_user_check_world_boss_out reply;
        std::string move;
    };
    const Case cases[] = {
        {UserData::inTown, false, {.boss_kind = 1}, "to boss 1"},
        {UserData::inTown, false, {.boss_kind = 2}, "to boss 2"},
        {UserData::inTown, true, {.boss_kind = 1}, ""},
        {UserData::inTown, false, {.boss_kind = 2, .ranks = {rank}}, ""},
        {UserData::inTown, false, {.boss_kind = 2, .closed = 1}, ""},
        {UserData::atWorldBoss, false, {.boss_kind = 1, .closed = 1}, "home"},
        {UserData::atGuildBoss, false, {.boss_kind = 2, .closed = 1}, "home"},
        {UserData::atGuildBoss, true, {.boss_kind = 2, .closed = 1}, ""},
        {UserData::atWorldBoss, false, {.boss_kind = 1, .ended = 1}, ""}, // the result is shown there
        {UserData::atWorldBoss, false, {.boss_kind = 1, .closed = 1, .ranks = {rank}}, ""},
    };
    std::string moved;
    hooks.isInTown = [] { return true; };
    hooks.enterWorldBossCommunity = [&](int kind) { moved += "to boss " + std::to_string(kind); };
    hooks.exitWorldBossCommunity = [&] { moved += "home"; };
    const auto heard = Heard::of({"USER_CHECK_WORLD_BOSS_NOTE"});

    for (const auto& [place, looks, reply, move] : cases) {
        user.setCurCommunityID(4, place);
        // Needed before each reply, as the reply itself does not tell whether the player wanted to
        // go or only to look.
        online.userCheckWorldBoss(reply.boss_kind, looks);
        arrives(Cmd::checkBoss, reply);
        // Reads the move and empties it for the next case, so that a move left over cannot pass
        // for a new one.
        EXPECT_EQ(std::exchange(moved, ""), move);
        // The flag serves as a number: one note for who only looks, none for who asked to go.
        EXPECT_THAT(heard->take(), SizeIs(looks));
    }
}

TEST_F(OtherPlayers, AnUnknownStateOfTheGuildBossOpensNothing) {
    const auto heard = Heard::of({"UNOIN_WAR_GROUP_REWARD_STATE", "UNOIN_WAR_PERSONAL_REWARD_STATE"});
    // State 2 posts both notes. State 3 is unknown and posts only the first, so the second must
    // depend on the state being recognized.
    arrives(Cmd::getGuildBoss, {.state = 2});
    EXPECT_THAT(heard->take(),
                ElementsAre("UNOIN_WAR_GROUP_REWARD_STATE", "UNOIN_WAR_PERSONAL_REWARD_STATE"));
    arrives(Cmd::getGuildBoss, {.state = 3});
    EXPECT_THAT(heard->take(), ElementsAre("UNOIN_WAR_GROUP_REWARD_STATE"));
}
