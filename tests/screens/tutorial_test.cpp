// The tutorial as a player meets it, with his progress kept by a local server.

#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzScrollView.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/TouchLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Bag.h"
#include "Network/Messages/Forging.h"
#include "Network/Messages/Task.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Tutorial/BattleTutorial.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/MenuFunctions.h"
#include "Tutorial/MovieClip.h"
#include "Tutorial/OperateTutorial.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialHooks.h"
#include "Tutorial/TutorialManager.h"
#include "Utility/LocalLanguage.h"
#include "engine/pictures.h"
#include "engine/utf8.h"
#include "tests/support/Player.h"
#include "tests/support/Sandbox.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/Payloads.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Status = Tutorial_status;
using Step = std::pair<int, int>; // with its sub-step

// Lies outside the smithy's list, so a tap here meets either an overlay that covers everything or
// the town itself.
constexpr Point emptyCorner{20, 20};

// Writes down what it is asked to show, and counts the touches that reach it.
struct Town : Layer, TutorialUIDelegate, MovieOver {
    // Touches are switched on so that the town takes whatever nothing above it has claimed.
    Town() : TutorialUIDelegate(TutorialUI::town) { setTouchEnabled(true); }

    void onShowTutorial(int step, int subStep) override { shown.emplace_back(step, subStep); }
    void onMovieOver(bool finished) override { movieNews.push_back(finished); }
    // The count is at least 1 after the increment, so this also answers true and claims the touch.
    bool touchBegan(const Touch&) override { return ++touches; }

    // The panel hook hands out this node. What a test puts in it counts as an open panel, which
    // hides the hand and holds prompts back.
    Node* const menuNode = addChild(Node::create());
    std::vector<Step> shown;
    std::vector<bool> movieNews;
    int touches = 0;
};

// Two buttons in a scrolled, scaled list. Step 6 means the first, and then the second.
struct Smithy : TouchLayer, TutorialUIDelegate {
    // The window is 300 high over rows of 900, and the offset of -300 shows rows 300 to 600, where
    // both buttons lie. Scale and offset make a button's place in the list differ from its place
    // on screen, so lifting it out and putting it back must convert both place and size.
    Smithy() : TutorialUIDelegate(TutorialUI::smithy) {
        setPrority(Priority::routedPanel);
        rows->setContentSize({300, 900});
        ScrollView* const list = addChild(QzScrollView::create(-22, {300, 300}, rows));
        list->position = {400, 200};
        list->setScale(0.8f);
        list->setOffset({0, -300});
    }

    // A press is noted and then reported to the manager as the end of its sub-step, which is what
    // moves the lesson on. The z-order 7 and the priority -21 are checked after a button was
    // lifted, to see that it got its own values back.
    QzButton* addButton(int subStep, float y) {
        const auto report = [subStep](Smithy* self) {
            self->pressed.push_back(subStep);
            TutorialManager::getInstance()->trySkipShowStepAndFinish(6, subStep, true);
        };
        QzButton* const button = QzButton::createRed("word_ok", -21, {this, report});
        place(rows, button, {60, y}, Anchor::bottomLeft)->setZOrder(7);
        return button;
    }

    // The step is not looked at; any sub-step other than 1 means the second button.
    Node* getTutorialNodeWhenNoneStatus(int, int subStep, NodeTipCtrlInfo&) override {
        return subStep == 1 ? first : second;
    }

    // Must be declared before the buttons: members are initialised in this order, and addButton()
    // places each button in the rows. The constructor body, which puts the rows into the list,
    // runs after that.
    Node* const rows = Node::create();
    const Ref<QzButton> first = addButton(1, 480), second = addButton(2, 360);
    std::vector<int> pressed;
};

class Tutorial : public OnlineGame {
protected:
    Tutorial() {
        LocalLanguage::loadLocalString();
        fillTutorialHooks();
        // Asks for the town at each call, because enterTown() replaces it, and gives null while
        // there is none.
        panelHooks().menuNode = [this] { return town ? town->menuNode : nullptr; };
        // Both layers are shared by all tests and not owned by this fixture, so the destructor
        // takes them off the scene again.
        stage.scene->addChild(&overlay, QzTutorialLayer::zOrder);
        stage.scene->addChild(QzTopLayer::getInstance(), QzTopLayer::zOrder);
    }
    ~Tutorial() override { stage.scene->removeAllChildren(); }

