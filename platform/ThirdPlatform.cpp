/*
 * Passes messages from the Java side on to the game through the platform hooks, and the game's few
 * requests to the platform through OcProxy. A login or logout arrives at handleJavaMsg, which
 * picks the callback by type. The bulletin is made by the hooks too, but placed and tagged here,
 * and the tag keeps a parent from getting two.
 */
#include "platform/ThirdPlatform.h"

#include "engine/director.h"
#include "engine/log.h"
#include "engine/node.h"
#include "platform/OcProxy.h"
#include "platform/PlatformHooks.h"

ThirdPlatform* ThirdPlatform::getInstance() {
    static auto* const instance = forever(new ThirdPlatform);
    return instance;
}

std::string ThirdPlatform::getAppVersion() { return OcProxy::Inst()->nativeGetAppVersion(); }

void ThirdPlatform::createDirectory(const std::string& path) {
    OcProxy::Inst()->createDirectoryAndroid(path);
}

void ThirdPlatform::handleJavaMsg(int type, const std::optional<std::string>& text) {
    // Other types are ignored without a word.
    if (type == loginMessage) onSDKLoginCbk(text);
    else if (type == logoutMessage) onSDKLogoutCbk();
}

void ThirdPlatform::onSDKLoginCbk(const std::optional<std::string>& token) {
    platformHooks().removeWaiting();
    // The waiting sign is gone by now, so a failed login does not leave the player stuck behind
    // it. An empty token is not null and is still passed on.
    if (!token) logLine("The data from java is null ");
    else if (platformHooks().knowsAccountService()) platformHooks().loginWithToken(*token);
}

void ThirdPlatform::onSDKLogoutCbk() {
    logLine("on QQ Logout CBK!------");
    platformHooks().returnToLogin();
}

void ThirdPlatform::onTarnixServerLoginSucc() {
    logLine("onTarnixServerLoginSucc");
    platformHooks().requestOpenBills();
}

void ThirdPlatform::onMemError() { OcProxy::Inst()->notifyToJava(OcProxy::endGameCommand); }

void ThirdPlatform::onOpenBBS() { OcProxy::Inst()->notifyToJava(OcProxy::openForumCommand); }

Node* ThirdPlatform::onShowBulletin(Node* parent,
                                    const std::string& url,
                                    bool asWebPage,
                                    const std::string& title) {
    const PlatformHooks& game = platformHooks();
    game.removeWaiting();
    if (!parent) return nullptr;
    // The open bulletin is answered as it stands; the new address and title are not applied.
    if (Node* open = parent->getChildByTag(bulletinTag)) return open;

    Node* bulletin = game.createBulletin();
    if (!bulletin) return nullptr;
    bulletin->tag = bulletinTag;
    // Half the screen less half the bulletin: 400 by 300 on a 960 by 640 design would give (280,
    // 170), then turned into the parent's coordinates.
    bulletin->position =
        parent->fromWorld(Director::designSize().centre() - bulletin->getContentSize().centre());
    parent->addChild(bulletin);
    if (!url.empty()) game.loadBulletin(bulletin, url, asWebPage);
    if (!title.empty()) game.setBulletinTitle(bulletin, title);
    return bulletin;
}
