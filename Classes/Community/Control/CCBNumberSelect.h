// Asks how many, with a strip of numbers to swipe. Its opener adds it to himself.
#pragma once

#include "Controlls/LayoutPanel.h"

class QzNumberView;

class CCBNumberSelect : public LayoutPanel<CCBNumberSelect, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/NumberSelect.ccbi";

    Callback<int> onNumberSelectSure;

    // It takes the priority and the three before it.
    void setTimes(const std::string& title,
                  const std::string& description,
                  const std::string& sureText,
                  int initial,
                  int maximum,
                  int priority);

private:
    CCB_NODES(Label, lblName, lblDesc)
    CCB_NODES(ControlButton, btnSure)
    CCB_NODES(Node, nodeBg)
    CCB_SELECTORS(onSure)

    void onSure();

    QzNumberView* numbers = nullptr;
};
