/*
 * Draws a role with his eight slots and turns taps on the slots into requests to the server. A
 * filled slot opens a tip on its piece; an empty one first looks in the bag for something that
 * fits, and only then offers a basic piece for silver. The slot's number travels from
 * createUserItem to the tap handlers as the tag of the tapped node. The handlers do not touch the
 * equipment themselves: the slots are drawn again when a change note arrives.
 */
#include "Community/Role/CCBHeroInfoLayer.h"

#include "Community/Control/EquipTips.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/SkillHero.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzMessageBox.h"
#include "Network/OnlineManager.h"
#include "Network/Wearing.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

void CCBHeroInfoLayer::show(RoleData& shown) {
    showAttrbuite(shown);
    createUserItem(shown);
}

void CCBHeroInfoLayer::showAttrbuite(RoleData& shown) {
    const UserData& user = *UserData::sharedInstance();
    if (&shown == user.hero) {
        lblName->text = user.nickname;
        lblRoleType->text = getLocalString(formatText("role_%d_name", shown.roleId));
    }
    lbllevel->text = formatText("Lv.%d", shown.getLV());
    lblFightPoint->text = std::to_string(shown.getFightPoint());

    // The exchange stores the new id and yields the old one, so the figure is built only when the
    // role changes. Going from 0 to 3 builds it; a refresh after a change of equipment finds 3
    // again and leaves the standing figure undisturbed.
    if (std::exchange(figureId, shown.roleId) == shown.roleId) return;
    spriteHero->removeAllChildren();
    if (SkillHero* figure = spriteHero->addChild(SkillHero::create(shown.roleId))) figure->playstand();
}

void CCBHeroInfoLayer::createUserItem(const RoleData& shown) {
    int slot = 0;
    // The order of this list is the numbering of the slots, from Weapon as 1 to Reserve as 8.
    // Another order would put pieces into the wrong frames.
    for (Sprite* frame : std::array<Sprite*, 8>{Weapon, Hat, Clothes, Shoe, Wrist, Ring, Amulet, Reserve}) {
        const Size size = frame->getContentSize();
        frame->removeAllChildren();
        // The slot is counted up inside the condition, so both branches below already see the
        // number of this frame.
        if (shown.hasEquipItem(++slot)) {
            ItemView* const piece = place(frame, ItemView::create(getTouchPriority()), size.centre());
            piece->tag = slot;
            piece->onTap = {this, &CCBHeroInfoLayer::onEquipInfo};
            piece->setItem(shown.equipment.at(slot).item_id);
        } else if (auto* add =
                       QzButton::create("CCBCommunityResource/addEquipment.png", getTouchPriority())) {
            place(frame, add, size.centre())->tag = slot;
            add->onTouchEnd = {this, &CCBHeroInfoLayer::onAddNewOne};
            addOutlinedLabel(
                frame, getLocalString("role_empty_slot"), 14, {size.width / 2, 14}, Colors::gold);
        }
    }
}

void CCBHeroInfoLayer::onEquipInfo(Node* icon) {
    // Asked again at the tap, because the at() below needs a piece in that slot.
    if (!role || !role->hasEquipItem(icon->tag)) return;
    EquipTips* const tip = EquipTips::create();
    tip->setEquipInfo(role, role->equipment.at(icon->tag), EquipTips::wornUnload, icon, true, true);
    showTip(tip);
}

void CCBHeroInfoLayer::onAddNewOne(Node* button) {
    if (!role) return;
    // The first piece that fits is put on, in the order of the bag; the pieces are not compared
    // with each other.
    for (const auto& [key, piece] : UserData::sharedInstance()->bagEquips) {
        const item* const record = GameData::getItem(piece.item_id);
        // An item's type is the number of the slot it belongs to. A piece of exactly the role's
        // level still fits.
        if (!record || record->item_type != button->tag || record->level > i64(role->getLV())) continue;
        // Profession 0 fits every role.
        if (record->profession != 0 && record->profession != role->roleId) continue;
        OnlineManager::sharedManager()->equipmentChangeToOnline(
            role->roleId, key, piece.item_id, Wearing::on);
        // One tap sends one request, and the offer below is reached only when nothing in the bag
        // fits.
        return;
    }
    offerBasicPiece(button->tag);
}

void CCBHeroInfoLayer::offerBasicPiece(int slot) {
    constexpr int amuletSlot = 7; // whose piece has to be found
    // This may find nothing. Then, except for the amulet, no box is made and the tap has no
    // effect.
    const item* const piece = GameData::pItemConfig->getEquipmentWithProfessionAndType(role->roleId, slot);

    QzMessageBox* box = nullptr;
    if (slot == amuletSlot) {
        box = QzMessageBox::create(
            QzMessageBox::okOnly, getLocalString("bag_worm_title"), getLocalString("bag_worm_title_word"));
    } else if (piece) {
        box = QzMessageBox::create(
            QzMessageBox::okAndCancel,
            getLocalString("bag_buy_sure"),
            formatLocalString("bag_buy_eqiup", piece->price_buy, piece->item_name),
            {this, [slot, piece](CCBHeroInfoLayer* self) { self->onConfirmBuyOne(slot, *piece); }});
        box->setCancelBtnText(getLocalString("bag_cancel"));
    }
    if (!box) return;
    box->setOKBtnText(getLocalString("bag_sure"));
    box->setMsgAlignment(Align::centre);
    box->showMessageBox();
}

void CCBHeroInfoLayer::onConfirmBuyOne(int slot, const item& piece) {
    // The silver is checked on confirmation and not when the box opens, since it may change while
    // the box stands there.
    if (!role || !checkPrice({ItemId::silver, u32(piece.price_buy)}, "bag_noenough_YXB")) return;
    // Nothing from the bag is used here, so in place of a bag key goes a number made from role and
    // slot: role 3 and slot 2 give 3002.
    OnlineManager::sharedManager()->equipmentChangeToOnline(
        role->roleId, role->roleId * 1000 + slot, piece.item_id, Wearing::buyAndOn);
}

void CCBHeroInfoLayer::onHelp() {
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::attributeHelp, ShowSubLayerType::push);
}
