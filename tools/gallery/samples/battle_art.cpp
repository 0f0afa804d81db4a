// What a fight is made of, side by side: every blow at the moment that it hits, and every battlefield.

#include "BattleScene/BattleMap.h"
#include "Controlls/Placement.h"
#include "Global.h"
#include "ResourcesManager/BattleSceneConf.h"
#include "ResourcesManager/FrameAnimation.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ResourcesManager.h"
#include "ResourcesManager/ThrowAttackConfig.h"
#include "ResourcesManager/ThrowResource.h"
#include "ResourcesManager/UnitResource.h"
#include "engine/pictures.h"
#include "engine/sprite.h"
#include "tools/gallery/SampleStage.h"

#include <ranges>

// Makes still pictures of fighters in the middle of a blow, and of battlefields with two figures
// on them. The sheets of a unit are loaded here before stillOf runs, because its sprites are made
// from single frames of those sheets. A still is one node holding the body, the blow's trail and
// what it throws; showStills lays such nodes out in a grid, while showField stands one on a
// BattleMap. The samples below merely choose the ids. An id must have a configuration, for the
// result of the lookup is dereferenced at once.
static const UnitResource_t& loadedLook(u32 id) {
    const UnitResource_t& unit = *ResourcesManager::getUnitResConf(id);
    for (const std::string& sheet : unit.sourceFiles) Pictures::loadSheet(sheet);
    for (const SkillInfo_t& skill : unit.skills | std::views::values)
        for (const std::string& sheet : skill.sourceFiles) Pictures::loadSheet(sheet);
    Pictures::loadSheet("action/explode.plist");
    return unit;
}

// Asks for a run of one frame, beginning at the number, and takes its front, so that how frames
// are named stays the business of FrameAnimation.
static Sprite* numberedFrame(const std::string& prefix, int number) {
    return Sprite::create(FrameAnimation::numbered(prefix, number, 1).front());
}

// About the middle of the body, with the blow's trail and what it throws.
static Node* stillOf(const UnitResource_t& unit, const AttackInfo_t& blow) {
    Node* const still = Node::create();
    // The second of the blow's own actions is taken for the hit. A blow with fewer than two makes
    // at() throw.
    const AnimationInfo_t& hit = blow.selfActions.at(1);
    // Frame 4 counted from 0, or the last one if the action is shorter: 8 frames give 4, 3 frames
    // give 2. The trail below adds the same moment to its own start, which keeps it in step with
    // the body.
    const int moment = std::min(hit.frameCount - 1, 4);
    place(still, numberedFrame(unit.resFile, hit.frameStart + moment), {});

    // The last effect is the one shown, so the list must not be empty.
    const AttackEffectInfo_t& trail = blow.attackEffects.back();
    place(still, numberedFrame(trail.fileHead, trail.frameStart + moment), {})
        ->setScale(trail.isScale ? 2 : 1);

    // A blow may throw nothing. If it throws several things, the first one stands for them.
    if (!blow.throwIds.empty()) {
        const ThrowAttackConfig_t& flight = *GameData::getThrowAttackConf(blow.throwIds.front());
        const AttackEffectInfo_t& look = *ResourcesManager::getThrowConf(flight.resID)->moveAction;
        // With the speed type, motion is read as a step in x and y and taken 12 times: a motion of
        // {10, 0} puts the thing 120 to the side of throwStart. Other types stay at throwStart,
        // for their motion is not read as a step here.
        const Point flown = flight.throwType == ThrowAttackConfig_t::speed
                                ? Point{flight.motion[0], flight.motion[1]} * 12
                                : Point{};
        place(still, numberedFrame(look.fileHead, look.frameStart), flight.throwStart + flown);
    }
    // Scaling the parent takes body, trail and thrown thing together, with the distances between
    // them.
    still->setScale(unit.scale);
    return still;
}

// On snow and at dusk by turns, for they must be seen on both.
static void showStills(SampleStage& stage, const std::vector<Node*>& stills, int columns, float scale) {
    // Rounded up, so that a last row that is not full still counts: 7 stills in 3 columns give (7
    // + 2) / 3 = 3 rows.
    const int rows = (int(stills.size()) + columns - 1) / columns;
    const Size cell{Global::_screen_width / columns, Global::_screen_height / rows};
    // Runs over the cells and not over the stills, so that the ground is also drawn where the last
    // row has nothing left to show.
    for (int i = 0; i < columns * rows; ++i) {
        const int column = i % columns, row = i / columns;
        const Rgba ground = (column + row) % 2 ? Rgba{112, 86, 110, 255} : Rgba{236, 236, 232, 255};
        // Clipped to its cell, or a long trail would reach into the neighbour's.
        Node* const field = stage.show(ClippingNode::create(cell));
        field->anchor = {};
        // Row 0 belongs at the top while y grows upwards: of 3 rows, row 0 stands 2 cells up and
        // row 2 at 0.
        field->position = {column * cell.width, (rows - 1 - row) * cell.height};
        field->addChild(ColorLayer::create(ground, cell));
        if (std::size_t(i) >= stills.size()) continue;

        // The zoom gets a node of its own, because the still already carries the unit's scale and
        // setting another on it would replace that.
        Node* const lens = place(field, Node::create(), {cell.width * 0.42f, cell.height * 0.4f});
        lens->setScale(scale);
        lens->addChild(stills[i]);
    }
    stage.settlingTime = 0;
}

