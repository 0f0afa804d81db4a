/*
 * Plays a rich player's session without a person, and measures its frames and its heap. The
 * constructors open a tiny screen, log a veteran in, found a union and move to a crowded town;
 * after that panels can be opened and fights fought. Input goes through act(), which runs frames
 * until the game awaits nothing more, so that each step starts from a settled state. Times are the
 * processor time of this thread. Each fight ends back in the town, where the next step begins.
 */
#include "bench/Veteran.h"

#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayerBase.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/UnitKinds.h"
#include "Community/CmtLayer/CmtPlayersData.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/TabColumn.h"
#include "Community/MenuRoutes.h"
#include "Community/SubLayerManager.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Battle.h"
#include "Network/NetworkManager.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "bench/Bounds.h"
#include "engine/audio.h"
#include "engine/canvas.h"
#include "engine/director.h"
#include "engine/main_thread.h"
#include "engine/screen.h"
#include "engine/settings.h"
#include "localserver/Heroes.h"
#include "localserver/World.h"

#include <SDL_render.h>
#include <fmt/format.h>
#include <malloc.h>

namespace {

GameManager& gameManager() { return *GameManager::sharedInstance(); }
BattleLayerBase* runningBattle() { return gameManager().getBattleLayer<BattleLayerBase>(); }

void drawOnOnePixel(Node* scene) {
    // The canvas lives as long as the if statement and is gone before the pixel is read. Without a
    // scene nothing is visited, and the call just waits for the driver.
    if (Canvas canvas(Screen::renderer(), Rect::of(Director::designSize()), 1); scene) scene->visit(canvas);
    const SDL_Rect all{0, 0, 1, 1};
    Rgba pixel; // asking for it waits until the driver has drawn, and let go of what it had queued
    SDL_RenderReadPixels(Screen::renderer(), &all, SDL_PIXELFORMAT_RGBA32, &pixel, sizeof pixel);
}

double wholeHeapMegabytes() {
    const auto heap = mallinfo2();
    // Large blocks that malloc maps on their own are not in uordblks, so hblkhd is added.
    return double(heap.uordblks + heap.hblkhd) / (1 << 20);
}

std::vector<Weak<QzSelectButton>> tabsShown() {
    std::vector<Weak<QzSelectButton>> tabs;
    for (Node* node : Driver::nodes()) {
        auto* const column = dynamic_cast<TabColumn*>(node);
        if (!column || !column->isShown()) continue;
        // A node counts when its column gives that very node for its tag; other nodes with the
        // same tag fall out.
        for (Node* part : Driver::nodes())
            if (part == column->getTab(part->tag)) tabs.emplace_back(column->getTab(part->tag));
    }
    return tabs;
}

// A hero of another kind than the veteran's, who brings his own sheets.
Fighter friendOfTheVeteran() {
    constexpr u32 job = 2;
    Fighter fighter{.unit = UserData::sharedInstance()->hero->unit};
    fighter.unit.unitId = fighter.unit.resourceId = job;
    for (u32 slot = 0; slot < fighter.skills.size(); ++slot)
        fighter.skills[slot] = SkillCode(job * 1000 + slot + 1, 1).number();
    return fighter;
}

} // namespace

OnePixelDevice::OnePixelDevice() {
    // SDL looks at this variable when sound is opened, so it must be set first.
    setenv("SDL_AUDIODRIVER", "dummy", true);
    if (!Screen::openOffscreen({1, 1}) || !Audio::openDevice())
        throw std::runtime_error("No screen or sound");
    Director::setPresenter(drawOnOnePixel);
    // One drawing before the measurement, so that what the driver allocates for it counts as the
    // device's own and is subtracted in heapMegabytes().
    drawOnOnePixel(nullptr);
    ownMegabytes = wholeHeapMegabytes();
}

OnePixelDevice::~OnePixelDevice() {
    // The presenter draws with the screen's renderer, so it goes before the screen does.
    Director::setPresenter({});
    Audio::closeDevice();
    Screen::close();
}

Veteran::Veteran() {
    logIn();
    act([] { OnlineManager::sharedManager()->userCreateUnionWithName("Bench"); });
    travelTo(towns);
}

void Veteran::logIn() {
    const Server::Credentials me = server.addPlayer("Li");
    // Also stores `userId`, by which travelTo() tells the player from the residents.
    server.edit(userId = me.userId, Server::makeVeteran);

    // The credentials go straight into UserData, and are complete before the connection is given
    // its address.
    UserData& user = *UserData::sharedInstance();
    user.accountId = me.accountId;
    user.sessionToken = me.token;
    user.zoneId = me.zoneId;
    user.loginRoleId = user.userId = me.userId;
    Settings::setInt(user.settingsKey("start"), 1); // he has seen the opening story
    NetworkManager::shareNetworkManager()->setOnlineIpAndPort("127.0.0.1", server.gamePort());
    waitForTheTown();
}

