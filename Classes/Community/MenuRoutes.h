// The router's table: which panel a menu tag opens, where that stands, and which steps of the tutorial have
// waited for it. A panel brings its own layout file.
#pragma once

#include "Community/Control/PanelOpening.h"

#include <vector>

class Node;

struct MenuRoute {
    enum class Position {
        asBuilt,
        centred,
        middleAnchored, // its anchor is set to its middle, and put in that of the screen
        atMiddle,       // its anchor is left as it is
    };

    struct Steps {
        enum Ending {
            close,      // the step, if it is the current one
            closeShown, // the same, but only while its first sub-step is shown
            confirm,    // that first sub-step alone: the step goes on inside the panel
        };

        Ending ending = close;
        std::vector<int> numbers; // the first that is current counts
    };

    kUIMenuTag tag;
    const char* panelClass = ""; // as in its CCB_PANEL
    Position position = Position::asBuilt;
    Steps steps;

    // For the few that need more.
    bool (*applies)() = nullptr; // otherwise the tag's next route does
    void (*before)() = nullptr;
    Node* (*addOwnPanel)(Node* menuNode) = nullptr; // in place of panelClass
    void (*after)(Node* panel) = nullptr;
};

const std::vector<MenuRoute>& menuRoutes();
const MenuRoute* findMenuRoute(kUIMenuTag tag); // the one that applies to the player now, or null
