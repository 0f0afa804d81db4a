// How every fighting or walking unit looks and moves. Whoever shows a unit loads its sheets first.
#pragma once

#include "Global.h"
#include "Utility/ConfReader.h"
#include "engine/texture.h"

#include <optional>

class Action;
class Sprite;

// The table's "ActionType". A fight asks for further kinds by the numbers of its actions.
enum kAnimationType : i32 { kAnimationStand = 1, kAnimationRun = 2 };

// A range of the unit's frames, and its own movement while they play.
struct AnimationInfo_t {
    CONF_FIELDS((i16, frameStart, required),
                (i16, frameCount, required),
                (f32, selfSpeedX),
                (f32, selfSpeedAddX),
                (f32, selfSpeedY),
                (f32, selfSpeedAddY, Global::_jump_accelerated_speed_y))

    f32 frameTime = 0; // only inside attacks
};

struct AttackEffectInfo_t {
    CONF_FIELDS((Str<63>, fileHead, required), // what its frames' names begin with
                (Point, offset, optional, "ptOffset"),
                (i16, frameStart, required),
                (i16, frameCount, required),
                (bool, isScale))
};

// One blow: what it hits, what that does to the victim, and what is seen and thrown.
struct AttackInfo_t {
    enum ThrowMode : i32 { noThrow, throwSequence, throwTogether };

    CONF_FIELDS((f32, outAttackCorrect),
                (f32, inAttackCorrect),
                (Rect, attackRect),
                (f32, speedAddY, -0.5f),
                (f32, hitRecover),
                (f32, speedX),
                (f32, speedY),
                (i32, underAttackIdx, required),
                (i32, isAngry, 1),
                (Str<63>, music),
                (i32, sharkType, -1), // how the screen shakes
                (bool, isBlinkScreen),
                (bool, fallDown, required))

    bool isSkill = false;
    std::vector<AnimationInfo_t> selfActions;
    std::vector<AttackEffectInfo_t> attackEffects, enemyEffects;
    ThrowMode throwMode = noThrow;
    i32 throwInterval = 3;
    std::vector<i16> throwIds;
    f32 factor = 1;
};

struct SkillInfo_t {
    CONF_FIELDS((u32, id, required, "ID"), (Str<63>, iconEmpty, required), (Str<63>, iconFull, required))

    std::vector<AttackInfo_t> attacks;
    std::vector<std::string> sourceFiles;
};

struct UnitResource_t {
    CONF_FIELDS((u32, id, required, "ID"),
                (Str<31>, resFile, required), // what its frames' names begin with
                (Str<31>, headImage, required),
                (Str<31>, bustImage, required),
                (Str<31>, roleFile, required), // the frame in which it stands still
                (Str<31>, music),
                (Str<31>, dieMusic, optional, "diemusic"),
                (f32, moveSpeed, 4.0f),
                (f32, jumpSpeed, 10.5f),
                (f32, scale, 1.0f),
                (Size, contentSize),
                (Point, offset, optional, "offPos"))

    std::vector<std::string> sourceFiles; // its sheets
    RecordMap<kAnimationType, AnimationInfo_t> animations;
    std::vector<AttackInfo_t> attacks, airAttacks;
    RecordMap<u32, SkillInfo_t> skills;         // combo skills too
    std::vector<AnimationInfo_t> hitAnimations; // by an attack's underAttackIdx
};

class UnitResource {
public:
    static UnitResource* sharedInstance();
    static void purgeInstance();

    bool loadUnitResouceFromFile(); // after a failure, the units read so far stay

    // An unknown unit or kind is logged, and answers nothing.
    const UnitResource_t* getUnitResConf(u32 id) const;
    Sprite* getUnitSprite(u32 id) const;

    std::optional<Animation> createAnimation(u32 id, kAnimationType kind) const;
    std::optional<Animation> createAnimation(u32 id, const AnimationInfo_t& range) const;
    static Animation createAnimation(const AttackEffectInfo_t& effect);

    Action* createAnimate(u32 id, kAnimationType kind) const;
    Action* createAnimate(u32 id, const AnimationInfo_t& range) const;
    static Action* createAnimate(const AttackEffectInfo_t& effect);

private:
    RecordMap<u32, UnitResource_t> units;
};
