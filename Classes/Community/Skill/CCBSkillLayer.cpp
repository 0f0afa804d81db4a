// The skill window: the hero shows the chosen skill, and silver and power raise it by a level.
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Community/Control/SkillHero.h"
#include "Community/RoutedPanel.h"
#include "Community/Skill/SkillTabs.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/control_button.h"

using LocalLanguage::getLocalString;

namespace {

// The window holds one list at a time under NodeSkill. A tap there comes back through
// SkillDelegate as selectIndex or selectSupIndex, which set selected and isSuper; showDetail,
// effectText and onUpgrade work from these two. A raise is only requested from the server: the
// numbers on screen change when one of the observed notes calls skillChange.
class CCBSkillLayer : public LayoutPanel<CCBSkillLayer, GrayLayer>,
                      public RoutedPanel,
                      public SkillDelegate,
                      public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "CCBSkillResource/CCBSkillLayer.ccbi";

    CCBSkillLayer() : TutorialUIDelegate(TutorialUI::skills) {}

    // Tab 1 has the attacks, any other the passive skills, to which no button leads.
    void onSelectTab(int tab) override { showTab(tab, noFocus); }
    void setShowParameter(int tab, int skillId, int) override { showTab(tab, skillId); }

private:
    using Kind = CCBAttackSkillLayer::Kind;
    // No row has the id noFocus, so setSkillFocus(noFocus) leaves the choice that the list made
    // while it was filled.
    static constexpr int attackTab = 1, noFocus = -1;
    static constexpr int raisingLesson = 15, superLesson = 83;

    CCB_NODES(ItemInfoControl, node_item_info)
    CCB_NODES(Node, nodeHero, NodeSkill, NodeDetail, up_panel)
    CCB_NODES(Sprite, nodePic)
    CCB_NODES(Label, LblName, LblEffect, LblNext, lblskilllv, lblMaxLv, lblcostyxb, lblcostpower)
    CCB_NODES(ControlButton, BtnNormal, BtnSuper) // their tags are the kinds
    CCB_NODES(ControlButton, BtnUpgrade, BtnClose)
    CCB_SELECTORS(onTab, onUpgrade)
    CCB_OBSERVE("SKILLCHANGE_NOTE", skillChange)
    CCB_OBSERVE("SKILLLOADCOMPLETE_NOTE", skillChange)
    CCB_OBSERVE("GETSKILLCOMPLETE_NOTE", skillChange)
    CCB_OBSERVE("SETUSERATTR_NOTE", skillChange)

    void loadLayer() override;
    void onExit() override;

    void showTab(int tab, int focus);
    template <class Tab> Tab* createTab();
    void selectTab(Kind kind);
    void onTab(Node* button);

    void selectIndex(int skillId, bool animate) override;
    void selectSupIndex(int skillId, bool animate) override;
    int selectedLevel() const;
    void showDetail();
    std::string effectText(const SkillLevel_t* next) const;
    void showCosts(const SkillLevel_t* next);

    void onUpgrade();
    void skillChange();

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override;

    // Bound when the window is made, so the hero must already be loaded then and must outlive the
    // window.
    const HeroData& hero = *UserData::sharedInstance()->hero;
    // The figure belongs to nodeHero and the list to NodeSkill, so both are tested before use.
    Weak<SkillHero> figure;
    Weak<SkillTab> list;
    // Stays 0 until a list reports a choice; until then skillChange leaves the detail alone and
    // onUpgrade only shows a message.
    int selected = 0; // a skill's id
    bool isSuper = false;
};

void CCBSkillLayer::loadLayer() {
    node_item_info->loadView({ItemId::silver, ItemId::power}, 0, true);
    figure = nodeHero->addChild(SkillHero::create(hero.roleId));
    if (figure) figure->playstand();
    touch(-22, -23);
    // Comes last, so that a choice made while the list is filled already finds the figure.
    selectTab(Kind::normalSkills);
}

void CCBSkillLayer::onExit() {
    for (const int lesson : {raisingLesson, superLesson})
        TutorialManager::getInstance()->trySkipStepAndFinish(lesson);
    GrayLayer::onExit();
}

// The lists

