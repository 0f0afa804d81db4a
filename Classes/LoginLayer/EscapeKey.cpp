/*
 * Walks the running scene depth first and from front to back, and presses the first button that
 * closes something by sending a touch to its centre. Children are asked before their parent, so a
 * box goes before the panel it lies on. If the scene offers nothing to press, a running battle
 * gets the key; failing that, the result only tells whether the menu node still holds a panel.
 */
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

// By these names layouts call what closes a panel.
constexpr const char* closers[] = {
    "onClose", "onCloseClick", "onCancel", "onBack", "onBackGame", "onReturn", "onRetrun"};

// One that only tells something has but its own answer. Elsewhere the same names begin what costs something.
constexpr const char* soleAnswers[] = {"onSure", "onAward", "onBtnOK", "onKnowClick"};

bool canPress(const Node* button) { return button && button->isShown() && button->acceptsInput(); }

Node* closerOf(Node* node) {
    if (node->name == KeyNames::goOn) return node;
    if (auto* const box = dynamic_cast<BaseMessageBox*>(node)) return box->getWayOut();
    const auto* const panel = dynamic_cast<Binder*>(node);
    if (!panel) return nullptr;

    const auto buttonOf = [panel](const char* handler) -> Node* {
        const auto& handlers = panel->declaredHandlers();
        const auto found = std::ranges::find(handlers, handler, &Binder::Handler::name);
        return found == handlers.end() ? nullptr : found->button;
    };
    bool hasCloser = false;
    for (const char* name : closers) {
        Node* const button = buttonOf(name);
        if (canPress(button)) return button;
        // Remembers a closer that exists but cannot be pressed now. Such a panel is not to be
        // closed yet, so its sole answer is not pressed in its stead.
        hasCloser |= button != nullptr;
    }
    if (hasCloser) return nullptr;
    const auto answer =
        std::ranges::find_if(soleAnswers, [&](const char* name) { return canPress(buttonOf(name)); });
    return answer == std::end(soleAnswers) ? nullptr : buttonOf(*answer);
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
    // True even if something above the button took the touch: the key has been used.
    return true;
}

} // namespace

bool closeWhatIsOpen() {
    if (closeIn(Director::runningScene())) return true;
    if (auto* const battle = GameManager::sharedInstance()->getBattleLayer<Layer>())
        return battle->onBackKey(), true;
    // Nothing was pressed, yet a panel that is open still uses up the key, so that the question
    // whether to quit does not appear over it.
    const Node* const panels = panelHooks().menuNode();
    return panels && !panels->getChildren().empty();
}
