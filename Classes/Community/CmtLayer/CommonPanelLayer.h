// The pop-up with the functions for which the town's bar has no room. A touch beside its icons closes it.
#pragma once

#include "Controlls/TouchLayer.h"

class CommonPanel;

class CommonPanelLayer : public TouchLayer {
public:
    static CommonPanelLayer* create() { return new CommonPanelLayer; }

    bool touchBegan(const Touch& touch) override;

private:
    CommonPanelLayer();

    void onShowSubViewByTag(Node* icon);

    CommonPanel* panel;
};
