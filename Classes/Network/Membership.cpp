#include "Network/Membership.h"

#include "Network/ChatLines.h"
#include "Network/Messages/Guild.h"
#include "Network/Messages/Town.h"
#include "Network/NetworkHooks.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/settings.h"

using LocalLanguage::getLocalString;

// A fight with the boss may end first, and then leads into the town.
static void leaveGuildBoss(UserData& user) {
    user.setCurCommunityID(user.curMapId, UserData::inTown);
    OnlineManager::sharedManager()->userActionToOnline(0, 0, TownAction::enters, user.curMapId);
    if (networkHooks().isInTown()) networkHooks().enterCommunity();
}

void setMembership(u32 guildId, std::string guildName, u8 post, u32 leaveTime) {
    UserData& user = *UserData::sharedInstance();
    user.guildId = guildId;
    user.guildName = std::move(guildName);
    user.guildPost = post;
    user.guildLeaveTime = leaveTime;

    // Of which he was when this device last knew: he may have left it while he was away. An impeachment
    // changes a guild's id, and a card its name.
    const std::string idKey = user.settingsKey("guild"), nameKey = user.settingsKey("guild_name");
    const u32 idBefore = u32(Settings::getInt(idKey));
    const std::string nameBefore = Settings::getText(nameKey);
    Settings::setInt(idKey, i32(guildId));
    Settings::setText(nameKey, user.guildName);
    Settings::flush();
    if (guildId == idBefore || (guildId != 0 && user.guildName == nameBefore)) return;

    UserDataEx& ex = *user.ex;
    ex.setGuildDetail({.contribution = ex.contribution}); // his own, wherever he goes
    ex.donationsToday = 0;
    ex.guildRank.clear();
    ex.guildApplied.clear();
    ex.guildListTime = 0; // or the emptied lists would pass for fresh ones
    clearGuildLines();
    ex.hasLostGuild = guildId == 0 && (post == GuildPost::justOut || post == GuildPost::justDismissed);
    if (user.guildBossMark != 0) leaveGuildBoss(user);
}

void tellOfLostGuild() {
    const UserData& user = *UserData::sharedInstance();
    if (!networkHooks().isInTown() || !std::exchange(user.ex->hasLostGuild, false)) return;
    const bool dismissed = user.guildPost == GuildPost::justDismissed;
    networkHooks().showBox(
        {.title = getLocalString("default_title"),
         .text = getLocalString(dismissed ? "union_dismiss_notice" : "union_expel_notice")});
}
