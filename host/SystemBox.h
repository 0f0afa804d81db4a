// The system's message box, drawn into the game's window: SDL's own has no Chinese letters.
#pragma once

#include "engine/device.h"

void showSystemBox(const Device::MessageBox& box); // returns when it has been closed; the game stands still
