/*
 * Keeps the world, the store and both services on one thread, and lets other threads reach them by
 * handing it work. Such work goes through call(), which queues it, rings an eventfd and waits for
 * the result. The loop polls the bell and the sockets, answers requests, saves the world and only
 * then lets the answers leave; queued work runs after that, each piece closing with the same save
 * and release. The ports are fixed before the thread starts, so they are read directly.
 */
#include "localserver/LocalServer.h"

#include "Utility/Md5.h"
#include "engine/log.h"
#include "localserver/GameService.h"
#include "localserver/Heroes.h"
#include "localserver/Rules.h"
#include "localserver/Store.h"
#include "localserver/WebService.h"

#include <fmt/format.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <future>
#include <thread>
#include <utility>

using namespace Server;

// The parts, and the thread that alone touches them.
class LocalServer::Running {
public:
    // Members are built in the order of their declaration: web asks game for its port, so game has
    // to be declared first.
    explicit Running(const Settings& settings)
        : world(settings), store(settings.saveFile), game(world, settings),
          web(world, settings, game.listener.port()), httpPort(web.listener.port()),
          gamePort(game.listener.port()) {
        store.load(world);
        if (settings.residents) addResidents(world);
        Rules::start(world);
        // Saving here shows at once whether the file can be written. The thread starts last, when
        // the world and the bell are ready for it.
        if (!store.save(world)) throw std::runtime_error("the save file cannot be written");
        bell = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
        if (bell < 0) throw std::system_error(errno, std::generic_category());
        thread = std::thread(&Running::serve, this);
    }

    ~Running() {
        // The thread polls the bell, so it is joined before the bell is closed.
        end();
        close(bell);
    }

    bool end() {
        // The flag is set before the ring, so the woken loop sees it. The join lets isSaved be
        // read without a lock, and a second end() finds nothing left to join.
        isEnding = true;
        eventfd_write(bell, 1);
        if (thread.joinable()) thread.join();
        return isSaved;
    }

    // Has the thread do the work in a round of its own, and hands on its result or its exception.
    template <class Work> std::invoke_result_t<Work> call(Work work) {
        const auto round = [this, work] {
            // The pointer is null, yet its deleter runs when the scope is left, after the result
            // is made or when the work throws. So the save is done before the caller's wait ends.
            const std::shared_ptr<void> end(nullptr, [this](void*) { endRound(); });
            return work();
        };
        // A packaged_task cannot be copied, as std::function demands, so the queue holds a shared
        // pointer to it.
        const auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Work>()>>(round);
        auto result = task->get_future();
        {
            const std::scoped_lock lock(guard);
            calls.push_back([task] { (*task)(); });
        }
        eventfd_write(bell, 1);
        // Blocks until the loop has run the work; called from the server's own thread it would
        // wait for itself.
        return result.get();
    }

    World world;
    Store store;
    GameService game;
    WebService web;
    const u16 httpPort, gamePort;

private:
    void serve() {
        while (!isEnding) {
            // The bell is looked at first, and answered when nothing else waits: so a call finds all that was
            // sent before it.
            Poller poller;
            bool hasRung = false, moreWait = false;
            poller.watch(bell, POLLIN, [&] { hasRung = true; });
            game.watch(poller);
            web.watch(poller);
            contained([&] {
                poller.wait();
                moreWait = game.answerNext();
            });
            endRound();
            // Postponed calls are not lost: the bell stays unread, and the next poll reports it
            // again.
            if (hasRung && !moreWait) answerCalls();
        }
    }

    // One commit for all that was done, and only then do the answers leave: none that a crash could take
    // back. What cannot be saved is not refused either. The connection ends, and the next login shows it.
    void endRound() {
        isSaved = store.save(world);
        game.endRound(isSaved);
        web.endRound(isSaved);
    }

