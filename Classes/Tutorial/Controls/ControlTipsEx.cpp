/*
 * Points at a control with a pulsing ring, a moving hand and, if wanted, a box of text.
 * bindTarget() measures the control once and sets everything around it, so a control that moves
 * later has to be bound again. Ten times a second look() decides whether the tip may be seen;
 * wanted keeps what was asked for, so the tip returns by itself once a covering window is gone.
 */
#include "Tutorial/Controls/ControlTipsEx.h"

#include "Controlls/TouchLayer.h"
#include "Global.h"
#include "ResourcesManager/EffectResource.h"
#include "engine/actions.h"
#include "engine/director.h"
#include "engine/pictures.h"
#include "engine/timers.h"

#include <algorithm>

namespace {

constexpr unsigned ringEffect = 35;
constexpr Point handAway{39, -62}, handNear{27, -38};
constexpr float handRoom = 100; // nearer to the screen's edge, the hand comes from the other side

// The box opens towards the middle of the screen.
int alignmentAt(Point world) {
    return (world.x >= Global::_screen_middle.x ? tipLeft : 0) |
           (world.y >= Global::_screen_middle.y ? tipBelow : 0);
}

} // namespace

ControlTipsEx::ControlTipsEx() {
    tag = tipTag;
    Pictures::loadSheet("start/guide.plist");
    box->setPicture("guide_box.png");
    hand->setPicture("guide_hand.png");
    if (const Sprite* effect = EffectResource::spriteWithEffect({.id = ringEffect, .loop = true}))
        ring->setFrame(effect->getFrame());
    // At least 1, because bindTarget() divides by it even when the effect has no picture.
    ringWidth = std::max(ring->getContentSize().width, 1.0f);
    setArrowVisible(false);
    setVisible(false);
}

void ControlTipsEx::bindTarget(Node* control, const std::string& text, const NodeTipCtrlInfo& info) {
    if (!control || !control->getParent()) return;
    target = control;
    if (!text.empty()) label->text = text;

    Rect around = control->getWorldBox();
    // From world coordinates into those of the tip's parent, so the tip should be in its place
    // before it is bound.
    if (getParent()) around = getParent()->toWorldTransform().inverse()(around);
    position = around.centre() + Point{info.dx, info.dy};
    // The longer side decides: 90 wide at a scale of 1.4, with a ring of 60, gives 2.1.
    ring->setScale(std::max(around.width, around.height) * info.scale / ringWidth);

    const Point world = control->getParent()->toWorld(control->position);
    hand->flipX = world.x > Global::_screen_width - handRoom;
    hand->flipY = world.y < handRoom;
    // The order matters: the box's distance depends on the ring's scale, and setVisible() reads
    // the hand's flips for its path.
    placeBox(info.alignment == tipAutomatic ? alignmentAt(world) : info.alignment);
    setVisible(true);
}

void ControlTipsEx::bindSiblingTarget(Node* control, const std::string& text, const NodeTipCtrlInfo& info) {
    if (!control || !control->getParent()) return;
    // Moved before binding, since the position is worked out for the new parent.
    control->getParent()->addChild(this, control->getZOrder() + 1);
    bindTarget(control, text, info);
}

void ControlTipsEx::unbindTarget() {
    target = nullptr;
    setVisible(false);
}

void ControlTipsEx::placeBox(int alignment) {
    // Takes the two flags apart again, which needs tipLeft to be smaller than tipBelow.
    box->flipX = alignment % tipBelow != 0;
    box->flipY = alignment >= tipBelow;

    // The distance grows with the ring: at scale 2 it is 152 across and 143 up or down.
    const Point away = Point{40, 56} * ring->scaleX + Point{72, 31};
    box->position = label->position = {box->flipX ? -away.x : away.x, box->flipY ? -away.y : away.y};
}

void ControlTipsEx::setVisible(bool shown) {
    visible = wanted = shown;
    // Old movements are stopped first, or each new binding would add another pair.
    ring->stopAllActions();
    hand->stopAllActions();
    const auto onItsSide = [this](Point at) {
        return Point{hand->flipX ? -at.x : at.x, hand->flipY ? -at.y : at.y};
    };
    const Point away = onItsSide(handAway), near = onItsSide(handNear);
    hand->position = away;
    if (!shown || !target) return;

    if (Action* pulse = EffectResource::createEffectAnimate(ringEffect)) ring->runAction(Act::forever(pulse));
    hand->runAction(Act::forever(Act::sequence({Act::moveTo(0.4, near), Act::moveTo(0.4, away)})));
}

void ControlTipsEx::onEnter() {
    Node::onEnter();
    schedule(this, &ControlTipsEx::look, every(0.1));
}

void ControlTipsEx::look() {
    // The target is tested before the search, which uses it without asking.
    visible = wanted && target && target->isShown() && !isUnderWindowOf(Director::runningScene());
}

// Whether a panel or box there takes the touches that are meant for the target.
bool ControlTipsEx::isUnderWindowOf(const Node* branch) const {
    // A hidden branch is skipped with all its children.
    if (!branch->visible) return false;
    const auto isIn = [branch](const Node* node) {
        while (node && node != branch) node = node->getParent();
        return node != nullptr;
    };
    // Touches meant for the target may be taken by a node around it, so the nearest one that is
    // enabled is compared, or the topmost if none is.
    const Node* asked = target;
    while (asked->getParent() && !asked->isTouchEnabled()) asked = asked->getParent();

    const bool takesTouches = dynamic_cast<const TouchLayer*>(branch) && branch->isTouchEnabled() &&
                              Touches::isAskedBefore(branch, asked) &&
                              branch->getWorldBox().contains(target->getWorldBox().centre());
    // A window that holds the target or this tip does not cover it, but its children still might.
    if (takesTouches && !isIn(target) && !isIn(this)) return true;
    return std::ranges::any_of(branch->getChildren(),
                               [this](const Node* child) { return isUnderWindowOf(child); });
}

void ControlTipsEx::onExit() {
    // Clears wanted as well, so coming back on stage does not show the tip again.
    setVisible(false);
    Node::onExit();
}
