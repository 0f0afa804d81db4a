#include "Community/CmtLayer/CommonPanelLayer.h"

#include "Community/CmtLayer/CommonPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/PanelHooks.h"
#include "Global.h"
#include "engine/actions.h"

CCB_PANEL(CommonPanelLayer);

static constexpr struct {
    int function;
    kUIMenuTag tag;
} icons[] = {
    {2005, MenuTag::fairy},
    {2018, MenuTag::treasureMissions},
    {1019, MenuTag::wantedTasks},
    {1020, MenuTag::tower},
    {2008, MenuTag::escort},
    {1013, MenuTag::eliteBosses},
};

CommonPanelLayer::CommonPanelLayer() : panel(addChild(CommonPanel::create())) {
    setPrority(Priority::routedPanel);

    panel->setInfo(std::size(icons), 4);
    panel->setBtnCb({this, &CommonPanelLayer::onShowSubViewByTag});
    for (const auto& [function, tag] : icons) panel->addIconBtn(panelHooks().functionImage(function), tag);

    const Node* const button = panelHooks().menuButton(MenuTag::functions);
    panel->position = button ? button->position + Point{0, -50} : Global::_screen_middle;
    panel->setScale(0.1f);
    panel->runAction(Act::scaleTo(0.3, 1));
}

bool CommonPanelLayer::touchBegan(const Touch&) {
    removeFromParent();
    return true;
}

void CommonPanelLayer::onShowSubViewByTag(Node* icon) {
    SubLayerManager::getInstance()->showSubLayerByTag(kUIMenuTag(icon->tag), ShowSubLayerType::push);
    removeFromParent(); // unless the router has done so
}
