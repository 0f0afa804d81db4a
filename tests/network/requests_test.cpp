/*
 * Sends requests through the client's network code to a scripted server and checks what the player
 * would get to see. A request leaves through online, the server answers or keeps silent, and
 * deliver or the passing of stage time lets the client react. The outcome shows in shared records
 * such as probed, tips, boxes, refused and waitingShown. Contexts stay on the client's side, so a
 * reply finds its own by the order in which requests were sent. The last tests post to the message
 * handler and watch what one frame takes.
 */
#include "Network/CommandInfo.h"
#include "Network/DealErrorCode.h"
#include "Network/MessageHandler.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Session.h"
#include "Network/Messages/Town.h"
#include "Network/Replies.h"
#include "ResourcesManager/AwardTaskConfig.h"
#include "ResourcesManager/GameData.h"
#include "Utility/LocalLanguage.h"
#include "tests/network/BareConnection.h"

#include <thread>

using enum ConnectStatus;
using LocalLanguage::getLocalString;
using testing::ElementsAre;
using testing::IsEmpty;

// A command of these tests' own, whose handlers tell what they were given.
static constexpr Command<cli_user_hide_player_in, cli_user_keep_alive_out> probe{2000};
static std::vector<std::string> probed;

// The context stands right before the number: "a" with a server_time of 1 gives "a1", and a reply
// without a request gives the bare number.
static void probeCbk(const cli_user_keep_alive_out& reply, const std::string& context) {
    probed.push_back(context + std::to_string(reply.server_time));
}

static const Replies replies = {
    handled(probe, probeCbk, checked).onError([] { probed.push_back("error"); }),
};

class Requests : public BareConnection {
protected:
    // The id needs more than sixteen bits, so that a test can tell the whole id from its low half.
    // It is set before connect, so the connection is made under it.
    Requests() {
        user.userId = 0x12345;
        connect();
    }

    void ask(const std::string& context) { online.sendDataToOnline(probe, {.hidden = 1}, context); }

    // The code travels in the header and the text is the bare body without a terminator, so no
    // text means an empty body. Delivering here also hands over whatever the server had sent
    // before.
    void refuse(u16 command, u32 code, const std::string& text = {}) {
        server.send(command, std::vector<u8>(text.begin(), text.end()), code);
        deliver();
    }
};

TEST_F(Requests, CarryTheUserAndTheCheckWord) {
    ask("");
    const auto [head, body] = server.receive();
    // The length 22 takes in the four body bytes as well as the header. The header holds the whole
    // id, but the check word starts from its low sixteen bits: 0x12345 becomes 0x2345.
    EXPECT_EQ(head, (cli_proto_head_t{22, probe, 0x12345, calc_sum(0x2345, body), 0}));
    EXPECT_THAT(body, ElementsAre(1, 0, 0, 0));
}

TEST_F(Requests, EachReplyGetsTheContextOfItsOwnRequest) {
    ask("a");
    ask("b");
    ask("c");
    server.reply(probe, {1});
    // Uses up the context "b" without reaching a handler, since a refusal with a text is just
    // shown. If the context were left behind, the next reply would give "b3" and not "c3".
    refuse(probe, 10008, "no");
    EXPECT_TRUE(waitingShown);

    server.reply(probe, {3});
    server.reply(probe, {4}); // unasked
    deliver();
    EXPECT_THAT(probed, ElementsAre("a1", "c3", "4"));
    EXPECT_FALSE(waitingShown);
}

TEST_F(Requests, ACheckedReplyMayBeShortButNotLong) {
    server.send(probe, std::vector<u8>{5, 0, 0, 0, 0});
    server.send(probe, std::vector<u8>{5, 0});
    server.send(probe);
    deliver();
    // The first two bodies both start with 5, so a "5" would appear here if either were cut or
    // padded and then taken. The single "0" is a reply whose fields are zero.
    EXPECT_THAT(probed, ElementsAre("0"));
    EXPECT_EQ(log.count(getLocalString("word_length_over")), 2);
}

TEST_F(Requests, WalkingAndKeepingAliveAreNotWaitedFor) {
    online.sendDataToOnline(Cmd::townAction, {});
    online.heartbeat();
    online.userBindOpenId("a", "b");
    EXPECT_FALSE(waitingShown);
    Stage::seconds(20);
    EXPECT_EQ(status(), connected);
}

