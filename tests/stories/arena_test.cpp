// The arena and the rankings, among the residents.

#include "BattleScene/BattleLayerBase.h"
#include "Community/Arena/RankRow.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/ClaimButton.h"
#include "Community/Control/ListBox.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzListView.h"
#include "Network/Messages/All.h"
#include "Network/OnlineManager.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/audio.h"
#include "engine/settings.h"
#include "localserver/Heroes.h"
#include "localserver/Lists.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Plays the arena and the rankings through their panels, against a server that has a known set of
// residents: a newcomer stands at rank 37 of 37. A test enters the town with the role it needs,
// opens a panel with open(), waits for a fight with waitForTheDuel() and comes out of it with
// returnTo(). Victories are mostly declared through onWinNotice() instead of being fought, and
// expectAgreement() compares the game with the server at the end of many tests.
struct ArenaStories : LaunchedGame {
    // Only launches the game: the residents must be in the world before the player enters it, and
    // each test logs him in with a role of its own.
    void SetUp() override {
        launch();
        server.edit(Server::addResidents);
    }

    Node* open(kUIMenuTag tag) {
        Node* const panel = game.showLayerWithMenuType(tag, ShowSubLayerType::fresh);
        settle();
        return panel;
    }

    void tapAndSettle(const auto& what) {
        player.tap(what);
        settle();
    }

    // Rows share the names of their buttons, so tests pick one by its position, as with at(0) or
    // back(). Hidden nodes are left out, which means that positions depend on what is on show.
    static std::vector<Node*> named(const std::string& name) {
        std::vector<Node*> found = Player::nodes();
        std::erase_if(found, [&](const Node* node) { return node->name != name || !node->isShown(); });
        return found;
    }

    // The named node is only a holder; the rows belong to the list view among its children.
    // Without such a view the answer is empty, but the holder itself must exist.
    std::vector<Node*> rowsOf(const char* list) {
        for (Node* child : player.find(list)->getChildren())
            if (auto* view = dynamic_cast<QzListView*>(child)) return view->getItems();
        return {};
    }

    // The tests call the world right after this, so a layer alone is not enough: the hero must be
    // there and a first frame must have run. EXPECT is used since a function that returns a value
    // cannot hold an ASSERT; on a timeout the answer may be null.
    BattleLayerBase* waitForTheDuel() {
        const auto duel = [&] { return game.getBattleLayer<BattleLayerBase>(); };
        EXPECT_TRUE(player.waitUntil(
            [&] { return duel() && duel()->getHero() && duel()->getWorld()->getFrameCount(); }));
        return duel();
    }

    void returnTo(kUIMenuTag panel) {
        const auto isBack = [&] {
            return game.getCommunityLayer() && game.getCommunityLayer()->getHero() &&
                   SubLayerManager::getInstance()->getCurTag() == panel;
        };
        for (int seconds = 0; seconds < 20 && !isBack(); ++seconds) {
            player.step(1);
            // These buttons are tapped only while there is no town. The arena's own panel has a
            // "btnAward" too, and a tap on that would open the prizes.
            for (const char* button : {"btnAward", "Btncancel"})
                if (!game.getCommunityLayer() && player.find(button)) player.tap(button);
        }
        ASSERT_TRUE(isBack()) << testing::PrintToString(player.texts());
        settle();
    }

    // The last row is the opponent right above him: a victory there takes him from rank 37 to 36.
    void winAgainstTheNext() {
        player.tap(named("BtnFight").back());
        waitForTheDuel()->getWorld()->onWinNotice();
        returnTo(MenuTag::arena);
    }
};

