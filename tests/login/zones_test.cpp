// Choosing a zone, making a hero there, and the notice on the way.

#include "Controlls/QzSelectButton.h"
#include "Global.h"
#include "LoginLayer/BulletinText.h"
#include "LoginLayer/CCBCreateRoleLayerNew.h"
#include "LoginLayer/LoginController.h"
#include "LoginLayer/QzHttpLogin.h"
#include "LoginLayer/ServerConfig.h"
#include "Network/Messages/Session.h"
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "tests/support/launched/LaunchedGame.h"

using LocalLanguage::getLocalString;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// A new account in front of a list of 45 zones, "Zone 1" to "Zone 45".
struct Zones : LaunchedGame {
    // The zones must be in the server before the launch. Registering waits for the login address,
    // which is empty until the game has fetched it. Two zones of the middle page, 23 and 25, are
    // preselected, to see which of them wins.
    void SetUp() override {
        std::vector<Server::Zone> zones;
        for (u32 id = 1; id <= 45; ++id) {
            const auto state = id == 23 || id == 25 ? Server::Zone::preselected : Server::Zone::plain;
            zones.push_back({id, formatText("Zone %d", id), state});
        }
        server.setZones(zones);
        launch();
        ASSERT_TRUE(player.waitUntil([] { return !Global::_login_url.empty(); }));
        QzHttpLogin::getInstance()->regist("wanderer", "secret", "");
        ASSERT_TRUE(player.wait("BtnEnter"));
    }

    // Goes through every node on the stage and not just one panel, so a second button that stays
    // lit by mistake shows up as a further name.
    static std::vector<std::string> selected() {
        std::vector<std::string> names;
        for (Node* node : Player::nodes()) {
            const auto* const button = dynamic_cast<QzSelectButton*>(node);
            if (button && button->getTurnOn()) names.push_back(button->shownText());
        }
        return names;
    }

    // Needs the zone on the page that is open. It returns with the hero panel up, or with the
    // message if the connection failed.
    void enter(const std::string& zone) {
        player.tap(zone);
        player.tap("BtnEnter");
        player.step(1.5); // until the waiting mark has gone
    }

    // Needs the hero panel to be open, as the box is not checked for null.
    std::string diced() { return player.find<EditBox>("BoxName")->text; }

    LoginController& controller = *LoginController::sharedInstance();
};

// A page opens with its lowest preselected zone, or with its newest if it has none: 45 on the last
// page, 23 on the middle one although 25 is marked too, 20 on the first. The newest stands at the
// top left, with two zones to a row.
TEST_F(Zones, EachPageSelectsTheLikeliestZone) {
    EXPECT_THAT(selected(), ElementsAre("Zone 45"));
    const Rect newest = player.find("Zone 45")->getWorldBox();
    EXPECT_LT(newest.x, player.find("Zone 44")->getWorldBox().x);
    EXPECT_GT(newest.y, player.find("Zone 43")->getWorldBox().y);
    EXPECT_FALSE(player.sees("Zone 40"));

    // The second round comes back to the page after 38 was chosen there. The choice has to fall
    // back to 23, and the label in LastLogin must be replaced and not added a second time.
    for (int round = 0; round < 2; ++round) {
        player.tap("21 – 40");
        EXPECT_THAT(selected(), ElementsAre("Zone 23"));
        EXPECT_THAT(player.find("LastLogin")->getChildren(), SizeIs(1));
        EXPECT_TRUE(player.sees(getLocalString("login_recommended_server")));
        player.tap("Zone 38");
        EXPECT_THAT(selected(), ElementsAre("Zone 38"));
    }
    player.tap("1 – 20");
    EXPECT_THAT(selected(), ElementsAre("Zone 20"));

    controller.popLayer();
    // With zone 8 as the last one, the new panel opens on the page of zones 1 to 20. Turning to
    // another page without tapping a zone leaves 8 as the one that is entered.
    controller.setLastedSver(8);
    controller.pushLayer(LOGINLAYERTYPE::zoneList);
    EXPECT_TRUE(player.sees("Zone 1"));
    EXPECT_FALSE(player.sees(getLocalString("login_last_server"))) << "he has no hero there";
    player.tap("41 – 60");
    player.tap("BtnEnter");
    EXPECT_EQ(user.zoneId, 8);
}

