/*
 * Connects the panel and network hooks to the tutorial's manager and overlay. A panel that opens
 * becomes the manager's delegate if it implements TutorialUIDelegate, and one that closes gives
 * that role back. Panels under the router's menu node also hide the pointing hand while they are
 * open. The remaining hooks pass calls on to the two singletons, looked up at the time of each
 * call.
 */
#include "Tutorial/TutorialHooks.h"

#include "Controlls/PanelHooks.h"
#include "Network/NetworkHooks.h"
#include "Tutorial/MenuFunctions.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"

namespace {

TutorialManager* manager() { return TutorialManager::getInstance(); }
QzTutorialLayer* overlay() { return QzTutorialLayer::getInstance(); }

bool isRouted(const Node* panel) {
    // Without the first test, a panel without a parent would match a menu node that is null.
    return panel->getParent() && panel->getParent() == panelHooks().menuNode();
}

void panelEntered(Node* panel) {
    if (isRouted(panel)) overlay()->setControlTipVisible(false);
    if (auto* screen = dynamic_cast<TutorialUIDelegate*>(panel)) manager()->setDelegate(screen);
}

void panelLeft(Node* panel) {
    // Must come before reset(), which would show the hand again although its target is closing.
    overlay()->removeControlTipIn(panel);
    if (isRouted(panel)) overlay()->reset();
    const auto* const screen = dynamic_cast<TutorialUIDelegate*>(panel);
    // Another panel may have become the delegate meanwhile, and must keep that role.
    if (screen && screen == manager()->getDelegate()) manager()->setDelegate(nullptr);
}

std::optional<u32> lockedFunction(int menuTag) {
    if (!isIgnorMenu(menuTag)) return {};
    // at() throws for a tag that is not in the map, hence the test before it.
    return manager()->ignoredMenus.at(menuTag);
}

bool confirmShownStep(int step) {
    if (!manager()->isCurTutorial(step, 1, true)) return false;
    overlay()->removeControlTip();
    // Only requests the confirmation. The manager's next running update raises the sub-step and
    // saves the step as executed.
    manager()->setNextTutorialStatus(Tutorial_status::confirm);
    return true;
}

} // namespace

void fillTutorialHooks() {
    PanelHooks& panels = panelHooks();
    panels.panelEntered = panelEntered;
    panels.panelLeft = panelLeft;
    panels.lockedFunction = lockedFunction;
    panels.hideControlTip = [] { overlay()->setControlTipVisible(false); };
    panels.removeControlTip = [] { overlay()->removeControlTip(); };
    panels.removeAssistant = [] { overlay()->removeAssistant(); };
    panels.closeStep = [](int step) { return manager()->trySkipStepAndFinish(step); };
    panels.closeShownStep = [](int step) { return manager()->trySkipShowStepAndFinish(step, 1, true); };
    panels.confirmShownStep = confirmShownStep;

    NetworkHooks& network = networkHooks();
    network.loadTutorialValues = [](const std::array<u32, 3>& words, const std::array<u8, 12>& bytes) {
        manager()->loadValues(words[0], words[1], words[2], bytes);
    };
    network.getServerStepValue = [](u32 index) { return manager()->getServerStepValue(int(index)); };
    network.getCurSubStep = [] { return u16(manager()->getCurSubStep()); };
    network.getTutorialStatus = [] { return int(manager()->getTutorialStatus()); };
}
