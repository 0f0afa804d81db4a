/*
 * Starts the game and carries it through the background. A launch goes from the random seed and
 * the texts through the server settings and shared values to the wiring, and ends with the logo
 * scene. Going to the background halts the director and the music and records the time; the return
 * takes these up again as far as the game's own pause and the music switch allow.
 */
#include "LoginLayer/AppDelegate.h"

#include "AudioResource.h"
#include "Global.h"
#include "LoginLayer/CCBLoginLayer.h"
#include "LoginLayer/GameManager.h"
#include "LoginLayer/LogicManager.h"
#include "LoginLayer/NativeEntries.h"
#include "LoginLayer/ServerConfig.h"
#include "LoginLayer/Wiring.h"
#include "TimerManager.h"
#include "Utility/CommonUtility.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/random.h"
#include "platform/DesktopHost.h"
#include "platform/PluginChannel.h"

Application* createApplication() {
    // Made at the first call and kept until the process ends, so the pointer handed out stays
    // valid.
    static AppDelegate application;
    return &application;
}

void logTime(const char* what) {
    logLine(
        "The Current Time is %lld milliseconds when %s", static_cast<long long>(Clock::milliseconds()), what);
}

void AppDelegate::launched() {
    Random::seed(Clock::milliseconds());
    logTime("the game is launched");

    CommonUtility::setSearchpath(); // and with it the texts
    if (const std::string server = Device::launchOption("server"); !server.empty())
        Deployment::setHosts(server);
    ServerConfig::init();
    Global::_login_url.clear(); // a later start in the same process asks anew
    CCBLoginLayer::ms_bFirstEnter = true;
    // Loads the numerals from the texts, so it has to come after setSearchpath, like the title on
    // the next line.
    Global::initGlobalParams(Director::designSize().width, Director::designSize().height);
    DesktopHost::getInstance()->appName = LocalLanguage::getLocalString("game_title");

    wireGame();
    AudioResource::shareAudioResource(); // from now on buttons click
    PluginChannel::getInstance()->loadDesktopKit();
    NativeEntries::keepAnswersFresh();

    GameManager::sharedInstance()->leaveServer(); // an earlier run in the same process may still be there
    GameManager::sharedInstance()->replaceScene(SceneType::logo);
}

void AppDelegate::enteredBackground() {
    // Notes whether the game was already paused before pausing it here. Without this, coming back
    // would also end a pause that was there before.
    wasPaused = Director::isPaused();
    Director::pause();
    Audio::pauseMusic();
    TimerManager::getInstance()->recordLeaveTime();
}

void AppDelegate::enteredForeground() {
    if (!wasPaused) Director::resume();
    LogicManager::shareLogicManager()->enterForeground();
    // The switch is asked again on return, so music that is turned off stays silent.
    if (AudioResource::shareAudioResource()->getIsBgMusicOpen()) Audio::resumeMusic();
    TimerManager::getInstance()->calculateTime();
}
