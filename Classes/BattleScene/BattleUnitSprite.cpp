/*
 * Runs one fighter as a machine of actions. Commands such as walk, roll and attackBegin ask
 * changeAction for a new action; it stops the old animation, sets the speed and starts the new
 * one. The next action then comes from the animation's closing callback or from update, which
 * moves the unit and asks whether it stands on the ground. A blow passes through wind-up, hit and
 * recovery, fed by comboQueue, whose front is the blow in progress until the end phase removes it.
 * The queue and the animation cache hold addresses inside `look`, whose lists must therefore stay
 * in place.
 */
#include "BattleScene/BattleUnitSprite.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/ComboSkillShow.h"
#include "BattleScene/HitEffects.h"
#include "BattleScene/MapCoord.h"
#include "BattleScene/ThrowSprite.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/ResourcesManager.h"
#include "engine/actions.h"
#include "engine/random.h"
#include "engine/timers.h"

// Bosses and other players' heroes stand on a ring that throbs.
static Sprite* createShadow(u32 unitType) {
    if (unitType != UnitType::boss && unitType != UnitType::enemyHero)
        return Sprite::create("BattleUI/shadow.png");

    Sprite* const ring = Sprite::create("BattleUI/boss_shadow.png");
    if (!ring) return nullptr;
    // A second copy of the picture lies on the ring and does the throbbing: it swells to 1.2 and
    // fades to half in 0.3 seconds, then returns in as long. The ring beneath keeps still.
    place(ring, Sprite::create(ring->getFrame()), ring->getContentSize().centre())
        ->runAction(
            Act::forever(Act::sequence({Act::together({Act::scaleTo(0.3, 1.2f), Act::fadeTo(0.3, 128)}),
                                        Act::together({Act::scaleTo(0.3, 1), Act::fadeTo(0.3, 255)})})));
    return ring;
}

// Ask this before building a unit: the constructor dereferences the same lookup without a test.
bool BattleUnitSprite::canBeShown(const UnitBaseConf& conf, const char* className) {
    if (ResourcesManager::getUnitResConf(conf.resourceId)) return true;
    logLine("%s::init error!", className);
    return false;
}

// The node has no size: its position is the middle of the body's picture, and all else is drawn around it.
BattleUnitSprite::BattleUnitSprite(BattleMapUnits& world, const UnitBaseConf& conf)
    : world(world), conf(conf), look(*ResourcesManager::getUnitResConf(conf.resourceId)),
      body(addChild(Sprite::create())), size(look.contentSize * look.scale), hp(i64(conf.maxHP)) {
    body->setPicture(look.roleFile);
    // Only the body is scaled, not the node, so `size` carries the scale itself and labels or
    // effects added to the node keep their own.
    body->setScale(look.scale);
    shadow = addChild(createShadow(conf.unitType), -1);

    prepareAnimations();
    if (Action* const standing = animate(RoleAction::stand)) body->runAction(Act::forever(standing));
    schedule(this, &BattleUnitSprite::updateRecoverHp, every(20));
}

Label* BattleUnitSprite::addNameLabel(const std::string& text) {
    Label* const label = addOutlinedLabel(this, text, 24, {0, getUnitOffPos().y + size.height / 2 + 30});
    label->outline.width = 2; // white on snow
    return label;
}

// Animations

// Once built, they keep their frames: the unit may outlive its sheet. A skill with sheets of its own is left
// until it is used, since they are loaded only for one who knows it.
void BattleUnitSprite::prepareAnimations() {
    // The results are dropped on purpose; calling animationOf is enough to fill the cache.
    const auto prepare = [this](const std::vector<AttackInfo_t>& blows) {
        for (const AttackInfo_t& blow : blows)
            for (const AnimationInfo_t& phase : blow.selfActions) animationOf(phase);
    };
    for (const auto& [kind, range] : look.animations) animationOf(range);
    for (const AnimationInfo_t& range : look.hitAnimations) animationOf(range);
    prepare(look.attacks);
    prepare(look.airAttacks);
    for (const auto& [key, skill] : look.skills)
        if (skill.sourceFiles.empty()) prepare(skill.attacks);
}

