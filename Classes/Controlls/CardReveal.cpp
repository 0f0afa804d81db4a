/*
 * Plays the entrance of a card over a backdrop button that fills the screen. The constructor
 * builds everything and disables the backdrop; the animation's last step enables it again through
 * onCardEffectFinished. A touch then reaches onCardClicked, which tells the caller and removes the
 * layer.
 */
#include "Controlls/CardReveal.h"

#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzButton.h"
#include "Controlls/TouchLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/particles.h"

CardReveal* CardReveal::create(std::uint32_t cardId, Callback<Node*> touched, int level, int skillLevel) {
    return new CardReveal(cardId, touched, level, skillLevel);
}

CardReveal::CardReveal(std::uint32_t cardId, Callback<Node*> touched, int level, int skillLevel)
    : touched(touched) {
    constexpr int priority = -101;
    setTouchPriority(priority + 1); // the backdrop lets touches pass while it is disabled
    setTouchEnabled(true);

    const std::string picture = "CCBLoginResource/bg2.png";
    backdrop = addChild(QzButton::createWithFileAndPriority(picture, picture, picture, priority), 0, 1);
    coverScreen(backdrop);
    backdrop->name = KeyNames::goOn;
    backdrop->onTouchEnd = {this, &CardReveal::onCardClicked};
    addChild(ParticleSystem::create("effect/card_flower.plist"), 100);

    Node* const card = place(this,
                             CommonUtility::createFollowerCardIcon(cardId, level, skillLevel, false),
                             getContentSize().centre());
    // This return comes before the backdrop is disabled, so without a card a touch can still close
    // the layer.
    if (!card) {
        logLine("CardReveal: item %u has no card", cardId);
        return;
    }
    backdrop->setEnable(false);
    showItemName(addOutlinedLabel(this, "", 32, getContentSize().at(Anchor::top) - Point{0, 42}), cardId);
    card->tag = 2;
    card->rotation = 180;
    card->setScale(0.5f);
    // From 180 degrees, a turn by -540 ends at -360, which is upright. The scale goes from 0.5
    // past its goal to 1.3 and settles at 1, half a second in all.
    card->runAction(Act::sequence({Act::together({Act::rotateBy(0.3, -540), Act::scaleTo(0.3, 1.3f)}),
                                   Act::scaleTo(0.2, 1),
                                   Act::call(this, &CardReveal::onCardEffectFinished)}));
}

void CardReveal::onCardEffectFinished() {
    backdrop->setEnable(true);
    addOutlinedLabel(
        this, LocalLanguage::getLocalString("click_screen_continue"), 22, {getContentSize().width / 2, 42});
}

void CardReveal::onCardClicked(Node* button) {
    touched(button);
    // Comes last, since the layer may be gone once its parent lets go of it.
    removeFromParent();
}
