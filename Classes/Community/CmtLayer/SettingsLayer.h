// Holds the settings in the middle of the town's screen, which it does not darken.
#pragma once

#include "Controlls/TouchLayer.h"

class SettingsLayer : public TouchLayer {
public:
    static SettingsLayer* create();
};
