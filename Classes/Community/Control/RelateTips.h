// The popups of what can be done with another player. Each is a panel of the friends' feature, which is known
// here only by name; setTip() answers false when there is no such panel.
#pragma once

#include "Community/Control/QzTips.h"

struct TouchedPlayer {
    u32 userId = 0;
    std::string name;
    int level = 0;
    bool isFriend = false;
    bool fromChat = false; // which does not know the level: the name moves into its place
};

struct RelatePanel {
    virtual ~RelatePanel() = default;
    virtual void setTip(const TouchedPlayer& player) = 0;
};

class RelateTips : public QzTips {
protected:
    bool showPanel(const char* panelName, const TouchedPlayer& player);
};

// In the lists of friends and of the guild's members, and for a friend in the chat.
class FriendRelateTips : public RelateTips {
public:
    static FriendRelateTips* create() { return new FriendRelateTips; }
    bool setTip(u32 userId, const std::string& nick, int level, bool isFriend, bool fromChat);
};

class BlackListRelateTips : public RelateTips {
public:
    static BlackListRelateTips* create() { return new BlackListRelateTips; }
    bool setTip(u32 userId, const std::string& nick, int level);
};

// In the chat, the rankings and the lists of guilds and applicants.
class WorldRelateTips : public RelateTips {
public:
    static WorldRelateTips* create() { return new WorldRelateTips; }
    bool setTip(u32 userId, const std::string& nick, bool isFriend);
};

// On the town's map.
class MapFriendRelateTips : public RelateTips {
public:
    static MapFriendRelateTips* create() { return new MapFriendRelateTips; }
    bool setTip(u32 userId, const std::string& nick);
};
