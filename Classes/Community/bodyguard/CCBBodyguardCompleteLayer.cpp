// What an escort, a duel or a team's battle has brought. It credits nothing: its owner hears when the player
// takes it. An escort's is only claimed then, and shown again by the reply.

#include "BattleScene/ResultPopups.h"
#include "Community/Control/RewardSlots.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/sprite.h"

namespace {

// The owner fills it after it is made, by setAward and setDelegate. One button closes it: onAward
// first shows what was already credited, then removes the popup and tells the owner.
class CCBBodyguardCompleteLayer : public LayoutPanel<CCBBodyguardCompleteLayer, GrayLayer>,
                                  public RewardResultPopup {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBBodyguardCompleteLayer.ccbi";

    void setAward(Occasion occasion, const std::vector<item_unit_t>& given) override {
        static constexpr std::pair<const char*, const char*> titles[] = {
            {"Bodyguard/word_bodyguard_success.png", "str_escort_arrived"},
            {"CCBSportsResource/win.png", "str_victory"},
            {"CCBSportsResource/lose.png", "str_defeat"}};
        // Occasion serves as the index, so the pairs must stand in its order, and a new occasion
        // needs a new pair.
        const auto [picture, textKey] = titles[int(occasion)];
        Title->setPicture(picture);
        LblTitle->text = LocalLanguage::getLocalString(textKey);
        Rewards->show(given);
        // Left empty for an escort, so that onAward does not show a reward as received before it
        // has been claimed.
        if (occasion != Occasion::escortArrived) credited = given;
    }

    void setDelegate(CCBBodyguardCompleteLayerDelegate* delegate) override { owner = delegate; }

private:
    CCB_NODES(Sprite, Title)
    CCB_NODES(Label, LblTitle)
    CCB_NODES(RewardSlots, Rewards)
    CCB_SELECTORS(onAward)

    void loadLayer() override {
        touch(-60, -61);
        Title->setScale(0);
        Title->runAction(Act::easeBackOut(Act::scaleTo(0.5, 1)));
    }

    void onAward() {
        if (!credited.empty()) QzTopLayer::getInstance()->ShowRewards(credited);
        removeFromParent();
        if (owner) owner->onBodyguardCompleteLayerGetBonus();
    }

    std::vector<item_unit_t> credited;
    // If the owner goes first, the handle is empty and taking the reward tells nobody.
    Weak<CCBBodyguardCompleteLayerDelegate> owner;
};

} // namespace

CCB_PANEL(CCBBodyguardCompleteLayer);
