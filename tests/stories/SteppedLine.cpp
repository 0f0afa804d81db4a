/*
 * Carries frames between the game and its server over local sockets, one round for each frame of
 * the game. A round waits for the game's other threads to settle, takes in a new connection, cuts
 * the line if it is down, and then moves requests to the server and due replies back. A mark sent
 * behind the real frames shows that they have arrived, so no step has to guess how long to wait.
 * Both sockets are opened and dropped together.
 */
#include "tests/stories/SteppedLine.h"

#include "Network/CMDProcessor.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/timers.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

constexpr u16 lineMark =
    9999; // no command. Frames keep their order, so it tells that those before it have come.
constexpr std::chrono::seconds linePatience{120};

ConnectionState::Look gamesConnection() { return CMDProcessor::sharedInstance()->connection.look(); }

void awaitOtherThread(const std::function<bool()>& isDone) {
    const auto giveUp = std::chrono::steady_clock::now() + linePatience;
    while (!isDone()) {
        ASSERT_LT(std::chrono::steady_clock::now(), giveUp) << "the line has waited in vain";
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

// False when nothing came in time or the line is no longer open. Bytes that came with the last
// reading are handed to the cutter even then.
bool readInto(FrameCutter& cutter, CSocketUtil& socket, CSocketUtil::Time limit) {
    if (!socket.DataArrival(limit)) return false;
    const CSocketUtil::Reading reading = socket.ReadSocket(cutter.room());
    cutter.received(reading.count);
    return reading.outcome == reading.open;
}

} // namespace

SteppedLine::SteppedLine(LocalServer& server) : server(server) {
    scheduleFree(this, &SteppedLine::carry, everyFrame());
}

void SteppedLine::carry() {
    if (!fateOf) return;
    ++frame;
    // Posted work is run at each turn of the wait, before the question, since it may itself begin
    // a request.
    awaitOtherThread([] { return runPostedWork(), !Http::isUnderWay(); });
    runPostedWork(); // what their completions have posted, however early they came
    awaitOtherThread([] { return gamesConnection().status != ConnectStatus::connectWanted; });
    // The status may look the same as in the last frame although the game has connected anew in
    // between. The count gives that away.
    if (gamesConnection().connections != connections) acceptGame();
    if (isDown || !isConnected(gamesConnection().status)) cut();
    if (toGame) exchangeFrames();
    gamesLog.take();
}

void SteppedLine::exchangeFrames() {
    for (const Server::Request& request : takeRequests()) {
        const Fate fate = fateOf(request);
        std::optional<Server::Bytes> answer = fate == Fate::lostOnItsWay ? std::nullopt : serve(request);
        // A lost request never reaches the server; a lost reply was served first, so the server
        // has acted on it. Either way the requests behind it go down with the line.
        if (!answer || fate != Fate::answered) return cut();
        // With a delay of 3, what is asked in frame 10 is due in 13. With 0 it is delivered by the
        // loop below, in the same frame.
        replies.push_back({frame + delay, std::move(*answer)});
    }
    for (; !replies.empty() && replies.front().due <= frame; replies.pop_front())
        deliver(std::move(replies.front().frames));
}

void SteppedLine::cut() {
    replies.clear();
    toServer.reset();
    toGame.reset();
    // Waits until the game has noticed. It may have connected again already, which the changed
    // count tells.
    awaitOtherThread([this] {
        const ConnectionState::Look look = gamesConnection();
        return !isConnected(look.status) || look.connections != connections;
    });
}

// Of several callers the last is the one that the game still holds.
void SteppedLine::acceptGame() {
    // The old count is still in place here, so the wait inside ends at once.
    cut();
    connections = gamesConnection().connections;
    for (bool hasCaller = true; std::exchange(hasCaller, false);) {
        Server::Poller poller;
        listener.watch(poller, [&](int accepted) { toGame.emplace(accepted), hasCaller = true; });
        // Waits for the first caller with patience, then with none, just to empty the queue.
        poller.wakeAt(std::chrono::steady_clock::now() + (toGame ? linePatience.zero() : linePatience));
        poller.wait();
    }
    ASSERT_TRUE(toGame);

    // The call gives the length alone. What the game really sent is passed on to the server
    // unchanged.
    Server::Bytes preamble(gatewayPreamble("127.0.0.1", port()).size());
    ASSERT_TRUE(toGame->DataArrival(linePatience));
    ASSERT_EQ(toGame->ReadSocket(preamble).count, preamble.size());
    ASSERT_TRUE(
        toServer.emplace().ConnectTo("127.0.0.1", server.gamePort(), linePatience, [] { return true; }));
    toServer->SendSocket(preamble, linePatience);
    fromGame = fromServer = {};
    gamesLog.take();
}

std::vector<Server::Request> SteppedLine::takeRequests() {
    const std::size_t sent = gamesLog.count("send to Online");
    std::vector<Server::Request> requests;
    while (requests.size() < sent && readInto(fromGame, *toGame, linePatience))
        while (const auto request = fromGame.next())
            requests.push_back({request->head, {request->body.begin(), request->body.end()}});
    return requests;
}

std::optional<Server::Bytes> SteppedLine::serve(const Server::Request& request) {
    // An empty answer means that the server had nothing to say, which is not the same as no
    // answer.
    Server::Bytes asked, answer;
    appendFrame(asked, request.head, request.body);
    toServer->SendSocket(asked, linePatience);
    toServer->DataArrival(std::chrono::seconds(10)); // only before the login does it pass over a request
    server.send(lineMark, {});

    while (readInto(fromServer, *toServer, linePatience)) {
        while (const auto reply = fromServer.next()) {
            if (reply->head.cmd == lineMark) return answer;
            appendFrame(answer, reply->head, reply->body);
        }
    }
    return {};
}

void SteppedLine::deliver(Server::Bytes frames) {
    // Opened before the sending, so that the line about the mark cannot slip by.
    const LogCapture log;
    appendFrame(frames, {.cmd = lineMark}, {});
    toGame->SendSocket(frames, linePatience);
    awaitOtherThread([&] { return log.count("recv cmd = " + std::to_string(lineMark)) > 0; });
}
