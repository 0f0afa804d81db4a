/*
 * Reads the PARTNER elements of an XML table into records keyed by ID, which getPartnerConf() and
 * getPartnerMap() then serve. An unknown id gives null, and unload() empties the table.
 */
#include "ResourcesManager/PartnerConfig.h"

bool PartnerConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{"PartnerConf::loadFromFile xmlParseDoc partner.xml failded",
                                     "PartnerConf::loadFromFile xmlDocGetRootElement partner.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        return root.readMap("PARTNER", partners, &PartnerConf_t::ID);
    });
}

void PartnerConfig::unload() { *this = {}; }

const PartnerConf_t* PartnerConfig::getPartnerConf(u32 id) const { return partners.find(id); }
