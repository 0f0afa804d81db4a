// The gifts for coming back and for staying, gift boxes and codes, the first week, titles and
// recommendations.

#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "GameHooks.h"
#include "Network/Messages/Bonus.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "Rules/WelfareRules.h"
#include "TimerManager.h"
#include "Tutorial/TutorialManager.h"
#include "localserver/Heroes.h"
#include "localserver/Rules/Common.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

using Server::Role;

// Plays the welfare windows through the running game against the test server. A story first
// prepares the role, through enterAsVeteran or a lesson, then opens a window, taps its controls
// and checks the result in three places: what is shown, what the client holds in user, and what
// the server keeps in kept(). Most effects pass through settle() before they are looked at. To see
// whether the server itself refuses a gift, isGranted asks for it past the window. Time passes by
// moving the server's clock.
struct WelfareStory : LaunchedGame {
    static constexpr int day = 24 * 60 * 60;
    enum Tab { activities = 3, targets = 4, giftBoxes = 6, giftCode = 7, freeVip = 8 };

    void enterAsVeteran(const Prepare& prepare = {}) {
        enterTown([&](Role& role) {
            Server::makeVeteran(role);
            if (prepare) prepare(role);
        });
    }

    Node* open(kUIMenuTag tag) {
        Node* const panel = game.showLayerWithMenuType(tag, ShowSubLayerType::fresh);
        settle();
        return panel;
    }

    void openWelfare(Tab tab) {
        // Casting to a reference throws if the panel is of another type, so a wrong window ends
        // the test here.
        dynamic_cast<RoutedPanel&>(*open(MenuTag::welfare)).selectActivity(tab);
        settle();
    }

    void tapAndSettle(const std::string& what) {
        player.tap(what);
        settle();
    }

    // Of the buttons with that name, the highest that is shown.
    void tapTopmost(const std::string& name) {
        // A greater y lies higher: of two buttons at y 100 and 300, the one at 300 is tapped.
        // Hidden ones and those that take no input are passed over, and between equals the first
        // found stays.
        const Node* topmost = nullptr;
        for (const Node* node : player.nodes()) {
            if (node->name != name || !node->isShown() || !node->acceptsInput()) continue;
            if (!topmost || node->getWorldBox().y > topmost->getWorldBox().y) topmost = node;
        }
        player.tap(topmost);
        settle();
    }

    void comeBackAfter(int seconds) {
        // The clock moves first, so that the new login already falls on the later time.
        server.advanceTime(seconds);
        logInAgainToSignIn();
    }

    bool isGranted(u32 type, u32 id) {
        // A grant is recognised by the role's progress on the server changing, compared as encoded
        // bytes. A call that answers true has therefore also taken the gift, and asking again is a
        // new question.
        const std::vector<u8> before = encoded(kept().progress);
        OnlineManager::sharedManager()->userGetPlatformBonusToOnline(type, id);
        settle();
        return encoded(kept().progress) != before;
    }

    Role kept() { return server.role(user.userId); }
    bool hasWelfareDot() { return game.getCommunityLayer()->getBtnLayer()->hasIconEffect(MenuTag::welfare); }
};

TEST_F(WelfareStory, AWeekOfSigningInWithADayMadeUpBringsItsStreaksByThemselves) {
    enterAsVeteran();
    // Moves to the first day of the next week, so that the signing starts with an empty week: from
    // weekday 3 this is 5 days on, from weekday 1 it is 7.
    comeBackAfter((8 - WelfareRules::weekdayOf(user.ex->lastLoginDate)) * day);
    // Signs in on days 1, 2 and 3, each time before moving on. The last wait of two days skips day
    // 4, and the sign-in of day 5 follows after the loop.
    for (const int daysToNext : {1, 1, 2}) {
        ASSERT_TRUE(player.wait("Daily sign-in"));
        tapAndSettle("BtnGet");
        expectAgreement(server);
        comeBackAfter(daysToNext * day);
    }
    tapAndSettle("BtnGet");
    // The upper byte has a bit for each day signed, here 1, 2, 3 and 5. The lowest bit below marks
    // a streak gift that came without a tap of its own.
    EXPECT_EQ(user.ex->weekLogin, 0b10111u << 8 | 0b001);

    const u32 gold = user.getGold();
    player.tap("BtnRepair");
    tapAndSettle("OK");
    // The repair fills the gap of day 4, turning 10111 into 11111, and the longer streak brings
    // the next gift in the same step, 001 becoming 011.
    EXPECT_EQ(user.ex->weekLogin, 0b11111u << 8 | 0b011);
    EXPECT_EQ(user.getGold(), gold - 70);
    expectAgreement(server);

    tapAndSettle("BtnClose");
    EXPECT_EQ(SubLayerManager::getInstance()->getCurTag(), MenuTag::eventBoard);

    // One gold short of the price of 70. The edit comes before the login, so that the client
    // starts with the same amount.
    server.edit(user.userId, [](Role& role) { role.gold = 69; });
    // Four days after day 5 is the second day of the next week. The week's bits are empty again,
    // and its first day is a missed one that could be made up, which leaves the gold as the reason
    // for the refusal.
    comeBackAfter(4 * day);
    EXPECT_EQ(user.ex->weekLogin, 0u);
    player.tap("BtnRepair");
    EXPECT_TRUE(player.seesPartly("costs 70 gold"));
    EXPECT_FALSE(isGranted(WelfareRules::signInType, WelfareRules::repairIds + 1));
}

