#include "engine/device.h"

#include "engine/director.h"
#include "engine/log.h"
#include "engine/settings.h"

#include <fmt/format.h>

#include <cstdlib>
#include <map>
#include <optional>
#include <random>

static std::optional<Device::Language> chosenLanguage;
static std::map<std::string, std::string> launchOptions;
static std::map<std::string, std::string> keys;
static std::vector<Device::MessageBox> shownBoxes;
static std::function<void(const Device::MessageBox&)> showBox;

Device::Language Device::language() {
    if (chosenLanguage) return *chosenLanguage;
    std::string_view locale = "C";
    for (const char* variable : {"LANG", "LC_MESSAGES", "LC_ALL"})
        if (const char* const value = std::getenv(variable); value && *value) locale = value;

    // A list, with what he likes best first. As for other programs, it means nothing beside the locale "C".
    const char* const liked = std::getenv("LANGUAGE");
    if (liked && *liked && !locale.starts_with('C')) locale = liked;
    return locale.find("zh") < locale.find("en") ? Language::chinese : Language::english;
}

void Device::setLanguage(Language language) { chosenLanguage = language; }

std::string Device::description() {
    const std::string key = "device_description";
    if (Settings::getText(key).empty()) {
        std::random_device source;
        Settings::setText(key, fmt::format("desktop-{:08x}{:08x}{:08x}", source(), source(), source()));
        Settings::flush();
    }
    return Settings::getText(key);
}

std::string Device::launchOption(const std::string& name) {
    const auto found = launchOptions.find(name);
    return found == launchOptions.end() ? "" : found->second;
}

void Device::setLaunchOption(const std::string& name, const std::string& value) {
    launchOptions[name] = value;
}

std::string Device::keyOf(const std::string& button) {
    const auto found = keys.find(button);
    return found == keys.end() ? "" : found->second;
}

void Device::setKey(const std::string& button, const std::string& key) { keys[button] = key; }

void Device::showMessageBox(const std::string& text, const std::string& title) {
    logLine("Message box: %s%s%s", title.c_str(), title.empty() ? "" : ": ", text.c_str());
    shownBoxes.push_back({text, title});
    if (showBox) showBox({text, title});
    Director::skipElapsedTime();
}

const std::vector<Device::MessageBox>& Device::messageBoxes() { return shownBoxes; }

void Device::setMessageBoxShower(std::function<void(const MessageBox&)> show) { showBox = std::move(show); }
