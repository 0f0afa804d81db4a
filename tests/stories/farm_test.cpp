// The farm, and the developers' panel.

#include "Community/Control/ItemView.h"
#include "Community/Farmland/WareHouse.h"
#include "Community/MenuTag.h"
#include "Network/Messages/Villa.h"
#include "Rules/CostFormulas.h"
#include "TimerManager.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

constexpr u32 coinwort = 10060, fineCoinwort = 10061;

struct FarmStory : LaunchedGame {
    void enterWith(u32 seeds, u32 gold) {
        enterTown([&](Server::Role& role) {
            Server::makeVeteran(role);
            std::erase_if(role.stacks, [](auto& stack) { return stack.item_id / 10 == coinwort / 10; });
            role.give(coinwort, seeds);
            role.gold = gold;
            role.buy_gold = role.buy_gold_spec = 0;
        });
        openFarm();
    }

    void openFarm() {
        ASSERT_TRUE(game.showLayerWithMenuType(MenuTag::farm, ShowSubLayerType::fresh));
        player.step(1);
    }

    void tapSlot(int index) {
        player.tap(static_cast<WareHouse*>(player.find("Seeds")->getParent())->getItem(index));
    }

    void tapPlot(int number) {
        player.tap(Point{160.f + 180 * number, 150});
        settle();
    }
};

TEST_F(FarmStory, SeedsAreCombinedPlantedAndHarvested) {
    enterWith(4, 10);
    tapSlot(0);
    player.tap("BtnCombine");
    player.tap("Fuse all");
    ASSERT_TRUE(player.wait("1/3"));
    player.step(0.2);
    player.tap("btn_close");

    for (const int plot : {1, 2}) {
        tapSlot(0); // the fine one, and then the last that is left
        tapPlot(plot);
    }
    EXPECT_EQ(user.getItemCount(coinwort) + user.getItemCount(fineCoinwort), 0u);
    EXPECT_FALSE(player.find("SowTip"));

    player.tap("BtnSpeed"); // of the second plot
    player.tap("OK");
    ASSERT_TRUE(player.wait("HarvestTip"));
    EXPECT_EQ(user.getGold(), 5u);
    const u32 silver = user.getyxb();
    tapPlot(2);
    EXPECT_EQ(user.getyxb(), silver + 10'000);

    player.tap("BtnSpeed");
    player.tap("OK");
    EXPECT_TRUE(player.seesPartly("Not enough gold"));
    EXPECT_EQ(server.requests(Cmd::speedPlant).size(), 1u);
    player.tap("Cancel");

    player.tap("BtnLeave");
    EXPECT_NEAR(TimerManager::getInstance()->getFarmlandTimer(), 3600, 10);
    server.advanceTime(3600);
    openFarm();
    tapPlot(1);
    EXPECT_EQ(user.getyxb(), silver + 10'000 + 25'000);
    expectAgreement(server);
}

TEST_F(FarmStory, WhoeverTapsFasterThanTheServerAnswersLosesNoTap) {
    enterWith(3, 0);
    const auto tapBothPlots = [&] {
        for (const float x : {340, 340, 520}) player.tap(Point{x, 150});
        settle();
    };
    tapSlot(0);
    tapBothPlots();
    EXPECT_EQ(user.getItemCount(coinwort), 1u);

    server.advanceTime(3600);
    player.tap("BtnLeave");
    openFarm();
    tapBothPlots();
    EXPECT_EQ(server.requests(Cmd::harvest).size(), 2u);
    EXPECT_FALSE(player.find("HarvestTip"));
    expectAgreement(server);
}

TEST_F(FarmStory, WhatHeTurnsToBeforeTheServerAnswersStays) {
    enterWith(8, 0);
    const auto tapAtOnce = [&](int number) { player.tap(Point{160.f + 180 * float(number), 150}); };
    tapSlot(0);
    tapPlot(1);
    tapAtOnce(2); // the last that is free
    player.tap("BtnCombine");
    player.tap("Fuse all");
    settle();
    EXPECT_TRUE(player.sees("0/3"));
    player.tap("btn_close");

    server.advanceTime(3600);
    player.tap("BtnLeave");
    openFarm();
    tapAtOnce(1);
    tapSlot(0);
    settle();
    tapPlot(1);
    EXPECT_EQ(user.getItemCount(fineCoinwort), 1u);
    expectAgreement(server);
}

TEST_F(FarmStory, WhileSeedsAreFusedTheWarehouseOffersOthers) {
    constexpr u32 another = 10063, finest = 10065;
    enterTown([](Server::Role& role) {
        Server::makeVeteran(role);
        std::erase_if(role.stacks, [](auto& stack) { return stack.item_id / 10 == coinwort / 10; });
        role.give({{coinwort, 3}, {another, 2}, {finest, 1}});
    });
    openFarm(); // the finest seed comes first
    tapSlot(2);
    player.tap("BtnCombine");
    EXPECT_TRUE(player.sees("3/3"));
    tapSlot(1);
    EXPECT_TRUE(player.sees("2/3"));
    tapSlot(0);
    EXPECT_FALSE(player.find("btn_sythesis_all"));
    EXPECT_TRUE(player.find("LblYield"));
}

TEST_F(FarmStory, PlotsOpenInOrderAndForSilver) {
    enterWith(1, 0);
    tapPlot(4);
    EXPECT_TRUE(player.sees("Clear the plots before this one first."));

    const u32 silver = user.getyxb();
    tapPlot(3);
    player.tap("OK");
    player.step(0.2);
    EXPECT_EQ(user.getyxb(), silver - LIB_FORMULA::get_expand_land_cost_yxb(3));
    tapSlot(0);
    tapPlot(3);
    EXPECT_TRUE(player.find("BtnSpeed"));

    OnlineManager::sharedManager()->userHavestPlant(coinwort, 3); // too early
    OnlineManager::sharedManager()->userPlant(coinwort, 1);       // no seed is left
    player.step(0.2);
    EXPECT_EQ(user.getyxb(), silver - LIB_FORMULA::get_expand_land_cost_yxb(3));
    expectAgreement(server);
}

TEST_F(FarmStory, TheDevelopersPanelCreditsWhatTheServerHasGranted) {
    enterTown();
    game.showLayerWithMenuType(MenuTag::cheat, ShowSubLayerType::fresh);
    const u32 silver = user.getyxb();
    for (const char* entry : {"Silver X50000", "Silver X-500", "Fusing Rune X10"}) {
        player.tap(entry);
        player.step(3);
    }
    EXPECT_EQ(user.getyxb(), silver + 49500);
    expectAgreement(server);
}

} // namespace
