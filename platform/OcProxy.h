// The bridge to the phone's Java side: calls into it, and keeps what it hands in. A method that the host
// lacks does nothing, and answers 0 or an empty text.
#pragma once

#include "platform/JavaHost.h"

#include <deque>
#include <mutex>

// Who and where the player is, as the phone knows it. Only the channel and platform ids may be logged.
struct UserToken {
    std::string channelId, imei, mac, openId, accessToken;
    std::string extra1, extra2, extra3;
    bool flag = false;
    std::int32_t platformId = 0;
};

// What the phone knows about a zone; it takes the place of the account service's name and state.
struct KoreaServerInfo {
    std::string name, address, note;
    std::string zoneId, zoneState;
    std::int32_t number = 0;
};

class OcProxy {
public:
    enum NativeCommand { openForumCommand = 11, endGameCommand = 200 };

    static OcProxy* Inst();
    void setHost(JavaHost* javaHost) { host = javaHost; } // before launch; not owned; else the DesktopHost
    bool isOnDesktop() const;

    // Any thread may call these, also before launch.
    void setUserToken(const UserToken& handedIn);
    UserToken getUserToken() const;
    std::string getChannelId() const { return getUserToken().channelId; }
    void setChannelId(const std::string& id);
    void offerChannelId(const std::string& id); // counts only while there is none
    void addServerInfo(const KoreaServerInfo& info);
    const KoreaServerInfo* getKServerInfoByZoneId(const std::string& zoneId) const; // the first, or null

    // The rest is for the main thread.
    void showRechargeLayer();
    void saveAccoutAndPwdPhoto(); // shows a new guest account until it is touched; nothing is written

    // The application.
    std::string getAppName();
    std::string nativeGetAppVersion();
    void versionUpdate();
    void exitApp(bool flag = false);
    std::int32_t notifyToJava(std::int32_t command, const std::string& text = {});
    void createDirectoryAndroid(const std::string& path);
    void nativeWriteToClipboard(const std::string& text);

    // Web pages.
    void nativeOpenForum(const std::string& url);
    void nativeOpenBulletin(const std::string& url, float x, float y, float width, float height);
    void nativeCloseBulletin();
    void openUrlWithWebView(const std::string& url);
    void openAgreement();
    void openIntro();

    // The channel's own SDK.
    void initSDKEnv();
    void onChannelId(const std::string& id);
    void enterUserCenter();
    void traceWithSdk(std::int32_t kind, const std::string& text);
    void autoLogoKaKao();
    void kakaoOperation(std::int32_t operation);
    void koreaCDKey(std::int32_t operation);
    void setUserGameInfo(std::int32_t userId,
                         const std::string& nickname,
                         const std::string& serverName,
                         std::int32_t level,
                         std::int32_t vipLevel,
                         std::int32_t gold,
                         const std::string& guildName);
    void sendPlayerInfo(std::int32_t userId,
                        const std::string& nickname,
                        std::int32_t level,
                        std::int32_t zoneId,
                        const std::string& zoneName,
                        std::int32_t vipLevel,
                        std::int64_t time);
    void purchaseCoinByPrice(std::int32_t price,
                             std::int32_t productIndex,
                             std::int32_t billId,
                             const std::string& billNo,
                             const std::string& account,
                             const std::string& userId,
                             const std::string& roleName);
    void purchaseCoinByPriceKr(std::int32_t price, std::int32_t productIndex);

private:
    OcProxy();

    template <class Result = void, class... Arguments>
    Result call(const char* method, const Arguments&... arguments);

    JavaHost* host;
    mutable std::mutex guard; // of the two below
    UserToken token;
    std::deque<KoreaServerInfo> servers; // only grows, so pointers into it stay good
};
