/*
 * Turns the game's calls into events, each with the function's name and its arguments in order,
 * and hands them to the sink. The public functions end in report, which drops the event when there
 * is no sink; those about the account pass through reportOfAccount first, which needs an account
 * and puts its id in front. Dropped events are not kept, so the sink and the account must be set
 * before anything that should arrive.
 */
#include "platform/TDInterface.h"

TDInterface* TDInterface::getInstance() {
    // Never deleted, so it is still there for code that runs while the program exits.
    static auto* const instance = new TDInterface;
    return instance;
}

void TDInterface::setAccount(const std::string& id) {
    // Remembered even without a sink, so that account events work as soon as one is set.
    account = id;
    report("setAccount", {id});
}

void TDInterface::setAccountName(const std::string& name) { reportOfAccount("setAccountName", name); }
// The enum lands in the variant as its std::int32_t, so kAccountRegistered goes out as 1.
void TDInterface::setAccountType(TDAccountType type) { reportOfAccount("setAccountType", type); }
void TDInterface::setLevel(std::int32_t level) { reportOfAccount("setLevel", level); }
void TDInterface::setGender(TDGender gender) { reportOfAccount("setGender", gender); }
void TDInterface::setAge(std::int32_t age) { reportOfAccount("setAge", age); }
void TDInterface::setGameServer(const std::string& server) { reportOfAccount("setGameServer", server); }

void TDInterface::onBegin(const std::string& mission) { report("onBegin", {mission}); }
void TDInterface::onCompleted(const std::string& mission) { report("onCompleted", {mission}); }

void TDInterface::onFailed(const std::string& mission, const std::string& cause) {
    report("onFailed", {mission, cause});
}

void TDInterface::onPurchase(const std::string& item, std::int32_t count, double price) {
    report("onPurchase", {item, count, price});
}

void TDInterface::onUse(const std::string& item, std::int32_t count) { report("onUse", {item, count}); }

void TDInterface::onChargeRequest(const std::string& orderId,
                                  const std::string& iapId,
                                  double amount,
                                  const std::string& currency,
                                  double virtualAmount,
                                  const std::string& paymentType) {
    report("onChargeRequest", {orderId, iapId, amount, currency, virtualAmount, paymentType});
}

void TDInterface::onChargeSuccess(const std::string& orderId) { report("onChargeSuccess", {orderId}); }

void TDInterface::onReward(double amount, const std::string& reason) { report("onReward", {amount, reason}); }

void TDInterface::onStart(const std::string& appId, const std::string& channelId) {
    report("onStart", {appId, channelId});
}

void TDInterface::onEvent(const std::string& id, const AnalyticsEvent::Fields& fields) {
    report("onEvent", {id, fields});
}

void TDInterface::setLatitude(double latitude, double longitude) {
    report("setLatitude", {latitude, longitude});
}

std::string TDInterface::getDeviceId() { return sink ? sink->deviceId() : ""; }
void TDInterface::onKill() { report("onKill"); }
void TDInterface::setVerboseLogEnabled() { report("setVerboseLogEnabled"); }
void TDInterface::setVerboseLogDisabled() { report("setVerboseLogDisabled"); }

void TDInterface::report(const char* name, std::vector<AnalyticsEvent::Value> values) {
    if (sink) sink->report({name, std::move(values)});
}

void TDInterface::reportOfAccount(const char* name, AnalyticsEvent::Value value) {
    // For account "a", setLevel(5) becomes the event setLevel with the values "a" and 5.
    if (account) report(name, {*account, std::move(value)});
}
