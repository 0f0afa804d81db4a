/*
 * Opens the frame that introduces a rush at a friend and, after a short pause, asks the server for
 * the fight. The reply leads into the battle; a refusal or a failed start closes the frame. The
 * popups for the result and for a gift of energy are here too. They are registered by name, so
 * other code can create them without knowing their classes.
 */
#include "Community/Arena/FriendChallenge.h"

#include "BattleScene/BattleEntry.h"
#include "BattleScene/ResultPopups.h"
#include "Community/MenuTag.h"
#include "Community/Mission/FightStart.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Network/Messages/Arena.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/FormatText.h"
#include "engine/pictures.h"
#include "engine/timers.h"

// Returns the global list itself, so a change made through it reaches everyone who asks. Which of
// the two it is depends on the flag at the time of the call, so it is better asked for again than
// kept.
std::vector<QQFriendInfo_t>& rankedFriends() {
    return Global::isGameFriendRank() ? Global::GameFriendInfoArr : Global::QQFriendInfoArr;
}

// His own picture if it has been fetched, else that of his kind.
static void showFramedHead(Sprite* head, Sprite* frame, u32 userId, u32 role) {
    frame->setPicture(formatText("CCBCommunityResource/headicon_border_%d.png", knownRole(role)));
    head->setPicture(formatText("CCBCommunityResource/role_sprite_%d.png", knownRole(role)));
    // Measured while the head still shows the picture of his role. That size is the room a fetched
    // picture, which may be larger, is shrunk into at the end.
    const Size room = head->getContentSize();
    head->setFrame(Pictures::findKept(std::to_string(userId)));
    shrinkInto(head, room);
}

// Nothing opens if he may not fight now. The friend's id has to be set before the timer runs out,
// as ask sends it.
void CCBQQFriendChallengeFrame::open(Node* over, const QQFriendInfo_t& opponent) {
    if (!mayFight({})) return;
    CCBQQFriendChallengeFrame* const frame = over->addChild(create(), 100);
    if (!frame) return;
    frame->friendId = opponent.userId;
    frame->QQFriendNameLbl->text = fitToShow(Global::isGameFriendRank() ? opponent.name : opponent.nickname);
    showFramedHead(frame->FriendIcon, frame->FriendIconBg, opponent.userId, opponent.role);
    // The pause lets both heads be seen before the battle replaces them.
    schedule(frame, &CCBQQFriendChallengeFrame::ask, after(1.2));
}

void CCBQQFriendChallengeFrame::loadLayer() {
    setPrority(-60);
    const UserData& user = *UserData::sharedInstance();
    myOwnNameLbl->text = user.nickname;
    showFramedHead(myIcon, myIconBg, user.userId, user.hero->roleId);
}

void CCBQQFriendChallengeFrame::ask() {
    OnlineManager::sharedManager()->userStartFriendFight(friendId, friendId);
}

void CCBQQFriendChallengeFrame::beginDuel(const Payload& news) {
    const auto* const reply = news.as<cli_user_start_arena_battle_out>();
    // Closes on a reply of the wrong type as well as on a duel that could not start, so the frame
    // does not stay over the panel.
    if (!reply || !enterDuel(BattleType::friendChallenge, fighterOf(*reply))) removeFromParent();
}

void CCBQQFriendChallengeFrame::onRefused(const Refusal* refusal) {
    // Refusals of other commands are none of this frame's business and leave it open.
    if (refusal && refusal->command == Cmd::startFriendFight) removeFromParent();
}

namespace {

// How it has ended, in the battle's scene. Won and lost differ only in their layouts.
class ChallengeResultFrame : public PanelBase<GrayLayer>, public FriendChallengePopup {
public:
    // The reward is not known to loadLayer, so whoever shows the popup has to hand it over.
    void setReward(item_unit_t reward) override {
        bonusIcon->setPicture(CommonUtility::getItemIcon(reward.item_id));
        bonusCntLbl->text = formatText("X%d", reward.count);
    }

private:
    using Self = ChallengeResultFrame;
    CCB_NODES(Label, myRoleName, myLv, bonusCntLbl)
    CCB_NODES(Sprite, myIcon, myIconBg, bonusIcon)
    CCB_SELECTORS(onCancel)

    void loadLayer() override {
        touch(-100, -101);
        const UserData& user = *UserData::sharedInstance();
        myRoleName->text = user.nickname;
        myLv->text = formatText("Lv.%d", user.hero->getLV());
        showFramedHead(myIcon, myIconBg, user.userId, user.hero->roleId);
    }

    // Leaves the battle for the town and names the rankings as the place to return to.
    void onCancel() { returnToTown(MenuTag::rankings); }
};

struct CCBQQFriendChallengeWinFrame : LayoutPanel<CCBQQFriendChallengeWinFrame, ChallengeResultFrame> {
    static constexpr auto layoutFile = "rank/QQFriendChallengeWin.ccbi";
};

struct CCBQQFriendChallengeFailedFrame : LayoutPanel<CCBQQFriendChallengeFailedFrame, ChallengeResultFrame> {
    static constexpr auto layoutFile = "rank/QQFriendChallengeFailed.ccbi";
};

// A gift of energy is on its way.
class CCBQQFriendChallengePresentEnegy : public LayoutPanel<CCBQQFriendChallengePresentEnegy, GrayLayer> {
public:
    static constexpr auto layoutFile = "rank/QQFriendPresentEnegy.ccbi";

private:
    void loadLayer() override { touch(-100, -101); }
};

} // namespace

CCB_PANEL(CCBQQFriendChallengeWinFrame);
CCB_PANEL(CCBQQFriendChallengeFailedFrame);
// The ranking creates this one by its name as soon as a gift has been sent, so the two names must
// stay the same.
CCB_PANEL(CCBQQFriendChallengePresentEnegy);
