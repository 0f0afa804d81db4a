// A frame with a grid of icons, each for a menu tag. It hangs from a point near its upper right corner.
#pragma once

#include "Community/MenuTag.h"
#include "engine/sprite.h"

class CommonPanel : public NinePatch {
public:
    static CommonPanel* create() { return new CommonPanel; }

    void setInfo(int slots, int columns);                      // sizes it, before icons are added
    void addIconBtn(const std::string& image, kUIMenuTag tag); // unless the tag is locked

    // It gets the icon, whose tag is its menu tag.
    void setBtnCb(Callback<Node*> callback) { onIcon = std::move(callback); }

private:
    CommonPanel();

    int columns = 1, rows = 1;
    int iconCount = 0;
    Callback<Node*> onIcon;
};