// The list is emptied in the controller, after the launch has filled it. The zone id stays at -1,
// so no zone was entered.
TEST_F(Zones, AnEmptyListSaysSoAndSendsNothing) {
    controller.setSverList({});
    controller.pushLayer(LOGINLAYERTYPE::zoneList);
    player.tap("BtnEnter");
    EXPECT_EQ(Device::messageBoxes().at(0).text, getLocalString("select_server"));
    EXPECT_TRUE(player.wait(getLocalString("CCBSelectServerLayer_tip_1")));
    EXPECT_EQ(user.zoneId, -1);
}

TEST_F(Zones, ANewHeroIsMadeAndLogsInAgainAfterALostConnection) {
    player.tap("21 – 40");
    // The newest zones come first, so 22 stands in the last row of its page and has to be scrolled
    // into reach. The pause lets the list come to rest, or the tap could miss.
    player.drag({500, 200}, {500, 420});
    player.step(2);
    enter("Zone 22");
    // Return is pressed with no box being typed in, and must not count as a tap on the create
    // button.
    player.strike(SDL_SCANCODE_RETURN);
    settle();
    EXPECT_THAT(server.requests(Cmd::login), IsEmpty()) << "he has not chosen yet";

    player.tap("btn_role_3");
    player.tap("BoxName");
    player.type("独孤\n");
    EXPECT_THAT(server.requests(Cmd::login), IsEmpty()) << "Return only ends the typing";
    // An emptied box must not be filled with a diced name behind the player's back; he gets the
    // message about the length.
    player.fillIn("BoxName", "");
    player.tap("BtnCreate");
    EXPECT_TRUE(player.sees(getLocalString("role_name_1_6"))) << "no name that he has not seen";
    player.fillIn("BoxName", "独孤 求败");
    player.tap("BtnCreate");
    EXPECT_TRUE(player.sees(getLocalString("name_include_word")));
    // A space inside the name is refused, but one at the end is cut off: the hero is called by the
    // four characters alone.
    player.fillIn("BoxName", "独孤求败 ");
    player.tap("BtnCreate");
    ASSERT_TRUE(player.waitUntil([&] { return game.getCommunityLayer(); }));

    const cli_user_login_in creation = server.requests(Cmd::login).at(0);
    EXPECT_EQ(creation.zone_id, 22);
    // Role 0 asks for a new hero. The login after the cut has to carry the id that he was given,
    // or it would ask for another.
    EXPECT_EQ(creation.role_id, 0);
    EXPECT_EQ(creation.role_type, 3);
    EXPECT_EQ(user.nickname, "独孤求败");

    loseConnection();
    // An ordinary request is enough to make the game connect and log in again.
    OnlineManager::sharedManager()->getUserAttrToOnline();
    ASSERT_TRUE(player.waitUntil([&] { return server.requests(Cmd::login).size() == 2; }));
    EXPECT_EQ(server.requests(Cmd::login)[1].role_id, user.userId);
}

// The connection goes while the panel is open and before anything is sent. One tap must both
// reconnect and create, and send a single login.
TEST_F(Zones, OneTapMakesTheHeroAfterACut) {
    enter("Zone 44");
    loseConnection();
    player.tap("BtnCreate");
    EXPECT_TRUE(player.waitUntil([&] { return game.getCommunityLayer(); }));
    EXPECT_THAT(server.requests(Cmd::login), SizeIs(1));
}