const Animation& BattleUnitSprite::animationOf(const AnimationInfo_t& range) {
    // The key is the address of the range, not its contents, so two equal ranges in different
    // places get an entry each.
    const auto [entry, isNew] = animations.try_emplace(&range);
    if (isNew) entry->second = *UnitResource::sharedInstance()->createAnimation(look.id, range);
    return entry->second;
}

Action* BattleUnitSprite::animate(const AnimationInfo_t& range) { return Act::animate(animationOf(range)); }

Action* BattleUnitSprite::animate(kRoleActionType kind) {
    // The cast needs the two enumerations to give the same number to an action and its animation.
    const AnimationInfo_t* const range = look.animations.find(kAnimationType(kind));
    return range ? animate(*range) : nullptr;
}

// Needs a currentAttack. A blow may describe fewer than three phases, and a phase it lacks gives
// null.
Action* BattleUnitSprite::animate(Phase phase) {
    return phase < currentAttack->selfActions.size() ? animate(currentAttack->selfActions[phase]) : nullptr;
}

Action* BattleUnitSprite::animateReaction(int index) {
    return std::size_t(index) < look.hitAnimations.size() ? animate(look.hitAnimations[index]) : nullptr;
}

// `then` is part of the same sequence on the body. When changeAction stops the body's actions, it
// goes too, so an action that was broken off never calls its ending.
void BattleUnitSprite::play(Action* animation, void (BattleUnitSprite::*then)()) {
    body->runAction(Act::sequence({animation, Act::call(this, then)}));
}

// Where it is

void BattleUnitSprite::setCenterPosition(Point feet) {
    // The argument is the point under the feet, not the middle. With a height of 100 and an offset
    // of {0, 10}, feet at {200, 50} put the node at {200, 90}.
    position = feet - getUnitOffPos() + Point{0, size.height / 2};
    updateShadow();
}

Point BattleUnitSprite::getScreenPosition() const { return MapCoord::layerToScreen(position); }

bool BattleUnitSprite::isOnScreen() const {
    const float x = getScreenPosition().x;
    // Only the width counts: a unit thrown above the screen is still on it here.
    return x > 0 && x < Global::_screen_width;
}

Rect BattleUnitSprite::getUnitRect() const {
    const Point corner = getCenterPosition() - size.centre();
    return {corner.x, corner.y, size.width, size.height};
}

Rect BattleUnitSprite::getAttackRect() const {
    // Before the first blow there is no reach, hence an empty rectangle.
    if (!currentAttack) return {};
    const Rect& reach = currentAttack->attackRect;
    // Facing left, the reach is mirrored about the unit's centre: one from 20 to 100 becomes -100
    // to -20, so its left corner is the negated right edge.
    const Point corner =
        getCenterPosition() + Point{isFlipX() ? -reach.right() : reach.x, reach.y} * look.scale;
    return {corner.x, corner.y, reach.width * look.scale, reach.height * look.scale};
}

f32 BattleUnitSprite::getAttackDistance() const {
    f32 longest = 0;
    for (const AttackInfo_t& blow : look.attacks) longest = std::max(longest, blow.attackRect.right());
    return longest;
}

Blocked BattleUnitSprite::getObstacleDirection(Point move) const {
    return world.terrain().checkDirection(getUnitRect(), move);
}

void BattleUnitSprite::setFlipX(bool left) {
    body->flipX = left;
    // The trail is a node beside the body, so it has to be turned separately.
    if (trail) trail->flipX = left;
}

void BattleUnitSprite::setAttacRectVisible(bool shown) {
    // The old holder goes first, so that showing twice does not leave two.
    if (debugRects) debugRects->removeFromParent();
    if (shown) debugRects = addChild(Node::create(), 10);
}

void BattleUnitSprite::updateDebugRects() {
    debugRects->removeAllChildren();
    HitEffects::addDebugRect(*debugRects, getUnitRect(), position, Colors::blue);
    if (isHitting()) HitEffects::addDebugRect(*debugRects, getAttackRect(), position, Colors::red);
}

