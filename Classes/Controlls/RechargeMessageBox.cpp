/*
 * Builds a box with a picture, one line of text and a button that asks OnlineManager for the order
 * number of a pack and then closes the box.
 */
#include "Controlls/RechargeMessageBox.h"

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Network/OnlineManager.h"
#include "Utility/LocalLanguage.h"

RechargeMessageBox::RechargeMessageBox() : BaseMessageBox({}, {}, false, {}, {}) {
    setTitle(LocalLanguage::getLocalString("word_recharge"));
    place(window, Sprite::create("Recharge/recharge_4.png"), middle() + Point{0, -12}, Anchor::bottom);
    // The strip and its words share this point, 34 below the middle. The picture stands with its
    // lower edge 12 below the middle, which leaves 22 between that edge and the line.
    const Point line = middle() + Point{0, -34};
    place(window, Sprite::create("Recharge/recharge_label_bottom.png"), line);
    addLabel(window, LocalLanguage::getLocalString("gold_500"), 20, line, Colors::title);

    addCloseButton();
    setBtnText(1, LocalLanguage::getLocalString("word_get"));
    button1->onTouchEnd = {this, &RechargeMessageBox::onRecharge};
}

void RechargeMessageBox::onRecharge() {
    constexpr int firstPack = 1;
    OnlineManager::sharedManager()->userGetOrderBillNo(firstPack);
    removeFromParent();
}
