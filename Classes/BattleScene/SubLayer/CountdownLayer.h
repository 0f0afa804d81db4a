// Three, two, one, fight: 2.4 seconds in all. Then it calls back and removes itself.
#pragma once

#include "Controlls/TouchLayer.h"

class BattleUILayer;

class CountdownLayer : public TouchLayer {
public:
    // Those controls cannot be touched while it counts, but for the arrows: who holds one walks at once.
    static CountdownLayer* create(Callback<> finished, const BattleUILayer* blocked = nullptr) {
        return new CountdownLayer(std::move(finished), blocked);
    }

    void addHeading(const std::string& text); // above the numbers

private:
    CountdownLayer(Callback<> finished, const BattleUILayer* blocked);

    bool touchBegan(const Touch& touch) override;
    void showNext();
    void finish();

    const Callback<> finished;
    const BattleUILayer* const blocked;
    int count = 3;
};
