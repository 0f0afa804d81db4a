// The town's row of pulsing icons, one for each system message that waits: an escort was robbed, a reward is
// ready. A tap explains the message, and offers the way to its panel.
//
// It hears "USER_SYS_MSG_NOTE", "UPDATE_OTHER_MSG_NOTE" (a std::map<int, int>, values by type) and
// "USER_REMOVE_SYS_MSG_NOTE" (a type). The server's messages are in the settings until they are read.
#pragma once

#include "Network/Messages/Activity.h"
#include "engine/node.h"
#include "engine/notifications.h"

class CommonNoticeNode : public Node {
public:
    static CommonNoticeNode* create() { return new CommonNoticeNode; }

private:
    struct Message {
        int type; // a SysMsg
        int value;
    };

    CommonNoticeNode();

    void onGetSysMsgCbk(const cli_user_sys_msg_noti_out* news);
    void onAddOtherMsgCbk(const std::map<int, int>* values);
    void onRemoveMsgCbk(const int* type);
    void onNoticeClick(Node* icon);
    static void onViewMsgClick(int type);

    void pushMsg(int type, int value);
    void removeMsg(int type);
    void refreshNoticeIcon();
    void addIcon(int type, Point position);

    std::vector<Message> messages; // the oldest first, one of each type

    Observer fromServer{"USER_SYS_MSG_NOTE", this, &CommonNoticeNode::onGetSysMsgCbk};
    Observer fromTown{"UPDATE_OTHER_MSG_NOTE", this, &CommonNoticeNode::onAddOtherMsgCbk};
    Observer removals{"USER_REMOVE_SYS_MSG_NOTE", this, &CommonNoticeNode::onRemoveMsgCbk};
};
