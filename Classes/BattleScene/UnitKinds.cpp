#include "BattleScene/UnitKinds.h"

#include "ResourcesManager/GameData.h"

const SkillLevelBase_t* SkillCode::row() const {
    return code ? GameData::getSkillConf(id(), level()) : nullptr;
}
