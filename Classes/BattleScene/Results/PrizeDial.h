// What the victory panel's dial and the great wheel share: prizes on a ring of places, and a frame that runs
// round them until it stands on the one that was won.
#pragma once

#include "Utility/Records.h"
#include "engine/callback.h"
#include "engine/node.h"

class Sprite;

class PrizeDial : public Node {
public:
    struct Prize {
        item_unit_t item;
        Weak<Sprite> icon; // none for an unknown item
        bool won = false;

        void announce() const; // with a tip; its icon turns grey
    };

    // The places are siblings; the dial lies over them. Prizes for which there is no place are left out.
    static PrizeDial* create(std::vector<Node*> places, const std::vector<item_unit_t>& prizes, int priority);

    // One step to a place, from where the frame stands: `laps` times round, and on to the prize. `pause` says
    // how long it rests before a step, of so many. False when the prize is not among those that are left.
    using Pause = std::function<double(int step, int steps)>;
    bool turnTo(item_unit_t prize, int laps, const Pause& pause, Callback<const Prize&> stopped);

    const Prize* prizeAt(std::size_t place) const { return place < prizes.size() ? &prizes[place] : nullptr; }
    std::vector<item_unit_t> prizesLeft() const;
    std::vector<Prize> takeAll(); // those not yet won, and the frame goes

private:
    PrizeDial() = default;

    void advance();
    void stopAt(std::size_t index, const Callback<const Prize&>& stopped);

    std::vector<Point> places;
    std::vector<Prize> prizes;
    Sprite* frame = nullptr;
    int next = 0; // the place of the frame's next step
};
