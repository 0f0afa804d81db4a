// The root of the town scene. It loads behind a progress bar, and then holds the map, the controls above it,
// the notice bar, the town's clock, and the node in which the router opens panels.
#pragma once

#include "Community/MenuTag.h"
#include "engine/layer.h"

class CommunityLayer : public Layer {
public:
    static constexpr int startJudgeTag = 325;

    // The town, and the place in it after a battle, come from the player's state.
    static CommunityLayer* create(bool isFromMission) { return new CommunityLayer(isFromMission); }

    Node* getMenuNode() const { return menuNode; }
    Node* showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type);

    Node* getHero() const; // null while it is loading
    void stopHero();

    bool getisFromMission() const { return isFromMission; }
    void setisFromMission(bool fromMission) { isFromMission = fromMission; }

private:
    explicit CommunityLayer(bool isFromMission);

    bool isFromMission;
    Node* const menuNode;
};
