// The windows of tabs, on their fuller pages.

#include "Community/BonusNew/CCBRankingItem.h"
#include "Community/Control/TabWindow.h"
#include "Network/Messages/Arena.h"
#include "UserData.h"
#include "tools/gallery/SampleStage.h"

// Opens a tabbed window by name and turns it to a page, which works only after the window is
// created; the cast throws if it is no TabWindow. State in UserDataEx is written before the window
// opens, while the ranking is posted to it afterwards.
static void showWindow(SampleStage& stage, const char* name, int tab) {
    dynamic_cast<TabWindow&>(*stage.show(CCBDefine::createCCBNode(name))).onSelectTab(tab);
}

SAMPLE(CCBGratitudeFB) {
    UserDataEx::shareInstance()->gratitude = 5 << 16;
    showWindow(stage, "CCBActivityWindow", 11);
}

SAMPLE(LevelGiftPage) {
    UserDataEx::shareInstance()->levelClaimed = 1;
    showWindow(stage, "CCBSealedWindow", 1);
}

SAMPLE(FightGiftPage) { showWindow(stage, "CCBSealedWindow", 2); }

SAMPLE(CCBRankingItem) {
    showWindow(stage, "CCBSealedWindow", 1);
    cli_user_rank_info_out ranking;
    for (const char* name : {"Cloud Sage", "Mad Monk Ji", "Lady Frost", "Dragon Jin", "Old Pine"}) {
        const u32 rank = ranking.ranks.size() + 1;
        // Gives the fourth row the player's own id and the others 0, so one row is the player's.
        // Its score is 90000 / 4 = 22500.
        const u32 userId = rank == 4 ? UserData::sharedInstance()->userId : 0;
        ranking.ranks.push_back({.rank = rank, .user_id = userId, .nick = said(name), .score = 90000 / rank});
    }
    post("GET_USER_RANK_NOTE", ranking);
}

SAMPLE(CCBHelperAwardLayer) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.activityCounters = {1, 0, 0, 5, 1, 0, 2, 1, 0, 1};
    ex.helpClaimed = 1;
    stage.show(CCBDefine::createCCBNode("CCBHelperAwardLayer"));
}
