// Inviting new players: the inviter's page of rewards, which the event board hosts, and the form in which the
// invited one enters the code.
#include "Community/Activity/EventPage.h"
#include "Community/Control/ClaimButton.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/TabWindow.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Friend.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/EventRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/edit_box.h"
#include "engine/progress.h"

using LocalLanguage::getLocalString;

namespace {

struct InviteReward {
    u32 amount;
    const char* unitKey;
    u32 needed; // invited players who have come so far
};

// The index of a row is its identity. It picks the text str_invite_tip0 to str_invite_tip7, the
// recipe, both bits in UserDataEx::invite, the progress field and the number of the claim, so rows
// can't be reordered here alone. Eight rows of four bits fill the 32 bits of `progressWord`, and
// four bits count to 15 at most, which also bounds `needed`.
constexpr InviteReward inviteRewards[] = {
    {500'000, "str_silver", 3},
    {1'000'000, "str_silver", 3},
    {3'000'000, "str_silver", 2},
    {100, "str_gold", 2},
    {500, "str_gold", 1},
    {50, "str_enchant_stone", 3},
    {3'000'000, "str_silver", 2},
    {200, "str_gold", 1},
};
constexpr u32 firstInviteRecipe = 10401;
// The low bits tell what is claimed, and those from 16 on what is reached. Row 3 is claimed by bit
// 3 and reached by bit 19.
constexpr int firstReachedBit = 16; // of UserDataEx::invite

class CCBBonusInvitePanel : public LayoutPanel<CCBBonusInvitePanel, Node> {
public:
    static constexpr auto layoutFile = "Friend/BonusInvitePanel.ccbi";

    Callback<> onClaim;

    // It is the server's word that says whether it is reached, whatever the progress.
    void setItem(int row, u32 progress) {
        const InviteReward& reward = inviteRewards[row];
        LblDesc->setText(getLocalString(formatText("str_invite_tip%d", row)));
        LblBonus->text = LocalLanguage::formatLocalString(
            "invite_amount", UserData::getShortNum(reward.amount), getLocalString(reward.unitKey));
        itemNode->showRecipe(firstInviteRecipe + row);

        const u32 bits = UserDataEx::shareInstance()->invite;
        // A claimed bit counts only together with its reached bit, so a row can't show as claimed
        // before it is reached.
        const bool isReached = hasBit(bits, firstReachedBit + row),
                   isClaimed = isReached && hasBit(bits, row);
        // The counter may lag behind the reached bit. Raising it keeps the gauge in step with the
        // button: row 2 with a counter of 1 shows 2/2 once it is reached.
        if (isReached) progress = reward.needed;
        BtnGetBonus->setState(isClaimed   ? ClaimState::claimed
                              : isReached ? ClaimState::claimable
                                          : ClaimState::notYet,
                              getLocalString("str_cannot_get_reward"));
        Gauge->visible = !isClaimed;
        // Whole numbers only, so 1 of 3 gives 33. A counter above the goal, such as 4 of 3, would
        // give 133 and is held at 100, while the label below still tells 4/3.
        Bar->percentage = std::min(100 * progress / reward.needed, 100u);
        LblProgress->text = formatText("%d/%d", progress, reward.needed);
    }

private:
    CCB_NODES(ColorLabelTTF, LblDesc)
    CCB_NODES(Label, LblBonus, LblProgress)
    CCB_NODES(RewardSlots, itemNode)
    CCB_NODES(Node, Gauge)
    CCB_NODES(Progress, Bar)
    CCB_NODES(ClaimButton, BtnGetBonus)
    CCB_SELECTORS(onGetBonus)

    void onGetBonus() { onClaim(); }
};

class CCBBonusInvite : public LayoutPanel<CCBBonusInvite, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "Friend/BonusInvite.ccbi";

    // The lines are ignored, as the rows come from `inviteRewards`. Of the heading, only the time
    // left is shown.
    void setContent(const Heading& heading, const Lines&) override { showTimeLeft(LblTime, heading); }

private:
    CCB_NODES(Label, LblCode, LblNum)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(ControlButton, BtnInvite)
    CCB_NODES(ListBox, Rows)
    CCB_SELECTORS(onInvite, onCopy)
    CCB_OBSERVE("GET_BONUS_INVITE_NOTE", getBonusinviteSucc)
    CCB_OBSERVE("INVITE_INFO_NOTE", getInviteInfo)
    CCB_RENEW(OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::invitations))
    CCB_RENEW(offerSharing())

    // Not every server has that event; the board around this page knows.
    void offerSharing() {
        // Climbs through all ancestors and doesn't stop at the first board, so with nested ones
        // the outermost has the last word. Without a board the button keeps the visibility it has.
        for (const Node* node = getParent(); node; node = node->getParent())
            if (const auto* const board = dynamic_cast<const TabWindow*>(node))
                BtnInvite->visible = board->hasTab(EventKind::share);
    }