    // Replaces the whole table, so only the given steps can come up. Call it before enterTown(),
    // which starts the manager on it. A failed assertion leaves only this helper, not the test
    // that called it.
    static void useSteps(const std::string& steps) {
        ASSERT_TRUE(
            GameData::pTutorialConfig.load(writeFile("steps.xml", "<tutorials>" + steps + "</tutorials>")));
    }

    // May be called again to come back after a lost connection; the old town is detached first so
    // that two never share the scene. The frames at the end give the manager time to pick a step.
    void enterTown() {
        if (town) town->detach();
        town = stage.scene->addChild(new Town);
        manager.start(town);
        manager.setDelegate(town);
        Stage::frames(4);
    }

    // The smithy goes into the town itself and not into menuNode, where it would hide the hand
    // that should point at it.
    Smithy* openSmithy() {
        Smithy* const smithy = town->addChild(new Smithy);
        Stage::frames(4);
        return smithy;
    }

    // Sub-step 1 is forced and sub-step 2 is not, so when this returns the first button is lifted
    // onto the overlay and the second one waits for its turn.
    Smithy* beginForcedLesson() {
        useSteps(R"(<tutorial step="6" type="1" ui_id="1001" need_level="1">
                        <operate sub_step="1" force="1"/><operate sub_step="2"/>
                    </tutorial>)");
        logIn();
        enterTown();
        return openSmithy();
    }

    // The tap is real: it adds to the town's count and can dismiss what lies on top. Tests that
    // expect no touches at all must not call this first.
    bool townCanBeTouched() {
        const int before = town->touches;
        Stage::tapAt(emptyCorner);
        return town->touches > before;
    }

    Stage stage;
    Player player;
    TutorialManager& manager = *TutorialManager::getInstance();
    QzTutorialLayer& overlay = *QzTutorialLayer::getInstance();
    Ref<Town> town;
};

// The hand

TEST_F(Tutorial, AForcedStepTakesOnlyItsButtonPutsItBackAndNeverReturns) {
    Smithy* smithy = beginForcedLesson();
    QzButton* const button = smithy->first;
    ASSERT_EQ(button->getParent(), &overlay);
    // Taken while the button is lifted, to compare with its place after it has gone back into the
    // list.
    const Rect lifted = button->getWorldBox();

    Stage::tapOn(smithy->second);
    // The drag runs across the lifted button, from 50 below its centre to 60 above, and must not
    // scroll the list beneath.
    Stage::drag(lifted.centre() - Point{0, 50}, lifted.centre() + Point{0, 60});
    EXPECT_THAT(smithy->pressed, IsEmpty());
    EXPECT_EQ(smithy->rows->position, (Point{0, -300}));

    Stage::tapOn(button);
    Stage::frames(4);
    EXPECT_EQ(button->getParent(), smithy->rows);
    // Just the two buttons: nothing that might have held the place of the first stays behind.
    EXPECT_EQ(smithy->rows->getChildren().size(), 2u);
    EXPECT_EQ(button->position, (Point{60, 480}));
    EXPECT_EQ(button->getZOrder(), 7);
    EXPECT_EQ(button->getTouchPriority(), -21);
    EXPECT_LT((button->getWorldBox().origin() - lifted.origin()).length(), 0.01f) << "it never moved";
    EXPECT_NEAR(button->getWorldBox().width, lifted.width, 0.01f);

    // The press ended only the forced sub-step, so the lesson is now at its second one, which a
    // tap reaches in the ordinary way.
    ASSERT_TRUE(manager.isCurTutorial(6, 2, true));
    Stage::tapOn(smithy->second);
    Stage::frames(4);
    EXPECT_THAT(smithy->pressed, ElementsAre(1, 2));
    EXPECT_EQ(manager.getTutorialStatus(), Status::choose);
    settle();

    manager.stop(); // or it would begin the lesson anew, and connect again to save that
    // Wipes the progress held here, so that what is known after the next login can only have come
    // from the server.
    manager.loadValues(0, 0, 0, std::array<u8, 12>{});
    server.hangUp();
    waitFor(ConnectStatus::lost);
    online.userGetTaskList(); // which connects and logs in again
    // The first login was made by beginForcedLesson().
    waitUntil([&] { return loginsCompleted == 2; });
    enterTown();
    smithy = openSmithy();
    EXPECT_FALSE(overlay.isInTutorialMode());
    EXPECT_EQ(smithy->first->getParent(), smithy->rows);
}

