// A cell that holds one item, for dragging items about. Its touch priority is its tag, negated. Nothing in
// the game uses it.
#pragma once

#include "engine/layer.h"
#include "engine/sprite.h"

class CellButton : public Layer {
public:
    using Handler = Callback<CellButton*, int /*itemId*/>;

    // `pressed` hears of a finger that goes down on it, `left` when that is dragged out. Null without the
    // picture.
    static CellButton* create(const std::string& picture, Handler pressed, Handler left);
    static CellButton* create(std::uint32_t uiResourceId, Handler pressed, Handler left);

    bool enabled = true;

    int getItemId() const { return itemId; } // 0 when it is empty
    int swapItem(int id);                    // answers what it held
    bool appendItem(int id);                 // only into an empty one
    int removeItem() { return swapItem(0); }

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;

private:
    void registerForTouches() override { Touches::addTargeted(this, -tag, true); }
    bool covers(Point world) const { return background->getWorldBox().contains(world); }

    Ref<Sprite> background;
    std::string emptyPicture;
    Handler pressed, left;
    int itemId = 0;
};
