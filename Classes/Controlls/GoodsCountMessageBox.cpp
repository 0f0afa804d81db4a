/*
 * The total follows the count: every change goes through the virtual setBuyCount, from the roller
 * as from the add and reduce clicks, and that rewrites the text. The delegate hears of a roller
 * change only afterwards, so a total that it writes itself stays until the next change.
 */
#include "Controlls/GoodsCountMessageBox.h"

#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"

using LocalLanguage::formatLocalString;

GoodsCountMessageBox* GoodsCountMessageBox::create(const std::string& title,
                                                   const std::string& itemName,
                                                   item_unit_t unitPrice,
                                                   int limit,
                                                   Answer buy,
                                                   Answer cancel) {
    auto* const box = new GoodsCountMessageBox(title, itemName, limit, buy, cancel);
    // The constructor does not know the price, so the total is first written here, once the price
    // is set.
    box->unitPrice = unitPrice;
    box->showTotal();
    return box;
}

GoodsCountMessageBox::GoodsCountMessageBox(
    const std::string& title, const std::string& itemName, int limit, Answer buy, Answer cancel)
    : CountMessageBox(title, formatLocalString("you_buy_s_number", itemName), limit, buy, cancel) {
    setBtnKeys("word_buy", "word_cancel");

    Sprite* const band = place(window, Sprite::create("Shop/num_bg.png"), {middle().x, 117});
    const Size room = band->getContentSize();
    addLabel(band,
             LocalLanguage::getLocalString("total_price"),
             20,
             room.at(Anchor::left) + Point{20, 0},
             Colors::gold,
             Anchor::left);
    total = addLabel(band, {}, 20, room.at(Anchor::right) - Point{20, 0}, Colors::yellow, Anchor::right);
}

void GoodsCountMessageBox::setBuyCount(int number) {
    CountMessageBox::setBuyCount(number);
    showTotal();
}

void GoodsCountMessageBox::showTotal() {
    // Widened before the multiplication: 99 pieces at 30,000,000 make 2,970,000,000, which is more
    // than a 32-bit int holds.
    const i64 sum = i64(getBuyCount()) * unitPrice.count;
    // Any currency but gold is written as silver.
    total->text = formatLocalString(unitPrice.item_id == ItemId::gold ? "d_gold" : "d_silver", sum);
}

void GoodsCountMessageBox::onAddClick() {
    const int most = getBuyCountLimit();
    // A limit of 0 or -1 counts as none, so the tip does not appear.
    if (most > 0 && getBuyCount() >= most)
        QzTopLayer::getInstance()->ShowTip(formatLocalString("max_buy_d_item", most));
    else setBuyCount(getBuyCount() + 1);
}

void GoodsCountMessageBox::onReduceClick() {
    if (getBuyCount() > 1) setBuyCount(getBuyCount() - 1);
}
