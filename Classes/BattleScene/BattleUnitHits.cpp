// The half of BattleUnitSprite that strikes, is struck, falls and dies.
#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/BattleUnitSprite.h"
#include "BattleScene/HitEffects.h"
#include "BattleScene/ThrowSprite.h"
#include "engine/actions.h"
#include "engine/timers.h"

// Life

void BattleUnitSprite::addHp(i64 change) {
    // The dead are not healed back to life, and healing at full life posts no note.
    if (!isAlive() || (hp == getMaxHp() && change >= 0)) return;

    const i64 before = hp;
    hp = std::clamp<i64>(hp + change, 0, getMaxHp());
    // Only life really lost is counted: with 30 left, a change of -50 leaves 0 and adds 30 to
    // hurtHp.
    if (change < 0) hurtHp += before - hp;
    post("UNITHPCHANGE_NOTE", this);
}

void BattleUnitSprite::updateRecoverHp() {
    if (conf.recoverHP >= 1 && !UnitType::hitsToBreak(conf.unitType)) addHp(i64(conf.recoverHP));
}

void BattleUnitSprite::reset() {
    body->opacity = 255;
    restoreColor();
    // Set directly, because addHp would refuse a unit that is dead.
    hp = getMaxHp();
    damage = 0;
    action = RoleAction::land; // from which it may stand
    resetStandby();
}

// Striking

Hurt BattleUnitSprite::calculateHurt(const BattleUnitSprite& target) const {
    const CalculateDamage::Blow blow{
        conf, target.conf, currentAttack->outAttackCorrect, currentAttack->inAttackCorrect};
    return attackSkill ? CalculateDamage::getSkillAttackHurt(blow, attackSkill)
                       : CalculateDamage::getNormalAttackHurt(blow);
}

bool BattleUnitSprite::attack(BattleUnitSprite& target) {
    // The test of isHitting comes first: it is true only in a hit phase, when currentAttack is
    // set.
    if (!isHitting() || !target.canUnderAttack() || !getAttackRect().intersects(target.getUnitRect()))
        return false;
    // A hit phase lasts many frames, but each target is struck once in it. startHitPhase empties
    // the list for the next blow.
    if (std::ranges::any_of(struck, [&](const BattleUnitSprite* unit) { return unit == &target; }))
        return false;

    struck.emplace_back(&target);
    attackValidRole();
    // The first argument tells the target which way its striker lies: a target at x 100 struck
    // from x 300 gets true, for it must face right.
    if (!attackSkill.isCombo()) // whose hurt comes later, and from afar
        damage += target.underAttack(target.position.x < position.x, *currentAttack, calculateHurt(target));
    return true;
}

// Being struck

bool BattleUnitSprite::canUnderAttack() const {
    const bool isOutOfReach =
        action == RoleAction::lying || action == RoleAction::getUp || action == RoleAction::roll;
    return isAlive() && !isOutOfReach && !invulnerable && hitsInTheAir < mostHitsInTheAir;
}

// Until angryOver comes, `invulnerable` makes canUnderAttack refuse every blow, and `unshaken`
// keeps changeUnderAttackStatue from starting a flinch or a throw.
void BattleUnitSprite::setAndOpenAngry(float seconds) {
    unshaken = invulnerable = true;
    schedule(this, &BattleUnitSprite::angryOver, after(seconds));
}

// A fixed hurt other than zero replaces whatever was calculated.
i64 BattleUnitSprite::correctDamage(i64 hurt) const {
    const i64 fixed = CalculateDamage::getFixedHurt(conf);
    return fixed ? fixed : hurt;
}

// Life is taken before react, which looks at isAlive to choose between a flinch and death. The
// result is the whole hurt, even if less life than that was left.
i64 BattleUnitSprite::underAttack(bool faceRight, const AttackInfo_t& blow, Hurt hurt) {
    HitEffects::playSound(look.music);
    const i64 taken = correctDamage(hurt.amount);
    addHp(-taken);
    unAttackValidRole();
    ++beHitCount;

    HitEffects::underAttackHarmAction(*this, {taken, hurt.crit && !UnitType::hitsToBreak(conf.unitType)});
    HitEffects::playUnderAttackEffect(*this, blow);
    if (conf.unitType != UnitType::hundredHits) {
        body->color = Colors::red;
        schedule(this, &BattleUnitSprite::restoreColor, after(0.2));
    }

    react(faceRight, blow);
    // Must follow react, which decides whether the unit now flies. A blow that throws it counts as
    // 1, the next in the air as 2, and any blow that leaves it on the ground sets 0 again, so
    // canUnderAttack can end a juggle.
    hitsInTheAir = action == RoleAction::flying ? hitsInTheAir + 1 : 0;
    return taken;
}

