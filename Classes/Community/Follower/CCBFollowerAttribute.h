// The hub's first tab: the hero or one follower with his attributes, and who fights and who helps.
#pragma once

#include "Community/Control/PendingRequest.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Follower/CCBFollowerListPanel.h"
#include "Network/OnlineManager.h"

class CCBFollowerAttribute : public LayoutPanel<CCBFollowerAttribute, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerAttributer.ccbi";

    CCBFollowerAttribute();

    void select(u32 followerId) { list->select(followerId); }

    // Selects the first follower, and answers the button that sends him to fight. Null when there is nobody,
    // or he fights already.
    Node* selectDefaultFollowerCard();

private:
    CCB_NODES(Node, Figure, HeroButtons, FollowerButtons, Helpers, NoHelpers)
    CCB_NODES(Label, LblName, LblLevel, LblMaxLevel)
    CCB_NODES(DigitLabel, FightPoints)
    CCB_NODES(AttributeRows, Attributes)
    CCB_NUMBERED(SlotButton, Helper, 1, 3)
    CCB_NODES(ControlButton, btnFight, btnLevelUp, btnClickout)
    CCB_SELECTORS(onFight, onClickout, onGet, onLevelUp, onUpSkill, onUpEquip, onUpSword)
    CCB_RENEW(OnlineManager::sharedManager()->userGetFollowerList())

    void loadLayer() override;

    void show(u32 followerId);
    void showHero();
    void showFollower(const follower_info_t& follower);
    void showInfo(const std::string& who, u32 level, u32 topLevel, int fightPoints);
    void setHelper(u8 firstPosition); // followerIdle: he has no helpers

    follower_info_t selected() const; // all zero for the hero
    void onFight();
    void onClickout();
    void onHelperSelect(u8 position);
    void sendPosition(bool on, u8 position, const follower_info_t& follower);
    void onGet() { openFollowerDraws(); }
    void onLevelUp();
    void onUpSkill();
    void onUpEquip();
    void onUpSword();

    CCBFollowerListPanel* list = nullptr;
    PendingRequest placing;
};
