// The list on the left of two tabs: the player's followers in their order, and before them perhaps the hero.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Follower/FollowerViews.h"
#include "Controlls/LayoutPanel.h"

class CCBFollowerListPanel : public LayoutPanel<CCBFollowerListPanel, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerList.ccbi";
    static constexpr u32 hero = 0; // in place of a follower's id

    bool showsHero = false;
    Callback<u32> onChosen; // also after each refresh, for what is shown of him may have changed

    void select(u32 followerId); // and scrolls to him; for one who is gone, the first
    u32 getSelected() const { return selectedId; }

private:
    CCB_NODES(ListBox, listViewBg)
    CCB_NODES(Label, LblCount)
    CCB_SELECTORS(onDown)
    CCB_OBSERVE("USER_GET_FOLLOWER_LIST_NOTE", refresh)
    CCB_OBSERVE("USER_FOLLOWER_REFRESH_CARD_LIST", refresh)
    CCB_RENEW(refresh())

    void refresh();
    void onCellClick(Node* row);
    void onDown();

    std::vector<Weak<FollowerRow>> rows;
    u32 selectedId = hero;
};
