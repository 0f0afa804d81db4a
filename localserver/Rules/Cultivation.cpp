// The hero's skills, training and meridians.
#include "localserver/Rules/Cultivation.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/CostFormulas.h"
#include "Rules/EquipAttribute.h"
#include "localserver/Rules.h"
#include "localserver/Rules/Common.h"

namespace Server {

namespace {

// At level 10 a hero has 120 points to share among the four trained attributes.
constexpr u32 potentialALevel = 12;
constexpr u32 nerveLocksAt = 30 * 60; // seconds of rest; it opens again when all have passed

// Skills

cli_user_get_skill_out getSkills(World& world, Role&, const cli_user_get_skill_in& request) {
    // The request may name another player, so the skills are those of that player's hero and not
    // of the caller.
    const Role& owner = required(world.findRole(request.user_id), Error::unknownPlayer);
    cli_user_get_skill_out reply;
    for (const SkillConf_t* skill : GameData::getHeroSkillVec(owner.role_id))
        if (const u32 level = owner.skillLevel(skill->ID)) reply.skills.push_back({skill->ID, level});
    return reply;
}

cli_user_upgrade_skill_out upgradeSkill(World&, Role& role, const cli_user_upgrade_skill_in& request) {
    const SkillConf_t& skill = required(GameData::getSkillConf(request.skill_id), Error::badData);
    // The thousands of a skill's ID name its hero: 2005 / 1000 is 2. The level asked for must be
    // exactly the next one, so a request that arrives twice is not paid twice.
    require(skill.ID / 1000 == role.role_id && request.level == role.skillLevel(skill.ID) + 1,
            Error::badData);
    require(request.level <= skill.levelCount, Error::topLevel);
    // The hero may not be below the skill's own requirement nor below its new level: with LEVEL
    // 20, skill level 5 needs hero level 20 and skill level 25 needs 25.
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

// Training

// The last result. Its changes are those of the four attributes below.
RECORD(Training, (u8, waits), (i32[4], changes))
const RoleState<Training> trainingOf("training");

// What has been trained of the four attributes from outer attack to inner defence.
constexpr i32 cli_user_login_out::*trainedValues[] = {&Role::trained_out_attack,
                                                      &Role::trained_out_defence,
                                                      &Role::trained_in_attack,
                                                      &Role::trained_in_defence};

// The order of the names must be that of trainedValues, since the changes are told apart only by
// their index.
cli_user_train_base_attr_out trainingResult(const Role& role) {
    const auto [outAttack, outDefence, inAttack, inDefence] = trainingOf(role).changes;
    return {.role_id = role.role_id,
            .out_attack = outAttack,
            .out_defence = outDefence,
            .in_attack = inAttack,
            .in_defence = inDefence};
}

// The result waits, in place of any before it.
cli_user_train_base_attr_out train(World& world, Role& role, const cli_user_train_base_attr_in& request) {
    const LIB_FORMULA::TrainingTerms terms = LIB_FORMULA::get_train_terms(request.train_kind);
    require(request.role_id == role.role_id && terms.rounds > 0, Error::badData);
    require(potentialOf(role) > 0, Error::itemsLacking);
    payForReply(role, {{LIB_FORMULA::trainingPill, terms.pills}, {ItemId::gold, terms.gold}});

    const auto chance = [&](i32 limit) { return i32(world.below(limit)); };
    // The earlier result is dropped here. The hero's attributes stay as they are until
    // confirmTraining() adds the changes.
    auto& changes = trainingOf(role).changes = {};
    i32 potential = potentialOf(role);
    for (u32 round = 0; round < terms.rounds; ++round) {
        for (u32 index = 0; index < changes.size(); ++index) {
            const u32 kind = attrOutAttack + index;
            // Each round builds on the changes of the rounds before it, although none is confirmed
            // yet. The sum is kept from falling below 0, because it is stored unsigned.
            const u32 reached = std::max(role.*trainedValues[index] + changes[index], 0);
            const f32 limit = LIB_FORMULA::get_role_max_train_attr(kind, role.role_id, role.level());
            // A gain stops at the potential left: with 3 left, a drawn 5 becomes 3. A negative
            // change gives potential back, which the attributes after it can use.
            const i32 change = std::min(
                LIB_FORMULA::get_role_train_attr_value(terms.type, kind, reached, limit, false, chance),
                potential);
            changes[index] += change;
            potential -= change;
        }
    }
    trainingOf(role).waits = true;
    return trainingResult(role);
}

cli_user_train_base_attr_out confirmTraining(World&, Role& role) {
    // The flag is cleared as it is read, so a second confirmation is refused and the same changes
    // are not added twice. The changes themselves stay, for the reply.
    require(std::exchange(trainingOf(role).waits, false), Error::badData);
    for (u32 index = 0; index < std::size(trainedValues); ++index)
        role.*trainedValues[index] += trainingOf(role).changes[index];
    return trainingResult(role);
}

// Meridians

// One try; or, with one key, on to the end of the page for as long as they succeed and can be paid.
cli_user_upgrade_nerve_out upgradeNerve(World& world, Role& role, const cli_user_upgrade_nerve_in& request) {
    const bool sure = request.nerve_kind == NerveKind::withGold;
    // Has to come before next() is used, which reads the row after the present level.
    require(role.nerve_level < RoleNerveConfig::maxRows, Error::topLevel);
    require((sure || request.nerve_kind == NerveKind::byChance) &&
                request.target_level == role.nerve_level + 1,
            Error::badData);
    const cli_user_get_cooldown_out rest = nerveRest(world, role);
    require(!rest.cd_locked, Error::coolingDown);

    // These are functions and not values because the level rises within the loop, and with it the
    // row and the price.
    const auto next = [&] { return GameData::getRoleNerve(role.nerve_level + 1); };
    const auto goldNow = [&] { return LIB_FORMULA::get_nerve_cost_gold(*next(), sure); };
    // Asked only after a success. The first try throws when something is lacking, but a further
    // one is tested here first, so a run that can no longer be paid ends with what it has gained.
    // It also ends when the level reaches a multiple of the points on a page.
    const auto canGoOn = [&] {
        return request.one_key && role.nerve_level % LIB_FORMULA::nervePointsAPage != 0 &&
               role.gold >= goldNow() && std::cmp_greater_equal(role.nerve_value, next()->need_air) &&
               std::cmp_greater_equal(role.level(), next()->need_level);
    };

    // What is left of the earlier rest is carried over, and each try adds its own to it.
    cli_user_upgrade_nerve_out reply = {.cd_seconds = rest.cd_seconds};
    do {
        const RoleNerveConf_t& point = *next();
        const u32 gold = goldNow();
        role.requireLevel(point.need_level);
        role.take(ItemId::nerve, point.need_air);
        role.take(ItemId::gold, gold);
        reply.nerve_cost += point.need_air;
        reply.gold_cost += gold;
        reply.cd_seconds += point.cooldown;
        // The draw is from 0 to 99, so a rate of 70 succeeds in 70 of 100 cases. A failed try has
        // already been paid for and has added to the rest.
        if (!sure && std::cmp_greater_equal(world.below(100), point.rate)) break;
        ++role.nerve_level;
        ++reply.level_gain;
    } while (canGoOn());

    // A run of several counts as a success when at least one point was gained, even if its last
    // try failed.
    reply.success = reply.level_gain > 0;
    nerveRestOf(role).until = world.now() + reply.cd_seconds;
    // Judged by the whole sum, so several short rests can add up to a lock: 1000 seconds left and
    // 800 more make 1800, which locks.
    nerveRestOf(role).locked = reply.cd_seconds >= nerveLocksAt;
    return reply;
}

const Rules cultivationRules = {
    rule(Cmd::getSkills, getSkills),
    rule(Cmd::upgradeSkill, upgradeSkill),
    rule(Cmd::changeSkill, changeSkill),
    rule(Cmd::train, train),
    rule(Cmd::confirmTraining, confirmTraining),
    rule(Cmd::upgradeNerve, upgradeNerve),
};

} // namespace

u32 potentialOf(const Role& role) {
    // Signed, so that trained values above the total give a negative number, answered as 0. At
    // level 10 with 90 points trained, 30 are left.
    i64 left = potentialALevel * role.level();
    for (const auto trained : trainedValues) left -= role.*trained;
    return std::max<i64>(left, 0);
}

cli_user_get_cooldown_out nerveRest(const World& world, const Role& role) {
    // An end that has passed is taken as the end itself and gives 0 seconds: with end 1000 and now
    // 1300, it is 1000 - 1000. The stored lock has no effect then, so nobody needs to clear it.
    const u32 end = nerveRestOf(role).until, seconds = end - std::min(end, world.now());
    return {.kind = LIB_FORMULA::nerveCooldown,
            .cd_seconds = seconds,
            .cd_locked = seconds > 0 && nerveRestOf(role).locked};
}

cli_user_clear_cooldown_in endNerveRest(const World& world, Role& role, u32 goldOffered) {
    const u32 price = LIB_FORMULA::get_nerve_cooldown_cost_gold(nerveRest(world, role).cd_seconds);
    // The price is worked out anew from the seconds left now. A higher offer is accepted, but only
    // the price itself is taken.
    require(price <= goldOffered, Error::wrongPrice);
    role.take(ItemId::gold, price);
    // An end of 0 lies in the past, which also lifts the lock in nerveRest().
    nerveRestOf(role).until = 0;
    return {.kind = LIB_FORMULA::nerveCooldown, .gold_cost = price};
}

} // namespace Server
