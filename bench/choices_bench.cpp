// What a player's choices are worth: the same fights by the same hands, which differ in one habit. After a
// change to blows, skills or their cost, read the tables that this prints:
//
//     build/bin/bench --benchmark_filter=choices
#include "BattleScene/BattleLayerBase.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/UnitContainer.h"
#include "engine/director.h"
#include "host/Driver.h"
#include "tools/gallery/SampleFight.h"
#include "tools/gallery/SamplePlayer.h"
#include "tools/traveller/PadFighter.h"
#include "tools/traveller/Sight.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {

struct Habit {
    const char* name;
    int tapsASecond = 0; // else he holds the attack down
    std::vector<const char*> skills{};
    bool rolls = false, takesPills = false, bringsFriend = false;
};

const Habit holding{.name = "J held"}, tapping{.name = "4 taps a second", .tapsASecond = 4},
    casting{.name = "all skills", .skills = {"PadSkill4", "PadSkill3", "PadSkill2", "PadSkill1"}},
    rolling{.name = "rolls", .rolls = true};
const std::vector<Habit> otherHabits{
    {.name = "5 taps a second", .tapsASecond = 5},
    {.name = "3 taps a second", .tapsASecond = 3},
    {.name = "skill 1", .skills = {"PadSkill1"}},
    {.name = "skill 2", .skills = {"PadSkill2"}},
    {.name = "skill 3", .skills = {"PadSkill3"}},
    {.name = "skill 4", .skills = {"PadSkill4"}},
    {.name = "pills", .takesPills = true},
    {.name = "a friend", .bringsFriend = true},
};

// They look and decide five times a second, as people do.
class Hands {
public:
    Hands(SampleFight& fight, const Habit& habit)
        : world(fight.world()), hero(fight.hero()), hud(*fight.layer().getHud()), habit(habit) {}

    void act(int frame) {
        constexpr int framesOfAGlance = 12, framesOfATap = 6;
        if (frame % framesOfAGlance == 0) decide();
        strikingFor = strikes ? strikingFor + 1 : -1;
        const bool isUp = habit.tapsASecond > 0 && strikingFor % (60 / habit.tapsASecond) >= framesOfATap;
        press(striking, strikes && !isUp ? "PadAttack" : "");
    }

private:
    enum Finger { walking = 1, striking };

    void decide() {
        constexpr float armsLength = 120, underfoot = 15;
        const float way = PadFighter::wayToNearestFoe(world).value_or(2 * armsLength); // else onward
        const bool isBehindHim = std::abs(way) > underfoot && (way < 0) != hero.isFlipX();
        strikes = std::abs(way) <= armsLength && !isBehindHim;
        if (habit.rolls && rollsAway()) return;
        press(walking, strikes ? "" : way < 0 ? "PadLeft" : "PadRight");
        if (!strikes) return;

        if (habit.takesPills && hero.getHpShare() < 0.25) post("AI_EAT_MED_NOTE");
        for (const char* skill : habit.skills)
            if (tapIfReady(skill)) return;
    }

    // From an art, which is wound up for long. He lets go of the arrow at his next glance.
    bool rollsAway() {
        for (const AiUnitSprite* foe : world.monsters().all()) {
            const float way = foe->position.x - hero.position.x;
            if (foe->getAction() != RoleAction::skillBegin || std::abs(way) >= 200) continue;
            press(walking, way > 0 ? "PadLeft" : "PadRight");
            return tapIfReady("PadRoll");
        }
        return false;
    }

    bool tapIfReady(const char* pad) {
        return PadFighter::tapIfReady(driver, Sight::named<QzScaleButton>(pad, &hud));
    }

    void press(Finger finger, const std::string& pad) {
        if (std::exchange(under[finger], pad) == pad) return;
        driver.release(finger);
        if (!pad.empty()) driver.press(finger, Sight::named(pad, &hud)->getWorldBox().centre());
    }

