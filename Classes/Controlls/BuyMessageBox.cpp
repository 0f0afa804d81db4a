/*
 * Lays out a purchase question in a two-button BaseMessageBox. The constructor sets the captions
 * and moves the message up, and create() then adds the goods and the price at fixed offsets from
 * the window's middle. Taps and closing are left to the base class.
 */
#include "Controlls/BuyMessageBox.h"

#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"

using LocalLanguage::getLocalString;

BuyMessageBox* BuyMessageBox::create(const std::string& message,
                                     const std::string& icon,
                                     int count,
                                     int price,
                                     bool inGold,
                                     Answer buy,
                                     Answer cancel) {
    auto* const box = new BuyMessageBox(message, buy, cancel);
    box->showGoods(icon, count);
    box->showPrice(price, inGold);
    return box;
}

BuyMessageBox::BuyMessageBox(const std::string& message, Answer buy, Answer cancel)
    : BaseMessageBox({}, {}, true, buy, cancel) {
    setBtnKeys("word_buy", "word_cancel");
    // The base was given an empty message and so made no label. This call makes one even for empty
    // text, and the lines below depend on it.
    setMsg(message);
    setMsgAlignment(Align::centre);
    messageLabel->box.height = 64; // what the goods leave free
    messageLabel->position = middle() + Point{0, 94};
}

void BuyMessageBox::showGoods(const std::string& icon, int count) {
    place(window, Sprite::create(icon), middle() + Point{-50, 20});
    addLabel(window, formatText("X%d", count), 20, middle() + Point{10, 20}, Colors::yellow, Anchor::left);
}

void BuyMessageBox::showPrice(int price, bool inGold) {
    // Number and unit are joined without a space, so any gap must come from the translated word.
    const std::string amount = std::to_string(price) + getLocalString(inGold ? "word_gold" : "word_money");
    addLabel(window, getLocalString("now_expense"), 20, middle() + Point{-50, -38});
    addLabel(window, amount, 20, middle() + Point{10, -38}, Colors::yellow, Anchor::left);
}
