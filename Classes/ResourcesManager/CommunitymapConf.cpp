/*
 * Builds three tables from one file: towns, the people in them, and the looks of those people. A
 * town keeps just the ids of its people, and a person the id of a look, so a caller goes from one
 * table to the next with the getters. Nothing here checks that those ids lead anywhere.
 */
#include "ResourcesManager/CommunitymapConf.h"

#include "ResourcesManager/ItemLists.h"
#include "engine/log.h"

namespace {

bool readBackground(ConfReader element, CommunitymapConf_t& town) {
    std::string type;
    // A background without a type fails the whole load, while one of an unknown type is merely
    // passed over.
    if (!element.require<Str<63>>("SCENE_TYPE", type)) return false;
    if (type == "LAND") element.collect<Str<63>>("PICTURE", "pic", town.landPictures);
    else if (type == "NEAR") element.collect<Str<63>>("PICTURE", "pic", town.nearPictures);
    return true;
}

// They are written like drops: an id and a number, over and over.
void readBossMissions(ConfReader element, CommunitymapConf_t& town) {
    // The numbers 301, 1, 302, 5 become {301, 1} and {302, 5}.
    for (const itemDrop_t& pair : element.get<Parsed<Conf::parseSureDrops>>("ID"))
        town.bossMissions.push_back({static_cast<i32>(pair.item_id), pair.count});
}

} // namespace

bool CommunitymapConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "CommunitymapConf::loadFromFile xmlParseDoc community_config.xml failded",
        "CommunitymapConf::loadFromFile xmlDocGetRootElement community_config.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children()) {
            if (element.is("NPCRESOURCE") && !element.readMap("NPC", looks, &CmtNPCResource_t::ResourceID))
                return false;
            if (element.is("COMMUNITY") && !addTown(element)) return false;
        }
        return true;
    });
}

// A list ends at its first faulty entry, and the town still loads.
bool CommunitymapConf::addTown(ConfReader element) {
    CommunitymapConf_t town;
    if (!element.read(town)) return false;
    for (ConfReader child : element.children()) {
        if (child.is("BG_SCENE") && !readBackground(child, town)) return false;
        if (child.is("PLISTS")) child.collect<Str<63>>("PLIST", "name", town.plists);
        else if (child.is("NPCS")) loadNPC(child, town.npcIds);
        else if (child.is("MISSIONS")) child.collect<i32>("MISSION", "ID", town.missionIds);
        else if (child.is("BOSS_MISSIONS")) readBossMissions(child, town);
        else if (child.is("STARS_REWARD_SWAP_ID")) child.read<CmtStarRewards>(town);
    }

    // Taken out beforehand, because the town has been moved from by the time the log line needs
    // its id.
    const u32 id = town.ID;
    if (towns.add(id, std::move(town))) return true;
    logLine("CommunityID already exists ID = %u", id);
    return false;
}

void CommunitymapConf::loadNPC(ConfReader element, std::vector<i32>& ids) {
    std::vector<CommunityNPC_t> people;
    element.readList("NPC", people);
    for (CommunityNPC_t& npc : people) {
        // The id goes to the town's list whether or not the shared table takes the person, since
        // the answer of add is not looked at.
        ids.push_back(npc.npcID);
        npcs.add(npc.npcID, std::move(npc));
    }
}

void CommunitymapConf::unload() { *this = {}; }

const CommunitymapConf_t* CommunitymapConf::getCmdMapConf(u32 id) const { return towns.find(id); }

const CommunityNPC_t* CommunitymapConf::getNpcConf(u32 id) const { return npcs.find(id); }

const CmtNPCResource_t* CommunitymapConf::getNpcResourceConf(u32 id) const { return looks.find(id); }

// The pointers lead into the town table, so they must not be kept across an unload.
std::vector<const CommunitymapConf_t*> CommunitymapConf::getCmdMapConfByLevel(u32 level) const {
    std::vector<const CommunitymapConf_t*> open;
    // Widening to i64 keeps the comparison signed. Against a plain u32, a needLevel of -1 would
    // turn into 4294967295 and the town would never open.
    for (const auto& [id, town] : towns)
        if (town.needLevel <= i64(level)) open.push_back(&town);
    return open;
}
