// Transfers on a worker, with the completion on the main thread. Connecting and each silence have 5 s, the
// whole 30 s, and an answer 4 MB; certificates are checked. Addresses are never logged: they may carry
// secrets.
#pragma once

#include "engine/callback.h"

#include <optional>
#include <string>

struct HttpResponse;

struct HttpRequest {
    std::string url;
    std::optional<std::string> body; // with one, even an empty one, it is a POST
    std::string tag;                 // the sender's own

    // One of the two, or neither.
    Callback<const HttpResponse&> completion;        // does not come when its target is gone
    std::function<void(const HttpResponse&)> always; // has no target
};

struct HttpResponse {
    HttpRequest request;  // can be sent again
    bool success = false; // a 2xx answer, whole
    int status = 0;
    std::string bytes;
    std::string error;
};

namespace Http {

// Before launch: a file of certificates, where libcurl has no list of its own, as on a phone.
void setCertificates(const std::string& file);

// For whoever does a transfer of his own.
constexpr long patience = 5; // seconds
void prepare(void* curl);    // the certificates, and no proxy for servers on this machine

void send(HttpRequest request);
bool isUnderWay(); // any whose completion has not come yet
std::string percentEncoded(std::string_view value);
void shutDown(); // gives up what is under way, and waits for the workers

} // namespace Http
