// The rule book, first half: attributes and fight points. Everything here follows from its arguments and the
// tables, so any thread may call it. A `kind` is an EquipAttributeType_t. Functions whose name ends in
// "attrs" add all kinds at once to an array, which the caller has cleared.
#pragma once

#include "Rules/EquipAttribute.h"
#include "Utility/Records.h"

struct HeroTitleinfo_t;
struct RoleAttrConf_t;
struct RoleNerveConf_t;

namespace LIB_FORMULA {

AttrArray toAttrArray(const RoleAttrConf_t& attrs); // of the HP, the low 32 bits

// Fight points. That of a whole unit is UnitBaseConf::getFightPoint().
int cal_role_fight_by_attrs(const AttrArray& attrs);
int getFightPoint(const RoleAttrConf_t& attrs);
int getFightPoint(const RoleNerveConf_t& nerve);
int getBattleFollowerFightPoint(u32 itemId, u32 level, u32 skillLevel);
int getAssistFollowerBoostedFightPoint(u32 itemId, u32 level, AttrArray& attrs);

// The most that a source can give.
int getFightPointForSeriesEquipments(u8 series, u32 level);
int getFightPointForAllDiamonds(u32 level);
int getFightPointForAllStarStone(u32 count);

// Equipment: what the item brings (-1 for an unknown one), what washing has attached, and its gems.
int get_equipment_base_attr(u32 itemId, u32 strengthenLevel, u32 kind);
int get_equipment_attach_attr(const package_equipment_t& piece, u32 kind);
int get_equipment_gem_attr(const package_equipment_t& piece, u32 kind);
int get_equipment_attr(const package_equipment_t& piece, u32 kind); // all three

void get_equipment_base_attrs(u32 itemId, u32 strengthenLevel, AttrArray& attrs);
void get_equipment_attach_attrs(const package_equipment_t& piece, AttrArray& attrs); // up to an empty one
void get_equipment_gem_attrs(const package_equipment_t& piece, AttrArray& attrs);
void get_equipment_attrs(const package_equipment_t& piece, AttrArray& attrs); // without the gems

// What washing can attach. Only the last two digits of the level count, so an item's id does for it.
int get_equipment_train_max_attr(u32 level, u32 kind);
constexpr int get_equipment_train_attr_count(u32 /*level*/) { return 3; }

int get_star_ston_attr(const star_ston_info_t& stone, u32 kind);
void get_star_ston_attrs(const star_ston_info_t& stone, AttrArray& attrs);

// The value raised by the book's percentage.
i64 calc_uniquekungfu_attr(const package_book_t& book, u32 kind, i64 value);

u32 get_fly_sword_attr(u32 swordLevel, u32 stars, u32 strengthenLevel, u32 kind);
void get_fly_sword_attrs(u32 swordLevel, u32 stars, u32 strengthenLevel, AttrArray& attrs);

// Bit n - 1 of `learned` stands for the skill whose index is n.
constexpr std::size_t guildSkillBytes = 64;
void get_guild_skill_attrs(bool inGuild, std::span<const u8> learned, AttrArray& attrs);

// A title's bonus above 1 is an amount, any other a share of the value.
f32 get_hero_title_bonus(const HeroTitleinfo_t& title, u32 kind);
double get_role_hero_title_attr(double value, f32 bonus, u32 kind);
u32 get_role_hero_title_attr(int titleIndex, u32 kind, u32 value);

// Followers, by the id of their card.
u32 get_follower_level(const follower_info_t& follower);
void get_follower_attrs(u32 itemId, u32 level, AttrArray& attrs);        // sets them, instead of adding
void get_follower_assist_attrs(u32 itemId, u32 level, AttrArray& attrs); // what it lends as a helper
f32 get_follower_skill_damage_boost(u32 skillLevel);                     // in percent, for its fight points
f32 get_follower_skill_blow(u32 skillLevel);                             // in percent of a plain blow
f32 get_follower_skill_trigger_probability(u32 skillLevel);              // in percent

} // namespace LIB_FORMULA
