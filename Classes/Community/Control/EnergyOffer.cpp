/*
 * Offers energy for gold in three steps. A day's count that has reached the VIP limit ends it with
 * a tip, and a failed checkPrice() ends it too. Only after both is a box made, and only that box
 * gets `declined`, so a refused offer does not call it here.
 */
#include "Community/Control/EnergyOffer.h"

#include "Community/Control/PriceCheck.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/CostFormulas.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

static u32 priceOfEnergy() {
    return LIB_FORMULA::cal_buy_energy_cost_gold(UserData::sharedInstance()->getBuyEneryCount());
}

void offerEnergy(BaseMessageBox::Answer declined) {
    const UserData& user = *UserData::sharedInstance();
    // With a limit of 3, counts 0 to 2 go on and 3 is refused.
    if (i64(user.getBuyEneryCount()) >= GameData::getVipFunction(user.getVipLevel(), vipEnergyPurchases))
        return showLocalTip(user.getVipLevel() < VipConf::maxLevel ? "str_buy_limit"
                                                                   : "str_buy_limit_at_top_vip");
    if (!checkPrice({ItemId::gold, priceOfEnergy()}, "str_gold_not_enough_buy")) return;

    // The price is worked out anew when this runs, from the purchase count of that moment and not
    // from the one in the text.
    const auto buy = [](OnlineManager* online) { online->userBuyEneryToOnline(priceOfEnergy()); };
    QzMessageBox* const box = QzMessageBox::create(
        QzMessageBox::okAndCancel,
        {},
        LocalLanguage::formatLocalString("str_buy_enegy", MissionRules::energyPerPurchase, priceOfEnergy()),
        {OnlineManager::sharedManager(), buy},
        std::move(declined));
    box->setMsgAlignment(Align::centre);
    box->showMessageBox();
}
