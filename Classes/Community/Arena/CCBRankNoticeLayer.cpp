// What friends have done in the last days: gifts of energy to collect, and greetings to answer with a rush.
// The ranking's button that leads here is hidden.

#include "Community/Arena/FriendChallenge.h"
#include "Community/Arena/RankRow.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Friend.h"
#include "Network/OnlineManager.h"
#include "UserDataEx.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

using FriendList::energyPerGift, FriendList::mostGiftsADay;
// A gift like kind 0, but FriendNoticeRow gives it a text with the date and time in place of the
// amount of energy.
constexpr u32 teamGiftNotice = 3;

// Decides for the whole popup what a notice is: which button its row shows, what a press on it
// does, what collecting all counts and what is removed afterwards. Kinds other than these two are
// answered with a rush.
bool bringsEnergy(const QQFriendInfo_t& notice) {
    return notice.noticeKind == 0 || notice.noticeKind == teamGiftNotice;
}

// One notice with its button. The row keeps its own copy of the notice and hands it back when
// pressed; what then happens is decided by the panel's answer.
class FriendNoticeRow : public LayoutPanel<FriendNoticeRow, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/FriendNoticeRow.ccbi";

    // Null if the layout cannot be made. The notice must be stored before show, which reads it
    // from the member.
    static Node* of(const QQFriendInfo_t& notice, Callback<const QQFriendInfo_t&> answer) {
        FriendNoticeRow* const row = create();
        if (!row) return nullptr;
        row->notice = notice;
        row->answer = answer;
        row->show();
        return row;
    }

private:
    CCB_NODES(Sprite, Head)
    CCB_NODES(Label, LblName, LblText, LblAge)
    CCB_NODES(QzButton, BtnCollect, BtnRush)
    CCB_SELECTORS(onAnswer)

    void show() {
        Head->setPicture(headOfRole(notice.role));
        LblName->text = fitToShow(notice.name);
        BtnCollect->visible = bringsEnergy(notice);
        BtnRush->visible = !bringsEnergy(notice);

        if (notice.noticeKind == teamGiftNotice) {
            const std::tm at = Clock::local(notice.noticeTime);
            // tm_mon counts from 0, so January needs the + 1; tm_mday already counts from 1.
            LblText->text = formatLocalString("msg_team", at.tm_mon + 1, at.tm_mday, at.tm_hour, at.tm_min);
        } else {
            LblText->text = bringsEnergy(notice) ? formatLocalString("rank_notice_give_1", energyPerGift)
                                                 : getLocalString("rank_notice_give_tip1");
        }

        // Whole days, rounded down: 90000 seconds are 1 day and give rank_notice_2. Anything under
        // a day gives rank_notice_1, and seven days or more give rank_notice_8. A notice dated
        // ahead of the server's time cannot leave this range either, as the clamp lifts it to 0.
        const i64 days =
            (i64(UserDataEx::shareInstance()->serverTime) - notice.noticeTime) / Clock::secondsADay;
        LblAge->text = getLocalString(formatText("rank_notice_%d", int(std::clamp<i64>(days, 0, 7)) + 1));
    }

    void onAnswer() { answer(notice); }

    QQFriendInfo_t notice;
    Callback<const QQFriendInfo_t&> answer;
};

// The popup keeps the notices and the day's count itself. A reply to a collection changes both
// here and redraws the list, without asking for the messages again.
class CCBRankNoticeLayer : public LayoutPanel<CCBRankNoticeLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBRankNoticeLayer.ccbi";

