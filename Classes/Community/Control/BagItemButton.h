// A button for an item, with its count in the lower corner and a gem's grade in the upper one.
#pragma once

#include "Controlls/QzButton.h"

class BagItemButton : public QzButton {
public:
    static constexpr int countTag = 101, gradeTag = 22;

    static BagItemButton* create(const std::string& picture, int priority) {
        return made<BagItemButton>(picture, priority);
    }

    // A negative count is "∞". A count of 0 or 1 is shown only where one was shown before, or if that is set.
    void setItemNum(int count, int itemId);
    bool getOneVisable() const { return oneVisible; }
    void setOneVisable(bool shown) { oneVisible = shown; }

private:
    bool oneVisible = false;
};
