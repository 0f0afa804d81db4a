/*
 * Plays a chain of timed scenes in which nextScene() empties the page, counts the scene up and
 * shows a picture or the title. A picture schedules the following call of nextScene(), and a touch
 * schedules one just a second ahead. The title schedules playFinish() instead, which asks
 * TutorialManager for a confirmation, removes the layer and enters the battle. Pictures and words
 * hang under the page, so emptying it clears them while the black background stays.
 */
#include "Tutorial/StartTutorialLayer.h"

#include "AudioResource.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/EffectResource.h"
#include "Rules/MissionRules.h"
#include "Tutorial/TutorialManager.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"
#include "engine/timers.h"

#include <algorithm>

namespace {

// Times are seconds from the scene's start.
struct Picture {
    double fadesInFor, driftsFor, fadesOutAt;
};
// A scene lasts until fadesOutAt + 1.5 + 1: the first picture is gone at 8.5 and replaced at 9.5,
// before its drift of 10 seconds ends, so it never stands still.
constexpr Picture pictures[] = {{4, 10, 7}, {4, 10, 7}, {4, 13, 10}, {3, 9, 6}};
constexpr int pictureCount = std::size(pictures);

struct Words {
    int scene;
    const char* image;
    Point fromTopLeft;
    double comeAt, stayFor;
};
// The words must be gone before their scene is. Both of scene 3 end at 12 (2+2+6+2 and 4+2+4+2),
// and that scene is replaced at 12.5.
constexpr Words allWords[] = {
    {1, "start/sence_1_word.png", {120, -150}, 2, 3},
    {2, "start/sence_2_word.png", {120, -150}, 2, 3},
    {3, "start/sence_3_word_1.png", {120, -150}, 2, 6},
    {3, "start/sence_3_word_2.png", {250, -250}, 4, 4},
};

AudioResource* audio() { return AudioResource::shareAudioResource(); }

// Never null, so that the story goes on without its pictures.
Sprite* addUnseen(Node* parent, const std::string& image, Point position, Point anchor) {
    Sprite* const sprite = place(parent, Sprite::create(), position, anchor);
    sprite->setPicture(image);
    sprite->opacity = 0;
    return sprite;
}

} // namespace

StartTutorialLayer::StartTutorialLayer() {
    name = KeyNames::goOn;
    setPrority(Priority::messageBox);
    audio()->playBgSound("music/start_game.mp3");
    addChild(ColorLayer::create({0, 0, 0, 255}));
    page = addChild(Node::create());
    schedule(this, &StartTutorialLayer::nextScene, after(0.1));
}

void StartTutorialLayer::nextScene() {
    page->removeAllChildren();
    if (++scene <= pictureCount) showPicture();
    else showTitle();
}

void StartTutorialLayer::showPicture() {
    const Picture& times = pictures[scene - 1];
    const Size screen = getContentSize();

    Sprite* const picture =
        addUnseen(page, formatText("start/sence_%d.jpg", scene), {screen.width, 0}, Anchor::bottomRight);
    picture->setScale(std::max(screen.height / 640, screen.width / 1200)); // with room to drift
    // The picture is anchored at the screen's right edge, so its surplus width lies to the left
    // and the drift to the right uncovers it. On a screen of 960 by 640 the scale is 1, and a
    // picture 1200 wide drifts by 240.
    const float overhang = std::max(picture->getBoundingBox().width - screen.width, 0.0f);
    picture->runAction(Act::fadeIn(times.fadesInFor));
    picture->runAction(Act::moveBy(times.driftsFor, {overhang, 0}));
    picture->runAction(Act::sequence({Act::delay(times.fadesOutAt), Act::fadeOut(1.5)}));
    schedule(this, &StartTutorialLayer::nextScene, after(times.fadesOutAt + 1.5 + 1));

    for (const Words& words : allWords) {
        if (words.scene != scene) continue;
        addUnseen(page, words.image, screen.at(Anchor::topLeft) + words.fromTopLeft, Anchor::bottomLeft)
            ->runAction(Act::sequence(
                {Act::delay(words.comeAt), Act::fadeIn(2), Act::delay(words.stayFor), Act::fadeOut(2)}));
    }
}

bool StartTutorialLayer::touchBegan(const Touch&) {
    // One touch counts per scene. Before the first picture both numbers are 0, so a touch then
    // does nothing, and the title cannot be skipped.
    if (scene == lastSkipped || scene > pictureCount) return true;
    lastSkipped = scene;
    // Words that have not come yet appear at once, and the picture stops where it has drifted to.
    for (Node* part : page->getChildren()) {
        part->stopAllActions();
        part->opacity = 255;
    }
    schedule(this, &StartTutorialLayer::nextScene, after(1));
    return true;
}

void StartTutorialLayer::showTitle() {
    audio()->playEffect("music/revenge_effect1.mp3");
    Sprite* const title = addUnseen(page, "start/sence_5_word.png", Global::_screen_middle, Anchor::centre);
    title->opacity = 255;
    title->setScale(13);
    title->runAction(Act::sequence({Act::easeInOut(Act::scaleTo(0.15, 1), 2),
                                    Act::delay(2),
                                    Act::call(this, &StartTutorialLayer::shatterTitle)}));
    schedule(this, &StartTutorialLayer::playFinish, after(5));
}

void StartTutorialLayer::shatterTitle(Node* title) {
    audio()->playEffect("music/revenge_effect2.mp3");
    audio()->stopBgSound();
    title->visible = false;

    // The burst hangs in the top layer, outside the page, so it has to remove itself. It is done
    // about two seconds after the title shatters, before playFinish() is due.
    Sprite* const burst = EffectResource::spriteWithEffect({.id = 32, .removeWhenDone = false});
    if (place(QzTopLayer::getInstance(), burst, Global::_screen_middle))
        burst->runAction(Act::sequence({Act::delay(0.5), Act::fadeOut(1.5), Act::removeSelf()}));
}

void StartTutorialLayer::playFinish() {
    onStartClick();
    // The layer may be gone after this, so nothing below may use its members.
    removeFromParent();
    GameManager::sharedInstance()->enterBattleLayer(MissionRules::openingMission);
}

void StartTutorialLayer::onStartClick() {
    TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
}

void StartTutorialLayer::initView() {
    unschedule(this, &StartTutorialLayer::nextScene);
    // Makes touchBegan() ignore further touches, which would otherwise schedule nextScene() and
    // replace this page with the story.
    lastSkipped = scene;
    page->removeAllChildren();
    place(page, Sprite::create("start/start_story_img.png"), Global::_screen_middle);
    addNinePatch(page, "Map/frame.png", 40, Global::_screen_middle, getContentSize());

    for (int column = 0; column < 4; ++column) { // read from the right
        const Point where = Global::_screen_middle + Point{150.0f - 100.0f * float(column), 40};
        addUnseen(page, formatText("start/%d.png", column + 1), where, Anchor::centre)
            ->runAction(Act::sequence({Act::delay(column), Act::fadeIn(1)}));
    }
}
