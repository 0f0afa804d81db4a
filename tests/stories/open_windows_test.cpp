// Every window of the town, and what may happen over the player's head while it is open. Afterwards it shows
// what it would if it were opened now, with all that he had chosen, typed and scrolled to. The list of
// windows grows by itself with the routes.

#include "Community/CommunityLayer.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzSelectButton.h"
#include "Network/Messages/All.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "engine/clock.h"
#include "engine/edit_box.h"
#include "engine/scroll_view.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

#include <fmt/format.h>

namespace {

struct OpenWindow : LaunchedGame {
    using LaunchedGame::loseTheLine, LaunchedGame::passMidnight;

    void SetUp() override {
        LaunchedGame::SetUp();
        enterTown(Server::makeVeteran);
    }

    Node* shown() const {
        const std::vector<Node*> panels = game.getCommunityLayer()->getMenuNode()->getChildren();
        return panels.empty() ? nullptr : panels.back();
    }

    void open(kUIMenuTag tag) {
        SubLayerManager::getInstance()->removeAllSubLayers();
        game.showLayerWithMenuType(tag, ShowSubLayerType::fresh);
        settle();
        player.step(3); // until nothing moves any more
        settle();
    }

    // What he may do so often a day, done.
    void spendTheDay() {
        OnlineManager& online = *OnlineManager::sharedManager();
        for (int turn = 0; turn < 3; ++turn) online.userActivityDice(0);
        online.userShakeMoneyTree(0);
        online.userResetTower();
        online.userStartEscort();
        online.userWorshipTop(1);
        online.userFollowerDrawCard(1, 1, {});
        online.userRefreshWantedTask();
        online.userGetPlatformBonusToOnline(PlatformBonusType::fairy, 0);
        online.userGetPlatformBonusToOnline(PlatformBonusType::treasureBowl, 1);
        settle();
        player.step(3); // past the tips
    }

    std::vector<Ref<Node>> switches(bool areTabs) const {
        const auto isTab = [](const Node* node) {
            while (node && !dynamic_cast<const TabColumn*>(node)) node = node->getParent();
            return node != nullptr;
        };
        std::vector<Ref<Node>> found = parts();
        std::erase_if(found, [&](Node* node) {
            const auto* const button = dynamic_cast<QzSelectButton*>(node);
            return !button || !button->getEnable() || isTab(node) != areTabs || !(areTabs || node->isShown());
        });
        return found;
    }

    // One tab and the last choice, the ends of the lists, and half a word. False after the last tab.
    bool use(std::size_t tab) {
        const auto press = [this](Node* button) {
            dynamic_cast<QzSelectButton&>(*button).touchEnd();
            settle();
            player.step(3);
            settle();
        };
        const std::vector<Ref<Node>> tabs = switches(true);
        if (tab < tabs.size()) press(tabs[tab]);
        if (const auto choices = switches(false); !choices.empty()) press(choices.back());
        for (Node* const node : parts()) {
            if (auto* const box = dynamic_cast<EditBox*>(node)) box->text = "half";
            if (auto* const list = dynamic_cast<ScrollView*>(node)) list->setOffset({0, 0});
        }
        player.step(0.2);
        return tab + 1 < tabs.size();
    }

    static std::vector<Ref<Node>> partsOf(Node* root) {
        std::vector<Ref<Node>> all;
        for (Node* const node : Player::nodes()) {
            const Node* above = node;
            while (above && above != root) above = above->getParent();
            if (above) all.emplace_back(node);
        }
        return all;
    }
    std::vector<Ref<Node>> parts() const { return shown() ? partsOf(shown()) : std::vector<Ref<Node>>(); }

