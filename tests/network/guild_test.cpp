/*
 * Checks how guild replies and events change the player's membership, guild chat, lists and purse.
 * The fixture can put the player into a guild as vice leader with one chat line and one entry in
 * each list, so that a test sees what is kept and what is cleared. Requests are answered in the
 * order they were made, while events come unasked and are judged by whom they are about. Some
 * events also make the game ask the server for the guild again, with command 762.
 */
#include "Network/ChatLines.h"
#include "Network/Membership.h"
#include "Network/Messages/Guild.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Utility/Bits.h"
#include "tests/network/ConnectedPlayer.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class Guild : public ConnectedPlayer {
protected:
    // Called anew for each case in a loop, so it has to replace all that an earlier case left. The
    // lines are cleared before the one is added, which leaves exactly one to count from.
    void beViceLeader() {
        setMembership(guild, "Cranes", GuildPost::viceLeader);
        ex.guild.guild_id = guild;
        ex.guildRank = ex.guildApplied = {ex.guild};
        clearGuildLines();
        addGuildLine({.UserID = other, .TargetID = guild, .Msg = "our secret"});
    }
};

TEST_F(Guild, TheNameIsThePlayersOnlyOnceTheServerAgrees) {
    user.setGold(600);
    user.setyxb(2'000'007);
    online.userCreateUnionWithName("Taken");
    // The reply brings only the guild's id, so the name comes from the request, cut from 40
    // letters to 32. The refusal has to drop the first request, or the new guild would be called
    // "Taken". Only the success costs 500 gold and 2,000,000 silver.
    online.userCreateUnionWithName(std::string(40, 'n'));
    server.send(Cmd::createGuild, {}, 1);
    deliver();
    EXPECT_EQ(user.guildName, "");
    EXPECT_EQ(user.getGold(), 600);

    arrives(Cmd::createGuild, {.guild_id = guild});
    EXPECT_EQ(user.guildName, std::string(32, 'n'));
    EXPECT_EQ(user.guildId, guild);
    EXPECT_EQ(user.guildPost, GuildPost::leader);
    EXPECT_EQ(user.getGold(), 100);
    EXPECT_EQ(user.getyxb(), 7);
}

TEST_F(Guild, WhoLeavesTakesNoneOfItsChatToTheNextGuild) {
    for (const auto& command : {Cmd::dismissGuild, Cmd::quitGuild}) {
        beViceLeader();
        arrives(command);
        EXPECT_EQ(user.guildId, 0);
        EXPECT_EQ(ex.guild.guild_id, 0);
        EXPECT_EQ(user.guildName, "");
        EXPECT_EQ(user.guildPost, GuildPost::justOut);
        EXPECT_THAT(ex.guildRank, IsEmpty());

        // A result other than 0 is a refusal and must not make the player a member of guild 8.
        arrives(Cmd::guildAnswered, {.result = 1, .guild_id = 8, .name = "Snakes"});
        EXPECT_EQ(user.guildId, 0);
        arrives(Cmd::guildAnswered, {.result = 0, .guild_id = 9, .name = "Tigers"});
        EXPECT_EQ(user.guildId, 9);
        EXPECT_EQ(user.guildName, "Tigers");
        // Emptying the list on the screen is not enough: loading the lines again, now as a member
        // of guild 9, must not bring the old guild's secret back.
        loadChatLines();
        EXPECT_THAT(user.unionMessages, IsEmpty());
    }
}

