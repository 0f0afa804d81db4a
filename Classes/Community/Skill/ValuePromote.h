// Whether the player could improve something right now: for arrows and dots that draw his eye there. Of
// silver and power he must have more than it costs.
#pragma once

namespace ValuePromote {

bool canPromoteSkill(int skillId, int level); // from that level to the next
bool canPromoteSkill();                       // any that he has learned, but the ultimate
bool canPromoteNerve();
bool canPromoteEquip(); // any piece that is worn

} // namespace ValuePromote
