/*
 * Turns touches into a held direction and into calls on the delegate, and paints the state of the
 * battle back onto the pads. The arrows are hit-tested by the layer itself, and each change to
 * them goes through steer; the pads carry callbacks of their own, bound in loadLayer, addSkills
 * and addFullScreenSkill. skillPads is filled by addSkills, and the rage display, the cooldown
 * sweep, the tips and the locking all work from it. beginComboSkill sets comboLock, which shuts
 * off the arrows and the rage display, so it has to be paired with endComboSkill.
 */
#include "BattleScene/SubLayer/BattleUILayer.h"

#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SkillConf.h"
#include "Tutorial/Controls/AssistantControl.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/device.h"
#include "engine/settings.h"
#include "engine/touches.h"

using LocalLanguage::getLocalString;

namespace {

constexpr int comboGlowTag = 25;

std::string padIconOf(u32 skillId) { return formatText("skillicon/skillicon_%d.png", skillId); }

// Enabling a pad and greying its picture are separate matters, so both are done here to keep them
// in step. A pad without a picture is merely enabled or disabled.
void enablePad(QzRollButton* pad, bool enabled) {
    pad->setEnable(enabled);
    if (auto* const icon = pad->getChildByTag<Sprite>(QzBaseButton::imageTag)) icon->grey = !enabled;
}

// Not for the medicine's pad: who has tapped a page away in haste would pay for it with two stars.
void readyPad(Node* pad) {
    showKey(pad);
    pad->takesEachPress = true;
    pad->setTouchEnabled(true); // an arrow too, though it leaves its touches to the layer
}

} // namespace

void addCoolDown(QzScaleButton* pad, float seconds) {
    if (Sprite* const shade = pad->addImage("BattleUI/skill_cd.png", -4, QzBaseButton::coolDownImageTag))
        shade->visible = false; // only the sweep that is made of it shows
    pad->setCD(seconds);
}

void showKey(Node* pad) {
    constexpr int aboveCoolDown = 8;
    const std::string key = Device::keyOf(pad->name);
    // No key, no label: this is the case where the device names none for the pad.
    if (key.empty()) return;
    addOutlinedLabel(pad, key, 18, pad->getContentSize().at({0.18f, 0.82f}), Colors::title)
        ->setZOrder(aboveCoolDown);
}

// The skills are added only after the panel exists, since addSkills works on the pads of its
// layout. Returns null if the panel cannot be made.
BattleUILayer* BattleUILayer::create(BattleOperateDelegate* delegate, const SkillCodes& skills) {
    BattleUILayer* const hud = LayoutPanel::create();
    if (!hud) return nullptr;
    hud->delegate = delegate;
    hud->addSkills(skills);
    return hud;
}

void BattleUILayer::loadLayer() {
    setTouchMode(TouchMode::multiTouch);
    setTouchPriority(-10);
    setTouchEnabled(true);

    if (Size{Global::_screen_width, Global::_screen_height} == Size{1136, 640}) Arrows->position.x = 20;

    PadAttack->onTouchBegin = {this, &BattleUILayer::onAttackTouchBegan};
    PadAttack->onTouchEnd = {this, &BattleUILayer::onAttackTouchEnded};

    const Size roll = PadRoll->getContentSize();
    // Widens the touch area by 10 on every side: the origin moves out by 10, and the size grows by
    // 20 to cover both edges.
    PadRoll->setTouchRect({-10, -10, roll.width + 20, roll.height + 20});
    PadRoll->onTouchBegin = {this, &BattleUILayer::onRollTouchBegan};
    addCoolDown(PadRoll, 0.5f);

    // The element type is spelled out because these are pointers to different classes, from which
    // no common type would be deduced.
    for (Node* pad : std::initializer_list<Node*>{PadLeft, PadRight, PadAttack, PadRoll}) readyPad(pad);
}

