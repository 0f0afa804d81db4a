/*
 * Plays short effects over a panel's slots and cards by hanging sprites and particles in the
 * slot's parent, centred on the slot. The longer plays start several action sequences at once on
 * different nodes, which keep step because their delays add up the same constants.
 */
#include "Community/Control/PanelEffects.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/ParticleResource.h"
#include "engine/actions.h"

namespace PanelEffects {

// Beside the node rather than in it: a slot forgets its children whenever it shows something new.
template <class T> static T* addOver(const Node* node, T* effect) {
    constexpr int overTheSlots = 10;
    // A node without a parent has nowhere to hang the effect, so callers get null and must do
    // without it. The bounding box is used because it is in the parent's space, where the effect
    // will live.
    if (!node->getParent() || !place(node->getParent(), effect, node->getBoundingBox().centre()))
        return nullptr;
    effect->setZOrder(node->getZOrder() + overTheSlots);
    return effect;
}

static Point middleOf(const Node* node, const Node* seenFrom) {
    return node->toSpaceOf(seenFrom, node->getContentSize().centre());
}

static Action* callWhenOver(Node* effect, Callback<> done) {
    return Act::call(effect, [done](Node*) { done(); });
}

Action* floating() {
    // The moves cancel out, 5 - 10 + 5 = 0, so the node does not drift however long this runs.
    return Act::forever(
        Act::sequence({Act::moveBy(0.5, {0, 5}), Act::moveBy(1, {0, -10}), Act::moveBy(0.5, {0, 5})}));
}

Action* bobbing() {
    return Act::forever(Act::sequence({Act::moveBy(0.5, {0, 10}), Act::moveBy(0.5, {0, -10})}));
}

Node* addBobbingArrow(Node* parent, Point where) {
    Sprite* const arrow = place(parent, Sprite::create(), where);
    arrow->setPicture("public/public_arrow_upgrade.png");
    arrow->runAction(bobbing());
    return arrow;
}

void playBurst(Node* on, Burst burst, float scale) {
    if (Sprite* const effect = addOver(on, EffectResource::spriteWithEffect({.id = burst, .speed = 2})))
        effect->setScale(scale);
}

void playFire(Node* slot, Callback<> done) {
    Node* const holder = addOver(slot, Node::create());
    // Without a holder there is nothing to wait for, so the caller is told at once and can go on.
    if (!holder) return done();
    const Size size = slot->getBoundingBox().size();
    // The rectangle counts from the holder, which is in the slot's middle: a slot of 80 by 60
    // gives {-40, -30, 80, 60}.
    ParticleResource::createFireEffect(
        holder, {-size.width / 2, -size.height / 2, size.width, size.height}, 0.2f);
    holder->runAction(Act::sequence({Act::delay(0.6), callWhenOver(holder, done), Act::removeSelf()}));
}

void playFusing(Node* first, Node* second, Node* result) {
    // The lights fade until 0.3 s, the sparks set off at 0.8 s and arrive at 1.1 s, when the
    // shower over the result begins.
    constexpr double glow = 0.3, pause = 0.5, flight = 0.3;
    for (Node* const slot : {first, second}) {
        if (Sprite* const light = addOver(slot, Sprite::create("Equipment/light_effect.png"))) {
            light->runAction(Act::sequence({Act::together({Act::fadeOut(glow), Act::scaleTo(glow, 0.6f)}),
                                            Act::call(slot, [](Node* slot) { playBurst(slot, kindling); }),
                                            Act::removeSelf()}));
        }
        for (ParticleSystem* const sparks : {ParticleResource::createSynthesisAni(),
                                             ParticleSystem::create("effect/synthesis_effect_1_0.plist")}) {
            if (!addOver(slot, sparks)) continue;
            sparks->visible = false;
            sparks->recipe.angle.value = slot == first ? 120 : 60;
            // The goal is converted to the space of the slot's parent, where the sparks hang. It
            // is worked out now and not at take-off, so the result must stay where it is
            // meanwhile.
            sparks->runAction(Act::sequence({Act::delay(glow + pause),
                                             Act::show(),
                                             Act::moveTo(flight, middleOf(result, slot->getParent())),
                                             Act::removeSelf()}));
        }
    }
    const auto arrive = [](Node* result) {
        if (Node* const shower = addOver(result, ParticleResource::createSynthesisNewItemAni()))
            shower->runAction(Act::sequence({Act::delay(1), Act::removeSelf()}));
    };
    result->runAction(Act::sequence({Act::delay(glow + pause + flight), Act::call(result, arrive)}));
}

void playLights(const std::vector<Node*>& slots, Node* card, Callback<> arrived) {
    constexpr double pause = 0.6, flight = 0.6;
    for (Node* const slot : slots) {
        playBurst(slot, kindling, 1.2f);
        Sprite* const light = addOver(card, Sprite::create("CCBFlySword/light.png"));
        if (!light) continue;
        // addOver has put the light on the card's middle. The exchange keeps that point as the
        // goal and moves the light back to its slot, where the flight starts.
        const Point goal = std::exchange(light->position, middleOf(slot, card->getParent()));
        light->visible = false;
        light->runAction(
            Act::sequence({Act::delay(pause), Act::show(), Act::moveTo(flight, goal), Act::removeSelf()}));
    }
    // This runs on the card and not on a light, so `arrived` is called once, at 1.2 s, even if
    // there are no slots or a light could not be made.
    card->runAction(Act::sequence({Act::delay(pause + flight),
                                   Act::call(card, [](Node* card) { playBurst(card, landing, 3); }),
                                   callWhenOver(card, arrived),
                                   Act::delay(0.3),
                                   Act::call(card, [](Node* card) { playBurst(card, glory, 3); })}));
}

} // namespace PanelEffects
