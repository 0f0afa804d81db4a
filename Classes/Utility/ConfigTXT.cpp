/*
 * Loads a profile of key=value lines into a map once, in the constructor; the getters look keys up
 * there and convert numbers on each call. parse() needs no instance and serves other files of the
 * same form.
 */
#include "Utility/ConfigTXT.h"

#include "engine/files.h"

#include <cstdlib>
#include <sstream>

ConfigTXT* ConfigTXT::getInstance() {
    // Never deleted, so references to its values hold until the program ends.
    static auto* const instance = new ConfigTXT;
    return instance;
}

ConfigTXT::ConfigTXT() {
    Files::load("game.cfg", [&](const std::string& path) {
        values = parse(Files::readPath(path).value_or(""));
        return values.contains("Version_Android"); // without it no server lets anybody in
    });
}

const std::string& ConfigTXT::GetProfileString(const std::string& key) const {
    // The answer is a reference, so the empty string has to outlive the call.
    static const std::string missing;
    const auto found = values.find(key);
    return found != values.end() ? found->second : missing;
}

int ConfigTXT::readInt(const std::string& key) const { return std::atoi(GetProfileString(key).c_str()); }

ConfigTXT::Values ConfigTXT::parse(std::string_view text) {
    Values values;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        // Only the first equals sign divides the line: "a=b=c" gives the key "a" and the value
        // "b=c".
        const auto equals = line.find('=');
        if (line.starts_with(';') || equals == line.npos) continue;
        values.try_emplace(line.substr(0, equals), line.substr(equals + 1));
    }
    return values;
}
