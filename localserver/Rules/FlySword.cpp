// The flying sword: getting it, raising it, and riding it or not.
#include "Network/Messages/Sword.h"
#include "ResourcesManager/FlySwordConfig.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "UserData.h"
#include "localserver/Rules/Holdings.h"

namespace Server {

namespace {

using namespace LIB_FORMULA;

// Answers the silver paid.
u32 payForSword(Role& role, const SwordCost& cost) {
    // A cost without material stands for the end of the table: there is no next step to pay for.
    require(cost.material.count > 0, Error::topLevel);
    pay(role, cost.material);
    role.take(ItemId::silver, cost.silver);
    return cost.silver;
}

cli_user_fly_sword_out workOnSword(World&, Role& role, const cli_user_fly_sword_in& request) {
    // The comparison counts a hidden sword as owned only as long as swordHidden does not rank
    // below swordWorn; `show` could not be reached otherwise.
    const bool hasSword = role.sword_state >= UserData::swordWorn;
    const bool hasAllStars = role.sword_value >= getSowrdMaxLevel(role.sword_level);
    require(hasSword || request.operation == SwordOperation::obtain, Error::notOpen);

    u32 silver = 0;
    switch (request.operation) {
    case SwordOperation::obtain:
        require(!hasSword, Error::alreadyTaken);
        require(hasOpened(role, Function::flySword), Error::notOpen);
        role.sword_state = UserData::swordWorn;
        role.sword_level = 1;
        role.sword_value = 0;
        break;
    case SwordOperation::raiseStar:
        // Stars and levels exclude each other: stars can be added until the level has all of them,
        // and only then can the level rise, which sets them back to 0.
        require(!hasAllStars, Error::topLevel);
        // The price is that of the step from the present star, so it must be read before the star
        // is added.
        silver = payForSword(role, get_sword_train_cost(role.sword_level, role.sword_value));
        ++role.sword_value;
        break;
    case SwordOperation::raiseLevel:
        require(hasAllStars, Error::starsLacking);
        silver = payForSword(role, get_sword_upgrade_cost(role.sword_level));
        ++role.sword_level;
        role.sword_value = 0;
        break;
    case SwordOperation::show:
        role.sword_state = UserData::swordWorn;
        break;
    case SwordOperation::hide:
        role.sword_state = UserData::swordHidden;
        break;
    case SwordOperation::strengthen:
        require(role.sword_level >= firstTemperedSword, Error::notOpen);
        // The grade rises first, so the materials are those of the new one: going from 3 to 4
        // costs what row 4 lists. Grades end where the table has no row.
        for (const item_unit_t& material :
             required(GameData::getFlySwordStrongInfo(++role.sword_strengthen), Error::topLevel).items)
            pay(role, material);
        break;
    default:
        throw Error::notOpen;
    }
    // Silver stays 0 for all but the two raises, also for strengthen, which is paid in materials
    // alone.
    return {request.operation, role.sword_level, role.sword_value, silver};
}

const Rules flySwordRules = {rule(Cmd::flySword, workOnSword)};

} // namespace

} // namespace Server
