// Asks how many of an item to use.
#pragma once

#include "Controlls/CountMessageBox.h"

// The chosen count is read from getBuyCount or, once OK is pressed, from the tag of the box or its
// button. Without a positive limit the roller runs to 99.
class GoodsUseMessageBox : public CountMessageBox {
public:
    static GoodsUseMessageBox* create(const std::string& title,
                                      const std::string& itemName,
                                      int limit,
                                      Answer use = {},
                                      Answer cancel = {});

private:
    GoodsUseMessageBox(
        const std::string& title, const std::string& itemName, int limit, Answer use, Answer cancel);
};
