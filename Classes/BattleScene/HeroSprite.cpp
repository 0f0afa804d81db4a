/*
 * Keeps the hero's rage, his cooldowns, his count of hits in a row, and his auto-fight. A tick
 * each second runs the cooldowns down and gives rage now and then, while the hooks called from the
 * phases of a blow add rage and hits as they happen. Skills by slot go through readySkill() and
 * skillAttack() in auto-fight too, so the price and the wait are the same. The combo skill has a
 * cooldown and an entry of its own.
 */
#include "BattleScene/HeroSprite.h"

#include "BattleScene/BattleCacheManager.h"
#include "BattleScene/BattleCamera.h"
#include "BattleScene/BattleMapUnits.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/SkillConf.h"
#include "Utility/Saturating.h"
#include "engine/random.h"
#include "engine/timers.h"

#include <cmath>

HeroSprite* HeroSprite::create(BattleMapUnits& world,
                               UnitBaseConf record,
                               const SkillCodes& skills,
                               SkillCode comboSkill) {
    constexpr u16 autoFightTree = 45;
    record.unitType = UnitType::hero;
    record.aiId = autoFightTree;
    return canBeShown(record, "HeroSprite") ? new HeroSprite(world, record, skills, comboSkill) : nullptr;
}

HeroSprite::HeroSprite(BattleMapUnits& world,
                       const UnitBaseConf& record,
                       const SkillCodes& skills,
                       SkillCode combo)
    : AiUnitSprite(world, record, AiManager::getHeroAIPolicy), skills(skills), comboSkill(combo),
      nameLabel(addNameLabel(record.name)) {
    mostHitsInTheAir = 9;
    schedule(this, &HeroSprite::heroUpdate, every(1));
}

void HeroSprite::update() {
    AiUnitSprite::update();
    nameLabel->visible = !isInComboSkill();
}

void HeroSprite::heroUpdate() {
    for (int& cooldown : cooldowns) cooldown = std::max(cooldown - 1, 0);

    const SkillLevelBase_t* const row = comboSkill.row();
    // Judged before the countdown, so readiness shows one tick after the cooldown reaches 0: from
    // 1, this tick still reports not ready, and the next one ready if the rage is there.
    const bool comboReady = comboCooldown == 0 && row && getMp() >= i64(row->costEnergy);
    comboCooldown = std::max(comboCooldown - 1, 0);
    if (BattleWorldDelegate* const layer = world.getDelegate()) layer->showComboSkill(comboReady);

    // The count goes on while he is dead, so after ten seconds or more on the ground he gets his 5
    // rage on the first tick after he rises.
    if (++secondsSinceRage >= 10 && isAlive()) {
        secondsSinceRage = 0;
        addMp(5);
    }
}

// Life and rage

void HeroSprite::addHp(i64 change) {
    AiUnitSprite::addHp(change);
    if (aiEnabled && getHpShare() < 0.25 && world.mission.ID != MissionId::temple) post("AI_EAT_MED_NOTE");
}

void HeroSprite::reset() {
    setAndOpenAngry(1.5f);
    AiUnitSprite::reset();
}

void HeroSprite::addMp(f32 change) {
    if (mp == maxMp && change > 0) return;
    mp = std::clamp(mp + change, 0.0f, maxMp);
    post("MP_CHANGE_NOTE");
}

void HeroSprite::addFightPoint(int reviveCount, bool first) {
    const auto strengthAfter = [](int revives) { return 1 + 0.05 * revives; };
    if (reviveCount == 0) return;
    // The attributes already hold the raise of earlier revives, so only the step is applied: for
    // the second one 1.10 / 1.05, about 1.048. With `first` they are taken as bare, and three
    // revives count at once as 1.15. His present life is not touched, only the most he can have.
    const double factor = strengthAfter(reviveCount) / strengthAfter(first ? 0 : reviveCount - 1);

    conf.maxHP = truncated<u64>(double(conf.maxHP) * factor);
    for (f32* attribute : {&conf.outAttack,
                           &conf.outDef,
                           &conf.inAttack,
                           &conf.inDef,
                           &conf.crit,
                           &conf.toughness,
                           &conf.recoverHP,
                           &conf.reduceHurt,
                           &conf.addHurt})
        *attribute *= f32(factor);
}

// Plain blows

void HeroSprite::resetStandby() {
    AiUnitSprite::resetStandby();
    if (attackHeld) attackBegin();
}

void HeroSprite::addcombo() {
    // The held button carries a chain on from here; resetStandby() starts a new one once he has
    // come to rest.
    if (attackHeld && action == RoleAction::attackEnd && isOnGround()) addCombo(look.attacks);
}

