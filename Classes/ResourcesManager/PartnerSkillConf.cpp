/*
 * Reads the SKILL elements of an XML table into records keyed by ID, for getPartnerSkill() to look
 * up.
 */
#include "ResourcesManager/PartnerSkillConf.h"

bool PartnerSkillConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "PartnerSkillConf::loadFromFile xmlParseFile Partnerskill.xml failded",
        "PartnerSkillConf::loadFromFile xmlDocGetRootElement Partnerskill.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("SKILL")) {
            PartnerSkillConf_t skill;
            // Two passes over the same element: this one fills the inherited fields, ID among
            // them, the next the partner's own. Neither result is checked, so an incomplete skill
            // does not end the load.
            element.read<SkillBaseConf_t>(skill); // one without a name is kept
            element.read(skill);
            skills.add(skill.ID, std::move(skill));
        }
        return true;
    });
}

void PartnerSkillConf::unload() { *this = {}; }

const PartnerSkillConf_t* PartnerSkillConf::getPartnerSkill(u32 id) const { return skills.find(id); }
