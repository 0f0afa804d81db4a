// The meridian window: qi opens one point after the other, and each raises an attribute. A try may fail, and
// after many the hero must rest.
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/QzTips.h"
#include "Community/Nerve/NervePanelNew.h"
#include "Controlls/Placement.h"
#include "Controlls/QzToggleButton.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "Network/Messages/Cultivation.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/control_button.h"

using LIB_FORMULA::nerveCooldown;
using LIB_FORMULA::nerveSureCostGold;
using LocalLanguage::formatLocalString;

namespace {

// What a point gives, for two seconds.
class CCBNerveTip : public LayoutPanel<CCBNerveTip, Node> {
public:
    static constexpr auto layoutFile = "NerveNew/NerveTip.ccbi";

    // One tip serves all points. stopAllActions() drops the hiding that an earlier tap has
    // planned; without it, a second tap after 1.5 seconds would be visible for only half a second.
    void setContent(const RoleNerveConf_t& point) {
        Name->text = point.name;
        AttrName->text = attrcal::EquipAttribute::getTypeName(point.effect_type);
        AttrValue->text = formatText("+%d", point.effect_value);
        visible = true;
        stopAllActions();
        runAction(Act::sequence({Act::delay(2), Act::hide()}));
    }

private:
    CCB_NODES(Label, Name, AttrName, AttrValue)
};

// The hero's nerve level is the one source for what is shown, and is read afresh by level() each
// time. inject() checks and sends a try, and the result comes back to onNerveUpgradeSucc(), which
// redraws and asks for the rest time. That answer goes through setCDTime(), which decides whether
// the buttons for a try or the one for ending the rest are shown.
class CCBNerveDetailNew : public LayoutPanel<CCBNerveDetailNew, GrayLayer>, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "NerveNew/NerveDetailNew.ccbi";

    CCBNerveDetailNew() : TutorialUIDelegate(TutorialUI::meridians) {}

private:
    static constexpr int lesson = 58;

    CCB_NODES(Node, panelPlace, nextPointPart, LblAllOpen)
    CCB_NODES(Label, LblNerveName, LblPointName, LblPointGain, LblLevel, NerveValueCost, Rate, LblSure)
    CCB_NODES(CountdownLabel, CoolDownTime)
    CCB_NODES(QzToggleButton, OptGold)
    CCB_NODES(ControlButton, BtnInject, BtnOneInject, BtnCancelCoolDown, BtnClose)
    CCB_SELECTORS(onInject, onOneInject, onBtnGoldClick, onCancelCoolDown)
    CCB_OBSERVE("SETUSERATTR_NOTE", showNextPoint)
    CCB_OBSERVE("NERVE_UPGRADE_SUCC_NOTE", onNerveUpgradeSucc)
    CCB_OBSERVE("GET_NERVE_UNGRADE_CD_SUCC_NOTE", onGetNerveUpgradeCDSucc)
    CCB_OBSERVE("NERVE_UPGRADE_COOL_DOWN_SUCC_NOTE", endCoolDown)
    CCB_RENEW(showLevel(); askForRest())

    void loadLayer() override;
    void onExit() override;

    static int level() { return UserData::sharedInstance()->hero->getNerveLevel(); }
    // Rows are numbered from 1 like the levels, so at level 12 the next point is row 13.
    static const RoleNerveConf_t& nextPoint() { return *GameData::getRoleNerve(level() + 1); }
    static bool isHeroReady() {
        return i64(UserData::sharedInstance()->hero->getLV()) >= nextPoint().need_level;
    }
    void showPageName(int page) { LblNerveName->text = NervePages::getNerveName(page, level()); }
    void showLevel();
    void showNextPoint();
    void showPointTip(Point onScreen, int row);

    void onBtnGoldClick();
    void setSure(bool on);
    void onInject() { inject(false); }
    void onOneInject();
    void inject(bool wholePage);
    void onNerveUpgradeSucc(const std::vector<int>* result);

    void onGetNerveUpgradeCDSucc(const std::vector<int>* lockAndSeconds);
    void setCDTime(bool locked, int seconds);
    // The answer comes as GET_NERVE_UNGRADE_CD_SUCC_NOTE, not as a return value.
    void askForRest() { online.getCDTimeToOnline(nerveCooldown); }
    void endCoolDown() { setCDTime(false, 0); }
    void onCancelCoolDown();

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override;

