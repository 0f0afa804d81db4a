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
#include "engine/edit_box.h"
#include "engine/pictures.h"

#include <algorithm>

namespace {

void explainLock(std::uint32_t function) {
    if (GameData::pTutorialConfig->getTutorialConfByFuncID(function))
        UserDataEx::shareInstance()->isFuncEnabled(function, true);
    else showLocalTip("tip_default_cannot_open");
}

// Answers the step that has ended, or 0.
int endTutorialStep(const MenuRoute::Steps& steps) {
    const PanelHooks& tutorial = panelHooks();
    for (const int step : steps.numbers) {
        switch (steps.ending) {
        case MenuRoute::Steps::close:
            if (tutorial.closeStep(step)) return step;
            break;
        case MenuRoute::Steps::closeShown:
            if (tutorial.closeShownStep(step)) return step;
            break;
        case MenuRoute::Steps::confirm:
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
        [[fallthrough]];
    case MenuRoute::Position::atMiddle:
        panel->position = Global::_screen_middle;
        break;
    }
}

Node* addPanel(const MenuRoute& route, Node* menuNode) {
    const int stepClosed = endTutorialStep(route.steps);
    if (route.before) route.before();
    if (route.addOwnPanel) return route.addOwnPanel(menuNode);
    if (!*route.panelClass) return nullptr;

    Node* const panel = CCBDefine::createCCBNode(route.panelClass);
    if (!panel) return nullptr;
    givePriority(panel);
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

bool SubLayerManager::isRetainLayer(kUIMenuTag tag) {
    using namespace MenuTag;
    return tag == smithy || tag == followers || tag == bag || tag == keptActivities || tag == wantedTasks;
}

bool SubLayerManager::canStandAlone(kUIMenuTag tag) {
    using namespace MenuTag;
    return tag != npcDialog && tag != taskAward && tag != levelUpGift && tag != followerLevelUp &&
           tag != followerCards && tag != followerHelpers;
}

bool SubLayerManager::noInsertNav(kUIMenuTag tag) { return tag == MenuTag::onlineBonus; }

Node* SubLayerManager::showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type) {
    const PanelHooks& hooks = panelHooks();
    if (const auto function = hooks.lockedFunction(tag)) {
        explainLock(*function);
        return nullptr;
    }
    Node* const menuNode = hooks.menuNode();
    if (!menuNode) return nullptr;

    Pictures::logLoaded();
    Pictures::dropUnusedPictures(); // the sheets are the town's, and go with it
    if (Node* shown = menuNode->getChildByTag(tag); shown && tag == curTag) return shown;

    removeAllSubLayers();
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
        if (const MissionConf_t* mission = GameData::getBattleMission(missionId))
            UserData::sharedInstance()->turnToChapterOf(*mission);
        if (!showSubLayerByTag(MenuTag::worldMap, ShowSubLayerType::fresh)) return;
        list = MissionRules::isHard(missionId) ? MenuTag::hardMissions : MenuTag::missions;
    }
    if (auto* const panel = dynamic_cast<RoutedPanel*>(showSubLayerByTag(list, type)))
        panel->selectMissionByMissionID(missionId);
}

void SubLayerManager::addCurSubTag(Node* panel, ShowSubLayerType type) {
    const auto tag = kUIMenuTag(panel->tag);
    if (type == ShowSubLayerType::fresh) cleanAllTag();
    if (type == ShowSubLayerType::replace && !menuNav.empty() && menuNav.back().tag == prevTag)
        menuNav.pop_back();
    if (!noInsertNav(tag)) menuNav.push_back({tag, isRetainLayer(tag) ? panel : nullptr});
}

void SubLayerManager::removeSubLayer(Node* panel) {
    if (!removeSubLayer1(kUIMenuTag(panel->tag))) panel->detach();
}

bool SubLayerManager::removeSubLayer1(kUIMenuTag tag) {
    const bool hasWayBack = !menuNav.empty();
    if (hasWayBack) {
        int index = 0;
        const bool visited = checkInNav(tag, &index);
        SOFT_ASSERT(visited, "This Sublayer not in Menu Navtigation, plz check.");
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

    const Visit last = menuNav.back();
    if (last.retained) {
        removeAllSubLayers();
        curTag = last.tag;
        menuNode->addChild(last.retained);
    } else {
        menuNav.pop_back();
        showSubLayerByTag(last.tag, ShowSubLayerType::push);
    }
}

// Whoever types a line, or reads what his new level has brought, is not disturbed.
void SubLayerManager::renew() {
    for (Visit& visit : menuNav) visit.retained = nullptr;
    Node* const menuNode = panelHooks().menuNode();
    if (menuNav.empty() || curTag == MenuTag::levelUpGift || EditBox::opened()) return;
    if (!menuNode || !menuNode->getChildByTag(curTag)) return;
    removeAllSubLayers();
    returnToLastVisit();
}

void SubLayerManager::removeAllSubLayers() {
    Node* const menuNode = panelHooks().menuNode();
    if (!menuNode) return;
    for (Node* panel : menuNode->getChildren()) {
        // The animations and timers of a retained panel wait for its return.
        const bool retained =
            std::ranges::any_of(menuNav, [panel](auto& visit) { return visit.retained == panel; });
        panel->detach(retained ? Cleanup::no : Cleanup::yes);
    }
}

bool SubLayerManager::checkInNav(kUIMenuTag tag, int* index) const {
    const auto visit = std::ranges::find(menuNav, tag, &Visit::tag);
    if (visit == menuNav.end()) return false;
    if (index) *index = visit - menuNav.begin();
    return true;
}
