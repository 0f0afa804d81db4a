// What the smithy asks of the server: each deed is checked, confirmed where it is dear, and sent. The
// replies' handlers enter the results; here they are only shown.
#include "Network/Messages/Forging.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Equipment/CCBEquipmentTitleLayer.h"
#include "Community/Equipment/EquipmentPanel.h"
#include "Community/Equipment/ForgeTabs.h"
#include "Controlls/GoldGuideMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "HelpUtility.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

enum ForgeReminder { coolingReminder = 4, goldWashReminder = 5, missingMaterialsReminder = 19 };

OnlineManager& smith() { return *OnlineManager::sharedManager(); }

// An equal level is enough: a hero of 30 passes for 30. Otherwise the tip names the level needed,
// and the caller only has to stop.
bool checkHeroLevelFor(u32 level, const char* messageKey) {
    if (UserData::sharedInstance()->hero->getLV() >= level) return true;
    QzTopLayer::getInstance()->ShowTip(formatLocalString(messageKey, level));
    return false;
}

// Checks a single level. The hero must have reached the piece's next level, while silver and
// stones are looked up by the present one: a piece at 12 needs a hero of 13 and pays the price
// filed under 12. The first check that fails ends the chain, so the later ones show no tip of
// their own.
bool checkNextStrengthening(const package_equipment_t& piece) {
    const u32 level = piece.strengthen_level;
    return checkHeroLevelFor(level + 1, "CCBEquipmentTitleLayer_tip_17") &&
           checkPrice({ItemId::silver, get_strengthen_silver(piece.item_id, level)},
                      "CCBEquipmentTitleLayer_tip_18") &&
           checkPrice(get_strengthen_stones(level), "CCBEquipmentTitleLayer_tip_19");
}

} // namespace

// What all deeds share

CCBEquipmentConfirm* CCBEquipmentTitleLayer::confirm(EquipmentConfirmType type,
                                                     const package_equipment_t& after,
                                                     Callback<> confirmed,
                                                     const std::map<u32, u64>& price) {
    // Nothing is sent here. The popup shows the piece as it would become and holds the callback
    // that sends. If it cannot be created, null comes back and the callback is dropped.
    CCBEquipmentConfirm* const popup = addChild(CCBEquipmentConfirm::create(), 1);
    if (popup) popup->setContent(type, *slots->getSelectedRole(), after, std::move(confirmed), price);
    return popup;
}

// The tab becomes busy only if the request went out, as otherwise no reply would come to free its
// buttons. giveButtonsBack is handed over for a refusal; on success, done has to free them,
// directly or through celebrate.
void CCBEquipmentTitleLayer::send(PendingRequest& pending,
                                  const std::function<int()>& request,
                                  Callback<const Payload&> done) {
    if (pending.send(request, std::move(done), {this, &Self::giveButtonsBack}) && tabLayer)
        tabLayer->setBusy(true);
}

// The tab frees its buttons itself when its effect ends. Off the stage no effect is started, so
// they are given back at once.
void CCBEquipmentTitleLayer::celebrate() {
    if (tabLayer && isOnStage()) tabLayer->playAction();
    else giveButtonsBack();
}

void CCBEquipmentTitleLayer::giveButtonsBack() {
    if (tabLayer) tabLayer->setBusy(false);
}

// Strengthening

void CCBEquipmentTitleLayer::onStrengthenPartLayerStrengthen() {
    // Comes before the checks, so it also runs for taps that they turn down.
    countLessonStrengthening();
    const package_equipment_t* const piece = slots->getSelectedEquipment();
    if (piece && checkNextStrengthening(*piece)) strengthen(*piece, false);
}

void CCBEquipmentTitleLayer::onStrengthenPartLayerOneStrengthen() {
    const package_equipment_t* const piece = slots->getSelectedEquipment();
    if (!piece || !checkNextStrengthening(*piece)) return;

    // Works out how many levels the hero's level and the bag allow, and their total price. With 3
    // levels for a piece at 12, the popup shows 15; the request itself carries no level, only the
    // oneKey flag.
    const auto [levels, price] = get_one_key_strengthening(
        *piece, UserData::sharedInstance()->hero->getLV(), HelpUtility::getItemCountByID);
    package_equipment_t after = *piece;
    after.strengthen_level += levels;
    const auto strengthenAll = [after](Self* self) { self->strengthen(after, true); };
    confirm(EquipmentConfirmType::strengthen, after, {this, strengthenAll}, price);
}

