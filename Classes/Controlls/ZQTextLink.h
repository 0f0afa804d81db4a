// A text of parts, some of which can be tapped. A part that does not fit its line begins the next. Nothing in
// the game uses it.
#pragma once

#include "engine/layer.h"

class ZQTextLink : public Layer {
public:
    struct Part {
        std::string text;
        Color color;
        Callback<Node*> onTap; // makes it a link
    };

    // As wide as asked, and as high as its lines.
    static ZQTextLink* create(const std::vector<Part>& parts, float width, float fontSize, int priority);
};
