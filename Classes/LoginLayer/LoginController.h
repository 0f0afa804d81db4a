// The way through the login scene: which panel comes next, the zones that the account service has listed, and
// the one that the player was last on. Main thread only.
//
//     login -> start -> the town                            a player who returns
//     login -> zone list -> role creation -> the town       a newcomer
#pragma once

#include "LoginLayer/LoginLayer.h"
#include "LoginLayer/ZoneEntry.h"

enum class LOGINLAYERTYPE { checkResources = 1, registration, login, zoneList, roleCreation, start };

class LoginController {
public:
    static constexpr int noZone = -1;

    static LoginController* sharedInstance();

    LoginLayer* creatLayer(); // the scene's root, with the login panel in it; the zones stay
    void removeLoginLayer();  // when the player is in the game: forgets the zones too

    // Null outside the login scene. With `picture`, a new guest first sees the account to note it down.
    Node* pushLayer(LOGINLAYERTYPE type, bool picture = false);
    void popLayer();
    void close(Node* panel); // pops one of the stack, and removes any other
    Node* getCurrentLayer() const { return container ? container->top() : nullptr; }

    const std::vector<ZoneEntry>& getSverList() const { return zones; }
    void setSverList(std::vector<ZoneEntry> listed) { zones = std::move(listed); }
    int getLastedSver() const { return lastZone; }
    void setLastedSver(int zoneId) { lastZone = zoneId; }
    const ZoneEntry* getLastSvrInfo() const; // null when it is not listed

private:
    static Node* getLayerByType(LOGINLAYERTYPE type);

    Weak<LoginLayer> container;
    std::vector<ZoneEntry> zones;
    int lastZone = noZone;
};
