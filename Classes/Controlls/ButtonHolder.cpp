/*
 * Hands one touch priority down a branch, setting it on controls and touch sprites and passing
 * over other nodes. At a holder the walk stops and the holder's virtual setButtonPriority() takes
 * over, so a subclass can decide how its own buttons get it.
 */
#include "Controlls/ButtonHolder.h"

#include "Controlls/QzBaseTouchSprite.h"
#include "engine/control.h"

void setButtonPriorities(Node* branch, int priority) {
    if (auto* holder = dynamic_cast<ButtonHolder*>(branch)) return holder->setButtonPriority(priority);
    if (dynamic_cast<Control*>(branch) || dynamic_cast<QzBaseTouchSprite*>(branch))
        branch->setTouchPriority(priority);
    for (Node* child : branch->getChildren()) setButtonPriorities(child, priority);
}

void ButtonHolder::setButtonPriority(int priority) {
    setTouchPriority(priority);
    for (Node* child : getChildren()) setButtonPriorities(child, priority);
}
