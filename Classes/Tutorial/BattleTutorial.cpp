/*
 * Leads the player through the first battle as a row of stages, each left by one event: the page's
 * button, a notification from the HUD, or a touch. Each handler goes through advanceFrom(), so an
 * event that comes early or twice changes nothing; only onStageEnd() sets the stage directly. The
 * layer takes touches first while the advice is up and steps back behind the HUD when the player
 * has to press a button.
 */
#include "Tutorial/BattleTutorial.h"

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Global.h"
#include "Tutorial/Controls/AssistantControl.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"

using LocalLanguage::getLocalString;

static constexpr int firstToBeTouched = Priority::topOverlay, lastToBeTouched = 200;

BattleTutorial::BattleTutorial(Buttons hudButtons) : buttons(std::move(hudButtons)) {
    setPrority(firstToBeTouched);
    tip = addChild(ControlTipsEx::create());
    if (buttons.attack) buttons.attack->visible = false;
    showSkillBtns(false);

    QzButton* const page =
        place(this, QzButton::create("start/op_intro.png", firstToBeTouched - 1), Global::_screen_middle);
    // Without the page nobody could leave the intro, so it is passed at once.
    if (!page) {
        onIntro(nullptr);
        return;
    }
    page->name = KeyNames::goOn;
    page->onTouchEnd = {this, &BattleTutorial::onIntro};
    page->setLbl(getLocalString("str_click_here"))->color = Colors::green;
    page->setLblPosition(0.5f, 0.1f);
    addLabel(page, getLocalString("tutorial_move"), 30, {205, 100}, Colors::gold);
    addLabel(page, getLocalString("tutorial_strike"), 30, {550, 100}, Colors::gold);
    addLabel(page, Device::keyOf("PadLeft") + "    " + Device::keyOf("PadRight"), 24, {205, 60});
    addLabel(page, Device::keyOf("PadAttack"), 24, {550, 60});
}

void BattleTutorial::showSkillBtns(bool shown) {
    for (Node* button : buttons.skills)
        if (button) button->visible = shown;
}

bool BattleTutorial::touchBegan(const Touch&) {
    // The stage stays at intro here: only the page's button moves it on, while later touches are
    // left to the HUD.
    if (stage == Stage::intro) {
        stepBack();
        return true;
    }
    // In the other stages the touch is not taken and goes on.
    if (!advanceFrom(Stage::advice)) return false;
    stepBack();
    pointAtSkill();
    post("BATTLE_STOP_NOTE", false);
    post("BATTLE_CHECK_GO_FORWARD_TIP", true);
    return true;
}

void BattleTutorial::onIntro(Node* page) {
    // The page goes even if the first foes were beaten meanwhile; the stage is then past the
    // intro, and the advice must not be disturbed.
    if (page) page->removeFromParent();
    if (!advanceFrom(Stage::intro)) return;
    stepBack();
    tip->bindTarget(buttons.move, getLocalString("tip_move"), {.alignment = tipRight, .dx = -15});
    post("BATTLE_CHECK_GO_FORWARD_TIP", false);
}

void BattleTutorial::onMove() {
    if (!advanceFrom(Stage::move)) return;
    if (buttons.attack) buttons.attack->visible = true;
    tip->setArrowVisible(true); // for who has tapped the first page away
    tip->bindTarget(buttons.attack, getLocalString("tip_attack"), {.alignment = tipLeft, .scale = 1.4f});
    post("BATTLE_STOP_NOTE", false);
}

void BattleTutorial::onAttack() {
    if (advanceFrom(Stage::attack)) tip->unbindTarget();
}

void BattleTutorial::onAvoid() {
    if (advanceFrom(Stage::fight)) pointAtSkill();
}

// Whatever the player has done so far, the advice comes now: only its touch lets the battle go on.
void BattleTutorial::onStageEnd(const int* index) {
    // The flag is tested last, so the end of another stage does not set it, and a second end of
    // stage 0 is ignored.
    if (!index || *index != 0 || std::exchange(firstFoesBeaten, true)) return;
    stage = Stage::advice;
    tip->unbindTarget();
    showSkillBtns(true);

    assistant = addChild(AssistantControl::create());
    assistant->position = Global::_screen_middle;
    assistant->setDimmed(false);
    assistant->setContent(getLocalString("assistant_say2"));
    // An earlier step has put the layer behind the HUD; it must come forward again for
    // touchBegan() to get the touch that ends the advice.
    setPrority(firstToBeTouched);
    post("BATTLE_STOP_NOTE", true);
}

void BattleTutorial::onSkill() {
    if (advanceFrom(Stage::skill)) removeFromParent();
}

bool BattleTutorial::advanceFrom(Stage expected) {
    if (stage != expected) return false;
    // Relies on the order of the enumerators: from move the next is attack, then fight.
    stage = Stage(int(stage) + 1);
    return true;
}

void BattleTutorial::pointAtSkill() {
    tip->setArrowVisible(false);
    // With no skill button to point at, the tip stays as it was.
    if (!buttons.skills.empty())
        tip->bindTarget(buttons.skills.front(), getLocalString("tip_skill"), {tipLeft});
}

// Leaves the screen to the HUD.
void BattleTutorial::stepBack() {
    // Held weakly, so it is null before the advice and again once she has gone.
    if (assistant) assistant->removeFromParent();
    setPrority(lastToBeTouched);
}
