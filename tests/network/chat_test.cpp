/*
 * Feeds chat lines to the client as if the server had sent them and checks where each one ends up.
 * A line goes in through arrives(), and the tests then read the histories in user, the counters
 * and flags in ex, and the notes that heard has collected. Histories, counters and recorder last
 * for a whole test, so a test that looks at one step alone empties them first. What the notice bar
 * would do is played by hooks, which have to be set before the line arrives.
 */
#include "Network/ChatLines.h"
#include "Network/Messages/Team.h"
#include "Network/Messages/Town.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "Utility/CommonUtility.h"
#include "tests/network/ConnectedPlayer.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

class Chat : public ConnectedPlayer {
protected:
    // Puts the encoded number in front of the text, the form in which some kinds carry a number.
    // The string is built from iterators because the number's bytes may be zero, and a
    // construction from a plain char pointer would stop at the first of them.
    static std::string numbered(u32 number, std::string_view text) {
        const std::vector<u8> bytes = encoded(number);
        return std::string(bytes.begin(), bytes.end()).append(text);
    }

    std::vector<std::string> worldTexts() const {
        std::vector<std::string> texts;
        for (const auto& [slot, line] : user.globalMessages) texts.push_back(line.Msg);
        return texts;
    }

    // take() hands over the notes that came since the last take(), in their order, and leaves none
    // behind. The cases below that expect no notes rely on this.
    const Ref<Heard> heard = Heard::of({"GLOBAL_MESSAGE_UPDATE",
                                        "FRIEND_MESSAGE_UPDATE",
                                        "UNION_MESSAGE_UPDATE",
                                        "MESSAGE_NUMBER_UPDATE",
                                        "FRIEND_REQUEST_NOTE",
                                        "REFRESH_FRIEND_LIST_NOTE",
                                        "HAS_DAILY_NOTE"});
};

TEST_F(Chat, EachKindOfLineFindsItsHistoryAndItsListeners) {
    struct Case {
        cli_user_chat_out line;
        std::array<std::size_t, 3> added; // world, friends, guild
        std::vector<std::string> notes;
    };
    // An empty added stands for three zeros. A guild line counts only when its target is the
    // player's own guild, so guild + 1 leaves no trace, and a friend line sent by me raises no
    // MESSAGE_NUMBER_UPDATE.
    const Case cases[] = {
        {{.sender_id = other, .kind = 1}, {1, 0, 0}, {"GLOBAL_MESSAGE_UPDATE"}},
        {{.sender_id = other, .kind = 603}, {1, 0, 0}, {"GLOBAL_MESSAGE_UPDATE"}},
        {{.sender_id = other, .kind = 2}, {0, 1, 0}, {"MESSAGE_NUMBER_UPDATE", "FRIEND_MESSAGE_UPDATE"}},
        {{.sender_id = me, .kind = 2}, {0, 1, 0}, {"FRIEND_MESSAGE_UPDATE"}},
        {{.kind = 3, .target_id = guild}, {0, 0, 1}, {"MESSAGE_NUMBER_UPDATE", "UNION_MESSAGE_UPDATE"}},
        {{.kind = 3, .target_id = guild + 1}, {}, {}},
        {{.kind = 21}, {}, {"FRIEND_REQUEST_NOTE", "REFRESH_FRIEND_LIST_NOTE"}},
        {{.kind = 22}, {}, {"REFRESH_FRIEND_LIST_NOTE"}},
        {{.kind = 23}, {}, {"REFRESH_FRIEND_LIST_NOTE"}},
        {{.kind = 604}, {}, {}}, // the notice bar makes nothing of it
    };
    user.guildId = guild;
    for (const auto& [line, added, notes] : cases) {
        SCOPED_TRACE(line.kind);
        // Emptied for each case, so that the sizes below are what this one line has added.
        user.globalMessages = user.friendMessages = user.unionMessages = {};
        arrives(Cmd::chat, line);
        EXPECT_EQ(
            (std::array{user.globalMessages.size(), user.friendMessages.size(), user.unionMessages.size()}),
            added);
        EXPECT_EQ(heard->take(), notes);
    }
    // These counters are not reset between the cases, so they sum up the whole table. Of the two
    // friend lines only the one from other counts as unread, which gives 1 and not 2, and of kinds
    // 21 to 23 just one is a new request.
    EXPECT_THAT(user.friendMessageCounts, ElementsAre(testing::Pair(other, 1)));
    EXPECT_EQ(ex.unreadFriendMessages, 1);
    EXPECT_EQ(ex.friendRequests, 1);
}

TEST_F(Chat, ALineEndsAtItsZeroOrItsLimitAndIsThereAfterTheNextLogin) {
    // Of the 300 characters 255 are sent, behind 12 bytes of other fields.
    online.userChatToOnline(friendChannel, other, std::string(300, 'x'));
    EXPECT_THAT(server.receive(Cmd::chat).body, SizeIs(12 + 255));

    // The length 10 is given because the literal has a zero inside: five letters, the zero and
    // "rest". Without it the string would end at "Hello" and the cut would not be tested.
    arrives(Cmd::chat, {other, "Lin", 12, 3, 1000, 4, friendChannel, me, std::string("Hello\0rest", 10)});
    // With the memory emptied, the line found below can only come from what was stored.
    user.friendMessages.clear();
    loadChatLines();
    EXPECT_EQ(user.friendMessages.at(0),
              (messageBody{other, 1000, "Lin", 12, 3, 4, friendChannel, me, false, "Hello"}));
}

