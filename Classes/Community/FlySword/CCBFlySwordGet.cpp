// Shows the first flying sword to a player who has none, and hands it over once he has come far enough. The
// sword's window then takes its place.
#include "Community/Control/PanelEffects.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/SwordTips.h"
#include "Community/FlySword/SwordViews.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ColorLabelTTF.h"
#include "Network/Messages/Sword.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/Functions.h"
#include "Rules/AttributeFormulas.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/settings.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

// loadLayer fills the panel with the figures of sword 1 without stars. A tap on the button sends
// the request, its reply starts onObtained, and the timed sequence there ends in openWindow, which
// closes this panel.
class CCBFlySwordGet : public LayoutPanel<CCBFlySwordGet, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBFlySword/CCBFlySwordGet.ccbi";

private:
    // Decides the countdown and the look of the button. Whether a tap goes through is answered by
    // isFuncEnabled in onSwordGet, so the two have to agree.
    static constexpr u32 heroLevelNeeded = 20;
    static constexpr int lessonStep = 33;

    CCB_NODES(Node, Sword, sprSwordLight, sprLight, swordring, Obtained)
    CCB_NODES(Label, LblName)
    CCB_NODES(ColorLabelTTF, lblLvTip)
    CCB_NODES(DigitLabel, fightPoint)
    CCB_NODES(AttributeRows, Rlabel)
    CCB_NODES(ControlButton, btnSwordGet)
    CCB_SELECTORS(onSwordGet, onSwordInfo)

    void loadLayer() override {
        touch(-30, -40);
        showSword(Sword, 1);
        Sword->runAction(PanelEffects::floating());
        sprLight->runAction(Act::forever(Act::rotateBy(5, 180)));
        sprSwordLight->runAction(
            Act::forever(Act::sequence({Act::scaleTo(0.5, 1.3f), Act::scaleTo(0.5, 1)})));

        const AttrArray attributes = swordAttributes(1, 0);
        LblName->text = swordName(1);
        Rlabel->show(swordRows(attributes));
        fightPoint->text = std::to_string(LIB_FORMULA::cal_role_fight_by_attrs(attributes));

        const UserData& user = *UserData::sharedInstance();
        // The inner minimum keeps the unsigned difference from wrapping: level 17 leaves 3 to go,
        // and level 25 counts as 20 and leaves 0.
        const u32 levelsToGo = heroLevelNeeded - std::min(heroLevelNeeded, user.hero->getLV());
        lblLvTip->setText(formatLocalString("txt_arena_lvl_dis_to_twenty", levelsToGo));
        lblLvTip->visible = levelsToGo > 0;
        // Gray is a look and no lock: the button still takes the tap, and onSwordGet turns it
        // down.
        if (levelsToGo > 0) btnSwordGet->setBackground("public/public_btn_red_big_gray.png");
        else CommonUtility::createButtonEffect(btnSwordGet, btnSwordGet->getBounds());

        if (TutorialManager::getInstance()->getCurStep() == lessonStep) {
            hand = ControlTipsEx::create();
            hand->bindSiblingTarget(btnSwordGet, getLocalString("str_click_here"), {tipRight});
        }

        // That he has seen it; nothing in the game goes by this today.
        const std::string seenKey = formatText("flyswordkey_%d", user.userId);
        // The key holds the user's id, so players who share these settings keep separate marks. It
        // is written once and then left alone.
        if (Settings::getInt(seenKey) < 1) Settings::setInt(seenKey, 1);
    }

    void onSwordInfo() {
        SwordTips* const tip = SwordTips::create();
        if (!tip) return;
        tip->setSwordInfo(UserData::sharedInstance()->hero, 1, 0, nullptr);
        showTip(tip);
    }

    void onSwordGet() {
        // There is a hand only if the panel was opened during the lesson step, hence the test.
        if (hand) hand->detach();
        if (!UserDataEx::shareInstance()->isFuncEnabled(Function::flySword, true)) return;
        // A request under way switches the button off. The last handler switches it on again, but
        // onObtained does not, so after a success no second request can start from it while the
        // light show runs.
        btnSwordGet->enabled = !obtaining.send(
            [] { return OnlineManager::sharedManager()->userProcessSword(SwordOperation::obtain); },
            {this, &Self::onObtained},
            {this, [](Self* self) { self->btnSwordGet->enabled = true; }});
    }

    // The sword vanishes in a pillar of light, and comes back as the player's own.
    void onObtained() {
        const auto vanish = [](Self* self) {
            self->Sword->visible = self->sprSwordLight->visible = self->swordring->visible =
                self->lblLvTip->visible = false;
        };
        const auto comeBack = [](Self* self) {
            // Ends the floating begun in loadLayer, so that it does not run on beside the growing.
            // From 0.01 the sword then swells to 1.8 in half a second.
            self->Sword->stopAllActions();
            self->Sword->setScale(0.01f);
            self->Sword->visible = self->swordring->visible = self->Obtained->visible = true;
            self->Sword->runAction(Act::scaleTo(0.5, 1.8f));
            self->swordring->runAction(
                Act::forever(Act::sequence({Act::scaleTo(0.5, 1.2f), Act::scaleTo(0.5, 1)})));
        };
        CommonUtility::removeButtonEffect(btnSwordGet);
        // The pillar hangs on the sword's parent, not on the sword, since a child would vanish
        // with it when the sword is hidden.
        if (Sprite* const pillar = Sword->getParent()->addChild(EffectResource::spriteWithSwordupEffect(), 1))
            pillar->position = Sword->position;
        // The sword goes at 0.5 seconds, is back at 1.2, and the window opens at 3.7. The button's
        // glow is taken off before all this.
        runAction(Act::sequence({Act::delay(0.5),
                                 Act::call(this, vanish),
                                 Act::delay(0.7),
                                 Act::call(this, comeBack),
                                 Act::delay(2.5),
                                 Act::call(this, &Self::openWindow)}));
    }

    // It closes first: asked for the tag that is shown, the router would answer with this very panel.
    void openWindow() {
        // The removal may free the panel, so nothing after it may touch a member.
        removeFromParent();
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::flySword, ShowSubLayerType::fresh);
    }

    Weak<ControlTipsEx> hand;
    PendingRequest obtaining{Cmd::flySword, "SWORD_GET_NOTE"};
};

CCB_PANEL(CCBFlySwordGet)
