// The root of the login scene: a stack of panels, each of which fills the screen. Only the uppermost is on
// stage, so that those below it neither draw nor take its touches.
#pragma once

#include "engine/layer.h"

class LoginLayer : public Layer {
public:
    static LoginLayer* create() { return new LoginLayer; }

    void push(Node* panel);
    void pop();
    Node* top() const { return panels.empty() ? nullptr : static_cast<Node*>(panels.back()); }

    // What the panels have in common: a backdrop that covers the screen, and petals in front of it.
    static constexpr int backdropTag = 248;
    static void addLoginParticle(Node* node, float x, float y);

private:
    std::vector<Ref<Node>> panels;
};
