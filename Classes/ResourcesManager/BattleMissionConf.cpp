/*
 * Builds the missions and the drop limits that belong to no single mission. loadFromFile() hands
 * each MISSION to addMission(), which gathers fields, layers, stages, obstacles, traps and prizes
 * in a local record, and only then files it by ID and group. The getters read these maps, and
 * getMonsterCountInfo() counts afresh from the stages at each call.
 */
#include "ResourcesManager/BattleMissionConf.h"

#include "engine/log.h"

namespace {

// Ties one attribute of one element to the mission's list that it fills and to the parser for its
// text.
struct PrizeList {
    const char* element;
    const char* attribute;
    std::vector<itemDrop_t> MissionConf_t::*list;
    std::vector<itemDrop_t> (*parse)(const char*);
};

// An element with two attributes has two rows. The prize and itemList texts are parsed as sure
// drops, the changePrize texts with parseDrops. A new kind of prize needs only a row here.
constexpr PrizeList prizeLists[] = {
    {"PASS_PRIZE", "prize", &MissionConf_t::passPrize, Conf::parseSureDrops},
    {"PASS_PRIZE", "changePrize", &MissionConf_t::passChangePrize, Conf::parseDrops},
    {"FIRST_PRIZE", "prize", &MissionConf_t::firstPrize, Conf::parseSureDrops},
    {"FIRST_PRIZE", "changePrize", &MissionConf_t::firstChangePrize, Conf::parseDrops},
    {"COMMON_PRIZE", "prize", &MissionConf_t::commonPrize, Conf::parseSureDrops},
    {"DROP_LIMIT", "itemList", &MissionConf_t::dropLimit, Conf::parseSureDrops},
};

// Adds to what is there, so an element that occurs twice contributes both of its lists.
void append(std::vector<itemDrop_t>& list, const std::vector<itemDrop_t>& more) {
    list.insert(list.end(), more.begin(), more.end());
}

void readPrizes(ConfReader element, MissionConf_t& mission) {
    // All rows are tried, since one PASS_PRIZE may fill both passPrize and passChangePrize. An
    // element that fits no row changes nothing.
    for (const PrizeList& prizes : prizeLists) {
        const char* text = element.is(prizes.element) ? element.find(prizes.attribute) : nullptr;
        if (text) append(mission.*prizes.list, prizes.parse(text));
    }
}

// A stage without its bounds is left out, and the mission still loads.
void readStage(ConfReader element, MissionConf_t& mission) {
    MissionStage_t stage;
    if (!element.read(stage)) return;
    for (ConfReader born : element.children("BORN_MONSTER")) {
        // Every BORN_MONSTER makes a wave, even one without monsters, so the places of the waves
        // follow the file.
        std::vector<MonsterUnit>& wave = stage.waves.emplace_back();
        for (ConfReader monster : born.children("MONSTER")) {
            MonsterUnit unit;
            monster.read(unit);
            // The unit is repeated once for each monster: a count of 3 adds three equal units, a
            // missing count adds one. The lower bound of 0 matters because insert() takes an
            // unsigned number, and -1 would become a huge one.
            wave.insert(wave.end(), std::max(monster.get<i32>("count", 1), 0), unit);
        }
    }
    mission.stages.push_back(std::move(stage));
}

} // namespace

std::vector<ItemUnit_t> MissionConf_t::parseNeedItems(const char* text) {
    return Conf::parseItemPairs(
        text, 10, [](ItemUnit_t pair) { return pair.item_id == 0 && pair.count == 0; });
}

bool BattleMissionConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "BattleMissionConf::loadFromFile xmlParseDoc mission_config.xml failded",
        "BattleMissionConf::loadFromFile xmlDocGetRootElement mission_config.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children()) {
            if (element.is("MISSION") && !addMission(element)) return false;
            if (!element.is("THIEF_DROP")) continue;
            // The last THIEF_LIMIT replaces those before it, while the DROP_LIMIT lists below add
            // up.
            for (ConfReader limit : element.children("THIEF_LIMIT"))
                thiefLimits = limit.get<i32[4]>("itemList");
            for (ConfReader limit : element.children("DROP_LIMIT"))
                append(dropLimits, limit.get<Parsed<Conf::parseDrops>>("itemList"));
        }
        return true;
    });
}

bool BattleMissionConf::addMission(ConfReader element) {
    MissionConf_t mission;
    if (!element.read(mission)) return false;
    // Copied because the mission is moved into the map before the id is used for the last time.
    const u32 id = mission.ID;
    for (const ItemUnit_t& need : mission.needItem)
        logLine("mission Need Item: %d %d %d", id, need.item_id, need.count);

    if (!mission.readLayers(element)) return false;
    // Whatever is not a stage, obstacles or traps goes to readPrizes(), which passes over names
    // that it does not know.
    for (ConfReader child : element.children()) {
        if (child.is("MISSION_STAGE")) readStage(child, mission);
        else if (child.is("OBSTACLES")) child.readList("MAP_OBSTACLE", mission.obstacles);
        else if (child.is("TRAPS")) child.readList("TRAP", mission.traps);
        else readPrizes(child, mission);
    }

    // The group is extended only after the map has taken the mission, so a refused one does not
    // show up in getGroup().
    if (!missions.add(id, std::move(mission))) {
        logLine("mission aleady exists ID = %u", id);
        return false;
    }
    // Mission 1203 goes into group 12, and the ids of a group keep the order of the file.
    groups[id / 100].push_back(id);
    return true;
}

void BattleMissionConf::unload() { *this = {}; }

const MissionConf_t* BattleMissionConf::getBattleMission(u32 id) const { return missions.find(id); }

const std::vector<u32>& BattleMissionConf::getGroup(u32 group) const {
    // The function returns a reference, so an unknown group needs an empty list that outlives the
    // call.
    static const std::vector<u32> none;
    const auto found = groups.find(group);
    return found == groups.end() ? none : found->second;
}

// Adds up equal monsters over all waves of all stages, in the order in which they first appear.
// Waves of 7, 7, 9 and then 9 give two of monster 7 and two of monster 9. An unknown mission gives
// an empty list.
std::vector<MonsterCountInfo_t> BattleMissionConf::getMonsterCountInfo(u32 missionId) const {
    const MissionConf_t* mission = missions.find(missionId);
    if (!mission) return {};

    std::vector<MonsterCountInfo_t> counts;
    for (const MissionStage_t& stage : mission->stages) {
        for (const auto& wave : stage.waves) {
            for (const MonsterUnit& monster : wave) {
                const auto known = std::ranges::find(counts, monster.ID, &MonsterCountInfo_t::monsterId);
                if (known == counts.end()) counts.push_back({monster.ID, 1});
                else ++known->count;
            }
        }
    }
    return counts;
}
