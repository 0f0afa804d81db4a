// The motions and successes that the smithy, the sword's window and the followers' panels share. Each effect
// lives in the nodes that it is given, so it waits with their panel, and goes with it.
#pragma once

#include "engine/node.h"

namespace PanelEffects {

Action* floating();                               // gently up and down, for ever
Action* bobbing();                                // briskly, to draw the eye
Node* addBobbingArrow(Node* parent, Point where); // says "this can be improved"

// One of EffectResource's numbered effects, once, on the node's middle.
enum Burst : unsigned { pillar = 27, kindling = 31, landing = 33, glory = 41 };
void playBurst(Node* on, Burst burst, float scale = 1);

// A flame runs round the slot for 0.6 s.
void playFire(Node* slot, Callback<> done = {});

// Two slots light up, and their sparks fly into the third.
void playFusing(Node* first, Node* second, Node* result);

// The slots light up, and a ball of light flies from each into the card. `arrived` is called after 1.2 s.
void playLights(const std::vector<Node*>& slots, Node* card, Callback<> arrived);

} // namespace PanelEffects
