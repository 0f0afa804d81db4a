// What lies over a fight, on the real thing.

#include "BattleScene/BattleLayer.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/SportLayer.h"
#include "Network/Messages/Battle.h"
#include "UserData.h"
#include "UserDataEx.h"
#include "engine/settings.h"
#include "tools/gallery/SampleStage.h"

// Plays real battle layers up to a moment at which the hud has something to show. The skills are
// written to the shared user data before a layer is made, then loaded steps the layer until it has
// a hero, because what follows reaches through the hero or the hud. After that a sample fights on,
// presses a button or changes health, and settlingTime says how long to let it run. The rival made
// here serves both as a companion and as the opponent in a duel.
static Fighter sampleRival() {
    return {.unit = {.unitId = 1,
                     .name = said("Amber Shu"),
                     .level = 38,
                     .maxHP = 9000,
                     .outAttack = 900,
                     .resourceId = 1},
            .skills = {1001001},
            .followers = {{1, 60005, 900, followerFights, 1}}};
}

// Writes to the user shared by the samples, so it sets the skills afresh for each battle. With
// false the stored number is 2003, which lies behind the last skill, 2004001; the sample of the
// new skill depends on that.
static void learnSkills(bool toldOfThem) {
    UserData& user = *UserData::sharedInstance();
    user.hero->skills = {2100001, 2001005, 2002005, 2003003, 2004001};
    user.medicineCount = 3;
    Settings::setInt(user.settingsKey("skill"), toldOfThem ? 2004 : 2003);
}

// Waits for the hero for at most 600 frames, ten seconds at 1/60. The battle is returned even if
// none has come by then. A template, since it serves both BattleLayer and SportLayer.
template <class Battle> static Battle* loaded(Battle* battle) {
    for (int frames = 0; frames < 600 && !battle->getHero(); ++frames) SampleStage::step(1.0 / 60);
    return battle;
}

static BattleLayer* showMission(SampleStage& stage, u32 missionId, const BattleOptions& options = {}) {
    BattleLayer* const battle = stage.show(BattleLayer::create(missionId));
    battle->setConfig({}, options);
    return loaded(battle);
}

// Goes through the button and not straight to the hero, so that the button's own handling runs
// too.
static void switchToAutoFight(BattleLayerBase* battle) { battle->getHud()->getAutoFightButton()->touchEnd(); }

SAMPLE(BattleHudWithBoss) {
    learnSkills(true);
    BattleLayer* const battle = showMission(stage, 305, {.companion = sampleRival()});
    battle->getHero()->setAutoFight(true);

    const BattleMapUnits& world = *battle->getWorld();
    // Ends with the first harm done to the boss, or after 1500 tenths, which is 150 seconds.
    for (int tenths = 0; tenths < 1500 && world.getBossHurHp() == 0; ++tenths) {
        // Set anew before each tenth so that he outlasts the way to the boss: with a maximum of
        // 9000 he is put back to 6000.
        battle->getHero()->setHp(battle->getHero()->getMaxHp() * 2 / 3);
        stage.step(0.1);
    }
    stage.settlingTime = 0.4;
}

SAMPLE(BattleHudNewSkill) {
    constexpr int wolfHunt = 701;
    UserDataEx& ex = *UserData::sharedInstance()->ex;
    // The key repeats the task's own id, and curTask below has to name the same one.
    ex.tasks = {{wolfHunt, {wolfHunt, 2, taskAccepted, 5, 8}}};
    ex.curTask = wolfHunt;
    learnSkills(false);
    showMission(stage, 101);
}

SAMPLE(BattleHudInDanger) {
    learnSkills(true);
    BattleLayer* const battle = showMission(stage, MissionId::worldBoss, {.type = BattleType::worldBoss});
    stage.step(51);
    // Of a maximum of 6000 this takes 5000, so that a sixth is left if he was unhurt.
    battle->getHero()->addHp(-battle->getHero()->getMaxHp() * 5 / 6);
    stage.settlingTime = 0.7;
}

SAMPLE(BattleHudAutoFight) {
    learnSkills(true);
    switchToAutoFight(showMission(stage, MissionId::temple, {.type = BattleType::temple, .wave = 40}));
    stage.settlingTime = 5;
}

SAMPLE(BattleHudDuel) {
    learnSkills(true);
    SportLayer* const duel = stage.show(SportLayer::create());
    duel->loadLayer(BattleType::arena, sampleRival());
    loaded(duel);
    stage.settlingTime = 2.25;
}

SAMPLE(BattleHudComboSkill) {
    learnSkills(true);
    BattleUILayer* const hud = showMission(stage, 201)->getHud();
    hud->addFullScreenSkill(2100005);
    // Shows the hidden children as well, and comes after addFullScreenSkill so that whatever that
    // put into the hud is included.
    for (Node* pad : hud->getChildren()) pad->visible = true;
    hud->ShowComboSkill(true);
    stage.settlingTime = 0.5;
}

SAMPLE(BattleDeveloperPanel) {
    learnSkills(true);
    showMission(stage, 401)->onShowAttackRect();
}

SAMPLE(ResultBar) {
    learnSkills(true);
    // Calls what the victory panel's delegate is told on closing, so no fight need be won first.
    static_cast<CCBPanelVictoryDelegate*>(showMission(stage, 501))->onPanelVictoryClose();
}
