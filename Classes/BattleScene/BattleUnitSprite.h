// Whatever stands on the battle map and has a life: heroes, foes, followers, traps. It is in one action at a
// time (BattleLogic.h). Its phases end with their animations, by the clock; its motion counts frames, so
// every speed here is in points a frame. Striking and being struck are in BattleUnitHits.cpp.
#pragma once

#include "BattleScene/BattleLogic.h"
#include "BattleScene/CalculateDamage.h"
#include "BattleScene/Terrain.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "ResourcesManager/UnitResource.h"
#include "engine/sprite.h"

#include <deque>
#include <unordered_map>

class BattleMapUnits;
class Label;
class ThrowSprite;

class BattleUnitSprite : public Node {
public:
    // Who it is

    BattleMapUnits& getWorld() const { return world; }
    const UnitBaseConf& getUnitConf() const { return conf; }
    const UnitResource_t& getResource() const { return look; }
    u32 getUnitType() const { return conf.unitType; }

    // Its life. Each change by addHp() posts "UNITHPCHANGE_NOTE" with the unit.

    i64 getHp() const { return hp; }
    i64 getMaxHp() const { return i64(conf.maxHP); }
    double getHpShare() const { return conf.maxHP ? double(hp) / double(conf.maxHP) : 0; }
    bool isAlive() const { return hp > 0; }
    void setHp(i64 value) { hp = value; }
    virtual void addHp(i64 change); // the dead stay dead
    virtual void reset();           // whole again, and on its feet

    i64 getHurtHp() const { return hurtHp; } // all the life that it has lost
    i64 getDamage() const { return damage; } // all that its own blows have dealt
    int getBeHitCount() const { return beHitCount; }
    int getCurrentBeHitCount() const { return hitsInTheAir; }

    // Where it is, on the world's layer

    Size getUnitSize() const { return size; }
    Point getUnitOffPos() const { return look.offset * look.scale; }
    Point getCenterPosition() const { return position + getUnitOffPos(); }
    void setCenterPosition(Point feet); // the middle of its feet goes there
    Point getScreenPosition() const;
    bool isOnScreen() const;
    Rect getUnitRect() const;
    Rect getAttackRect() const;    // of its current blow
    f32 getAttackDistance() const; // the reach of its longest plain blow
    Blocked getObstacleDirection(Point move) const;
    bool isOnGround() const { return blockedSides & Blocked::below; }
    bool isFlipX() const { return body->flipX; } // facing left
    void setFlipX(bool left);
    void setAttacRectVisible(bool shown); // for the debug panel

    // What it does

    kRoleActionType getAction() const { return action; }
    bool canChangeTo(kRoleActionType next) const { return BattleLogic::canChangeUnitAction(action, next); }
    bool isHitting() const; // in the hit phase of a blow
    SkillCode getAttackSkill() const { return attackSkill; }
    const AttackInfo_t* getCurrentAttack() const { return currentAttack; } // the last that it began
    void resetAttackSkill() { attackSkill = {}; }

    virtual void update(); // one frame of motion

    // Commands. One that the unit cannot follow just now does nothing.

    void goForward() { walk(true); } // to the right
    void goBack() { walk(false); }
    void stopRunning();
    void moveJump();
    bool roll() { return roll(!isFlipX()); }
    bool roll(bool right);
    void attackBegin() { attackBegin(opening); } // starts a chain of blows, or adds one to it
    void comboBegin(int blows);
    void forgetNextBlow(); // the one under way is the last of its chain
    virtual bool skillAttack(int /*which*/) { return false; }

    // Striking, and being struck

    bool attack(BattleUnitSprite& target); // each frame; true when its blow lands, once for each target
    bool underOjbectAttack(ThrowSprite& missile);
    void startCbSkillHurt(const BattleUnitSprite& caster, float delay); // in five parts; one at a time
    bool canUnderAttack() const;
    void setAndOpenAngry(float seconds); // nothing can hit it meanwhile
    void dragAlong(Point speed) { drag = speed; }
    void knockBack();  // off its feet, if it can be thrown just now
    void putToDeath(); // not by a blow: nobody is credited

    virtual void leaveBehind() {} // what it drops, as the world takes its body away

    bool aiEnabled = false;

protected:
    // How a chain of plain blows begins.
    enum class Opening { firstBlow, allBlows, randomBlow };

    // The places in the look's list of reactions, as a blow's `underAttackIdx` names them.
    enum Reaction : int {
        heavyFlinch = 1, // up to here the victim keeps its feet
        slain = 3,
        lie = 4,
        firstAtBlowSpeed = 5,
        lastThrow = 6,
        struckInTheAir = 7,
    };

    BattleUnitSprite(BattleMapUnits& world, const UnitBaseConf& conf);

    // For a create(): false, and a line in the log, when the tables lack the record's look.
    static bool canBeShown(const UnitBaseConf& conf, const char* className);