    const BattleMapUnits& world;
    HeroSprite& hero;
    BattleUILayer& hud;
    const Habit& habit;
    Driver driver;
    std::map<Finger, std::string> under; // the pad that it holds down
    bool strikes = false;
    int strikingFor = -1; // frames
};

// Of many fights: the share that was won, and averages.
struct Worth {
    double won = 0, seconds = 0, life = 0;
};

Worth tryOut(u32 mission, const SampleHero& hero, const Habit& habit) {
    constexpr u32 fights = 48;
    Worth worth;
    for (u32 seed = 1; seed <= fights; ++seed) {
        FightPlan plan{.mission = mission, .hero = hero, .seed = seed, .hands = FightPlan::none};
        if (habit.bringsFriend) plan.options.companion = hero.asFighter();
        SampleFight fight(plan);
        Hands hands(fight, habit);
        for (int frame = 0; !fight.hasEnded(); ++frame) {
            hands.act(frame);
            fight.step();
        }
        const FightOutcome outcome = fight.play(0);
        worth.won += double(outcome.end == FightOutcome::won) / fights;
        worth.seconds += outcome.seconds() / fights;
        worth.life += outcome.life / fights;
    }
    return worth;
}

// Who taps wins as often as who holds, but for chance, and hardly later. Chance weighs most where a fight is
// open.
bool tappingPays(const Worth& taps, const Worth& held) {
    const double chance = held.won < 0.8 ? 0.3 : 0.2;
    return taps.won >= held.won - chance && taps.seconds <= 1.25 * held.seconds;
}

// Skills win sooner and cost no life. Where holding alone often loses, they win more.
bool skillsPay(const Worth& cast, const Worth& held) {
    if (held.won < 0.8) return cast.won >= held.won + 0.2;
    return cast.won >= held.won && cast.seconds <= 0.9 * held.seconds && cast.life >= held.life - 0.04;
}

// Who rolls away from each art loses no life by it, but for chance.
bool rollingPays(const Worth& rolls, const Worth& held) { return rolls.life >= held.life - 0.04; }

// The arguments are a mission and the hero's level.
void choices(benchmark::State& state) {
    constexpr u32 heroes = 3;
    loadSamplePlayer();
    int faults = 0;
    for (auto _ : state) {
        fmt::print("{}, level {}:  won  seconds  life %, by hero\n", state.range(0), state.range(1));
        const auto tryAll = [&](const Habit& habit, auto&& isFair) {
            std::array<Worth, heroes> all;
            bool holds = true;
            fmt::print("{:<18}", habit.name);
            for (u32 i = 0; i < heroes; ++i) {
                const SampleHero hero{.job = 1 + i, .level = u32(state.range(1))};
                all[i] = tryOut(u32(state.range(0)), hero, habit);
                holds &= isFair(i, all[i]);
                fmt::print("{:6.0f} % {:4.0f} {:4.0f}", 100 * all[i].won, all[i].seconds, 100 * all[i].life);
            }
            fmt::print("{}\n", holds ? "" : "  LOSES");
            faults += !holds;
            return all;
        };
        const auto held = tryAll(holding, [](u32, const Worth&) { return true; });
        tryAll(tapping, [&](u32 i, const Worth& worth) { return tappingPays(worth, held[i]); });
        tryAll(casting, [&](u32 i, const Worth& worth) { return skillsPay(worth, held[i]); });
        tryAll(rolling, [&](u32 i, const Worth& worth) { return rollingPays(worth, held[i]); });
        for (const Habit& habit : otherHabits) tryAll(habit, [](u32, const Worth&) { return true; });
    }
    state.counters["faults"] = faults;
    Director::shutDown();
}

} // namespace

// The story's three thirds, and its last fight without a medicine.
BENCHMARK(choices)
    ->Args({202, 12})
    ->Args({401, 36})
    ->Args({505, 65})
    ->Args({507, 70})
    ->Unit(benchmark::kSecond)
    ->Iterations(1);
