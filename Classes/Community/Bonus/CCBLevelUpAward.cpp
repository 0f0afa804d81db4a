// What the new levels have brought, all on one page; and for a new hero the welcome with what he starts with.
// It only shows: the server has given all of it already. The tutorial waits while it is open.
#include "Community/Control/RewardSlots.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Tutorial/QzTutorialLayer.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "platform/OcProxy.h"
#include "platform/SDKInterface.h"
#include "platform/TDInterface.h"

namespace {
// loadLayer() gathers the items of the levels not yet celebrated, updateUI() shows them, and
// onSure() hands them on for display, has the hero's data fetched anew and sends him back to his
// task. Whether this is the welcome is worked out from his experience at each call and not stored.
class CCBLevelUpAward : public LayoutPanel<CCBLevelUpAward, GrayLayer> {
public:
    static constexpr auto layoutFile = "Bonus/CCBLevelUpAward.ccbi";

private:
    CCB_NODES(Node, Window, Rays, m_pGirlSprite, Medal)
    CCB_NODES(Label, LblTitle, LblLevel)
    CCB_NODES(ColorLabelTTF, LblText)
    CCB_NODES(RewardSlots, nodeList2)
    CCB_SELECTORS(onSure)
    CCB_OBSERVE("GET_TASK_AWARD_NOTE", awaitRewards)

    static const HeroData& hero() { return *UserData::sharedInstance()->hero; }
    static bool isWelcome() { return hero().getExp() == 0; }

    void loadLayer() override {
        touch(Priority::routedPanel - 1, Priority::routedPanel - 2);
        popUp();
        Rays->runAction(Act::forever(Act::rotateBy(12, 360)));

        // A reference into the shared data: the assignment after the loop is what keeps these
        // levels from being gathered again.
        u32& celebrated = UserDataEx::shareInstance()->celebratedLevel;
        const u32 reached = hero().getLV();
        // From 10 to 12 this takes levels 11 and 12, with recipes 9011 and 9012; level 1 has a
        // recipe of its own. The minimum makes the loop run at least for the present level: with
        // 12 celebrated and 12 reached it starts at 12, not at 13.
        for (u32 level = std::min(celebrated + 1, reached); level <= reached; ++level)
            if (const SwapItem_t* const recipe = GameData::getSwapItem(level == 1 ? 25007 : 9000 + level))
                std::ranges::copy(recipe->itemsOut, std::back_inserter(rewards));
        // Merged only after the loop, as several levels may bring the same item.
        rewards = QzTopLayer::mergeItemUnit(rewards);
        celebrated = reached;
        updateUI();
    }

    void popUp() {
        Window->setScale(0.5f);
        Window->runAction(Act::easeBackOut(Act::scaleTo(0.2, 1)));
    }

    // The task that has brought the level shows its own rewards first, in the same place.
    void awaitRewards() {
        // While rewards fly the window stays hidden and this asks again every 0.1 seconds. The
        // waiting runs on the panel itself, so it doesn't depend on the hidden window.
        Window->visible = !QzTopLayer::getInstance()->areRewardsFlying();
        if (Window->visible) popUp();
        else runAction(Act::sequence({Act::delay(0.1), Act::call(this, &CCBLevelUpAward::awaitRewards)}));
    }

    void onEnter() override {
        LayoutPanel::onEnter();
        GameManager::sharedInstance()->setHaveShowLvupAward(true);
    }

    void onExit() override {
        // Cleared on leaving the scene and not in onSure(), so that it also happens when something
        // else takes the panel away.
        GameManager::sharedInstance()->setHaveShowLvupAward(false);
        GrayLayer::onExit();
    }

    void updateUI() {
        using namespace LocalLanguage;

        m_pGirlSprite->visible = isWelcome();
        Medal->visible = !isWelcome();
        LblTitle->text = getLocalString(isWelcome() ? "levelup_welcome_title" : "levelup_title");
        LblLevel->text = std::to_string(hero().getLV());
        LblText->setText(isWelcome() ? formatLocalString("levelup_welcom", OcProxy::Inst()->getAppName())
                                     : formatLocalString("levelup_award", hero().getLV()));
        nodeList2->show(rewards);
        // A new hero has gained no level, so only a real rise is reported to the platform's
        // services.
        if (isWelcome()) return;

        SDKInterface::getInstance()->submitLoginGameRole(SDKInterface::roleLevelUp);
        TDInterface::getInstance()->setLevel(i32(hero().getLV()));
    }

    void onSure() {
        // The rewards are passed on before the panel is removed; below the removal, only shared
        // data and locals are read.
        QzTopLayer::getInstance()->ShowRewards(rewards);
        OnlineManager* const online = OnlineManager::sharedManager();
        online->getUserAttrToOnline();
        online->userGetPackageToOnline();

        removeFromParent(); // first, for nobody talks to a hero who has a panel open
        post("LVCHANGE_SHOWTASKACTION");

        UserDataEx* const ex = UserDataEx::shareInstance();
        // Read and cleared in one step, so that a walk put off by the panel is resumed once at
        // most.
        const bool wasOnHisWay = std::exchange(ex->walkDeferred, false);
        // A current task of -1 means that there is none, and the hero stays where he is.
        if ((isWelcome() || wasOnHisWay) && ex->getCurTask() != -1) {
            QzTutorialLayer::getInstance()->removeAssistant();
            ex->setIsWantedTask(false);
            GameManager::sharedInstance()->taskFindRoad(ex->getCurTask());
        }
        post("LVCHANGE_AWARD");
    }

    QzTopLayer::Items rewards; // of all new levels
};
} // namespace

CCB_PANEL(CCBLevelUpAward);
