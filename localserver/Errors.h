// How a rule says no. The game has a text for each of these codes.
#pragma once

#include "Network/DealErrorCode.h"

#include <cstdint>

namespace Server {

enum class Error : std::uint32_t {
    // The account service
    badRequest = 1030,
    badToken = DealErrorCode::tokenRefused,
    nameTaken = DealErrorCode::nameTaken,
    unknownName = 1101,
    wrongPassword = 1103,
    nickTaken = 1112,
    hasRole = DealErrorCode::hasRole,
    serverFull = 1116,
    notYourRole = 1117,

    // Logging in
    notLoggedIn = DealErrorCode::notLoggedIn, // sends the player back to the login screens
    sessionOver = DealErrorCode::sessionOver,
    badNick = 10081,
    badRoleType = 10082,
    unknownZone = 10083,
    updateNeeded = DealErrorCode::updateNeeded,

    // What a player lacks
    silverLacking = 10008,
    levelTooLow = 10011,
    goldLacking = 10013,
    powerLacking = 10014,
    nerveLacking = 10015,
    bagFull = 10016,
    energyLacking = 10018,
    itemsLacking = 10025,
    prestigeLacking = 10027,

    // Anything
    serverFault = 10006,
    badData = 10007,
    tooManyLines = 10127,
    topLevel = 10012,
    alreadyTaken = 10028,
    limitReached = 10029,
    coolingDown = 10035,
    notOpen = 10068,
    outdated = 10076, // it was true when the game last asked
    unknownPlayer = 10080,
    wrongPrice = 10098,
    notEarned = 10099,
    tooMuchFeedback = 1236,
    unknownCode = 1275,
    codeUsed = 1276,

    // Bag, missions and tasks
    largestBag = 10037,
    cannotRaid = 10022,
    taskTaken = 10033,
    taskNotTaken = 10034,
    wrongProfession = 10036,
    earlierMissionOpen = 10069,
    notInMission = 10100,
    raidRunning = 10122,

    // Escorts
    caravanSpared = 10057,
    tooManyInterceptions = 10058,
    escortRewardWaits = 10060,
    caravanArrived = 10128,

    // Bosses
    bossHasGone = 10063,

    // Star stones
    starBagFull = 10054,
    wrongSeat = 10055,
    nothingToConvert = 10061,
    sameKindOfStar = 10097,

    // Gear and followers
    tooManyFollowers = 10041,
    starsLacking = 10093,

    // Friends and teams
    tooManyFriends = 1223,
    alreadyFriends = 1224,
    unknownTeam = 10070,
    teamFull = 10071,
    notInTeam = 10072,
    alreadyInTeam = 10073,
    notCaptain = 10074,
    notTeamMember = 10075,
    heartsLacking = 10117,

    // Guilds
    guildNameTaken = 1252,
    alreadyApplied = 1253,
    guildFull = 1255,
    notLeader = 1257,
    notOfficer = 1258,
    unknownGuild = 1259,
    tooManyOfficers = 1260,
    justLeftGuild = 1261,
    unknownApplicant = 1262,
    notYourself = 1263,
    hasNewLeader = 1264,
    unknownMember = 1265,
    alreadyInGuild = 10102,
    contributionLacking = 10104,
    notInGuild = DealErrorCode::notInGuild,
    alreadyLearned = 10119,
};

// Ends the rule: the error is thrown, and becomes the reply.
inline void require(bool condition, Error otherwise) {
    if (!condition) throw otherwise;
}

template <class T> T& required(T* found, Error otherwise) {
    require(found != nullptr, otherwise);
    return *found;
}

} // namespace Server
