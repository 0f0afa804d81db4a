// The panel router: opens the town's panels by their menu tag, one at a time, and keeps the way back.
//
//     SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::smithy, ShowSubLayerType::push);
//
// What each tag opens stands in MenuRoutes.cpp. A panel closes with its removeFromParent().
#pragma once

#include "Community/Control/PanelOpening.h"
#include "engine/node.h"

class SubLayerManager {
public:
    static constexpr int panelZOrder = 129;

    static SubLayerManager* getInstance();

    // Answers the panel. Null for a tag that is locked, which a tip explains, and outside the town: then
    // nothing changes, but that a fight which is over leads to the town and the panel there. Null also for a
    // tag without a panel, which only closes the one that is shown.
    Node* showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type);

    // Opens the list in which the mission is, and turns that to it. All but the elite bosses lie over the map
    // of their chapter.
    void showMission(int missionId, ShowSubLayerType type = ShowSubLayerType::push);

    // Close a panel, and return to the one before it, which is found as it was left.
    void removeSubLayer(Node* panel);
    bool removeSubLayer1(kUIMenuTag tag); // false, and it stays, when there is no way back at all

    void removeAllSubLayers();              // closes what is shown, and forgets the way back
    void cleanAllTag() { menuNav.clear(); } // forgets it, and closes nothing

    kUIMenuTag getCurTag() const { return curTag; }
    kUIMenuTag getPrevTag() const { return prevTag; }
    const std::vector<Ref<Node>>& getMenuNav() const { return menuNav; } // the oldest first
    bool checkInNav(kUIMenuTag tag, int* index = nullptr) const;         // the index of its oldest visit

    static bool isLocked(kUIMenuTag tag); // its function is not open to the player yet
    static bool noInsertNav(kUIMenuTag tag);

private:
    SubLayerManager() = default;

    void addCurSubTag(Node* panel, ShowSubLayerType type);
    void returnToLastVisit();
    void hideShown();

    kUIMenuTag curTag{}, prevTag{};
    std::vector<Ref<Node>> menuNav;
};
