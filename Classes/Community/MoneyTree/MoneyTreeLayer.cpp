// The money tree: a shake brings silver and a little prestige, so many times a day as the VIP level allows.
// The reply's handler credits both.

#include "AudioResource.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Villa.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ParticleResource.h"
#include "ResourcesManager/VipConf.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/particles.h"

using LocalLanguage::formatLocalString;

namespace {

// A click sends one request through shaking, and its reply comes to shakeMoneySuccess(), which
// plays the effects. The counters are not kept here: they are read from the user's moneyTree each
// time, where entry 0 is the number of shakes already used and entry 1 the amount shown in
// LblMade.
class MoneyTreeLayer : public LayoutPanel<MoneyTreeLayer>, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "village/MoneyTreeLayer.ccbi";

    MoneyTreeLayer() : TutorialUIDelegate(1012) {}

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo&) override {
        // The first sub-step points to the shake button, the second to the shop; after that there
        // is nothing to point to.
        if (step != lesson || subStep > 2) return nullptr;
        return subStep == 1 ? BtnShake : BtnShop;
    }

private:
    static constexpr int lesson = 44;
    // Tags the sway, so that a new shake can stop it without stopping the endless swelling that
    // loadLayer() starts on the same node.
    static constexpr u32 shakeAction = 1;

    CCB_NODES(Node, Backdrop, Tree, Effects)
    CCB_NODES(ControlButton, BtnShake, BtnShop)
    CCB_NODES(ColorLabelTTF, LblShakes, LblMade)
    CCB_SELECTORS(onShakeClick, onGotoPrestigeClick)
    CCB_OBSERVE("SETUSERATTR_NOTE", updateShakeCountDisplay)
    CCB_RENEW(updateShakeCountDisplay())

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 1);
        coverScreen(Backdrop);
        Tree->runAction(Act::forever(Act::sequence({Act::scaleTo(1.4, 1, 1.01f), Act::scaleTo(1.4, 1, 1)})));
    }

    int shakesADay() const { return GameData::getVipFunction(user.getVipLevel(), vipMoneyTreeShakes); }
    // Held at 0, so that a count above the day's allowance does not show as a negative number.
    int shakesLeft() const { return std::max(shakesADay() - user.ex->moneyTree[0], 0); }

    void updateShakeCountDisplay() {
        LblShakes->setText(formatLocalString("str_money_tree_shake_cnt", shakesLeft(), shakesADay()));
        LblShakes->setColorWithNodeTag(shakesLeft() > 0 ? Colors::green : Colors::lightRed, 1);
        LblMade->setText(formatLocalString("str_reputation_get", user.ex->moneyTree[1]));
        LblMade->setColorWithNodeTag(user.ex->moneyTree[1] > 0 ? Colors::green : Colors::lightRed, 1);
        CommonUtility::setNodeGrayState(BtnShake->getBackground(), shakesLeft() == 0);
    }

    void onShakeClick() {
        // This step of the lesson ends with the click, even if no shakes are left and nothing is
        // sent.
        TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, 1, true);
        if (shakesLeft() == 0) return offerMoreByVip("str_vip_can_add_shake_cnt", "str_lack_shake_cnt");
        shaking.send([] { return OnlineManager::sharedManager()->userShakeMoneyTree(0); },
                     {this, &MoneyTreeLayer::shakeMoneySuccess});
    }

    void shakeMoneySuccess(const Payload& news) {
        // A shake may come while the last sway still runs. Stopping that one can leave the tree
        // tilted, and rotateBy works from the present angle, so the rotation is set back to 0
        // first; otherwise the tilts would add up.
        Tree->stopActionByTag(shakeAction);
        Tree->rotation = 0;
        // The three turns add up to zero (1 - 2 + 1), so each round ends where it began. One takes
        // 0.15 seconds, and all seven about one second.
        Action* const sway =
            Act::sequence({Act::rotateBy(0.05, 1), Act::rotateBy(0.05, -2), Act::rotateBy(0.05, 1)});
        Tree->runAction(Act::repeat(sway, 7), shakeAction);

        const auto* const reply = news.as<cli_user_shake_money_out>();
        // Without a reply to read, the tree has swayed but no counters, coins or numbers follow.
        if (!reply) return;
        updateShakeCountDisplay();
        startDropMoneyAni();
        doShakeResultEffect(reply->multiplier, reply->silver);
    }

    void startDropMoneyAni() {
        AudioResource::shareAudioResource()->playEffect("music/coins_collect.mp3");
        ParticleSystem* const coins =
            Tree->addChild(ParticleResource::createDropMoneyEffect(Tree->getContentSize().at({0.5f, 0.6f})));
        if (!coins) return;
        coins->recipe.picture = "public/money.png";
        // After a second no new coins appear, while those already in the air finish their fall.
        coins->runAction(Act::sequence({Act::delay(1), Act::call(coins, &ParticleSystem::stopEmitting)}));
    }

    void doShakeResultEffect(u32 multiplier, u32 silver) {
        // Clears what is left of the previous shake, so that the words of two quick shakes do not
        // lie over each other.
        Effects->removeAllChildren();
        // Only a multiplier of 2 or more gets the light and the large word; the silver below is
        // shown for any reply.
        if (multiplier >= 2) {
            if (Sprite* light = Effects->addChild(Sprite::create("public/light.png"))) {
                light->setScale(2);
                light->runAction(Act::sequence(
                    {Act::together({Act::fadeIn(0.3), Act::rotateBy(1.3, 359)}), Act::removeSelf()}));
            }
            Label* const word = addOutlinedLabel(
                Effects, formatLocalString("tree_critical", multiplier), 48, {}, Colors::title);
            // The word starts at ten times its size and drops to normal in 0.4 seconds, going
            // slightly past it on the way. It stays for 0.8 seconds more and then removes itself.
            word->setScale(10);
            word->runAction(
                Act::sequence({Act::easeBackOut(Act::scaleTo(0.4, 1)), Act::delay(0.8), Act::removeSelf()}));
        }
        addOutlinedLabel(Effects, formatLocalString("tree_silver", silver), 40, {0, 60}, Colors::green)
            ->runAction(Act::sequence(
                {Act::moveBy(0.5, {0, 60}), Act::delay(0.3), Act::fadeOut(0.5), Act::removeSelf()}));
    }

    void onGotoPrestigeClick() {
        TutorialManager::getInstance()->trySkipStepAndFinish(lesson);
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::prestigeShop, ShowSubLayerType::push);
    }

    void onExit() override {
        // Leaving by any way ends the lesson too, so that it does not wait for a button that is
        // gone.
        TutorialManager::getInstance()->trySkipStepAndFinish(lesson);
        LayoutPanel::onExit();
    }

    UserData& user = *UserData::sharedInstance();
    PendingRequest shaking{Cmd::shakeMoneyTree, "SHAKE_MONEY_TREE_NODE"};
};

} // namespace

CCB_PANEL(MoneyTreeLayer)
