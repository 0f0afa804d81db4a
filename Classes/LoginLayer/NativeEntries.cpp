/*
 * Carries calls from the phone's side into the game, and answers back, across threads. Commands
 * that touch the game copy their arguments into a lambda, which postToMain runs later on the main
 * thread. Questions read a copy of Answers, which refreshAnswers renews each frame under
 * answersGuard; until keepAnswersFresh has started that timer, they get the defaults, such as zone
 * -1. setUserToken, setServerInfo and finish act at once, on the caller's thread.
 */
#include "LoginLayer/NativeEntries.h"

#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "Network/MessageHandler.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ActivityConf.h"
#include "ResourcesManager/GameData.h"
#include "Rules/MissionRules.h"
#include "Rules/PastimeRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/director.h"
#include "engine/main_thread.h"
#include "engine/timers.h"
#include "platform/SDKInterface.h"
#include "platform/ThirdPlatform.h"

namespace {

struct Answers {
    i64 serverTime = 0;
    i32 minutesToFullEnergy = 0;
    i32 zoneId = -1;
    std::string worldBossTimes;
};

std::mutex answersGuard;
// Made on first use and never destroyed, so that a late call from another thread still finds it.
// Hold answersGuard for as long as the reference is used.
Answers& latestAnswers() {
    static auto* const answers = new Answers;
    return *answers;
}

// Returns a copy, so the lock is already released when the caller looks at a field.
Answers answers() {
    const std::scoped_lock lock(answersGuard);
    return latestAnswers();
}

i32 minutesToFullEnergy(const UserData& user) {
    using namespace MissionRules;
    if (user.getEnery() >= user.getMaxEnery()) return 0;

    // The periods still to come after the running one. The early return ensures that at least 1 is
    // missing, so the - 1 cannot wrap. If 5 were missing and a period gave 2, (5 - 1) / 2 = 2 more
    // would follow, three in all.
    const u32 furtherPeriods = (user.getMaxEnery() - user.getEnery() - 1) / energyPerPeriod;
    // Adds what is left of the running period, a negative rest counting as 0, and cuts the seconds
    // to whole minutes: 119 give 1.
    return (furtherPeriods * energyPeriod + std::max(user.getEneryTime(), 0)) / 60;
}

// Stays empty when the activity has no configuration or no windows.
std::string worldBossTimes() {
    std::string times;
    if (const ActivityConf_t* const activity = GameData::getActivityConf(Pastimes::bossActivity)) {
        for (const StartEnd_t& window : activity->start_end_time)
            times += (times.empty() ? "" : ";") + std::to_string(window.start);
    }
    return times;
}

void refreshAnswers() {
    const UserData& user = *UserData::sharedInstance();
    // Gathered before the lock is taken, so that other threads wait only for the move.
    // Global::_begin_time stands in while serverTime is still 0.
    Answers fresh = {.serverTime = user.ex->serverTime != 0 ? user.ex->serverTime : Global::_begin_time,
                     .minutesToFullEnergy = minutesToFullEnergy(user),
                     .zoneId = user.zoneId,
                     .worldBossTimes = worldBossTimes()};
    const std::scoped_lock lock(answersGuard);
    latestAnswers() = std::move(fresh);
}

} // namespace

void NativeEntries::keepAnswersFresh() {
    scheduleFree(
        GameManager::sharedInstance(), [](GameManager*) { refreshAnswers(); }, everyFrame());
}

// About the device

void NativeEntries::setUserToken(const UserToken& token) { OcProxy::Inst()->setUserToken(token); }

void NativeEntries::setSdPath(const std::string& path) {
    postToMain([path] {
        constexpr auto ending = ".png"; // apart, or the build would take these for pictures to draw
        // Nothing is put between path and name, so the path has to end in a slash: "/sdcard/"
        // gives "/sdcard/pramo_share.png".
        Global::_android_sd_path = path.empty() ? "" : path + "pramo_share" + ending;
        Global::_android_sd_path_weixin = path + "pramo_share_wx" + ending;
        logLine("android_sd_path==%s", Global::_android_sd_path.c_str());
    });
}

void NativeEntries::setAndroidVersionCode(i32 code) {
    logLine("set versionCode=%d", code);
    postToMain([code] { Global::_android_version_code = code; });
}

void NativeEntries::setServerInfo(const KoreaServerInfo& server) { OcProxy::Inst()->addServerInfo(server); }

// For the phone's reminders

i64 NativeEntries::getServerTime() {
    const i64 time = answers().serverTime;
    logLine("server_time=%lld", static_cast<long long>(time));
    return time;
}

i32 NativeEntries::getStaminaRecover() { return answers().minutesToFullEnergy; }

i32 NativeEntries::getUserZoneId() { return answers().zoneId; }

std::string NativeEntries::getWorldBossTime() { return answers().worldBossTimes; }

// The channel's SDK

void NativeEntries::sdkInit() {
    postToMain([] { SDKInterface::getInstance()->init(); });
}

void NativeEntries::initSDKEnvCbk() {
    postToMain([] { post("LOGO_INITSDK_CALLBACK"); });
}

void NativeEntries::commandToNative(i32 type, const std::optional<std::string>& text) {
    postToMain([type, text] { ThirdPlatform::getInstance()->handleJavaMsg(type, text); });
}

void NativeEntries::changeAccount() {
    postToMain([] { GameManager::sharedInstance()->enterLoginLayer(false); });
}

void NativeEntries::removeWaiting() {
    postToMain([] { QzTopLayer::getInstance()->RemoveWaiting(); });
}

// Paying

void NativeEntries::onOpenShop() {
    logLine("onOpenShop=======");
    postToMain([] { GameManager::sharedInstance()->showRechargeLayer(); });
}

void NativeEntries::onPayOK(i32 billId, const std::string& billNo) {
    // billNo is captured by value, since the caller's string may be gone by the time the lambda
    // runs.
    postToMain([billId, billNo] { OnlineManager::sharedManager()->userCheckPayBillNo(billId, billNo); });
}

// Adds no gold itself: the new balance is asked for, and so are the counts of the recharge events.
void NativeEntries::qqPaySuccessCb() {
    postToMain([] {
        OnlineManager* const online = OnlineManager::sharedManager();
        UserData* const user = UserData::sharedInstance();
        online->userGetGoldBalance();
        online->getEventCountToOnline(DailyEvent::tripleRecharge);
        if (user->ex->secondRecharge == 0 && user->getVipLevel() > 0)
            online->getEventCountToOnline(DailyEvent::secondRecharge);
        user->ex->startGratitude();
    });
}

// Leaving

void NativeEntries::gameExit() {
    postToMain([] {
        // A true answer means that the SDK sees to the leaving, so the game's own box is not
        // shown.
        if (SDKInterface::getInstance()->sdkExit()) return;
        // The captions are swapped: the OK button reads as cancel and is given no action, while
        // the cancel button carries the exit and calls exitApp.
        MessageHandler::shareMessageHandler()->postMsgBox(
            {.kind = MessageBox::okAndCancel,
             .title = LocalLanguage::getLocalString("word_tip"),
             .text = LocalLanguage::getLocalString("exit_info"),
             .okCaption = LocalLanguage::getLocalString("word_cancel"),
             .cancelCaption = LocalLanguage::getLocalString("txt_exit"),
             .onCancel = [] { OcProxy::Inst()->exitApp(false); },
             .overWaiting = true});
    });
}

void NativeEntries::finish() { Director::end(); } // at once: in the background no posted work is done