    OnlineManager& online = *OnlineManager::sharedManager();
    Weak<NervePanelNew> panel;
    Weak<CCBNerveTip> tip;
};

void CCBNerveDetailNew::loadLayer() {
    panel = panelPlace->addChild(NervePanelNew::create());
    if (panel) {
        // The handlers are set before the first page is shown, so that a page change made by
        // showPage() can already reach them.
        panel->onScrollOver = {this, &CCBNerveDetailNew::showPageName};
        panel->onSlotClick = {this, &CCBNerveDetailNew::showPointTip};
        panel->showPage(NervePages::pageOfNextPoint(level()));
    }
    touch(-22, -23);

    LblSure->text = formatLocalString("CCBNerveDetailNew_tip_6", nerveSureCostGold);
    OptGold->setTouchRect({20, 20, 280, 46}); // with its words
    // Until the server has told the rest time, the window starts as if there were none, with the
    // buttons for a try visible.
    endCoolDown();
}

void CCBNerveDetailNew::onExit() {
    TutorialManager::getInstance()->trySkipStepAndFinish(lesson);
    GrayLayer::onExit();
}

void CCBNerveDetailNew::showLevel() {
    if (panel) {
        // The title follows the page the player has scrolled to, which need not be the page of the
        // next point.
        panel->setLevel(level());
        showPageName(panel->getscrollViewIndex());
    }
    showNextPoint();
}

void CCBNerveDetailNew::showNextPoint() {
    const RoleNerveConf_t& point = nextPoint();
    // Once the level reaches maxRows no point is left, and the note that all are open takes the
    // place of this part.
    nextPointPart->visible = level() < int(RoleNerveConfig::maxRows);
    LblAllOpen->visible = !nextPointPart->visible;

    LblPointName->text = point.name;
    LblPointGain->text =
        formatText("%s +%d", attrcal::EquipAttribute::getTypeName(point.effect_type), point.effect_value);
    LblLevel->text = std::to_string(point.need_level);
    LblLevel->color = isHeroReady() ? Colors::white : Colors::lightRed;
    NerveValueCost->text = std::to_string(point.need_air);
    NerveValueCost->color = canPay({ItemId::nerve, u32(point.need_air)}) ? Colors::white : Colors::lightRed;
    // With the gold option on, the chance is certain, whatever the point's own rate; setSure()
    // therefore has to redraw this.
    Rate->text = formatText("%d%%", OptGold->getTurnOn() ? 100 : point.rate);
}

void CCBNerveDetailNew::showPointTip(Point onScreen, int row) {
    if (!tip) tip = addChild(CCBNerveTip::create());
    if (!tip) return;
    // The panel reports a place on the screen, but a child's position counts from its parent.
    tip->position = fromWorld(onScreen);
    tip->setContent(*GameData::getRoleNerve(row));
}

// Opening points

void CCBNerveDetailNew::onBtnGoldClick() {
    constexpr int sureReminder = 7;
    // The toggle has already switched when this runs. Switching off needs only a redraw; switching
    // on must be affordable and then confirmed, and a refusal at either stage turns it off again.
    // No gold is spent here.
    if (!OptGold->getTurnOn()) return setSure(false);
    if (!checkPrice({ItemId::gold, nerveSureCostGold}, "CCBNerveDetailNew_tip_4")) return setSure(false);
    RemindMessageBox::create(sureReminder,
                             formatLocalString("CCBNerveDetailNew_tip_5", nerveSureCostGold),
                             {this, [](CCBNerveDetailNew* self) { self->setSure(true); }},
                             {this, [](CCBNerveDetailNew* self) { self->setSure(false); }})
        ->showMessageBox();
}

void CCBNerveDetailNew::setSure(bool on) {
    OptGold->setselect(on);
    showNextPoint();
}

void CCBNerveDetailNew::onOneInject() {
    TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, 1, true);
    inject(true);
}

