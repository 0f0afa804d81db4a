/*
 * Shows the star stones that a chosen role wears and lets the player wear, upgrade or replace
 * them. A tap on a head sets role, and showSeats fills the seats from it. A stone tapped in the
 * bag opens a tip with the seat it could take; a seat tapped opens the upgrade tip. While
 * MaskLayer is visible, a tap on a seat instead names the stone to be replaced. The mask's
 * visibility is the only record of that mode, so it should change through setReplacing alone.
 */
#include "Community/Star/CCBStarEquip.h"

#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/SkillHero.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

void CCBStarEquip::loadLayer() {
    for (int index = 0; index < Item.size(); ++index) {
        // The tag is the seat's index, from which placeOf makes the place used in requests and
        // tips.
        Item[index]->tag = index;
        Item[index]->onItemClick = {this, &CCBStarEquip::onStarBagItemClick};
    }
    const UserData& user = *UserData::sharedInstance();
    if (SkillHero* figure = Plat->addChild(SkillHero::create(user.hero->roleId))) figure->playstand();

    Heads->fill(user.getAllRoleArray(), [this](const RoleData* listed) { return createRoleItem(listed); });
    heads->onSelect = {this, &CCBStarEquip::onHeadClick};
    // The handler is set before the first head is chosen, so that this choice can fill the seats.
    if (!heads->getButtons().empty()) heads->btnTouch(heads->getButtons().front());
}

Node* CCBStarEquip::createRoleItem(const RoleData* listed) {
    auto* const head = QzSelectButton::create("public/circle_bg.png", "public/btn_circle_sele.png", 0, false);
    if (!head) return nullptr;
    head->tag = listed->roleId;
    head->setScale(0.8f);
    head->setImage(formatText("headicon/headicon_%d.png", listed->roleId));

    const UserData& user = *UserData::sharedInstance();
    // The badge marks roles in the battle line-up, except for the hero himself.
    if (listed != user.hero && user.getBattleRoleByID(listed->roleId))
        head->addImage("public/hero_font_bg.png", 10, 1, 0.85f, 0.85f);
    heads->addBtn(head);
    return head;
}

void CCBStarEquip::onHeadClick(Node* head) {
    role = UserData::sharedInstance()->getRoleByID(head->tag);
    showSeats();
}

void CCBStarEquip::showSeats() {
    if (!role) return;
    LblLevel->text = formatText("Lv.%d", role->getLV());
    for (int index = 0; index < Item.size(); ++index) {
        // Seats count from 1 in the formula, from 0 in Item.
        const u32 opensAt = LIB_FORMULA::get_star_seat_open_level(index + 1);
        if (role->getLV() < opensAt)
            Item[index]->lock(LocalLanguage::formatLocalString("str_level_open", opensAt));
        else Item[index]->setItem(role->starStones[index], true);
    }
    // Seats have just changed, so raising and shaking are worked out again for the stones now
    // shown; the mode itself stays.
    setReplacing(MaskLayer->visible);
}

// Which seat

StarBagItem* CCBStarEquip::seatAt(u32 place) const {
    // The reverse of placeOf. Signed arithmetic makes a place before the first seat negative, so
    // that the range test catches it instead of a wrapped number.
    const i64 index = i64(place) - placeOf(0);
    return role && index >= 0 && index < Item.size() ? Item[index] : nullptr;
}

StarSeat CCBStarEquip::getEmptyEquipSeatId() const {
    // The first empty seat wins. Otherwise a single stone is enough for allTaken: two stones with
    // the rest locked give allTaken, and only seats without any stone leave allLocked.
    StarSeat answer{StarSeat::allLocked};
    for (const StarBagItem* seat : Item) {
        if (seat->isEmpty()) return {StarSeat::found, placeOf(seat->tag)};
        if (seat->hasStone()) answer.state = StarSeat::allTaken;
    }
    return answer;
}

int CCBStarEquip::getSameItemTypeId(u32 itemId) const {
    const item* const wanted = GameData::getItem(itemId);
    for (const StarBagItem* seat : Item) {
        const item* const worn = seat->hasStone() ? GameData::getItem(seat->getStone().item_id) : nullptr;
        // Compares types, not item ids, so two different stones of one type count as the same. The
        // result 0 means that no such stone is worn.
        if (wanted && worn && worn->item_type == wanted->item_type) return placeOf(seat->tag);
    }
    return 0;
}

// Tips

void CCBStarEquip::onItemClick(StarBagItem* square) {
    const star_ston_info_t& stone = square->getStone();
    const int rival = getSameItemTypeId(stone.item_id);
    StarStoneConvertTips* const tip = StarStoneConvertTips::create();
    // A worn stone of the same type goes before an empty seat, so the tip points to that stone's
    // seat even when others are free.
    tip->setStone(stone, rival != 0 ? StarSeat{StarSeat::found, rival} : getEmptyEquipSeatId(), square);
    showTip(tip);
}

void CCBStarEquip::onStarBagItemClick(StarBagItem* seat) {
    if (!bag) return;
    // The mask turns the tap into the choice of a seat, so no upgrade tip opens. The test of bag
    // above also covers replaceWithSelected, which uses bag unchecked.
    if (MaskLayer->visible) return replaceWithSelected(placeOf(seat->tag));

    StarStoneUpgradeTips* const tip = StarStoneUpgradeTips::create();
    tip->setStone(seat->getStone(), bag->isBagFull());
    showTip(tip);
}

void CCBStarEquip::onOneConvert() {
    if (bag) bag->askToConvertAll();
}

// With all seats taken, the player chooses the stone that makes room.

void CCBStarEquip::setReplacing(bool on) {
    // If the page has priority -20, the mask gets -29, and the buttons on it and the offered seats
    // get -30.
    const int maskPriority = getTouchPriority() - 9, beforeMask = maskPriority - 1;
    MaskLayer->visible = on;
    MaskLayer->setTouchPriority(maskPriority);
    MaskLayer->setTouchEnabled(on);
    setButtonPriorities(MaskLayer, beforeMask);

    for (StarBagItem* seat : Item) {
        const bool offered = on && seat->hasStone();
        // Seats with a stone are lifted above the mask; the others, and all of them when the mode
        // ends, go back to 0 and to the page's own priority.
        seat->setZOrder(offered ? MaskLayer->getZOrder() + 1 : 0);
        seat->setButtonPriority(offered ? beforeMask : getTouchPriority());
        // Stopped first in each case, so a repeated call doesn't add a second shake.
        seat->stopShake();
        if (offered) seat->startShake();
    }
}

void CCBStarEquip::replaceWithSelected(int place) {
    const star_ston_info_t& stone = bag->selectedStone();
    // A stone of the same type may only give way itself. If it sits in place 2 and the player
    // picks place 3, the choice is refused and the mask stays for another try.
    if (const int rival = getSameItemTypeId(stone.item_id); rival != 0 && rival != place)
        return showLocalTip("starcalc_11");
    setReplacing(false);
    OnlineManager::sharedManager()->userEquipStar(StarOperation::wear, stone.star_key, place);
}
