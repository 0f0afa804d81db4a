/*
 * Builds particle effects, some from a plist file and some from a recipe filled in by code. Only
 * the fire that is given a node is attached to it and moved by actions. The others are returned
 * for the caller to place in a scene.
 */
#include "ResourcesManager/ParticleResource.h"

#include "engine/actions.h"

namespace {

// The angle changes when the sequence reaches this step, not when the action is made.
Action* resetParticleAngle(ParticleSystem* particles, float degrees) {
    return Act::call(particles, [degrees](ParticleSystem* self) { self->recipe.angle.value = degrees; });
}

// The recipe is taken by value, so the caller's own is not changed.
ParticleSystem* groupAt(Point point, ParticleRecipe recipe) {
    recipe.positions = ParticleRecipe::Positions::grouped;
    ParticleSystem* particles = ParticleSystem::create(recipe);
    particles->position = point;
    return particles;
}

} // namespace

ParticleSystem* ParticleResource::createFireEffect() { return ParticleSystem::create("effect/fire.plist"); }

ParticleSystem* ParticleResource::createFireEffect(Node* node, Rect rect, float seconds) {
    ParticleSystem* fire = node->addChild(createFireEffect());
    if (!fire) return nullptr;

    fire->position = rect.origin();
    fire->recipe.positions = ParticleRecipe::Positions::relative;
    fire->recipe.angle.value = 180; // always backwards, so that the flames trail
    // For a rectangle of 100 by 50 and 2 seconds, the sides take 2, 1, 2 and 1 seconds, 6 a lap.
    // The four moves add up to zero, so the flame does not drift, and the last step restores the
    // angle for the next lap.
    fire->runAction(Act::forever(Act::sequence({
        Act::moveBy(seconds, {rect.width, 0}),
        resetParticleAngle(fire, 270),
        Act::moveBy(seconds / 2, {0, rect.height}),
        resetParticleAngle(fire, 0),
        Act::moveBy(seconds, {-rect.width, 0}),
        resetParticleAngle(fire, 90),
        Act::moveBy(seconds / 2, {0, -rect.height}),
        resetParticleAngle(fire, 180),
    })));
    return fire;
}

ParticleSystem* ParticleResource::createPlantEffect(Point point) {
    ParticleRecipe recipe = ParticleRecipe::snow();
    recipe.total = 10;
    recipe.start.variance = {40, 0};
    recipe.gravity = {0, 1};
    recipe.angle.value = 90;
    recipe.life = {3, 0.25f};
    recipe.speed = {40, 15};
    recipe.startSize = {6, 3};
    return groupAt(point, recipe);
}

ParticleSystem* ParticleResource::createDropMoneyEffect(Point point) {
    ParticleRecipe recipe;
    recipe.total = 40;
    recipe.start.variance = {150, 20};
    recipe.gravity = {0, 1};
    recipe.angle = {-90};
    recipe.life = {1, 0.05f};
    recipe.speed = {200};
    recipe.startSize = {30};
    // The same colour at both ends, so the coins do not change it during their life.
    recipe.endColor = recipe.startColor;

    ParticleSystem* coins = groupAt(point, recipe);
    // A single burst that clears itself away, so the caller need not remove it.
    coins->removesWhenFinished = true;
    return coins;
}

ParticleSystem* ParticleResource::createSynthesisAni() {
    return ParticleSystem::create("effect/synthesis_effect_1.plist");
}

ParticleSystem* ParticleResource::createSynthesisNewItemAni() {
    return ParticleSystem::create("effect/synthesis_effect_2.plist");
}
