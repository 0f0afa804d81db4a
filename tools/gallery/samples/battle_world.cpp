// The world of a fight, in what no button leads to.

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/BattleSpares.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/UnitContainer.h"
#include "tools/gallery/SampleFight.h"
#include "tools/gallery/SampleStage.h"

// Plays real fights on the stage's scene until the hero is in the middle of a hit with a combo of
// at least 2, and from there forces what is to be seen: the combo skill, the attack areas or the
// rarer effects. The fights must be stepped this far first, so that there are blows and foes to
// show.
static void fightUntilHeHits(SampleFight& fight) {
    fight.stepUntil([&] { return fight.hero().getCombo() >= 2 && fight.hero().isHitting(); });
}

SAMPLE(BattleComboSkillCutIn) {
    SampleFight fight({301, {.job = 1, .level = 30}}, stage.scene);
    fightUntilHeHits(fight);
    // The condition is itself the attempt: it is made again at each step until the skill reports
    // that it has begun.
    fight.stepUntil([&] { return fight.hero().comboSkillAttck(); });
    stage.settlingTime = 0.9;
}

SAMPLE(BattleComboSkillStrikes) {
    SampleFight fight({301, {.job = 1, .level = 30}}, stage.scene);
    fightUntilHeHits(fight);
    fight.stepUntil([&] { return fight.hero().comboSkillAttck(); });
    // The same course as the cut-in above, left to run for 2.8 instead of 0.9.
    stage.settlingTime = 2.8;
}

SAMPLE(BattleAttackAreas) {
    SampleFight fight({203, {.level = 14}}, stage.scene);
    fightUntilHeHits(fight);
    fight.world().setAttacRectShow(true);
    // No time may pass, or the blow whose areas are drawn would move on.
    stage.settlingTime = 0;
}

SAMPLE(BattleSpares) {
    SampleFight fight({102, {.level = 2}}, stage.scene);
    fightUntilHeHits(fight);
    // Stops him from fighting by himself while the effects play.
    fight.hero().setAutoFight(false);

    // Dereferenced at once, so a common monster must still be alive after the second hit.
    const BattleUnitSprite& foe = *fight.world().monsters().getLivingOfType(UnitType::monster);
    BattleSpares::RandomMAttack();
    BattleSpares::playOtherAttackedEffect(foe);
    BattleSpares::knockOutSilver(foe, 120);
    BattleSpares::setMonsterCountTips(fight.world())->visible = true;

    HitProtection* const protection = HitProtection::addTo(fight.hero());
    // Five hits in a row with no step between them, so they count as coming at the same moment.
    for (int hit = 0; hit < 5; ++hit) protection->onBeHit();
    stage.settlingTime = 0.4;
}
