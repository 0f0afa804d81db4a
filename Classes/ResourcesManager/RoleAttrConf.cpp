/*
 * Reads the attributes of each type of role at each level, and works out with them how far
 * training can raise six of them. The factors stand on the ROLE_TYPE element and hold for its
 * LEVEL rows, so they are read first. A row is stored under one number made of level and type,
 * which the getter builds again to find it. A load clears nothing first, and rows stored before a
 * failure stay.
 */
#include "ResourcesManager/RoleAttrConf.h"

#include "engine/log.h"

RoleAttrConf_t& RoleAttrConf_t::operator+=(const RoleAttrConf_t& other) {
    hp += other.hp;
    outAttack += other.outAttack;
    outDef += other.outDef;
    inAttack += other.inAttack;
    inDef += other.inDef;
    crit += other.crit;
    toughness += other.toughness;
    reduceHurt += other.reduceHurt;
    addHurt += other.addHurt;
    recoverHP += other.recoverHP;
    return *this;
}

bool RoleAttrConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "RoleAttrConf::loadFromFile xmlParseFile role_attr_config.xml failded",
        "RoleAttrConf::loadFromFile xmlDocGetRootElement role_attr_config.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader role : root.children("ROLE_TYPE")) {
            u32 roleType = 0;
            if (!role.require<u32>("ID", roleType)) return false;
            // The file gives inAttack before outDef, unlike the struct, so this order must not be
            // changed to match it.
            const auto [hp, outAttack, inAttack, outDef, inDef, toughness] = role.get<f32[6]>("roleFactor");
            logLine("Role Attr Factor[%f %f %f %f %f %f]", hp, outAttack, inAttack, outDef, inDef, toughness);

            for (ConfReader element : role.children("LEVEL")) {
                u32 level = 0;
                if (!element.require<u32>("LV", level)) return false;
                RoleAttrConf_t row;
                element.read(row);
                // An hp of 1000 with a factor of 0.5 gives 500 here.
                row.maxTrain = {.hp = row.hp * hp,
                                .outAttack = row.outAttack * outAttack,
                                .outDef = row.outDef * outDef,
                                .inAttack = row.inAttack * inAttack,
                                .inDef = row.inDef * inDef,
                                .toughness = row.toughness * toughness};
                // Level 5 of type 2 goes under 20005, and keys stay distinct while levels are
                // below 10000.
                rows.add(getMapKey(level, roleType), row);
            }
        }
        return true;
    });
}

void RoleAttrConf::unload() { *this = {}; }

const RoleAttrConf_t* RoleAttrConf::getRoleAttrConf(int level, int roleType) const {
    return rows.find(getMapKey(level, roleType));
}