TEST_F(Requests, OnlyWhatThePlayerHasAskedForShowsTheMark) {
    const auto poll = [this] {
        const Unasked request;
        online.userGetFeedback();
    };
    poll();
    EXPECT_FALSE(waitingShown);
    ask("a");
    poll();
    server.send(Cmd::getFeedback);
    // Answers the second poll with a code after which the client sends it again, so that poll is
    // still open further down.
    server.send(Cmd::getFeedback, {}, DealErrorCode::busy);
    deliver();
    EXPECT_TRUE(waitingShown);
    server.send(probe);
    deliver();
    EXPECT_FALSE(waitingShown) << "though the poll will be sent again";

    // While a battle runs, even the player's own request shows no mark. Once the battle is over or
    // its result is being sent, the mark comes back.
    const struct {
        BattleStatus battle;
        bool waits;
    } cases[] = {{{}, false}, {{.isOver = true}, true}, {{.sendingResult = true}, true}};
    for (const auto& one : cases) {
        hooks.battle = [&] { return one.battle; };
        ask("");
        EXPECT_EQ(waitingShown, one.waits) << &one - cases;
        server.send(probe);
        deliver();
        EXPECT_FALSE(waitingShown);
    }
}

TEST_F(Requests, ANoticeIsAnsweredAtOnceButNotWithoutEnd) {
    // Counts the keepAlive commands that came back. The feedback request goes out last and serves
    // as an end mark: the loop stops on it and takes it off the queue, so the next call starts
    // with nothing left over.
    const auto answersTo = [this](int notices) {
        for (int notice = 0; notice < notices; ++notice) server.reply(Cmd::systemMessages, {});
        deliver();
        online.userGetFeedback();
        int answers = 0;
        while (server.receive().head.cmd == Cmd::keepAlive) ++answers;
        return answers;
    };
    EXPECT_EQ(answersTo(1), 1);
    EXPECT_LT(answersTo(40), 10);
    online.heartbeat();
    // One is the heartbeat itself and one the answer to the notice, so the heartbeat has lifted
    // the limit that the forty notices ran into.
    EXPECT_EQ(answersTo(1), 2);
}

TEST_F(Requests, OneWithoutAnAnswerBringsTheDialogWhoseOkConnectsAgain) {
    ask("a");
    Stage::seconds(5);
    online.userGetFeedback();
    // The probe is now 14.9 seconds old and will be 15.05 after the next step, which catches the
    // limit between the two. The feedback request is five seconds younger, yet it fails along with
    // the connection.
    Stage::seconds(9.9);
    EXPECT_EQ(status(), connected);
    Stage::seconds(0.15);
    EXPECT_EQ(status(), lost);
    EXPECT_THAT(refused->refusals, ElementsAre(Refusal{probe, -1}, Refusal{Cmd::getFeedback, -1}));
    EXPECT_THAT(boxes, IsEmpty());

    Stage::seconds(0.1);
    ASSERT_EQ(boxes.size(), 1);
    EXPECT_EQ(boxes[0].text, getLocalString("not_far_away"));
    EXPECT_FALSE(waitingShown);
    EXPECT_TRUE(server.wasHungUp());

    boxes[0].onOk();
    EXPECT_TRUE(waitingShown);
    accept();
}

