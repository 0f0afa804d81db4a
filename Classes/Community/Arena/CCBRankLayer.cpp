// Where the player stands among all heroes, by fight points or by level. A list of his friends that arrives
// meanwhile takes the first ranking's place; the panel asks for none.

#include "Community/Arena/FriendChallenge.h"
#include "Community/Arena/RankRow.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/TabColumn.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Friend.h"
#include "Network/OnlineManager.h"
#include "Rules/ArenaRules.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/FormatText.h"
#include "engine/timers.h"

namespace {

// The end of a friend's row: a gift of energy once a day, and every two hours a greeting, which can be
// followed by a rush at him.
class FriendDeeds : public LayoutPanel<FriendDeeds, Node> {
public:
    // The layout the row is built from. The row itself never reaches into the panel: it reports
    // through the three callbacks below, which rowOf connects.
    static constexpr auto layoutFile = "CCBAcitveResource/FriendDeeds.ccbi";

    Callback<FriendDeeds*> onGreeted;
    Callback<const QQFriendInfo_t&> onRush;
    Callback<> onPictureCame;

    // Keeps a copy of the friend, so the row does not depend on the shared list, which showFriends
    // clears and refills. The timer then redraws the greeting ten times a second, so a change to
    // coolsSince or mayRush becomes visible without a call of its own.
    void setFriend(const QQFriendInfo_t& shown, bool hasEnergy) {
        entry = shown;
        isOwn = entry.userId == UserData::sharedInstance()->userId;
        // The two hours run from ownGreetTime on the player's own row and from greetedTime on a
        // friend's.
        coolsSince = isOwn ? entry.ownGreetTime : entry.greetedTime;
        BtnEnergy->visible = !isOwn && !hasEnergy;
        showGreeting();
        schedule(this, &FriendDeeds::showGreeting, every(0.1));
    }

    // Starts the two hours anew from the server's time and takes the rush away. greetedTime moves
    // along with coolsSince because showGreeting compares it with ownGreetTime. Nothing is drawn
    // here; the timer's next tick does that.
    void beginCoolDown() {
        coolsSince = entry.greetedTime = UserDataEx::shareInstance()->serverTime;
        mayRush = false;
    }

private:
    CCB_NODES(QzButton, BtnEnergy, BtnGreet)
    CCB_NODES(Label, LblCountdown, LblTouch, LblRush)
    CCB_SELECTORS(onEnergy, onGreet)
    CCB_OBSERVE("GET_QQFRIEND_ICON_NOTE", onPicture)

    void showGreeting() {
        constexpr i64 coolDown = 2 * 60 * 60;
        // Widened to i64 before the subtraction, as a start that lies ahead of the server's time
        // would wrap in unsigned arithmetic. An example: 3725 seconds after the start, left is
        // 7200 - 3725 = 3475, shown as 0:57:55.
        const i64 left = coolDown - (i64(UserDataEx::shareInstance()->serverTime) - coolsSince);
        // At exactly zero the countdown still stands, at 0:00:00, and the button comes once left
        // is below zero. One of the two is visible at any time, never both.
        BtnGreet->visible = left < 0;
        LblCountdown->visible = left >= 0;
        if (left >= 0)
            LblCountdown->text =
                formatText("%d:%02d:%02d", int(left / 3600), int(left / 60 % 60), int(left % 60));

        LblRush->visible = mayRush;
        // Also read by onGreet as its permission to send, so a change to this test changes what
        // the button does and not just what the row says.
        LblTouch->visible = !mayRush && (isOwn || entry.ownGreetTime < entry.greetedTime);
    }

    // One button serves two steps. The first press sends the greeting, whose reply sets mayRush on
    // a friend's row; the next press then opens the rush and sends no second greeting.
    void onGreet() {
        // Told before either step, so that the panel's lastGreeted is this row when news arrives
        // that the friend has already been fought.
        onGreeted(this);
        if (mayRush) return onRush(entry);
        if (!LblTouch->visible) return;

        const auto greeted = [](FriendDeeds* deeds) {
            // On his own row there is nobody to rush at, so the cool-down starts with the reply. A
            // friend's row keeps its button for the rush, and onAlreadyFought starts its
            // cool-down.
            if (deeds->isOwn) deeds->beginCoolDown();
            else deeds->mayRush = true;
            deeds->showGreeting();
        };
        greeting.send([&] { return online.userTouchFriendForBouns(entry.userId, entry.userId); },
                      {this, greeted});
    }

