// Watches the player through the opening week, and notes in his state which of the day's three goals he has
// met. The town has one, unseen; what happens elsewhere reaches it through the hooks.
#pragma once

#include "engine/node.h"
#include "engine/notifications.h"

class ServerStartJudgeNode : public Node {
public:
    static ServerStartJudgeNode* create() { return new ServerStartJudgeNode; }
    static void fillHooks();

    void friendAdd();
    void maxEliteMissionChange(int missionId);
    void equipmentLvChange(int level);
    void nerveUpgrade(int level);
    void partnerExpChange();

private:
    ServerStartJudgeNode();

    void checkLevel();
    void checkSpending();
    void checkPartnerInPlay();

    Observer levels{"LVCHANGE_NOTE", this, &ServerStartJudgeNode::checkLevel};
    Observer partners{"PARTNER_ONPLAY_NOTE", this, &ServerStartJudgeNode::checkPartnerInPlay};
    Observer purse{"SETUSERATTR_NOTE", this, &ServerStartJudgeNode::checkSpending};
    Observer attributes{"ATTRBITECHANGE_NOTE", this, &ServerStartJudgeNode::checkSpending};
};
