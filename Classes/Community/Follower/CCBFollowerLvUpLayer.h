// Raises a follower's level with up to six things that he takes in: tea, and idle followers. It opens in the
// hub's place, and leads back there.
#pragma once

#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/SlotButtons.h"
#include "Controlls/LayoutPanel.h"
#include "engine/progress.h"

class CCBFollowerLvUpLayer : public LayoutPanel<CCBFollowerLvUpLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerLvUpLayer.ccbi";

    CCBFollowerLvUpLayer();
    void setManCard(u32 followerId);

private:
    using Food = follower_info_t; // tea has no follower id

    CCB_NODES(Node, CardPlace, Bar)
    CCB_NODES(Progress, ExpNow, ExpThen)
    CCB_NODES(Label, LblName, LblFeed, LblGain, LblCount)
    CCB_NUMBERED(SlotButton, Slot, 1, 6)
    CCB_NODES(ListBox, Store)
    CCB_SELECTORS(onOneAdd, onLvUpBtn, onClose)
    CCB_OBSERVE_ON_STAGE("USER_GET_FOLLOWER_LIST_NOTE", showStore)
    CCB_RENEW(askForStore())

    void loadLayer() override;
    follower_info_t mainCard() const;
    void askForStore();
    void showStore();
    void createCardStoreList();
    u32 remaining(const Food& food) const; // of it in the store

    void selectCardCb(std::size_t storeIndex);
    void alreadySelectCardCb(std::size_t slotIndex);
    void onOneAdd();
    bool canAlsoEat(const Food& food) const; // beside what is chosen
    void reSetAlreadySelectCard();
    void refreshExpBar();

    void onLvUpBtn();
    bool isAtTop() const;
    void tellHisLimit();
    bool judegePartnerGrade();
    void isdoLVup();
    void onUseUngradeFollowCb();
    void onClose();

    u32 mainId = 0, mainExp = 0;
    std::vector<Food> store; // tea first, then the least precious follower
    std::vector<Weak<SlotButton>> storeCells;
    std::vector<Food> selection;
    bool lightsFly = false;
    PendingRequest feeding;
};