    // The first of two replies. The invite info is asked for only after the progress is stored,
    // because the reply to it draws the rows from `progressWord`.
    void getBonusinviteSucc(const cli_user_get_daily_event_out* counter) {
        if (!counter) return;
        progressWord = counter->value_b;
        OnlineManager::sharedManager()->userInviteInfo();
    }

    void getInviteInfo(const cli_user_invite_info_out* info) {
        if (!info) return;
        // The code is the invite id written in base 36. CCBBonusExchange::onOk() reads such a text
        // back into a number.
        LblCode->text = CommonUtility::snprintf_hex36(info->invite_id);
        LblNum->text = std::to_string(info->invited_count);
        showRows();
    }

    void showRows() {
        std::vector<Node*> rows;
        // Each panel keeps its own `row` for the claim. If one can't be created it is left out,
        // and the others still claim the right reward.
        for (int row = 0; row < std::ssize(inviteRewards); ++row) {
            CCBBonusInvitePanel* const panel = CCBBonusInvitePanel::create();
            if (!panel) continue;
            // Row 0 starts at bit 0, and row 2 at bit 8.
            panel->setItem(row, bitField(progressWord, 4 * row, 4));
            panel->onClaim = {this, [row](Self* self) { self->onBonusInvitePanelClick(row); }};
            rows.push_back(panel);
        }
        Rows->setCells(std::move(rows));
    }

    // Claims one row. On success the rows are built anew, so that each button takes its state from
    // the current bits, and then the items of the reply are shown.
    void onBonusInvitePanelClick(int row) {
        const auto getBonusSucc = [](Self* self, const PendingClaim::Reply& reply) {
            self->showRows();
            QzTopLayer::getInstance()->ShowRewards(reply.items);
        };
        // Claims are numbered from 1, rows from 0: the first row is sent as 1.
        claiming.send(PlatformBonusType::invitation, row + 1, {this, getBonusSucc});
    }

    void onInvite() {
        Node* const board =
            SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::eventBoard, ShowSubLayerType::fresh);
        // The cast gives null both for a missing board and for one that can't be routed, so the
        // tab is chosen only where there is something to choose it on.
        if (auto* const routed = dynamic_cast<RoutedPanel*>(board)) routed->selectActivity(EventKind::share);
    }

    void onCopy() {
        Clipboard::copy(LblCode->text);
        showLocalTip("str_copy_ok");
    }

    // Kept so that a claim can redraw the rows without asking for the counter again. It is 0 until
    // that reply, which shows as no progress.
    u32 progressWord = 0; // four bits a row
    PendingClaim claiming;
};

// Nothing in the game opens it.
class CCBBonusExchange : public LayoutPanel<CCBBonusExchange> {
public:
    static constexpr auto layoutFile = "Friend/BonusExchange.ccbi";

private:
    CCB_NODES(EditBox, BoxCode)
    CCB_NODES(ControlButton, BtnOk)
    CCB_SELECTORS(onEmpty, onOk)

    void loadLayer() override {
        touch(-20, -30);
        // Only the title changes here. A tap still arrives, and onOk() answers it with a tip.
        if (UserData::sharedInstance()->inviteCodeUsed) BtnOk->setTitle(getLocalString("str_filled"));
    }

    void onEmpty() { BoxCode->text.clear(); }

    void onOk() {
        // The first fault that applies is told, and null means that the code may be sent. A used
        // code comes before an empty box, so he who has entered one hears that first.
        const char* const fault = UserData::sharedInstance()->inviteCodeUsed ? "str_invite_code_filled"
                                  : BoxCode->text.empty()                    ? "str_invite_code_empty"
                                                                             : nullptr;
        if (fault) return showLocalTip(fault);

        // In base 36 the letters follow the digits, in upper or lower case alike: "1a" is 36 + 10
        // = 46.
        const u32 code = std::strtoul(BoxCode->text.c_str(), nullptr, 36);
        // The lambda does the sending and holds the code by value, so later changes in the box
        // don't touch the request.
        entering.send([=] { return OnlineManager::sharedManager()->userByInviteCode(code); },
                      {this, &Self::setInviteCodeOver});
    }

    // Runs when the code has been accepted. The number in the reply is shown with the gold item,
    // and the button takes the title that loadLayer() gives it when a code was used before.
    void setInviteCodeOver(const Payload& news) {
        QzTopLayer::getInstance()->ShowSingleTip(ItemId::gold,
                                                 news.as<cli_user_by_invite_code_out>()->result);
        BtnOk->setTitle(getLocalString("str_filled"));
    }

    PendingRequest entering{Cmd::enterInviteCode, "USER_BY_INVITE_CODE_NOTE"};
};

} // namespace

CCB_PANEL(CCBBonusInvite)
CCB_PANEL(CCBBonusExchange)
