#include "localserver/GameService.h"

#include "Network/CommandInfo.h"
#include "engine/log.h"
#include "engine/log_file.h"
#include "localserver/Rules/Common.h"

#include <fmt/format.h>

#include <charconv>

using namespace std::chrono_literals;

namespace Server {

namespace {

constexpr std::size_t longestPreamble = 256;

// The host and port in it are those that the peer has dialled, and need not be ours.
bool isPreamble(std::string_view text) {
    const std::size_t hostStart = text.find(' ') + 1, colon = text.rfind(':');
    if (hostStart == 0 || colon == text.npos || colon <= hostStart) return false;
    u16 port = 0;
    std::from_chars(text.data() + colon + 1, text.data() + text.size(), port);
    return text == gatewayPreamble(text.substr(hostStart, colon - hostStart), port);
}

} // namespace

GameService::GameService(World& world, const Settings& settings)
    : listener(settings.address, settings.gamePort), world(world), keepsRecords(settings.keepsRecords) {}

void GameService::watch(Poller& poller) {
    listener.watch(poller, [this](int accepted) { accept(accepted); });
    for (Connection& one : connections) {
        one.line.watch(poller, [this, &one] { receive(one); });
        if (one.cutter.hasMore()) poller.wakeAt({});
    }
    if (isResidentAwaited) poller.wakeAt(std::chrono::steady_clock::now() + 1s);
}

void GameService::endRound(bool isSaved) {
    deliverPushes();
    for (Connection& one : connections) one.line.endRound(isSaved);
    const auto isClosed = [](const Connection& one) { return one.line.isClosed(); };
    while (Connection* const gone = findBy(connections, isClosed, true)) {
        logOut(*gone);
        connections.remove_if([&](const Connection& one) { return &one == gone; });
        deliverPushes();
    }
}

// What arrives

void GameService::accept(int descriptor) {
    connections.emplace_back(descriptor);
    if (std::exchange(dropsNextCaller, false)) return connections.back().line.close();
    makeRoom(connections | std::views::filter(std::not_fn(&Connection::userId)), mostCallers);
    receive(connections.back()); // while he waited, he has spoken
}

void GameService::receive(Connection& from) {
    if (!from.isGreeted) readPreamble(from);
    if (!from.isGreeted || from.line.isClosed() || from.cutter.hasMore()) return;
    from.cutter.received(from.line.read(from.cutter.room()));
}

bool GameService::answerNext() {
    bool moreWait = false;
    for (Connection& one : connections) {
        if (!one.line.isClosed()) answerNext(one);
        moreWait |= !one.line.isClosed() && one.cutter.hasMore();
    }
    isResidentAwaited = letResidentStart(world);
    return moreWait;
}

void GameService::answerNext(Connection& from) {
    if (from.cutter.isBroken()) return complain(from, "a frame has an impossible length");
    const auto request = from.cutter.next();
    if (!request) return;
    if (const char* fault = faultOf(from, *request))
        return complain(from, fmt::format("request {} {}", request->head.cmd, fault));
    if (keepsRecords) requests.push_back({request->head, {request->body.begin(), request->body.end()}});
    answer(from, *request);
}

// Byte by byte, so that none of the first frame is taken with it.
void GameService::readPreamble(Connection& from) {
    for (u8 next[1]; !from.preamble.ends_with("\r\n\r\n") && from.preamble.size() < longestPreamble;) {
        if (from.line.read(next) == 0) return;
        from.preamble += char(next[0]);
    }
    from.isGreeted = isPreamble(from.preamble);
    if (!from.isGreeted) complain(from, "the preamble is wrong");
}

const char* GameService::faultOf(const Connection& from, const Frame& request) const {
    const cli_proto_head_t& head = request.head;
    const CommandInfo* const command = findCommand(head.cmd);
    if (!command) return "is unknown";
    if (head.result != 0) return "carries a result";
    if (!command->request.isWhole(request.body)) return "has a body of the wrong length";

    // Whether a version will do is the login's to say; after that it stays the same.
    const bool isLoggedIn = from.userId != 0 && head.cmd != Cmd::login;
    const u32 version = isLoggedIn ? from.version : head.check_word;
    if (head.check_word != checkWordFor(head.cmd, head.user_id, version, request.body))
        return "has a wrong check word";
    if (isLoggedIn && head.user_id != from.userId) return "names another player";
    return nullptr;
}

void GameService::complain(Connection& about, const std::string& fault) {
    logFault("localserver: %s", fault.c_str());
    if (keepsRecords) complaints.push_back(fault);
    about.line.close();
}

// Answering

static bool hasPushFor(std::span<const Push> pushes, u32 userId) {
    return userId != 0 && std::ranges::count(pushes, userId, &Push::userId) > 0;
}

void GameService::answer(Connection& to, const Frame& request) {
    const u16 command = request.head.cmd;
    const bool isLogin = command == Cmd::login;

    // These two come by the game's timers, and may slip in between connecting and logging in.
    const bool isIdle = command == Cmd::keepAlive || command == Cmd::townAction;
    if (!isLogin && (to.isKicked || (to.userId == 0 && isIdle))) return;

    Answer reply = script.take(command).value_or(Answer());
    const bool isAnswered = !reply.silent && !reply.hangsUp;
    if (isAnswered && reply.result == 0 && !reply.body) {
        try {
            reply.body = applyRules(to, request);
        } catch (Error refusal) {
            reply.result = u32(refusal);
        } catch (...) {
            logCurrentException();
            reply.result = u32(Error::serverFault);
        }
    }

    // A scripted login lets in whomever it names, though the world may not know him.
    const bool hasLoggedIn = isLogin && isAnswered && reply.result == 0;
    if (hasLoggedIn) {
        to.userId = decoded<cli_user_login_out>(*reply.body).user_id;
        to.version = request.head.check_word;
        to.isKicked = false;
        makeRoom(connections | std::views::filter(&Connection::userId), mostPlayers);
    }
    // A reply and what is pushed with it leave as one, so that the game sees the whole deed in one frame.
    if (isAnswered && reply.delay == 0ms && reply.pieceSize == 0 && hasPushFor(world.pushes, to.userId))
        reply.joinsNext = true;
    write(to, command, reply);
    deliverPushes();
    if (hasLoggedIn) answer(to, {.head = {.cmd = Cmd::loginEx}});
}

Bytes GameService::applyRules(Connection& to, const Frame& request) {
    if (request.head.cmd == Cmd::login) return logIn(to, request);
    require(to.userId != 0, Error::notLoggedIn);
    if (const Role* const role = world.findRole(to.userId))
        return Rules::apply(world, world.edit(*role), request.head.cmd, request.body);

    // After a scripted login. An empty keep-alive would tell the game that it is midnight.
    if (request.head.cmd == Cmd::keepAlive) return encoded(cli_user_keep_alive_out{world.now()});
    return findCommand(request.head.cmd)->reply.blank();
}

Bytes GameService::logIn(Connection& to, const Frame& request) {
    const cli_proto_head_t& head = request.head;
    Role& role = admit(world, head.user_id, head.check_word, decoded<cli_user_login_in>(request.body));

    logOut(to);
    // Its connection stays open: cut off, the game would reconnect at once and kick back.
    if (Connection* const earlier = findBy(connections, &Connection::userId, role.user_id)) {
        write(*earlier, Cmd::kicked, {});
        logOut(*earlier);
        earlier->isKicked = true;
    }
    return encoded(arrive(world, role));
}

void GameService::logOut(Connection& connection) {
    if (connection.userId != 0) depart(world, std::exchange(connection.userId, 0));
}

// What leaves

void GameService::send(u32 userId, u16 command, const Answer& frame) {
    for (Connection& one : connections)
        if (userId == 0 || one.userId == userId) write(one, command, frame);
}

void GameService::write(Connection& to, u16 command, const Answer& frame) {
    if (frame.hangsUp) return to.line.hangUp(frame.delay);
    if (frame.silent) return;

    const std::size_t start = to.heldBack.size();
    const Bytes body = frame.body.value_or(Bytes(frame.text.begin(), frame.text.end()));
    appendFrame(to.heldBack, {.cmd = command, .user_id = to.userId, .result = frame.result}, body);
    if (frame.length) std::ranges::copy(encoded(*frame.length), to.heldBack.begin() + start);
    if (frame.joinsNext) return;

    Bytes bytes = std::exchange(to.heldBack, {});
    if (frame.cutAfter) bytes.resize(std::min(bytes.size(), *frame.cutAfter));
    const std::size_t pieceSize = frame.pieceSize > 0 ? frame.pieceSize : bytes.size();
    for (std::size_t at = 0; at < bytes.size(); at += pieceSize)
        to.line.write(std::span(bytes).subspan(at, std::min(pieceSize, bytes.size() - at)),
                      at == 0 ? frame.delay : 1ms);
    if (frame.cutAfter) to.line.hangUp();
}

void GameService::deliverPushes() {
    auto pushes = std::exchange(world.pushes, {});
    for (auto push = pushes.begin(); push != pushes.end(); ++push) {
        const bool moreFollow = hasPushFor({push + 1, pushes.end()}, push->userId);
        send(push->userId, push->command, {.body = std::move(push->body), .joinsNext = moreFollow});
    }
}

} // namespace Server