void BattleUILayer::addSkills(const SkillCodes& codes) {
    for (int slot = 0; slot < PadSkill.size(); ++slot) {
        // Slots count from 0 in the codes but from 1 in the layout, so slot 0 goes to PadSkill[1].
        QzRollButton* const pad = PadSkill[slot + 1];
        const SkillCode code = codes[slot];
        const SkillLevelBase_t* const row = code.row();
        if (!row) {
            // The pad leaves the screen and never enters skillPads. Positions in that vector may
            // therefore differ from slots: with slot 1 empty, slot 2 lies at index 1.
            pad->removeFromParent();
            continue;
        }
        pad->setImage(padIconOf(code.id()));
        pad->onTouchBegin = {this, &BattleUILayer::onSkillTouchBegan};
        addCoolDown(pad, row->cdTime);
        readyPad(pad);
        skillPads.push_back({pad, code});
    }
}

BattleTutorial::Buttons BattleUILayer::getTutorialButtons() const {
    // Only the right arrow is offered for moving. The roll pad comes last among the skills, behind
    // however many the hero has.
    BattleTutorial::Buttons buttons{.move = {PadRight}, .attack = {PadAttack}};
    for (const SkillPad& pad : skillPads) buttons.skills.emplace_back(pad.button);
    buttons.skills.emplace_back(PadRoll);
    return buttons;
}

// The arrows. They follow one finger: the last to press them, or one that slides onto them while they are
// free.

BattleUILayer::Direction BattleUILayer::arrowUnder(const Touch& touch) const {
    // Answering none while locked or hidden also covers touchesMoved, which does not test the lock
    // itself.
    if (comboLock || !isShown()) return Direction::none;
    if (PadLeft->getWorldBox().contains(touch.location)) return Direction::backward;
    return PadRight->getWorldBox().contains(touch.location) ? Direction::forward : Direction::none;
}

void BattleUILayer::touchesBegan(std::span<const Touch> touches) {
    if (comboLock) return;
    // Every new touch on an arrow takes over the steering, so if two land together the later one
    // in the span wins.
    for (const Touch& touch : touches)
        if (const Direction arrow = arrowUnder(touch); arrow != Direction::none) steer(arrow, touch.finger);
    post("NOTE_RIGHT_BTN");
}

void BattleUILayer::touchesMoved(std::span<const Touch> touches) {
    for (const Touch& touch : touches) {
        // While no finger steers, value_or yields the touch's own finger and the test passes, so
        // any finger may slide onto an arrow. Once finger 3 steers, a move of finger 5 is skipped.
        if (steeringFinger.value_or(touch.finger) != touch.finger) continue;

        if (const Direction arrow = arrowUnder(touch); arrow != Direction::none) {
            steer(arrow, touch.finger);
        } else if (steeringFinger) {
            // The finger is let go as well as the direction. It may slide back on, but so may
            // another, and lifting it outside no longer counts as directTouchEnd.
            steer(Direction::none, {});
            if (delegate) delegate->directMoveOutside();
        }
    }
}

void BattleUILayer::touchesEnded(std::span<const Touch> touches) {
    for (const Touch& touch : touches) {
        // With no steering finger the two are unequal, so a touch that slid off earlier, or never
        // steered, ends without a call.
        if (touch.finger != steeringFinger) continue;
        steer(Direction::none, {});
        if (delegate) delegate->directTouchEnd();
    }
}

void BattleUILayer::steer(Direction direction, std::optional<int> finger) {
    // The finger is stored before the early return: a second finger may press the arrow that is
    // already held, and must then become the one whose lifting counts.
    steeringFinger = finger;
    if (std::exchange(held, direction) == direction) return;

    const auto press = [](Node* arrow, bool pressed) {
        // A quick change from one arrow to the other would otherwise leave two scalings running on
        // the same arrow.
        arrow->stopAllActions();
        arrow->runAction(Act::scaleTo(0.05, pressed ? 1.1f : 1));
    };
    press(PadLeft, held == Direction::backward);
    press(PadRight, held == Direction::forward);
}

