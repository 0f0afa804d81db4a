// The guild's windows.

#include "Network/Messages/Guild.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Shop.h"
#include "UserData.h"
#include "tools/gallery/SampleStage.h"

namespace {

// Puts the sample player into a guild and shows one of the guild's windows by name. showAsMember
// builds one guild detail and uses it both for the player's own data and for the reply, so the two
// agree. answerLog and the shop's reply show nothing themselves and therefore come before
// showAsMember, which creates the window at its end. guildsNow becomes the server time and is also
// what the log entries are counted back from, so their ages are the same on each run.
constexpr u32 guildsNow = 1'700'000'000;

// The positions matter: showAsMember takes index 1 as the player's guild, and the list of open
// guilds takes index 2. Each call returns a new list, so a caller may change its copy. The last
// guild sets no exp, and its leader's nick holds %s and %n as plain text.
cli_guild_get_list_out sampleGuilds() {
    return {{{.guild_id = 1,
              .name = said("Azure Summit"),
              .leader_nick = said("Cloud Sage"),
              .exp = 411'000,
              .member_count = 58},
             {.guild_id = 2,
              .name = said("River Lanterns"),
              .leader_nick = said("Thunder Wu"),
              .exp = 45'200,
              .member_count = 6},
             {.guild_id = 3, .name = "望江楼", .leader_nick = "霍长风", .exp = 9000, .member_count = 21},
             {.guild_id = 4,
              .name = "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW",
              .leader_nick = "$GOLD_ICON$%s%n",
              .member_count = 1}}};
}

UList<guild_member_t> sampleMembers(u8 ownPost) {
    // Keeps exactly one leader in the list. If the player leads, Thunder Wu is a plain member;
    // with any other post for the player, Thunder Wu leads.
    const u8 otherPost = ownPost == GuildPost::leader ? GuildPost::member : GuildPost::leader;
    return {{11, GuildPost::member, 1, 29, said("Amber Shu"), 840, 9120},
            {10001, ownPost, 2, 36, UserData::sharedInstance()->nickname, 2460, 16069},
            {12, GuildPost::viceLeader, 3, 48, said("Lone Goose"), 5400, 30155},
            {2, otherPost, 2, 53, said("Thunder Wu"), 12800, 41720}};
}

// The sample player, in the second of those guilds.
void showAsMember(SampleStage& stage, const char* window, u8 post = GuildPost::member) {
    guild_detail_t detail = {.guild = sampleGuilds().guilds[1],
                             .bulletin =
                                 said("We meet at the ferry. Bring wine, and leave your grudges ashore."),
                             .post = post,
                             .contribution = 320};
    // Set before the detail is stored and sent, because both uses below take it from this object.
    detail.guild.impeachment_open = true;

    UserData& user = *UserData::sharedInstance();
    user.guildId = detail.guild.guild_id;
    // Sets the lowest six bits of the first of three values and leaves the other two at zero.
    user.hero->guildSkillBits = {0b0011'1111, 0, 0};
    user.ex->serverTime = guildsNow;
    user.ex->setGuildDetail(detail);

    stage.answer(Cmd::getGuild, {detail});
    stage.answer(Cmd::getGuildRanking, sampleGuilds());
    stage.answer(Cmd::getGuildMembers, {sampleMembers(post)});
    stage.answer(Cmd::getGuildApplicants, {sampleMembers(post)});
    stage.show(CCBDefine::createCCBNode(window));
}

// The kinds go by position to the player, Lone Goose and Amber Shu, under one shared category. The
// ages are 300, 7500 and 90,000 seconds: five minutes, two hours and five minutes, and 25 hours,
// so the last entry is more than a day old.
void answerLog(SampleStage& stage, u8 category, std::array<u8, 3> kinds) {
    stage.answer(
        Cmd::getGuildLog,
        {.entries = {{0, UserData::sharedInstance()->nickname, category, kinds[0], 90, guildsNow - 300},
                     {0, said("Lone Goose"), category, kinds[1], 90, guildsNow - 7500},
                     {0, said("Amber Shu"), category, kinds[2], 90, guildsNow - 90'000}}});
}

} // namespace

SAMPLE(CCBUnionApplyListLayer) {
    // This window is shown without showAsMember, so the sample writes no guild into the player's
    // data.
    stage.answer(Cmd::getGuildRanking, sampleGuilds());
    stage.answer(Cmd::getOpenGuilds, {{sampleGuilds().guilds[2]}});
    stage.show(CCBDefine::createCCBNode("CCBUnionApplyListLayer"));
}

SAMPLE(CCBUnionMainUILayer) { showAsMember(stage, "CCBUnionMainUILayer"); }
SAMPLE(UnionHallOfTheLeader) { showAsMember(stage, "CCBUnionMainUILayer", GuildPost::leader); }
SAMPLE(CCBUnionMemberLayer) { showAsMember(stage, "CCBUnionMemberLayer"); }
SAMPLE(UnionMembersOfTheLeader) { showAsMember(stage, "CCBUnionMemberLayer", GuildPost::leader); }
SAMPLE(CCBUnionJoinLayer) { showAsMember(stage, "CCBUnionJoinLayer", GuildPost::leader); }
SAMPLE(CCBUnionRankLayer) { showAsMember(stage, "CCBUnionRankLayer"); }
SAMPLE(CCBUnionSkillLayer) { showAsMember(stage, "CCBUnionSkillLayer"); }

SAMPLE(CCBUnionDonate) {
    answerLog(stage, GuildLog::donations, {0, 1, 0});
    showAsMember(stage, "CCBUnionDonate");
}

SAMPLE(CCBUnionLogs) {
    answerLog(stage, GuildLog::members, {GuildLog::impeached, GuildLog::left, GuildLog::joined});
    showAsMember(stage, "CCBUnionLogs");
}

SAMPLE(CCBUnionShop) {
    stage.answer(Cmd::getMagicStore,
                 {.refresh_seconds = 19'000,
                  .goods = {{21001, 10, 60},
                            {10003, 1, 100, 1},
                            {21106, 5, 220},
                            {10094, 1, 160},
                            {20001, 3, 240},
                            {21101, 5, 180},
                            {10014, 1, 120}}});
    showAsMember(stage, "CCBUnionShop");
}
