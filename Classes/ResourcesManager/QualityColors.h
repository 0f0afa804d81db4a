// The colours that tell the quality of an item or a follower.
#pragma once

#include "engine/geometry.h"

// Of an item's name: white, green, blue, purple, orange and red for 1 to 6; any other gets the nearest.
Color itemQualityColor(int quality);

struct FollowerLabelColors {
    Color text, outline;
};

// Of the name below a follower's head, for the qualities 2 to 9; any other gets the nearest.
FollowerLabelColors followerQualityColors(int quality);
