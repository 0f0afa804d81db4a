/*
 * Reads the MONSTER elements of an XML table into records keyed by unitId, which getMonster() then
 * looks up. An unknown id, or an empty table, gives null.
 */
#include "ResourcesManager/MonsterConf.h"

bool MonsterConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "MonsterConf::loadFromFile xmlParseDoc Monster_config.xml failded",
        "MonsterConf::loadFromFile xmlDocGetRootElement Monster_config.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        return root.readMap("MONSTER", monsters, &MonsterUnitConf::unitId);
    });
}

void MonsterConf::unload() { *this = {}; }

const MonsterUnitConf* MonsterConf::getMonster(u32 id) const { return monsters.find(id); }
