/*
 * Plays the game through its screen, one small turn at a time. travelThrough repeats two steps:
 * takeATurn looks at what is on the screen and hands it to one handler, and noteProgress then
 * checks the story and the limits. The handlers carry no plan from turn to turn: one opens a
 * panel, and a later turn finds it open and works in it. What they do remember is shared state,
 * chiefly the forays left, the current stretch and the time of the last news. Time moves through
 * wait, which also brings the journal and the server's clock up to date, and giveUp ends a
 * hopeless run by throwing.
 */
#include "tools/traveller/Traveller.h"

#include "BattleScene/BattleLayerBase.h"
#include "BattleScene/HeroSprite.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuTag.h"
#include "Controlls/QzToggleButton.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/MissionRules.h"
#include "Tutorial/Controls/AssistantControl.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/LaunchTutorial.h"
#include "Tutorial/MovieClip.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/StartTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "localserver/LocalServer.h"
#include "localserver/Role.h"
#include "tools/traveller/Chores.h"
#include "tools/traveller/Sight.h"

#include <fmt/ranges.h>

namespace {

// Seconds
constexpr double glanceTime = 0.2; // between two looks at a fight
constexpr double tapTime = 0.6;    // from one tap to the next
constexpr double lessonsPace = 10; // the longest that a lesson takes to bring its next hand
constexpr double patience = 600;   // without a fight's end or a finished task

// A defeat sets the count to this and does not add to it: with 3 forays left, another defeat makes
// it 4 again, not 7.
constexpr int foraysAfterDefeat = 4;
// The check is for more than this, so the hundredth fight still passes and the hundred and first
// ends the journey.
constexpr int hopeless = 100; // fights for one task
constexpr Point emptySky{240, 360};

UserData& me() { return *UserData::sharedInstance(); }

bool isKeptWaiting() { return QzTopLayer::getInstance()->getChildByTag(QzTopLayer::waitingTag); }
bool isTired() { return me().getEnery() < MissionRules::energyPerFight; }

// Null if no visible slot holds the item. The callers pass the result straight to tap, which gives
// up on null.
Node* slotOf(u32 itemId, Node* within) {
    return Sight::find<ItemView>([=](const ItemView& slot) { return slot.getItemId() == itemId; }, within);
}

Node* withText(const char* key) { return Driver::find(Driver::Text{LocalLanguage::getLocalString(key)}); }

// Falls back from the name to the shown text in quotes, then to the kind, so that a nameless node
// can still be told apart in the journal.
std::string describe(const Node& node) {
    if (!node.name.empty()) return node.name;
    return node.shownText().empty() ? Driver::kindOf(&node) : '"' + node.shownText() + '"';
}

} // namespace

int Traveller::Journal::defeats() const { return int(std::ranges::count(fights, false, &Fight::won)); }

// The sum adds 1 for a lost fight and 0 for a won one, and its new value is compared at once.
// Defeats in missions 5, 7 and 5 give 1, 1 and 2, so the answer is 2; without fights it is 0.
int Traveller::Journal::mostDefeatsInOneMission() const {
    std::map<u32, int> byMission;
    int most = 0;
    for (const Fight& fight : fights) most = std::max(most, byMission[fight.mission] += !fight.won);
    return most;
}

Traveller::Traveller(LocalServer& server, bool isClumsy)
    : server(server), pads(driver, isClumsy), setOutAt(Clock::elapsed()) {}

// The order is that of the screens: each tap by name waits for its button, so the next screen has
// time to come up.
void Traveller::signUp(int hero) {
    const auto fillIn = [this](const char* box, const char* text) {
        tap(box);
        driver.type(text);
    };
    tap("btn_Screen");
    tap("BtnRegister");
    fillIn("BoxName", "wanderer");
    fillIn("BoxPassword", "plum-blossom");
    fillIn("BoxAgain", "plum-blossom");
    tap("BtnRegist");
    tap("BtnEnter");
    tap(fmt::format("btn_role_{}", hero));
    tap("BtnDice");
    tap("BtnCreate");
}

// Returns at once if that task is already finished. Otherwise it ends with the task or with an
// exception from giveUp.
void Traveller::travelThrough(int task) {
    while (finishedTask < task) {
        takeATurn();
        noteProgress();
    }
}

