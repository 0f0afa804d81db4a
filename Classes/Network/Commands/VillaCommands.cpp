// The farm, the money tree and the dice.
#include "Network/Messages/Villa.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "UserDataEx.h"

// Requests

int OnlineManager::userGetVillaInfo(u32 userId) {
    return sendDataToOnline(Cmd::getVilla, {.role_id = userId});
}

int OnlineManager::userPlant(u32 seedId, u32 landId) {
    return sendDataToOnline(Cmd::plant, {.seed_id = seedId, .land_id = landId});
}

// The cost sent here is what the caller reckons with; userSpeedPlantCbk takes off the amount in
// the reply.
int OnlineManager::userSpeedPlant(u32 plantId, u32 landId, u32 goldCost) {
    return sendDataToOnline(Cmd::speedPlant, {.plant_id = plantId, .land_id = landId, .gold_cost = goldCost});
}

int OnlineManager::userHavestPlant(u32 plantId, u32 landId) {
    return sendDataToOnline(Cmd::harvest, {.plant_id = plantId, .land_id = landId});
}

int OnlineManager::userExpandLand(u32 landId) {
    return sendDataToOnline(Cmd::expandLand, {.land_id = landId});
}

int OnlineManager::userGetVillaState() { return sendDataToOnline(Cmd::getVillaState); }

int OnlineManager::userShakeMoneyTree(u32 value) {
    return sendDataToOnline(Cmd::shakeMoneyTree, {.value = value});
}

int OnlineManager::userActivityDice(u32 value) { return sendDataToOnline(Cmd::throwDice, {.value = value}); }

// Replies

static void userPlantCbk(const cli_user_plant_out& reply) { post("PLANT_SUCCESS_NOTE", reply); }

// The note carries only the land's id, the cost having been taken off before.
static void userSpeedPlantCbk(const cli_user_speed_plant_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("SPEED_PLANT_NOTE", int(reply.land_id));
}

static void userHavestPlantCbk(const cli_user_havest_plant_out& reply) {
    // Only these four kinds are added to the player's counts here. With gain_kind silver and
    // amount 500 the loop adds 500 silver and passes over the rest; a kind outside the four adds
    // nothing, and the note still carries the whole reply.
    for (const u32 crop : {ItemId::silver, ItemId::gold, ItemId::power, ItemId::nerve})
        if (reply.gain_kind == crop) applyReward(crop, reply.amount);
    post("PLANT_HAVEST_NOTE", reply);
}

// Land is paid for in silver, unlike the speeding up of a plant, and the price is taken from the
// reply, as the request names none.
static void userExpandLandCbk(const cli_user_expand_land_out& reply) {
    applyCost(ItemId::silver, reply.silver_cost);
    post("LAND_EXPAND_SUCCESS_NOTE", int(reply.land_id));
}

static void userGetVillaStateCbk(const cli_user_get_villa_state_out& reply) {
    post("GET_VILLA_STATE", int(reply.state));
}

static void userShakeMoneyTreeCbk(const cli_user_shake_money_out& reply) {
    applyReward(ItemId::prestige, reply.prestige);
    applyReward(ItemId::silver, reply.silver);
    // Every counter in moneyTree rises by one for each shake, whatever it yielded. This comes
    // before HAS_DAILY_NOTE, so that listeners find the new counts.
    for (i32& count : UserDataEx::shareInstance()->moneyTree) ++count;
    post("HAS_DAILY_NOTE");
    post("SHAKE_MONEY_TREE_NODE", reply);
}

static void userActivityDiceCbk(const cli_user_activity_dice_out& reply) {
    // The throw's price is taken off before its energy is added, and both are dealt with when the
    // note goes out.
    applyCost(ItemId::gold, reply.gold_cost);
    applyReward(ItemId::energy, reply.energy);
    post("ACTIVITY_DICE_NOTE", reply);
}

// The tree and the dice learn of a refusal by their note without a reply.
static const Replies villaReplies = {
    posted(Cmd::getVilla, "GET_VILLA_INFO_NOTE"),
    handled(Cmd::plant, userPlantCbk),
    handled(Cmd::speedPlant, userSpeedPlantCbk),
    handled(Cmd::harvest, userHavestPlantCbk),
    handled(Cmd::expandLand, userExpandLandCbk),
    handled(Cmd::getVillaState, userGetVillaStateCbk),
    handled(Cmd::shakeMoneyTree, userShakeMoneyTreeCbk).onError([] { post("SHAKE_MONEY_TREE_NODE"); }),
    handled(Cmd::throwDice, userActivityDiceCbk).onError([] { post("ACTIVITY_DICE_NOTE"); }),
};
