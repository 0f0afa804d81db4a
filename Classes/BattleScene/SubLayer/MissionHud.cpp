/*
 * Writes the values it is handed into the labels and sprites of the layout. It keeps no count or
 * clock, so the caller has to call again at every change; only the medicine's light is remembered
 * between calls.
 */
#include "BattleScene/SubLayer/MissionHud.h"

#include "BattleScene/SubLayer/BattleUILayer.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LocalLanguage::formatLocalString;

void MissionHud::loadLayer() {
    PadMedicine->setImage("BattleUI/ui_medicine.png");
    addCoolDown(PadMedicine, 10);
    showKey(PadMedicine);
}

void MissionHud::setMedNum(int count) {
    LblMedicines->text = std::to_string(count);
    if (auto* const gourd = PadMedicine->getChildByTag<Sprite>(QzBaseButton::imageTag))
        gourd->grey = count <= 0;
}

void MissionHud::urgeMedicine(bool urgent) {
    // Safe to repeat with the same value: a light that is already there is not doubled.
    if (urgent && !medicineLight) {
        medicineLight =
            place(PadMedicine,
                  EffectResource::spriteWithEffect({.id = 35, .loop = true, .removeWhenDone = false}),
                  PadMedicine->getContentSize().centre());
    } else if (!urgent && medicineLight) {
        medicineLight->removeFromParent();
    }
}

void MissionHud::showStage(int number, int of) {
    StageBlock->visible = true;
    LblStage->setText(formatLocalString("str_battle_process", number, of));
}

void MissionHud::showStars(int count) {
    // The stars are numbered from 1, so a count of 2 shows the first two and 0 shows none.
    for (int star = 1; star <= Star.size(); ++star) Star[star]->visible = star <= count;
}

void MissionHud::showWave(int number) { LblWave->text = formatLocalString("txt_d_wave", number); }

void MissionHud::showKills(const std::string& monster, int count, int goal) {
    // Kills beyond the goal are not shown: 12 of 10 reads 10/10.
    LblKills->text = formatText("%s  %d/%d", monster, std::min(count, goal), goal);
    if (count >= goal) LblKills->color = {150, 255, 0};
}

void MissionHud::showTime(int secondsLeft) {
    ClockPlate->visible = true;
    // 125 seconds read 02:05.
    LblClock->text = formatText("%02d:%02d", secondsLeft / 60 % 60, secondsLeft % 60);

    Hurry->visible = secondsLeft >= 1 && secondsLeft <= 10;
    if (!Hurry->visible) return;

    auto* const number =
        DigitLabel::create(std::to_string(secondsLeft), "BattleUI/game_end_num.png", {124, 196});
    if (!place(this, number, Hurry->position - Point{0, 100})) return;
    number->setScale(1.4f);
    // Shrinking and resting take one second together, so with a call every second each number
    // makes way for the next.
    number->runAction(Act::sequence({Act::scaleTo(0.3, 0.7f), Act::delay(0.7), Act::removeSelf()}));
}
