// The one way from scene to scene, and what belongs to the current one: the town or the battle. A switch may
// start inside a callback of any node that it removes. Main thread only.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "LoginLayer/RunningBattle.h"
#include "engine/node.h"

#include <map>

class CommunityLayer;
enum class kClipState;

enum class SceneType { login, town, battle, memoryDebug, loading, pvpBattle, logo };

class GameManager : public Object {
public:
    static GameManager* sharedInstance();

    bool init();               // loads the resources and every table; false when the game cannot go on
    bool isMemorySizeEnough(); // if not, the system's own box says so

    // Scenes

    // Makes a scene's root layer from the two arguments of replaceScene(). The launch code brings them.
    using SceneFactory = std::function<Node*(bool flag, int value)>;
    void setSceneFactory(SceneType type, SceneFactory factory);

    // The new root layer and both overlays, emptied, stand at once; they come on stage when the frame ends.
    // The flag tells the town that a battle has just ended; the value is a battle's mission.
    void replaceScene(SceneType type, bool flag = false, int value = 0);
    SceneType getSceneType() const { return sceneType; }
    int getSceneValue() const { return sceneValue; }

    void leaveServer();             // and drop what is still on its way from there
    void enterLoginLayer(bool now); // else in a second. It forgets the player.
    void enterCommunity() { replaceScene(SceneType::town); }
    void enterBattleLayer(int missionId) { replaceScene(SceneType::battle, false, missionId); }
    void exitBattleLayer() { replaceScene(SceneType::town, true); }
    void enterWorldBossCommunity(int bossKind); // a UserData::MapType
    void exitWorldBossCommunity(bool fromBattle);
    void restartBattle();

    void doLogout(); // also from the channel's SDK
    void backToLoginLayer() { enterLoginLayer(true); }

    // The current scene's layers. Each is null in all other scenes.

    CommunityLayer* getCommunityLayer() const;
    void setCommunityLayer(CommunityLayer* layer);
    Node* getServerStartJudgeNode() const;

    template <class Battle = RunningBattle> Battle* getBattleLayer() const {
        return dynamic_cast<Battle*>(static_cast<RunningBattle*>(battle));
    }
    void setBattleLayer(RunningBattle* layer) { battle = layer; }
    Node* getBattleMapLayer() const;

    // Panels

    Node* showLayerWithMenuType(kUIMenuTag tag, ShowSubLayerType type); // null outside the town
    void showRechargeLayer();
    void showGetGoldLayer() { showLayerWithMenuType(kUIMenuTag(336), ShowSubLayerType::fresh); }
    void showMovie(int taskId, kClipState state);
    void showRoleLayer(int first, int second, int third); // the bag, with these show parameters
    void removeAllSubLayersAndResetHero();                // also ends a story clip and the tutorial's tips

    // Reports a failure to the account service, and offers only to end the game.
    void showMemError(const std::string& where);

    // From a goal to the way there: the hero walks, or a panel opens. In the town only (FindRoad.cpp).

    bool findRoadByType(int type, int parameter); // a task's finish type; false for an unknown one
    void helperFindRoad(int type, ShowSubLayerType mode);
    void taskFindRoad(int taskId);
    bool wantedTaskFindRoad(int taskId);
    bool getFinishTask(); // whether the task that is followed waits to be taken or handed in

    int onActivityLayerGetActivityId() const { return activityId; } // that the hub was last opened for

    // Notes from one scene to the next. The first two are cleared by reading them.

    bool getIsOpenCCBPrestigeShop() { return std::exchange(openPrestigeShop, false); }
    void setIsOpenCCBPrestigeShop(bool open) { openPrestigeShop = open; }
    bool getIsShowLvupAward() { return std::exchange(showLevelUpAward, false); }
    void setIsShowLvupAward(bool show) { showLevelUpAward = show; }
    bool getHaveShowLvupAward() const { return levelUpAwardShown; } // meanwhile the tutorial waits
    void setHaveShowLvupAward(bool shown) { levelUpAwardShown = shown; }

private:
    GameManager();

    void leaveScene();
    void bdBackLogin();
    void changeMap(int mapType, bool fromBattle);

    std::map<SceneType, SceneFactory> factories;
    SceneType sceneType = SceneType::logo;
    int sceneValue = 0;
    Weak<Node> town;
    Weak<RunningBattle> battle;

    int activityId = 0;
    bool openPrestigeShop = false;
    bool showLevelUpAward = true;
    bool levelUpAwardShown = false;
};
