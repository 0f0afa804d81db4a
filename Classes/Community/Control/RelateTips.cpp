/*
 * Creates a panel by name, puts it in the tip's place with host() and hands it the player; the
 * setTip() methods differ only in the panel and the fields they fill.
 */
#include "Community/Control/RelateTips.h"

#include "Controlls/LayoutPanel.h"

bool RelateTips::showPanel(const char* panelName, const TouchedPlayer& player) {
    // The cast passes on the null of a missing panel, which then becomes false.
    auto* const panel = dynamic_cast<RelatePanel*>(host(CCBDefine::createCCBNode(panelName)));
    if (panel) panel->setTip(player);
    return panel;
}

bool FriendRelateTips::setTip(u32 userId, const std::string& nick, int level, bool isFriend, bool fromChat) {
    return showPanel("CCBFriendTip", {userId, nick, level, isFriend, fromChat});
}

bool BlackListRelateTips::setTip(u32 userId, const std::string& nick, int level) {
    return showPanel("CCBBlackListTip", {userId, nick, level});
}

bool WorldRelateTips::setTip(u32 userId, const std::string& nick, bool isFriend) {
    return showPanel("CCBWorldTip", {.userId = userId, .name = nick, .isFriend = isFriend});
}

bool MapFriendRelateTips::setTip(u32 userId, const std::string& nick) {
    return showPanel("CmtFriendRelateTips", {userId, nick});
}
