// The hub's second tab: a follower's one skill, which skill notes raise to level 10.
#include "AudioResource.h"
#include "Community/Control/PanelEffects.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Follower/CCBFollowerListPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/AskCounts.h"
#include "Network/Messages/Follower.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSkillConf.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

// The list decides who is shown, and show redraws the whole panel for him, both when another is
// chosen and when item counts change. The record is read from the user data at each use, so there
// is no copy that could grow old.
class CCBFollowerSkill : public LayoutPanel<CCBFollowerSkill, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerSkill.ccbi";

private:
    CCB_NODES(Node, followSprite, NextLevel, TopLevel)
    CCB_NODES(Label, followerName, curFollowerLevel, maxLevel, skillNameLbl, skillLvLbl)
    CCB_NODES(Label, curDamageBoostLbl, curProbabilityLbl, nextDamageBoostLbl, nextProbabilityLbl)
    CCB_NODES(DigitLabel, fightPointLbl)
    CCB_NODES(QzButton, skillIcon)
    CCB_NODES(MaterialButton, skillFragmentIcon)
    CCB_NODES(ControlButton, btnLevelUp)
    CCB_SELECTORS(onLevelUp, onSkillDetail)
    CCB_OBSERVE("REFRESH_ALLITEM_COUNT_NOTE", show)

    void loadLayer() override {
        list = addChild(CCBFollowerListPanel::create());
        list->onChosen = {this, &Self::show};
        askOutsideCounts({skillNotes});
    }

    follower_info_t selected() const {
        return UserDataEx::shareInstance()->getFollowerInfo(list->getSelected());
    }

    // The price depends on the level he has now. The button and the check in onLevelUp both take
    // it from here, so the price shown is also the one that is tested.
    static item_unit_t priceFor(const follower_info_t& follower) {
        return {skillNotes, get_follower_skill_upgrade_fragment_cost_count(follower.skill_level)};
    }

    static void showSkillValues(Label* damage, Label* chance, u32 level) {
        // The small addition makes up for float rounding before the fraction is cut off: a value
        // stored as 14.999999 would show as 14%, but now gives 15%. A real fraction is still
        // dropped, so 15.7 also shows as 15%.
        damage->text = formatText("%d%%", int(get_follower_skill_blow(level) + 0.01f));
        chance->text = formatText("%d%%", int(get_follower_skill_trigger_probability(level) + 0.01f));
    }

    void show() {
        const follower_info_t follower = selected();
        const PartnerConf_t* const partner = partnerOfCard(follower.item_id);
        // If there is no partner for the selected card, the panel keeps what it showed before.
        if (!partner) return;
        const item& card = *GameData::getItem(follower.item_id);
        followerName->text = card.item_name;
        curFollowerLevel->text = formatText("Lv.%d", get_follower_level(follower));
        // The highest level follows from the card's quality, not from the partner.
        maxLevel->text = formatLocalString("str_max_level", GameData::getFollowerMaxLv(card.quarty));
        fightPointLbl->text = std::to_string(fightPointsOf(follower));
        showStandby(followSprite, card.item_id);

        const PartnerSkillConf_t* const skill = GameData::getPartnerSkillConf(u32(partner->skillID));
        skillIcon->setImage(formatText("skillicon/skillicon_%d.png", partner->skillID));
        // The icon is found by the id alone, but the name needs the table entry and stays empty
        // without one.
        skillNameLbl->text = skill ? skill->name.c_str() : "";
        skillLvLbl->text = formatText("Lv.%d", follower.skill_level);
        showSkillValues(curDamageBoostLbl, curProbabilityLbl, follower.skill_level);
        // At the top level this works out values for a level beyond it; they stay unseen, as
        // NextLevel is hidden below.
        showSkillValues(nextDamageBoostLbl, nextProbabilityLbl, follower.skill_level + 1u);
        skillFragmentIcon->setNeed(priceFor(follower));

        // Exactly one of the two parts is visible. The comparison also covers a level above the
        // limit.
        TopLevel->visible = follower.skill_level >= topFollowerSkill;
        NextLevel->visible = !TopLevel->visible;
        // Only the picture turns grey. The button still answers, and onLevelUp then says why
        // nothing can be raised.
        btnLevelUp->setBackground(TopLevel->visible ? "public/public_btn_gray.png"
                                                    : "public/public_btn_red.png");
    }

    void onSkillDetail() { showSkillOfCard(selected().item_id, selected().skill_level); }

    void onLevelUp() {
        // One copy serves both checks and the request, so all of them speak of the same follower
        // and level.
        const follower_info_t follower = selected();
        const auto refuse = [](const char* key) {
            QzTopLayer::getInstance()->showOKMsgBox(getLocalString(key));
        };
        // The level is tested before the price, since at the top a lack of notes would be the
        // wrong reason to give.
        if (follower.skill_level >= topFollowerSkill) return refuse("follower_skill_max_level_yet");
        if (!canPay(priceFor(follower))) return refuse("follower_skill_fragment_not_enough");
        raising.send(
            [&] {
                // The level sent is the one he has now, not the one he is to reach.
                return OnlineManager::sharedManager()->userFollowerUpgradeSkill(follower.follower_id,
                                                                                follower.skill_level);
            },
            {this, &Self::onRaised});
    }

    // The notes fly into the skill, and then a box says what has come of it.
    void onRaised(const Payload& news) {
        const auto* const reply = news.as<cli_user_follower_upgrade_skill_out>();
        // Off stage there is nobody to watch the effects, so neither the flight nor the box is
        // started.
        if (!reply || !isOnStage()) return;
        AudioResource::shareAudioResource()->playEffect("music/follower_skill_upgrade.mp3");
        // Made now and copied into the action, because the labels can already show another
        // follower by the time the box opens. The new level comes from the reply.
        const std::string text = formatLocalString(
            "follower_skill_upgrade_succ", followerName->text, skillNameLbl->text, reply->skill_level);

        // Both centres are converted to the space of this panel, since the flying sprite becomes
        // its child.
        const Point from = fromWorld(skillFragmentIcon->getWorldBox().centre()),
                    to = fromWorld(skillIcon->getWorldBox().centre());
        Sprite* const notes = place(this, Sprite::create(formatText("item_%d.png", skillNotes)), from);
        if (!notes) return;
        // The steps run one after another: 0.3 seconds of flight in a curve bent 100 to the left,
        // 0.3 of shrinking, the burst, and 0.5 more until the box, about 1.1 in all. The sprite is
        // hidden early but removed last, because the sequence runs on it and would end with it.
        notes->runAction(Act::sequence(
            {Act::curveTo(0.3, from, (from + to) / 2 - Point{100, 0}, to),
             Act::scaleTo(0.3, 0.3f),
             Act::hide(),
             Act::call(this,
                       [](Self* self) { PanelEffects::playBurst(self->skillIcon, PanelEffects::glory); }),
             Act::delay(0.5),
             Act::call(this, [text](Self*) { QzTopLayer::getInstance()->showOKMsgBox(text); }),
             Act::removeSelf()}));
    }

    CCBFollowerListPanel* list = nullptr;
    PendingRequest raising{Cmd::upgradeFollowerSkill, "USER_UPGRADE_FOLLOWER_SKILL_SUCC"};
};

CCB_PANEL(CCBFollowerSkill)
