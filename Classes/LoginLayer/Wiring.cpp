/*
 * wireGame() gives GameManager its scene factories and assigns callables to the hook objects;
 * their bodies run only when somebody calls them. Most look up their target at that moment through
 * game(), town() and online(), so a hook filled at launch still reaches the current town or
 * battle, and those that need the town test it for null first. LogicManager and CmtPlayersData are
 * exceptions: their pointers are bound while the hooks are filled. A hook may be called only after
 * its fill function has run.
 */
#include "LoginLayer/Wiring.h"

#include "BattleScene/BattleLayer.h"
#include "BattleScene/SportLayer.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CmtLayer/CmtPlayersData.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/NoticeNode.h"
#include "Community/FindRoadControl.h"
#include "Community/Mission/FightStart.h"
#include "Community/Mission/RaidManager.h"
#include "Community/Recharge/RechargeManger.h"
#include "Community/StartServer/ServerStartJudgeNode.h"
#include "Community/bodyguard/BodyGuardData.h"
#include "Controlls/OverlayHooks.h"
#include "Controlls/PanelHooks.h"
#include "GameHooks.h"
#include "Global.h"
#include "LoginLayer/CCBBulletinLayer.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/GameManager.h"
#include "LoginLayer/LoadingLayer.h"
#include "LoginLayer/LogicManager.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/LogoLayer.h"
#include "LoginLayer/MemoryDebugLayer.h"
#include "LoginLayer/QzHttpLogin.h"
#include "Network/OnlineManager.h"
#include "Tutorial/TutorialHooks.h"
#include "UserData.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "engine/director.h"
#include "platform/PlatformHooks.h"