void Traveller::takeATurn() {
    const GameManager& game = *GameManager::sharedInstance();
    auto* const battle = game.getBattleLayer<BattleLayerBase>();
    CommunityLayer* const town = game.getCommunityLayer();
    // In a battle the battle's hero decides alone, and the town is not asked. Both layers can
    // exist before their hero does, and the handlers below use him unchecked.
    const bool isLoading = battle ? !battle->getHero() : !town || !town->getHero();

    // Waiting here still counts against patience, so a load that never ends is stopped by
    // noteProgress.
    if (isLoading || isKeptWaiting()) return wait(glanceTime);
    if (battle) return inBattle(*battle);
    // Pages and the hand come before panels and the street, so a lesson is not cut short by
    // chores. Battles have left by now and make these checks themselves.
    if (readOn() || followTheHand()) return;

    // The last child is the panel on top; those beneath wait until it is gone.
    const std::vector<Node*> panels = town->getMenuNode()->getChildren();
    if (panels.empty()) inTheStreet(*town);
    else inPanel(*panels.back());
}

// Whatever only wants to be seen.
bool Traveller::readOn() {
    QzTopLayer* const top = QzTopLayer::getInstance();
    QzTutorialLayer* const tutorial = QzTutorialLayer::getInstance();
    const std::initializer_list<const Node*> pages = {top->getChildByTag(MovieClip::clipTag),
                                                      top->getChildByTag(QzTopLayer::cardRevealTag),
                                                      Sight::any<StartTutorialLayer>(tutorial),
                                                      Sight::any<LaunchTutorial>(tutorial),
                                                      Sight::any<AssistantControl>()};
    // With identity as the test, this finds the first pointer that is not null.
    const auto page = std::ranges::find_if(pages, std::identity());
    if (page == pages.end()) return false;

    // No pad may stay held while he reads, since the tap that follows is meant for the page.
    pads.letGo();
    note("reads " + describe(**page));
    driver.tap(emptySky);
    wait(tapTime);
    return true;
}

// But not the task guide's, to which he comes when nothing else is to be done in the street.
bool Traveller::followTheHand() {
    // The target is checked for null here, which is why it can be used freely below.
    const auto* const hand = Sight::find<ControlTipsEx>(
        [](const ControlTipsEx& one) { return one.getTarget() && one.getTarget()->name != "BtnTask"; });
    if (!hand) return false;

    const int step = TutorialManager::getInstance()->getCurStep();
    const Node* const target = hand->getTarget();
    const Point pointedAt = hand->toWorld({});
    // A misleading hand is written down but still followed, so the journey goes on and the journal
    // keeps the evidence.
    if (!target->isShown() || !target->acceptsInput() || !target->getWorldBox().contains(pointedAt))
        journal.confusions.push_back(fmt::format("Step {} points in vain at {}", step, describe(*target)));
    note("follows the hand");
    tap(target);
    return true;
}

// Fights

void Traveller::inBattle(BattleLayerBase& battle) {
    constexpr u32 autoFightLevel = 10;
    const BattleMapUnits& world = *battle.getWorld();
    if (!world.isFighting()) return afterBattle(battle);
    // Pages are looked for while the world stands still, so a running fight is not interrupted by
    // taps on the sky.
    if (world.getisStop() && readOn()) return;

    BattleUILayer& hud = *battle.getHud();
    const QzToggleButton* const autoFight = hud.getAutoFightButton();
    const Node* const lessonsPage = world.getisStop() ? withText("str_click_here") : nullptr;
    // The order matters: a lesson's page first, then letting go once the fight is decided, then
    // the pads below level 10. From level 10 on, auto-fight is tapped just while it is off, since
    // another tap would toggle it back.
    if (lessonsPage) tap(lessonsPage);
    else if (world.isOver()) pads.letGo();
    else if (me().hero->getLV() < autoFightLevel) pads.glance(world, hud);
    else if (autoFight->isShown() && !autoFight->getTurnOn()) tap(autoFight);
    wait(glanceTime);
}

