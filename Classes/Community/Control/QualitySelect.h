// Asks which qualities a deed is meant for: four tick boxes from green to orange, which are remembered. What
// it is for says a class of its own:
//
//     class SellByQuality : public LayoutPanel<SellByQuality, QualitySelect> {
//         void loadLayer() override { ask({.title = ..., .settingsKey = "Sold%d", .noneTextKey = ...}); }
//         bool onChosen(std::uint32_t mask) override;
//     };
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Controlls/QzToggleButton.h"
#include "engine/control_button.h"
#include "engine/label.h"

class QualitySelect : public LayoutPanel<QualitySelect, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/QualitySelect.ccbi";

protected:
    struct Question {
        std::string title, hint;
        std::string settingsKey; // with the box's number, from 0
        std::string noneTextKey; // the tip when none is ticked
    };
    void ask(Question asked);

    virtual bool onChosen(std::uint32_t mask) = 0; // bit 0 is green, which is quality 2; false: it stays open

private:
    CCB_NODES(Label, LblTitle, LblHint)
    CCB_NODES(QzToggleButton, Green, Blue, Purple, Orange) // their tags are their numbers
    CCB_NODES(ControlButton, BtnOk)
    CCB_SELECTORS(onCheckBoxClick, onOk)
    CCB_SELECTOR_AS("onCancel", removeFromParent)

    std::array<QzToggleButton*, 4> boxes() const { return {Green, Blue, Purple, Orange}; }
    std::uint32_t tickedMask() const;
    void onCheckBoxClick();
    void setOkBtn();
    void onShowTip();
    void onOk();

    Question question;
};
