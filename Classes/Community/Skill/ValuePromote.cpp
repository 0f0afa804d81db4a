/*
 * Answers yes or no from the current user data and the cost tables, and changes nothing. The check
 * without parameters runs the one for a single skill over the hero's skills at their present
 * levels.
 */
#include "Community/Skill/ValuePromote.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"

#include <algorithm>

bool ValuePromote::canPromoteSkill(int skillId, int level) {
    const UserData& user = *UserData::sharedInstance();
    const SkillLevel_t* const next = GameData::pSkillConf->getSkillLevel(skillId, level + 1);
    // Level 0 is refused because such a skill is not learned, and a level equal to the hero's
    // because a skill can't pass him.
    return level > 0 && level < i64(user.hero->getLV()) && next && next->costPower < user.getPower() &&
           next->costYXB < user.getyxb();
}

bool ValuePromote::canPromoteSkill() {
    const HeroData& hero = *UserData::sharedInstance()->hero;
    // The numbers of the skills looked at; with role 3, number 8 is skill 3008.
    return std::ranges::any_of(std::array{1, 2, 3, 4, 8, 9, 10, 11}, [&](int number) {
        const int id = hero.roleId * 1000 + number;
        return canPromoteSkill(id, hero.getSKillLv(id));
    });
}

bool ValuePromote::canPromoteNerve() {
    const UserData& user = *UserData::sharedInstance();
    return i64(user.getNerveValue()) >= GameData::getRoleNerve(user.hero->getNerveLevel() + 1)->need_air;
}

bool ValuePromote::canPromoteEquip() {
    const UserData& user = *UserData::sharedInstance();
    for (const RoleData* role : user.getBattleRoleArray()) {
        for (const auto& [slot, piece] : role->equipment) {
            // Slots without a worn piece are skipped before any price is worked out.
            if (role->hasEquipItem(slot) && piece.strengthen_level < user.hero->getLV() &&
                LIB_FORMULA::get_strengthen_silver(piece.item_id, piece.strengthen_level) < user.getyxb())
                return true;
        }
    }
    return false;
}
