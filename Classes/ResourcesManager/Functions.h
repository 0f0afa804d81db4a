// The game's functions, by the ids that the tables and the server know. A step of the tutorial opens each;
// one that no step opens is always open.
#pragma once

namespace Function {

enum Id : int {
    training = 1001, // and what else the hero's portrait leads to
    smithy = 1002,
    skills = 1003,
    meridians = 1004,
    innerForce = 1005,
    followers = 1006,
    prestige = 1007,
    rankings = 1011,
    farm = 1012,
    eliteBosses = 1013,
    upgrading = 1014,
    arena = 1015,
    activities = 1016,
    washing = 1017,
    wantedTasks = 1019,
    tower = 1020,
    flySword = 1021,
    ultimateSkill = 1032,

    // What the town announces beforehand
    firstRecharge = 1022,
    secondRecharge = 1033,
    flySwordPreview = 1023,
    arenaPreview = 1024,
    followerDraws = 1027,
    guildPreview = 1028,
    templePreview = 1029,
    teamPreview = 1030,
    uniqueKungFuPreview = 1031,

    dailySignIn = 2001,
    moneyTree = 2002,
    fairy = 2005,
    friends = 2006,
    escort = 2008,
    gems = 2009,
    starStones = 2010,
    hardMissions = 2011,
    dailyActivity = 2012,
    updateGift = 2013,
    worldMap = 2015,
    helper = 2016,
    bag = 2017,
    treasureMissions = 2018,
    refining = 2019,
    guild = 2022,
    temple = 2023,
    teamMissions = 2024,
    uniqueKungFu = 2025,
    heroTitles = 2026,
};

} // namespace Function
