/*
 * Builds the numbers, sparks, flashes and sounds that show a blow. The numbers, sparks and flashes
 * go on the world's layer around the victim's centre, and each runs a sequence that ends in its
 * own removal, so a caller starts them and keeps no track. Their random offsets come from a dice
 * that belongs to this file. For a hit shown in several ticks, `AttackedEffectEngine` hangs on the
 * victim and repeats number and sparks from a timer until its count runs out.
 */
#include "BattleScene/HitEffects.h"

#include "AudioResource.h"
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/BattleUnitSprite.h"
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "engine/actions.h"
#include "engine/random.h"
#include "engine/timers.h"

namespace {

Dice sparkDice;

float sparkBetween(float low, float high) { return sparkDice.between(low, high); }

// A sprite that plays them in order, after the delay, and is gone.
Sprite* createEffect(const std::vector<AttackEffectInfo_t>& effects, float delay = 0) {
    // The null matters to the callers: they read `back()` of the same list, and do so only when a
    // sprite has come back.
    if (effects.empty()) return nullptr;

    std::vector<Action*> steps{Act::delay(delay)};
    for (const AttackEffectInfo_t& effect : effects) steps.push_back(UnitResource::createAnimate(effect));
    steps.push_back(Act::removeSelf());

    Sprite* const sprite = Sprite::create();
    sprite->runAction(Act::sequence(steps));
    return sprite;
}

struct HarmDigits {
    const char *strip, *minus;
    Size cell;
};
constexpr HarmDigits heroDigits{"BattleUI/role_harm_num.png", "BattleUI/role_reduce.png", {25, 33}};
constexpr HarmDigits otherDigits{"BattleUI/monster_harm_num.png", "BattleUI/monster_reduce.png", {24, 31}};

} // namespace

void HitEffects::playSound(const std::string& file) {
    if (!file.empty()) AudioResource::shareAudioResource()->playEffect("music/" + file);
}

Sprite* HitEffects::createTrail(const AttackInfo_t& blow, float scale, float delay) {
    Sprite* const trail = createEffect(blow.attackEffects, delay);
    // The last effect's flag decides for the whole trail: with `isScale` set, a scale of 1.5
    // becomes 3.
    if (trail) trail->setScale(blow.attackEffects.back().isScale ? 2 * scale : scale);
    return trail;
}

// The signs are children of the number, so they move, grow and vanish with it; only the fade has
// to be given to each piece by itself.
void HitEffects::underAttackHarmAction(const BattleUnitSprite& victim, Hurt hurt) {
    const HarmDigits& digits = victim.getUnitType() == UnitType::hero ? heroDigits : otherDigits;
    DigitLabel* const number = DigitLabel::create(std::to_string(hurt.amount), digits.strip, digits.cell);
    if (!number) return;

    std::vector<Node*> pieces{number};
    // Signs are laid leftward from the digits, each by its right edge. The minus ends at x = 0; if
    // it is 20 wide, the crit sign ends at x = -20. A sign that could not be made takes no room.
    Point left{0, digits.cell.height / 2};
    for (const char* picture : {digits.minus, hurt.crit ? "BattleUI/crit.png" : nullptr}) {
        Sprite* const sign = picture ? place(number, Sprite::create(picture), left, Anchor::right) : nullptr;
        if (!sign) continue;
        left.x -= sign->getContentSize().width;
        pieces.push_back(sign);
    }
    for (Node* piece : pieces) { // opacity is not inherited
        piece->opacity = 0;
        piece->runAction(Act::sequence({Act::fadeIn(0.2), Act::delay(0.3), Act::fadeOut(0.3)}));
    }

    // One blow often strikes several who stand together, and their numbers must not run into one.
    number->position = victim.getCenterPosition() + Point{sparkBetween(-50, 50), sparkBetween(120, 200)};
    number->setScale(3);
    // These steps last 0.2 + 0.3 + 0.3 = 0.8 seconds, as long as the fades above, so the number
    // removes itself just when it has faded out. Change both together.
    number->runAction(Act::sequence({Act::scaleTo(0.2, 1.2f),
                                     Act::scaleTo(0.3, 1.5f),
                                     Act::moveBy(0.3, {sparkBetween(-100, 100), 100}),
                                     Act::removeSelf()}));
    victim.getWorld().addChild(number, BattleMapUnits::hitEffectZ);
}

