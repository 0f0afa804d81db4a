// The pop-up with the functions for which the town's bar has no room. A touch beside its icons closes it.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "Controlls/TouchLayer.h"

class CommonPanel;

class CommonPanelLayer : public TouchLayer {
public:
    static CommonPanelLayer* create() { return new CommonPanelLayer; }

    // Lights an icon up and puts the tutorial's hand on it; with `blockTouches` nothing else can be touched.
    // False, and nothing happens, when it has no such icon.
    bool showPanelWithTip(kUIMenuTag menu, const std::string& text, bool blockTouches);

    bool touchBegan(const Touch& touch) override;

private:
    CommonPanelLayer();

    void onShowSubViewByTag(Node* icon);

    CommonPanel* panel;
    Node* const opener = addChild(Node::create()); // where the button lies that has opened it
    bool isAboutToPoint = false;
};
