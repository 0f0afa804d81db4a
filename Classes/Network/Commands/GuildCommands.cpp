// Guilds: finding, founding, running and leaving one, and the events of which the server tells its members.
#include "Network/ChatLines.h"
#include "Network/Membership.h"
#include "Network/Messages/Guild.h"
#include "Network/Messages/Session.h"
#include "Network/Replies.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

// Requests

int OnlineManager::userGetUnionRankList() { return sendDataToOnline(Cmd::getGuildRanking); }

// The reply to this replaces guildApplied as a whole, including what userApplyToJoinUnionCbk has
// appended since the last list.
int OnlineManager::userGetUnionApplyList() { return sendDataToOnline(Cmd::getOpenGuilds); }

int OnlineManager::userSearchUnionByName(std::string_view name) {
    return sendDataToOnline(Cmd::searchGuild, {.name = name});
}

int OnlineManager::userCreateUnionWithName(std::string_view name) {
    // The request is built first so that the context can be taken from its name field. The name
    // that later becomes the membership is thus the text as the request holds it, not the argument
    // as it was passed.
    const cli_guild_search_by_name_in request = {.name = name};
    return sendDataToOnline(Cmd::createGuild, request, request.name.str());
}

int OnlineManager::userApplyToJoinUnionByUnionId(const guild_simpl_t& guild) {
    // The whole guild is kept as the context, though only its id is sent: the reply has no body,
    // and the handler needs the full entry to append it to guildApplied.
    return sendDataToOnline(Cmd::applyToGuild, {.guild_id = guild.guild_id}, guild);
}

int OnlineManager::userGetApplyRequestList() { return sendDataToOnline(Cmd::getGuildApplicants); }

int OnlineManager::userDealApplyRequestForOtherUser(u32 userId, bool refuse) {
    // The flag has the opposite sense to the one in userDealFriendRequestToOnline: true turns the
    // applicant away, false lets him in.
    return sendDataToOnline(Cmd::answerGuildApplicant, {.user_id = userId, .refuse = refuse});
}

int OnlineManager::userAssignNewPositionForOthers(u32 userId, u32 post) {
    return sendDataToOnline(Cmd::assignGuildPost, {.user_id = userId, .post = post});
}

int OnlineManager::userExpelUnionMemberWithUserId(u32 userId) {
    return sendDataToOnline(Cmd::expelFromGuild, {.user_id = userId});
}

int OnlineManager::userDismissOwnUnion() { return sendDataToOnline(Cmd::dismissGuild); }

int OnlineManager::userQuitUnion() { return sendDataToOnline(Cmd::quitGuild); }

int OnlineManager::userSetNewBulletinForOwnUnion(std::string_view text) {
    // The context is a string of its own, not the view: the reply comes after this call has
    // returned, when the caller's text may be gone.
    return sendDataToOnline(Cmd::setGuildBulletin, {.bulletin = text}, std::string(text));
}

int OnlineManager::userGetUnionDetailInfoWithUnionId() { return sendDataToOnline(Cmd::getGuild); }

int OnlineManager::userGetMembersInfoList() { return sendDataToOnline(Cmd::getGuildMembers); }

int OnlineManager::userGetUnionMsgLog(u32 logKind, u32 page) {
    return sendDataToOnline(Cmd::getGuildLog, {.log_kind = logKind, .page = page});
}

int OnlineManager::userUnionContribute(u32 donationKind) {
    return sendDataToOnline(Cmd::donateToGuild, {.donation_kind = donationKind});
}

int OnlineManager::userLearnNewUnionSkill(u32 skillId) {
    return sendDataToOnline(Cmd::learnGuildSkill, {.skill_id = skillId});
}

int OnlineManager::userGuildImpeachLeader() { return sendDataToOnline(Cmd::impeachGuildLeader); }

int OnlineManager::userAskForChangeName(std::string_view name) {
    // The new name is copied for the handler, which puts it into the membership. An empty one
    // would be taken there for a reply that nobody asked for, and ignored.
    return sendDataToOnline(Cmd::renameGuild, {.nickname = name}, std::string(name));
}

// Replies

static void userGetUnionRankListCbk(const cli_guild_get_list_out& reply) {
    UserDataEx::shareInstance()->guildRank = reply.guilds;
    post("GET_UNION_RANK_LIST", reply);
}

