// A read-out of the memory in use, for developers to put over a scene. Nothing in the game opens it today.
#pragma once

#include "engine/label.h"
#include "engine/layer.h"

class ShowMemoryLayer : public Layer {
public:
    static ShowMemoryLayer* create() { return new ShowMemoryLayer; }

private:
    ShowMemoryLayer();
    void showUserdMemory();

    const Ref<Label> readOut;
};
