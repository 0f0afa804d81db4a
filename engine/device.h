// What the game may ask of the machine that it runs on.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Device {

enum class Language { english, chinese, other };

Language language(); // unless it has been set, Chinese where the system is, else English
void setLanguage(Language language);

// A text that tells this installation from others, and stays the same.
std::string description();

// What the program was started with and the host leaves to the game, such as "server"; empty when it was not.
std::string launchOption(const std::string& name);
void setLaunchOption(const std::string& name, const std::string& value);

// What stands on the key that presses a button of this name: "J"; empty where there is no keyboard.
std::string keyOf(const std::string& button);
void setKey(const std::string& button, const std::string& key);

// The system's own box, which has no answer. The time that it stands open counts as a pause.
void showMessageBox(const std::string& text, const std::string& title = {});

struct MessageBox {
    std::string text, title;
};
const std::vector<MessageBox>& messageBoxes(); // all so far, also those that no window could show

// For a host with a window: shows a box, and returns when it has been closed.
void setMessageBoxShower(std::function<void(const MessageBox&)> show);

} // namespace Device