TEST_F(Chat, TheWelcomeRepeatsUntilAnotherReplacesIt) {
    const auto minutesPass = [](int minutes) {
        for (int second = 0; second < minutes * 60; ++second) Director::frame(1);
    };
    // The number is the interval in minutes. "one" is shown at once and again at minute 5, so one
    // line stands there after 4 minutes and two after 8.
    arrives(Cmd::chat, {.unit_id = 2, .kind = 608, .text = numbered(5, "one")});
    EXPECT_EQ(user.globalMessages.at(0).UnitID, systemSpeaker);
    minutesPass(4);
    EXPECT_THAT(worldTexts(), ElementsAre("one"));
    // Changed between the two showings, to tell whether the repeat takes the time of its own
    // showing or keeps the first one.
    ex.serverTime = 9000;
    minutesPass(4);
    EXPECT_THAT(worldTexts(), ElementsAre("one", "one"));
    EXPECT_EQ(user.globalMessages.at(1).Time, 9000u) << "among what is said now";

    // Arrives at minute 8. "one" would have been due again at minute 10, but by minute 12 only
    // "two" has been added.
    arrives(Cmd::chat, {.kind = 608, .text = numbered(5, "two")});
    minutesPass(4);
    EXPECT_THAT(worldTexts(), ElementsAre("one", "one", "two"));

    // An interval of 0 shows nothing and still ends the old welcome: "two" would have come again
    // within these 6 minutes.
    arrives(Cmd::chat, {.kind = 608, .text = numbered(0, "never")});
    minutesPass(6);
    EXPECT_THAT(worldTexts(), SizeIs(3));
}

TEST_F(Chat, AForcedNoticeIsWhatFollowsItsNumber) {
    const auto notices = Payloads<std::string>::of("GLOBAL_MESSAGE_SYSTEM");
    arrives(Cmd::chat, {.kind = 619, .text = numbered(1, "Closing at 100%s")});
    // Two bytes are too few for the number, so the notice comes out empty instead of being read
    // past its end.
    arrives(Cmd::chat, {.kind = 619, .text = "ab"});
    EXPECT_THAT(notices->values, ElementsAre("Closing at 100%s", ""));
    EXPECT_THAT(user.globalMessages, IsEmpty());
}

TEST_F(Chat, NoticesAreWordedByTheNoticeBar) {
    std::vector<u32> pushed;
    NoticeText notice = {.text = "plain"};
    hooks.pushNotice = [&](const cli_user_chat_out& line) { pushed.push_back(line.kind); };
    // notice is captured by reference, so assigning to it further down changes the wording of
    // later lines.
    hooks.makeNoticeText = [&](const cli_user_chat_out&) { return notice; };

    arrives(Cmd::chat, {.kind = 22});
    arrives(Cmd::chat, {.kind = 690});
    arrives(Cmd::chat, {.unit_id = 2, .kind = 600});
    // Kind 22 concerns the friend list and never reaches the bar. Kind 690 does, yet adds no world
    // line, since slot 0 belongs to kind 600.
    EXPECT_THAT(pushed, ElementsAre(690, 600));
    EXPECT_EQ(user.globalMessages.at(0), (messageBody{.UnitID = 2, .ChannelID = 600, .Msg = "plain"}));

    heard->take();
    // A recognised text is stored as JSON together with its colours. It also raises the activity
    // flag, and the sender's unit_id is not kept.
    notice = {.text = "$Dice$ now", .colours = {Colors::red}, .recognised = true};
    arrives(Cmd::chat, {.unit_id = 2, .kind = 604});
    const std::string json = CommonUtility::getJsonMessage(notice.text, notice.colours);
    EXPECT_EQ(user.globalMessages.at(1), (messageBody{.ChannelID = 604, .IsJson = true, .Msg = json}));
    EXPECT_EQ(ex.activityFlag, 1);
    EXPECT_THAT(heard->take(), ElementsAre("GLOBAL_MESSAGE_UPDATE", "HAS_DAILY_NOTE"));
}

TEST_F(Chat, TheLimitedShopIsFetchedWhenItOpensAndCloses) {
    hooks.makeNoticeText = [](const cli_user_chat_out&) { return NoticeText{.text = "shop"}; };
    const auto open = Payloads<bool>::of("LIMIT_SHOP_STATE_UPDATE");
    // Each state adds its line, but only two of the three change the shop: one opens it, one
    // closes it, and each of these sends a 650.
    for (const u32 state : {2, 3, 4}) arrives(Cmd::chat, {.kind = 615, .text = numbered(state, "")});

    EXPECT_THAT(user.globalMessages, SizeIs(3));
    EXPECT_THAT(open->values, ElementsAre(true, false));
    EXPECT_THAT(sentCommands(), ElementsAre(650, 650));
}

TEST_F(Chat, ATeamsCallBecomesAnInvitationEvenToAnUnknownMission) {
    const u16 mission = GameData::getBossMissionIDVec().at(0);
    user.ex->serverTime = 1000;
    arrives(Cmd::teamRecruits, {.team_id = 7, .mission_id = mission, .nick = "Lin"});
    // No mission has this id, so the line has to be made without a mission name and still show who
    // calls.
    arrives(Cmd::teamRecruits, {.team_id = 8, .mission_id = 65535, .nick = "Bo"});

    const messageBody& line = user.globalMessages.at(0);
    EXPECT_EQ(line.UnitID, teamInvitation);
    EXPECT_EQ(line.Time, 1000) << "as the lines among which it is sorted";
    EXPECT_EQ(line.TargetID, 7);
    EXPECT_EQ(line.Level, mission);
    EXPECT_THAT(worldTexts(),
                ElementsAre(AllOf(HasSubstr("$Lin$"), HasSubstr(GameData::getBattleMission(mission)->name)),
                            HasSubstr("$Bo$")));
}
