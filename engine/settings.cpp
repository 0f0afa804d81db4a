#include "engine/settings.h"

#include "engine/files.h"
#include "engine/log_file.h"

#include <fmt/format.h>

#include <charconv>
#include <map>
#include <optional>

// The file is a row of texts, key and value in turn, each as "length:bytes" and a line break.

namespace {

struct SettingsFile {
    std::string path;
    std::map<std::string, std::string> values;
    bool changed = false;
};

constexpr double secondsBetweenWrites = 1;
double sinceWritten = secondsBetweenWrites;
bool isFlushed = false;

std::optional<std::string> takeText(std::string_view& rest) {
    std::size_t length = 0;
    const auto [colon, error] = std::from_chars(rest.data(), rest.data() + rest.size(), length);
    if (error != std::errc()) return std::nullopt;
    const std::string_view after = rest.substr(colon - rest.data());
    if (after.size() < 2 || after[0] != ':' || length > after.size() - 2) return std::nullopt;
    rest = after.substr(length + 2);
    return std::string(after.substr(1, length));
}

SettingsFile& settingsFile() {
    static auto& file = *new SettingsFile;
    const std::string path = Files::writableFolder() + "settings";
    if (file.path == path) return file;

    file = {path};
    const std::string bytes = Files::read(path).value_or("");
    for (std::string_view rest = bytes; !rest.empty();) {
        const auto key = takeText(rest);
        const auto value = takeText(rest);
        if (!key || !value) {
            logFault("%s is damaged: the rest of it is ignored, and it is kept as '%s'",
                     path.c_str(),
                     Files::setAside(path).c_str());
            file.changed = true;
            break;
        }
        file.values[*key] = *value;
    }
    return file;
}

} // namespace

bool Settings::getBool(const std::string& key, bool fallback) { return getInt(key, fallback) != 0; }

std::int32_t Settings::getInt(const std::string& key, std::int32_t fallback) {
    const std::string text = getText(key);
    std::from_chars(text.data(), text.data() + text.size(), fallback); // leaves it alone when it fails
    return fallback;
}

std::string Settings::getText(const std::string& key, const std::string& fallback) {
    const auto& values = settingsFile().values;
    const auto found = values.find(key);
    return found == values.end() ? fallback : found->second;
}

void Settings::setBool(const std::string& key, bool value) { setInt(key, value); }
void Settings::setInt(const std::string& key, std::int32_t value) { setText(key, std::to_string(value)); }

void Settings::setText(const std::string& key, const std::string& value) {
    const auto [entry, added] = settingsFile().values.try_emplace(key);
    settingsFile().changed |= added || entry->second != value;
    entry->second = value;
}

void Settings::remove(const std::string& key) {
    settingsFile().changed |= settingsFile().values.erase(key) > 0;
}

void Settings::flush() { isFlushed = true; }

void Settings::writeFlushed(double seconds) {
    sinceWritten += seconds;
    if (isFlushed && sinceWritten >= secondsBetweenWrites) write();
}

bool Settings::write() {
    isFlushed = false;
    if (!settingsFile().changed) return true;
    sinceWritten = 0;
    std::string bytes;
    for (const auto& [key, value] : settingsFile().values)
        bytes += fmt::format("{}:{}\n{}:{}\n", key.size(), key, value.size(), value);
    settingsFile().changed =
        Files::writableFolder().empty() || !Files::writeSafely(settingsFile().path, bytes, true);
    if (settingsFile().changed) logFault("Cannot write %s", settingsFile().path.c_str());
    return !settingsFile().changed;
}

void Settings::reload() {
    if (isFlushed) write();
    settingsFile().path.clear();
}
