#include "engine/http.h"

#include "engine/log.h"
#include "engine/main_thread.h"

#include <curl/curl.h>
#include <fmt/format.h>

#include <cstdlib>
#include <map>
#include <memory>
#include <thread>

namespace {

constexpr long longest = 30; // seconds
constexpr std::size_t mostBytes = 4 << 20;

// All that a worker hands back. The request, with its callbacks, never leaves the main thread.
struct Outcome {
    int status = 0;
    std::string bytes, error;
};

struct Transfer {
    HttpRequest request;
    Awaited awaited;
    std::jthread worker;
};

std::string certificates;

std::map<std::uint64_t, Transfer>& underWay() {
    static auto& all = *new std::map<std::uint64_t, Transfer>;
    return all;
}

std::size_t keepBytes(char* data, std::size_t, std::size_t count, void* bytes) try {
    std::string& kept = *static_cast<std::string*>(bytes);
    if (kept.size() + count > mostBytes) return 0; // ends the transfer
    kept.append(data, count);
    return count;
} catch (const std::exception&) {
    return 0; // an exception must not pass through the library
}

int isGivenUp(void* stop, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
    return static_cast<std::stop_token*>(stop)->stop_requested();
}

// A proxy cannot reach a server on this machine.
std::string hostsWithoutProxy() {
    const char* listed = std::getenv("no_proxy");
    if (!listed) listed = std::getenv("NO_PROXY");
    if (listed && listed == std::string_view("*")) return listed;
    return fmt::format("localhost,127.0.0.1,::1,{}", listed ? listed : "");
}

Outcome fetch(const std::string& url, const std::optional<std::string>& body, std::stop_token stop) {
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
    if (!curl) return {.error = curl_easy_strerror(CURLE_FAILED_INIT)};
    const auto set = [&](CURLoption option, auto value) { curl_easy_setopt(curl.get(), option, value); };

    Outcome outcome;
    Http::prepare(curl.get());
    set(CURLOPT_URL, url.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, Http::patience);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, Http::patience);
    set(CURLOPT_TIMEOUT, longest);
    set(CURLOPT_QUICK_EXIT, 1L); // nobody waits for a name server that does not answer
    set(CURLOPT_WRITEFUNCTION, keepBytes);
    set(CURLOPT_WRITEDATA, &outcome.bytes);
    set(CURLOPT_NOPROGRESS, 0L);
    set(CURLOPT_XFERINFOFUNCTION, isGivenUp);
    set(CURLOPT_XFERINFODATA, &stop);
    if (body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body->size()));
        set(CURLOPT_POSTFIELDS, body->data());
    }

    const CURLcode result = curl_easy_perform(curl.get());
    long status = 0;
    curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
    outcome.status = int(status);
    if (result != CURLE_OK)
        outcome.error = curl_easy_strerror(result); // the longer text would name the address
    else if (status / 100 != 2) outcome.error = fmt::format("HTTP status {}", status);
    return outcome;
}

void complete(std::uint64_t id, Outcome outcome) {
    const auto transfer = underWay().find(id);
    if (transfer == underWay().end()) return; // given up
    const HttpResponse response{std::move(transfer->second.request),
                                outcome.error.empty(),
                                outcome.status,
                                std::move(outcome.bytes),
                                std::move(outcome.error)};
    underWay().erase(transfer);
    if (!response.success) logLine("A transfer has failed: %s", response.error.c_str());
    response.request.completion(response);
    if (response.request.always) response.request.always(response);
}

} // namespace

void Http::setCertificates(const std::string& file) { certificates = file; }

void Http::prepare(void* curl) {
    if (!certificates.empty()) curl_easy_setopt(curl, CURLOPT_CAINFO, certificates.c_str());
    curl_easy_setopt(curl, CURLOPT_NOPROXY, hostsWithoutProxy().c_str());
}

void Http::send(HttpRequest request) {
    static std::uint64_t lastId = 0;
    if (lastId == 0) {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        std::atexit(shutDown); // no worker may be inside the libraries when they are taken down
    }
    Transfer& transfer = underWay()[++lastId];
    transfer.worker = std::jthread([id = lastId, url = request.url, body = request.body](
                                       std::stop_token stop) {
        postToMain([id, outcome = fetch(url, body, stop)]() mutable { complete(id, std::move(outcome)); });
    });
    transfer.request = std::move(request);
}

bool Http::isUnderWay() { return !underWay().empty(); }

std::string Http::percentEncoded(std::string_view value) {
    std::string encoded;
    for (const unsigned char byte : value) {
        const bool letter = (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z');
        const bool plain = letter || (byte >= '0' && byte <= '9') || std::string_view("-._~").find(byte) < 4;
        if (plain) encoded += char(byte);
        else encoded += fmt::format("%{:02X}", byte);
    }
    return encoded;
}

void Http::shutDown() {
    for (auto& [id, transfer] : underWay()) transfer.worker.request_stop();
    underWay().clear();
}