TEST_F(ArenaStories, TheLessonLeadsToAFirstDuelThatANewcomerCanWin) {
    // The newcomer borrows this resident's experience, equipment, skills and followers, so that he
    // meets the ladder with the strength usual on it.
    Server::Role peer; // of his kind, and of the level at which the arena opens
    server.edit([&](Server::World& world) {
        peer = *Server::findBy(world.roles, &Server::Role::nickname, "Plum Qiao");
    });
    enterTownAtLesson(13, {47}, [&](Server::Role& role) {
        role.exp = peer.exp;
        role.equipment = peer.equipment;
        role.skills = peer.skills;
        role.followers = peer.followers;
    });
    const std::string townMusic = Audio::currentMusic();
    const u32 energy = user.getEnery();
    open(MenuTag::arena);
    EXPECT_TRUE(player.sees("Rank 37"));

    // Answers the node at which the lesson's hand points, or null while no hand is on show.
    const auto handsTarget = []() -> Node* {
        for (Node* node : Player::nodes())
            if (auto* hand = dynamic_cast<ControlTipsEx*>(node); hand && hand->isShown())
                return hand->getTarget();
        return nullptr;
    };
    // The hand aims at the whole row, which is the parent of the button. The check for null comes
    // first, so the buttons are looked up only once there is a hand.
    ASSERT_TRUE(player.waitUntil(
        [&] { return handsTarget() && handsTarget() == named("BtnFight").back()->getParent(); }));
    // A button's tag is the user id of its opponent. The name is looked up before the tap, while
    // the row is still there.
    const std::string opponent = server.role(named("BtnFight").back()->tag).nickname.str();
    player.tap(handsTarget());
    ASSERT_TRUE(waitForTheDuel());
    EXPECT_TRUE(player.sees(opponent));

    // Here the duel is really fought, for up to 300 seconds, because the question is whether a
    // newcomer can win it.
    player.tap("BtnAutoFight");
    ASSERT_TRUE(player.waitUntil([&] { return !server.requests(Cmd::endArenaBattle).empty(); }, 300));
    returnTo(MenuTag::arena);
    EXPECT_TRUE(player.sees("Rank 36"));
    EXPECT_EQ(user.getEnery(), energy - 5);

    tapAndSettle("btnReport");
    EXPECT_TRUE(player.sees("Today, you challenged " + opponent + ". You won! Your rank rose to 36."));
    player.tap("btnClose");
    player.tap("btnClose");
    EXPECT_EQ(Audio::currentMusic(), townMusic);
    expectAgreement(server);
}

TEST_F(ArenaStories, AnOpponentWhoIsOutOfReachGivesWayToTheLadderAsItIsNow) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    open(MenuTag::arena);
    EXPECT_TRUE(player.sees("Rank 37"));

    // Mei joins the ladder below him at 38 and beats him, so they change places. His panel still
    // offers the opponents of rank 37; the server refuses the one he taps, and the panel must then
    // show rank 38 and not a duel.
    SecondPlayer mei(server, "Mei");
    mei.ask(Cmd::getArena);
    mei.ask(Cmd::startArenaBattle, {user.userId});
    mei.ask(Cmd::endArenaBattle, {1, user.userId});
    tapAndSettle(named("BtnFight").front());
    EXPECT_TRUE(player.sees(LocalLanguage::getLocalString("info_not_match")));
    EXPECT_TRUE(player.sees("Rank 38"));
    expectAgreement(server);
}

TEST_F(ArenaStories, LeavingIsALossAndATiredHeroIsShownTheWayToEnergy) {
    enterTown([](Server::Role& role) {
        Server::makeVeteran(role);
        // Enough for one duel, which costs 5; the 4 that are left do not pay for a second.
        role.energy = 9;
    });
    open(MenuTag::arena);
    player.tap("BtnFight");
    waitForTheDuel();
    player.back();
    player.tap("Leave");
    returnTo(MenuTag::arena);
    EXPECT_TRUE(player.sees("Rank 37"));

    tapAndSettle("BtnFight");
    EXPECT_TRUE(player.seesPartly("Not enough energy"));
    // The second attempt is stopped within the game: the server has seen a single start.
    EXPECT_THAT(server.requests(Cmd::startArenaBattle), SizeIs(1));
    expectAgreement(server);
}

TEST_F(ArenaStories, AVictoryOfWhichTheServerCannotHearIsExplained) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    open(MenuTag::arena);
    player.tap(named("BtnFight").back());
    BattleLayerBase* const duel = waitForTheDuel();
    // Cut after the start, so the server knows of the duel but not of its end. The award panel
    // comes all the same, with the explanation, and the final comparison shows that the game has
    // credited nothing on its own.
    loseConnection();
    duel->getWorld()->onWinNotice();
    ASSERT_TRUE(player.wait("btnAward"));
    settle();
    EXPECT_TRUE(player.sees(LocalLanguage::getLocalString("duel_line_lost")));
    player.tap("OK");
    returnTo(MenuTag::arena);
    expectAgreement(server);
}

