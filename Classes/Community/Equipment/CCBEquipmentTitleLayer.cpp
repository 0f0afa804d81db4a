/*
 * Builds the smithy window and carries the selection from its left half to its right one: the
 * panel of slots picks a piece, and showSelectedPiece hands it to the open tab. Choosing a tab
 * runs onOptionSelect, which throws the old tab layer away, makes the new one, picks a fitting
 * piece, refreshes and then turns to the lesson. Notes about the bag and the attributes arrive at
 * refresh, which draws slots, tab, gem bag and arrows again from UserData. Fusing stands apart: it
 * leaves tabLayer null and takes its gems from the bag instead of working on a worn piece.
 */
#include "Community/Equipment/CCBEquipmentTitleLayer.h"

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/EquipTips.h"
#include "Community/Control/PanelEffects.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/StuffTips.h"
#include "Community/Equipment/CCBExtractBookLayer.h"
#include "Community/Equipment/EquipmentPanel.h"
#include "Community/Equipment/ForgeTabs.h"
#include "Community/Equipment/GemTabs.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/MapConf.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

CCB_PANEL(CCBEquipmentTitleLayer)

namespace {

// Indexed by tab - 1, as the tabs count from 1: washTab is 3 and reads entry 2. Inlaying and
// fusing share one function, so they open together. The order has to follow the Tab enum.
constexpr Function::Id functionByTab[] = {Function::smithy,
                                          Function::upgrading,
                                          Function::washing,
                                          Function::gems,
                                          Function::gems,
                                          Function::refining};

} // namespace

CCBEquipmentTitleLayer::CCBEquipmentTitleLayer()
    : TutorialUIDelegate(TutorialUI::smithy),
      strengthening(Cmd::strengthenEquipment, "EQUIPMENT_STRENGTHEN_SUCC_NOTE"),
      cooling(Cmd::clearCooldown, "EQUIPMENT_STRENGTHEN_COOL_DOWN_SUCC_NOTE"),
      upgrading(Cmd::upgradeEquipment, "EQUIPMENT_UPGRADE_SUCC_NOTE"),
      washing(Cmd::washEquipment, "EQUIPMENT_WASH_SUCC_NOTE"),
      refining(Cmd::convertEquipment, "CONVERT_EQUIPMENT_NOTE") {}

void CCBEquipmentTitleLayer::loadLayer() {
    slots = SlotPlace->addChild(EquipmentPanel::create());
    gemBag = SlotPlace->addChild(DiamondBagPanel::create());
    slots->onEquipmentSelect = {this, &Self::showSelectedPiece};
    node_item_info->loadView({ItemId::gold, ItemId::silver}, buttonPriority, true);

    // Strengthening is always there; the others are added only once their function is enabled, so
    // Tabs->getTab can give null later. The text keys run from tip_7 for strengthening to tip_12
    // for refining.
    for (int tab = strengthenTab; tab <= refiningTab; ++tab) {
        if (tab == strengthenTab || UserDataEx::shareInstance()->isFuncEnabled(functionByTab[tab - 1]))
            Tabs->addTab(tab, formatText("CCBEquipmentTitleLayer_tip_%d", 6 + tab));
    }
    touch(-30, buttonPriority);

    // The handler has to be set before the first select, because onOptionSelect is what makes the
    // tab's layer.
    Tabs->onSelect = {this, &Self::onOptionSelect};
    Tabs->select(strengthenTab);
    checkTutorialStatus();
    OnlineManager::sharedManager()->userGetPackageToOnline();
}

// Ways in

void CCBEquipmentTitleLayer::onSelectTab(int tab) {
    // Keeps tab - 1 inside functionByTab, whatever number a route brings.
    if (tab < strengthenTab || tab > refiningTab) return;
    if (!Tabs->getTab(tab)) {
        UserDataEx::shareInstance()->isFuncEnabled(functionByTab[tab - 1], true);
        return;
    }
    // The choice is cleared first so that a tab which is open already is chosen anew, with a fresh
    // layer and a fresh choice of piece.
    Tabs->selectNone();
    Tabs->select(tab);
}

void CCBEquipmentTitleLayer::showPage(Page page) {
    if (page == Page::upgrade) onSelectTab(upgradeTab);
    if (page == Page::socket) onSelectTab(inlayTab);
    if (page == Page::combine) onSelectTab(fusingTab);
    if (page == Page::refine) onSelectTab(refiningTab);
}

// The panel counts roles by their place in battle, so the id is turned into that index here. An id
// that is not in battle leaves the selection as it was.
void CCBEquipmentTitleLayer::setSelect(int roleId, int slot) {
    const std::vector<RoleData*> roles = UserData::sharedInstance()->getBattleRoleArray();
    const auto role = std::ranges::find(roles, roleId, &RoleData::roleId);
    if (role != roles.end()) slots->setSelect(int(role - roles.begin()), slot);
}