TEST_F(WelfareStory, TheGiftsForStayingComeInTurnAndTheirWaitOutlastsARestart) {
    enterAsVeteran();
    const TimerManager& clock = *TimerManager::getInstance();
    tapAndSettle("BtnOnlineBonus");
    // The first gift needs no wait. Taking it starts the 300 seconds for the second, which is
    // refused until they are over.
    tapTopmost("BtnGet");
    expectAgreement(server);
    EXPECT_TRUE(player.seesPartly("00:05:00"));
    EXPECT_FALSE(isGranted(PlatformBonusType::onlineTime, 2));

    comeBackAfter(100);
    // The 100 seconds away count towards the wait of 300, leaving 200. The tolerance of 3 covers
    // the time that the login itself takes.
    EXPECT_NEAR(clock.getOlineBonusTimer(), 200, 3);
    for (u32 gift = 2; gift <= WelfareRules::onlineGifts; ++gift) {
        server.advanceTime(TimerManager::getOnlineTimerByID(gift));
        EXPECT_TRUE(isGranted(PlatformBonusType::onlineTime, gift));
    }
    expectAgreement(server);
    // An id of 0 means that no gift is left today; the next day starts again at 1.
    EXPECT_EQ(clock.getOnlineBonusID(), 0);

    comeBackAfter(day);
    EXPECT_EQ(clock.getOnlineBonusID(), 1);
}

TEST_F(WelfareStory, TheDotGoesOutWithTheLastGiftBoxAndALateListShowsOnNoOtherTab) {
    // All bits are set beforehand, so that nothing counted there can keep the dot lit once the
    // boxes are gone.
    enterTownAtLesson(7, {}, [](Role& role) { role.progress.sealed_level_claimed = ~0u; });
    server.edit([&](Server::World& world) {
        for (const u32 gold : {5, 7})
            sendGiftBox(world, world.roles.edit(user.userId), "A prize", {{ItemId::gold, gold}});
    });
    auto& window = dynamic_cast<RoutedPanel&>(*open(MenuTag::welfare));
    // There is no settling between the two tabs, so the list of boxes can still be on its way when
    // the other tab is shown. Waiting in between would miss the case.
    window.selectActivity(giftBoxes);
    window.selectActivity(freeVip);
    settle();
    EXPECT_FALSE(player.seesPartly("A prize"));

    tapAndSettle("Gift boxes");
    // Two boxes were sent above, and the count starts at 3, so the role has one besides. Count and
    // dot are checked before each tap; the last one leaves neither.
    for (u32 left = 3; left > 0; --left) {
        EXPECT_EQ(user.ex->giftBoxes, left);
        EXPECT_TRUE(hasWelfareDot());
        tapTopmost("BtnGet");
        expectAgreement(server);
    }
    EXPECT_TRUE(player.sees("Nothing has come for you."));
    EXPECT_FALSE(hasWelfareDot());

    tapAndSettle("BtnClose");
    // Changed in the client alone, after the window has closed. The dot is looked at again after
    // the note is posted, so the value has to be set first.
    user.ex->giveVip = WelfareRules::freeVipDays;
    post("HAS_DAILY_NOTE");
    EXPECT_TRUE(hasWelfareDot()) << "what waits on any tab counts, also while the window is closed";
}