namespace {

GameManager* game() { return GameManager::sharedInstance(); }
// Null while there is no town layer. Ask again at each use and keep no copy: the hooks are filled
// once, but this answer changes.
CommunityLayer* town() { return game()->getCommunityLayer(); }
OnlineManager* online() { return OnlineManager::sharedManager(); }

void addScenes() {
    game()->setSceneFactory(SceneType::logo, [](bool, int) { return LogoLayer::create(); });
    game()->setSceneFactory(SceneType::login,
                            [](bool, int) { return LoginController::sharedInstance()->creatLayer(); });
    game()->setSceneFactory(SceneType::town,
                            [](bool fromBattle, int) { return CommunityLayer::create(fromBattle); });
    game()->setSceneFactory(SceneType::battle,
                            [](bool, int mission) { return BattleLayer::create(mission); });
    game()->setSceneFactory(SceneType::pvpBattle, [](bool, int) { return SportLayer::create(); });
    // Here the number is no mission: 1 makes the loading layer, and any other value, such as 0 or
    // 2, answers nullptr.
    game()->setSceneFactory(SceneType::loading,
                            [](bool, int shown) { return shown == 1 ? LoadingLayer::create() : nullptr; });
    game()->setSceneFactory(SceneType::memoryDebug, [](bool, int) { return MemoryDebugLayer::create(); });
}

void fillGameHooks(GameHooks& hooks) {
    hooks.tellOfDamagedFiles = [] {
        Device::showMessageBox(LocalLanguage::getLocalString("xmlencrypt_1"),
                               LocalLanguage::getLocalString("xmlencrypt_2"));
    };
    hooks.townHero = [] { return town() ? town()->getHero() : nullptr; };
    // Goes through a hook that fillTaskGuideHooks() sets later in wireGame(). That order does no
    // harm, because featureHooks() is asked when this is called and not now.
    hooks.checkShowTaskTips = [] { featureHooks().checkShowTaskTips(true); };

    hooks.requestBag = [] { online()->userGetPackageToOnline(); };
    hooks.requestTaskList = [] { online()->userGetTaskList(); };
    hooks.requestEnergyRecovery = [] { return online()->userRecoverEneryToOnline() > 0; };
    hooks.requestHidePlayer = [](bool hidden) { online()->userHidePlayer(hidden); };
    hooks.requestMissions = [](u32 mapId) { online()->userGetMissionToOnline(mapId, 0); };
    hooks.requestHardMissions = [](u32 mapId) { online()->userGetHardMissionToOnline(mapId, 0); };
    hooks.requestVillaInfo = [](u32 userId) { online()->userGetVillaInfo(userId); };
}

void fillNetworkHooks(NetworkHooks& hooks) {
    hooks.enterLoginLayer = [] { game()->enterLoginLayer(true); };
    hooks.enterCommunity = [] { game()->enterCommunity(); };
    hooks.enterWorldBossCommunity = [](int bossKind) { game()->enterWorldBossCommunity(bossKind); };
    hooks.exitWorldBossCommunity = [] { game()->exitWorldBossCommunity(false); };
    hooks.isInTown = [] { return town() != nullptr; };
    // Answers a copy of the status, or an empty optional without a battle, so the caller holds no
    // pointer into the battle layer. The copy does not follow the fight; ask again for fresh
    // values.
    hooks.battle = []() -> std::optional<BattleStatus> {
        if (const RunningBattle* const battle = game()->getBattleLayer()) return battle->status;
        return {};
    };
    hooks.taskFindRoad = [](int taskId) { game()->taskFindRoad(taskId); };
    hooks.getHaveShowLvupAward = [] { return game()->getHaveShowLvupAward(); };

    // Binds the method to the LogicManager at launch, so that object must live as long as the
    // hooks. The hook's arguments are passed on as they come, so the method's parameters have to
    // fit the hook's signature.
    const auto logic = [](auto method) { return std::bind_front(method, LogicManager::shareLogicManager()); };
    hooks.connectOnlineSuccess = logic(&LogicManager::connectOnlineSuccess);
    hooks.disconnectOnlineOnBattle = logic(&LogicManager::disconnectOnlineOnBattle);
    hooks.loginToOnlineSucc = logic(&LogicManager::loginToOnlineSucc);
    hooks.equipmentWashToOnlineSucc = logic(&LogicManager::equipmentWashToOnlineSucc);
    hooks.equipmentUpgradeToOnlineSucc = logic(&LogicManager::equipmentUpgradeToOnlineSucc);
    hooks.nerveUpgradeToOnlineSucc = logic(&LogicManager::nerveUpgradeToOnlineSucc);
    hooks.getCDTimeToOnlineSucc = logic(&LogicManager::getCDTimeToOnlineSucc);
    hooks.cancelCoolDownToOnlineSucc = logic(&LogicManager::cancelCoolDownToOnlineSucc);
    hooks.userCheatItemSucc = logic(&LogicManager::userCheatItemSucc);
    hooks.battleOverToOnlineSucc = logic(&LogicManager::battleOverToOnlineSucc);
    hooks.getCardPrizeToOnlineSucc = logic(&LogicManager::getCardPrizeToOnlineSucc);

    CmtPlayersData* const players = CmtPlayersData::sharedInstance();
    hooks.setPlayersCommunity = std::bind_front(&CmtPlayersData::setCommunity, players);
    hooks.setplayer = std::bind_front(&CmtPlayersData::setplayer, players);

    // Unlike the two above, this hook and those below it fetch their singleton at each call, so
    // filling them does not touch BodyGuardData or RechargeManger.
    hooks.setHorse = [](const List<escort_info>& caravans) {
        BodyGuardData::sharedInstance()->setHorse(caravans);
    };
    hooks.increaseHorse = [](const List<escort_info>& caravans) {
        BodyGuardData::sharedInstance()->increaseHorse(caravans);
    };
    hooks.addHorse = [](const escort_info& caravan) { BodyGuardData::sharedInstance()->addHorse(caravan); };

    hooks.resetRecharge = [](u32 seconds) { RechargeManger::sharedInstance()->reset(seconds); };
}

void fillPanelHooks(PanelHooks& hooks) {
    hooks.menuNode = [] { return town() ? town()->getMenuNode() : nullptr; };
    // Works only from a battle whose result has been received. With no battle, or while the result
    // is outstanding, the call is dropped silently.
    hooks.openInTown = [](int menuTag) {
        const RunningBattle* const battle = game()->getBattleLayer();
        if (battle && battle->status.resultReceived) returnToTown(kUIMenuTag(menuTag));
    };
    hooks.showRoleLayer = [](int first, int second, int third) {
        GameManager::sharedInstance()->showRoleLayer(first, second, third);
    };
    // The town or its button bar may be missing, and either gives nullptr before getBtnByTag() is
    // reached.
    hooks.menuButton = [](int menuTag) {
        const CmtBtnLayer* const bar = town() ? town()->getBtnLayer() : nullptr;
        return bar ? bar->getBtnByTag(kUIMenuTag(menuTag)) : nullptr;
    };
    hooks.stopMapEffect = [] {
        if (town() && town()->getMap()) town()->getMap()->stopEffect();
    };
}

void fillTaskGuideHooks(FeatureHooks& hooks) {
    // Turns a FindRoadControl method without parameters into a callable that takes any arguments
    // and drops them, so one helper fits hooks of different signatures: checkShowTaskTips(true)
    // from fillGameHooks() arrives as checkShowTaskTips(). The guide is looked up at each call,
    // and without a town or a guide nothing happens.
    const auto guide = [](void (FindRoadControl::*method)()) {
        return [method](auto...) {
            if (FindRoadControl* const control = town() ? town()->getGuide() : nullptr) (control->*method)();
        };
    };
    hooks.findRoad = guide(&FindRoadControl::findRoad);
    hooks.checkShowTaskTips = guide(&FindRoadControl::checkShowTaskTips);
    hooks.hideTaskTips = guide(&FindRoadControl::hideTaskTips);
}

void fillMissionHooks() {
    RaidManager::sharedInstance(); // which hears of a raid before the player is in the town
    // The inner mayFight is the free function and not this hook, so nothing calls itself.
    featureHooks().mayFight = [](int missionId) { return mayFight(FightNeeds::of(missionId)); };
}

// Builds a new summary at each call, so gold gained since the last one is in the next. It reads
// through hero and ex without a test, so both must exist before the platform asks for the role.
RoleSummary currentRole() {
    const UserData* const user = UserData::sharedInstance();
    return {.id = user->userId,
            .name = user->nickname,
            .level = i32(user->hero->getLV()),
            .vipLevel = user->getVipLevel(),
            .gold = user->getGold(),
            .createTime = user->ex->roleCreateTime,
            .zoneId = user->zoneId,
            .zoneName = user->zoneName};
}

void fillPlatformHooks(PlatformHooks& hooks) {
    hooks.role = currentRole;
    hooks.kitCredentials = [] {
        return KitCredentials{.appKey = Deployment::get("kit_app_key"),
                              .appSecret = Deployment::get("kit_app_secret"),
                              .privateKey = Deployment::get("kit_private_key"),
                              .loginServerUrl = Deployment::get("kit_login_url")};
    };
    hooks.localText = [](const std::string& key, const std::string& argument) {
        return LocalLanguage::formatLocalString(key, argument);
    };

    // The plain numbers are cast without a check, so a caller must pass values that the two types
    // define.
    hooks.openMenu = [](int tag, int mode) {
        game()->showLayerWithMenuType(kUIMenuTag(tag), ShowSubLayerType(mode));
    };

    hooks.knowsAccountService = [] { return !Global::_login_url.empty(); };
    hooks.loginWithToken = [](const std::string& token) { QzHttpLogin::getInstance()->loginSDK(token); };
    hooks.doLogout = [] { game()->doLogout(); };
    hooks.returnToLogin = [] { game()->enterLoginLayer(true); };
    hooks.endGame = Director::end;

    hooks.checkBill = [](i32 billId, const std::string& billNo) {
        online()->userCheckPayBillNo(billId, billNo);
    };
    hooks.requestOpenBills = [] { online()->userGetBillNoList(); };
}

} // namespace

// fillTaskGuideHooks() and fillMissionHooks() both write to featureHooks(), but to different
// members, so neither undoes the other. Keep to that when adding hooks: a second assignment to one
// member silently replaces the first.
void wireGame() {
    addScenes();

    fillGameHooks(gameHooks());
    fillNetworkHooks(networkHooks());
    fillPanelHooks(panelHooks());
    fillPlatformHooks(platformHooks());
    fillTaskGuideHooks(featureHooks());
    fillMissionHooks();

    // These serve several rooms each, and bring their own shares.
    fillOverlayHooks();
    fillTutorialHooks();
    ServerStartJudgeNode::fillHooks();
    NoticeNode::fillNetworkHooks();
    CCBBulletinLayer::fillPlatformHooks();
}
