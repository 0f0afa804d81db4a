/*
 * Loads a numbered list of challenges and finds them by number or by mission. Both ways end in the
 * same records.
 */
#include "ResourcesManager/PrestigeChallengeConfig.h"

bool PrestigeChallengeConfig::loadFromFile(const std::string& path, bool scrambled) {
    constexpr TableMessages messages{
        "PrestigeChallengeConfig::loadFromFile xmlParseDoc prestige_challenge.xml failded"};
    unload();
    return loadTable(path, scrambled, messages, [&](ConfReader root) {
        for (ConfReader element : root.children("CHALLENGE_CONF")) {
            const u32 number = entries.size() + 1;
            // Entries after the 50th are ignored, and the load still succeeds.
            if (number > maxEntries) break;
            PrestigeChallengeConf_t entry;
            // Ids must run 1, 2, 3 in the order of the file. With 1, 2, 4 the third is expected to
            // be 3, so the load fails.
            if (!element.read(entry) || u32(entry.id) != number) return false;
            numberByMission.add(entry.missionID, number);
            entries.add(number, std::move(entry));
        }
        return true;
    });
}

void PrestigeChallengeConfig::unload() { *this = {}; }

u32 PrestigeChallengeConfig::getPrestigeChallengeCount() const { return entries.size(); }

const PrestigeChallengeConf_t* PrestigeChallengeConfig::getPrestigeChallenge(u32 number) const {
    return entries.find(number);
}

const PrestigeChallengeConf_t* PrestigeChallengeConfig::getPrestigeChallengeByMissionID(u32 missionId) const {
    // First the mission's number, then the entry under it. An unknown mission gives null.
    const u32* number = numberByMission.find(missionId);
    return number ? entries.find(*number) : nullptr;
}