// Motion

void BattleUnitSprite::update() {
    // The order matters: followTheGround judges by the contacts that move has just found, and the
    // shadow needs the final position.
    move();
    followTheGround();
    // Once the slide is spent, what is left of the change must not set the unit moving again.
    if (action == RoleAction::hurt && std::abs(motion.speed.x) <= 0.0001f) motion.change.x = 0;
    updateShadow();
    if (debugRects) updateDebugRects();
}

// Gravity pulls in every action, so that one who stands is stopped by the ground in every frame: that is how
// it knows that it stands.
void BattleUnitSprite::move() {
    // Speeds are distances per call of update; elapsed time plays no part.
    motion.speed += motion.change;
    // A drag replaces the speed for one frame and is then cleared, so whatever drags the unit must
    // set it anew each frame.
    if (drag != Point{}) motion.speed = std::exchange(drag, {});

    const Blocked blocked = getObstacleDirection(motion.speed);
    blockedSides = blocked.sides;
    // The full step is taken, even into an obstacle, and the lines below put the unit back at the
    // edge.
    position += motion.speed;

    // The edge is given for the unit's rectangle, whose centre lies off the node by getUnitOffPos;
    // taking the offset away turns it into a node position.
    const Point edge = blocked.edge - getUnitOffPos(), half = size.centre();
    if (blocked.horizontally()) {
        // With an edge at 100 and half a width of 30, a wall on the left puts the unit at 130, one
        // on the right at 70.
        position.x = edge.x + (blocked.sides & Blocked::left ? half.x : -half.x);
        motion.speed.x = motion.change.x = 0;
    }
    if (blocked.vertically()) {
        position.y = edge.y + (blocked.sides & Blocked::below ? half.y : -half.y);
        motion.speed.y = 0;
        // The speed ends, but gravity is put back, so the next frame presses the unit down again
        // and finds the ground.
        motion.change.y = atRest.change.y;
    }
}

void BattleUnitSprite::followTheGround() {
    switch (action) {
    case RoleAction::run:
        // It has run over an edge.
        if (!isOnGround()) changeAction(RoleAction::inAir);
        break;
    case RoleAction::inAir:
    case RoleAction::fall:
    case RoleAction::airAttackEnd:
        if (isOnGround()) changeAction(RoleAction::land);
        break;
    case RoleAction::airAttackHit:
        if (isOnGround()) changeAction(RoleAction::airAttackEnd);
        break;
    case RoleAction::flying:
        // A throw that carries it above the top of the screen ends there as well; lying stops it
        // sideways, and it drops straight down.
        if (isOnGround() || position.y > Global::_screen_height + size.height / 2)
            changeAction(RoleAction::lying);
        break;
    case RoleAction::lying:
        // The exchange is reached only when the fall has stopped, and lets resetFallOver through
        // once. changeAction rearms it each time the unit lies down.
        if (std::abs(motion.speed.y) < 1e-6f && !std::exchange(hasSettled, true)) resetFallOver();
        break;
    default:
        break;
    }
}

void BattleUnitSprite::updateShadow() {
    if (!shadow) return;
    const float ground = world.mission.horizonHeight;
    // The shadow is a child of the unit, so its height is relative: with the ground at 100 and the
    // unit at 260 it sits at -160 and stays on the ground.
    shadow->position.y = ground - position.y;
    // It shrinks as the unit rises: with the lower edge 160 above the ground the scale is 0.75,
    // and from 640 upwards it is 0, never negative.
    shadow->setScale(std::max(1 - (getUnitRect().y - ground) / 640, 0.0f));
}

// Commands

