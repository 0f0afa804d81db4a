// In the town: the ways to grow stronger that are open to a beaten hero. Nothing in the game opens it.

#include "BattleScene/Results/CCBPanelFailureNew.h"
#include "Community/Control/EnergyOffer.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzLinkLabel.h"
#include "ResourcesManager/Functions.h"
#include "Tutorial/MenuFunctions.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/control_button.h"

class CCBPanelFailureGuide : public LayoutPanel<CCBPanelFailureGuide> {
public:
    static constexpr auto layoutFile = "BattleResultNew/PanelFailureGuide.ccbi";

private:
    CCB_NODES(ControlButton, BtnPartner, BtnStrengthen, BtnInforce, BtnSkill, BtnClose)
    CCB_SELECTORS(onPartner, onStrengthen, onInforce, onSkill)
    CCB_OBSERVE("GET_AND_BUY_ENERY_COUNT", onShowDialog)

    enum WayTag { iconTag = 1, linkTag };

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 1);

        BtnPartner->visible = UserDataEx::shareInstance()->isFuncEnabled(Function::training);
        BtnStrengthen->visible = !isIgnorMenu(MenuTag::smithy);
        BtnInforce->visible = !isIgnorMenu(MenuTag::meridians);
        BtnSkill->visible = !isIgnorMenu(MenuTag::skills);

        const std::initializer_list<Node*> ways = {BtnPartner, BtnStrengthen, BtnInforce, BtnSkill};
        spreadOpenWays(ways, 0, 160);
        for (Node* way : ways) adorn(way);
    }

    static void adorn(Node* way) {
        if (Node* const icon = way->getChildByTag(iconTag))
            icon->runAction(Act::forever(Act::sequence({Act::scaleTo(1, 1.2f), Act::scaleTo(1, 1)})));
        if (Node* const spot = way->getChildByTag(linkTag)) {
            const std::string& text = LocalLanguage::getLocalString("txt_click_go");
            place(spot, QzLinkLabel::create(text, Fonts::bold, 20), {})->color = Colors::yellow;
        }
    }

    void onPartner() { open(MenuTag::bag); }
    void onStrengthen() { open(MenuTag::smithy); }
    void onInforce() { open(MenuTag::meridians); }
    void onSkill() { open(MenuTag::skills); }

    static void open(kUIMenuTag tag) {
        SubLayerManager::getInstance()->showSubLayerByTag(tag, ShowSubLayerType::push);
    }

    void onShowDialog(const int* purchases) {
        if (purchases) offerEnergy({this, &Node::removeFromParent});
    }
};

CCB_PANEL(CCBPanelFailureGuide);
