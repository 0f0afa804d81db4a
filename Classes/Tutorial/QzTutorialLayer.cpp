/*
 * Runs the overlay on which the tutorial points at controls, lets an assistant speak and shows its
 * popups in turn. A forced hand is watched each frame: followForcedControl() dims the screen and
 * lifts the control above the dimming once it shows, and undoes this when it is hidden or gone.
 * Popups wait in a queue until updateTutorial() finds the town free, and one is shown at a time.
 * The hand, the assistant and the popups are all children here, so clearing the overlay removes
 * them together; undim() has to come before that, to send a lifted control home.
 */
#include "Tutorial/QzTutorialLayer.h"

#include "Controlls/PanelHooks.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Bonus.h"
#include "Network/OnlineManager.h"
#include "Rules/GiftRules.h"
#include "Tutorial/Controls/AssistantControl.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/MovieClip.h"
#include "Tutorial/OperateTutorial.h"
#include "Tutorial/StartTutorialLayer.h"
#include "UserData.h"
#include "engine/settings.h"
#include "engine/timers.h"

namespace {

constexpr int overlayPriority = -100;
// The lifted control must stand above the dimming, and the hand above the control at which it
// points.
enum ZOrder { dimmingZ = 1, liftedZ = 3, handZ = 100, assistantZ = 300 };

TouchLayer* createBlocker(int priority) {
    TouchLayer* const blocker = TouchLayer::create();
    blocker->setPrority(priority);
    return blocker;
}

} // namespace

QzTutorialLayer* QzTutorialLayer::getInstance() {
    static auto* const instance = forever(new QzTutorialLayer);
    return instance;
}

QzTutorialLayer::QzTutorialLayer() {
    // Touches go on to the town below; only a blocker or a popup holds them back.
    swallowsTouches = false;
    setTouchPriority(overlayPriority);
    setTouchEnabled(true);
}

QzTutorialLayer::~QzTutorialLayer() = default;

void QzTutorialLayer::onEnter() {
    Layer::onEnter();
    schedule(this, &QzTutorialLayer::followForcedControl, everyFrame());
}

void QzTutorialLayer::onExit() {
    // While the overlay still has its children, so that a lifted control can return to its place.
    removeControlTip();
    Layer::onExit();
}

// The hands

void QzTutorialLayer::addControlTip(Node* control,
                                    const std::string& text,
                                    bool force,
                                    const NodeTipCtrlInfo& info) {
    if (control) undim(); // first, for it may be the lifted one
    // The parent is asked for after undim(): a lifted control whose home has gone is detached by
    // that, and is turned away here.
    if (!control || !control->getParent()) return logLine("Unusable Node!");

    if (!isTipShown()) handTip = addChild(ControlTipsEx::create(), handZ, handTipTag);
    handTip->bindTarget(control, text, info);
    forces = force;
    if (!force) return;

    // The assistant may have hidden the hand, and a hidden one is not forced.
    setControlTipVisible(true);
    // Dims at once instead of at the next frame.
    followForcedControl();
}

void QzTutorialLayer::addControlTip2(Node* control,
                                     const std::string& text,
                                     Node* parent,
                                     const NodeTipCtrlInfo& info) {
    // There is one such tip at a time. It may hang outside this overlay, so it is taken off
    // through its own pointer.
    if (boxTip) boxTip->detach();
    ControlTipsEx* const tip = ControlTipsEx::create();
    boxTip = tip;
    if (parent) parent->addChild(tip)->bindTarget(control, text, info);
    else tip->bindSiblingTarget(control, text, info);
}

void QzTutorialLayer::undim() {
    // Ending the lift is what puts the control back, with its old priority.
    lifted.reset();
    if (dimming) dimming->detach();
}

void QzTutorialLayer::removeControlTip() {
    // If the children were removed first, the lifted control would go with them, and LiftedControl
    // would no longer find it on the overlay to take it home.
    undim();
    if (boxTip) boxTip->detach();
    removeAllChildren();
}

void QzTutorialLayer::removeControlTipIn(const Node* panel) {
    // Goes up from the control to the root, so the hand goes if its control is the panel or lies
    // anywhere inside it. A lifted control hangs on the overlay instead; followForcedControl()
    // notices when its panel closes.
    for (const Node* node = getControlTipTarget(); node; node = node->getParent())
        if (node == panel) return handTip->detach();
}

