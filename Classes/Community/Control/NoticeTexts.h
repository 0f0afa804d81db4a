// The server's broadcasts in words, for the town's marquee and for the chat.
#pragma once

#include "Network/NetworkHooks.h"

// The kinds of chat line that are broadcasts, with what their text holds: 32-bit numbers, unless it says
// else.
namespace NoticeKind {
enum : u32 {
    announcement = 600,       // a text
    found = 601,              // 1 for several, item, count
    arenaStreak = 602,        // wins
    silent = 603,             // has no words
    activityBegins = 604,     // activity
    rareProduct = 605,        // material, item, count
    product = 606,            // likewise
    forged = 607,             // item
    urgentAnnouncement = 608, // every how many minutes, or 0 for never; a text
    bossSlain = 609,          // monster
    arenaChampion = 610,
    towerFloor = 611,   // floor
    won = 612,          // item
    guildNews = 613,    // 1 for a gift or 2 for a new level, gold, the guild's name as a text
    strengthened = 614, // level, item
    limitedShop = 615,  // its state; has no words
    flySword = 616,     // sword
    vipLevel = 617,     // level
    guildFounded = 618, // the founder's name in 32 bytes, the guild's
    teamWanted = 690,   // nothing; the mission's name stands in place of the sender's
};
}

// Nothing for a kind without words, and for one that names something which the tables lack.
std::optional<NoticeText> makeNoticeText(const cli_user_chat_out& line);
