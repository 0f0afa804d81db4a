// The role window: on the left a role in his equipment, on the right the bag, his attributes or his training.
#include "Community/Control/SythesisPopup.h"
#include "Community/MenuTag.h"
#include "Community/Role/CCBBagLayer.h"
#include "Community/Role/CCBHeroDetailInfoLayer.h"
#include "Community/Role/CCBHeroInfoLayer.h"
#include "Community/Role/CCBHeroTrainLayer.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SkillConf.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "UserData.h"
#include "Utility/FormatText.h"

namespace {

// Keeps one role, the panel on the left that shows him, and one exchangeable view on the right.
// Each change of role goes through onSelectRole and each change of view through showView, which
// keeps the two sides on the same role and the tabs in step with the view. The child nodes belong
// to their places in the layout; the members only refer to them weakly and become empty when a
// child goes.
class CCBRoleLayer : public LayoutPanel<CCBRoleLayer, GrayLayer>,
                     public RoutedPanel,
                     public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "CCBHeroResource/CCBRoleLayer.ccbi";

    CCBRoleLayer() : TutorialUIDelegate(TutorialUI::role) {}

    // A role's id, or -1 to stay with this one; a View; of the bag, its page counted from 1.
    void setShowParameter(int roleId, int wanted, int bagPage) override;

private:
    // Counted from 1, and compared with the plain number that setShowParameter receives.
    enum View { bagView = 1, detailView, trainView };
    static constexpr int sameRole = -1;
    static constexpr int buttonPriority = -27;

    CCB_NODES(Node, infoPlace, viewPlace)
    CCB_NODES(Node, tabRootNode, titleRootNode) // the bag has a title in place of the tabs
    CCB_NUMBERED(Sprite, Skill, 1, 4)
    CCB_NODES(ControlButton, btnRoleInfo, btnTrain, btnClose)
    CCB_SELECTOR_AS("onRoleInfo", onDetail)
    CCB_SELECTOR_AS("onAddMoney", onAddYXB)
    CCB_SELECTORS(onTrain, onAddGold, onClose)
    CCB_OBSERVE_ON_STAGE("SHOW_SYTHESIS_VIEW_NOTE", showSythesisView)
    CCB_RENEW(showSkills())

    void loadLayer() override;
    void onRouted(kUIMenuTag tag, int) override;
    void showPage(Page page) override;
    void onExit() override;

    void showSkills();
    void onSelectRole(RoleData* chosen);
    // Null when there is no view and also when the view is of another type, so it serves as the
    // test for which view is open.
    template <class T> T* shownView() const { return dynamic_cast<T*>(static_cast<RoleView*>(view)); }
    template <class T> T* showView();
    void onBagShow(int page);
    void onDetail();
    void onTrain();
    void showSythesisView(const std::vector<int>* itemAndCount);

    void onAddGold() { open(MenuTag::recharge); }
    void onAddYXB() { open(MenuTag::worldMap); }
    static void open(kUIMenuTag tag) {
        SubLayerManager::getInstance()->showSubLayerByTag(tag, ShowSubLayerType::push);
    }
    void onClose();

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override;

    Weak<RoleData> role;
    Weak<CCBHeroInfoLayer> info;
    Weak<RoleView> view;
};

void CCBRoleLayer::loadLayer() {
    // The left panel has to exist before onSelectRole below, which hands it the role; made later,
    // it would stay without one.
    info = infoPlace->addChild(CCBHeroInfoLayer::create());
    touch(-22, buttonPriority);
    onSelectRole(UserData::sharedInstance()->hero);
    OnlineManager::sharedManager()->userGetPackageToOnline();
}

void CCBRoleLayer::onRouted(kUIMenuTag tag, int) {
    // The tag for the bag opens its first page; any other tag opens the attributes.
    setShowParameter(sameRole, tag == MenuTag::bag ? bagView : detailView, 1);
}

void CCBRoleLayer::setShowParameter(int roleId, int wanted, int bagPage) {
    // The role comes before the view, so that a view created below starts with the right one. If
    // no role is found for the id, onSelectRole keeps the present one.
    if (roleId != sameRole) onSelectRole(UserData::sharedInstance()->getBattleRoleByID(roleId));
    // Callers count pages from 1 and the bag from 0, so 2 opens equipmentPage.
    if (wanted == bagView) onBagShow(bagPage - 1);
    if (wanted == detailView) onDetail();
    if (wanted == trainView) onTrain();
}

void CCBRoleLayer::showPage(Page page) {
    const std::vector<RoleData*> roles = UserData::sharedInstance()->getBattleRoleArray();
    // Entry 0 is passed over, and with fewer than two roles in battle the window stays with the
    // role it has.
    if (page == Page::firstPartner && roles.size() > 1) onSelectRole(roles[1]);
}

void CCBRoleLayer::onExit() {
    // The training lesson takes place in this window, so it ends when the window leaves the stage.
    TutorialManager::getInstance()->trySkipStepAndFinish(CCBHeroTrainLayer::lesson);
    GrayLayer::onExit();
}

void CCBRoleLayer::onClose() {
    // Posted first, because the layer may no longer exist after its removal.
    post("ATTRBITECHANGE_NOTE");
    removeFromParent();
}

