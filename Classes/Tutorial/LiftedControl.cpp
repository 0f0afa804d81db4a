#include "Tutorial/LiftedControl.h"

#include "Controlls/Placement.h"
#include "Controlls/QzBaseTouchSprite.h"
#include "Tutorial/MenuFunctions.h"
#include "engine/control_button.h"

namespace {

// Depth first, the node itself first.
Node* firstTouchable(Node* node) {
    if (dynamic_cast<QzBaseTouchSprite*>(node) || dynamic_cast<ControlButton*>(node)) return node;
    for (Node* child : node->getChildren())
        if (Node* found = firstTouchable(child)) return found;
    return nullptr;
}

void copyPlace(const Node* from, Node* to) {
    to->position = from->position;
    to->scaleX = from->scaleX;
    to->scaleY = from->scaleY;
}

} // namespace

LiftedControl::LiftedControl(Node* control, Node* overlay, int z, int priority)
    : control(control), overlay(overlay), touchable(firstTouchable(control)) {
    Node* const home = control->getParent();
    copyPlace(control, standIn);
    home->addChild(standIn, control->getZOrder());

    // Measured before the move, while the old parent's transform still applies.
    const Point middle = control->getWorldBox().centre();
    const Transform inherited = home->toWorldTransform();
    overlay->addChild(control, z);
    control->scaleX *= inherited.a;
    control->scaleY *= inherited.d;
    // Must follow the scaling, which changes the box. If the middle was at (300, 200) and is now
    // at (120, 80), the control shifts by (180, 120).
    control->position += middle - control->getWorldBox().centre();

    if (touchable) {
        oldPriority = touchable->getTouchPriority();
        touchable->setTouchPriority(priority);
    }
    renewHighlight();
}

LiftedControl::~LiftedControl() {
    if (touchable) touchable->setTouchPriority(oldPriority);
    control->removeChildByTag(highlightTag);

    // If other code has moved the control meanwhile, it stays where that code put it.
    if (control->getParent() == overlay) {
        copyPlace(standIn, control);
        if (Node* home = standIn->getParent()) home->addChild(control, standIn->getZOrder());
        else control->detach();
    }
    standIn->detach();
}

bool LiftedControl::isOrphaned() const { return !standIn->isOnStage() || control->getParent() != overlay; }

// One that has been glowing since its function opened glows for its whole time again.
void LiftedControl::renewHighlight() {
    if (control->getChildByTag(highlightTag)) addOpeningGlow(control);
}
