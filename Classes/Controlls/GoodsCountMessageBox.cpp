#include "Controlls/GoodsCountMessageBox.h"

#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"

using LocalLanguage::formatLocalString;

GoodsCountMessageBox* GoodsCountMessageBox::create(const std::string& title,
                                                   const std::string& itemName,
                                                   int unitCost,
                                                   int limit,
                                                   Answer buy,
                                                   Answer cancel) {
    auto* const box = new GoodsCountMessageBox(title, itemName, limit, buy, cancel);
    box->setCost(unitCost);
    return box;
}

GoodsCountMessageBox::GoodsCountMessageBox(
    const std::string& title, const std::string& itemName, int limit, Answer buy, Answer cancel)
    : CountMessageBox(title, formatLocalString("you_buy_s_number", itemName), limit, buy, cancel) {
    setBtnKeys("word_buy", "word_cancel");

    Sprite* const band = place(window, Sprite::create("Shop/num_bg.png"), {middle().x, 117});
    const Point start{20, band->getContentSize().height / 2};
    const Label* const caption =
        addLabel(band, LocalLanguage::getLocalString("total_price"), 20, start, Colors::gold, Anchor::left);
    total =
        addLabel(band, {}, 20, {caption->getBoundingBox().right(), start.y}, Colors::yellow, Anchor::left);
}

void GoodsCountMessageBox::setBuyCount(int number) {
    CountMessageBox::setBuyCount(number);
    showTotal();
}

void GoodsCountMessageBox::setCost(int cost) {
    unitCost = cost;
    showTotal();
}

void GoodsCountMessageBox::showTotal() {
    enum Currency { silver = 1, gold = 2 };
    const i64 sum = i64(getBuyCount()) * unitCost;
    switch (UserDataEx::shareInstance()->shopCurrency) {
    case silver:
        total->text = formatLocalString("d_silver", sum);
        break;
    case gold:
        total->text = formatLocalString("d_gold", sum);
        break;
    default:
        total->text.clear();
    }
}

void GoodsCountMessageBox::onAddClick() {
    const int most = getBuyCountLimit();
    if (most > 0 && getBuyCount() >= most)
        QzTopLayer::getInstance()->ShowTip(formatLocalString("max_buy_d_item", most));
    else setBuyCount(getBuyCount() + 1);
}

void GoodsCountMessageBox::onReduceClick() {
    if (getBuyCount() > 1) setBuyCount(getBuyCount() - 1);
}
