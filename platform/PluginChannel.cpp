/*
 * Loads the kit's plug-ins, sends them the game's login, logout, exit and payment requests, and
 * turns their results into calls on the platform hooks. Until loading there is no user plug-in and
 * no payment plug-in, so requests have no effect. Results may arrive on another thread; those that
 * touch the channel's ordinary state are posted to the main thread first. A login takes two steps:
 * the plug-in's success only yields a token for the game, and setLoginState later records whether
 * the player is in.
 */
#include "platform/PluginChannel.h"

#include "engine/log.h"
#include "engine/main_thread.h"
#include "platform/DesktopKit.h"
#include "platform/OcProxy.h"
#include "platform/PlatformHooks.h"

#include <utility>

namespace {

constexpr std::int32_t toolBarPlace = 1;

// Has no lock, so it belongs to the main thread; work from other threads goes through
// postToChannel.
PluginChannel* instance = nullptr;

// One object for the whole run: it outlives a purge, and loadDesktopKit recognises it by its
// address.
KitAgent* desktopKit() {
    static auto* const kit = new DesktopKit;
    return kit;
}

// The channel may have been purged by the time that the main thread gets to it.
void postToChannel(std::function<void(PluginChannel&)> work) {
    // The instance is looked up when the work runs, not when it is posted. If the channel was
    // purged and made anew in between, the new one gets the work.
    postToMain([work = std::move(work)] {
        if (instance) work(*instance);
    });
}

const char* nameOfPayCode(int code) {
    static const std::map<int, const char*> names{
        {PayResultListener::kPaySuccess, "kPaySuccess"},
        {PayResultListener::kPayFail, "kPayFail"},
        {PayResultListener::kPayCancel, "kPayCancel"},
        {PayResultListener::kPayNetworkError, "kPayNetworkError"},
        {PayResultListener::kPayProductionInforIncomplete, "kPayProductionInforIncomplete"},
        {PayResultListener::kPayNowPaying, "kPayNowPaying"},
    };
    return names.contains(code) ? names.at(code) : nullptr;
}

} // namespace

PluginChannel* PluginChannel::getInstance() {
    // After a purge this makes a fresh channel, with the desktop kit and nothing loaded; another
    // kit has to be set again.
    if (!instance) instance = new PluginChannel;
    return instance;
}

// The pointer is null before the destructor starts, and a second purge deletes nothing.
void PluginChannel::purge() { delete std::exchange(instance, nullptr); }

PluginChannel::PluginChannel() : kit(desktopKit()) {}

PluginChannel::~PluginChannel() {
    // Has to come first: unloading drops the user plug-in through which destroy is called.
    destroy();
    unloadPlugins();
}

void PluginChannel::loadPlugins() {
    logLine("PluginChannel::loadPlugins");
    // The hook is asked at this moment, so it must be filled before loading, or the kit gets
    // default credentials.
    kit->init(platformHooks().kitCredentials());
    kit->loadAllPlugins();
    loaded = true;

    user = kit->getUserPlugin();
    if (user) user->setActionListener(this);
    payments = kit->getPaymentPlugins();
    for (const auto& [key, payment] : payments) payment->setResultListener(this);

    // A kit without a channel id leaves the one that OcProxy holds; otherwise the prefixed id
    // replaces it and is reported to Java.
    if (kit->getChannelId().empty()) return;
    const std::string channelId = "AnySdk@" + kit->getChannelId();
    OcProxy::Inst()->setChannelId(channelId);
    OcProxy::Inst()->onChannelId(channelId);
    logLine("Channel Set 1");
}

void PluginChannel::loadDesktopKit() {
    if (kit == desktopKit()) loadPlugins();
}

void PluginChannel::unloadPlugins() {
    // Clearing the flag here makes a repeated call harmless, such as the destructor's after an
    // explicit unload. The plug-in pointers are dropped before the kit unloads what they point to.
    if (!std::exchange(loaded, false)) return;
    user = nullptr;
    payments.clear();
    kit->unloadAllPlugins();
}

bool PluginChannel::isFunctionSupported(const std::string& name) const {
    return user && user->isFunctionSupported(name);
}

bool PluginChannel::callIfSupported(const std::string& function, const KitParameter& parameter) {
    if (!isFunctionSupported(function)) return false;
    user->callFunction(function, parameter);
    return true;
}

// True means only that there is a user plug-in, even when the player is already in. The outcome
// comes through onActionResult, whose login cases take the waiting sign away again.
bool PluginChannel::login() {
    logLine("PluginChannel::login");
    if (!user) return false;
    if (!loggedIn) {
        logLine("PluginChannel::login IN");
        platformHooks().showWaiting();
        user->login({});
    }
    return true;
}

bool PluginChannel::logout() { return callIfSupported("logout"); }

void PluginChannel::accountSwitch() {
    // The flag is set only if the plug-in takes on the logout; kLogoutSuccess uses it up and logs
    // in again.
    if (loggedIn) switchingAccount = logout();
}

bool PluginChannel::Exit() {
    if (!isFunctionSupported("exit")) return false;
    // The first call disarms and opens the dialog; a second one before the posted work has run
    // finds false and skips the plug-in, but still answers true.
    if (std::exchange(exitArmed, false)) {
        postToChannel([](PluginChannel& channel) { channel.exitArmed = true; });
        user->callFunction("exit", {});
    }
    return true;
}

