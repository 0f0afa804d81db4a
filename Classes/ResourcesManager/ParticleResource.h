// The game's particle effects. Those from a file answer null when it cannot be read.
#pragma once

#include "engine/particles.h"

namespace ParticleResource {

ParticleSystem* createFireEffect();

// Adds a flame to the node that runs round the rectangle for ever: `seconds` along its width, half as long
// along its height.
ParticleSystem* createFireEffect(Node* node, Rect rect, float seconds);

ParticleSystem* createPlantEffect(Point point);
ParticleSystem* createDropMoneyEffect(Point point); // the caller gives its recipe a picture
ParticleSystem* createSynthesisAni();
ParticleSystem* createSynthesisNewItemAni();

} // namespace ParticleResource
