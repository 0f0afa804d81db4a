/*
 * Turns the choices of the companions' tree into deeds. runAIAction() does the walking, stepping
 * aside and idling for both kinds, and passes an attack on to fight(), where they differ: the
 * follower draws by the chance of its skill level, the friend by a fixed one. False means that the
 * choice could not be followed. The hero must be in the world before a companion with a name is
 * made, since the label is placed by his height.
 */
#include "BattleScene/CompanionSprite.h"

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/TrapSprite.h"
#include "Controlls/QualityLabel.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/QualityColors.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Rules/AttributeFormulas.h"
#include "Utility/LocalLanguage.h"
#include "engine/random.h"

CompanionSprite::CompanionSprite(BattleMapUnits& world, const UnitBaseConf& record)
    : AiUnitSprite(world, record, AiManager::getPartnerAIPolicy) {}

Label* CompanionSprite::addNameAboveHero(const std::string& text, int line) {
    constexpr float lineHeight = 28;
    const float missing = world.getHero()->getUnitSize().height - getUnitSize().height;
    Label* const label = addNameLabel(text);
    label->position.y += std::max(missing, 0.f) + f32(line) * lineHeight;
    return label;
}

bool CompanionSprite::runAIAction(const AiChoice& choice, Company company) {
    switch (choice.policy) {
    case AiPolicy::attack:
        return company.target && fight(*company.target);
    case AiPolicy::engage:
        return walkToward(company.target, choice.frames);
    case AiPolicy::dodge:
        return stepBeside(company.leader);
    case AiPolicy::toCentre:
        return walkFor(choice.frames, getScreenPosition().x <= Global::_screen_width / 2);
    default:
        return moveAbout(choice, company.leader);
    }
}

bool CompanionSprite::stepBeside(const BattleUnitSprite* leader) {
    if (!leader || !standFor(0)) return false;
    // It is put at the leader's x in one frame, without walking there, and only once standFor()
    // has agreed. The traps come after that, because they must judge the new place.
    position.x = leader->position.x;
    world.traps().moveClear(*this, !isFlipX());
    return true;
}

// The follower

PartnerSprite*
PartnerSprite::create(BattleMapUnits& world, const UnitBaseConf& record, int skillLevel, int quality) {
    return canBeShown(record, "PartnerSprite") ? new PartnerSprite(world, record, skillLevel, quality)
                                               : nullptr;
}

PartnerSprite::PartnerSprite(BattleMapUnits& world, const UnitBaseConf& record, int skillLevel, int quality)
    : CompanionSprite(world, record), skillLevel(u32(skillLevel)) {
    opening = Opening::randomBlow;
    flinches = false;
    if (record.unitType == UnitType::enemyPartner) return;

    const FollowerLabelColors colors = followerQualityColors(quality);
    Label* const label = addNameAboveHero(record.name, 1);
    label->color = colors.text;
    label->outline = {2, Rgba::of(colors.outline)};
    keepReadable(label);
}

// It keeps its pace when it runs off an edge.
void PartnerSprite::update() {
    if (action == RoleAction::jumpUp || action == RoleAction::inAir)
        motion.speed.x = isFlipX() ? -look.moveSpeed : look.moveSpeed;
    CompanionSprite::update();
}

bool PartnerSprite::fight(const BattleUnitSprite& enemy) {
    // A chance of 20 tries the skill on the draws 0 to 20 and strikes plainly on 21 to 99. Once
    // the skill is drawn there is no falling back to a plain blow: without a row, a blow in the
    // look or firm ground the answer is false.
    if (LIB_FORMULA::get_follower_skill_trigger_probability(skillLevel) < f32(Random::below(100)))
        return strike(&enemy);

    const PartnerConf_t* const row = GameData::getPartnerConf(conf.unitId);
    const SkillInfo_t* const skill = findSkill(1);
    if (!row || !skill || !canStartSkill()) return false;
    turnTo(enemy);
    // The level goes along in the code because a follower's skill damage is a plain blow scaled by
    // it.
    startSkill(*skill, {u32(row->skillID), skillLevel});
    return true;
}

// The friend

FriendSprite* FriendSprite::create(BattleMapUnits& world, UnitBaseConf record, const SkillCodes& skills) {
    constexpr u16 friendTree = 7;
    // `record` is a copy, so the caller's stays as it was. The new type makes the damage rules
    // count him as a hero.
    record.unitType = UnitType::friendHero;
    record.aiId = friendTree;
    return canBeShown(record, "FriendSprite") ? new FriendSprite(world, record, skills) : nullptr;
}

FriendSprite::FriendSprite(BattleMapUnits& world, const UnitBaseConf& record, const SkillCodes& skills)
    : CompanionSprite(world, record), skills(skills) {
    opening = Opening::allBlows;
    addNameAboveHero(LocalLanguage::getLocalString("str_battle_teammate"), 2);
}

bool FriendSprite::fight(const BattleUnitSprite& enemy) {
    // The draws 31 to 99 give a plain blow, 69 in 100; the other 31 try a skill.
    return Random::below(100) > 30 ? strike(&enemy) : aiSkillAttack(skills, &enemy);
}
