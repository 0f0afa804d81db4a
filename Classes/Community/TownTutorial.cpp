#include "Community/TownTutorial.h"

#include "Community/CCBCommunityHeroSprite.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CommonPanelLayer.h"
#include "Community/CmtLayer/MenuBadges.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "HelpUtility.h"
#include "LoginLayer/FeatureHooks.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "Network/SwapResult.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Tutorial/LaunchTutorial.h"
#include "Tutorial/MenuFunctions.h"
#include "Tutorial/OperateTutorial.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/timers.h"

namespace {
// Where a function is found: by this button of the bar, in this menu. For some the button opens the pop-up.
struct FunctionWay {
    kUIMenuTag button = MenuTag::none, menu = MenuTag::none;

    explicit FunctionWay(int funcId) { button = kUIMenuTag(getButtonTag(funcId, menu)); }
    bool isInPopup() const { return button == MenuTag::functions && menu != MenuTag::none; }
};

int functionPointedAt(const TutorialConfig_t& conf, const OperateConfig_t& pointer) {
    return pointer.func_id ? pointer.func_id : conf.func_id;
}

// Holds the announcement of a function, until the first touch.
class LaunchTutorialLayer : public GrayLayer {
public:
    explicit LaunchTutorialLayer(int step) : popup(addChild(LaunchTutorial::create(step))) {
        name = KeyNames::goOn;
        setPrority(-100);
        addLabel(this,
                 LocalLanguage::getLocalString("click_screen_continue"),
                 20,
                 {Global::_screen_middle.x, 70},
                 Colors::gold);
    }

private:
    void onEnter() override {
        GrayLayer::onEnter();
        if (!popup) return;
        putAtScreenPoint(popup, Global::_screen_middle);
        popup->show();
    }

    bool touchBegan(const Touch&) override {
        QzTutorialLayer::getInstance()->showNextTutorial(); // which removes this
        TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
        return true;
    }

    LaunchTutorial* const popup;
};
} // namespace

void TownTutorial::start() {
    TutorialManager* const manager = TutorialManager::getInstance();
    manager->start(this);
    manager->setDelegate(this);
    schedule(this, &TownTutorial::dropAbandonedStep, every(0.5));
    schedule(this, &TownTutorial::giveDotBack, every(0.5));
}

// The player has pressed another button than the hand's, or closed a panel in the middle of its lesson.
// Nothing would end that step any more, and all later ones would wait behind it. So they would behind a hand
// that he leaves waiting.
void TownTutorial::dropAbandonedStep() {
    TutorialManager* const manager = TutorialManager::getInstance();
    QzTutorialLayer* const overlay = QzTutorialLayer::getInstance();
    const bool isInStreet = town->getMenuNode()->getChildren().empty();
    if (isInStreet && manager->isHandOvertaken()) overlay->removeControlTip();

    const bool showsSomething =
        flyingIcon || overlay->isInTutorialMode() || !overlay->getChildren().empty() || !isInStreet;
    if (showsSomething || manager->getTutorialStatus() != Tutorial_status::show ||
        manager->getNextTutorialStatus() != Tutorial_status::none)
        return;

    manager->setTutorialStatus(Tutorial_status::choose);
    featureHooks().checkShowTaskTips(true);
}

// The steps

// A step waits until the player is back in the street and has seen his rewards. Only the townsfolk are cut
// short for it.
void TownTutorial::onCheckTutorial(int step, int subStep) {
    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(step);
    const bool isBusy = flyingIcon || QzTutorialLayer::getInstance()->hasAssistant() ||
                        QzTopLayer::getInstance()->getChildByTag(QzTopLayer::waitingTag) || // for a reply
                        QzTopLayer::getInstance()->getChildByTag(MovieClip::clipTag) ||
                        QzTopLayer::getInstance()->areRewardsFlying() ||
                        std::ranges::any_of(town->getMenuNode()->getChildren(), [](const Node* panel) {
                            return panel->tag != MenuTag::npcDialog && panel->tag != MenuTag::taskAward;
                        });
    if (conf && conf->ui_id == uiId && (isBusy || isBagOnItsWay(*conf))) return;
    TutorialUIDelegate::onCheckTutorial(step, subStep);
}

