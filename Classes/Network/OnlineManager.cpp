// The way out and the way in, and the dialogs about the connection. The requests themselves are in Commands/.
#include "Network/OnlineManager.h"

#include "Network/CMDProcessor.h"
#include "Network/CommandInfo.h"
#include "Network/DealErrorCode.h"
#include "Network/Deeds.h"
#include "Network/NetworkHooks.h"
#include "Network/NetworkManager.h"
#include "Network/Replies.h"
#include "Reward.h"
#include "UserData.h"
#include "Utility/ConfigTXT.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

namespace {

constexpr std::size_t longestErrorText = 1024; // more than a tip can show, and cheap to lay out

// Zero in either field means there is nothing to count there, so one deed may advance a wanted
// task by 1, an activity by its amount, both or neither.
void countDeed(const Deed& deed) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    if (deed.finishType != 0) ex.execWantedTask(deed.finishType, 1);
    if (deed.activity != 0) ex.setActiveDgreeValue(deed.activity, deed.amount);
}

// Walking and keeping alive go on behind the player's back.
bool isWaitedFor(u16 command) {
    // Only commands that pass here are entered with CMDProcessor as awaiting a reply; those
    // numbered below login are left out too.
    return command >= Cmd::login && command != Cmd::townAction && command != Cmd::keepAlive;
}

void reconnect() { OnlineManager::sharedManager()->onReconnectOnline(); }
void backToLogin() { OnlineManager::sharedManager()->onEnterLoginLayer(); }

void offerReconnect(const std::string& question) {
    NetworkHooks& hooks = networkHooks();
    // One connection box at a time: a second loss adds nothing, and the box about being kicked
    // takes precedence.
    if (hooks.isBoxShown(MessageBox::kicked) || hooks.isBoxShown(MessageBox::connectionLost)) return;

    // A fight in the arena cannot be taken up again.
    if (const auto battle = hooks.battle(); battle && battle->isArena && !battle->sendingResult) {
        hooks.showBox({.tag = MessageBox::connectionLost,
                       .text = getLocalString("server_disconnect"),
                       .onOk = backToLogin});
        return;
    }
    hooks.showBox({.kind = MessageBox::okAndCancel,
                   .tag = MessageBox::connectionLost,
                   .text = question,
                   .onOk = reconnect,
                   .onCancel = backToLogin});
}

} // namespace

OnlineManager* OnlineManager::sharedManager() {
    static auto* const instance = forever(new OnlineManager);
    return instance;
}

OnlineManager::OnlineManager() : version(ConfigTXT::getInstance()->readInt("Version_Android")) {}

int OnlineManager::send(u16 command, std::span<const u8> body, std::any context) {
    if (serverStandIn) {
        serverStandIn(command, std::move(context));
        return headSize + body.size();
    }

    auto* const network = NetworkManager::shareNetworkManager();
    auto* const processor = CMDProcessor::sharedInstance();
    const UserData* user = UserData::sharedInstance();

    // Nothing may overtake the login on a new connection: the server would answer by ending the session.
    const bool mayAsk = processor->getConnectStatus() == ConnectStatus::connected;

    // Stays -1 when no attempt is made, which the check below treats like a failed send. Login
    // goes out under the account id and is tried whatever the status. Other requests go under the
    // user id and need connected; if the status is lost they ask for a new connection, except
    // keepAlive, which leaves it lost.
    int sent = -1;
    if (command == Cmd::login) sent = network->sendData(version, command, body, user->accountId);
    else if (mayAsk) sent = network->sendData(version, command, body, user->userId);
    else if (command != Cmd::keepAlive)
        processor->connection.change({ConnectStatus::lost}, ConnectStatus::connectWanted);

    if (sent <= 0) {
        // Next frame, as a reply would come: the caller has not yet begun to wait.
        postToMain([command] { post("REFUSED_NOTE", Refusal{command, Refusal::lost}); });
        return sent;
    }
    if (logsMessages) logMessage(&CommandInfo::request, {{.cmd = command}, body});
    // Entered only after a successful send, so a refused request never waits for a reply.
    if (isWaitedFor(command)) processor->sendCommandSUCCWithSequenceId(command, body, std::move(context));
    return sent;
}

void OnlineManager::process_Online_CMD(const Frame& reply, const std::any& context) {
    const u16 command = reply.head.cmd;
    if (logsMessages) logMessage(&CommandInfo::reply, reply);
    if (reply.head.result != 0) {
        showError(reply);
        post("REFUSED_NOTE", Refusal{command, int(reply.head.result)});
        return;
    }
    // Reached only with result 0, so a refused request earns no progress. The deed is counted
    // before the handler runs, and so before anything the handler posts.
    countDeed(deedOf(command, reply.body));
    if (const ReplyRoute* route = Replies::find(command)) route->handle(reply.body, context);
    else logLine("unkown online cmdid %d", command);
}