    void answerCalls() {
        eventfd_t rings;
        // One read takes back the rings so far, and comes before the list is emptied: a call
        // queued in between is taken now, one queued later rings anew.
        eventfd_read(bell, &rings);
        std::unique_lock lock(guard);
        // Taken out under the lock but run without it, so other threads can queue meanwhile. An
        // exception from the work ends up in the caller's future, not in the loop.
        const auto due = std::exchange(calls, {});
        lock.unlock();
        for (const auto& work : due) work();
    }

    std::mutex guard; // of the calls
    std::vector<std::function<void()>> calls;
    int bell = -1;
    std::atomic<bool> isEnding = false;
    bool isSaved = true;
    std::thread thread;
};

LocalServer::LocalServer(const Settings& settings) : running(std::make_unique<Running>(settings)) {}

// Defined here because unique_ptr can delete Running only where its type is complete.
LocalServer::~LocalServer() = default;

u16 LocalServer::httpPort() const { return running->httpPort; }

u16 LocalServer::gamePort() const { return running->gamePort; }

std::string LocalServer::url() const { return fmt::format("http://127.0.0.1:{}", httpPort()); }

bool LocalServer::end() { return running->end(); }

// The world

void LocalServer::edit(const std::function<void(World&)>& work) {
    running->call([&] { work(running->world); });
}

void LocalServer::edit(u32 userId, const std::function<void(Role&)>& work) {
    edit([&](World& world) {
        const Role* const found = world.findRole(userId);
        // Thrown on the server's thread, and passed through the future to the caller.
        if (!found) throw std::out_of_range(fmt::format("there is no role {}", userId));
        work(world.edit(*found));
    });
}

Role LocalServer::role(u32 userId) {
    Role copy;
    edit(userId, [&](Role& found) { copy = found; });
    return copy;
}

void LocalServer::setZones(std::vector<Zone> zones) {
    edit([&](World& world) { world.zones = std::move(zones); });
}

Credentials LocalServer::addAccount(const std::string& name, const std::string& password) {
    Credentials credentials;
    edit([&](World& world) {
        Account& account = world.addAccount(name);
        account.password_md5 = md5Hex(password);
        // The zone is the first in the list, or 0 while there is none.
        credentials = {
            account.id, world.issueToken(account), world.zones.empty() ? 0 : world.zones.front().id};
    });
    return credentials;
}

Credentials LocalServer::addPlayer(const std::string& nick, u32 roleType) {
    Credentials player = addAccount(nick);
    edit([&](World& world) {
        player.userId = world.createRole(player.accountId, player.zoneId, roleType, nick).user_id;
    });
    return player;
}

void LocalServer::advanceTime(i64 seconds) {
    edit([&](World& world) { world.advance(seconds); });
}

// Scripts

void LocalServer::script(u16 command, Answer answer) {
    running->call([&] { running->game.script.add(command, std::move(answer)); });
}

void LocalServer::script(const std::string& path, HttpAnswer answer) {
    running->call([&] { running->web.pathScript.add(path, std::move(answer)); });
}

void LocalServer::scriptAccount(int cmdid, HttpAnswer answer) {
    running->call([&] { running->web.accountScript.add(cmdid, std::move(answer)); });
}

void LocalServer::send(u16 command, Answer frame, u32 userId) {
    running->call([&] { running->game.send(userId, command, frame); });
}

void LocalServer::hangUp(u32 userId) { send(0, {.hangsUp = true}, userId); }

void LocalServer::refuseConnections(bool refusing) {
    running->call([&] { running->game.listener.setOpen(!refusing); });
}

void LocalServer::dropNextCaller() {
    running->call([&] { running->game.dropsNextCaller = true; });
}

// What has arrived

std::vector<Request> LocalServer::requests() {
    // The lambda returns by value, so the caller gets a copy that the thread no longer touches.
    return running->call([&] { return running->game.requests; });
}

std::vector<HttpRequest> LocalServer::httpRequests() {
    return running->call([&] { return running->web.requests; });
}

std::vector<std::string> LocalServer::complaints() {
    return running->call([&] { return running->game.complaints; });
}

void LocalServer::forgetRequests() {
    running->call([&] {
        running->game.requests.clear();
        running->game.complaints.clear();
        running->web.requests.clear();
    });
}
