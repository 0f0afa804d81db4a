// The martial-arts window: what books are made of in its head, and below that the hero's books or the
// library.
#include "Community/RoutedPanel.h"
#include "Community/UniqueKungFu/CCBUniqueKungFuAbility.h"
#include "Community/UniqueKungFu/CCBUniqueKungFuExchange.h"
#include "LoginLayer/GameManager.h"
#include "Network/AskCounts.h"
#include "ResourcesManager/ItemConfig.h"

namespace {

class CCBUniqueKungFuMainLayer : public LayoutPanel<CCBUniqueKungFuMainLayer, GrayLayer>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "CCBUniqueKungFu/CCBUniqueKungFuMainLayer.ccbi";

    void onSelectTab(int tab) override {
        // Other numbers are dropped before anything changes, so the open panel stays and both
        // buttons keep their state.
        if (tab != slotsTab && tab != libraryTab) return;
        // The button of the open tab is disabled, so pressing it cannot rebuild the panel that
        // already shows.
        BtnSlots->enabled = tab != slotsTab;
        BtnLibrary->enabled = tab != libraryTab;
        // The old panel goes before the new one comes, so just one is held here. Since it is built
        // anew on a switch, nothing kept inside it, such as a selected book, survives.
        NodePanel->removeAllChildren();
        if (tab == slotsTab) NodePanel->addChild(CCBUniqueKungFuAbility::create());
        else NodePanel->addChild(CCBUniqueKungFuExchange::create());
        touch(-22, -23);
    }

private:
    enum Tab { slotsTab = 1, libraryTab };

    CCB_NODES(ControlButton, BtnSlots, BtnLibrary) // their tags are the tabs
    CCB_NODES(Node, NodePanel)
    CCB_SELECTORS(onTab, onAdd)

    void loadLayer() override {
        askOutsideCounts({wildFragment});
        // Goes the same way as a press, which also sets both buttons.
        onSelectTab(slotsTab);
    }

    void onTab(Node* button) { onSelectTab(button->tag); }
    void onAdd() { GameManager::sharedInstance()->showRechargeLayer(); }
};

} // namespace

CCB_PANEL(CCBUniqueKungFuMainLayer)