static void userGetUnionApplyListCbk(const cli_guild_get_list_out& reply) {
    UserDataEx::shareInstance()->guildApplied = reply.guilds;
    post("GET_UNION_APPLY_LIST", reply);
}

static void userApplyToJoinUnionCbk(const no_body&, const guild_simpl_t& guild) {
    // The entry stays until the guild answers; userUnionApplyDealFinishedNotiCbk then takes it out
    // by its id.
    UserDataEx::shareInstance()->guildApplied.push_back(guild);
    post("SEND_APPLY_REQUEST_OK");
}

static void userCreateUnionWithNameCbk(const cli_guild_create_out& reply, const std::string& name) {
    UserData& user = *UserData::sharedInstance();
    // The founder becomes leader at once, without waiting for the details of the guild. The id
    // comes from the reply and the name from the context.
    setMembership(reply.guild_id, name, GuildPost::leader);
    // Both prices are constants of the client, taken off here as negative additions; no cost is
    // read from the reply. They are booked before the notes, so that listeners see the new
    // balance.
    user.addGold(-guildFoundingGold);
    user.addYXB(-guildFoundingSilver);
    post("SETUSERATTR_NOTE");
    post("CREATE_UNION_OK", reply);
    post("ATTRBITECHANGE_NOTE");
}

// Serves two commands, dismissGuild and quitGuild, so a leader who dissolves his guild and a
// member who walks out end in the same state.
static void quitGuild() {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // Guild id 0 stands for having no guild. The reply brings no time, so the server time known to
    // the client is used; loseMembership takes its time from the event instead.
    setMembership(0, "", GuildPost::justOut, ex.serverTime);
    ex.guildNews.clear(); // he knows
    post("UNION_QUIT_OK");
    post("ATTRBITECHANGE_NOTE"); // its skills count no longer
}

static void userGetUnionDetailInfoWithUnionIdCbk(const cli_guild_get_detail_out& reply) {
    const guild_simpl_t& guild = reply.detail.guild;
    // An id of 0 leaves the membership untouched, so this reply can update a membership but not
    // end one. The details are stored in either case.
    if (guild.guild_id != 0) setMembership(guild.guild_id, guild.name.str(), reply.detail.post);
    UserDataEx::shareInstance()->setGuildDetail(reply.detail);
    post("GET_UNION_DETAIL_OK", reply);
}

static void userSetNewBulletinForOwnUnionCbk(const no_body&, const std::string& text) {
    UserDataEx::shareInstance()->guildNotice = text;
    post("UNION_NOTICE_SET_SUCC");
}

static void userUnionContributeCbk(const cli_guild_contribute_out& reply) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    // The two costs come from the reply, so one handler serves every kind of donation without
    // knowing the kind or its price.
    applyCost(ItemId::silver, reply.silver_cost);
    applyCost(ItemId::gold, reply.gold_cost);
    // The same points are booked three times: 40 points raise what the player can spend, his
    // lifetime sum and the experience of the guild by 40 each. Learning a skill later lowers just
    // the first.
    ex.contribution += reply.points;
    ex.totalContribution += reply.points;
    ex.guild.exp += reply.points;
    ++ex.donationsToday;
    // Adding 65536 raises the upper half by one and leaves the lower sixteen bits alone:
    // 0x00020005 becomes 0x00030005.
    ex.weekTarget[1] += 1 << 16; // its upper half counts the donations
    post("USER_UNION_DONATE_OK", reply);
}

// Whether it has cost anything, only the attributes tell.
static void userGuildImpeachLeaderCbk(const cli_guild_impeach_leader_out& reply) {
    OnlineManager::sharedManager()->getUserAttrToOnline();
    post("GET_UNION_DETAIL_OK_CBK", reply);
}

static void userLearnNewUnionSkillCbk(const cli_guild_learn_skill_out& reply) {
    UserData& user = *UserData::sharedInstance();
    // Skill indexes count from 1 and bits from 0, so index 1 sets bit 0. The index is widened to a
    // signed type before the subtraction, so that 0 would give -1 and not wrap. An id without data
    // sets no bit, but its costs are still booked below.
    if (const GuildSkill_t* skill = GameData::getGuildSkillData(reply.skill_id))
        setBit(user.hero->guildSkillBits, i64(skill->index) - 1);
    applyCost(ItemId::power, reply.power_cost);
    // What is taken off is capped at what is there: with 30 points and a cost of 50, 30 go and 0
    // remain, where a plain subtraction would pass below zero. The lifetime sum is left alone.
    user.ex->contribution -= std::min(user.ex->contribution, reply.contribution_cost);
    post("UNION_SKILL_LEARN_SUCC", reply);
    post("ATTRBITECHANGE_NOTE");
}

