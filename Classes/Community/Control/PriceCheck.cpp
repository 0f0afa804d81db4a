/*
 * Compares prices with what the player holds and, where that falls short, opens one hint towards
 * getting more. Gold has its own message box, items with a known source get the guide for it, and
 * the rest a plain tip. The same box for gold, with another caption on its button, also serves to
 * offer a higher VIP level.
 */
#include "Community/Control/PriceCheck.h"

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/GoldGuideMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "HelpUtility.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/VipConf.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

#include <algorithm>

static std::optional<GuideType> guideTo(u32 itemId) {
    switch (itemId) {
    case ItemId::silver:
        return GuideType::silver;
    case ItemId::power:
        return GuideType::power;
    case ItemId::nerve:
        return GuideType::nerve;
    case ItemId::energy:
        return GuideType::energy;
    case ItemId::prestige:
        return GuideType::prestige;
    case ItemId::starExp:
        return GuideType::starExp;
    case 21001:
    case 21002:
    case 21003:
        return GuideType::strengthenStones;
    case 10082:
        return GuideType::runes;
    case 21101:
    case 21102:
    case 21103:
        return GuideType::fragments;
    case 21104:
        return GuideType::swordStones;
    }
    // Single items and this range, with both ends in it, are tested before the class, so that one
    // of them which is also a material keeps its narrower guide.
    if (itemId >= 20701 && itemId <= 21000) return GuideType::gems;
    if (itemClassOf(itemId) == ItemClass::material) return GuideType::materials;
    return {};
}

static std::string lackOf(u32 itemId) {
    // An item that the tables lack still gets a message, though without a name.
    const item* const lacking = GameData::getItem(itemId);
    return lacking ? LocalLanguage::formatLocalString("price_lack_of", lacking->item_name)
                   : LocalLanguage::getLocalString("price_lack");
}

// Holding exactly the price is enough: 20 gold pays 20.
bool canPay(item_unit_t price) { return HelpUtility::getItemCountByID(price.item_id) >= price.count; }

bool checkPrice(item_unit_t price, const std::string& messageKey) {
    if (canPay(price)) return true;

    const std::string message =
        messageKey.empty() ? lackOf(price.item_id) : LocalLanguage::getLocalString(messageKey);
    // Gold must be asked about first, because guideTo knows no guide for it and it would end as a
    // plain tip.
    if (price.item_id == ItemId::gold) GoldGuideMessageBox::showGetGuideLayer(message);
    else if (const auto guide = guideTo(price.item_id)) CCBGetGuideLayer::showGetGuideLayer(*guide, message);
    else QzTopLayer::getInstance()->ShowTip(message);
    return false;
}

bool checkPrices(const std::vector<item_unit_t>& prices) {
    // Stops at the first price that fails, so at most one hint opens. The prices are merged
    // beforehand: taken singly, two of 10 for the same item would both pass for a player who has
    // 15.
    return std::ranges::all_of(QzTopLayer::mergeItemUnit(prices),
                               [](item_unit_t price) { return checkPrice(price); });
}

void offerMoreByVip(const char* offerKey, const char* keyAtHighestLevel) {
    using LocalLanguage::getLocalString;
    QzTopLayer& overlay = *QzTopLayer::getInstance();
    // At the highest level there is nothing left to offer, so the box has no way on to the
    // privileges.
    if (UserData::sharedInstance()->getVipLevel() >= VipConf::maxLevel) {
        overlay.showOKMsgBox(getLocalString(keyAtHighestLevel));
        return;
    }
    GoldGuideMessageBox* const box = GoldGuideMessageBox::create(getLocalString(offerKey), true);
    box->setBtnText(1, getLocalString("str_view_vip"));
    box->showMessageBox();
}

void showVipPrivileges(ShowSubLayerType type) {
    constexpr int privilegesTab = 2;
    Node* const window = SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::activityWindow, type);
    // The cast also gives null for a null window, so the tab is chosen only if the panel opened
    // and can be routed.
    if (auto* const routed = dynamic_cast<RoutedPanel*>(window)) routed->onSelectTab(privilegesTab);
}