// Scrolls to the next point first, so the player sees which one a refusal is about. Then come the
// hero's level, the qi and the gold, and the first that falls short ends the try. The request
// names the point to open: level 12 asks for 13. The two buttons differ only in wholePage.
void CCBNerveDetailNew::inject(bool wholePage) {
    const bool sure = OptGold->getTurnOn();
    if (panel) panel->scroll(NervePages::pageOfNextPoint(level()));
    if (!isHeroReady())
        return QzTopLayer::getInstance()->ShowTip(
            formatLocalString("tip_cannot_open_by_level", nextPoint().need_level));
    if (!checkPrice({ItemId::nerve, u32(nextPoint().need_air)}, "CCBNerveDetailNew_tip_16")) return;
    if (!checkPrice({ItemId::gold, LIB_FORMULA::get_nerve_cost_gold(nextPoint(), sure)},
                    "CCBNerveDetailNew_tip_4"))
        return;
    online.nerveUpgradeToOnline(sure ? NerveKind::withGold : NerveKind::byChance, level() + 1, wholePage);
}

// The price is paid and the level raised by now.
void CCBNerveDetailNew::onNerveUpgradeSucc(const std::vector<int>* result) {
    // Names the places in the result. The last entry is not a place but their number, 5, and a
    // result of any other size is ignored.
    enum { qiCost, goldCost, opened, coolDown, success, numbers };
    if (!result || result->size() != numbers) return;

    if (!(*result)[success]) {
        showLocalTip("CCBNerveDetailNew_tip_1");
    } else if (panel) {
        panel->setLevel(level());
        // The level already includes the new points: at level 20 with 3 opened, points 18 to 20
        // light up.
        panel->lightUp(level() - (*result)[opened] + 1, level());
        // The page of the point just opened, which is the next point seen from one level below.
        // Using level() would turn the page as soon as its last point was opened, away from what
        // has just lit up.
        panel->scroll(NervePages::pageOfNextPoint(level() - 1));
        showPageName(panel->getscrollViewIndex());
        Rate->stopAllActions();
        Rate->runAction(Act::blink(1, 3));
    }
    // Runs after a failed try as well, since that has used up qi and the colour of the price may
    // have to change.
    showNextPoint();
    askForRest(); // the result does not tell whether it is locked
}

// The rest

void CCBNerveDetailNew::onGetNerveUpgradeCDSucc(const std::vector<int>* lockAndSeconds) {
    // The first number is 1 when the hero is locked, and the second is the seconds left.
    if (lockAndSeconds && lockAndSeconds->size() == 2)
        setCDTime(lockAndSeconds->front() == 1, lockAndSeconds->back());
}

// Time left does not by itself forbid a try. With 90 seconds and the lock, the countdown is red
// and only the button to end the rest is shown; with 90 seconds and no lock, it is green and the
// buttons for a try stay.
void CCBNerveDetailNew::setCDTime(bool locked, int seconds) {
    const bool rests = locked && seconds > 0;
    // With no time left there is no callback: endCoolDown() itself comes back here with 0 and must
    // not be called again by the countdown it starts.
    CoolDownTime->start(seconds,
                        seconds > 0 ? Callback<>(this, &CCBNerveDetailNew::endCoolDown) : Callback<>());
    CoolDownTime->color = rests ? Colors::lightRed : Colors::green;
    BtnInject->visible = BtnOneInject->visible = !rests;
    BtnCancelCoolDown->visible = rests;
}

void CCBNerveDetailNew::onCancelCoolDown() {
    constexpr int restReminder = 8;
    // The price is taken from the seconds left at the click, and the question and the request both
    // use that same amount.
    const u32 price = LIB_FORMULA::get_nerve_cooldown_cost_gold(CoolDownTime->secondsLeft());
    if (!canPay({ItemId::gold, price})) return showLocalTip("CCBNerveDetailNew_tip_17");

    // The countdown goes on while the question is open. If it has run out by the time the player
    // agrees, nothing is sent and he gets a tip instead. The price is captured by value because
    // this method has returned by then.
    const auto pay = [price](CCBNerveDetailNew* self) {
        if (self->CoolDownTime->secondsLeft() > 0) self->online.cancelCoolDownToOnline(nerveCooldown, price);
        else showLocalTip("CCBNerveDetailNew_tip_7");
    };
    RemindMessageBox::create(restReminder, formatLocalString("CCBNerveDetailNew_tip_18", price), {this, pay})
        ->showMessageBox();
}

Node* CCBNerveDetailNew::getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) {
    if (step != lesson) return nullptr;
    // After the first sub-step the lesson points to the close button, and onExit() finishes it.
    return subStep == 1 ? BtnOneInject : BtnClose;
}

} // namespace

CCB_PANEL(CCBNerveDetailNew)
