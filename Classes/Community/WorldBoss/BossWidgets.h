// What stands over a great boss's map: its life, the ranking, and the wait between two attacks.
#pragma once

#include "Community/Control/ListBox.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzToggleButton.h"
#include "Network/Messages/Boss.h"
#include "Rules/BossRules.h"
#include "engine/clock.h"
#include "engine/control_button.h"
#include "engine/label.h"
#include "engine/progress.h"
#include "engine/sprite.h"

// "25.00%". Of no life at all it is none.
std::string shareOfLife(u32 harm, u32 maxHp);

// Three bars lie on each other, each a third of the life; the top one empties first.
class BossHpBarControl : public LayoutPanel<BossHpBarControl, Sprite> {
public:
    static constexpr auto layoutFile = "worldboss/BossHpBar.ccbi";

    void setKind(u32 bossKind);
    void setBar(u32 hp, u32 maximum); // a maximum of 0 keeps the one before

private:
    CCB_NODES(Sprite, Head)
    CCB_NODES(Label, LblName, LblHp)
    CCB_NUMBERED(Progress, Bar, 1, 3)

    u32 maxHp = 0;
};

// The player's own harm and silver, and a ranking that folds away.
class BattleSettleInfo : public LayoutPanel<BattleSettleInfo, Node> {
public:
    static constexpr auto layoutFile = "worldboss/BattleSettleInfo.ccbi";

    void loadData(const cli_user_get_world_boss_info_out& boss);
    void addAttack(u32 harm, u32 silver, const UList<simpl_rank_info_t>& ranks);

private:
    CCB_NODES(Node, node_rank_info, node_get)
    CCB_NODES(ListBox, node_listview)
    CCB_NODES(Label, lbl_get_money, lbl_hurt_value)
    CCB_NODES(Sprite, Arrow)
    CCB_SELECTORS(onOpenPanelClick)

    void onOpenPanelClick();
    void refreshRankList(const UList<simpl_rank_info_t>& ranks);

    bool isOpen = false;
    u32 ownHarm = 0, ownSilver = 0, maxHp = 0;
};

struct AutoBattleDelegate {
    virtual ~AutoBattleDelegate() = default;
    virtual void onStartBattle(bool goldRevive) = 0;

    bool autoRevive = false; // the tick, from one wait to the next
};

// The hero gets up again after a while or, for gold, sooner.
class WaitingPanel : public LayoutPanel<WaitingPanel, GrayLayer> {
public:
    static constexpr auto layoutFile = "worldboss/WaitingPanel.ccbi";

    void setDelegate(AutoBattleDelegate* owner); // who outlives the panel
    void setTimeLeft(u32 seconds);               // of a wait that has begun before

private:
    CCB_NODES(Label, LblTime)
    CCB_NODES(ControlButton, BtnRevive)
    CCB_NODES(QzToggleButton, OptAuto)
    CCB_SELECTORS(onReviveClick)

    void loadLayer() override;
    void showTime();
    void updateTimer();
    void onReviveClick();
    void revive(bool forGold);

    AutoBattleDelegate* delegate = nullptr;
    u32 secondsLeft = BossRules::freeReviveSeconds;
    i64 freeAt = Clock::now() + secondsLeft;
};
