/*
 * Checks that units, thrown weapons, interface pictures, effects and particles are read from their
 * tables and shown as they should be. The loader tests write small tables with deliberate gaps
 * into the writable folder and see how much survives; the others use the game's own tables and
 * pictures. Where something moves, a Stage provides the scene and its clock is run forward by
 * hand, so pictures and positions can be checked at fixed moments.
 */
#include "GameHooks.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/ParticleResource.h"
#include "ResourcesManager/ResourcesManager.h"
#include "Utility/LocalLanguage.h"
#include "engine/action.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/pictures.h"
#include "tests/gamedata/TableFiles.h"
#include "tests/support/Stage.h"

using testing::ElementsAre;

namespace {

// Gives a unit all the attributes the loader wants, so a test can make one faulty by leaving them
// out. The negative height shows that the sign survives reading.
std::string unit(int id, const std::string& inside = {}) {
    return fmt::format(
        R"(<SPRITE ID="{}" resFile="u" headImage="h" bustImage="b" roleFile="r" contentSize="120,-30">{}</SPRITE>)",
        id,
        inside);
}

// Looks the frame up in the sheets loaded at this moment, so the sheet must still be there when
// this is called.
bool shows(const Sprite* sprite, const std::string& frame) {
    return sprite->getFrame() == Pictures::findInSheets(frame);
}

} // namespace

TEST(UnitResource, AFaultyAttackEndsItsListAndAFaultyUnitTheLoad) {
    const std::string blow = R"(<ATTACK_ACTION underAttackIdx="2" fallDown="1">
        <ANIMAT Action="Hit" frameStart="5" frameCount="3" frameTime="0.1"/>
        <ANIMAT Action="EffectOnEnemy" fileHead="blood" ptOffset="4,-5" frameStart="1" frameCount="2"/>
        <THROW throwMode="other" throwIdVec=")" +
                             numbered(60, "#,") + R"("/></ATTACK_ACTION>)";
    const std::string faulty = R"(<ATTACK_ACTION underAttackIdx="0" fallDown="0"><THROW/></ATTACK_ACTION>)";
    Files::setResourceFolder(Files::writableFolder()); // what lies there is the shipped game
    // Two standing animations show that the first one counts. The sound blow after the faulty one
    // and unit 3 after the bare unit 2 are there to be missed: a bad attack ends only its list, a
    // bad unit the whole load.
    writeTable("sprite_resource",
               unit(1,
                    R"(<ANIMAT ActionType="1" frameStart="1" frameCount="2"/>
                          <ANIMAT ActionType="1" frameStart="9" frameCount="9"/>
                          <ATTACK>)" +
                        blow + faulty + blow + R"(</ATTACK>
                          <SKILL><SKILL_ACTION ID="7" iconEmpty="e" iconFull="f">)" +
                        blow + "</SKILL_ACTION></SKILL>") +
                   R"(<SPRITE ID="2"/>)" + unit(3));
    UnitResource units;
    EXPECT_FALSE(units.loadUnitResouceFromFile());
    EXPECT_FALSE(units.getUnitResConf(3));

    // The load reported failure, but what was read before the faulty unit remains usable.
    const UnitResource_t* first = units.getUnitResConf(1);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->contentSize, (Size{120, -30}));
    EXPECT_EQ(first->animations.find(kAnimationStand)->frameStart, 1);
    // The same blow is used as an attack and inside a skill, so the flag can only come from where
    // it stands.
    EXPECT_TRUE(first->skills.find(7)->attacks.at(0).isSkill);

    ASSERT_EQ(first->attacks.size(), 1u);
    const AttackInfo_t& attack = first->attacks[0];
    EXPECT_FALSE(attack.isSkill);
    EXPECT_EQ(attack.selfActions.at(0).frameTime, 0.1f);
    EXPECT_EQ(attack.enemyEffects.at(0).offset, (Point{4, -5}));
    // An unknown mode falls back to throwing together, and of the 60 ids only the first 50 are
    // kept.
    EXPECT_EQ(attack.throwMode, AttackInfo_t::throwTogether);
    EXPECT_EQ(attack.throwIds.size(), 50u);
}