    void onEnergy() {
        // The button goes with the reply and not with the press.
        giving.send([&] { return online.userSendEnergyToQQFriend(entry.userId); },
                    {this, [](FriendDeeds* deeds) { deeds->BtnEnergy->visible = false; }});
    }

    void onPicture(const int* userId) {
        // The news carries the id of whoever's picture came, so a row has to pick out its own
        // friend. A null id is passed over.
        if (userId && u32(*userId) == entry.userId) onPictureCame();
    }

    OnlineManager& online = *OnlineManager::sharedManager();
    QQFriendInfo_t entry;
    bool isOwn = false, mayRush = false;
    u32 coolsSince = 0;
    // The ranking observes the news of both requests too: there it brings the rewards and the
    // popup, here it changes the look of this one row.
    PendingRequest greeting{Cmd::touchFriend, "USER_GET_FRIEND_TOUCH_BONUS"};
    PendingRequest giving{Cmd::sendEnergy, "USER_SEND_ENEGY_TO_FRIEND_SUCC"};
};

// On coming to the stage the panel shows the player's own figures and asks for the notice count,
// the gifts given and the ranking of the chosen tab. The replies arrive as news, and the rows are
// built anew from them.
class CCBRankLayer : public LayoutPanel<CCBRankLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBRankLayer.ccbi";

private:
    CCB_NODES(TabColumn, nodeButtons) // a tab's id is its RankKind
    CCB_NODES(ListBox, Ranks)
    CCB_NODES(Label, LblOwnRank, LblOwnLevel, LblOwnName, LblOwnFight, noticeNumT)
    CCB_SELECTORS(onOpenNotice)
    CCB_OBSERVE_ON_STAGE("GET_USER_RANK_NOTE", showRanks)
    CCB_OBSERVE_ON_STAGE("GET_FRIEND_LIST_NOTE", showFriends)
    CCB_OBSERVE_ON_STAGE("USER_GET_FRIEND_MSG_CNT_NOTE", showNoticeCount)
    CCB_OBSERVE_ON_STAGE("USER_GET_SEND_ENERGY_LIST_NOTE", keepEnergyList)
    CCB_OBSERVE_ON_STAGE("USER_GET_FRIEND_TOUCH_BONUS", takeGreetBonus)
    CCB_OBSERVE_ON_STAGE("GET_QQFRIEND_REFRESE_FIGHTINFO_NOTE", onAlreadyFought)
    CCB_OBSERVE_ON_STAGE("USER_SEND_ENEGY_TO_FRIEND_SUCC", onEnergySent)
    CCB_RENEW(showOwn(); ask())

    void loadLayer() override {
        nodeButtons->addTab(RankKind::fightPoints, "str_rank_by_fight");
        nodeButtons->addTab(RankKind::level, "str_rank_by_level");
        // Bound before the first select below, so that the choice finds its handler.
        nodeButtons->onSelect = {this, &CCBRankLayer::onTab};
        touch(Priority::routedPanel, Priority::routedPanel - 10);
        nodeButtons->select(RankKind::fightPoints);
    }

    void showOwn() {
        LblOwnLevel->text = formatText("Lv.%d", user.hero->getLV());
        LblOwnName->text = user.nickname;
        LblOwnFight->text = std::to_string(user.hero->getFightPoint());
    }

    void onTab() {
        // Besides clearing the other tab's rows, the empty list tells showRanks that the next
        // ranking is the first one for this tab.
        Ranks->setCells({});
        if (!isOnStage()) return; // as it comes there, it asks for all
        showOwn();
        askForRanks();
    }

    void ask() {
        online.userGetFriendMsgCnt();
        online.userGetSendEnergyList();
        askForRanks();
    }

    void askForRanks() { online.userGetRankInfo(nodeButtons->getSelected()); }

    void showRanks(const cli_user_rank_info_out* ranking) {
        // A reply for the tab he has just left can still arrive. Its kind differs from the
        // selected one, and it is dropped.
        if (!ranking || int(ranking->rank_kind) != nodeButtons->getSelected()) return;
        // Must be read before fill puts rows in. It limits the scrolling below to the first
        // ranking after a change of tab, so a later one does not pull him back to his own row.
        const bool opens = Ranks->isEmpty();
        Ranks->fill(ranking->ranks,
                    [](const rank_info_t& entry) { return RankRow::of(entry, ProfileFrom::anyServer); });

        const auto own = std::ranges::find(ranking->ranks, user.userId, &rank_info_t::user_id);
        const bool isRanked = own != ranking->ranks.end();
        LblOwnRank->text = isRanked ? std::to_string(own->rank) : "-";
        // The list wants a position, not a rank. If it holds the ranks 11, 12 and 13 and his is
        // 13, the label says 13 and the list scrolls to row 2.
        if (opens && isRanked) Ranks->scrollToRow(int(own - ranking->ranks.begin()));
    }

