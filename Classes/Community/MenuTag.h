// The numbers by which the town's panels are opened. Tables and the tutorial name them too, and an open panel
// has its own as its node tag. Where one panel has several, the comment says what it shows for this one.
#pragma once

#include "Community/Control/PanelOpening.h"

namespace MenuTag {

enum Tag : int {
    none = 0,

    // The main functions
    role = 151, // the hero's details
    guild = 152,
    smithy = 153,
    skills = 154,
    followers = 155,
    settings = 156,
    mainTasks = 157,
    flySword = 158,
    starStones = 159,
    meridians = 160, // the page of the hero's next point: (level / 8) mod 8
    uniqueKungFu = 161,
    friends = 162,
    helper = 163,
    heroTitles = 164,

    // The town's bar
    onlineBonus = 251,
    activities = 252, // activity 7 when the opening closed tutorial step 76
    arena = 253,
    functions = 254, // the pop-up with more of them
    rankings = 255,
    welfare = 256,  // activity 3 when the opening closed tutorial step 66
    worldMap = 257, // map 1 when the opening closed a tutorial step, else that of the player's target
    guildMembers = 259,
    guildRanking = 260,
    guildJoin = 261,
    updateGift = 271, // a button without a panel

    // Sub-panels and pop-ups
    bag = 302,
    helperAwards = 303,
    mallItems = 304, // tab 1
    mallGifts = 305, // tab 2
    sealedWindow = 306,
    loginStreak = 307,
    eliteBosses = 309,
    tower = 310,
    moneyTree = 311,
    farm = 312,
    keptActivities = 313, // activity 2
    escort = 314,
    wantedTasks = 315,
    worldBoss = 316, // no panel: asks the server whether he is there
    fairy = 317,
    hardMissions = 318, // those of the town in which the hero stands
    sealedWindowAlias = 319,
    offlineExp = 320,      // welfare activity 5
    rechargePackage = 321, // recharge type 1
    welfareActivity4 = 322,
    vip6Gift = 323,
    openingGift = 324,
    secretShop = 326,
    chat = 329,
    missions = 330, // with the player's target selected, if he has one
    activityWindow = 332,
    npcShop = 333, // shop 1
    prestigeShop = 334,
    recharge = 335,
    npcDialog = 338,
    taskAward = 339,
    serverBulletin = 340,
    feedback = 341,
    eventBoard = 342,
    attributeHelp = 343, // for the hero, at priority -31
    todo = 344,
    defeatGuide = 345,
    cheat = 346,
    treasureMissions = 347,
    starRewards = 348,
    bossRewards = 349,

    // The row of previews of what opens later
    activityPreview = 501, // the activity window's tab 4
    arenaPreview = 502,
    followerDraws = 503,
    guildPreview = 504,
    dharmaPreview = 505,
    flySwordPreview = 506,
    teamPreview = 507,
    uniqueKungFuPreview = 508,
    secondActivityPreview = 509, // its tab 10

    // The guild, the temple, and panels with a single purpose
    guildShop = 601,
    guildDonations = 602,
    guildLog = 603,
    guildSkills = 604,
    guildWar = 605,
    guildWarRewards1 = 606, // cell 1
    guildWarRewards2 = 607, // cell 2
    guildWarField = 608,
    guildWarPage1 = 609,
    guildWarPage2 = 610,
    guildWarPage3 = 611,
    temple = 612,
    templeRewards = 614,
    templeRanking = 615,
    introduction = 616,
    eventBoardTab9 = 617,
    bindAccount = 618,
    followerLevelUp = 619,
    followerCards = 620,
    followerHelpers = 621,
    teamMissions = 623,
    friendRecommendations = 624,
    renamePlayer = 625, // type 1
    renameGuild = 626,  // type 2
    levelUpGift = 627,
    paymentMode = 628,
    activityWindowTab3 = 629,
    activityWindowTab1 = 630,
};

} // namespace MenuTag
