// Items and followers as the player sees them, the same in every panel.
//
//     place(this, CommonUtility::createItemSprite(id, count, -40, {.withName = true}), at);
#pragma once

#include "Community/Control/ItemSprite.h"
#include "Utility/Records.h"

// What an item's icon wears.
struct IconLook {
    bool withEffect = false; // a running light round it; behind a card, turning rays
    bool withName = false;   // below it
    bool withCount = true;   // when there is more than one
    bool richName = false;   // with an outline
    bool withFrame = false;  // behind it
    bool foreFrame = false;  // without that: one in the quality's colour on a follower's picture
};

std::string headOfRole(u32 role); // the picture of that kind of hero

namespace CommonUtility {

// The children of an icon.
enum IconTag { iconEffectTag = 1, iconCountTag = 2, iconNameTag = 3, iconLightTag = 4, iconGradeTag = 22 };

// The number of the pictures of a card's follower, or of the follower that a fragment makes. -1 for any other
// item, 0 for a follower that the tables lack.
int getPartnerResourceId(u32 itemId);
std::string getItemIcon(u32 itemId);
std::string getPartnerCard(u32 itemId); // the large picture; empty for what is no follower's card

// Icons of 74 × 74. Null for an unknown item.

ItemSprite* createButton(u32 itemId, int count, Callback<Node*> onTap, int priority, IconLook look = {});
ItemSprite* createItemSprite(u32 itemId, int count, int priority, IconLook look = {}); // a tap shows its tip
ItemSprite* createItemSprite(u32 itemId, int count, Point position, bool withCount, Callback<Node*> onTap);

void addFragmentFlag(Node* icon);

// Followers. Null for an item that is unknown or, of the large card, has no follower.

// 310 × 480. With `showLevelText` a caption takes the place of the sign before the fight points.
Sprite* createFollowerCardIcon(u32 itemId, int level, int skillLevel, bool showLevelText);

// The head in its frame, with the level; the name below it has an outline, or is plain.
QzBaseButton* createFollowerHeadIcon(const follower_info_t& follower,
                                     int priority,
                                     bool showName,
                                     Callback<Node*> onTap = {},
                                     bool showPlainName = false);

} // namespace CommonUtility
