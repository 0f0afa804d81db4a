// Another server than ours. It says what the protocol promises and nothing more, and wherever that leaves the
// player, he can go on.

#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/ClaimButton.h"
#include "Community/MenuTag.h"
#include "Community/Mission/CCBTreasuresLayer.h"
#include "Community/Mission/RaidManager.h"
#include "Community/RoutedPanel.h"
#include "Global.h"
#include "HelpUtility.h"
#include "Network/AskCounts.h"
#include "Network/Messages/All.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/BookCollection.h"
#include "Rules/BossRules.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Rules/PastimeRules.h"
#include "Tutorial/TutorialManager.h"
#include "engine/clock.h"
#include "localserver/Heroes.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"

using testing::SizeIs;

namespace {

constexpr u32 home = 5;

// Each story starts with a veteran who stands settled in his town. A story then decides what the
// server says: reply answers a question with a message, script can also refuse, hang up or repeat
// itself, and push sends news that nobody asked for. What counts is where the player ends up and
// what the client asks next.
struct PlainServer : LaunchedGame {
    void SetUp() override {
        LaunchedGame::SetUp();
        enterTown(Server::makeVeteran);
        settle();
    }

    static OnlineManager& online() { return *OnlineManager::sharedManager(); }

    // Waits until the town layer of that place exists and has its hero. A failed assertion leaves
    // only this helper, so callers wrap it in ASSERT_NO_FATAL_FAILURE to stop as well.
    void arriveAt(u32 place) {
        const auto isThere = [&] {
            // Fetched anew at each look, since a change of place can replace the layer and there
            // may be none in between.
            const CommunityLayer* const town = game.getCommunityLayer();
            return town && town->communityId == place && town->getHero();
        };
        ASSERT_TRUE(player.waitUntil(isThere, 30)) << "he stands in " << user.getCurCommunityID();
        player.step(0.5);
        settle();
    }

    void openEvent(u32 kind) {
        Node* const board = game.showLayerWithMenuType(MenuTag::eventBoard, ShowSubLayerType::fresh);
        // The cast to a reference throws if the layer is no routed panel, where a pointer would
        // silently become null.
        dynamic_cast<RoutedPanel&>(*board).selectActivity(int(kind));
        settle();
    }