bool BattleUnitSprite::underOjbectAttack(ThrowSprite& missile) {
    if (!canUnderAttack() || !missile.mayHit(*this)) return false;
    HitEffects::playSound(look.music);

    const AttackInfo_t& blow = missile.launch.blow;
    const SkillCode skill = missile.launch.skill;
    i64 hurt = CalculateDamage::getFixedHurt(conf);
    // A combo skill takes no life here; `hurt` then stays at the fixed amount, or 0, and is only
    // passed on to the effect.
    if (!skill.isCombo()) {
        if (!hurt) {
            hurt = CalculateDamage::getThrowAttackHurt(
                       {missile.launch.thrower, conf, blow.outAttackCorrect, blow.inAttackCorrect}, skill)
                       .amount;
        }
        addHp(-hurt);
    }
    AttackedEffectEngine::startWork(*this, blow, missile.look.attackCount, hurt);
    react(position.x < missile.position.x, blow);
    return true;
}

void BattleUnitSprite::startCbSkillHurt(const BattleUnitSprite& caster, float delay) {
    constexpr int parts = 5;
    // While one such hurt is still being paid out, another is ignored.
    if (delayedHurt.left > 0) return;

    const i64 total = caster.calculateHurt(*this).amount;
    // A total of 23 is paid as 4, 4, 4, 4 and 7, the last part taking what the division left over.
    // A total of 3 is paid as 1, 1 and 1, and the next call finds nothing left and stops the
    // timer.
    delayedHurt = {caster.currentAttack, std::max<i64>(total / parts, 1), total, parts};
    schedule(this, &BattleUnitSprite::delyHurt, every(0.3).firstAfter(delay + 1));
}

void BattleUnitSprite::delyHurt() {
    if (!isAlive() || delayedHurt.left <= 0) return unschedule(this, &BattleUnitSprite::delyHurt);

    const i64 part = --delayedHurt.partsLeft > 0 ? delayedHurt.part : delayedHurt.left;
    delayedHurt.left -= part;
    // Each part is a full blow, with its number, red flash and reaction; the unit keeps facing as
    // it did.
    underAttack(!isFlipX(), *delayedHurt.blow, {part, HitEffects::looksCritical()});
}

// Reacting. `faceRight` is towards whatever has hit it.

void BattleUnitSprite::react(bool faceRight, const AttackInfo_t& blow) {
    // These three fields are the input of the reaction: changeUnderAttackStatue and the methods
    // below it read them, so they must be set first.
    reaction = blow.underAttackIdx;
    stunTime = blow.hitRecover;
    // The push is away from the blow: with speedX 4, a unit facing right towards its striker gets
    // -4.
    knock = {{faceRight ? -blow.speedX : blow.speedX, blow.speedY}, {0, blow.speedAddY}};
    changeUnderAttackStatue(faceRight);
}

void BattleUnitSprite::changeUnderAttackStatue(bool faceRight) {
    // Death comes before every exemption below, so even an unshaken unit falls when its life is
    // gone.
    if (!isAlive()) {
        onDie();
        fly(slain, faceRight);
        return world.checkWin(*this);
    }
    // An angry skill is never broken off, and an angry plain blow only by what would throw its striker.
    const bool isBusy = isUsingSkill() || (isAttacking() && reaction <= heavyFlinch);
    const bool resists = isBusy && currentAttack->isAngry == 1;
    if (flinches && !resists && !unshaken) onBeHit(faceRight);
}

void BattleUnitSprite::onBeHit(bool faceRight) {
    const bool isRooted = conf.unitType == UnitType::hundredHits;
    // Indices beyond the last throw start nothing, except on a hundredHits unit, which flinches at
    // any index and is never moved.
    if (reaction > lastThrow && !isRooted) return;
    const bool throws = reaction > heavyFlinch && !isRooted;

    if (action == RoleAction::flying) {
        // Struck in the air, it goes up again: by the blow's own speeds, or just enough to stay there.
        action = RoleAction::hurt;
        reaction = struckInTheAir;
        changeAction(RoleAction::flying, faceRight);
        // Set after changeAction, which resets the vertical change. A weak blow gives an upward
        // speed of 3 that loses 0.2 a frame, so the unit climbs for about 15 frames.
        motion = throws ? knock : Motion{{knock.speed.x, 3}, {0, -0.2f}};
        if (!throws) body->runAction(HitEffects::createShudder());
    } else if (throws && canChangeTo(RoleAction::flying)) {
        changeAction(RoleAction::flying, faceRight);
        // Lower indices use the speeds of the unit's own animation, the others those of the blow.
        motion = reaction < firstAtBlowSpeed ? throwOf(reaction, faceRight) : knock;
    } else if (!throws && canChangeTo(RoleAction::hurt)) {
        changeAction(RoleAction::hurt, faceRight);
        motion = isRooted ? atRest : knock;
    }
}

