// The commands of the account service, and what follows from their answers: the next panel, or the connection
// to a game server. The waiting mark covers the screen while one is under way. Main thread only.
#pragma once

#include "LoginLayer/QzHttpBridge.h"
#include "LoginLayer/ZoneEntry.h"

#include <optional>

class QzHttpLogin : public Object {
public:
    enum Command { registCmd = 200, loginCmd = 201, selectCmd = 202, createCmd = 203, sdkLoginCmd = 205 };

    static QzHttpLogin* getInstance();

    // `retry` tells the service that it has asked for the command to be repeated.
    void regist(std::string name, std::string password, std::string email, bool retry = false);
    void login(std::string name, std::string password, bool retry = false);
    void tryAccount(std::string name, std::string password, bool savesPassword); // remembers it, if it opens
    void loginSDK(std::string token); // the channel's, or the device's description
    void selectServer(ZoneEntry zone, bool retry = false);
    void createRole(std::string nick, std::string inviteCode, int roleType); // on the selected zone

    // For a hero whom the list of zones may lack: only a new login to the account tells his id.
    void enterExistingRole(bool retry = false);

    bool isZoneGranted() const { return !isSelectionOpen; }
    void repeatSelection() { selectServer(selected); }
    void connectToSelected();

    // Whether the next new account is shown to the player, as a guest's must be. Reading clears it.
    void setIsNeedScreenShot(bool needed) { needsPicture = needed; }
    bool getIsNeedScreenShot() { return std::exchange(needsPicture, false); }

    static std::vector<ZoneEntry> getServerListArray(const QzString& answer);
    static void setupPlatformInfo(QzString& fields); // adds the channel and the open platform

private:
    using Success = void (QzHttpLogin::*)(const QzString& answer);

    struct TriedAccount {
        std::string name, password;
        bool savesPassword = true;
    };

    void send(const QzString& fields,
              Success onSuccess,
              std::function<void(QzHttpLogin*)> again,
              std::optional<int> refusedAs = {}); // the code that the player is told, whatever the answer's
    void refused(int command, const QzHttpBridge::Answer& answer);
    void claimAccount(std::string name, std::string password, bool retry = false);
    void reTryWithDelay() { std::exchange(repeat, {})(); }

    void rememberTried();

    void registComplete(const QzString& answer);
    void loginComplete(const QzString& answer);
    void relistComplete(const QzString& answer);
    void selectComplete(const QzString& answer);
    void createComplete(const QzString& answer);

    bool needsPicture = false;
    ZoneEntry selected;
    bool isSelectionOpen = false;
    std::optional<TriedAccount> tried; // while the service has not answered
    std::string unanswered;            // the account of the last command that may have been served unheard
    std::string sdkToken;              // of the last login; empty when that was by password
    Callback<> repeat;                 // the command that the service wants again
};
