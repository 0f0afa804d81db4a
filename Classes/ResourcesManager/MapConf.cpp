/*
 * Fills a tree of maps, chapters and missions from an XML table and answers which missions of a
 * chapter can be played in a given mode. Nothing is found before loadFromFile() has run.
 */
#include "ResourcesManager/MapConf.h"

bool MapConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"MapConf::loadFromFile xmlParseDoc partner.xml failded",
                                     "MapConf::loadFromFile xmlDocGetRootElement partner.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("map")) {
            MapConf_t map;
            // A map without its required id ends the load with false. The results for chapters and
            // missions are not looked at.
            if (!element.read(map)) return false;
            for (ConfReader child : element.children("chapter")) {
                Chapter_t chapter;
                child.read(chapter);
                child.readMap("mission", chapter.missions, &MissionInfo_t::id);
                map.chapters.add(chapter.id, std::move(chapter));
            }
            maps.add(map.id, std::move(map));
        }
        return true;
    });
}

void MapConf::unload() { *this = {}; }

std::vector<u32> MapConf::getMissions(MissionType type, int mapId, int chapterId) const {
    const MapConf_t* map = maps.find(mapId);
    const Chapter_t* chapter = map ? map->chapters.find(chapterId) : nullptr;
    if (!chapter) return {};

    std::vector<u32> ids;
    for (const auto& [id, mission] : chapter->missions) {
        // Elite and boss match neither branch and give an empty list. Mission 1101 with type 3
        // gives 1101 for main and 31101 for hard.
        if (type == MissionType::main) ids.push_back(id);
        else if (type == MissionType::hard && mission.type != 0) ids.push_back(id + hardMissionOffset);
    }
    return ids;
}