TEST_F(WelfareStory, TheDaysActivitiesBeginWithThoseThatAreOpen) {
    constexpr int taskThatOpensThem = 8;
    enterTownAtLesson(taskThatOpensThem, {});
    openWelfare(activities);
    // Walks the nodes in their order: once a locked row has been counted, a further "BtnGo" fails
    // the test. Both counts must end above zero, or the order would hold without having been
    // tried.
    int open = 0, locked = 0;
    for (Node* const node : player.nodes()) {
        if (!node->isShown()) continue;
        if (node->name == "LblLocked" && !dynamic_cast<Label&>(*node).text.empty()) ++locked;
        if (node->name != "BtnGo") continue;
        ++open;
        EXPECT_EQ(locked, 0);
    }
    EXPECT_GT(open, 0);
    EXPECT_GT(locked, 0);
}

TEST_F(WelfareStory, AGiftCodeWorksOnceAndAMalformedOneIsNotSent) {
    enterAsVeteran();
    openWelfare(giftCode);
    const auto redeem = [&](const std::string& code) {
        player.fillIn("edit_box_input", code + '\n');
        tapAndSettle("BtnGet");
    };
    for (const auto& [code, tip] : {std::pair{"", "Type a code first."},
                                    {"WEL-COME", "only letters and digits"},
                                    {"一二三四五六七", "only letters and digits"}}) {
        redeem(code);
        EXPECT_TRUE(player.seesPartly(tip)) << code;
        // Lets the tip go before the next code. The second and third codes expect the same words,
        // so a tip left standing would pass for the new one.
        player.step(4);
    }
    // Counted on the server's side: the three malformed codes were stopped in the client.
    EXPECT_EQ(server.requests(Cmd::claimGiftCode).size(), 0u);

    const u32 gold = user.getGold();
    redeem("WELCOME");
    EXPECT_EQ(user.getGold(), gold + 100);
    expectAgreement(server);

    // These go past the edit box. The lower-case spelling counts as the code already used, and the
    // gold checked at the end shows that neither brought anything.
    for (const auto& [code, text] :
         {std::pair{"welcome", "used this code already"}, {"FAREWELL", "not valid"}}) {
        OnlineManager::sharedManager()->userGetCDKeyPrize(code);
        settle();
        EXPECT_TRUE(player.seesPartly(text));
    }
    EXPECT_EQ(kept().gold, gold + 100);
}

TEST_F(WelfareStory, TheSeventhVisitBringsTheFirstVipLevelAndNoFirstPayment) {
    enterTownAtLesson(7, {});
    // Entering the town is the first visit and the loop adds six, each after a refused claim. The
    // gaps of two days show that the visits need not be on successive days.
    for (int visit = 1; visit < 7; ++visit) {
        EXPECT_FALSE(isGranted(PlatformBonusType::giveVip, 1));
        comeBackAfter(2 * day);
    }
    openWelfare(freeVip);
    tapAndSettle("BtnGet");
    EXPECT_TRUE(player.wait("You are VIP 1"));
    player.tap("BtnOK");
    EXPECT_EQ(user.getVipLevel(), 1u);
    // The level was a gift, so the bonus for a first payment must stay untouched.
    EXPECT_FALSE(user.ex->hasRechargeFirstBonus());
    expectAgreement(server);

    player.tap("BtnClose");
    open(MenuTag::welfare);
    EXPECT_FALSE(player.sees("Free VIP"));
}

TEST_F(WelfareStory, ARoleOnAnOldServerHasSevenDaysOfItsOwnForTheTargets) {
    // The server is 30 days old before the role enters. Were the seven days counted from the
    // server's opening, they would be long over.
    server.advanceTime(30 * day);
    // The five low bits mark the first five targets as taken, so the topmost button belongs to the
    // sixth, which is bit 5.
    enterAsVeteran([](Role& role) { role.progress.new_target = 2 << 16 | 0b11111; });
    openWelfare(targets);
    tapTopmost("BtnGet");
    EXPECT_TRUE(hasBit(user.ex->newTarget, 5));
    expectAgreement(server);

    comeBackAfter(7 * day);
    openWelfare(targets);
    EXPECT_TRUE(player.sees("Expired"));
    const auto isStamped = [](const Node* node) {
        return node->name == "BtnGet" && node->shownText() == "Claimed";
    };
    // Five were marked at the start and one was claimed above. They must still read as claimed
    // after the term has run out, while the seventh can no longer be had.
    EXPECT_EQ(std::ranges::count_if(player.nodes(), isStamped), 6) << "far down the list";
    EXPECT_FALSE(isGranted(WelfareRules::targetType, 7));
}

