// What has been sent to the player and waits to be taken: a page for the welfare window and the sealed one.

#include "Community/Control/ClaimButton.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/TabWindow.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Shop.h"
#include "Network/OnlineManager.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"

namespace {

// One box, as high as its rewards need: they stand five to a line.
class BonusItem : public Node {
public:
    BonusItem(const std::string& title, const std::vector<item_unit_t>& items, Callback<Node*> onGet) {
        const Size slots{460, 90.0f * std::max<std::size_t>((items.size() + 4) / 5, 1)};
        const Size size{672, slots.height + 46};
        setContentSize(size);
        addNinePatch(this, "public/row.png", 12, size.centre(), size);
        addLabel(this, title, 19, {20, size.height - 22}, Colors::gold, Anchor::left);
        place(this, RewardSlots::create(slots, TabWindow::buttonPriority), {14, 4}, Anchor::bottomLeft)
            ->show(items);

        ClaimButton* const button = place(
            this, ClaimButton::create(TabWindow::buttonPriority, std::move(onGet)), {584, size.height - 84});
        button->name = "BtnGet";
        button->setState(ClaimState::claimable);
    }
};

class GiftBoxPage : public LayoutPanel<GiftBoxPage, Node> {
public:
    static constexpr auto layoutFile = "Bonus/GiftBoxPage.ccbi";

private:
    CCB_NODES(ListBox, Rows)
    CCB_OBSERVE("GET_GIFT_BOX_NOTE", getGiftBoxSucc)
    CCB_RENEW(askForBoxes())

    static void askForBoxes() { OnlineManager::sharedManager()->userGetGiftBoxInfo(1); }

    static std::string titleOf(const gift_box_t& box) {
        const std::tm when = Clock::local(box.time);
        return LocalLanguage::formatLocalString("str_year_mon_day",
                                                fitToShow(box.title.view()),
                                                when.tm_year + 1900,
                                                when.tm_mon + 1,
                                                when.tm_mday,
                                                when.tm_hour,
                                                when.tm_min);
    }

    void getGiftBoxSucc(const cli_user_gift_box_info_out* reply) {
        if (!reply) return;
        const auto rowOf = [this, group = reply->group](const gift_box_t& box) {
            return new BonusItem(
                titleOf(box), box.rewards, {this, [group, id = box.box_id](GiftBoxPage* self) {
                                                self->onGetBonus(group, id);
                                            }});
        };
        Rows->fill(reply->boxes, rowOf);
    }

    void onGetBonus(u32 group, u32 boxId) {
        taking.send([=] { return OnlineManager::sharedManager()->userRecieveGiftBox(group, boxId); },
                    {this, &GiftBoxPage::recieveGiftSucc});
    }

    void recieveGiftSucc(const Payload& news) {
        if (const auto* const reply = news.as<cli_user_gift_box_get_out>())
            QzTopLayer::getInstance()->ShowRewards(reply->rewards);
        askForBoxes();
    }

    PendingRequest taking{Cmd::receiveGiftBox, "RECIEVE_GIFT_BOX_NOTE"};
};

} // namespace

CCB_PANEL(GiftBoxPage)
