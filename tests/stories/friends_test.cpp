// Friends and the chat, among the residents and with a second player.

#include "Community/Chat/ChatLineView.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Friend/FriendInfoLayer.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "Network/ChatLines.h"
#include "Network/Messages/All.h"
#include "Utility/CommonUtility.h"
#include "Utility/Deployment.h"
#include "Utility/LocalLanguage.h"
#include "engine/edit_box.h"
#include "localserver/Heroes.h"
#include "localserver/Lists.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

using LocalLanguage::getLocalString;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

struct Company : LaunchedGame {
    void open(kUIMenuTag tag) {
        ASSERT_TRUE(game.showLayerWithMenuType(tag, ShowSubLayerType::fresh));
        settle();
    }

    void tap(const std::string& what) {
        player.step(3); // until earlier tips have faded
        player.tap(what);
        settle();
    }

    void write(const std::string& text) {
        player.find<EditBox>("Input")->text = text;
        tap("BtnSend");
    }

    void befriend(SecondPlayer&& other) {
        other.ask(Cmd::addFriend, {.target_id = user.userId});
        OnlineManager::sharedManager()->userDealFriendRequestToOnline(other.userId, true);
        settle();
    }

    Server::Role resident(const std::string& name) {
        Server::Role found;
        server.edit([&](Server::World& world) {
            found = *Server::findBy(world.roles, &Server::Role::nickname, name);
        });
        return found;
    }

    // The residents' names also stand over their heads in the town.
    bool seesInAPanel(const std::string& text) {
        const Node* node = player.find(text);
        if (!node) return false;
        while (node && !dynamic_cast<const CmtMap*>(node)) node = node->getParent();
        return !node;
    }

    int timesShown(const std::string& text) { return std::ranges::count(player.texts(), text); }
};

TEST_F(Company, ANewHeroFindsFriendsAmongTheResidents) {
    server.edit(Server::addResidents);
    enterTown(Server::makeVeteran);
    open(MenuTag::friends);
    EXPECT_EQ(timesShown("Accept"), 2);
    tap("BtnAccept");
    EXPECT_EQ(timesShown("Accept"), 1);
    tap("BtnClose");
    EXPECT_TRUE(player.sees("Friends: 1/50"));
    EXPECT_TRUE(player.sees("Online"));
    EXPECT_THAT(server.role(user.userId).relations, SizeIs(1)) << "the other is refused";

    server.addPlayer("Mei"); // who is away
    tap("Nearby");
    EXPECT_FALSE(seesInAPanel("Mei"));
    tap("Dragon Jin");
    tap("BtnAdd");
    EXPECT_FALSE(seesInAPanel("Dragon Jin")) << "he is a stranger no more";

    for (const char* own : {" Li ", "li"}) {
        player.fillIn("BoxSearch", own);
        tap("BtnSearch");
        EXPECT_TRUE(player.sees(getLocalString("str_cannot_add_myself_friend")));
    }
    player.fillIn("BoxSearch", " Cloud Sage ");
    tap("BtnSearch");
    EXPECT_THAT(server.role(user.userId).relations, SizeIs(3));

    tap("Lady Frost");
    tap("BtnBlackList");
    tap("Black list");
    tap("Lady Frost");
    tap("BtnCancel");
    EXPECT_TRUE(player.sees(getLocalString("friend_none_black")));
}

