// Stands in for the SDK kit. It has no accounts, so players use the game's own, and one till that takes no
// money and reports every payment as made: what a bill is worth remains for the server to say. A phone that
// has brought no kit of its own has no till at all.
#pragma once

#include "platform/OcProxy.h"
#include "platform/SdkKit.h"

class DesktopKit : public KitAgent, private PaymentPlugin {
public:
    void init(const KitCredentials&) override {}
    void loadAllPlugins() override {}
    void unloadAllPlugins() override { listener = nullptr; }
    std::string getChannelId() override { return {}; }
    UserPlugin* getUserPlugin() override { return nullptr; }
    std::map<std::string, PaymentPlugin*> getPaymentPlugins() override {
        if (!OcProxy::Inst()->isOnDesktop()) return {};
        return {{"desktop", this}};
    }

private:
    void setResultListener(PayResultListener* resultListener) override { listener = resultListener; }
    void pay(const KitFields& product) override {
        if (listener) listener->onPayResult(PayResultListener::kPaySuccess, "", product);
    }

    PayResultListener* listener = nullptr;
};
