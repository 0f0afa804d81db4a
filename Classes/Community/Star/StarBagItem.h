// A square of the star bag, or one of a role's seats: empty, locked, or with a stone. Its middle is its
// place.
#pragma once

#include "Controlls/ButtonHolder.h"
#include "Utility/Records.h"
#include "engine/callback.h"

class Label;
struct item;

// What a stone adds at that level: two lines, of which the second or both may be empty.
std::array<std::string, 2> starAttributeLines(const item& stone, u32 level);
// The same for the level after it, as far as there is one.
std::array<std::string, 2> nextStarAttributeLines(const item& stone, u32 level);

class StarBagItem : public ButtonHolder {
public:
    StarBagItem() { removeItem(); }
    static StarBagItem* create() { return new StarBagItem; }

    Callback<StarBagItem*> onItemClick;

    void setItem(const star_ston_info_t& shown, bool withAttributes = false);
    void removeItem();
    void lock(const std::string& text);

    const star_ston_info_t& getStone() const { return stone; } // all zero without one
    bool hasStone() const { return stone.item_id != 0; }
    bool isEmpty() const { return !hasStone() && !locked; }

    void setItemShow(bool shown) { content->visible = shown; } // hidden while its icon flies
    void startShake();
    void stopShake();

private:
    Label* addCaption(const std::string& text, float y, Color color);

    star_ston_info_t stone;
    bool locked = false;
    Node* content = nullptr;
    Weak<Node> icon;
};
