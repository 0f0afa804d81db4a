/*
 * Shows four tick boxes whose state lives in the settings, and passes the ticked ones on as a
 * mask. A derived class calls ask first, which fills the boxes; from then on the boxes themselves
 * are the state, and the OK button follows them.
 */
#include "Community/Control/QualitySelect.h"

#include "Controlls/ButtonLooks.h"
#include "Controlls/QzTopLayer.h"
#include "Utility/Bits.h"
#include "Utility/FormatText.h"
#include "engine/settings.h"

void QualitySelect::ask(Question asked) {
    // Boxes 0 and 1, green and blue, start ticked if nothing was saved.
    constexpr int tickedAtFirst = 2;
    // Must come first, since the keys below are made from it: "Sold%d" and box 3 give "Sold3".
    question = std::move(asked);
    touch(-60, -61);
    LblTitle->text = question.title;
    LblHint->text = question.hint;
    for (QzToggleButton* box : boxes()) {
        box->setselect(
            Settings::getBool(formatText(question.settingsKey, box->tag), box->tag < tickedAtFirst));
        box->setTouchRect({20, 18, 190, 50}); // with its words
    }
    setOkBtn();
}

std::uint32_t QualitySelect::tickedMask() const {
    // Green and purple, boxes 0 and 2, give 1 + 4 = 5.
    std::uint32_t mask = 0;
    for (const QzToggleButton* box : boxes())
        if (box->getTurnOn()) setBit(mask, box->tag);
    return mask;
}

void QualitySelect::onCheckBoxClick() {
    // Saved at each tap and not on OK, so cancelling keeps the new ticks.
    for (const QzToggleButton* box : boxes())
        Settings::setBool(formatText(question.settingsKey, box->tag), box->getTurnOn());
    setOkBtn();
}

void QualitySelect::setOkBtn() {
    CommonUtility::setButtonEnableState(
        BtnOk, tickedMask() != 0, "public/public_btn_gray.png", 22, {this, &QualitySelect::onShowTip});
}

void QualitySelect::onShowTip() { showLocalTip(question.noneTextKey); }

void QualitySelect::onOk() {
    // The deed may be refused by the derived class, and then the ticks stay in view for another
    // try.
    if (onChosen(tickedMask())) removeFromParent();
}