void BattleUnitSprite::walk(bool right) {
    // Noted even if the unit cannot walk now, because strikeNext turns the following blow by it.
    heading = right ? Heading::right : Heading::left;
    const float speed = right ? look.moveSpeed : -look.moveSpeed;

    switch (action) {
    case RoleAction::run:
    case RoleAction::jumpUp:
    case RoleAction::inAir:
        setFlipX(!right);
        [[fallthrough]];
    case RoleAction::airAttackBegin:
    case RoleAction::airAttackHit:
        // An air blow drifts with the command but does not turn, since its cases lie below the
        // flip.
        motion.speed.x = speed;
        break;
    case RoleAction::attackBegin: // a blow can still be turned round while it is wound up
        // A flipped body looks left, so flip and `right` differ when it already faces the wanted
        // way.
        if (isFlipX() != right) break;
        setFlipX(!right);
        // The wind-up's speeds were set for the old side and must be mirrored with the body.
        motion.speed.x = -motion.speed.x;
        motion.change.x = -motion.change.x;
        break;
    default:
        if (canChangeTo(RoleAction::run) && isOnGround()) changeAction(RoleAction::run, right);
    }
}

void BattleUnitSprite::turn(bool right) {
    heading = right ? Heading::right : Heading::left;
    setFlipX(!right);
}

void BattleUnitSprite::stopRunning() {
    heading = Heading::none;
    // In the air only the drift stops; the fall and the action go on. On the ground hurt and roll
    // are left to finish, as each returns to standing by its own callback.
    if (isInAir()) motion.speed.x = 0;
    else if (canChangeTo(RoleAction::stand) && isOnGround() && action != RoleAction::hurt &&
             action != RoleAction::roll)
        resetStandby();
}

void BattleUnitSprite::moveJump() {
    if (canChangeTo(RoleAction::jumpUp) && isOnGround()) changeAction(RoleAction::jumpUp);
}

bool BattleUnitSprite::roll(bool right) {
    if (!canChangeTo(RoleAction::roll) || !isOnGround()) return false;
    HitEffects::playSound("shanbi.mp3");
    changeAction(RoleAction::roll, right);
    return true;
}

void BattleUnitSprite::attackBegin(Opening how) {
    // The same command draws on another list in the air.
    const std::vector<AttackInfo_t>& blows = isInAir() ? look.airAttacks : look.attacks;
    if (blows.empty()) return;
    if (isAttacking()) {
        // During a blow the command only queues another, within the limit that addCombo sets.
        addCombo(blows);
        if (canChain()) strikeNext(); // one that comes after the last blow cuts its recovery short
        return;
    }

    const kRoleActionType windingUp = isInAir() ? RoleAction::airAttackBegin : RoleAction::attackBegin;
    if (!canChangeTo(windingUp)) return;

    // A fresh attack starts again at the list's first blow, whatever the last one reached.
    clearCombo();
    if (isInAir() || how == Opening::firstBlow) addCombo(blows);
    else if (how == Opening::randomBlow) comboQueue.push_back(&blows[Random::below(int(blows.size()))]);
    else
        for (const AttackInfo_t& blow : blows) comboQueue.push_back(&blow);
    // The queue must hold a blow by now, for statueAttackBegin takes its front without a test.
    changeAction(windingUp);
}

void BattleUnitSprite::comboBegin(int blows) {
    if (blows < 1 || look.attacks.empty() || isAttacking() || !canChangeTo(RoleAction::attackBegin)) return;
    clearCombo();
    // The limit is raised to `blows` so that all fit. Five blows from a list of three are queued
    // as 1, 2, 3, 1, 2.
    for (int i = 0; i < blows; ++i) addCombo(look.attacks, blows);
    changeAction(RoleAction::attackBegin);
}

void BattleUnitSprite::forgetNextBlow() {
    // The front is the blow in progress, which startEndPhase has yet to take off, so it must stay.
    if (isAttacking() && comboQueue.size() > 1) comboQueue.resize(1);
}

void BattleUnitSprite::clearCombo() {
    comboQueue.clear();
    comboPosition = 0;
}

void BattleUnitSprite::addCombo(const std::vector<AttackInfo_t>& blows, std::size_t mostWaiting) {
    // `mostWaiting` counts the blows behind the one in progress: with a limit of 1, a queue of one
    // still accepts, a queue of two refuses.
    if (blows.empty() || comboQueue.size() > mostWaiting) return;
    // After the last blow the list begins again. This also keeps the index in range when a unit
    // changes between its ground and air lists, which may differ in length.
    if (comboPosition >= blows.size()) comboPosition = 0;
    comboQueue.push_back(&blows[comboPosition++]);
}

