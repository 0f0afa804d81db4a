// The fairy's terrace, where the player bows once a day for her gift.

#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Rules/PastimeRules.h"
#include "UserDataEx.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LocalLanguage::getLocalString;

namespace {

// Shows the day's recipe and the bows left, both read from bit fields of ex.fairy, and sends the
// claim. Nothing is counted here: the reply leads back to showDay, which reads ex again.
class FairyLayer : public LayoutPanel<FairyLayer> {
public:
    static constexpr auto layoutFile = "Fairy/FairyLayer.ccbi";

private:
    CCB_NODES(Node, Backdrop, Fairy, Glow)
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ControlButton, BtnVisit)
    CCB_NODES(ColorLabelTTF, LblCount)
    CCB_SELECTORS(onVisitClick)
    CCB_RENEW(showDay())

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 1);
        coverScreen(Backdrop);
        Fairy->runAction(Act::forever(
            Act::easeSineInOut(Act::sequence({Act::moveBy(2, {0, 14}), Act::moveBy(2, {0, -14})}))));
        Glow->runAction(Act::forever(Act::sequence({Act::fadeOut(1), Act::fadeIn(1)})));
    }

    u32 worshipsMade() const {
        // Two bits can hold 0 to 3. The cap keeps the subtraction in showDay from wrapping below
        // zero, as both numbers are unsigned.
        return std::min(bitField(ex.fairy, Pastimes::worshipCountBit, 2), Pastimes::worshipsInARound);
    }

    void showDay() {
        Rewards->showRecipe(bitField(ex.fairy, 0, Pastimes::fairyRecipeBits));
        const u32 left = Pastimes::worshipsInARound - worshipsMade();
        LblCount->setText(left > 0 ? LocalLanguage::formatLocalString("str_call_on_cnt", left)
                                   : getLocalString("btn_has_got_txt"));
        // The glow invites only while today's bow is still to be made. A tap on the grey button is
        // answered by onVisitClick with a tip.
        Glow->visible = !ex.hasWorshipFairy();
        CommonUtility::setNodeGrayState(BtnVisit->getBackground(), ex.hasWorshipFairy());
    }

    void onVisitClick() {
        if (ex.hasWorshipFairy()) showLocalTip("str_already_call_on");
        else claiming.send(PlatformBonusType::fairy, 0, {this, &FairyLayer::getBonusSucc});
    }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        // The panel is renewed before the award is shown over it, so it is up to date when the
        // award closes.
        showDay();
        QzTopLayer::getInstance()->ShowAwardLayer(reply.items, true);
    }

    UserDataEx& ex = *UserDataEx::shareInstance();
    PendingClaim claiming;
};

} // namespace

CCB_PANEL(FairyLayer)