// The dimming would otherwise lock the screen for good. What is only hidden is forced once it shows.
void QzTutorialLayer::followForcedControl() {
    if (lifted && lifted->isOrphaned()) {
        undim();
        if (handTip) handTip->detach();
    }
    // The hand and `forces` remain, so the control is lifted again when it reappears.
    if (lifted && !lifted->isShown()) undim();

    Node* const control = getControlTipTarget();
    if (!forces || lifted || !control || !handTip->visible || !control->isOnStage() || !control->isShown())
        return;
    // The blocker takes touches at -100 and the lifted control at -101, so the control gets them
    // first and nothing below the dimming does.
    dimming = addChild(createBlocker(overlayPriority), dimmingZ);
    dimming->addChild(ColorLayer::create({0, 0, 0, 128}));
    lifted.emplace(control, this, liftedZ, overlayPriority - 1);
}

// A hand that has been detached does not count, even if it still exists.
bool QzTutorialLayer::isTipShown() const { return handTip && handTip->getParent() == this; }

void QzTutorialLayer::setControlTipVisible(bool shown) {
    if (handTip) handTip->setVisible(shown);
    if (boxTip) boxTip->setVisible(shown);
}

void QzTutorialLayer::setControlTipPos(Point position) {
    if (handTip) handTip->position = position;
}

Point QzTutorialLayer::getControlTipPos() const { return handTip ? handTip->position : Point{}; }

Node* QzTutorialLayer::getControlTipTarget() const { return isTipShown() ? handTip->getTarget() : nullptr; }

// The assistant, and touches

void QzTutorialLayer::addAssistant(const std::string& text) {
    // An empty text changes nothing; an assistant who is already there keeps his words.
    if (text.empty()) return;
    setControlTipVisible(false);
    featureHooks().hideTaskTips();

    if (!assistant) assistant = addChild(AssistantControl::create(), assistantZ);
    assistant->setContent(text);
    assistant->dismissOnTouch();
    assistant->position = fromWorld(Global::_screen_middle);
}

void QzTutorialLayer::removeAssistant() {
    if (assistant) assistant->detach();
}

bool QzTutorialLayer::hasAssistant() const { return assistant; }

void QzTutorialLayer::setUITouchEnable(bool enable) {
    if (enable) removeChildByTag(blockerTag);
    else addChild(createBlocker(blockerPriority), 0, blockerTag);
}

void QzTutorialLayer::enableSwallowsTouches(bool swallow) {
    swallowsTouches = swallow;
    // Registers anew, so that the changed value takes hold for a layer that is already on the
    // stage.
    if (isOnStage()) registerForTouches();
}

// Popups

void QzTutorialLayer::showTutorialInArr(Node* next) {
    if (!next) return;
    queue.emplace_back(next);
    // This only clears the overlay for the newcomer; updateTutorial() brings it up.
    if (!isPopupShown()) showNextTutorial();
}

// Ends the current popup, and with it any hand, assistant or blocker. The next one follows from
// updateTutorial(), once the town is free.
void QzTutorialLayer::showNextTutorial() {
    popup = nullptr;
    undim();
    removeAllChildren();
}

void QzTutorialLayer::updateTutorial(float) {
    if (queue.empty() || isPopupShown()) return;
    const Node* const panels = panelHooks().menuNode();
    // Waits until no panel is open and no clip is playing, so that a popup does not cover them.
    if (panels && panels->getChildren().empty() &&
        !QzTopLayer::getInstance()->getChildByTag(MovieClip::clipTag))
        exeTutorial();
}

void QzTutorialLayer::exeTutorial() {
    // Keeps the node alive between leaving the queue and getting a parent.
    const Ref<Node> held = queue.front();
    queue.pop_front();
    Node* const next = held;
    popup = next;
    // A prompt has to block other touches and pop in, which its own show() does; other nodes are
    // just added.
    if (auto* prompt = dynamic_cast<OperateTutorial*>(next)) prompt->show(this);
    else addChild(next);
}

void QzTutorialLayer::clearTutorial() {
    // Before the children go, so that nothing is left to take the place of the popup removed with
    // them.
    queue.clear();
    removeControlTip();
}

// The opening story

bool QzTutorialLayer::showStartAni() {
    // True means that the story is on, whether it starts now or is already running.
    if (getChildByTag(storyTag)) return true;
    const UserData& player = *UserData::sharedInstance();
    const std::string seen = player.settingsKey("start");
    // Shown to a hero of level 1 who has not had it; the mark is kept under a key of the player's
    // own.
    if (Settings::getInt(seen) == 1 || player.hero->getLV() != 1) return false;

    addChild(StartTutorialLayer::create(), 0, storyTag);
    // Marked and written out when the story starts, so that leaving the game halfway does not
    // bring it, and the request for the welcome gift, a second time.
    Settings::setInt(seen, 1);
    Settings::flush();
    OnlineManager::sharedManager()->userGetPlatformBonusToOnline(PlatformBonusType::welcome,
                                                                 GiftRules::welcomeId);
    GameManager::sharedInstance()->setIsShowLvupAward(true);
    return true;
}
