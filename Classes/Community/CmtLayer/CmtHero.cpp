/*
 * Moves and dresses one player's figure. runing() sets a goal and perhaps someone to meet there,
 * updateHero() brings him nearer frame by frame, and on arrival playstand() clears both before the
 * meeting is announced. The setters for aura, sword and title compare with the value they stored
 * last and rebuild their sprite on a difference. The signs above his head share one column, which
 * is laid out again when a row comes or goes.
 */
#include "Community/CmtLayer/CmtHero.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/FrameAnimation.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/UnitResource.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/notifications.h"
#include "engine/particles.h"
#include "engine/pictures.h"
#include "engine/sprite.h"

namespace {
constexpr Color ownNameColor{176, 240, 160}, otherNameColor{152, 245, 255};

constexpr int highestSword = 12;
constexpr float ridingHeight = 26; // of his feet above his shade
constexpr int ridingDepth = 12;    // a rider passes in front of those beside him

// The letters in the names of the auras' sheets and frames, from look 1 on.
constexpr const char* auraLetters[] = {"b", "a", "c"};

// The badge of a title, with the particles of the two that have some. Null for an unknown one.
Node* createTitleBadge(int index) {
    constexpr int goldenPillar = 931014, yearBringer = 931078;

    const HeroTitleinfo_t* const conf = GameData::getHTFromIndex(index);
    Sprite* const badge = conf ? Sprite::create(formatText("Bonus/ht_%d.png", conf->id)) : nullptr;
    if (!badge) return nullptr;

    badge->setScale(0.55f);
    if (conf->id == goldenPillar || conf->id == yearBringer) {
        const char* const file =
            conf->id == goldenPillar ? "effect/vip_effect.plist" : "effect/effect_cloud.plist";
        if (ParticleSystem* const particles = badge->addChild(ParticleSystem::create(file), -1)) {
            particles->position = badge->getContentSize().centre();
            particles->recipe.positions = ParticleRecipe::Positions::grouped;
        }
    }
    return badge;
}
} // namespace

CmtHero* CmtHero::create(unsigned unitId,
                         const std::string& name,
                         Point position,
                         bool isSelf,
                         int vipLevel,
                         int equipLook,
                         int titleIndex) {
    const UnitResource_t* const unit = loadUnit(unitId);
    if (!unit) return nullptr;

    auto* const hero = new CmtHero(*unit, isSelf);
    // The place must be known before playstand(), which takes it as his goal; set afterwards, it
    // could leave him with a goal elsewhere, and he would walk off to it.
    hero->position = position;
    hero->playstand();
    hero->setName(name);
    hero->setVIPLV(vipLevel);
    hero->setEquip(equipLook);
    hero->refreshHT(titleIndex);
    return hero;
}

CmtHero::CmtHero(const UnitResource_t& unit, bool isSelf)
    : CmtWalker(unit), isSelf(isSelf), aura(figure->addChild(Sprite::create(), -2)) {
    aura->position = {0, 52};
    aura->setScale(2);
    aura->visible = false;

    nameLabel = addLabel(figure, "", 20, {}, isSelf ? ownNameColor : otherNameColor);
    vipLabel = addLabel(figure, "", 17, {}, Colors::title);
    findRoadMark = addLabel(figure, LocalLanguage::getLocalString("town_finding_road"), 18, {}, Colors::gold);
    for (Label* const label : {nameLabel, vipLabel, findRoadMark}) label->outline.width = 2;
    vipLabel->visible = findRoadMark->visible = false;
    stackSigns();
}

// Walking

bool CmtHero::runing(Point to, Node* whom) {
    // A goal straight above or below leaves him facing as he did.
    if (to.x != position.x) setFlipX(to.x < position.x);
    goal = {to.x, std::min(to.y, farthestY)};
    // This replaces any earlier one, so a new walk without a target cancels the meeting he was on
    // his way to.
    target = whom;
    if (isSelf) post("CMT_HERO_START_RUN_NOTE");
    return to.y > farthestY;
}

void CmtHero::updateHero(float seconds) {
    stepTowards(goal, speed * seconds);
    if (const int depth = depthAt(position.y) + (sword ? ridingDepth : 0); depth != getZOrder())
        setZOrder(depth);
    if (isOnHisWay()) return playrun();

    // Kept aside because playstand() clears the target. The note goes out last, as its receiver
    // may take him to another town. With the target gone it is posted once per arrival, although
    // this code runs in every update while he stands.
    Node* const reached = target;
    playstand();
    if (reached) post("CHAT_NPC_MSG", reached);
}

