// The hit counter that pops up while the hero chains his blows. It is drawn around its position.
#pragma once

#include "engine/node.h"

class DigitLabel;

class ComboControl : public Node {
public:
    static ComboControl* create() { return new ComboControl; }

    void setCombo(int hits); // every frame; only a new number shows, and a single hit never

private:
    ComboControl();

    void hide() { visible = false; }

    int combo = 0;
    DigitLabel* number = nullptr;
};
