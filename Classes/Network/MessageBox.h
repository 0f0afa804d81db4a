// A question or a piece of news that the top overlay is asked to show in a box, its text centred. Plain
// values: any thread may make one.
#pragma once

#include <functional>
#include <string>

struct MessageBox {
    enum Kind { okOnly = 1, cancelOnly = 2, okAndCancel = 3 };
    enum Tag { untagged = -1, connectionLost = 255, kicked = 256, guildNews = 257 };

    Kind kind = okOnly;
    Tag tag = untagged;
    std::string title;
    std::string text;
    std::string okCaption; // empty: the box's own
    std::string cancelCaption;
    std::function<void()> onOk; // may be empty
    std::function<void()> onCancel;
    bool overWaiting = false; // can be answered while the waiting mark turns
};