void CmtHero::playrun() {
    if (!sword) CmtWalker::playrun();
}

void CmtHero::playstand() {
    goal = position;
    target = nullptr;
    CmtWalker::playstand();
}

// The aura plays the same range of frames as the body, so it is built anew with the pose. It stays
// hidden when he wears none, or when the frames are lacking. Look 2, for instance, takes
// auraLetters[1], which is "a".
void CmtHero::showPose() {
    CmtWalker::showPose();

    aura->stopAllActions();
    const AnimationInfo_t* const range = unit.animations.find(isRunning() ? kAnimationRun : kAnimationStand);
    aura->visible = false;
    if (!equipLook || !range) return;

    const Animation glow = FrameAnimation::build(FrameAnimation::numbered(
        std::string(unit.resFile) + auraLetters[equipLook - 1], range->frameStart, range->frameCount));
    if (glow.frames.empty()) return;
    aura->visible = true;
    aura->runAction(Act::forever(Act::animate(glow)));
}

// His looks

void CmtHero::setFlipX(bool facesLeft) {
    CmtWalker::setFlipX(facesLeft);
    if (!sword) return;
    sword->flipX = facesLeft;
    sword->position.x = facesLeft ? -12 : 12;
}

void CmtHero::setName(const std::string& text) { nameLabel->text = text; }

void CmtHero::setVIPLV(int level) {
    vipLabel->text = LocalLanguage::formatLocalString("CmtHero_tip_1", level);
    vipLabel->visible = level > 0;
    stackSigns();
}

// A look outside 1 to 3 counts as 0. The sheet is loaded before showPose(), which asks for its
// frames by name.
void CmtHero::setEquip(int look) {
    if (look < 1 || look > std::ssize(auraLetters)) look = 0;
    if (std::exchange(equipLook, look) == look) return;

    if (look)
        Pictures::loadSheet(
            formatText("action/player_1/Role_stay_%d_%s.plist", unit.id, auraLetters[look - 1]));
    showPose();
}

void CmtHero::setupFlySword(int level) {
    // Levels above 12 look like 12, so going from 12 to 15 changes nothing.
    level = std::clamp(level, 0, highestSword);
    if (std::exchange(swordLevel, level) == level) return;

    if (sword) sword->removeFromParent();
    // He may be in mid-swing, so the figure returns to the ground first; one who gets off stays
    // there.
    figure->stopAllActions();
    figure->position = {};
    sword = level ? figure->addChild(EffectResource::spriteWithSwordEffect(level), -1) : nullptr;
    if (!sword) return;

    sword->setScale(1.7f);
    setFlipX(body->flipX);
    // The walker's playstand() leaves his goal alone. This class's own would drop it, and he would
    // halt on mounting.
    CmtWalker::playstand();
    figure->position.y = ridingHeight;
    // The moves add up to 0, so the swing does not drift: from 26 he rises to 31, sinks to 21 and
    // is back after two seconds.
    figure->runAction(Act::forever(
        Act::sequence({Act::moveBy(0.5, {0, 5}), Act::moveBy(1, {0, -10}), Act::moveBy(0.5, {0, 5})})));
}

void CmtHero::refreshHT(int index) {
    if (std::exchange(titleIndex, index) == index) return;

    if (title) title->removeFromParent();
    title = index > 0 ? figure->addChild(createTitleBadge(index)) : nullptr;
    stackSigns();
}

void CmtHero::showFindRoad(bool shown) { findRoadMark->visible = shown; }

// Each sign is centred in its own row. With a VIP label and no title, the name stands 24 above his
// height, the label 46 and the road mark 70. The mark has its place even while hidden, so
// showFindRoad() need not lay out anything.
void CmtHero::stackSigns() {
    float y = getHeight() + 12;
    const auto stack = [&y](Node* sign, float height) {
        sign->position.y = y + height / 2;
        y += height;
    };
    stack(nameLabel, 24);
    if (vipLabel->visible) stack(vipLabel, 20);
    if (title) stack(title, 38);
    stack(findRoadMark, 28);
}
