/*
 * Shows a prompt with a single button and carries out what the step's row asks for when it is
 * pressed. The constructor and describe() choose the caption and picture by the row's action, and
 * perform() sends the matching request, so a new action needs a case in both. A prompt enters the
 * overlay's queue through showInArr(); when its turn comes the overlay calls show(), which blocks
 * all other touches. exitTutorial() is the counterpart that lifts the block, clears the overlay
 * and confirms the step.
 */
#include "Tutorial/OperateTutorial.h"

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/TouchLayer.h"
#include "Global.h"
#include "Network/Messages/Bag.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/MenuFunctions.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

namespace {

constexpr int startingEquipmentStep = 3; // saving it is what brings the equipment: see isNeedAutoEquip()
constexpr int startingRobe = 40701;
constexpr int openGiftStep = 102;

// The first of the step's items that is for the hero's profession, or null.
const item* itemOf(const TutorialConfig_t& conf) {
    for (const int id : conf.need_item_id) {
        const item* const candidate = GameData::getItem(id);
        // Ids that the item table does not know are skipped, and a profession of 0 suits every
        // hero.
        if (!candidate) continue;
        if (!candidate->profession || candidate->profession == UserData::sharedInstance()->hero->roleId)
            return candidate;
    }
    return nullptr;
}

std::string iconOf(u32 itemId) { return formatText("item_%d.png", itemId); }

} // namespace

OperateTutorial::OperateTutorial(int step, int itemId)
    : TutorialPopup("public/tutorial_bg2.png"), step(step), itemToUse(itemId) {
    const Size size = getContentSize();
    constexpr float margin = 100;
    // Before the hand is bound, which chooses its side by where the button stands.
    position = {Global::_screen_width - margin - size.width / 2, margin + size.height / 2};
    placePedestal(size.centre() + Point{0, 60}, 1);
    addTitle("", 116, 2.6f);

    button = place(this, new QzButton, {size.width / 2, 50});
    // Lower priorities are touched first, so one below the blocker's lets this button work while
    // the blocker holds back the rest.
    button->initWithFile("public/public_btn_menu_big_sele.png", QzTutorialLayer::blockerPriority - 1);
    button->name = KeyNames::goOn; // nothing else can be done, so no key may ask to leave the game
    button->setScale(0.8f);
    button->onTouchEnd = {this, &OperateTutorial::onButton};
    setCaption(getLocalString("word_open_3"));

    // Without a row the title stays empty and the caption general, for setTutorialInfo() to fill
    // in.
    if (const TutorialConfig_t* conf = GameData::getTutorialConfByStep(step)) describe(*conf);
}

void OperateTutorial::describe(const TutorialConfig_t& conf) {
    title->text = conf.play_describe;
    if (conf.need_tip)
        ControlTipsEx::create()->bindSiblingTarget(button, getLocalString("str_click_here"), {tipRight});

    const item* const thing = itemOf(conf);
    std::string image = thing ? iconOf(thing->item_id) : "";
    switch (conf.action) {
    case wear:
        setCaption(getLocalString("one_key_equip"));
        // This step sends no item of its own, so its picture is fixed here.
        if (step == startingEquipmentStep) image = iconOf(startingRobe);
        break;
    case exchange:
        setCaption(getLocalString("word_use_3"));
        break;
    case open:
        // The function's icon goes before that of the item, which is used when the function has
        // none.
        if (std::string ofFunction = getFuncImg(conf.func_id); !ofFunction.empty()) image = ofFunction;
        break;
    // The remaining actions keep the general caption and show no picture, even if the row names an
    // item.
    default:
        return;
    }
    if (!image.empty()) setIcon(image);
}

void OperateTutorial::setTutorialInfo(const std::string& buttonText,
                                      const std::string& titleText,
                                      const std::string& iconFile) {
    setCaption(buttonText);
    title->text = titleText;
    setIcon(iconFile);
}

void OperateTutorial::setCaption(const std::string& text) { button->setLbl(text, Fonts::bold, 24); }

void OperateTutorial::showInArr() { QzTutorialLayer::getInstance()->showTutorialInArr(this); }

void OperateTutorial::show(Node* parent) {
    QzTutorialLayer::getInstance()->setUITouchEnable(false);
    parent->addChild(this);
    popIn();
}

void OperateTutorial::onButton() {
    const TutorialConfig_t* const conf = GameData::getTutorialConfByStep(step);
    // A given item goes before whatever the step says; perform() is not called then.
    if (itemToUse) {
        onComplete(this);
        OnlineManager::sharedManager()->userUseItem(0, itemToUse, 1);
    } else if (!conf) {
        onComplete(this);
    } else if (!perform(*conf)) {
        // An unknown action leaves the prompt open and the step unconfirmed.
        return;
    }
    exitTutorial();
}

bool OperateTutorial::perform(const TutorialConfig_t& conf) {
    OnlineManager& online = *OnlineManager::sharedManager();
    const item* const thing = itemOf(conf);
    switch (conf.action) {
    case callBack:
        onComplete(this);
        return true;
    case wear:
        // Nothing is sent: the confirmation in exitTutorial() is what counts for this step.
        if (step == startingEquipmentStep) return true;
        [[fallthrough]];
    case exchange:
        // A faulty row is logged but still counts as done. Otherwise the prompt could not be
        // closed, and it blocks everything else.
        if (!thing) logLine("Config data error: item ID");
        else if (conf.action == wear) online.equipmentWearToOnline(thing->item_id);
        else online.userSwap(thing->effect, 1);
        return true;
    case open:
        // Opening is normally just a message. This one step also uses an item, the first in the
        // row, without the choice by profession that itemOf() makes.
        if (step == openGiftStep && !conf.need_item_id.empty())
            online.userUseItem(0, conf.need_item_id[0], 1);
        return true;
    default:
        // True for `acknowledge`, which needs nothing but the press.
        return conf.action == acknowledge;
    }
}

void OperateTutorial::swapComplete(const cli_user_swap_out* reply) {
    // Without a reply there are no rewards to show, but the prompt exits all the same.
    if (reply) QzTopLayer::getInstance()->ShowRewards(reply->gains);
    exitTutorial();
}

void OperateTutorial::exitTutorial() {
    QzTutorialLayer* const overlay = QzTutorialLayer::getInstance();
    overlay->setUITouchEnable(true);
    removeFromParent();
    overlay->showNextTutorial();
    // A prompt that was made only to use an item has no row, and so no step to confirm.
    if (GameData::getTutorialConfByStep(step))
        TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
}
