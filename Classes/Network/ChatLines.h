// The player's three chat histories. A line that is added is also saved, and announced to the chat panel.
#pragma once

#include "Utility/messageBody.h"

struct friend_info_t;

// Where a line is sent to, and the `kind` with which it arrives.
enum ChatChannel : std::uint32_t { worldChannel = 1, friendChannel = 2, guildChannel = 3 };

// Beside those, what has become of a request for friendship.
enum FriendSignal : std::uint32_t { friendRequested = 21, friendAccepted, friendRemoved };

// The UnitID of a line that no hero has written.
enum ChatSpeaker : std::uint32_t {
    systemSpeaker = 0,
    teamInvitation = 100 // its TargetID is the team, its Level the mission
};

void addWorldLine(const messageBody& line);
void addFriendLine(messageBody line);              // once, however often the server tells it
void countUnreadLines(std::uint32_t unread);       // private ones: after the next login they still are
void addGuildLine(const messageBody& line);        // nothing of another guild than the player's
void addOfflineLines(const friend_info_t& sender); // written while the player was away

void loadChatLines();   // those saved for the player who has logged in
void clearGuildLines(); // they are one guild's: see Membership.h
