// The server works out the same numbers, so the order of operations and where they are done in single or in
// double precision are part of each rule.
#include "Rules/AttributeFormulas.h"

#include "ResourcesManager/FlySwordConfig.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Utility/Bits.h"
#include "Utility/Saturating.h"
#include "engine/log.h"

#include <cmath>

namespace LIB_FORMULA {

namespace {

// A kind that isAttribute refuses reads as zero and never reaches the subscript, so callers may
// pass a kind straight from a table.
template <class T> T valueOf(const ByAttribute<T>& values, u32 kind) {
    return isAttribute(kind) ? values[kind] : T();
}

// The class is judged from the id before the table is asked. A wrong class and an unknown id both
// give null, so callers need one check.
const item* itemOfClass(u32 itemId, ItemClass wanted) {
    return itemClassOf(itemId) == wanted ? GameData::getItem(itemId) : nullptr;
}

// Of a piece of equipment or a star stone.
ByAttribute<double> baseValues(const item& thing) {
    // The order is that of the attribute kinds, with nothing at 0. Toughness comes from
    // base_defcrit, and recovery has no column here, so it stays 0.
    return {0,
            double(thing.base_hp),
            thing.base_outatt,
            thing.base_outdef,
            thing.base_inatt,
            thing.base_indef,
            thing.base_defcrit,
            thing.base_crit,
            0,
            double(thing.reduce_hurt),
            double(thing.addhurt)};
}

// The last two digits of the type are the attribute kind: a type ending in 07 gives 7, crit. The
// result can be no attribute at all, so check it before indexing.
u32 gemKind(const item& gem) { return u32(gem.item_type % 100); }

u32 strengthenPercent(u32 strengthenLevel) {
    // Level 0 is not looked up. An unknown level counts as 0 percent, which leaves the sword its
    // plain values.
    const auto* strong = strengthenLevel ? GameData::getFlySwordStrongInfo(strengthenLevel) : nullptr;
    return strong ? strong->effect : 0;
}

AttrArray swordValues(u32 swordLevel, u32 stars) {
    const auto* row = GameData::pSwordAttrConf->getSwordAttr(int(swordLevel), int(stars));
    return row ? toAttrArray(*row) : AttrArray{};
}

} // namespace

AttrArray toAttrArray(const RoleAttrConf_t& attrs) {
    return {0,
            u32(attrs.hp),
            attrs.outAttack,
            attrs.outDef,
            attrs.inAttack,
            attrs.inDef,
            attrs.toughness,
            attrs.crit,
            attrs.recoverHP,
            attrs.reduceHurt,
            attrs.addHurt};
}

// Fight points

int cal_role_fight_by_attrs(const AttrArray& attrs) {
    // The first operand is made a double so that the sum of two large u32 values cannot wrap.
    const double attacks = 3 * (double(attrs[attrOutAttack]) + attrs[attrInAttack]);
    const double defences = 2 * (double(attrs[attrOutDefence]) + attrs[attrInDefence]);
    // The fraction is dropped once, after everything is added. With 1000 HP, 100 outer attack, 50
    // outer defence and 10 crit: 500 + 300 + 100 + 15 = 915.
    return truncated<int>(0.5 * attrs[attrHp] + attacks + defences + 1.5 * attrs[attrCrit] +
                          attrs[attrToughness] + 3.0 * attrs[attrReduceHurt] + 5.0 * attrs[attrAddHurt] +
                          3.0 * attrs[attrRecoverHp]);
}

int getFightPoint(const RoleAttrConf_t& attrs) { return cal_role_fight_by_attrs(toAttrArray(attrs)); }

int getFightPoint(const RoleNerveConf_t& nerve) { return cal_role_fight_by_attrs(nerve.totals); }

int getBattleFollowerFightPoint(u32 itemId, u32 level, u32 skillLevel) {
    AttrArray attrs{};
    get_follower_attrs(itemId, level, attrs);

    // Both are percentages, so their product times 0.0001 is the average share that the skill adds
    // to a blow. At skill level 5 that is 90 * 34 * 0.0001 = 0.306, and an attack of 1000 counts
    // as 1306. Level 0 changes nothing.
    const f32 boost = get_follower_skill_damage_boost(skillLevel);
    const f32 probability = get_follower_skill_trigger_probability(skillLevel);
    for (const u32 kind : {attrOutAttack, attrInAttack}) {
        const f32 attack = f32(attrs[kind]);
        attrs[kind] = truncated<u32>(attack + attack * boost * probability * 0.0001f);
    }
    return cal_role_fight_by_attrs(attrs);
}

// The points are those of the whole array, so anything the caller left in it counts too. The lent
// attributes stay there for the caller to use.
int getAssistFollowerBoostedFightPoint(u32 itemId, u32 level, AttrArray& attrs) {
    get_follower_assist_attrs(itemId, level, attrs);
    return cal_role_fight_by_attrs(attrs);
}

int getFightPointForSeriesEquipments(u8 series, u32 level) {
    AttrArray attrs{};
    for (u32 id = 40010; id <= 45110; id += 100) {
        const item* piece = GameData::getItem(id);
        if (!piece || u32(piece->level) != level || piece->series != series) continue;
        // The level serves twice: it selects the pieces and is also their strengthen level. The
        // piece is known to exist, so the -1 for an unknown item cannot enter the sum.
        for (const u32 kind : allAttributes) attrs[kind] += u32(get_equipment_base_attr(id, level, kind));
    }
    return cal_role_fight_by_attrs(attrs);
}

int getFightPointForAllDiamonds(u32 level) {
    AttrArray attrs{};
    for (u32 id = 20701; id <= 20999; ++id) {
        const item* gem = GameData::getItem(id);
        if (!gem || u32(gem->level) != level || !isAttribute(gemKind(*gem))) continue;
        // This is how many gems of one kind are counted: a toughness gem with an effect of 40 adds
        // 240, any other 120.
        const u32 sockets = gemKind(*gem) == attrToughness ? 6 : 3;
        attrs[gemKind(*gem)] += sockets * u32(gem->effect);
    }
    return cal_role_fight_by_attrs(attrs);
}

int getFightPointForAllStarStone(u32 count) {
    constexpr int bestQuality = 5;
    AttrArray attrs{};
    for (u32 id = 110001; id <= 110100; ++id) {
        const item* stone = GameData::getItem(id);
        if (stone && stone->quarty == bestQuality) get_star_ston_attrs({.item_id = id, .level = 1}, attrs);
    }
    // Each stone was added at level 1, and the points are multiplied only after their fraction is
    // gone: 100.5 points and a count of 3 give 300, not 301.
    return int(count * u32(cal_role_fight_by_attrs(attrs)));
}

// Equipment

int get_equipment_base_attr(u32 itemId, u32 strengthenLevel, u32 kind) {
    const item* piece = GameData::getItem(itemId);
    if (!piece) return -1;
    if (kind < attrHp || kind > attrCrit) return 0;

    // A new tier starts every ten levels: levels 0 to 9 are tier 1, level 45 is tier 5.
    const u32 tier = u32(piece->level / 10 + 1);
    const f32 growth = piece->equip_fac;
    if (kind == attrHp) {
        const u32 base = piece->base_hp;
        if (i32(base) < 0) return 0;
        // The products with the base are taken in whole numbers, the rest in single precision.
        // With a base of 100, item level 20, strengthen level 10 and a growth of 1.5: 300 + 1500 +
        // 127.5, cut to 1927.
        return truncated<int>(f32(tier * base) + f32(strengthenLevel * base) * growth + growth * 85);
    }

    const f32 base = f32(baseValues(*piece)[kind]);
    // Without this, the head start below would give a piece attributes that its item does not
    // have.
    if (std::abs(base) < 0.000001) return 0;
    // Crit counts double per tier but not per strengthen level. A base of 4 at tier 3, strengthen
    // level 10 and growth 1.5 gives 24 + 60 + 15 = 99.
    const f32 perTier = kind == attrCrit ? 2 * base : base;
    const f32 headStart = kind == attrOutAttack || kind == attrInAttack ? 45 : 10;
    return truncated<int>(perTier * f32(tier) + base * f32(strengthenLevel) * growth + growth * headStart);
}

int get_equipment_attach_attr(const package_equipment_t& piece, u32 kind) {
    u32 sum = 0;
    // An empty entry is passed over and later ones still count, whereas
    // get_equipment_attach_attrs() stops there. Asking for attrNone gives 0, whatever values the
    // empty entries hold.
    for (const auto& attached : piece.attach_attrs)
        if (kind != attrNone && attached.attr_kind == kind) sum += attached.attr_value;
    return int(sum);
}

int get_equipment_gem_attr(const package_equipment_t& piece, u32 kind) {
    AttrArray attrs{};
    get_equipment_gem_attrs(piece, attrs);
    return int(valueOf(attrs, kind));
}

int get_equipment_attr(const package_equipment_t& piece, u32 kind) {
    const i64 base = get_equipment_base_attr(piece.item_id, piece.strengthen_level, kind);
    return int(base + get_equipment_attach_attr(piece, kind) + get_equipment_gem_attr(piece, kind));
}

void get_equipment_base_attrs(u32 itemId, u32 strengthenLevel, AttrArray& attrs) {
    const item* piece = GameData::getItem(itemId);
    if (!piece) return;
    // HP is left out when the item has none, because the single form would still return growth *
    // 85 for a base of 0. The other kinds return 0 for themselves.
    for (u32 kind = piece->base_hp > 0 ? attrHp : attrOutAttack; kind <= attrCrit; ++kind)
        attrs[kind] += u32(get_equipment_base_attr(itemId, strengthenLevel, kind));
}

void get_equipment_attach_attrs(const package_equipment_t& piece, AttrArray& attrs) {
    for (const auto& attached : piece.attach_attrs) {
        // This also guards the subscript below, since the kind comes from the record.
        if (!isAttribute(attached.attr_kind)) break;
        attrs[attached.attr_kind] += attached.attr_value;
    }
}

void get_equipment_gem_attrs(const package_equipment_t& piece, AttrArray& attrs) {
    for (const u32 gemId : piece.gem_slots) {
        // Slot values 0 and 1 are not looked up as gems.
        const item* gem = gemId > 1 ? GameData::getItem(gemId) : nullptr;
        if (gem && isAttribute(gemKind(*gem))) attrs[gemKind(*gem)] += u32(gem->effect);
    }
}

void get_equipment_attrs(const package_equipment_t& piece, AttrArray& attrs) {
    get_equipment_base_attrs(piece.item_id, piece.strengthen_level, attrs);
    get_equipment_attach_attrs(piece, attrs);
}

int get_equipment_train_max_attr(u32 level, u32 kind) {
    struct Curve {
        double exponent, factor, divisor;
    };
    static constexpr ByAttribute<Curve> curves = {{{},
                                                   {1.22, 100, 0.8}, // HP
                                                   {1.23, 23, 1.2},  // outer attack
                                                   {1.15, 10, 0.4},  // outer defence
                                                   {1.23, 23, 1.2},  // inner attack
                                                   {1.15, 10, 0.4},  // inner defence
                                                   {1.23, 16, 1},    // toughness
                                                   {1.23, 8, 2},     // crit
                                                   {0.8, 8, 1.2},    // recovery
                                                   {0.8, 16, 1},     // damage reduction
                                                   {0.9, 16, 1}}};   // damage bonus
    // The table's first row has a divisor of 0, so attrNone must not get past here.
    if (!isAttribute(kind)) return 0;
    const Curve& curve = curves[kind];
    // The power is taken in double and rounded to single before the fraction is cut, which can
    // lift a value just below a whole number. Level 50 and toughness give about 1967.2, so 1967; a
    // level that is a multiple of 100 gives 0.
    return int(f32(std::pow(double(level % 100), curve.exponent) * curve.factor / curve.divisor));
}

// Star stones, books, swords, guild skills, titles

int get_star_ston_attr(const star_ston_info_t& stone, u32 kind) {
    const item* record = itemOfClass(stone.item_id, ItemClass::starStone);
    // The base becomes a whole number before the level multiplies it, so no fraction grows with
    // the level.
    return record ? int(truncated<u32>(valueOf(baseValues(*record), kind)) * stone.level) : 0;
}

void get_star_ston_attrs(const star_ston_info_t& stone, AttrArray& attrs) {
    for (const u32 kind : allAttributes) attrs[kind] += u32(get_star_ston_attr(stone, kind));
}

i64 calc_uniquekungfu_attr(const package_book_t& book, u32 kind, i64 value) {
    const item* record = GameData::getItem(book.item_id);
    if (!record) return value;
    const AttrArray percents = {0,
                                record->life,
                                record->outAtt,
                                record->outDef,
                                record->inAtt,
                                record->inDef,
                                record->toughness,
                                record->crit};
    // Kinds after crit have no percentage, yet their value still passes through single precision:
    // 16777217 comes back as 16777216. A book of 15 percent turns 1000 into 1150.
    return truncated<i64>(f32(f32(value) * (1 + valueOf(percents, kind) * 0.01)));
}

u32 get_fly_sword_attr(u32 swordLevel, u32 stars, u32 strengthenLevel, u32 kind) {
    const u32 value = valueOf(swordValues(swordLevel, stars), kind);
    // The bonus is cut to a whole number before it is added, while get_fly_sword_attrs()
    // multiplies once by the whole factor. The two can differ by one, so neither can be written in
    // terms of the other.
    return value + u32(value * strengthenPercent(strengthenLevel) * 0.01);
}

void get_fly_sword_attrs(u32 swordLevel, u32 stars, u32 strengthenLevel, AttrArray& attrs) {
    const AttrArray values = swordValues(swordLevel, stars);
    const double factor = 1 + strengthenPercent(strengthenLevel) * 0.01;
    for (const u32 kind : allAttributes) attrs[kind] += truncated<u32>(values[kind] * factor);
}

void get_guild_skill_attrs(bool inGuild, std::span<const u8> learned, AttrArray& attrs) {
    if (!inGuild || !GameData::pGuildSkillConf) return;

    // At most 512 skills are read, and a shorter span is taken as it is.
    learned = learned.first(std::min(learned.size(), guildSkillBytes));
    for (const GuildSkill_t& skill : GameData::pGuildSkillConf->getGuildSkillVec()) {
        // The cast comes before the subtraction, so an index of 0 becomes -1 instead of wrapping
        // to a huge number.
        if (!hasBit(learned, i64(skill.index) - 1)) continue;
        const ByAttribute<i32> values = {0,
                                         skill.HpValue,
                                         skill.OutAttackValue,
                                         skill.OutDefValue,
                                         skill.InAttackValue,
                                         skill.InDefValue,
                                         skill.ToughnessValue,
                                         skill.CritValue};
        // A negative table value still lowers the sum, because unsigned addition wraps: 100 and -5
        // give 95.
        for (const u32 kind : allAttributes) attrs[kind] += u32(values[kind]);
    }
    // These are the array's totals, including whatever the caller had added before.
    logLine("print guild skill attrs:HP[%d] OUT_ATK[%d] IN_ATK[%d] OUT_DEF[%d] IN_DEF[%d] TOUGH[%d] CRIT[%d]",
            attrs[attrHp],
            attrs[attrOutAttack],
            attrs[attrInAttack],
            attrs[attrOutDefence],
            attrs[attrInDefence],
            attrs[attrToughness],
            attrs[attrCrit]);
}

f32 get_hero_title_bonus(const HeroTitleinfo_t& title, u32 kind) {
    return valueOf<f32>({0,
                         title.hp,
                         title.outatk,
                         title.outdef,
                         title.inatk,
                         title.indef,
                         title.toughness,
                         title.crit,
                         title.rhp,
                         title.rhurt,
                         title.addhurt},
                        kind);
}

double get_role_hero_title_attr(double value, f32 bonus, u32 kind) {
    if (!isAttribute(kind)) return value;
    // On a value of 1000, a bonus of 50 gives 1050 and one of 0.25 gives 1250. Exactly 1 is still
    // a share and doubles the value.
    return bonus > 1 ? value + bonus : value * (bonus + 1);
}

u32 get_role_hero_title_attr(int titleIndex, u32 kind, u32 value) {
    const HeroTitleinfo_t* title = GameData::getHTFromIndex(u32(titleIndex));
    if (!title || !isAttribute(kind)) return value;
    // Above 2^24 this rounding can change the last digits. A value without a title or a valid kind
    // has already been returned untouched.
    const double rounded = f32(value);
    return truncated<u32>(f32(get_role_hero_title_attr(rounded, get_hero_title_bonus(*title, kind), kind)));
}

// Followers

u32 get_follower_level(const follower_info_t& follower) {
    const item* card = GameData::getItem(follower.item_id);
    // The level depends on the card's quarty as well as on the experience, so an unknown card
    // falls back to level 1.
    return card ? GameData::getFollowerLevelByExp(follower.exp, card->quarty) : 1;
}

void get_follower_attrs(u32 itemId, u32 level, AttrArray& attrs) {
    const item* card = itemOfClass(itemId, ItemClass::card);
    if (!card) return;

    const FollowerConf_t* row = GameData::pFollowerConfig->getFollowerConf(level);
    const PartnerConf_t* partner = GameData::getPartnerConf(u32(card->partnerID));
    // A missing row leaves the array as it was, so a caller who cleared it reads zeros.
    if (!row || !partner) {
        logLine("follower_attrs err itemid %u level %u partnerId %u pFollow %p pPartner %p",
                itemId,
                level,
                u32(card->partnerID),
                static_cast<const void*>(row),
                static_cast<const void*>(partner));
        return;
    }

    // The rank multiplies all growth. With a quarty_fac of 1 and card level 2 it is 6, so a base
    // of 200, a row value of 50 and a growth of 1.5 give 200 + 450 = 650.
    const f32 rank = card->quarty_fac + 3 + (card->level == 2 ? 2 : 0);
    const auto grown = [rank](u32 base, u32 ofLevel, f32 growth) {
        return truncated<u32>(f32(base) + f32(ofLevel) * rank * growth);
    };
    // Only the kinds up to crit are overwritten; the rest keep what the caller had.
    attrs[attrHp] = grown(partner->life, row->life, partner->life_fac);
    attrs[attrOutAttack] = grown(partner->outAtt, row->outAttack, partner->outAtt_fac);
    attrs[attrOutDefence] = grown(partner->outDef, row->outDef, partner->outDef_fac);
    attrs[attrInAttack] = grown(partner->inAtt, row->inAttack, partner->inAtt_fac);
    attrs[attrInDefence] = grown(partner->inDef, row->inDef, partner->inDef_fac);
    attrs[attrToughness] = grown(partner->toughness, row->toughness, partner->toughness_fac);
    attrs[attrCrit] = grown(partner->crit, row->crit, partner->crit_fac);
}

void get_follower_assist_attrs(u32 itemId, u32 level, AttrArray& attrs) {
    const item* card = itemOfClass(itemId, ItemClass::card);
    if (!card) return;

    constexpr u32 lentPercent = 30;
    // A separate array is needed because get_follower_attrs() overwrites, which would wipe out
    // what the caller has summed so far.
    AttrArray own{};
    get_follower_attrs(itemId, level, own);
    for (const u32 kind : card->helper) {
        // attrNone ends the list, while a kind that is merely unknown is skipped.
        if (kind == attrNone) break;
        // Multiplying first keeps the precision: 155 lends 46, where dividing first would leave
        // 30.
        if (isAttribute(kind)) attrs[kind] += own[kind] * lentPercent / 100;
    }
}

f32 get_follower_skill_damage_boost(u32 skillLevel) {
    // Levels 1, 2 and 3 give 10, 30 and 50. The test also keeps level 0 from wrapping in the
    // subtraction.
    return skillLevel ? f32((skillLevel - 1) * 20 + 10) : 0;
}

// One step ahead of the boost: level 0 already gives 10, and level 1 gives 30.
f32 get_follower_skill_blow(u32 skillLevel) { return get_follower_skill_damage_boost(skillLevel + 1); }

f32 get_follower_skill_trigger_probability(u32 skillLevel) {
    // Level 1 gives 10 and level 16 reaches 100. Nothing here caps higher levels.
    return skillLevel ? f32(skillLevel * 6 + 4) : 0;
}

} // namespace LIB_FORMULA
