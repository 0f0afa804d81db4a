/*
 * Loads the activities into a map by id, and holds the two decoders that turn number lists in the
 * text into time windows and prizes.
 */
#include "ResourcesManager/ActivityConf.h"

std::vector<StartEnd_t> ActivityConf_t::decodeWindows(const char* text) {
    constexpr std::size_t width = 6, maxWindows = 16;
    std::vector<i32> numbers = Conf::parseIntList(text, maxWindows * width);
    // Padding with -1 gives the list a fixed length, so a last group that is cut short can still
    // be read as six numbers.
    numbers.resize(maxWindows * width, -1);
    const auto joined = [&](std::size_t i) {
        // 2024, 5, 1 becomes 20240501, and 18, 30, 0 becomes 183000. The 64-bit factors keep the
        // products from overflowing before the cast.
        return static_cast<i32>(numbers[i] * i64(10000) + numbers[i + 1] * i64(100) + numbers[i + 2]);
    };

    std::vector<StartEnd_t> windows;
    // A group that begins with -1 ends the list.
    for (std::size_t i = 0; i < numbers.size() && numbers[i] != -1; i += width)
        windows.push_back({joined(i), joined(i + 3)});
    return windows;
}

std::vector<u32> ActivityConf_t::decodePrizes(const char* text) {
    const std::vector<i32> numbers = Conf::parseIntList(text, 20);
    // Takes the numbers before the first -1, or all of them if there is none.
    return {numbers.begin(), std::ranges::find(numbers, -1)};
}

bool ActivityConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"ActivityConf::loadFromFile xmlParseDoc partner.xml failded",
                                     "ActivityConf::loadFromFile xmlDocGetRootElement partner.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        return root.readMap("activity", activities, &ActivityConf_t::id);
    });
}

void ActivityConf::unload() { *this = {}; }

const ActivityConf_t* ActivityConf::getActivityByID(u32 id) const { return activities.find(id); }
