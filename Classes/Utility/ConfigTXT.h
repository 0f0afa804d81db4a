// The profile "game.cfg": what differs between two distributions of the same program. Read once, on first
// use; without the file every value is missing.
#pragma once

#include <map>
#include <string>
#include <string_view>

class ConfigTXT {
public:
    static ConfigTXT* getInstance();

    const std::string& GetProfileString(const std::string& key) const; // empty when it is missing
    const std::string& readString(const std::string& key) const { return GetProfileString(key); }
    int readInt(const std::string& key) const; // 0 when it is missing or no number
    bool readBool(const std::string& key) const { return readInt(key) > 0; }

    // Lines of key=value, of which nothing is trimmed. A ';' starts a comment line; a key's first line
    // counts.
    using Values = std::map<std::string, std::string>;
    static Values parse(std::string_view text);

private:
    ConfigTXT();

    Values values;
};
