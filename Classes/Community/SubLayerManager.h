// The panel router: opens the town's panels by their menu tag, one at a time, and keeps the way back.
#pragma once

#include "engine/node.h"

class SubLayerManager {
public:
    static SubLayerManager* getInstance();

    void removeSubLayer(Node* panel); // closes it, and reopens the one before
};
