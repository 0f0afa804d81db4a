// The head block in the town's upper left corner: the hero's portrait, level, experience and fight points,
// his purse and his energy, and below them the buttons for VIP, payments and the guild war.
#pragma once

#include "Community/MenuTag.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzToggleButton.h"
#include "engine/control_button.h"
#include "engine/progress.h"

class CCBCommunityHeroSprite : public LayoutPanel<CCBCommunityHeroSprite, Node> {
public:
    static constexpr auto layoutFile = "CCBCommunityResource/CCBCommunityHeroSprite.ccbi";

    Node* getRoleIconBtn() const { return BtnRole; }
    Point getAvailableBtnPosition() const; // on the screen, for the bar's button of a payment's gift
    void setButtonVisisble(bool shown) { Buttons->visible = shown; }

private:
    CCB_NODES(QzButton, BtnRole)
    CCB_NODES(Sprite, rolekuang)
    CCB_NODES(NinePatch, roleTypeBg)
    CCB_NODES(Label, roleType, LblLevel, LblGold, LblYXB, LblStrength)
    CCB_NODES(DigitLabel, LblFightVal)
    CCB_NODES(Progress, expBar, energyBar)
    CCB_NODES(ControlButton, BtnAdd, BtnGiveVIP)
    CCB_NODES(QzToggleButton, BtnHidePlayers)
    CCB_NODES(Node, Buttons, GiftPlace)

    CCB_SELECTORS(
        onRoleIconBtn, onAdd, onHidePlayers, onShowVipInfo, onGiveVIP, OnHTRecharge, OnUnionWarActivity)

    CCB_OBSERVE("SETUSERATTR_NOTE", refresh)
    CCB_OBSERVE("ATTRBITECHANGE_NOTE", refresh)
    CCB_OBSERVE("WEAR_EQUIPMENT_NOTE", refresh)
    CCB_OBSERVE("EXPCHANGE_NOTE", onExpChange)
    CCB_OBSERVE("GET_AND_BUY_ENERY_COUNT", onShowDialog)
    CCB_OBSERVE("HAS_DAILY_NOTE", adjustGiveVIPBtn)
    CCB_OBSERVE("GET_DAILY_VIP_FAKE_EFFECT_NOTE", adjustGiveVIPBtn)
    CCB_OBSERVE("UNOIN_WAR_ATTACK_BOSS_STATE", openGuildWar<MenuTag::guildWarPage2>)
    CCB_OBSERVE("UNOIN_WAR_BOSS_OUTTIME_STATE", openGuildWar<MenuTag::guildWarField>)
    CCB_OBSERVE("UNOIN_WAR_PERSONAL_REWARD_STATE", openGuildWar<MenuTag::guildWarPage3>)
    CCB_RENEW(refresh())

    void loadLayer() override;
    void refresh();
    void onExpChange();
    void setLv(int level);
    void onBarFull();
    void adjustGiveVIPBtn();

    void onRoleIconBtn();
    void onAdd();
    void onShowDialog(); // once the server has told how often he has bought energy today
    void onHidePlayers();
    void onShowVipInfo();
    void onGiveVIP();
    void OnHTRecharge();
    void OnUnionWarActivity();
    template <kUIMenuTag page> void openGuildWar() { open(page, ShowSubLayerType::push); }
    static Node* open(kUIMenuTag menu, ShowSubLayerType type = ShowSubLayerType::fresh);

    std::uint64_t barExp = 0; // to which the bar runs
    int barLevel = 1;         // whose experience the bar shows; it follows the hero's as the bar runs
    float giveVipX = 0;       // as laid out
};
