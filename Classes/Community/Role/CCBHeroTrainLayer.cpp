/*
 * Trains a role: checks pills and gold, sends the request, and shows what the result would change
 * until the player keeps or drops it. The result lies in UserData and this layer only refers to
 * it, so it survives the window and is shown again when the layer is next opened. Whether it is
 * there decides in show between the choosing part and the result part. Keeping it is a request to
 * the server, while dropping it happens here alone.
 */
#include "Community/Role/CCBHeroTrainLayer.h"

#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/RemindMessageBox.h"
#include "LoginLayer/GameManager.h"
#include "Network/AskCounts.h"
#include "Network/OnlineManager.h"
#include "OutsideCounts.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/TutorialManager.h"
#include "Utility/LocalLanguage.h"

using LIB_FORMULA::get_train_terms;
using LIB_FORMULA::trainingPill;
using LIB_FORMULA::trainingPotential;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

void CCBHeroTrainLayer::loadLayer() {
    // The order of adding gives the index in the group, and chosenKind relies on it: index 0 is
    // kind 1, index 3 is kind 4.
    for (QzSelectButton* kind : Kind) kinds->addBtn(kind);
    // A waiting result selects its own kind again, because show takes the price in pills from
    // chosenKind. Kind 2 selects index 1, which chosenKind turns back into 2.
    kinds->setSelectButtonByIndex(result ? int(result->kind) - 1 : 0);
    askOutsideCounts({trainingPill, trainingPotential});
}

Node* CCBHeroTrainLayer::getSaveButton() const {
    // A request on its way counts as well, so the lesson can already point to the button before
    // the answer is in.
    return result || training.isWaiting() ? static_cast<Node*>(BtnSave) : nullptr;
}

static void attribuChange(Label* label, int change) {
    constexpr Color gain{150, 255, 0}, loss{255, 84, 72};
    // The same label is filled at each refresh, and without this the arrows would pile up on it.
    label->removeAllChildren();
    // A loss brings its own minus sign, so only a gain needs one added: 5 gives +5, -3 gives -3,
    // and 0 stays 0, white and without an arrow.
    label->text = formatText(change > 0 ? "+%d" : "%d", change);
    label->color = change > 0 ? gain : change < 0 ? loss : Colors::white;
    if (change == 0) return;
    place(
        label,
        Sprite::create(change > 0 ? "public/public_arrow_upgrade.png" : "public/public_arrow_downgrade.png"),
        {-20, label->getContentSize().height / 2});
}

void CCBHeroTrainLayer::show(RoleData& shown) {
    struct Row {
        Label *now, *afterwards, *difference;
        int value, change;
    };
    shown.refreshBaseAttr();
    const TrainAttribute changes = result.value_or(Training()).changes;
    const Row rows[] = {
        {LblOutAttackBase, LblOutAttackBase1, LblOutAttack, shown.getOutAttack(), changes.outAttack},
        {LblInAttackBase, LblInAttackBase1, LblInAttack, shown.getInAttack(), changes.inAttack},
        {LblOutDefenceBase, LblOutDefenceBase1, LblOutDefence, shown.getOutDefence(), changes.outDefence},
        {LblInDefenceBase, LblInDefenceBase1, LblInDefence, shown.getInDefence(), changes.inDefence}};

    i64 gained = 0;
    for (const Row& row : rows) {
        // Both columns show the present value. The change stands beside the second and is not
        // added in: 120 with +5, not 125.
        row.now->text = row.afterwards->text = std::to_string(row.value);
        attribuChange(row.difference, row.change);
        // Losses count against gains: changes of 5, -2, 3 and 0 make 6, which appears below as -6
        // potential.
        gained += row.change;
    }

    // Until the count has arrived it is unknown and not zero, so the training button stays visible
    // meanwhile.
    const bool isSpent = OutsideCounts::isKnown(trainingPotential) && !canPay({trainingPotential, 1});
    BtnTrain->visible = !isSpent;
    NoPotential->visible = isSpent;

    // Beside a result stands what it costs; else what the player has.
    choosingPart->visible = !result;
    resultPart->visible = result.has_value();
    const i64 pillsUsed = get_train_terms(chosenKind()).pills;
    lblTrainDan->text = std::to_string(result ? -pillsUsed : OutsideCounts::get(trainingPill));
    lblTrainTimes->text = std::to_string(result ? -gained : OutsideCounts::get(trainingPotential));
}

// Training

void CCBHeroTrainLayer::onTrain() {
    constexpr int goldReminder = 18;
    TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, trainOnce, true);

    const LIB_FORMULA::TrainingTerms terms = get_train_terms(chosenKind());
    // Pills are checked before gold. A kind that costs no gold starts at once; the others start
    // only through the reminder's callback.
    if (!canPay({trainingPill, terms.pills})) return offerPills();
    if (terms.gold == 0) return train();
    if (!checkPrice({ItemId::gold, terms.gold}, "train_noenough_gold")) return;
    RemindMessageBox::create(
        goldReminder, formatLocalString("train_cost_gold", terms.gold), {this, &CCBHeroTrainLayer::train})
        ->showMessageBox();
}

void CCBHeroTrainLayer::offerPills() {
    const auto toPrestigeShop = [](GameManager* game) {
        // Set before the arena is opened, so that it is in place while the arena loads, and taken
        // back if it does not open, so that it cannot affect a later visit.
        game->setIsOpenCCBPrestigeShop(true);
        if (!SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::arena, ShowSubLayerType::fresh))
            game->setIsOpenCCBPrestigeShop(false);
    };
    QzMessageBox* const box = QzMessageBox::create(QzMessageBox::okAndCancel,
                                                   getLocalString("dialog_notice_title"),
                                                   getLocalString("train_warning_2"),
                                                   {GameManager::sharedInstance(), toPrestigeShop});
    box->setOKBtnText(getLocalString("CCBGetGuideLayer_tip_22"));
    box->showMessageBox();
}

void CCBHeroTrainLayer::train() {
    // The reminder may have stood open for a while, so the role is checked again before its id is
    // read.
    if (!role) return;
    training.send(
        [&] { return OnlineManager::sharedManager()->userTrainToOnline(role->roleId, chosenKind()); },
        {this, &CCBHeroTrainLayer::refreshHeroData});
}

void CCBHeroTrainLayer::onRefused(const Refusal* refusal) {
    // A refusal can mean that the count of potential here is out of date, so it is asked for
    // again. Other refusals are ignored.
    if (refusal && refusal->denies(Cmd::train)) askOutsideCounts({trainingPotential});
}

// Keeping the result, or not. The server forgets it at the next training.

void CCBHeroTrainLayer::onSave() {
    TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, saveResult, true);
    // The result is not cleared here; the layer is drawn again when HEROTRAIN_CONFIRM_NOTE
    // arrives.
    OnlineManager::sharedManager()->userTrainConfirmToOnline();
}

void CCBHeroTrainLayer::onCancle() {
    TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, saveResult, true);
    result.reset();
    // The note below reaches panels such as CCBHeroInfoLayer; this layer redraws itself directly.
    refreshHeroData();
    post("ATTRBITECHANGE_NOTE");
}
