// A page for developers: one button logs the pictures in memory and drops the unused, one leads to the town.
// Nothing in the game opens it.
#pragma once

#include "engine/layer.h"

class MemoryDebugLayer : public Layer {
public:
    static MemoryDebugLayer* create() { return new MemoryDebugLayer; }

private:
    MemoryDebugLayer();

    void memoryDesc();
    void replacemomory();
};