// What comes unasked

static void userUnionApplyDealFinishedNotiCbk(const cli_guild_request_result_noti_out& answer) {
    // The application is settled whether it was accepted or refused, so it goes in both cases.
    // Applications to other guilds stay in the list.
    std::erase_if(UserDataEx::shareInstance()->guildApplied,
                  [&](const guild_simpl_t& guild) { return guild.guild_id == answer.guild_id; });
    // Zero means accepted; any other result is treated as a refusal, which changes no membership
    // and only brings the news.
    const bool isLetIn = answer.result == 0;
    if (isLetIn) {
        setMembership(answer.guild_id, answer.name.str(), GuildPost::member);
        post("ATTRBITECHANGE_NOTE");
    }
    addGuildNews(LocalLanguage::formatLocalString(isLetIn ? "union_accept_notice" : "union_refuse_notice",
                                                  fitToShow(answer.name.str())));
    // The news is added before this note and told after it, so a listener that opens the guild's
    // view on this note already finds the news there.
    post("UNOIN_APPLY_NOTIFY", answer);
    tellGuildNews();
}

// Common end of a membership that the server has closed: expelled, left or dismissed. The last
// post records which of them it was, and the time is that of the event. The note carries no answer
// here, unlike after an application or a joining.
static void loseMembership(u8 lastPost, u32 time) {
    setMembership(0, "", lastPost, time);
    post("UNOIN_APPLY_NOTIFY");
    tellGuildNews();
}

static void applyGuildEvent(const cli_guild_event_noti_out& event) {
    UserData& user = *UserData::sharedInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    // Events reach the player about other members too. The target decides whether his own
    // membership changes or, for some kinds, the details of the guild are just fetched anew.
    const bool aboutPlayer = event.target_id == user.userId;

    switch (event.kind) {
    case GuildEvent::joined:
        if (aboutPlayer) {
            setMembership(event.guild_id, event.name.str(), GuildPost::member);
            // The note is given the type that an answered application posts, so listeners handle
            // both ways of joining alike. Only the id and name are filled in; the other fields
            // keep their defaults.
            post("UNOIN_APPLY_NOTIFY",
                 cli_guild_request_result_noti_out{.guild_id = event.guild_id, .name = event.name});
        }
        online.userGetUnionDetailInfoWithUnionId();
        break;
    case GuildEvent::expelled:
        if (aboutPlayer) loseMembership(GuildPost::justOut, event.time);
        break;
    case GuildEvent::left:
        if (aboutPlayer) loseMembership(GuildPost::justLeft, event.time);
        else online.userGetUnionDetailInfoWithUnionId();
        break;
    case GuildEvent::dismissed:
        // There is no test for the target here: a dismissal ends the membership of whoever
        // receives it.
        loseMembership(GuildPost::justDismissed, event.time);
        break;
    case GuildEvent::appointed:
        // The event is taken to mean one post, vice leader. Id and name are passed back unchanged,
        // because setMembership sets all of them together.
        if (aboutPlayer) setMembership(user.guildId, user.guildName, GuildPost::viceLeader);
        break;
    case GuildEvent::demoted:
        if (aboutPlayer) setMembership(user.guildId, user.guildName, GuildPost::member);
        break;
    case GuildEvent::impeached: // the guild takes its new leader's id, and two have another post
        // The post is kept for the moment, although it may be out of date. The details requested
        // next bring the right one, through userGetUnionDetailInfoWithUnionIdCbk.
        setMembership(event.guild_id, user.guildName, user.guildPost);
        online.userGetUnionDetailInfoWithUnionId();
        break;
    }
}

