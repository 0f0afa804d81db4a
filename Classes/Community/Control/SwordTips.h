// The tip of a flying sword: its stars, what it adds, and what it can become.
#pragma once

#include "Community/Control/QzTips.h"
#include "Controlls/LayoutPanel.h"

class RoleData;

std::string swordName(u32 level);

class SwordTips : public LayoutPanel<SwordTips, QzTips> {
public:
    static constexpr auto layoutFile = "Tips/SwordTips.ccbi";

    void setSwordInfo(RoleData* role, int swordId, int stars, Node* icon); // the same for every role

private:
    CCB_NODES(Sprite, swordIcon)
    CCB_NODES(Label, nameLabel, nextSwordLabel)
    CCB_NODES(Node, starPlace, attributePlace)

    void showStars(int slots, int lit);
    void setAttr(const char* nameKey, u64 value, int index); // two a row, from the top
};
