// The event board on each kind of page.

#include "Community/Activity/EventPage.h"
#include "Controlls/LayoutPanel.h"
#include "Global.h"
#include "ResourcesManager/BulletinBoardConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/EventRules.h"
#include "UserDataEx.h"
#include "engine/clock.h"
#include "tools/gallery/SampleStage.h"

// Shows the event board with one event open, fed by the bulletin table and prepared replies. Each
// sample hands showEvent a kind and the lines of its page; showEvent sets serverTime, builds a
// heading for each id in the table, registers the replies and creates the board last. dateInDays
// packs a day into one number as year, month, day, so 5 March 2026 becomes 20260305.
static u32 dateInDays(int days) {
    const std::tm day = Clock::local(UserDataEx::shareInstance()->serverTime + days * 24 * 3600);
    return (day.tm_year + 1900) * 10000 + (day.tm_mon + 1) * 100 + day.tm_mday;
}

// The row is dereferenced unchecked, so kind must be in the bulletin table. The two dates lie
// three days either side of serverTime, which keeps the current day inside the span.
static EventPage::Heading headingOf(u32 kind) {
    const Act_t& act = *GameData::pBulletinBoardConf->getBulletinAct(kind);
    return {
        kind, u32(act.jump_to), dateInDays(-3), dateInDays(3), 1, u32(act.model), act.name, "3", act.content};
}

static void showEvent(SampleStage& stage, u32 kind, const EventPage::Lines& lines) {
    UserDataEx::shareInstance()->serverTime = u32(Clock::now());
    std::vector<EventPage::Heading> headings;
    for (const u32 id : GameData::pBulletinBoardConf->getActIds()) headings.push_back(headingOf(id));
    stage.answer(Cmd::getBulletins, {.heads = headings});
    stage.answer(Cmd::getBulletinHeads, {headings});
    if (kind != EventKind::overview) stage.answer(Cmd::getBulletin, {{headingOf(kind)}, lines});
    // The board is created by name alone and takes no argument, so the tab is handed over in a
    // global beforehand.
    Global::_bulletin_tab_index = int(kind);
    stage.settlingTime = 2.5;
    stage.show(CCBDefine::createCCBNode("CCBBulletinBoardLayer"));
}

SAMPLE(CCBBulletinBoardLayer) { showEvent(stage, EventKind::overview, {}); }
SAMPLE(CCBPray) { showEvent(stage, EventKind::prayer, {{.id = 3070}}); }
SAMPLE(CCBDoubleExp) { showEvent(stage, EventKind::doubleExp, {{.id = 2400, .status = 2}, {.status = 1}}); }
SAMPLE(CCBGodOfWeathLayer) { showEvent(stage, EventKind::godOfWealth, {{1, 86, 86000, 1}}); }

SAMPLE(RewardListPage) {
    const std::vector<item_unit_t> gift = {{0, 15000}, {21001, 10}, {10401, 6}};
    // The shared 420 lies above 60 and 300 but below 500, and the fourth value runs 2, 1, 0, so no
    // two lines look alike.
    showEvent(stage,
              EventKind::consumeTotal,
              {{1, 60, 420, 2, {}, gift}, {2, 300, 420, 1, {}, gift}, {3, 500, 420, 0, {}, gift}});
}

SAMPLE(CCBTreasureBowl) {
    UserDataEx::shareInstance()->treasureBowl = 1;
    // Registered ahead of showEvent, since that call already creates the board. Both players get
    // more than they put in: 400 becomes 468, and 50 becomes 56.
    stage.answer(Cmd::getActivityLog,
                 {1,
                  {{.name = said("Lady Frost"), .gold_in = 400, .gold_out = 468},
                   {.name = said("Iron Niu"), .gold_in = 50, .gold_out = 56}}});
    showEvent(stage,
              EventKind::treasureBowl,
              {{1, 50, 0, 0, {127, 224, 122}}, {2, 150}, {3, 400, 0, 0, {255, 160, 60}}});
}

SAMPLE(CCBGiftExchangeLayer) {
    UserDataEx::shareInstance()->lastLoginDate = dateInDays(0);
    showEvent(stage,
              EventKind::giftExchange,
              {{1, 0, dateInDays(1), 0, {0, 1, 3}, {{10401, 2}, {0, 2000}, {10003, 1}}},
               {2, 0, dateInDays(1), 0, {0, 2, 2}, {{10401, 3}, {21001, 5}, {21104, 15}}},
               {3, 0, dateInDays(1), 0, {1, 0, 0}, {{10406, 1}, {0, 10000}, {10005, 1}}}});
}

SAMPLE(CCBTroubleHeroRecharge) {
    showEvent(stage, EventKind::troubleHero, {{.items = {{2, 100}, {0, 80000}, {21101, 10}, {10004, 5}}}});
}
