// What a player without a guild sees: the guilds to which he can apply, a search, and the way to found his
// own.
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "engine/actions.h"
#include "engine/clock.h"

namespace {

// Who has left a guild waits for the next day. Says so, if he must.
bool checkMayJoin() {
    // Nothing is sent from here. Founding and applying both call this first, and true means that
    // they may go on.
    const UserData& user = *UserData::sharedInstance();
    // Both times are cut down to the start of their day, so the date counts and not a span of
    // twenty-four hours: who left at 23:50 may join again at 00:10, while who left at 00:10 waits
    // almost a whole day. Server time is used for the present.
    const bool leftToday = user.guildPost >= GuildPost::justOut &&
                           Clock::midnight(user.guildLeaveTime) == Clock::midnight(user.ex->serverTime);
    if (leftToday) GuildViews::inform("union_status_ilegal");
    return !leftToday;
}

// The window in which a guild is founded, laid over the list by its onCreate(). It sends the
// request and does not wait for the answer itself: the list beneath hears CREATE_UNION_OK and
// opens the hall.
class CCBUnionCreate : public LayoutPanel<CCBUnionCreate, GrayLayer> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionCreate.ccbi";

private:
    CCB_NODES(GuildEditBox, edit_box_user)
    CCB_NODES(Label, goldCountLbl, moneyCountLbl)
    CCB_SELECTORS(onCreate)

    void loadLayer() override {
        touch(-40, -50);
        goldCountLbl->text = std::to_string(guildFoundingGold);
        moneyCountLbl->text = UserData::getShortNum(guildFoundingSilver);
    }

    void onCreate() {
        // Trimmed before the test, so that a name of nothing but spaces counts as missing. The
        // trimmed name is also the one that is sent.
        const std::string name = CommonUtility::trim(edit_box_user->text);
        if (name.empty()) return GuildViews::inform("union_name_missing");
        // The checks run from left to right and stop at the first that fails: gold, then silver,
        // then the day of leaving. Nothing is sent unless all three pass.
        if (checkPrice({ItemId::gold, guildFoundingGold}, "unionapplylist_5") &&
            checkPrice({ItemId::silver, guildFoundingSilver}, "unionapplylist_6") && checkMayJoin())
            OnlineManager::sharedManager()->userCreateUnionWithName(name);
    }
};

// Renewing runs ask(), which shows what is at hand or requests the lists. The ranking and the
// search results both end up in listed, and showRows() draws the rows from there, so there is one
// way to the screen whatever the source.
class CCBUnionApplyListLayer : public LayoutPanel<CCBUnionApplyListLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionApply.ccbi";

private:
    CCB_NODES(Node, Headers)
    CCB_NODES(ListBox, itemsBg)
    CCB_NODES(GuildEditBox, edit_box_user)
    CCB_SELECTORS(onSearch, onCreate)
    CCB_OBSERVE_ON_STAGE("GET_UNION_APPLY_LIST", showRanking) // which comes after the ranking
    CCB_OBSERVE_ON_STAGE("GET_SEARCH_UNION_LIST", showFound)
    CCB_OBSERVE_ON_STAGE("UNOIN_APPLY_NOTIFY", onAnswered)
    CCB_OBSERVE_ON_STAGE("CREATE_UNION_OK", enterHall)
    CCB_OBSERVE_ON_STAGE("ADD_FRIEND_NOTE", onFriendResult)
    CCB_RENEW(ask())

    void loadLayer() override { touch(-30, -32); }
    void ask();

    void showRanking();
    void onSearch();
    void showFound(const cli_guild_get_list_out* found);
    void showRows();
    Node* createRow(const guild_simpl_t& guild, int rank);
    // Looked up afresh for each row that is drawn, so a redraw is enough to bring the buttons up
    // to date after an application or an answer.
    bool hasApplied(u32 guildId) const {
        return std::ranges::count(ex.guildApplied, guildId, &guild_simpl_t::guild_id) > 0;
    }

    void onApply(const guild_simpl_t& guild);
    void onApplied();
    void onAnswered(const cli_guild_request_result_noti_out* answer);
    void onCreate() { addChild(CCBUnionCreate::create()); }
    void enterHall() { GuildViews::startAfresh(); }
    void onFriendResult(const bool* blackListed) { GuildViews::showFriendResult(blackListed); }

    UserDataEx& ex = *UserDataEx::shareInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    // What the rows show now, be it the ranking or a search result. Once it holds something, ask()
    // draws it again instead of requesting anything.
    std::vector<guild_simpl_t> listed;
    PendingRequest applying{Cmd::applyToGuild, "SEND_APPLY_REQUEST_OK"};
};

