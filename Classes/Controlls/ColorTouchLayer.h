// A coloured screen that takes every touch. Nothing in the game uses it.
#pragma once

#include "engine/layer.h"

class ColorTouchLayer : public ColorLayer {
public:
    static ColorTouchLayer* create(int priority, bool swallows, Rgba fill) {
        auto* const layer = new ColorTouchLayer(fill);
        layer->swallowsTouches = swallows;
        layer->setTouchPriority(priority);
        layer->setTouchEnabled(true);
        return layer;
    }

private:
    using ColorLayer::ColorLayer;
};
