// The background of a battle, in four layers that scroll at their own speeds.
#pragma once

#include "Utility/ConfReader.h"

struct MissionBG_t {
    CONF_FIELDS((Str<63>, pic, required), (bool, flipX), (f32, fPosX), (f32, fPosY))
};

struct SceneLayer_t {
    CONF_FIELDS((f32, width, optional, "widh"),
                (f32, posY),
                (Elements<MissionBG_t>, pictures, optional, "PICTURE"))
};

struct SceneLayers {
    SceneLayer_t farLayer, midLayer, landLayer;
    SceneLayer_t nearLayer; // its posY is always 0

    // From the "BG_SCENE" children of an element.
    bool readLayers(ConfReader element);
};
