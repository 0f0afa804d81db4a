// The behaviour trees of fighters that the computer leads. A node either judges or picks a policy.
#pragma once

#include "Utility/ConfReader.h"

// Where to go on when a judge has found this.
struct AIJudgeCondition_t {
    CONF_FIELDS((bool, judgeValue, required),
                (i32, childId), // a place in the same tree, counted from 1
                (i32, nextTreeID))
};

// An action, and the draws that choose it.
struct AIProbabilyState_t {
    CONF_FIELDS((i32, policyResult, required), (f32, randStart), (f32, randEnd), (i32, runFrames, 20))
};

struct AIJudge_t {
    CONF_FIELDS((i32, judgeType, required),
                (f32, judgeNorm), // what the condition is compared with
                (Elements<AIJudgeCondition_t>, judges, optional, "AI_JUDGE"))
};

// Has either judges or policies.
struct AIJudgeTreeNode_t : AIJudge_t {
    CONF_FIELDS((i32, nodeID, required))

    std::vector<AIProbabilyState_t> policies;
};

using AIJudgeTree = std::vector<AIJudgeTreeNode_t>;

class AIConfig {
public:
    bool loadFromFile(const std::string& path, bool scrambled = false);
    void unload();

    const AIJudgeTree* getAIFromID(u16 treeId) const;

private:
    RecordMap<u16, AIJudgeTree> trees;
};