void CCBEquipmentTitleLayer::openExtractLayer(u32 patternId) {
    // The strengthening tab is opened beneath the extract layer. A patternId of 0 is no held
    // pattern, so selectBook falls back to the first one that is held.
    Tabs->select(strengthenTab);
    if (auto* const view = addChild(CCBExtractBookLayer::create(), 1)) view->selectBook(patternId);
}

// Tabs

template <class Layer> Layer* CCBEquipmentTitleLayer::addTabLayer() {
    Layer* const layer = TabPlace->addChild(Layer::create());
    if (layer) setButtonPriorities(layer, buttonPriority);
    return layer;
}

void CCBEquipmentTitleLayer::askForCoolDown() {
    OnlineManager::sharedManager()->getCDTimeToOnline(LIB_FORMULA::strengthenCooldown);
}

void CCBEquipmentTitleLayer::onOptionSelect(int tab) {
    TabPlace->removeAllChildren();
    // Cleared by hand because fusing sets no new layer, and showSelectedPiece takes null to mean
    // that this tab wants no piece.
    tabLayer = nullptr;
    gemBag->visible = tab == fusingTab;
    slots->visible = btnGetItem->visible = btnGetJewel->visible = tab != fusingTab;

    switch (tab) {
    case strengthenTab:
        tabLayer = addTabLayer<CCBStrengthenPartLayer>();
        if (isOnStage()) askForCoolDown();
        break;
    case upgradeTab:
        tabLayer = addTabLayer<CCBUpgradePartLayer>();
        break;
    case washTab:
        tabLayer = addTabLayer<CCBWashPartLayer>();
        break;
    case inlayTab:
        tabLayer = addTabLayer<CCBInsetDiamondPartLayer>();
        break;
    case fusingTab:
        // The callback is set again on each visit, since the layer it pointed at before went with
        // removeAllChildren.
        gemBag->onDiamondItemSelect = {addTabLayer<CCBSynthesisDiamondLayer>(),
                                       &CCBSynthesisDiamondLayer::setItemUnit};
        break;
    case refiningTab:
        tabLayer = addTabLayer<CCBConcisePartLayer>();
        break;
    }
    if (tabLayer) tabLayer->delegate = this;

    // The layer must be in place by now: a piece found here is reported through onEquipmentSelect,
    // which fills tabLayer. The refresh after it covers the case that nothing was found and the
    // selection did not move.
    selectPieceFor(tab);
    refresh();
    followLessonTo(tab);
}

void CCBEquipmentTitleLayer::selectPieceFor(int tab) {
    // Stays empty on tabs other than the first two, and an empty test takes the arrows off the
    // slots.
    EquipmentPanel::PieceTest isReady;
    if (tab == strengthenTab) isReady = canStrengthen;
    if (tab == upgradeTab) isReady = canUpgrade;
    slots->setTokenVisible(isReady);
    if (isReady) slots->selectFirst(isReady);
    if (tab != inlayTab) return;

    // The exchange empties slotsOfGem, so a wish for certain slots counts for one visit only. The
    // second slot is tried only if nobody in battle wears a piece in the first.
    if (const auto wanted = std::exchange(slotsOfGem, {})) {
        const auto selectWornIn = [this](i32 slot) {
            // The last three digits of a key are the slot: a key of 12006 lies in slot 6.
            return slots->selectFirst(
                [slot](const package_equipment_t& piece) { return i32(piece.key % 1000) == slot; });
        };
        if (!selectWornIn(wanted->front())) selectWornIn(wanted->back());
    } else if (const TutorialManager& teacher = *TutorialManager::getInstance();
               teacher.isCurTutorial(CCBInsetDiamondPartLayer::step, 1, true) ||
               teacher.isCurTutorial(
                   CCBInsetDiamondPartLayer::step, CCBInsetDiamondPartLayer::chooseGem, true)) {
        slots->selectFirst(
            [](const auto& piece) { return !CCBInsetDiamondPartLayer::heldGemsFor(piece).empty(); });
    }
}

// The hero's level is the bound for every role's pieces. With a hero of level 30, a piece at 29
// passes and one at 30 does not.
bool CCBEquipmentTitleLayer::canStrengthen(const package_equipment_t& piece) {
    return piece.strengthen_level < UserData::sharedInstance()->hero->getLV() &&
           canPay(LIB_FORMULA::get_strengthen_stones(piece.strengthen_level));
}