TEST_F(Zones, AfterALostCreationTheWayBackLeadsToANewList) {
    enter("Zone 44");
    // The server takes the login and hangs up in place of an answer, so the game cannot know
    // whether the hero was made.
    server.script(Cmd::login, {.hangsUp = true});
    player.tap("BtnCreate");
    ASSERT_TRUE(player.wait(getLocalString("not_far_away"), 30));
    player.tap(getLocalString("word_ok"));
    player.step(1.5);
    player.tap("BtnBack");
    player.step(0.1);
    EXPECT_FALSE(player.find("BtnEnter"));
    // tap() answers the node that took the tap, so this also shows that no other panel lies over
    // btn_Screen.
    EXPECT_EQ(player.tap("btn_Screen")->name, "btn_Screen");
}

TEST_F(Zones, ACoveredPanelTakesNoTaps) {
    // Taken as a point while the panel is uncovered, so that the same spot can be tapped later
    // whatever lies there.
    const Point enterButton = player.find("BtnEnter")->getWorldBox().centre();
    enter("Zone 44");
    EXPECT_NE(player.tap(enterButton)->name, "BtnEnter");
    player.tap("BtnBack");
    EXPECT_EQ(player.tap(enterButton)->name, "BtnEnter");
}

// Heroes 2 and 3 share their kind of name and 1 has the other. A step between the two kinds dices
// a new name, as from 2 to 1 or from 1 to 3; a step from 3 to 2 keeps it, and so does the same
// button again. Button 4 changes nothing.
TEST_F(Zones, TheRoleButtonsChangeTheHeroAndOnlyAWomansNameForAMans) {
    enter("Zone 44");
    const auto* const panel = dynamic_cast<CCBCreateRoleLayerNew*>(controller.getCurrentLayer());
    const struct {
        const char* button;
        double pause;
        int type;
        bool newName;
    } presses[] = {
        {"btn_role_2", 0.3, 2, false},
        {"btn_role_1", 0.3, 1, true},
        {"btn_role_1", 0.3, 1, false},
        {"btn_role_4", 0.3, 1, false},
        {"btn_role_3", 0.1, 3, true},
        {"btn_role_2", 0.3, 3, false}, // too soon
        {"btn_role_2", 0.3, 2, false},
    };
    // The pause follows the press and so separates it from the next one. After 0.1 seconds the
    // panel still ignores a button, after 0.3 it takes it.
    for (const auto& [button, pause, type, newName] : presses) {
        const std::string before = diced();
        player.tap(button);
        player.step(pause);
        EXPECT_EQ(panel->getRoleType(), type) << button;
        EXPECT_EQ(diced() != before, newName) << button;
    }
    EXPECT_TRUE(player.sees(getLocalString("flame_kick")));

    // The hero goes from 2 to 1 here, which would dice a new name, but what the player has typed
    // is kept.
    player.fillIn("BoxName", "Yun");
    player.tap("btn_role_1");
    EXPECT_EQ(diced(), "Yun") << "his own";
}

// The list of zones was fetched at the launch, so what fails here is the connection to the game
// server.
TEST_F(Zones, AGameServerThatIsDownIsReported) {
    server.refuseConnections();
    enter("Zone 44");
    EXPECT_TRUE(player.wait(getLocalString("not_far_away")));
}

TEST_F(Zones, TheNoticeOpensOverTheStartPanelOnceItIsSwitchedOn) {
    controller.pushLayer(LOGINLAYERTYPE::start);
    // The switches come with an answer of the service, so the test has to wait for them before it
    // pushes the panel again.
    ASSERT_TRUE(player.waitUntil([] { return Global::_open_cdkey; }));
    EXPECT_FALSE(Global::_open_alipay);

    // Takes the address out and leaves it empty, to be put back below.
    const std::string address = std::exchange(Global::_bulletin_url, "");
    controller.pushLayer(LOGINLAYERTYPE::start);
    EXPECT_FALSE(player.sees(getLocalString("server_bulletin_title"))) << "there is none";

    Global::_bulletin_url = address;
    controller.pushLayer(LOGINLAYERTYPE::start);
    ASSERT_TRUE(player.wait("Welcome, traveller"));
    // The tap aims at BtnBack on the start panel, and the notice that lies above takes it.
    EXPECT_EQ(player.tap("BtnBack")->kind, "CCBBulletinLayer");
    player.tap("BtnOk");
    EXPECT_EQ(player.tap("BtnStart")->name, "BtnStart");

    // A later answer replaces the earlier one in both directions: _open_cdkey was on and goes off.
    // The one true stands in second place and belongs to _open_weixinpay.
    ServerConfig::onGetCfgResponse({.success = true, .bytes = "[false,true,false]"});
    EXPECT_TRUE(!Global::_open_cdkey && Global::_open_weixinpay) << "as the service says now";
}

