/*
 * Shows another player's caravan and leads from there into a duel, and from the duel back to town.
 * getUserInfo() stores the owner and whether the day's limit leaves room, then sends a request
 * whose reply fills the panel through showCaravan(). A tap sends the stored owner again, and the
 * battle starts only when that second reply reaches beginDuel(). The two result popups belong to
 * the battle's scene and share their way out through a common base.
 */
#include "Community/bodyguard/Interception.h"

#include "BattleScene/BattleEntry.h"
#include "BattleScene/ResultPopups.h"
#include "Community/Control/ItemView.h"
#include "Community/MenuTag.h"
#include "Community/Mission/FightStart.h"
#include "Network/OnlineManager.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBBodyguardPlayerLayer);

void CCBBodyguardPlayerLayer::getUserInfo(u32 owner, u32 interceptionsDone) {
    ownerId = owner;
    // This is settled before the request goes out, because showCaravan() reads it when the reply
    // comes.
    mayIntercept = interceptionsDone < EscortRules::interceptionsADay;
    OnlineManager::sharedManager()->userGetEscortUserInfo(ownerId);
}

void CCBBodyguardPlayerLayer::showCaravan(const cli_user_get_escort_user_info_out* caravan) {
    using namespace EscortRules;
    if (!caravan) return;
    const u32 stopped = countOf(interceptions, caravan->taken);

    Picture->setPicture(caravanPicture(caravan->quality));
    lblName->text = fitToShow(caravan->nick);
    lblLv->text = LocalLanguage::formatLocalString("starcalc_17", caravan->level);
    lblFightValue->text = std::to_string(caravan->fight_point);
    lblKeapTime->text = formatText("%d/%d", stopped, interceptionsOfACaravan);
    Load->show(caravan->level, caravan->quality, caravan->taken);
    // Two limits must both leave room: the player's own for the day and the caravan's. A caravan
    // stopped as often as is allowed loses the button even if the player has tries left.
    btnIntercept->visible = mayIntercept && stopped < interceptionsOfACaravan;
}

// What it shows is no longer so, or never came.
void CCBBodyguardPlayerLayer::onRefused(const Refusal* refusal) {
    // Refusals of other commands leave the panel open.
    if (refusal && (refusal->command == Cmd::getEscortOwner || refusal->denies(Cmd::startInterception)))
        removeFromParent();
}

void CCBBodyguardPlayerLayer::onIntercept() {
    if (mayFight({.room = true})) OnlineManager::sharedManager()->userStartKeapHorse(ownerId);
}

void CCBBodyguardPlayerLayer::beginDuel(const cli_user_start_arena_battle_out* reply) {
    if (reply) enterDuel(BattleType::interception, fighterOf(*reply));
}

// How it has ended, in the battle's scene

namespace {

class InterceptResultLayer : public PanelBase<GrayLayer> {
    using Self = InterceptResultLayer;
    CCB_SELECTORS(onSure)

    void loadLayer() override { touch(-20, -21); }

    void onSure() { returnToTown(MenuTag::escort); }
};

// The result classes are local to this file, so outside code handles them through
// InterceptWinPopup and InterceptLosePopup, whose setters bring in the loot or the description.
class CCBInterceptWinLayer : public LayoutPanel<CCBInterceptWinLayer, InterceptResultLayer>,
                             public InterceptWinPopup {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBInterceptWinLayer.ccbi";

    void setLoot(item_unit_t loot) override { sprGet->setItem(loot.item_id, int(loot.count)); }

private:
    CCB_NODES(ItemView, sprGet)
};

class CCBInterceptLoseLayer : public LayoutPanel<CCBInterceptLoseLayer, InterceptResultLayer>,
                              public InterceptLosePopup {
public:
    static constexpr auto layoutFile = "Bodyguard/CCBInterceptLoseLayer.ccbi";

    void setDescription(const std::string& text) override { lblDesc->text = text; }

private:
    CCB_NODES(Label, lblDesc)
};

} // namespace

CCB_PANEL(CCBInterceptWinLayer);
CCB_PANEL(CCBInterceptLoseLayer);
