// The windows in which the hero grows: his role and bag, skills, meridians, star stones and martial arts.

#include "Network/Messages/Cultivation.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/Star/StarStoneTips.h"
#include "Community/SubLayerManager.h"
#include "Community/UniqueKungFu/UniqueKungFuTip.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Bag.h"
#include "Network/Messages/StarStone.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "engine/control.h"
#include "engine/notifications.h"
#include "tools/gallery/SampleStage.h"

namespace {

// The sample hero, with something to show in each of them.
void cultivateHero(SampleStage& stage) {
    UserData& user = *UserData::sharedInstance();
    HeroData& hero = *user.hero;
    // The separator sets off the last three digits of one number: 2001'036 is 2001036. Its first
    // part, 2001, returns in the star stones and books below.
    hero.skills = {2100'004, 2001'036, 2002'021, 2003'012};
    hero.passiveLevels = {9, 4};
    hero.setNerveLevel(75);
    // Keys 1 and 2 are taken by these stones, and the loose ones in the getStars reply go on from
    // 3. The third value names the skill here and is 0 there.
    hero.starStones = {{{1, 110022, 2001, 6}, {2, 110011, 2002, 4}}};
    hero.books = {{1, {2001, 70007}}, {2, {2002, 70020}}, {4, {2004, 70016}}};
    user.setBagUniqueKungFu({{30, 70001}, {31, 70013}, {32, 70009}, {33, 70005}, {34, 70030}});
    user.setStarStoneExp(5400);
    user.ex->lastMainTask = 30;

    // The answers must be in place before a window opens, because it may ask at once.
    stage.answer(Cmd::countItems, {{{100100, 85}, {100101, 312}, {102000, 14}}});
    stage.answer(Cmd::getStars,
                 {.astrologer = 2,
                  .shards = 12,
                  .stones = {{3, 110001, 0, 1},
                             {4, 110098, 0, 1},
                             {5, 110014, 0, 2},
                             {6, 110099, 0, 1},
                             {7, 110037, 0, 1},
                             {8, 110025, 0, 1}}});
}

// Opens the window by its menu tag through SubLayerManager, not with stage.show. The short step
// draws frames in which replies can arrive, so that a button is there before a sample presses it.
Node* openCultivated(SampleStage& stage, kUIMenuTag tag) {
    cultivateHero(stage);
    Node* const panel = SubLayerManager::getInstance()->showSubLayerByTag(tag, ShowSubLayerType::fresh);
    stage.step(0.1);
    return panel;
}

// The first shown button of that name. Answers whether there is one.
bool pressNamed(Node* branch, const std::string& name) {
    // A hidden node rules out everything below it, so a button on a closed page is not pressed.
    if (!branch->visible) return false;
    if (auto* button = dynamic_cast<Control*>(branch); button && button->name == name)
        return button->tap(), true;
    // Goes depth first and stops at the first hit, so at most one button is tapped.
    return std::ranges::any_of(branch->getChildren(), [&](Node* child) { return pressNamed(child, name); });
}

// Searches the whole scene for each name and waits a moment after each press, since the next
// button may appear only through the one before. A name that is not found is skipped.
void press(SampleStage& stage, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        pressNamed(stage.scene, name);
        stage.step(0.1);
    }
}

void showStoneInBag(u32 itemId, u32 level) {
    StarStoneConvertTips* const tip = StarStoneConvertTips::create();
    // A stone in the bag has 0 as its third value, where showWornStone gives 2001.
    tip->setStone({1, itemId, 0, level}, {StarSeat::found, 2003}, nullptr);
    showTip(tip);
}

void showWornStone(u32 level) {
    StarStoneUpgradeTips* const tip = StarStoneUpgradeTips::create();
    tip->setStone({1, 110022, 2001, level}, false);
    showTip(tip);
}

} // namespace

// The role window

SAMPLE(CCBRoleLayer) { openCultivated(stage, MenuTag::role); }

SAMPLE(RoleBag) {
    // Done before the window opens. cultivateHero leaves equipment alone, so the item stays off.
    UserData::sharedInstance()->hero->removeEquipItem(6);
    openCultivated(stage, MenuTag::bag);
}

SAMPLE(RoleBagEquipment) {
    if (auto* window = dynamic_cast<RoutedPanel*>(openCultivated(stage, MenuTag::bag)))
        window->setShowParameter(-1, 1, 2);
}

