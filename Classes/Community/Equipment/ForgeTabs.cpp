/*
 * Fills the tabs for strengthening, upgrading, washing and refining from the piece given to
 * setItem, with costs and limits taken from the shared formulas and game data. Presses go on to
 * the delegate without naming a piece, so the delegate has to know which one is selected. Dropping
 * a wash result is the exception: it is done here, on UserData, and a note brings the window to
 * call setItem again.
 */
#include "Community/Equipment/ForgeTabs.h"

#include "Community/Control/QzTips.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Forging.h"
#include "ResourcesManager/EquipUpgradeConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;

// Strengthening

void CCBStrengthenPartLayer::setItem(const package_equipment_t& piece) {
    const u32 level = piece.strengthen_level;
    Item->setPiece(piece);
    showMainAttributes({FirstAttributeBefore, SecondAttributeBefore}, piece.item_id, level);
    // The same formula one level up gives the preview: a piece at 14 is set beside its figures at
    // 15.
    showMainAttributes({FirstAttributeAfter, SecondAttributeAfter}, piece.item_id, level + 1);
    showSilverPrice(Cost, get_strengthen_silver(piece.item_id, level));

    if (const item_unit_t stones = get_strengthen_stones(level); stones.count > 0)
        strengthnSton->setNeed(stones);
    else strengthnSton->clear();
}

void CCBStrengthenPartLayer::setBusy(bool isBusy) {
    busy = isBusy;
    showButtons();
}

// A waiting time need not lock: (false, 120) shows the clock and leaves the buttons usable, (true,
// 120) locks them, and (true, 0) counts as no wait at all. When the clock runs out it calls this
// again with zero, which hides it and unlocks.
void CCBStrengthenPartLayer::setCDTime(bool isLocked, u32 seconds) {
    locked = isLocked && seconds > 0;
    CoolDown->visible = seconds > 0;
    if (seconds > 0) CoolDown->start(seconds, {this, [](auto* self) { self->setCDTime(false, 0); }});
    else CoolDown->stop();
    showButtons();
}

void CCBStrengthenPartLayer::showButtons() {
    // Busy and locked are kept apart and joined only here, so that the end of a request cannot
    // lift a cooldown, nor the end of a cooldown free the buttons during a request.
    BtnStrengthen->enabled = BtnOneStrengthen->enabled = !busy && !locked;
    BtnCancelCoolDown->visible = locked;
    BtnCancelCoolDown->enabled = !busy;
}

void CCBStrengthenPartLayer::onStrengthen() {
    if (delegate) delegate->onStrengthenPartLayerStrengthen();
}

void CCBStrengthenPartLayer::onOneStrengthen() {
    if (delegate) delegate->onStrengthenPartLayerOneStrengthen();
}

void CCBStrengthenPartLayer::onCancelCoolDown() {
    if (delegate) delegate->onStrengthenPartLayerCancelCoolDown();
}

void CCBStrengthenPartLayer::onBtnExtract() {
    if (delegate) delegate->onStrengthenPartLayerExtract();
}

// Upgrading

void CCBUpgradePartLayer::loadLayer() {
    IEquipmentLayer::loadLayer();
    for (MaterialButton* const button : Material) showsMaterialTip(button);
}

void CCBUpgradePartLayer::setItem(const package_equipment_t& piece) {
    Item->setPiece(piece);
    showMainAttributes({FirstAttribute, SecondAttribute}, piece.item_id, piece.strengthen_level);

    const EquipUpgradeConf_t* const upgrade = GameData::getEquipmentUpgradeConf(piece.item_id);
    const item* const next = upgrade ? GameData::getItem(upgrade->next_equip) : nullptr;
    // A piece without an upgrade and one whose next item is unknown look the same: the content
    // gives way to the top grade notice.
    Content->visible = next;
    TopGrade->visible = !next;
    if (!next) return;

    showSilverPrice(NeedYxb, upgrade->money);
    LevelLimit->text = std::to_string(next->level);
    // A level equal to the limit is green, in step with the test in canUpgrade.
    LevelLimit->color =
        UserData::sharedInstance()->hero->getLV() < u32(next->level) ? Colors::lightRed : Colors::green;

    const std::vector<item_unit_t> materials = get_upgrade_materials(*upgrade);
    for (int number = 1; number <= Material.size(); ++number) {
        // Materials count from 0 and buttons from 1. Buttons left over are cleared, as they may
        // still show the materials of the piece before.
        if (number <= std::ssize(materials)) Material[number]->setNeed(materials[number - 1]);
        else Material[number]->clear();
    }
}

void CCBUpgradePartLayer::onUpgrade() {
    if (delegate) delegate->onUpgradePartLayerUpgrade();
}

// Washing

