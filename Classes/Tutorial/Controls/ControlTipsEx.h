// A ring around a control, and a hand that bounces towards it. Its box with a text is hidden until asked for.
// It points at nothing that is hidden or that another window covers.
#pragma once

#include "Tutorial/NodeTipCtrlInfo.h"
#include "engine/label.h"
#include "engine/sprite.h"

class ControlTipsEx : public Node {
public:
    static constexpr int tipTag = 6636321;

    static ControlTipsEx* create() { return new ControlTipsEx; }

    // Both show it, and do nothing for a control without a parent. An empty text keeps the old one.
    void bindTarget(Node* control, const std::string& text, const NodeTipCtrlInfo& info = {});
    void bindSiblingTarget(Node* control, const std::string& text, const NodeTipCtrlInfo& info = {});
    void unbindTarget();
    Node* getTarget() const { return target; }

    void setVisible(bool shown); // starts and stops its movement too; leaving the stage hides it
    bool isWanted() const { return wanted; }
    void setArrowVisible(bool shown) { box->visible = label->visible = shown; }

private:
    ControlTipsEx();
    void onEnter() override;
    void onExit() override;
    void look();
    bool isUnderWindowOf(const Node* branch) const;

    void placeBox(int alignment);

    Sprite* const box = addChild(Sprite::create());
    Sprite* const ring = addChild(Sprite::create());
    Sprite* const hand = addChild(Sprite::create());
    Label* const label = addChild(Label::create());
    float ringWidth = 1;
    bool wanted = false;
    Weak<Node> target;
};
