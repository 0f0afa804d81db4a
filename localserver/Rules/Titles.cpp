// The titles that a hero has earned, and the one that he wears. What is earned stays.
#include "Network/Messages/Sword.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "Rules/MissionRules.h"
#include "UserDataEx.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Arena.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"

namespace Server {
namespace {

bool hasEarned(const World& world, const Role& role, const HeroTitleinfo_t& title) {
    // The numbers are those found in title.condition, so a new condition has to go to the end.
    enum Condition {
        vipLevel = 1,
        level,
        fightPoints,
        arenaRank,
        towerFloor,
        followers,
        missionWon,
        guildLevel
    };

    // The first value is the goal; a title without one cannot be earned.
    if (title.values.empty()) return false;
    const u32 goal = u32(title.values.front());
    switch (title.condition) {
    case vipLevel:
        return role.vipLevel() >= goal;
    case level:
        return role.level() >= goal;
    case fightPoints:
        return role.fightPoints() >= goal;
    case arenaRank:
        // Rank 0 stands for no rank and would otherwise pass as the best. A goal of 10 is met by
        // rank 3 and missed by rank 11.
        return arenaRankOf(world, role) != 0 && arenaRankOf(world, role) <= goal;
    case towerFloor:
        return bestMission(role, MissionKind::tower) >= MissionRules::missionOfFloor(goal);
    case followers:
        return role.followers.size() >= goal;
    case missionWon:
        return findBy(role.missions, &MissionRecord::mission_id, goal);
    case guildLevel: {
        const Guild* const guild = world.findGuild(role.guild_id);
        return guild && u32(UserDataEx::getUnionLevelByUnionExp(guild->exp)) >= goal;
    }
    default:
        return false;
    }
}

void awardTitles(World& world, Role& role) {
    for (const auto& [kind, titles] : GameData::getAllHTInfo()) {
        for (const HeroTitleinfo_t& title : titles) {
            // The index counts from 1 and a word holds 32 titles: index 33 gives place 32, which
            // is bit 0 of word 1.
            const int place = GameData::getHTindex(u32(title.id)) - 1;
            if (hasEarned(world, role, title))
                setBit(role.progress.extension.hero_title_values.at(place / 32), place % 32);
        }
    }
}

Counter listTitles(World& world, Role& role) {
    // Titles earned since the login are noted first, so that the list shows them.
    awardTitles(world, role);
    const login_extension_t& kept = role.progress.extension;
    return {.value = kept.active_title,
            .value_b = kept.hero_title_values[1],
            .value_c = kept.hero_title_values[0]};
}

void wearTitle(World&, Role& role, const cli_user_use_hero_title_in& request) {
    login_extension_t& kept = role.progress.extension;
    // The id is the index that awardTitles counts by, not the id from the title's table: 40 means
    // place 39, bit 7 of word 1. Id 0 gives place -1, which takes the title off and needs no bit.
    const int place = request.title_id - 1;
    require(place < 64, Error::badData);
    require(place < 0 || hasBit(kept.hero_title_values[place / 32], place % 32), Error::notEarned);
    kept.active_title = request.title_id;
}

const Rules titlesRules = {
    counter(DailyEvent::titles, listTitles),
    rule(Cmd::useHeroTitle, wearTitle),
    at(Occasion::login, awardTitles),
};

} // namespace
} // namespace Server
