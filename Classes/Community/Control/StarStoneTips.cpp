/*
 * Shows a star stone by hosting a panel of the star window, picked by name: by level for a worn
 * stone, by kind for one in the bag. The panel then gets the stone's data and the touch priority
 * of item tips.
 */
#include "Community/Control/StarStoneTips.h"

#include "Controlls/TouchLayer.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/CostFormulas.h"
#include "Utility/LocalLanguage.h"

// The item's name must equal the text of the current language exactly.
bool isStarDust(const item& stone) {
    return std::string(stone.item_name) == LocalLanguage::getLocalString("starcalc_7");
}
bool isStarShard(const item& stone) {
    return std::string(stone.item_name) == LocalLanguage::getLocalString("starcalc_8");
}

bool StarStoneUpgradeTips::setStone(const item& stone, u32 stoneKey, int level, int seat, bool bagFull) {
    auto* const panel = host<StarStoneUpgradePanel>(
        level < int(LIB_FORMULA::topStarLevel) ? "CCBStarStoneUpgradeTips" : "CCBStarStoneUpgradeTips1");
    if (panel) panel->setItem(stone, stoneKey, level, seat, bagFull, Priority::itemTip);
    return panel;
}

bool StarStoneConvertTips::setStone(
    const item& stone, u32 stoneKey, int level, int freeSeat, bool canWear, int seatOfSameKind, Node* icon) {
    // The icon is framed before the panel is looked for, so it is framed even when the answer is
    // false.
    setSelectFrame(icon, true);
    auto* const panel = host<StarStoneConvertPanel>(isStarDust(stone) ? "CCBStarStoneConvertTips1"
                                                                      : "CCBStarStoneConvertTips");
    if (panel) panel->setItem(stone, stoneKey, level, freeSeat, canWear, seatOfSameKind, Priority::itemTip);
    return panel;
}
