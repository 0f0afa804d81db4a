// Two lists over the arena: its best hundred, and the player's last duels.

#include "Community/Arena/RankRow.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ListBox.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/Placement.h"
#include "Network/Messages/Arena.h"
#include "Network/OnlineManager.h"
#include "Rules/ArenaRules.h"
#include "Rules/CostFormulas.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// It is fetched page by page, and shown when it is whole.
class CCBArenaRankLayer : public LayoutPanel<CCBArenaRankLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBArenaRankLayer.ccbi";

private:
    CCB_NODES(ListBox, Ranks)
    CCB_OBSERVE("ARENATOP100_NOTE", takePage)
    CCB_RENEW(heroes.clear(); OnlineManager::sharedManager()->userGetArenaTop100(page = 1))

    void loadLayer() override { touch(-30, -35); }

    void takePage(const cli_user_get_arena_top_100_out* reply) {
        if (!reply) return;
        const auto end = std::ranges::find(reply->players, 0u, &user_arena_rank_info_t::user_id);
        heroes.insert(heroes.end(), reply->players.begin(), end);

        if (end == reply->players.end() && page < ArenaRules::topPages)
            OnlineManager::sharedManager()->userGetArenaTop100(++page);
        else Ranks->fill(heroes, rowOf);
    }

    static Node* rowOf(const user_arena_rank_info_t& hero) {
        RankRow* const row = RankRow::of({.rank = hero.rank,
                                          .user_id = hero.user_id,
                                          .unit_id = u16(hero.head_icon),
                                          .level = u16(hero.level),
                                          .nick = hero.nick,
                                          .score = hero.fight_point},
                                         ProfileFrom::thisServer);
        if (row) row->showPrize(LIB_FORMULA::get_arena_rank_prize(int(hero.rank)));
        return row;
    }

    u32 page = 1;
    std::vector<user_arena_rank_info_t> heroes;
};

// "Today, you challenged Mei. Victory! You rise to rank 12."
class DuelReportRow : public LayoutPanel<DuelReportRow, Node> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/ReportRow.ccbi";

    static Node* of(const user_arena_file_info_t& report) {
        DuelReportRow* const row = create();
        if (row) row->show(report);
        return row;
    }

private:
    CCB_NODES(Sprite, Icon)
    CCB_NODES(Label, LblResult)
    CCB_NODES(Node, Sentence)

    void show(const user_arena_file_info_t& report) {
        constexpr Color green{150, 255, 0}, red{255, 106, 85}, paper{244, 236, 216};
        const bool won = report.won != 0, attacked = report.side == 1, passed = report.side == 3;

        Icon->setPicture(report.side != 0 ? "CCBSportsResource/fight.png" : "CCBSportsResource/defense.png");
        LblResult->text = getLocalString(won ? "txt_new_win" : "txt_new_lose");
        LblResult->color = won ? red : Colors::grey;

        const std::string other = fitToShow(report.nick);

        // A duel with one who stood lower has moved nobody, and names no rank.
        const bool rose = attacked && won && report.rank, fell = report.side > 1 && !won && report.rank;
        const std::string text =
            formatLocalString("str_arena_report",
                              CountdownLabel::daysAgoText(report.days_ago),
                              attacked ? getLocalString("txt_new_you_1") : other,
                              getLocalString("txt_new_chall"),
                              attacked ? formatLocalString("txt_new_string", other)
                                       : getLocalString(passed ? "txt_new_another" : "txt_new_you_2"),
                              getLocalString(won      ? "txt_new_beat"
                                             : passed ? "txt_new_overtaken"
                                                      : "txt_new_beaten"),
                              getLocalString(rose   ? "txt_new_rank_upto"
                                             : fell ? "txt_new_rand_downto"
                                                    : "txt_new_rand_no_change"),
                              rose || fell ? formatLocalString("txt_new_int", report.rank) : "");

        const Size room = Sentence->getContentSize();
        place(Sentence,
              ColorLabelTTF::createParagraph(
                  text, 20, paper, {green, green, won ? green : paper, red}, room.width),
              room.at(Anchor::left),
              Anchor::left);
    }
};

class CCBArenaReportLayer : public LayoutPanel<CCBArenaReportLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBArenaReportLayer.ccbi";

private:
    CCB_NODES(ListBox, Reports)
    CCB_OBSERVE("ARENAFILE_NOTE", showReports)
    CCB_RENEW(OnlineManager::sharedManager()->userGetArenaFile())

    void loadLayer() override { touch(-30, -35); }

    void showReports(const cli_user_get_arena_file_out* reply) {
        if (reply) Reports->fill(reply->reports, DuelReportRow::of);
    }
};

} // namespace

CCB_PANEL(CCBArenaRankLayer);
CCB_PANEL(CCBArenaReportLayer);