// No server has to send the bag unasked, so a step that misses its items there asks once before it is
// dropped. A lost line does not end the wait, for the next login brings the bag.
bool TownTutorial::isBagOnItsWay(const TutorialConfig_t& conf) {
    if (conf.type != TutorialManager::itemStep || !isPointless(conf)) return false;
    if (std::exchange(bagAskedFor, conf.step) != conf.step) {
        awaitsBag = true;
        OnlineManager::sharedManager()->userGetPackageToOnline();
    }
    return awaitsBag;
}

void TownTutorial::onRefused(const Refusal* refusal) {
    if (refusal && refusal->denies(Cmd::getPackage)) awaitsBag = false;
}

void TownTutorial::onShowTutorial(int step, int subStep) {
    constexpr int storyStep = 1;

    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(step);
    if (!conf) return;
    town->getBtnLayer()->refreshMenu();
    if (isPointless(*conf)) {
        TutorialManager::getInstance()->trySkipStepAndFinish(step);
        return;
    }

    // A hand that comes back with the town interrupts nothing: he may be about to hand in what he has won.
    if (!TutorialManager::getInstance()->isHandWaiting()) post("CMTHEROSTOPRUN_NOTE");
    if (subStep == 0) GameManager::sharedInstance()->removeAllSubLayersAndResetHero();

    if (step == storyStep) {
        QzTutorialLayer::getInstance()->showStartAni();
    } else if (conf->type == TutorialManager::newFunctionStep &&
               !TutorialManager::getInstance()->isHandWaiting()) {
        if (subStep == 0) QzTutorialLayer::getInstance()->showTutorialInArr(new LaunchTutorialLayer(step));
        else flyEffect(*conf, subStep);
    } else if (conf->type == TutorialManager::itemStep && subStep == 0) {
        if (conf->action == OperateTutorial::exchange || conf->action == OperateTutorial::open)
            showNextExchange();
        OperateTutorial::create(step, 0)->showInArr();
    } else {
        pointButton(*conf, subStep);
    }
}

void TownTutorial::onConfirmTutorial(int step, int subStep) {
    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(step);
    if (!conf) return;

    QzTutorialLayer::getInstance()->removeControlTip();
    featureHooks().checkShowTaskTips(true);
    if (conf->type == TutorialManager::newFunctionStep && conf->operates.empty() && !isPointless(*conf))
        flyEffect(*conf, subStep);
}

// Whether the step has nothing to show: what it previews has come, or what it offers is worn already.
bool TownTutorial::isPointless(const TutorialConfig_t& conf) const {
    constexpr int firstGiftStep = 67;

    const UserDataEx* const ex = UserDataEx::shareInstance();
    if (const u32 function = previewedFunction(conf.step)) return ex->isFuncEnabled(function);
    if (conf.type == TutorialManager::itemStep && !conf.need_item_id.empty())
        return std::ranges::none_of(conf.need_item_id,
                                    [](int id) { return HelpUtility::getItemCountByID(id); });
    return conf.step == firstGiftStep && !ex->isForeShowFuncEnabled(Function::firstRecharge);
}

// Showing the way to a function

void TownTutorial::flyEffect(const TutorialConfig_t& conf, int subStep) {
    // These come with a button that the player has already.
    using namespace Function;
    constexpr int familiar[] = {
        training, skills, meridians, upgrading, washing, flySword, gems, hardMissions, bag, uniqueKungFu};

    Node* const button = getButtonByFunc(conf.func_id);
    const std::string image = getFuncImg(conf.func_id);
    Sprite* const icon = button && !image.empty() ? Sprite::create(image) : nullptr;
    if (!icon) return addTutorialEffect(conf, subStep);

    if (button->tag != MenuTag::functions && !std::ranges::count(familiar, conf.func_id))
        town->getBtnLayer()->withhold(kUIMenuTag(button->tag));
    QzTutorialLayer::getInstance()->setUITouchEnable(false);

    flyingIcon = place(this, icon, Global::_screen_middle);
    icon->runAction(Act::sequence({Act::easeSineInOut(Act::moveTo(1, button->getWorldBox().centre())),
                                   Act::call(this,
                                             [&conf, subStep](TownTutorial* self) {
                                                 QzTutorialLayer::getInstance()->setUITouchEnable(true);
                                                 self->town->getBtnLayer()->withhold(MenuTag::none);
                                                 self->addTutorialEffect(conf, subStep);
                                             }),
                                   Act::removeSelf()}));
}

