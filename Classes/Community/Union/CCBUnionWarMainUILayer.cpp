// The guild war while its boss is away: three cities, whose fall brings the boss nearer.
#include "Community/Control/CCBIntroduction.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Community/MenuTag.h"
#include "Community/Mission/FightStart.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Boss.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GiftItemConf.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/BossRules.h"
#include "UserData.h"
#include "engine/control_button.h"
#include "engine/progress.h"
#include "engine/timers.h"

using namespace BossRules;

namespace {

// The town's head block hears the answer, and opens the window for the war's state.
class CCBUnionWarActivityUILayer : public LayoutPanel<CCBUnionWarActivityUILayer, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionWarActivityUi.ccbi";

private:
    CCB_SELECTORS(onUnionWar, onUnionWarNext)

    void onUnionWar() { OnlineManager::sharedManager()->userUnionBossStateAndRank(); }
    void onUnionWarNext() { GuildViews::inform("coming_soon"); }
};

// Lets the player choose a city and attack it, and follows the guild's common progress. selectCity
// sets the mission that onAttack starts. The progress is asked for at each renewal and by a timer,
// and the answer reaches UnionWarIntegralChange, which decides whether the cities count as fallen.
class CCBUnionWarMainUILayer : public LayoutPanel<CCBUnionWarMainUILayer, GuildWindow> {
public:
    static constexpr auto layoutFile = "Union/CCBUnionWarMainUi.ccbi";

private:
    CCB_NODES(Label, UseTimes, lblprocess1)
    CCB_NODES(Progress, process)
    CCB_NODES(Node, Fallen)
    CCB_NODES(ControlButton, btnAttack)
    CCB_NODES(RewardSlots, Prizes, Gifts)
    CCB_NUMBERED(Label, CityName, 1, 3)
    CCB_NUMBERED(Node, Chosen, 1, 3)
    CCB_SELECTORS(onLevelone, onLeveltwo, onLevelthree, onAttack, onDonate, onPlayIntroduce)
    CCB_OBSERVE("GET_UNION_DETAIL_OK", UnionWarIntegralChange)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)
    CCB_RENEW(UnionWarIntegralChange(); askForProgress())

    static UserData& user() { return *UserData::sharedInstance(); }
    // Cities count from 1 and their missions follow one another: city 1 is firstCity, city 3 is
    // firstCity + 2.
    static u32 missionOf(int city) { return firstCity + city - 1; }

    void loadLayer() override {
        GuildWindow::loadLayer();
        // The numbered nodes are indexed from 1, so the loop includes size() itself.
        for (int city = 1; city <= CityName.size(); ++city)
            if (const MissionConf_t* const mission = GameData::getBattleMission(missionOf(city)))
                CityName[city]->text = mission->name;
        // Below the war's level this shows the tip and chooses nothing, so selectedMission stays
        // 0.
        selectCity(1);
        // Other members' fights move the progress too, so it is asked for again while the window
        // is open.
        schedule(this, &Self::askAgain, every(60));
    }

    void askForProgress() { OnlineManager::sharedManager()->userGetUnionDetailInfoWithUnionId(); }

    void askAgain() {
        // Needs its name: an unnamed object would end with its own statement, before the request
        // is made.
        const Unasked poll;
        askForProgress();
    }

    void UnionWarIntegralChange() {
        lblprocess1->text = std::to_string(user().ex->warProgress) + "%";
        process->percentage = user().ex->warProgress;
        // More than a picture, for onAttack reads this flag to decide between asking and fighting.
        // At full progress the cities still do not count as fallen if the server has said they are
        // open.
        Fallen->visible = user().ex->warProgress >= 100 && !areCitiesOpen;
        UseTimes->text = std::to_string(user().ex->warAttacks);
    }

    void onLevelone() { selectCity(1); }
    void onLeveltwo() { selectCity(2); }
    void onLevelthree() { selectCity(3); }

    void selectCity(int city) {
        // This also keeps a player of too low a level from fighting: without a chosen city
        // onAttack sends no fight.
        if (user().hero->getLV() < guildWarLevel) return showLocalTip("union_tip_activity_lv_limit");
        const MissionConf_t* const mission = GameData::getBattleMission(missionOf(city));
        if (!mission) return;

        selectedMission = mission->ID;
        for (int other = 1; other <= Chosen.size(); ++other) Chosen[other]->visible = other == city;
        setBottomInfo(*mission);
        CommonUtility::createButtonEffect(btnAttack, btnAttack->getBounds());
    }

    void setBottomInfo(const MissionConf_t& mission) {
        const auto append = [](std::vector<item_unit_t>& items, const std::vector<itemDrop_t>& drops) {
            for (const itemDrop_t& drop : drops) items.push_back({drop.item_id, u32(drop.count)});
        };
        std::vector<item_unit_t> prizes, gifts;
        append(prizes, mission.passPrize);
        // A mission may have no gift; the list then stays empty, and the slots are still filled
        // anew so that nothing of the last city remains.
        if (const MissionGift_t* const gift = GameData::pGiftItemConf->getMissionGift(mission.passGiftID))
            for (const GiftGroup_t& group : gift->groups) append(gifts, group.items);
        Prizes->show(prizes);
        // Merged, because the same item can stand in several groups. The prizes come from a single
        // list and are shown as they are.
        Gifts->show(QzTopLayer::mergeItemUnit(gifts));
    }

    // Once the cities have fallen the war's state decides: it opens the boss's window, or they are open
    // still.
    void onAttack() {
        if (Fallen->visible)
            asking.send([] { return OnlineManager::sharedManager()->userUnionBossStateAndRank(); },
                        {this, &Self::onWarState});
        else if (user().ex->warAttacks >= attacksPerDay) showLocalTip("union_tip_attack_times_limit");
        else if (selectedMission == 0) showLocalTip("union_tip_attack_chengchi");
        else fight.send(selectedMission);
    }

    void onWarState(const Payload& news) {
        const auto* const war = news.as<cli_guild_wareve_state_out>();
        // An answer without content counts as not open, so no fight follows from it.
        areCitiesOpen = war && war->state == citiesAreOpen;
        if (!areCitiesOpen) return;
        // Has to come before onAttack: it hides Fallen, and with Fallen still visible onAttack
        // would ask for the state again instead of going on to the fight.
        UnionWarIntegralChange();
        onAttack();
    }

    // Another member may have won the last city meanwhile.
    void onRefused(const Refusal* refusal) {
        // The event is not limited to this window's fights, so refusals of other commands are
        // passed over.
        if (!refusal || !refusal->denies(Cmd::battleStart)) return;
        // From here the progress alone decides again. Fallen itself changes when the answer to the
        // following request arrives.
        areCitiesOpen = false;
        askAgain();
    }

    void onDonate() { GuildViews::open(MenuTag::guildDonations); }

    void onPlayIntroduce() {
        if (auto* const rules = addChild(CCBIntroduction::create(), 129))
            rules->setContent(kIntroductionType::guildWar, buttonPriority - 10);
    }

    // 0 as long as no city is chosen; onAttack then shows a tip.
    u32 selectedMission = 0;
    bool areCitiesOpen = false; // by the war's state, however far they have been won
    PendingRequest asking{Cmd::getGuildBoss, "UNOIN_WAR_GROUP_REWARD_STATE"};
    FightStart fight{this};
};

} // namespace

CCB_PANEL(CCBUnionWarActivityUILayer)
CCB_PANEL(CCBUnionWarMainUILayer)