TEST_F(ArenaStories, PrestigeIsClaimedWorshippedForAndSpent) {
    enterTown([](Server::Role& role) {
        Server::makeVeteran(role);
        role.prestige = 0;
    });
    open(MenuTag::arena);
    winAgainstTheNext();

    tapAndSettle("btnAward");
    const auto stateOf = [](int row) {
        return static_cast<ClaimButton*>(named("BtnGet").at(row))->getState();
    };
    // The first claim is refused and the second goes through, which gives three different states
    // in one list. A refused prize must stay claimable, and the next tap on it succeeds.
    server.script(Cmd::getArenaPrize, {.result = 10028});
    tapAndSettle(named("BtnGet").at(0));
    tapAndSettle(named("BtnGet").at(1));
    EXPECT_THAT((std::array{stateOf(0), stateOf(1), stateOf(2)}),
                ElementsAre(ClaimState::claimable, ClaimState::claimed, ClaimState::notYet));
    tapAndSettle(named("BtnGet").at(0));
    player.find<ListBox>("Rewards")->scrollToRow(12);
    tapAndSettle(named("BtnGet").back());
    EXPECT_EQ(user.ex->arenaRankRewardTaken, 1);
    player.tap("btnClose");

    tapAndSettle("btnShop");
    tapAndSettle(named("BtnGet").at(2)); // 800 of his 1167
    EXPECT_TRUE(static_cast<Sprite*>(named("BtnGet").at(0))->grey);
    player.tap("btnClose");

    tapAndSettle("btnWorship");
    for (const char* place : {"btnWorship1", "btnWorship2", "btnWorship3"}) tapAndSettle(place);
    // The shop has left 1167 - 800 = 367, and the three worships bring 6000 together.
    EXPECT_EQ(user.getPrestige(), 6367u);
    EXPECT_FALSE(player.find("btnWorship")->getChildByTag(1001));
    expectAgreement(server);

    // A new day must not give the rank reward back: it still counts as taken.
    server.advanceTime(24 * 60 * 60);
    player.tap("btnClose");
    tapAndSettle("btnReset");
    EXPECT_EQ(user.ex->arenaPrize2State, 1);
    EXPECT_EQ(user.ex->arenaRankRewardTaken, 1);
}

TEST_F(ArenaStories, TheListsHaveEverybodyAndOpenAtThePlayer) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    open(MenuTag::arena);
    tapAndSettle("Top 100"); // the words are as good as their picture
    // The 36 residents and himself. The list comes in parts, which is why two requests are
    // expected for it.
    EXPECT_THAT(rowsOf("Ranks"), SizeIs(37));
    EXPECT_THAT(server.requests(Cmd::getArenaTop), SizeIs(2));

    open(MenuTag::rankings);
    // A friend list arrives while the rankings are open, and must not take the place of their
    // rows.
    OnlineManager::sharedManager()->userGetFriendListToOnline(FriendList::near);
    settle();
    ASSERT_THAT(rowsOf("Ranks"), SizeIs(37));
    // Once would be satisfied by a line about himself; the second time is his own row, which is on
    // show only if the list has opened where he stands.
    EXPECT_GE(std::ranges::count(player.texts(), std::to_string(user.hero->getFightPoint())), 2);
    tapAndSettle(named("OwnLight").at(0));
    EXPECT_THAT(server.requests(Cmd::getRemoteUser), SizeIs(1));
    tapAndSettle("btnClose");
    tapAndSettle("Level");
    EXPECT_THAT(server.requests(Cmd::getRanking), SizeIs(2));
    EXPECT_THAT(server.requests(Cmd::getEnergySent), SizeIs(1)) << "once for all tabs";
}

TEST_F(ArenaStories, WhoIsBeatenWhileAwayIsToldAndReadsTheReport) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    // Opening the arena once puts him on the ladder. The panel is then taken away, so that he is
    // not looking when he is beaten.
    open(MenuTag::arena)->removeFromParent();

    SecondPlayer mei(server, "Mei");
    const u32 champion = mei.ask(Cmd::getArenaTop, {1}).players[0].user_id;
    mei.ask(Cmd::getArena);
    // Four things that the server must refuse, each with a result other than 0: an end without a
    // start, a duel with oneself, one with the distant champion, and a prize before any victory.
    EXPECT_NE(mei.result(Cmd::endArenaBattle, {1, user.userId}), 0u) << "without a start";
    EXPECT_NE(mei.result(Cmd::startArenaBattle, {mei.userId}), 0u);
    EXPECT_NE(mei.result(Cmd::startArenaBattle, {champion}), 0u);
    EXPECT_NE(mei.result(Cmd::getArenaPrize, {1, 1}), 0u);

    mei.ask(Cmd::startArenaBattle, {user.userId});
    EXPECT_THAT(mei.ask(Cmd::endArenaBattle, {1, user.userId}).gains, Not(IsEmpty()));
    // A start is good for one end and a victory for one prize, so the repetition of either is
    // refused.
    EXPECT_NE(mei.result(Cmd::endArenaBattle, {1, user.userId}), 0u);
    EXPECT_EQ(mei.result(Cmd::getArenaPrize, {1, 1}), 0u);
    EXPECT_NE(mei.result(Cmd::getArenaPrize, {1, 1}), 0u);

    const auto noticeIcon = [] {
        Node* icon = nullptr;
        for (Node* node : Player::nodes())
            if (Player::kindOf(node) == "CommonNoticeNode") icon = node->getChildByTag(3);
        return icon;
    };
    // Both logins tell him of the same defeat; the notice must still speak of 1.
    for (int login = 0; login < 2; ++login) logInAgain();
    ASSERT_TRUE(noticeIcon());
    player.tap(noticeIcon());
    EXPECT_TRUE(player.seesPartly(LocalLanguage::formatLocalString("notice_msg_sport", 1))) << "told twice";
    tapAndSettle(LocalLanguage::getLocalString("dialog_notice_ok"));
    EXPECT_TRUE(player.sees("Today, Mei challenged you. You lost. Your rank fell to 38."));
    // In this report he is neither of the two who fought, yet the outcome costs him a rank. That
    // needs wording of its own.
    server.reply(Cmd::getArenaReports, {{{.side = 3, .nick = "Mei", .rank = 39}}});
    OnlineManager::sharedManager()->userGetArenaFile();
    settle();
    EXPECT_TRUE(player.sees("Today, Mei challenged another. You were overtaken. Your rank fell to 39."));
}

