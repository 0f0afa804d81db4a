// The base of the chat's windows: tabs, a list of lines, and the row in which the player writes.
#pragma once

#include "Community/Chat/ChatLineView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/TabColumn.h"
#include "Controlls/LayoutPanel.h"
#include "Network/ChatLines.h"
#include "Network/Commands.h"
#include "Network/Messages/Friend.h"
#include "engine/edit_box.h"

class ChatPanel : public LayoutPanel<ChatPanel, GrayLayer> {
protected:
    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(ListBox, Lines)
    CCB_NODES(EditBox, Input)

    virtual void onSend() = 0;
    virtual void showLines() = 0;
    void showLinesSoon() { isStale = true; } // once, however many come in this frame
    void showRows(std::vector<Node*> rows);  // with the last in sight, unless he reads further up
    float rowWidth() const { return Lines->getContentSize().width; }

    void mention(const char* formatKey,
                 const std::string& nick); // before the input, in place of the last one

    // As much as fits. The input is empty until the line is refused or lost.
    void send(ChatChannel channel, u32 targetId, std::string_view text);
    virtual void onRefused(const Refusal* refusal);

private:
    CCB_SELECTORS(onSend, onReturn, onEmptyChat)
    CCB_OBSERVE_ON_STAGE("ADD_FRIEND_NOTE", addFriend)
    CCB_OBSERVE_ON_STAGE("FIND_USER_FROM_NICK_NOTE", findUserFromNick)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void onReturn();
    void onEmptyChat() { Input->text.clear(); }
    void addFriend(const bool* toBlackList);
    void findUserFromNick(const cli_user_find_user_from_nick_out* found);

    void onEnter() override;
    void showNewLines();

    std::string lastMention, lastSent;
    bool isStale = false;
    int listedTab = TabColumn::none;
    Weak<Node> newest; // of the lines that are listed
};
