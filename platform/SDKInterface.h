// What the game asks of its distribution channel: login, logout, exit and payment. Main thread only.
#pragma once

#include <cstdint>
#include <string>

class SDKInterface {
public:
    // When the role is reported.
    enum RoleEvent { roleEntered = 1, roleCreated = 2, roleLevelUp = 3, roleLeft = 4 };

    static SDKInterface* getInstance();
    static void purge(); // unloads the plug-ins and forgets everything

    void init(); // loads the plug-ins

    // Each answers whether the channel takes it on; if not, the game does it in its own way.
    bool sdkLogin();
    bool sdkLogout();
    bool sdkExit();

    void changeAccount();
    void setLoginState(bool loggedIn);
    bool isLogined() const;
    std::string getUserId() const;
    std::string getToken() const;
    void getAnnouncementInfo();
    void submitLoginGameRole(int event);

    // When the channel reports the payment as made, the server is asked to check the bill.
    void pay(const std::string& productId,
             const std::string& productName,
             const std::string& price,
             std::int32_t billId,
             const std::string& billNo);

    std::string payChannel; // the key of the way to pay that the player has picked; empty before
};