TEST(UnitResource, AHeroRunsThroughHisFramesAndMissingOnesAreReported) {
    Stage stage;
    LocalLanguage::loadLocalString();
    ResourcesManager::initResources();
    const UnitResource_t* hero = ResourcesManager::getUnitResConf(1);
    ASSERT_TRUE(hero);
    const AnimationInfo_t& run = *hero->animations.find(kAnimationRun);
    const auto frames = FrameAnimation::numbered(hero->resFile, run.frameStart, run.frameCount);

    // No sheet is loaded yet, so the animation comes back without frames and each missing one gets
    // a message box with its name. Loading the sheets earlier would leave nothing to report.
    EXPECT_TRUE(ResourcesManager::createAnimation(1, kAnimationRun)->frames.empty());
    ASSERT_EQ(Device::messageBoxes().size(), frames.size());
    EXPECT_EQ(Device::messageBoxes()[0].title, frames[0]);
    EXPECT_THAT(Device::messageBoxes()[0].text, testing::HasSubstr(frames[0]));

    for (const std::string& sheet : hero->sourceFiles) ASSERT_TRUE(Pictures::loadSheet(sheet));
    Sprite* figure = stage.scene->addChild(ResourcesManager::getUnitSprite(1));
    figure->runAction(ResourcesManager::createAnimate(1, kAnimationRun));
    // After 6 stage frames picture 3 is up and after 18 picture 10, so a picture lasts a little
    // under two stage frames.
    Stage::frames(6);
    EXPECT_TRUE(shows(figure, frames[3]));
    Stage::frames(12);
    EXPECT_TRUE(shows(figure, frames[10]));

    LogCapture log;
    EXPECT_FALSE(ResourcesManager::createAnimate(1, kAnimationType(77)));
    EXPECT_FALSE(ResourcesManager::createAnimate(987654, kAnimationRun));
    EXPECT_THAT(log.take(), ElementsAre("should right animation type!", "should right player type!"));
}

TEST(ThrowResource, AnIncompleteActionIsLeftEmptyAndAnIncompleteRecordEndsTheLoad) {
    Files::setResourceFolder(Files::writableFolder());
    // The first record's attack lacks its start frame and count, so just that part stays empty.
    // The second lacks attackCount, which every record needs, and the load fails there.
    writeTable("throw_resource_config", R"(
        <THROW_RESOURCE ID="1" attackCount="1" hitRecover="0.2" underAttackIndex="0">
            <MOVE_ACTION fileHead="arrow" startFrame="3" frameCount="4"/><ATTACK_ACTION fileHead="arrow"/>
        </THROW_RESOURCE>
        <THROW_RESOURCE ID="2" hitRecover="0.2" underAttackIndex="0"/>)");
    ThrowResource throws;
    EXPECT_FALSE(throws.initAllThrowResource());
    ASSERT_TRUE(throws.getConf(1));
    EXPECT_EQ(throws.getConf(1)->moveAction.value().frameStart, 3);
    EXPECT_FALSE(throws.getConf(1)->attackAction);
    EXPECT_FALSE(throws.getConf(2));
}

TEST(UIResources, ButtonsCountFromTheRightEdgeAndOnlyPicturesPlaceThemselves) {
    // The width has to be known before positions are worked out: 1136 - 100 gives the 1036
    // expected below.
    Global::_screen_width = 1136;
    UIResources resources;
    resources.initUIResources();
    EXPECT_EQ(resources.getUIResourceWithID(11005)->position, (Point{1036, 100}));
    EXPECT_EQ(resources.createUISpriteWithID(11007)->scaleX, 1);
    EXPECT_EQ(resources.createUISpriteWithID(10001)->position, (Point{480, 320}));
    EXPECT_FALSE(resources.createUISpriteWithID(12345));
}