// The pads. The notes are for the tutorial.

void BattleUILayer::onAttackTouchBegan() {
    if (delegate) delegate->onAttackTouchBegan();
    post("NOTE_ATTACK_BTN");
}

void BattleUILayer::onAttackTouchEnded() {
    if (delegate) delegate->onAttackTouchEnded();
}

void BattleUILayer::onRollTouchBegan() {
    post("NOTE_AVIOD_BTN");
    if (delegate) delegate->onRollTouchBegan(PadRoll);
}

void BattleUILayer::onSkillTouchBegan(Node* pad) {
    // The tip goes first, so that the note which lets the battle run on is posted before the
    // delegate hears of the skill.
    removeTip();
    post("NOTE_SKILL_BTN");
    if (delegate) delegate->onSkillTouchBegan(static_cast<QzRollButton*>(pad));
}

void BattleUILayer::onAutoFightTouchBegan() {
    constexpr u32 opensAtLevel = 10;
    const UserData& user = *UserData::sharedInstance();
    // Either level 10 or any VIP level opens auto-fight. Otherwise the switch is turned to its
    // opposite state, a tip explains why, and the delegate hears nothing.
    if (user.hero->getLV() < opensAtLevel && user.getVipLevel() == 0) {
        BtnAutoFight->setselect(!BtnAutoFight->getTurnOn());
        return showLocalTip("str_auto_fight_info");
    }
    if (delegate) delegate->onAutoFightTouchBegan(BtnAutoFight);
}

void BattleUILayer::showRage(int rage) {
    // Without this, a change of rage during the combo skill would enable the pads that lockPads
    // has just disabled.
    if (comboLock) return;
    const auto show = [rage](const SkillPad& pad) {
        if (const SkillLevelBase_t* const row = pad.code.row())
            enablePad(pad.button, i64(rage) >= row->costEnergy);
    };
    std::ranges::for_each(skillPads, show);
    if (comboPad.button) show(comboPad);
    PadRoll->setEnabled(true);
}

void BattleUILayer::showSkillUsed(int slot) {
    // Compares the tag, not the index, because skillPads skips empty slots.
    for (const SkillPad& pad : skillPads)
        if (pad.button->tag == slot) pad.button->showProgressSprite();
}

// A new skill

void BattleUILayer::addNewSkillTip() {
    if (skillPads.empty()) return;
    const SkillPad& newest = skillPads.back();
    const SkillConf_t* const skill = GameData::getSkillConf(newest.code.id());
    const std::string key = UserData::sharedInstance()->settingsKey("skill");
    const i32 toldOf = Settings::getInt(key);
    // The setting holds the ID of the last skill recorded, so the same one is not announced twice.
    // A skill without a configuration is neither recorded nor shown.
    if (!skill || toldOf == i32(skill->ID)) return;
    Settings::setInt(key, i32(skill->ID));
    Settings::flush();
    // Zero stands for nothing recorded here. With three skills and a zero, the newest is stored
    // silently; with a single skill, or with another ID on record, the tip follows.
    if (toldOf == 0 && skillPads.size() > 1) return; // he knows them all from another device

    ControlTipsEx* const pointer = addChild(ControlTipsEx::create());
    pointer->bindTarget(newest.button, getLocalString("str_new_skill"), {tipLeft});
    skillPointer = pointer;

    AssistantControl* const assistant = addChild(AssistantControl::create());
    assistant->position = fromWorld(Global::_screen_middle);
    assistant->setContent(LocalLanguage::formatLocalString("str_new_skill_tip", skill->name));
    assistant->setDimmed(false);
    assistant->setPrority(Priority::topOverlay);
    assistant->onTouch = {this, &BattleUILayer::onAssistControlTouch};
    skillHint = assistant;

    // Stops the battle. The matching note with false comes from onAssistControlTouch, which both a
    // touch on the assistant and removeTip reach.
    post("BATTLE_STOP_NOTE", true);
}