SAMPLE(RoleBagExpansion) {
    openCultivated(stage, MenuTag::bag);
    press(stage, {"BtnAddBag"});
}

SAMPLE(RoleTraining) {
    openCultivated(stage, MenuTag::role);
    press(stage, {"btnTrain"});
}

SAMPLE(RoleTrainingResult) {
    // A mixed result, two gains and a loss. The reply has to be ready before the second press
    // below asks for it.
    stage.answer(Cmd::train, {.out_attack = 3, .in_attack = -2, .in_defence = 1});
    openCultivated(stage, MenuTag::role);
    // The names differ in their first letter: "btnTrain" is pressed first, and "BtnTrain" after
    // the wait.
    press(stage, {"btnTrain", "BtnTrain"});
}

// Skills

SAMPLE(CCBSkillLayer) { openCultivated(stage, MenuTag::skills); }

SAMPLE(SkillUltimate) {
    openCultivated(stage, MenuTag::skills);
    press(stage, {"BtnSuper"});
}

SAMPLE(SkillPassive) {
    if (auto* window = dynamic_cast<RoutedPanel*>(openCultivated(stage, MenuTag::skills)))
        window->onSelectTab(2);
}

// Meridians

SAMPLE(CCBNerveDetailNew) { openCultivated(stage, MenuTag::meridians); }

SAMPLE(NerveResting) {
    openCultivated(stage, MenuTag::meridians);
    // Posted after the window is open, so that it is there to hear the note. The longer step below
    // gives the page turned by "BtnLeft" time to come in before "Slot3" is looked for.
    post("GET_NERVE_UNGRADE_CD_SUCC_NOTE", std::vector{1, 1830});
    press(stage, {"BtnLeft"});
    stage.step(0.6);
    press(stage, {"Slot3"});
}

// Star stones

SAMPLE(CCBStarTitle) { openCultivated(stage, MenuTag::starStones); }

SAMPLE(StarSeats) {
    openCultivated(stage, MenuTag::starStones);
    press(stage, {"BtnEquip"});
}

SAMPLE(StarReplacing) {
    openCultivated(stage, MenuTag::starStones);
    press(stage, {"BtnEquip"});
    // The 3 is the key of the first loose stone in the getStars reply of cultivateHero.
    post("REPLACE_STAR_STONE_NOTE", 3);
}

SAMPLE(CCBStarStoneConvertTips) { showStoneInBag(110014, 3); }
SAMPLE(CCBStarStoneConvertTips1) { showStoneInBag(110098, 1); }
SAMPLE(CCBStarStoneUpgradeTips) { showWornStone(6); }
SAMPLE(CCBStarStoneUpgradeTips1) { showWornStone(24); }

// Martial arts

SAMPLE(CCBUniqueKungFuMainLayer) { openCultivated(stage, MenuTag::uniqueKungFu); }

SAMPLE(KungFuSale) {
    openCultivated(stage, MenuTag::uniqueKungFu);
    press(stage, {"BtnSoldAll"});
}

SAMPLE(KungFuLibrary) {
    stage.answer(Cmd::getEventCount,
                 {.event_id = DailyEvent::bookCollection, .value = 0b101010111, .value_b = 0b110});
    openCultivated(stage, MenuTag::uniqueKungFu);
    press(stage, {"BtnLibrary"});
}

SAMPLE(KungFuComposed) {
    stage.answer(Cmd::swap, {.recipe_id = 7101, .gains = {{41, 70001, 1}}});
    // Set ahead of the window. cultivateHero does not touch this bag, so the 25 pieces are still
    // there when it opens.
    UserData::sharedInstance()->setBagStuff({{40, 21105, 25}});
    openCultivated(stage, MenuTag::uniqueKungFu);
    press(stage, {"BtnLibrary", "BtnCompose"});
    // present reads the time after the sample has run, so it can be changed as late as here.
    stage.settlingTime = 2.5;
}

SAMPLE(UniqueKungFuTip) {
    // No window is opened here; the tip stands alone over the cultivated hero.
    cultivateHero(stage);
    UniqueKungFuTipShow(nullptr, {31, 70026}, UniqueKungFuTip::inBag);
}

SAMPLE(KungFuDecomposeQuestion) { UniqueKungFuDeal({31, 70013}, dealDecompose); }
