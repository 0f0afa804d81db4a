// The hub's pages, the temple, and the fairy.

#include "BattleScene/ResultPopups.h"
#include "Controlls/LayoutPanel.h"
#include "Global.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Boss.h"
#include "Network/Messages/Raid.h"
#include "UserDataEx.h"
#include "tools/gallery/SampleStage.h"

// Fills the hub, the temple's pages and the popups of defeat and of the fairy with invented
// standings. showHub and showOfTemple register their replies first and create the panel last; the
// hub's tab travels in a global, since the node is created by name alone. bestHeroes counts ranks
// from 1 and divides the top score by the rank, so the order always falls: 840 gives 840, 420,
// 280, 210, 168 and 140.
static UList<rank_info_t> bestHeroes(u32 topScore) {
    UList<rank_info_t> ranks;
    for (const char* name :
         {"Cloud Sage", "Mad Monk Ji", "Lady Frost", "Dragon Jin", "Old Pine", "Moon Chang"}) {
        const u32 rank = ranks.size() + 1;
        ranks.push_back(
            {.rank = rank, .unit_id = u16(rank % 3 + 1), .nick = said(name), .score = topScore / rank});
    }
    return ranks;
}

static void showHub(SampleStage& stage, int tab) {
    const u32 now = UserDataEx::shareInstance()->serverTime = 1'800'000'000;
    // Both spans began 100 seconds before the server time set above and end 9000 seconds after it,
    // so both are running.
    stage.answer(Cmd::getActivityTimes, {{{1001, now - 100, now + 9000}, {1002, now - 100, now + 9000}}});
    stage.answer(Cmd::getEventCount, {DailyEvent::diceThrows, 2});
    stage.answer(Cmd::checkBoss, {1, 1, 0, 48200, 0, 0, "", bestHeroes(900000)});
    Global::_activity_tab_index = tab;
    stage.show(CCBDefine::createCCBNode("CCBActivityLayerNew"));
}

SAMPLE(CCBActivityLayerNew) { showHub(stage, 2); }
SAMPLE(CCBBossInfo) { showHub(stage, 1); }
SAMPLE(CCBDharmaInfo) { showHub(stage, 7); }

static void showOfTemple(SampleStage& stage, const char* panel) {
    stage.answer(Cmd::getTemple,
                 {.wave = 37,
                  .hp_ratio = 8000,
                  .revives_used = 1,
                  .week_score = 84,
                  .wave_prizes_claimed = {0xFF, 0x07},
                  .week_rank = 9});
    stage.answer(Cmd::getRanking, {6, bestHeroes(840)});
    stage.show(CCBDefine::createCCBNode(panel));
}

SAMPLE(LimiteLessMissionActiveLayer) { showOfTemple(stage, "LimiteLessMissionActiveLayer"); }
SAMPLE(CCBDharmaReward) { showOfTemple(stage, "CCBDharmaReward"); }
SAMPLE(CCBDharmaRank) { showOfTemple(stage, "CCBDharmaRank"); }

SAMPLE(LimiteLessLoseLayer) {
    // The popup asks a LostBattle for its numbers, so this one reports fixed values and does
    // nothing on revive or giveUp. It is a Node as well, which lets the stage show it.
    struct Battle : Node, LostBattle {
        int getCurrentWave() const override { return 37; }
        int getReviveCount() const override { return 2; }
        void revive() override {}
        void giveUp() override {}
    };
    Node* const popup = stage.show(CCBDefine::createCCBNode("LimiteLessLoseLayer"));
    // The popup exists before its battle, so the battle is handed over afterwards. The reference
    // cast throws if the node has another type.
    dynamic_cast<TempleDefeatPopup&>(*popup).setBattle(stage.show(new Battle));
}

SAMPLE(FairyLayer) {
    UserDataEx::shareInstance()->fairy = 3060;
    stage.show(CCBDefine::createCCBNode("FairyLayer"));
}
