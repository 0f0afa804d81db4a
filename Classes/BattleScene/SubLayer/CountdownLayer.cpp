/*
 * Plays a timed sequence of signs and then reports that it is done. The constructor queues
 * everything: four beats of showNext, each followed by a wait, and finally finish.
 */
#include "BattleScene/SubLayer/CountdownLayer.h"

#include "BattleScene/SubLayer/BattleUILayer.h"
#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/sprite.h"

// A sign lives for the sum of the two, which is also the length of a beat, so each goes as the
// next appears.
static constexpr double countdownSwoop = 0.3, countdownRest = 0.3;

static Node* addBanner(Node* parent, const char* picture, const std::string& text, float size, Point at) {
    Node* const banner = place(parent, Node::create(), at);
    place(banner, Sprite::create(picture), {8, 0});
    addOutlinedLabel(banner, text, size, {}, Colors::title);
    return banner;
}

CountdownLayer::CountdownLayer(Callback<> finished, const BattleUILayer* blocked)
    : finished(std::move(finished)), blocked(blocked) {
    if (blocked) setPrority(-10);

    Action* const beat = Act::sequence(
        {Act::call(this, &CountdownLayer::showNext), Act::delay(countdownSwoop + countdownRest)});
    // The repeat is fixed here, while count is still 3: four beats of 0.6 seconds, for 3, 2, 1 and
    // the start.
    runAction(Act::sequence({Act::repeat(beat, count + 1), Act::call(this, &CountdownLayer::finish)}));
}

bool CountdownLayer::touchBegan(const Touch& touch) {
    // Claims every touch except those on an arrow, which are left for the controls.
    return blocked->arrowUnder(touch) == BattleUILayer::Direction::none;
}

void CountdownLayer::addHeading(const std::string& text) {
    addBanner(this, "BattleUI/nextwave.png", text, 26, getContentSize().at(Anchor::top) - Point{0, 105});
}

void CountdownLayer::showNext() {
    const Point at = getContentSize().centre() + Point{0, 20};
    const bool isLast = count == 0;
    Node* const sign =
        isLast
            ? addBanner(this, "BattleUI/start.png", LocalLanguage::getLocalString("str_battle_start"), 44, at)
            : place(this, Sprite::create(formatText("BattleUI/%d.png", count)), at);
    // Counted down before the test, so a missing picture costs one sign but not the sequence.
    --count;
    if (!sign) return;

    sign->setScale(isLast ? 0.4f : 4);
    sign->runAction(Act::sequence({Act::easeExponentialIn(Act::scaleTo(countdownSwoop, isLast ? 2 : 1)),
                                   Act::delay(countdownRest),
                                   Act::removeSelf()}));
}

void CountdownLayer::finish() {
    // The callback is a member, so it is called before the layer lets go of itself.
    finished();
    removeFromParent();
}