TEST_F(Company, AProfileShowsOnePlayerAndChangesNothingOfTheOwn) {
    server.edit(Server::addResidents);
    enterTown(Server::makeVeteran);
    const Server::Role han = resident("Loud Han"), sage = resident("Cloud Sage");

    showProfile(han.user_id);
    OnlineManager::sharedManager()->userGetOtherUser(sage.user_id); // somebody else's question
    settle();
    EXPECT_TRUE(seesInAPanel("Loud Han"));
    EXPECT_TRUE(player.sees(std::to_string(han.fightPoints())));
    EXPECT_FALSE(seesInAPanel("Cloud Sage"));

    tap("Slot1");
    EXPECT_TRUE(player.seesPartly("Pupil Blade"));
    player.tap(Point{5, 5});
    tap("BtnSkill");
    EXPECT_TRUE(player.sees(getLocalString("skilltip_4")));
    player.tap(Point{5, 5});
    player.tap(player.find("Followers")->getWorldBox().centre() + Point{0, 180});
    EXPECT_TRUE(player.sees(getLocalString("profile_helpers")));
    EXPECT_FALSE(seesInAPanel("Loud Han"));
    tap("btnClose");

    server.edit(sage.user_id, [](Server::Role& role) {
        role.skill_slot_0 = (role.role_id * 1000 + 100) * 1000 + 3;
        role.sword_strengthen += 5;
    });
    showProfile(sage.user_id);
    settle();
    EXPECT_TRUE(player.sees(std::to_string(server.role(sage.user_id).fightPoints())));
    tap("btnClose");

    showProfile(999);
    settle();
    EXPECT_FALSE(player.find("btnClose")) << "there is no such player";
    expectAgreement(server);
}

TEST_F(Company, WhoAsksAFriendInTheStreetHearsThatHeHasAsked) {
    enterTown(Server::makeVeteran);
    const Server::Credentials credentials = server.addPlayer("Mei");
    server.edit(credentials.userId, Server::makeVeteran);
    SecondPlayer mei(server, credentials);
    settle();
    ASSERT_TRUE(player.wait("Mei"));
    tap("Mei");
    tap("BtnAdd");
    EXPECT_TRUE(player.sees(getLocalString("str_succeed_to_send_invitation")));
    EXPECT_EQ(mei.next(Cmd::chat).kind, friendRequested);
}

TEST_F(Company, TwoPlayersMeetInTheChat) {
    enterTown(Server::makeVeteran);
    SecondPlayer mei(server, "Mei");
    mei.ask(Cmd::chat, {.channel = worldChannel, .text = "Good morning"});
    settle();
    EXPECT_TRUE(player.sees("Good morning"));

    open(MenuTag::chat);
    tap("[Mei]");
    EXPECT_EQ(player.find<EditBox>("Input")->text, "@Mei ");
    tap("BtnAdd");
    mei.ask(Cmd::answerFriendRequests, {1, {user.userId}});
    settle();
    tap("[Mei]");
    EXPECT_EQ(player.find<EditBox>("Input")->text, "@Mei ") << "one mention at a time";
    tap("BtnChat");
    write("Only for you");
    EXPECT_TRUE(player.sees("Only for you"));
    EXPECT_EQ(server.requests(Cmd::chat).back().target_id, mei.userId);

    tap("Input");
    player.type("One line\nand the next\n");
    settle();
    EXPECT_TRUE(player.sees("One line") && player.sees("and the next"));
    QzTopLayer::getInstance()->showOKMsgBox("News");
    player.type("\n");
    EXPECT_FALSE(EditBox::opened()) << "the next Return answers the box";
    tap("OK");
    tap("Input");
    server.script(Cmd::chat, {.result = 10028});
    player.type("Refused\nwhile he writes");
    settle();
    EXPECT_EQ(player.find<EditBox>("Input")->text, "Refused while he writes");

    tap("Guild");
    tap("Cancel");
    EXPECT_TRUE(player.sees("Only for you")) << "without a guild the tab stays";

    tap("BtnClose");
}

TEST_F(Company, TheChatInvitesANewcomerToNothingThatIsLockedYet) {
    enterTown();
    open(MenuTag::chat);
    tap("Guild");
    EXPECT_TRUE(player.seesPartly("comes first"));
    EXPECT_FALSE(player.find("OK"));
    tap("Friends");
    tap("BtnFriendSelect");
    EXPECT_TRUE(player.seesPartly("comes first"));
    EXPECT_FALSE(player.find("Find friends"));
}

