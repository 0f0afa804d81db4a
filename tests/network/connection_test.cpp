/*
 * Runs the game's connection over real sockets against a bare server and checks how frames are
 * cut, how a connection ends and is made again, and which requests are repeated or refused. The
 * socket work goes on beside the main thread, which takes in the results only while frames run.
 * Tests therefore either run frames, through deliver(), waitUntil() or Stage::seconds(), or sleep
 * on purpose without them to catch a state in between. Most begin with connect(), while those that
 * study the connecting itself set the address and accept the caller by hand.
 */
#include "Network/Messages/Session.h"
#include "Network/Messages/Town.h"
#include "Utility/LocalLanguage.h"
#include "tests/network/BareConnection.h"

#include <thread>

using namespace std::chrono_literals;
using enum ConnectStatus;
using LocalLanguage::getLocalString;
using testing::ElementsAre;

class ConnectionThreads : public BareConnection {
protected:
    // An error with a text: the tips then tell which frames have come, and in which order.
    static std::vector<u8> frameSaying(const std::string& text, std::size_t size = 0) {
        std::vector<u8> body(text.begin(), text.end()), frame;
        // size is that of the whole frame, so the head is taken off. The body is filled up with
        // zeros, at which the tip's text ends; with size 0 the text stays as it is.
        if (size) body.resize(size - headSize);
        appendFrame(frame, {.cmd = Cmd::swap, .result = 1}, body);
        return frame;
    }

    // Takes the server's one place, so that the game's connect hangs.
    void beginSlowConnect() {
        ASSERT_TRUE(other.ConnectTo("127.0.0.1", server.port(), 1s, [] { return true; }));
        NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.port());
        // Gives the connect time to start. It must still be hanging afterwards, or the tests built
        // on this would check an ordinary connect.
        std::this_thread::sleep_for(100ms);
        ASSERT_EQ(status(), connectWanted);
        EXPECT_TRUE(Awaited::any());
    }

    // The result with which the server puts a request off. The game then sends the same request
    // again after a pause.
    static constexpr int busy = 10024;
    static constexpr double pause = 3.1; // before a request is sent again
    CSocketUtil other;
};

TEST_F(ConnectionThreads, FramesArriveOnceAndInOrderHoweverTheyAreSplit) {
    connect();
    std::vector<u8> both = frameSaying("one");
    std::ranges::copy(frameSaying("two"), std::back_inserter(both));
    // Two frames in one write and then a third byte by byte: the reader has to find the border
    // inside a block as well as put a head together from pieces.
    server.write(both);
    for (const u8 byte : frameSaying("three")) {
        server.write({&byte, 1});
        std::this_thread::sleep_for(1ms);
    }
    deliver();
    EXPECT_THAT(tips, ElementsAre("one", "two", "three"));
}

TEST_F(ConnectionThreads, LargeFramesWaitForTheMainThreadAndNoneIsLost) {
    connect();
    // Writes from its own thread, as frames of this size may block the writer until the game
    // reads. The thread is joined at the end of the test, by which time all three have been taken.
    const std::jthread writer([&] {
        for (const char* text : {"one", "two", "three"}) server.write(frameSaying(text, maxFrameSize));
    });
    // No frames run during this sleep, so at most one of the large frames may have been taken in.
    std::this_thread::sleep_for(200ms);
    EXPECT_LE(log.count("recv cmd"), 1);

    waitUntil([&] { return tips.size() == 3; });
    EXPECT_THAT(tips, ElementsAre("one", "two", "three"));
}

TEST_F(ConnectionThreads, OneThatEndsBeforeItsLoginIsAFailedConnect) {
    hooks.showWaiting();
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.port());
    server.accept();
    server.hangUp();
    const ConnectionState& connection = CMDProcessor::sharedInstance()->connection;
    // Waits without frames until the connection has come and gone, so that the main thread learns
    // of both together. Passing on the state last seen keeps a change between look() and
    // waitForChange() from being missed.
    for (auto seen = connection.look(); seen.status == connectWanted || seen.status == justConnected;
         seen = connection.look())
        connection.waitForChange(seen);

    Stage::seconds(1.5);
    EXPECT_FALSE(waitingShown);
    // The player is told exactly once, whether by a tip or by a dialog.
    EXPECT_EQ(tips.size() + boxes.size(), 1u);
}

TEST_F(ConnectionThreads, AnEndWhileNothingWaitsTakesTheMarkAwayOnce) {
    connect();
    hooks.showWaiting();
    server.hangUp();
    waitUntil([&] { return !waitingShown; });

    // This mark belongs to something else. An end that was handled again and again would take it
    // away within the 3 seconds.
    hooks.showWaiting(); // for the account service
    Stage::seconds(3);
    EXPECT_TRUE(waitingShown);
}

