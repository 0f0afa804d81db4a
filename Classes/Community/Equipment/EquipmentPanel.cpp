/*
 * Shows what one battle role wears and remembers the selection as a role index and a slot, looking
 * the piece up anew each time. A tap, the button for the next role and selectFirst all go through
 * setSelect, which redraws and then reports to onEquipmentSelect. A plain refresh may also move
 * the selection, but does not report it.
 */
#include "Community/Equipment/EquipmentPanel.h"

#include "Community/Control/PanelEffects.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/PartnerConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

// The order in which a replacement is sought when the selected slot is empty. With only slots 2
// and 6 filled it is 6, which stands earlier.
static constexpr int slotsAsShown[] = {1, 7, 6, 8, 2, 3, 5, 4};
static constexpr const char* slotNames[] = {
    "weapon", "hat", "clothes", "shoe", "wrist", "ring", "amulet", "reserve"};

static std::vector<RoleData*> battleRoles() { return UserData::sharedInstance()->getBattleRoleArray(); }

void EquipmentPanel::loadLayer() {
    dots = DotsPlace->addChild(QzListScrollViewPage::create(0));
    for (int slot = 1; slot <= Slot.size(); ++slot)
        Slot[slot]->onTap = {this, [slot](EquipmentPanel* self) { self->setSelect(self->roleIndex, slot); }};
    refresh();
}

RoleData* EquipmentPanel::getSelectedRole() const {
    const std::vector<RoleData*> roles = battleRoles();
    // The remainder keeps an old index valid when fewer roles are in battle: index 3 among two
    // roles gives 1. At least one role is needed.
    return roles[std::size_t(roleIndex) % roles.size()];
}

const package_equipment_t* EquipmentPanel::getSelectedEquipment() const {
    const RoleData* const role = getSelectedRole();
    return role->hasEquipItem(selectedSlot) ? &role->equipment.at(selectedSlot) : nullptr;
}

void EquipmentPanel::setSelect(int index, int slot) {
    roleIndex = index;
    selectedSlot = slot;
    refresh();
    onEquipmentSelect();
}

bool EquipmentPanel::selectFirst(const PieceTest& isWanted) {
    const std::vector<RoleData*> roles = battleRoles();
    for (int index = 0; index < std::ssize(roles); ++index) {
        for (const auto& [slot, piece] : roles[index]->equipment) {
            // The map may have an entry for a slot that counts as empty, so hasEquipItem is asked
            // as well.
            if (!roles[index]->hasEquipItem(slot) || !isWanted(piece)) continue;
            setSelect(index, slot);
            return true;
        }
    }
    return false;
}

void EquipmentPanel::setTokenVisible(PieceTest test) {
    // The test is kept and asked again at each refresh, so the arrows follow changes to the
    // pieces.
    hasArrow = std::move(test);
    refresh();
}

void EquipmentPanel::refresh() {
    const RoleData* const role = getSelectedRole();
    if (!role->hasEquipItem(selectedSlot)) {
        const auto* const worn =
            std::ranges::find_if(slotsAsShown, [&](int slot) { return role->hasEquipItem(slot); });
        // 0 stands for no slot, when the role wears nothing.
        selectedSlot = worn == std::end(slotsAsShown) ? 0 : *worn;
    }

    for (int slot = 1; slot <= Slot.size(); ++slot) {
        EquipmentButton* const button = Slot[slot];
        if (!role->hasEquipItem(slot)) {
            button->clear();
            place(button,
                  Sprite::create(formatText("public/public_%s_frame.png", slotNames[slot - 1])),
                  button->getContentSize().centre());
            continue;
        }
        const package_equipment_t& piece = role->equipment.at(slot);
        button->setPiece(piece);
        button->setSelected(slot == selectedSlot);
        if (hasArrow && hasArrow(piece)) PanelEffects::addBobbingArrow(button, {72, 72});
    }
    showRoleInfo();
}

void EquipmentPanel::showRoleInfo() {
    RoleData* const role = getSelectedRole();
    const PartnerConf_t* const partner = GameData::getPartnerConf(role->roleId);
    Head->setPicture(formatText("headicon/headicon_%d.png", role->roleId));
    // A role without a partner record goes by the player's own nickname.
    RoleName->text = partner ? std::string(partner->name) : UserData::sharedInstance()->nickname;
    FightPoints->text = LocalLanguage::formatLocalString("equiptip_7", role->getFightPoint());

    const int roles = int(battleRoles().size());
    BtnNextRole->visible = DotsPlace->visible = roles > 1;
    dots->setPageNum(roles);
    dots->setCurPageIndex(roleIndex % roles);
}

// Goes round: after index 2 of three roles comes 0. The slot is kept if the next role wears
// something there.
void EquipmentPanel::onNextRole() { setSelect((roleIndex + 1) % int(battleRoles().size()), selectedSlot); }
