/*
 * Picks colours from fixed tables by quality, after moving the number into the table's range.
 */
#include "ResourcesManager/QualityColors.h"

#include <algorithm>

Color itemQualityColor(int quality) {
    constexpr int white = 1, red = 6; // the starred followers above are red too
    static constexpr Color colors[] = {
        Colors::white, {62, 181, 62}, {42, 125, 238}, {141, 42, 223}, {250, 126, 10}, Colors::red};
    // Quality 9 becomes 6 and takes index 5, red. Quality 0 becomes 1 and takes index 0, white.
    return colors[std::clamp(quality, white, red) - white];
}

FollowerLabelColors followerQualityColors(int quality) {
    constexpr int green = 2, red = 6; // the starred qualities above are red too
    static constexpr FollowerLabelColors colors[] = {
        {{36, 255, 76}, {2, 68, 6}},
        {{0, 156, 255}, {0, 37, 66}},
        {{192, 71, 255}, {34, 6, 61}},
        {{255, 126, 0}, {80, 25, 0}},
        {{238, 10, 10}, {68, 0, 0}},
    };
    // The table starts at quality 2, so 1 and 2 both take index 0, and 9 takes index 4.
    return colors[std::clamp(quality, green, red) - green];
}
