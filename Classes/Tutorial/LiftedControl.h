// A control that stands on the tutorial's overlay for a while: in the same place on the screen, but above the
// dimming and first to be touched. It goes back when this ends, if its place is still there.
#pragma once

#include "engine/node.h"

class LiftedControl {
public:
    LiftedControl(Node* control, Node* overlay, int z, int priority); // the control has a parent
    ~LiftedControl();
    LiftedControl(const LiftedControl&) = delete;

    // Its panel has closed or cleared its place, or has taken the control away: nothing is left to press.
    bool isOrphaned() const;
    bool isShown() const { return control->visible && standIn->isShown(); } // as in its place

private:
    static constexpr int highlightTag = 1000;

    void renewHighlight();

    const Ref<Node> control;
    Node* const overlay;
    const Ref<Node> standIn = Node::create(); // keeps its place, and shares the fate of its siblings
    Weak<Node> touchable;
    int oldPriority = 0;
};
