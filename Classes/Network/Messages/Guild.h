// Guilds. The guild itself stands in Records.h.
#pragma once

#include "Utility/Records.h"

inline constexpr int guildFoundingGold = 500, guildFoundingSilver = 2'000'000;
inline constexpr u32 guildImpeachmentGold = 500, guildShopRefreshGold = 20;
inline constexpr u32 mostGuildOfficers = 2, mostGuildApplicants = 100;

// A donation is ten shares, and each share brings five points more than the guild has levels.
namespace GuildDonation {
enum : u32 { inSilver, inGold };
inline constexpr u32 aDay = 6, shares = 10, silverAShare = 2000, goldAShare = 2;
inline constexpr u32 silver = shares * silverAShare, gold = shares * goldAShare;
constexpr u32 pointsAShare(int guildLevel) { return guildLevel + 5; }
} // namespace GuildDonation

namespace GuildLog {
enum : u8 { askDonations, askMembers };        // what 764 asks for
enum : u8 { members = 1, donations };          // an entry's category
enum : u8 { joined = 2, left, impeached = 7 }; // the kinds of the first
} // namespace GuildLog

namespace GuildPost {
enum : u8 {
    member,
    viceLeader,
    leader,

    // With these the player may not apply again on the same day.
    justOut = 10, // was expelled, or has just quit here
    justLeft,     // by his own wish, as the server tells it
    justDismissed
};
}

namespace GuildEvent {
enum : u32 { joined = 1, expelled, left, dismissed, appointed, demoted, impeached };
}

// A member, or one who applies.
RECORD(guild_member_t,
       (u32, user_id),
       (u8, post), // a GuildPost
       (u8, role_type),
       (u16, level),
       (Text<32>, nick),
       (u32, contribution), // in all
       (u32, fight_points))

RECORD(guild_log_t,
       (u32, value_a),
       (Text<32>, nick),
       (u8, category), // see GuildLog
       (u8, kind),     // likewise; or that of the donation
       (u32, amount),
       (u32, time))

RECORD(cli_guild_get_list_out, (List<guild_simpl_t>, guilds))
RECORD(cli_guild_search_by_name_in, (Text<32>, name)) // also creates one
RECORD(cli_guild_create_out, (u32, guild_id))

RECORD(cli_guild_request_join_in, (u32, guild_id))
RECORD(cli_guild_get_requests_out, (UList<guild_member_t>, applicants))
RECORD(cli_guild_deal_request_in, (u32, user_id), (u32, refuse))

RECORD(cli_guild_assign_position_in, (u32, user_id), (u32, post))
RECORD(cli_guild_expel_member_in, (u32, user_id))
RECORD(cli_guild_set_bulletin_in, (Str<270>, bulletin))

RECORD(cli_guild_get_detail_out, (guild_detail_t, detail))
RECORD(cli_guild_get_member_list_out, (UList<guild_member_t>, members))

RECORD(cli_guild_get_log_list_in,
       (u32, log_kind), // 0 donations, 1 members
       (u32, page))
RECORD(cli_guild_get_log_list_out, (u32, log_kind), (UList<guild_log_t>, entries))

RECORD(cli_guild_contribute_in, (u32, donation_kind)) // 0 silver, 1 gold
RECORD(cli_guild_contribute_out, (u32, silver_cost), (u32, gold_cost), (u32, points), (u32, value_c))

RECORD(cli_guild_learn_skill_in, (u32, skill_id))
RECORD(cli_guild_learn_skill_out, (u32, skill_id), (u32, power_cost), (u32, contribution_cost))

RECORD(cli_guild_impeach_leader_out, (u8, result))

RECORD(cli_guild_request_result_noti_out,
       (u8, result), // 0: accepted
       (u32, guild_id),
       (Text<32>, name))

RECORD(cli_guild_event_noti_out,
       (u32, kind), // a GuildEvent
       (u32, time),
       (u32, guild_id),
       (u32, target_id), // whom it is about
       (Text<32>, name), // the guild's; of an impeachment, the new leader's
       (u32, days_away), // of the leader who is impeached
       (Text<32>, actor_nick),
       (Text<32>, target_nick))
