// Three, two, one, fight: 2.4 seconds in all. Then it calls back and removes itself.
#pragma once

#include "Controlls/TouchLayer.h"

class CountdownLayer : public TouchLayer {
public:
    // While one that blocks is counting, the controls cannot be touched.
    static CountdownLayer* create(Callback<> finished, bool blocks) {
        return new CountdownLayer(std::move(finished), blocks);
    }

    void addHeading(const std::string& text); // above the numbers

private:
    CountdownLayer(Callback<> finished, bool blocks);

    void showNext();
    void finish();

    const Callback<> finished;
    int count = 3;
};
