// What a mission adds to the controls: pause and medicine, the stage with the stars that the hero holds, the
// clock, the temple's wave, and the count of a task's kills. It only shows what it is told.
#pragma once

#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzScaleButton.h"

class MissionHud : public LayoutPanel<MissionHud, Layer> {
public:
    static constexpr auto layoutFile = "BattleUI/MissionHud.ccbi";

    Callback<> pausePressed, medicinePressed;

    QzScaleButton* getPauseBt() const { return BtnPause; }
    QzScaleButton* getMedicineButton() const { return PadMedicine; }

    void setMedNum(int count);
    void urgeMedicine(bool urgent); // a light runs round its pad

    void showStage(int number, int of); // the block is hidden until then
    bool showsStage() const { return StageBlock->visible; }
    void showStars(int count);
    void showWave(int number);
    void showKills(const std::string& monster, int count, int goal);
    void showTime(int secondsLeft); // the last ten also flash up in the middle

private:
    CCB_NODES(QzScaleButton, BtnPause, PadMedicine)
    CCB_NODES(Sprite, StageBlock, ClockPlate, Hurry)
    CCB_NODES(ColorLabelTTF, LblStage)
    CCB_NUMBERED(Sprite, Star, 1, 3)
    CCB_NODES(Label, LblMedicines, LblWave, LblKills, LblClock)
    CCB_SELECTORS(onPause, onMedicine)

    void loadLayer() override;
    void onPause() { pausePressed(); }
    void onMedicine() { medicinePressed(); }

    Weak<Node> medicineLight;
};