// Each line has the name, the value and the range. Its colour tells how near the value is to the most.
static void showWashedAttributes(const Numbered<Node>& lines, const package_equipment_t& piece) {
    // All lines are hidden first, so that those of a former piece with more attributes do not
    // stay.
    for (Node* const line : lines) line->visible = false;
    int shown = 0;
    for (const auto& [kind, value] : piece.attach_attrs) {
        if (kind == attrNone) continue;
        const int most = get_equipment_train_max_attr(piece.item_id, kind);
        // The quality runs from 2 to 5 and rises at 30, 60 and 90 percent of the most. With a most
        // of 30, a value of 8 gives 80 / 90 = 0 and quality 2, 18 gives 2 and quality 4, and 27 or
        // more gives 5. The inner max prevents a division by zero.
        const int quality = 2 + int(std::min<u64>(u64(value) * 10 / u64(3 * std::max(most, 1)), 3));
        const std::string texts[] = {
            formatLocalString("str_name_title", attrcal::EquipAttribute::getTypeName(kind)),
            formatText("%+d", int(value)),
            formatText("(1-%d)", most)};

        // Counted apart from the attributes, so skipped kinds leave no gap. There must be a line
        // for each kind that is set.
        Node* const line = lines[++shown];
        line->visible = true;
        for (int column = 0; column < std::ssize(texts); ++column) {
            // The children are tagged 0 for the name, 1 for the value and 2 for the range, which
            // keeps its own colour.
            Label* const label = line->getChildByTag<Label>(column);
            if (label) label->text = texts[column];
            if (label && column < 2) showQuality(label, quality);
        }
    }
}

void CCBWashPartLayer::loadLayer() {
    IEquipmentLayer::loadLayer();
    BtnMoneyText->setTitle(
        formatLocalString("str_normal_wash_cost", get_wash_price(WashMode::forSilver).count));
    BtnGoldText->setTitle(formatLocalString("str_wanted_wash_cost", get_wash_price(WashMode::forGold).count));
    setOptionSelected(true);
}

void CCBWashPartLayer::setItem(const package_equipment_t& piece) {
    Item->setPiece(piece);
    showWashedAttributes(AttrBefore, piece);

    // Gold only draws new values for the kinds that are there.
    const bool hasAttributes = AttrBefore[1]->visible;
    // Lines fill from the first, so a hidden first line means that there are no attributes at all.
    NoAttributes->visible = !hasAttributes;
    GoldChoice->visible = hasAttributes;
    // The gold choice is hidden now, so it must not stay selected: onWash reads the option and
    // would still send it.
    if (!hasAttributes) setOptionSelected(true);

    const package_equipment_t& washed = UserData::sharedInstance()->washed;
    // A result belongs to one piece, known by its key, and waits only while it differs from what
    // the piece has. Once it has been kept the two are equal, and the choice of price comes back.
    const bool resultWaits = washed.key == piece.key && washed.attach_attrs != piece.attach_attrs;
    PanelResult->visible = resultWaits;
    PanelSelection->visible = NoResult->visible = !resultWaits;
    // An empty piece has no attributes, which hides all lines of the result.
    showWashedAttributes(AttrAfter, resultWaits ? washed : package_equipment_t());
}

void CCBWashPartLayer::setBusy(bool busy) { BtnWash->enabled = BtnSave->enabled = !busy; }

void CCBWashPartLayer::setOptionSelected(bool silver) {
    (silver ? OptMoney : OptGold)->selet();
    (silver ? OptGold : OptMoney)->unselet();
}

void CCBWashPartLayer::onWash() {
    if (delegate)
        delegate->onWashPartLayerWash(OptMoney->getTurnOn() ? WashMode::forSilver : WashMode::forGold);
}

void CCBWashPartLayer::onSave() {
    // Keeping a result takes the same road as washing, as a mode of its own.
    if (delegate) delegate->onWashPartLayerWash(WashMode::keep);
}

void CCBWashPartLayer::onCancelWash() {
    // Emptied before the note is posted, because the refresh that follows reads it to decide
    // whether a result still waits.
    UserData::sharedInstance()->washed = {};
    post("ATTRBITECHANGE_NOTE");
}

// Refining

void CCBConcisePartLayer::loadLayer() {
    IEquipmentLayer::loadLayer();
    showsPieceTip(Item1);
    for (MaterialButton* const button : Material) showsMaterialTip(button);
}

void CCBConcisePartLayer::setItem(const package_equipment_t& piece) {
    const std::optional<Refining> refining = get_refining(piece.item_id);
    Item->setPiece(piece);
    Content->visible = refining.has_value();
    TopGrade->visible = !refining;
    if (!refining) return;

    // The preview carries the strengthening level over to the result; the other fields keep their
    // defaults.
    Item1->setPiece({.item_id = refining->result, .strengthen_level = piece.strengthen_level});
    showSilverPrice(NeedYxb, refining->silver);
    // Each button takes its material without a check, so the formula has to supply one for every
    // button.
    for (int number = 1; number <= Material.size(); ++number)
        Material[number]->setNeed(refining->materials[number - 1]);
}

void CCBConcisePartLayer::playAction() {
    IEquipmentLayer::playAction();
    showLocalTip("CCBEquipmentTitleLayer_tip_5");
}

void CCBConcisePartLayer::onUpgrade() {
    if (delegate) delegate->onConcisePartLayerUpgrade();
}
