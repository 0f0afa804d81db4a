/*
 * Lets other threads hand work to the main thread through three queues under one mutex. A timer
 * drains them in onTick(), at most one entry of each per tick. Boxes go one at a time: boxFree is
 * cleared by a post and set again by onDealMsgBox(), on an answer or once the shown box is gone.
 */
#include "Network/MessageHandler.h"

#include "Network/NetworkHooks.h"
#include "engine/timers.h"

MessageHandler* MessageHandler::shareMessageHandler() {
    static auto* const instance = forever(new MessageHandler);
    return instance;
}

MessageHandler::MessageHandler() : answers("DEAL_MSG_BOX", this, &MessageHandler::onDealMsgBox) {
    scheduleFree(this, &MessageHandler::onTick, every(0.01));
}

void MessageHandler::postFunc(std::function<void()> call) {
    const std::scoped_lock lock(guard);
    if (call) calls.push_back(std::move(call));
}

void MessageHandler::postToast(std::string text) {
    const std::scoped_lock lock(guard);
    toasts.push_back(std::move(text));
}

void MessageHandler::postMsgBox(MessageBox box) {
    const std::scoped_lock lock(guard);
    // Cleared at the post, not at the showing: of two boxes posted in a row, the second is
    // dropped.
    if (std::exchange(boxFree, false)) boxes.push_back(std::move(box));
}

template <class T> std::optional<T> MessageHandler::take(std::deque<T>& queue) {
    // Released on return, so a call that is then run may itself post without locking the mutex
    // twice.
    const std::scoped_lock lock(guard);
    if (queue.empty()) return {};
    std::optional<T> oldest = std::move(queue.front());
    queue.pop_front();
    return oldest;
}

void MessageHandler::onTick() {
    if (shownBox && !*shownBox) onDealMsgBox(); // it went unanswered, with its scene

    if (const auto call = take(calls)) contained(*call);
    if (const auto toast = take(toasts)) networkHooks().showTip(*toast);
    if (const auto box = take(boxes)) shownBox = networkHooks().showBox(*box);
}

void MessageHandler::onDealMsgBox() {
    shownBox.reset();
    const std::scoped_lock lock(guard);
    boxFree = true;
}