TEST_F(ArenaStories, ADuelThatHeHasHeardOfCountsOnceWhateverBecomesOfTheLine) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    open(MenuTag::arena)->removeFromParent();
    SecondPlayer mei(server, "Mei");
    mei.ask(Cmd::getArena);
    mei.ask(Cmd::startArenaBattle, {user.userId});
    mei.ask(Cmd::endArenaBattle, {1, user.userId});
    settle();
    loseTheLine();
    // He has heard of the duel while online and counted it. The login after the lost line may
    // bring it again, and must not turn the 1 into a 2.
    EXPECT_EQ(Settings::getInt(user.settingsKey("msg_type_3")), 1);
}

TEST_F(ArenaStories, AFriendIsGreetedAndRushedWhateverListComesMeanwhile) {
    enterTown([](Server::Role& role) { Server::makeVeteran(role); });
    open(MenuTag::rankings);
    // A list of one friend in which only the id varies: posting it with 78 after 77 puts another
    // friend into the same row.
    const auto list = [](u32 id) {
        return cli_user_get_friend_list_out{
            {{.relation = 1, .user_id = id, .unit_id = 1, .nick = "Mei", .greeted_time = 1}}};
    };
    post("GET_FRIEND_LIST_NOTE", list(77));

    const u32 power = user.getPower();
    server.reply(Cmd::touchFriend, {{{3, 20}}});
    // The name holds characters that mean something to formatting functions, so it must be treated
    // as plain text.
    server.reply(Cmd::startFriendFight, {.user_id = 77, .unit_id = 99, .nick = "$%s", .level = 1, .hp = 9});
    server.reply(Cmd::endFriendFight, {1, {{3, 300}}});
    tapAndSettle("Greet");
    player.tap("Spar");
    // The list changes between the tap and the duel. The request must still be for 77, the friend
    // whose row he tapped.
    post("GET_FRIEND_LIST_NOTE", list(78));
    waitForTheDuel()->getWorld()->onWinNotice();
    ASSERT_TRUE(player.wait("X300"));
    returnTo(MenuTag::rankings);
    EXPECT_EQ(server.requests(Cmd::startFriendFight).at(0).user_id, 77u);
    // 20 for the greeting and 300 for the victory, each credited once.
    EXPECT_EQ(user.getPower(), power + 320);

    const auto gift = [](u32 id) {
        // The latest time that the field can hold lies ahead of the clock; the panel must call it
        // today and not reckon with a negative number of days.
        return friend_interact_msg_t{.source = 2, .account_id = id, .time = UINT32_MAX};
    };
    server.reply(Cmd::getFriendMessages, {37, {gift(1), gift(2), gift(3), gift(4)}});
    server.reply(Cmd::collectEnergy, {1});
    server.reply(Cmd::collectEnergy, {2});
    player.show(CCBDefine::createCCBNode("CCBRankNoticeLayer"));
    settle();
    EXPECT_TRUE(player.sees("today"));
    tapAndSettle(named("BtnCollect").at(0));
    // Only the gift that was collected leaves the list of four.
    EXPECT_THAT(named("BtnCollect"), SizeIs(3));
    tapAndSettle("Claim all");
    EXPECT_EQ(server.requests(Cmd::collectEnergy).at(1).game_gifts, 2);
    EXPECT_TRUE(player.sees("200"));
}

} // namespace
