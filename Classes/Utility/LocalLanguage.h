// Every text that the player reads, by key, in the device's language. They are written in assets/texts.
// Main thread only.
#pragma once

#include "Utility/FormatText.h"

#include <string>
#include <string_view>

namespace LocalLanguage {

// The device's file, or the Chinese one when there is none. Loading again adds to the texts and replaces
// them, but takes none away.
void loadLocalString();
void unLoadLocalString();
std::string getFileWithCurLang(); // empty for a language that the game does not speak

// Empty for an unknown key. The reference is good until the texts are unloaded.
const std::string& getLocalString(std::string_view key);
const std::string& getLocalString(const char* key); // which may be null

// The key's text, used as a format.
template <class Key, class... Values> std::string formatLocalString(const Key& key, const Values&... values) {
    return formatText(getLocalString(key), values...);
}

} // namespace LocalLanguage
