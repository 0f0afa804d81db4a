/*
 * Steps the game's client by hand and keeps what it asks to have shown. The constructor shortens
 * the network's timings and points the overlay hooks at lists in the fixture, which a test reads
 * in place of a screen. The other waits are built on waitUntil(), which runs frames until a
 * condition holds; waitForMark() finds its mark through the log.
 */
#include "tests/support/online/GameClient.h"

#include "Network/CommandInfo.h"
#include "Network/DealErrorCode.h"
#include "Utility/LocalLanguage.h"
#include "tests/support/Sandbox.h"

using namespace std::chrono_literals;

std::string commandName(u16 command) {
    const CommandInfo* const known = findCommand(command);
    return known ? known->name : std::to_string(command);
}

void PrintTo(const Refusal& refusal, std::ostream* out) {
    *out << commandName(refusal.command);
    if (refusal.result == Refusal::lost) *out << " is lost";
    else *out << " is refused with " << refusal.result << ": " << DealErrorCode::textOf(refusal.result, {});
}

Ref<Heard> Heard::of(std::initializer_list<const char*> names) {
    const Ref<Heard> heard = new Heard;
    for (const char* name : names) {
        const auto note = [name](Heard* self, const Payload& news) {
            // The name is noted whatever the payload, in the order of posting; a refusal is kept
            // besides when the payload holds one.
            self->names.push_back(name);
            if (const auto* refusal = news.as<Refusal>()) self->refusals.push_back(*refusal);
        };
        heard->observers.push_back(
            std::make_unique<Observer>(name, heard, Callback<const Payload&>(&*heard, note)));
    }
    return heard;
}

GameClient::GameClient() {
    LocalLanguage::loadLocalString();
    online.logsMessages = true;
    NetworkManager::shareNetworkManager()->setTimings({.retry = 10ms, .giveUp = 100ms, .poll = 5ms});

    hooks.showWaiting = [this] { waitingShown = true; };
    hooks.removeWaiting = [this] { waitingShown = false; };
    hooks.showTip = [this](const std::string& text) { tips.push_back(text); };
    hooks.showBox = [this](const MessageBox& box) {
        boxes.push_back(box);
        return nullptr;
    };
    hooks.isBoxShown = [this](MessageBox::Tag tag) {
        return std::ranges::count(boxes, tag, &MessageBox::tag) > 0;
    };
    // Erasing the boxes here is what makes isBoxShown() answer false again.
    hooks.removeBox = [this](MessageBox::Tag tag) {
        std::erase_if(boxes, [&](const MessageBox& box) { return box.tag == tag; });
    };
}

void GameClient::waitUntil(const std::function<bool()>& done) {
    const auto deadline = std::chrono::steady_clock::now() + 10s;
    // A frame runs before each check, so even a condition that already holds costs one frame.
    for (Director::frame(0); !done(); Director::frame(0)) {
        if (std::chrono::steady_clock::now() > deadline)
            throw std::runtime_error("waited in vain" + testLines());
        std::this_thread::sleep_for(1ms);
    }
}

void GameClient::waitFor(ConnectStatus wanted) {
    waitUntil([&] { return status() == wanted; });
}

void GameClient::waitForMark(const std::function<void()>& sendMark) {
    // Capturing starts before the mark is sent, or its line could be missed.
    const LogCapture lines;
    sendMark();
    // Must match the client's log line letter for letter.
    const std::string seen = "unkown online cmdid " + std::to_string(endMark);
    waitUntil([&] { return lines.count(seen) > 0 || !isConnected(status()); });
}