// The icon has arrived. The assistant comes last, for she hides the hand until she has had her say.
void TownTutorial::addTutorialEffect(const TutorialConfig_t& conf, int subStep) {
    const FunctionWay way(conf.func_id);
    Node* const button = getButtonByFunc(conf.func_id);
    if (button && !way.isInPopup() && !conf.no_radar && !town->getBtnLayer()->hasIconEffect(way.button))
        addOpeningGlow(button);

    if (!conf.operates.empty()) pointButton(conf, subStep);
    else if (way.isInPopup()) town->showSubLayerByTag(MenuTag::functions, ShowSubLayerType::fresh);
    QzTutorialLayer::getInstance()->addAssistant(conf.assistant_say);
}

void TownTutorial::pointButton(const TutorialConfig_t& conf, int subStep) {
    const OperateConfig_t* const pointer = GameData::pTutorialConfig->getSubOperConf(conf.step, subStep);
    if (!pointer) return;

    const int funcId = functionPointedAt(conf, *pointer);
    const FunctionWay way(funcId);
    Node* const button = getButtonByFunc(funcId);
    bool points = button != nullptr;
    if (button && way.isInPopup()) {
        auto* const popup = dynamic_cast<CommonPanelLayer*>(
            town->showSubLayerByTag(MenuTag::functions, ShowSubLayerType::fresh));
        points = popup && popup->showPanelWithTip(way.menu, pointer->describe, true);
    } else if (button) {
        menuWithoutDot = way.menu;
        town->getBtnLayer()->updateIconEffect(way.menu, true);
        QzTutorialLayer::getInstance()->addControlTip(button, pointer->describe, pointer->force == 1);
    }

    if (!points) TutorialManager::getInstance()->trySkipStepAndFinish(conf.step); // it would wait for ever
    featureHooks().checkShowTaskTips(false);
}

// The hand has gone, whichever way the player has taken.
void TownTutorial::giveDotBack() {
    if (menuWithoutDot == MenuTag::none || QzTutorialLayer::getInstance()->isInTutorialMode()) return;
    const kUIMenuTag menu = std::exchange(menuWithoutDot, MenuTag::none);
    town->getBtnLayer()->updateIconEffect(menu, !hasMenuDot(menu));
}

// Brings it into view. Where a preview has gone already, the function's own button stands for it.
Node* TownTutorial::getButtonByFunc(int funcId) {
    if (funcId == Function::training)
        return town->getHeadBlock() ? town->getHeadBlock()->getRoleIconBtn() : nullptr;

    CmtBtnLayer* const bar = town->getBtnLayer();
    const FunctionWay way(funcId);
    for (const kUIMenuTag tag : {way.button, way.menu}) {
        if (Node* const button = bar->getBtnByTag(tag)) {
            bar->bringIntoView(tag);
            return button;
        }
    }
    return nullptr;
}

// Gifts

void TownTutorial::offerLevelGift(const cli_user_get_item_list_count_out* counts) {
    constexpr u32 firstGift = 10104, lastGift = 10109;
    if (!counts) return;

    const auto held = std::ranges::find_if(counts->items, &item_unit_t::count);
    if (held == counts->items.end() || held->item_id < firstGift || held->item_id > lastGift) return;
    const item* const gift = GameData::getItem(held->item_id);
    if (!gift || gift->level == TutorialManager::getInstance()->getNewGiftMaxLvl()) return;

    GameManager::sharedInstance()->removeAllSubLayersAndResetHero();
    showNextExchange();
    OperateTutorial* const prompt = OperateTutorial::create(0, int(held->item_id));
    prompt->setTutorialInfo(LocalLanguage::getLocalString("CommunityLayer_tip_2"),
                            LocalLanguage::getLocalString("CommunityLayer_tip_1"),
                            formatText("item_%d.png", held->item_id));
    prompt->onComplete = {TutorialManager::getInstance(), [level = gift->level](TutorialManager* manager) {
                              manager->setNewGiftMaxLvl(level);
                              manager->saveCurrStep();
                          }};
    prompt->showInArr();
}

void TownTutorial::showNextExchange() {
    exchanges.emplace("SWAPCOMPLETE_NOTE", this, &TownTutorial::swapComplete);
}

void TownTutorial::swapComplete(const Payload& news) {
    if (const auto result = SwapResult::of(news)) QzTopLayer::getInstance()->ShowRewards(result->gains);
    exchanges.reset();
}
