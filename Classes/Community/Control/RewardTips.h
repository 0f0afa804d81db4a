// Tips that list what the player will get.
#pragma once

#include "Community/Control/QzTips.h"

#include <map>

// A heading above one line for each item, in the colour of its quality. It grows to its longest line.
class ListTips : public QzTips {
public:
    using Lines = std::map<u32, std::string>; // by item id; the first stands lowest

protected:
    void showLines(const std::string& heading, const Lines& lines, float fontSize, float lineHeight);
};

class CommonTips : public ListTips {
public:
    static CommonTips* create() { return new CommonTips; }
    static Lines linesOf(const std::vector<item_unit_t>& contents); // the counts of one item are added up
    void setContent(const std::string& heading, const Lines& lines, Node* icon);
};

// Of the chest for staying online.
class OnlineTips : public ListTips {
public:
    static OnlineTips* create() { return new OnlineTips; }
    void setContent(const Lines& rewards, Node* icon);
};

// What a caravan of that quality earns the player's hero.
class BodyguardInfoTips : public QzTips {
public:
    static BodyguardInfoTips* create() { return new BodyguardInfoTips; }
    void setContent(int quality);
};

// What a gift holds.
class GiftTips : public QzTips {
public:
    static GiftTips* create() { return new GiftTips; }
    void setGiftInfo(u32 giftItemId);
};
