/*
 * Gives the game typed calls into Java, and keeps the player's token and the zones for other code
 * to ask for. An outgoing call passes a Java method name and its arguments to one template, which
 * derives the signature from the C++ types, hands a JavaCall to the host and unpacks the answer.
 * The token and the zones share one mutex; the calls to the host do not take it. The recharge menu
 * and the guest account's picture are shown through the platform hooks.
 */
#include "platform/OcProxy.h"

#include "engine/log.h"
#include "platform/DesktopHost.h"
#include "platform/GuestAccountPicture.h"
#include "platform/PlatformHooks.h"

#include <algorithm>

namespace {

// A text that Java gets as null when it is empty.
struct OrNull {
    // Only a reference: use it as a temporary inside the call, while the text is alive.
    const std::string& text;
};

JavaValue toJava(const auto& value) { return value; }
// Being no template, this overload wins for OrNull; an empty std::string passed plainly stays an
// empty text.
JavaValue toJava(OrNull value) { return value.text.empty() ? JavaValue{} : value.text; }

// How a signature spells each type.
template <class T> constexpr const char* javaType = nullptr;
template <> constexpr const char* javaType<void> = "V";
template <> constexpr const char* javaType<bool> = "Z";
template <> constexpr const char* javaType<std::int32_t> = "I";
template <> constexpr const char* javaType<std::int64_t> = "J";
template <> constexpr const char* javaType<float> = "F";
template <> constexpr const char* javaType<std::string> = "Ljava/lang/String;";
// The same spelling as a plain text, so Java sees one method whether it gets null or not.
template <> constexpr const char* javaType<OrNull> = javaType<std::string>;

} // namespace

// The signature follows from the types, so the two cannot disagree.
template <class Result, class... Arguments>
Result OcProxy::call(const char* method, const Arguments&... arguments) {
    // An unlisted type has a null spelling and stops the build. That includes a string literal,
    // which is deduced as a char array: pass a std::string.
    static_assert((javaType<Result> && ... && javaType<Arguments>), "Java has no such type");
    // An int and a text with an int answer, as in notifyToJava, give "(ILjava/lang/String;)I".
    const std::string signature = (std::string("(") + ... + javaType<Arguments>)+")" + javaType<Result>;
    const std::optional<JavaValue> answer = host->call({method, signature, {toJava(arguments)...}});
    if constexpr (!std::is_void_v<Result>) {
        // No answer, a Java null and an answer of another type all end up as a null pointer here,
        // and so as Result{}.
        const Result* result = answer ? std::get_if<Result>(&*answer) : nullptr;
        return result ? *result : Result{};
    }
}

OcProxy* OcProxy::Inst() {
    static auto* const instance = new OcProxy;
    return instance;
}

OcProxy::OcProxy() : host(DesktopHost::getInstance()) {}

bool OcProxy::isOnDesktop() const { return host == DesktopHost::getInstance(); }

void OcProxy::setUserToken(const UserToken& handedIn) {
    logLine("channelId=%s", handedIn.channelId.c_str());
    logLine("platformId=%d", handedIn.platformId);
    // The whole token is replaced, including a channel id that was set or offered earlier.
    const std::scoped_lock lock(guard);
    token = handedIn;
}

UserToken OcProxy::getUserToken() const {
    // The copy is made under the lock, so a caller never sees half of an update.
    const std::scoped_lock lock(guard);
    return token;
}

void OcProxy::setChannelId(const std::string& id) {
    const std::scoped_lock lock(guard);
    token.channelId = id;
}

void OcProxy::offerChannelId(const std::string& id) {
    const std::scoped_lock lock(guard);
    // Test and assignment share one lock, so an id set by another thread in between cannot be
    // overwritten.
    if (token.channelId.empty()) token.channelId = id;
}

void OcProxy::addServerInfo(const KoreaServerInfo& info) {
    logLine("andproxy.setServerInfo=======");
    const std::scoped_lock lock(guard);
    // A zone that is handed in twice is stored twice, and the lookup keeps finding the earlier
    // entry.
    servers.push_back(info);
    logLine("m_serverVecC==%zu", servers.size());
}