void Traveller::afterBattle(BattleLayerBase& battle) {
    // The result screen lasts for several turns, but the exchange differs on the first one alone,
    // so each battle enters the journal once.
    if (std::exchange(countedBattle, &battle) != &battle) {
        const BattleMapUnits& world = *battle.getWorld();
        // Seconds are reckoned from frames at 60 a second: 5400 frames make 90 seconds.
        journal.fights.push_back({.mission = battle.getMissionId(),
                                  .level = me().hero->unit.getLV(),
                                  .fightPoints = u32(me().hero->getFightPoint()),
                                  .won = world.getState() == BattleMapUnits::State::won,
                                  .seconds = world.getFrameCount() / 60.0,
                                  .lifeLeft = battle.getHero()->getHpShare()});
        ++stretch.fights;
        if (!journal.fights.back().won) forays = foraysAfterDefeat;
        lastNews = journal.seconds;
        pads.letGo();
        return wait(tapTime);
    }
    if (readOn() || followTheHand()) return;

    // He takes the dial's free turn, waits until it stands, and goes home.
    const Node* const takeAll = Sight::named("BtnOk");
    // A button that is there but takes no input means that the dial still turns; leaving now would
    // be too early.
    const bool isDialTurning = takeAll && !takeAll->acceptsInput();
    if (isDialTurning) return wait(tapTime);
    // The dial stands before the ways out, or he would go home without his turn.
    if (tapFirstOf({"BtnDial", "BtnReturn2", "BtnReturn", "BtnClose"}, battle)) return;
    if (const Node* const ok = withText("word_ok")) tap(ok);
    else wait(tapTime);
}

// The town

void Traveller::inTheStreet(CommunityLayer& town) {
    const TutorialManager& tutorial = *TutorialManager::getInstance();
    // While the hero walks, a step is about to come or a tutorial node is up, a tap of his own
    // could cross the lesson, so he waits.
    const bool isLed = static_cast<const CmtHero*>(town.getHero())->isOnHisWay() ||
                       tutorial.isTownStepComing() || !QzTutorialLayer::getInstance()->getChildren().empty();
    if (isLed) return wait(tapTime);

    const auto open = [&](kUIMenuTag panel) {
        const Node* const button = town.getBtnLayer()->getBtnByTag(panel);
        // If the panel's button is hidden, he taps the toggle instead, and a later turn tries for
        // the panel again.
        tap(button && button->isShown() ? button : Sight::named("BtnToggle"));
    };
    // Chores come before rest, and rest before a foray, so he goes to fight with nothing left
    // undone and energy to spend.
    if (const kUIMenuTag chore = Chores::nextPanel(); chore != MenuTag::none) open(chore);
    else if (isTired()) rest();
    else if (wantsForay()) open(MenuTag::smithy);
    else tap("BtnTask");
}

bool Traveller::isReadyToFight() const { return Chores::nextPanel() == MenuTag::none && !isTired(); }
bool Traveller::wantsForay() const { return forays > 0 && Chores::lack() && isReadyToFight(); }

// Panels without a case of their own are simply left.
void Traveller::inPanel(Node& panel) {
    switch (panel.tag) {
    case MenuTag::levelUpGift:
        return tap("btnSure");
    case MenuTag::npcDialog:
        return inTalk(panel);
    case MenuTag::taskAward:
        return tap("BtnAction");
    case MenuTag::missions:
    case MenuTag::hardMissions:
        // If a chore has come up or his energy is short, he leaves, and the street sends him to
        // the chore or to rest.
        return isReadyToFight() ? tap("startBtn") : leave(panel);
    case MenuTag::bag:
        return inBag(panel);
    case MenuTag::skills:
        return inSkills(panel);
    case MenuTag::smithy:
        return inSmithy(panel);
    case MenuTag::followers:
        return amongFollowers(panel);
    case MenuTag::followerLevelUp:
        return atTea(panel);
    default:
        return leave(panel);
    }
}

void Traveller::inTalk(Node& talk) {
    // The choices are tagged with task numbers, so the current task picks the right one.
    const Node* const choice = Sight::named("Choices", &talk)->getChildByTag(me().ex->getCurTask());
    if (choice) tap(choice);
    else leave(talk);
}

