/*
 * Each chat line goes through insert(), which passes on both the store in UserData and the name,
 * zone and user of the saved history; a notification follows. loadChatLines() fills the stores
 * again from the saved histories, so the user, zone and guild ids must be set before it runs. The
 * number of unread friend lines is held in the settings and in user.ex, and countUnreadLines()
 * writes both.
 */
#include "Network/ChatLines.h"

#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "engine/notifications.h"
#include "engine/settings.h"

namespace {

struct History {
    const char* name; // in the settings
    UserData::MessageStore UserData::*store;
};
constexpr History worldHistory = {"Global", &UserData::globalMessages};
constexpr History friendHistory = {"Friend", &UserData::friendMessages};
constexpr History guildHistory = {"Union", &UserData::unionMessages};

constexpr const char* unreadWord = "unread_lines";

u32 savedUnread() { return u32(Settings::getInt(UserData::sharedInstance()->settingsKey(unreadWord))); }

void insert(const History& history, const messageBody& line) {
    UserData& user = *UserData::sharedInstance();
    CommonUtility::insertMessage(user.*history.store, history.name, user.zoneId, user.userId, line);
}

// Lines keep their slot numbers: if slot 1 fails to load or has a UserID of 0, the store holds 0
// and 2 with a gap between.
void load(const History& history) {
    UserData& user = *UserData::sharedInstance();
    UserData::MessageStore& store = user.*history.store;
    store.clear();
    for (int slot = 0; slot < CommonUtility::messageCapacity; ++slot) {
        messageBody line;
        if (CommonUtility::loadMessage(history.name, user.zoneId, user.userId, slot, line) &&
            line.UserID != 0)
            store[slot] = line;
    }
}

bool isKnown(const messageBody& privateLine) {
    return std::ranges::any_of(UserData::sharedInstance()->friendMessages, [&](const auto& slot) {
        const messageBody& line = slot.second;
        return line.UserID == privateLine.UserID && line.Time == privateLine.Time &&
               line.Msg == privateLine.Msg;
    });
}

} // namespace

void addWorldLine(const messageBody& line) {
    insert(worldHistory, line);
    post("GLOBAL_MESSAGE_UPDATE");
}

void addFriendLine(messageBody line) {
    UserData& user = *UserData::sharedInstance();
    const bool isOwn = line.UserID == user.userId;
    // Leaves before anything is counted, so a line that arrives twice raises the unread numbers
    // once. The same text with another time is a new line.
    if (!isOwn && isKnown(line)) return;

    if (isOwn) line.Nick = user.addressees[line.TargetID]; // his own he knows
    insert(friendHistory, line);
    if (!isOwn) {
        ++user.friendMessageCounts[line.UserID];
        // Adds to the saved total and not to the sum of friendMessageCounts: 4 announced lines and
        // a new one give 5.
        countUnreadLines(savedUnread() + 1); // beside what the login has only announced
        post("MESSAGE_NUMBER_UPDATE");
    }
    post("FRIEND_MESSAGE_UPDATE");
}

void countUnreadLines(u32 unread) {
    UserData& user = *UserData::sharedInstance();
    user.ex->unreadFriendMessages = unread;
    Settings::setInt(user.settingsKey(unreadWord), i32(unread));
    Settings::flush();
}

void addGuildLine(const messageBody& line) {
    if (line.TargetID != UserData::sharedInstance()->guildId) return;
    insert(guildHistory, line);
    post("MESSAGE_NUMBER_UPDATE");
    post("UNION_MESSAGE_UPDATE");
}

// Each message takes the path of a live one, so three new ones raise the unread total by 3, and
// those already in the store add nothing.
void addOfflineLines(const friend_info_t& sender) {
    if (sender.user_id == 0) return;
    for (const offline_msg_t& message : sender.offline_msgs)
        addFriendLine({.UserID = sender.user_id,
                       .Time = message.time,
                       .Nick = sender.nick.str(),
                       .Level = sender.level,
                       .UnitID = sender.unit_id,
                       .ChannelID = friendChannel,
                       .TargetID = UserData::sharedInstance()->userId,
                       .Msg = message.text.str()});
}

void loadChatLines() {
    UserData& user = *UserData::sharedInstance();
    load(worldHistory);
    load(friendHistory);
    user.ex->unreadFriendMessages = savedUnread();
    // Without a guild the store is emptied, lest lines loaded earlier stay in it; the saved
    // history is left alone, unlike in clearGuildLines().
    if (user.guildId != 0) load(guildHistory);
    else user.unionMessages.clear();
}

void clearGuildLines() {
    UserData& user = *UserData::sharedInstance();
    user.unionMessages.clear();
    CommonUtility::clearMessage(guildHistory.name, user.zoneId, user.userId);
}
