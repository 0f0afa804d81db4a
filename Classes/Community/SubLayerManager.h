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

    // A panel on the way back. Most are built afresh when the player returns.
    struct Visit {
        kUIMenuTag tag;
        Ref<Node> retained;
    };

    static SubLayerManager* getInstance();

    // Answers the panel. Null outside the town, and for a tag that is locked, which a tip explains: then
    // nothing changes. Null also for a tag without a panel, which only closes the one that is shown.
    Node* showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type);

    // Opens the list in which the mission is, and turns that to it. All but the elite bosses lie over the map
    // of their chapter.
    void showMission(int missionId, ShowSubLayerType type = ShowSubLayerType::push);

    // Close a panel, and reopen the one before it.
    void removeSubLayer(Node* panel);
    bool removeSubLayer1(kUIMenuTag tag); // false, and it stays, when there is no way back at all

    // Builds the shown panel afresh, and later those on the way back: what they know is out of date.
    void renew();

    // Close what is shown, and forget the way back; neither does the other.
    void removeAllSubLayers();
    void cleanAllTag() { menuNav.clear(); }

    kUIMenuTag getCurTag() const { return curTag; }
    kUIMenuTag getPrevTag() const { return prevTag; }
    const std::vector<Visit>& getMenuNav() const { return menuNav; } // the oldest first
    bool checkInNav(kUIMenuTag tag, int* index = nullptr) const;     // the index of its oldest visit

    static bool isLocked(kUIMenuTag tag);      // its function is not open to the player yet
    static bool isRetainLayer(kUIMenuTag tag); // is found on return as it was left
    static bool canStandAlone(kUIMenuTag tag); // needs nothing from whoever opens it
    static bool noInsertNav(kUIMenuTag tag);

private:
    SubLayerManager() = default;

    void addCurSubTag(Node* panel, ShowSubLayerType type);
    void returnToLastVisit();

    kUIMenuTag curTag{}, prevTag{};
    std::vector<Visit> menuNav;
};