void Traveller::inBag(Node& bag) {
    enum Tab { items, equipment };
    // Equipment goes first: a bundle is looked for when there is no piece to wear. The same test
    // then picks the tab and the button's label.
    const std::optional<u32> piece = Chores::pieceToWear(), thing = piece ? piece : Chores::bundleToOpen();
    if (!thing) return leave(bag);
    turnToTab("nodeMenu", piece ? equipment : items);
    tap(slotOf(*thing, Sight::named("nodeBag", &bag)));
    tap(withText(piece ? "equiptip_12" : "word_use"));
}

void Traveller::inSkills(Node& skills) {
    const std::optional<int> number = Chores::skillToRaise();
    if (!number) return leave(skills);
    if (const Node* const list = Sight::named("NormalSkill", &skills)) {
        tap(list->getChildByTag(*number));
        tap("BtnUpgrade");
    } else {
        // The list is not open yet; this opens it, and the next turn raises the skill.
        tap("BtnNormal");
    }
}

void Traveller::inSmithy(Node& smithy) {
    // Tabs here count from 1, unlike the bag's, which count from 0.
    enum Tab { strengthening = 1, upgrading };
    const auto choose = [this](Tab tab, int slot) {
        turnToTab("Tabs", tab);
        tap(fmt::format("Slot{}", slot));
    };
    // Upgrades come before strengthening, and a foray is considered when neither can be done.
    if (const std::optional<int> slot = Chores::slotToUpgrade()) {
        choose(upgrading, *slot);
        tap("BtnUpgrade");
        tap("BtnOk");
    } else if (const std::optional<int> weakest = Chores::slotToStrengthen()) {
        choose(strengthening, *weakest);
        tap("BtnStrengthen");
    } else if (wantsForay()) {
        const Chores::Lack lack = *Chores::lack();
        choose(upgrading, lack.slot);
        tap(fmt::format("Material{}", lack.material));
        tap(withText("CCBConcisePartLayer_tip_1")); // "Find it", which leads to the mission that drops it
        // Counted after the taps have succeeded. At 0, wantsForay is false and the street turns
        // back to the task guide.
        --forays;
    } else {
        leave(smithy);
    }
}

void Traveller::amongFollowers(Node& company) {
    if (!Chores::teaToServe()) return leave(company);
    // The rows are found by the fighter's shown name, so the text must match the item's name
    // exactly.
    const std::string name = GameData::getItem(Chores::fighter()->item_id)->item_name;
    tap(Sight::find<Node>([&](const Node& label) { return label.shownText() == name; }, &company));
    tap("btnLevelUp");
}

void Traveller::atTea(Node& table) {
    const std::optional<u32> tea = Chores::teaToServe();
    if (!tea) return leave(table);
    tap(slotOf(*tea, Sight::named("Store", &table)));
    tap("lvUpBtn");
    // Together with the pause inside tap this makes 1.8 seconds before he looks at the tea again.
    wait(2 * tapTime);
}

// Not at once: a lesson may be about to point at something.
void Traveller::leave(Node& panel) {
    const bool mayTeach = TutorialManager::getInstance()->getTutorialStatus() == Tutorial_status::show;
    // Neither this wait nor a tap on the sky renews lastTap, so the delay runs out: after a tap at
    // 100 seconds he may leave from 110 on.
    if (mayTeach && journal.seconds - lastTap < lessonsPace) return wait(tapTime);
    if (tapFirstOf({"BtnClose", "btnClose", "btn_close", "BtnLeave", "BtnBack", "BtnReturn"}, panel)) return;
    note("taps beside " + describe(panel));
    driver.tap(emptySky);
    wait(tapTime);
}

// Until his energy is full again.
void Traveller::rest() {
    // The division rounds down and the 1 makes up for it. If 45 were missing and a period gave 10,
    // it would be 1 + 4 = 5 periods; with 40 missing it is also 5, one to spare.
    const u32 periods = 1 + (me().getMaxEnery() - me().getEnery()) / MissionRules::energyPerPeriod;
    const double seconds = periods * MissionRules::energyPeriod;
    note("rests");
    Director::enterBackground();
    Clock::advance(seconds);
    // No time is played, but the journal and the server's clock catch up with the leap before the
    // game returns to the foreground.
    wait(0);
    Director::enterForeground();
    journal.secondsAway += seconds;
    // The hours away must not count against patience, which is far shorter than a long rest may
    // be.
    lastNews = journal.seconds;
    if (!driver.waitUntil(std::not_fn(isTired))) giveUp("his energy has not come back");
}

