// A bar that glides to its value, with "value/total" counting along on it. Nothing in the game uses it.
#pragma once

#include "engine/label.h"
#include "engine/progress.h"

class ExpBar : public Sprite {
public:
    static ExpBar* create(const std::string& picture); // null without it

    void setValue(std::int64_t value, std::int64_t total, bool fromZero);
    void setCallback(Callback<> arrived) { onArrived = arrived; }

    void SetLabelStyle(Color color, float size);
    void setVisibleLabel(bool shown) { labelPlace->visible = shown; }

private:
    void countAlong();
    void arrive();
    void showValue(std::int64_t shown);

    Ref<Progress> bar;
    Ref<Node> labelPlace; // hides the label, whose own visibility belongs to its blinking
    Ref<Label> label;
    Callback<> onArrived;
    std::int64_t value = 0, total = 0;
};
