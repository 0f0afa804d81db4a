// Announces the function that a step opens, or from which level it will be there. The town puts it into a
// holder, which takes the touch that ends it, and queues that on the tutorial's overlay.
#pragma once

#include "Tutorial/TutorialPopup.h"

struct TutorialConfig_t;

unsigned previewedFunction(int step); // that the step only lets the player look forward to; 0 for most

class LaunchTutorial : public TutorialPopup {
public:
    static LaunchTutorial* create(int step); // null for an unknown one

    void show() { popIn(); }

private:
    explicit LaunchTutorial(const TutorialConfig_t& step);
};
