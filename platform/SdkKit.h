// The kit through which the distribution channels log players in and take their money, as far as the game
// uses it. The game calls it on the main thread; it may answer on any.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <variant>
#include <vector>

using KitFields = std::map<std::string, std::string>;
using KitParameter = std::variant<std::monostate, std::int32_t, KitFields>;

struct KitCredentials {
    std::string appKey, appSecret, privateKey, loginServerUrl;
};

class UserActionListener {
public:
    enum ActionCode {
        kInitSuccess = 0,
        kInitFail = 1,
        kLoginSuccess = 2, // the message is the token
        kLoginNetworkError = 3,
        kLoginNoNeed = 4,
        kLoginFail = 5,
        kLoginCancel = 6,
        kLogoutSuccess = 7,
        kLogoutFail = 8,
        kExitConfirmed = 12,
        kAccountChanged = 15,
        kAccountChangeFail = 16,
    };

    virtual ~UserActionListener() = default;
    virtual void onActionResult(int code, const std::string& message) = 0;
};

class PayResultListener {
public:
    enum PayCode {
        kPaySuccess = 0,
        kPayFail = 1,
        kPayCancel = 2,
        kPayNetworkError = 3,
        kPayProductionInforIncomplete = 4,
        kPayNowPaying = 7,
    };

    virtual ~PayResultListener() = default;
    virtual void onPayResult(int code, const std::string& message, const KitFields& product) = 0;
    virtual void
    onRequestResult(int code, const std::string& message, const std::vector<KitFields>& products) = 0;
};

// A channel's accounts.
class UserPlugin {
public:
    virtual ~UserPlugin() = default;
    virtual void setActionListener(UserActionListener* listener) = 0;
    virtual void login(const KitFields& parameters) = 0;
    virtual bool isFunctionSupported(const std::string& name) = 0;
    virtual void callFunction(const std::string& name, const KitParameter& parameter) = 0;
    virtual std::string getUserId() = 0;
    virtual std::string getPluginId() = 0;
};

// One way to pay.
class PaymentPlugin {
public:
    virtual ~PaymentPlugin() = default;
    virtual void setResultListener(PayResultListener* listener) = 0;
    virtual void pay(const KitFields& product) = 0;
};

// Owns the plug-ins. Once they are unloaded, none of them calls a listener.
class KitAgent {
public:
    virtual ~KitAgent() = default;
    virtual void init(const KitCredentials& credentials) = 0;
    virtual void loadAllPlugins() = 0;
    virtual void unloadAllPlugins() = 0;
    virtual std::string getChannelId() = 0;  // empty when it is no channel's: the game's own id then stays
    virtual UserPlugin* getUserPlugin() = 0; // null for a channel without accounts of its own
    virtual std::map<std::string, PaymentPlugin*> getPaymentPlugins() = 0;
};
