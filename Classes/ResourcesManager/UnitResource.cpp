/*
 * Loads the look of every unit, with its animations, blows and skills, and builds animations and
 * actions from the frame ranges. The readers are nested as the table is: a unit reads its attack
 * lists and skills, these read their blows, and a blow reads its animations and throws. A missing
 * required field makes a reader return false, which travels up and ends the load, except that
 * readAttacks absorbs it. The create methods that take a unit id need the table loaded; those for
 * effects carry their own file name head and do not.
 */
#include "ResourcesManager/UnitResource.h"

#include "ResourcesManager/FrameAnimation.h"
#include "engine/actions.h"
#include "engine/files.h"
#include "engine/sprite.h"

namespace {

constexpr std::size_t mostThrows = 50;

// An owner may have several lists; their files all go into the one vector.
void readSources(ConfReader owner, std::vector<std::string>& files) {
    for (ConfReader list : owner.children("SOURCE_LIST")) list.collect<Str<255>>("SOURCE", "file", files);
}

// Two values of Action mark effects. Any other value counts as the unit's own movement, while a
// missing one is a failure.
bool readAttackAnimation(ConfReader element, AttackInfo_t& attack) {
    std::string action;
    if (!element.require<Str<63>>("Action", action)) return false;

    // The element is added before it is read, so a failed read leaves an incomplete one at the
    // end. It goes with the whole attack, which readAttacks then drops.
    if (action == "EffectOnAttack") return element.read(attack.attackEffects.emplace_back());
    if (action == "EffectOnEnemy") return element.read(attack.enemyEffects.emplace_back());

    AnimationInfo_t& own = attack.selfActions.emplace_back();
    // Not among the declared fields of AnimationInfo_t, so the read below does not fill it.
    own.frameTime = element.get<f32>("frameTime");
    return element.read(own);
}

bool readThrow(ConfReader element, AttackInfo_t& attack) {
    std::string mode;
    if (!element.require<Str<63>>("throwMode", mode)) return false;

    // Any mode but kThrowSequence means together. An attack keeps noThrow only if it has no THROW
    // element.
    attack.throwMode = mode == "kThrowSequence" ? AttackInfo_t::throwSequence : AttackInfo_t::throwTogether;
    // The present value is the fallback, so without intervaltime the 3 of a fresh attack stays.
    attack.throwInterval = element.get<i32>("intervaltime", attack.throwInterval);
    // Ids are appended: several THROW elements add up their ids, but the mode is that of the last.
    for (const i32 id : element.get<IntList<mostThrows>>("throwIdVec"))
        attack.throwIds.push_back(static_cast<i16>(id));
    return true;
}

bool readAttack(ConfReader element, AttackInfo_t& attack) {
    if (!element.read(attack)) return false;
    // Children with other tags are passed over without an error.
    for (ConfReader child : element.children()) {
        if (child.is("ANIMAT") && !readAttackAnimation(child, attack)) return false;
        if (child.is("THROW") && !readThrow(child, attack)) return false;
    }
    return true;
}

// A faulty attack ends its list, but not the load.
std::vector<AttackInfo_t> readAttacks(ConfReader list) {
    std::vector<AttackInfo_t> attacks;
    for (ConfReader element : list.children("ATTACK_ACTION")) {
        AttackInfo_t attack;
        // The same reader serves ground, air and skill lists, and the tag of the list tells them
        // apart.
        attack.isSkill = list.is("SKILL_ACTION");
        // A fault in the third of five attacks leaves the first two; the fourth and fifth are not
        // read.
        if (!readAttack(element, attack)) break;
        attacks.push_back(std::move(attack));
    }
    return attacks;
}

bool readSkills(ConfReader list, UnitResource_t& unit) {
    for (ConfReader element : list.children("SKILL_ACTION")) {
        SkillInfo_t skill;
        if (!element.read(skill)) return false;
        // A faulty blow only shortens this list, and the skill is still added. A fault in the
        // skill's own fields ends the whole load.
        skill.attacks = readAttacks(element);
        readSources(element, skill.sourceFiles);
        unit.skills.add(skill.id, std::move(skill));
    }
    return true;
}

bool readUnit(ConfReader element, UnitResource_t& unit) {
    if (!element.read(unit)) return false;
    readSources(element, unit.sourceFiles);

    for (ConfReader child : element.children()) {
        if (child.is("ANIMAT")) {
            i32 kind = 0;
            AnimationInfo_t range;
            // The number becomes a kind without a check against the two named ones, so that
            // further kinds can be stored and asked for by number.
            if (!child.require<i32>("ActionType", kind) || !child.read(range)) return false;
            unit.animations.add(kAnimationType(kind), range);
        } else if (child.is("ATTACK")) {
            // Assigned, not appended: a second ATTACK element replaces the attacks of the first.
            // AIR_ATTACK works the same way.
            unit.attacks = readAttacks(child);
        } else if (child.is("AIR_ATTACK")) {
            unit.airAttacks = readAttacks(child);
        } else if (child.is("SKILL")) {
            if (!readSkills(child, unit)) return false;
        } else if (child.is("BE_HIT")) {
            // Of several BE_HIT elements only the last one's list remains. Its order matters, as
            // attacks refer to these animations by index.
            unit.hitAnimations.clear();
            if (!child.readList("ANIMAT", unit.hitAnimations)) return false;
        }
    }
    return true;
}

// Passes the absence on as null, so callers of createAnimate by unit id must expect null for an
// unknown unit or kind.
Action* played(const std::optional<Animation>& animation) {
    return animation ? Act::animate(*animation) : nullptr;
}

} // namespace

