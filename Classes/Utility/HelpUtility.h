// Small questions about the player and the device, too small for a file each.
#pragma once

#include "engine/geometry.h"

#include <cstdint>
#include <initializer_list>
#include <string>

namespace HelpUtility {
std::uint64_t getItemCountByID(std::uint32_t id); // one of the player's own values, or what the bag holds
bool channelMatch(std::initializer_list<int> channelIds);
} // namespace HelpUtility

namespace GeometryUtility {
Rect GetIntersectRect(const Rect& a, const Rect& b); // a side is negative by as much as they are apart
}

namespace Clipboard {
void copy(const std::string& text);
}

// The game has no list of forbidden words; the server judges names.
struct DirtyWordManager {
    static DirtyWordManager* sharedManager();
    static bool isDirtyWord(const std::string&) { return false; }
};

// In megabytes; 0 where the system does not tell.
double usedMemory(); // by the game's own data, without its code and libraries
double availableMemory();

inline bool isDeviceNetConnect() { return true; } // the phone does not tell this edition
