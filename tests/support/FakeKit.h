// An SDK kit with accounts and two ways to pay. It records what it is asked, and answers when the test says
// so, from a thread of its own as the real one does.
#pragma once

#include "platform/SdkKit.h"

#include <set>
#include <thread>

// Plays the kit, its user plugin and its two tills in one object. Calls from the game are written
// down in calls, lastParameter and products, and nothing is answered until the test calls
// answer(), which needs a listener to have been set before.
struct FakeKit : KitAgent, UserPlugin {
    struct Till : PaymentPlugin {
        void setResultListener(PayResultListener* resultListener) override { listener = resultListener; }
        void pay(const KitFields& product) override { products.push_back(product); }

        void answer(int code, const KitFields& product) {
            // Joined at once, so the listener has returned when answer() does, and the captured
            // references stay valid throughout.
            std::thread([&] { listener->onPayResult(code, "", product); }).join();
        }

        PayResultListener* listener = nullptr;
        std::vector<KitFields> products;
    };

    void answer(int code, const std::string& message = {}) {
        std::thread([&] { listener->onActionResult(code, message); }).join();
    }

    void init(const KitCredentials& given) override { credentials = given; }
    void loadAllPlugins() override { loaded = true; }
    void unloadAllPlugins() override { loaded = false; }
    std::string getChannelId() override { return "42"; }
    UserPlugin* getUserPlugin() override { return this; }
    std::map<std::string, PaymentPlugin*> getPaymentPlugins() override {
        // These point into this object, so it has to outlive whoever holds them.
        return {{"387", &firstTill}, {"388", &secondTill}};
    }

    void setActionListener(UserActionListener* actionListener) override { listener = actionListener; }
    // Recorded like other functions, under the name "login".
    void login(const KitFields& parameters) override { callFunction("login", parameters); }
    bool isFunctionSupported(const std::string& name) override { return !unsupported.contains(name); }
    void callFunction(const std::string& name, const KitParameter& parameter) override {
        calls.push_back(name);
        lastParameter = parameter;
    }
    std::string getUserId() override { return "channel-user"; }
    std::string getPluginId() override { return "1"; }

    // A test puts names in here to switch functions off; those not listed count as supported.
    std::set<std::string> unsupported;
    KitCredentials credentials;
    bool loaded = false;
    std::vector<std::string> calls;
    KitParameter lastParameter;
    UserActionListener* listener = nullptr;
    Till firstTill, secondTill;
};
