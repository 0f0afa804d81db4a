// Animations from the numbered frames of loaded sheets: the one way in which units, effects and widgets make
// them.
#pragma once

#include "engine/texture.h"

#include <functional>
#include <string>
#include <vector>

namespace FrameAnimation {

inline constexpr float frameTime = 1.0f / 35;

using Names = std::vector<std::string>;
Names numbered(const std::string& prefix, int first, int count); // "hero0101.png", "hero0102.png" ...
Names formatted(const std::string& format, int first, int last); // by a format that takes the number

// A frame that no loaded sheet has is left out, after `onMissing` was told its name.
using OnMissing = std::function<void(const std::string& name)>;
Animation build(const Names& names, float delay = frameTime, const OnMissing& onMissing = {});

// Logs the text of that key, and shows it in the system's message box.
OnMissing complainWith(const char* textKey);

} // namespace FrameAnimation
