// What the connection's comings and goings mean for the game, and the few replies whose effect depends on
// the scene. The protocol calls it through its hooks. Main thread only.
#pragma once

#include "Network/Commands.h"
#include "Network/NetworkHooks.h"
#include "engine/notifications.h"

class LogicManager : public Object {
public:
    static LogicManager* shareLogicManager();

    // The session

    void connectOnlineSuccess();     // logs in, if a role is chosen
    void disconnectOnlineOnBattle(); // tells a running battle
    void loginToOnlineSucc(); // on to his town, if he is not in it; first asks whether his boss is there
    void enterForeground();   // finds out whether the connection has outlived the absence

    // Replies for the battle. They change nothing once it has been left.

    void battleOverToOnlineSucc(const cli_user_battle_over_out& reply);
    void getCardPrizeToOnlineSucc(const item_unit_t& prize, bool bagFull);

    // Replies for panels, which get their numbers as a std::vector<int>.

    void equipmentWashToOnlineSucc(const package_equipment_t& piece);
    void equipmentUpgradeToOnlineSucc(const cli_user_upgrade_equipment_out& reply);
    void nerveUpgradeToOnlineSucc(const cli_user_upgrade_nerve_out& reply);
    void getCDTimeToOnlineSucc(u32 kind, u32 locked, u32 seconds);
    void cancelCoolDownToOnlineSucc(u32 kind);
    void equipmentStrengthenToOnlineSucc(u32 first, u32 second, u32 third);
    void userCheatItemSucc();

private:
    LogicManager();

    void onRefusal(const Refusal* refusal);
    Observer refusals{"REFUSED_NOTE", this, &LogicManager::onRefusal};
};
