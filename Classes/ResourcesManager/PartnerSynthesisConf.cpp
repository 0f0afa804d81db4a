/*
 * Reads which parts make up each card and finds a card's recipe by its ID.
 */
#include "ResourcesManager/PartnerSynthesisConf.h"

namespace {

// An id and a count, which is at least 1 if the id is one.
ItemUnit_t parsePart(const char* text) {
    // Missing numbers become -1. 501 and 3 give three of item 501, and 501 alone gives one. An
    // empty list gives the id -1 and therefore a count of 0, which marks no part.
    std::vector<i32> numbers = Conf::parseIntList(text, 2);
    numbers.resize(2, -1);
    const i32 id = numbers[0], count = id < 0 ? 0 : std::max(numbers[1], 1);
    return {static_cast<u32>(id), static_cast<u32>(count)};
}

} // namespace

bool PartnerSynthesisConf::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "PartnerSynthesis::loadFromFile xmlParseDoc partner.xml failded",
        "PartnerSynthesis::loadFromFile xmlDocGetRootElement partner.xml failded"};
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("Card")) {
            PartnerSynthesisConf_t card;
            if (!element.read(card)) return false;
            for (std::size_t i = 0; i < card.parts.size(); ++i) {
                const char* text = element.find(("Part" + std::to_string(i + 1)).c_str());
                // Parts are read from Part1 to Part8 without gaps: if Part2 is missing, Part3 is
                // not read, and the rest keep their count of 0.
                if (!text) break;
                card.parts[i] = parsePart(text);
            }
            cards.add(card.ID, std::move(card));
        }
        return true;
    });
}

void PartnerSynthesisConf::unload() { *this = {}; }

const PartnerSynthesisConf_t* PartnerSynthesisConf::getSynthesisConfByID(u32 cardId) const {
    return cards.find(cardId);
}
