// How a caravan and its load are shown, wherever that is.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Rules/EscortRules.h"
#include "engine/label.h"
#include "engine/sprite.h"

inline constexpr int escortLesson = 49;

// An unknown quality looks like the nearest.
std::string caravanPicture(u32 quality);
std::string caravanGlow(u32 quality);
const std::string& caravanName(u32 quality);

// Silver, boxes and keys side by side; what has been robbed stands in red behind them. Layouts can contain
// it.
class CaravanLoad : public LayoutPanel<CaravanLoad, Node> {
public:
    static constexpr auto layoutFile = "Bodyguard/CaravanLoad.ccbi";

    void show(u32 heroLevel, u32 quality, u32 taken = 0);

private:
    CCB_NODES(Sprite, sprBox, sprKey)
    CCB_NODES(Label, lblYXB, lblBox, lblKey, lblBoxLost, lblKeyLost)
};
