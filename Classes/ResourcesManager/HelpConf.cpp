/*
 * Loads the activity items and then the guide pages, and looks up either by id. The activity items
 * are held twice, as a list in file order and as copies in a map, so a change to one would not
 * reach the other. If an activity item fails to load, the pages are not read.
 */
#include "ResourcesManager/HelpConf.h"

bool HelpConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"HelpConf::loadFromFile xmlParseFile helper_config.xml failded",
                                     "HelpConf::loadFromFile xmlDocGetRootElement helper_config.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader degrees : root.children("ACTIVE_DEGREE"))
            if (!degrees.readList("DEGREE_ITEM", degreeItems)) return false;
        for (const DegreeItem_t& degree : degreeItems) degreeById.add(degree.id, degree);
        return root.readMap("HELPER", pages, &HelpConf_t::ID);
    });
}

void HelpConf::unload() { *this = {}; }

const HelpConf_t* HelpConf::getHelpItemVec(u32 pageId) const { return pages.find(pageId); }

const DegreeItem_t* HelpConf::getDegreeItem(u32 id) const { return degreeById.find(id); }