void CCBEquipmentTitleLayer::strengthen(const package_equipment_t& piece, bool oneKey) {
    send(strengthening,
         [&] { return smith().equipmentStrengthenToOnline(piece.key, piece.item_id, oneKey); },
         {this, &Self::onStrengthened});
}

// The heat is shown before the effect starts, so the tab knows of a lock when the effect's end
// frees its buttons. A payload of another type leaves the countdown as it is, and the success is
// celebrated all the same.
void CCBEquipmentTitleLayer::onStrengthened(const Payload& news) {
    if (const auto* const reply = news.as<cli_user_strengthen_equipment_out>())
        showCoolDown(reply->cd_locked == 1, reply->cd_seconds);
    celebrate();
}

// The forge's heat

void CCBEquipmentTitleLayer::onCoolDownKnown(const std::vector<int>* lockedAndSeconds) {
    // Expects exactly a flag and the seconds: {1, 90} shows a locked forge with 90 seconds left.
    // Null or a list of another length is ignored. Negative seconds become 0 before the cast,
    // which would turn them into a huge number.
    if (lockedAndSeconds && lockedAndSeconds->size() == 2)
        showCoolDown(lockedAndSeconds->front() == 1, u32(std::max(lockedAndSeconds->back(), 0)));
}

void CCBEquipmentTitleLayer::showCoolDown(bool locked, u32 seconds) {
    IEquipmentLayer* const shown = tabLayer;
    // With another tab open, or none, the cast yields null and the news is dropped.
    if (auto* const tab = dynamic_cast<CCBStrengthenPartLayer*>(shown)) tab->setCDTime(locked, seconds);
}

void CCBEquipmentTitleLayer::onStrengthenPartLayerCancelCoolDown() {
    if (!checkPrice({ItemId::gold, forgeCoolingGold}, "CCBEquipmentTitleLayer_tip_21")) return;
    QzTopLayer::getInstance()->showRemindMsgBox(
        coolingReminder,
        formatLocalString("CCBEquipmentTitleLayer_tip_22", forgeCoolingGold),
        {this, &Self::clearCoolDown});
}

void CCBEquipmentTitleLayer::clearCoolDown() {
    // The countdown can run out, or another tab be opened, while the reminder is still on the
    // screen; then no gold is spent.
    IEquipmentLayer* const shown = tabLayer;
    const auto* const tab = dynamic_cast<CCBStrengthenPartLayer*>(shown);
    if (!tab || !tab->isCoolingDown()) // while the player thought about it
        return showLocalTip("CCBEquipmentTitleLayer_tip_23");

    // Cooling has no effect to wait for, so the buttons come back right here.
    const auto onCleared = [](Self* self) {
        self->showCoolDown(false, 0);
        self->giveButtonsBack();
    };
    send(cooling,
         [] { return smith().cancelCoolDownToOnline(strengthenCooldown, forgeCoolingGold); },
         {this, onCleared});
}

// Upgrading

void CCBEquipmentTitleLayer::onUpgradePartLayerUpgrade() {
    if (upgradeLessonAtItsButton()) QzTutorialLayer::getInstance()->removeControlTip();
    const package_equipment_t* const piece = slots->getSelectedEquipment();
    // Each lookup depends on the one before, so a null next covers three cases: no piece, no
    // upgrade for it, or no item for the next grade.
    const EquipUpgradeConf_t* const upgrade =
        piece ? GameData::getEquipmentUpgradeConf(piece->item_id) : nullptr;
    const item* const next = upgrade ? GameData::getItem(upgrade->next_equip) : nullptr;
    if (!next || !checkHeroLevelFor(u32(next->level), "forge_upgrade_level") ||
        !checkPrice({ItemId::silver, u32(upgrade->money)}, "CCBEquipmentTitleLayer_tip_14"))
        return;

    // The gold that stands in for missing materials. At 0 nothing is missing and the popup opens
    // directly; otherwise the player must be able to pay it, and agree to it, before the popup
    // comes.
    const u32 gold = getNeedGold(get_upgrade_materials(*upgrade), HelpUtility::getItemCountByID);
    if (gold == 0) return confirmUpgrade(*piece, next->item_id, 0);
    if (!canPay({ItemId::gold, gold}))
        return GoldGuideMessageBox::showGetGuideLayer(
            formatLocalString("CCBEquipmentTitleLayer_tip_15", gold));

    // The box answers later, when another piece may be selected, so its callback works on copies.
    RemindMessageBox* const box =
        RemindMessageBox::create(missingMaterialsReminder,
                                 formatLocalString("CCBEquipmentTitleLayer_tip_16", gold),
                                 {this, [piece = *piece, nextId = next->item_id, gold](Self* self) {
                                      self->confirmUpgrade(piece, nextId, gold);
                                  }});
    box->setTipOff(false);
    box->showMessageBox();
}

