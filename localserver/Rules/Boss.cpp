// The great bosses, and the guild war that calls up a guild's own. There is no calendar: a round begins when
// somebody asks to enter, and what the clock has done to it is worked out before each request.
#include "localserver/Rules/Boss.h"

#include "Network/Messages/Boss.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/BossRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Claims.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Guild.h"
#include "localserver/Rules/Notices.h"

namespace Server {

namespace {

using namespace BossRules;

constexpr u32 fireLineSeconds = 10, roundSeconds = 600, restSeconds = 300;
constexpr u32 reportSeconds = 60;    // for a battle that the end has cut short
constexpr u32 harmPerFightPoint = 3; // of a quick result
constexpr u32 quickResultsToKill = 20, quickResultsInAFullFight = 5;
constexpr u32 harmPerSilver = 15, harmPerNerve = 300, harmPerPrestige = 750;
constexpr u32 laterRoundsPart = 10; // of what the day's first brings him: a tenth
constexpr std::size_t ranksShown = 10;
constexpr u32 fullProgress = 100;

RECORD(Attacker,
       (u32, user_id),
       (u32, harm),
       (u32, silver),
       (u32, nerve),
       (u32, share),       // of a resident: the harm that he does in a whole round
       (u32, fell),        // when his last attack ended
       (u8, is_in_battle), // and has yet to report its harm
       (u8, awaits_prize),
       (u8, knows_the_end))

RECORD(Round,
       (u32, guild_id), // 0: the world's
       (u32, opens),    // when the fire line falls
       (u32, ended),    // 0 while it runs
       (u32, max_hp),
       (u32, hp),
       (u32, attack),
       (u32, defence),
       (u32, killer_id),
       (List<Attacker>, attackers)) // the most harmful first

RECORD(Rounds, (List<Round>, latest)) // one for the world, and one for each guild that has called its boss
const WorldState<Rounds> roundsOf("boss_rounds");

RECORD(BossFeast, (u32, opened)) // the last round of the world's boss that paid him in full
const RoleState<BossFeast> bossFeastOf("boss_feast");

RECORD(WarClaims, (u32, taken), (u32, war)) // a bit for each WarReward; when that war's boss was gone
const RoleState<WarClaims> warClaimsOf("war_claims");

u32 kindOf(const Round& round) { return round.guild_id == 0 ? BossKind::world : BossKind::guild; }

u32 hostOf(World& world, const Role& role, u32 kind) {
    require(kind == BossKind::world || kind == BossKind::guild, Error::badData);
    return kind == BossKind::world ? 0 : guildOf(world, role).id;
}

Round* findRound(World& world, u32 guildId) {
    return findBy(roundsOf(world).latest, &Round::guild_id, guildId);
}

Attacker* findAttacker(Round* round, u32 userId) {
    return round ? findBy(round->attackers, &Attacker::user_id, userId) : nullptr;
}

// Ranks

// 0 for one who has done no harm.
u32 rankOf(const Round& round, u32 userId) {
    const Attacker* const attacker = findBy(round.attackers, &Attacker::user_id, userId);
    return attacker && attacker->harm > 0 ? attacker - round.attackers.data() + 1 : 0;
}

Text<32> nickOf(World& world, u32 userId) {
    const Role* const role = world.findRole(userId);
    return role ? role->nickname : Text<32>();
}

UList<simpl_rank_info_t> ranksOf(World& world, const Round& round, std::size_t most = ranksShown) {
    UList<simpl_rank_info_t> ranks;
    for (const Attacker& attacker : round.attackers)
        if (attacker.harm > 0 && ranks.size() < most)
            ranks.push_back({nickOf(world, attacker.user_id), attacker.harm});
    return ranks;
}

// Each day's first round is a feast. What he gets in another is divided by this.
u32 divisorFor(const Role& role, const Round& round) {
    const u32 feast = bossFeastOf(role).opened;
    const bool isFeast = round.guild_id != 0 || feast == round.opens || dateOf(feast) != dateOf(round.opens);
    return isFeast ? 1 : laterRoundsPart;
}

BossRules::Prize dueTo(World& world, const Round& round, u32 userId, BossRules::Prize prize) {
    const Role* const role = world.findRole(userId);
    const u32 divisor = role ? divisorFor(*role, round) : 1;
    return {prize.lastRank, prize.silver / divisor, prize.nerve / divisor};
}

BossRules::Prize prizeOf(World& world, const Round& round, u32 userId) {
    const u32 rank = rankOf(round, userId);
    BossRules::Prize prize = rank == 0 ? BossRules::Prize{} : prizeOfRank(rank);
    if (round.killer_id == userId) {
        prize.silver += lastBlowPrize.silver;
        prize.nerve += lastBlowPrize.nerve;
    }
    return dueTo(world, round, userId, prize);
}

cli_user_world_boss_over_noti_out resultOf(World& world, const Round& round, const Attacker& own) {
    const BossRules::Prize prize = prizeOf(world, round, own.user_id);
    cli_user_world_boss_over_noti_out result = {kindOf(round),
                                                round.max_hp,
                                                round.hp,
                                                rankOf(round, own.user_id),
                                                own.harm,
                                                prize.silver,
                                                prize.nerve};
    const auto told = [&](u32 userId, BossRules::Prize prize) -> world_boss_top_info_t {
        const Role* const role = world.findRole(userId);
        const bool isResident = role && role->isResident(); // and has come as often as he who is told
        prize = dueTo(world, round, isResident ? own.user_id : userId, prize);
        return {nickOf(world, userId), prize.silver, prize.nerve};
    };
    result.tops[0] = told(round.killer_id, lastBlowPrize);
    for (u32 rank = 1; rank <= ranksOf(world, round, 3).size(); ++rank)
        result.tops[rank] = told(round.attackers[rank - 1].user_id, prizeOfRank(rank));
    result.seconds = round.ended - round.opens;
    return result;
}

// The guild war's

std::vector<const Guild*> guildsByExperience(const World& world) {
    std::vector<const Guild*> guilds;
    for (const Guild& guild : world.guilds) guilds.push_back(&guild);
    std::ranges::stable_sort(guilds, std::greater(), &Guild::exp);
    return guilds;
}

// 0: he has none yet.
u32 warRankOf(World& world, const Role& role, WarReward reward) {
    const Guild& guild = guildOf(world, role);
    if (reward == ofMember) {
        const Round* const round = findRound(world, guild.id);
        return round && round->ended != 0 ? rankOf(*round, role.user_id) : 0;
    }
    const std::vector<const Guild*> guilds = guildsByExperience(world);
    return std::ranges::find(guilds, &guild) - guilds.begin() + 1;
}

u32& takenRewards(World& world, Role& role) {
    const Round* const round = findRound(world, role.guild_id);
    WarClaims& claims = warClaimsOf(role);
    if (const u32 war = round ? round->ended : 0; claims.war != war) claims = {.war = war};
    return claims.taken;
}

// The course of a round

u32 quickHarmOf(const Role& role) {
    return std::clamp<u64>(u64(role.fightPoints()) * harmPerFightPoint, 1, INT32_MAX / quickResultsToKill);
}

// The residents who come take half its life between them, each by his level.
void enlistResidents(World& world, Round& round) {
    u64 levels = 0;
    for (const Role& other : world.roles) {
        const bool comes =
            round.guild_id == 0 ? other.level() >= worldBossLevel : other.guild_id == round.guild_id;
        if (!other.isResident() || !world.online.contains(other.user_id) || !comes) continue;
        round.attackers.push_back({.user_id = other.user_id, .share = other.level()});
        levels += other.level();
    }
    for (Attacker& resident : round.attackers)
        resident.share = u64(round.max_hp) / 2 * resident.share / levels;
}

Round& beginRound(World& world, const Role& caller, u32 guildId) {
    const UnitBaseConf boss = bossFor(caller);
    Round round = {.guild_id = guildId,
                   .opens = world.now() + fireLineSeconds,
                   .max_hp = u32(boss.maxHP),
                   .hp = u32(boss.maxHP),
                   .attack = u32(boss.outAttack),
                   .defence = u32(boss.outDef)};
    enlistResidents(world, round);

    eraseBy(roundsOf(world).latest, &Round::guild_id, guildId);
    return roundsOf(world).latest.emplace_back(std::move(round));
}

// Answers the harm that counts: no more than the life that was left. What is reported after the end was done
// before it, and takes nothing from the others.
u32 strike(Round& round, Attacker& attacker, u32 harm) {
    harm = std::min(harm, round.ended == 0 ? round.hp : round.max_hp - attacker.harm);
    attacker.harm += harm;
    if (round.ended != 0) return harm;

    round.hp -= harm;
    if (harm > 0 && round.hp == 0) round.killer_id = attacker.user_id;
    return harm;
}

void sendPrize(World& world, const Round& round, Role& role) {
    const BossRules::Prize prize = prizeOf(world, round, role.user_id);
    if (round.guild_id == 0 && divisorFor(role, round) == 1) bossFeastOf(role).opened = round.opens;
    sendGiftBox(world,
                role,
                round.guild_id == 0 ? "yearEater" : "hallBreaker",
                {{ItemId::silver, prize.silver}, {ItemId::nerve, prize.nerve}},
                round.ended);
    if (!world.online.contains(role.user_id)) notify(world, role, Notice::bossReward);
}

// Everybody who takes part is told of the end, wherever he is: at once, or when he is there again. Whoever is
// in a battle reports then what he has done; that counts for his prize, and he is told the result anew.
void settle(World& world, const Round& round, Attacker& attacker) {
    const Role* const role = world.findRole(attacker.user_id);
    if (!role || role->isResident()) return;

    const bool willReport = attacker.is_in_battle && world.now() < round.ended + reportSeconds;
    if (!willReport && std::exchange(attacker.awaits_prize, false)) {
        if (attacker.harm > 0) sendPrize(world, round, world.edit(*role));
        attacker.knows_the_end = false;
    }
    if (attacker.knows_the_end || !world.online.contains(role->user_id)) return;
    attacker.knows_the_end = true;
    world.push(role->user_id, Cmd::bossOver, resultOf(world, round, attacker));
}

// After any harm, and after time has passed.
void reckon(World& world, Round& round) {
    std::ranges::stable_sort(round.attackers, std::greater(), &Attacker::harm);
    const u32 deadline = round.opens + roundSeconds;
    if (round.ended == 0 && (round.hp == 0 || world.now() >= deadline)) {
        round.ended = std::min(world.now(), deadline);
        for (Attacker& attacker : round.attackers) attacker.awaits_prize = true;
    }
    if (round.ended == 0) return;
    for (Attacker& attacker : round.attackers) settle(world, round, attacker);
}

// What those who were there on its day have not claimed waits among their gifts.
void endWar(World& world, const Guild& guild, const Round& round) {
    for (const Role& member : world.roles) {
        const bool wasThere = member.progress.last_login_date >= dateOf(round.opens);
        if (member.isResident() || member.guild_id != guild.id || !wasThere) continue;

        Role& heir = world.edit(member);
        for (const WarReward reward : {ofGuild, ofMember}) {
            const u32 rank = hasBit(takenRewards(world, heir), reward) ? 0 : warRankOf(world, heir, reward);
            const SwapItem_t* const recipe = rank ? GameData::getSwapItem(recipeOf(reward, rank)) : nullptr;
            if (recipe) sendGiftBox(world, heir, "guildWar", recipe->itemsOut, round.ended);
        }
    }
    world.edit(guild).war_progress = 0;
}

void passTime(World& world, Role&) {
    for (Round& round : roundsOf(world).latest) {
        const bool runs = round.ended == 0 && world.now() > round.opens;
        const u64 seconds = runs ? std::min(world.now() - round.opens, roundSeconds) : 0;
        for (Attacker& attacker : round.attackers)
            if (const u32 due = attacker.share * seconds / roundSeconds; due > attacker.harm)
                strike(round, attacker, due - attacker.harm);
        reckon(world, round);
    }

    // A guild's war begins anew on the day after its boss, once the last report of that has come.
    for (const Round& round : roundsOf(world).latest) {
        const Guild* const guild = world.findGuild(round.guild_id);
        const bool isOver = round.ended != 0 && dateOf(round.ended) < dateOf(world.now()) &&
                            world.now() >= round.ended + reportSeconds;
        if (guild && isOver) endWar(world, *guild, round);
    }
    std::erase_if(roundsOf(world).latest, [&](const Round& round) {
        const Guild* const guild = world.findGuild(round.guild_id);
        return round.guild_id != 0 && (!guild || guild->war_progress < fullProgress);
    });
}

WarState warStateOf(World& world, const Guild& guild) {
    if (guild.war_progress < fullProgress) return citiesAreOpen;
    const Round* const round = findRound(world, guild.id);
    return round && round->ended != 0 ? rewardsWait : bossIsOut;
}

// Whoever may fight it hears of it: at once, and at each login for as long as it is there.
void tellOfGuildBoss(World& world, const Role& member) {
    const Guild* const guild = world.findGuild(member.guild_id);
    if (guild && member.level() >= guildWarLevel && warStateOf(world, *guild) == bossIsOut)
        announceTo(world, member, world.words.guildBoss);
}

// Looking, and entering

// Who left the game on the boss's map begins there again, while the boss is out.
void tellOfBossMap(World& world, Role& role) {
    const Round* const round = findRound(world, 0);
    role.in_boss_map = role.in_boss_map && round && round->ended == 0;
}

// A guild's states have the numbers of its war's.
u32 closedStateOf(World& world, const Role& role, u32 kind) {
    if (kind == BossKind::guild) return warStateOf(world, guildOf(world, role));
    const Round* const round = findRound(world, 0);
    return round && round->ended != 0 && world.now() < round->ended + restSeconds ? isOver : canBeFought;
}

void describeRound(World& world, const Role& role, Round& round, cli_user_check_world_boss_out& reply) {
    if (const Attacker* const own = findAttacker(&round, role.user_id)) reply.own_harm = own->harm;
    if (round.killer_id != 0) {
        reply.killed_at = round.ended;
        reply.killer = nickOf(world, round.killer_id);
    }
    for (const Attacker& attacker : round.attackers) {
        const Role* const other = world.findRole(attacker.user_id);
        if (!other || attacker.harm == 0 || reply.ranks.size() == 100) continue;
        reply.ranks.push_back({.rank = rankOf(round, other->user_id),
                               .user_id = other->user_id,
                               .unit_id = u16(other->role_id),
                               .level = u16(other->level()),
                               .nick = other->nickname,
                               .score = attacker.harm});
    }
}

// Only a reply without a ranking takes the player to the boss's map, or out of it.
cli_user_check_world_boss_out
checkBoss(World& world, Role& role, const cli_user_check_world_boss_in& request) {
    const u32 host = hostOf(world, role, request.boss_kind);
    Round* round = findRound(world, host);
    cli_user_check_world_boss_out reply = {.boss_kind = request.boss_kind,
                                           .closed = closedStateOf(world, role, request.boss_kind)};
    if (request.look_only && round) describeRound(world, role, *round, reply);
    if (request.look_only || reply.closed) return reply;

    role.requireLevel(host == 0 ? worldBossLevel : guildWarLevel);
    if (!round || round->ended != 0) round = &beginRound(world, role, host);
    if (Attacker* const own = findAttacker(round, role.user_id)) own->is_in_battle = false;
    else round->attackers.push_back({role.user_id});
    return reply;
}

cli_user_get_world_boss_info_out
getBoss(World& world, Role& role, const cli_user_get_world_boss_info_in& request) {
    Round* const round = findRound(world, hostOf(world, role, request.boss_kind));
    if (!round) return {.boss_kind = request.boss_kind};

    const i64 sinceOpening = i64(world.now()) - round->opens;
    const auto isThere = [&](const Attacker& attacker) { return world.online.contains(attacker.user_id); };
    cli_user_get_world_boss_info_out reply = {
        .boss_kind = request.boss_kind,
        .max_hp = round->max_hp,
        .hp = round->hp,
        .out_attack = round->attack,
        .in_attack = round->attack,
        .out_defence = round->defence,
        .in_defence = round->defence,
        .seconds = i32(round->ended != 0  ? 0
                       : sinceOpening < 0 ? sinceOpening
                                          : roundSeconds - sinceOpening),
        .player_count = u32(std::ranges::count_if(round->attackers, isThere)),
        .ranks = ranksOf(world, *round)};

    if (const Attacker* const own = findAttacker(round, role.user_id)) {
        reply.own_harm = own->harm;
        reply.own_silver = own->silver;
        reply.own_nerve = own->nerve;
    }
    return reply;
}

// Fighting

cli_user_world_boss_btl_start_out
attackBoss(World& world, Role& role, const cli_user_world_boss_btl_start_in& request) {
    Round& round = required(findRound(world, hostOf(world, role, request.boss_kind)), Error::bossHasGone);
    Attacker& own = required(findAttacker(&round, role.user_id), Error::notOpen);
    require(round.ended == 0, Error::bossHasGone);
    require(world.now() >= round.opens, Error::notOpen);
    require(request.revive_gold == 0 || request.revive_gold == reviveGold, Error::wrongPrice);
    require(world.now() >= own.fell + (request.revive_gold ? paidReviveSeconds : freeReviveSeconds),
            Error::coolingDown);
    if (world.now() < own.fell + freeReviveSeconds) role.take(ItemId::gold, request.revive_gold);
    else if (request.revive_gold) pushAttributes(world, role); // for the game pays all the same

    own.is_in_battle = request.in_full != 0;
    own.fell = own.is_in_battle ? 0 : world.now(); // what he has paid for lasts until that is fought
    const u32 harm = own.is_in_battle ? 0 : strike(round, own, quickHarmOf(role));
    const u32 paid = harm / divisorFor(role, round);
    cli_user_world_boss_btl_start_out reply = {
        request.boss_kind, own.is_in_battle, round.hp, harm, paid / harmPerSilver, paid / harmPerNerve};
    own.silver += reply.silver_gain;
    own.nerve += reply.nerve_gain;
    role.give({{ItemId::silver, reply.silver_gain}, {ItemId::nerve, reply.nerve_gain}});

    reckon(world, round);
    reply.ranks = ranksOf(world, round);
    return reply;
}

cli_user_world_boss_btl_over_out
endBossBattle(World& world, Role& role, const cli_user_world_boss_btl_over_in& report) {
    Round& round = required(findRound(world, hostOf(world, role, report.boss_kind)), Error::notInMission);
    Attacker& own = required(findAttacker(&round, role.user_id), Error::notInMission);
    require(std::exchange(own.is_in_battle, false), Error::notInMission);
    own.fell = world.now();

    const u32 harm =
        strike(round, own, std::min(report.result, quickHarmOf(role) * quickResultsInAFullFight));
    const u32 paid = harm / divisorFor(role, round);
    cli_user_world_boss_btl_over_out reply = {
        report.boss_kind, round.hp, harm, paid / harmPerSilver, paid / harmPerPrestige};
    own.silver += reply.silver_gain;
    role.give({{ItemId::silver, reply.silver_gain}, {ItemId::prestige, reply.prestige_gain}});

    reckon(world, round);
    reply.ranks = ranksOf(world, round);
    return reply;
}

// The guild war

cli_guild_wareve_state_out getWarState(World& world, Role& role) {
    constexpr std::size_t listed = 50;
    const Guild& guild = guildOf(world, role);
    const WarState state = warStateOf(world, guild);
    const auto standing = [&](WarReward reward) -> u32 {
        const u32 rank = state == rewardsWait ? warRankOf(world, role, reward) : 0;
        return rank == 0 ? 0 : rank | hasBit(takenRewards(world, role), reward) << 16;
    };

    cli_guild_wareve_state_out reply = {
        .state = state, .guild_standing = standing(ofGuild), .member_standing = standing(ofMember)};
    for (const Guild* other : guildsByExperience(world))
        if (reply.guild_ranks.size() < listed) reply.guild_ranks.push_back({other->name, other->exp});
    if (const Round* const round = findRound(world, guild.id)) {
        reply.seconds_left = round->ended != 0 ? 0 : round->opens + roundSeconds - world.now();
        reply.member_ranks = ranksOf(world, *round, listed);
    }
    return reply;
}

Claim claimWarReward(World& world, Role& role, u32 id) {
    const u32 rank = warRankOf(world, role, WarReward(id));
    require(rank != 0 && warStateOf(world, guildOf(world, role)) == rewardsWait, Error::notEarned);
    claimBit(takenRewards(world, role), id);
    return grantRecipe(world, role, recipeOf(WarReward(id), rank));
}

const Rules bossRules = {
    at(Occasion::request, passTime),
    at(Occasion::login, tellOfBossMap),
    at(Occasion::login, [](World& world, Role& role) { tellOfGuildBoss(world, role); }),
    rule(Cmd::checkBoss, checkBoss),
    rule(Cmd::getBoss, getBoss),
    rule(Cmd::startBossBattle, attackBoss),
    rule(Cmd::endBossBattle, endBossBattle),
    rule(Cmd::getGuildBoss, getWarState),
    claim(PlatformBonusType::guildBoss, ofGuild, ofMember, claimWarReward),
};

} // namespace

UnitBaseConf bossFor(const Role& caller) {
    constexpr u32 blowsThatFellHim = 60;
    const UnitBaseConf hero = caller.unit();
    const f32 attack = std::max(hero.outDef, hero.inDef) + f32(hero.maxHP / blowsThatFellHim);
    const f32 defence = std::min(hero.outAttack, hero.inAttack) / 3;
    return {.maxHP = quickHarmOf(caller) * quickResultsToKill,
            .outAttack = attack,
            .outDef = defence,
            .inAttack = attack,
            .inDef = defence};
}

void beginCityAttack(World& world, Role& role, u32 missionId) {
    role.requireLevel(guildWarLevel);
    require(warStateOf(world, guildOf(world, role)) == citiesAreOpen, Error::bossHasGone);
    if (role.fight.mission_id == missionId) return; // he has not heard that it has begun
    require(standingOf(role).war_attacks++ < attacksPerDay, Error::limitReached);
}

// He may have lost his guild during the battle.
void winCity(World& world, Role& role, u32 missionId) {
    constexpr u32 progressByCity[cityCount] = {25, 35, 50};
    const Guild* const guild = world.findGuild(role.guild_id);
    const u32 city = missionId - firstCity;
    if (!guild || city >= cityCount || guild->war_progress == fullProgress) return;
    world.edit(*guild).war_progress = std::min(guild->war_progress + progressByCity[city], fullProgress);
    for (const Role* member : membersOf(world, *guild)) tellOfGuildBoss(world, *member);
}

void handOverWar(World& world, u32 guildId, u32 newGuildId) {
    if (Round* const round = findRound(world, guildId)) round->guild_id = newGuildId;
}

} // namespace Server