void HitEffects::playUnderAttackEffect(const BattleUnitSprite& victim, const AttackInfo_t& blow) {
    // A blow without enemy effects gives no spark, and this test then keeps `back()` off the empty
    // list. The flash below is shown either way.
    if (Sprite* const spark =
            victim.getWorld().addChild(createEffect(blow.enemyEffects), BattleMapUnits::hitEffectZ)) {
        spark->position = victim.getCenterPosition() + blow.enemyEffects.back().offset;
        spark->rotation = sparkBetween(0, 180);
        spark->setScale(sparkBetween(0.5f, 1.5f));
    }

    Sprite* const flash = victim.getWorld().addChild(Sprite::create(), BattleMapUnits::hitEffectZ);
    flash->position = victim.getCenterPosition();
    flash->rotation = sparkBetween(-30, 30);
    flash->runAction(Act::sequence({Act::animate(CRUtils::createAni("flash", 1, 5)), Act::removeSelf()}));
}

bool HitEffects::looksCritical() { return sparkBetween(0, 1) < 0.15f; }

Action* HitEffects::createShudder() {
    // Each round goes 10 left and 10 back, so the body ends where it began, after 0.08 seconds in
    // all.
    return Act::repeat(Act::sequence({Act::moveBy(0.02, {-10, 0}), Act::moveBy(0.02, {10, 0})}), 2);
}

Action* HitEffects::createDeathBlink() {
    Action* const flicker = Act::sequence({Act::fadeTo(0.1, 128), Act::fadeTo(0.1, 255)});
    // Two rounds of 0.2 seconds and a last fade of 0.1 make half a second. It ends at opacity 128,
    // so a body that is to be used again needs its opacity set back.
    return Act::sequence({Act::repeat(flicker, 2), Act::fadeTo(0.1, 128)});
}

void HitEffects::addDebugRect(Node& parent, Rect rect, Point parentPlace, Color color) {
    // A child's position counts from its parent: a rectangle at x = 500 under a parent at 450 is
    // put at 50. The parent's scale is not reckoned in.
    parent.addChild(ColorLayer::create(Rgba::of(color, 128), rect.size()))->position =
        rect.origin() - parentPlace;
}

void AttackedEffectEngine::startWork(BattleUnitSprite& victim,
                                     const AttackInfo_t& blow,
                                     int ticks,
                                     i64 hurt) {
    // The test also guards the constructor, which divides by `ticks`, and lets the countdown meet
    // zero exactly.
    if (ticks > 0) victim.addChild(new AttackedEffectEngine(victim, blow, ticks, hurt));
}

// The division drops the remainder: 100 over 3 ticks shows 33 three times, and a hurt smaller than
// `ticks` shows zeros. The blow is kept by reference, so it must outlast the last tick.
AttackedEffectEngine::AttackedEffectEngine(const BattleUnitSprite& victim,
                                           const AttackInfo_t& blow,
                                           int ticks,
                                           i64 hurt)
    : victim(victim), blow(blow), share(hurt / ticks), ticksLeft(ticks) {
    schedule(this, &AttackedEffectEngine::scheduleUpdate, every(1 / 17.5));
}

void AttackedEffectEngine::scheduleUpdate() {
    HitEffects::underAttackHarmAction(victim, {share});
    HitEffects::playUnderAttackEffect(victim, blow);
    // Leaving the parent comes last, so that no member is touched afterwards.
    if (--ticksLeft == 0) removeFromParent();
}
