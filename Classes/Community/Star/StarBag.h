// The sixteen squares in which spare star stones lie, beside both pages of the star window. It alone moves
// stones as the server's replies say: into it, out of it into starlight and shards, and to and from the
// seats.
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

    bool isBagFull() const { return !getEmptyStarBagItemInBag(); }
    const star_ston_info_t& selectedStone() const { return selected; } // that was tapped last

    // A drawn stone gets its square at once, and appears there after its flight. Without room it is dropped.
    void receive(const star_ston_info_t& stone, const Node* from, double delay, double seconds);

    void askToConvertAll(); // by quality

private:
    StarBagItem* getEmptyStarBagItemInBag() const;
    StarBagItem* getStarBagItemInBag(u32 stoneKey) const;
    void onSquareClick(StarBagItem* square);

    void getStarList(const cli_user_get_star_list_out* list);
    void transformStar();
    void autoTransformStar();
    void equipStar(const cli_user_equip_star_out* move);

    Node* launch(u32 itemId, const Node* from);
    void flyTo(const Node* from, StarBagItem* to, double delay, double seconds);
    void flyToStarStoneExp(StarBagItem* square, int turn, const Node* counter);

    std::vector<StarBagItem*> squares;
    star_ston_info_t selected;
    u32 qualityMask = 0; // of the conversion under way

    Observer lists{"GET_STAR_LIST_NOTE", this, &StarBag::getStarList};
    Observer conversions{"TRANSFORM_STAR_NOTE", this, &StarBag::transformStar};
    Observer conversionsOfAll{"AUTO_TRANSFORM_STAR_NOTE", this, &StarBag::autoTransformStar};
    Observer moves{"EQUIP_STAR_NOTE", this, &StarBag::equipStar};
};
