// Offers the first pack of gold. Nothing opens it at present.
#pragma once

#include "Controlls/BaseMessageBox.h"

class RechargeMessageBox : public BaseMessageBox {
public:
    static RechargeMessageBox* create() { return new RechargeMessageBox; }

private:
    RechargeMessageBox();

    void onRecharge();
};
