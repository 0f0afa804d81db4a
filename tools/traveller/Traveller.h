// One player on the long road, from the title screen to the last bell, by his fingers alone. He follows the
// hand and the task guide, and does his chores before each fight. He fights by the pads until auto-fight
// opens. After a defeat he makes a few forays for what the smith lacks, and when his energy is gone he puts
// the phone away. A test takes him through the first town, and the bench all the way.
//
//     Traveller traveller(server);
//     traveller.signUp(2);
//     traveller.travelThrough(9);
//
// Whatever stops him is thrown, with what he has done last and what he sees.
#pragma once

#include "engine/object.h"
#include "host/Driver.h"
#include "tools/traveller/PadFighter.h"

#include <deque>
#include <set>

class BattleLayerBase;
class CommunityLayer;
class LocalServer;

class Traveller {
public:
    static constexpr int lastTask = 41;

    struct Journal {
        struct Fight {
            std::uint32_t mission, level, fightPoints;
            bool won;
            double seconds, lifeLeft; // a share
        };
        struct Stretch {
            double seconds = 0;
            int fights = 0;
        };

        std::vector<Fight> fights;
        std::set<int> stepsShown;            // of the tutorial
        std::vector<std::string> confusions; // where the hand has misled him
        double seconds = 0, secondsAway = 0; // all of them, and those without energy
        Stretch longestStretch;              // from one finished task to the next

        int defeats() const;
        int mostDefeatsInOneMission() const;
    };

    // The game is launched against this server, and both clocks stand: he moves them.
    explicit Traveller(LocalServer& server, bool isClumsy = false);

    void signUp(int hero); // a new account, and a hero of the kind 1, 2 or 3
    void travelThrough(int task);

    Journal journal;
    std::function<void(const std::string& deed)> watcher; // hears of each before it is done

private:
    // Each of these does one thing, or waits a moment.
    void takeATurn();
    bool readOn();
    bool followTheHand();
    void inBattle(BattleLayerBase& battle);
    void afterBattle(BattleLayerBase& battle);
    void inTheStreet(CommunityLayer& town);
    void inPanel(Node& panel);
    void inTalk(Node& talk);
    void inBag(Node& bag);
    void inSkills(Node& skills);
    void inSmithy(Node& smithy);
    void amongFollowers(Node& company);
    void atTea(Node& table);
    void leave(Node& panel);
    void rest();

    bool isReadyToFight() const;
    bool wantsForay() const;

    void tap(const Node* node);
    void tap(const std::string& name); // as soon as it is there
    bool tapFirstOf(std::initializer_list<const char*> names, Node& within);
    void turnToTab(const char* tabsName, int tab);
    void wait(double seconds);
    void note(const std::string& deed);
    void noteProgress();
    [[noreturn]] void giveUp(const std::string& why) const;

    LocalServer& server;
    Driver driver;
    PadFighter pads;

    const double setOutAt;
    std::int64_t serverSeconds = 0; // by which he has moved its clock
    int finishedTask = 0;
    int forays = 0; // that he still means to make before he tries the story again
    Journal::Stretch stretch;
    double stretchBegan = 0, lastNews = 0, lastTap = 0; // by the journal's seconds
    Weak<Node> countedBattle;
    std::deque<std::string> lastDeeds;
};
