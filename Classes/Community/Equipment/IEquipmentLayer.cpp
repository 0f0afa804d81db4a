/*
 * Gives the smithy's tabs their shared behaviour. Taps on pieces and materials go to the delegate
 * while there is one, and the success effect frees the tab's buttons at its end. The free
 * functions pick an item's main attributes, write them into labels and colour a price by the
 * player's silver.
 */
#include "Community/Equipment/IEquipmentLayer.h"

#include "Community/Control/PanelEffects.h"
#include "Community/Control/QzTips.h"
#include "Rules/AttributeFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

void IEquipmentLayer::loadLayer() { showsPieceTip(Item); }

void IEquipmentLayer::showsPieceTip(EquipmentButton* button) {
    button->onTap = {this, [button](IEquipmentLayer* self) {
                         if (self->delegate)
                             self->delegate->onPartLayerItemClick(button, button->getItemId());
                     }};
}

void IEquipmentLayer::showsMaterialTip(MaterialButton* button) {
    button->onTap = {this, [button](IEquipmentLayer* self) {
                         if (self->delegate)
                             self->delegate->onPartLayerMaterialClick(button, button->getItemId());
                     }};
}

// setBusy(false) waits for the end of the fire, so the buttons stay held while it burns.
void IEquipmentLayer::playAction() {
    PanelEffects::playFire(Item, {this, [](IEquipmentLayer* self) { self->setBusy(false); }});
}

// Goes through allAttributes in order and takes the first two whose value at that level is above
// 0, so there may be fewer than two.
std::vector<u32> mainAttributesOf(u32 itemId, u32 strengthenLevel) {
    std::vector<u32> kinds;
    for (const u32 kind : allAttributes)
        if (kinds.size() < 2 && LIB_FORMULA::get_equipment_base_attr(itemId, strengthenLevel, kind) > 0)
            kinds.push_back(kind);
    return kinds;
}

void showMainAttributes(std::initializer_list<Label*> labels, u32 itemId, u32 strengthenLevel) {
    const std::vector<u32> kinds = mainAttributesOf(itemId, strengthenLevel);
    auto kind = kinds.begin();
    for (Label* const label : labels) {
        // Cleared first, so a label with no attribute left does not keep the text of the piece
        // before.
        label->text.clear();
        if (kind == kinds.end()) continue;
        label->text = LocalLanguage::formatLocalString(
            "str_name_value",
            attrcal::EquipAttribute::getTypeName(*kind),
            LIB_FORMULA::get_equipment_base_attr(itemId, strengthenLevel, *kind));
        ++kind;
    }
}

void showSilverPrice(Label* label, u32 silver) {
    label->text = std::to_string(silver);
    // Having exactly the price stays white.
    label->color = UserData::sharedInstance()->getyxb() < silver ? Colors::lightRed : Colors::white;
}
