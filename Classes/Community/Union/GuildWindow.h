// What the guild's windows have in common.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Guild.h"
#include "engine/edit_box.h"

class QzButton;

// The base of every window for members. When the player is expelled or the guild dismissed, it gives way to
// the list of guilds; so it does when he comes back to it without one.
class GuildWindow : public LayoutPanel<GuildWindow, GrayLayer> {
protected:
    static constexpr int windowPriority = -30, buttonPriority = -32;

    void loadLayer() override { touch(windowPriority, buttonPriority); }
    bool isStillHis() override;
    virtual void onGuildEvent(const cli_guild_event_noti_out&) {} // any other than those two

private:
    CCB_OBSERVE_ON_STAGE("UNOIN_EVENT_NOTIFY", hearGuildEvent)

    void hearGuildEvent(const cli_guild_event_noti_out* event);
};

// A field that takes so many bytes, as the messages have room for: what goes beyond is undone, and a tip says
// why.
//
//     <GuildEditBox style="field" maxBytes="21" tooLong="@unionapplylist_4"/>
class GuildEditBox : public EditBox, public EditBoxDelegate {
public:
    GuildEditBox();

    int maxBytes = 0;
    std::string tooLong;

private:
    void editBoxBegan(EditBox*) override { accepted = text; }
    void editBoxChanged(EditBox*, const std::string& typed) override;

    std::string accepted;
};

namespace GuildViews {

void open(kUIMenuTag tag);          // with a way back
void startAfresh();                 // the hall or the list of guilds, whichever is his now, with no way back
void startAfreshSoon(Node* window); // once the router is done with that window

void inform(const char* textKey); // in a box
void showFriendResult(const bool* blackListed);

std::string membersText(std::size_t members, u32 guildExp); // "7/20"
std::string ageText(u32 serverTime);

// A row below the labels of `headers`, which have the tags from 1 on: each text stands in its header's
// column. A tap on the texts calls `onTap`.
Node* createRow(const Node* headers,
                const std::vector<std::string>& texts,
                Callback<> onTap = {},
                bool lit = false);
QzButton* addRowButton(Node* row, const char* textKey, int placeFromRight, Callback<Node*> onTap);

} // namespace GuildViews
