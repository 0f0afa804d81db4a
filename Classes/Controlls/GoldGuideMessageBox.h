// Tells the player that his gold or his VIP level is not enough, and offers the way to more.
#pragma once

#include "Controlls/BaseMessageBox.h"

class GoldGuideMessageBox : public BaseMessageBox {
public:
    // OK opens the recharge panel, or the activity window at its VIP privileges.
    static GoldGuideMessageBox* create(const std::string& message, bool toVip = false);
    static void showGetGuideLayer(const std::string& message, bool toVip = false);

    void onFunc1(Node* button) override;

private:
    GoldGuideMessageBox(const std::string& message, bool toVip);

    void onOK();

    const bool toVip;
};
