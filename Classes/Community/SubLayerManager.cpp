/*
 * Shows one panel at a time under the town's menu node and keeps a list of visited panels to
 * return to. Opening a tag checks the lock, detaches what is shown, builds the panel from its
 * route and then records it in menuNav. Closing cuts that list at the closed panel and attaches
 * the last one left. The list holds references, so a detached panel stays alive with its state.
 * curTag and prevTag change before the new panel is recorded, because recording a replacement
 * looks at prevTag.
 */
#include "Community/SubLayerManager.h"

#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "engine/notifications.h"
#include "engine/pictures.h"

#include <algorithm>

namespace {

void explainLock(std::uint32_t function) {
    // The answer of isFuncEnabled is not used: the call is made for what it does with its second
    // argument set. Functions without a tutorial entry get the general tip.
    if (GameData::pTutorialConfig->getTutorialConfByFuncID(function))
        UserDataEx::shareInstance()->isFuncEnabled(function, true);
    else showLocalTip("tip_default_cannot_open");
}

// Answers the step that has ended, or 0.
int endTutorialStep(const MenuRoute::Steps& steps) {
    const PanelHooks& tutorial = panelHooks();
    // The steps are tried in their order, and the first that ends stops the search, so one opening
    // ends at most one step.
    for (const int step : steps.numbers) {
        switch (steps.ending) {
        case MenuRoute::Steps::close:
            if (tutorial.closeStep(step)) return step;
            break;
        case MenuRoute::Steps::closeShown:
            if (tutorial.closeShownStep(step)) return step;
            break;
        case MenuRoute::Steps::confirm:
            // A confirmed step ends the search too, but is answered as 0, so the panel is not told
            // of it as a closed one.
            if (tutorial.confirmShownStep(step)) return 0;
            break;
        }
    }
    return 0;
}

// A panel that has chosen a priority keeps it. One that has not would let touches through to the town.
void givePriority(Node* panel) {
    if (panel->isTouchEnabled()) return;
    panel->setTouchPriority(Priority::routedPanel);
    panel->setTouchEnabled(true);
}

void putInPosition(Node* panel, MenuRoute::Position position) {
    switch (position) {
    case MenuRoute::Position::asBuilt:
        break;
    case MenuRoute::Position::centred:
        centre(panel);
        break;
    case MenuRoute::Position::middleAnchored:
        panel->anchor = Anchor::centre;
        panel->ignoresAnchor = false;
        // middleAnchored is atMiddle with the anchor set first, so it has to run on into the next
        // case.
        [[fallthrough]];
    case MenuRoute::Position::atMiddle:
        panel->position = Global::_screen_middle;
        break;
    }
}

Node* addPanel(const MenuRoute& route, Node* menuNode) {
    // The step ends and the route's own preparation runs even for a tag that has no panel.
    const int stepClosed = endTutorialStep(route.steps);
    if (route.before) route.before();
    // Such a panel skips everything below: touch priority, onRouted, position, z-order and tag. It
    // must carry its tag itself, since addCurSubTag reads it.
    if (route.addOwnPanel) return route.addOwnPanel(menuNode);
    if (!*route.panelClass) return nullptr;

    Node* const panel = CCBDefine::createCCBNode(route.panelClass);
    if (!panel) return nullptr;
    givePriority(panel);
    // The panel learns its tag and the closed step before it is placed and attached.
    if (auto* routed = dynamic_cast<RoutedPanel*>(panel)) routed->onRouted(route.tag, stepClosed);
    putInPosition(panel, route.position);
    menuNode->addChild(panel, SubLayerManager::panelZOrder, route.tag);
    if (route.after) route.after(panel);
    return panel;
}

} // namespace

SubLayerManager* SubLayerManager::getInstance() {
    static auto* const instance = new SubLayerManager;
    return instance;
}

bool SubLayerManager::isLocked(kUIMenuTag tag) { return panelHooks().lockedFunction(tag).has_value(); }

bool SubLayerManager::noInsertNav(kUIMenuTag tag) { return tag == MenuTag::onlineBonus; }