const SkillInfo_t* BattleUnitSprite::findSkill(u32 key) const {
    const SkillInfo_t* const skill = look.skills.find(key);
    // A skill without blows counts as unknown, since startSkill would leave the queue empty for
    // the wind-up.
    return skill && !skill->attacks.empty() ? skill : nullptr;
}

void BattleUnitSprite::startSkill(const SkillInfo_t& skill, SkillCode code) {
    // Set before the action changes, because the blow's hurt and its hit phase depend on it.
    attackSkill = code;
    comboQueue.clear();
    for (const AttackInfo_t& blow : skill.attacks) comboQueue.push_back(&blow);
    changeAction(RoleAction::skillBegin);
}

// Actions

void BattleUnitSprite::changeAction(kRoleActionType next, bool faceRight) {
    SOFT_ASSERT(canChangeTo(next), "Change action error");

    body->stopAllActions();
    // An action stopped midway, such as a shudder, may have left the body off its place.
    body->position = {};
    action = next;
    setFlipX(!faceRight);
    // Gravity is the default for every action; the cases below, or the caller afterwards, replace
    // it where a blow or throw has its own.
    motion.change.y = atRest.change.y;
    if (next != RoleAction::flying) hitsInTheAir = 0;

    const float ahead = faceRight ? look.moveSpeed : -look.moveSpeed;
    // Used by the actions that are not part of a blow: besides setting the speed, it ends any
    // skill still marked as in use.
    const auto moveFreely = [this](Point speed) {
        motion = {speed, atRest.change};
        resetAttackSkill();
    };
    const auto loop = [this](Action* animation) {
        if (animation) body->runAction(Act::forever(animation));
    };
    const auto playOnce = [this](Action* animation) {
        if (animation) body->runAction(animation);
    };

    switch (next) {
    case RoleAction::stand:
        moveFreely({});
        return loop(animate(next));
    case RoleAction::run:
        moveFreely({ahead, 0});
        return loop(animate(next));
    case RoleAction::jumpUp:
        moveFreely({0, look.jumpSpeed});
        return play(animate(next), &BattleUnitSprite::jumpUpDone);
    case RoleAction::inAir:
        // The motion is left as it was, so a jump or a run over an edge carries on sideways. The
        // fall below stops it instead and drops straight.
        return playOnce(animate(next));
    case RoleAction::fall:
        moveFreely({});
        return playOnce(animate(RoleAction::inAir));
    case RoleAction::land:
        moveFreely({});
        return play(animate(next), &BattleUnitSprite::resetStandby);
    case RoleAction::roll:
        moveFreely({2 * ahead, 0});
        return play(animate(next), &BattleUnitSprite::resetStandby);
    case RoleAction::getUp:
        moveFreely({});
        return play(animate(next), &BattleUnitSprite::getupEnd);

    case RoleAction::airAttackBegin:
    case RoleAction::attackBegin:
    case RoleAction::skillBegin:
        return statueAttackBegin();
    case RoleAction::airAttackHit:
    case RoleAction::attackHit:
    case RoleAction::skillHit:
        return startHitPhase();
    case RoleAction::airAttackEnd:
    case RoleAction::attackEnd:
    case RoleAction::skillEnd:
        return startEndPhase();

    case RoleAction::hurt:
        return startFlinch();
    case RoleAction::flying:
        return startFlight();
    case RoleAction::lying:
        motion.speed.x = motion.change.x = 0;
        hasSettled = false;
        // A unit with fewer reactions lies in its last one. With none at all the index is -1, for
        // which animateReaction gives null.
        return playOnce(animateReaction(std::min<int>(lie, int(look.hitAnimations.size()) - 1)));

    case RoleAction::none:
    case RoleAction::frozen:
        return;
    }
}

void BattleUnitSprite::resetStandby() { changeAction(RoleAction::stand); }

// The three phases of a blow

bool BattleUnitSprite::isHitting() const {
    return action == RoleAction::attackHit || action == RoleAction::skillHit ||
           action == RoleAction::airAttackHit;
}

