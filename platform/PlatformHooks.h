// What the phone's side needs of the game above it. The launch code fills them; until then they do nothing.
// All are called on the main thread.
#pragma once

#include "platform/SdkKit.h"

#include <cstdint>
#include <functional>
#include <string>

class Node;

// The player's role, as the channels want to know it.
struct RoleSummary {
    std::uint32_t id = 0;
    std::string name;
    std::int32_t level = 0;
    std::int32_t vipLevel = 0;
    std::uint32_t gold = 0;
    std::int64_t createTime = 0;
    std::int32_t zoneId = 0;
    std::string zoneName;
};

struct PlatformHooks {
    std::function<RoleSummary()> role = [] { return RoleSummary{}; };
    std::function<KitCredentials()> kitCredentials = [] { return KitCredentials{}; };

    // The localized text of a key, which may be a format for one text.
    std::function<std::string(const std::string& key, const std::string& argument)> localText =
        [](const std::string& key, const std::string&) { return key; };

    // The top overlay.
    std::function<void()> showWaiting = [] {};
    std::function<void()> removeWaiting = [] {};
    std::function<void(const std::string& text)> showTip = [](const std::string&) {};
    std::function<void(Node* picture)> showUntilTouched = [](Node*) {};

    // Panels.
    std::function<void(int menuTag, int mode)> openMenu = [](int, int) {};
    std::function<Node*()> createBulletin = []() -> Node* { return nullptr; };
    std::function<void(Node* bulletin, const std::string& url, bool asWebPage)> loadBulletin =
        [](Node*, const std::string&, bool) {};
    std::function<void(Node* bulletin, const std::string& title)> setBulletinTitle =
        [](Node*, const std::string&) {};

    // Coming and going.
    std::function<bool()> knowsAccountService = [] { return false; }; // whether the login address has arrived
    std::function<void(const std::string& token)> loginWithToken = [](const std::string&) {};
    std::function<void()> doLogout = [] {};      // as if the player had logged out in the game
    std::function<void()> returnToLogin = [] {}; // the connection counts as logged out; enterLoginLayer(true)
    std::function<void()> endGame = [] {};

    // Requests to the game server.
    std::function<void(std::int32_t billId, const std::string& billNo)> checkBill = [](std::int32_t,
                                                                                       const std::string&) {};
    std::function<void()> requestOpenBills = [] {};
};

PlatformHooks& platformHooks();
