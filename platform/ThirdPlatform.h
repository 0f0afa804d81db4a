// Accounts that log in and out on the Java side, and the few services that the game asks of the platform by
// name. Main thread only. It is an object so that a box's button can call it.
#pragma once

#include "engine/object.h"

#include <optional>
#include <string>

class Node;

class ThirdPlatform : public Object {
public:
    enum LoginPlatform { ownLogin = 0, weChatLogin = 1, blueVipLogin = 2, trialLogin = 5 };
    enum JavaMessage { loginMessage = 1, logoutMessage = 3 };
    static constexpr int bulletinTag = 340;

    static ThirdPlatform* getInstance();

    // This edition has no login of an open platform.
    static int LoginPlatformId() { return ownLogin; }
    static std::string LoginOpenId() { return {}; }

    static std::string getAppVersion();
    static void createDirectory(const std::string& path);

    void handleJavaMsg(int type, const std::optional<std::string>& text);
    void onSDKLoginCbk(const std::optional<std::string>& token);
    void onSDKLogoutCbk();
    void onTarnixServerLoginSucc(); // asks for the bills that are still open

    // For buttons.
    void onMemError(); // ends the game
    void onOpenBBS();
    void showBlueVIPWebPage() {} // of an open platform, of which this edition has none

    // Opens the bulletin in the middle of the screen, unless the parent has it already, and answers it.
    Node* onShowBulletin(Node* parent, const std::string& url, bool asWebPage, const std::string& title = {});
};
