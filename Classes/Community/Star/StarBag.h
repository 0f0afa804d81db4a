// The sixteen squares in which spare star stones lie, beside both pages of the star window. It shows how
// stones move: into it, out of it into starlight and shards, and to and from the seats.
#pragma once

#include "Community/Star/StarBagItem.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/StarStone.h"

// The two halves of the star window.
class StarPage : public ButtonHolder {
public:
    Weak<class StarBag> bag;
    Callback<> onSwitchClick; // the player wants the other one

    virtual void onItemClick(StarBagItem* square) = 0; // of the bag, while this page is shown
};

class StarBag : public ButtonHolder {
public:
    StarBag();
    static StarBag* create() { return new StarBag; }

    Callback<StarBagItem*> onItemClick;            // not for a shard, with which nothing can be done
    Weak<Node> starlightPlace, shardPlace;         // where converted stones fly to
    std::function<StarBagItem*(u32 place)> seatAt; // null for a seat that is not shown

    bool isBagFull() const { return std::ranges::none_of(squares, &StarBagItem::isEmpty); }
    const star_ston_info_t& selectedStone() const { return selected; } // that was tapped last

    // A drawn stone appears in its square after its flight.
    void receive(const star_ston_info_t& stone, const Node* from, double delay, double seconds);

    void askToConvertAll(); // by quality

private:
    // Where the player's state has it. Null for a stone that does not lie here.
    StarBagItem* squareOf(u32 stoneKey) const;
    void onSquareClick(StarBagItem* square);

    void getStarList();
    void equipStar(const cli_user_equip_star_out* move);

    Node* launch(u32 itemId, const Node* from);
    void flyTo(const Node* from, StarBagItem* to, double delay, double seconds);
    void flyAway(const StarBagItem* square, int turn, const Node* counter);

    std::vector<StarBagItem*> squares;
    star_ston_info_t selected;

    Observer lists{"GET_STAR_LIST_NOTE", this, &StarBag::getStarList};
    Observer moves{"EQUIP_STAR_NOTE", this, &StarBag::equipStar};
};
