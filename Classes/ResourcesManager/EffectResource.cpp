/*
 * Turns effect numbers, or a sheet with a name pattern, into animated sprites, and shows queued
 * ones a second apart. The static makers build a Reel, which loads the sheet, collects the frames
 * and creates a sprite on the first of them; they then choose the action that loops, repeats or
 * removes it. The queue is the shared instance's own state. It advances only while that node is on
 * stage, so updateEffectInQueue has to give it a parent before queued effects appear.
 */
#include "ResourcesManager/EffectResource.h"

#include "GameHooks.h"
#include "Global.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"
#include "engine/pictures.h"
#include "engine/timers.h"

#include <algorithm>

using FrameAnimation::frameTime;

namespace {

// From effect 1 on.
constexpr int frameCounts[] = {33, 20, 30, 40, 24, 30, 25, 20, 16, 16, //
                               32, 24, 32, 15, 8,  25, 16, 20, 20, 40, //
                               40, 20, 11, 16, 30, 30, 35, 24, 30, 28, //
                               10, 22, 10, 14, 20, 20, 14, 28, 14, 14, //
                               22, 28, 30, 12, 12, 12};

// Compared with the node tag that showEffectInQueueEx sets; this effect goes to the hero and not
// to the overlay.
constexpr int heroLevelUpEffect = 27;
constexpr int overlayZ = 128;
constexpr float queuePause = 1;

// Accepts 1 to 46, the length of the table. It has to be asked before framesOf, which reads the
// entry at id - 1 unchecked.
bool isEffect(unsigned id) { return id >= 1 && id <= std::size(frameCounts); }
std::string sheetOf(unsigned id) { return formatText("effect/effect_%d.plist", id); }

// Effect 2 has 20 frames, so its names run from effect_2_01.png to effect_2_20.png.
FrameAnimation::Names framesOf(unsigned id) {
    return FrameAnimation::formatted("effect_" + std::to_string(id) + "_%02d.png", 1, frameCounts[id - 1]);
}

// Effects 6 and 15 take twice the usual time per frame, whatever speed the caller asks for.
float delayOf(unsigned id, float speed) { return frameTime * (id == 6 || id == 15 ? 2 : speed); }

// The sheet is loaded first because the frames are then looked up by name. With an empty plist
// they must already have been loaded by someone else.
Animation load(const std::string& plist, const FrameAnimation::Names& names, float delay = frameTime) {
    if (!plist.empty()) Pictures::loadSheet(plist);
    return FrameAnimation::build(names, delay, [](const std::string&) {
        SOFT_ASSERT(false, "plz check to add plist file for spriteframe");
    });
}

// Frames, and a sprite that shows the first of them: null when that one is missing.
struct Reel {
    Reel(const std::string& plist, const FrameAnimation::Names& names, float delay = frameTime)
        : animation(load(plist, names, delay)),
          sprite(names.empty() ? nullptr : Sprite::create(Pictures::findInSheets(names.front()))) {}

    Action* once() const { return Act::animate(animation); }

    // Without a sprite the action is not run and the caller gets null, so the makers need no check
    // of their own.
    Sprite* running(Action* action, std::uint32_t tag = Action::noTag) const {
        if (sprite) sprite->runAction(action, tag);
        return sprite;
    }

    // Must stay declared ahead of the sprite: members are initialised in this order, and the
    // sprite's first frame is found only once load has brought in the sheet.
    Animation animation;
    Sprite* sprite;
};

// A frame of 100 by 80 keeps a part of 90 by 70, starting at x = 10.
void trim(Reel& reel) {
    constexpr float cut = 10;
    for (Ref<SpriteFrame>& frame : reel.animation.frames)
        frame = frame->part({cut, 0, frame->fullSize.width - cut, frame->fullSize.height - cut});
    // The sprite still shows the uncut first frame. That it exists means a first frame was found,
    // so front() has something to return.
    if (reel.sprite) reel.sprite->setFrame(reel.animation.frames.front());
}

// Without an overlay the effect gets its position but no parent.
void showOnOverlay(Node* effect) {
    effect->position = Global::_screen_middle;
    if (Node* overlay = gameHooks().topOverlay()) overlay->addChild(effect, overlayZ);
}

void showOnHero(Node* effect) {
    Node* hero = gameHooks().townHero();
    if (!hero) return;
    effect->position = {0, 84}; // from his feet
    effect->setScale(0.7f);
    hero->addChild(effect);
}

} // namespace

