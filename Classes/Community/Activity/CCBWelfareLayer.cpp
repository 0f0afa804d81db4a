// The window of all that is free, with its small pages: gift codes, sharing and inviting.

#include "Community/Activity/EventPage.h"
#include "Community/BonusNew/CCBRankingItem.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/TabWindow.h"
#include "Community/MenuTag.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "Network/Messages/Arena.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/Functions.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/edit_box.h"
#include "platform/OcProxy.h"

namespace {

// The one channel whose players share and invite through its own messenger.
bool isMessengerChannel() { return OcProxy::Inst()->getChannelId() == "86300010"; }

class CCBCDKeyLayer : public LayoutPanel<CCBCDKeyLayer, Node>, public EditBoxDelegate {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBCDKeyLayer.ccbi";

private:
    CCB_NODES(EditBox, edit_box_input)
    CCB_SELECTORS(onGet)

    void loadLayer() override { edit_box_input->delegate = this; }
    void editBoxBegan(EditBox* box) override { box->text.clear(); }

    // Cut to the request's field, a code would be another code.
    static bool isWellFormed(std::string_view code) {
        constexpr std::size_t mostBytes = 20;
        const auto belongs = [](unsigned char byte) { return byte >= 128 || std::isalnum(byte); };
        return code.size() <= mostBytes && std::ranges::all_of(code, belongs);
    }

    void onGet() {
        const std::string code = edit_box_input->text;
        if (code.empty()) return showLocalTip("cdkey_err_empty");
        if (!isWellFormed(code))
            return QzTopLayer::getInstance()->ShowTip(
                LocalLanguage::formatLocalString("cdkey_err_number", edit_box_input->maxLength));
        exchanging.send([&] { return OnlineManager::sharedManager()->userGetCDKeyPrize(code); },
                        {this, &CCBCDKeyLayer::getBonusSucc});
    }

    void getBonusSucc(const Payload& news) {
        const auto* const reply = news.as<cli_user_get_cdkey_prize_out>();
        if (!reply || reply->items.empty()) return;
        QzTopLayer::getInstance()->ShowAwardLayer(reply->items, true);
    }

    PendingRequest exchanging{Cmd::claimGiftCode, "GET_CD_KEY_PRIZE_NOTE"};
};

// Neither page has a service behind its buttons.
class CCBShareActivityLayer : public LayoutPanel<CCBShareActivityLayer, Node>, public EventPage {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBShareActivity.ccbi";

    void setContent(const Heading& heading, const Lines&) override { showTimeLeft(LblTime, heading); }

private:
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(Node, btnQQ, btnQQZone, btnWeixin, btnFeiXin)
    CCB_NODES(Label, rewardlabel)

    void loadLayer() override {
        const bool byMessenger = isMessengerChannel();
        btnFeiXin->visible = byMessenger;
        btnQQ->visible = btnQQZone->visible = btnWeixin->visible = !byMessenger;
        if (byMessenger) rewardlabel->text = LocalLanguage::getLocalString("share_label");
    }
};

class CCBInviteActivityLayer : public LayoutPanel<CCBInviteActivityLayer, Node> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBInviteActivity.ccbi";
};

class CCBWelfareLayer : public LayoutPanel<CCBWelfareLayer, TabWindow> {
public:
    static constexpr auto layoutFile = "CCBAcitveResource/CCBWelfare.ccbi";

    void onRouted(kUIMenuTag tag, int stepClosed) override {
        constexpr int activityLesson = 66;
        if (stepClosed == activityLesson) showTab(activeDegree);
        if (tag == MenuTag::welfareActivity4) showTab(targets);
    }

    void showPage(Page page) override {
        if (page == Page::rewardCentre) showTab(giftBoxes);
    }

private:
    enum TabId {
        levelGifts = 2,
        activeDegree = 3,
        targets = 4,
        giftBoxes = 6,
        giftCode = 7,
        freeVip = 8,
        share = 14,
        invite = 15,
    };

    CCB_OBSERVE("GET_USER_RANK_NOTE", getUserRankSucc)

    void loadLayer() override {
        constexpr auto fresh = TabColumn::Mark::fresh;
        const UserDataEx* const ex = UserDataEx::shareInstance();
        const auto asks = [ex](bool (UserDataEx::*question)() const) {
            return std::bind_front(question, ex);
        };

        addTab({levelGifts, "tab_level_gift", "OpenLevelGiftPage", asks(&UserDataEx::hasSealedLvBonus)},
               [ex] { return !hasLowBits(ex->levelClaimed, std::size(RewardTiers::level)); });
        addTab({freeVip, "tab_free_vip", "CCBGiveVIPLayer", asks(&UserDataEx::hasCanGetGiveVIP)},
               [ex] { return !hasBit(ex->giveVip, WelfareRules::freeVipClaimedBit); });
        addTab({activeDegree, "tab_active_degree", "ActiveDegreePage", asks(&UserDataEx::hasHelpAward)},
               [ex] { return ex->isFuncEnabled(Function::dailyActivity); });
        addTab({targets, "tab_new_targets", "CCBNewTargetLayer", asks(&UserDataEx::hasOpenTargetBonus)},
               [ex] { return u32(ex->openDay) <= WelfareRules::targetDays; });
        addTab({giftBoxes, "tab_gift_boxes", "GiftBoxPage", [ex] { return ex->giftBoxes != 0; }});
        addTab({giftCode, "tab_gift_code", "CCBCDKeyLayer", {}, fresh}, [] { return Global::_open_cdkey; });
        addTab({share, "tab_share", "CCBShareActivityLayer", {}, fresh}, isMessengerChannel);
        addTab({invite, "tab_invite_others", "CCBInviteActivityLayer", {}, fresh}, isMessengerChannel);

        showTab(firstTab());
    }

    // The window never asks for one.
    void getUserRankSucc(const cli_user_rank_info_out* ranking) {
        CCBRankingItem* const block = ranking ? CCBRankingItem::create() : nullptr;
        if (!block) return;
        block->setContent(getShownTab() == levelGifts ? CCBRankingItem::byLevel
                                                      : CCBRankingItem::byFightPoints,
                          ranking->ranks);
        Tabs->selectNone();
        setPage(block);
    }
};

} // namespace

CCB_PANEL(CCBCDKeyLayer)
CCB_PANEL(CCBShareActivityLayer)
CCB_PANEL(CCBInviteActivityLayer)
CCB_PANEL(CCBWelfareLayer)
