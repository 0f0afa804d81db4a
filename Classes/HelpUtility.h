// Small questions about the player, too small for a file each.
#pragma once

#include "Utility/Records.h"
#include "engine/geometry.h"

class Label;

namespace HelpUtility {
std::uint64_t getItemCountByID(std::uint32_t id); // one of the player's own values, or what the bag holds
}

namespace CommonUtility {

void addLocalItems(const std::vector<item_unit_t>& items); // the player's own values; real items are skipped
std::vector<std::string> getTipArray(const std::vector<item_unit_t>& items); // "NameX3  " for each
int getNextMainMissionID(); // the player's highest passed one, unless an ordinary one follows it
void setLabelShortNumTextAndColor(Label* label, int number, Color color, bool visible, bool asTag = false);

} // namespace CommonUtility