TEST_F(WelfareStory, TheLessonLeadsToTheFirstTitleAndOneThatIsNotEarnedCannotBeWorn) {
    enterTownAtLesson(31, {85, 86}, [](Role& role) { role.missions.push_back({101}); });
    // Read before the lesson, so that the 200 added by the title can be measured.
    const u64 health = kept().unit().maxHP;
    for (const char* said : {"Tap the screen to go on", "Little Zhao"}) {
        ASSERT_TRUE(player.wait(said));
        player.step(1);
        player.tap(Point{480, 320});
    }
    player.step(1);
    tapAndSettle("BtnTitles");
    // The sub-steps run 1, 2, 3 alongside the controls. The lesson must stand at the matching one
    // before the tap, since the tap moves it on.
    for (int subStep = 1; const char* control : {"Title901072", "BtnGet", "BtnClose"}) {
        player.step(0.5);
        EXPECT_TRUE(TutorialManager::getInstance()->isCurTutorial(86, subStep++, true)) << control;
        tapAndSettle(control);
    }
    EXPECT_EQ(kept().unit().maxHP, health + 200);
    expectAgreement(server);

    // A new login shows that the worn title was kept and does not just live in the window.
    logInAgain();
    open(MenuTag::heroTitles);
    EXPECT_TRUE(player.sees("Take off"));
    player.tap("Title901011");
    player.tap("BtnGet");
    EXPECT_TRUE(player.seesPartly("not earned this title"));
    OnlineManager::sharedManager()->getHeroTitle(1);
    settle();
    expectAgreement(server);
}

TEST_F(WelfareStory, TheRecommendedAreAskedWithOneTapAndTheRewardComesOnce) {
    server.edit(Server::addResidents);
    // No reward counts as taken yet, so the first visit can bring it.
    enterAsVeteran([](Role& role) { role.progress.extension.recommendation_rewards = 0; });
    const u32 silver = kept().silver;
    // The second visit repeats the same steps. The silver must stay at 20000 above the start and
    // not reach 40000.
    for (int visit = 0; visit < 2; ++visit) {
        open(MenuTag::friendRecommendations);
        tapAndSettle("btnAdd");
        EXPECT_EQ(kept().silver, silver + 20000);
        expectAgreement(server);
        logInAgain();
    }
    EXPECT_GE(kept().relations.size(), 10u);
}

TEST_F(WelfareStory, TheOpeningsGiftsAreGivenWhenEarnedAndWildClaimsNever) {
    enterAsVeteran([](Role& role) { role.followers.front().skill_level = 7; });
    using namespace WelfareRules;
    // Asked straight from the server, with ids from zero and the start of a range up to high ones.
    // A refusal leaves the progress as it was, so one role serves for the whole list.
    for (const auto& [type, id] : std::vector<std::pair<u32, u32>>{{PlatformBonusType::onlineTime, 0},
                                                                   {signInType, 0},
                                                                   {signInType, streakIds},
                                                                   {signInType, streakIds + 1},
                                                                   {signInType, repairIds},
                                                                   {signInType, repairIds + 7},
                                                                   {targetType, 0},
                                                                   {targetType, 16},
                                                                   {targetType, 17},
                                                                   {partnerGoalType, 0},
                                                                   {partnerGoalType, 3},
                                                                   {vipSixType, 1}})
        EXPECT_FALSE(isGranted(type, id)) << type << " " << id;

    open(MenuTag::openingGift);
    // The three buttons share a name. The tap is moved 130 up from the one that was found to reach
    // the second.
    player.tap(player.find("BtnGet")->getWorldBox().centre() + Point{0, 130}); // the second of three
    settle();
    EXPECT_TRUE(hasBit(user.ex->openServer, partnerGoalBit(2)));
    expectAgreement(server);
}

TEST_F(WelfareStory, TheJudgeKnowsOnlyTodaysGoals) {
    enterTown();
    gameHooks().equipmentLvChange(10);
    gameHooks().nerveUpgrade(7);
    EXPECT_EQ(user.ex->dayGoals, 0u);
    // Level 10 was not enough and 11 is, so the limit lies exactly between them. The goal is bit
    // 17.
    gameHooks().equipmentLvChange(11);
    EXPECT_EQ(user.ex->dayGoals, 0x20000u);

    user.ex->openDay = 3;
    applyCost(ItemId::gold, 50);
    post("SETUSERATTR_NOTE");
    // Spending on day 3 adds bit 18, and the bit from before stays: 0x20000 and 0x40000 make
    // 0x60000.
    EXPECT_EQ(user.ex->dayGoals, 0x60000u);
}

} // namespace
