// The welfare window's pages, and the windows of the gifts for coming back.

#include "Community/Control/TabWindow.h"
#include "Global.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Shop.h"
#include "TimerManager.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "tools/gallery/SampleStage.h"

// Shows the welfare window on a chosen page, and several gift windows of their own. showWelfare
// fixes the login date, the server time and a few flags, creates the window and then turns it to
// the tab. A page that needs more, such as the gift boxes, has its state or reply set before that
// call. The date is one number of year, month and day, here 12 June 2026, so the pages don't
// depend on the day of the run.
static constexpr u32 aFriday = 20260612;

static void showWelfare(SampleStage& stage, int tab) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.lastLoginDate = aFriday;
    // 40000 seconds is 11 hours, 6 minutes and 40 seconds past the date's timestamp.
    ex.serverTime = u32(CommonUtility::GetTimeStamp(aFriday) + 40000);
    ex.openDay = 3;
    ex.giveVip = 3;
    Global::_open_cdkey = true;
    // The tab can be turned only once the window exists. The cast to a reference throws if the
    // node is not a TabWindow.
    dynamic_cast<TabWindow&>(*stage.show(CCBDefine::createCCBNode("CCBWelfareLayer"))).onSelectTab(tab);
}

SAMPLE(CCBWelfareLayer) { showWelfare(stage, 2); }
SAMPLE(CCBCDKeyLayer) { showWelfare(stage, 7); }
SAMPLE(CCBGiveVIPLayer) { showWelfare(stage, 8); }
SAMPLE(CCBShareActivityLayer) { showWelfare(stage, 14); }
SAMPLE(CCBInviteActivityLayer) { showWelfare(stage, 15); }

SAMPLE(CCBNewTargetLayer) {
    // Shifts bind tighter than the bitwise or, so this is 2 in the upper half and bit 5 in the
    // lower: 131072 + 32 = 131104.
    UserDataEx::shareInstance()->newTarget = 2 << 16 | 1 << 5;
    showWelfare(stage, 4);
}

SAMPLE(GiftBoxPage) {
    // Counted from the same date as the server time in showWelfare, so both boxes lie in the past:
    // the first by 10000 seconds, the second, sent 9000 later, by 1000.
    const u32 sent = u32(CommonUtility::GetTimeStamp(aFriday) + 30000);
    stage.answer(Cmd::getGiftBoxes,
                 {1,
                  {{.box_id = 1,
                    .time = sent,
                    .title = said("From your school"),
                    .rewards = {{0, 2000}, {10001, 3}, {21001, 5}}},
                   {.box_id = 2,
                    .time = sent + 9000,
                    .title = said("Your waves in the temple"),
                    .rewards = {{2, 498},
                                {20001, 80},
                                {21101, 80},
                                {30626, 2},
                                {69002, 80},
                                {101000, 80},
                                {102000, 80},
                                {102015, 50},
                                {102022, 60},
                                {102028, 60}}}}});
    showWelfare(stage, 6);
}

SAMPLE(CCBGiveVIPResult) {
    stage.show(CCBDefine::createCCBNode("CCBGiveVIPResult"));
    stage.settlingTime = 3;
}

SAMPLE(CCBOnlineBonusLayer) {
    TimerManager::getInstance()->synchTime(214, 2, 0, 0);
    stage.show(CCBDefine::createCCBNode("CCBOnlineBonusLayer"));
}

SAMPLE(CCBLoginContinue) {
    UserDataEx& ex = *UserDataEx::shareInstance();
    ex.lastLoginDate = aFriday;
    // Sets bits 8, 9 and 10 and leaves the low byte empty, which gives 1792.
    ex.weekLogin = 0b111 << 8;
    stage.show(CCBDefine::createCCBNode("CCBLoginContinue"));
}

SAMPLE(CCBHeroTitleLayer) {
    stage.answer(Cmd::getEventCount, {DailyEvent::titles, 4, 0b11 << 16 | 1, 0b1'0000'1111});
    stage.show(CCBDefine::createCCBNode("CCBHeroTitleLayer"));
}

SAMPLE(CCBFriendRecommand) {
    std::vector<friend_info_t> players;
    for (const char* name : {"Cloud Sage",
                             "Mad Monk Ji",
                             "Lady Frost",
                             "Dragon Jin",
                             "Old Pine",
                             "松间鹤",
                             "Swift Yan",
                             "Iron Niu",
                             "小师妹",
                             "Reed"}) {
        // The size before the push, so ids run from 100 to 109. The unit is 1 + ((number * 5) %
        // 3), which cycles through 1, 3, 2 and stays within 1 to 3.
        const u32 number = u32(players.size());
        players.push_back({.user_id = 100 + number,
                           .unit_id = u16(1 + number * 5 % 3),
                           .nick = said(name),
                           .level = 30 + number});
    }
    // The players go straight into UserData; no reply is registered for this window.
    UserData::sharedInstance()->setfriendList(players);
    stage.show(CCBDefine::createCCBNode("CCBFriendRecommand"));
}

SAMPLE(CCBOneWindow) {
    // Three values packed without overlap: 34 from bit 16 up, 7 in bits 12 to 14, and 1 in bit 8.
    UserDataEx::shareInstance()->openServer = 34 << 16 | 7 << 12 | 1 << 8;
    stage.show(CCBDefine::createCCBNode("CCBOneWindow"));
}
