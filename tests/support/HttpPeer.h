// A scripted HTTP server on a loopback port of its own, for as long as it lives.
//
//     HttpPeer peer;
//     peer.answer("/news", {.status = 503});   the first request
//     peer.answer("/news", {.body = "hello"}); the second, and all after it
//     fetch(peer.url("/news?day=1"));
#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

class HttpPeer {
public:
    struct Request {
        std::string method;
        std::string target; // path and query
        std::string headers;
        std::string body;
    };

    struct Answer {
        int status = 200; // 0: not a byte is sent
        std::string body;
        std::string headers;                 // further lines, each ending in "\r\n"
        std::optional<std::size_t> cutAfter; // only so much of the announced body is sent
        bool hangs = false;                  // the connection then stays open, and silent
    };

    HttpPeer();
    ~HttpPeer();

    std::string url(const std::string& target = {}) const; // "http://127.0.0.1:port" and the target

    // Appends to the script of a path, whatever the query. A path without one answers 404.
    void answer(const std::string& path, Answer answer);

    std::vector<Request> requests() const; // all that have come, in order

private:
    void serve();
    std::optional<Request> readRequest(int connection) const;
    Answer takeAnswer(const Request& request);
    bool waitFor(int socket, short event) const; // false when the peer is to end

    int listener = -1;
    int endSignal = -1;
    int port = 0;
    mutable std::mutex guard; // of the two below
    std::map<std::string, std::deque<Answer>> scripts;
    std::vector<Request> received;
    std::thread server;
};
