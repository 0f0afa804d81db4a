// Moves the world so that the hero stays in view, and keeps both within the stage that is being fought for.
#pragma once

#include "engine/geometry.h"

struct MissionConf_t;
struct MissionStage_t;
class BattleMapUnits;
class BattleUnitSprite;

class BattleCamera {
public:
    BattleCamera(BattleMapUnits& world, float mapLength); // at the mission's first stage

    void heroAndLandbgUndate(BattleUnitSprite& hero); // each frame, once he has moved
    void travelTo(const MissionStage_t& next);        // the way opens to the right, and closes behind him

    bool isWithinStage(const Rect& body) const; // all of it; never before the hero has entered the stage

    // How far a blow drives a foe: not into the ends of the stage, which are seen only at the screen's edges,
    // under the player's thumbs.
    float limitKnockBack(float from, float to) const;

    static float highestLift(const MissionConf_t& mission); // on its obstacles

    void mapShark();
    void pulseAround(float screenX); // the ground swells for a moment

private:
    void resetClipStageBothSide(const MissionStage_t& stage);
    void travel(BattleUnitSprite& hero);
    void follow(BattleUnitSprite& hero);
    void followUpwards(const BattleUnitSprite& hero);

    BattleMapUnits& world;
    const float mapLength;
    float stageBegin = 0;              // where the left edge is going
    float leftEdge = 0, rightEdge = 0; // of what can be seen
    bool entered = false, travelling = false;
    float lift = 0, wantedLift = 0, liftStep = 0;
};