    // The login's extension as it is, but for what the test makes of it.
    void tell(const std::function<void(cli_user_login_ex_out&)>& change) {
        // A copy: the server's record keeps its values, so a later real login tells the old ones
        // again.
        cli_user_login_ex_out told = server.role(user.userId).progress;
        change(told);
        server.push(Cmd::loginEx, told);
        settle();
    }
};

TEST_F(PlainServer, WhoeverLeftTheGameAtABossBeginsThereOrInHisTownAndNeverStaysOutside) {
    // Each row holds the answer to the login's question about the boss and the place where he must
    // then appear. Each round starts and ends in the town, so the rows do not depend on each
    // other.
    const struct {
        const char* what;
        std::function<void()> says;
        u32 place;
    } cases[] = {
        {"it still stands", [this] { server.reply(Cmd::checkBoss, {1}); }, UserData::worldBossMap},
        {"it has ended",
         [this] {
             // The fields are positional: the first says that the boss can be fought, the second
             // that it has ended, the third that it is closed.
             server.reply(Cmd::checkBoss, {1, 1});
         },
         home},
        {"it is closed",
         [this] {
             server.reply(Cmd::checkBoss, {1, 0, 1});
         },
         home},
        {"here are the ranks", [this] { server.reply(Cmd::checkBoss, {.ranks = {rank_info_t{}}}); }, home},
        {"it was killed", [this] { server.script(Cmd::checkBoss, {.result = 10063}); }, home},
        {"no", [this] { server.script(Cmd::checkBoss, {.result = 10063, .text = "No"}); }, home},
        {"you are in the boss's map",
         [this] {
             // Here the server's own record already places him at the boss, so the login itself
             // names that map and not the town.
             server.edit(user.userId, [](Server::Role& role) { role.map_id = UserData::worldBossMap; });
             server.reply(Cmd::checkBoss, {1});
         },
         UserData::worldBossMap},
        {"you are nowhere",
         [this] {
             // Map 0 is no place, and the boss is closed too, so nothing in the answers names a
             // map where he could stand.
             server.edit(user.userId, [](Server::Role& role) { role.map_id = 0; });
             server.reply(Cmd::checkBoss, {1, 0, 1});
         },
         home},
    };
    for (const auto& [what, says, place] : cases) {
        SCOPED_TRACE(what);
        online().userCheckWorldBoss(BossKind::world, false);
        ASSERT_NO_FATAL_FAILURE(arriveAt(UserData::worldBossMap));
        // Prepared only once he has arrived, or the question that brings him to the boss would use
        // up the answer meant for the login.
        says();
        logInAgain();
        ASSERT_NO_FATAL_FAILURE(arriveAt(place));
        // Where he is left at the boss, the way out has to work. In the other rows he is home
        // already and the next wait ends at once.
        if (place != home) player.tap("BtnLeave");
        ASSERT_NO_FATAL_FAILURE(arriveAt(home));
        // The server has to agree, or his next login would begin somewhere else.
        EXPECT_EQ(server.role(user.userId).map_id, home);
    }

    // The server's record is turned back to the boss while he stands in town. A reconnection must
    // not drag him there, because the client knows better.
    server.edit(user.userId, [](Server::Role& role) { role.map_id = UserData::worldBossMap; });
    loseTheLine();
    EXPECT_EQ(user.getCurCommunityID(), home) << "he had left it";
}

TEST_F(PlainServer, WhoeverIsNotAnsweredWhetherTheBossStillStandsBeginsInHisTown) {
    online().userCheckWorldBoss(BossKind::world, false);
    ASSERT_NO_FATAL_FAILURE(arriveAt(UserData::worldBossMap));
    // The line is cut in place of an answer, so the client has neither a yes nor a no to go by.
    server.script(Cmd::checkBoss, {.hangsUp = true});
    game.backToLoginLayer();
    player.step(0.5);
    connect();
    // The town has to appear although the question stays open; the line is restored only after
    // that.
    ASSERT_TRUE(player.waitUntil([&] { return game.getCommunityLayer() != nullptr; }, 30));
    comeBack();
    ASSERT_NO_FATAL_FAILURE(arriveAt(home));
}

TEST_F(PlainServer, WhoeverLogsInWhileTheServerIsBusyStillArrives) {
    // One refusal without repeats: the login has to be tried again to get through. The story has
    // no expectation of its own, since arriving is the check.
    server.script(Cmd::loginEx, {.result = 10024});
    logInAgain();
}

TEST_F(PlainServer, ALookAtTheBossMovesNobodyAndANoIsFollowedByOneLook) {
    Global::_activity_tab_index = 1;
    server.reply(Cmd::checkBoss, {1}); // that it can be fought
    const u32 evening = user.ex->serverTime + 3600;
    // The hours begin 3600 seconds from now, so the boss is announced on the strength of the
    // answer above and not of the timetable.
    server.reply(Cmd::getActivityTimes, {{{Pastimes::bossActivity, evening, evening + 3600}}});
    game.showLayerWithMenuType(MenuTag::activities, ShowSubLayerType::fresh);
    settle();
    EXPECT_TRUE(player.sees("The Year Eater is here!")) << "though its hours are still to come";
    ASSERT_EQ(user.getCurCommunityID(), home);

    server.forgetRequests();
    // Repeats, so that a client which kept asking would keep getting the same no. Two requests are
    // then the tap's own question and the one look after it.
    server.script(Cmd::checkBoss, {.body = encoded(cli_user_check_world_boss_out{1, 1, 1}), .repeats = true});
    player.tap("To the fight");
    player.step(2);
    EXPECT_THAT(server.requests(Cmd::checkBoss), SizeIs(2));
    EXPECT_EQ(user.getCurCommunityID(), home);
}

TEST_F(PlainServer, AGuildsWarGoesByItsStateHoweverFarItsCitiesAreWon) {
    // The guild has to exist on both sides. The chained assignments give the server's role and the
    // client's user the same id and name, and the user's id serves as the guild's.
    server.edit([&](Server::World& world) {
        world.guilds.add(user.userId, {.id = user.userId, .name = "Cranes"});
        Server::Role& role = world.roles.edit(user.userId);
        role.guild_id = user.guildId = user.userId;
        role.guild_name = user.guildName = "Cranes";
    });
    constexpr auto fallen = "The cities have fallen!";
    game.showLayerWithMenuType(MenuTag::guildWarField, ShowSubLayerType::fresh);
    settle();
    // Changed behind the open page, which therefore still shows the older state. Only the attack
    // brings the news.
    server.edit([&](Server::World& world) { world.guilds.edit(user.guildId).war_progress = 100; });
    ASSERT_FALSE(player.seesPartly(fallen));
    player.tap("btnAttack");
    settle();
    EXPECT_TRUE(player.seesPartly(fallen)) << "another member has won the last one";

    server.forgetRequests();
    // The progress is still 100 on the server, but this state says that the cities are open. The
    // battle starts, so the state decides and not the progress.
    server.reply(Cmd::getGuildBoss, {.state = BossRules::citiesAreOpen});
    player.tap("btnAttack");
    settle();
    EXPECT_THAT(server.requests(Cmd::battleStart), SizeIs(1)) << "its boss comes at an hour of its own";

    // Only the standing is filled in; the page may ask more than once and hears the same each
    // time.
    server.script(Cmd::getGuildBoss,
                  {.body = encoded(cli_guild_wareve_state_out{.guild_standing = 3}), .repeats = true});
    game.showLayerWithMenuType(MenuTag::guildWarPage2, ShowSubLayerType::fresh);
    settle();
    player.tap("Claim");
    settle();
    EXPECT_THAT(server.requests(Cmd::claimBonus), SizeIs(1)) << "the last war's, while the boss is out";
}

TEST_F(PlainServer, WhoeverHasHarmedABossLooksForItsPrize) {
    // His own harm is left at its default here, and without harm there is no prize to look for.
    server.push(Cmd::bossOver, {.boss_kind = BossKind::world});
    settle();
    EXPECT_TRUE(server.requests(Cmd::getGiftBoxes).empty());
    server.push(Cmd::bossOver, {.boss_kind = BossKind::world, .own_harm = 2500});
    settle();
    EXPECT_THAT(server.requests(Cmd::getGiftBoxes), SizeIs(1));
}

TEST_F(PlainServer, AnAnnouncedSaleMarksTheMallUntilItIsSoldOut) {
    // Puts the same remaining count on both goods, announces the sale and returns whether the
    // mall's button is marked afterwards.
    const auto announce = [this](i32 remaining) {
        const shop_item_info_t good = {.remaining = remaining};
        server.reply(Cmd::getShop,
                     {.shop_kind = CommerceRules::limitedShop, .sale_is_open = 1, .goods = {good, good}});
        // The length is given because the text holds zero bytes. Without it the string would end
        // at the first of them, with one byte in place of four.
        server.push(Cmd::chat, {.kind = 615, .text = std::string("\2\0\0\0", 4)});
        settle();
        return game.getCommunityLayer()->getBtnLayer()->hasIconEffect(MenuTag::mallItems);
    };
    EXPECT_TRUE(announce(1));
    EXPECT_FALSE(announce(CommerceRules::soldOut));
}

TEST_F(PlainServer, APrayerIsPaidWithTheSlipsThatNobodyHasToldHimOf) {
    constexpr u32 slip = EventRules::prayerSlip;
    // Given on the server without a push. The assertion below makes sure that the client's count
    // is really out of date before the event opens.
    server.edit(user.userId, [](Server::Role& role) { role.give(slip, 3); });
    ASSERT_NE(user.getItemCount(slip), server.role(user.userId).count(slip));
    openEvent(EventKind::prayer);
    EXPECT_EQ(user.getItemCount(slip), server.role(user.userId).count(slip));
}

TEST_F(PlainServer, SumsOfGoldAreClaimedByWhatThePlayerKnowsOfThem) {
    // The shift binds tighter than the or: 300 * 256 + 1 = 76801, the sum above and a 1 in the low
    // byte. Of the steps at 60, 200 and 500 the last is out of reach with 300, and one of the two
    // others has been taken already.
    user.ex->rechargeActivity = 300 << 8 | 1;
    const std::vector<item_unit_t> gift = {{ItemId::silver, 100}};
    const cli_user_get_one_bulletin_info_out sums = {
        {{.bulletin_id = EventKind::rechargeTotal}},
        {{1, 60, 300, 0, {}, gift}, {2, 200, 300, 0, {}, gift}, {3, 500, 300, 0, {}, gift}}};
    server.reply(Cmd::getBulletin, sums);
    openEvent(EventKind::rechargeTotal);
    std::vector<ClaimState> states;
    for (Node* node : player.nodes())
        if (const auto* const button = dynamic_cast<ClaimButton*>(node)) states.push_back(button->getState());
    // The order matters: the one that can be claimed stands first, and the one that is done goes
    // to the end.
    EXPECT_THAT(states, testing::ElementsAre(ClaimState::claimable, ClaimState::notYet, ClaimState::claimed));
}

TEST_F(PlainServer, ItsEventsMayLastForeverOrEndWhileTheyAreShown) {
    // The head carries no end, which the overview has to show as lasting and not as long over.
    server.reply(Cmd::getBulletins, {.heads = {{.bulletin_id = EventKind::loginDays, .title = "Lanterns"}}});
    openEvent(EventKind::overview);
    EXPECT_TRUE(player.sees("Lanterns"));
    EXPECT_TRUE(player.sees("Always"));

    const cli_user_get_activity_bulletin_out running = {{{.bulletin_id = EventKind::vipGifts}}};
    server.reply(Cmd::getBulletin, {{{.bulletin_id = EventKind::prayer, .list_state = EventRules::isOver}}});
    openEvent(EventKind::prayer);
    // Queued after the event has opened, so that it answers the question which follows the OK.
    // Prayer is missing from this list, hence its tab disappears while the VIP gifts appear.
    server.reply(Cmd::getBulletinHeads, running);
    EXPECT_TRUE(player.sees("This event is over."));
    player.tap("OK");
    settle();
    EXPECT_FALSE(player.sees("This event is over."));
    EXPECT_FALSE(player.sees("Prayer Dial"));
    EXPECT_TRUE(player.sees("VIP Gifts"));
    EXPECT_TRUE(player.sees("Lanterns")) << "in the overview";

    player.tap("BtnClose");
    server.reply(Cmd::getBulletinHeads, running);
    // This tag asks for a tab whose event is not in the list, and the board must still open with a
    // way to go on.
    game.showLayerWithMenuType(MenuTag::eventBoardTab9, ShowSubLayerType::fresh);
    settle();
    EXPECT_TRUE(player.find("BtnGo2")) << "which is not among them";
}

TEST_F(PlainServer, ItsNewsOfAnActivityIsMarkedUntilThatEnds) {
    const u32 now = user.ex->serverTime;
    // The activity is already under way and has five seconds left. After two seconds its mark
    // still stands; after seven it must be gone without a word from the server.
    server.reply(Cmd::getActivityTimes, {{{Pastimes::bossActivity, now - 10, now + 5}}});
    const std::vector<u8> activity = encoded(u32(Pastimes::bossActivity));
    // Built from both ends of the encoded bytes, so zero bytes within the number are kept.
    server.push(Cmd::chat, {.kind = 604, .text = std::string(activity.begin(), activity.end())});
    settle();
    player.step(2);
    EXPECT_EQ(user.ex->activityFlag, 1);
    player.step(5);
    EXPECT_EQ(user.ex->activityFlag, 0);
}

TEST_F(PlainServer, ANoticeOfAnyNumberHoldsUpNoGifts) {
    const u32 boxes = user.ex->giftBoxes;
    for (int push = 0; push < 2; ++push)
        server.push(Cmd::systemMessages, {{{101, 7}, {SysMsg::giftsWaiting, 1}}});
    settle();
    EXPECT_EQ(user.ex->giftBoxes, boxes + 2);
}

TEST_F(PlainServer, WhatNobodyExplainsClosesNoTreasure) {
    constexpr u32 vault = 90002;
    const u32 before = CCBTreasuresLayer::fightsLeft(vault);
    // Three values come with no word on what they mean. The count of fights must not be read out
    // of them.
    tell([](cli_user_login_ex_out& told) { told.values = {99, 99, 99}; });
    EXPECT_EQ(CCBTreasuresLayer::fightsLeft(vault), before);

    // The win is counted on the client. It has to outlast a new login of the same day, and
    // midnight gives the fight back.
    CCBTreasuresLayer::checkTreasureLevelStateAfterBattleWin(vault);
    logInAgain();
    EXPECT_EQ(CCBTreasuresLayer::fightsLeft(vault), before - 1);
    passMidnight();
    EXPECT_EQ(CCBTreasuresLayer::fightsLeft(vault), before);
}

TEST_F(PlainServer, ARaidOfBossesCountsTheirFightsAnewWhenItBeginsAndWhenItIsStopped) {
    RaidManager& raid = *RaidManager::sharedInstance();
    game.showLayerWithMenuType(MenuTag::eliteBosses, ShowSubLayerType::fresh);
    settle();
    server.reply(Cmd::startRaid, {.state = 1});
    server.reply(Cmd::getRaidRounds, {.seconds_left = 180, .fights_left = 3, .current_fight = 1});
    // Starting the raid has the fights counted again, and 0 is what the open layer must then show.
    // The three answers are queued first, because the request sets off the questions for them.
    server.reply(Cmd::getBossMissions, {.elite_left = 0});
    raid.requestRaid(10104, 3, false);
    settle();
    EXPECT_TRUE(player.sees("Fights left today: 0"));

    server.reply(Cmd::stopRaid, {});
    // Stopping gives fights back, so the count is asked for once more and goes from 0 to 3.
    server.reply(Cmd::getBossMissions, {.elite_left = 3});
    raid.onStopRaid();
    settle();
    EXPECT_TRUE(player.sees("Fights left today: 3"));
}

TEST_F(PlainServer, ANewDayIsAskedForUntilItIsToldAndLeavesTheTaskThatHeFollows) {
    constexpr u32 errand = 701;
    cli_user_login_ex_out told = server.role(user.userId).progress;
    // The body is encoded with this day in it, so what is repeated after midnight still carries
    // the date of the login.
    told.today = Clock::now(); // of the login
    told.tasks = {{1, 1, taskAccepted, 0, 1}, {errand, 2, taskAccepted, 0, 1}};
    server.push(Cmd::loginEx, told);
    settle();
    // He follows the second task of the list. Falling back to the first one when the list is told
    // anew would show at the end.
    user.ex->setCurTask(errand);

    server.script(Cmd::loginEx, {.result = 10006}); // and again 30 seconds later
    server.script(Cmd::loginEx, {.body = encoded(told), .repeats = true});
    server.forgetRequests();
    passMidnight();
    // More beats than are needed: one question is refused, the next is answered, and what is left
    // of the beats must ask nothing. That makes two.
    for (int beat = 0; beat < 3; ++beat) {
        online().heartbeat();
        settle();
    }
    const auto asked = server.requests();
    EXPECT_EQ(std::ranges::count(asked, Cmd::loginEx, [](const auto& each) { return each.head.cmd; }), 2);
    EXPECT_EQ(user.ex->getCurTask(), errand);
}

TEST_F(PlainServer, WhatHeHasLookedAtIsNewAgainOnlyTheNextDay) {
    user.ex->setForeshowKnown(MenuTag::secondActivityPreview);
    tell([](cli_user_login_ex_out& told) { told.flags = 2; }); // a friend's request waits
    EXPECT_EQ(user.ex->friendRequests, 0u);
    // Brings a second login on the same day, which must not make the preview new again. Only
    // midnight does.
    loseTheLine();
    EXPECT_TRUE(user.ex->isForeshowKnown(MenuTag::secondActivityPreview));
    passMidnight();
    EXPECT_FALSE(user.ex->isForeshowKnown(MenuTag::secondActivityPreview));
}

TEST_F(PlainServer, OnlyAPostSaysThatHeHasLostHisGuild) {
    // A null text means that no window may appear at all.
    const struct {
        u8 post;
        const char* text;
    } cases[] = {
        {GuildPost::member, nullptr}, // as one who was never in any
        {GuildPost::justLeft, nullptr},
        {GuildPost::justOut, "You are no longer in the guild."},
        {GuildPost::justDismissed, "Your guild has been disbanded."},
    };
    for (const auto& [post, text] : cases) {
        SCOPED_TRACE(int(post));
        // Makes him a member again in each round, since the round before may have ended his
        // membership.
        server.push(Cmd::guildAnswered, {0, 77, "Cranes"});
        settle();
        // The server changes the post without telling him, so he learns of it by the login that
        // follows.
        server.edit(user.userId, [post = post](Server::Role& role) { role.guild_post = post; });
        logInAgain();
        EXPECT_EQ(bool(player.sees("OK")), text != nullptr);
        if (!text) continue;
        EXPECT_TRUE(player.sees(text));
        player.tap("OK");
        player.step(0.5);
    }
}

TEST_F(PlainServer, ACaravanWhoseSecondsEndBeforeTheServersBringsItsRewardWithTheNews) {
    server.reply(Cmd::getEscortRoad, {.own_seconds = 2, .own_quality = 2});
    server.reply(Cmd::getEscortGifts, {});
    game.showLayerWithMenuType(MenuTag::escort, ShowSubLayerType::fresh);
    // Four seconds pass, two more than the caravan has by the client's reckoning, while no reward
    // has been told yet. So neither the button to send one nor a reward may be missing or
    // invented: the first is there, the second is not.
    player.step(4);
    settle();
    ASSERT_TRUE(player.find("btnBodyguard"));
    ASSERT_FALSE(player.find("btnAward"));

    // Queued before the news, because the news is what makes the client ask for the road again.
    server.reply(Cmd::getEscortRoad, {.completed_rewards = {{ItemId::silver, 500}}});
    server.push(Cmd::systemMessages, {{{SysMsg::escortArrived, 1}}});
    settle();
    EXPECT_TRUE(player.find("btnAward"));
}

TEST_F(PlainServer, LinesThatTheLoginAnnouncedCountOnceWhenTheyCome) {
    // The flag says only that something waits, and that counts as one.
    tell([](cli_user_login_ex_out& told) { told.flags = 1; });
    EXPECT_EQ(user.ex->unreadFriendMessages, 1);
    server.reply(Cmd::getFriends,
                 {{{.relation = 1, .user_id = 7, .offline_msgs = {{1, "Psst"}, {2, "Li!"}}}}});
    online().userGetFriendListToOnline(FriendList::friends);
    settle();
    // Two lines come. They replace the one that was announced, so the count is 2 and not 1 + 2 =
    // 3.
    EXPECT_EQ(user.ex->unreadFriendMessages, 2);
}

TEST_F(PlainServer, WhoJoinsATeamSitsInItThoughOnlyItsCaptainIsNamed) {
    server.push(Cmd::teamRecruits, {5, 1, 77, "Night Ye"});
    game.showLayerWithMenuType(MenuTag::chat, ShowSubLayerType::fresh);
    settle();
    // The list of members holds the captain alone. The client has to add the player himself, who
    // is the Li of the last check.
    server.reply(Cmd::joinTeam, {5, 80101, 77, {{77, 40, 1, "Night Ye"}}});
    player.tap("Join");
    settle();
    EXPECT_TRUE(player.sees("Night Ye Lv.40"));
    EXPECT_TRUE(player.sees("Li Lv.70"));
}

TEST_F(PlainServer, ATaskThatItNamesWhenItIsAcceptedIsCompleteAtOnce) {
    // 0 names no task, so the progress stays 0. 1 names the accepted task, whose progress then
    // jumps to the 1 that it needs. The login told in each round offers the task afresh.
    for (const u32 named : {0, 1}) {
        tell([](cli_user_login_ex_out& told) { told.tasks = {{1, 1, taskOffered, 0, 1}}; });
        server.reply(Cmd::acceptTask, {named});
        online().userAcceptTask(1);
        settle();
        EXPECT_EQ(user.ex->tasks.at(1).progress, named);
    }
}

TEST_F(PlainServer, WhatATaskGaveToWearIsOfferedThoughNobodySendsTheBagUnasked) {
    constexpr int weaponStep = 70, robeStep = 71;
    TutorialManager& tutorial = *TutorialManager::getInstance();
    // Ends a task in such a way that its gift stays unknown: the step is reset, the bag is emptied
    // on the client, and the reply names only the task. The client has to ask for the bag itself.
    const auto finish = [&](u32 task, int step) {
        tutorial.resetOneStep(step);
        server.push(Cmd::getPackage, {}); // as he knows it before the task
        settle();
        server.edit(user.userId, [&](Server::Role& role) { role.progress.last_main_task = task; });
        server.reply(Cmd::finishTask, {.task_id = task});
        online().userFinishTask(task, 0);
    };

    // A refused bag means that nothing can be offered, yet the step has to count as done, or later
    // steps would wait behind it.
    server.script(Cmd::getPackage, {.result = 10006});
    finish(2, robeStep);
    EXPECT_TRUE(player.waitUntil([&] { return tutorial.hasExecStep(robeStep); })) << "it holds up the others";

    // Here the question is cut off and not refused, so it must be asked again after the return,
    // and the weapon is offered then.
    server.script(Cmd::getPackage, {.hangsUp = true});
    finish(1, weaponStep);
    const auto isCutOff = [] { return !NetworkManager::shareNetworkManager()->isOnlineConnected(); };
    ASSERT_TRUE(player.waitUntil(isCutOff));
    comeBack();
    EXPECT_TRUE(player.wait("Your first weapon"));
}

TEST_F(PlainServer, AnItemThatIsCountedStackByStackIsSummed) {
    // Two stacks of one item: 40 + 35 = 75. Keeping only the last entry would give 35.
    server.reply(Cmd::countItems, {{{wildFragment, 40}, {wildFragment, 35}}});
    askOutsideCounts({wildFragment});
    settle();
    EXPECT_EQ(HelpUtility::getItemCountByID(wildFragment), 75u);
}

TEST_F(PlainServer, AStarStoneIsTakenOffWhereverTheReplySaysThatItLies) {
    // A reference, so the checks below see the list as it stands after each reply.
    const auto& spare = user.ex->spareStars;
    online().userGetStarList();
    settle();
    // The place joins the role and the slot: with role 1 it is 1 * 1000 + 1 = 1001, the first
    // slot.
    const u32 key = spare.at(0).star_key, place = user.hero->roleId * 1000 + 1;
    online().userEquipStar(StarOperation::wear, key, place);
    settle();
    ASSERT_EQ(user.hero->starStones[0].star_key, key);

    // The reply gives 0 where the request gave the real place. The client must find the stone by
    // its key.
    server.reply(Cmd::equipStar, {StarOperation::takeOff, key, 0});
    online().userEquipStar(StarOperation::takeOff, key, place);
    settle();
    EXPECT_EQ(user.hero->starStones[0].item_id, 0u);
    // Exactly one: the stone is neither lost nor put back twice.
    EXPECT_EQ(std::ranges::count(spare, key, &star_ston_info_t::star_key), 1);
}

TEST_F(PlainServer, AComposedBookIsCelebratedThoughTheReplyListsNone) {
    constexpr u32 firstBook = 70001;
    game.showLayerWithMenuType(MenuTag::uniqueKungFu, ShowSubLayerType::fresh);
    settle();
    player.tap("BtnLibrary");
    settle();
    // Only the recipe comes back, with no item listed, so the book has to be derived from the
    // recipe.
    server.reply(Cmd::swap, {.recipe_id = BookCollection::composeRecipe(firstBook)});
    player.tap("BtnCompose");
    settle();
    player.step(3);
    EXPECT_TRUE(player.find("Prize"));
}

} // namespace
