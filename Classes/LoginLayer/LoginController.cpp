/*
 * Leads the player through the login scene by building one panel after another and stacking them
 * in the root layer. creatLayer has to come first, because pushLayer and popLayer work on the
 * container it sets and leave the stack alone once that is gone. The zone list and the last zone
 * are kept apart from the container, so they outlive a rebuilt scene until removeLoginLayer
 * forgets them.
 */
#include "LoginLayer/LoginController.h"

#include "Controlls/LayoutPanel.h"
#include "platform/OcProxy.h"

#include <algorithm>

LoginController* LoginController::sharedInstance() {
    static auto* const instance = new LoginController;
    return instance;
}

LoginLayer* LoginController::creatLayer() {
    container = LoginLayer::create();
    pushLayer(LOGINLAYERTYPE::login);
    return container;
}

// Assigning a fresh controller also sets lastZone back to noZone. The layer is held only weakly,
// so this does not take it off the screen.
void LoginController::removeLoginLayer() { *this = {}; }

Node* LoginController::getLayerByType(LOGINLAYERTYPE type) {
    switch (type) {
    case LOGINLAYERTYPE::checkResources:
        return CCBDefine::createCCBNode("CheckResLayer");
    case LOGINLAYERTYPE::registration:
        return CCBDefine::createCCBNode("CCBRegistLayer");
    case LOGINLAYERTYPE::login:
        return CCBDefine::createCCBNode("CCBLoginLayer");
    case LOGINLAYERTYPE::zoneList:
        return CCBDefine::createCCBNode("CCBSelectServerLayer");
    case LOGINLAYERTYPE::roleCreation:
        return CCBDefine::createCCBNode("CCBCreateRoleLayerNew");
    case LOGINLAYERTYPE::start:
        return CCBDefine::createCCBNode("CCBStartLayer");
    }
    return nullptr;
}

Node* LoginController::pushLayer(LOGINLAYERTYPE type, bool picture) {
    if (picture) OcProxy::Inst()->saveAccoutAndPwdPhoto();
    if (!container) return nullptr;

    Node* const panel = getLayerByType(type);
    container->push(panel);
    return panel;
}

void LoginController::popLayer() {
    if (container) container->pop();
}

void LoginController::close(Node* panel) {
    if (panel == getCurrentLayer()) popLayer();
    else panel->removeFromParent();
}

// The pointer leads into zones, so it must not be kept across setSverList or removeLoginLayer.
const ZoneEntry* LoginController::getLastSvrInfo() const {
    const auto found = std::ranges::find(zones, lastZone, &ZoneEntry::id);
    return found == zones.end() ? nullptr : &*found;
}