TEST_F(Tutorial, AForcedTipGoesWhenItsButtonHasNoPlaceAnyMore) {
    const std::pair<const char*, void (*)(Smithy*)> mishaps[] = {
        {"the panel closes", [](Smithy* smithy) { smithy->removeFromParent(); }},
        {"the list is emptied", [](Smithy* smithy) { smithy->rows->removeAllChildren(); }},
        {"the button is removed", [](Smithy* smithy) { smithy->first->removeFromParent(); }},
    };
    // The lesson's own panel is not needed; what remains is a town with a player logged in, used
    // for every mishap.
    beginForcedLesson()->removeFromParent();
    for (const auto& [name, happen] : mishaps) {
        SCOPED_TRACE(name);
        Smithy* const smithy = openSmithy();
        // Both are watched weakly, since a mishap may delete either of them.
        const Weak<Node> watched = smithy, button = static_cast<QzButton*>(smithy->first);
        overlay.addControlTip(button, "", true);

        happen(smithy);
        Stage::frames(2);
        EXPECT_THAT(overlay.getChildren(), IsEmpty());
        // The button may be gone or merely off the stage, but the overlay must not keep it on
        // show.
        EXPECT_FALSE(button && button->isOnStage());
        // Only the first mishap closes the panel, so the others are cleaned up here before the
        // next round opens a new one.
        if (watched) watched->removeFromParent();
        EXPECT_TRUE(townCanBeTouched());
        EXPECT_EQ(manager.getDelegate(), town);
    }
}

TEST_F(Tutorial, AForcedStepWaitsWhileItsButtonIsHiddenAndLocksNothing) {
    Smithy* const smithy = beginForcedLesson();
    // Eight frames let the overlay notice a change of visibility before the tap. The result says
    // whether any button reported a press, and the list is cleared first so that an earlier press
    // does not count.
    const auto reaches = [&](QzButton* button) {
        smithy->pressed.clear();
        Stage::frames(8);
        Stage::tapOn(button);
        return !smithy->pressed.empty();
    };
    smithy->first->visible = false;
    // This press reports sub-step 2 while sub-step 1 is still due, and must not move the lesson
    // on: the first button is forced again as soon as it can be seen.
    EXPECT_TRUE(reaches(smithy->second));
    smithy->first->visible = true;
    EXPECT_FALSE(reaches(smithy->second));

    smithy->rows->visible = false;
    Stage::frames(8);
    EXPECT_EQ(smithy->first->getParent(), smithy->rows) << "it is hidden with its list";
    // A forced tip on a button inside a hidden list has to wait too, and takes hold once the list
    // is shown.
    overlay.addControlTip(smithy->first, "", true);
    smithy->rows->visible = true;
    EXPECT_FALSE(reaches(smithy->second));
    EXPECT_TRUE(reaches(smithy->first));
}

TEST_F(Tutorial, ANewTipOrAPopupGivesALiftedButtonBack) {
    Smithy* const smithy = beginForcedLesson();
    // The overlay holds one lifted button at a time, so the first goes home before the second is
    // taken.
    overlay.addControlTip(smithy->second, "", true);
    EXPECT_EQ(smithy->first->getParent(), smithy->rows);

    // Any node shown as a popup is enough to send the lifted button back.
    overlay.showTutorialInArr(Node::create());
    EXPECT_EQ(smithy->second->getParent(), smithy->rows);
    EXPECT_EQ(smithy->second->getTouchPriority(), -21);
}

