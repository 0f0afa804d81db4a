// Whenever the hero's fight points change, counts from the old to the new ones, drops the difference beside
// them, and goes after a second at rest. The town puts it on the top overlay.
#pragma once

#include "engine/label.h"
#include "engine/notifications.h"

class FightPoiControl : public Node {
public:
    static FightPoiControl* create() { return new FightPoiControl; }

private:
    FightPoiControl();

    void onAttributesChanged();
    void tell();
    void showCounter();
    void showFightPointAdd(std::int64_t delta);
    void tick();
    void hide();

    int points; // the hero's, at the last change
    double shown;
    double step = 0;
    Weak<DigitLabel> counter, lastGain;

    Observer changes{"ATTRBITECHANGE_NOTE", this, &FightPoiControl::onAttributesChanged};
    Observer dressing{"WEAR_EQUIPMENT_NOTE", this, &FightPoiControl::onAttributesChanged};
};
