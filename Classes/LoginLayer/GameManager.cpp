/*
 * Swaps one scene for another and keeps weak links to the town or battle on show. A switch runs
 * through replaceScene(), which clears the old scene with leaveScene(), then asks the factory set
 * for the type for a root node and adds the shared overlays. Factories must therefore be set
 * before the first switch. The ways back to the login meet in bdBackLogin(), which cuts the link
 * to the server before the switch and forgets the player after it.
 */
#include "LoginLayer/GameManager.h"

#include "Community/CommunityLayer.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/NativeEntries.h"
#include "LoginLayer/QzHttpBridge.h"
#include "LoginLayer/QzHttpLogin.h"
#include "Network/CMDProcessor.h"
#include "Network/MessageHandler.h"
#include "Network/Messages/Town.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ResourcesManager.h"
#include "Tutorial/MovieClip.h"
#include "Tutorial/QzTutorialLayer.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/pictures.h"
#include "engine/timers.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"
#include "platform/ThirdPlatform.h"

using LocalLanguage::getLocalString;

namespace {

// Beneath all else in a scene. A back key that nobody wants asks whether to quit, as the phone's own does.
struct ExitKey : Layer {
    static constexpr int zOrder = -1;

    bool onBackKey() override {
        NativeEntries::gameExit();
        return true;
    }
};

} // namespace

GameManager* GameManager::sharedInstance() {
    static auto* const instance = forever(new GameManager);
    return instance;
}

GameManager::GameManager() { MessageHandler::shareMessageHandler(); }

// Only the tables decide the result; the resources come first and report nothing here.
bool GameManager::init() {
    logLine("Mem---before GameManager::init: %f", usedMemory());
    ResourcesManager::initResources();
    logLine("Mem---after resource init: %f", usedMemory());
    return GameData::loadAllConf();
}

bool GameManager::isMemorySizeEnough() {
    constexpr double neededMegabytes = 100;
    // Counts what the game already uses as well as what is free, so memory taken before the check
    // does not tell against the device: 30 used and 80 free make 110 and pass, 30 and 60 make 90
    // and bring up the box.
    const double megabytes = usedMemory() + availableMemory();
    if (megabytes >= neededMegabytes) return true;

    Device::showMessageBox(LocalLanguage::formatLocalString("device_memory_not_enough", megabytes),
                           "Memory Not Enough");
    return false;
}

// Scenes

void GameManager::setSceneFactory(SceneType type, SceneFactory factory) {
    // A second factory for the same type replaces the first.
    factories[type] = std::move(factory);
}

void GameManager::replaceScene(SceneType type, bool flag, int value) {
    // Must come first: it reads the hero's place from the old town and frees the two overlays for
    // their new parent.
    leaveScene();
    if (type != SceneType::login) LoginController::sharedInstance()->removeLoginLayer();
    // Both are set before the factory runs, so a root can already ask for them while it is being
    // built.
    sceneType = type;
    sceneValue = value;

    Scene* const scene = Scene::create();
    Director::replaceScene(scene);

    const auto factory = factories.find(type);
    // A type without a factory, or a factory that returns null, leaves a scene with only the exit
    // key and the overlays.
    if (Node* const root = factory == factories.end() ? nullptr : factory->second(flag, value)) {
        // A cast that does not fit yields null, so a root that is neither town nor battle leaves
        // both links empty. They are set only after the factory has returned; code that runs while
        // the root is built must not count on them.
        setCommunityLayer(dynamic_cast<CommunityLayer*>(root));
        setBattleLayer(dynamic_cast<RunningBattle*>(root));
        scene->addChild(root);
    }
    scene->addChild(new ExitKey, ExitKey::zOrder);
    scene->addChild(QzTutorialLayer::getInstance(), QzTutorialLayer::zOrder);
    scene->addChild(QzTopLayer::getInstance(), QzTopLayer::zOrder);
}

void GameManager::leaveScene() {
    // Has to precede the clearing of the link below. Without a town or a hero the saved place
    // stays as it was.
    if (const Node* const hero = town ? getCommunityLayer()->getHero() : nullptr)
        UserDataEx::shareInstance()->savedPos = hero->position;
    town = nullptr;
    battle = nullptr;

    for (Node* const overlay :
         std::initializer_list<Node*>{QzTopLayer::getInstance(), QzTutorialLayer::getInstance()}) {
        overlay->removeAllChildren();
        // The same two overlays serve scene after scene: only their children go, and they are
        // detached without cleanup, since replaceScene() adds them again at once.
        overlay->detach(Cleanup::no);
    }
    if (Scene* const scene = Director::nextScene()) scene->removeAllChildren();
    // Comes last, because pictures count as unused only when the nodes that show them are gone.
    Pictures::dropUnused();
}

void GameManager::enterLoginLayer(bool now) {
    OnlineManager::sharedManager()->resetBillInfos();
    if (now) bdBackLogin();
    else scheduleFree(this, &GameManager::bdBackLogin, after(1));
}