private:
    CCB_NODES(ListBox, Notices)
    CCB_NODES(Label, LblCollected)
    CCB_SELECTOR_AS("onShowTime", collectAll)
    CCB_OBSERVE("USER_FRIEND_MSG_LIST_NOTE", takeNotices)
    CCB_RENEW(OnlineManager::sharedManager()->userGetFriendMsgList())

    void loadLayer() override { touch(-50, -51); }

    void takeNotices(const cli_get_friend_msg_list_out* reply) {
        if (!reply) return;
        // The server's count replaces the one onCollected has been adding to.
        collected = reply->collected_today;
        notices.clear();
        for (const friend_interact_msg_t& message : reply->messages) {
            // One of a friend names him only by his id.
            QQFriendInfo_t sender = {
                .userId = message.account_id, .role = message.unit_id, .name = message.nick.str()};
            // Messages of source 0 or 1 take name, picture and kind from the ranking's list, so
            // that list has to be filled before they arrive. A sender who is not in it is left
            // out.
            if (message.source <= 1) {
                const auto known =
                    std::ranges::find(rankedFriends(), message.account_id, &QQFriendInfo_t::userId);
                if (known == rankedFriends().end()) continue;
                sender = *known;
            }
            // Set after the lookup, since copying the known friend overwrites the whole sender.
            sender.noticeKind = message.kind;
            sender.noticeTime = message.time;
            notices.push_back(sender);
        }
        showNotices();

        // Cleared before the news goes out, so that whoever reads the flag on hearing it finds it
        // already off. This happens for an empty list of messages too.
        Global::_bset_kmenuranktag_effect = false;
        post("HAS_DAILY_NOTE");
    }

    // Draws from notices and collected, so it has to follow each change to either.
    void showNotices() {
        Notices->fill(notices, [&](const QQFriendInfo_t& notice) {
            return FriendNoticeRow::of(notice, {this, &CCBRankNoticeLayer::answer});
        });
        LblCollected->text = std::to_string(collected * energyPerGift);
    }

    void answer(const QQFriendInfo_t& notice) {
        if (!bringsEnergy(notice)) return CCBQQFriendChallengeFrame::open(this, notice);
        // A single gift is named by its sender's id, not by an id of the message. The two gift
        // counts keep their defaults; only collectAll fills them.
        collect({.msg_id = notice.userId,
                 .msg_kind = u8(notice.noticeKind),
                 .friend_kind = notice.kind == QQFriendInfo_t::gameFriend});
    }

    void collectAll() {
        // With the day's limit exceeded this tip is skipped, and collect below gives the one about
        // the limit.
        if (collected <= mostGiftsADay && std::ranges::none_of(notices, bringsEnergy))
            return showLocalTip("rank_notice_give_tip4");

        // No msg_id is set here. The zero it leaves is how onCollected tells this request from a
        // single gift.
        cli_recv_friend_energy_in all = {.friend_kind = Global::isGameFriendRank()};
        for (const QQFriendInfo_t& notice : notices) {
            if (bringsEnergy(notice))
                ++(notice.kind == QQFriendInfo_t::platformFriend ? all.platform_gifts : all.game_gifts);
            // Gifts of both kinds share one limit. If that were 30 with 28 already collected, the
            // second gift would bring the sum to 30 and end the count, however many follow.
            if (collected + all.platform_gifts + all.game_gifts >= mostGiftsADay) break;
        }
        collect(all);
    }

    // The reply's handler adds the energy.
    void collect(const cli_recv_friend_energy_in& gifts) {
        if (collected > mostGiftsADay) return showLocalTip("rank_notice_give_tip3");

        // The sender is copied into the handler because gifts is only borrowed, and the caller's
        // object is gone by the time the reply comes.
        const auto done = [sender = gifts.msg_id](CCBRankNoticeLayer* popup, const Payload& news) {
            if (const auto* const reply = news.as<cli_recv_friend_energy_out>())
                popup->onCollected(reply->count, sender);
        };
        const auto request = [&] {
            return OnlineManager::sharedManager()->userGetEnergyByQQFriend(
                gifts.msg_id, gifts.msg_kind, gifts.friend_kind, gifts.platform_gifts, gifts.game_gifts);
        };
        collecting.send(request, {this, done});
    }

    // Count is the number of gifts the server granted, and it is multiplied by energyPerGift
    // wherever energy is shown. Adding it here keeps the limit and the label right until the next
    // list of notices.
    void onCollected(u32 count, u32 sender) {
        collected += count;
        // A sender marks a single gift, of which one row should go. Collecting all has sender 0
        // and takes the other branch even when it brought just one gift.
        if (count == 1 && sender != 0) {
            // The row that moves up is passed over, so of two gifts in a row from one friend the second
            // stays.
            for (std::size_t i = 0; i < notices.size(); ++i)
                if (bringsEnergy(notices[i]) && notices[i].userId == sender)
                    notices.erase(notices.begin() + i);
        } else {
            std::erase_if(notices, bringsEnergy);
        }
        showNotices();
        QzTopLayer::getInstance()->ShowTip(formatLocalString("rank_notice_give_tip5", count * energyPerGift));
    }

    std::vector<QQFriendInfo_t> notices;
    u32 collected = 0; // gifts, today
    PendingRequest collecting{Cmd::collectEnergy, "USER_RECV_FRIEND_ENERGY_NOTE"};
};

} // namespace

CCB_PANEL(CCBRankNoticeLayer);
