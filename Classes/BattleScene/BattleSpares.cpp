/*
 * Puts short-lived effects over the fight and guards a unit against rapid blows. The moving
 * effects are nodes that run one sequence of actions and take themselves away at its end, so
 * nobody need keep a pointer to them. HitProtection works by counting: the unit's hits feed it, a
 * timer clears it, and a full count throws the unit back.
 */
#include "BattleScene/BattleSpares.h"

#include "BattleScene/BattleLoot.h"
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HitEffects.h"
#include "BattleScene/MapCoord.h"
#include "BattleScene/UnitContainer.h"
#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/director.h"
#include "engine/random.h"
#include "engine/timers.h"

void BattleSpares::RandomMAttack(Callback<Node*> done) {
    Scene* const scene = Director::runningScene();
    Sprite* const cloud =
        scene ? place(scene, Sprite::create("paohka0001.png"), {0, Global::_screen_height}) : nullptr;
    // Without a cloud `done` is never called.
    if (!cloud) return;
    cloud->visible = false;

    static Dice dice;
    std::vector<Action*> steps{Act::delay(0.2), Act::show()};
    // Thirteen moves of 0.2 seconds after the first delay of 0.2 make 2.8 seconds before `done` is
    // called.
    for (int step = 0; step < 13; ++step)
        steps.push_back(Act::moveTo(
            0.2, {dice.between(0, Global::_screen_width), dice.between(0, Global::_screen_height)}));
    steps.insert(steps.end(), {Act::call(done), Act::removeSelf()});
    cloud->runAction(Act::sequence(steps));
}

void BattleSpares::playOtherAttackedEffect(const BattleUnitSprite& victim) {
    HitEffects::underAttackHarmAction(victim, {1});
}

void BattleSpares::knockOutSilver(const BattleUnitSprite& victim, u32 silver) {
    BattleMapUnits& world = victim.getWorld();
    world.loot().addSilver(silver);

    const std::string text = formatText("%s X%d", LocalLanguage::getLocalString("txt_yxb"), silver);
    // The label hangs on the world, not on the victim, so it goes on rising if the victim is
    // removed meanwhile.
    Label* const tip =
        addOutlinedLabel(&world, text, 28, victim.getCenterPosition() + Point{0, 230}, Colors::green);
    tip->setZOrder(BattleMapUnits::hitEffectZ);
    tip->runAction(Act::sequence({Act::moveBy(0.8, {0, 100}), Act::removeSelf()}));
}

Label* BattleSpares::setMonsterCountTips(BattleMapUnits& world) {
    std::string text;
    for (u32 type = UnitType::minion; type <= UnitType::boss; ++type) {
        text += LocalLanguage::formatLocalString("str_monster_info",
                                                 type,
                                                 world.monsters().getBornMonsterSum(type),
                                                 world.monsters().getMonsterCountByType(type));
    }
    Label* const label = addOutlinedLabel(
        &world, text, 30, MapCoord::screenToLayer({10, 10}), Colors::white, Anchor::bottomLeft);
    // The text is made once: later births and deaths do not change it.
    label->setZOrder(BattleMapUnits::tipZ + 2);
    label->visible = false;
    return label;
}

HitProtection* HitProtection::addTo(BattleUnitSprite& unit) { return unit.addChild(new HitProtection(unit)); }

void HitProtection::onBeHit() {
    if (!beHitProtect) return;
    schedule(this, &HitProtection::forget, after(1));
    // The count is cleared before the throw, so it starts again from zero even when knockBack
    // finds that the unit cannot fly now.
    if (++hits < 5) return;
    forget();
    unit.knockBack();
}