TEST_F(Tutorial, TheHandHidesBehindPanelsAndTheAssistantAndLeavesWithItsOwnPanel) {
    logIn();
    enterTown();
    Smithy* const smithy = openSmithy();
    overlay.addControlTip(smithy->first, "", false, {.dy = 10});
    const Node* const hand = overlay.getChildByTag(QzTutorialLayer::handTipTag);
    // The offset is in screen units: the hand stands 10 above the button's centre, whatever the
    // scale of the list.
    EXPECT_LT((hand->position - smithy->first->getWorldBox().centre() - Point{0, 10}).length(), 0.01f);

    Node* const panel = town->menuNode->addChild(TouchLayer::create());
    EXPECT_FALSE(hand->visible);
    panel->detach();
    EXPECT_TRUE(hand->visible);

    overlay.addAssistant("Look here");
    EXPECT_FALSE(hand->visible);
    // The tap only sends the assistant away. It must not press the button beneath as well.
    Stage::tapOn(smithy->first);
    EXPECT_FALSE(player.sees("Look here"));
    EXPECT_THAT(smithy->pressed, IsEmpty());
    EXPECT_TRUE(hand->visible);

    smithy->removeFromParent();
    EXPECT_FALSE(overlay.isInTutorialMode());
}

// Steps

TEST_F(Tutorial, ProgressTravelsInTheServersWords) {
    logIn();
    // Steps 32, 64, 80 and 88 each fill the last bit of a field and 33, 65 and 81 the first bit of
    // the next, so an error of one shows at once. 89, 0 and -3 lie outside the range and must
    // leave no trace.
    for (const int step : {32, 33, 64, 65, 80, 81, 88, 89, 0, -3}) manager.setStepFinished(step);
    manager.setCurStep(5);
    manager.setNewGiftMaxLvl(20);
    manager.setCurSubStepAndSave(2);
    settle();

    const auto sent = server.requests(Cmd::setGuideStep).at(0);
    // Step n is bit n - 1: step 1 gives 0x1, step 4 gives 0x8, step 5 gives 0x10 and step 32 the
    // top bit. Steps 4, 18, 19, 41 and 78 count as done though nobody finished them here.
    EXPECT_EQ(sent.step_word_1, 0x8006'0019u); // 1, 4, 5, 18, 19, 32
    EXPECT_EQ(sent.step_word_2, 0x8000'0101u); // 33, 41, 64
    // Three values in one word: the upper half holds steps 65 to 80, then a byte for the level, 20
    // = 0x14, then a byte for the sub-step, 2.
    EXPECT_EQ(sent.sub_steps, 0xA005'1402u);   // 65, 67, 78, 80; the gift's level; the sub-step
    // Steps 81 and 88 are bits 0 and 7 of the first byte. Step 89 would be bit 0 of the second,
    // which stays empty.
    EXPECT_THAT(sent.step_bytes, ElementsAre(0x81, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
    EXPECT_FALSE(manager.hasExecStep(89));

    manager.loadValues(0, 0, 0, std::array<u8, 12>{});
    // Even with nothing loaded the answer is 78, as that step always counts as done. Only the 80
    // further down proves that the server's values have arrived.
    EXPECT_EQ(manager.getSavedLastStep(), 78);
    manager.getEventCountToOnline();
    settle();
    EXPECT_EQ(manager.getSavedLastStep(), 80);
    EXPECT_EQ(manager.getCurSubStep(), 2);
    EXPECT_EQ(manager.getNewGiftMaxLvl(), 20);

    manager.resetStep();
    // Bits 0, 3, 17 and 18: steps 1, 4, 18 and 19 remain, while 5 and 32 are cleared. Step 88,
    // kept in the bytes, outlives the reset.
    EXPECT_EQ(manager.getServerStepValue(0), 0x6'0009u);
    EXPECT_TRUE(manager.hasExecStep(88));
}

TEST_F(Tutorial, AStepWaitsForItsMomentAndIsDroppedWhenThatHasPassed) {
    useSteps(R"(<tutorial step="5" type="2" ui_id="1010" task_id="3"/>
                <tutorial step="6" type="1" ui_id="1001" task_id="4"><operate force="1"/></tutorial>)");
    logIn();
    enterTown();
    // Task 3 is done and step 5 is due, but an award still to be shown holds it back.
    GameManager::sharedInstance()->setHaveShowLvupAward(true);
    user.ex->lastMainTask = 3;
    Stage::frames(4);
    EXPECT_THAT(town->shown, IsEmpty());

    GameManager::sharedInstance()->setHaveShowLvupAward(false);
    Stage::frames(4);
    EXPECT_THAT(town->shown, ElementsAre(Step{5, 0}));

    // Only the current step can be closed, and the answer tells whether it was.
    EXPECT_FALSE(panelHooks().closeStep(6));
    EXPECT_TRUE(panelHooks().closeStep(5));
    user.ex->lastMainTask = 4;
    Stage::frames(4);
    EXPECT_EQ(manager.getTutorialStatus(), Status::check);
    EXPECT_TRUE(townCanBeTouched()) << "a forced step blocks nothing while its panel is not there";

    // Step 6 belonged to task 4. With task 5 done its moment has passed, so opening its panel must
    // bring nothing up.
    user.ex->lastMainTask = 5;
    openSmithy();
    EXPECT_EQ(manager.getTutorialStatus(), Status::choose);
    EXPECT_FALSE(overlay.isInTutorialMode());
}

TEST_F(Tutorial, TheThirdStepBringsTheStartingEquipment) {
    useSteps(R"(<tutorial step="3" type="3" ui_id="1010" need_level="1" action="1" need_item_id="40701"/>)");
    logIn();
    manager.setStepFinished(2);
    manager.setNewGiftMaxLvl(1);
    enterTown();
    OperateTutorial::create(3, 0)->showInArr();
    Stage::seconds(0.5);
    player.tap("Wear");
    Stage::frames(2);
    settle();

    // The pieces are counted twice, once in the game's own hero and once in what was kept, since
    // either could miss the change.
    EXPECT_EQ(user.hero->equipment.size(), 7u);
    EXPECT_EQ(kept().equipment.size(), 7u);
}

// The town's pointer needs a button that is there, and the step must end when its panel opens.
void expectWayToFunction(const TutorialConfig_t& step, const OperateConfig_t& pointer) {
    kUIMenuTag menu = MenuTag::none;
    // Returns the button and writes the panel's menu into the second argument, which stays none if
    // the function is unknown.
    const int button = getButtonTag(pointer.func_id, menu);
    ASSERT_NE(menu, MenuTag::none);
    EXPECT_FALSE(isIgnorMenu(menu));
    // The button may be the one that unfolds further functions, and then it has to be open as
    // well.
    EXPECT_FALSE(button == MenuTag::functions && isIgnorMenu(button));

    // A route lists the numbers of the steps that opening it ends; any count above zero is a yes.
    const auto endsIt = [&](const MenuRoute& route) {
        return std::ranges::count(route.steps.numbers, step.step);
    };
    EXPECT_TRUE(menu == MenuTag::treasureMissions || std::ranges::any_of(menuRoutes(), endsIt));
}

TEST_F(Tutorial, EveryStepOfTheGamesTableGetsItsTurnAlongTheStory) {
    logIn();
    enterTown();
    // Stands in for every screen but the town. It takes on the ui_id that a step asks for, so no
    // real panel has to be opened.
    const Ref<Town> panel = new Town;

    const auto playAllThatIsDue = [&] {
        refreshIgnorMenu();
        // The turns are bounded, so a step that never gets on makes the test fail instead of hang.
        for (int turn = 0; turn < 60; ++turn) {
            manager.update();
            const TutorialConfig_t* const step = GameData::getTutorialConfByStep(manager.getCurStep());
            panel->uiId = step->ui_id;
            manager.setDelegate(step->ui_id == TutorialUI::town ? town : panel);
            if (manager.getTutorialStatus() != Status::show) continue;

            SCOPED_TRACE(step->step);
            // Only the first sub-step points from the town to a function. Step 1 is left out of
            // this check.
            if (step->ui_id == TutorialUI::town && step->step != 1 && manager.getCurSubStep() == 1)
                expectWayToFunction(*step, step->operates.at(0));
            if (step->type == TutorialManager::newFunctionStep) {
                EXPECT_TRUE(Pictures::exists(getFuncImg(step->func_id)));
            }
            // Confirms the step on the player's behalf, so that the next updates can go on to the
            // one after it.
            manager.setNextTutorialStatus(Status::confirm);
        }
        settle();
    };
    // Follows the chain of main tasks from 1 to its end. Each is played twice, while it is
    // accepted and after it is finished, because steps can wait for either.
    for (const auto* task = GameData::getTaskConf(1); task; task = GameData::getTaskConf(task->afterTaskID)) {
        user.ex->tasks[task->ID].state = taskAccepted;
        user.ex->curTask = task->ID;
        playAllThatIsDue();
        user.ex->tasks.erase(task->ID);
        user.ex->lastMainTask = task->ID;
        playAllThatIsDue();
    }

    std::set<int> shown{4, 18, 19, 41, 78}; // which never run
    for (const Town* screen : {town, panel})
        for (const auto& [step, subStep] : screen->shown) shown.insert(step);
    for (const auto& [id, step] : GameData::pTutorialConfig->getStepMap())
        EXPECT_TRUE(shown.contains(id)) << id;
    EXPECT_FALSE(isIgnorMenu(MenuTag::heroTitles));
    EXPECT_TRUE(isIgnorMenu(271));
}

// Popups

TEST_F(Tutorial, PromptsComeOneAtATimeWhenTheTownIsFreeAndTakeAllTouches) {
    logIn([](Server::Role& role) { role.role_id = 2; });
    enterTown();
    // Both requests are scripted silent, and the prompts are expected to go on all the same.
    server.script(Cmd::wearEquipment, {.silent = true});
    server.script(Cmd::useItem, {.silent = true});

    // An open panel means the town is not free, so neither prompt may appear until it is detached.
    Node* const panel = town->menuNode->addChild(Node::create());
    OperateTutorial::create(70, 0)->showInArr();
    OperateTutorial* const gift = OperateTutorial::create(0, 10104);
    gift->setTutorialInfo("Unwrap", "A gift", "public/light.png");
    // The changed name is the sign that the callback has run.
    gift->onComplete = {static_cast<Town*>(town), [](Town* self) { self->name = "thanked"; }};
    gift->showInArr();
    Stage::seconds(0.5);
    EXPECT_FALSE(player.sees("Your first weapon"));

    panel->detach();
    Stage::seconds(0.5);
    // The gift waits behind the weapon, even though the town is free by now.
    EXPECT_FALSE(player.sees("A gift"));
    EXPECT_FALSE(townCanBeTouched());
    player.tap("Wear");
    EXPECT_EQ(manager.getTutorialStatus(), Status::confirm);

    Stage::seconds(0.5);
    player.tap("Unwrap");
    EXPECT_EQ(town->name, "thanked");
    EXPECT_TRUE(townCanBeTouched());
    waitUntil([&] { return !server.requests(Cmd::useItem).empty(); });
    EXPECT_EQ(server.requests(Cmd::wearEquipment).at(0).item_id, 40001u);
    EXPECT_EQ(server.requests(Cmd::useItem).at(0).item_id, 10104u);
}

// The opening

TEST_F(Tutorial, TheOpeningStoryPlaysOnceAndLeadsIntoTheFirstBattle) {
    int mission = 0;
    // Puts a plain node in place of the battle scene and only notes which mission was asked for.
    GameManager::sharedInstance()->setSceneFactory(SceneType::battle, [&](bool, int id) {
        mission = id;
        return Node::create();
    });
    logIn();
    enterTown();
    ASSERT_TRUE(overlay.showStartAni());
    Stage::seconds(0.2);
    // Each picture takes about a second, 0.6 + 0.45, and the second tap falls in the middle of it.
    // Were that tap to count, the pictures would run ahead and the story would end too early.
    for (int picture = 1; picture <= 4; ++picture) {
        Stage::tapAt(emptyCorner);
        Stage::seconds(0.6);
        Stage::tapAt(emptyCorner); // neither hurries nor delays
        Stage::seconds(0.45);
    }
    Stage::tapAt(emptyCorner);
    Stage::seconds(4.6);
    // The end comes between 4.6 and 5.1 seconds after the last tap.
    EXPECT_EQ(mission, 0);
    Stage::seconds(0.5);
    EXPECT_EQ(mission, 90001);
    // All nine taps were kept by the story.
    EXPECT_EQ(town->touches, 0);
    EXPECT_TRUE(overlay.isOnStage());
    EXPECT_FALSE(overlay.showStartAni());
}

TEST_F(Tutorial, LeftAloneTheOpeningStoryEndsByItself) {
    bool fights = false;
    GameManager::sharedInstance()->setSceneFactory(SceneType::battle, [&](bool, int) {
        fights = true;
        return Node::create();
    });
    logIn();
    enterTown();
    ASSERT_TRUE(overlay.showStartAni());
    // With no taps the story lasts between 44.5 and 45.5 seconds, and until then it still covers
    // the town.
    Stage::seconds(44.5);
    EXPECT_FALSE(townCanBeTouched());
    EXPECT_FALSE(fights);
    Stage::seconds(1);
    EXPECT_TRUE(fights);
}

TEST_F(Tutorial, TheFirstBattleTeachesOneButtonAfterTheOtherAndAlwaysGoesOn) {
    // The lesson must end in the same way whether or not the player uses the avoiding button.
    for (const bool avoids : {false, true}) {
        SCOPED_TRACE(avoids);
        const Ref<Payloads<bool>> stops = Payloads<bool>::of("BATTLE_STOP_NOTE");
        Node* const hud = stage.scene->addChild(Node::create());
        Node* const move = hud->addChild(Node::create());
        Node* const attack = hud->addChild(Node::create());
        Node* const skill = hud->addChild(Node::create());
        // Watched weakly because the guide removes itself after the last lesson. The hand below is
        // its child, so do not use it after that.
        const Weak<BattleTutorial> guide = hud->addChild(BattleTutorial::create({move, attack, {skill}}));
        const auto* const hand = guide->getChildByTag<ControlTipsEx>(ControlTipsEx::tipTag);

        // Comes before the introduction is tapped away, so it must not count as the first lesson
        // done.
        post("NOTE_RIGHT_BTN");
        EXPECT_FALSE(attack->visible);
        Stage::tapAt({480, 320});
        EXPECT_EQ(hand->getTarget(), move);
        post("NOTE_RIGHT_BTN");
        EXPECT_TRUE(attack->visible);
        EXPECT_EQ(hand->getTarget(), attack);
        post("NOTE_ATTACK_BTN");
        if (avoids) post("NOTE_AVIOD_BTN");

        // Only a stage end that carries 0 brings the next lesson; 1 changes nothing.
        post("BATTLE_STAGE_END_NOTE", 1);
        EXPECT_FALSE(skill->visible);
        post("BATTLE_STAGE_END_NOTE", 0);
        EXPECT_TRUE(skill->visible && player.seesPartly("Well fought!"));
        Stage::tapAt(emptyCorner);
        EXPECT_FALSE(player.seesPartly("Well fought!"));
        EXPECT_EQ(hand->getTarget(), skill);

        post("NOTE_SKILL_BTN");
        EXPECT_FALSE(guide);
        // The same three values in both rounds, so the skipped button leaves no stop open.
        EXPECT_THAT(stops->values, ElementsAre(false, true, false));
    }
}

// Story clips

class StoryClip : public Tutorial {
protected:
    StoryClip() {
        logIn();
        enterTown();
    }

    // Task 1 is finished by its talk, of which the first line comes before a battle.
    static void useTalk(const std::string& talk, int overIndex = 1) {
        // overIndex says how many lines belong before the battle, and the table holds task 1
        // alone.
        const std::string task =
            R"(<Tasks><Task ID="1" name="A talk" finishType="4"><Stage npcID="102" overIndex=")" +
            std::to_string(overIndex) + "\">" + talk + "</Stage></Task></Tasks>";
        ASSERT_TRUE(GameData::pTaskConfig.load(writeFile("talk.xml", task)));
    }

    // The result is weak because a clip deletes itself after its last line.
    Weak<MovieClip> play(kClipState state) {
        return QzTopLayer::getInstance()->addChild(MovieClip::create(1, state, town));
    }
};

TEST_F(StoryClip, TypesWholeCharactersAndReportsItsTask) {
    useTalk(R"(<Talk talkRoleID="102" msg="好, [name]! 走é😀"/><Talk talkRoleID="0" msg="Yes"/>)");
    // The nickname contains the placeholder itself, so replacing it a second time would show in
    // the line.
    user.nickname = "[name]云";
    const std::string line = "好, [name]云! 走é😀";
    const Weak<MovieClip> clip = play(kClipState::inTown);
    EXPECT_TRUE(player.sees("Smith Tie:"));

    std::set<std::string> seen;
    for (int frame = 0; frame < 60; ++frame) {
        Stage::frames(1);
        for (const std::string& text : player.texts())
            if (text.starts_with(line[0])) seen.insert(text);
    }
    std::set<std::string> beginnings;
    // One beginning for each of the fifteen characters, from the first alone to the whole line.
    // The sets are equal only if typing stops at each of them once and never inside one.
    for (std::size_t count = 1; count <= Utf8::length(line); ++count)
        beginnings.emplace(Utf8::first(line, count));
    EXPECT_EQ(seen, beginnings);

    // The first line is fully typed, so this tap moves on to role 0, who speaks under the player's
    // name. The next tap comes while "Yes" is still being typed and completes it.
    Stage::tapAt(emptyCorner);
    EXPECT_TRUE(player.sees("[name]云:"));
    Stage::tapAt(emptyCorner);
    EXPECT_TRUE(player.sees("Yes"));
    EXPECT_THAT(town->movieNews, ElementsAre(false));

    Stage::tapAt(emptyCorner);
    EXPECT_FALSE(clip);
    // The false came before the clip was closed; the true comes with its end.
    EXPECT_THAT(town->movieNews, ElementsAre(false, true));
    EXPECT_EQ(town->touches, 0);
    settle();
    EXPECT_EQ(server.requests(Cmd::setTask).size(), 1u);
}

TEST_F(StoryClip, PlaysItsSideOfTheBattle) {
    // With 2 the first two lines come before the battle and the third after the win. 0 still gives
    // one line before it, 9 is more than there are and gives all, which leaves nothing for the
    // win. In town the split does not matter.
    const struct {
        kClipState state;
        int overIndex;
        std::string lines;
    } cases[] = {
        {kClipState::inTown, 1, "abc"},
        {kClipState::beforeBattle, 2, "ab"},
        {kClipState::afterWin, 2, "c"},
        {kClipState::beforeBattle, 0, "a"},
        {kClipState::beforeBattle, 9, "abc"},
        {kClipState::afterWin, 9, ""},
    };
    for (const auto& [state, overIndex, lines] : cases) {
        useTalk(R"(<Talk msg="a"/><Talk msg="b"/><Talk msg="c"/>)", overIndex);
        std::string said;
        // Ends when the clip is gone, or at nine letters if it never goes.
        for (const Weak<MovieClip> clip = play(state); clip && said.size() < 9; Stage::tapAt(emptyCorner)) {
            Stage::seconds(0.6);
            for (const std::string& text : player.texts())
                if (text.size() == 1) said += text;
        }
        EXPECT_EQ(said, lines) << overIndex;
    }
    // The table has no task 2, so no clip is made.
    EXPECT_FALSE(MovieClip::create(2, kClipState::inTown, town));
}

TEST_F(StoryClip, IsNotSkippedByTheLastBlowsOfAFight) {
    // With 0 the side after the win begins at "a", the line that also comes before the battle.
    useTalk(R"(<Talk msg="a"/><Talk msg="b"/>)", 0);
    play(kClipState::afterWin);
    // The taps fall at 0.1 to 0.4 seconds, as if the player were still striking, and neither turn
    // the page nor reach the town. The one at 0.6 counts.
    for (int blow = 0; blow < 4; ++blow) {
        Stage::seconds(0.1);
        Stage::tapAt(emptyCorner);
    }
    EXPECT_TRUE(player.sees("a"));
    EXPECT_EQ(town->touches, 0);

    Stage::seconds(0.2);
    Stage::tapAt(emptyCorner);
    Stage::seconds(0.1);
    EXPECT_TRUE(player.sees("b"));
}

} // namespace