void PluginChannel::setLoginState(bool state) {
    logLine("PluginChannel setLoginState:%d", state);
    loggedIn = state;
}

// The kit's fields are texts, so the numbers are converted. With the hook unfilled, the role has
// id "0" and an empty name.
void PluginChannel::submitLoginGameRole(int dataType) {
    using std::to_string;
    const RoleSummary role = platformHooks().role();
    const KitFields fields{
        {"dataType", to_string(dataType)},
        {"roleId", to_string(role.id)},
        {"roleName", role.name},
        {"roleLevel", to_string(role.level)},
        {"zoneId", to_string(role.zoneId)},
        {"zoneName", role.zoneName},
        {"balance", to_string(role.gold)},
        {"partyName", ""},
        {"vipLevel", to_string(role.vipLevel)},
        {"roleCTime", to_string(role.createTime)},
        {"roleLevelMTime", "-1"},
    };
    callIfSupported("submitLoginGameRole", fields);
}

std::string PluginChannel::getUserId() const { return user ? user->getUserId() : ""; }
std::string PluginChannel::getPluginId() const { return user ? user->getPluginId() : ""; }
std::string PluginChannel::getChannelId() const { return loaded ? kit->getChannelId() : ""; }

void PluginChannel::pay(const std::string& productId,
                        const std::string& productName,
                        const std::string& price,
                        std::int32_t billId,
                        const std::string& billNo,
                        const std::string& payChannel) {
    if (payments.empty()) return;
    logLine("PluginChannel pay:id=%s, bill_id=%d, bill_name=%s, bill_no=%s, price=%s",
            productId.c_str(),
            billId,
            productName.c_str(),
            billNo.c_str(),
            price.c_str());
    // Noted before paying because the result brings back only the number, in EXT. For bill 12 with
    // number "A7", a success carrying "A7" leads to checkBill(12, "A7").
    billIds[billNo] = billId;

    using std::to_string;
    const RoleSummary role = platformHooks().role();
    // The map is sorted, so the fallback is the plug-in with the smallest key. There is one, as
    // the empty case has returned above.
    PaymentPlugin* payment =
        payments.contains(payChannel) ? payments.at(payChannel) : payments.begin()->second;
    payment->pay({
        {"Product_Id", productId},
        {"Product_Name", productName},
        {"Product_Price", price},
        {"Product_Count", "1"},
        {"Role_Id", to_string(role.id)},
        {"Role_Name", role.name},
        {"Role_Grade", to_string(role.level)},
        {"Role_Balance", to_string(role.gold)},
        {"Server_Id", to_string(role.zoneId)},
        {"Server_Name", role.zoneName},
        {"EXT", billNo},
    });
}

// Success at start only sets an atomic flag and may do so on the kit's thread. The rest is posted,
// with the message copied, since the kit's reference may be gone by then.
void PluginChannel::onActionResult(int code, const std::string& message) {
    if (code == kInitSuccess) {
        logLine("PluginChannel kInitSuccess");
        initialised = true;
    } else {
        postToChannel([=](PluginChannel& channel) { channel.onActionResultMainThread(code, message); });
    }
}

void PluginChannel::onActionResultMainThread(int code, const std::string& message) {
    logLine("onActionResultMainThread code : %d", code);
    const PlatformHooks& game = platformHooks();
    switch (code) {
    // A failed start ends the game just as a confirmed exit does.
    case kInitFail:
    case kExitConfirmed:
        game.endGame();
        break;
    case kLoginSuccess:
        loggedIn = false; // until the account service has accepted the token
        token = message;
        game.showTip(game.localText("sdk_login_success", ""));
        showToolBar(toolBarPlace);
        game.loginWithToken(token);
        game.removeWaiting();
        break;
    case kLoginNetworkError:
    case kLoginNoNeed:
    case kLoginFail:
    case kLoginCancel:
        loggedIn = false;
        game.removeWaiting();
        game.showTip(game.localText("sdk_login_failure", ""));
        break;
    case kLogoutSuccess:
        loggedIn = false;
        game.doLogout();
        // loggedIn is already false, or login would skip the plug-in. The exchange clears the
        // request, so a later plain logout does not log in again.
        if (std::exchange(switchingAccount, false)) login();
        break;
    case kLogoutFail:
        loggedIn = false;
        game.removeWaiting();
        break;
    case kAccountChanged:
    case kAccountChangeFail:
        loggedIn = false;
        game.doLogout();
        break;
    }
}

void PluginChannel::onPayResult(int code, const std::string&, const KitFields& product) {
    logLine("PluginChannel pay result");
    if (const char* name = nameOfPayCode(code)) logLine("PluginChannel pay %s", name);
    // Other codes are only logged, and so is a success without a bill number.
    if (code == kPaySuccess && product.contains("EXT")) {
        postToChannel([billNo = product.at("EXT")](PluginChannel& channel) { channel.onPaid(billNo); });
    }
}

// A number that pay did not note on this channel is ignored. The entry stays, so a repeated
// success asks for the check again.
void PluginChannel::onPaid(const std::string& billNo) {
    if (billIds.contains(billNo)) platformHooks().checkBill(billIds.at(billNo), billNo);
}

void PluginChannel::onRequestResult(int, const std::string&, const std::vector<KitFields>& products) {
    logLine("get all iap-iphone products info:%zu", products.size());
}
