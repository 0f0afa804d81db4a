// The temple of endless waves: its window, which shows how far the day's run has come and starts the fight,
// and the two popups with which the fight ends.

#include "BattleScene/BattleEntry.h"
#include "BattleScene/ResultPopups.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/CCBIntroduction.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/RewardSlots.h"
#include "Community/MenuTag.h"
#include "Community/Mission/FightStart.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Raid.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/PastimeRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/progress.h"

#include <ranges>

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// The count used is capped before the subtraction. The numbers are unsigned, so one revive too
// many would otherwise show a huge number instead of 0.
std::string revivesLeftText(u32 used) {
    return formatLocalString(
        "str_x_count", Temple::mostRevives - std::min(used, Temple::mostRevives), Temple::mostRevives);
}

// Works on run, a copy of the server's last answer. ask() requests it, onGetKillMonsterInfo stores
// and draws it, and onFight decides by it whether to refuse, to sell a life or to start. A
// purchase changes the copy directly, and a refusal by the server has it fetched again.
class LimiteLessMissionActiveLayer : public LayoutPanel<LimiteLessMissionActiveLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBLimiteLessMission/LimiteLessMissionActiveLayer.ccbi";

private:
    using enum Temple::State;

    CCB_NODES(Node, Backdrop, sprHead)
    CCB_NODES(Sprite, Face)
    CCB_NODES(Progress, Bar)
    CCB_NODES(Label, lblRelifeTime, lblCurrentTurn, lblDesc, LblMarker)
    CCB_NODES(RewardSlots, NextReward)
    CCB_NODES(ControlButton, btnFight)
    CCB_SELECTORS(onDetail, onFight, onGet)
    CCB_OBSERVE("GET_KILLMONSTER_NOTE", onGetKillMonsterInfo)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)
    CCB_RENEW(ask())

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 1);
        coverScreen(Backdrop);
        Face->setPicture(formatText("headicon/headicon_%d.png", UserData::sharedInstance()->hero->roleId));
        const CommunityLayer* const town = GameManager::sharedInstance()->getCommunityLayer();
        // Without a town layer nothing is offered.
        offersRewards = town && town->getisFromMission();
    }

    void ask() { online.userGetTempleActivityInfo(); }

    void onGetKillMonsterInfo(const cli_user_get_temple_activity_info_out* reply) {
        if (!reply) return;
        run = *reply;
        isTold = true;
        // The bar's share, the next prize and the search for unclaimed prizes all count on a wave
        // within the temple's range.
        run.wave = std::min(run.wave, Temple::waves);
        lblRelifeTime->text = revivesLeftText(run.revives_used);
        // Grey is only a look: the button still takes presses, so that onFight can tell the
        // reason.
        CommonUtility::setNodeGrayState(btnFight->getBackground(), run.temple_state != open);
        refreshProgress();

        // Tier 0 is the prize of wave 1. After 3 waves, bits 0, 1 and 2 are looked at.
        const auto isUnclaimed = [this](u32 tier) { return !hasBit(run.wave_prizes_claimed, tier); };
        // The exchange stands first, so the first answer uses up the offer even when no prize is
        // left to claim. Later answers, such as the one after a refusal, do not open the popup
        // again.
        if (std::exchange(offersRewards, false) &&
            std::ranges::any_of(std::views::iota(0u, run.wave), isUnclaimed))
            addChild(CCBDefine::createCCBNode("CCBDharmaReward"), 1);
    }

    void refreshProgress() {
        const float share = float(run.wave) / Temple::waves;
        const bool isThrough = run.wave == Temple::waves;
        Bar->percentage = share * 100;
        // Puts the head at the end of the filled part, taking the bar's x as its left edge: at
        // half of the waves it stands half the bar's width further right.
        sprHead->position.x = Bar->position.x + share * Bar->getBoundingBox().width;
        lblCurrentTurn->text = std::to_string(run.wave);
        LblMarker->text = run.wave > 0 && !isThrough ? formatLocalString("str_x_wave", run.wave) : "";
        lblDesc->text = getLocalString(isThrough ? "str_sep_pass_dharma_tip" : "str_sep_next_reward_tip");
        NextReward->visible = !isThrough;
        // Prizes are counted by the wave that earns them, so after wave 4 the recipe of wave 5 is
        // shown.
        NextReward->showRecipe(Temple::prizeRecipe(Temple::wavePrize, run.wave + 1));
    }

    // Empty when he may fight, or buy himself another life.
    const char* refusalKey() const {
        // The clock is the server's time turned into local time, not that of the device.
        const std::tm now = Clock::local(UserDataEx::shareInstance()->serverTime);
        const bool isSpent = run.hp_ratio == 0 && run.revives_used >= Temple::mostRevives;
        // The order decides which reason is given: someone who has passed is told so even at
        // 23:55, when the fight is closed for the night as well.
        if (run.temple_state == notOpen) return "str_dharma_activity_tip";
        if (run.temple_state == passed || run.temple_state == alsoPassed) return "str_dharma_passed";
        // The last ten minutes of the day, from 23:50, count as ended whatever the state says.
        if (run.temple_state == ended || (now.tm_hour == 23 && now.tm_min >= 50))
            return "str_dharma_activity_ended";
        // With no life and no revives left, the day's run is over, and it gets the same words as a
        // passed one.
        return isSpent ? "str_dharma_passed" : "";
    }

    void onFight() {
        // Before the first answer a press only asks again; the player has to press once more when
        // it has come.
        if (!isTold) return ask();
        QzTopLayer& overlay = *QzTopLayer::getInstance();
        if (run.temple_state > notOpen) {
            return;
        } else if (const char* const key = refusalKey(); *key) {
            overlay.ShowTip(getLocalString(key));
        } else if (run.hp_ratio > 0) {
            beginFight();
        } else if (mayFight(FightNeeds::of(MissionId::temple))) {
            // Whether he may fight at all is settled before a life is offered, so that he does not
            // pay gold for a fight he cannot begin.
            overlay.showOKCancelMsgBox(
                formatLocalString("str_dharma_revive_confirm", Temple::reviveGold(run.revives_used)),
                Align::centre,
                {},
                {},
                {},
                {this, &LimiteLessMissionActiveLayer::onBuy});
        }
    }

    void onBuy() {
        // The price is worked out from the same count as in the question, since revives_used goes
        // up only in onBuyComplete.
        if (checkPrice({ItemId::gold, Temple::reviveGold(run.revives_used)}, "str_lack_gold_confirm"))
            reviving.send([this] { return online.userReviveInActivity(); },
                          {this, &LimiteLessMissionActiveLayer::onBuyComplete});
    }

    void onBuyComplete() {
        // Count and life have to be updated before beginFight, which sends them. With one revive
        // used and no life, the fight starts with reviveCount 2 and full life.
        ++run.revives_used;
        run.hp_ratio = Temple::fullLife;
        lblRelifeTime->text = revivesLeftText(run.revives_used);
        beginFight();
    }

    void beginFight() {
        fight.send(MissionId::temple,
                   {.type = BattleType::temple,
                    .wave = int(run.wave),
                    .reviveCount = int(run.revives_used),
                    .lifePrecent = int(run.hp_ratio)});
    }

    // A refused fight or revive suggests that the copy in run is out of date, so it is fetched
    // anew. Refusals of other commands are ignored.
    void onRefused(const Refusal* refusal) {
        if (refusal && (refusal->denies(Cmd::battleStart) || refusal->denies(Cmd::reviveInTemple))) ask();
    }

    void onGet() {
        GameManager::sharedInstance()->showLayerWithMenuType(MenuTag::templeRewards, ShowSubLayerType::push);
    }

    void onDetail() {
        if (auto* const rules = addChild(CCBIntroduction::create(), 2))
            rules->setContent(kIntroductionType::temple, getPrority() - 21);
    }

    OnlineManager& online = *OnlineManager::sharedManager();
    // Changed by the server's answers and by onBuyComplete.
    cli_user_get_temple_activity_info_out run;
    bool isTold = false;        // how the run stands; until then he may be anywhere in it
    bool offersRewards = false; // by itself, once, after a battle
    PendingRequest reviving{Cmd::reviveInTemple, "USER_REVIVEINACTIVITY_NOTE"};
    FightStart fight{this};
};

