// How a great boss's round has ended, and the table of what each rank brings.
#include "BattleScene/ResultPopups.h"
#include "Community/Control/RewardSlots.h"
#include "Community/WorldBoss/BossWidgets.h"
#include "Controlls/Placement.h"
#include "LoginLayer/GameManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/BossRules.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

#include <fmt/format.h>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Entry 0 of the tops belongs to the killer, entries 1 to 3 to the first three ranks. loadData
// fills the labels from one message, and the button leaves the boss's map with the opposite of
// inTown.
class BossBattleResultLayer : public LayoutPanel<BossBattleResultLayer, GrayLayer>, public BossResultPopup {
public:
    static constexpr auto layoutFile = "worldboss/BossBattleResult.ccbi";

    void setInTown(bool isOnTheMap) override { inTown = isOnTheMap; }

    void loadData(const cli_user_world_boss_over_noti_out& news) override {
        const bool isSlain = news.hp_left == 0;
        // While the boss has life left, an empty entry stands in for the killer, so entry 0 is not
        // read.
        showTop(isSlain ? news.tops[0] : world_boss_top_info_t(),
                lbl_killer_name,
                lbl_killer_get_money,
                lbl_killer_nerve_value);
        // Has to come after showTop, which would otherwise overwrite this text with the empty
        // name.
        if (!isSlain) lbl_killer_name->text = getLocalString("worldboss_no_killer");
        showTop(news.tops[1], lbl_no1_name, lbl_no1_get_money, lbl_no1_nerve_value);
        showTop(news.tops[2], lbl_no2_name, lbl_no2_get_money, lbl_no2_nerve_value);
        showTop(news.tops[3], lbl_no3_name, lbl_no3_get_money, lbl_no3_nerve_value);

        // Harm of 250 against a life of 1000 reads "250 (25.00%)".
        lbl_my_hurt_value->text =
            fmt::format("{} ({})", news.own_harm, shareOfLife(news.own_harm, news.max_hp));
        lbl_my_hurt_rank->text = std::to_string(news.own_rank);
        lbl_get_money->text = std::to_string(news.own_silver);
        lbl_nerve_value->text = std::to_string(news.own_nerve);
    }

private:
    CCB_NODES(Label, lbl_no1_name, lbl_no1_get_money, lbl_no1_nerve_value)
    CCB_NODES(Label, lbl_no2_name, lbl_no2_get_money, lbl_no2_nerve_value)
    CCB_NODES(Label, lbl_no3_name, lbl_no3_get_money, lbl_no3_nerve_value)
    CCB_NODES(Label, lbl_killer_name, lbl_killer_get_money, lbl_killer_nerve_value)
    CCB_NODES(Label, lbl_my_hurt_value, lbl_my_hurt_rank, lbl_get_money, lbl_nerve_value)
    CCB_SELECTORS(onKnowClick)

    void loadLayer() override { touch(-100, -130); }
    void onKnowClick() { GameManager::sharedInstance()->exitWorldBossCommunity(!inTown); }

    static void showTop(const world_boss_top_info_t& top, Label* name, Label* silver, Label* nerve) {
        name->text = fitToShow(top.nick);
        silver->text = std::to_string(top.silver);
        nerve->text = std::to_string(top.nerve);
    }

    bool inTown = true;
};

// Built once on loading, from the constant prizes in BossRules alone, so it needs no answer from
// the server. The last blow has its own row above the ranks.
class BossBattleRewardLayer : public LayoutPanel<BossBattleRewardLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "worldboss/BossBattleReward.ccbi";

private:
    CCB_NODES(ListBox, nodeList)

    void loadLayer() override {
        touch(-20, -21);
        std::vector<Node*> rows = {rowOf(getLocalString("worldboss_last_blow"), BossRules::lastBlowPrize)};
        // The prizes store just the last rank of each band, so the first is carried along from row
        // to row. Bands ending at 1, 3 and UINT32_MAX would give rank 1, ranks 2 to 3, and from 4
        // on.
        u32 first = 1;
        for (const BossRules::Prize& prize : BossRules::rankPrizes) {
            // A band of a single rank ends where it begins, and UINT32_MAX marks one without an
            // end. The bands have to be in ascending order for these captions to be right.
            const char* const key = prize.lastRank == first        ? "rank_number"
                                    : prize.lastRank == UINT32_MAX ? "rank_from"
                                                                   : "rank_from_to";
            rows.push_back(rowOf(formatLocalString(key, first, prize.lastRank), prize));
            // The open band has to be the last one: adding 1 to UINT32_MAX wraps to 0, which does
            // no harm when no row follows.
            first = prize.lastRank + 1;
        }
        nodeList->setCells(std::move(rows));
    }

    static Node* rowOf(const std::string& caption, const BossRules::Prize& prize) {
        // The contents are placed by hand for this size, with 31 as half its height, so a change
        // here means moving them as well.
        constexpr Size size{560, 62};
        Node* const row = Node::create();
        row->setContentSize(size);
        addNinePatch(row, "public/row.png", 12, size.centre(), size);
        addLabel(row, caption, 22, {20, 31}, Colors::gold, Anchor::left);
        place(row, RewardSlots::create({200, 58}, -21), {340, 31}, Anchor::left)
            ->show({{ItemId::silver, prize.silver}, {ItemId::nerve, prize.nerve}});
        return row;
    }
};

} // namespace

CCB_PANEL(BossBattleResultLayer)
CCB_PANEL(BossBattleRewardLayer)