TEST_F(ConnectionThreads, AnEndlessErrorTextIsCut) {
    connect();
    server.write(frameSaying(std::string(20'000, '\n')));
    deliver();
    EXPECT_THAT(tips, ElementsAre(testing::SizeIs(1024)));
}

TEST_F(ConnectionThreads, AnImpossibleLengthEndsTheConnectionBehindTheGoodFrames) {
    // The first two lengths are too small for a frame and the last two too large. No later frame
    // could be found behind such a head, so the connection ends, but the good frame before it is
    // still delivered.
    for (const u32 length : {0u, 17u, 262144u, 0xffffffffu}) {
        connect();
        server.write(frameSaying("good"));
        server.write(encoded(cli_proto_head_t{.length = length, .cmd = Cmd::swap, .result = 1}));
        EXPECT_TRUE(server.wasHungUp());
        Stage::seconds(0.1);
        EXPECT_EQ(status(), lost);
        // exchange() empties the tips for the next length.
        EXPECT_THAT(std::exchange(tips, {}), ElementsAre("good"));
    }
    EXPECT_EQ(log.count(getLocalString("data_length_error")), 4);
}

TEST_F(ConnectionThreads, ARequestConnectsAgainButAKeepAliveDoesNot) {
    int logins = 0;
    bool battleTold = false;
    hooks.connectOnlineSuccess = [&] { ++logins; };
    user.userId = 7;
    connect();
    hooks.disconnectOnlineOnBattle = [&] { battleTold = true; };
    server.hangUp();
    waitUntil([&] { return battleTold; });

    online.heartbeat();
    EXPECT_EQ(status(), lost);
    // The request itself is refused with -1, but unlike the heartbeat it starts a new connect,
    // which accept() completes. That makes the second login.
    EXPECT_EQ(online.userGetFeedback(), -1);
    accept();
    EXPECT_EQ(logins, 2);
    EXPECT_THAT(refused->refusals, ElementsAre(Refusal{Cmd::keepAlive, -1}, Refusal{Cmd::getFeedback, -1}));
}

TEST_F(ConnectionThreads, NoRequestOvertakesTheLogin) {
    hooks.connectOnlineSuccess = [&] { online.userLoginToOnline(3, 7, 0, ""); };
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.port());
    server.accept();
    // Without frames the login hook cannot run, which holds the connection in the gap between
    // being connected and logging in. A request made in this gap is refused.
    for (int turn = 0; turn < 5000 && status() != justConnected; ++turn)
        std::this_thread::sleep_for(1ms); // without frames

    EXPECT_EQ(online.userGetFeedback(), -1);
    waitFor(connected);
    EXPECT_EQ(server.receive().head.cmd, Cmd::login);
    EXPECT_THAT(refused->refusals, ElementsAre(Refusal{Cmd::getFeedback, -1}));
}

TEST_F(ConnectionThreads, WhatWaitedOnTheOldConnectionDoesNotEndTheNewOne) {
    connect();
    online.userGetFeedback();
    online.getUserAttrToOnline();
    // Two kinds of leftovers: the feedback is still unanswered, and the attributes wait to be sent
    // again. Both must be refused with -1 when the connection is lost.
    server.send(Cmd::getAttributes, {}, busy); // so that it would be sent again
    deliver();
    server.hangUp();
    waitFor(lost);
    connect();
    EXPECT_THAT(refused->refusals,
                ElementsAre(Refusal{Cmd::getFeedback, -1}, Refusal{Cmd::getAttributes, -1}));

    // Far longer than the pause before a repeat, so anything left over from the old connection
    // would have shown itself. The next request the server sees is the new one.
    Stage::seconds(20);
    EXPECT_EQ(status(), connected);
    EXPECT_TRUE(boxes.empty());
    EXPECT_FALSE(waitingShown);
    online.userGetFeedback();
    EXPECT_EQ(server.receive().head.cmd, Cmd::getFeedback);
}

TEST_F(ConnectionThreads, WhatABusyServerRefusesIsSentAgainAndToldOnlyAfterTheLastTry) {
    connect();
    user.userId = 7;
    online.userHidePlayer(true);
    const BareServer::Request first = server.receive();
    server.send(Cmd::hidePlayers, {}, busy);
    deliver();
    EXPECT_FALSE(Awaited::any());
    online.userHidePlayer(false);
    // The next request to arrive is the newer one, so the refused one is still waiting for its
    // pause.
    EXPECT_FALSE(server.expect(Cmd::hidePlayers).hidden) << "not at once";

    Stage::seconds(pause);
    const BareServer::Request again = server.receive();
    // The repeat equals the first sending byte for byte, although a newer request has gone out in
    // between.
    EXPECT_EQ(encoded(again.head), encoded(first.head));
    EXPECT_EQ(again.body, first.body);
    EXPECT_TRUE(waitingShown);
    // Two replies, because the repeated and the newer request are both open.
    for (int reply = 0; reply < 2; ++reply) server.send(Cmd::hidePlayers);
    deliver();
    EXPECT_FALSE(waitingShown);

    online.userGetFeedback();
    // One sending and three repeats, each refused. Nothing is told before the fourth refusal, and
    // the code then passed on is the server's own and not -1.
    for (int tries = 0; tries < 4; ++tries) {
        EXPECT_TRUE(tips.empty() && refused->refusals.empty());
        server.receive(Cmd::getFeedback);
        server.send(Cmd::getFeedback, {}, busy);
        deliver();
        Stage::seconds(pause);
    }
    EXPECT_THAT(tips, ElementsAre(getLocalString("system_busy")));
    EXPECT_THAT(refused->refusals, ElementsAre(Refusal{Cmd::getFeedback, busy}));
}

TEST_F(ConnectionThreads, ALogoutDuringASlowConnectHolds) {
    hooks.connectOnlineSuccess = [] { ADD_FAILURE() << "logged in again"; };
    beginSlowConnect();
    CMDProcessor::sharedInstance()->setConnectStatus(loggedOut);

    // Lets the caller that held the server's place through, so the place becomes free. Otherwise
    // the hanging connect could not come through in any case, and the check below would prove
    // nothing.
    const std::string preamble = gatewayPreamble("127.0.0.1", server.port());
    other.SendSocket(std::vector<u8>(preamble.begin(), preamble.end()), 1s);
    server.accept();
    EXPECT_FALSE(server.hasCaller(1500ms)); // by which time a connect that still ran would have come through
    Stage::seconds(2);
    EXPECT_EQ(status(), lost);
    EXPECT_TRUE(boxes.empty());
}

TEST_F(ConnectionThreads, ChoosingAnotherServerDuringASlowConnectTakesThatOne) {
    beginSlowConnect();
    BareServer second;
    // The new address must replace the connect that is still hanging on the first server, without
    // waiting for it to end.
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", second.port());
    second.accept();
    waitFor(connected);
    online.userGetFeedback();
    EXPECT_EQ(second.receive().head.cmd, Cmd::getFeedback);
}

TEST_F(ConnectionThreads, AServerThatRefusesIsGivenUpWithADialog) {
    server.stopListening();
    online.setInLoginUI(false);
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.port());
    waitFor(connectFailed);
    EXPECT_FALSE(Awaited::any());
    // The failed connect becomes a lost one, with its dialog, only while frames run.
    Stage::seconds(1.2);
    EXPECT_EQ(status(), lost);
    ASSERT_EQ(boxes.size(), 1);
    EXPECT_EQ(boxes[0].text, getLocalString("not_far_away"));
}

TEST_F(ConnectionThreads, AServerThatStopsReadingLosesTheConnectionAndNoFrameIsTorn) {
    // A short limit for sending, so that a blocked send gives up after 50 ms.
    NetworkManager::shareNetworkManager()->setTimings({.poll = 5ms, .send = 50ms});
    connect();
    const auto send = [](std::size_t size) {
        return NetworkManager::shareNetworkManager()->sendData(
            1, Cmd::checkReceipt, std::vector<u8>(size), 7);
    };
    // With its head this frame would exceed the limit. It is turned away with 0 and the connection
    // stays.
    EXPECT_EQ(send(maxFrameSize), 0);
    EXPECT_EQ(status(), connected);

    // Counts the frames reported as sent until the server's unread data blocks the next one.
    // Exactly these must then be readable in full, followed by the end of the connection.
    int whole = 0;
    while (send(200'000) > 0) ++whole;
    EXPECT_EQ(status(), lost);
    while (whole-- > 0) EXPECT_EQ(server.receive().head.length, 200'000 + headSize);
    EXPECT_TRUE(server.wasHungUp());
}

TEST_F(ConnectionThreads, AReplyIsAwaitedOnlyUntilItHasArrived) {
    connect();
    EXPECT_FALSE(Awaited::any());
    online.userGetFeedback();
    EXPECT_TRUE(Awaited::any());

    server.reply(Cmd::getFeedback, {});
    // Nothing handles the reply here, as no frames run. Its mere arrival has to end the waiting.
    for (int turn = 0; turn < 5000 && Awaited::any(); ++turn)
        std::this_thread::sleep_for(1ms); // without frames
    EXPECT_FALSE(Awaited::any());
}
