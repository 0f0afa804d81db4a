/*
 * Passes the game's SDK requests on to the current PluginChannel, adding only the key of the
 * payment plug-in to a purchase. The channel is looked up anew for each request, so no pointer is
 * kept that a purge would leave dangling.
 */
#include "platform/SDKInterface.h"

#include "platform/PluginChannel.h"

// Even a mere question such as isLogined creates a channel when there is none.
static PluginChannel* channel() { return PluginChannel::getInstance(); }

SDKInterface* SDKInterface::getInstance() {
    static auto* const instance = new SDKInterface;
    return instance;
}

void SDKInterface::purge() {
    PluginChannel::purge();
    // This object outlives the purge, so its key is reset by hand.
    getInstance()->payChannel.clear();
}

void SDKInterface::init() { channel()->loadPlugins(); }
bool SDKInterface::sdkLogin() { return channel()->login(); }
bool SDKInterface::sdkLogout() { return channel()->logout(); }
bool SDKInterface::sdkExit() { return channel()->Exit(); }
void SDKInterface::changeAccount() { channel()->accountSwitch(); }
void SDKInterface::setLoginState(bool loggedIn) { channel()->setLoginState(loggedIn); }
bool SDKInterface::isLogined() const { return channel()->isLogin(); }
std::string SDKInterface::getUserId() const { return channel()->getUserId(); }
std::string SDKInterface::getToken() const { return channel()->getToken(); }
void SDKInterface::getAnnouncementInfo() { channel()->getAnnouncementInfo(); }
void SDKInterface::submitLoginGameRole(int event) { channel()->submitLoginGameRole(event); }

void SDKInterface::pay(const std::string& productId,
                       const std::string& productName,
                       const std::string& price,
                       std::int32_t billId,
                       const std::string& billNo) {
    // An unknown key is no error: the channel then takes its first payment plug-in.
    channel()->pay(productId, productName, price, billId, billNo, payChannel);
}
