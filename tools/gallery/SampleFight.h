// A whole fight without a window and without a server, for the tests, the gallery and the bench. It enters
// the real scene, and steps the frames on the stopped clock.
//
//     const FightOutcome outcome = SampleFight({.mission = 203, .hero = {.job = 1, .level = 14}}).play();
#pragma once

#include "BattleScene/BattleConfig.h"
#include "Network/BattleReport.h"
#include "engine/object.h"

#include <functional>

class BattleLayerBase;
class BattleMapUnits;
class HeroSprite;
class Node;

struct SampleHero {
    // What he was given at the start, with his skills at level 1 and no medicine; what the practice server's
    // own heroes have, which is what the story pays for; or also the best that a smith and a master can make
    // of it.
    enum Outfit { starting, story, trained };

    u32 job = 2;
    u32 level = 1;
    Outfit outfit = story;
    bool follower = outfit != starting; // once the story has brought one

    void become() const;       // the player's hero
    Fighter asFighter() const; // another player's; it changes the player's as well
};

struct FightPlan {
    enum Hands { autoFight, holdsAttack, none };

    u32 mission = MissionId::duel;
    SampleHero hero;
    u32 seed = 1;
    Hands hands = autoFight;
    BattleOptions options;
    std::optional<SampleHero> opponent; // of a duel
    std::vector<item_unit_t> thiefPrizes{{0, 500}, {21001, 2}};
    int waves = INT32_MAX; // so many of the temple's count as a win
};

struct FightOutcome {
    enum End { undecided, won, lost, outOfTime };

    End end = undecided;
    int frames = 0;  // up to the last blow
    double life = 0; // the share that the hero has left
    BattleReport report;

    double seconds() const { return frames / 60.0; }
};

class SampleFight {
public:
    static constexpr double frameSeconds = 1.0 / 60;
    static constexpr int tenMinutes = 36'000;

    // Loaded, and just before its first frame. The gallery gives it a stage, in the place of its own scene.
    explicit SampleFight(const FightPlan& plan, Node* stage = nullptr);
    ~SampleFight();

    BattleLayerBase& layer() const;
    BattleMapUnits& world() const;
    HeroSprite& hero() const;

    void step(int frames = 1);
    bool stepUntil(const std::function<bool()>& condition, int mostFrames = tenMinutes);
    FightOutcome play(int mostFrames = tenMinutes); // to its end
    bool hasEnded() const;

private:
    class Referee;

    const FightPlan plan;
    const Ref<Referee> referee;
    Weak<BattleLayerBase> battle;
};
