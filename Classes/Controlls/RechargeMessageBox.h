// Offers the first pack of gold. Nothing in the game opens it.
#pragma once

#include "Controlls/BaseMessageBox.h"

class RechargeMessageBox : public BaseMessageBox {
public:
    static RechargeMessageBox* create() { return new RechargeMessageBox; }

private:
    RechargeMessageBox();

    void onRecharge();
};
