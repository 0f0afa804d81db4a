// Guides the first battle: a page about the controls, then the hand on moving, on attacking and, once the
// first foes are beaten, on a skill. The battle stops itself, adds this to its HUD, and hears from it through
// "BATTLE_STOP_NOTE" and "BATTLE_CHECK_GO_FORWARD_TIP".
#pragma once

#include "Controlls/TouchLayer.h"
#include "engine/notifications.h"

class AssistantControl;
class ControlTipsEx;

class BattleTutorial : public TouchLayer {
public:
    // The HUD's buttons. All but the first are hidden until their turn.
    struct Buttons {
        Weak<Node> move, attack;
        std::vector<Weak<Node>> skills; // the one to point at first; the avoid button too
    };

    static BattleTutorial* create(Buttons buttons) { return new BattleTutorial(std::move(buttons)); }

    void showSkillBtns(bool shown);
    bool touchBegan(const Touch&) override;

private:
    enum class Stage { intro, move, attack, fight, advice, skill, done };

    explicit BattleTutorial(Buttons buttons);

    void onIntro(Node* page);
    void onMove();
    void onAttack();
    void onAvoid();
    void onStageEnd(const int* index);
    void onSkill();

    bool advanceFrom(Stage expected);
    void pointAtSkill();
    void stepBack();

    const Buttons buttons;
    ControlTipsEx* tip = nullptr;
    Weak<AssistantControl> assistant;
    Stage stage = Stage::intro;
    bool firstFoesBeaten = false;

    Observer moved{"NOTE_RIGHT_BTN", this, &BattleTutorial::onMove};
    Observer attacked{"NOTE_ATTACK_BTN", this, &BattleTutorial::onAttack};
    Observer avoided{"NOTE_AVIOD_BTN", this, &BattleTutorial::onAvoid};
    Observer usedSkill{"NOTE_SKILL_BTN", this, &BattleTutorial::onSkill};
    Observer stageEnded{"BATTLE_STAGE_END_NOTE", this, &BattleTutorial::onStageEnd};
};