void BattleUnitSprite::takeMotionOf(Phase phase) {
    // A phase without a description of its own stands still under gravity.
    motion = atRest;
    if (phase >= currentAttack->selfActions.size()) return;

    const AnimationInfo_t& own = currentAttack->selfActions[phase];
    // Speeds are written for a unit facing right, so the flip must be settled before this is
    // called.
    const float ahead = isFlipX() ? -1 : 1;
    motion = {{ahead * own.selfSpeedX, own.selfSpeedY}, {ahead * own.selfSpeedAddX, own.selfSpeedAddY}};
}

void BattleUnitSprite::statueAttackBegin() {
    // Only looked at, not removed: the blow stays in front through its wind-up and hit, and
    // startEndPhase takes it off.
    currentAttack = comboQueue.front();
    takeMotionOf(windUp);

    // The flag is used up by the first blow, so the other blows of the skill wind up without a
    // cut-in.
    if (!std::exchange(cutInPending, false)) {
        play(animate(windUp), &BattleUnitSprite::attackValid);
        return playAttackEffect(0);
    }
    ComboSkillShow::playCutIn(look.id);
    // Both run together, so the hit waits for the longer of the two.
    play(Act::together({animate(windUp), Act::delay(ComboSkillShow::cutInSeconds)}),
         &BattleUnitSprite::attackValid);
    playAttackEffect(1);
}

void BattleUnitSprite::playAttackEffect(float delay) {
    const float fromMiddle = std::abs(getScreenPosition().x - Global::_screen_width / 2);
    // Heard from up to a screen's width from the middle: on a screen 960 wide, from -480 to 1440.
    if (fromMiddle < Global::_screen_width) HitEffects::playSound(currentAttack->music);

    trail = addChild(HitEffects::createTrail(*currentAttack, look.scale, delay), 1);
    // Flipping to the side it already faces turns the new trail to match.
    setFlipX(isFlipX());
}

void BattleUnitSprite::attackValid() { changeAction(BattleLogic::autoChangeUnitAction(action)); }

void BattleUnitSprite::startHitPhase() {
    struck.clear();
    takeMotionOf(hit);

    // A blow from the air hits until the ground ends it.
    if (action == RoleAction::airAttackHit) body->runAction(Act::sequence({animate(hit)}));
    else play(animate(hit), &BattleUnitSprite::attackValidEnd);

    ComboSkillShow::playFullScreen(look.id, attackSkill, {this, &BattleUnitSprite::resetAttackSkill});
    ThrowEngine::throwObject(*this);
    statueAttackValid();
}

void BattleUnitSprite::attackValidEnd() { changeAction(BattleLogic::autoChangeUnitAction(action)); }

bool BattleUnitSprite::canChain() const {
    // A skill may chain in the air, a plain blow only on the ground, and an air blow not at all.
    return action == RoleAction::skillEnd || (action == RoleAction::attackEnd && isOnGround());
}

void BattleUnitSprite::strikeNext() {
    // The next blow turns to the commanded heading; without one it keeps the present side.
    changeAction(action == RoleAction::skillEnd ? RoleAction::skillBegin : RoleAction::attackBegin,
                 heading == Heading::none ? !isFlipX() : heading == Heading::right);
}

// A blow that another follows has no recovery.
void BattleUnitSprite::startEndPhase() {
    // The finished blow is still in the queue during this call and is removed just after.
    addcombo();
    comboQueue.pop_front();

    // Leaving here skips the recovery's motion and animation. A command that comes during the
    // recovery reaches strikeNext through attackBegin instead.
    if (canChain() && !comboQueue.empty()) return strikeNext();
    takeMotionOf(recovery);
    play(animate(recovery), &BattleUnitSprite::attackOverEnd);
}

void BattleUnitSprite::attackOverEnd() {
    resetAttackSkill();
    if (action == RoleAction::airAttackEnd) return; // the ground ends it
    // A blow can carry the unit off its ground; then it has to fall before it may stand.
    if (isOnGround()) resetStandby();
    else changeAction(RoleAction::fall);
}
