// A duel's outcome in a small box, with the silver and the prestige that it has brought. Nothing in the game
// opens it: the arena has a popup of its own.
#pragma once

#include "Controlls/BaseMessageBox.h"

class ArenaResultLayer : public BaseMessageBox {
public:
    static ArenaResultLayer* create(bool won, int silver, int prestige, Answer confirmed) {
        return new ArenaResultLayer(won, silver, prestige, std::move(confirmed));
    }

private:
    ArenaResultLayer(bool won, int silver, int prestige, Answer confirmed);

    void addGain(const std::string& icon, int amount, float x);
};
