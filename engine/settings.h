// Small values that outlast the program, in one file of the writable folder. A key that was never set, or
// holds something that does not read as the kind asked for, answers the fallback.
#pragma once

#include <cstdint>
#include <string>

namespace Settings {

bool getBool(const std::string& key, bool fallback = false);
std::int32_t getInt(const std::string& key, std::int32_t fallback = 0);
std::string getText(const std::string& key, const std::string& fallback = {});

void setBool(const std::string& key, bool value);
void setInt(const std::string& key, std::int32_t value);
void setText(const std::string& key, const std::string& value); // any bytes, any length
void remove(const std::string& key);

// What has changed reaches the disk soon: in this frame or, if the file was written within the last second,
// after that. So it costs little, however often it is called.
void flush();
void writeFlushed(double seconds); // in every frame

// At once, and whether it was flushed or not. Going to the background and ending the program do it too.
bool write();

// Forgets what was not flushed, as a restart would.
void reload();

} // namespace Settings
