// The language of --drive: each line is a command to the driver, and gets one line of JSON for an answer.
#pragma once

#include "engine/log.h"
#include "host/Driver.h"

#include <iosfwd>

namespace Json {
class Value;
}

// Make it before the game is launched: it collects the log from then on.
class DriveSession {
public:
    explicit DriveSession(Size screenPixels) : screenPixels(screenPixels) {}

    void run(std::istream& commands, std::ostream& answers); // until they end, or the game does

private:
    Json::Value obey(std::string_view line);

    // Each gets what follows its word, and throws what is wrong with that.
    Json::Value step(std::string_view arguments);
    Json::Value wait(std::string_view arguments);
    Json::Value tree(std::string_view arguments);
    Json::Value tap(std::string_view arguments);
    Json::Value drag(std::string_view arguments);
    Json::Value press(std::string_view arguments);
    Json::Value release(std::string_view arguments);
    Json::Value type(std::string_view arguments);
    Json::Value back(std::string_view arguments);
    Json::Value key(std::string_view arguments);
    Json::Value shot(std::string_view arguments);
    Json::Value log(std::string_view arguments);
    Json::Value quit(std::string_view arguments);

    Driver driver;
    LogCapture logCapture;
    Size screenPixels;
    bool screenIsOpen = false;
};
