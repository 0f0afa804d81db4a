// Asks before a purchase, showing the goods, their number and the price. Nothing in the game opens it.
#pragma once

#include "Controlls/BaseMessageBox.h"

class BuyMessageBox : public BaseMessageBox {
public:
    static BuyMessageBox* create(const std::string& message,
                                 const std::string& icon,
                                 int count,
                                 int price,
                                 bool inGold,
                                 Answer buy = {},
                                 Answer cancel = {});

    void onOK(Node* button) { onFunc1(button); }
    void onCancel(Node* button) { onFunc2(button); }

private:
    BuyMessageBox(const std::string& message, Answer buy, Answer cancel);

    void showGoods(const std::string& icon, int count);
    void showPrice(int price, bool inGold);
};
