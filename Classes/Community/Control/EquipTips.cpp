/*
 * Builds the tip of one piece of equipment as rows that grow upwards, from the buttons at the
 * bottom to the name at the top. setEquipInfo() looks up the item's record and keeps a copy of the
 * piece and a weak hold on the role; the row builders and the button handlers all work from these.
 * It must therefore come before setCompareEquip(), which puts its label beside the fight points
 * that setEquipInfo() has drawn. The handlers pass the piece on to the server, the seller or
 * another panel, and close the tip when they have done so.
 */
#include "Community/Control/EquipTips.h"

#include "Community/Control/SmithyPanel.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;
using namespace attrcal;

// 0 and 1 both stand for an empty socket; a larger value is looked up as an item id.
static bool isEmptySocket(u32 slotValue) { return slotValue <= 1; }

// What it shows, from the bottom up

void EquipTips::setEquipInfo(RoleData* wearer,
                             const package_equipment_t& piece,
                             Mode mode,
                             Node* icon,
                             bool showCost,
                             bool squareFrame) {
    record = GameData::getItem(piece.item_id);
    // An unknown id stops here with a null record, before the rows that read it. getFightPoint()
    // tests for that null and gives 0.
    if (!record) return logLine("There is no equipment %u to describe", piece.item_id);
    role = wearer;
    equipment = piece;
    setSelectFrame(icon, squareFrame);

    addButtons(mode);
    // The last argument asks whether there are children yet, so the buttons have to be added
    // before the rows begin.
    startRows(320, 26, !getChildren().empty());
    addPrice(showCost);
    addDescription(record->description);
    addGems();

    std::vector<equipment_attach_attr_t> washed, base;
    for (const equipment_attach_attr_t& attribute : piece.attach_attrs) {
        if (attribute.attr_kind != attrNone) washed.push_back(attribute);
    }
    // Base values follow from the item, its strengthening level and the kind. Those of 0 or less
    // are left out, so the cast to unsigned cannot wrap.
    for (const u32 kind : allAttributes) {
        const int value = LIB_FORMULA::get_equipment_base_attr(piece.item_id, piece.strengthen_level, kind);
        if (value > 0) base.push_back({kind, u32(value)});
    }
    // What is added first stands lower, so the washed attributes end up below the base ones. The
    // dividing row comes only if there was a base attribute.
    addAttributes("equiptip_5", washed, Colors::green);
    if (addAttributes("equiptip_6", base, Colors::white)) addSplitRow();

    // Without points there is no row and fightPointLabel stays null, which also keeps
    // setCompareEquip() from showing a difference.
    if (const int points = getFightPoint())
        fightPointLabel = addRow(formatLocalString("equiptip_7", points), Colors::yellow);
    addWearer();
    endRows();
}

// Two buttons stand at 80 and 240, a single one in the middle at 160. A piece in the bag that
// cannot be sold thus has only its use button, at 160. The mode noButtons matches no line here.
void EquipTips::addButtons(Mode mode) {
    const auto add = [this](const char* textKey, float x, void (EquipTips::*handler)()) {
        addButton(getLocalString(textKey), x, Priority::itemTip, {this, handler});
    };
    constexpr float left = 80, middle = 160, right = 240;
    const bool sellable = record->price_sell != 0;

    if (mode == inBag) add("equiptip_12", sellable ? left : middle, &EquipTips::onUse);
    if (mode == inBag && sellable) add("equiptip_13", right, &EquipTips::onSell);
    if (mode == wornChange || mode == wornUnload) add("equiptip_14", left, &EquipTips::onStrong);
    if (mode == wornChange) add("equiptip_15", right, &EquipTips::onChangeEquip);
    if (mode == wornUnload) add("equiptip_15", right, &EquipTips::onUnload);
    if (mode == forSale && sellable) add("equiptip_13", middle, &EquipTips::onSell);
}

void EquipTips::addPrice(bool showCost) {
    if (showCost) {
        // A selling price of 0 gets no row at all, while a shop's price of 0 below gets a row that
        // is hidden.
        if (record->price_sell == 0) return;
        const u32 worth = LIB_FORMULA::get_equipment_sell_price(*record, equipment.strengthen_level);
        addRow(formatLocalString("equiptip_2", worth), Colors::title);
    } else {
        priceLabel = addRow(formatLocalString("equiptip_3", record->price_buy), Colors::title);
        priceLabel->visible = record->price_buy != 0;
    }
}

void EquipTips::addGems() {
    constexpr float side = 18;
    // The slots run backwards because rows grow upwards: the first slot ends on top. The index is
    // signed, so with no slots it starts at -1 and the loop is skipped.
    for (int slot = std::ssize(equipment.gem_slots) - 1; slot >= 0; --slot) {
        const u32 value = equipment.gem_slots[slot];
        // The pictures are placed by rowY before addRow() is called for the same slot. They are 18
        // wide, and the text is indented by 18 + 6 = 24 to clear them.
        const Point middle{margin + side / 2, rowY + rowHeight / 2};
        const auto addSmall = [&](const std::string& picture) {
            if (Sprite* const sprite = place(this, Sprite::create(picture), middle))
                shrinkInto(sprite, {side, side});
        };
        addSmall("public/public_frame_0.png");
        // An empty socket keeps the bare frame, a known gem lays its icon over it, and a value
        // without an item record shows the lock. getDiamondDes() tells the same three cases apart,
        // so both must change together.
        if (!isEmptySocket(value))
            addSmall(GameData::getItem(value) ? formatText("item_%d.png", value) : "public/public_lock.png");
        addRow(getDiamondDes(value), isEmptySocket(value) ? Colors::green : Colors::white, side + 6);
    }
    addRow(getLocalString("equiptip_4"), Colors::green);
    addSplitRow();
}