void OnlineManager::showError(const Frame& reply) {
    const int code = reply.head.result;
    // Being told that he is not logged in takes the player straight to the login screen, with no
    // message; on the login screens themselves the error is shown like the others.
    if (code == DealErrorCode::notLoggedIn && !inLoginUI) return networkHooks().enterLoginLayer();

    logLine("online return error!--------------errID=%d", code);
    const auto bytes = reply.body.first(std::min(reply.body.size(), longestErrorText));
    // The text ends at the first zero byte, or at the end of the bytes kept if there is none.
    const std::string text(bytes.begin(), std::ranges::find(bytes, 0));

    // Refused a login in the midst of the game, he would be answered nothing there.
    const bool isShutOut =
        reply.head.cmd == Cmd::login && (networkHooks().isInTown() || networkHooks().battle());
    const bool isSessionOver = // only the account gives another
        code == DealErrorCode::sessionOver || code == DealErrorCode::tokenRefused;
    const bool isFinal = isSessionOver || code == DealErrorCode::accountStopped ||
                         code == DealErrorCode::updateNeeded || code == DealErrorCode::clientTooOld;
    // A login refused during play for a passing reason leaves the game standing and offers another
    // try. Final codes go on below, where the login screen opens and the reason is shown there.
    if (isShutOut && !isFinal) {
        // The status is set back to lost and the waiting requests are released before the question
        // appears, since their replies will not come on this session.
        CMDProcessor::sharedInstance()->setConnectStatus(ConnectStatus::lost);
        CMDProcessor::sharedInstance()->recieveAllCommandSUCCCosKickoffOrBackToLogin();
        return offerReconnect(
            LocalLanguage::formatLocalString("s_connect_again", DealErrorCode::textOf(code, text)));
    }

    if (isShutOut || isSessionOver) onEnterLoginLayer(); // first: the switch would clear what is said
    DealErrorCode::dealErrorFunc(code, text);
    // A reply that brings its own text ends here; the refresh and the route's error handler run
    // only for an empty body.
    if (!reply.body.empty()) return;

    if (code == DealErrorCode::friendAlreadyFought) post("GET_QQFRIEND_REFRESE_FIGHTINFO_NOTE");
    const ReplyRoute* route = Replies::find(reply.head.cmd);
    if (route && route->handleError) route->handleError();
}

void OnlineManager::addItem(u32 kind, i32 amount, bool heroOnly) {
    applyReward(kind, amount, heroOnly ? RewardScope::hero : RewardScope::battleRoles);
}

void OnlineManager::showOnlineTimeOutUI() {
    networkHooks().removeWaiting();
    // During login a tip is enough, since that screen stays open for another try; in the game the
    // player must choose between reconnecting and leaving.
    if (inLoginUI) networkHooks().showTip(getLocalString("network_error"));
    else offerReconnect(getLocalString("not_far_away"));
}

void OnlineManager::kickUserOfflineCbk() {
    // Once kicked, no request brings the connection back by itself, because send asks for one only
    // from lost. The player has to choose it in the box below.
    if (!inLoginUI) NetworkManager::shareNetworkManager()->kicked();
    CMDProcessor::sharedInstance()->recieveAllCommandSUCCCosKickoffOrBackToLogin();
    if (inLoginUI) return;

    NetworkHooks& hooks = networkHooks();
    // Removed first, so that its offer does not stand beside the one about being kicked.
    hooks.removeBox(MessageBox::connectionLost);
    if (hooks.isBoxShown(MessageBox::kicked)) return;

    // In a battle the box offers only the way out, with no reconnecting.
    if (hooks.battle()) {
        hooks.showBox({.tag = MessageBox::kicked,
                       .text = getLocalString("other_device"),
                       .okCaption = getLocalString("word_quit_1"),
                       .onOk = backToLogin});
        return;
    }
    hooks.showBox({.kind = MessageBox::okAndCancel,
                   .tag = MessageBox::kicked,
                   .text = getLocalString("is_reconnect"),
                   .okCaption = getLocalString("word_reconnect"),
                   .cancelCaption = getLocalString("word_quit_1"),
                   .onOk = reconnect,
                   .onCancel = backToLogin});
}

void OnlineManager::onReconnectOnline() {
    if (inLoginUI) return;
    const auto battle = networkHooks().battle();
    if (!battle || battle->sendingResult)
        networkHooks().showWaiting(); // else it would stand in the fight's way
    // This wakes the network thread, which connects to the address stored last; no new one is set
    // here.
    CMDProcessor::sharedInstance()->setConnectStatus(ConnectStatus::connectWanted);
}

void OnlineManager::onEnterLoginLayer() {
    // Set before the switch, so that a loss or kick reported while the screens change already
    // counts as happening during login and opens no dialog.
    inLoginUI = true;
    networkHooks().enterLoginLayer();
}
