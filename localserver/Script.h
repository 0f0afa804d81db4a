// What a test puts in the place of the server's own answers, and what it reads of the requests.
//
//     server.script(Cmd::buyItem, {.result = 10008});                  an error without a body
//     server.script(Cmd::buyItem, {.result = 10008, .text = "Sorry"}); one with its text
//     server.script(Cmd::getPackage, {.delay = 50ms});                 the rules answer, but late
//     server.script("/cfg.php", {.body = "[true, true, true]", .repeats = true});
#pragma once

#include "Network/Frame.h"

#include <chrono>
#include <deque>
#include <map>

namespace Server {

using Bytes = std::vector<u8>;

// Where this gives neither a result, a body nor a reason not to answer, the rules answer; else they do not
// run.
struct Answer {
    u32 result = 0;
    std::string text; // of that error
    std::optional<Bytes> body;
    bool silent = false;
    bool hangsUp = false;

    std::chrono::milliseconds delay{};   // what follows on the connection waits behind it
    std::size_t pieceSize = 0;           // written in pieces of so many bytes, a moment apart
    bool joinsNext = false;              // held back, and written in one go with the next frame
    std::optional<u32> length;           // that the header claims
    std::optional<std::size_t> cutAfter; // so many bytes are written, and the connection ends

    bool repeats = false; // else it serves one request
};

// Likewise: with another status or a body, the service is not asked.
struct HttpAnswer {
    int status = 200;
    std::optional<std::string> body;
    bool silent = false;
    bool hangsUp = false;
    std::chrono::milliseconds delay{};
    std::optional<std::size_t> cutAfter;
    bool repeats = false;
};

struct Request {
    cli_proto_head_t head;
    Bytes body;
};

struct HttpRequest {
    std::string method;
    std::string path;
    std::vector<std::pair<std::string, std::string>> fields; // of the query: decoded, in their order
    std::string body;
    bool isFromWebPage = false;

    std::string field(std::string_view name) const; // empty when it is missing
    std::optional<i64> number(std::string_view name) const;
};

// The answers that wait, each key's in their order. One that repeats serves until another is added.
template <class Key, class Entry> class Script {
public:
    void add(const Key& key, Entry entry) {
        std::deque<Entry>& queue = waiting[key];
        if (!queue.empty() && queue.back().repeats) queue.pop_back();
        queue.push_back(std::move(entry));
    }

    std::optional<Entry> take(const Key& key) {
        const auto found = waiting.find(key);
        if (found == waiting.end() || found->second.empty()) return {};
        Entry entry = found->second.front();
        if (!entry.repeats) found->second.pop_front();
        return entry;
    }

private:
    std::map<Key, std::deque<Entry>> waiting;
};

} // namespace Server
