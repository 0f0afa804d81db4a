/*
 * Keeps the login panels in a stack and hands the stage from one to the next.
 */
#include "LoginLayer/LoginLayer.h"

#include "engine/particles.h"

void LoginLayer::push(Node* panel) {
    if (!panel) return;
    if (top() && top()->isOnStage()) top()->leaveStage();
    panels.push_back(panel);
    addChild(panel);
}

void LoginLayer::pop() {
    if (panels.empty()) return;
    top()->detach();
    panels.pop_back();
    // The uncovered panel resumes only while this layer is on stage, and is not entered twice.
    if (top() && isOnStage() && !top()->isOnStage()) top()->enterStage();
}

void LoginLayer::addLoginParticle(Node* node, float x, float y) {
    if (!node) return;
    node->addChild(ParticleSystem::create("effect/flower_fly_effect.plist"));
    node->position = {x, y};
}
