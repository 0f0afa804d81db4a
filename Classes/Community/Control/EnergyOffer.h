// Energy for gold, so many times a day as the VIP level allows.
#pragma once

#include "Controlls/BaseMessageBox.h"

// Asks whether to buy, or says why the player cannot. It goes by the day's purchases as the game knows them:
// "GET_AND_BUY_ENERY_COUNT" brings them up to date.
void offerEnergy(BaseMessageBox::Answer declined = {});
