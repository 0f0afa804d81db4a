// One hero in a ranking: his rank, head, name and level, and his fight points. A tap opens his profile.
#pragma once

#include "Community/Friend/FriendInfoLayer.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzButton.h"
#include "Network/Messages/Shared.h"

class RankRow : public LayoutPanel<RankRow, Node> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/RankRow.ccbi";

    static RankRow* of(const rank_info_t& entry, ProfileFrom from);

    void showPrize(u32 prestige);
    void setExtras(Node* extras); // at its right end, with buttons of their own
    void showPicture();           // the one that has been fetched for him, in place of his kind's head

private:
    CCB_NODES(QzButton, BtnRow)
    CCB_NODES(Sprite, OwnLight, RankMark, Head, Eye)
    CCB_NODES(Label, LblRank, LblName, LblLevel, LblFight, LblPrize)
    CCB_NODES(Node, Prize, Extras)
    CCB_SELECTORS(onLook)

    void show(const rank_info_t& entry);
    void onLook() { showProfile(userId, from); }

    u32 userId = 0;
    ProfileFrom from{};
};
