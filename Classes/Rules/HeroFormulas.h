// The steps by which a hero's attributes and fight points are put together, for the game's HeroData and the
// server's roles alike. All amounts are summed first; the books' percentages count on that sum, and the title
// on their result. Any thread may call them.
#pragma once

#include "Rules/EquipAttribute.h"
#include "Utility/Records.h"

struct HeroTitleinfo_t;
struct RoleAttrConf_t;
struct UnitBaseConf;

namespace LIB_FORMULA {

constexpr u32 firstPassiveSlot = 8; // a skill's slot is the last two digits of its id

AttrArray lentByHelpers(std::span<const follower_info_t> followers); // by the hero's three
RoleAttrConf_t passiveSkillAttrs(u32 roleId, std::span<const u16> levels);

void setAttributes(UnitBaseConf& unit, const ByAttribute<i64>& attrs);
void addTitle(UnitBaseConf& unit, const HeroTitleinfo_t& title);

// The unit's, and those of the skills; each of them as id * 1000 + level.
int heroFightPoint(const UnitBaseConf& unit, u32 comboSkill, std::span<const u32, 4> battleSkills);

} // namespace LIB_FORMULA
