/*
 * Checks that a battle can be staged, switches the scene, and hands the new root layer what it
 * needs. The entries run their checks before the switch, because a refusal must leave the player
 * in the scene he is in. The root layer is then fetched back from GameManager through a narrow
 * interface, MissionScene or DuelScene, so nothing here depends on the concrete layers. On the way
 * out the battle is left first, and only then is the town told which panel to open.
 */
#include "BattleScene/BattleEntry.h"

#include "Community/CommunityLayer.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Arena.h"
#include "Network/Messages/Battle.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ResourcesManager.h"
#include "Utility/ForeignText.h"

static bool refuseBattle() {
    showLocalTip("str_battle_refused");
    return false;
}

static bool hasKnownLook(const Fighter& fighter) {
    return ResourcesManager::getUnitResConf(fighter.unit.resourceId) != nullptr;
}

bool enterBattle(u32 missionId, const cli_user_battle_start_out& reply, const BattleOptions& options) {
    GameManager* const game = GameManager::sharedInstance();
    if (!GameData::getBattleMission(missionId)) return refuseBattle();
    if (options.companion && !hasKnownLook(*options.companion)) return refuseBattle();

    game->enterBattleLayer(int(missionId));
    // The scene has switched by now, so the answer stays true even when there is no layer to
    // configure.
    if (auto* const scene = game->getBattleLayer<MissionScene>()) scene->setConfig(reply, options);
    return true;
}

bool enterBossBattle(kBattleType type) {
    return enterBattle(
        type == BattleType::guildBoss ? MissionId::guildBoss : MissionId::worldBoss, {}, {.type = type});
}

bool enterDuel(kBattleType type, const Fighter& opponent) {
    GameManager* const game = GameManager::sharedInstance();
    if (!GameData::getBattleMission(MissionId::duel) || !hasKnownLook(opponent)) return refuseBattle();

    game->replaceScene(SceneType::pvpBattle);
    if (auto* const scene = game->getBattleLayer<DuelScene>()) scene->loadLayer(type, opponent);
    return true;
}

Fighter fighterOf(const cli_user_start_arena_battle_out& reply) {
    // The attributes come by position, 0 for outAttack up to 8 for addHurt, so this list must
    // follow the order in the reply.
    const auto& attrs = reply.battle_attrs;
    // One role fills both unitId and resourceId; enterDuel later checks the latter.
    const u32 role = knownRole(reply.unit_id);
    return {.userId = reply.user_id,
            .unit = {.unitId = role,
                     .name = fitToShow(reply.nick),
                     .level = reply.level,
                     .maxHP = reply.hp,
                     .outAttack = attrs[0],
                     .outDef = attrs[1],
                     .inAttack = attrs[2],
                     .inDef = attrs[3],
                     .crit = attrs[4],
                     .toughness = attrs[5],
                     .recoverHP = attrs[6],
                     .reduceHurt = attrs[7],
                     .addHurt = attrs[8],
                     .resourceId = role},
            .skills = reply.skills,
            .followers = reply.followers,
            .fightPoints = reply.fight_points};
}

void returnToTown(kUIMenuTag panel) {
    GameManager* const game = GameManager::sharedInstance();
    game->exitBattleLayer();
    // Without a town layer at this moment the wish for a panel is dropped.
    if (CommunityLayer* const town = game->getCommunityLayer()) town->panelAfterBattle = panel;
}

void abandonBattle() {
    returnToTown();
    refuseBattle();
}