// False when the piece has no upgrade or the next item is unknown. Unlike strengthening, a level
// equal to the hero's is enough here.
bool CCBEquipmentTitleLayer::canUpgrade(const package_equipment_t& piece) {
    const EquipUpgradeConf_t* const upgrade = GameData::getEquipmentUpgradeConf(piece.item_id);
    const item* const next = upgrade ? GameData::getItem(upgrade->next_equip) : nullptr;
    return next && u32(next->level) <= UserData::sharedInstance()->hero->getLV() &&
           std::ranges::all_of(LIB_FORMULA::get_upgrade_materials(*upgrade), canPay);
}

void CCBEquipmentTitleLayer::refresh() {
    slots->refresh();
    // Called outright because slots->refresh may move the selection off an emptied slot without
    // reporting it.
    showSelectedPiece();
    if (gemBag->visible) gemBag->loadData();

    constexpr int arrowTag = 400307;
    const auto& worn = UserData::sharedInstance()->hero->equipment;
    for (const auto& [tab, isReady] : {std::pair{strengthenTab, &canStrengthen}, {upgradeTab, &canUpgrade}}) {
        Node* const button = Tabs->getTab(tab);
        if (!button) continue;
        // The old arrow is found by its tag and removed first, so that repeated refreshes neither
        // pile arrows up nor leave one that no longer applies.
        button->removeChildByTag(arrowTag);
        // Only the hero's own pieces raise an arrow on the tab, whereas selectFirst looks through
        // all roles in battle.
        if (std::ranges::any_of(worn, isReady, [](const auto& inSlot) { return inSlot.second; }))
            PanelEffects::addBobbingArrow(button, button->getContentSize().at(Anchor::topRight) - Point{4, 4})
                ->tag = arrowTag;
    }
}

void CCBEquipmentTitleLayer::showSelectedPiece() {
    const package_equipment_t* const piece = slots->getSelectedEquipment();
    NothingWorn->visible = tabLayer && !piece;
    if (!tabLayer) return;
    // Without a piece the layer is hidden rather than removed, so it can be filled as soon as a
    // piece is selected.
    tabLayer->visible = piece;
    if (piece) tabLayer->setItem(*piece);
}

// Tips, and the ways to materials

void CCBEquipmentTitleLayer::onPartLayerItemClick(Node* icon, u32 itemId) {
    const package_equipment_t* const selected = slots->getSelectedEquipment();
    if (!selected) return;
    // Works on a copy, since the selected piece belongs to the role. Only the item id is swapped,
    // so the tip shows the clicked item with this piece's own strengthening.
    package_equipment_t piece = *selected;
    piece.item_id = itemId;

    EquipTips* const tip = EquipTips::create();
    tip->setEquipInfo(slots->getSelectedRole(), piece, EquipTips::noButtons, icon, true, true);
    showTip(tip);
}

void CCBEquipmentTitleLayer::onPartLayerMaterialClick(Node* icon, u32 itemId) {
    StuffTips* const tip = StuffTips::create();
    tip->actionLabel = getLocalString("CCBConcisePartLayer_tip_1");
    tip->openerAction = {this, [itemId](Self* self) { self->findMaterial(itemId); }};
    tip->setStuffInfo(icon, itemId, 0, true, false, true);
    showTip(tip);
}

// Patterns drop in hard missions, all else in normal ones.
void CCBEquipmentTitleLayer::findMaterial(u32 itemId) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    const bool isHard = itemClassOf(itemId) == ItemClass::material;
    if (isHard && !ex.isFuncEnabled(Function::hardMissions, true)) return;

    // The last source that he has reached
    const u32 furthest = u32(ex.getMaxMission()) + (isHard ? hardMissionOffset : 0);
    const item* const material = GameData::getItem(itemId);
    const std::vector<u32> sources = material ? material->missionid : std::vector<u32>();
    // Searched from the back, so the list has to rise for this to be the furthest source: with
    // missions 5, 12 and 30 and a limit of 20 it finds 12. An unknown item has an empty list and
    // ends in the tip.
    const auto source =
        std::find_if(sources.rbegin(), sources.rend(), [&](u32 mission) { return mission <= furthest; });
    if (source == sources.rend()) return showLocalTip("CCBEquipmentTitleLayer_tip_4");
    SubLayerManager::getInstance()->showMission(int(*source));
}

void CCBEquipmentTitleLayer::onGetItem() {
    CCBGetGuideLayer::showGetGuideLayer(GuideType::materials, getLocalString("mission_tip16"));
}

void CCBEquipmentTitleLayer::onGetJewel() {
    CCBGetGuideLayer::showGetGuideLayer(GuideType::gems, getLocalString("mission_tip17"));
}

void CCBEquipmentTitleLayer::onClose() {
    // Lessons end before the removal, which has to stay last because it may free this window.
    endLessons();
    removeFromParent();
}