TEST(EffectResource, EveryEffectHasAllItsFramesAndSomeKeepTheirOwnPace) {
    LogCapture log;
    // Missing frames would be reported in the log, so it has to be empty after all 46. 0 and 47
    // are the first ids outside the range.
    for (unsigned id = 1; id <= 46; ++id) EXPECT_TRUE(EffectResource::spriteWithEffect({.id = id})) << id;
    EXPECT_TRUE(EffectResource::spriteWithSwordEffect(1));
    EXPECT_TRUE(EffectResource::spriteWithSwordupEffect());
    EXPECT_THAT(log.take(), testing::IsEmpty());

    EXPECT_FALSE(EffectResource::spriteWithEffect({.id = 0}));
    EXPECT_FALSE(EffectResource::spriteWithEffect(47, 1.f));
    // Frames times pace over 35 per second: effect 1 has 33 frames and takes the 3 asked for,
    // about 2.83 seconds. Effect 15 ignores it and keeps its own 2, about 0.46 seconds.
    EXPECT_NEAR(EffectResource::createForAnimate(1, 3)->duration, 33 * 3 / 35.0, 1e-4);
    EXPECT_NEAR(EffectResource::createForAnimate(15, 3)->duration, 8 * 2 / 35.0, 1e-4);
}

TEST(EffectResource, AFinishedEffectDropsItsSheetWhileAnotherPlaysOn) {
    Stage stage;
    // Both sprites share the sheet of effect 31. Weak references turn empty once a sprite is gone,
    // without keeping it alive.
    const Weak<Sprite> once = stage.scene->addChild(EffectResource::spriteWithEffect({.id = 31}));
    const Weak<Sprite> timed = stage.scene->addChild(EffectResource::spriteWithEffect(31, 2.f));
    Stage::seconds(0.5);
    EXPECT_FALSE(once);
    // The first sprite took the sheet with it, so the second can go on only with the frames it
    // holds itself.
    EXPECT_FALSE(Pictures::findInSheets("effect_31_01.png"));

    const Ref<SpriteFrame> before = timed->getFrame();
    Stage::frames(4);
    EXPECT_NE(timed->getFrame(), before);
    Stage::seconds(1.5);
    EXPECT_FALSE(timed);
}

TEST(EffectResource, QueuedEffectsAppearASecondApartAndNotInTheNextScene) {
    Stage stage;
    Node* const overlay = stage.scene->addChild(Node::create());
    Node* const hero = stage.scene->addChild(Node::create());
    gameHooks().topOverlay = [overlay] { return overlay; };
    gameHooks().townHero = [hero] { return hero; };

    EffectResource* const effects = EffectResource::sharedInstance();
    effects->updateEffectInQueue(stage.scene);
    // 99 is no effect and must not use up a turn: 4, 27 and 5 come in the first, second and third
    // second. If 99 took one, 5 would come a second later.
    for (const unsigned id : {4, 27, 99, 5, 3}) effects->showEffectInQueue(id, false);

    Stage::seconds(0.9);
    EXPECT_TRUE(overlay->getChildByTag(4));
    EXPECT_FALSE(hero->getChildByTag(27));
    Stage::seconds(1);
    EXPECT_TRUE(hero->getChildByTag(27));
    EXPECT_FALSE(overlay->getChildByTag(5));
    Stage::seconds(1);
    EXPECT_TRUE(overlay->getChildByTag(5));

    // Effect 3 is still waiting when the scene changes, and is dropped rather than shown late. The
    // first stage stays in scope, so overlay can still be asked.
    Stage next;
    effects->updateEffectInQueue(next.scene);
    Stage::seconds(2);
    EXPECT_FALSE(overlay->getChildByTag(3));
}

TEST(ParticleResource, TheFireRunsRoundItsRectangleWithTheFlamesTrailing) {
    Stage stage;
    const ParticleSystem* fire = ParticleResource::createFireEffect(stage.scene, {10, 10, 140, 50}, 0.5f);
    // With 0.5 seconds for a long side and 0.25 for a short one a lap takes 1.5. From the corner
    // (10, 10), 0.5 + 0.25 + 0.25 leads to the middle of the side at y 60, where the fire runs
    // left and the flames point right.
    Stage::seconds(1);
    EXPECT_NEAR((fire->position - Point{80, 60}).length(), 0, 0.1);
    EXPECT_EQ(fire->recipe.angle.value, 0);
    // 1.75 seconds are one lap and a quarter second, the middle of the side at y 10. The fire runs
    // right there, so the angle has turned to 180.
    Stage::seconds(0.75);
    EXPECT_NEAR((fire->position - Point{80, 10}).length(), 0, 0.1);
    EXPECT_EQ(fire->recipe.angle.value, 180);
}
