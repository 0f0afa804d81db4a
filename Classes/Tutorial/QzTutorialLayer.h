// The tutorial's overlay, above every panel and below the top overlay: the pointing hand, the assistant, the
// opening story, and the popups that wait for their turn. There is one, and every scene finds it empty.
#pragma once

#include "Tutorial/LiftedControl.h"
#include "Tutorial/NodeTipCtrlInfo.h"
#include "engine/layer.h"

#include <deque>
#include <optional>

class AssistantControl;
class ControlTipsEx;

class QzTutorialLayer : public Layer {
public:
    static constexpr int zOrder = 127; // in its scene
    static constexpr int handTipTag = 10000, storyTag = 10001, blockerTag = 7771;
    static constexpr int blockerPriority = -90;

    static QzTutorialLayer* getInstance();

    // The hand. With `force` the rest of the screen is dimmed and deaf while the control is shown, until the
    // tip is removed or the control's panel closes.

    void addControlTip(Node* control, const std::string& text, bool force, const NodeTipCtrlInfo& info = {});
    void removeControlTip();                             // both tips, and all else that the overlay shows
    void removeControlTipIn(const Node* panel);          // if the hand points into that
    void setControlTipVisible(bool shown);               // both tips
    void reset() { setControlTipVisible(isTipShown()); } // after a panel has hidden them
    void setControlTipPos(Point position);
    Point getControlTipPos() const;
    Node* getControlTipTarget() const; // what the hand points at, if there is one

    // A second hand, inside a panel: in `parent`, or else beside the control.
    void addControlTip2(Node* control,
                        const std::string& text,
                        Node* parent = nullptr,
                        const NodeTipCtrlInfo& info = {});

    void addAssistant(const std::string& text); // she hides the hands until a touch sends her away
    void removeAssistant();
    bool hasAssistant() const;

    void setUITouchEnable(bool enable); // each false needs its true
    void enableSwallowsTouches(bool swallow);

    // Popups come one at a time, in town, when neither a panel nor a story clip is open. Each calls
    // showNextTutorial() when it is done.

    void showTutorialInArr(Node* popup);
    void showNextTutorial();
    void updateTutorial(float seconds);
    void clearTutorial();

    bool isInTutorialMode() const { return isTipShown() || !queue.empty(); }

    // The opening story, once for a hero of level 1. Answers whether it is playing.
    bool showStartAni();
    void removeStartAni() { removeChildByTag(storyTag); }

    bool touchBegan(const Touch&) override { return !lifted; }

private:
    QzTutorialLayer();
    ~QzTutorialLayer() override;
    void onEnter() override;
    void onExit() override;

    bool isTipShown() const;
    bool isPopupShown() const { return popup && popup->getParent() == this; }
    void undim();
    void followForcedControl();
    void exeTutorial();

    Weak<ControlTipsEx> handTip, boxTip;
    Weak<AssistantControl> assistant;
    bool forces = false; // the control that the hand points at
    Weak<Node> dimming;
    std::optional<LiftedControl> lifted;

    std::deque<Ref<Node>> queue;
    Weak<Node> popup;
};
