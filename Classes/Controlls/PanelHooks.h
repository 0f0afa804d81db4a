// What panels, widgets and the router ask of the town and the tutorial. The launch code fills these in; until
// then, and in tests, they do nothing.
#pragma once

#include "Utility/Hook.h"

class Node;

struct PanelHooks {
    // The town
    Hook<Node*()> menuNode; // where the router puts its panels; null outside the town
    Hook<void()> stopMapEffect;

    // The tutorial
    Hook<void(Node* panel)> panelEntered;
    Hook<void(Node* panel)> panelLeft;
};

PanelHooks& panelHooks();
