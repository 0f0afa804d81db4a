/*
 * Checks the hero's name and logs in with it once the way to the zone's server is open. onCreate
 * starts what is lacking, the grant of the zone or the connection, and sendOnceConnected then
 * looks every frame until both are there. A refusal or a lost reply may mean that the hero already
 * exists, and QzHttpLogin is then asked to find it.
 */
#include "LoginLayer/RoleCreationPanel.h"

#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/QzHttpLogin.h"
#include "Network/DealErrorCode.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "engine/timers.h"

namespace {

constexpr std::size_t mostCharacters = 6, mostBytes = 31;

QzHttpLogin* service() { return QzHttpLogin::getInstance(); }
bool isOnline() { return NetworkManager::shareNetworkManager()->isOnlineConnected(); }

} // namespace

bool RoleCreationPanel::isIllegalWord(std::string_view text) { return hasIllegalSign(text); }

// The order decides which fault is told: an overlong name with a forbidden word in it gets
// "role_name_1_6". An empty name gets that key too.
const char* RoleCreationPanel::findFault(const std::string& name) {
    const std::size_t characters = CommonUtility::getUTF8Length(name);
    if (characters < 1 || characters > mostCharacters) return "role_name_1_6";
    if (DirtyWordManager::isDirtyWord(name) || isIllegalWord(name)) return "name_include_word";
    if (name.size() > mostBytes) return "word_over_limit";
    return nullptr;
}

void RoleCreationPanel::loadLayer() {
    touch(-20, -21);
    coverScreen(backdrop);
    LoginLayer::addLoginParticle(node_particle, 0, 0);
    BoxName->delegate = this;
    onDice();
    OnlineManager::sharedManager()->setInLoginUI(false); // from here on a lost connection matters
}

// The proposal is kept beside the text, so that editBoxBegan clears only a name which the player
// has not changed.
void RoleCreationPanel::onDice() { BoxName->text = proposedName = CRUtils::randomName(); }

void RoleCreationPanel::editBoxBegan(EditBox*) {
    if (BoxName->text == proposedName) BoxName->text.clear();
}

void RoleCreationPanel::onCreate() {
    const std::string name = CommonUtility::trim(BoxName->text); // phones' keyboards add a blank
    if (const char* const fault = findFault(name)) return showLocalTip(fault);

    // This panel opens before the service has granted the zone. Until it has, there is no connection, or one
    // to another zone's server.
    if (!service()->isZoneGranted()) service()->repeatSelection();
    else if (!isOnline()) OnlineManager::sharedManager()->onReconnectOnline();

    confirmedName = name;
    // Scheduled before the direct call: if all is ready, that call sends and unschedules. The
    // other way round, the timer would start after the sending and send a second time.
    schedule(this, &RoleCreationPanel::sendOnceConnected, everyFrame());
    sendOnceConnected();
}

void RoleCreationPanel::sendOnceConnected() {
    if (!service()->isZoneGranted() || !isOnline()) return;
    unschedule(this, &RoleCreationPanel::sendOnceConnected);
    // Sends the name that was checked, not the box's text, which may have changed during the wait.
    OnlineManager::sharedManager()->userLoginToOnline(zoneId, 0, roleType, confirmedName);
}

// Once a reply was lost, the server may have made the hero unheard, so any later refusal of the
// login leads to the existing role. Without a loss only hasRole does.
void RoleCreationPanel::onRefused(const Refusal* refusal) {
    if (!refusal || refusal->command != Cmd::login) return;
    if (refusal->result == Refusal::lost) isReplyLost = true;
    else if (isReplyLost || refusal->result == DealErrorCode::hasRole) service()->enterExistingRole();
}

void RoleCreationPanel::onBack() {
    if (isReplyLost) OnlineManager::sharedManager()->onEnterLoginLayer(); // only a login brings a new list
    else LoginController::sharedInstance()->popLayer();
}
