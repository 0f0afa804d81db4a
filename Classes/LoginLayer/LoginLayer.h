// The root of the login scene: a stack of panels, each of which fills the screen. Only the uppermost is on
// stage: those below it stand still, and cannot take its touches.
#pragma once

#include "engine/layer.h"

class LoginLayer : public Layer {
public:
    static LoginLayer* create() { return new LoginLayer; }

    void push(Node* panel);
    void pop();
    Node* top() const { return panels.empty() ? nullptr : static_cast<Node*>(panels.back()); }

    static void addLoginParticle(Node* node, float x, float y); // the petals that drift across each panel

private:
    std::vector<Ref<Node>> panels;
};
