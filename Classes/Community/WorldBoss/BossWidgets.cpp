/*
 * Fills the boss's life bars, the harm ranking and the wait between two attacks. The ranking's
 * first load resets its totals and then takes the same path as a later attack, which adds to them
 * and rebuilds the list. The wait counts down to a moment on the clock with a tick a second; it
 * ends in revive, which tells the delegate whether gold is to be spent and then removes the panel.
 */
#include "Community/WorldBoss/BossWidgets.h"

#include "Community/Control/PriceCheck.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/BossRules.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/timers.h"

#include <fmt/format.h>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

CCB_PANEL(WaitingPanel)

std::string shareOfLife(u32 harm, u32 maxHp) {
    // The factor 100.0 moves the sum into floating point, so the product cannot overflow 32 bits
    // and the fraction is kept.
    return fmt::format("{:.2f}%", maxHp == 0 ? 0 : 100.0 * harm / maxHp);
}

// The life

void BossHpBarControl::setKind(u32 bossKind) {
    const bool isWorlds = bossKind == BossKind::world;
    Head->setPicture(isWorlds ? "headicon/headicon_3000.png" : "headicon/headicon_144.png");
    LblName->text = getLocalString(isWorlds ? "world_boss_name" : "union_boss_name");
}

void BossHpBarControl::setBar(u32 hp, u32 maximum) {
    if (maximum != 0) maxHp = maximum;
    LblHp->text = fmt::format("{}/{}", hp, maxHp);
    // Spreads the life over 100 percent per bar. With 500 of 1000 and three bars this gives 150:
    // bar 1 is full, bar 2 half full and bar 3 empty. Rounding down can empty all bars while a
    // little life is left.
    const double percent = maxHp == 0 ? 0 : std::floor(100.0 * hp * Bar.size() / maxHp);
    for (int bar = 1; bar <= Bar.size(); ++bar)
        Bar[bar]->percentage = std::clamp(percent - 100 * (bar - 1), 0.0, 100.0);
}

// The ranking

void BattleSettleInfo::loadData(const cli_user_get_world_boss_info_out& boss) {
    // Set before addAttack, which needs it for the shares. Zeroing the totals next makes a
    // repeated load replace them and not count them twice.
    maxHp = boss.max_hp;
    ownHarm = ownSilver = 0;
    addAttack(boss.own_harm, boss.own_silver, boss.ranks);
}

// Harm and silver are those of the new attack and are added up, whereas ranks is the complete list
// and replaces the rows.
void BattleSettleInfo::addAttack(u32 harm, u32 silver, const UList<simpl_rank_info_t>& ranks) {
    ownHarm += harm;
    ownSilver += silver;
    lbl_hurt_value->text =
        fmt::format("{} ({})", UserData::getShortNum(ownHarm), shareOfLife(ownHarm, maxHp));
    lbl_get_money->text = std::to_string(ownSilver);
    refreshRankList(ranks);
}

void BattleSettleInfo::refreshRankList(const UList<simpl_rank_info_t>& ranks) {
    constexpr u32 mostInFull = 200'000;
    constexpr Color podium[] = {{255, 90, 70}, Colors::gold, Colors::yellow};
    int rank = 0;
    const auto rowOf = [&](const simpl_rank_info_t& entry) {
        // Read before the increment in the next statement: the colour needs an index from 0, the
        // caption a rank from 1.
        const Color color = rank < 3 ? podium[rank] : Colors::white;
        const std::string name = fmt::format("{}. {}", ++rank, fitToShow(entry.nick));
        const std::string harm =
            entry.value <= mostInFull ? std::to_string(entry.value) : UserData::getShortNum(entry.value);
        Node* const row = Node::create();
        row->setContentSize({290, 25});
        shrinkInto(addLabel(row, name, 17, {4, 12}, color, Anchor::left), {134, 25});
        addLabel(row, harm, 17, {206, 12}, Colors::white, Anchor::right);
        addLabel(
            row, "(" + shareOfLife(entry.value, maxHp) + ")", 16, {288, 12}, Colors::yellow, Anchor::right);
        return row;
    };
    node_listview->fill(ranks, rowOf);
}

void BattleSettleInfo::onOpenPanelClick() {
    constexpr float foldedHeight = 185;
    isOpen = !isOpen;
    Arrow->rotation = isOpen ? -90 : 90;
    // A press during the half second of movement would otherwise leave the old actions running
    // against the new ones.
    node_rank_info->stopAllActions();
    node_get->stopAllActions();
    node_rank_info->runAction(Act::scaleTo(0.5, 1, isOpen ? 1 : 0));
    node_get->runAction(Act::moveTo(0.5, {0, isOpen ? 0 : foldedHeight}));
}

// The wait

namespace {

bool canPayRevive() { return canPay({ItemId::gold, BossRules::reviveGold}); }
void sayGoldIsLacking() { showLocalTip("tip_no_gold_to_revive_txt"); }

} // namespace

void WaitingPanel::loadLayer() {
    touch(-19, -20); // the way out of the map stays open
    showTime();
    schedule(this, &Self::updateTimer, every(1));
}

void WaitingPanel::setDelegate(AutoBattleDelegate* owner) {
    delegate = owner;
    // Dereferences the owner at once, so it must not be null here, although a panel that was never
    // given one still runs. A remembered tick is restored only if the gold suffices.
    OptAuto->setselect(delegate->autoRevive && canPayRevive());
    OptAuto->setEnable(canPayRevive());
    if (delegate->autoRevive && !canPayRevive()) sayGoldIsLacking();
}

void WaitingPanel::setTimeLeft(u32 seconds) {
    secondsLeft = seconds;
    freeAt = Clock::now() + seconds;
    showTime();
}

void WaitingPanel::showTime() {
    LblTime->text = formatLocalString("world_boss_time_counter_format", 0, 0, secondsLeft);
}

void WaitingPanel::updateTimer() {
    // Reached on the tick after 0 was shown, so the free revival comes one tick later.
    if (secondsLeft == 0) return revive(false);
    // Zero has been handled above, so the subtraction cannot wrap. The upper bound makes each tick
    // count down by at least one, even if the clock is set back.
    secondsLeft = u32(std::clamp<i64>(freeAt - Clock::now(), 0, secondsLeft - 1)); // also after an absence
    showTime();
    // Gold helps only after the paid delay has passed. With 30 and 10 seconds, for example, the
    // button would open once 20 or fewer are left.
    if (secondsLeft > BossRules::freeReviveSeconds - BossRules::paidReviveSeconds) return;

    BtnRevive->enabled = true;
    if (delegate) delegate->autoRevive = OptAuto->getTurnOn();
    if (OptAuto->getTurnOn()) revive(true);
}

void WaitingPanel::onReviveClick() {
    if (canPayRevive()) revive(true);
    else sayGoldIsLacking();
}

void WaitingPanel::revive(bool forGold) {
    // The delegate is told first because the removal may end the panel's life; nothing of it may
    // be used afterwards.
    if (delegate) delegate->onStartBattle(forGold);
    removeFromParent();
}