void CCBSkillLayer::showTab(int tab, int focus) {
    if (tab == attackTab) {
        // This builds the list anew and lets it choose its own row; the focus comes afterwards so
        // that it overrides that choice.
        selectTab(Kind::normalSkills);
        if (auto* attacks = dynamic_cast<CCBAttackSkillLayer*>(static_cast<SkillTab*>(list)))
            attacks->setSkillFocus(focus);
    } else if (CCBBuffSkillLayer* buffs = createTab<CCBBuffSkillLayer>()) {
        // Neither button stands for the passive list, so both stay enabled as ways back to the
        // attacks.
        BtnNormal->enabled = BtnSuper->enabled = true;
        buffs->setSkill();
        buffs->setSkillFocus(focus);
    }
}

// Replaces the list in NodeSkill and returns the new one still unfilled, or null if it could not
// be made. Filling it is left to the caller.
template <class Tab> Tab* CCBSkillLayer::createTab() {
    NodeSkill->removeAllChildren();
    Tab* const tab = NodeSkill->addChild(Tab::create());
    // Stored before the null test, so that after a failure list is empty and skillChange skips it.
    list = tab;
    if (!tab) return nullptr;
    // Needed before the caller fills the list: the lists drop a choice while they have no
    // delegate.
    tab->delegate = this;
    tab->setButtonPriority(BtnClose->getTouchPriority());
    return tab;
}

void CCBSkillLayer::selectTab(Kind kind) {
    // The button of the kind on show is disabled, the other enabled, so a tap can't rebuild the
    // same list.
    BtnNormal->enabled = kind != Kind::normalSkills;
    BtnSuper->enabled = kind != Kind::superSkills;
    if (CCBAttackSkillLayer* attacks = createTab<CCBAttackSkillLayer>()) attacks->setSkill(kind);
}

void CCBSkillLayer::onTab(Node* button) {
    const auto kind = Kind(button->tag);
    if (kind == Kind::superSkills) {
        // The lesson is told of the tap before the check below, so it is told even while ultimates
        // are still closed; in that case the current list stays.
        TutorialManager::getInstance()->trySkipShowStepAndFinish(superLesson, 1, true);
        if (!UserDataEx::shareInstance()->isFuncEnabled(Function::ultimateSkill))
            return showLocalTip("str_skill_content_unopen_combo");
    }
    selectTab(kind);
}

// The chosen skill

void CCBSkillLayer::selectIndex(int skillId, bool animate) {
    // Passive skills play circles counted from here: the first one has passive = 0 and plays
    // circle 2, the next plays circle 3. Attacks give a negative number and play their own
    // animation.
    constexpr int firstCircle = 2;
    selected = skillId;
    isSuper = false;
    showDetail();
    if (!animate || !figure) return;

    const int passive = skillId % 100 - CCBBuffSkillLayer::firstNumber;
    if (passive >= 0) figure->playPassiveSkill(firstCircle + passive);
    else figure->playSkill(skillId);
}

void CCBSkillLayer::selectSupIndex(int skillId, bool animate) {
    selected = skillId;
    isSuper = true;
    showDetail();
    if (animate && figure) figure->playstand();
    // An ultimate without a configuration can still be chosen; showDetail then shows the unknown
    // picture and name, and this message is added.
    if (!GameData::getSkillConf(skillId)) showLocalTip("skill_coming_soon");
}

// Ultimates share a single level, so for them the id in selected plays no part.
int CCBSkillLayer::selectedLevel() const { return isSuper ? superSkillLevel() : hero.getSKillLv(selected); }

void CCBSkillLayer::showDetail() {
    const SkillConf_t* const skill = GameData::getSkillConf(selected);
    const int level = selectedLevel(), heroLevel = hero.getLV();
    // Null when the table has no row for the level after the present one; effectText and showCosts
    // accept that.
    const SkillLevel_t* const next = GameData::pSkillConf->getSkillLevel(selected, level + 1);

    NodeDetail->visible = true;
    if (!skill) nodePic->setPicture("public/mark_1.png");
    else nodePic->setPicture(isSuper ? superSkillIcon : formatText("skillicon/skillicon_%d.png", selected));
    LblName->text = skill ? std::string(skill->name) : getLocalString("skill_unknown");
    // The level that a raise would lead to, not the present one: a skill at level 4 reads "Lv.5".
    lblskilllv->text = skill ? formatText("Lv.%d", level + 1) : "Lv.?";
    lblskilllv->visible = LblNext->visible = next || !skill;
    LblEffect->text = effectText(next);

    // With a hero of level 30, a skill at 30 hides the panel and shows lblMaxLv if maxLevel is
    // higher; a skill at 12 shows panel and button; one at 0, not yet learned, shows the panel
    // without the button.
    lblMaxLv->visible = level == heroLevel && level < int(SkillConf::maxLevel);
    up_panel->visible = level != heroLevel;
    BtnUpgrade->visible = level > 0 && level < heroLevel;
    // Grey is only the picture: the button is not disabled here, and onUpgrade answers the tap
    // with a message.
    BtnUpgrade->setBackground(next ? "public/public_btn_red.png" : "public/public_btn_gray.png");
    showCosts(next);
}

