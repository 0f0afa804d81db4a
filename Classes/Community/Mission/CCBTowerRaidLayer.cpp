/*
 * Requests a sweep of the tower and lists what it brought. sweep puts the panel up first, because
 * the pending request is a member of it and its callbacks lead back to it. getAutoPrize fills
 * totals from the reply, and these feed both the list and the rewards that onSure shows on
 * closing.
 */
#include "Community/Mission/CCBTowerRaidLayer.h"

#include "Community/Control/ItemView.h"
#include "Community/Mission/TowerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Raid.h"
#include "Network/OnlineManager.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBTowerRaidLayer)

void CCBTowerRaidLayer::sweep(u32 gold) {
    auto* const panel = QzTopLayer::getInstance()->showPopup<CCBTowerRaidLayer>();
    if (!panel) return;

    const auto ask = [gold] { return OnlineManager::sharedManager()->userAutoTowerBattle(gold); };
    // If the request could not be sent no reply will come, so the panel is taken down again at
    // once.
    if (!panel->sweeping.send(ask, {panel, &Self::getAutoPrize}, {panel, &Self::removeFromParent}))
        panel->removeFromParent();
}

void CCBTowerRaidLayer::getAutoPrize(const Payload& news) {
    const auto* const reply = news.as<cli_user_auto_boss_battle_out>();
    if (!reply || reply->fights.empty()) return;

    // Extra items and prizes go into one list before merging, so a thing that was a prize on one
    // floor and an extra on another gets a single cell with the sum.
    for (const auto_battle_t& floor : reply->fights) {
        totals.insert(totals.end(), floor.extra_items.begin(), floor.extra_items.end());
        totals.insert(totals.end(), floor.prizes.begin(), floor.prizes.end());
    }
    totals = QzTopLayer::mergeItemUnit(totals);

    const int best = UserDataEx::shareInstance()->towerBest;
    const auto key = TowerManager::stageOf(best) == 2 ? "d_raid_tower_top_str" : "d_raid_tower_str";
    LblCaption->text = LocalLanguage::formatLocalString(key, TowerManager::displayFloor(best));
    ListNode->fill(totals, [](const item_unit_t& total) {
        Node* const cell = Node::create();
        cell->setContentSize({116, 120});
        ItemView* const view = place(cell, ItemView::create(0), {58, 74});
        view->nameWidth = 112;
        view->setItem(total.item_id, int(total.count));
        return cell;
    });
}

void CCBTowerRaidLayer::onSure() {
    QzTopLayer::getInstance()->ShowRewards(totals);
    removeFromParent();
}
