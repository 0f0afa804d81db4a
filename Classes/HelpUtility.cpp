/*
 * Answers what the player owns and which mission comes next, turns lists of rewards into changes
 * or tips, and puts short numbers on labels. For a count, the item id decides whether UserData,
 * its hero or OutsideCounts is asked.
 */
#include "HelpUtility.h"

#include "OutsideCounts.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/FormatText.h"
#include "engine/label.h"

std::uint64_t HelpUtility::getItemCountByID(std::uint32_t id) {
    const UserData* player = UserData::sharedInstance();
    switch (id) {
    case ItemId::silver:
        return player->getyxb();
    case ItemId::heroExp:
        return player->hero->getExp();
    case ItemId::gold:
        return player->getGold();
    case ItemId::power:
        return player->getPower();
    case ItemId::nerve:
        return player->getNerveValue();
    case ItemId::energy:
        return player->getEnery();
    case ItemId::prestige:
        return player->getPrestige();
    case ItemId::forceExp:
        return player->hero->getInForceExp();
    case ItemId::starExp:
        return player->getStarStoneExp();
    default:
        // An id that OutsideCounts keeps is answered there alone, and the bag is not searched for
        // it.
        return OutsideCounts::keeps(id) ? OutsideCounts::get(id) : player->getItemCount(id);
    }
}

void CommonUtility::addLocalItems(const std::vector<item_unit_t>& items) {
    for (const item_unit_t& reward : items) applyReward(reward.item_id, reward.count);
}

std::vector<std::string> CommonUtility::getTipArray(const std::vector<item_unit_t>& items) {
    std::vector<std::string> tips;
    for (const item_unit_t& reward : items) {
        // An unknown id still gets its entry, with an empty name: a count of 3 gives "X3  ". The
        // tips therefore match the rewards one to one, in the same order.
        const item* record = GameData::getItem(reward.item_id);
        tips.push_back(
            formatText("%sX%s  ", record ? record->item_name : "", UserData::getShortNum(reward.count)));
    }
    return tips;
}

int CommonUtility::getNextMainMissionID() {
    const int passed = UserDataEx::shareInstance()->getMaxMission();
    // A negative value is raised to 0 for the search only. With -1 the table is asked what follows
    // 0, but -1 itself is returned if nothing follows or if the next mission has a fancy other
    // than 0.
    const MissionConf_t* next = GameData::getNextMainMission(std::max(passed, 0));
    return next && next->fancy == 0 ? static_cast<int>(next->ID) : passed;
}

void CommonUtility::setLabelShortNumTextAndColor(
    Label* label, int number, Color color, bool visible, bool asTag) {
    // This call gets the plain number, so the short form has to be written after it to be what
    // remains on the label.
    setLabelNumTextAndColor(label, number, color, visible, asTag);
    if (label) label->text = UserData::getShortNum(number);
}
