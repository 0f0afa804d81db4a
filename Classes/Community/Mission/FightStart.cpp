/*
 * Checks on the client whether the player may fight, asks the server to start the battle, and
 * stages it when the reply comes. What send() was given is kept in members, onBeginFight() adds
 * the reply, and enter() builds the battle from all of these, so enter() has its data only after a
 * reply has arrived. A send() while an earlier one still waits is dropped, and neither callback is
 * called.
 */
#include "Community/Mission/FightStart.h"

#include "BattleScene/BattleEntry.h"
#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/MenuTag.h"
#include "Community/Mission/RaidManager.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "Rules/MissionRules.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

FightNeeds FightNeeds::of(u32 missionId) {
    return {.energy = MissionRules::energyFor(missionId), .room = true};
}

static void offerToOpenBag() {
    const auto open = [](QzTopLayer*) {
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::bag, ShowSubLayerType::push);
    };
    QzTopLayer::getInstance()->showOKCancelMsgBox(getLocalString("bag_full_tip"),
                                                  Align::centre,
                                                  getLocalString("default_title"),
                                                  getLocalString("fight_open_bag"),
                                                  getLocalString("default_cancel_text"),
                                                  {QzTopLayer::getInstance(), open});
}

// The order is raid, energy, bag, and the first check to fail ends it, so the player gets one
// message at most. canRaid() shows its own.
bool mayFight(const FightNeeds& needs) {
    const UserData& user = *UserData::sharedInstance();
    if (!RaidManager::sharedInstance()->canRaid()) return false;
    if (user.getEnery() < needs.energy) {
        CCBGetGuideLayer::showGetGuideLayer(GuideType::energy, getLocalString("mission_tip10"));
        return false;
    }
    if (!needs.room || !user.isBagFull()) return true;
    offerToOpenBag();
    return false;
}

FightStart::FightStart(Node* panel) : panel(panel), request(Cmd::battleStart, "BATTLESTART_NOTE") {}

void FightStart::send(u32 mission, BattleOptions battleOptions, Callback<> onGranted, Callback<> onFailed) {
    if (request.isWaiting()) return;

    // The members change only when this runs, so a send() that mayFight() bars leaves the former
    // fight's data as it was.
    const auto ask = [&] {
        missionId = mission;
        options = std::move(battleOptions);
        granted = std::move(onGranted);
        // Copied, not moved, because the end of send() still needs onFailed after this.
        failed = onFailed;

        const u32 fightPoints = UserData::sharedInstance()->hero->getFightPoint();
        const u32 friendId = options.companion ? options.companion->userId : 0;
        return OnlineManager::sharedManager()->userBattleStart(
            missionId, fightPoints, friendId != 0, friendId);
    };
    // This is a member of the panel, so it is there for as long as that is called.
    const Callback<const Payload&> begin{panel, [this](Node*, const Payload& news) { onBeginFight(news); }};
    if (!mayFight(FightNeeds::of(mission)) || !request.send(ask, begin, onFailed)) onFailed();
}

void FightStart::onBeginFight(const Payload& news) {
    const auto* const start = news.as<cli_user_battle_start_out>();
    if (!start) return;

    // A copy, since with `granted` the panel calls enter() later, when this message may be gone.
    reply = *start;
    if (granted) granted();
    else if (!enter()) failed();
}

bool FightStart::enter() { return enterBattle(missionId, reply, options); }