std::string EquipTips::getDiamondDes(u32 slotValue) {
    if (isEmptySocket(slotValue)) return getLocalString("equiptip_17");
    const item* const gem = GameData::getItem(slotValue);
    return gem ? formatText("%s +%d", gem->item_name, gem->effect) : getLocalString("equiptip_18");
}

// False when there are none.
bool EquipTips::addAttributes(const char* headerKey,
                              const std::vector<equipment_attach_attr_t>& attributes,
                              Color textColor) {
    if (attributes.empty()) return false;
    std::vector<Line> lines;
    for (const auto& [kind, value] : attributes)
        lines.push_back({formatText("%s %d", EquipAttribute::getTypeName(kind), value), textColor});
    addColumns(lines, 8);
    // The header is added after its lines because it has to stand above them.
    addRow(getLocalString(headerKey), textColor);
    return true;
}

void EquipTips::addWearer() {
    // The quality is clamped to 0 to 6 before it goes into the name of the frame's picture. The
    // icon is placed from rowY before the rows beside it are added.
    addIcon(formatText("public/public_frame_%d.png", std::clamp(record->quarty, 0, 6)),
            formatText("item_%d.png", record->item_id),
            {width - margin - 82, rowY + 2});

    // Without a role the level counts as not reached and is red. The comparison is made in 64
    // bits, so signed and unsigned levels do not mix.
    const bool reached = role && i64(role->getLV()) >= record->level;
    addRow(formatLocalString("equiptip_8", record->level), reached ? Colors::white : Colors::lightRed);
    const std::string professionKey =
        record->profession == 0 ? "equiptip_9" : formatText("role_%d_name", record->profession);
    addRow(formatLocalString("equiptip_10", getLocalString(professionKey)), Colors::lightRed);
    addRow(formatLocalString("equiptip_11", EquipAttribute::getQualityName(equipment.strengthen_level)),
           Colors::green);

    // Beside the icon there would be no room for most names.
    Label* const title = addTextLabel(record->item_name, Colors::title, {margin, rowY + 26}, 20);
    // A name wider than the tip less its two margins is made smaller. The 46 points added below
    // make up for addTextLabel(), which is given its place directly and not through a row.
    title->box.width = width - 2 * margin;
    title->shrinksToFit = true;
    rowY += 46;
}

int EquipTips::getFightPoint() const {
    AttrArray attributes{};
    // The array is indexed by the attribute's kind, so each kind in allAttributes has to be below
    // its size. Kinds outside that list stay 0.
    for (const u32 kind : allAttributes) attributes[kind] = LIB_FORMULA::get_equipment_attr(equipment, kind);
    return record ? LIB_FORMULA::cal_role_fight_by_attrs(attributes) : 0;
}

void EquipTips::setCompareEquip(int otherFightPoint) {
    // The earlier difference goes first, so repeated calls do not pile up labels, and an equal
    // piece leaves none. Own points of 120 against 100 give "(20↑)" in green, and 100 against 120
    // give "(20↓)" in light red.
    if (differenceLabel) std::exchange(differenceLabel, nullptr)->removeFromParent();
    const int gain = getFightPoint() - otherFightPoint;
    if (gain == 0 || !fightPointLabel) return;
    differenceLabel =
        addTextLabel(formatText(gain > 0 ? "(%d↑)" : "(%d↓)", std::abs(gain)),
                     gain > 0 ? Colors::green : Colors::lightRed,
                     fightPointLabel->position + Point{fightPointLabel->getContentSize().width + 5, 0});
}

// Its buttons

void EquipTips::onUse() {
    // At too low a level only the hint appears and the tip stays open, since it is
    // changeEquipment() that closes it.
    if (i64(UserData::sharedInstance()->hero->getLV()) < record->level) showLocalTip("equiptip_1");
    else changeEquipment(true);
}

void EquipTips::onUnload() { changeEquipment(false); }

void EquipTips::changeEquipment(bool wear) {
    // The role is held weakly and may be null; then nothing is sent, but the tip still closes.
    if (role)
        OnlineManager::sharedManager()->equipmentChangeToOnline(
            role->roleId, equipment.key, equipment.item_id, wear);
    close();
}

void EquipTips::onSell() {
    sellAction({equipment.key, equipment.item_id, 1});
    close();
}

void EquipTips::onStrong() {
    if (!role) return;
    // The smithy selects by slot, which the piece itself does not carry. It is the key in the
    // role's equipment, found here through the item id; a piece that is no longer worn ends the
    // call with the tip still open.
    const auto worn = std::ranges::find(
        role->equipment, equipment.item_id, [](const auto& inSlot) { return inSlot.second.item_id; });
    if (worn == role->equipment.end()) return;

    const int slot = worn->first;
    Node* const panel =
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::smithy, ShowSubLayerType::fresh);
    // If the panel is null or of another type, the cast gives null and only the selection is
    // skipped.
    if (auto* const smithy = dynamic_cast<SmithyPanel*>(panel)) smithy->setSelect(role->roleId, slot);
    close();
}

void EquipTips::onChangeEquip() {
    close();
    if (role) panelHooks().showRoleLayer(role->roleId, 1, 2);
}
