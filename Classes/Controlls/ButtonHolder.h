// The touch priority of all the buttons in a branch.
#pragma once

#include "engine/node.h"

void setButtonPriorities(Node* branch, int priority); // of controls, touch sprites and holders

// A widget that makes buttons as it is filled. It keeps the priority for them as its own, so a panel's
// touch() also reaches those that come later.
class ButtonHolder : public Node {
public:
    virtual void setButtonPriority(int priority);
};
