// The chapter map, the lists of missions, raids, treasures, the tower and teams.
#include "Community/Group/CCBGroupDetail.h"
#include "Community/Map/CCBCollectStarLayer.h"
#include "Community/Mission/CCBInviteFriendLayer.h"
#include "Community/Mission/CCBRaidTimesLayer.h"
#include "Community/Mission/CCBRaidsLayer.h"
#include "Community/Mission/CCBTowerRaidLayer.h"
#include "Community/Mission/RaidManager.h"
#include "Global.h"
#include "Network/Messages/Mission.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "tools/gallery/SampleStage.h"

namespace {

UserDataEx& progress() { return *UserDataEx::shareInstance(); }

// Writes the place and the progress into the shared user data. Call it before the panel is
// created, as the samples here do, so that the panel starts from these values.
void standAt(int map, int chapter, int furthestMission) {
    UserData::sharedInstance()->chapter = {map, chapter};
    progress().setMaxMission(furthestMission);
}

// furthestMission is written as map * 100 + number, so it has to belong to the same map: 305 goes
// with map 3.
void showMap(SampleStage& stage, int map, int furthestMission) {
    standAt(map, 1, furthestMission);
    // Two stars for each mission reached: 305 gives 5 * 2 = 10 beside the 21. From mission 11 of a
    // map on, the product would exceed 21. The cast is there because braces refuse an int that may
    // not fit an unsigned field.
    progress().normalStars[map] = {u32(furthestMission % 100 * 2), 21};
    stage.show(CCBDefine::createCCBNode("MapChapter"));
}

void showTower(SampleStage& stage, const cli_user_tower_out& state) {
    // The answer comes first, so the layer finds it when it asks for the tower's state.
    stage.answer(Cmd::getTower, state);
    stage.show(CCBDefine::createCCBNode("TowerActivityLayer"));
}

// The captain is named by id apart from the players, so that id should also occur in the list;
// nothing here checks it.
void showRoom(SampleStage& stage, u32 captain, const std::vector<team_member_t>& players) {
    cli_user_join_team_out room = {.team_id = 1, .mission_id = 80102, .leader_id = captain};
    // Copied element by element, since room.members need not be the same container type as the
    // vector passed in.
    room.members.assign(players.begin(), players.end());
    stage.show(CCBGroupDetail::create())->setContent(room, -30);
}

// Shared by the raid samples below. The rounds differ in their rewards, so a list of several
// rounds does not repeat one text.
const auto_battle_t raidRound = {302, 0, {{0, 8000}, {1, 2300}, {3, 328}, {20203, 5}, {21001, 2}}};
// Set against raidRound, the shared entries are larger or equal, such as 10700 for 8000, and
// entries 2 and 69001 are new. The tower sweep uses it too.
const auto_battle_t paidRaidRound = {
    302, 0, {{0, 10700}, {1, 2300}, {3, 618}, {20203, 7}, {21001, 4}, {2, 5}, {69001, 1}}};
// The longest of the three, with nine entries, to show how a round with many rewards is laid out.
const auto_battle_t richRaidRound = {
    302,
    0,
    {{0, 10700}, {1, 2300}, {2, 5}, {20001, 2}, {20203, 7}, {20701, 1}, {21001, 4}, {21101, 3}, {69001, 1}}};

} // namespace

SAMPLE(MapChapter) { showMap(stage, 1, 103); }
SAMPLE(MapChapter2) { showMap(stage, 2, 207); }
SAMPLE(MapChapter3) { showMap(stage, 3, 305); }
SAMPLE(MapChapter4) { showMap(stage, 4, 406); }
SAMPLE(MapChapter5) { showMap(stage, 5, 507); }

SAMPLE(CCBCollectStarLayer) {
    standAt(1, 1, 106);
    progress().normalStars[1] = {16, 21};
    // Set along with 16 stars of 21, so the layer is seen part of the way through instead of empty
    // or finished.
    progress().normalStarClaimed = 1;
    stage.show(CCBCollectStarLayer::create());
}

SAMPLE(CCBSelectMissionLayerNew) {
    // The furthest mission, 302, is also the last one in the answer below; keep the two in step
    // when either changes.
    standAt(3, 1, 302);
    stage.answer(Cmd::getMissions, {.chapter_id = 1, .map_id = 3, .missions = {{301, 3, 4}, {302, 2, 1}}});
    stage.show(CCBDefine::createCCBNode("CCBSelectMissionLayerNew"));
}

SAMPLE(CCBHardMissionLayerNew) {
    standAt(2, 1, 302);
    stage.answer(Cmd::getHardMissions,
                 {.chapter_id = 1, .map_id = 2, .missions = {{30201, 1, 1}, {30203, 3, 2}}});
    stage.show(CCBDefine::createCCBNode("CCBHardMissionLayerNew"));
}

