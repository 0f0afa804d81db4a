// The little helper, the gifts for growing, the day's activity and the daily thanks.

#include "Community/Control/ItemView.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Network/Messages/Bonus.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/GiftRules.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

struct GiftStory : LaunchedGame {
    void enterAsVeteran(const std::function<void(Server::Role&)>& prepare = {}) {
        enterTown([&](Server::Role& role) {
            Server::makeVeteran(role);
            if (prepare) prepare(role);
        });
    }

    void open(kUIMenuTag tag) { ASSERT_TRUE(game.showLayerWithMenuType(tag, ShowSubLayerType::fresh)); }

    void tapAndSettle(const std::string& what) {
        player.tap(what);
        settle();
    }

    bool isGranted(u32 type, u32 id) {
        const std::vector<u8> before = encoded(server.role(user.userId).progress);
        OnlineManager::sharedManager()->userGetPlatformBonusToOnline(type, id);
        settle();
        return encoded(server.role(user.userId).progress) != before;
    }
};

TEST_F(GiftStory, TheHelperLeadsToTheLevelGiftsWhereOneIsClaimedOnce) {
    enterAsVeteran([](Server::Role& role) { role.progress.sealed_level_claimed = 0b111'1111'1011; });
    open(MenuTag::helper);
    player.tap("Earn silver");
    for (int drags = 0; drags < 3; ++drags) {
        player.drag({600, 100}, {600, 400});
        player.step(1);
    }
    player.tap("BtnGo"); // of the last row
    ASSERT_TRUE(player.sees("Growth gifts"));

    Node* const row = player.find("Reach level 20")->getParent();
    const Point button = row->getWorldBox().at(Anchor::right) - Point{88, 8};
    player.tap(button), player.tap(button);
    settle();
    EXPECT_EQ(server.requests(Cmd::claimBonus).size(), 1u);
    EXPECT_FALSE(user.ex->hasSealedLvBonus());
    expectAgreement(server);
}

TEST_F(GiftStory, TheHelperSaysWhatOpensEachGoal) {
    enterTownAtLesson(14, {});
    open(MenuTag::helper);
    player.tap("Earn silver");
    EXPECT_TRUE(player.sees("From level 27")) << "the Year Eater";
    player.tap("Find gear");
    EXPECT_TRUE(player.sees("After the task\nBack Pay")) << "the Crystal Mine";
}

TEST_F(GiftStory, TheFirstChestOpensWithTheDaysPointsAndIsBackTheNextDay) {
    enterAsVeteran();
    server.edit(user.userId, [](Server::Role& role) {
        role.progress.activity_counters = {0, 0, 0, 5, 0, 0, 0, 1};
    });
    user.ex->activityCounters = server.role(user.userId).progress.activity_counters;
    open(MenuTag::helperAwards);
    EXPECT_TRUE(player.sees("25/80"));

    tapAndSettle("Chest1");
    tapAndSettle("btnGet");
    EXPECT_FALSE(user.ex->hasHelpAward());
    expectAgreement(server);
    tapAndSettle("Chest2");
    EXPECT_TRUE(player.seesPartly("Silver X"));
    EXPECT_EQ(server.requests(Cmd::claimBonus).size(), 1u);

    server.advanceTime(24 * 3600);
    isGranted(PlatformBonusType::activeDegree, 2);
    EXPECT_EQ(server.role(user.userId).progress.help_award_claimed, 0u);
    user.ex->activityCounters.fill(UINT8_MAX);
    post("RENEW_NOTE");
    EXPECT_TRUE(player.sees("80/80")) << "though the tasks are worth more";
}

TEST_F(GiftStory, TheThanksComeOnceADayAndTheirDaysPassUnseenToo) {
    enterAsVeteran();
    server.edit(user.userId,
                [](Server::Role& role) { role.progress.extension.triple_first_recharge = 7 << 16; });
    user.ex->startGratitude();
    Node* const window = game.showLayerWithMenuType(MenuTag::activityWindow, ShowSubLayerType::fresh);
    dynamic_cast<RoutedPanel&>(*window).onSelectTab(11);
    tapAndSettle("BtnGet");
    EXPECT_TRUE(player.sees("Claimed"));
    expectAgreement(server);
    EXPECT_FALSE(isGranted(PlatformBonusType::gratitude, 0));

    server.advanceTime(3 * 24 * 3600);
    EXPECT_TRUE(isGranted(PlatformBonusType::gratitude, 0));
    EXPECT_EQ(server.role(user.userId).progress.extension.triple_first_recharge, 4u << 16 | 1);
}

TEST_F(GiftStory, AVipGiftTellsWhatItsBoxHoldsAndIsClaimedOnce) {
    enterAsVeteran([](Server::Role& role) { role.buy_gold = GameData::getVipFunction(1, vipNeedGold); });
    open(MenuTag::activityWindowTab1);
    player.step(0.5);
    Node* const row = player.find("Reach VIP 1 (60 gold bought)");
    ASSERT_TRUE(row);
    const auto inRow = [&](auto matches) -> const Node* {
        for (const Node* node : player.nodes())
            if (matches(node) && row->getParent()->getWorldBox().contains(node->getWorldBox().centre()))
                return node;
        return nullptr;
    };

    constexpr u32 jewellersBox = 10203;
    player.tap(inRow([](const Node* node) {
        const auto* const view = dynamic_cast<const ItemView*>(node);
        return view && view->getItemId() == jewellersBox;
    }));
    EXPECT_TRUE(player.sees("Open the Jeweller's Box to get:"));
    EXPECT_TRUE(player.seesPartly("Lv."));
    player.tap(Point{20, 20});

    const u32 boxes = server.role(user.userId).count(jewellersBox);
    player.tap(inRow([](const Node* node) { return node->name == "BtnGet"; }));
    settle();
    EXPECT_EQ(user.ex->vipGiftClaimed, 1u);
    EXPECT_EQ(server.role(user.userId).count(jewellersBox), boxes + 1);
    EXPECT_FALSE(isGranted(GiftRules::vipGiftType, 1));
    expectAgreement(server);
}

TEST_F(GiftStory, WhatIsNotEarnedOrWildIsRefused) {
    enterAsVeteran();
    using namespace PlatformBonusType;
    for (const auto& [type, id] : std::vector<std::pair<u32, u32>>{{levelTarget, 0},
                                                                   {levelTarget, 11},
                                                                   {levelTarget, 99},
                                                                   {fightTarget, 18},
                                                                   {GiftRules::vipGiftType, 0},
                                                                   {GiftRules::vipGiftType, 16},
                                                                   {activeDegree, 1},
                                                                   {activeDegree, 5},
                                                                   {gratitude, 0}})
        EXPECT_FALSE(isGranted(type, id)) << type << " " << id;
    expectAgreement(server);
}

} // namespace
