// The controls of every battle: the arrows under the left thumb; attack, roll and skills under the right one;
// the switch for auto-fight. It knows no rules, and only tells its delegate what was pressed.
#pragma once

#include "BattleScene/BattleConfig.h"
#include "BattleScene/UnitKinds.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzScaleButton.h"
#include "Controlls/QzToggleButton.h"
#include "Tutorial/BattleTutorial.h"

class BattleOperateDelegate {
public:
    virtual void directMoveOutside() {} // the finger has slid off the arrows
    virtual void directTouchEnd() {}    // or has left them
    virtual void onAttackTouchBegan() {}
    virtual void onAttackTouchEnded() {}
    virtual void onRollTouchBegan(QzRollButton*) {}
    virtual void onSkillTouchBegan(QzRollButton*) {} // its tag is the slot, 0 to 3
    virtual void onAutoFightTouchBegan(QzToggleButton*) {}
    virtual void onComboSkillBegan(QzRollButton*) {}

protected:
    virtual ~BattleOperateDelegate() = default;
};

// Gives a pad the shade that sweeps over it while it cools down.
void addCoolDown(QzScaleButton* pad, float seconds);

// Writes on its rim which key presses it, where there is a keyboard.
void showKey(Node* pad);

class BattleUILayer : public LayoutPanel<BattleUILayer, Layer> {
public:
    static constexpr auto layoutFile = "BattleUI/Hud.ccbi";

    // A slot whose skill the tables lack gets no pad.
    static BattleUILayer* create(BattleOperateDelegate* delegate, const SkillCodes& skills);

    enum class Direction { none, backward, forward };
    Direction getHeldDirection() const { return held; }
    Direction arrowUnder(const Touch& touch) const;

    QzToggleButton* getAutoFightButton() const { return BtnAutoFight; }
    BattleTutorial::Buttons getTutorialButtons() const;

    void showRage(int rage); // greys the skills that cost more
    void showSkillUsed(int slot);

    // Stops the battle to announce the skill of the highest slot, unless the player has been told of it.
    void addNewSkillTip();
    void removeTip();

    // The combo skill, which fills the screen. No mission gives the hero its pad.
    void addFullScreenSkill(SkillCode code);
    bool addComboTip() const;
    void ShowComboSkill(bool ready);
    void beginComboSkill(); // meanwhile nothing can be pressed
    void endComboSkill();

    void touchesBegan(std::span<const Touch> touches) override;
    void touchesMoved(std::span<const Touch> touches) override;
    void touchesEnded(std::span<const Touch> touches) override;
    void touchesCancelled(std::span<const Touch> touches) override { touchesEnded(touches); }

private:
    CCB_NODES(Node, Arrows)
    CCB_NODES(Sprite, PadLeft, PadRight)
    CCB_NODES(QzBattleButton, PadAttack)
    CCB_NODES(QzRollButton, PadRoll)
    CCB_NUMBERED(QzRollButton, PadSkill, 1, 4)
    CCB_NODES(QzToggleButton, BtnAutoFight)
    CCB_SELECTORS(onAutoFightTouchBegan)

    struct SkillPad {
        QzRollButton* button;
        SkillCode code;
    };

    void loadLayer() override;
    void addSkills(const SkillCodes& codes);

    void steer(Direction direction, std::optional<int> finger);

    void onAttackTouchBegan();
    void onAttackTouchEnded();
    void onRollTouchBegan();
    void onSkillTouchBegan(Node* pad);
    void onAutoFightTouchBegan();
    void onComboSkillBegan();
    void onAssistControlTouch();

    void lockPads(bool locked);

    Weak<BattleOperateDelegate> delegate;
    std::vector<SkillPad> skillPads; // by slot, without the empty ones

    Direction held = Direction::none;
    std::optional<int> steeringFinger;

    Weak<Node> skillHint, skillPointer;

    SkillPad comboPad{};
    Label* comboUses = nullptr;
    int comboUseCount = 0;
    bool comboReady = false, comboLock = false;
};
