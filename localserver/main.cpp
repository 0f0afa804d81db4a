// The local server as a program. It names its ports in its first line, and runs until it is told to end.
#include "ResourcesManager/GameData.h"
#include "Utility/CommonUtility.h"
#include "engine/device.h"
#include "engine/log_file.h"
#include "localserver/LocalServer.h"

#include <fmt/format.h>

#include <charconv>
#include <csignal>
#include <random>

// The default ports are written here and again in settingsFrom(), so a change has to be made in
// both.
static constexpr const char* usage = R"(Usage: localserver [OPTION]...

The game's account service and game server: a practice partner for one machine. Its gold is free, it
grants what the debug panel asks for, and nothing that it sends is encrypted.

  --http PORT       of the configuration and the accounts (18080; 0: any free one)
  --game PORT       of the game (18081; 0: any free one)
  --save FILE       where accounts and roles are kept (without it they are forgotten); the log is FILE.log
  --listen ADDRESS  an IPv4 address of this machine, or 0.0.0.0 for all (127.0.0.1)
  --lang en|zh      what it says in words (the system's language)
  --seed N          the same prizes and draws in every run
  --veteran         a new role is made as the story's end would leave him
  --help            this text

Its first line is {"http": PORT, "game": PORT}. It saves before it confirms anything, and ends on SIGINT
and SIGTERM.
)";

// The whole text must be a number that fits the type. For a u16, "80x" stops at the x, "70000" is
// out of range, and an empty text or "-1" has no digits where they are expected; each of them
// throws.
template <class Number> static Number numberFor(std::string_view option, std::string_view text) {
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::invalid_argument(fmt::format("'{}' will not do for {}", text, option));
    return number;
}

static Device::Language languageFor(std::string_view text) {
    if (text == "en") return Device::Language::english;
    if (text == "zh") return Device::Language::chinese;
    throw std::invalid_argument(fmt::format("'{}' will not do for --lang", text));
}

// Nothing: help was asked for.
static std::optional<Server::Settings> settingsFrom(std::span<char*> arguments) {
    // Without --seed, each run draws a seed of its own.
    Server::Settings settings = {.httpPort = 18080,
                                 .gamePort = 18081,
                                 .seed = std::random_device()(),
                                 .keepsRecords = false,
                                 .residents = true};
    for (auto next = arguments.begin(); next != arguments.end();) {
        const std::string_view option = *next++;
        // Takes the next argument whatever it looks like, and moves the loop past it. In "--http
        // --game", the second word is read as the port and refused as no number.
        const auto value = [&]() -> std::string_view {
            if (next == arguments.end()) throw std::invalid_argument(fmt::format("{} needs a value", option));
            return *next++;
        };
        // Ends the reading at once: what follows is not looked at, but a mistake before it has
        // already thrown.
        if (option == "--help") return {};
        if (option == "--http") settings.httpPort = numberFor<u16>(option, value());
        else if (option == "--game") settings.gamePort = numberFor<u16>(option, value());
        else if (option == "--save") settings.saveFile = value();
        else if (option == "--listen") settings.address = value();
        else if (option == "--lang") Device::setLanguage(languageFor(value()));
        else if (option == "--veteran") settings.veterans = true;
        else if (option == "--seed") settings.seed = numberFor<u32>(option, value());
        else throw std::invalid_argument(fmt::format("'{}' is no option", option));
    }
    return settings;
}

static bool serve(const Server::Settings& settings) {
    // Blocked before the server's thread starts, so that they wait here and interrupt no save.
    sigset_t endings;
    sigemptyset(&endings);
    // SIGHUP is among them, so closing the terminal also ends the server by way of end().
    for (const int ending : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&endings, ending);
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);

    // Opened before the loading starts, so that faults met there can reach the log.
    keepLogIn(settings.saveFile.empty() ? "/dev/null" : settings.saveFile + ".log");
    // The tables are looked for along this path, so it must be set before they are loaded, and
    // they must be there before the server starts to use them.
    CommonUtility::setSearchpath(); // and with it the texts
    if (!GameData::loadAllConf()) throw std::runtime_error("the game's tables cannot be loaded");
    LocalServer server(settings);
    // Asks the server and not the settings, because a port given as 0 is known only once the
    // server has taken one.
    fmt::print("{{\"http\": {}, \"game\": {}}}\n", server.httpPort(), server.gamePort());
    // Output to a pipe is buffered, so without this a program that waits for the ports would go on
    // waiting.
    std::fflush(stdout);

    int received;
    // Holds this thread until one of the blocked signals arrives; it is taken here and no handler
    // runs.
    sigwait(&endings, &received);
    return server.end();
}

int main(int count, char** arguments) {
    try {
        const auto settings = settingsFrom(std::span(arguments, count).subspan(1));
        // What end() returns becomes the exit code: 0 for true, 1 for false.
        if (settings) return serve(*settings) ? 0 : 1;
        std::fputs(usage, stdout);
        return 0;
    } catch (const std::invalid_argument& mistake) {
        // An invalid_argument is a std::exception too, so this catch has to stand before the
        // general one. Code 2 tells a wrong command line from a failure, which gives 1.
        fmt::print(stderr, "localserver: {}\nTry --help.\n", mistake.what());
        return 2;
    } catch (const std::exception& failure) {
        fmt::print(stderr, "localserver: {}\n", failure.what());
        return 1;
    }
}
