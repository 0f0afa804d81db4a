#include "Network/Membership.h"

#include "Network/ChatLines.h"
#include "Network/Messages/Guild.h"
#include "Network/Messages/Town.h"
#include "Network/NetworkHooks.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/settings.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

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
    ex.guildNews.clear();
    networkHooks().removeBox(MessageBox::guildNews);
    if (guildId == 0 && post == GuildPost::justOut) addGuildNews(getLocalString("union_expel_notice"));
    if (guildId == 0 && post == GuildPost::justDismissed)
        addGuildNews(getLocalString("union_dismiss_notice"));
    if (user.guildBossMark != 0) leaveGuildBoss(user);
}

// A guild has its leader's id. What this device has never known is no news.
void renewMembership(u32 guildId, std::string guildName, u8 post, u32 leaveTime) {
    const UserData& user = *UserData::sharedInstance();
    const std::string leaveKey = user.settingsKey("guild_left");
    const u32 idBefore = u32(Settings::getInt(user.settingsKey("guild"), i32(guildId)));
    const bool hasLeft = Settings::getInt(leaveKey, i32(leaveTime)) != i32(leaveTime);
    Settings::setInt(leaveKey, i32(leaveTime));
    setMembership(guildId, guildName, post, leaveTime);

    if (guildId == 0 || guildId == idBefore || guildId == user.userId) return;
    if (idBefore == 0 || hasLeft)
        addGuildNews(formatLocalString("union_accept_notice", fitToShow(guildName)));
    else if (idBefore == user.userId)
        addGuildNews(formatLocalString("union_impeach_notice", fitToShow(guildName)));
}

void addGuildNews(const std::string& line) {
    std::string& news = UserDataEx::shareInstance()->guildNews;
    news += news.empty() ? line : '\n' + line;
}

void tellGuildNews() {
    std::string& news = UserDataEx::shareInstance()->guildNews;
    if (news.empty() || !networkHooks().isInTown()) return;
    networkHooks().showBox({.tag = MessageBox::guildNews,
                            .title = getLocalString("default_title"),
                            .text = std::exchange(news, "")});
}
