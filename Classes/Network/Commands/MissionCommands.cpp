// The lists of missions, and the energy that they cost.
#include "Network/Messages/Mission.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "UserData.h"

// Requests

int OnlineManager::userGetMissionToOnline(u32 mapId, u32 chapterId) {
    // Chapter 0 stands for the whole map, and a reply with it also renews the map's tally of stars
    // in announceMissions.
    return sendDataToOnline(Cmd::getMissions, {.map_id = mapId, .chapter_id = chapterId});
}

int OnlineManager::userGetHardMissionToOnline(u32 mapId, u32 chapterId) {
    // The request has the same fields as the normal one, so the difficulty lies in the command
    // alone; the handler of its reply marks the list as hard.
    return sendDataToOnline(Cmd::getHardMissions, {.map_id = mapId, .chapter_id = chapterId});
}

int OnlineManager::userGetBossMissionInfo(u32 value) {
    return sendDataToOnline(Cmd::getBossMissions, {.map_id = value});
}

int OnlineManager::userResetBossMission(u32 value) {
    return sendDataToOnline(Cmd::resetBossMissions, {.map_id = value});
}

int OnlineManager::userGetMaxMissionList() { return sendDataToOnline(Cmd::getMaxMissions); }

int OnlineManager::userGetMissionRecord(u32 missionId) {
    return sendDataToOnline(Cmd::getMissionRecord, {.mission_id = missionId});
}

int OnlineManager::userBuyEneryToOnline(u32 goldCost) {
    return sendDataToOnline(Cmd::buyEnergy, {.gold_cost = goldCost});
}

int OnlineManager::userRecoverEneryToOnline() { return sendDataToOnline(Cmd::recoverEnergy); }

// Replies

// The list of a whole map is its tally of stars, whoever has asked for it.
static void announceMissions(const cli_user_get_mission_out& list) {
    // A single chapter holds just part of the stars, so it must not overwrite the tally. For a
    // whole map, missions with 3, 2 and 0 stars give 5 got, against the total that StarMap works
    // out. The entry is replaced, so asking twice does not count double.
    if (list.chapter_id == 0) {
        StarInfo tally = {.total = StarMap{list.map_id, list.is_hard}.totalStars()};
        for (const user_mission_t& mission : list.missions) tally.got += mission.stars;

        UserDataEx& ex = *UserDataEx::shareInstance();
        (list.is_hard ? ex.hardStars : ex.normalStars)[list.map_id] = tally;
    }
    post("GETMISSIONCOMPLETE_NOTE", list);
}

// Taken by a reference that can be changed: the mark must be set before announceMissions runs, or
// the tally would land among the normal stars and listeners would take the list for a normal one.
static void userGetHardMissionToOnlineCbk(cli_user_get_mission_out& reply) {
    reply.is_hard = true;
    announceMissions(reply);
}

static void userGetBossMissionInfoCbk(const cli_user_get_mission_out& reply) {
    UserDataEx::shareInstance()->eliteLeft = i32(reply.elite_left);
    post("GET_BOSS_MISSION_NOTE", reply);
}

static void userResetBossMissionCbk(const cli_user_reset_boss_mission_out& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    post("RESET_BOSS_MISSION_NOTE");
}

static void userGetMaxMissionListCbk(const cli_user_get_max_mission_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    const List<u32>& passed = reply.values;
    // The values are told apart by position: normal, elite, hard. A shorter list leaves the rest
    // as they were, so two values set the first two and keep the hard one.
    if (passed.size() > 0) ex.setMaxMission(i32(passed[0]));
    if (passed.size() > 1) ex.setMaxEliteMission(i32(passed[1]));
    if (passed.size() > 2) ex.setMaxHardMission(i32(passed[2]));
    post("GET_MAXMISSIONID_NOTE", reply);
}

static void userBuyEneryToOnlineCbk(const cli_user_buy_enery_out& reply) {
    UserData& user = *UserData::sharedInstance();
    // The count of purchases goes up by one here, while the energy is set to the total from the
    // reply and must not be added.
    user.addBuyEneryCount(1);
    user.setEnery(reply.energy);
    applyCost(ItemId::gold, reply.gold_cost);
    post("GET_ENERY_COUNT_SUCCESS");
}

static void userRecoverEneryToOnlineCbk(const cli_user_recover_enery_out& reply) {
    UserData& user = *UserData::sharedInstance();
    // All three are the server's own values and replace the local ones, which corrects whatever
    // the client has counted by itself.
    user.setMaxEnery(reply.max_energy);
    user.setEneryTime(i32(reply.energy_time));
    user.setEnery(reply.energy);
}

// Both mission lists end in announceMissions and post the same note; is_hard in the posted list is
// what tells them apart.
static const Replies missionReplies = {
    handled(Cmd::getMissions, announceMissions),
    handled(Cmd::getHardMissions, userGetHardMissionToOnlineCbk),
    handled(Cmd::getBossMissions, userGetBossMissionInfoCbk),
    handled(Cmd::resetBossMissions, userResetBossMissionCbk),
    handled(Cmd::getMaxMissions, userGetMaxMissionListCbk),
    posted(Cmd::getMissionRecord, "GETUSERMISSIONRECORD_NOTE"),
    handled(Cmd::buyEnergy, userBuyEneryToOnlineCbk),
    handled(Cmd::recoverEnergy, userRecoverEneryToOnlineCbk),
};
