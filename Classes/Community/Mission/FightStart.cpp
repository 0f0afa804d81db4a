#include "Community/Mission/FightStart.h"

#include "BattleScene/BattleEntry.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "engine/node.h"

FightStart::FightStart(Node* panel) : panel(panel), request(Cmd::battleStart, "BATTLESTART_NOTE") {}

bool FightStart::send(u32 mission, BattleOptions battleOptions, Callback<> onGranted) {
    const auto ask = [&] {
        missionId = mission;
        options = std::move(battleOptions);
        granted = std::move(onGranted);

        const u32 fightPoints = UserData::sharedInstance()->hero->getFightPoint();
        const u32 friendId = options.companion ? options.companion->userId : 0;
        return OnlineManager::sharedManager()->userBattleStart(
            missionId, fightPoints, friendId != 0, friendId);
    };
    // This is a member of the panel, so it is there for as long as that is called.
    return request.send(ask, {panel, [this](Node*, const Payload& news) { onBeginFight(news); }});
}

void FightStart::onBeginFight(const Payload& news) {
    const auto* const start = news.as<cli_user_battle_start_out>();
    if (!start) return;

    reply = *start;
    if (granted) granted();
    else enter();
}

bool FightStart::enter() { return enterBattle(missionId, reply, options); }
