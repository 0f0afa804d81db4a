// Comes before the victory panel when the hero has beaten the longest combo on record: his row overtakes that
// of the old holder.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "engine/control_button.h"
#include "engine/label.h"
#include "engine/sprite.h"

class CCBComboRaise : public LayoutPanel<CCBComboRaise, GrayLayer> {
public:
    static constexpr auto layoutFile = "BattleResultNew/ComboRaise.ccbi";

    void setContent(int combo, const std::string& holder, int oldRecord, Callback<> closed);

private:
    CCB_NODES(Label, LblMyName, LblMyCombo, LblYourName, LblYourCombo, Over)
    CCB_NODES(Sprite, MyPortrait, YourPortrait, Light)
    CCB_NODES(ControlButton, BtnClose, BtnShowOff)
    CCB_SELECTORS(onShowOff, onClose)

    void loadLayer() override { touch(-10, -19); }
    void onShowOff() {} // its button is never shown
    void onClose();

    Callback<> closed;
};
