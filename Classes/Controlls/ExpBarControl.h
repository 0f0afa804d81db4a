// The hero's level and his way to the next. It follows his experience, filling up once for each level gained.
// Nothing in the game uses it: the town's head block has a bar of its own.
#pragma once

#include "engine/label.h"
#include "engine/notifications.h"
#include "engine/progress.h"

class ExpBarControl : public Node {
public:
    static ExpBarControl* create() { return new ExpBarControl; }

    void setLv(int level);

private:
    ExpBarControl();

    void follow();

    Ref<Progress> bar;
    Ref<Label> label;
    int shownLevel = 0;
    Observer expChange{"EXPCHANGE_NOTE", this, &ExpBarControl::follow};
};