TEST_F(Company, AStrangersWhispersAreReadAndAnswered) {
    enterTown(Server::makeVeteran);
    SecondPlayer mei(server, "Mei"), bo(server, "Bo");
    bo.ask(Cmd::addFriend, {.target_id = user.userId});
    mei.ask(Cmd::chat, {friendChannel, user.userId, "Psst"});
    settle();
    EXPECT_EQ(player.find<Label>("LblUnread")->text, "1");

    open(MenuTag::chat);
    EXPECT_TRUE(player.sees("Psst"));
    write("Who is there?");
    EXPECT_TRUE(player.sees(getLocalString("CCBChatLayer1_tip_8")));
    tap("BtnFriendSelect");
    EXPECT_FALSE(seesInAPanel("Bo")) << "he has only asked";
    tap("BtnClose");
    tap("[Mei]");
    tap("BtnChat");
    write("Who is there?");
    EXPECT_EQ(mei.next(Cmd::chat).text, "Who is there?");

    logInAgain();
    open(MenuTag::chat);
    tap("Friends");
    EXPECT_EQ(timesShown("Psst"), 1);
    EXPECT_EQ(timesShown("Who is there?"), 1);
    EXPECT_EQ(timesShown("[Mei]"), 2) << "whom she is, he knows without a list";
}

TEST_F(Company, WhatWaitsIsMarkedUntilHeIsShownIt) {
    enterTown(Server::makeVeteran);
    const Server::Credentials credentials = server.addPlayer("Mei");
    server.edit(credentials.userId, Server::makeVeteran);
    SecondPlayer mei(server, credentials), bo(server, "Bo");
    mei.ask(Cmd::chat, {friendChannel, user.userId, "Psst"});
    settle();

    open(MenuTag::friends);
    tap("Nearby");
    bo.ask(Cmd::addFriend, {.target_id = user.userId});
    settle();
    tap("BtnClose");
    EXPECT_EQ(user.ex->friendRequests, 1);

    ASSERT_TRUE(player.wait("Mei"));
    tap("Mei");
    tap("Talk");
    EXPECT_TRUE(player.sees(getLocalString("txt_world_chat"))) << "everybody reads what he says to her";
    tap(getLocalString("chat_tab_friend"));
    tap("BtnFriendSelect");
    tap("BtnClose");
    EXPECT_EQ(user.ex->friendRequests, 1) << "the friends to choose from are no requests";
    EXPECT_EQ(user.ex->unreadFriendMessages, 0);
    tap(getLocalString("chat_tab_world"));
    mei.ask(Cmd::chat, {friendChannel, user.userId, "Psst!"});
    settle();
    tap("BtnClose");

    open(MenuTag::friends);
    EXPECT_EQ(user.ex->friendRequests, 0);
    mei.ask(Cmd::addFriend, {.target_id = user.userId});
    settle();
    EXPECT_EQ(timesShown("Accept"), 2);
    EXPECT_EQ(user.ex->friendRequests, 0);
    EXPECT_EQ(user.ex->unreadFriendMessages, 1);
}

// Told until he surely has it, and shown once: also when he quits right after reading.
TEST_F(Company, ALineWrittenWhileHeWasAwayIsThereOnce) {
    enterTown(Server::makeVeteran);
    const Server::Credentials mei = server.addPlayer("Mei");
    befriend({server, mei});
    loseConnection();
    SecondPlayer(server, mei).ask(Cmd::chat, {friendChannel, user.userId, "Where are you?"});
    OnlineManager::sharedManager()->onReconnectOnline();
    ASSERT_TRUE(player.waitUntil([&] { return user.ex->unreadFriendMessages == 1; }));
    player.step(3);
    settle();

    open(MenuTag::chat);
    tap("BtnFriendSelect"); // which hears of the list too
    tap("Mei");
    EXPECT_EQ(timesShown("Where are you?"), 1);
    EXPECT_TRUE(player.find("FriendRow"));
    tap("BtnClose");
    open(MenuTag::chat);
    EXPECT_TRUE(player.sees(getLocalString("txt_world_chat")));
    tap(getLocalString("chat_tab_friend"));
    SecondPlayer(server, mei).ask(Cmd::chat, {friendChannel, user.userId, "There you are"});
    settle();
    ASSERT_TRUE(player.wait("There you are"));

    for (int login = 0; login < 2; ++login) {
        logInAgain();
        EXPECT_EQ(user.ex->unreadFriendMessages, 0);
        EXPECT_THAT(user.friendMessages, SizeIs(2));
    }
}