// Has a single way out: back to the town, with the temple's window as the destination.
class LimiteLessWinLayer : public LayoutPanel<LimiteLessWinLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBLimiteLessMission/LimiteLessWinLayer.ccbi";

private:
    CCB_SELECTORS(onWin)

    void loadLayer() override { touch(-100, -101); }
    void onWin() { returnToTown(MenuTag::temple); }
};

// The battle hands itself over through setBattle, which fills in all the texts and the price.
// Until then there is no battle to revive or give up.
class LimiteLessLoseLayer : public LayoutPanel<LimiteLessLoseLayer, GrayLayer>, public TempleDefeatPopup {
public:
    static constexpr auto layoutFile = "CCBLimiteLessMission/LimiteLessLoseLayer.ccbi";

    void setBattle(LostBattle* lost) override {
        battle = lost;
        const u32 revives = lost->getReviveCount();
        // Kept, so that the label, the check of the gold and the request all use one and the same
        // price.
        price = Temple::reviveGold(revives);
        // The battle counts its waves from 0, the player from 1.
        lblWave->text = formatLocalString("str_xth_wave", lost->getCurrentWave() + 1);
        // Five for each revive: after three it reads 15.
        LblBlessing->text = formatLocalString("temple_blessing", revives * 5);
        lblTimes->text = revivesLeftText(revives);
        lblneedGold->text = formatLocalString("str_x_cost", price);
        // When the revives are used up, button and price go, and only the way back is left.
        btnRelife->visible = lblneedGold->visible = revives < Temple::mostRevives;
    }

private:
    CCB_NODES(Label, lblWave, lblTimes, lblneedGold, LblBlessing)
    CCB_NODES(ControlButton, btnRelife, btnRetrun)
    CCB_SELECTORS(onRelife, onRetrun)

    void loadLayer() override { touch(-100, -101); }

    void onRelife() {
        if (!canPay({ItemId::gold, price})) return showLocalTip("temple_too_little_gold");
        // The server is asked first; the fight goes on only in reviveInBattle, when it has agreed.
        reviving.send([this] { return OnlineManager::sharedManager()->userReviveInBattle(0, price); },
                      {this, &LimiteLessLoseLayer::reviveInBattle});
    }

    void reviveInBattle() {
        // The battle may be gone by the time the reply comes, hence the test. Removal stands last,
        // because it may end this popup's life.
        if (battle) battle->revive();
        removeFromParent();
    }

    void onRetrun() {
        // The popup does not remove itself here; it leaves the ending to the battle.
        if (battle) battle->giveUp();
    }

    Weak<LostBattle> battle;
    u32 price = 0;
    PendingRequest reviving{Cmd::reviveInBattle, "REVIVE_IN_BATTLE_NOTE"};
};

} // namespace

CCB_PANEL(LimiteLessMissionActiveLayer)
CCB_PANEL(LimiteLessWinLayer)
CCB_PANEL(LimiteLessLoseLayer)
