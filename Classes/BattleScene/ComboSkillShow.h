// The spectacle of the combo skill. It plays on the running scene, above the world, and removes itself.
#pragma once

#include "BattleScene/UnitKinds.h"
#include "engine/callback.h"

class Node;

namespace ComboSkillShow {

inline constexpr float cutInSeconds = 1.5f;

// The hero's portrait sweeps in before two racing strips.
void playCutIn(u32 job);

// Only the first hero's combo skill has a picture as large as the screen; for all else nothing happens.
void playFullScreen(u32 job, SkillCode skill, Callback<Node*> done);

void playFire(Node& world);
void playWhiteOut(Callback<Node*> atItsBrightest);

} // namespace ComboSkillShow
