// The tower as its window shows it: a column of five floors with their numbers. The hero stands on the second
// from below, whose middle is at the column's position.
#pragma once

#include <array>

#include "engine/node.h"

class Label;

class FloorLayer : public Node {
public:
    static FloorLayer* create(int stage) { return new FloorLayer(stage); } // each stage has its own pictures

    void resetFloorLayer(int floor); // gives the hero's floor this number, and the others theirs

private:
    explicit FloorLayer(int stage);

    Label* addFloor(int stage, Point middle);
    void addHero();

    std::array<Label*, 5> numbers{}; // from below
};
