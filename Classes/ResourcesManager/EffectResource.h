// Sprites that play the numbered frame effects and their like, and the queue that shows one effect a second.
// Each loads the sheet that it needs. An unknown number, or a missing first frame, answers null.
#pragma once

#include "ResourcesManager/FrameAnimation.h"
#include "engine/sprite.h"

#include <deque>

// For callers who like to name what they ask for: spriteWithEffect({.id = 36, .loop = true, .speed = 2}).
struct EffectParams {
    unsigned id = 0;
    bool loop = false;
    bool removeWhenDone = true; // and drop its sheet
    float speed = 1;            // stretches each frame: 2 is half as fast
    bool restoreFrame = false;
    bool trim = false; // cuts 10 points off the left and the bottom
};

class EffectResource : public Node {
public:
    static constexpr std::uint32_t actionTag = 0xCCCD0001; // of the action that plays a numbered effect

    static EffectResource* sharedInstance();

    static Sprite* spriteWithEffect(const EffectParams& params);
    static Sprite*
    spriteWithEffect(unsigned id, bool loop, bool removeWhenDone, float speed, bool restoreFrame);
    static Sprite* spriteWithEffect(unsigned id, float seconds); // repeats so long, then removes itself
    static Action* createEffectAnimate(unsigned id) { return createForAnimate(id, 1); }
    static Action* createForAnimate(unsigned id, float speed);

    // Any frames first to last, named by a format. An empty `plist` loads nothing.
    static Action* createAnimate(const std::string& plist, const std::string& format, int first, int last);
    static Sprite*
    createForeverAnimateSprite(const std::string& plist, const std::string& format, int first, int last);
    static Sprite* createAnimateSprite(const std::string& plist, // removes itself after calling `done`
                                       const std::string& format,
                                       int first,
                                       int last,
                                       Callback<Node*> done = {},
                                       int times = 1,
                                       float delay = FrameAnimation::frameTime);

    static Sprite* spriteWithSwordEffect(int sword);
    static Sprite* spriteWithSwordupEffect();
    static Sprite* spriteWithFrameAnim(unsigned id); // a banner, which it puts on the top overlay itself
    static Sprite* spriteWithActionFloat();          // shows nothing, and is gone after 0.1 s
    static Sprite* spriteWithActionFadeInOut(const std::string& image, bool keep);

    static void removeSpriteFrame(const std::string& plist);

    // The queue runs while this node is on stage, and is emptied when it leaves.
    void updateEffectInQueue(Node* parent);
    void showEffectInQueue(unsigned id, bool removeWhenDone) {
        showEffectInQueueEx(id, removeWhenDone, 1, 1);
    }
    void showEffectInQueueEx(unsigned id, bool removeWhenDone, float speed, float scale);
    void showEffectWithFloatInQueue();

private:
    void onEnter() override;
    void onExit() override;
    void update(float seconds);

    std::deque<Ref<Sprite>> queue;
    float sinceLastShown = 0;
};