std::string CCBSkillLayer::effectText(const SkillLevel_t* next) const {
    // Mastery is tested before next, so a mastered skill gets its own text and not an empty one.
    // Below that level a missing row gives an empty effect.
    const bool isMastered = selectedLevel() >= int(SkillConf::maxLevel);
    const std::string effect = isMastered ? getLocalString("skill_16") : next ? next->base.desc.c_str() : "";
    if (!isSuper) return effect;

    const bool known = GameData::getSkillConf(selected) != nullptr;
    return getLocalString(known ? formatText("str_skill_content_%d", selected) : "str_skill_content_unGet") +
           "\n" + effect;
}

void CCBSkillLayer::showCosts(const SkillLevel_t* next) {
    const auto showCost = [&](Label* label, item_unit_t price) {
        label->text = next ? std::to_string(price.count) : getLocalString("str_skill_content_xxx");
        label->color = canPay(price) ? Colors::white : Colors::lightRed;
    };
    // Without a next level the count is 0, which spares showCost a null row; the label then shows
    // the placeholder text instead of the number.
    showCost(lblcostyxb, {ItemId::silver, next ? next->costYXB : 0});
    showCost(lblcostpower, {ItemId::power, next ? next->costPower : 0});
}

// Raising it

void CCBSkillLayer::onUpgrade() {
    // BtnUpgrade is sub-step 1 of one lesson and 2 of the other. These numbers must match the
    // order of the buttons in getTutorialNodeWhenNoneStatus.
    TutorialManager::getInstance()->trySkipShowStepAndFinish(raisingLesson, 1, true);
    TutorialManager::getInstance()->trySkipShowStepAndFinish(superLesson, 2, true);
    if (selected == 0) return showLocalTip("skill_11");

    // The level aimed at, which is also what the server is sent. With a hero of level 20, a skill
    // at 19 may go to 20, but one at 20 would need 21 and is refused.
    const u32 level = selectedLevel() + 1;
    // Tested before the hero's level, so that a mastered skill is reported as such even when the
    // hero's level is the same.
    if (level > SkillConf::maxLevel) return showLocalTip("skill_12");
    if (level > hero.getLV()) return showLocalTip("skill_13");
    const SkillLevel_t* const price = GameData::pSkillConf->getSkillLevel(selected, level);
    if (!price) return showLocalTip("str_skill_content_unable_lv_up");

    // Power is checked only once the silver suffices, and the request goes out only when both do.
    if (checkPrice({ItemId::silver, price->costYXB}, "skill_14") &&
        checkPrice({ItemId::power, price->costPower}, "skill_15"))
        OnlineManager::sharedManager()->userUpgradeSkillToOnline(selected, level);
}

void CCBSkillLayer::skillChange() {
    // Rows are refreshed in place and none is chosen anew, so selected stays valid for showDetail.
    if (list) list->updateSkill();
    if (selected != 0) showDetail();
}

// The two lessons pass over a button that is not there.
Node* CCBSkillLayer::getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) {
    std::vector<ControlButton*> controls;
    if (step == raisingLesson) controls = {BtnUpgrade, BtnClose};
    if (step == superLesson) controls = {BtnSuper, BtnUpgrade, BtnClose};
    // Sub-steps count from 1. For other steps controls is empty, so each sub-step ends here.
    if (subStep < 1 || subStep > std::ssize(controls)) return nullptr;

    ControlButton* const control = controls[subStep - 1];
    // BtnSuper, for one, is disabled while the ultimates are on show, so the first sub-step of its
    // lesson can take the way below too.
    if (control->isShown() && control->enabled) return control;
    TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
    return nullptr;
}

} // namespace

CCB_PANEL(CCBSkillLayer)
