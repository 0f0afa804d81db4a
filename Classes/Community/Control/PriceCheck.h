// Whether the player can pay; where he cannot, he is shown the way to more.
//
//     if (!checkPrice({ItemId::gold, 20}, "str_lack_bowl_gold")) return;
#pragma once

#include "Community/Control/PanelOpening.h"
#include "Utility/Records.h"

bool canPay(item_unit_t price); // shows nothing

// Lacking gold offers to top up; another currency, or a material, lists where to get it; anything else is a
// tip. Without a key, the message names what is missing.
bool checkPrice(item_unit_t price, const std::string& messageKey = {});

bool checkPrices(const std::vector<item_unit_t>& prices); // the first that he cannot pay is shown

// What a day allows is used up: offers the page of the VIP privileges or, at the highest level, only says so.
void offerMoreByVip(const char* offerKey, const char* keyAtHighestLevel);
void showVipPrivileges(ShowSubLayerType type);
