/*
 * Keeps a hero's growth and skills and turns them into the attributes of its unit. Changes to
 * nerve levels, force experience and skills store the value and post a notice; the unit gets its
 * new numbers when refreshBaseAttr adds up all the sources again. getFightPoint runs that sum
 * itself before it rates the hero.
 */
#include "HeroData.h"

#include "GameHooks.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/HeroFormulas.h"
#include "Rules/Limits.h"
#include "UserData.h"
#include "Utility/Saturating.h"
#include "engine/notifications.h"

using namespace LIB_FORMULA;

namespace {

// Both helpers read decimal digits. The skill id 1203 belongs to slot 3; at level 15 its code is
// 1203 * 1000 + 15 = 1203015, and the last three digits give the level back. A level must
// therefore stay below 1000.
u32 slotOf(int skillId) { return u32(skillId) % 100; }
int levelOf(u32 skillCode) { return int(skillCode % 1000); }

} // namespace

// Growing

void HeroData::addExp(u64 amount) {
    // The level is read before and after the gain, as gainExp may raise it. A gain over several
    // levels still sends one level notice, which carries the old level.
    const int before = int(getLV());
    gainExp(Limits::countedGain(getExp(), amount));
    const int after = int(getLV());
    if (amount != 0) post("EXPCHANGE_NOTE");
    if (after <= before) return;

    post("LVCHANGE_NOTE", before);
    post("ATTRBITECHANGE_NOTE");
    gameHooks().requestTaskList();
}

void HeroData::addNerveLevel(int levels) {
    nerveLevel = saturatingSum(nerveLevel, levels);
    post("ATTRBITECHANGE_NOTE");
}

void HeroData::addInForceExp(i64 amount) {
    inForceExp = Limits::changed(inForceExp, amount);
    post("ATTRBITECHANGE_NOTE");
}

// Skills

int HeroData::getSKillLv(int skillId) const {
    const u32 slot = slotOf(skillId);
    // The lower slots hold id and level in one number, the passive ones a level alone. This test
    // also keeps the unsigned subtraction below from wrapping; a slot past the passive ones counts
    // as level 0.
    if (slot < firstPassiveSlot) return levelOf(skills[slot]);
    return slot - firstPassiveSlot < passiveLevels.size() ? passiveLevels[slot - firstPassiveSlot] : 0;
}

void HeroData::skillLvChange(int skillId, int level) {
    const u32 slot = slotOf(skillId);
    // The id is stored along with the level, so this also fills an empty slot or replaces the
    // skill in it. A slot past the passive ones changes nothing, though the notice still goes out.
    if (slot < firstPassiveSlot) skills[slot] = u32(skillId) * 1000 + u32(level);
    else if (slot - firstPassiveSlot < passiveLevels.size())
        passiveLevels[slot - firstPassiveSlot] = u16(level);
    post("ATTRBITECHANGE_NOTE");
}

RoleAttrConf_t HeroData::getBuffAttr() const { return passiveSkillAttrs(u32(roleId), passiveLevels); }

void HeroData::sumAllUnionSkillAttributes() {
    // The guildId in UserData is the player's own and says nothing about another hero, who
    // therefore counts as a guild member.
    const bool isInGuild = !isOwn || UserData::sharedInstance()->guildId != 0;
    AttrArray attrs{};
    get_guild_skill_attrs(isInGuild, guildSkillBits, attrs);

    unionSkillAttr = {.hp = attrs[attrHp],
                      .outAttack = attrs[attrOutAttack],
                      .outDefence = attrs[attrOutDefence],
                      .inAttack = attrs[attrInAttack],
                      .inDefence = attrs[attrInDefence],
                      .crit = attrs[attrCrit],
                      .toughness = attrs[attrToughness]};
}

// Attributes

const RoleAttrConf_t* HeroData::getBaseAttr() const {
    return GameData::getRoleAttrConf(int(getLV()), roleId);
}

int HeroData::getExtraAttr(u32 kind) const {
    const u32 ofSword = swordLevel ? get_fly_sword_attr(swordLevel, swordStars, swordStrengthen, kind) : 0;
    return int(RoleData::getExtraAttr(kind) + i64(ofSword));
}

void HeroData::refreshBaseAttr() {
    sumAllUnionSkillAttributes();
    const HeroUnionSkillAttrConf_t& guild = unionSkillAttr;
    const RoleAttrConf_t* const base = getBaseAttr();
    // The guild's values are listed by position, after an unused 0, with toughness before crit.
    // HeroUnionSkillAttrConf_t declares these two the other way round, so its order must not be
    // copied here. A level without a row in the table adds zeros.
    const AttrArray sources[] = {
        base ? toAttrArray(*base) : AttrArray{},
        GameData::getRoleNerve(nerveLevel)->totals,
        toAttrArray(getBuffAttr()),
        {0,
         guild.hp,
         guild.outAttack,
         guild.outDefence,
         guild.inAttack,
         guild.inDefence,
         guild.toughness,
         guild.crit},
    };

    ByAttribute<i64> attrs = trainedAndExtraAttrs();
    for (const u32 kind : allAttributes) {
        for (const AttrArray& source : sources) attrs[kind] += source[kind];
        // Runs after the inner loop, so that it gets the sum of all the sources and not a part of
        // it.
        attrs[kind] = CalcPercentAttr(attrs[kind], kind);
    }
    fillUnit(attrs);

    // The title is added to the finished unit, so fillUnit must come first, and what the title
    // gives does not pass through CalcPercentAttr.
    if (const HeroTitleinfo_t* const title = GameData::getHTFromIndex(titleIndex)) addHTAttri(*title);
}

void HeroData::addHTAttri(const HeroTitleinfo_t& title) { addTitle(unit, title); }

int HeroData::getFightPoint() {
    refreshBaseAttr();
    // The skill in slot 0 is passed apart from the four in slots 1 to 4; the passive ones count
    // through the unit's attributes.
    return heroFightPoint(unit, skills[0], std::span(skills).subspan<1, 4>());
}