Node* SubLayerManager::showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type) {
    const PanelHooks& hooks = panelHooks();
    // The lock comes first, so that a locked tag leaves the shown panel and the way back
    // untouched.
    if (const auto function = hooks.lockedFunction(tag)) {
        explainLock(*function);
        return nullptr;
    }
    Node* const menuNode = hooks.menuNode();
    if (!menuNode) return hooks.openInTown(tag), nullptr;

    Pictures::logLoaded();
    Pictures::dropUnusedPictures(); // the sheets are the town's, and go with it
    // Opening the panel that is already shown answers it as it is. The type is then ignored and
    // the way back is not changed.
    if (Node* shown = menuNode->getChildByTag(tag); shown && tag == curTag) return shown;

    hideShown();
    // This happens also for a tag without a panel, which then becomes the current one while
    // menuNav stays as it was.
    prevTag = std::exchange(curTag, tag);
    if (tag != MenuTag::onlineBonus && tag != MenuTag::cheat) hooks.hideControlTip();
    if (tag != MenuTag::taskAward) hooks.stopMapEffect();

    const MenuRoute* const route = findMenuRoute(tag);
    Node* const panel = route ? addPanel(*route, menuNode) : nullptr;
    if (panel) addCurSubTag(panel, type);
    hooks.removeAssistant();
    return panel;
}

void SubLayerManager::showMission(int missionId, ShowSubLayerType type) {
    kUIMenuTag list = MenuTag::eliteBosses;
    if (!MissionRules::isElite(missionId)) {
        // The player's chapter is turned before the map opens over it. The map goes in as fresh,
        // so the way back from the list is the map alone.
        if (const MissionConf_t* mission = GameData::getBattleMission(missionId))
            UserData::sharedInstance()->turnToChapterOf(*mission);
        if (!showSubLayerByTag(MenuTag::worldMap, ShowSubLayerType::fresh)) return;
        list = MissionRules::isHard(missionId) ? MenuTag::hardMissions : MenuTag::missions;
    }
    if (auto* const panel = dynamic_cast<RoutedPanel*>(showSubLayerByTag(list, type)))
        panel->selectMissionByMissionID(missionId);
}

void SubLayerManager::addCurSubTag(Node* panel, ShowSubLayerType type) {
    if (type == ShowSubLayerType::fresh) cleanAllTag();
    // Only the panel just left may be taken out. With A and B visited, replacing B by C leaves A
    // and C, so closing C leads to A.
    if (type == ShowSubLayerType::replace && !menuNav.empty() && menuNav.back()->tag == prevTag)
        menuNav.pop_back();
    // With A, B and C visited, opening B again finds index 1 and cuts the list to A. The new B is
    // then added, which gives A and B.
    if (int index = 0; checkInNav(kUIMenuTag(panel->tag), &index))
        menuNav.resize(index); // in a circle, the way back leads past what lay between
    if (!noInsertNav(kUIMenuTag(panel->tag))) menuNav.emplace_back(panel);
}

void SubLayerManager::removeSubLayer(Node* panel) {
    // With an empty list there is nothing to return to, and the panel is just detached.
    if (!removeSubLayer1(kUIMenuTag(panel->tag))) panel->detach();
}

bool SubLayerManager::removeSubLayer1(kUIMenuTag tag) {
    // Asked before the list is cut, and the closing panel counts as well: closing the only one
    // visited answers true and leaves the menu empty.
    const bool hasWayBack = !menuNav.empty();
    if (hasWayBack) {
        int index = 0;
        const bool visited = checkInNav(tag, &index);
        SOFT_ASSERT(visited, "This Sublayer not in Menu Navtigation, plz check.");
        // Whatever was opened after this panel is forgotten with it: closing B out of A, B and C
        // leaves A.
        menuNav.erase(menuNav.begin() + index, menuNav.end());
        if (Node* menuNode = panelHooks().menuNode()) menuNode->removeChildByTag(tag);
        returnToLastVisit();
    }
    if (tag == MenuTag::functions) panelHooks().removeControlTip();
    return hasWayBack;
}

void SubLayerManager::returnToLastVisit() {
    Node* const menuNode = panelHooks().menuNode();
    if (!menuNode || menuNav.empty()) return;

    hideShown();
    // prevTag is left alone here. The panel returned to stays in the list, as its last entry.
    curTag = kUIMenuTag(menuNav.back()->tag);
    menuNode->addChild(menuNav.back());
}

void SubLayerManager::removeAllSubLayers() {
    // The list must be emptied first. hideShown then finds no panel on the way back, and detaches
    // them all with full cleanup.
    cleanAllTag();
    hideShown();
}

void SubLayerManager::hideShown() {
    Node* const menuNode = panelHooks().menuNode();
    if (!menuNode) return;
    for (Node* panel : menuNode->getChildren()) {
        // The animations and timers of one on the way back wait for its return.
        const bool returns =
            std::ranges::any_of(menuNav, [panel](const Node* left) { return left == panel; });
        panel->detach(returns ? Cleanup::no : Cleanup::yes);
    }
}

bool SubLayerManager::checkInNav(kUIMenuTag tag, int* index) const {
    const auto visit = std::ranges::find(menuNav, tag, [](const Node* panel) { return panel->tag; });
    if (visit == menuNav.end()) return false;
    if (index) *index = visit - menuNav.begin();
    return true;
}