    // What is written in it, and what he has done there. Clocks go on.
    std::string sight() const {
        std::vector<std::string> lines;
        for (Node* const node : parts()) {
            if (!node->isShown()) continue;
            if (const auto* const button = dynamic_cast<QzSelectButton*>(node))
                lines.push_back(
                    fmt::format("{} {} {}", node->name, node->tag, button->getTurnOn() ? "on" : "off"));
            if (const auto* const list = dynamic_cast<ScrollView*>(node))
                lines.push_back(
                    fmt::format("scrolled to {:.0f}, {:.0f}", list->getOffset().x, list->getOffset().y));
            const std::string text = node->shownText();
            if (!dynamic_cast<CountdownLabel*>(node) && !text.empty() && !text.ends_with(" min left"))
                lines.push_back(text);
        }
        return fmt::format("{}", fmt::join(lines, "\n"));
    }
};

struct Occasion {
    const char* name;
    void (OpenWindow::*happens)();
};

const Occasion occasions[] = {
    {"TheNewDay", &OpenWindow::passMidnight},
    {"ALostLine", &OpenWindow::loseTheLine},
};

struct WhileAWindowIsOpen : OpenWindow, testing::WithParamInterface<Occasion> {};

TEST_P(WhileAWindowIsOpen, NothingIsTakenFromThePlayersHand) {
    for (const MenuRoute& route : menuRoutes()) {
        SCOPED_TRACE(fmt::format("{} {}", int(route.tag), route.panelClass));
        if (route.tag == MenuTag::worldBoss) continue; // leads out of the town
        bool hasNext = true;
        for (std::size_t tab = 0; hasNext; ++tab) {
            SCOPED_TRACE(tab);
            spendTheDay();
            open(route.tag);
            if (!shown()) break;
            hasNext = use(tab);

            (this->*GetParam().happens)();
            settle();
            player.step(1.5);
            settle();
            const std::string kept = sight();
            open(route.tag);
            use(tab);
            EXPECT_EQ(kept, sight());
        }
    }
}

// What is paid for, or asked, and waits for his word.
TEST_P(WhileAWindowIsOpen, HisAnswerStillCounts) {
    const struct {
        kUIMenuTag window;
        std::vector<const char*> taps; // the last is his answer
        u16 command;                   // which that sends
    } cases[] = {
        {MenuTag::smithy, {"Wash", "BtnWash", "BtnSave"}, Cmd::washEquipment},
        {MenuTag::role, {"btnTrain", "BtnTrain", "BtnSave"}, Cmd::confirmTraining},
        {MenuTag::mallItems, {"BtnBuy", "Buy"}, Cmd::buyInShop},
        {MenuTag::bag, {"BtnAddBag", "Buy"}, Cmd::expandPackage},
        {MenuTag::farm, {"32", "OK"}, Cmd::expandLand},
        {MenuTag::smithy, {"BtnExtract", "BtnAutoExtract", "OK"}, Cmd::extractBook},
    };
    for (const auto& [window, taps, command] : cases) {
        SCOPED_TRACE(int(window));
        open(window);
        for (const char* const what : taps) {
            if (what == taps.back()) {
                (this->*GetParam().happens)();
                settle();
                player.step(1.5);
                settle();
                server.forgetRequests();
            }
            player.tap(what);
            settle();
            player.step(1);
            settle();
        }
        const auto sent = server.requests();
        EXPECT_EQ(std::ranges::count(sent, command, [](const auto& request) { return request.head.cmd; }), 1);
        expectAgreement(server);
    }
}

// The server has taken the price; what it answered never came.
TEST_F(OpenWindow, ShowsTheResultWhoseReplyWasLost) {
    const struct {
        kUIMenuTag window;
        const char *page, *deed;
        u16 command;
    } cases[] = {{MenuTag::smithy, "Wash", "BtnWash", Cmd::washEquipment},
                 {MenuTag::role, "btnTrain", "BtnTrain", Cmd::train}};
    for (const auto& [window, page, deed, command] : cases) {
        SCOPED_TRACE(deed);
        open(window);
        player.tap(page);
        settle();
        server.script(command, {.cutAfter = 4});
        player.tap(deed);
        const auto isConnected = [] { return NetworkManager::shareNetworkManager()->isOnlineConnected(); };
        ASSERT_TRUE(player.waitUntil([&] { return !isConnected(); }));
        comeBack();
        expectAgreement(server);

        player.tap("BtnSave");
        settle();
        EXPECT_FALSE(player.find("BtnSave"));
        expectAgreement(server);
    }
}

TEST_F(OpenWindow, HearsNoQuestionFromAnotherOnTheWayBack) {
    server.edit(user.userId, [](Server::Role& role) { role.relations.clear(); });
    const std::string& question = LocalLanguage::getLocalString("have_nofriend_fight");
    open(MenuTag::teamMissions);
    player.tap("btnStart");
    settle();
    ASSERT_TRUE(player.sees(question));
    player.tap("OK"); // to those who are near
    settle();

    loseTheLine();
    passMidnight();
    EXPECT_FALSE(player.sees(question));
}

TEST_F(OpenWindow, ClosesByEscapeAtNoPrice) {
    const auto purse = [this] {
        return std::array{user.getGold(), user.getyxb(), user.getEnery(), user.getPrestige()};
    };
    for (const MenuRoute& route : menuRoutes()) {
        SCOPED_TRACE(fmt::format("{} {}", int(route.tag), route.panelClass));
        if (route.tag == MenuTag::worldBoss) continue;
        open(route.tag);
        const auto before = purse();
        for (int presses = 0; presses < 3 && shown(); ++presses) {
            player.strike(SDL_SCANCODE_ESCAPE);
            settle();
            player.step(0.5);
        }
        EXPECT_FALSE(shown() || player.sees(LocalLanguage::getLocalString("exit_info")));
        EXPECT_EQ(purse(), before);
    }
    expectAgreement(server);
}

TEST_F(OpenWindow, IsWholeAlsoWhenTheTapThatOpenedItFoundTheLineCut) {
    for (const MenuRoute& route : menuRoutes()) {
        SCOPED_TRACE(fmt::format("{} {}", int(route.tag), route.panelClass));
        if (route.tag == MenuTag::worldBoss) continue;
        open(route.tag);
        const std::string whole = sight();
        SubLayerManager::getInstance()->removeAllSubLayers();

        loseConnection();
        game.showLayerWithMenuType(route.tag, ShowSubLayerType::fresh);
        comeBack();
        settle();
        player.step(3);
        settle();
        EXPECT_EQ(sight(), whole);
    }
}

INSTANTIATE_TEST_SUITE_P(, WhileAWindowIsOpen, testing::ValuesIn(occasions), [](const auto& occasion) {
    return occasion.param.name;
});

} // namespace
