/*
 * Loads the events that apply to one fixed zone and answers lookups by event id. readAct decides
 * whether an event counts and which schedule it gets; loadFromFile then stores the event and notes
 * its id in file order. An event for other zones is skipped without failing the load.
 */
#include "ResourcesManager/BulletinBoardConf.h"

#include "Utility/CommonUtility.h"
#include "engine/log.h"

namespace {

// Zone 0 stands for everywhere.
bool appliesHere(u32 zone) { return zone == 0 || zone == BulletinBoardConf::zoneId; }

// Answers whether the act takes place in this zone.
bool readAct(ConfReader element, Act_t& act) {
    constexpr u32 ownZone = BulletinBoardConf::zoneId;
    element.read(act);
    element.read<ActSchedule_t>(act);

    bool accepted = false;
    for (ConfReader child : element.children()) {
        if (child.is("zone")) {
            for (ConfReader node : child.children("node")) {
                const u32 zone = node.get<u32>("zone_id");
                logLine("zone act_id %d zone_id %d   default_zone_id %d", act.ID, zone, ownZone);
                if (!appliesHere(zone)) continue;
                // Seen through its base, the act loses just its state and two dates in the reset
                // below; its name and texts stay. If several nodes apply, the last one decides.
                ActSchedule_t& schedule = act;
                schedule = {}; // what the zone leaves out does not fall back on the act's
                node.read(schedule);
                accepted = true;
            }
            if (!accepted) return false;
        } else if (child.is("info") && accepted) {
            // Rewards count only after a zone has been accepted, so an info element placed ahead
            // of the zone element is passed over.
            const u32 zone = child.get<u32>("zone_id");
            logLine("info act_id %d zone_id %d   default_zone_id %d", act.ID, zone, ownZone);
            if (appliesHere(zone)) child.readList("node", act.nodes);
        }
    }
    // Still false for an act without any zone element, which is therefore left out.
    return accepted;
}

} // namespace

std::vector<ItemUnit_t> ActNode_t::parseItems(const char* text) {
    // Reads up to ten pairs. Only the count is tested here, while
    // EquipUpgradeConf_t::parseMaterials tests the id as well.
    return Conf::parseItemPairs(text, 10, [](ItemUnit_t pair) { return pair.count == 0; });
}

std::tm ActSchedule_t::parseDate(const char* text) {
    return CommonUtility::convertDateTime(static_cast<i32>(Conf::parseInteger(text)));
}

bool BulletinBoardConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "BulletinBoardConf::loadFromFile xmlParseDoc bulletin_config.xml failded",
        "BulletinBoardConf::loadFromFile xmlDocGetRootElement bulletin_config.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("act")) {
            Act_t act;
            if (!readAct(element, act)) continue;
            logLine("add actid %d", act.ID);
            actIds.push_back(act.ID);
            acts.add(act.ID, std::move(act));
        }
        return true;
    });
}

void BulletinBoardConf::unload() { *this = {}; }

const Act_t* BulletinBoardConf::getBulletinAct(u32 id) const { return acts.find(id); }