void HeroSprite::statueAttackValid() {
    if (action == RoleAction::airAttackHit && getCurrentAttack()->sharkType == 0) world.camera().mapShark();
    if (action == RoleAction::skillHit) world.camera().pulseAround(getScreenPosition().x);
}

void HeroSprite::attackValidRole() {
    SetComboInfo();
    // Only a plain blow on the ground brings rage; skills and air blows just count as hits.
    if (action == RoleAction::attackHit) addMp(2);
}

void HeroSprite::unAttackValidRole() { addMp(4); }

void HeroSprite::SetComboInfo() {
    constexpr i64 longestPause = 3000;
    const i64 now = std::llround(world.getSeconds() * 1000);
    // exchange() stores this hit's time and yields the last one's. Hits at 1000, 3500 and 6400
    // make a combo of 3; the next at 9500 comes after 3100, so the count drops to 0 and this hit
    // makes it 1.
    if (now - std::exchange(comboTime, now) > longestPause) combo = 0;
    maxCombo = std::max(maxCombo, ++combo);
}

// Skills

const SkillInfo_t* HeroSprite::readySkill(int slot) const {
    // The cast turns a negative slot into a huge one, so the one comparison rejects both ends.
    if (std::size_t(slot) >= skills.size() || cooldowns[slot] > 0 || !canStartSkill()) return nullptr;
    const SkillCode code = skills[slot];
    const SkillLevelBase_t* const row = code.row();
    return row && getMp() >= i64(row->costEnergy) ? findSkill(code.id()) : nullptr;
}

bool HeroSprite::skillAttack(int slot) {
    const SkillInfo_t* const skill = readySkill(slot);
    if (!skill) return false;

    const SkillCode code = skills[slot];
    // The row is known to exist and the rage to suffice, since readySkill() has checked both;
    // nothing is paid for a skill that cannot start.
    cooldowns[slot] = int(code.row()->cdTime);
    post("AI_SKILL_NOTE", slot);
    addMp(-f32(code.row()->costEnergy));
    startSkill(*skill, code);
    return true;
}

bool HeroSprite::comboSkillAttck() {
    const SkillLevelBase_t* const row = comboSkill.row();
    const SkillInfo_t* const skill = findSkill(BattleCacheManager::comboSkillOf(int(look.id)));
    if (!row || !skill || comboCooldown > 0 || !canStartSkill()) return false;

    comboCooldown = 30;
    addMp(-f32(row->costEnergy));
    post("COMBO_SKILL_USE_NOTE", comboSkill.number());
    setAndOpenAngry(4.3f);
    // Must be set before startSkill(), because it marks the next wind-up as the combo skill's.
    cutInPending = true;
    startSkill(*skill, comboSkill);
    world.beginComboSkill();
    return true;
}

// Auto-fight

void HeroSprite::setAutoFight(bool on) {
    if (std::exchange(aiEnabled, on) == on) return;
    if (on) resetAttackSkill();
    else if (action == RoleAction::run) stopRunning();
}

bool HeroSprite::runAIAction(const AiChoice& choice, Company company) {
    switch (choice.policy) {
    case AiPolicy::stand:
        return standFor(choice.frames);
    case AiPolicy::engage:
        return walkToward(company.target, choice.frames);
    case AiPolicy::onward:
        return walkFor(choice.frames, true);
    case AiPolicy::attack:
        if (!company.target) return false;
        // Four draws in five try a skill first. If that fails, or on the fifth draw, he goes for a
        // plain chain.
        return (Random::below(5) > 0 && aiSkillAttack(*company.target)) || aiAttackBegin(*company.target);
    default:
        return false;
    }
}

// He picks among the rested ones, and only then finds out whether he can pay.
bool HeroSprite::aiSkillAttack(const BattleUnitSprite& target) {
    std::vector<int> rested;
    for (int slot = 0; slot < std::ssize(skills); ++slot)
        if (skills[slot] && cooldowns[slot] == 0) rested.push_back(slot);
    if (rested.empty()) return false;

    const int slot = rested[Random::below(int(rested.size()))];
    // Asked before turning, so that he does not swing round for a skill he cannot use.
    if (!readySkill(slot)) return false;
    turnTo(target);
    return skillAttack(slot);
}

bool HeroSprite::aiAttackBegin(const BattleUnitSprite& target) {
    if (!canChangeTo(RoleAction::attackBegin)) return false;
    turnTo(target);
    // Auto-fight names its own opening, as the member `opening` stays at firstBlow for the
    // player's presses.
    attackBegin(Opening::allBlows);
    return true;
}
