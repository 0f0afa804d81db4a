/*
 * Plays the combo skill's four effects, each on a node that removes itself at the end of its
 * actions, so callers keep no handle. The cut-in, the white-out and the large picture are laid
 * over the running scene at depths 18, 19 and 111, while the fire burns in the world's layer.
 * Where a callback is taken, it runs just before the node goes.
 */
#include "BattleScene/ComboSkillShow.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/MapCoord.h"
#include "Controlls/Placement.h"
#include "Global.h"
#include "ResourcesManager/FrameAnimation.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"
#include "engine/director.h"
#include "engine/particles.h"
#include "engine/sprite.h"
#include "engine/timers.h"

#include <cmath>

namespace {

// A picture repeated along the top of the screen, racing to the left.
class RacingStrip : public Node {
public:
    // The period is 0 until the first piece is measured; from then on the pieces must reach one
    // period past the right edge. With a screen 960 wide and a period of 400 they start at 0, 400,
    // 800 and 1200, so a shift of almost 400 leaves no gap. The least period of 1 keeps the loop
    // moving.
    explicit RacingStrip(const std::string& picture) {
        for (float x = 0; x < Global::_screen_width + period; x += period) {
            Sprite* const piece =
                place(this, Sprite::create(picture), {x, Global::_screen_height}, Anchor::topLeft);
            if (!piece) return;
            piece->setScale(2);
            period = std::max(piece->getBoundingBox().width, 1.0f);
        }
        schedule(this, &RacingStrip::race, every(FrameAnimation::frameTime));
    }

private:
    // fmod() keeps the sign, so x stays between -period and 0: with a period of 400, -360 goes to
    // -450 and comes out as -50.
    void race() { position.x = std::fmod(position.x - 90, period); }

    float period = 0;
};

template <class T> T* addToScene(T* node, int z) {
    if (Scene* const scene = Director::runningScene()) scene->addChild(node, z);
    return node;
}

} // namespace

void ComboSkillShow::playCutIn(u32 job) {
    Node* const show = addToScene(Node::create(), 18);
    show->runAction(Act::sequence({Act::delay(cutInSeconds), Act::removeSelf()}));
    show->addChild(new RacingStrip("di.png"));
    show->addChild(new RacingStrip(formatText("di%d.png", job)));

    const Point sweep{Global::_screen_width, 0};
    // Job 1 gives hero1701.png, job 2 hero3701.png.
    Sprite* const portrait = place(show,
                                   Sprite::create(formatText("hero%04d.png", job * 2000 - 299)),
                                   Point{Global::_screen_middle.x, Global::_screen_height} + sweep,
                                   Anchor::top);
    if (!portrait) return;
    portrait->setScale(2);
    portrait->runAction(Act::easeExponentialOut(Act::moveBy(1, -sweep)));
}

void ComboSkillShow::playFullScreen(u32 job, SkillCode skill, Callback<Node*> done) {
    if (job != 1 || skill.id() != 1100) return;

    const FrameAnimation::Names names = FrameAnimation::numbered("heroag", 1, 30);
    const Animation frames =
        FrameAnimation::build(names, 1 / 17.5f, FrameAnimation::complainWith("please_chk_pic_unit"));
    // With a frame missing `done` is not called, nor is it for another job or skill, so a caller
    // must not count on it.
    if (frames.frames.size() < names.size()) return;

    Sprite* const picture = addToScene(Sprite::create(), 111);
    picture->position = Global::_screen_middle;
    picture->setScale(2);
    picture->runAction(
        Act::sequence({Act::delay(1), Act::animate(frames), Act::call(done), Act::removeSelf()}));
}

void ComboSkillShow::playFire(Node& world) {
    ParticleSystem* const fire =
        world.addChild(ParticleSystem::create("effect/battle_fire.plist"), BattleMapUnits::heroZ);
    if (!fire) return;
    fire->position = MapCoord::screenToLayer({150, 0});
    fire->runAction(Act::sequence({Act::delay(5), Act::removeSelf()}));
}

// The call comes after 0.4 seconds, under full white, so what it changes is covered until the
// layer goes.
void ComboSkillShow::playWhiteOut(Callback<Node*> atItsBrightest) {
    addToScene(ColorLayer::create(Rgba::of(Colors::white, 0)), 19)
        ->runAction(
            Act::sequence({Act::fadeIn(0.2), Act::delay(0.2), Act::call(atItsBrightest), Act::removeSelf()}));
}