EffectResource* EffectResource::sharedInstance() {
    static auto* const instance = forever(new EffectResource);
    return instance;
}

Sprite* EffectResource::spriteWithEffect(const EffectParams& params) {
    const unsigned id = params.id;
    if (!isEffect(id)) return nullptr;

    Reel reel(sheetOf(id), framesOf(id), delayOf(id, params.speed));
    // This and the trimming have to come before once(), which hands the animation over to an
    // action.
    reel.animation.restoresFirst = params.restoreFrame;
    if (params.trim) trim(reel);

    // Looping wins over removeWhenDone, which is true by default: {.id = 36, .loop = true} plays
    // on until someone else removes it.
    if (params.loop) return reel.running(Act::forever(reel.once()), actionTag);
    if (!params.removeWhenDone) return reel.running(reel.once(), actionTag);

    // The id is captured by value, as params is long gone when the sequence gets here. The sheet
    // is dropped once the frames have played, and the next request for this effect loads it again.
    Action* dropSheet = Act::call(reel.sprite, [id](Sprite*) { removeSpriteFrame(sheetOf(id)); });
    return reel.running(Act::sequence({reel.once(), dropSheet, Act::removeSelf()}), actionTag);
}

Sprite* EffectResource::spriteWithEffect(
    unsigned id, bool loop, bool removeWhenDone, float speed, bool restoreFrame) {
    // Filled by position, so the order must match the members of EffectParams; trim keeps its
    // default.
    return spriteWithEffect({id, loop, removeWhenDone, speed, restoreFrame});
}

Sprite* EffectResource::spriteWithEffect(unsigned id, float seconds) {
    if (!isEffect(id)) return nullptr;

    const Reel reel(sheetOf(id), framesOf(id), delayOf(id, 1));
    // Rounded down to whole plays: time for 2.5 of them gives 2.
    const int times = static_cast<int>(seconds / (frameCounts[id - 1] * frameTime));
    reel.running(Act::repeat(reel.once(), times), actionTag);
    // Runs beside the repeats and without actionTag, so stopping the tagged action does not cancel
    // the removal. The sheet stays loaded here.
    return reel.running(Act::sequence({Act::delay(seconds), Act::removeSelf()}));
}

Action* EffectResource::createForAnimate(unsigned id, float speed) {
    if (!isEffect(id)) return nullptr;

    Action* action = Act::animate(load(sheetOf(id), framesOf(id), delayOf(id, speed)));
    // Lets the caller find or stop this action by the same tag as on the ready-made sprites.
    action->tag = actionTag;
    return action;
}

Action*
EffectResource::createAnimate(const std::string& plist, const std::string& format, int first, int last) {
    return Act::animate(load(plist, FrameAnimation::formatted(format, first, last)));
}

Sprite* EffectResource::createForeverAnimateSprite(const std::string& plist,
                                                   const std::string& format,
                                                   int first,
                                                   int last) {
    const Reel reel(plist, FrameAnimation::formatted(format, first, last));
    return reel.running(Act::forever(reel.once()));
}

Sprite* EffectResource::createAnimateSprite(const std::string& plist,
                                            const std::string& format,
                                            int first,
                                            int last,
                                            Callback<Node*> done,
                                            int times,
                                            float delay) {
    const Reel reel(plist, FrameAnimation::formatted(format, first, last), delay);
    // Plays at least once, even if times is 0 or negative. The callback comes before the removal,
    // so it is called while the sprite is still in place.
    return reel.running(
        Act::sequence({Act::repeat(reel.once(), std::max(times, 1)), Act::call(done), Act::removeSelf()}));
}

Sprite* EffectResource::spriteWithSwordEffect(int sword) {
    const Reel reel(formatText("flysword/sword%d.plist", sword),
                    FrameAnimation::numbered(formatText("sword%d_", sword), 1, 21));
    return reel.running(Act::forever(reel.once()));
}

