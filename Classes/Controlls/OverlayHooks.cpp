/*
 * Connects the hook tables of the game, the network and the platform to the one top overlay, so
 * that their callers need none of its classes. Most entries only forward their arguments to
 * overlay(), which is asked for at each call and kept nowhere. A message box takes a longer way:
 * showBox() builds it from a plain description and gives it the tag by which isBoxShown and
 * removeBox search the overlay's children.
 */
#include "Controlls/OverlayHooks.h"

#include "Controlls/LayoutPanel.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "GameHooks.h"
#include "Network/NetworkHooks.h"
#include "platform/PlatformHooks.h"

namespace {

QzTopLayer* overlay() { return QzTopLayer::getInstance(); }

void showTip(const std::string& text) { overlay()->ShowTip(text); }
void showWaiting() { overlay()->ShowWaiting(); }
void removeWaiting() { overlay()->RemoveWaiting(); }

BaseMessageBox::Answer answerOf(const std::function<void()>& call) {
    // An empty function has to give an empty answer. Wrapped in the lambda it would look like a
    // real one, and throw std::bad_function_call when called.
    if (!call) return {};
    return {overlay(), [call](QzTopLayer*) { call(); }};
}

Object* showBox(const MessageBox& asked) {
    // The kind is converted by its value, so the numbers must mean the same on both sides.
    QzMessageBox* const box = QzMessageBox::create(QzMessageBox::Kind(asked.kind),
                                                   asked.title,
                                                   asked.text,
                                                   answerOf(asked.onOk),
                                                   answerOf(asked.onCancel));
    box->tag = asked.tag;
    box->setMsgAlignment(Align::centre);
    // Only a caption that was asked for replaces the one the box already has.
    if (!asked.okCaption.empty()) box->setOKBtnText(asked.okCaption);
    if (!asked.cancelCaption.empty()) box->setCancelBtnText(asked.cancelCaption);
    if (!asked.onOk) box->leaveByFirst();
    // One above the waiting mark, which would otherwise cover a box that needs an answer.
    if (asked.overWaiting) box->setZOrder(QzTopLayer::waitingZ + 1);
    box->showMessageBox();
    return box;
}

void showBindAccount() { overlay()->showPopupLayer("CCBPlayWithTry", {}, true); }

// Keeps every touch from what it covers, and goes with the first.
struct UntilTouched : Layer {
    explicit UntilTouched(Node* picture) {
        name = KeyNames::goOn;
        addChild(picture);
        setTouchEnabled(true);
    }
    // The picture is a child of this layer, and so leaves the screen with it.
    void touchEnded(const Touch&) override { removeFromParent(); }
};

} // namespace

// Only sets entries, and shows nothing itself. A second call sets the same ones again; entries
// that belong to others are left alone.
void fillOverlayHooks() {
    GameHooks& game = gameHooks();
    // The function is handed over, not its result: the overlay is not asked for until somebody
    // calls the hook.
    game.topOverlay = overlay;
    game.showTip = showTip;
    game.showBindAccount = showBindAccount;

    NetworkHooks& network = networkHooks();
    network.showWaiting = showWaiting;
    network.removeWaiting = removeWaiting;
    network.showTip = showTip;
    network.showRewardTip = [](const QzTopLayer::Items& items) { overlay()->ShowRewards(items); };
    network.showSimpleTip = [](const auto& lines, Color color) { overlay()->ShowSimpleTip(lines, color); };
    network.showAwardLayer = [](const auto& items, bool merge) { overlay()->ShowAwardLayer(items, merge); };
    network.showUpdate = [](int mode) { overlay()->ShowUpdate(mode); };
    network.goExit = [](const std::string& text) { overlay()->goExit(text); };
    network.showBox = showBox;
    network.isBoxShown = [](MessageBox::Tag tag) { return overlay()->getChildByTag(tag) != nullptr; };
    network.removeBox = [](MessageBox::Tag tag) { overlay()->removeChildByTag(tag); };

    PlatformHooks& platform = platformHooks();
    platform.showWaiting = showWaiting;
    platform.removeWaiting = removeWaiting;
    platform.showTip = showTip;
    platform.showUntilTouched = [](Node* picture) { overlay()->addChild(new UntilTouched(picture)); };
}