void BattleUILayer::onAssistControlTouch() {
    // The weak pointer guards the note: once the hint has gone, later skill presses through
    // removeTip do not post it again. The pointer at the pad stays until removeTip.
    if (!skillHint) return;
    skillHint->removeFromParent();
    post("BATTLE_STOP_NOTE", false);
}

void BattleUILayer::removeTip() {
    onAssistControlTouch();
    if (skillPointer) skillPointer->removeFromParent();
}

// The combo skill

void BattleUILayer::addFullScreenSkill(SkillCode code) {
    constexpr auto picture = "BattleUI/skill-null-auto.png";
    const Point at = {Global::_screen_width - 392, 50};
    QzRollButton* const pad =
        place(this, QzRollButton::createWithFileAndPriority(picture, picture, {}, 11), at);
    // Everything below needs the pad. If it is missing, comboPad stays empty, and the other combo
    // methods test for that.
    if (!pad) return;

    pad->tag = code.number();
    pad->visible = false;
    pad->onTouchBegin = {this, &BattleUILayer::onComboSkillBegan};
    pad->setImage(padIconOf(1900));
    enablePad(pad, false);
    addCoolDown(pad, 30);
    comboPad = {pad, code};

    comboUses = addOutlinedLabel(this, "0/1", 20, at + Point{30, 34}, Colors::white, Anchor::bottomLeft);
    comboUses->visible = false;
}

bool BattleUILayer::addComboTip() const {
    return Settings::getInt(UserData::sharedInstance()->settingsKey("combo_skill")) != 0;
}

void BattleUILayer::onComboSkillBegan() {
    if (delegate) delegate->onComboSkillBegan(comboPad.button);
}

void BattleUILayer::ShowComboSkill(bool ready) {
    QzRollButton* const pad = comboPad.button;
    // Only a change gets through, so repeated calls do not restart the glow. The new state is
    // recorded even when there is no pad.
    if (std::exchange(comboReady, ready) == ready || !pad) return;

    pad->removeChildByTag(comboGlowTag);
    Node* const icon = pad->getChildByTag(QzBaseButton::imageTag);
    if (icon) icon->stopAllActions();
    if (!ready) return;

    enablePad(pad, true);
    if (icon) icon->runAction(Act::forever(Act::rotateBy(5, 180)));
    if (Sprite* const glow = pad->addImage("BattleUI/combo_light.png", -1, comboGlowTag)) {
        // Over 1.6 seconds the glow swells to 2.2 times its size and fades out, then snaps back in
        // 0.01 seconds to start anew.
        glow->runAction(
            Act::forever(Act::sequence({Act::together({Act::scaleTo(1.6, 2.2f), Act::fadeTo(1.6, 0)}),
                                        Act::together({Act::scaleTo(0.01, 1), Act::fadeTo(0.01, 255)})})));
    }
}

void BattleUILayer::beginComboSkill() {
    if (!comboPad.button) return;
    comboUses->text = formatText("%d/%d", ++comboUseCount, 1);
    // Resets comboReady too, so that the next ShowComboSkill(true) counts as a change and lights
    // the pad again.
    ShowComboSkill(false);
    comboPad.button->showProgressSprite();
    // The lock only keeps new touches off the arrows. A direction already held has to be dropped
    // here, or getHeldDirection would go on reporting it.
    steer(Direction::none, {});
    lockPads(true);
}

void BattleUILayer::endComboSkill() { lockPads(false); }

void BattleUILayer::lockPads(bool locked) {
    comboLock = locked;
    PadAttack->setEnable(!locked);
    PadRoll->setEnable(!locked);
    BtnAutoFight->setEnable(!locked);
    // Unlocking enables the skills whatever they cost; the next showRage greys those that are too
    // dear.
    for (const SkillPad& pad : skillPads) enablePad(pad.button, !locked);
    if (comboPad.button) enablePad(comboPad.button, !locked);
}
