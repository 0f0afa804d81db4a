// The five towns with their controls, the talks, the lists of tasks, and a new level.

#include "Community/CCBCommunityHeroSprite.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CmtLayer/CmtPlayersData.h"
#include "Community/CmtLayer/FightPoiControl.h"
#include "Community/FindRoadControl.h"
#include "Community/RoutedPanel.h"
#include "Community/Task/NpcDialog.h"
#include "Community/Task/TaskAwardLayer.h"
#include "Community/Task/TaskCell.h"
#include "Global.h"
#include "Network/Messages/Task.h"
#include "Network/Messages/Town.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "TimerManager.h"
#include "UserData.h"
#include "engine/pictures.h"
#include "tools/gallery/SampleStage.h"

namespace {
// He has done the main line up to that task, and is offered the next; two errands are under way.
void reachTask(u32 done) {
    UserData* const user = UserData::sharedInstance();
    // The raised figure goes into both shownExp and the hero, so the two agree and no gain is left
    // to be shown. As it starts from the present value, a second call would add another 30,000.
    user->shownExp = user->hero->getExp() + 30'000;
    user->hero->setExp(user->shownExp);
    user->ex->lastMainTask = i32(done);
    // Replaces the whole list. Each task is stored under its own id, which is therefore written
    // twice. With done = 23, task 24 is the one offered.
    user->ex->tasks = {{done + 1, {done + 1, 1, taskOffered, 0, 1}},
                       {701, {701, 2, taskAccepted, 5, 8}},
                       {703, {703, 2, taskAccepted, 1, 1}},
                       {705, {705, 2, taskOffered, 0, 1}}};
    user->ex->curTask = i32(done + 1);
}

// Builds a whole street: first the user's place and tasks, then pictures and other players, and
// last the layers. The order matters, since the layers are created from what the earlier steps
// have set.
CmtBtnLayer* showStreet(SampleStage& stage, u32 townId, u32 tasksDone, float x) {
    reachTask(tasksDone);
    UserData* const user = UserData::sharedInstance();
    user->setCurCommunityID(townId, UserData::inTown);
    user->ex->savedPos = {x, 130};
    // Town 3 alone gets 3000 as the last value; the others get 0.
    TimerManager::getInstance()->synchTime(274, 2, 0, townId == 3 ? 3000 : 0);

    const CommunitymapConf_t& town = *GameData::getCmdMapConf(townId);
    // front() needs at least one sheet in the town's record. Sheets are loaded ahead of
    // CmtMap::create, which draws the town.
    Pictures::loadSheet("Community/" + town.plists.front());
    // Goes from the npc's id to its record, then to its resource and that one's file. None of the
    // pointers is checked, so each id must lead to an existing entry.
    for (const int id : town.npcIds)
        Pictures::loadSheet("npc/" +
                            GameData::getNpcResourceConf(GameData::getNpcConf(id)->ResourceID)->roleFile);

    CmtPlayersData* const others = CmtPlayersData::sharedInstance();
    // The town is set first and its players are filled in afterwards, so they belong to the town
    // just chosen.
    others->setCommunity(townId);
    // The others stand to either side of the hero: with x = 420 they are at 630 and 130. An x
    // below 290 would put the second at a negative position.
    others->players = {{1, {said("Shy Mei"), 3, 1, 1, 4, {x + 210, 70}}},
                       {2, {said("Iron Niu"), 0, 3, 2, 0, {x - 290, 60}}}};

    stage.show(CmtMap::create(town, true));
    // The button bar needs this point, so the hero's sprite has to be created and shown before the
    // bar.
    const Point giftPlace = stage.show(CCBCommunityHeroSprite::create())->getAvailableBtnPosition();
    CmtBtnLayer* const bar = stage.show(CmtBtnLayer::create(giftPlace));
    stage.show(FindRoadControl::create());
    stage.settlingTime = 2;
    return bar;
}

// Prepares the answer alone; the caller creates the panel afterwards. The tasks are the same for
// each call and cover the offered, accepted and handed-in states, so the samples differ in the
// accepts left.
void showBoard(SampleStage& stage, u32 left) {
    stage.answer(Cmd::getWantedTasks,
                 {.accepts_left = left,
                  .tasks = {{{1, 0, 2, 3, wantedOffered},
                             {4, 1, 2, 5, wantedAccepted},
                             {7, 1, 1, 2, wantedAccepted},
                             {9, 2, 2, 1, wantedHandedIn}}}});
}
} // namespace

