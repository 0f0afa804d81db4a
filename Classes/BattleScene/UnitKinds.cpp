/*
 * Finds a skill's row: code 3012 means id 3, level 12.
 */
#include "BattleScene/UnitKinds.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SkillConf.h"

const SkillLevelBase_t* SkillCode::row() const {
    return code ? GameData::getSkillConf(id(), level()) : nullptr;
}
