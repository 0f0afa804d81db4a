// How a battle ends.

#include "BattleScene/Results/ArenaResultLayer.h"
#include "BattleScene/Results/CCBComboRaise.h"
#include "BattleScene/Results/CCBPanelFailureNew.h"
#include "BattleScene/Results/CCBPanelVictoryNew1.h"
#include "BattleScene/Results/PrizeGames.h"
#include "BattleScene/SubLayer/BattleButtons.h"
#include "Controlls/Placement.h"
#include "tools/gallery/SampleStage.h"

// Shows the panels that end a battle, fed with made-up results instead of a fight. A panel is
// created, given its data and then, in some samples, told its prize, in that order, since the
// prize is one of those already handed over. These six serve the victory dial, the cards and,
// repeated, the large dial.
static const std::vector<item_unit_t> sixPrizes = {
    {0, 2400}, {21001, 3}, {10001, 2}, {20701, 1}, {2, 10}, {69001, 1}};

// Returns the panel so that a sample can go on with it. Setting settlingTime lets no time pass by
// itself, so those further calls still act on a panel that has just been filled.
static CCBPanelVictoryNew1* showVictory(SampleStage& stage, int stars) {
    CCBPanelVictoryNew1* const panel = stage.show(CCBPanelVictoryNew1::create());
    panel->setResult({.stars = stars,
                      .exp = 2602,
                      .silver = 7140,
                      .drops = {{3, 472}, {20202, 4}, {21001, 2}},
                      .dialPrizes = sixPrizes,
                      .price = 20,
                      .maxCombo = 37,
                      .bestCombo = 52,
                      .duration = 74,
                      .timeLimit = 300});
    stage.settlingTime = 3.2;
    return panel;
}

SAMPLE(CCBPanelVictoryNew1) { showVictory(stage, 3); }
// The prize is the fourth of the dialPrizes given to the same panel, one of item 20701.
SAMPLE(VictoryAfterTheTurn) { showVictory(stage, 2)->setPrize(sixPrizes[3], false); }

SAMPLE(VictoryWithoutTheOffer) {
    CCBPanelVictoryNew1* const panel = showVictory(stage, 1);
    panel->setUnion_WarVisibel(false);
    panel->selectItem(1);
}

SAMPLE(CCBComboRaise) {
    stage.show(CCBComboRaise::create())->setContent(64, said("Old Pine"), 52, {});
    stage.settlingTime = 2.5;
}

SAMPLE(DefeatByTheClock) { stage.show(CCBPanelFailureNew::create())->setTimeIsUp(); }
SAMPLE(DefeatInTheTower) { stage.show(CCBPanelFailureNew::create())->setNeedRevive(true); }

SAMPLE(DefeatCountingDown) {
    CCBPanelFailureNew* const panel = stage.show(CCBPanelFailureNew::create());
    panel->shakeSelf();
    panel->countDown(10);
    stage.settlingTime = 1.5;
}

SAMPLE(CCBPanelCardSelectNew) { stage.show(CCBPanelCardSelectNew::create())->setData(sixPrizes); }

SAMPLE(PrizeCardPicked) {
    CCBPanelCardSelectNew* const panel = stage.show(CCBPanelCardSelectNew::create());
    panel->setData(sixPrizes);
    stage.step(25); // it has shuffled by itself
    // Comes after the shuffle and names the second of the six prizes that were dealt.
    panel->setCardPrize(sixPrizes[1]);
    stage.settlingTime = 1.2;
}

SAMPLE(CCBPanelDialSelect) {
    std::vector<item_unit_t> prizes;
    // Makes 14 prizes of six by going round, with one more of an item on each further round.
    // Number 8 repeats number 2, {10001, 2}, as {10001, 3}; number 13 repeats number 1, {21001,
    // 3}, as {21001, 5}. So no two entries are alike.
    for (u32 i = 0; i < 14; ++i) prizes.push_back({sixPrizes[i % 6].item_id, sixPrizes[i % 6].count + i / 6});

    CCBPanelDialSelect* const panel = stage.show(CCBPanelDialSelect::create());
    panel->setData(prizes, 60);
    // Told after setData, for the prize has to be on the dial: this is item 10001 with a count of
    // 3, which differs from its namesake at number 2.
    panel->setPrize(prizes[8], false);
    stage.settlingTime = 5;
}

// Brings itself up through showMessageBox, so it is not handed to the stage.
SAMPLE(ArenaResultLayer) { ArenaResultLayer::create(true, 4800, 35, {})->showMessageBox(); }

SAMPLE(PlainBattlePads) {
    place(stage.scene,
          BattleUIButton::create("BattleUI/attack-auto.png", "BattleUI/attack-hover.png", {}, {}),
          {400, 320});
    // This one has a cool-down, and its progress sprite is asked for outright, as nobody presses
    // the button here.
    place(stage.scene,
          BattleCDButton::create("BattleUI/rush-auto.png", "BattleUI/skill_cd.png", 3, {}, {}),
          {560, 320})
        ->showProgressSprite();
}
