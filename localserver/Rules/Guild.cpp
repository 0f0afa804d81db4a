// Founding, joining, running and leaving a guild; donating to it and learning its skills; the residents'
// guilds.
#include "localserver/Rules/Guild.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildLevelConf.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/CostFormulas.h"
#include "Utility/Bits.h"
#include "engine/clock.h"
#include "localserver/Heroes.h"
#include "localserver/Rules/Boss.h"
#include "localserver/Rules/Common.h"
#include "localserver/Rules/Notices.h"

#include <ranges>

namespace Server {

namespace {

using namespace GuildPost;
using namespace GuildEvent;

// Runs the life of a guild from founding to dismissal, and sets up the residents' guilds at the
// start. A guild's id is its leader's user id, so leaderOf looks him up by it, and a new leader
// means a new id for the guild and its members. Membership is kept in the roles alone: membersOf
// finds it by guild_id, enrol and release change it, and the order of these calls decides who
// hears an announcement. The handlers check post, room and name through guildOf and the require
// helpers, which throw, before they change the guild.
constexpr std::size_t mostListed = 100, mostLogged = 100;
// The same limit opens the impeachment in the summary and admits it in impeachGuildLeader, so the
// two must not drift apart.
constexpr u32 daysUntilImpeachment = 7;

// Callers have passed guildOf first, so role.guild_id names a real guild; without that, two roles
// outside any guild would match on 0. An unknown player and one from another guild give the same
// error.
Role& fellowOf(World& world, const Role& role, u32 userId) {
    const Role& fellow = required(world.findRole(userId), Error::unknownMember);
    require(fellow.guild_id == role.guild_id, Error::unknownMember);
    require(&fellow != &role, Error::notYourself);
    return world.edit(fellow);
}

// It may have several words, with one blank between them.
void requireFreeName(World& world, std::string_view name) {
    // The name is judged as a whole and then word by word under the rules for nicks, so "Red
    // Lions" must pass once in full and once each for "Red" and "Lions".
    require(isFitName(name), Error::badNick);
    for (const auto word : std::views::split(name, ' '))
        require(isFitNick({word.begin(), word.end()}), Error::badNick);
    require(!findBy(world.guilds, &Guild::name, name), Error::guildNameTaken);
}

void requireRoom(World& world, const Guild& guild) {
    // The limit follows from the guild's level. Where member_num is 20, a guild of 19 takes one
    // more and a guild of 20 refuses.
    require(std::ssize(membersOf(world, guild)) < levelOf(guild).member_num, Error::guildFull);
}

void requireNotJustLeft(const World& world, const Role& role) {
    // release stores the time of leaving in guild_apply. Dates are compared, not hours: who leaves
    // late in the evening may join again soon after midnight, who leaves in the morning waits out
    // the day.
    require(dateOf(role.guild_apply) < dateOf(world.now()), Error::justLeftGuild);
}

const Role& leaderOf(const World& world, const Guild& guild) {
    return required(world.findRole(guild.id), Error::unknownGuild);
}

// Counts whole days only: 6 days and 23 hours give 6, which is still too few for an impeachment.
// Whoever is online, or has no day on record, counts as present. The min keeps the unsigned
// subtraction from wrapping when the clock has been set back behind last_seen.
u32 daysAway(const World& world, const Role& role) {
    const u32 seen = standingOf(role).last_seen;
    return seen == 0 || world.online.contains(role.user_id)
               ? 0
               : (world.now() - std::min(seen, world.now())) / Clock::secondsADay;
}

guild_simpl_t summaryOf(World& world, const Guild& guild) {
    return {.guild_id = guild.id,
            .name = guild.name,
            .leader_nick = leaderOf(world, guild).nickname,
            .exp = guild.exp,
            .member_count = u8(membersOf(world, guild).size()),
            .impeachment_open = daysAway(world, leaderOf(world, guild)) >= daysUntilImpeachment};
}

guild_member_t entryFor(const Role& role) {
    return {.user_id = role.user_id,
            .post = role.guild_post,
            .role_type = u8(role.role_id),
            .level = u16(role.level()),
            .nick = role.nickname,
            .contribution = standingOf(role).contributed,
            .fight_points = role.fightPoints()};
}

// One who leaves or dismisses learns of it from his reply.
void announce(World& world, const Guild& guild, u32 event, const Role& actor, const Role& target) {
    // The listeners are read from the roles at this moment. So the news of a departure must go out
    // before release clears the guild_id, or the one concerned would miss it, while welcome enrols
    // first so that the newcomer hears it too.
    for (const Role* listener : membersOf(world, guild))
        if (listener != &actor || (event != left && event != dismissed))
            world.push(listener->user_id,
                       Cmd::guildEvent,
                       {event,
                        world.now(),
                        guild.id,
                        target.user_id,
                        guild.name,
                        0,
                        actor.nickname,
                        target.nickname});
}

// So many of each category: donations push nobody's arrival out.
void enter(Guild& guild, const guild_log_t& entry) {
    const auto isAlike = [&](const guild_log_t& one) { return one.category == entry.category; };
    // Entries are appended, so the first one alike is the oldest. With 100 donations on record the
    // next one drops the oldest donation and leaves the arrivals alone. The count also ensures
    // that find_if has something to find.
    if (std::cmp_greater_equal(std::ranges::count_if(guild.log, isAlike), mostLogged))
        guild.log.erase(std::ranges::find_if(guild.log, isAlike));
    guild.log.push_back(entry);
}

void note(World& world, Guild& guild, const Role& role, u8 kind) {
    enter(guild, {role.user_id, role.nickname, GuildLog::members, kind, 0, world.now()});
}

// Also runs when a role is removed: getGuildApplicants throws on an applicant without a role, so
// one stale id would close the whole list. Only guilds that really hold the id are opened for
// editing.
void withdrawApplications(World& world, Role& role) {
    for (const Guild& any : world.guilds)
        if (contains(any.applicants, role.user_id)) std::erase(world.edit(any).applicants, role.user_id);
}

// Puts copies of the guild's id and name into the role, which callGuild and impeachGuildLeader
// must keep in step later. His applications everywhere are withdrawn, the one at this guild
// included, so no caller has to strike him off the list.
void enrol(World& world, Guild& guild, Role& role, u8 post) {
    role.guild_id = guild.id;
    role.guild_name = guild.name;
    role.guild_post = post;
    withdrawApplications(world, role);
    note(world, guild, role, GuildLog::joined);
}

// The post given here is no rank but the way he went: justLeft, justOut or justDismissed. Clearing
// the donations gives him no second round today, since guild_apply bars him from founding or
// applying until the date changes. His guild_contribution stays with him.
void release(World& world, Guild& guild, Role& role, u8 post) {
    role.guild_id = 0;
    role.guild_name = {};
    role.guild_post = post;
    role.guild_apply = world.now();
    role.progress.extension.guild_donations_today = 0;
    note(world, guild, role, GuildLog::left);
}

// The id comes by value because applyToGuild passes the front of the very list that is erased
// from. The answer goes through tellSurely, so an applicant who is offline finds it at his next
// login; the leading 1 means refused, where welcome sends 0.
void refuse(World& world, Guild& guild, u32 applicantId) {
    std::erase(guild.applicants, applicantId);
    if (const Role* const applicant = world.findRole(applicantId))
        tellSurely(world,
                   world.edit(*applicant),
                   Cmd::guildAnswered,
                   encoded(cli_guild_request_result_noti_out{1, guild.id, guild.name}));
}

// Asks for no room and no post itself; both callers check the room just before. The enrolment
// comes ahead of the announcement, so that the newcomer is among the listeners.
void welcome(World& world, Guild& guild, const Role& host, Role& applicant) {
    world.push(applicant.user_id, Cmd::guildAnswered, {0, guild.id, guild.name});
    enrol(world, guild, applicant, member);
    announce(world, guild, joined, host, applicant);
}

// Whoever may let them in hears of them: at once, and at each login for as long as they wait.
void tellOfApplicants(World& world, const Role& member) {
    const Guild* const guild = world.findGuild(member.guild_id);
    if (guild && !guild->applicants.empty() && member.guild_post >= viceLeader)
        announceTo(world, member, world.words.guildApplicants);
}

// Looking for one

cli_guild_get_list_out listOf(World& world, const std::function<bool(const Guild&)>& isListed) {
    cli_guild_get_list_out reply;
    for (const Guild& guild : world.guilds)
        if (isListed(guild)) reply.guilds.push_back(summaryOf(world, guild));
    std::ranges::stable_sort(reply.guilds, std::greater(), &guild_simpl_t::exp);
    // Cut only after sorting, so the 100 that remain are those with the most exp. Guilds with
    // equal exp keep their order in world.guilds, as the sort is stable.
    reply.guilds.resize(std::min(reply.guilds.size(), mostListed));
    return reply;
}

cli_guild_get_list_out getGuildRanking(World& world, Role&) {
    return listOf(world, [](const Guild&) { return true; });
}

// Those at which his application is open.
cli_guild_get_list_out getOpenGuilds(World& world, Role& role) {
    return listOf(world, [&](const Guild& guild) { return contains(guild.applicants, role.user_id); });
}

cli_guild_get_list_out searchGuild(World& world, Role&, const cli_guild_search_by_name_in& request) {
    return listOf(world, [part = request.name.str()](const Guild& guild) {
        // Finds the text anywhere in the name and ignores case, so "lion" finds "Red Lions". An
        // empty text is found in every name and gives the same list as the ranking.
        return strcasestr(guild.name.str().c_str(), part.c_str()) != nullptr;
    });
}

cli_guild_create_out createGuild(World& world, Role& role, const cli_guild_search_by_name_in& request) {
    constexpr std::size_t eagerResidents = 3;
    require(role.guild_id == 0, Error::alreadyInGuild);
    requireNotJustLeft(world, role);
    // The name is settled before the payment, so one that is taken or unfit costs nothing.
    requireFreeName(world, request.name);
    role.take(ItemId::gold, guildFoundingGold);
    role.take(ItemId::silver, guildFoundingSilver);

    // The founder's id serves as the guild's, which is what leaderOf and the table of guilds rely
    // on. It becomes free again through dismissal or impeachment, so a former leader can found
    // another guild.
    Guild& guild = world.guilds.add(role.user_id, {.id = role.user_id, .name = request.name});
    enrol(world, guild, role, leader);
    // Up to three residents without a guild apply at once, taken from the end of the roles. The
    // same ones may wait at several new guilds, since their guild_id stays 0; the first to admit
    // one makes enrol withdraw him from the others.
    for (const Role& other : world.roles | std::views::reverse)
        if (other.isResident() && other.guild_id == 0 && guild.applicants.size() < eagerResidents)
            guild.applicants.push_back(other.user_id);
    tellOfApplicants(world, role);
    return {role.guild_id};
}

void applyToGuild(World& world, Role& role, const cli_guild_request_join_in& request) {
    require(role.guild_id == 0, Error::alreadyInGuild);
    requireNotJustLeft(world, role);
    Guild& guild = world.edit(required(world.findGuild(request.guild_id), Error::unknownGuild));
    require(!contains(guild.applicants, role.user_id), Error::alreadyApplied);
    requireRoom(world, guild);

    const Role& head = leaderOf(world, guild);
    // A resident answers no requests, so his guild takes the player in at once instead of putting
    // him on a list.
    if (head.isResident()) return welcome(world, guild, head, role);
    // A full list makes room by refusing its front, who has waited longest as new ones join at the
    // back.
    if (guild.applicants.size() == mostGuildApplicants) refuse(world, guild, guild.applicants.front());
    guild.applicants.push_back(role.user_id);
    for (const Role* member : membersOf(world, guild)) tellOfApplicants(world, *member);
}

// Running it

cli_guild_get_requests_out getGuildApplicants(World& world, Role& role) {
    cli_guild_get_requests_out reply;
    for (const u32 userId : guildOf(world, role).applicants)
        reply.applicants.push_back(entryFor(required(world.findRole(userId), Error::unknownApplicant)));
    return reply;
}

void answerGuildApplicant(World& world, Role& role, const cli_guild_deal_request_in& request) {
    Guild& guild = world.edit(guildOf(world, role, viceLeader));
    require(contains(guild.applicants, request.user_id), Error::unknownApplicant);
    Role& applicant = world.edit(required(world.findRole(request.user_id), Error::unknownApplicant));
    // A refusal comes before the question of room, so a full guild can still turn applicants away.
    if (request.refuse) return refuse(world, guild, applicant.user_id);
    // Asked again although applyToGuild did so, for the guild may have filled up while he waited.
    requireRoom(world, guild);
    welcome(world, guild, role, applicant);
}

void assignGuildPost(World& world, Role& role, const cli_guild_assign_position_in& request) {
    const Guild& guild = guildOf(world, role, leader);
    Role& fellow = fellowOf(world, role, request.user_id);
    // Leadership cannot be given away here: it is bound to the guild's id, and only the
    // renumbering in impeachGuildLeader moves that.
    require(request.post <= viceLeader, Error::badData);
    if (fellow.guild_post == request.post) return;
    // An unchanged post has returned already, so one about to be appointed is not yet in this
    // count. A demotion passes whatever the count.
    const u32 officers = std::ranges::count(membersOf(world, guild), viceLeader, &Role::guild_post);
    require(request.post == member || officers < mostGuildOfficers, Error::tooManyOfficers);

    fellow.guild_post = request.post;
    announce(world, guild, request.post == viceLeader ? appointed : demoted, role, fellow);
}

void expelFromGuild(World& world, Role& role, const cli_guild_expel_member_in& request) {
    Guild& guild = world.edit(guildOf(world, role, viceLeader));
    Role& fellow = fellowOf(world, role, request.user_id);
    // Strictly lower: an officer can expel members but no other officer and not the leader, while
    // the leader can expel officers.
    require(fellow.guild_post < role.guild_post, Error::notLeader);
    announce(world, guild, expelled, role, fellow);
    release(world, guild, fellow, justOut);
}

void dismissGuild(World& world, Role& role) {
    Guild& guild = world.edit(guildOf(world, role, leader));
    announce(world, guild, dismissed, role, role);
    // membersOf returns a list of its own, so clearing each guild_id on the way does not disturb
    // the loop.
    for (const Role* fellow : membersOf(world, guild))
        release(world, guild, world.edit(*fellow), justDismissed);
    // The guild goes last, because each release still writes into its log.
    world.guilds.remove(guild.id);
}

void quitGuild(World& world, Role& role) {
    Guild& guild = world.edit(guildOf(world, role));
    // The guild's id is the leader's, so if he simply went, leaderOf would keep naming someone who
    // is no longer a member. He has to dismiss it or be replaced.
    require(role.guild_post != leader, Error::badData);
    announce(world, guild, left, role, role);
    release(world, guild, role, justLeft);
}

void setGuildBulletin(World& world, Role& role, const cli_guild_set_bulletin_in& request) {
    world.edit(guildOf(world, role, leader)).bulletin = request.bulletin;
}

bool hasTakenOver(const Guild& guild) { // its leader, from another
    return std::ranges::any_of(guild.log, [&](const guild_log_t& entry) {
        return entry.category == GuildLog::members && entry.kind == GuildLog::impeached &&
               entry.value_a == guild.id;
    });
}

// The guild takes its new leader's id.
cli_guild_impeach_leader_out impeachGuildLeader(World& world, Role& role) {
    // Any member may do it, whatever his post, as long as the leader has been away long enough and
    // he can pay.
    Guild& guild = world.edit(guildOf(world, role));
    const Role& absent = leaderOf(world, guild);
    const u32 days = daysAway(world, absent);
    require(&absent != &role, Error::notYourself);
    // When the leader has not been away long enough, the log decides the answer: after an earlier
    // takeover the player hears that there is a new leader, otherwise that his view is outdated.
    require(days >= daysUntilImpeachment, hasTakenOver(guild) ? Error::hasNewLeader : Error::outdated);
    role.take(ItemId::gold, guildImpeachmentGold);

    // The old leader is not put out; he stays as a plain member, and the loop below moves him to
    // the new id with the rest.
    world.edit(absent).guild_post = member;
    role.guild_post = leader;
    for (const Role* fellow : membersOf(world, guild)) {
        world.edit(*fellow).guild_id = role.user_id;
        world.push(fellow->user_id,
                   Cmd::guildEvent,
                   {impeached, world.now(), role.user_id, role.user_id, role.nickname, days});
    }
    // The war and the table of guilds still need the old id to find what they must change, so
    // guild.id itself follows after both. The members have moved already, and until that last step
    // membersOf would find none of them.
    handOverWar(world, guild.id, role.user_id);
    world.guilds.renumber(guild.id, role.user_id);
    guild.id = role.user_id;
    note(world, guild, role, GuildLog::impeached);
    return {};
}

// Its hall

cli_guild_get_detail_out getGuild(World& world, Role& role) {
    const Guild& guild = guildOf(world, role);
    // contribution is what he can still spend and total_contribution what he has ever given;
    // takeContribution lowers only the first.
    return {{.guild = summaryOf(world, guild),
             .bulletin = guild.bulletin,
             .post = role.guild_post,
             .contribution = role.guild_contribution,
             .total_contribution = standingOf(role).contributed,
             .war_attacks = standingOf(role).war_attacks,
             .war_progress = guild.war_progress}};
}

// Its members bear the name too.
void callGuild(World& world, Guild& guild, std::string_view name) {
    guild.name = name;
    for (const Role* fellow : membersOf(world, guild)) world.edit(*fellow).guild_name = guild.name;
}

void renameGuild(World& world, Role& role, const cli_user_change_nick_in& request) {
    Guild& guild = world.edit(guildOf(world, role, leader));
    requireFreeName(world, request.nickname);
    role.take(LIB_FORMULA::guildNameCard, 1);
    callGuild(world, guild, request.nickname);
    // getGuild is asked on behalf of each fellow, so the hall that he receives shows his own post
    // and contribution.
    for (const Role* fellow : membersOf(world, guild))
        if (fellow != &role) world.push(fellow->user_id, Cmd::getGuild, getGuild(world, world.edit(*fellow)));
}

cli_guild_get_member_list_out getGuildMembers(World& world, Role& role) {
    cli_guild_get_member_list_out reply;
    for (const Role* fellow : membersOf(world, guildOf(world, role)))
        reply.members.push_back(entryFor(*fellow));
    return reply;
}

cli_guild_get_log_list_out getGuildLog(World& world, Role& role, const cli_guild_get_log_list_in& request) {
    cli_guild_get_log_list_out reply = {.log_kind = request.log_kind};
    // The log grows at its end, so reading it backwards puts the newest first. The two comparisons
    // split it in two: askMembers gets the entries about members, and any other log_kind gets all
    // the rest.
    for (const guild_log_t& entry : guildOf(world, role).log | std::views::reverse)
        if ((entry.category == GuildLog::members) == (request.log_kind == GuildLog::askMembers))
            reply.entries.push_back(entry);
    return reply;
}

// Giving and learning

cli_guild_contribute_out donateToGuild(World& world, Role& role, const cli_guild_contribute_in& request) {
    Guild& guild = world.edit(guildOf(world, role));
    login_extension_t& counts = role.progress.extension;
    require(request.donation_kind <= GuildDonation::inGold, Error::badData);
    require(counts.guild_donations_today < GuildDonation::aDay, Error::limitReached);

    const bool inGold = request.donation_kind == GuildDonation::inGold;
    // The points are worked out from the guild's level before the gift, so a donation that lifts
    // the guild to a new level is still paid at the old rate. The currency not chosen costs 0.
    const cli_guild_contribute_out gift = {.silver_cost = inGold ? 0 : GuildDonation::silver,
                                           .gold_cost = inGold ? GuildDonation::gold : 0,
                                           .points = GuildDonation::shares *
                                                     GuildDonation::pointsAShare(levelOf(guild).level)};
    role.take(ItemId::silver, gift.silver_cost);
    role.take(ItemId::gold, gift.gold_cost);

    ++counts.guild_donations_today;
    counts.week_targets[1] += 1 << 16; // its upper half counts the donations
    // The same points go three ways: into the purse that he spends, into his lasting total, and
    // into the exp from which levelOf reads the guild's level.
    role.guild_contribution += gift.points;
    standingOf(role).contributed += gift.points;
    guild.exp += gift.points;
    enter(guild,
          {role.user_id,
           role.nickname,
           GuildLog::donations,
           u8(request.donation_kind),
           gift.points,
           world.now()});
    return gift;
}

cli_guild_learn_skill_out learnGuildSkill(World& world, Role& role, const cli_guild_learn_skill_in& request) {
    // Skill indexes count from 1 and the bits from 0. The bits belong to the role and release
    // leaves them alone, so what he has learned outlasts his stay; a guild is needed only for
    // learning more.
    const auto knows = [&](const GuildSkill_t& skill) {
        return hasBit(role.guild_skill_bits, skill.index - 1);
    };
    const GuildSkill_t& skill = required(GameData::getGuildSkillData(request.skill_id), Error::badData);
    require(levelOf(guildOf(world, role)).level >= skill.guild_level, Error::notOpen);
    require(!knows(skill), Error::alreadyLearned);
    // An id of 0 is an empty place in the list of prerequisites; every other one must name a skill
    // that he knows.
    for (const u32 id : skill.preSkill)
        require(id == 0 || knows(required(GameData::getGuildSkillData(id), Error::badData)), Error::notOpen);

    role.take(ItemId::power, skill.costPower);
    takeContribution(role, skill.tribute);
    setBit(role.guild_skill_bits, skill.index - 1);
    return {.skill_id = request.skill_id,
            .power_cost = u32(skill.costPower),
            .contribution_cost = u32(skill.tribute)};
}

void beginGuildDay(World& world, Role& role) {
    role.progress.extension.guild_donations_today = 0;
    standingOf(role).war_attacks = 0;
    // daysAway counts from here. It is set when a new day begins for him and not at each request,
    // so it marks the start of his latest day.
    standingOf(role).last_seen = world.now();
}

// The residents' guilds

// Each takes the next of the residents from the highest down; every other one stays free, to ask players.
void foundResidentGuilds(World& world) {
    constexpr u32 followers = 5;
    std::vector<const Role*> leaders;
    // Kept in step with the charters, one place for each, so a resident who does not exist leaves
    // a null that the loop passes over. charter.leader counts from 1.
    for (const Charter& charter : world.words.guilds)
        leaders.push_back(residentAt(world, charter.leader - 1));
    // daysAway takes anyone online as present, so only by going offline does the last charter's
    // leader count as away and his guild stand open to impeachment. back() needs at least one
    // charter.
    if (const Role* const absent = leaders.back()) world.online.erase(absent->user_id);

    for (std::size_t place = 0; place < leaders.size(); ++place) {
        const Charter& charter = world.words.guilds[place];
        if (!leaders[place] || findBy(world.guilds, &Guild::name, charter.name)) continue;
        if (const Guild* const guild = world.findGuild(leaders[place]->user_id)) {
            callGuild(world, world.edit(*guild), charter.name); // the server speaks another language now
            world.edit(*guild).bulletin = charter.bulletin;
            continue;
        }
        Role* const head = &world.edit(*leaders[place]);
        // Set once at the founding, so a resident who has since lost his guild to an impeachment
        // does not get a new one at the next start.
        if (standingOf(*head).last_seen != 0) continue;
        // 7 + 2 makes nine days, past the limit of seven. For the heads who stay online it has no
        // effect on impeachment, as daysAway gives 0 for them.
        standingOf(*head).last_seen = world.now() - (daysUntilImpeachment + 2) * Clock::secondsADay;

        const GuildLevelConf_t* const below =
            GameData::pGuildLevelConf->getGuildLevelConfData(charter.level - 1);
        // The exp starts at 300 a level above the totalExp of the row below: for level 3 that is
        // row 2's totalExp plus 900. Where there is no row below, it counts as 0, and level 1
        // starts with 300.
        Guild& guild = world.guilds.add(head->user_id,
                                        {.id = head->user_id,
                                         .name = charter.name,
                                         .bulletin = charter.bulletin,
                                         .exp = u32(below ? below->totalExp : 0) + 300 * charter.level});
        enrol(world, guild, *head, leader);
        u32 passed = 0;
        for (const Role& other : world.roles | std::views::reverse) {
            if (!other.isResident() || other.guild_id != 0 || other.level() >= head->level()) continue;
            // The heads of the later charters have no guild yet, so without this line an earlier
            // guild could take them as followers.
            if (std::ranges::count(leaders, &other) > 0) continue;
            // passed runs from 0 to 10 and those met at 0, 2, 4, 6 and 8 are enrolled, which makes
            // five. It is 1 right after the first, who therefore becomes the officer. Once it
            // reaches 10 the short circuit stops both counting and enrolling.
            if (passed < 2 * followers && passed++ % 2 == 0)
                enrol(world, guild, world.edit(other), passed == 1 ? viceLeader : member);
        }
        // enrol has stamped the entries with the present; they are set back so that the log agrees
        // with the head's last_seen.
        for (guild_log_t& entry : guild.log) entry.time = standingOf(*head).last_seen;
        for (const Role* fellow : membersOf(world, guild))
            standingOf(world.edit(*fellow)).contributed = guild.exp / 500 * fellow->level();
    }
}

const Rules guildRules = {
    atStart(foundResidentGuilds),
    at(Occasion::newDay, beginGuildDay),
    at(Occasion::login, [](World& world, Role& role) { tellOfApplicants(world, role); }),
    at(Occasion::removal, withdrawApplications),
    rule(Cmd::getGuildRanking, getGuildRanking),
    rule(Cmd::getOpenGuilds, getOpenGuilds),
    rule(Cmd::searchGuild, searchGuild),
    rule(Cmd::createGuild, createGuild),
    rule(Cmd::applyToGuild, applyToGuild),
    rule(Cmd::getGuildApplicants, getGuildApplicants),
    rule(Cmd::answerGuildApplicant, answerGuildApplicant),
    rule(Cmd::assignGuildPost, assignGuildPost),
    rule(Cmd::expelFromGuild, expelFromGuild),
    rule(Cmd::dismissGuild, dismissGuild),
    rule(Cmd::quitGuild, quitGuild),
    rule(Cmd::setGuildBulletin, setGuildBulletin),
    rule(Cmd::renameGuild, renameGuild),
    rule(Cmd::getGuild, getGuild),
    rule(Cmd::getGuildMembers, getGuildMembers),
    rule(Cmd::getGuildLog, getGuildLog),
    rule(Cmd::impeachGuildLeader, impeachGuildLeader),
    rule(Cmd::donateToGuild, donateToGuild),
    rule(Cmd::learnGuildSkill, learnGuildSkill),
};

} // namespace

// Throws when he has no guild or too low a post, and words the second error by whether a leader or
// an officer was needed. The guild comes back const; whoever changes it passes it through
// world.edit.
const Guild& guildOf(const World& world, const Role& role, u8 leastPost) {
    const Guild& guild = required(world.findGuild(role.guild_id), Error::notInGuild);
    require(role.guild_post >= leastPost, leastPost == leader ? Error::notLeader : Error::notOfficer);
    return guild;
}

// Goes through all the roles at each call and returns a list as of that moment. Later changes of
// guild_id do not show in it, which the loops that release or renumber members rely on.
std::vector<const Role*> membersOf(const World& world, const Guild& guild) {
    std::vector<const Role*> members;
    for (const Role& role : world.roles)
        if (role.guild_id == guild.id) members.push_back(&role);
    return members;
}

// The level is never stored but read from the exp each time, so a donation can raise the level,
// and with it the member limit, at once.
const GuildLevelConf_t& levelOf(const Guild& guild) {
    const auto& levels = GameData::pGuildLevelConf;
    return required(levels->getGuildLevelConfData(levels->GetGuildLevelFromTribute(guild.exp)),
                    Error::serverFault);
}

void takeContribution(Role& role, u32 amount) {
    // The check must come first, for the subtraction is unsigned and would turn a shortage into a
    // huge balance.
    require(role.guild_contribution >= amount, Error::contributionLacking);
    role.guild_contribution -= amount;
}

} // namespace Server
