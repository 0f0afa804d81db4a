#include "localserver/WebService.h"

#include "Utility/DictGenerator.h"
#include "localserver/Lists.h"

#include <fmt/format.h>

#include <charconv>

namespace Server {

namespace {

constexpr std::size_t longestRequest = 16 * 1024;

// Whether gift codes are offered, and each of the two ways to pay that a player could choose between.
constexpr const char* featureSwitches = "[true, false, false]";

// Its first line is the heading.
std::string noticeOf(const std::vector<NoticeLine>& lines) {
    std::string notice = R"(<?xml version="1.0" encoding="UTF-8"?><notice>)";
    for (const NoticeLine& line : lines)
        notice += fmt::format(
            R"(<PHASE fontSize="{}" colorR="255" colorG="{}" colorB="{}"><LINE text="{}"/></PHASE>)",
            &line == &lines.front() ? 26 : 20,
            &line == &lines.front() ? 215 : 255,
            &line == &lines.front() ? 120 : 255,
            line.text);
    return notice + "</notice>";
}

// Takes what stands before the separator, and that with it.
std::string_view cut(std::string_view& text, std::string_view separator) {
    const std::size_t end = text.find(separator);
    const std::string_view first = text.substr(0, end);
    text.remove_prefix(end == text.npos ? text.size() : end + separator.size());
    return first;
}

template <class Number> std::optional<Number> wholeNumber(std::string_view text, int base = 10) {
    Number number;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

std::string percentDecoded(std::string_view text) {
    std::string plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const bool isEscape = text[i] == '%' && i + 2 < text.size();
        const auto byte = isEscape ? wholeNumber<u8>(text.substr(i + 1, 2), 16) : std::nullopt;
        plain += byte ? char(*byte) : text[i];
        if (byte) i += 2;
    }
    return plain;
}

std::optional<std::string_view> headerIn(std::string_view headers, std::string_view lowerName) {
    while (!headers.empty()) {
        std::string_view line = cut(headers, "\r\n");
        const auto isAlike = [](u8 letter, u8 lower) { return std::tolower(letter) == lower; };
        if (std::ranges::equal(cut(line, ":"), lowerName, isAlike))
            return line.substr(std::min(line.find_first_not_of(' '), line.size()));
    }
    return {};
}

// A browser marks so what a page, and not its user, has asked for. No page may register players here.
bool isFromWebPage(std::string_view headers) {
    return headerIn(headers, "origin") || headerIn(headers, "sec-fetch-site").value_or("none") != "none";
}

// Nothing while some of it is still to come.
std::optional<HttpRequest> parse(std::string_view text) {
    if (text.find("\r\n\r\n") == text.npos) return {};
    std::string_view headers = cut(text, "\r\n\r\n");
    std::string_view firstLine = cut(headers, "\r\n");
    const std::string_view length = headerIn(headers, "content-length").value_or("");
    if (text.size() < wholeNumber<std::size_t>(length).value_or(0)) return {};

    HttpRequest request = {.method = std::string(cut(firstLine, " ")),
                           .body = std::string(text),
                           .isFromWebPage = isFromWebPage(headers)};
    std::string_view query = cut(firstLine, " ");
    request.path = cut(query, "?");
    while (!query.empty()) {
        std::string_view value = cut(query, "&");
        const std::string_view name = cut(value, "=");
        request.fields.emplace_back(percentDecoded(name), percentDecoded(value));
    }
    return request;
}

QzString link(std::string url) { return QzString::Map{{"cnt", 1}, {"url", std::move(url)}}; }

} // namespace

std::string HttpRequest::field(std::string_view name) const {
    const auto* const found = findBy(
        fields, [](const auto& one) -> auto& { return one.first; }, name);
    return found ? found->second : "";
}

std::optional<i64> HttpRequest::number(std::string_view name) const { return wholeNumber<i64>(field(name)); }

WebService::WebService(World& world, const Settings& settings, u16 gamePort)
    : listener(settings.address, settings.httpPort), world(world), keepsRecords(settings.keepsRecords),
      accounts(world, gamePort) {}

void WebService::watch(Poller& poller) {
    listener.watch(poller, [this](int accepted) {
        connections.emplace_back(accepted);
        makeRoom(connections, mostConnections);
        receive(connections.back()); // while he waited, he has asked
    });
    for (Connection& one : connections) one.line.watch(poller, [this, &one] { receive(one); });
}

void WebService::endRound(bool isSaved) {
    for (Connection& one : connections) one.line.endRound(isSaved);
    connections.remove_if([](const Connection& one) { return one.line.isClosed(); });
}

void WebService::receive(Connection& from) {
    u8 chunk[4096];
    from.received.append(chunk, chunk + from.line.read(chunk));
    if (from.received.size() > longestRequest) return from.line.close();
    if (from.isAnswered) return;
    if (const auto request = parse(from.received)) answer(from, *request);
}

void WebService::answer(Connection& to, const HttpRequest& request) {
    to.isAnswered = true;
    if (keepsRecords) requests.push_back(request);
    const HttpAnswer reply = answer(request, to.line.ownAddress());
    if (reply.hangsUp) return to.line.hangUp(reply.delay);
    if (reply.silent) return;

    const std::string body = reply.body.value_or("");
    std::string text = fmt::format("HTTP/1.1 {} \r\nContent-Type: text/plain; charset=utf-8\r\n"
                                   "Content-Length: {}\r\nConnection: close\r\n\r\n{}",
                                   reply.status,
                                   body.size(),
                                   body);
    text.resize(std::min(text.size(), reply.cutAfter.value_or(text.size())));
    to.line.write(Bytes(text.begin(), text.end()), reply.delay);
    to.line.hangUp();
}

HttpAnswer WebService::answer(const HttpRequest& request, const std::string& ownHost) {
    std::optional<HttpAnswer> scripted;
    if (request.path == accountPath) scripted = accountScript.take(request.number("cmdid").value_or(0));
    if (!scripted) scripted = pathScript.take(request.path);

    HttpAnswer reply = scripted.value_or(HttpAnswer());
    if (reply.status == 200 && !reply.body && !reply.silent && !reply.hangsUp) {
        reply.body = page(request, ownHost);
        if (!reply.body) reply.status = 404;
    }
    return reply;
}

std::optional<std::string> WebService::page(const HttpRequest& request, const std::string& ownHost) {
    if (request.method != "GET" || request.isFromWebPage) return {};
    if (request.path == accountPath) return DictGenerator::toCompactJSON(accounts.answer(request, ownHost));
    if (request.path == noticePath) return noticeOf(world.words.notice);
    if (request.path == "/cfg.php") return featureSwitches;
    if (request.path != "/index.php" || request.field("m") != "recordinfo") return {};

    const std::string home = fmt::format("http://{}:{}", ownHost, listener.port());
    return DictGenerator::toCompactJSON(QzString::Map{{"success", true},
                                                      {"time", world.now()},
                                                      {"inform", link(home + noticePath)},
                                                      {"login_url", link(home + accountPath + "?")}});
}

} // namespace Server
