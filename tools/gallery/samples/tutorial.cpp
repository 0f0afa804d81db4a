// The tutorial's hand, assistant and popups, the opening story, and the story dialogue.

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Global.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TutorialConfig.h"
#include "ResourcesManager/UnitResource.h"
#include "Tutorial/BattleTutorial.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/LaunchTutorial.h"
#include "Tutorial/MovieClip.h"
#include "Tutorial/OperateTutorial.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/StartTutorialLayer.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

// Hands the layer back, so a sample can show it and call it in one expression.
static QzTutorialLayer* overlayOn(SampleStage& stage) { return stage.show(QzTutorialLayer::getInstance()); }
static void becomeHero() { UserData::sharedInstance()->hero->roleId = 1; }

// Begins and ends at the same point with no step between, which makes a tap in the middle of the
// screen. Callers that need time to pass between taps must step the stage themselves.
static void touch() {
    Touches::begin(0, Global::_screen_middle);
    Touches::end(0, Global::_screen_middle);
}

static Node* addButton(SampleStage& stage, const char* textKey, Point position) {
    return place(stage.scene, QzButton::createRed(textKey, -21), position);
}

SAMPLE(TutorialForcedTip) {
    // Only the second button is handed to the layer; this one stands beside it without a tip.
    addButton(stage, "word_cancel", {300, 320});
    overlayOn(stage)->addControlTip(addButton(stage, "word_ok", {600, 320}), "", true);
}

SAMPLE(TutorialTipWithBox) {
    for (const Point position : {Point{200, 160}, Point{760, 480}}) {
        ControlTipsEx* const tip = ControlTipsEx::create();
        // The tip is bound straight to its button here, without going through the shared layer.
        tip->bindSiblingTarget(addButton(stage, "word_ok", position),
                               LocalLanguage::getLocalString("str_click_here"));
        tip->setArrowVisible(true);
    }
}

SAMPLE(TutorialAssistant) {
    overlayOn(stage)->addAssistant(GameData::getTutorialConfByStep(50)->assistant_say);
}

SAMPLE(TutorialNewFunction) {
    LaunchTutorial* const popup = stage.show(LaunchTutorial::create(5));
    centre(popup);
    popup->show();
}

SAMPLE(TutorialPreview) {
    LaunchTutorial* const popup = stage.show(LaunchTutorial::create(68));
    centre(popup);
    popup->show();
}

SAMPLE(TutorialItemPrompt) {
    // The role id must be in place before the prompt is created and shown.
    becomeHero();
    OperateTutorial::create(70, 0)->show(overlayOn(stage));
}

SAMPLE(TutorialBattleIntro) { stage.show(BattleTutorial::create({})); }

SAMPLE(TutorialBattleAdvice) {
    stage.show(BattleTutorial::create({}));
    stage.step(0);
    touch();
    post("BATTLE_STAGE_END_NOTE", 0);
}

// Waits after each tap, so two pictures take 0.2 + 2 * 1.1 = 2.4 seconds. A count of zero leaves
// the story just after its start.
static void skipPictures(SampleStage& stage, int count) {
    stage.show(StartTutorialLayer::create());
    stage.step(0.2);
    while (count-- > 0) {
        touch();
        stage.step(1.1);
    }
}

SAMPLE(OpeningStory) {
    skipPictures(stage, 2);
    // A third tap with no step after it, and no settling time either, so the sample stays at the
    // moment of the tap.
    touch();
    stage.settlingTime = 0;
}

SAMPLE(OpeningStoryTitle) { skipPictures(stage, 4); }

SAMPLE(OpeningStoryPage) {
    // Calls initView directly, so this page is reached without tapping through the pictures.
    stage.show(StartTutorialLayer::create())->initView();
    stage.settlingTime = 4;
}

// The role and the unit resources are set up before the clip is created. The taps follow one
// another without a step, unlike those of skipPictures.
static void playTalk(SampleStage& stage, int taskId, int touches) {
    becomeHero();
    UnitResource::sharedInstance()->loadUnitResouceFromFile();
    stage.show(MovieClip::create(taskId, kClipState::inTown, nullptr));
    stage.step(0);
    while (touches-- > 0) touch();
}

SAMPLE(StoryClipNpc) { playTalk(stage, 1, 1); }
// Shares its task with StoryClipHero; only the number of taps, 1 against 3, decides how far the
// talk has gone.
SAMPLE(StoryClipMonster) { playTalk(stage, 9, 1); }
SAMPLE(StoryClipHero) { playTalk(stage, 9, 3); }