UnitResource* UnitResource::sharedInstance() {
    static auto* const instance = new UnitResource;
    return instance;
}

void UnitResource::purgeInstance() { sharedInstance()->units.clear(); }

bool UnitResource::loadUnitResouceFromFile() {
    constexpr TableMessages messages{
        "UnitResource::loadUnitResouceFromFile xmlParseDoc sprite_resource.dat failded",
        "UnitResource::loadUnitResouceFromFile xmlDocGetRootElement sprite_resource.dat failded"};
    const auto readUnits = [&](ConfReader root) {
        for (ConfReader element : root.children("SPRITE")) {
            UnitResource_t unit;
            if (!readUnit(element, unit)) return false;
            units.add(unit.id, std::move(unit));
        }
        return true;
    };
    return Files::load("config_dat/sprite_resource.dat", [&](const std::string& path) {
        // Pointers from getUnitResConf must not be kept across a reload or a purge, as the records
        // they point to are destroyed.
        units.clear();
        return loadTable(path, false, messages, readUnits);
    });
}

const UnitResource_t* UnitResource::getUnitResConf(u32 id) const {
    const UnitResource_t* unit = units.find(id);
    if (!unit) logLine("should right player type!");
    return unit;
}

Sprite* UnitResource::getUnitSprite(u32 id) const {
    const UnitResource_t* unit = getUnitResConf(id);
    return unit ? Sprite::create(unit->roleFile) : nullptr;
}

std::optional<Animation> UnitResource::createAnimation(u32 id, kAnimationType kind) const {
    const UnitResource_t* unit = getUnitResConf(id);
    if (!unit) return {};
    if (const AnimationInfo_t* range = unit->animations.find(kind)) return createAnimation(id, *range);
    // An unknown unit has already been logged by getUnitResConf and does not get here.
    logLine("should right animation type!");
    return {};
}

std::optional<Animation> UnitResource::createAnimation(u32 id, const AnimationInfo_t& range) const {
    const UnitResource_t* unit = getUnitResConf(id);
    if (!unit) return {};
    // The frames play at the common frame time; the range's own frameTime is not applied here.
    return FrameAnimation::build(FrameAnimation::numbered(unit->resFile, range.frameStart, range.frameCount),
                                 FrameAnimation::frameTime,
                                 FrameAnimation::complainWith("please_chk_pic_unit"));
}

Animation UnitResource::createAnimation(const AttackEffectInfo_t& effect) {
    return FrameAnimation::build(
        FrameAnimation::numbered(effect.fileHead, effect.frameStart, effect.frameCount));
}

Action* UnitResource::createAnimate(u32 id, kAnimationType kind) const {
    return played(createAnimation(id, kind));
}

Action* UnitResource::createAnimate(u32 id, const AnimationInfo_t& range) const {
    return played(createAnimation(id, range));
}

Action* UnitResource::createAnimate(const AttackEffectInfo_t& effect) {
    return Act::animate(createAnimation(effect));
}