SAMPLE(CCBEliteBossLayer) {
    standAt(4, 1, 404);
    // Elite progress is kept apart from the 404 set by standAt. 10304 matches the last mission in
    // the answer.
    progress().setMaxEliteMission(10304);
    stage.answer(Cmd::getBossMissions,
                 {.elite_left = 2,
                  .missions = {{10104, 3, 5}, {10107, 3, 2}, {10204, 2, 1}, {10207, 3, 1}, {10304, 1, 1}}});
    stage.show(CCBDefine::createCCBNode("CCBEliteBossLayer"));
}

SAMPLE(CCBTreasuresLayer) {
    progress().lastMainTask = 17;
    stage.show(CCBDefine::createCCBNode("CCBTreasuresLayer"));
}

// showOn puts the layer on the scene itself, so stage.show is not used here or in the next two
// samples.
SAMPLE(CCBRaidTimesLayer) { CCBRaidTimesLayer::showOn(stage.scene, 302); }
SAMPLE(CCBRaidTimesLayerTreasure) { CCBRaidTimesLayer::showOn(stage.scene, 90002); }

SAMPLE(CCBRaidTimesLayerTower) {
    // Both tower values must be set before showOn, which receives the mission's id and nothing
    // about the floors.
    progress().towerFloor = 1;
    progress().towerBest = 125;
    CCBRaidTimesLayer::showOn(stage.scene, 20001);
}

SAMPLE(CCBRaidsLayer) {
    stage.settlingTime = 8;
    // RaidManager is shared, so a raid still running is stopped first and the finished rounds are
    // shown without one.
    RaidManager::sharedInstance()->stopRaid();
    // The mission is dereferenced unchecked, so 302 must exist in the game data. The rounds carry
    // the same number.
    stage.show(CCBRaidsLayer::create())
        ->setBattleResult(*GameData::getBattleMission(302),
                          {raidRound, paidRaidRound, raidRound, richRaidRound});
}

SAMPLE(CCBRaidsLayerWaiting) {
    // The opposite of the sample above: the raid is started before the layer exists, and no
    // finished round is passed.
    RaidManager::sharedInstance()->startRaid(170, 3, 1);
    stage.show(CCBRaidsLayer::create())->setBattleResult(*GameData::getBattleMission(10204), {});
}

SAMPLE(RaidsNode) {
    RaidManager::sharedInstance()->startRaid(125, 3, 1);
    stage.show(CCBDefine::createCCBNode("RaidsNode"))->position = Global::_screen_middle;
}

SAMPLE(TowerActivityLayer) { showTower(stage, {.floor = 15, .top_floor = 31}); }
SAMPLE(TowerActivityLayerTop) { showTower(stage, {.floor = 121, .top_floor = 130, .resets = 1}); }
// Here the floor is one past the top floor, 151 after 150, whereas in the two samples above it
// lies below the top.
SAMPLE(TowerActivityLayerWon) { showTower(stage, {.floor = 151, .top_floor = 150}); }

SAMPLE(CCBTowerRaidLayer) {
    progress().towerBest = 31;
    // Prepared before the sweep is started, because sweep is what brings up the layer. The second
    // fight has rewards of other kinds than the first.
    stage.answer(Cmd::sweepTower, {.fights = {paidRaidRound, {20002, 0, {{4, 80}, {20001, 5}, {20002, 5}}}}});
    CCBTowerRaidLayer::sweep(62);
}

SAMPLE(TeamMissionLayer) {
    UserData::sharedInstance()->setredHearts(3);
    stage.show(CCBDefine::createCCBNode("TeamMissionLayer"));
}

SAMPLE(CCBInviteFriendLayer) {
    UserData::sharedInstance()->setredHearts(3);
    // Shortens the list of friends: the id fills two fields of the record, and the fields that are
    // the same for all three are fixed here.
    const auto friendOf = [](u32 id, u16 kind, const char* nick, u32 level, u32 fightPoints) {
        return friend_info_t{1, id, id, kind, said(nick), level, 0, fightPoints};
    };
    stage.answer(Cmd::getFriends,
                 {{friendOf(1, 1, "Plum Qiao", 34, 8120),
                   friendOf(2, 3, "Iron Niu", 41, 12950),
                   friendOf(3, 2, "白云客", 29, 6044)}});
    stage.show(CCBInviteFriendLayer::create());
}

SAMPLE(CCBGroupDetail) {
    // The other player leads: captain 7 is the first entry, while the user's own nickname stands
    // at 10001.
    showRoom(stage, 7, {{7, 41, 3, said("Iron Niu")}, {10001, 36, 2, UserData::sharedInstance()->nickname}});
}
SAMPLE(CCBGroupDetailCaptain) {
    // The same room seen by its leader, who is alone in it: captain and sole member are both
    // 10001.
    showRoom(stage, 10001, {{10001, 36, 2, UserData::sharedInstance()->nickname}});
}
