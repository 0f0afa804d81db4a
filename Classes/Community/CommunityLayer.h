// The root of the town scene. It loads behind a progress bar, and then holds the map, the controls above it,
// the notices, the town's clock, and the node in which the router opens panels. The maps of the great bosses
// get the boss's own controls in place of the town's.
//
// While a story clip plays it posts "TOWN_MOVIE_NOTE": with false at its start, with true at its end.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "Tutorial/MovieClip.h"
#include "Utility/byte_array.h"
#include "engine/layer.h"
#include "engine/notifications.h"

#include <deque>

class CCBCommunityHeroSprite;
class CmtBtnLayer;
class CmtMap;
class FindRoadControl;
struct cli_user_get_platform_bonus_out;

class CommunityLayer : public Layer, public MovieOver {
public:
    static constexpr int startJudgeTag = 325;

    // The town, and the place in it after a battle, come from the player's state.
    static CommunityLayer* create(bool isFromMission) { return new CommunityLayer(isFromMission); }

    const u32 communityId; // the town or the boss's map that it shows

    Node* getMenuNode() const { return menuNode; }
    Node* showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type);
    kUIMenuTag panelAfterBattle{}; // opens once the town has loaded

    // All are null while it is loading, and the last three on a boss's map.
    CmtMap* getMap() const { return map; }
    Node* getHero() const;
    Node* getNoticeNode() const { return noticeNode; }
    CmtBtnLayer* getBtnLayer() const { return btnLayer; }
    CCBCommunityHeroSprite* getHeadBlock() const { return headBlock; }
    FindRoadControl* getGuide() const { return guide; }

    void stopHero();
    void onMovieOver(bool finished) override;

    bool getisFromMission() const { return isFromMission; } // the player has come from a battle

private:
    explicit CommunityLayer(bool isFromMission);
    void onExit() override;
    bool onBackKey() override;

    void createCommunity();
    void loadCommunityView();
    void createUI();
    Node* addFixture(const std::string& className, Point position = {});

    void userLevelUp();
    void renew();
    void celebrateLevel(ShowSubLayerType type);
    void showTaskActionAfterLevelUpAward();
    void showPanelAfterBattle(bool hasFought);

    void onHeroStopped();
    void onHeroStartedRunning();
    void showTaskDoneEffect();
    void showWantedTaskEffect();
    void getOnlineBonus(const cli_user_get_platform_bonus_out* claim);

    const bool isFromMission;
    bool hasJustFought;     // until it has seen to what follows a battle
    bool skipsWantedEffect; // the first after a login tells nothing new

    Node* const menuNode;
    CmtMap* map = nullptr;
    Node* noticeNode = nullptr;
    CmtBtnLayer* btnLayer = nullptr;
    CCBCommunityHeroSprite* headBlock = nullptr;
    FindRoadControl* guide = nullptr;
    std::deque<Observer> observers;
};
