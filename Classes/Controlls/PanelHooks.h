// What panels, widgets and the router ask of the town and the tutorial. The launch code fills these in; until
// then, and in tests, they do nothing.
#pragma once

#include "Utility/Hook.h"

#include <cstdint>
#include <optional>
#include <string>

class Node;

struct PanelHooks {
    // The town
    Hook<Node*()> menuNode;              // where the router puts its panels; null outside the town
    Hook<void(int menuTag)> openInTown;  // leads there from a fight that is over
    Hook<Node*(int menuTag)> menuButton; // of the town's bar; null when it has none for that tag
    Hook<void()> stopMapEffect;
    Hook<void(int first, int second, int third)> showRoleLayer; // stops the hero, and opens the bag

    // The tutorial
    Hook<void(Node* panel)> panelEntered;
    Hook<void(Node* panel)> panelLeft;
    Hook<std::optional<std::uint32_t>(int menuTag)>
        lockedFunction; // of an ignored menu; nothing for an open one
    Hook<void()> hideControlTip;
    Hook<void()> removeControlTip;
    Hook<void()> removeAssistant;

    // What the opening of a panel does to a step. Each answers whether that step was waiting for it.
    Hook<bool(int step)> closeStep;      // finishes it, if it is the current one
    Hook<bool(int step)> closeShownStep; // the same, while its sub-step 1 is shown
    Hook<bool(int step)>
        confirmShownStep; // while that is shown: removes the control tip; next status "confirm"
};

PanelHooks& panelHooks();
