// What a battle shows, without a battle.

#include "BattleScene/Results/CCBPanelVictoryNew1.h"
#include "BattleScene/Results/PrizeGames.h"
#include "BattleScene/SubLayer/BattleUILayer.h"
#include "BattleScene/SubLayer/ComboControl.h"
#include "BattleScene/SubLayer/CountdownLayer.h"
#include "BattleScene/SubLayer/HpBars.h"
#include "Network/Messages/Battle.h"
#include "UserData.h"
#include "engine/pictures.h"
#include "tests/support/Player.h"
#include "tools/gallery/SampleStage.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

struct BattleWidgets : SampleStage, testing::Test {
    BattleWidgets() { Pictures::loadSheet("BattleUI/battle_ui.plist"); }

    Player player;
    UserData& user = *UserData::sharedInstance();
};

TEST_F(BattleWidgets, ABossesLayersDrainOneAfterTheOther) {
    BossHpBarLayer* const bar = show(BossHpBarLayer::create());
    bar->visible = true;
    bar->changeHPLen(3);
    const std::vector<Node*> stack = player.find("Layers")->getChildren(); // the trail lies under the top one
    const auto shares = [&] {
        const auto share = [&](int i) { return int(static_cast<Progress*>(stack[i])->percentage); };
        return std::array{share(0), share(1), share(3)};
    };

    bar->setBar(5'500'000'000, 10'000'000'000);
    EXPECT_TRUE(player.sees("X2"));
    player.step(0.25);
    EXPECT_THAT(shares(), ElementsAre(99, 99, testing::Lt(60)));
    player.step(1);
    EXPECT_THAT(shares(), ElementsAre(99, 65, 0));
}

TEST_F(BattleWidgets, TheComboCounterGoesTwoSecondsAfterTheLastNewHit) {
    ComboControl* const counter = show(ComboControl::create());
    counter->setCombo(1);
    EXPECT_FALSE(counter->visible);
    counter->setCombo(2);
    player.step(1.5);
    counter->setCombo(2);
    EXPECT_TRUE(player.sees("2"));
    player.step(0.6);
    EXPECT_FALSE(counter->visible);
}

TEST_F(BattleWidgets, WhileItCountsDownTheArrowsAloneAreHeard) {
    Touches::setMultiTouch(true);
    BattleUILayer* const hud = show(BattleUILayer::create(nullptr, {}));
    show(CountdownLayer::create({}, hud));
    player.press(1, "PadRight");
    EXPECT_EQ(player.press(2, "PadAttack")->kind, "CountdownLayer");
    player.step(3);
    EXPECT_EQ(hud->getHeldDirection(), BattleUILayer::Direction::forward);
}

TEST_F(BattleWidgets, TakingAllCreditsWhatTheFreeTurnHasLeftOfEqualPrizes) {
    present([](SampleStage&) {}); // from now on the stage answers requests
    CCBPanelVictoryNew1* const panel = show(CCBPanelVictoryNew1::create());
    panel->setResult({.stars = 2, .dialPrizes = {{0, 100}, {0, 100}, {21001, 1}}, .price = 150});
    panel->setPrize({0, 100}, false);
    EXPECT_FALSE(player.find<Control>("BtnOk")->enabled) << "while the dial runs";
    player.step(1);

    user.setGold(149);
    player.tap("Buy all");
    EXPECT_TRUE(player.sees("Not enough gold"));

    const u32 silver = user.getyxb();
    user.setGold(150);
    answer(Cmd::getAllBattlePrizes, {.gold_cost = 150});
    player.tap("Buy all");
    ASSERT_TRUE(player.wait("Close"));
    EXPECT_EQ(user.getGold(), 0u);
    EXPECT_EQ(user.getyxb(), silver + 100);
}

TEST_F(BattleWidgets, EachCardAndEachTurnOfTheWheelCostsMore) {
    struct Owner : Object, CCBPanelCardSelectNewDelegate {
        void onPanelCardSelectNewSlotClick(u32 price, u32) override { prices.push_back(price); }
        void onPanelCardSelectNewClose() override {}
        void onPanelCardSelectNewReturn() override {}
        std::vector<u32> prices;
    };
    const Ref<Owner> owner = new Owner;
    const std::vector<item_unit_t> prizes = {{0, 1}, {0, 2}, {0, 3}, {0, 4}, {0, 5}};

    CCBPanelCardSelectNew* const cards = show(CCBPanelCardSelectNew::create());
    cards->delegate = &*owner;
    cards->setData(prizes);
    player.tap("Slot0"); // they are not shuffled yet
    player.step(45);     // by now it has picked the first for him
    cards->setCardPrize(prizes[2]);
    player.tap("Slot0");
    player.tap("Slot3");
    cards->removeFromParent();
    EXPECT_THAT(std::exchange(owner->prices, {}), ElementsAre(0, 5));

    CCBPanelDialSelect* const wheel = show(CCBPanelDialSelect::create());
    wheel->delegate = &*owner;
    wheel->setData(prizes, 60);
    for (const item_unit_t& prize : prizes) {
        player.tap("BtnDial");
        wheel->setPrize(prize, false);
        player.step(5);
    }
    EXPECT_THAT(owner->prices, ElementsAre(0, 5, 10));
    EXPECT_TRUE(player.sees("45"));
}

} // namespace
