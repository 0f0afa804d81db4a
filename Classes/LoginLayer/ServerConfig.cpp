/*
 * Turns the configuration service's answers into values in Global. A failed or unreadable answer
 * becomes an empty QzString, so the readers need no error path of their own.
 */
#include "LoginLayer/ServerConfig.h"

#include "Global.h"
#include "Utility/ConfigTXT.h"
#include "Utility/Deployment.h"
#include "Utility/DictGenerator.h"
#include "engine/http.h"

namespace {

// Empty until init has run, so init must come before the first baseUrl.
std::string host;

QzString bodyOf(const HttpResponse& response) {
    return response.success ? DictGenerator::fromJSON(response.bytes).value_or(QzString()) : QzString();
}

// An offer counts only with a nonzero cnt and a url; otherwise the earlier address stays.
void takeAddress(const QzString& offer, std::string& address) {
    const std::string url = offer["url"].text();
    if (offer["cnt"].intValue() != 0 && !url.empty()) address = url;
}

} // namespace

void ServerConfig::init() { host = Deployment::configHost(ConfigTXT::getInstance()->readInt("ServerIdx")); }

const std::string& ServerConfig::baseUrl() { return host; }

bool ServerConfig::takeLoginConfig(const HttpResponse& response) {
    const QzString config = bodyOf(response);
    // Checked before anything is stored, so a useless answer leaves Global as it was.
    if (!config["success"].boolValue() || !config.has("time")) return false;

    Global::_begin_time = config["time"].int64Value();
    takeAddress(config["inform"], Global::_bulletin_url);
    takeAddress(config["login_url"], Global::_login_url);
    return !Global::_login_url.empty(); // there is none during maintenance
}

void ServerConfig::onGetCfgResponse(const HttpResponse& response) {
    // Matched by position, not by name: an answer with two elements sets the first two and leaves
    // the third alone.
    const std::array switches{&Global::_open_cdkey, &Global::_open_weixinpay, &Global::_open_alipay};
    const QzString answer = bodyOf(response);
    for (std::size_t i = 0; i < std::min(switches.size(), answer.elements().size()); ++i)
        *switches[i] = answer.elements()[i].boolValue();
}
