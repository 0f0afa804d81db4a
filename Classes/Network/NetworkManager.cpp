/*
 * Keeps the connection on a detached thread, steered by the shared connection status. Its loop
 * waits for a wish to connect, tries the stored address until it succeeds or time runs out, then
 * cuts the arriving bytes into frames for CMDProcessor until the status changes or the socket
 * ends. Requests are written directly by the caller's thread through the same socket. The mutex
 * covers the route and the socket pointer, and neither side holds it while it sends or reads.
 */
#include "Network/NetworkManager.h"

#include "Network/CMDProcessor.h"
#include "Network/CSocketUtil.h"
#include "Network/Frame.h"
#include "Network/NetworkHooks.h"
#include "Utility/LocalLanguage.h"
#include "engine/log.h"

#include <thread>

using enum ConnectStatus;

static constexpr std::size_t maxHostLength = 127;

// The texts belong to the main thread.
static void logLocalized(const char* key) {
    // The task keeps only the pointer, so key must outlive the call; string literals do.
    postToMain([key] { logLine("%s", LocalLanguage::getLocalString(key).c_str()); });
}

NetworkManager* NetworkManager::shareNetworkManager() {
    static auto* const instance = new NetworkManager;
    return instance;
}

NetworkManager::NetworkManager()
    : processor(*CMDProcessor::sharedInstance()), state(processor.connection),
      connecting([this] { return state.look().status == connectWanted && currentRoute().port != 0; }) {
    disConnect(); // there is no socket yet, whatever the status says
    // Started last, because run uses the members at once.
    std::thread(&NetworkManager::run, this).detach();
}

void NetworkManager::setOnlineIpAndPort(std::string_view host, u16 port) {
    {
        const std::scoped_lock lock(guard);
        route.host = host.substr(0, maxHostLength);
        route.port = port;
    }
    // Set after the route is stored, so that the woken thread reads the new address. A receive in
    // progress sees that it is no longer connected and returns, and run drops the old socket.
    state.set(connectWanted);
}

void NetworkManager::setTimings(const NetworkTimings& timings) {
    const std::scoped_lock lock(guard);
    route.timings = timings;
}

bool NetworkManager::isOnlineConnected() const { return isConnected(state.look().status); }

void NetworkManager::kicked() { state.set(ConnectStatus::kicked); }

int NetworkManager::sendData(u32 version, u16 cmd, std::span<const u8> body, u32 userId) {
    std::unique_lock lock(guard);
    // The copy keeps the socket alive through the send even if disConnect clears the member
    // meanwhile, and the mutex is free again before the slow part.
    const auto open = socket;
    const auto limit = route.timings.send;
    lock.unlock();

    const ConnectStatus status = state.look().status;
    if (!open || !isConnected(status)) {
        if (status == ConnectStatus::kicked || status == loggedOut || status == connectFailed) return 0;
        networkHooks().showWaiting();
        // A wish that already stands is not set again: that would cancel the attempt now running
        // for it.
        if (status != connectWanted) state.set(connectWanted);
        return 0;
    }
    if (headSize + body.size() > maxFrameSize) return 0;

    logLine("send to Online: userid[%d] cmd[%d]", userId, cmd);
    outgoing.clear();
    appendFrame(outgoing,
                {.cmd = cmd, .user_id = userId, .check_word = checkWordFor(cmd, userId, version, body)},
                body);
    if (open->SendSocket(outgoing, limit)) return outgoing.size();
    // Marks the connection as ended; receive notices at its next look at the status and leaves.
    noteEnd();
    return 0;
}

// A connection that ends before its login is sent was none: nothing would wait for a reply, and so nothing
// would ever tell the player.
void NetworkManager::noteEnd() {
    state.change({justConnected}, connectFailed);
    state.change({connected}, lost);
}

NetworkManager::Route NetworkManager::currentRoute() const {
    const std::scoped_lock lock(guard);
    return route;
}

void NetworkManager::setSocket(std::shared_ptr<CSocketUtil> open) {
    const std::scoped_lock lock(guard);
    socket = std::move(open);
}

void NetworkManager::run() {
    while (true) {
        const auto seen = state.look();
        try {
            if (seen.status == connectWanted) connectToOnline(seen);
        } catch (const std::exception& exception) {
            logLine("exception caught 2: %s", exception.what());
            state.changeSince(seen, lost);
        }
        disConnect();
        // Compared with the look taken before the work, so a wish made during that work is not
        // slept through.
        state.waitForChange(seen);
    }
}

// Returns when the connection has ended, or could not be made. Whatever is set meanwhile cancels the wish.
void NetworkManager::connectToOnline(const ConnectionState::Look& wish) {
    const auto [host, port, timings] = currentRoute();
    const std::string preamble = gatewayPreamble(host, port);
    const std::span greeting(reinterpret_cast<const u8*>(preamble.data()), preamble.size());
    const auto giveUpAt = std::chrono::steady_clock::now() + timings.giveUp;
    const auto wanted = [&] { return state.look() == wish; };

    while (wanted()) {
        const auto attempt = std::make_shared<CSocketUtil>();
        if (attempt->ConnectTo(host, port, timings.connect, wanted) &&
            attempt->SendSocket(greeting, timings.send)) {
            setSocket(attempt);
            // The socket is stored before the status says justConnected, so whoever sends on
            // seeing that status finds it. If the wish was cancelled meanwhile, nothing is
            // received and run drops the socket.
            if (state.changeSince(wish, justConnected)) receive(*attempt);
            return;
        }
        // With the default timings, a server that refuses at once is tried at about 0, 3, 6, 9, 12
        // and 15 seconds, while one attempt that uses up its own 15 seconds is the last.
        if (std::chrono::steady_clock::now() >= giveUpAt) state.changeSince(wish, connectFailed);
        else state.waitForChange(wish, timings.retry);
    }
}

void NetworkManager::receive(CSocketUtil& open) {
    using Reading = CSocketUtil::Reading;
    const auto poll = currentRoute().timings.poll;
    FrameCutter cutter;

    while (true) {
        const bool arrived = open.DataArrival(poll);
        if (!isOnlineConnected()) break;
        if (!arrived) continue;

        const Reading reading = open.ReadSocket(cutter.room());
        if (reading.outcome == Reading::failed) {
            logLocalized("network_error");
            break;
        }
        cutter.received(reading.count);
        // One read may bring several frames or part of one. Complete frames are handed over before
        // the checks below, so those that came just ahead of a close still count.
        while (const auto frame = cutter.next()) {
            processor.setListBuffer(*frame);
            logLine("recv cmd = %d, userid = %d", frame->head.cmd, frame->head.user_id);
        }
        if (cutter.isBroken()) logLocalized("data_length_error");
        if (cutter.isBroken() || reading.outcome == Reading::closed) {
            logLine("proto parsed ERROR or server socket closed!");
            break;
        }
    }
    logLine("---------------close recv-----------------");
}

void NetworkManager::disConnect() {
    noteEnd();
    // A kicked or connectFailed status stays, and sendData goes on refusing without asking for a
    // connection; after loggedOut, which becomes lost, it asks again.
    state.change({loggedOut}, lost);
    setSocket(nullptr);
}