// The keys count from 0 and the zone ids from 1. All 450 must come through, with no fixed limit on
// the way.
TEST(ZoneList, HasAsManyAsTheServiceCounts) {
    QzString answer;
    answer.set("Count", 450);
    for (int i = 0; i < 450; ++i) answer.set(formatText("zone_id_%d", i), i + 1);
    EXPECT_THAT(QzHttpLogin::getServerListArray(answer), SizeIs(450));
}

// findFault() answers null for a good name and otherwise the key of the message. The length is
// counted in characters: the six Chinese ones take 18 bytes and pass, seven Latin letters do not.
// "Li Bai" has six with its space, so it is the space that is refused, and the wide space and the
// wide full stop count likewise.
TEST(HeroNames, HaveOneToSixCharactersAndNoPunctuation) {
    const std::pair<const char*, const char*> cases[] = {
        {"L", nullptr},
        {"一二三四五六", nullptr},
        {"", "role_name_1_6"},
        {"LiBaiXi", "role_name_1_6"},
        {"Li Bai", "name_include_word"},
        {"李\u3000白", "name_include_word"},
        {"李白。", "name_include_word"},
    };
    for (const auto& [name, fault] : cases) EXPECT_STREQ(RoleCreationPanel::findFault(name), fault) << name;
}

// The count must not be negative, or the recursion would not end.
std::string times(int count, const std::string& text) {
    return count == 0 ? "" : text + times(count - 1, text);
}

// A line takes 32 of "a" but 22 of "剑", so a wide character counts for more than one unit and less
// than two. A line that is exactly full opens an empty one after it. In the sentence the first 31
// units stay with their last space, and "seasons." moves down whole. A character that is cut off
// at the end of the text is passed on as it is.
TEST(Bulletin, BreaksLinesBetweenWordsAndNeverWithinACharacter) {
    const std::pair<std::string, std::vector<std::string>> cases[] = {
        {times(33, "a"), {times(32, "a"), "a"}},
        {times(32, "a"), {times(32, "a"), ""}},
        {times(23, "剑"), {times(22, "剑"), "剑"}},
        {times(31, "a") + "é😀", {times(31, "a") + "é", "😀"}},
        {"The five bells once turned the seasons.", {"The five bells once turned the ", "seasons."}},
        {"cut \xE5\x89", {"cut \xE5\x89"}},
        {"", {}},
    };
    // Each case is copied, so that the closing line can be added to expected.
    for (auto [text, expected] : cases) {
        // Without a size it is 20, which gives 32 units to a line.
        const auto lines =
            readBulletin(R"(<n><PHASE colorR="257"><LINE text=")" + text + R"("/></PHASE></n>)", 400);
        std::vector<std::string> texts;
        for (const bulletin_text_node& line : lines.value()) texts.push_back(line.text);
        expected.push_back(""); // ends the paragraph
        EXPECT_EQ(texts, expected);
        EXPECT_EQ(lines->front().fontSize, 20);
    }
    // An error page in place of the notice gives no lines at all, not an empty notice.
    EXPECT_FALSE(readBulletin("404", 400));

    const auto plain = readBulletin(R"(<n><PHASE><LINE text="a"/></PHASE></n>)", 400);
    EXPECT_EQ(plain->front().color, Colors::white) << "black could not be read";
}

} // namespace
