// A picture of which only a share is shown: as a bar, or like the sweep of a clock's hand.
#pragma once

#include "engine/sprite.h"

class Progress : public Node {
public:
    enum class Kind { bar, radial };

    Progress() { anchor = Anchor::centre; }
    static Progress* create(const Sprite* sprite = nullptr, Kind kind = Kind::bar);

    void setSprite(const Sprite* sprite); // takes its frame, size, flips, colour and opacity

    Kind kind = Kind::bar;
    float percentage = 0;            // drawn as 0 to 100, whatever it is
    Point midpoint = Anchor::centre; // from where it grows, in fractions of the size
    Point changeRate{1, 1};          // of a bar: {1, 0} grows in width only
    bool reversed = false;           // of a radial one: from twelve o'clock anticlockwise

protected:
    void draw(Canvas& canvas) override;

private:
    Ref<SpriteFrame> frame;
    bool flipX = false, flipY = false;
};
