// Talks to the SDK kit, and turns its answers into the game's login, logout and bill checks. The game calls
// it through SDKInterface. What the channel has no plug-in for does nothing, and answers false or empty.
#pragma once

#include "platform/SdkKit.h"

#include <atomic>

class PluginChannel final : public PayResultListener, public UserActionListener {
public:
    static PluginChannel* getInstance();
    static void purge();

    void setKit(KitAgent* agent) { kit = agent; } // before loading; not owned; else a DesktopKit
    void loadPlugins();
    void loadDesktopKit(); // at launch, unless a phone has set its own kit: that it loads when it is ready
    void unloadPlugins();
    bool isInitialised() const { return initialised; }
    bool isFunctionSupported(const std::string& name) const;

    bool login();
    bool logout();        // whether the kit has taken it on
    void accountSwitch(); // logs out, and in again once the kit has answered
    bool Exit();          // whether the kit has an exit dialog of its own, which opens once a frame at most
    bool isLogin() const { return loggedIn; } // to the game, as the account service says
    void setLoginState(bool state);
    void submitLoginGameRole(int dataType);

    std::string getUserId() const;
    std::string getPluginId() const;
    std::string getChannelId() const;
    const std::string& getToken() const { return token; }

    void showToolBar(std::int32_t place) { callIfSupported("showToolBar", place); }
    void hideToolBar() { callIfSupported("hideToolBar"); }
    void enterPlatform() { callIfSupported("enterPlatform"); }
    void pause() { callIfSupported("pause"); }
    void destroy() { callIfSupported("destroy"); }
    void antiAddictionQuery() { callIfSupported("antiAddictionQuery"); }
    void realNameRegister() { callIfSupported("realNameRegister"); }
    void getAnnouncementInfo() { callIfSupported("getAnnouncementInfo"); }

    // With the plug-in of that key, else with the first.
    void pay(const std::string& productId,
             const std::string& productName,
             const std::string& price,
             std::int32_t billId,
             const std::string& billNo,
             const std::string& payChannel);

    // The kit calls these, on any thread. Its messages may hold tokens, and are never logged.
    void onActionResult(int code, const std::string& message) override;
    void onPayResult(int code, const std::string& message, const KitFields& product) override;
    void
    onRequestResult(int code, const std::string& message, const std::vector<KitFields>& products) override;

private:
    PluginChannel();
    ~PluginChannel() override;

    bool callIfSupported(const std::string& function, const KitParameter& parameter = {});
    void onActionResultMainThread(int code, const std::string& message);
    void onPaid(const std::string& billNo);

    KitAgent* kit;
    bool loaded = false;
    UserPlugin* user = nullptr;
    std::map<std::string, PaymentPlugin*> payments;
    std::map<std::string, std::int32_t> billIds; // by bill number
    std::atomic<bool> initialised = false;
    bool loggedIn = false;
    bool switchingAccount = false;
    bool exitArmed = true;
    std::string token;
};
