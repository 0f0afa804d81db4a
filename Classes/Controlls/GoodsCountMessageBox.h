// Asks how many to buy, and shows what they cost.
#pragma once

#include "Controlls/CountMessageBox.h"
#include "Utility/Records.h"

class GoodsCountMessageBox : public CountMessageBox {
public:
    static GoodsCountMessageBox* create(const std::string& title,
                                        const std::string& itemName,
                                        item_unit_t unitPrice, // in silver or gold
                                        int limit,
                                        Answer buy = {},
                                        Answer cancel = {});

    void setBuyCount(int number) override;
    Label* getLblTotal() const { return total; } // for a delegate whose prices are no plain multiple

    void onAddClick();
    void onReduceClick();

private:
    GoodsCountMessageBox(
        const std::string& title, const std::string& itemName, int limit, Answer buy, Answer cancel);

    void showTotal();

    item_unit_t unitPrice;
    Label* total = nullptr;
};
