// The town, its panels and the way into a fight, as a veteran meets them.
#include "BattleScene/BattleLayerBase.h"
#include "Community/CmtLayer/CmtPlayersData.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Town.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/ArenaRules.h"
#include "UserData.h"
#include "bench/Bounds.h"
#include "bench/Veteran.h"
#include "engine/canvas.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/random.h"
#include "engine/touches.h"

#include <fmt/format.h>

#include <numeric>
#include <thread>

namespace {

// Measures what a player waits for on screen: frames of a busy town, the opening of panels, a long
// list, a burst of chat, the way into a fight and the fight itself. Most rows set up a Veteran,
// drive the game through it or through Director::frame, and hand their own seconds to the
// benchmark as manual time. Each then sets its result against a bound, often one frame at 60 a
// second, so that a ratio above 1 means slower than the bound. Several rows keep the slowest frame
// or panel instead of a mean, since one long frame is what a player notices.
constexpr double oneFrame = 1.0 / 60;

// They never rest. The driver's share is left out.
void townFrameWithThirtyWalkers(benchmark::State& state) {
    const Veteran veteran;
    // The scene is still visited in full each frame, but into a canvas that has no renderer behind
    // it.
    Director::setPresenter([](Scene* shown) {
        Canvas canvas(nullptr, Rect::of(Director::designSize()), 1);
        shown->visit(canvas);
    });
    // A fixed seed, so that every run sends the walkers the same ways.
    Dice dice(1);
    measureWithin(state, 0.002, [&] {
        // New places before every frame, so that no frame finds the walkers where the last one
        // left them.
        for (auto& [id, player] : CmtPlayersData::sharedInstance()->players)
            player.position = {dice.between(100, 900), dice.between(40, 300)};
        Director::frame(oneFrame);
    });
}

// Counts the node itself and everything below it, so a leaf gives 1.
std::size_t countNodes(const Node* node) {
    std::size_t count = 1;
    for (const Node* child : node->getChildren()) count += countNodes(child);
    return count;
}

// From its files, until it shows what the server has answered. Each is opened in three visits to the town,
// and its best time counts: a busy machine only ever adds.
void openTheSlowestPanel(benchmark::State& state) {
    Veteran veteran;
    std::map<std::pair<kUIMenuTag, std::string>, double> best;
    std::vector<std::pair<double, std::string>> pages;
    for (auto _ : state) {
        for (int visit = 0; visit < 3; ++visit) {
            veteran.travelTo(Veteran::towns);
            veteran.visitEveryPanel([&](const Veteran::Page& page) {
                // The first visit inserts its time, later ones find it and can only lower it: 30,
                // 24 and 27 ms leave 24.
                double& seconds = best.try_emplace({page.tag, page.name}, page.seconds).first->second;
                seconds = std::min(seconds, page.seconds);
            });
        }
        // The time goes first in the pair, so that the sort puts the slowest page in front.
        for (const auto& [page, seconds] : best) pages.emplace_back(seconds, page.second);
        std::ranges::sort(pages, std::greater());
        state.SetIterationTime(pages.front().first);
    }
    for (const auto& [seconds, name] : std::span(pages).first(5))
        fmt::print("{:6.1f} ms  {}\n", 1000 * seconds, name);
    state.counters["pages"] = double(pages.size());
    // The bound is two frames, about 33 ms: a page that takes 50 ms gives 1.5.
    reportRatio(state, pages.front().first / (2 * oneFrame), 1);
}

// That of the real ones which comes nearest.
void openAPanelOfTwoHundredNodes(benchmark::State& state) {
    Veteran veteran;
    std::map<std::size_t, Veteran::Page> bySize;
    veteran.visitEveryPanel([&](const Veteran::Page& page) {
        // Pages are opened again below by their tag alone, which says nothing of a tab, so those
        // are left out.
        if (page.name.find(", tab") != page.name.npos) return;
        // Of several panels with the same number of nodes, the first one visited is kept.
        bySize.emplace(countNodes(GameManager::sharedInstance()->getCommunityLayer()->getMenuNode()), page);
    });
    // The smallest size that is not below 200: of 180, 230 and 310 nodes it takes 230.
    const auto& [nodes, page] = *bySize.lower_bound(200);

    double spent = 0;
    for (auto _ : state) {
        const double seconds = veteran.open(page.tag);
        state.SetIterationTime(seconds);
        spent += seconds;
        // Closed outside the measured time, so that the next round opens the panel afresh.
        veteran.closePanel();
    }
    state.SetLabel(page.name);
    state.counters["nodes"] = double(nodes);
    reportRatio(state, spent / double(state.iterations()) / oneFrame, 1);
}

// The heroes' ranking: swipe after swipe, each row seen for the first time. The ratio is the slowest frame's.
void scrollAThousandRows(benchmark::State& state) {
    cli_user_rank_info_out ranking{.rank_kind = RankKind::fightPoints};
    for (u32 rank = 1; rank <= 1000; ++rank) {
        // Level and score fall with the rank: the first has level 80 and 199,903 points, the last
        // level 30 and 103,000.
        ranking.ranks.push_back({.rank = rank,
                                 .user_id = 500'000 + rank,
                                 .unit_id = u16(1 + rank % 3),
                                 .level = u16(80 - rank / 20),
                                 .nick = "少侠 Wanderer " + std::to_string(rank),
                                 .score = 200'000 - 97 * rank});
    }
    Veteran veteran;
    // The answer must be in place before the panel opens and asks for it.
    veteran.server.reply(Cmd::getRanking, ranking);
    veteran.open(MenuTag::rankings);
    const Node* const list = Driver::find(Driver::Name{"Ranks"});

    double slowest = 0;
    const auto frame = [&](const std::function<void()>& input = {}) {
        slowest = std::max(slowest, busySecondsFor([&] { Director::frame(oneFrame, input); }));
    };
    const Rect box = list->getWorldBox();
    for (auto _ : state) {
        // Goes on until the last row's nick is on the screen. The limit of 1000 swipes turns a
        // list that is stuck into an error instead of an endless loop.
        for (int swipes = 0; !Driver::find(Driver::Text{ranking.ranks.back().nick.str()}); ++swipes) {
            if (swipes == 1000) return state.SkipWithError("the list does not scroll");
            frame([&] { Touches::begin(0, box.at({0.5f, 0.05f})); });
            // Six moves, from 0.2 to 0.95 of the box, each in a frame of its own. With the touch,
            // the release and the coasting, a swipe takes 28 frames.
            for (float y = 0.2f; y < 1; y += 0.15f) frame([&] { Touches::move(0, box.at({0.5f, y})); });
            frame([&] { Touches::end(0, box.at({0.5f, 0.95f})); });
            for (int coasting = 0; coasting < 20; ++coasting) frame();
        }
        state.SetIterationTime(slowest);
    }
    reportRatio(state, slowest / oneFrame, 1);
}

// They have waited for the game, and come in one frame while the chat is open. The disk counts, so this goes
// by the clock.
void twoHundredLinesOfChat(benchmark::State& state) {
    constexpr int lines = 200;
    const UserData& user = *UserData::sharedInstance();
    Veteran veteran;
    veteran.open(MenuTag::chat);
    double slowest = 0;
    for (auto _ : state) {
        // The last line's text is its number, 200, which no other line has, so finding it shows
        // that the last one has come.
        const auto isLast = [](const auto& entry) { return entry.second.Msg == std::to_string(lines); };
        for (int number = 1; number <= lines; ++number) {
            const std::string text =
                number < lines ? "How about a duel at the bridge?" : std::to_string(number);
            veteran.server.push(Cmd::chat,
                                {.sender_id = 500'000,
                                 .nick = "Wanderer",
                                 .level = 60,
                                 .unit_id = 2,
                                 .time = u32(Clock::now()) + number,
                                 .kind = 1,
                                 .text = text});
        }
        // No frame runs meanwhile, so the lines pile up instead of being taken a few at a time.
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        while (std::ranges::none_of(user.globalMessages, isLast))
            slowest = std::max(slowest, secondsFor([] { Director::frame(oneFrame); }));
        // Two more seconds of game time, so that work put off to later frames counts too.
        for (int after = 0; after < 120; ++after)
            slowest = std::max(slowest, secondsFor([] { Director::frame(oneFrame); }));
        state.SetIterationTime(slowest);
    }
    reportRatio(state, slowest / 0.05, 1);
}

// The slowest of the five towns' last missions. The loading screen reads one sheet a frame, and the pauses
// between those frames do not count.
void fromTheTapToTheFight(benchmark::State& state) {
    Veteran veteran;
    double slowest = 0;
    for (auto _ : state) {
        for (const auto& [id, map] : GameData::pMapConf->getMaps()) {
            // The chapter count as the second number picks the last mission of this town for the
            // panel opened next.
            UserData::sharedInstance()->chapter = {i32(id), i32(map.chapters.size())};
            veteran.open(MenuTag::missions);
            // Looked up before the clock starts, so that only the tap and what follows it are
            // measured.
            const Point start = Driver::find(Driver::Name{"startBtn"})->getWorldBox().centre();
            slowest = std::max(slowest, busySecondsFor([&] {
                                   veteran.tap(start);
                                   veteran.waitForTheFight();
                               }));
            veteran.leaveTheFight();
        }
        state.SetIterationTime(slowest);
    }
    reportRatio(state, slowest / 0.3, 1);
}

// Up to its result. Its pictures are decoded while it runs.
void slowestFrameOfAFight(benchmark::State& state) {
    Veteran veteran;
    std::vector<double> frames;
    for (auto _ : state) {
        veteran.fight(507, [&](double seconds) {
            // There may be no battle layer yet, or no longer. Frames before and after the fighting
            // are dropped, so loading does not pass for a slow frame.
            const auto* const battle = GameManager::sharedInstance()->getBattleLayer<BattleLayerBase>();
            if (battle && battle->getWorld()->isFighting()) frames.push_back(seconds);
        });
        state.SetIterationTime(std::ranges::max(frames));
    }
    // The mean is only shown beside the result; the ratio goes by the slowest. Frames of 4, 5 and
    // 21 ms give a mean of 10 but a ratio of 1.26.
    state.counters["mean_ms"] = 1000 * std::reduce(frames.begin(), frames.end()) / double(frames.size());
    reportRatio(state, std::ranges::max(frames) / oneFrame, 1);
}

} // namespace

// 3600 frames are one minute of the game's time.
BENCHMARK(townFrameWithThirtyWalkers)->Unit(benchmark::kMillisecond)->Iterations(3600);
BENCHMARK(openTheSlowestPanel)->Unit(benchmark::kMillisecond)->Iterations(1)->UseManualTime();
BENCHMARK(openAPanelOfTwoHundredNodes)->Unit(benchmark::kMillisecond)->Iterations(20)->UseManualTime();
BENCHMARK(scrollAThousandRows)->Unit(benchmark::kMillisecond)->Iterations(1)->UseManualTime();
BENCHMARK(twoHundredLinesOfChat)->Unit(benchmark::kMillisecond)->Iterations(1)->UseManualTime();
BENCHMARK(fromTheTapToTheFight)->Unit(benchmark::kMillisecond)->Iterations(1)->UseManualTime();
BENCHMARK(slowestFrameOfAFight)->Unit(benchmark::kMillisecond)->Iterations(1)->UseManualTime();