// The row ends at the first skill that the hero has not learned.
void CCBRoleLayer::showSkills() {
    const HeroData& hero = *UserData::sharedInstance()->hero;
    // This can run again while the window is open, so the old icons go first. All frames are
    // cleared, as the loop below may stop early.
    for (Sprite* frame : Skill) frame->removeAllChildren();

    for (int number = 1; number <= Skill.size(); ++number) {
        // Role 2 and number 3 give skill 2003. The frames are indexed by the same number, from 1
        // and not from 0.
        const int id = hero.roleId * 1000 + number;
        const SkillConf_t* const skill = GameData::getSkillConf(id);
        if (!skill || hero.getSKillLv(id) < 1) break;

        Sprite* const frame = Skill[number];
        const Point middle = frame->getContentSize().centre();
        place(frame, Sprite::create(formatText("skillicon/skillicon_%d.png", id)), middle);
        addNinePatch(frame, "public/public_num_bg.png", 14, {middle.x, 12}, {80, 30});
        addOutlinedLabel(frame, formatText("Lv.%d", hero.getSKillLv(id)), 22, {middle.x, 12}, Colors::title);
        shrinkInto(addLabel(frame, skill->name, 20, {middle.x, -16}), {116, 30});
    }
}

// Roles and views

void CCBRoleLayer::onSelectRole(RoleData* chosen) {
    // Choosing the same role again returns here, so nothing is rebuilt and a shown view is left
    // alone.
    if (!chosen || chosen == role) return;
    role = chosen;
    if (info) info->setHeroData(chosen);

    if (shownView<CCBHeroTrainLayer>()) { // a result that waits there is the other role's
        // The removal has to come first: while the old view is still there, showView would answer
        // it instead of creating a new one. The new one gets the role that was stored above.
        view->removeFromParent();
        showView<CCBHeroTrainLayer>();
    } else if (view) {
        view->setHeroData(chosen);
    }
}

// Answers the view, which stays as it is if it is shown already.
template <class T> T* CCBRoleLayer::showView() {
    // Title, tabs and buttons are set before the early return, so they match the wanted view
    // whether it is new or already there. The button of the open view is disabled.
    constexpr bool isBag = std::is_same_v<T, CCBBagLayer>;
    titleRootNode->visible = isBag;
    tabRootNode->visible = !isBag;
    btnRoleInfo->enabled = !std::is_same_v<T, CCBHeroDetailInfoLayer>;
    btnTrain->enabled = !std::is_same_v<T, CCBHeroTrainLayer>;
    if (T* const shown = shownView<T>()) return shown;

    // The old view goes before the new one is placed, so the place holds one view at a time.
    viewPlace->removeAllChildren();
    T* const created = viewPlace->addChild(T::create());
    view = created;
    if (!created) return nullptr;
    created->setButtonPriority(buttonPriority);
    // Hands over the role that onSelectRole stored, which is why loadLayer chooses one before any
    // view is asked for.
    created->setHeroData(role);
    return created;
}

void CCBRoleLayer::onBagShow(int page) {
    if (CCBBagLayer* bag = showView<CCBBagLayer>()) bag->setBagSelectByType(page);
}

void CCBRoleLayer::onDetail() { showView<CCBHeroDetailInfoLayer>(); }

void CCBRoleLayer::onTrain() {
    // While training is not enabled the present view stays, and the lesson does not move on.
    if (!UserDataEx::shareInstance()->isFuncEnabled(Function::training, true)) return;
    showView<CCBHeroTrainLayer>();
    // Reported only once the view is there, because the next steps of the lesson look for their
    // buttons in it.
    TutorialManager::getInstance()->trySkipShowStepAndFinish(
        CCBHeroTrainLayer::lesson, CCBHeroTrainLayer::openTab, true);
}

void CCBRoleLayer::showSythesisView(const std::vector<int>* itemAndCount) {
    constexpr int firstSwordShard = 21101, lastSwordShard = 21104;
    // The note carries exactly two numbers, the item's id and then its count; anything else is
    // ignored.
    if (!itemAndCount || itemAndCount->size() != 2) return;

    const int itemId = itemAndCount->front(), count = itemAndCount->back();
    const auto showPopup = [&](SythesisPopup* popup) {
        // The popup is filled only if it was really added, so a failed creation ends here.
        if (addChild(popup, SubLayerManager::panelZOrder)) popup->loadView(itemId, count);
    };
    // Both ends belong to the range: 21101 and 21104 open the popup for swords, 21105 the one for
    // seeds.
    if (itemId >= firstSwordShard && itemId <= lastSwordShard) showPopup(CCBSwordSythesisLayer::create());
    else showPopup(CCBSeedSythesisLayer::create());
}

// The lesson passes over what the player cannot do.
Node* CCBRoleLayer::getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) {
    using enum CCBHeroTrainLayer::LessonStep;
    if (step != CCBHeroTrainLayer::lesson) return nullptr;
    // Closing asks for nothing, so this step is answered before the conditions below.
    if (subStep == closeWindow) return btnClose;

    const UserData& user = *UserData::sharedInstance();
    const CCBHeroTrainLayer* const training = shownView<CCBHeroTrainLayer>();
    Node* control = nullptr;
    if (subStep == openTab && !training) {
        // The bag hides the tabs, so the window first turns to the attributes, where the tabs are
        // visible and btnTrain is enabled.
        onDetail();
        control = btnTrain;
    } else if (training && user.getyxb() >= user.hero->getLV() * 1000) {
        // Reached only with the training view open and a getyxb() of at least 1000 for each level
        // of the hero: at level 30 that is 30000.
        if (subStep == trainOnce) control = training->getTrainButton();
        // Null if there is neither a result nor a request on its way, and then the step is passed
        // over below.
        if (subStep == saveResult) control = training->getSaveButton();
    }
    // With no control to point at, the status is set to confirm, so that the lesson does not wait
    // for a tap that cannot come.
    if (!control) TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
    return control;
}

} // namespace

CCB_PANEL(CCBRoleLayer)