TEST_F(Requests, TheDialogsFitWhereThePlayerIs) {
    // An empty battle means that none is under way, which is not the same as a default
    // BattleStatus. An arena fight offers no reconnect, except while its result is being sent.
    const struct {
        bool kick, inLoginUI;
        std::optional<BattleStatus> battle;
        const char* text; // null: no box
        bool offersReconnect;
    } cases[] = {
        {false, true, {}, nullptr, false},
        {false, false, BattleStatus{}, "not_far_away", true},
        {false, false, BattleStatus{.isArena = true}, "server_disconnect", false},
        {false, false, BattleStatus{.isArena = true, .sendingResult = true}, "not_far_away", true},
        {true, true, {}, nullptr, false},
        {true, false, {}, "is_reconnect", true},
        {true, false, BattleStatus{}, "other_device", false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        boxes.clear();
        online.setInLoginUI(one.inLoginUI);
        hooks.battle = [&] { return one.battle; };
        // Raised twice, so a dialog that piled up on repeated reports would show as a second box.
        for (int again = 0; again < 2; ++again)
            one.kick ? online.kickUserOfflineCbk() : online.showOnlineTimeOutUI();

        ASSERT_EQ(boxes.size(), one.text ? 1 : 0);
        if (!one.text) continue;
        EXPECT_EQ(boxes[0].text, getLocalString(one.text));
        EXPECT_EQ(boxes[0].kind == MessageBox::okAndCancel, one.offersReconnect);

        bool left = false;
        hooks.enterLoginLayer = [&] { left = true; };
        // Where a reconnect is on offer, OK means to reconnect and Cancel leads to the login;
        // elsewhere OK leads there.
        one.offersReconnect ? boxes[0].onCancel() : boxes[0].onOk();
        EXPECT_TRUE(left);
    }
}

TEST_F(Requests, AKickedPlayerStaysOutUntilHeAsks) {
    online.showOnlineTimeOutUI();
    ask("a");
    server.receive(probe);
    server.send(Cmd::kicked);
    server.hangUp();
    waitFor(kicked);
    EXPECT_THAT(refused->refusals, ElementsAre(Refusal{probe, -1}));
    ASSERT_EQ(boxes.size(), 1);
    EXPECT_EQ(boxes[0].tag, MessageBox::kicked);

    EXPECT_EQ(online.userGetFeedback(), -1);
    // Returns 0, unlike the request before it, but twenty seconds later the status is still
    // kicked. Connecting is left to the OK of the box.
    EXPECT_EQ(online.userLoginToOnline(1, 7, 0, ""), 0);
    Stage::seconds(20);
    EXPECT_EQ(status(), kicked);
    EXPECT_FALSE(waitingShown);

    boxes[0].onOk();
    accept();
}

TEST_F(Requests, AnErrorIsShownAndReachesTheHandlerOnlyWithoutAText) {
    const Ref<Heard> heard = Heard::of({"USER_GET_FEEDBACK_NOTE", "GET_QQFRIEND_REFRESE_FIGHTINFO_NOTE"});
    // The explicit length 13 keeps the zero and the "rest" behind it, where a plain literal would
    // end at the zero. The tip must stop there by itself.
    refuse(probe, 10008, std::string("Sold out\0rest", 13));
    EXPECT_THAT(probed, IsEmpty());
    refuse(probe, 10008);
    EXPECT_THAT(probed, ElementsAre("error"));
    refuse(Cmd::getFeedback, 1243);

    EXPECT_THAT(heard->take(), ElementsAre("GET_QQFRIEND_REFRESE_FIGHTINFO_NOTE"));
    EXPECT_THAT(
        tips,
        ElementsAre("Sold out", getLocalString("money_not_enough"), getLocalString("have_battle_friend")));
    EXPECT_THAT(refused->refusals,
                ElementsAre(Refusal{probe, 10008}, Refusal{probe, 10008}, Refusal{Cmd::getFeedback, 1243}));
}

TEST_F(Requests, OnlyADeedThatSucceedsCountsForAWantedTask) {
    ASSERT_TRUE(GameData::loadAllConf());
    constexpr int shakeTheTree = 12;
    u16 id = 0;
    for (u16 candidate = 1; candidate < AwardTaskConfig::maxId; ++candidate)
        if (const auto* task = GameData::getAwardTaskConfig(candidate);
            task && task->finishType == shakeTheTree)
            id = candidate;
    // A reference to the stored entry, so the progress read below is what the reply's handling has
    // written.
    const award_task_info_t& task =
        user.ex->wantedTasks[id] = {.task_id = id, .goal = 5, .state = wantedAccepted};

    refuse(Cmd::shakeMoneyTree, 10013);
    EXPECT_EQ(task.progress, 0);
    server.send(Cmd::shakeMoneyTree);
    deliver();
    EXPECT_EQ(task.progress, 1);
}

TEST_F(Requests, AnEndedSessionLeadsBackToTheLoginUnlessThatIsShown) {
    int returns = 0;
    hooks.enterLoginLayer = [&] { ++returns; };
    refuse(Cmd::getFeedback, 10003);
    EXPECT_THAT(tips, IsEmpty());

    online.setInLoginUI(true);
    refuse(Cmd::login, 10003);
    EXPECT_THAT(tips, ElementsAre(getLocalString("system_error")));
    EXPECT_EQ(returns, 1);
}

TEST_F(Requests, EveryErrorCodeSaysSomething) {
    std::vector<std::string> prompts;
    hooks.showUpdate = [&](int) { prompts.push_back("update"); };
    hooks.goExit = [&](const std::string& text) { prompts.push_back(text); };
    DealErrorCode::dealErrorFunc(10088, "ignored");
    DealErrorCode::dealErrorFunc(10106, "ignored");
    EXPECT_THAT(prompts, ElementsAre("update", getLocalString("client_lower")));
    EXPECT_THAT(tips, IsEmpty());

    for (int code = 0; code < 10200; ++code) {
        DealErrorCode::dealErrorFunc(code);
        ASSERT_NE(tips.back(), "") << code;
    }
}

#ifdef __SANITIZE_ADDRESS__
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*)(const volatile void*, std::size_t),
                                                         void (*)(const volatile void*));

