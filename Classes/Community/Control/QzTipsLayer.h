// Shows a tip above everything else, until a touch outside the tip's buttons.
//
//     SwordTips* const tip = SwordTips::create();
//     tip->setSwordInfo(hero, 1, 0, icon);
//     showTip(tip);
#pragma once

#include "Controlls/TouchLayer.h"

class QzTips;

class QzTipsLayer : public GrayLayer {
public:
    static constexpr int layerTag = 17185;
    static constexpr int priority = -124; // a tip's buttons stand before it

    QzTipsLayer();
    static QzTipsLayer* create() { return new QzTipsLayer; }

    void setTips(QzTips* tip, QzTips* compareTip = nullptr); // the second stands on the left
    QzTips* getTip() const { return tip; }

    bool centred = true; // else the tips stay where they were put

protected:
    void onEnter() override;
    bool touchBegan(const Touch&) override;

private:
    QzTips* tip = nullptr;
    QzTips* compareTip = nullptr;
};

// Centred on the top overlay.
void showTip(QzTips* tip, QzTips* compareTip = nullptr);