    Label* addNameLabel(const std::string& text);
    void changeAction(kRoleActionType next) { changeAction(next, !isFlipX()); }
    void changeAction(kRoleActionType next, bool faceRight);
    void turn(bool right); // for the rest of its chain of blows too
    void attackBegin(Opening how);
    void addCombo(const std::vector<AttackInfo_t>& blows, std::size_t mostWaiting = 1);
    bool canStartSkill() const { return canChangeTo(RoleAction::skillBegin) && isOnGround(); }
    const SkillInfo_t* findSkill(u32 key) const; // null too for one without a blow
    void startSkill(const SkillInfo_t& skill, SkillCode code);
    void changeUnderAttackStatue(bool faceRight);

    // What the kinds of units do in their own ways.
    virtual void resetStandby();
    virtual void statueAttackValid() {} // a blow's hit phase has begun
    virtual void attackValidEnd();
    virtual void addcombo() {}          // its end phase is about to: the last moment to add another
    virtual void attackValidRole() {}   // its blow has landed
    virtual void unAttackValidRole() {} // it has been struck
    virtual i64 correctDamage(i64 hurt) const;
    virtual void onBeHit(bool faceRight);
    virtual void onDie() {}

    BattleMapUnits& world;
    UnitBaseConf conf;
    const UnitResource_t& look;
    Sprite* const body;
    Sprite* shadow = nullptr;
    Size size;

    // Its nature, set by each kind when it is made.
    Opening opening = Opening::firstBlow;
    bool flinches = true;
    int mostHitsInTheAir = INT32_MAX; // after so many in a row it is spared until it is down

    struct Motion {
        Point speed, change;
    };
    static constexpr Motion atRest{{}, {0, Global::_jump_accelerated_speed_y}};

    kRoleActionType action = RoleAction::stand;
    Motion motion = atRest;
    int reaction = 0;          // to the last hit
    Motion knock;              // what that hit gives it
    bool cutInPending = false; // its next wind-up is the combo skill's

private:
    enum class Heading { none, left, right };
    enum Phase : std::size_t { windUp, hit, recovery };

    void prepareAnimations();
    const Animation& animationOf(const AnimationInfo_t& range);
    Action* animate(const AnimationInfo_t& range);
    Action* animate(kRoleActionType kind); // these three are null for what the look lacks
    Action* animate(Phase phase);
    Action* animateReaction(int index);
    void play(Action* animation, void (BattleUnitSprite::*then)());

    void walk(bool right);
    void move();
    void followTheGround();
    void updateShadow();
    void updateDebugRects();

    bool isInAir() const { return action >= RoleAction::jumpUp && action <= RoleAction::airAttackEnd; }
    bool isAttacking() const { return action >= RoleAction::attackBegin && action <= RoleAction::attackEnd; }
    bool isUsingSkill() const { return action >= RoleAction::skillBegin && action <= RoleAction::skillEnd; }
    void clearCombo();
    void takeMotionOf(Phase phase);
    void statueAttackBegin();
    void playAttackEffect(float delay);
    void startHitPhase();
    void startEndPhase();
    bool canChain() const;
    void strikeNext();
    void attackValid();
    void attackOverEnd();
    void jumpUpDone() { changeAction(BattleLogic::autoChangeUnitAction(action)); }

    Hurt calculateHurt(const BattleUnitSprite& target) const;
    i64 underAttack(bool faceRight, const AttackInfo_t& blow, Hurt hurt);
    void react(bool faceRight, const AttackInfo_t& blow);
    Motion throwOf(int index, bool faceRight) const;
    void fly(int index, bool faceRight);
    void startFlinch();
    void startFlight();
    void breakOffAttack();
    void resetFallOver();
    void getupEnd();
    void unitDead();
    void delyHurt();
    void angryOver() { unshaken = invulnerable = false; }
    void updateRecoverHp();
    void restoreColor() { body->color = Colors::white; }

    i64 hp, hurtHp = 0, damage = 0;
    int beHitCount = 0, hitsInTheAir = 0;

    Heading heading = Heading::none; // where it was last told to walk
    u32 blockedSides = 0;            // by its last move
    Point drag;                      // a missile's speed, for its next move

    std::deque<const AttackInfo_t*> comboQueue; // the blow under way, and those to come
    std::size_t comboPosition = 0;              // the next in its list of plain blows
    const AttackInfo_t* currentAttack = nullptr;
    SkillCode attackSkill;
    std::vector<Weak<BattleUnitSprite>> struck; // in this hit phase

    f32 stunTime = 0;
    bool hasSettled = false; // lying still
    bool unshaken = false, invulnerable = false;

    struct DelayedHurt {
        const AttackInfo_t* blow = nullptr;
        i64 part = 0, left = 0;
        int partsLeft = 0;
    } delayedHurt;

    std::unordered_map<const AnimationInfo_t*, Animation> animations;
    Weak<Sprite> trail; // of its current blow
    Weak<Node> debugRects;
};
