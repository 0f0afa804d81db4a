// Where the player stands in the tower, and what its window makes of that. The floors up to 120 are its first
// stage; the thirty above are the second, a tower of its own that is numbered from 1 again.
#pragma once

#include <algorithm>

#include "Rules/MissionRules.h"

struct TowerManager {
    static constexpr int firstStageFloors = 120, lastFloor = MissionRules::towerFloors;

    // Why the floor that is shown cannot be fought.
    enum ClickState { mayFight, stagePassed, stageNotReached, allFloorsWon };

    int currentFloor = -1; // the next to fight
    int bestFloor = -1;    // the highest ever won
    int viewState = 0;     // the stage that the player has turned to; 0: his own

    static constexpr int stageOf(int floor) { return floor > firstStageFloors ? 2 : 1; }

    static constexpr int displayFloor(int floor) {
        return stageOf(floor) == 2 ? std::min(floor, lastFloor) - firstStageFloors : floor;
    }

    int realState() const { return stageOf(currentFloor); }
    int state() const { return viewState != 0 ? viewState : realState(); } // the stage that is shown
    void setStateNegated() { viewState = state() == 1 ? 2 : 1; }

    ClickState clickState() const {
        if (state() != realState()) return state() == 1 ? stagePassed : stageNotReached;
        return currentFloor > lastFloor ? allFloorsWon : mayFight;
    }

    // The floor of the shown stage that is nearest to his own.
    int wishFloor() const {
        return state() == realState() ? currentFloor : firstStageFloors + (state() == 2);
    }

    // His best floor in the shown stage, by that stage's numbers.
    int optionMaximum() const {
        const int best = std::max(wishFloor() - 1, bestFloor);
        return state() == 1 ? std::min(best, firstStageFloors) : std::max(best - firstStageFloors, 0);
    }

    bool canSweep() const { return currentFloor >= 1 && bestFloor >= currentFloor; }
};
