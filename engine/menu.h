// Items that share one touch priority: that of the menu whose children they are.
#pragma once

#include "engine/control.h"
#include "engine/layer.h"

class MenuItem : public Control {
public:
    // As large as what it shows, a label or a picture; `pressed` takes its place under the finger, or else it
    // zooms.
    static MenuItem* create(Node* face, Callback<Node*> handler, Node* pressed = nullptr);

    void setFace(Node* face, Node* pressed = nullptr);
    Node* getFace() const { return face; }

    Size getContentSize() const override;

protected:
    void registerForTouches() override;
    void drawBranch(Canvas& canvas) override;

private:
    friend class Menu;

    Ref<Node> face, pressedFace;
};

class Menu : public Layer {
public:
    static constexpr int defaultPriority = -128;

    Menu();
    static Menu* create(const std::vector<MenuItem*>& items = {});

    bool enabled = true;

    bool acceptsInput() const override { return enabled && isTouchEnabled(); }

protected:
    void registerForTouches() override; // its items, in its place
};