TEST_F(Guild, AnEventChangesTheMembershipOnlyOfWhomItIsAbout) {
    // One event and its outcome. The player starts as vice leader, post 1, so 1 means that nothing
    // changed, and 0 that the player was demoted. A dismissal puts the player out although its
    // target is somebody else.
    struct Case {
        u32 kind, about;
        u8 post; // from 10 on the player is out
        // True where another member came or went or the leader was impeached.
        bool asksForGuild;
        const char* text;
    };
    const Case cases[] = {
        {GuildEvent::joined, other, 1, true, "$Cai$ has joined"},
        {GuildEvent::expelled, other, 1, false, "$Cai$ has been expelled"},
        {GuildEvent::expelled, me, 10, false, "$Cai$ has been expelled"},
        {GuildEvent::left, other, 1, true, "$Cai$ has left"},
        {GuildEvent::left, me, 11, false, "$Cai$ has left"},
        {GuildEvent::dismissed, other, 12, false, "$Cai$ has disbanded"},
        {GuildEvent::appointed, me, 1, false, "$Bo$ has made $Cai$"},
        {GuildEvent::demoted, other, 1, false, "$Cai$ is no longer"},
        {GuildEvent::demoted, me, 0, false, "$Cai$ is no longer"},
        {GuildEvent::impeached, other, 1, true, "$An$ has impeached the leader, away for $9$"},
    };
    for (const auto& [kind, about, lastPost, asksForGuild, text] : cases) {
        SCOPED_TRACE(testing::Message() << "kind " << kind << " about " << about);
        beViceLeader();
        // A case in which the player is out sets this to 1234, and the next one may expect 0.
        user.guildLeaveTime = 0;
        const auto heard = Heard::of({"UNOIN_APPLY_NOTIFY", "UNION_MESSAGE_UPDATE", "UNOIN_EVENT_NOTIFY"});
        // The second value is the time of the event, which becomes the time of leaving if the
        // player is out. Each text picks its own names: an appointment uses Bo and Cai, an
        // impeachment An and the 9.
        arrives(Cmd::guildEvent, {kind, 1234, guild, about, "An", 9, "Bo", "Cai"});

        const bool out = lastPost >= 10;
        EXPECT_EQ(user.guildPost, lastPost);
        EXPECT_EQ(user.guildId, out ? 0 : guild);
        EXPECT_EQ(user.guildLeaveTime, out ? 1234 : 0);
        EXPECT_EQ(ex.guildRank.empty() && ex.guildApplied.empty(), out);
        EXPECT_EQ(sentCommands(), asksForGuild ? std::vector<u16>{762} : std::vector<u16>{});
        EXPECT_THAT(heard->take(),
                    ElementsAre(out ? "UNOIN_APPLY_NOTIFY" : "UNION_MESSAGE_UPDATE", "UNOIN_EVENT_NOTIFY"));
        // A member keeps the old line and gains the event's. Who is out loses both, so the news is
        // looked for in the global chat instead.
        EXPECT_THAT(user.unionMessages, SizeIs(out ? 0 : 2));
        EXPECT_THAT((out ? user.globalMessages : user.unionMessages).rbegin()->second.Msg, HasSubstr(text));
    }
}

TEST_F(Guild, ThePlayersOwnArrivalCountsAsAnAcceptedApplication) {
    const auto answers = Payloads<cli_guild_request_result_noti_out>::of("UNOIN_APPLY_NOTIFY");
    // The event is turned into the same note that an accepted application posts, with result 0, so
    // listeners need only one path.
    arrives(Cmd::guildEvent,
            {.kind = GuildEvent::joined, .guild_id = guild, .target_id = me, .name = "Cranes"});
    EXPECT_EQ(user.guildId, guild);
    EXPECT_THAT(answers->values, ElementsAre(cli_guild_request_result_noti_out{0, guild, "Cranes"}));
    EXPECT_THAT(sentCommands(), ElementsAre(762));

    // An appointment of somebody else must not promote the player.
    arrives(Cmd::guildEvent, {.kind = GuildEvent::appointed, .guild_id = guild, .target_id = other});
    EXPECT_EQ(user.guildPost, GuildPost::member);
    arrives(Cmd::guildEvent, {.kind = GuildEvent::appointed, .guild_id = guild, .target_id = me});
    EXPECT_EQ(user.guildPost, GuildPost::viceLeader);
}

TEST_F(Guild, ALearnedSkillSetsItsBitAndCostsNoMoreThanThereIs) {
    const GuildSkill_t& skill = GameData::pGuildSkillConf->getGuildSkillVec().back();
    user.setPower(100);
    ex.contribution = 50;

    // No skill has this id, so no bit may be set, but the price is still paid: 100 - 30 power and
    // 50 - 20 contribution.
    arrives(Cmd::learnGuildSkill, {.skill_id = 0xFFFFFF, .power_cost = 30, .contribution_cost = 20});
    EXPECT_THAT(user.hero->guildSkillBits, testing::Each(0));
    EXPECT_EQ(user.getPower(), 70);
    EXPECT_EQ(ex.contribution, 30);

    // Both prices are higher than what is left, the contribution by only one, and both purses stop
    // at 0. The table's index counts from 1 and the bits from 0, hence the subtraction.
    arrives(Cmd::learnGuildSkill,
            {.skill_id = u32(skill.ID), .power_cost = 1u << 31, .contribution_cost = 31});
    EXPECT_TRUE(hasBit(user.hero->guildSkillBits, skill.index - 1));
    EXPECT_EQ(user.getPower(), 0);
    EXPECT_EQ(ex.contribution, 0);
}