TEST_F(Company, ALineThatASleepingGameNeverHeardComesWithTheNextLogin) {
    enterTown(Server::makeVeteran);
    SecondPlayer(server, "Mei").ask(Cmd::chat, {friendChannel, user.userId, "Wake up"});
    for (int login = 0; login < 2; ++login) {
        logInAgain();
        EXPECT_EQ(user.ex->unreadFriendMessages, 1) << "he has not looked";
    }
    expectAgreement(server);
}

TEST_F(Company, WhatOthersWriteIsOnlyText) {
    enterTown(Server::makeVeteran);
    SecondPlayer rogue(server, "$GOLD_ICON$%s%n");
    EXPECT_NE(rogue.result(Cmd::chat, {.channel = worldChannel, .text = "a\nb"}), 0u);
    rogue.ask(Cmd::chat, {.channel = worldChannel, .text = "$YXB_ICON$%n"});
    for (const std::string& text : {std::string(255, '\n'), std::string("\xE4\xBA")})
        server.push(
            Cmd::chat,
            {.sender_id = 7, .nick = std::string(32, 'W'), .unit_id = 9, .kind = worldChannel, .text = text});
    addWorldLine({.UserID = 8, .UnitID = 1, .IsJson = true, .Msg = "no JSON"});
    open(MenuTag::chat);
    server.push(Cmd::joinTeam, {});
    settle();

    for (const char* text : {"[＄GOLD_ICON＄%s%n]", "＄YXB_ICON＄%n", "??", "no JSON"})
        EXPECT_TRUE(player.sees(text));
    EXPECT_EQ(player.tap("BtnClose")->name, "BtnClose");
}

TEST_F(Company, CommandsAndPedlarsLinesAreNotSent) {
    enterTown(Server::makeVeteran);
    open(MenuTag::chat);
    const std::string prefix = Deployment::get("chat_command_prefix");
    write("so " + prefix + "showthirdpay:1");
    EXPECT_TRUE(Global::_open_alipay && Global::_open_weixinpay);
    write(prefix + "x");
    EXPECT_TRUE(player.sees(getLocalString("chat_command_unknown")));
    EXPECT_THAT(server.requests(Cmd::chat), IsEmpty());

    Deployment::set("chat_command_prefix", "");
    write(prefix + "x");
    std::string tooLong = "ab";
    while (tooLong.size() < 300) tooLong += "云";
    write(tooLong);
    EXPECT_EQ(server.requests(Cmd::chat).at(1).text, tooLong.substr(0, 254));

    for (int strike = 0; strike < 4; ++strike) write("cheap gold for sale");
    write("Sorry");
    EXPECT_THAT(server.requests(Cmd::chat), SizeIs(5));
}

TEST_F(Company, LinesOfOneSecondKeepTheirOrderAroundTheStoresEnd) {
    for (u32 n = 0; n < 4 * CommonUtility::messageCapacity; ++n) {
        addWorldLine({.UserID = n + 1, .Time = n < 13 ? n : 13});
        const auto lines = inOrder(user.globalMessages);
        EXPECT_TRUE(std::ranges::is_sorted(lines, {}, &messageBody::UserID));
        EXPECT_EQ(lines.back().UserID, n + 1);
    }
}

} // namespace
