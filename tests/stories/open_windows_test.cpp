// Every window of the town, and what may happen over the player's head or in other windows while it is open.
// Afterwards it shows what it would if it were opened now, with all that he had chosen, typed and scrolled
// to. The list of windows grows by itself with the routes.

#include "Community/CmtLayer/CmtNpc.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuRoutes.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzListScrollView.h"
#include "Controlls/QzSelectButton.h"
#include "Network/BattleReport.h"
#include "Network/Messages/All.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "Rules/CostFormulas.h"
#include "Rules/FarmRules.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/edit_box.h"
#include "engine/progress.h"
#include "engine/scroll_view.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

#include <fmt/ranges.h>

namespace {

struct LaunchedTown : LaunchedGame {
    // With which another device logs in.
    Server::Credentials credentials() const {
        return {user.accountId, user.sessionToken, u32(user.zoneId), user.userId};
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

    // By size and place: what is loaded again is another picture.
    static std::string pictureOf(const Node& node) {
        const SpriteFrame* frame = nullptr;
        if (const auto* const sprite = dynamic_cast<const Sprite*>(&node)) frame = sprite->getFrame();
        if (const auto* const patch = dynamic_cast<const NinePatch*>(&node)) frame = patch->getFrame();
        if (const auto* const button = dynamic_cast<const ControlButton*>(&node))
            if (const NinePatch* const back = button->getBackground(button->getState()))
                frame = back->getFrame();
        if (!frame) return "";
        const Rect rect = frame->rect;
        return fmt::format(" {:.0f} {:.0f} {:.0f} {:.0f}", rect.x, rect.y, rect.width, rect.height);
    }

    // What is written in it, and what he has done there. Clocks go on.
    static std::string sightOf(Node* root) {
        std::vector<std::string> lines;
        for (Node* const node : partsOf(root)) {
            const float x = node->getWorldBox().centre().x; // beyond the screen lie pages yet to be built
            if (!node->isShown() || x < 0 || x > Director::designSize().width) continue;
            if (const auto* const button = dynamic_cast<QzSelectButton*>(node))
                lines.push_back(
                    fmt::format("{} {} {}", node->name, node->tag, button->getTurnOn() ? "on" : "off"));
            if (const auto* const list = dynamic_cast<ScrollView*>(node))
                lines.push_back(
                    fmt::format("scrolled to {:.0f}, {:.0f}", list->getOffset().x, list->getOffset().y));
            if (const auto* const bar = dynamic_cast<Progress*>(node))
                lines.push_back(fmt::format("{:.0f}%", bar->percentage));
            const bool isButton = dynamic_cast<Control*>(node) || dynamic_cast<QzBaseButton*>(node);
            if (isButton && !node->hasActions())
                lines.push_back(fmt::format("{} {} {}{}",
                                            node->name,
                                            node->tag,
                                            node->acceptsInput() ? "ready" : "not ready",
                                            pictureOf(*node)));
            else if (const Node* const above = node->getParent();
                     dynamic_cast<const CmtNpc*>(above) || !(node->hasActions() || above->hasActions()))
                if (const std::string picture = pictureOf(*node); !picture.empty()) lines.push_back(picture);
            const std::string text = node->shownText();
            if (!dynamic_cast<CountdownLabel*>(node) && !text.empty() && !text.ends_with(" min left"))
                lines.push_back(text);
        }
        return fmt::format("{}", fmt::join(lines, "\n"));
    }
};

struct OpenWindow : LaunchedTown {
    using LaunchedGame::loseTheLine, LaunchedGame::passMidnight;

