// The list of zones, in pages of twenty and the newest first. Above it stands the one that the player most
// likely wants, selected: the last played, or else one that the service puts forward.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Controlls/QzGroup.h"
#include "LoginLayer/ZoneEntry.h"

class CCBSelectServerLayer : public LayoutPanel<CCBSelectServerLayer> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBSelectServerLayer.ccbi";

private:
    CCB_AT(Sprite, backdrop, "248")
    CCB_NODES(Node, node_particle, ZonePlace, PagePlace)
    CCB_NODES(Sprite, LastLogin) // holds the highlighted zone
    CCB_NODES(Label, LblHighlight)
    CCB_NODES(ControlButton, BtnBack)
    CCB_SELECTOR_AS("onEnter", onEnterZone)
    CCB_SELECTORS(onBack)

    void loadLayer() override;
    void refreseSerList(); // while there are no zones
    void createLabelBtn(); // one for each page
    void showPage(int page);
    void setServerList(int first, int end);
    void highlightZone(int first, int end);
    QzSelectButton* createServerButton(int index, bool plain); // joins the group; its tag is the index

    void onLabelBtnCb(Node* button) { showPage(button->tag); }
    void onEnterZone();
    void onBack();

    std::vector<ZoneEntry> zones;
    Ref<QzGroup> group = QzGroup::create(); // of this page
    std::vector<QzBaseButton*> pageButtons;
};
