/*
 * Builds the requests to the web services around the game and reads their answers. Each sender
 * puts together a URL and gives Http a handler. parseRequest turns a response into an Answer, and
 * after a failed transfer it has checkResponseData send the same request again. The number of
 * resends travels in the request's own tag, so requests under way at the same time do not share a
 * count.
 */
#include "LoginLayer/QzHttpBridge.h"

#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/ServerConfig.h"
#include "Network/OnlineManager.h"
#include "UserDataEx.h"
#include "Utility/Deployment.h"
#include "Utility/DictGenerator.h"
#include "Utility/FormatText.h"
#include "Utility/Md5.h"
#include "platform/OcProxy.h"
#include "platform/ThirdPlatform.h"

#include <algorithm>

namespace {

// Counted after the first transfer, so a request that starts at 0 goes out at most 4 times.
constexpr int mostResends = 3;

// Some services wrap their JSON in a pair of brackets.
std::optional<QzString> readAnswer(std::string_view body) {
    // Plain JSON is tried first. Failing that, the first and last characters are dropped, whatever
    // they are: ({"result":0}) becomes {"result":0}.
    if (auto values = DictGenerator::dictionaryFromJSON(body)) return values;
    if (body.size() <= 2) return {};
    return DictGenerator::dictionaryFromJSON(body.substr(1, body.size() - 2));
}

std::string channel() { return Http::percentEncoded(OcProxy::Inst()->getChannelId()); }

} // namespace

QzHttpBridge* QzHttpBridge::getInstance() {
    static auto* const instance = new QzHttpBridge;
    return instance;
}

void QzHttpBridge::sendData(const QzString& fields, Completion completion) {
    // Without an address the transfer must fail, and not take a field for the host.
    const std::string url = Global::_login_url.empty() ? "" : Global::_login_url + getPostFields(fields);
    Http::send({.url = url, .tag = "0", .completion = completion});
}

// Only the values are encoded, so a key must already fit a URL. The pairs keep the order of the
// entries: a=1 and b=x&y give a=1&b=x%26y.
std::string QzHttpBridge::getPostFields(const QzString& fields) {
    std::string query;
    for (const auto& [key, value] : fields.entries())
        query += (query.empty() ? "" : "&") + key + "=" + Http::percentEncoded(value.text());
    return query;
}

QzHttpBridge::Answer QzHttpBridge::parseRequest(const HttpResponse& response) {
    // Has to come before checkResponseData, which puts the waiting sign up again for a resend; the
    // other way round, that sign would vanish at once.
    QzTopLayer::getInstance()->RemoveWaiting();
    if (!response.success) {
        checkResponseData(response);
        return {};
    }

    // This code stands when the body can be read neither as it is nor without its brackets.
    Answer answer{.code = unreadable};
    if (const auto values = readAnswer(response.bytes)) answer = {(*values)["result"].intValue(), *values};

    const std::string update = answer.values["updateurl"].text();
    // Text that begins otherwise leaves the former address in place.
    if (update.starts_with("http://") || update.starts_with("https://")) Global::_update_url = update;
    return answer;
}

void QzHttpBridge::checkResponseData(const HttpResponse& failed) {
    // After a request tagged 0 come resends tagged 1, 2 and 3. When the one with 3 fails too, the
    // player gets a tip and nothing more is sent.
    const int resends = QzString(failed.request.tag).intValue();
    if (resends >= mostResends) return showLocalTip("network_error");

    // The copy keeps the address, body and handler, so a later success still reaches the first
    // caller.
    HttpRequest again = failed.request;
    again.tag = std::to_string(resends + 1);
    Http::send(std::move(again));
    QzTopLayer::getInstance()->ShowWaiting();
}

void QzHttpBridge::getConfigUrl(Completion completion) {
    const char* const format = "%s/index.php?c=index&m=recordinfo&ver=%d&chn=%s";
    Http::send({.url = formatText(
                    format, ServerConfig::baseUrl(), OnlineManager::sharedManager()->getVersion(), channel()),
                .completion = completion});
}

void QzHttpBridge::getCfg() {
    const char* const format = "%s/cfg.php?channel=%s&ver=%d";
    Http::send({.url = formatText(
                    format, ServerConfig::baseUrl(), channel(), OnlineManager::sharedManager()->getVersion()),
                .always = ServerConfig::onGetCfgResponse});
}

// The login platform settles both the path and the app id, which have to belong together.
void QzHttpBridge::getQQFriendInfo(Completion completion) {
    const bool weChat = ThirdPlatform::LoginPlatformId() == ThirdPlatform::weChatLogin;
    const char* const path = weChat ? "/relation/wxfriends_detail/?" : "/relation/qqfriends_detail/?";
    const QzString::Map fields{{"timestamp", UserDataEx::shareInstance()->serverTime},
                               {"appid", Deployment::get(weChat ? "wx_app_id" : "qq_app_id")},
                               {"encode", 1}};
    Http::send({.url = Deployment::get("friends_host") + path + getPostFields(fields),
                .body = "",
                .completion = completion});
}

// The fields travel in the body here, not in the address. The eopenid is a digest of the open id
// followed by the configured key, so the two must be joined in this order.
void QzHttpBridge::sendTaskIdToQZone(const std::string& openId, Completion completion) {
    const QzString::Map fields{{"appid", Deployment::get("qq_app_id")},
                               {"openid", openId},
                               {"eopenid", md5Hex(openId + Deployment::get("qzone_task_key"))},
                               {"inCharset", "utf-8"},
                               {"outCharset", "utf-8"},
                               {"format", "json"}};
    Http::send({.url = Deployment::get("qzone_host") + "/fcg-bin/fcg_task_finish/?",
                .body = getPostFields(fields),
                .completion = completion});
}

// Sorting by key makes the signature independent of the order in which the fields were added. For
// b=2 and a=1, joined is a1b2 and assigned is a=1b=2; the digest of joined goes between assigned
// and the salt, and the whole is digested again. Values enter unencoded, unlike in getPostFields.
std::string QzHttpBridge::getMd5str(const QzString& fields) {
    QzString::Map sorted = fields.entries();
    std::ranges::sort(sorted, {}, &QzString::Entry::key);

    std::string joined, assigned;
    for (const auto& [key, value] : sorted) {
        joined += key + value.text();
        assigned += key + "=" + value.text();
    }
    return md5Hex(assigned + md5Hex(joined) + Deployment::get("signature_salt"));
}