// The lists are good for five minutes. He may have become a member while he was away.
void CCBUnionApplyListLayer::ask() {
    constexpr u32 freshSeconds = 300;
    // Membership is tested before all else, since a member has no use for this window even if its
    // lists are still fresh.
    if (UserData::sharedInstance()->guildId != 0) return GuildViews::startAfreshSoon(this);
    // This keeps a search result on the screen when the window is renewed. The age of the lists
    // matters only while nothing has been listed yet.
    if (!listed.empty()) return showRows();
    // Asked at 1000, the lists are shown again at 1299 and requested anew at 1300. If both are
    // empty they are requested regardless of their age.
    if (ex.serverTime - ex.guildListTime < freshSeconds && !(ex.guildRank.empty() && ex.guildApplied.empty()))
        return showRanking();
    // The time is that of the asking, not of the reply, so reopening the window once some list is
    // there does not send the requests again.
    ex.guildListTime = ex.serverTime;
    // The ranking has to be asked for first. The arrival of the applications is what triggers
    // showRanking(), and by then the ranking must be there to be merged.
    online.userGetUnionRankList();
    online.userGetUnionApplyList();
}

// Those at which he has applied follow, where the ranking does not reach down to them.
void CCBUnionApplyListLayer::showRanking() {
    // Takes its list by value, so the kept one stays in the order in which it came. Guilds with
    // equal experience keep their order, too.
    const auto byExp = [](std::vector<guild_simpl_t> guilds) {
        std::ranges::stable_sort(guilds, std::greater(), &guild_simpl_t::exp);
        return guilds;
    };
    listed = byExp(ex.guildRank);
    // A ranking of guilds 7 and 3 with applications at 3 and 9 gives 7, 3, 9: guild 3 is not
    // repeated, and 9 goes to the end whatever its experience.
    for (const guild_simpl_t& guild : byExp(ex.guildApplied))
        if (std::ranges::count(ex.guildRank, guild.guild_id, &guild_simpl_t::guild_id) == 0)
            listed.push_back(guild);
    // The old cells are dropped here and in showFound(), where another list takes the place of the
    // first. A redraw after an application goes straight to showRows().
    itemsBg->setCells({});
    showRows();
}

void CCBUnionApplyListLayer::onSearch() {
    const std::string name = CommonUtility::trim(edit_box_user->text);
    // An empty field leads back from a search to the ranking. A name is demanded only when there
    // is no ranking to return to.
    if (!name.empty()) online.userSearchUnionByName(name);
    else if (ex.guildRank.empty()) GuildViews::inform("union_name_missing");
    else showRanking();
}

void CCBUnionApplyListLayer::showFound(const cli_guild_get_list_out* found) {
    // Without a result the present rows stay. A result that is there but empty does clear them.
    if (!found) return;
    listed = found->guilds;
    itemsBg->setCells({});
    showRows();
}

void CCBUnionApplyListLayer::showRows() {
    // The number is the place in the list shown, counted from 1, so a search result starts at 1 as
    // well.
    int rank = 0;
    itemsBg->fill(listed, [&](const guild_simpl_t& guild) { return createRow(guild, ++rank); });
}

// A guild's id is that of its leader.
Node* CCBUnionApplyListLayer::createRow(const guild_simpl_t& guild, int rank) {
    // The guild is copied into the callback, because the reference points into listed, which a
    // later search replaces.
    const auto showLeader = [guild](CCBUnionApplyListLayer*) {
        WorldRelateTips* const tip = WorldRelateTips::create();
        if (tip->setTip(guild.guild_id, guild.leader_nick.str(), false)) showTip(tip);
    };
    Node* const row = GuildViews::createRow(Headers,
                                            {std::to_string(rank),
                                             guild.name.str(),
                                             std::to_string(UserDataEx::getUnionLevelByUnionExp(guild.exp)),
                                             GuildViews::membersText(guild.member_count, guild.exp),
                                             guild.leader_nick.str()},
                                            {this, showLeader});

    // The button stays in place but is disabled and says so, which keeps him from applying twice
    // at the same guild.
    const bool applied = hasApplied(guild.guild_id);
    GuildViews::addRowButton(row,
                             applied ? "unionapplylist_1" : "union_apply",
                             0,
                             {this, [guild](CCBUnionApplyListLayer* self) { self->onApply(guild); }})
        ->setEnable(!applied);
    return row;
}

void CCBUnionApplyListLayer::onApply(const guild_simpl_t& guild) {
    // Tested at the press and not when the row is drawn, so the rows need no redraw when the day
    // changes.
    if (!checkMayJoin()) return;
    applying.send([&] { return online.userApplyToJoinUnionByUnionId(guild); },
                  {this, &CCBUnionApplyListLayer::onApplied});
}

// Some let him in at once: then the hall opens in this window's place.
void CCBUnionApplyListLayer::onApplied() {
    showRows();
    // The tip runs as an action of this window, so it is not shown if the window has gone before
    // the action's turn.
    runAction(Act::call(this, [](CCBUnionApplyListLayer*) { showLocalTip("union_applied"); }));
}

void CCBUnionApplyListLayer::onAnswered(const cli_guild_request_result_noti_out* answer) {
    if (!answer) return;
    // A result of 0 means that he was let in. Any other leaves him here, with the buttons drawn
    // anew.
    if (answer->result == 0) enterHall();
    else showRows();
}

} // namespace

CCB_PANEL(CCBUnionApplyListLayer)
CCB_PANEL(CCBUnionCreate)