    void SetUp() override {
        LaunchedGame::SetUp();
        enterTown(Server::makeVeteran);
        OnlineManager::sharedManager()->userCreateUnionWithName("Cranes");
        settle();
        morning.emplace(server.role(user.userId));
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

    // A day's deeds, of every kind.
    void liveADay() {
        OnlineManager& online = *OnlineManager::sharedManager();
        HeroData& hero = *user.hero;

        // The guild's
        for (int gift = 0; gift < 3; ++gift) online.userUnionContribute(GuildDonation::inGold);
        online.userLearnNewUnionSkill(101);

        // The hero's
        const package_equipment_t weapon = hero.equipment.at(1), spare = user.bagEquips.begin()->second;
        online.equipmentStrengthenToOnline(weapon.key, weapon.item_id, false);
        online.equipmentStrengthenToOnline(weapon.key, weapon.item_id, false);
        online.userUpgradeSkillToOnline(1001, hero.getSKillLv(1001) + 1);
        online.nerveUpgradeToOnline(1, hero.getNerveLevel() + 1, false);
        online.userTrainToOnline(1, 1);
        online.userTrainConfirmToOnline();
        online.userProcessSword(SwordOperation::hide);
        online.userAstrology(1, 1);

        // The bag's and the shops'
        online.userBuyItemToOnline(21001, 3);
        online.userUseItem(0, 10002, 2);
        online.userExpandPackageToOnline(user.bagCapacity + 7);
        online.userSellItemToOnline(spare.key, spare.item_id, 1);
        online.userBuyEneryToOnline(20);
        online.userBuyRedHeart();

        // What others do in a fight
        online.userBattleStart(101, hero.getFightPoint());
        online.battleOverToOnline({.missionId = 101, .result = BattleReport::won, .hpPercent = 100});
        settle();

        // What he is given, and what he buys once
        for (const u32 fund : {0, 1}) online.userBuyFundWithType(fund);
        for (const u32 kind : {PlatformBonusType::levelTarget,
                               PlatformBonusType::fightTarget,
                               PlatformBonusType::secondRecharge,
                               PlatformBonusType::dailyVip,
                               PlatformBonusType::activeDegree,
                               PlatformBonusType::giveVip,
                               PlatformBonusType::loginDays})
            for (u32 id = 0; id < 4; ++id) online.userGetPlatformBonusToOnline(kind, id);
        online.userGetPlatformBonusToOnline(PlatformBonusType::missionStars, 0x101);
        settle();
        player.step(3);
    }

    // While it lies on the way back. Each time he begins as he was at first.
    void liveOnInWindowsAbove() {
        const auto tag = kUIMenuTag(shown()->tag);
        if (SubLayerManager::noInsertNav(tag)) return; // nobody returns to that
        const kUIMenuTag above = tag == MenuTag::recharge ? MenuTag::settings : MenuTag::recharge;
        Node* const window = game.showLayerWithMenuType(above, ShowSubLayerType::push);
        settle();
        server.edit(user.userId, [this](Server::Role& role) { role = *morning; });
        loseTheLine();
        passMidnight();
        if (above == MenuTag::recharge) player.tap("btnBuyGold6");
        settle();
        player.step(1);
        liveADay();
        window->removeFromParent();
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
        for (u32 gift = 0; gift < GuildDonation::aDay; ++gift)
            online.userUnionContribute(GuildDonation::inGold);
        settle();
        player.step(3); // past the tips
    }

    std::vector<QzSelectButton*> switches(bool areTabs) const {
        const auto isTab = [](const Node* node) {
            while (node && !dynamic_cast<const TabColumn*>(node)) node = node->getParent();
            return node != nullptr;
        };
        std::vector<QzSelectButton*> found;
        for (Node* const node : parts())
            if (auto* const button = dynamic_cast<QzSelectButton*>(node);
                button && button->getEnable() && isTab(node) == areTabs && (areTabs || node->isShown()))
                found.push_back(button);
        return found;
    }

    // What he has turned to and chosen: the tags.
    struct Hand {
        static constexpr int nothing = INT_MIN, theLast = INT_MAX;
        int tab = nothing, choice = nothing;
    };
    Hand hand() const {
        Hand held;
        const auto isOn = &QzSelectButton::getTurnOn;
        const auto tabs = switches(true), choices = switches(false);
        if (const auto tab = std::ranges::find_if(tabs, isOn); tab != tabs.end()) held.tab = (*tab)->tag;
        const auto choice = std::ranges::find_if(choices.rbegin(), choices.rend(), isOn);
        if (choice != choices.rend()) held.choice = (*choice)->tag;
        return held;
    }

    // And the ends of the lists, and half a word.
    void use(const Hand& held) {
        const auto press = [this](const std::vector<QzSelectButton*>& buttons, int tag) {
            const auto button = std::ranges::find(buttons, tag, &Node::tag);
            if (button == buttons.end()) return;
            (*button)->touchEnd();
            settle();
            player.step(3);
            settle();
        };
        press(switches(true), held.tab);
        const auto choices = switches(false);
        press(choices, held.choice == Hand::theLast && !choices.empty() ? choices.back()->tag : held.choice);
        for (Node* const node : parts()) {
            if (auto* const box = dynamic_cast<EditBox*>(node)) box->text = "half";
            if (auto* const pages = dynamic_cast<QzListScrollView*>(node)) {
                pages->setListIndex(0, false);
                if (pages->scrollDelegate) pages->scrollDelegate->scrollViewIndex(0);
            } else if (auto* const list = dynamic_cast<ScrollView*>(node)) {
                list->setOffset({0, 0});
            }
        }
        player.step(0.2);
    }

    std::optional<Server::Role> morning;

    std::vector<Ref<Node>> parts() const { return shown() ? partsOf(shown()) : std::vector<Ref<Node>>(); }

    std::string sight() const { return shown() ? sightOf(shown()) : ""; }
};

struct Occasion {
    const char* name;
    void (OpenWindow::*happens)();
    std::size_t share = 0, shares = 1; // of the windows: a test has ten minutes, also under an emulator
};

const Occasion occasions[] = {
    {"TheNewDay", &OpenWindow::passMidnight},
    {"ALostLine", &OpenWindow::loseTheLine},
    {"DeedsInWindowsAboveIt", &OpenWindow::liveOnInWindowsAbove, 0, 3},
    {"DeedsAboveTheNext", &OpenWindow::liveOnInWindowsAbove, 1, 3},
    {"DeedsAboveTheThird", &OpenWindow::liveOnInWindowsAbove, 2, 3},
};

std::string occasionName(const testing::TestParamInfo<Occasion>& occasion) { return occasion.param.name; }

struct WhileAWindowIsOpen : OpenWindow, testing::WithParamInterface<Occasion> {};
INSTANTIATE_TEST_SUITE_P(, WhileAWindowIsOpen, testing::ValuesIn(occasions), occasionName);

struct WhileHeIsAsked : WhileAWindowIsOpen {}; // over which no other window comes
INSTANTIATE_TEST_SUITE_P(, WhileHeIsAsked, testing::Values(occasions[0], occasions[1]), occasionName);

TEST_P(WhileAWindowIsOpen, NothingIsTakenFromThePlayersHand) {
    std::set<std::string> known; // to these, other tags lead too
    std::size_t number = 0;
    for (const MenuRoute& route : menuRoutes()) {
        SCOPED_TRACE(fmt::format("{} {}", int(route.tag), route.panelClass));
        if (route.tag == MenuTag::worldBoss) continue; // leads out of the town
        const bool isNew = known.insert(route.panelClass).second;
        if (number++ % GetParam().shares != GetParam().share) continue;
        std::size_t tabs = 1;
        for (std::size_t tab = 0; tab < tabs; ++tab) {
            SCOPED_TRACE(tab);
            spendTheDay();
            open(route.tag);
            if (!shown()) break;
            const auto offered = switches(true);
            if (isNew) tabs = offered.size();
            const int turnedTo = tab < offered.size() ? offered[tab]->tag : Hand::nothing;
            use({turnedTo, Hand::theLast});

            (this->*GetParam().happens)();
            settle();
            player.step(3);
            settle();
            const Hand held = hand();
            const bool hasNewGoods = route.tag == MenuTag::guildShop && held.choice == 0;
            if (held.tab != turnedTo || hasNewGoods) use(held); // what he had chosen has gone
            const std::string kept = sight();
            open(route.tag);
            use(held);
            EXPECT_EQ(kept, sight());
        }
    }
}

// What is paid for, or asked, and waits for his word.
TEST_P(WhileHeIsAsked, HisAnswerStillCounts) {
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

// What the server answered never came, and neither is the price gone. What he then does not want never comes
// back.
TEST_F(OpenWindow, ShowsAResultUntilHeHasAnsweredItAndNeverAgain) {
    const struct {
        kUIMenuTag window;
        const char *page, *deed, *refuse;
        u16 command, confirmation;
    } cases[] = {{MenuTag::smithy, "Wash", "BtnWash", "BtnCancel", Cmd::washEquipment, Cmd::washEquipment},
                 {MenuTag::role, "btnTrain", "BtnTrain", "BtnCancle", Cmd::train, Cmd::confirmTraining}};
    const auto cutTheReply = [this](u16 command, const char* button) {
        server.script(command, {.cutAfter = 4});
        player.tap(button);
        const auto isConnected = [] { return NetworkManager::shareNetworkManager()->isOnlineConnected(); };
        ASSERT_TRUE(player.waitUntil([&] { return !isConnected(); }));
        comeBack();
        expectAgreement(server);
    };
    const auto wealth = [this] {
        const Server::Role role = server.role(user.userId);
        return std::tuple(role.silver, role.gold, role.count(LIB_FORMULA::trainingPill));
    };
    for (const auto& [window, page, deed, refuse, command, confirmation] : cases) {
        SCOPED_TRACE(deed);
        open(window);
        player.tap(page);
        settle();
        const auto before = wealth();
        cutTheReply(command, deed);
        EXPECT_EQ(wealth(), before);

        player.tap(deed);
        settle();
        ASSERT_TRUE(player.find("BtnSave"));
        const auto paid = wealth();
        EXPECT_NE(paid, before);
        expectAgreement(server);

        logInAgain();
        open(window);
        player.tap(page);
        settle();
        player.tap(refuse);
        loseTheLine();
        settle();
        EXPECT_FALSE(player.find("BtnSave"));
        player.tap(deed);
        settle();
        EXPECT_NE(wealth(), paid) << "he gets what he did not want";

        cutTheReply(confirmation, "BtnSave");
        EXPECT_FALSE(player.find("BtnSave"));
        player.tap(deed);
        settle();
        player.tap("BtnSave");
        settle();
        EXPECT_FALSE(player.find("BtnSave"));
        expectAgreement(server);
    }
}

// Another device has played on meanwhile.
TEST_F(LaunchedTown, ShowsAfterALostLineWhatItWouldAfterALogin) {
    constexpr u32 coinwort = 10060;
    const auto tellStoryTo = [](Server::Role& role, u32 task) {
        std::erase_if(role.tasks_done, [=](u32 done) { return done > task; });
        role.progress.last_main_task = task;
    };
    enterTown([&](Server::Role& role) {
        Server::makeVeteran(role);
        tellStoryTo(role, 35);
        role.missions.clear();
        role.give(coinwort, 1);
    });
    const auto look = [this] {
        player.step(20); // until the bar has run, and the tips are gone
        settle();
        SubLayerManager::getInstance()->removeAllSubLayers();
        player.step(1);
        return sightOf(game.getCommunityLayer());
    };
    const std::string before = look();

    loseConnection();
    SecondPlayer other(server, credentials());
    other.ask(Cmd::plant, {.seed_id = coinwort, .land_id = 1});
    other.ask(Cmd::speedPlant,
              {.plant_id = coinwort, .land_id = 1, .gold_cost = Farm::ripeningGold(coinwort)});
    server.edit(user.userId, [&](Server::Role& role) {
        Server::Role veteran = role;
        Server::makeVeteran(veteran);
        role.missions = veteran.missions;
        role.exp += (GameData::getLVExp(71) - GameData::getLVExp(70)) / 2;
        tellStoryTo(role, 38);
    });
    comeBack();
    const std::string kept = look();
    EXPECT_NE(kept, before);
    logInAgain();
    EXPECT_EQ(kept, look());
}

TEST_F(LaunchedTown, LeadsWhoHasFoundedAGuildElsewhereFromTheListOfGuildsToTheHall) {
    enterTown(Server::makeVeteran);
    game.showLayerWithMenuType(MenuTag::guild, ShowSubLayerType::fresh);
    settle();
    loseConnection();
    SecondPlayer(server, credentials()).ask(Cmd::createGuild, {.name = "Cranes"});
    comeBack();
    player.step(0.5);
    EXPECT_TRUE(player.find("btnPublish"));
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

} // namespace
