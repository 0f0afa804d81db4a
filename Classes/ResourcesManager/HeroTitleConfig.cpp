/*
 * Loads hero titles, sorts them by kind of condition and gives them an index computed from kind
 * and place. An id leads through indexById to that index, and the index back through
 * getHeroInfoValue to the title. Index and place must therefore be computed in matching ways. The
 * pointers handed out point into the vectors in kinds and last until the next load or unload.
 */
#include "ResourcesManager/HeroTitleConfig.h"

#include "Utility/LocalLanguage.h"
#include "engine/log.h"

namespace {

bool readTitle(ConfReader element, HeroTitleinfo_t& title) {
    if (!element.read(title)) return false;
    std::vector<HeroTitleCondition_t> conditions;
    for (ConfReader child : element.children("extern"))
        if (!child.readList("condition", conditions)) return false;
    // If a title has several conditions, the last one wins. The cast limits the assignment to the
    // condition part, so the title's own fields stay as read.
    if (!conditions.empty()) static_cast<HeroTitleCondition_t&>(title) = std::move(conditions.back());
    return true;
}

} // namespace

std::array<HeroTitleinfo_t::AttriStr, 10> HeroTitleinfo_t::attributes() const {
    using LocalLanguage::getLocalString;
    // The names are looked up on each call. The order here is not that of the fields: toughness,
    // for one, comes before crit.
    return {{
        {hp, getLocalString("title_attr_hp")},
        {outatk, getLocalString("title_attr_outatk")},
        {outdef, getLocalString("title_attr_outdef")},
        {inatk, getLocalString("title_attr_inatk")},
        {indef, getLocalString("title_attr_indef")},
        {toughness, getLocalString("title_attr_toughness")},
        {crit, getLocalString("title_attr_crit")},
        {rhp, getLocalString("title_attr_rhp")},
        {rhurt, getLocalString("title_attr_rhurt")},
        {addhurt, getLocalString("title_attr_addhurt")},
    }};
}

bool HeroTitleConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "HeroTitleConfig::loadFromFile xmlParseDoc herotitle_config.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        // Creates all the kinds up front, so add can reject a condition outside 1 to 8 just by not
        // finding it.
        for (u32 kind = 1; kind <= kindCount; ++kind) kinds.try_emplace(kind);
        for (ConfReader element : root.children("param")) {
            HeroTitleinfo_t title;
            if (!readTitle(element, title)) return false;
            add(std::move(title));
        }
        logLine("size  %d", int(kinds.size()));
        return true;
    });
}

// A ninth title of a kind would share its index with the first of the next, so it is left out.
void HeroTitleConfig::add(HeroTitleinfo_t title) {
    const auto kind = kinds.find(title.condition);
    if (kind == kinds.end() || kind->second.size() == titlesPerKind) return;

    // The third title of kind 3 gets (3 - 1) * 8 + 2 + 1 = 19.
    const int index = (kind->first - 1) * titlesPerKind + kind->second.size() + 1;
    // An id that appears under several kinds keeps its lowest index, whatever the order in the
    // file.
    int& lowest = indexById.try_emplace(title.id, index).first->second;
    lowest = std::min(lowest, index);
    kind->second.push_back(std::move(title));
}

void HeroTitleConfig::unload() { *this = {}; }

const HeroTitleinfo_t* HeroTitleConfig::getHeroTitle(u32 id) const {
    if (const int index = getIndex(id); index > 0) return getHeroInfoValue(index - 1);
    logLine("ID %d   error!!!", id);
    return nullptr;
}

const HeroTitleinfo_t* HeroTitleConfig::getHeroInfoValue(u32 place) const {
    // Reverses the formula in add: place 18, which is index 19, gives kind 18 / 8 + 1 = 3 and
    // offset 2, its third title. A place of 64 or more finds no kind and gives null.
    const auto kind = kinds.find(place / titlesPerKind + 1);
    const u32 within = place % titlesPerKind;
    return kind != kinds.end() && within < kind->second.size() ? &kind->second[within] : nullptr;
}

int HeroTitleConfig::getIndex(u32 id) const {
    const auto found = indexById.find(id);
    return found == indexById.end() ? -1 : found->second;
}

std::vector<u32> HeroTitleConfig::getAllID() const {
    std::vector<u32> ids;
    // The map runs by kind and each vector by place, which together give index order. An id held
    // by several titles is listed once for each.
    for (const auto& [kind, titles] : kinds)
        for (const HeroTitleinfo_t& title : titles) ids.push_back(title.id);
    return ids;
}
