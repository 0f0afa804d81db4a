// What the followers' panels share. They name a follower by his id: the list is replaced and sorted under
// them.
#pragma once

#include "Community/Control/AttributeRows.h"
#include "Controlls/QzButton.h"
#include "FollowerFullInfo.h"
#include "Rules/EquipAttribute.h"
#include "Utility/Records.h"

struct PartnerConf_t;

namespace FollowerPriority {
inline constexpr int window = -30, buttons = -40, popup = -60, popupButtons = -61;
}

const PartnerConf_t* partnerOfCard(u32 cardId); // null for what is no follower's card
FollowerFullInfo fullInfoOf(const follower_info_t& follower);
AttrArray attributesOfCard(u32 cardId, u32 level);

// Those who hold a position lead, in its order; then the others by rank, quality and experience.
bool cardsort(const follower_info_t& a, const follower_info_t& b);

// What the three helpers from this position on lend together.
AttrArray assistsFrom(u8 firstPosition);

int fightPointsOf(const follower_info_t& follower); // of the one who fights, with his helpers

// The seven rows of a follower, with `gains` as remarks. Marked are the kinds that `lenderId`, a card, lends.
std::vector<AttributeRows::Row>
followerRows(const AttrArray& values, const AttrArray& gains = {}, u32 lenderId = 0);

// Each replaces the children of `place`, and stands on its origin.
Sprite*
showCard(Node* place, u32 cardId, u32 level, u32 skillLevel); // by its middle; null for an unknown one
void showStandby(Node* place, u32 cardId);                    // by his feet

std::string getBattleFlagResName(u8 position);   // empty for an idle one
void showSkillOfCard(u32 cardId, u32 level = 1); // its tip, before everything else
void openFollowerDraws();                        // with a way back
void showOverWindow(Node* opener, Node* popup);  // adds it to the window in which the opener lies

// A row of the lists on the left: a head in its frame, and a name.
class FollowerRow : public QzButton {
public:
    struct Look {
        std::string head, name;
        int quality = 1;
        u32 level = 0;     // 0: not shown
        std::string badge; // a picture in the corner
        bool grey = false;
    };

    static FollowerRow* create(const Look& look, int tag, Callback<Node*> onTap);
    void setSelected(bool selected);
};

// Selects the one with that tag, and unselects the others.
void selectRow(const std::vector<Weak<FollowerRow>>& rows, int tag);
