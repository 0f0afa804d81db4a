// What other threads want shown or done. Any thread may post; each frame the main thread takes one call, one
// tip and one box, so that a burst does not hold a frame up.
#pragma once

#include "Network/MessageBox.h"
#include "engine/notifications.h"

#include <deque>
#include <mutex>
#include <optional>

class MessageHandler : public Object {
public:
    static MessageHandler* shareMessageHandler(); // first called on the main thread

    void postFunc(std::function<void()> call);
    void postToast(std::string text);
    void postMsgBox(MessageBox box); // dropped while an earlier one waits, or stands unanswered

private:
    MessageHandler();

    void onTick();
    void onDealMsgBox();
    template <class T> std::optional<T> take(std::deque<T>& queue);

    std::mutex guard; // of these four
    std::deque<std::function<void()>> calls;
    std::deque<std::string> toasts;
    std::deque<MessageBox> boxes;
    bool boxFree = true;

    std::optional<Weak<Object>> shownBox;
    Observer answers;
};
