// The base of the panels that make a hero: the name, its rules, and the login that has the server create it.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "LoginLayer/HeroKind.h"
#include "Network/Commands.h"
#include "engine/edit_box.h"

class RoleCreationPanel : public LayoutPanel<RoleCreationPanel>, public EditBoxDelegate {
public:
    void setZoneId(int id) { zoneId = id; }
    int getRoleType() const { return roleType; }

    // The key of the text for the first rule that the name breaks; null when all hold.
    static const char* findFault(const std::string& name);
    static bool isIllegalWord(std::string_view text);

protected:
    CCB_NODES(Sprite, RoleType) // the kind's title

    void loadLayer() override;
    void onDice();
    bool hasOwnName() const { return !BoxName->text.empty() && BoxName->text != proposedName; }

    int roleType = HeroKind::sword;

private:
    CCB_AT(Sprite, backdrop, "200")
    CCB_NODES(Node, node_particle)
    CCB_NODES(EditBox, BoxName)
    CCB_SELECTORS(onDice, onCreate, onBack)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void editBoxBegan(EditBox*) override; // the proposed name makes room for the player's own

    void onCreate();
    void sendOnceConnected();
    void onRefused(const Refusal* refusal);
    void onBack();

    int zoneId = -1;
    std::string proposedName, confirmedName;
    bool isReplyLost = false; // then the hero may exist, though the list of zones has none
};