static std::string describe(const cli_guild_event_noti_out& event) {
    using LocalLanguage::formatLocalString;
    // The kind picks the text: kind 3 looks up txt_union_chat3. A new kind of event therefore
    // needs a text with its number, and its placeholders must fit the arguments chosen below.
    const std::string key = formatText("txt_union_chat%d", event.kind);
    // This text takes two names, first the one who appoints and then the one appointed; swapping
    // them would reverse the sentence.
    if (event.kind == GuildEvent::appointed)
        return formatLocalString(key, fitToShow(event.actor_nick), fitToShow(event.target_nick));
    if (event.kind == GuildEvent::impeached)
        return formatLocalString(key, fitToShow(event.name), event.days_away);
    return formatLocalString(key, fitToShow(event.target_nick));
}

static void userUnionOtherNotiCbk(const cli_guild_event_noti_out& event) {
    // The event must be applied before the line is filed: the test of guildId below is about the
    // membership after the event. Someone just expelled has id 0 by then and gets the line in the
    // world channel, while someone just let in gets it in the guild's.
    applyGuildEvent(event);
    const UserData& user = *UserData::sharedInstance();
    // The line is built like a chat message, with the system as its speaker. Some fields carry
    // other things than their names say: the level holds the days away, and the nick is the
    // player's own, whoever the event is about.
    const messageBody news = {
        .UserID = event.target_id,
        .Time = event.time,
        .Nick = user.nickname,
        .Level = event.days_away,
        .UnitID = systemSpeaker,
        .ChannelID = guildChannel,
        .TargetID = event.guild_id,
        .IsJson = true,
        .Msg = CommonUtility::getJsonMessage(describe(event), {Colors::green, Colors::green})};
    if (user.guildId != 0) addGuildLine(news);
    else addWorldLine(news); // the guild's tab is closed to him, and its next lines are another guild's
    post("UNOIN_EVENT_NOTIFY", event);
    post("ATTRBITECHANGE_NOTE");
}

static void userAskForChangeNameCbk(const no_body&, const std::string& name) {
    if (name.empty()) return; // nobody has asked
    const UserData& user = *UserData::sharedInstance();
    // Only the name is new; id and post are passed back as they were.
    setMembership(user.guildId, name, user.guildPost);
    post("CHANGE_NAME_SUCCESS");
    OnlineManager::sharedManager()->userGetPackageToOnline(); // it has cost a card
}

// Contexts must match their handlers here too: a string for createGuild, setGuildBulletin and
// renameGuild, a guild_simpl_t for applyToGuild. The last two routes answer no request; the server
// sends them by itself, so their handlers get everything from the message.
static const Replies guildReplies = {
    handled(Cmd::getGuildRanking, userGetUnionRankListCbk, checked),
    handled(Cmd::getOpenGuilds, userGetUnionApplyListCbk, checked),
    posted(Cmd::searchGuild, "GET_SEARCH_UNION_LIST", checked),
    handled(Cmd::createGuild, userCreateUnionWithNameCbk, checked),
    handled(Cmd::applyToGuild, userApplyToJoinUnionCbk),
    posted(Cmd::getGuildApplicants, "GET_APPLY_REQUEST_OK", checked),
    signalled(Cmd::answerGuildApplicant, "UNION_DEAL_REQUEST_OK"),
    signalled(Cmd::assignGuildPost, "UNION_GUILD_ASSIGN_POSITION_OK"),
    signalled(Cmd::expelFromGuild, "UNION_GUILD_EXPEL_MEMBER_OK"),
    handled(Cmd::dismissGuild, quitGuild),
    handled(Cmd::quitGuild, quitGuild),
    handled(Cmd::setGuildBulletin, userSetNewBulletinForOwnUnionCbk),
    handled(Cmd::getGuild, userGetUnionDetailInfoWithUnionIdCbk, checked),
    posted(Cmd::getGuildMembers, "GET_GUILD_GET_MEMBER_LIST_NOTE"),
    posted(Cmd::getGuildLog, "GET_UNION_MSG_LOG", checked),
    handled(Cmd::donateToGuild, userUnionContributeCbk, checked),
    handled(Cmd::learnGuildSkill, userLearnNewUnionSkillCbk, checked),
    handled(Cmd::impeachGuildLeader, userGuildImpeachLeaderCbk, checked),
    handled(Cmd::renameGuild, userAskForChangeNameCbk),

    handled(Cmd::guildAnswered, userUnionApplyDealFinishedNotiCbk, checked),
    handled(Cmd::guildEvent, userUnionOtherNotiCbk, checked),
};