// The job is also the unit's id and the thousands of its skill numbers. For job 2 this shows the
// plain blows, then the first blow of 2001, 2002 and 2003, then the whole series of 2004. The hero
// must have these four skills, for what find returns is used unchecked.
static void showHero(SampleStage& stage, int job) {
    const UnitResource_t& hero = loadedLook(job);
    std::vector<Node*> stills;
    for (const AttackInfo_t& blow : hero.attacks) stills.push_back(stillOf(hero, blow));
    for (int number = 1; number <= 3; ++number)
        stills.push_back(stillOf(hero, hero.skills.find(job * 1000 + number)->attacks.front()));
    for (const AttackInfo_t& blow : hero.skills.find(job * 1000 + 4)->attacks)
        stills.push_back(stillOf(hero, blow));
    showStills(stage, stills, 3, 0.62f);
}

SAMPLE(BlowsOfFan) { showHero(stage, 1); }
SAMPLE(BlowsOfBlade) { showHero(stage, 2); }
SAMPLE(BlowsOfSpear) { showHero(stage, 3); }

// Their plain blow, or one of their skills.
static void showFighters(SampleStage& stage, std::initializer_list<u32> ids, u32 skill = 0) {
    std::vector<Node*> stills;
    for (const u32 id : ids) {
        const UnitResource_t& unit = loadedLook(id);
        // Skill 0 stands for the plain blow. Another number is looked up in each unit of the list,
        // so a unit without that skill must not be listed.
        stills.push_back(stillOf(unit, (skill ? unit.skills.find(skill)->attacks : unit.attacks).front()));
    }
    showStills(stage, stills, 4, skill ? 0.48f : 0.7f);
}

SAMPLE(BlowsOfFoes) { showFighters(stage, {31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 44, 45}); }
SAMPLE(BlowsOfBosses) {
    showFighters(stage, {131, 132, 133, 134, 135, 136, 137, 138, 139, 140, 144, 3000}, 1);
}
// Eight ids in four columns make two rows, so the cells are taller than those of the twelve above.
SAMPLE(BlowsOfBossesCharging) { showFighters(stage, {131, 132, 133, 134, 138, 139, 144, 3000}, 2); }
SAMPLE(BlowsOfFollowers) {
    showFighters(stage, {2001, 2002, 2003, 2004, 2005, 2006, 2015, 2016, 2018, 2022, 2026, 2028});
}

// The middle of its first stage, with somebody on it for scale.
static void showField(SampleStage& stage, u32 sceneId) {
    const SceneConf_t& scene = *GameData::getSceneConf(sceneId);
    for (const std::string& sheet : scene.sources) Pictures::loadSheet("BattleScene/" + sheet);
    Pictures::loadSheet("action/AttackFlash.plist");

    Node* const world = stage.show(Node::create());
    // The map object ends with this call, but the stage keeps the world that it was built on.
    BattleMap map(*world, scene);
    // A land 1600 wide is shown around 800, its half; one of 2000 or more is shown around 800 as
    // well, near its beginning.
    const float middle = scene.landLayer.width < 2000 ? scene.landLayer.width / 2 : 800;
    // Moves the world so that this middle falls on the middle of the screen: on one 960 wide, 480
    // - 800 = -320.
    world->position.x = Global::_screen_width / 2 - middle;
    if (!scene.Marquee) map.resetBackGroud();

    const UnitResource_t &hero = loadedLook(2), &foe = loadedLook(31);
    // The hero's order of 9 against the rival's 5 draws his blow over the rival where the two
    // meet.
    world->addChild(stillOf(hero, hero.attacks.front()), 9)->position = {middle - 120, 235};
    Sprite* const rival = world->addChild(Sprite::create(foe.roleFile), 5);
    rival->position = {middle + 120, 232};
    rival->flipX = true;
    stage.settlingTime = 0.1;
}

SAMPLE(FieldOfSnow) { showField(stage, 101); }
SAMPLE(FieldByTheRiver) { showField(stage, 201); }
SAMPLE(FieldInTheCanyon) { showField(stage, 301); }
SAMPLE(FieldInTheCity) { showField(stage, 401); }
SAMPLE(FieldOnThePeak) { showField(stage, 501); }
SAMPLE(FieldInTheTower) { showField(stage, 601); }
SAMPLE(FieldInTheTemple) { showField(stage, 701); }
SAMPLE(FieldOfDuels) { showField(stage, 801); }
SAMPLE(FieldOnTheBarge) { showField(stage, 901); }
SAMPLE(FieldOfTheBurningSchool) { showField(stage, 1001); }
