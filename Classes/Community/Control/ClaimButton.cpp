/*
 * A button whose look and answer to a tap follow from one state. setState() changes picture,
 * touch, opacity, caption and ornament together, and touchEnd() and shownText() read the state it
 * has left. A tap goes on to the owner's callback while the reward is claimable; before and after
 * that it brings a tip.
 */
#include "Community/Control/ClaimButton.h"

#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/ParticleResource.h"
#include "Utility/LocalLanguage.h"
#include "engine/layout.h"

using LocalLanguage::getLocalString;

// Runs while the program's statics are set up, so that a layout can name this kind.
static const bool claimButtonIsAKind = Layouts::addKind("ClaimButton", [](LayoutProperties& from) {
    auto* const button = new ClaimButton;
    if (std::string text; from.readText("text", text)) button->setLbl(text);
    if (Size size; from.read("size", size)) button->stretchTo(size);
    return button;
});

ClaimButton::ClaimButton() {
    isHarmless = true; // the rows of a list move up, and he claims on
    setState(ClaimState::notYet);
    setLbl(getLocalString("word_gain"), Fonts::bold, 20);
}

ClaimButton* ClaimButton::create(int priority, Callback<Node*> onClaim) {
    auto* const button = new ClaimButton;
    button->setTouchPriority(priority);
    button->onTouchEnd = std::move(onClaim);
    return button;
}

void ClaimButton::setState(ClaimState newState, const std::string& tipWhileNotYet) {
    state = newState;
    // A call without a tip clears the one before, and the general text is shown again.
    tip = tipWhileNotYet;
    const bool stamped = state == ClaimState::claimed || state == ClaimState::expired;

    if (state == ClaimState::claimable)
        setButtonBgImage("public/public_btn_red.png", "public/public_btn_red_light.png");
    else
        setButtonBgImage(
            "public/public_btn_gray.png", "public/public_btn_gray.png", "public/public_btn_gray.png");
    setEnable(state != ClaimState::expired);
    opacity = stamped ? 0 : 255;
    // There is no caption yet when the constructor sets the first state.
    if (Label* caption = getLbl()) caption->visible = !stamped;

    // The old ornament goes first, so repeated calls never pile up flames or stamps.
    if (ornament) ornament->detach();
    ornament = nullptr;
    if (stamped) {
        ornament = addImage(state == ClaimState::claimed ? "Bonus/have_get.png" : "Bonus/have_expire.png", 1);
        // shownText() goes by the state, which therefore has to be set by now.
        if (ornament) addLabel(ornament, shownText(), 22, ornament->getContentSize().centre())->rotation = -6;
    } else if (state == ClaimState::claimable) {
        // The flame's frame is fixed here, 4 inside each edge: a button of 120 by 50 gives 112 by
        // 42.
        const Size size = getContentSize();
        ornament = ParticleResource::createFireEffect(this, {4, 4, size.width - 8, size.height - 8}, 0.5f);
    }
}

void ClaimButton::touchEnd() {
    if (state == ClaimState::claimable) return QzButton::touchEnd();
    click();
    QzTopLayer::getInstance()->ShowTip(state == ClaimState::claimed ? getLocalString("str_reward_got")
                                       : tip.empty()                ? getLocalString("claim_not_yet")
                                                                    : tip);
}

std::string ClaimButton::shownText() const {
    if (state == ClaimState::claimed) return getLocalString("claim_claimed");
    return state == ClaimState::expired ? getLocalString("claim_expired") : QzButton::shownText();
}
