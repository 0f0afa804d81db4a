// The town's marquee: the server's broadcasts cross a dark strip, one after the other. They wait in the
// player's state, so those that come during a battle are shown after it.
#pragma once

#include "Network/NetworkHooks.h"
#include "engine/node.h"

class NoticeNode : public Node {
public:
    static NoticeNode* create() { return new NoticeNode; }

    static void fillNetworkHooks(); // at launch

    static bool pushNotice(const cli_user_chat_out& line); // false for a line that is no broadcast

private:
    NoticeNode();

    static std::optional<cli_user_chat_out> getNextNoticeAndRemove();
    static Node* createNotice(const cli_user_chat_out& line); // null when there is nothing to read

    void updateNotice();
    void moveShowOver();

    Node* strip; // visible while a notice moves
    Node* clipView;
};