BattleUnitSprite::Motion BattleUnitSprite::throwOf(int index, bool faceRight) const {
    // A negative index turns into a huge one in the cast, so it too ends here.
    if (std::size_t(index) >= look.hitAnimations.size()) return atRest;

    const AnimationInfo_t& own = look.hitAnimations[index];
    const float backwards = faceRight ? -1 : 1;
    // The change has the opposite sign to the speed and so brakes it: facing right, 6 and 0.5
    // become a speed of -6 and a change of +0.5.
    return {{backwards * own.selfSpeedX, own.selfSpeedY},
            {-backwards * own.selfSpeedAddX, own.selfSpeedAddY}};
}

// Whatever it was doing.
void BattleUnitSprite::fly(int index, bool faceRight) {
    // Overwritten so that changeAction judges the step from standing, whatever the unit was doing.
    // The speeds come last, since changeAction would undo part of them.
    action = RoleAction::stand;
    reaction = index;
    changeAction(RoleAction::flying, faceRight);
    motion = throwOf(index, faceRight);
}

// Unlike putToDeath, this gives way when the present action does not allow flying.
void BattleUnitSprite::knockBack() {
    if (canChangeTo(RoleAction::flying)) fly(slain, !isFlipX());
}

void BattleUnitSprite::putToDeath() {
    // Set without addHp, so no note is posted. The death itself follows once the body has settled
    // and resetFallOver finds no life.
    hp = 0;
    fly(slain, !isFlipX());
}

void BattleUnitSprite::breakOffAttack() {
    // The queue may be emptied here because changeAction has already stopped the body's actions:
    // the broken blow's end phase, which takes its front off, will not come.
    comboQueue.clear();
    if (trail) trail->removeFromParent();
}

// Both reactions begin with a moment's stillness, in which the blow is felt.
void BattleUnitSprite::startFlinch() {
    breakOffAttack();
    Action* const flinch = animateReaction(reaction);
    // The animation is stretched or squeezed to the blow's stun; without one, a delay of the same
    // length holds the unit.
    if (flinch) flinch->duration = stunTime;
    play(Act::sequence({Act::delay(0.1), flinch ? flinch : Act::delay(stunTime)}),
         &BattleUnitSprite::resetStandby);
}

void BattleUnitSprite::startFlight() {
    breakOffAttack();
    // No callback ends the flight: followTheGround does, when the unit lands or leaves the top of
    // the screen.
    body->runAction(Act::sequence({Act::delay(0.08), animateReaction(reaction)}));
}

// Getting up, or not

void BattleUnitSprite::resetFallOver() {
    // Called once for each time it lies down, when the fall has come to rest. A dead unit stays in
    // the world until its blinking ends.
    if (isAlive()) return changeAction(RoleAction::getUp);

    HitEffects::playSound(look.dieMusic);
    play(HitEffects::createDeathBlink(), &BattleUnitSprite::unitDead);
}

// Who has just risen is not felled again at once. A boss clears the ground about him, and a lesser foe cannot
// even be struck until he has had the time for a blow of his own.
void BattleUnitSprite::getupEnd() {
    resetStandby();
    const u32 type = conf.unitType;
    if (type == UnitType::boss) skillAttack(1);
    // If it is already invulnerable, perhaps through the skill just begun, the timer that runs is
    // left alone.
    if (invulnerable) return;
    if (type != UnitType::hero && type != UnitType::boss && type != UnitType::enemyHero)
        return setAndOpenAngry(0.6f);
    // These three types can be hurt at once, but for half a second nothing makes them flinch.
    unshaken = true;
    schedule(this, &BattleUnitSprite::angryOver, after(0.5));
}

void BattleUnitSprite::unitDead() { world.removeBattleUnit(*this); }
