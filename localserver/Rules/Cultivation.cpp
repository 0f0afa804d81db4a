// The hero's skills.
#include "Network/Messages/Cultivation.h"
#include "ResourcesManager/GameData.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

cli_user_get_skill_out getSkills(World& world, Role&, const cli_user_get_skill_in& request) {
    const Role& owner = required(world.findRole(request.user_id), Error::unknownPlayer);
    cli_user_get_skill_out reply;
    for (const SkillConf_t* skill : GameData::getHeroSkillVec(owner.role_id))
        if (const u32 level = owner.skillLevel(skill->ID)) reply.skills.push_back({skill->ID, level});
    return reply;
}

cli_user_upgrade_skill_out upgradeSkill(World&, Role& role, const cli_user_upgrade_skill_in& request) {
    const SkillConf_t& skill = required(GameData::getSkillConf(request.skill_id), Error::badData);
    require(skill.ID / 1000 == role.role_id && request.level == role.skillLevel(skill.ID) + 1,
            Error::badData);
    require(request.level <= skill.levelCount, Error::topLevel);
    role.requireLevel(std::max(skill.LEVEL, request.level));
    require(skill.taskID == 0 || contains(role.tasks_done, skill.taskID), Error::notOpen);
    require(GameData::isEnableUnlockSkill(skill.ID, [&](u32 id) { return role.skillLevel(id); }),
            Error::notOpen);

    const SkillLevel_t& price =
        required(GameData::pSkillConf->getSkillLevel(skill.ID, request.level), Error::topLevel);
    role.take(ItemId::silver, price.costYXB);
    role.take(ItemId::power, price.costPower);
    role.setSkillLevel(skill.ID, request.level);
    return {.skill_id = skill.ID,
            .level = request.level,
            .silver_cost = price.costYXB,
            .power_cost = price.costPower};
}

// Each skill has a slot of its own, so there is nothing to change.
cli_user_change_skill_out changeSkill(World&, Role& role, const cli_user_change_skill_in&) {
    return {role.skills};
}

const Rules rules = {
    rule(Cmd::getSkills, getSkills),
    rule(Cmd::upgradeSkill, upgradeSkill),
    rule(Cmd::changeSkill, changeSkill),
};

} // namespace

} // namespace Server