const KoreaServerInfo* OcProxy::getKServerInfoByZoneId(const std::string& zoneId) const {
    const std::scoped_lock lock(guard);
    const auto found = std::ranges::find(servers, zoneId, &KoreaServerInfo::zoneId);
    // The pointer is used after the lock is released. That works because an entry is neither
    // changed nor removed once it is in the deque.
    return found != servers.end() ? &*found : nullptr;
}

void OcProxy::showRechargeLayer() {
    constexpr int rechargeMenu = 335, mode = 2;
    platformHooks().openMenu(rechargeMenu, mode);
}

void OcProxy::saveAccoutAndPwdPhoto() {
    // The name is asked of Java first; a host without that method leaves the picture with an empty
    // one.
    platformHooks().showUntilTouched(createGuestAccountPicture(getAppName()));
}

std::string OcProxy::getAppName() { return call<std::string>("onGetAppName"); }
std::string OcProxy::nativeGetAppVersion() { return call<std::string>("onGetAppVersion"); }
void OcProxy::versionUpdate() { call("versionUpdate"); }
void OcProxy::exitApp(bool flag) { call("exitApp", flag); }

std::int32_t OcProxy::notifyToJava(std::int32_t command, const std::string& text) {
    // The default text is empty, so a command sent without one reaches Java with null.
    return call<std::int32_t>("onNativeCommand", command, OrNull{text});
}

void OcProxy::createDirectoryAndroid(const std::string& path) { call("createDirectoryAndroid", path); }
void OcProxy::nativeWriteToClipboard(const std::string& text) { call("onWriteToClipboard", OrNull{text}); }

void OcProxy::nativeOpenForum(const std::string& url) { call("onOpenForum", url); }

// An empty address becomes null here, while nativeOpenForum and openUrlWithWebView pass it on as
// an empty text.
void OcProxy::nativeOpenBulletin(const std::string& url, float x, float y, float width, float height) {
    call("onOpenBulletin", OrNull{url}, x, y, width, height);
}

void OcProxy::nativeCloseBulletin() { call("onCloseBulletin"); }
void OcProxy::openUrlWithWebView(const std::string& url) { call("onOpenUrlWithWebView", url); }
void OcProxy::openAgreement() { call("openAgreement"); }
void OcProxy::openIntro() { call("openIntro"); }

void OcProxy::initSDKEnv() { call("initSDKEnv"); }
void OcProxy::onChannelId(const std::string& id) { call("onChannelId", OrNull{id}); }
void OcProxy::enterUserCenter() { call("enterUserCenter"); }
void OcProxy::traceWithSdk(std::int32_t kind, const std::string& text) { call("traceWithSdk", kind, text); }
void OcProxy::autoLogoKaKao() { call("autoLogo"); }
void OcProxy::kakaoOperation(std::int32_t operation) { call("kakaoOperation", operation); }
void OcProxy::koreaCDKey(std::int32_t operation) { call("koreaCDKey", operation); }

// The order and types of the arguments make up the signature that Java must declare. Swapping
// level, vipLevel and gold would keep the signature and go unnoticed.
void OcProxy::setUserGameInfo(std::int32_t userId,
                              const std::string& nickname,
                              const std::string& serverName,
                              std::int32_t level,
                              std::int32_t vipLevel,
                              std::int32_t gold,
                              const std::string& guildName) {
    call("setUserGameInfo", userId, nickname, serverName, level, vipLevel, gold, guildName);
}

void OcProxy::sendPlayerInfo(std::int32_t userId,
                             const std::string& nickname,
                             std::int32_t level,
                             std::int32_t zoneId,
                             const std::string& zoneName,
                             std::int32_t vipLevel,
                             std::int64_t time) {
    // The 64-bit time is spelled J, so the signature ends in "IJ)V"; a Java method that takes an
    // int there would not be found.
    call("sendPlayerInfo", userId, nickname, level, zoneId, zoneName, vipLevel, time);
}

void OcProxy::purchaseCoinByPrice(std::int32_t price,
                                  std::int32_t productIndex,
                                  std::int32_t billId,
                                  const std::string& billNo,
                                  const std::string& account,
                                  const std::string& userId,
                                  const std::string& roleName) {
    call("purchaseCoin", price, productIndex, billId, billNo, account, userId, roleName);
}

void OcProxy::purchaseCoinByPriceKr(std::int32_t price, std::int32_t productIndex) {
    call("purchaseCoinKr", price, productIndex);
}