SAMPLE(Town1) { showStreet(stage, 1, 0, 420); }

SAMPLE(Town2) { showStreet(stage, 2, 12, 940); }

SAMPLE(Town3) { showStreet(stage, 3, 23, 1560); }

SAMPLE(Town4) {
    UserData* const user = UserData::sharedInstance();
    // Sword and title are set before the street is built. showStreet changes experience, tasks and
    // place but leaves these alone.
    user->swordState = UserData::swordWorn;
    user->hero->swordLevel = 7;
    // The index is narrowed to u8, so it has to lie between 0 and 255 to survive the cast.
    user->hero->titleIndex = u8(GameData::getHTindex(931014));
    showStreet(stage, 4, 27, 400);
}

SAMPLE(Town5Unfolded) {
    UserDataEx::shareInstance()->friendRequests = 1;
    // Uses the bar that showStreet returns; the friend request is set beforehand, so it is there
    // when the bar is created.
    showStreet(stage, 5, 40, 700)->openToggleMenu(false, true);
}

SAMPLE(CommonPanelLayer) {
    showStreet(stage, 4, 32, 900);
    // Set after the street but before the panel is created, which is the part that needs it.
    UserDataEx::shareInstance()->wantedAcceptsLeft = 8;
    stage.show(CCBDefine::createCCBNode("CommonPanelLayer"))->position = {200, 220};
}

SAMPLE(FightPoiControl) {
    stage.show(FightPoiControl::create())->position = Global::_screen_middle;
    // The level is added once the control is on the stage, so the control is there when the hero
    // changes.
    UserData::sharedInstance()->hero->addNerveLevel(9);
}

SAMPLE(NpcDialog) {
    stage.show(NpcDialog::create())
        ->loadData(
            203,
            {{703, npcTaskToHandIn}, {13, npcTaskOffered}, {704, npcTaskRunning}, {705, npcTaskOffered}});
}

SAMPLE(TaskAwardLayer) {
    reachTask(0);
    stage.show(TaskAwardLayer::create())->loadData(101, 1);
}

SAMPLE(CCBMainTaskLayer) {
    reachTask(23);
    stage.show(CCBDefine::createCCBNode("CCBMainTaskLayer"));
}

SAMPLE(CCBMainTaskLayerEmpty) {
    // Empties the list instead of calling reachTask, which would fill it again.
    UserDataEx::shareInstance()->tasks.clear();
    stage.show(CCBDefine::createCCBNode("CCBMainTaskLayer"));
}

SAMPLE(CCBWantedTaskLayer) {
    showBoard(stage, 7);
    // The cast to a reference throws if the node is not a RoutedPanel. A tab is chosen here, while
    // the next sample keeps the one the panel opens with.
    dynamic_cast<RoutedPanel&>(*stage.show(CCBDefine::createCCBNode("CCBWantedTaskLayer")))
        .onSelectTab(wantedTasksTab);
}

SAMPLE(CCBWantedTaskLayerUsedUp) {
    showBoard(stage, 0);
    stage.show(CCBDefine::createCCBNode("CCBWantedTaskLayer"));
}

SAMPLE(CCBLevelUpAwardWelcome) {
    UserData::sharedInstance()->hero->setExp(0);
    stage.show(CCBDefine::createCCBNode("CCBLevelUpAward"));
}
