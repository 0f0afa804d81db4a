// The desktop program: runs the game's Application in a window, or without one under --drive.

#include "engine/audio.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/log_file.h"
#include "engine/random.h"
#include "engine/screen.h"
#include "host/DriveSession.h"
#include "host/Options.h"
#include "host/Window.h"

#include <fcntl.h>
#include <malloc.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>

namespace fs = std::filesystem;

namespace {

class TemporaryFolder {
public:
    TemporaryFolder() {
        if (!mkdtemp(path.data())) throw std::runtime_error("No temporary folder can be made");
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        fs::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;

    std::string path = fs::temp_directory_path() / "tarnix-XXXXXX";
};

// ./play keeps the local server's file in the same place.
std::string usersDataFolder() {
    const char *const shared = std::getenv("XDG_DATA_HOME"), *const home = std::getenv("HOME");
    if (shared && *shared) return fs::path(shared) / "tarnix";
    if (home && *home) return fs::path(home) / ".local/share/tarnix";
    throw std::runtime_error("There is no home folder; name one for the game's data with --data");
}

void useDataFolder(const std::string& folder) {
    Files::setWritableFolder(folder);
    if (!fs::is_directory(folder)) throw std::runtime_error("The folder " + folder + " cannot be made");

    // A second game would play on as the first one's hero. Where nothing can be locked, both may. The lock
    // ends with the process.
    const int opened = open(folder.c_str(), O_RDONLY | O_CLOEXEC);
    if (flock(opened, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw std::runtime_error("The game is running already, with " + folder +
                                 "; name another folder with --data");
}

void shutDown() {
    Http::shutDown();
    Director::shutDown();
}

void play(const Options& options) {
    useDataFolder(options.dataFolder.empty() ? usersDataFolder() : options.dataFolder);
    keepLogIn(Files::writableFolder() + "game.log");
    const bool chinese = Device::language() == Device::Language::chinese;
    Window window(chinese ? "剑云录" : "Sword and Cloud", options.size.value_or(Size{}), options.fullScreen);
    Audio::openDevice();
    Director::launch(createApplication(), window.sizeAtLaunch());
    int frames = 0;
    Director::run([&] {
        window.forwardInput();
        constexpr int launchIsOver = 10;
        if (frames < launchIsOver && ++frames == launchIsOver) malloc_trim(0); // it has freed much for good
    });
    shutDown();
    Audio::closeDevice();
}

void drive(const Options& options) {
    std::ifstream file;
    if (options.drive != "-") {
        file.open(options.drive);
        if (!file || fs::is_directory(options.drive))
            throw std::runtime_error(options.drive + " cannot be read");
    }
    // Whoever ends it from outside ends its input, so that the temporary folder goes too.
    for (const int ending : {SIGINT, SIGTERM, SIGHUP})
        std::signal(ending, [](int) {
            Director::end();
            close(STDIN_FILENO);
        });
    std::optional<TemporaryFolder> temporary;
    useDataFolder(options.dataFolder.empty() ? temporary.emplace().path : options.dataFolder);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"); // they would become events, which nobody reads here
    Clock::stopAt(Clock::now());

    const Size size = options.size.value_or(Size{960, 640});
    DriveSession session(size);
    Director::launch(createApplication(), size);
    session.run(file.is_open() ? file : std::cin, std::cout);
    shutDown();
}

} // namespace

int main(int argc, char** argv) try {
    const Options options = Options::parse({argv + 1, argv + argc});
    if (options.help) {
        std::cout << Options::usage;
        return 0;
    }
    std::signal(SIGPIPE, SIG_IGN); // a peer that hangs up is an error to handle, not the end
    if (options.language) Device::setLanguage(*options.language);
    if (options.seed) Random::fixSeed(*options.seed);
    Device::setLaunchOption("server", options.server);

    if (options.drive.empty()) play(options);
    else drive(options);
    return 0;
} catch (const std::invalid_argument& mistake) {
    std::cerr << mistake.what() << "; see --help\n";
    return 2;
} catch (const std::exception& failure) {
    std::cerr << failure.what() << '\n';
    return 1;
}
