// The arena and the rankings.

#include "Network/Messages/Arena.h"
#include "BattleScene/ResultPopups.h"
#include "Community/Arena/FriendChallenge.h"
#include "Network/Messages/Friend.h"
#include "Rules/ArenaRules.h"
#include "UserData.h"
#include "tools/gallery/SampleStage.h"

// Shows the arena, its rankings and the friend challenge, largely from one invented ladder.
// sampleLadder builds it at the length a caller asks for, and the samples put it in a reply whole
// or copy its fields into rankings, friends or messages, so the same heroes recur. Replies are
// registered before openArenaPanel creates the panel that uses them. arenaSampleNow is a fixed
// server time, from which the ages of greetings and messages are counted back.
static constexpr u32 arenaSampleNow = 1'800'000'000;

// The sample player stands sixth.
template <std::size_t count> static std::array<user_arena_rank_info_t, count> sampleLadder() {
    constexpr const char* names[] = {"Cloud Sage",
                                     "Mad Monk Ji",
                                     "Lady Frost",
                                     "Dragon Jin",
                                     "Old Pine",
                                     "Lin Yun",
                                     "Moon Chang",
                                     "Silver Luo"};
    // The braces initialise the whole array, so places past the eight names hold default entries:
    // a ladder of 20 ends in twelve of them. The player is at index 5 and so is missing from
    // ladders of 3 or 4.
    std::array<user_arena_rank_info_t, count> ladder{};
    // For the player, i = 5 gives rank 6, level 61 - 25 = 36 and 128,400 - 71,750 = 56,650 points.
    // The steps suit eight names: at i = 9 the points would fall below zero, which an unsigned
    // value can't hold.
    for (u32 i = 0; i < std::min(count, std::size(names)); ++i)
        ladder[i] = {.rank = i + 1,
                     .user_id = i == 5 ? UserData::sharedInstance()->userId : 500 + i,
                     .head_icon = i == 5 ? 2 : 3 - i % 3,
                     .nick = i == 5 ? UserData::sharedInstance()->nickname : said(names[i]),
                     .level = 61 - 5 * i,
                     .fight_point = 128'400 - 14'350 * i,
                     .lucky = i == 3,
                     .trend = u16(i % 3)};
    return ladder;
}

static Node* openArenaPanel(SampleStage& stage, const char* name) {
    return stage.show(CCBDefine::createCCBNode(name));
}

SAMPLE(CCBSportsLayer) {
    stage.answer(Cmd::getArena, {.prestige = 310, .rank_prize = 1, .opponents = sampleLadder<6>()});
    openArenaPanel(stage, "CCBSportsLayer");
}

SAMPLE(CCBArenaRankLayer) {
    stage.answer(Cmd::getArenaTop, {.page = 1, .players = sampleLadder<20>()});
    openArenaPanel(stage, "CCBArenaRankLayer");
}

SAMPLE(CCBArenaReportLayer) {
    // Fields left out keep their defaults, so the first report has no days_ago and just the first
    // and third are marked won. The last nick is plain text that happens to contain a format mark.
    stage.answer(Cmd::getArenaReports,
                 {{{.side = 1, .nick = said("Old Pine"), .won = 1, .rank = 6},
                   {.side = 2, .nick = said("Moon Chang"), .days_ago = 1, .rank = 7},
                   {.side = 2, .nick = "The Sixteenth Son of the Old Man", .days_ago = 2, .won = 1},
                   {.side = 3, .nick = "The Sixteenth Son of the Old Man", .days_ago = 3, .rank = 38},
                   {.side = 0, .nick = "$%s$", .days_ago = 9}}});
    openArenaPanel(stage, "CCBArenaReportLayer");
}

SAMPLE(CCBArenaReward) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.arenaPrize4State = -1;
    ex.arenaPrize2State = 1;
    // Sets the lowest nine bits, 0 to 8.
    ex.arenaRankRewardReached = 0x1FF;
    openArenaPanel(stage, "CCBArenaReward");
}

SAMPLE(CCBWorShipLayer) {
    stage.answer(Cmd::getWorshipInfo, {.worship_flags = 2, .players = sampleLadder<3>()});
    openArenaPanel(stage, "CCBWorShipLayer");
}

SAMPLE(CCBRankLayer) {
    cli_user_rank_info_out ranking = {.rank_kind = RankKind::fightPoints};
    // The casts are needed because a braced list refuses to narrow a u32 to a u16 by itself.
    for (const auto& hero : sampleLadder<8>())
        ranking.ranks.push_back(
            {hero.rank, hero.user_id, u16(hero.head_icon), u16(hero.level), hero.nick, 0, hero.fight_point});
    stage.answer(Cmd::getRanking, ranking);
    openArenaPanel(stage, "CCBRankLayer");
}

SAMPLE(RankingOfFriends) {
    UserDataEx::shareInstance()->serverTime = arenaSampleNow;
    // 501 is the second hero of the ladder, whose ids are 500 + i, so that friend appears in the
    // list posted below.
    stage.answer(Cmd::getEnergySent, {{501}});
    openArenaPanel(stage, "CCBRankLayer");
    // Lets the opened panel run for a tenth of a second before the friend list is posted to it.
    stage.step(0.1);

    cli_user_get_friend_list_out list;
    // Four entries stop short of the player's place, so the list holds other people alone. Their
    // greetings lie 3000, 6000, 9000 and 12,000 seconds back.
    for (const auto& hero : sampleLadder<4>())
        list.friends.push_back({.relation = 1,
                                .user_id = hero.user_id,
                                .unit_id = u16(hero.head_icon),
                                .nick = hero.nick,
                                .level = hero.level,
                                .fight_points = hero.fight_point,
                                .greeted_time = arenaSampleNow - 3000 * hero.rank});
    post("GET_FRIEND_LIST_NOTE", list);
}

SAMPLE(CCBRankNoticeLayer) {
    UserDataEx::shareInstance()->serverTime = arenaSampleNow;
    cli_get_friend_msg_list_out list = {.collected_today = 3};
    // The first field counts from 0 while rank counts from 1. The ages grow by 70,000 seconds a
    // rank, from about 19 hours to more than three days.
    for (const auto& hero : sampleLadder<4>())
        list.messages.push_back({u8(hero.rank - 1),
                                 2,
                                 hero.user_id,
                                 arenaSampleNow - 70'000 * hero.rank,
                                 u8(hero.head_icon),
                                 hero.nick});
    stage.answer(Cmd::getFriendMessages, list);
    openArenaPanel(stage, "CCBRankNoticeLayer");
}

SAMPLE(CCBQQFriendChallengeFrame) {
    // The popup's own open places it in the scene, so stage.show is not called here.
    CCBQQFriendChallengeFrame::open(stage.scene, {.role = 1, .name = said("Lady Frost")});
}

static void showChallengeResult(SampleStage& stage, const char* name, u32 power) {
    // The panel is created first and then given its reward, of which the two results vary just the
    // second value: 300 for a win, 50 for a defeat.
    dynamic_cast<FriendChallengePopup&>(*openArenaPanel(stage, name)).setReward({3, power});
}

SAMPLE(CCBQQFriendChallengeWinFrame) { showChallengeResult(stage, "CCBQQFriendChallengeWinFrame", 300); }
SAMPLE(CCBQQFriendChallengeFailedFrame) { showChallengeResult(stage, "CCBQQFriendChallengeFailedFrame", 50); }
