#include "Network/CMDProcessor.h"

#include "Network/DealErrorCode.h"
#include "Network/NetworkHooks.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "engine/notifications.h"
#include "engine/timers.h"

#include <cmath>
#include <utility>

using enum ConnectStatus;

static constexpr std::size_t stagingSize = maxFrameSize + 1;
static constexpr double dialogDelay = 0.1;
static constexpr int busyPause = 3; // seconds, the one that has begun included
static constexpr int mostRefusals = 3;

CMDProcessor* CMDProcessor::sharedInstance() {
    static auto* const instance = forever(new CMDProcessor);
    return instance;
}

CMDProcessor::CMDProcessor() : replies([this] { return isReplyOnItsWay(); }) {
    staged.reserve(stagingSize);
    current.reserve(stagingSize);
    scheduleFree(this, &CMDProcessor::bufUpdate, everyFrame());
}

void CMDProcessor::setListBuffer(const Frame& frame) {
    std::unique_lock lock(stagingGuard);
    drained.wait(lock, [&] { return staged.size() + headSize + frame.body.size() <= stagingSize; });
    if (isConnected(getConnectStatus())) appendFrame(staged, frame.head, frame.body);
}

void CMDProcessor::sendCommandSUCCWithSequenceId(u16 cmd, std::span<const u8> body, std::any context) {
    waiting.push_back({cmd, connection.look().connections, {body.begin(), body.end()}, std::move(context)});
    if (waiting.back().isAskedFor) networkHooks().showWaiting();
}

// The mark would hold up his fight, in which nothing that he taps asks the server.
bool CMDProcessor::isPlayerAsking() {
    const auto battle = networkHooks().battle();
    return !Unasked::any() && (!battle || battle->isOver || battle->sendingResult);
}

void CMDProcessor::recieveAllCommandSUCCCosKickoffOrBackToLogin() {
    {
        const std::scoped_lock lock(stagingGuard);
        staged.clear();
    }
    drained.notify_one();
    unhandled = {};
    refuseOldest(waiting.size());
}

void CMDProcessor::bufUpdate(float seconds) {
    const auto seen = connection.look();
    if (seen.status == justConnected) {
        contained(networkHooks().connectOnlineSuccess);
        connection.changeSince(seen, connected);
        // What was asked on an earlier connection will not be answered on this one.
        refuseOldest(std::ranges::count_if(
            waiting, [&](const TimeOutFlag& request) { return request.connection != seen.connections; }));
    } else if (seen.status == lost) {
        contained(networkHooks().disconnectOnlineOnBattle);
        // Once: from then on the mark is that of the account service.
        if (!isPlayerWaiting() && std::exchange(lastEnded, seen.connections) != seen.connections)
            networkHooks().removeWaiting();
    }
    if (!Awaited::heldBack) dispatchStaged();
    checkTimeout(seconds);
}

void CMDProcessor::dispatchStaged() {
    if (!unhandled.empty()) return; // a handler has drawn a frame
    current.clear();
    {
        const std::scoped_lock lock(stagingGuard);
        current.swap(staged);
    }
    drained.notify_one();

    unhandled = current;
    while (const auto frame = firstFrame(unhandled)) {
        unhandled = unhandled.subspan(frame->head.length);
        contained([&] { receiveCmd(*frame); });
    }
}

void CMDProcessor::receiveCmd(const Frame& frame) {
    logLine("Received cmd %d", frame.head.cmd);
    if (frame.head.result == DealErrorCode::busy && putOff(frame.head.cmd)) return;
    const std::any context = recieveCommandWithSUCCWithSequenceId(frame.head.cmd);
    OnlineManager::sharedManager()->process_Online_CMD(frame, context);
}

// The server answers the requests of one command in their order.
std::vector<CMDProcessor::TimeOutFlag>::iterator CMDProcessor::oldestSent(u16 cmd) {
    return std::ranges::find_if(
        waiting, [=](const TimeOutFlag& request) { return request.cmd == cmd && request.isSent(); });
}

// Not a login: what was asked behind it is refused with it.
bool CMDProcessor::putOff(u16 cmd) {
    auto refused = oldestSent(cmd);
    if (refused == waiting.end() && cmd == Cmd::loginEx) // it follows each login unasked
        refused = waiting.insert(refused, {.cmd = cmd, .connection = connection.look().connections});
    if (refused == waiting.end() || cmd == Cmd::login || refused->refusals == mostRefusals) return false;
    ++refused->refusals;
    refused->waited = -busyPause;
    return true;
}

// Answers the request's context.
std::any CMDProcessor::recieveCommandWithSUCCWithSequenceId(u16 cmd) {
    const auto oldest = oldestSent(cmd);
    if (oldest == waiting.end()) return {};
    std::any context = std::move(oldest->context);
    waiting.erase(oldest);
    if (!isPlayerWaiting()) networkHooks().removeWaiting();
    return context;
}

void CMDProcessor::checkTimeout(float seconds) {
    sinceLastCheck += seconds;
    if (sinceLastCheck <= 1) return;
    sinceLastCheck = std::fmod(sinceLastCheck, 1.0f); // a hitch of the game is not the server's delay

    const ConnectStatus status = getConnectStatus();
    for (TimeOutFlag& request : waiting) ++request.waited;
    if (status == connected) sendDue();

    const auto isOverdue = [](const TimeOutFlag& request) { return request.waited >= timeOutSeconds; };
    if (status == connectFailed || std::ranges::any_of(waiting, isOverdue)) {
        setConnectStatus(lost);
        scheduleFree(OnlineManager::sharedManager(), &OnlineManager::showOnlineTimeOutUI, after(dialogDelay));
        refuseOldest(waiting.size());
    } else if (!isPlayerWaiting() && status != connectWanted && status != lost) {
        networkHooks().removeWaiting();
    }
}

// They go behind all that was sent meanwhile, for so will their replies.
void CMDProcessor::sendDue() {
    for (const TimeOutFlag& request : std::ranges::stable_partition(
             waiting, [](const TimeOutFlag& request) { return request.waited != 0; }))
        NetworkManager::shareNetworkManager()->sendData(
            OnlineManager::sharedManager()->getVersion(),
            request.cmd,
            {reinterpret_cast<const u8*>(request.body.data()), request.body.size()},
            UserData::sharedInstance()->userId);
}

void CMDProcessor::refuseOldest(std::size_t count) {
    std::vector<u16> commands; // taken out first: an observer may ask again at once
    for (const TimeOutFlag& request : std::span(waiting).first(count)) commands.push_back(request.cmd);
    waiting.erase(waiting.begin(), waiting.begin() + count);
    for (const u16 command : commands) post("REFUSED_NOTE", Refusal{command, Refusal::lost});
}

// Not once all have arrived: then it is a frame that is missing, and no more real time.
bool CMDProcessor::isReplyOnItsWay() {
    const auto seen = connection.look();
    if (waiting.empty() || !isConnected(seen.status) || waiting.back().connection != seen.connections)
        return false;
    const std::scoped_lock lock(stagingGuard);
    std::ptrdiff_t arrived = 0;
    for (std::span<const u8> rest = staged; const auto frame = firstFrame(rest);) {
        arrived += std::ranges::count(waiting, frame->head.cmd, &TimeOutFlag::cmd) > 0;
        rest = rest.subspan(frame->head.length);
    }
    return arrived < std::ranges::count_if(waiting, &TimeOutFlag::isSent);
}
