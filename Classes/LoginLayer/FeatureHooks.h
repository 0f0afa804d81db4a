// What the game manager and the logic manager ask of the town's features, so that they need not know them.
// The launch code fills these in.
#pragma once

#include "Utility/Hook.h"

struct FeatureHooks {
    // FindRoadControl
    Hook<void()> findRoad; // walks the hero to the player's target
    Hook<void(bool show)> checkShowTaskTips;
    Hook<void()> hideTaskTips;

    Hook<bool(int missionId)> mayFight;              // FightStart; offers the way out, if he may not
    Hook<void(int missionId)> maxEliteMissionChange; // ServerStartJudgeNode; also while there is no town
    Hook<void()> friendAdd;                          // likewise
};

inline FeatureHooks& featureHooks() {
    static auto* const hooks = new FeatureHooks;
    return *hooks;
}
