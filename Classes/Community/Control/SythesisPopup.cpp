/*
 * Lets the player combine several of one item into the next grade, which is the item whose id is
 * one higher. loadView() sets the item, the owned count and the amount one combining takes, and
 * showCount() redraws the label and both buttons from those fields. A press goes through
 * onSythesisClick() to the pending swap, and its result comes back to onSythesisCbk(), which
 * lowers the count and posts the change.
 */
#include "Community/Control/SythesisPopup.h"

#include "Controlls/ButtonLooks.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"

CCB_PANEL(CCBSeedSythesisLayer)
CCB_PANEL(CCBSwordSythesisLayer)

void SythesisPopup::loadView(u32 itemId, int ownedCount) {
    const SwapItem_t* const recipe = GameData::getSwapItem(recipeFor(itemId));
    // The recipe id is only computed from the item id, so an unfit item can land on some other
    // recipe. Comparing the first input with the item turns it away, and needed then stays 0.
    if (!recipe || recipe->itemsIn.empty() || recipe->itemsIn.front().item_id != itemId) return;
    source = itemId;
    owned = ownedCount;
    needed = int(recipe->itemsIn.front().count);

    spr_item->setItem(source, 0);
    spr_item_new->setItem(source + 1, 0);
    showItemName(lbl_item, source);
    lbl_item->text = formatText("%s X%d", lbl_item->text, needed);
    showItemName(lbl_item_new, source + 1);
    showCount();
}

void SythesisPopup::showCount() {
    lbl_item_cnt->text = formatText("%d/%d", owned, needed);
    lbl_item_cnt->color = owned >= needed ? Colors::green : Colors::lightRed;
    for (ControlButton* button :
         std::initializer_list<ControlButton*>{btn_sythesis_sigle, btn_sythesis_all}) {
        CommonUtility::setButtonEnableState(button,
                                            owned >= needed,
                                            "public/public_btn_gray.png",
                                            18,
                                            {this, &SythesisPopup::onSythesisClick});
    }
}

void SythesisPopup::onSythesisClick(Node* button) {
    // needed is 0 until loadView() has accepted a recipe, and the division below relies on its
    // being positive.
    if (needed <= 0) return;
    if (owned < needed) return showLocalTip(lackKey());
    // With 17 owned and 5 needed, the button for all asks for 17 / 5 = 3 combinings and 2 pieces
    // are left over.
    const int times = button->tag == combineAll ? owned / needed : 1;
    combining.send(recipeFor(source), times, {this, &SythesisPopup::onSythesisCbk});
}

void SythesisPopup::onSythesisCbk(const SwapResult& result) {
    if (result.gains.empty()) return;
    const int made = int(result.gains.front().count);
    // The count is kept here by subtraction: 3 made at 5 each take off 15.
    owned -= made * needed;
    showCount();

    Sprite* const icon = Sprite::create(CommonUtility::getItemIcon(source + 1));
    if (place(spr_item_new->getParent(), icon, spr_item_new->position))
        icon->runAction(Act::sequence({Act::moveBy(0.4, {0, 150}), Act::fadeOut(0.3), Act::removeSelf()}));
    post(changeNote(), std::vector<Change>{{source, -made * needed}, {source + 1, made}});
}

void CCBSeedSythesisLayer::onCloseClick() {
    post("RESET_FARMLAND_STATUS_NOTE");
    removeFromParent();
}