// His fingers

void Traveller::tap(const Node* node) {
    if (!node) giveUp("what he looks for is not there");
    // Noted before the tap, so that a report of failure includes the deed that led to it.
    note("taps " + describe(*node));
    driver.tap(node->getWorldBox().centre());
    wait(tapTime);
    // Taken after the pause, so the lesson's time in leave runs from the end of the tap.
    lastTap = journal.seconds;
}

void Traveller::tap(const std::string& name) {
    // A waiting sign holds him back even when the button is already visible. The node is then
    // looked up afresh for the tap.
    if (!driver.waitUntil([&] { return Sight::named(name) && !isKeptWaiting(); }))
        giveUp(name + " does not come");
    tap(Sight::named(name));
}

// The order of names is the order of preference, and buttons that take no input are passed over.
// False leaves the caller to try something else.
bool Traveller::tapFirstOf(std::initializer_list<const char*> names, Node& within) {
    for (const char* name : names)
        if (const Node* const button = Sight::named(name, &within); button && button->acceptsInput())
            return tap(button), true;
    return false;
}

void Traveller::turnToTab(const char* tabsName, int tab) {
    const auto* const tabs = Sight::named<TabColumn>(tabsName);
    // Does nothing if the tab is already chosen; missing tabs become a null, on which tap gives
    // up.
    if (!tabs || tabs->getSelected() != tab) tap(tabs ? tabs->getTab(tab) : nullptr);
}

// The server's clock keeps up with the game's.
void Traveller::wait(double seconds) {
    driver.step(seconds);
    journal.seconds = Clock::elapsed() - setOutAt;
    // The server gets whole seconds, and the fraction is not lost, because the total is compared
    // each time. At 2.7 seconds with 1 already passed on, it gets 1 more, and the 0.7 counts
    // towards the next.
    if (const i64 behind = i64(journal.seconds) - serverSeconds; behind > 0) {
        server.advanceTime(behind);
        serverSeconds += behind;
    }
}

// His journal

void Traveller::note(const std::string& deed) {
    // The oldest deed drops out at the thirteenth, which keeps giveUp's report short.
    constexpr std::size_t remembered = 12;
    if (watcher) watcher(deed);
    lastDeeds.push_back(deed);
    if (lastDeeds.size() > remembered) lastDeeds.pop_front();
}

void Traveller::noteProgress() {
    const TutorialManager& tutorial = *TutorialManager::getInstance();
    if (tutorial.getTutorialStatus() == Tutorial_status::show)
        journal.stepsShown.insert(tutorial.getCurStep());

    if (std::exchange(finishedTask, me().ex->lastMainTask) != finishedTask) {
        // The exchange closes one stretch and opens the next at the same moment: begun at 300 and
        // finished at 420, it lasted 120 seconds. Rests are included.
        stretch.seconds = journal.seconds - std::exchange(stretchBegan, journal.seconds);
        if (stretch.seconds > journal.longestStretch.seconds) journal.longestStretch = stretch;
        stretch = {};
        forays = 0;
        lastNews = journal.seconds;
    }
    if (journal.seconds - lastNews > patience) giveUp("he gets nowhere");
    if (stretch.fights > hopeless) giveUp("he is too weak");
}

void Traveller::giveUp(const std::string& why) const {
    std::vector<std::string> texts;
    // Gathers just the texts that are shown, so the message tells what a player would read at that
    // moment.
    for (const Node* node : Driver::nodes())
        if (node->isShown() && !node->shownText().empty()) texts.push_back(node->shownText());
    throw std::runtime_error(fmt::format("After task {}, at step {} of the tutorial, {}.\nHe {}.\nHe sees {}",
                                         finishedTask,
                                         TutorialManager::getInstance()->getCurStep(),
                                         why,
                                         fmt::join(lastDeeds, ", "),
                                         texts));
}
