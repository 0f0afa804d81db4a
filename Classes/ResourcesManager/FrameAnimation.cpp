/*
 * Turns frame names into animations: the names are made first, then looked up in the sheets, which
 * must be loaded by then.
 */
#include "ResourcesManager/FrameAnimation.h"

#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "engine/log.h"
#include "engine/pictures.h"

namespace FrameAnimation {

Names numbered(const std::string& prefix, int first, int count) {
    Names names;
    for (int i = 0; i < count; ++i) names.push_back(formatText("%s%04d.png", prefix, first + i));
    return names;
}

// Unlike in numbered(), the third argument is a number and not a count: 3 and 5 give three names,
// 5 and 3 give none.
Names formatted(const std::string& format, int first, int last) {
    Names names;
    for (int number = first; number <= last; ++number) names.push_back(formatText(format, number));
    return names;
}

Animation build(const Names& names, float delay, const OnMissing& onMissing) {
    Animation animation{.delay = delay};
    for (const std::string& name : names) {
        if (SpriteFrame* frame = Pictures::findInSheets(name)) animation.frames.emplace_back(frame);
        else if (onMissing) onMissing(name);
    }
    return animation;
}

OnMissing complainWith(const char* textKey) {
    // Captures the pointer, not the text, so textKey must outlive the returned function.
    return [textKey](const std::string& name) {
        const std::string text = LocalLanguage::formatLocalString(textKey, name);
        logLine("%s", text.c_str());
        Device::showMessageBox(text, name);
    };
}

} // namespace FrameAnimation
