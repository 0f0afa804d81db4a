// A short tip without a layout file. Nothing in the game opens it.
#pragma once

#include "Controlls/TouchLayer.h"

// A frame of 400 × 300 around its position, with room for nine lines.
class TipLayer : public Layer {
public:
    static TipLayer* create(); // null without the frame's picture

    void addString(const std::string& text, Color color); // below the last

private:
    Ref<Node> background;
    int lineCount = 0;
};

// Closes at the first touch, wherever that is.
class TipsDetailLayer : public ThirdLayer {
public:
    static TipsDetailLayer* create() { return new TipsDetailLayer; }

    bool touchBegan(const Touch&) override;
};
