/*
 * Puts a dot picture on a node or takes it off, with the child's tag as the only record of whether
 * it is there.
 */
#include "Community/Control/NoticeCoat.h"

#include "engine/sprite.h"

#include <cmath>

void addNoticeCoat(Node* node, int tag, bool leftSide) {
    if (!node || node->getChildByTag(tag)) return;
    Sprite* const dot = node->addChild(Sprite::create("public/public_circle_tip.png"), 10, tag);
    if (!dot) return;
    const Size room = node->getContentSize(), own = dot->getContentSize();
    // The dot's position is its own size in from the corner: on a node 100 wide, a dot of 20 is at
    // 80, or at 20 on the left. Truncating keeps it on whole points.
    dot->position = {std::trunc(leftSide ? own.width : room.width - own.width),
                     std::trunc(room.height - own.height)};
}

void removeNoticeCoat(Node* node, int tag) {
    if (node) node->removeChildByTag(tag);
}

void setNoticeCoat(Node* node, bool shown, bool leftSide) {
    if (shown) addNoticeCoat(node, noticeCoatTag, leftSide);
    else removeNoticeCoat(node);
}
