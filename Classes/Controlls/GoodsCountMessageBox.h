// Asks how many to buy, and shows what they cost in the currency that the caller has just put into
// UserDataEx::shopCurrency.
#pragma once

#include "Controlls/CountMessageBox.h"

class GoodsCountMessageBox : public CountMessageBox {
public:
    static GoodsCountMessageBox* create(const std::string& title,
                                        const std::string& itemName,
                                        int unitCost,
                                        int limit,
                                        Answer buy = {},
                                        Answer cancel = {});

    void setBuyCount(int number) override;
    int getCost() const { return unitCost; }
    void setCost(int cost);
    Label* getLblTotal() const { return total; } // for a delegate whose prices are no plain multiple

    void onAddClick();
    void onReduceClick();

private:
    GoodsCountMessageBox(
        const std::string& title, const std::string& itemName, int limit, Answer buy, Answer cancel);

    void showTotal();

    int unitCost = 0;
    Label* total = nullptr;
};