// Any request would connect again, and a connection with a role logs that role in.
void GameManager::leaveServer() {
    // Drops a delayed return that is still pending. If enterLoginLayer(false) is followed by
    // enterLoginLayer(true) within the second, the login is entered once, not twice.
    unschedule(this, &GameManager::bdBackLogin);
    unscheduleAll(QzHttpLogin::getInstance()); // it may be about to repeat a login
    UserData* const user = UserData::sharedInstance();
    OnlineManager* const online = OnlineManager::sharedManager();
    // A role of -1 means that nobody is playing; LogicManager tests for it before it logs in or
    // reacts to the foreground.
    user->loginRoleId = user->zoneId = -1;
    unschedule(online, &OnlineManager::heartbeat);
    online->setInLoginUI(true);
    CMDProcessor* const processor = CMDProcessor::sharedInstance();
    // A deliberate logout keeps its own status; doLogout() has set it just before it comes here.
    if (processor->getConnectStatus() != ConnectStatus::loggedOut)
        processor->setConnectStatus(ConnectStatus::lost);
    processor->recieveAllCommandSUCCCosKickoffOrBackToLogin();
}

void GameManager::bdBackLogin() {
    leaveServer();
    // Empties the old scene before its player's data is reset below. The login's root is built
    // while that data still stands.
    replaceScene(SceneType::login);

    // The next player is told nothing that was meant for this one, and his maps begin in his own town.
    UserData::sharedInstance()->resetData();
    QzTutorialLayer::getInstance()->clearTutorial();
}

void GameManager::enterWorldBossCommunity(int bossKind) { changeMap(bossKind, false); }

void GameManager::exitWorldBossCommunity(bool fromBattle) { changeMap(UserData::inTown, fromBattle); }

// Stays on the same map number and changes only the type of map. The id sent to the server is read
// back after it was set, so these steps must keep their order.
void GameManager::changeMap(int mapType, bool fromBattle) {
    UserData* const user = UserData::sharedInstance();
    user->setCurCommunityID(user->curMapId, mapType);
    OnlineManager::sharedManager()->userActionToOnline(0, 0, TownAction::enters, user->getCurCommunityID());
    replaceScene(SceneType::town, fromBattle);
}

void GameManager::restartBattle() {
    if (battle) battle->restartBattle();
}

void GameManager::doLogout() {
    SDKInterface* const sdk = SDKInterface::getInstance();
    sdk->setLoginState(false);
    sdk->submitLoginGameRole(SDKInterface::roleLeft);
    // Set before the return to the login, or leaveServer() would mark the connection as lost
    // instead.
    CMDProcessor::sharedInstance()->setConnectStatus(ConnectStatus::loggedOut);
    enterLoginLayer(true);
}

// The current scene's layers

CommunityLayer* GameManager::getCommunityLayer() const {
    // The plain cast will do because town is only ever set from a CommunityLayer; null stays null.
    return static_cast<CommunityLayer*>(static_cast<Node*>(town));
}

void GameManager::setCommunityLayer(CommunityLayer* layer) { town = layer; }

Node* GameManager::getServerStartJudgeNode() const {
    return town ? town->getChildByTag(CommunityLayer::startJudgeTag) : nullptr;
}

Node* GameManager::getBattleMapLayer() const { return battle ? battle->getMapLayer() : nullptr; }

// Panels

Node* GameManager::showLayerWithMenuType(kUIMenuTag tag, ShowSubLayerType type) {
    return town ? getCommunityLayer()->showSubLayerByTag(tag, type) : nullptr;
}

void GameManager::showRechargeLayer() { OcProxy::Inst()->showRechargeLayer(); }

// Outside the town the panels and the hero are skipped, but the search target, the task tips, the
// clip and the tutorial are cleared all the same.
void GameManager::removeAllSubLayersAndResetHero() {
    Node* const clip = QzTopLayer::getInstance()->getChildByTag(MovieClip::clipTag);
    if (CommunityLayer* const layer = getCommunityLayer()) {
        SubLayerManager::getInstance()->removeAllSubLayers();
        layer->stopHero();
        if (clip) layer->onMovieOver(true); // or its controls would stay hidden
    }
    UserData::sharedInstance()->resetFindTarget();
    featureHooks().checkShowTaskTips(false);
    if (clip) clip->removeFromParent();
    QzTutorialLayer::getInstance()->clearTutorial();
}

void GameManager::showMovie(int taskId, kClipState state) {
    MovieClip* const clip = MovieClip::create(taskId, state, getCommunityLayer());
    // The tag is how removeAllSubLayersAndResetHero() finds the clip again.
    QzTopLayer::getInstance()->addChild(clip, 0, MovieClip::clipTag);
}

void GameManager::showMemError(const std::string& where) {
    logLine("Caught a failure in %s", where.c_str());
    QzString report;
    report.set("mem_error", where);
    QzHttpBridge::getInstance()->sendData(report);

    QzMessageBox* const box =
        QzMessageBox::create(QzMessageBox::okOnly,
                             getLocalString("word_tip"),
                             getLocalString("server_fail_retry"),
                             {ThirdPlatform::getInstance(), &ThirdPlatform::onMemError});
    box->setOKBtnText(getLocalString("connect_fail"));
    box->showMessageBox();
}
