// Offers the silver and prestige that a rank has earned. Nothing in the game opens it.
#pragma once

#include "Controlls/BaseMessageBox.h"

class RankAwardMessageBox : public BaseMessageBox {
public:
    static RankAwardMessageBox* create(int silver, int prestige, Answer claim = {});

private:
    RankAwardMessageBox(int silver, int prestige, Answer claim);

    void addPrize(int itemId, int amount, float x);
};
