/*
 * Builds a hero's numbers on a UnitBaseConf in steps. lentByHelpers() and passiveSkillAttrs()
 * gather amounts for the caller to sum; setAttributes() then overwrites the unit, addTitle()
 * raises what it finds there, and heroFightPoint() reads the result. A title added before
 * setAttributes() is therefore lost, and fight points counted before addTitle() lack it. Nothing
 * is kept here between calls.
 */
#include "Rules/HeroFormulas.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/AttributeFormulas.h"
#include "Utility/Saturating.h"

namespace LIB_FORMULA {

// Any but the HP.
static f32& attributeOf(UnitBaseConf& unit, u32 kind) {
    // Indexed by attribute kind, so the order must stay that of the kinds. The two null entries
    // have no f32 member to point to; callers start at attrOutAttack and treat maxHP by itself.
    static constexpr ByAttribute<f32 UnitBaseConf::*> members = {nullptr,
                                                                 nullptr,
                                                                 &UnitBaseConf::outAttack,
                                                                 &UnitBaseConf::outDef,
                                                                 &UnitBaseConf::inAttack,
                                                                 &UnitBaseConf::inDef,
                                                                 &UnitBaseConf::toughness,
                                                                 &UnitBaseConf::crit,
                                                                 &UnitBaseConf::recoverHP,
                                                                 &UnitBaseConf::reduceHurt,
                                                                 &UnitBaseConf::addHurt};
    return unit.*members[kind];
}

AttrArray lentByHelpers(std::span<const follower_info_t> followers) {
    AttrArray attrs{};
    int places = 3;
    for (const follower_info_t& follower : followers) {
        // A follower elsewhere uses up no place; the first three that match, in the order of the
        // span, count.
        if (follower.position < followerHelpsHero || follower.position >= followerHelpsFighter) continue;
        get_follower_assist_attrs(follower.item_id, get_follower_level(follower), attrs);
        if (--places == 0) break;
    }
    return attrs;
}

RoleAttrConf_t passiveSkillAttrs(u32 roleId, std::span<const u16> levels) {
    RoleAttrConf_t buff;
    for (u32 i = 0; i < levels.size(); ++i) {
        // Index 0 is slot 8: for role 2, levels[1] belongs to skill 2009. A slot without a row
        // adds nothing.
        const auto* skill = GameData::getSkillConf(roleId * 1000 + firstPassiveSlot + i, levels[i]);
        if (!skill) continue;
        buff += {.hp = skill->HPValue,
                 .outAttack = skill->OutAttackValue,
                 .outDef = skill->OutDefValue,
                 .inAttack = skill->InAttackValue,
                 .inDef = skill->InDefValue,
                 .crit = skill->CritPrecent,
                 .toughness = skill->defCritValue,
                 .reduceHurt = skill->ReducehurtValue,
                 .addHurt = skill->AddhurtValue};
    }
    return buff;
}

void setAttributes(UnitBaseConf& unit, const ByAttribute<i64>& attrs) {
    unit.maxHP = u64(attrs[attrHp]);
    for (u32 kind = attrOutAttack; kind <= attrAddHurt; ++kind) attributeOf(unit, kind) = f32(attrs[kind]);
}

// Works on the unit's present values, so a second call would raise them again.
void addTitle(UnitBaseConf& unit, const HeroTitleinfo_t& title) {
    const auto raised = [&](double value, u32 kind) {
        return get_role_hero_title_attr(value, get_hero_title_bonus(title, kind), kind);
    };
    unit.maxHP = u64(truncated<i64>(raised(double(i64(unit.maxHP)), attrHp)));
    for (u32 kind = attrOutAttack; kind <= attrAddHurt; ++kind)
        attributeOf(unit, kind) = f32(raised(attributeOf(unit, kind), kind));
}

int heroFightPoint(const UnitBaseConf& unit, u32 comboSkill, std::span<const u32, 4> battleSkills) {
    // The remainder is the level: a combo skill at level 5 and four battle skills at level 3 add
    // 500 + 4 * 150 = 1100. An empty slot, 0, adds nothing.
    i64 points = i64(unit.getFightPoint()) + 100 * (comboSkill % 1000);
    for (const u32 skill : battleSkills) points += 50 * (skill % 1000);
    return truncated<int>(double(points));
}

} // namespace LIB_FORMULA
