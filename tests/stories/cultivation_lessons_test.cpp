// A newcomer follows the tutorial's hand through the windows in which his hero grows.

#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

// One row of the table at the end. The finished task and the steps set the scene, the window is
// what begin() has to see open, and the controls are the names that followHand() must return in
// turn.
struct Lesson {
    const char* name;
    int finishedTask;
    std::vector<int> steps;
    kUIMenuTag window;
    bool handOpensIt;
    std::vector<std::string> controls; // at which the hand points within the window
};

// GoogleTest finds this by its argument type and also builds the test names from it, so the names
// must be unique and free of spaces.
void PrintTo(const Lesson& lesson, std::ostream* out) { *out << lesson.name; }

class CultivationLesson : public LaunchedGame, public testing::WithParamInterface<Lesson> {
protected:
    // Up to where the lesson's window has opened.
    void begin() {
        enterTownAtLesson(lesson.finishedTask, lesson.steps, [](Server::Role& role) {
            role.give({{ItemId::silver, 500'000},
                       {ItemId::power, 50'000},
                       {ItemId::nerve, 50'000},
                       {LIB_FORMULA::trainingPill, 20}});
            // Only skills whose task is done start at level 1, so that the lessons find something
            // to upgrade.
            for (const SkillConf_t* skill : GameData::getHeroSkillVec(role.role_id))
                if (std::ranges::count(role.tasks_done, skill->taskID) > 0) role.setSkillLevel(skill->ID, 1);
        });
        // Announcements may follow one another, so he taps them away until none is left, with time
        // before each look for the next to appear.
        for (player.step(1.5); isAnnouncing(); player.step(1.5)) player.tap(Point{480, 320});
        // A failed ASSERT leaves only begin(), so the tests wrap the call to stop as well.
        if (lesson.handOpensIt) ASSERT_NE(followHand(), "");
        else game.showLayerWithMenuType(lesson.window, ShowSubLayerType::fresh);
        settle();
        ASSERT_TRUE(window());
    }

    bool isAnnouncing() {
        return player.find(LocalLanguage::getLocalString("click_screen_continue")) ||
               QzTutorialLayer::getInstance()->hasAssistant();
    }

    Node* window() { return game.getCommunityLayer()->getMenuNode()->getChildByTag(lesson.window); }

    // Gives the hand time to arrive, then looks through all nodes for one that is shown and has a
    // target. A hand at BtnTask is passed over, as it is not part of a lesson; null means that
    // there is no other.
    Node* pointedAt() {
        settle();
        player.step(1.2);
        for (Node* node : Player::nodes())
            if (auto* hand = dynamic_cast<ControlTipsEx*>(node);
                hand && hand->isShown() && hand->getTarget() && hand->getTarget()->name != "BtnTask")
                return hand->getTarget();
        return nullptr;
    }

    // The name of what he has tapped; empty without a hand.
    std::string followHand() {
        const Node* const control = pointedAt();
        if (!control) return "";
        // A control without a name gets a word of its own, because an empty result means that
        // there was no hand. The name is copied before the tap, which may remove the control.
        const std::string name = control->name.empty() ? "unnamed" : control->name;
        player.tap(control);
        return name;
    }

    const Lesson& lesson = GetParam();
};

TEST_P(CultivationLesson, TheHandLeadsToItsEndPastMidnightAndALostLine) {
    ASSERT_NO_FATAL_FAILURE(begin());
    // Both happen with the lesson's window open and no control in it tapped yet, so the hand has
    // to go on from there.
    passMidnight();
    loseTheLine();
    for (const std::string& control : lesson.controls) EXPECT_EQ(followHand(), control);
    EXPECT_FALSE(pointedAt());
    for (const int step : lesson.steps)
        EXPECT_TRUE(TutorialManager::getInstance()->hasExecStep(step)) << step;
    expectAgreement(server);
}

TEST_P(CultivationLesson, ClosedHalfWayItLeavesNoHandAndTheNextLessonComes) {
    constexpr int smithyStep = 5, smithyTask = 3;
    ASSERT_NO_FATAL_FAILURE(begin());
    // Called only for the time it takes, so that the hand can be out when its window is removed.
    pointedAt();
    window()->removeFromParent();
    EXPECT_FALSE(pointedAt());

    // Makes another lesson due by its task and its reset step; its announcement shows that the
    // broken-off one does not block it.
    UserDataEx::shareInstance()->lastMainTask = smithyTask;
    TutorialManager::getInstance()->resetOneStep(smithyStep);
    EXPECT_TRUE(player.waitUntil([&] { return isAnnouncing(); }));
}

// Books has no controls: the hand's work is done once it has opened the window, and it must then
// be gone.
INSTANTIATE_TEST_SUITE_P(
    Windows,
    CultivationLesson,
    testing::Values(
        Lesson{"Skills", 4, {7, 15}, MenuTag::skills, false, {"BtnUpgrade", "BtnClose"}},
        Lesson{
            "Training", 12, {38, 39}, MenuTag::role, true, {"btnTrain", "BtnTrain", "BtnSave", "btnClose"}},
        Lesson{"Meridians", 15, {57, 58}, MenuTag::meridians, false, {"BtnOneInject", "BtnClose"}},
        Lesson{"Ultimate", 20, {83}, MenuTag::skills, false, {"BtnSuper", "BtnUpgrade", "BtnClose"}},
        Lesson{"Stars", 26, {61, 62}, MenuTag::starStones, true, {"BtnOneCalc", "BtnClose"}},
        Lesson{"Books", 30, {82}, MenuTag::uniqueKungFu, true, {}}),
    testing::PrintToStringParamName());

} // namespace