TEST(SteadyRequests, AllocateNothing) {
    BareServer server;
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.port());
    server.accept();
    while (!NetworkManager::shareNetworkManager()->isOnlineConnected()) std::this_thread::yield();
    Stage::seconds(0.1); // the login has its turn first

    // Thread-local, so that other threads' allocations stay out of the count, and static, so that
    // a lambda without captures can reach it. The hooks are plain function pointers, which rules
    // captures out.
    static thread_local int allocations = 0;
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, std::size_t) { ++allocations; },
                                              [](const volatile void*) {});
    const auto sendSome = [] {
        OnlineManager::sharedManager()->sendDataToOnline(Cmd::townAction, {.action = 5, .x = 1, .y = 2});
        OnlineManager::sharedManager()->sendDataToOnline(probe, {.hidden = 1}, 7);
    };
    // The first round has to allocate something. That proves the hooks are counting, without which
    // the equal numbers below would mean nothing.
    sendSome();
    ASSERT_GT(allocations, 0);
    CMDProcessor::sharedInstance()->recieveAllCommandSUCCCosKickoffOrBackToLogin();

    const int before = allocations;
    sendSome();
    EXPECT_EQ(allocations, before);
}
#endif

using MessageHandlerThreads = BareConnection;

TEST_F(MessageHandlerThreads, TakesOneOfEachKindAFrame) {
    MessageHandler* const handler = MessageHandler::shareMessageHandler();
    std::jthread([&] {
        handler->postToast("one");
        handler->postToast("two");
        handler->postFunc([&] { tips.push_back("call"); });
        handler->postMsgBox({.text = "box"});
    }).join();

    Stage::frames(1);
    // The function was posted after both toasts but runs in the first frame, because the kinds do
    // not wait for each other. The second toast has to wait for the next frame.
    EXPECT_THAT(tips, ElementsAre("call", "one"));
    EXPECT_EQ(boxes.size(), 1);
    Stage::frames(1);
    EXPECT_THAT(tips, ElementsAre("call", "one", "two"));
}

TEST_F(MessageHandlerThreads, DropsBoxesUntilTheShownOneIsAnsweredOrGone) {
    Ref<Object> onOverlay;
    hooks.showBox = [&](const MessageBox& box) -> Object* {
        tips.push_back(box.text);
        return onOverlay = &*Heard::of({});
    };
    const auto offer = [&](const char* text) {
        MessageHandler::shareMessageHandler()->postMsgBox({.text = text});
        Stage::seconds(0.1);
    };
    offer("first");
    offer("dropped");
    // Answers the box "first". That opens the way for later boxes but does not bring back the
    // dropped one.
    post("DEAL_MSG_BOX");
    offer("after the answer");

    onOverlay = nullptr;
    Stage::seconds(0.1);
    offer("in the next scene");
    EXPECT_THAT(tips, ElementsAre("first", "after the answer", "in the next scene"));
}
