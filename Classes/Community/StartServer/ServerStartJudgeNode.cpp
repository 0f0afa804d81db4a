/*
 * Compares what the player does with three goals for the current day of the opening, and sets a
 * bit in the day's word for each one met. Events arrive as notifications or through the feature
 * and game hooks, and each becomes a feat with an amount that judge holds against the day's row. A
 * goal newly met posts HAS_DAILY_NOTE. Apart from that, the best follower level is kept in the
 * openServer word, where the window of the follower goals reads it. fillHooks must have run before
 * events that come by hook can arrive.
 */
#include "Community/StartServer/ServerStartJudgeNode.h"

#include "Controlls/LayoutPanel.h"
#include "GameHooks.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/GameManager.h"
#include "UserData.h"
#include "Utility/Bits.h"

namespace {

// The amount that goes with a feat depends on its kind: a level, a mission's id, the gold spent so
// far, or a plain 1 for something that just happened.
enum class Feat {
    level,
    strengthening,
    mission,
    eliteMission,
    goldSpent,
    friendAdded,
    partnerInPlay,
    meridian,
    partnerLevel
};

// The default of 1 matches judge's default amount, so a goal without a number is met by the event
// itself.
struct DayGoal {
    Feat feat;
    i64 least = 1;
};

constexpr int firstGoalBit = 16;
// The row is openDay - 1, and the place in the row decides the bit: 16, 17 or 18, the same three
// on each day. Reordering a row would make bits already set stand for other goals.
constexpr DayGoal goalsByDay[][3] = {
    {{Feat::level, 20}, {Feat::strengthening, 11}, {Feat::mission, 117}},
    {{Feat::level, 25}, {Feat::strengthening, 21}, {Feat::eliteMission, 10001}},
    {{Feat::level, 30}, {Feat::strengthening, 31}, {Feat::goldSpent, 50}},
    {{Feat::friendAdded}, {Feat::eliteMission, 10004}, {Feat::level, 35}},
    {{Feat::level, 38}, {Feat::partnerInPlay}, {Feat::goldSpent, 100}},
    {{Feat::mission, 235}, {Feat::meridian, 7}, {Feat::goldSpent, 150}},
    {{Feat::goldSpent, 200}, {Feat::partnerLevel, 30}, {Feat::level, 40}},
};

// Whether that has just met one of today's goals.
bool meetsNewGoal(Feat feat, i64 amount) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    if (ex.openDay < 1 || ex.openDay > std::ssize(goalsByDay)) return false;

    const u32 before = ex.dayGoals;
    int bit = firstGoalBit;
    for (const DayGoal& goal : goalsByDay[ex.openDay - 1]) {
        // Reaching further also counts: elite mission 10004 meets the goal of 10001 on day 2.
        if (goal.feat == feat && amount >= goal.least) setBit(ex.dayGoals, bit);
        ++bit;
    }
    // On day 1, level 20 sets bit 16 and answers true. Level 21 sets the same bit again, the word
    // stays equal, and the answer is false, so a goal is announced once.
    return ex.dayGoals != before;
}

void judge(Feat feat, i64 amount = 1) {
    if (meetsNewGoal(feat, amount)) post("HAS_DAILY_NOTE");
}

} // namespace

// Catches up on feats that can be read from the player's state at any time; adding a friend, for
// instance, is seen only as it happens.
ServerStartJudgeNode::ServerStartJudgeNode() {
    judge(Feat::mission, UserDataEx::shareInstance()->getMaxMission());
    checkLevel();
    partnerExpChange();
}

void ServerStartJudgeNode::fillHooks() {
    // The node is looked up at each call and not captured, so the hooks outlive any one town. With
    // no node there, the cast gives null and the event is dropped.
    const auto inTown = [](auto check) {
        return [check](auto... arguments) {
            Node* const node = GameManager::sharedInstance()->getServerStartJudgeNode();
            if (auto* const found = dynamic_cast<ServerStartJudgeNode*>(node)) (found->*check)(arguments...);
        };
    };
    featureHooks().friendAdd = inTown(&ServerStartJudgeNode::friendAdd);
    featureHooks().maxEliteMissionChange = inTown(&ServerStartJudgeNode::maxEliteMissionChange);
    gameHooks().equipmentLvChange = inTown(&ServerStartJudgeNode::equipmentLvChange);
    gameHooks().nerveUpgrade = inTown(&ServerStartJudgeNode::nerveUpgrade);
    gameHooks().partnerExpChange = inTown(&ServerStartJudgeNode::partnerExpChange);
}

void ServerStartJudgeNode::checkLevel() { judge(Feat::level, UserData::sharedInstance()->hero->getLV()); }
void ServerStartJudgeNode::checkSpending() {
    judge(Feat::goldSpent, UserData::sharedInstance()->getCostGold());
}
void ServerStartJudgeNode::checkPartnerInPlay() { judge(Feat::partnerInPlay); }
void ServerStartJudgeNode::friendAdd() { judge(Feat::friendAdded); }
void ServerStartJudgeNode::maxEliteMissionChange(int missionId) { judge(Feat::eliteMission, missionId); }
void ServerStartJudgeNode::nerveUpgrade(int level) { judge(Feat::meridian, level); }

// Stronger gear may have brought a gift for fight points within reach, so this one always tells.
void ServerStartJudgeNode::equipmentLvChange(int level) {
    // The answer is dropped on purpose. Going through judge would post a second time whenever a
    // goal is met.
    meetsNewGoal(Feat::strengthening, level);
    post("HAS_DAILY_NOTE");
}

void ServerStartJudgeNode::partnerExpChange() {
    UserData& user = *UserData::sharedInstance();
    u32 best = 0;
    for (const PartnerData* partner : user.partners) best = std::max(best, partner->getLV());

    // The stored level only rises: with 28 stored, a best of 30 is written and announced, while a
    // best of 25 changes nothing. Without followers the best is 0.
    if (best > bitField(user.ex->openServer, 16, 8)) {
        setBitField(user.ex->openServer, 16, 8, best);
        post("HAS_DAILY_NOTE");
    }
    judge(Feat::partnerLevel, best);
}

CCB_PANEL(ServerStartJudgeNode)
