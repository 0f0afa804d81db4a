/*
 * Loads thrown attacks, whose numbers for movement depend on their throwType. A small table links
 * each type to a child element and its attributes, and one loop reads them all by it. The numbers
 * share one array, so a place in it means something only together with throwType: the first is
 * throwSpeedX for one type and throwHeight's neighbour throwSpeed for another.
 */
#include "ResourcesManager/ThrowAttackConfig.h"

namespace {

struct Motion {
    i32 throwType;
    const char* element;
    // Unused places are null, which ends the reading early. There must be at least as many places
    // as attack.motion has.
    std::array<const char*, 4> attributes;
};

constexpr Motion motions[] = {
    {ThrowAttackConfig_t::speed,
     "THROW_SPEED",
     {"throwSpeedX", "throwSpeedY", "throwSpeedAddX", "throwSpeedAddY"}},
    {ThrowAttackConfig_t::bezier, "THROW_BEZIER", {"throwSpeed", "throwHeight"}},
    {ThrowAttackConfig_t::follow, "THROW_FOLLOW", {"throwFollowX", "throwFollowY"}},
    {ThrowAttackConfig_t::trace, "THROW_TRACE", {"throwTraceX", "throwTraceY"}},
};

bool readMotion(ConfReader element, ThrowAttackConfig_t& attack) {
    const auto* motion = std::ranges::find(motions, attack.throwType, &Motion::throwType);
    // A type without an entry needs no numbers, so this is no error.
    if (motion == std::end(motions)) return true;
    // Without such a child the numbers keep their defaults; with several, the last one counts.
    for (ConfReader child : element.children(motion->element))
        for (std::size_t i = 0; i < attack.motion.size() && motion->attributes[i]; ++i)
            if (!child.require<f32>(motion->attributes[i], attack.motion[i])) return false;
    return true;
}

} // namespace

bool ThrowAttackConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "ThrowAttackConfig::loadThrowAttackFromXML xmlParseDoc throw_attack_config.xml failded",
        "ThrowAttackConfig::loadThrowAttackFromXML xmlDocGetRootElement throw_attack_config.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("THROW_ATTACK")) {
            ThrowAttackConfig_t attack;
            // The attributes come first because readMotion chooses by throwType.
            if (!element.read(attack) || !readMotion(element, attack)) return false;
            attacks.add(attack.ID, attack);
        }
        return true;
    });
}

void ThrowAttackConfig::unload() { *this = {}; }

const ThrowAttackConfig_t* ThrowAttackConfig::getThrowAttackFromID(u16 id) const { return attacks.find(id); }
