// The library: every book that there is, by quality. Each can be composed from pages, and to have owned it
// once is worth a reward.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Bonus.h"
#include "engine/control_button.h"
#include "engine/label.h"

class ItemView;
struct SwapItem_t;
struct item;

class CCBUniqueKungFuExchange : public LayoutPanel<CCBUniqueKungFuExchange, ButtonHolder> {
public:
    static constexpr auto layoutFile = "CCBUniqueKungFu/CCBUniqueKungFuExchange.ccbi";

private:
    CCB_NODES(ListBox, NodeList)
    CCB_NODES(Sprite, SprBook, SprTitle, SprQuality)
    CCB_NODES(Label, LblEffects, LblDescription)
    CCB_NODES(RewardSlots, Reward, Price)
    CCB_NODES(ControlButton, BtnGet)
    CCB_SELECTORS(onGet, onCompose)
    CCB_OBSERVE("UNIQUE_KUNG_FU_COLLECT", getCollectInfo)
    CCB_OBSERVE("GET_PLATFORM_BONUS_NOTE", getBonusSucc)
    CCB_RENEW(askForCollection())

    void loadLayer() override;
    void createList();
    Node* createContain(const std::vector<const item*>& books);

    void onTouchItem(Node* icon);
    void showReelInfo(const item& book);

    void askForCollection();
    void getCollectInfo(const cli_user_get_daily_event_out* counter);
    void updateCollectInfo();
    void setGetState();
    void onGet();
    void getBonusSucc(const cli_user_get_platform_bonus_out* claim);

    void onCompose();
    void getComposeSwap(const SwapItem_t& recipe);

    // Bit n - 1 stands for book n.
    struct Collection {
        u32 collected = 0, claimed = 0;
    };
    std::optional<Collection> collection; // until the server has told it, nothing is marked

    std::vector<ItemView*> icons;
    u32 selected = 0; // an item id
    Weak<Node> selectionFrame;
    PendingSwap composing;
};
