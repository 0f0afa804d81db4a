/*
 * Turns what is on the screen into touches of two thumbs. Each glance measures the way to the
 * nearest foe and from it lets either the left thumb walk or the right one strike. The thumbs
 * remember their pads between glances, so a pad stays pressed until another glance or letGo
 * changes it.
 */
#include "tools/traveller/PadFighter.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/TrapSprite.h"
#include "BattleScene/UnitContainer.h"
#include "Controlls/QzScaleButton.h"
#include "UserData.h"
#include "host/Driver.h"
#include "tools/traveller/Sight.h"

std::optional<float> PadFighter::wayToNearestFoe(const BattleMapUnits& world) {
    std::optional<float> nearest;
    const auto consider = [&](const BattleUnitSprite& unit) {
        const float way = unit.getCenterPosition().x - world.getHero()->getCenterPosition().x;
        if (unit.isAlive() && unit.isOnScreen() && (!nearest || std::abs(way) < std::abs(*nearest)))
            nearest = way;
    };
    for (const AiUnitSprite* foe : world.monsters().all())
        if (!foe->hasLeftTheField()) consider(*foe);
    for (const TrapSprite* trap : world.traps().getTrapSpriteVec())
        if (trap->canBeBroken()) consider(*trap);
    return nearest;
}

void PadFighter::glance(const BattleMapUnits& world, Node& hud) {
    constexpr float armsLength = 120, underfoot = 15;
    constexpr double nearlyTooLate = 0.25;

    const HeroSprite& hero = *world.getHero();
    if (!isClumsy && hero.getHpShare() < nearlyTooLate && UserData::sharedInstance()->medicineCount > 0)
        tapIfReady(driver, Sight::named<QzScaleButton>("PadMedicine", &hud));

    // Without a foe the way is 240, beyond arm's length and positive, so he walks to the right.
    const float way = wayToNearestFoe(world).value_or(2 * armsLength); // else onward
    // A flipped hero faces left. Within 15 a foe counts as neither before nor behind him, or he
    // might keep turning about over it.
    const bool isBehindHim = std::abs(way) > underfoot && (way < 0) != hero.isFlipX();
    if (std::abs(way) > armsLength || isBehindHim || world.getisStop()) {
        hold(right, nullptr);
        return hold(left, Sight::named(way < 0 ? "PadLeft" : "PadRight", &hud));
    }

    hold(left, nullptr);
    // The highest skill goes first, and one tap ends the search for this glance.
    for (const char* skill : {"PadSkill4", "PadSkill3", "PadSkill2", "PadSkill1"})
        if (!isClumsy && tapIfReady(driver, Sight::named<QzScaleButton>(skill, &hud))) break;
    hold(right, Sight::named("PadAttack", &hud));
}

void PadFighter::letGo() {
    hold(left, nullptr);
    hold(right, nullptr);
}

void PadFighter::hold(Thumb& thumb, const Node* pad) {
    // Stores the new pad and compares the old one in one step; an unchanged pad sends no touch.
    // Otherwise the finger is lifted before it presses elsewhere.
    if (std::exchange(thumb.pad, pad) == pad) return;
    driver.release(thumb.finger);
    if (pad) driver.press(thumb.finger, pad->getWorldBox().centre());
}

// Those of the fight take the touch even while they rest.
bool PadFighter::tapIfReady(Driver& driver, const QzScaleButton* pad) {
    return pad && pad->getEnable() && !pad->isCooling() && driver.tap(pad->getWorldBox().centre());
}
