/*
 * Shows what a smith's deed would do to a worn piece and waits for the player to confirm it.
 * setContent() finds the piece by its key, compares it with the piece as it would be, and writes
 * each difference as a line in Mask. It also keeps a copy of the worn piece, by which
 * leaveWhenDone() can later tell that the deed went through. The confirm button only runs the
 * callback, and the panel closes on the change note or on that comparison.
 */
#include "Community/Equipment/CCBEquipmentConfirm.h"

#include "Community/Equipment/IEquipmentLayer.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using attrcal::EquipAttribute::getQualityName;
using attrcal::EquipAttribute::getTypeName;
using LIB_FORMULA::get_equipment_base_attr;
using LocalLanguage::formatLocalString;

// The role tries it on.
static int fightPointsGained(RoleData& role, package_equipment_t& worn, const package_equipment_t& after) {
    // Puts the new piece in the place of the worn one for a moment, so that the role's own formula
    // gives the result. worn must therefore be the very record the role counts from, not a copy.
    const package_equipment_t before = std::exchange(worn, after);
    const int then = role.getFightPoint();
    // The old piece has to be back before the second reading, which is the value subtracted: 1250
    // with the new piece and 1200 with the old give 50.
    worn = before;
    return then - role.getFightPoint();
}

void CCBEquipmentConfirm::setContent(EquipmentConfirmType type,
                                     RoleData& role,
                                     const package_equipment_t& after,
                                     Callback<> confirmed,
                                     const std::map<u32, u64>& price) {
    package_equipment_t* const worn = UserData::sharedInstance()->findWornPiece(after.key);
    const item* const from = worn ? GameData::getItem(worn->item_id) : nullptr;
    const item* const to = GameData::getItem(after.item_id);
    // If the piece is not worn or either item is unknown, the panel is left as it was, with no
    // callback set.
    if (!from || !to) return;

    // A copy, because the worn record itself changes once the deed is done.
    before = *worn;
    confirm = std::move(confirmed);
    // The texts count from 1 and the types from 0, so strengthen takes tip_1 and convert tip_3.
    LblTitle->text = LocalLanguage::getLocalString(formatText("CCBEquipmentConfirm_tip_%d", int(type) + 1));
    BtnOk->setTitle(LblTitle->text);
    // A loss of fight points is shown as 0.
    Plus->text = std::to_string(std::max(fightPointsGained(role, *worn, after), 0));

    // Names are shown only if the item itself changes, not when just its level does.
    if (from != to) addLine(formatText("%s $→$ %s", from->item_name, to->item_name));
    addLine(formatLocalString("CCBEquipmentTitleLayer_tip_3",
                              getQualityName(worn->strengthen_level),
                              getQualityName(after.strengthen_level)));
    // The kinds are those of the piece as it will be, so one that only the old item had gets no
    // line.
    for (const u32 kind : mainAttributesOf(after.item_id, after.strengthen_level)) {
        addLine(formatLocalString("forge_attribute_change",
                                  getTypeName(kind),
                                  get_equipment_base_attr(worn->item_id, worn->strengthen_level, kind),
                                  get_equipment_base_attr(after.item_id, after.strengthen_level, kind)));
    }
    if (price.empty()) return;
    std::string cost = LocalLanguage::getLocalString("now_expense") + "$";
    for (const auto& [itemId, count] : price)
        cost += formatText(" %s X%d ", GameData::getItem(itemId)->item_name, count);
    addLine(cost);
}

void CCBEquipmentConfirm::leaveWhenDone() {
    const package_equipment_t* const worn = UserData::sharedInstance()->findWornPiece(before.key);
    // A key of 0 means that setContent() has taken no piece yet. Otherwise a piece that is gone or
    // differs from the copy shows that the deed was done.
    if (before.key != 0 && (!worn || *worn != before)) removeFromParent();
}

void CCBEquipmentConfirm::addLine(const std::string& text) {
    constexpr float lineHeight = 36;
    const Size room = Mask->getContentSize();
    // Every child of Mask counts as one line. In a room 200 high the third line, with 2 before it,
    // is centred at 200 - 2.5 * 36 = 110. Anything else put into Mask would push the text down.
    const float y = room.height - (float(Mask->getChildren().size()) + 0.5f) * lineHeight;
    shrinkInto(place(Mask,
                     ColorLabelTTF::createParagraph(text, 24, Colors::white, {Colors::green}),
                     {room.width / 2, y}),
               room);
}
