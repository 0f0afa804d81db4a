#include "LoginLayer/EscapeKey.h"

#include "Community/Control/QzTipsLayer.h"
#include "Controlls/BaseMessageBox.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/QzButton.h"
#include "LoginLayer/GameManager.h"
#include "engine/director.h"

#include <algorithm>

namespace {

// By these names layouts call what closes a panel. One that only tells something has but its own answer.
constexpr const char* closers[] = {"onClose",
                                   "onCloseClick",
                                   "onCancel",
                                   "onBack",
                                   "onBackGame",
                                   "onReturn",
                                   "onRetrun",
                                   "onSure",
                                   "onAward",
                                   "onBtnOK",
                                   "onKnowClick"};

bool canPress(const Node* button) { return button && button->isShown() && button->acceptsInput(); }

Node* closerOf(Node* node) {
    if (node->name == KeyNames::goOn) return node;
    if (auto* const box = dynamic_cast<BaseMessageBox*>(node)) return box->getWayOut();
    const auto* const panel = dynamic_cast<Binder*>(node);
    if (!panel) return nullptr;
    for (const char* name : closers) {
        const auto& handlers = panel->declaredHandlers();
        const auto handler = std::ranges::find(handlers, name, &Binder::Handler::name);
        if (handler != handlers.end() && canPress(handler->button)) return handler->button;
    }
    return nullptr;
}

// From the foremost node down.
bool closeIn(Node* node) {
    if (!node || !node->visible || !node->isOnStage()) return false;
    const std::vector<Node*> children = node->getChildren();
    if (std::any_of(children.rbegin(), children.rend(), closeIn)) return true;

    if (auto* const tips = dynamic_cast<QzTipsLayer*>(node)) return tips->removeFromParent(), true;
    Node* const button = closerOf(node);
    if (!canPress(button)) return false;

    // A finger does it, so that whatever covers the button has its say.
    constexpr int finger = -100;
    const Point place = button->getWorldBox().centre();
    Touches::begin(finger, place);
    Touches::end(finger, place);
    return true;
}

} // namespace

bool closeWhatIsOpen() {
    if (closeIn(Director::runningScene())) return true;
    if (auto* const battle = GameManager::sharedInstance()->getBattleLayer<Layer>())
        return battle->onBackKey(), true;
    const Node* const panels = panelHooks().menuNode();
    return panels && !panels->getChildren().empty();
}