    // Friends

    void showFriends(const cli_user_get_friend_list_out* list) {
        if (!list || list->list_kind != FriendList::friends) return;

        constexpr u32 befriended = 1;
        // A reference to the shared list, refilled whichever tab is open, because the notices look
        // up their senders in it. Only the drawing at the end depends on the tab.
        std::vector<QQFriendInfo_t>& friends = rankedFriends();
        friends.clear();
        for (const friend_info_t& one : list->friends) {
            if (one.relation != befriended || one.unit_id == 0) continue;
            friends.push_back({.userId = one.user_id,
                               .fightPoints = one.fight_points,
                               .role = one.unit_id,
                               .level = u16(one.level),
                               .name = one.nick.str(),
                               .ownGreetTime = one.own_greet_time,
                               .greetedTime = one.greeted_time});
        }
        // Sorting has to come before the ranks are dealt out. Friends with equal points keep the
        // order they arrived in and still get ranks of their own: 900, 700, 700 become 1, 2, 3.
        std::ranges::stable_sort(friends, std::greater(), &QQFriendInfo_t::fightPoints);
        for (int rank = 0; QQFriendInfo_t & one : friends) one.rank = ++rank;

        if (nodeButtons->getSelected() == RankKind::fightPoints)
            Ranks->fill(friends, [&](const QQFriendInfo_t& one) { return rowOf(one); });
    }

    // Puts a friend into the common form of a ranking's row and hangs his deeds at its end.
    Node* rowOf(const QQFriendInfo_t& one) {
        RankRow* const row = RankRow::of({.rank = u32(one.rank),
                                          .user_id = one.userId,
                                          .unit_id = one.role,
                                          .level = one.level,
                                          .nick = one.name,
                                          .score = one.fightPoints},
                                         ProfileFrom::anyServer);
        FriendDeeds* const deeds = FriendDeeds::create();
        // Covers both failures: without a row the result is null, and without the deeds the plain
        // row is still shown.
        if (!row || !deeds) return row;

        // The count turns into a bool, so being in the list once is enough to hide the energy
        // button. givenEnergy is read as the row is built; a list that arrives later counts from
        // the next fill on.
        deeds->setFriend(one, std::ranges::count(givenEnergy, one.userId));
        deeds->onGreeted = {this,
                            [](CCBRankLayer* panel, FriendDeeds* greeted) { panel->lastGreeted = greeted; }};
        deeds->onRush = {this, CCBQQFriendChallengeFrame::open};
        // The deeds hear that the picture has come, but it is the row that draws it.
        deeds->onPictureCame = {row, &RankRow::showPicture};
        row->setExtras(deeds);
        return row;
    }

    void keepEnergyList(const cli_get_send_energy_list_out* list) {
        if (list) givenEnergy = list->account_ids;
    }

    void takeGreetBonus(const cli_touch_friend_out* reply) {
        if (reply) QzTopLayer::getInstance()->ShowRewards(reply->gains);
    }

    void onAlreadyFought() {
        // A fill may have replaced the row since it was pressed. The weak pointer is then empty,
        // and there is nothing to cool down.
        if (lastGreeted) lastGreeted->beginCoolDown();
    }

    // Made by its registered name, since the popup's class is hidden in the unnamed namespace of
    // FriendChallenge.cpp.
    void onEnergySent() { addChild(CCBDefine::createCCBNode("CCBQQFriendChallengePresentEnegy"), 100); }

    // The notices' button is hidden, and its count with it.
    void showNoticeCount(const cli_get_friend_msg_cnt_out* reply) {
        if (reply && reply->count != 0) noticeNumT->text = std::to_string(reply->count);
    }

    void onOpenNotice() {
        if (!CommonUtility::checkGuestBind()) addChild(CCBDefine::createCCBNode("CCBRankNoticeLayer"));
    }

    UserData& user = *UserData::sharedInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    std::vector<u32> givenEnergy; // today
    Weak<FriendDeeds> lastGreeted;
};

} // namespace

CCB_PANEL(CCBRankLayer);