// The callback copies the piece because it runs after this method has returned. The request names
// the present item; the next one serves only the popup.
void CCBEquipmentTitleLayer::confirmUpgrade(const package_equipment_t& piece, u32 nextItemId, u32 gold) {
    const auto upgrade = [piece, gold](Self* self) {
        self->send(self->upgrading,
                   [&] { return smith().equipmentUpgradeToOnline(piece.key, piece.item_id, gold); },
                   {self, &Self::onUpgraded});
    };
    package_equipment_t after = piece;
    after.item_id = nextItemId;
    const CCBEquipmentConfirm* const popup = confirm(EquipmentConfirmType::upgrade, after, {this, upgrade});
    if (popup && upgradeLessonAtItsButton())
        ControlTipsEx::create()->bindSiblingTarget(popup->getOkButton(), getLocalString("str_click_here"));
}

void CCBEquipmentTitleLayer::onUpgraded() {
    // A step of 0 means that no upgrade lesson is waiting at its button.
    if (const int step = upgradeLessonAtItsButton())
        TutorialManager::getInstance()->trySkipShowStepAndFinish(step, TutorialManager::anySubStep, true);
    celebrate();
}

// Washing

void CCBEquipmentTitleLayer::onWashPartLayerWash(u32 washMode) {
    const package_equipment_t* const piece = slots->getSelectedEquipment();
    const item_unit_t price = get_wash_price(washMode);
    const bool forGold = washMode == WashMode::forGold;
    if (!piece ||
        !checkPrice(price, forGold ? "CCBEquipmentTitleLayer_tip_25" : "CCBEquipmentTitleLayer_tip_24"))
        return;
    // Only the wash for gold asks first; the other modes go out at once.
    if (!forGold) return wash(*piece, washMode);

    QzTopLayer::getInstance()->showRemindMsgBox(
        goldWashReminder,
        formatLocalString("CCBEquipmentTitleLayer_tip_26", price.count),
        {this, [piece = *piece](Self* self) { self->wash(piece, WashMode::forGold); }});
}

// Keeping the result plays the success effect, which then frees the buttons. The other modes free
// them as soon as the reply is in.
void CCBEquipmentTitleLayer::wash(const package_equipment_t& piece, u32 washMode) {
    send(washing,
         [&] { return smith().equipmentWashToOnline(washMode, piece.key, piece.item_id); },
         {this, washMode == WashMode::keep ? &Self::celebrate : &Self::giveButtonsBack});
}

// Refining

void CCBEquipmentTitleLayer::onConcisePartLayerUpgrade() {
    const package_equipment_t* const piece = slots->getSelectedEquipment();
    const std::optional<Refining> terms = piece ? get_refining(piece->item_id) : std::nullopt;
    if (!terms || !checkPrice({ItemId::silver, terms->silver}, "CCBConcisePartLayer_tip_2")) return;
    // Unlike an upgrade, refining offers no gold in place of missing materials.
    if (!std::ranges::all_of(terms->materials, canPay)) return showLocalTip("CCBConcisePartLayer_tip_3");

    const auto refine = [piece = *piece](Self* self) {
        self->send(self->refining,
                   [&] { return smith().userConvertEquipment(piece.key, piece.item_id); },
                   {self, &Self::celebrate});
    };
    package_equipment_t after = *piece;
    after.item_id = terms->result;
    confirm(EquipmentConfirmType::convert, after, {this, refine});
}