Sprite* EffectResource::spriteWithSwordupEffect() {
    return createAnimateSprite("flysword/swordup.plist", "swordup%04d.png", 1, 22);
}

Sprite* EffectResource::spriteWithFrameAnim(unsigned id) {
    Sprite* banner = Sprite::create(formatText("effect/effect_%d.png", id));
    if (!banner) return nullptr;

    const Size size = banner->getContentSize();
    // The streaks cross in opposite directions: on a banner 300 wide, the one at the top right
    // moves by -300, and the mirrored one at the bottom left by 300.
    for (const Point corner : {Anchor::topRight, Anchor::bottomLeft}) {
        Sprite* streak = banner->addChild(Sprite::create(formatText("effect/effect_%d_0.png", id)));
        // A missing streak picture costs only the decoration; the banner is still shown.
        if (!streak) break;
        streak->position = size.at(corner);
        streak->flipX = corner == Anchor::bottomLeft;
        const float across = streak->flipX ? size.width : -size.width;
        streak->runAction(Act::together({Act::moveBy(1, {across, 0}), Act::fadeOut(1)}));
    }

    banner->opacity = 0;
    banner->runAction(Act::sequence({Act::fadeIn(1.5), Act::fadeOut(1), Act::removeSelf()}));
    // This centres the banner, so its final height can be set only afterwards.
    showOnOverlay(banner);
    banner->position.y = Global::_screen_height - size.height / 2; // the middle is for what comes next
    return banner;
}

Sprite* EffectResource::spriteWithActionFloat() {
    Sprite* sprite = Sprite::create("public/empty.png");
    if (sprite) sprite->runAction(Act::sequence({Act::delay(0.1), Act::removeSelf()}));
    return sprite;
}

Sprite* EffectResource::spriteWithActionFadeInOut(const std::string& image, bool keep) {
    Sprite* sprite = Sprite::create(image);
    if (!sprite) return nullptr;

    // One cycle lasts 0.6 seconds: down to an opacity of 50, then back to full.
    Action* cycle = Act::sequence({Act::fadeTo(0.3, 50), Act::fadeTo(0.3, 255)});
    sprite->runAction(keep ? Act::forever(cycle) : Act::sequence({cycle, Act::removeSelf()}));
    return sprite;
}

void EffectResource::removeSpriteFrame(const std::string& plist) { Pictures::dropSheet(plist); }

void EffectResource::updateEffectInQueue(Node* parent) { parent->addChild(this); }

void EffectResource::showEffectInQueueEx(unsigned id, bool removeWhenDone, float speed, float scale) {
    Sprite* effect = spriteWithEffect({.id = id, .removeWhenDone = removeWhenDone, .speed = speed});
    if (!effect) return;
    // The tag of the node, not of its action; update reads it to choose where the effect goes.
    effect->tag = static_cast<std::int32_t>(id);
    effect->setScale(scale);
    queue.emplace_back(effect);
}

void EffectResource::showEffectWithFloatInQueue() {
    // Shows nothing but still uses up a turn, which puts a pause between its neighbours.
    if (Sprite* effect = spriteWithActionFloat()) queue.emplace_back(effect);
}

void EffectResource::onEnter() {
    Node::onEnter();
    // Starts with the pause already served, so the first effect need not wait a second.
    sinceLastShown = queuePause;
    schedule(this, &EffectResource::update, every(frameTime));
}

void EffectResource::onExit() {
    queue.clear();
    Node::onExit();
}

void EffectResource::update(float seconds) {
    if (sinceLastShown < queuePause) {
        sinceLastShown += seconds;
        return;
    }
    // Reset even when the queue is empty, so an effect that arrives just after this still waits
    // out the pause.
    sinceLastShown = 0;
    if (queue.empty()) return;

    // The queue's reference keeps the sprite alive until it has a parent, hence pop_front comes
    // last. With no hero or overlay to take it, the effect is let go unseen.
    Sprite* effect = queue.front();
    if (effect->tag == heroLevelUpEffect) showOnHero(effect);
    else showOnOverlay(effect);
    queue.pop_front();
}
