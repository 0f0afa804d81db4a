// A newcomer on a bad line. Wherever it is cut on the way to the town, and however plainly he is refused what
// he has got already, taps alone bring him there, with one account and one hero.

#include "Network/Frame.h"
#include "Utility/LocalLanguage.h"
#include "engine/edit_box.h"
#include "localserver/World.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

constexpr int registration = 200, zoneChoice = 202;
constexpr std::size_t withinHttpBody = 115;

struct Cut {
    const char* name;
    void (*prepare)(LocalServer&);
};

// A request that is cut is never served; one whose reply is cut has been.
const Cut cuts[] = {
    {"InTheConfiguration", [](LocalServer& s) { s.script("/index.php", {.cutAfter = withinHttpBody}); }},
    {"InTheRegistration", [](LocalServer& s) { s.scriptAccount(registration, {.hangsUp = true}); }},
    {"BeforeItsAnswer", [](LocalServer& s) { s.scriptAccount(registration, {.cutAfter = 0}); }},
    {"InItsAnswer", [](LocalServer& s) { s.scriptAccount(registration, {.cutAfter = withinHttpBody}); }},
    {"InAllAnswers",
     [](LocalServer& s) {
         for (int send = 0; send < 4; ++send) s.scriptAccount(registration, {.cutAfter = 0});
     }},
    {"InTheChoiceOfAZone", [](LocalServer& s) { s.scriptAccount(zoneChoice, {.cutAfter = 5}); }},
    {"AsTheGameConnects", [](LocalServer& s) { s.dropNextCaller(); }},
    {"InTheCreation", [](LocalServer& s) { s.script(Cmd::login, {.hangsUp = true}); }},
    {"BeforeItsReply", [](LocalServer& s) { s.script(Cmd::login, {.cutAfter = 0}); }},
    {"BeforeItsReplyAndTheServerIsFull",
     [](LocalServer& s) {
         s.script(Cmd::login, {.cutAfter = 0});
         s.script(Cmd::login, {.result = 10085});
     }},
    {"InTheCreationAndTheNameIsRefused",
     [](LocalServer& s) {
         s.script(Cmd::login, {.hangsUp = true});
         s.script(Cmd::login, {.result = 10081});
     }},
    {"InItsReply", [](LocalServer& s) { s.script(Cmd::login, {.cutAfter = headSize + 9}); }},
    {"BeforeTheExtension", [](LocalServer& s) { s.script(Cmd::loginEx, {.cutAfter = 0}); }},
    {"InTheExtension", [](LocalServer& s) { s.script(Cmd::loginEx, {.cutAfter = headSize + 9}); }},
    {"InTheBag", [](LocalServer& s) { s.script(Cmd::getPackage, {.cutAfter = 3}); }},
};

struct CutLine : LaunchedGame, testing::WithParamInterface<Cut> {
    void SetUp() override {
        server.edit([](Server::World& world) { world.makesVeterans = true; }); // whom no story holds up
        GetParam().prepare(server);
        launch();
    }

    // What any player would do with the screen in front of him.
    void tapOnward() {
        if (player.find("BoxAgain") && player.find<EditBox>("BoxAgain")->text.empty()) {
            player.fillIn("BoxName", "wanderer");
            for (const char* box : {"BoxPassword", "BoxAgain"}) player.fillIn(box, "secret");
        }
        const std::string ok = LocalLanguage::getLocalString("word_ok");
        for (const char* what :
             {ok.c_str(), "BtnCreate", "BtnEnter", "BtnRegist", "BtnRegister", "btn_Screen"})
            if (player.find(what)) return void(player.tap(what));
    }

    bool isInTown() {
        return game.getCommunityLayer() && NetworkManager::shareNetworkManager()->isOnlineConnected() &&
               !user.bagItems.empty();
    }
};

TEST_P(CutLine, TapsAloneLeadIntoTheTown) {
    for (int turn = 0; turn < 30 && !isInTown(); ++turn) {
        player.step(2);
        if (!isInTown()) tapOnward();
    }
    ASSERT_TRUE(isInTown()) << testing::PrintToString(player.texts());
    player.step(1);

    EXPECT_EQ(user.curMapId, 5u);
    expectAgreement(server);
    server.edit([](Server::World& world) {
        EXPECT_EQ(world.accounts.size(), 1u);
        EXPECT_EQ(world.roles.size(), 1u);
    });
}

INSTANTIATE_TEST_SUITE_P(, CutLine, testing::ValuesIn(cuts), [](const auto& cut) { return cut.param.name; });

} // namespace
