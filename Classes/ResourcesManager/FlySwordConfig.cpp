/*
 * Loads the strengthening levels of the flying sword, with the items they take. Levels from
 * several strong elements end up in one table keyed by lv.
 */
#include "ResourcesManager/FlySwordConfig.h"

bool FlySwordConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"FlySwordConfig::loadFromFile xmlParseDoc flysword_config.xml failded"};
    // Old levels go first, so a failed load leaves just those read before the fault.
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader strong : root.children("strong")) {
            for (ConfReader element : strong.children("param")) {
                FlySwordStrong_t level;
                if (!element.read(level) || !Conf::readItems(element, "item", "id", level.items))
                    return false;
                levels.add(level.lv, std::move(level));
            }
        }
        return true;
    });
}

void FlySwordConfig::unload() { *this = {}; }

const FlySwordStrong_t* FlySwordConfig::getFlySwordStrongInfo(u32 level) const { return levels.find(level); }

u32 FlySwordConfig::getStrongListCount() const { return levels.size(); }
