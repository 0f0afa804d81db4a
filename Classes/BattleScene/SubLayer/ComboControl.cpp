/*
 * Pops up the number of hits with a shrinking flourish whenever it changes, and hides itself two
 * seconds later.
 */
#include "BattleScene/SubLayer/ComboControl.h"

#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/sprite.h"
#include "engine/timers.h"

ComboControl::ComboControl() {
    visible = false;
    place(this, Sprite::create("BattleUI/combo.png"), {30, -8});
    addOutlinedLabel(
        this, LocalLanguage::getLocalString("str_combo_hits"), 26, {50, -10}, Colors::gold, Anchor::left);

    number = place(this, new DigitLabel, {44, 16}, Anchor::right);
    number->setStrip("BattleUI/attack_count_num.png", {49, 84});
}

void ComboControl::setCombo(int hits) {
    // The number is stored before the test, so repeated frames leave the timer alone. In the
    // sequence 1, 2, 2 only the first 2 shows.
    if (std::exchange(combo, hits) == hits || hits == 1) return;

    visible = true;
    schedule(this, &ComboControl::hide, after(2));

    number->text = std::to_string(hits);
    number->stopAllActions();
    number->setScale(2);
    number->runAction(Act::scaleTo(0.5, 1));
}
