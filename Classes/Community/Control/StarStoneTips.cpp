#include "Community/Control/StarStoneTips.h"

#include "Controlls/TouchLayer.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/LocalLanguage.h"

bool StarStoneUpgradeTips::setStone(const item& stone, u32 stoneKey, int level, int seat, bool bagFull) {
    constexpr int topLevel = 24;
    auto* const panel = host<StarStoneUpgradePanel>(level < topLevel ? "CCBStarStoneUpgradeTips"
                                                                     : "CCBStarStoneUpgradeTips1");
    if (panel) panel->setItem(stone, stoneKey, level, seat, bagFull, Priority::itemTip);
    return panel;
}

bool StarStoneConvertTips::setStone(
    const item& stone, u32 stoneKey, int level, int freeSeat, bool canWear, int seatOfSameKind, Node* icon) {
    setSelectFrame(icon, true);
    const bool isDust = std::string(stone.item_name) == LocalLanguage::getLocalString("starcalc_7");
    auto* const panel =
        host<StarStoneConvertPanel>(isDust ? "CCBStarStoneConvertTips1" : "CCBStarStoneConvertTips");
    if (panel) panel->setItem(stone, stoneKey, level, freeSeat, canWear, seatOfSameKind, Priority::itemTip);
    return panel;
}
