// The game's one door to analytics. Nothing is read back, and without a sink nothing leaves. Main thread
// only.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct AnalyticsEvent {
    using Fields = std::map<std::string, std::string>;
    using Value = std::variant<std::int32_t, double, std::string, Fields>;

    std::string name;          // of the TDInterface function
    std::vector<Value> values; // its arguments; the account's id comes first where it is about the account

    bool operator==(const AnalyticsEvent&) const = default;
};

class AnalyticsSink {
public:
    virtual ~AnalyticsSink() = default;
    virtual void report(const AnalyticsEvent& event) = 0;
    virtual std::string deviceId() { return {}; }
};

class TDInterface {
public:
    enum TDAccountType : std::int32_t { kAccountAnonymous, kAccountRegistered };
    enum TDGender : std::int32_t { kGenderUnknown, kGenderMale, kGenderFemale };

    static TDInterface* getInstance();
    void setSink(AnalyticsSink* analytics) { sink = analytics; } // not owned; null for none

    // The others of this group are dropped until there is an account.
    void setAccount(const std::string& id);
    void setAccountName(const std::string& name);
    void setAccountType(TDAccountType type);
    void setLevel(std::int32_t level);
    void setGender(TDGender gender);
    void setAge(std::int32_t age);
    void setGameServer(const std::string& server);

    // Tasks and battles.
    void onBegin(const std::string& mission);
    void onCompleted(const std::string& mission);
    void onFailed(const std::string& mission, const std::string& cause);

    // Items and money.
    void onPurchase(const std::string& item, std::int32_t count, double price);
    void onUse(const std::string& item, std::int32_t count);
    void onChargeRequest(const std::string& orderId,
                         const std::string& iapId,
                         double amount,
                         const std::string& currency,
                         double virtualAmount,
                         const std::string& paymentType);
    void onChargeSuccess(const std::string& orderId);
    void onReward(double amount, const std::string& reason);

    // The kit itself.
    void onStart(const std::string& appId, const std::string& channelId);
    void onEvent(const std::string& id, const AnalyticsEvent::Fields& fields = {});
    void setLatitude(double latitude, double longitude);
    std::string getDeviceId();
    void onKill();
    void setVerboseLogEnabled();
    void setVerboseLogDisabled();

private:
    void report(const char* name, std::vector<AnalyticsEvent::Value> values = {});
    void reportOfAccount(const char* name, AnalyticsEvent::Value value);

    AnalyticsSink* sink = nullptr;
    std::optional<std::string> account;
};
