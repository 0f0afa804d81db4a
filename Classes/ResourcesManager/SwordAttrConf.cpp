/*
 * Computes the table from formulas, with one running total that is never reset between swords.
 * Each sword first adds its own step and then one step per level, and the total is stored after
 * each level. The row of sword 2 at level 0 thus already holds sword 1 with all ten of its levels.
 */
#include "ResourcesManager/SwordAttrConf.h"

namespace {

// What a new sword adds: it grows with the square, and from the seventh on by another fifth each.
RoleAttrConf_t swordStep(u32 sword) {
    // The first sword has its own figures; the formula below would give it an attack of only 13.
    if (sword == 1)
        return {.hp = 500,
                .outAttack = 35,
                .outDef = 30,
                .inAttack = 35,
                .inDef = 30,
                .crit = 30,
                .toughness = 60,
                .reduceHurt = 2,
                .addHurt = 2,
                .recoverHP = 2};

    const double square = sword * sword;
    // Sword 7 gets 1.2 times the plain value, and sword 12 gets 2.2 times.
    const double growth = sword > 6 ? 1 + 0.2 * (sword - 6) : 1;
    // Fractions are cut off after the growth is applied: the attack of sword 7 is 176.6 times 1.2,
    // or 211.92, and becomes 211.
    const auto grown = [&](double value) { return static_cast<u32>(value * growth); };
    const u32 attack = grown(3.4 * square + 10), defence = grown(2.5 * square + 7);
    return {.hp = grown(59 * square + 90),
            .outAttack = attack,
            .outDef = defence,
            .inAttack = attack,
            .inDef = defence,
            .crit = grown(3.5 * square + 10),
            .toughness = grown(5 * square + 14),
            .reduceHurt = grown(3 * sword - 2),
            .addHurt = grown(2 * sword - 1),
            .recoverHP = 2};
}

// The levels raise the attributes in turn, twice round.
RoleAttrConf_t levelStep(u32 sword, u32 level) {
    // Without this, level 0 would fall into the default case below and add defence.
    if (level == 0) return {};
    // Sword 2 at level 3 has an attack of 64 + 6 = 70 and a defence of 50.
    const u32 attack = 32 * sword + 2 * level, defence = attack - 10 * sword;
    const u32 hurt = 2 * sword + level / 5;
    switch (level % 5) {
    case 1:
        return {.hp = 60 * level + 530 * sword, .crit = 3 * level + 32 * sword};
    case 2:
        return {.inAttack = attack, .toughness = 8 * level + 42 * sword};
    case 3:
        return {.outAttack = attack, .addHurt = hurt};
    case 4:
        return {.inDef = defence, .reduceHurt = hurt};
    default:
        // Levels 5 and 10 both come here, but only 5 adds toughness.
        return {.outDef = defence, .toughness = level == 5 ? 42 * sword + 40 : 0, .recoverHP = 2};
    }
}

} // namespace

bool SwordAttrConf::loadFromFile(const std::string&, bool) {
    RoleAttrConf_t total;
    for (int sword = 1; sword <= swordCount; ++sword) {
        total += swordStep(sword);
        // Level 0 adds nothing, so its row shows the sword as new.
        for (int level = 0; level <= maxLevel; ++level)
            rows.add(getMapKey(sword, level), total += levelStep(sword, level));
    }
    return true;
}

void SwordAttrConf::unload() { *this = {}; }

const RoleAttrConf_t* SwordAttrConf::getSwordAttr(int sword, int level) const {
    return rows.find(getMapKey(sword, level));
}
