/*
 * Lays out a box with two prizes side by side, silver and prestige, and a button to claim them.
 * The base class gets an empty title and message, and the constructor then fills the window
 * itself.
 */
#include "Controlls/RankAwardMessageBox.h"

#include "Community/Control/BagItemButton.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/LocalLanguage.h"

RankAwardMessageBox* RankAwardMessageBox::create(int silver, int prestige, Answer claim) {
    return new RankAwardMessageBox(silver, prestige, claim);
}

RankAwardMessageBox::RankAwardMessageBox(int silver, int prestige, Answer claim)
    : BaseMessageBox({}, {}, false, claim, {}) {
    // The base constructor has already made the window; the heading hangs 60 below its top edge.
    const Point top = window->getContentSize().at(Anchor::top);
    setTitle(LocalLanguage::getLocalString("award_title"));
    addLabel(window, LocalLanguage::getLocalString("rank_bonus"), 20, top - Point{0, 60}, Colors::title);
    // One slot goes 70 to the left of the middle and the other 70 to the right, so they stand 140
    // apart.
    addPrize(ItemId::silver, silver, -70);
    addPrize(ItemId::prestige, prestige, 70);
    addCloseButton();
    setBtnText(1, LocalLanguage::getLocalString("get_bonus"));
}

void RankAwardMessageBox::addPrize(int itemId, int amount, float x) {
    BagItemButton* const slot = BagItemButton::create("public/public_frame_0.png", buttonPriority);
    place(window, slot, middle() + Point{x, 0});
    slot->setImage(CommonUtility::getItemIcon(itemId), 1);
    slot->setItemNum(amount, itemId);
}
