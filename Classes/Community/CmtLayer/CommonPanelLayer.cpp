/*
 * Opens a grid of those functions that are unlocked, growing out from under the bar's button, and
 * closes it on a choice or a touch beside it. An icon's tag goes to SubLayerManager, which shows
 * the function. For the tutorial, showPanelWithTip replays the growth and then points at one icon,
 * and until then touches are held back.
 */
#include "Community/CmtLayer/CommonPanelLayer.h"

#include "Community/CmtLayer/CommonPanel.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/PanelHooks.h"
#include "Global.h"
#include "Tutorial/MenuFunctions.h"
#include "Tutorial/QzTutorialLayer.h"
#include "engine/actions.h"

#include <algorithm>

CCB_PANEL(CommonPanelLayer);

// Also the order in which the icons fill the grid.
static constexpr kUIMenuTag popupMenus[] = {MenuTag::fairy,
                                            MenuTag::treasureMissions,
                                            MenuTag::wantedTasks,
                                            MenuTag::tower,
                                            MenuTag::escort,
                                            MenuTag::eliteBosses,
                                            MenuTag::moneyTree,
                                            MenuTag::farm,
                                            MenuTag::teamMissions};

CommonPanelLayer::CommonPanelLayer() : panel(addChild(CommonPanel::create())) {
    setPrority(Priority::routedPanel);

    // Counts the menus for which isLocked is false, since the frame must be sized before the icons
    // come.
    const int open = int(std::ranges::count(popupMenus, false, SubLayerManager::isLocked));
    // With all nine open the grid is 3 by 3, otherwise 4 wide: 7 open ones take 2 rows. With none
    // open the frame still has one slot.
    panel->setInfo(std::max(open, 1), open == std::ssize(popupMenus) ? 3 : 4);
    panel->setBtnCb({this, &CommonPanelLayer::onShowSubViewByTag});
    for (const kUIMenuTag menu : popupMenus) panel->addIconBtn(getMenuImg(menu), menu);

    const Node* const button = panelHooks().menuButton(MenuTag::functions);
    panel->position = button ? button->position + Point{0, -50} : Global::_screen_middle;
    panel->setScale(0.1f);
    panel->runAction(Act::scaleTo(0.3, 1));

    opener->name = KeyNames::wayOut;
    // Without the button there is nothing to lay the opener over, and the panel stays in the
    // middle of the screen.
    if (!button) return;
    opener->position = button->getWorldBox().origin();
    opener->setContentSize(button->getWorldBox().size());
}

bool CommonPanelLayer::showPanelWithTip(kUIMenuTag menu, const std::string& text, bool blockTouches) {
    if (!panel->getIconBtn(menu)) return false;

    const auto point = [menu, text, blockTouches](CommonPanelLayer* self) {
        self->isAboutToPoint = false;
        // Looked up again, since the icon may have been removed while the panel grew.
        Node* const icon = self->panel->getIconBtn(menu);
        if (!icon) return;
        addOpeningGlow(icon);
        QzTutorialLayer::getInstance()->addControlTip(icon, text, blockTouches);
    };
    isAboutToPoint = true;
    // Ends the opening growth or an earlier call's sequence, which would otherwise go on changing
    // the scale beside the new one.
    panel->stopAllActions();
    panel->setScale(0.1f);
    panel->runAction(Act::sequence({Act::scaleTo(0.2, 1), Act::call(this, point)}));
    return true;
}

// What was touched beside it gets the touch, but for the button that would open it anew.
bool CommonPanelLayer::touchBegan(const Touch& touch) {
    // Swallows touches while the panel grows, so that none closes it before the tip appears.
    if (isAboutToPoint) return true;
    // Tested before the layer is removed, while the opener still has its place in the scene.
    const bool closesOnly = opener->getWorldBox().contains(touch.location);
    removeFromParent();
    return closesOnly;
}

void CommonPanelLayer::onShowSubViewByTag(Node* icon) {
    SubLayerManager::getInstance()->showSubLayerByTag(kUIMenuTag(icon->tag), ShowSubLayerType::push);
    removeFromParent(); // unless the router has done so
}
