// The girl who explains things, with her speech box. She is drawn around her position, on a dimmed screen.
#pragma once

#include "Controlls/TouchLayer.h"
#include "engine/label.h"

class AssistantControl : public TouchLayer {
public:
    static AssistantControl* create() { return new AssistantControl; }

    void setContent(const std::string& text) { speech->text = text; }
    void setDimmed(bool dimmed) { dimming->visible = dimmed; }

    void dismissOnTouch();   // she says so, takes the next touch, and gives the hands back
    Callback<Node*> onTouch; // otherwise, once she has a priority; the touch goes on to what is below

    bool touchBegan(const Touch&) override;
    Rect getTouchRect() const override { return dimming->getBoundingBox(); } // anywhere, not only on her

private:
    AssistantControl();

    Node* dimming = nullptr;
    Label* speech = nullptr;
    Label* continueHint = nullptr;
};
