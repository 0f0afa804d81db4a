// The red dot that says "something waits here", on any node.
#pragma once

class Node;

inline constexpr int noticeCoatTag = 10019;

// Near its upper right corner, or its upper left. A node that has a child with that tag gets no second one.
void addNoticeCoat(Node* node, int tag = noticeCoatTag, bool leftSide = false);
void removeNoticeCoat(Node* node, int tag = noticeCoatTag);

void setNoticeCoat(Node* node, bool shown, bool leftSide = false); // one or the other; null is no node
