// The root of the town scene. It loads behind a progress bar, and then holds the map, the controls above it,
// the notices, the town's clock, and the node in which the router opens panels.
#pragma once

#include "Community/MenuTag.h"
#include "Tutorial/MovieClip.h"

class CmtMap;

class CommunityLayer : public Layer, public MovieOver {
public:
    static constexpr int startJudgeTag = 325;

    // The town, and the place in it after a battle, come from the player's state.
    static CommunityLayer* create(bool isFromMission) { return new CommunityLayer(isFromMission); }

    Node* getMenuNode() const { return menuNode; }
    Node* showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type);
    kUIMenuTag panelAfterBattle = MenuTag::none; // opens once the town has loaded

    // These three are null while it is loading.
    Node* getBtnLayer() const { return btnLayer; }
    Node* getNoticeNode() const { return noticeNode; }
    Node* getHero() const;

    void stopHero();
    void onMovieOver(bool finished) override;

    bool getisFromMission() const { return isFromMission; }
    void setisFromMission(bool fromMission) { isFromMission = fromMission; }

private:
    explicit CommunityLayer(bool isFromMission);

    void createCommunity();
    void showPanelAfterBattle();
    void onExit() override;

    bool isFromMission;
    Node* const menuNode;
    CmtMap* map = nullptr;
    Node* btnLayer = nullptr;
    Node* noticeNode = nullptr;
};