// Answers the busy seconds of the frames alone; the sleeping and the posted work between them are
// not counted.
double Veteran::act(const std::function<void()>& input) {
    server.forgetRequests();
    double seconds = busySecondsFor([&] { Director::frame(Director::frameInterval, input); });
    // An answer can make the next frame ask for more. Requests are forgotten at the start of each
    // round, so those found here are new ones, and the loop ends after a round that brought none.
    while (Awaited::any() || !server.requests().empty()) {
        server.forgetRequests();
        while (Awaited::any()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            runPostedWork();
        }
        seconds += busySecondsFor([] { Director::frame(Director::frameInterval); });
    }
    return seconds;
}

double Veteran::heapMegabytes() {
    // The server shares this heap, and the requests it has kept must not count as the game's
    // memory.
    server.forgetRequests();
    return wholeHeapMegabytes() - ownMegabytes;
}

// The town

void Veteran::waitForTheTown() {
    await("the town",
          [] { return gameManager().getCommunityLayer() && gameManager().getCommunityLayer()->getHero(); });
    step(1);
    // Arriving may have opened a panel; the steps that follow start without one.
    closePanel();
}

void Veteran::travelTo(u32 town) {
    server.edit([&](Server::World& world) {
        for (int spot = 0; auto& [id, presence] : world.online) {
            if (id == userId) continue;
            // Spreads the residents in three rows: spot 0 stands at (60, 70), 1 at (85, 125), 2 at
            // (110, 180) and 3 at (135, 70). The player is passed over and uses up no spot.
            presence = {.town = town, .x = 60.f + 25 * spot, .y = 70.f + 55 * (spot % 3)};
            ++spot;
        }
    });
    UserData::sharedInstance()->curMapId = town;
    gameManager().exitWorldBossCommunity(false);
    waitForTheTown();
    // Figures from a town with fewer players would look too good, so the run ends here.
    if (CmtPlayersData::sharedInstance()->players.size() < CmtPlayersData::capacity)
        throw std::runtime_error("the town is not full");
}

double Veteran::open(kUIMenuTag tag) {
    return act([tag] { gameManager().showLayerWithMenuType(tag, ShowSubLayerType::fresh); });
}

void Veteran::closePanel() {
    act([] { SubLayerManager::getInstance()->removeAllSubLayers(); });
}

void Veteran::visitEveryPanel(const std::function<void(const Page&)>& seen) {
    for (const MenuRoute& route : menuRoutes()) {
        // Leaves out routes without a class name, and those whose tag leads to another route:
        // open() goes by the tag and would show that one's panel.
        if (!*route.panelClass || findMenuRoute(route.tag) != &route) continue;
        const auto show = [&](std::string name, double seconds) {
            // The panel gets half a second to settle before it is looked at; `seconds` was
            // measured before that and does not include it.
            step(0.5);
            seen({route.tag, std::move(name), seconds});
        };
        show(route.panelClass, open(route.tag));
        // The list is made once, after the panel has opened. The references are weak because a
        // touch may rebuild the panel and destroy other tabs. The tab that is on has been seen
        // with the panel itself.
        for (const Weak<QzSelectButton>& tab : tabsShown()) {
            if (!tab || tab->getTurnOn()) continue;
            const std::string name = fmt::format("{}, tab {}", route.panelClass, tab->tag);
            show(name, act([&] { tab->touchEnd(); }));
        }
        closePanel();
    }
}

// Fights

void Veteran::fight(u32 mission, const std::function<void(double seconds)>& afterFrame) {
    const BattleOptions options{.type =
                                    mission == MissionId::temple ? BattleType::temple : BattleType::ordinary,
                                .companion = friendOfTheVeteran()};
    // Done before each fight, so that earlier ones cannot use up the energy or the bag: 30 cells
    // are free however many are taken.
    server.edit(userId, [](Server::Role& role) {
        role.energy = 100;
        role.bag_capacity = role.usedCells() + 30;
    });
    const auto enter = [&](Node*, const Payload& news) {
        enterBattle(mission, *news.as<cli_user_battle_start_out>(), options);
    };
    const Ref<Node> asker = Node::create();
    // Must listen before the request is sent. It stays until the end of this function, as do
    // `asker` and `options`, which the answer needs.
    const Observer granted("BATTLESTART_NOTE", asker, Callback<const Payload&>(&*asker, enter));
    OnlineManager::sharedManager()->userBattleStart(mission, 0);
    waitForTheFight();

    runningBattle()->getHero()->setAutoFight(true);
    const auto goesOn = [] { return runningBattle() && !runningBattle()->status.resultReceived; };
    for (int framesLeft = 3600; framesLeft > 0 && goesOn(); --framesLeft) { // the temple has no end
        // A hint holds the world until its tip is removed. Nobody touches the screen here, so the
        // remaining frames would pass in a standing fight.
        if (runningBattle()->getWorld()->isStoppedBy(StopReason::hint))
            runningBattle()->getHud()->removeTip();
        afterFrame(busySecondsFor([&] { step(Director::frameInterval); }));
    }
    step(1);
    leaveTheFight();
}

void Veteran::waitForTheFight() {
    // The layer can be there before its hero, and the hero is used next.
    await("the fight", [] { return runningBattle() && runningBattle()->getHero(); });
}

void Veteran::leaveTheFight() {
    // The game may have left the fight by itself; then there is only the town to wait for.
    if (runningBattle()) returnToTown();
    waitForTheTown();
}
