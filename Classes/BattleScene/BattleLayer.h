// The battle of a mission: story, elite and treasure, the tower, the temple, the great bosses. The fight is
// in BattleLayer.cpp; what follows it, from the report to the way back, in BattleLayerResults.cpp.
#pragma once

#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayerBase.h"
#include "BattleScene/Results/CCBPanelVictoryNew1.h"
#include "BattleScene/Results/PrizeGames.h"
#include "Community/Control/PendingRequest.h"
#include "Community/MenuTag.h"
#include "Network/Messages/Battle.h"
#include "Network/Messages/Boss.h"
#include "Network/Messages/Raid.h"

class BossHpBarLayer;
class MissionHud;
class PartnerHpBarLayer;
struct TaskConfig_t;

class BattleLayer : public BattleLayerBase,
                    public MissionScene,
                    public LostBattle,
                    public CCBPanelVictoryDelegate,
                    public CCBPanelCardSelectNewDelegate {
public:
    // It loads once it has its configuration; the opening battle, which has none, at once. For an unknown
    // mission there is no layer, and the player is led back to the town.
    static BattleLayer* create(u32 missionId);
    void setConfig(const cli_user_battle_start_out& reply, const BattleOptions& options) override;

    // Into how many coloured layers a boss's life is split.
    static int checkAndReturnBosslen(u32 missionId, int towerFloor, int wave);

    bool getNewRecordInTower() const { return options.newRecordInTower; }

    // For the defeat panels
    int getCurrentWave() const override;
    int getReviveCount() const override { return options.reviveCount; }
    void revive() override;
    void giveUp() override;

    // For the game around it
    void restartBattle() override;
    void onBattleWin(const cli_user_battle_over_out& reply) override;
    void onBattleLose(u32 missionType) override;
    void onTowerBattleLose() override { returnToTown(panelAfterDefeat); }
    void onTempleWin() override;
    void onTeamBattleEnd(bool won, const List<item_unit_t>& rewards) override;
    void onGetCardPrize(const item_unit_t& prize, bool bagFull) override;

    // Nothing in the game calls these: the developer's panel, and the great wheel in the victory panel's
    // place.
    void onShowAttackRect();
    void onTowerBattleWin(const std::vector<item_unit_t>& prizes, u32 price);
    void onBattleFirstWin();

private:
    static constexpr int waveCleared = 3; // a result beside those of BattleReport, and not a final one
    enum class Deed { begun, completed, failed, quit };

    explicit BattleLayer(const MissionConf_t& mission);

    bool isOpening() const { return getMissionId() == MissionId::opening; }
    bool isTemple() const;

    // Building it
    void createUI() override;
    void createUnitHpBar() override;
    int bossLayers() const;
    UnitBaseConf heroRecord() const override;
    void prepareHero() override;
    void createbattle() override;
    void createPartnerSprite();

    // The fight
    void onStart() override;
    void showTutoria();
    void setBattleStop(const bool* stopped);
    void onUIVisable(const bool* shown);
    void showUnitHp(BattleUnitSprite* unit) override;
    void updateProcess();
    void onBattleStageEnd(const int* stage);
    void onKillCount();
    void showTime() override;
    void hpWarning() override;
    void stopHpWarning() override;
    void onMedicine();
    void onUseMedicine();
    void holdUpNoLonger();
    void showExits(bool shown);

    // The temple's waves
    void showWave();
    void onWaveEnd();
    void onWaveEndCbk(const cli_user_one_wave_end_out* reply);
    void onLimiteStart();
    void onWaveBegins(int wave) override;

    // Its end
    QzScaleButton* getPauseBt() const override;
    void onPause() override {
        showPauseBox("str_exit_fight", isTemple() ? "str_exit_temple_confirm" : "str_exit_fight_confirm");
    }
    void onBack() override;
    void exitGame();
    void onBattleEnd() override;
    void battleWin() override;
    void battleLose() override;
    bool isReported() const { return pendingResult.value_or(waveCleared) != waveCleared; }
    void report(BattleReport::Result result); // once
    void sendBattleResult(int result) override;
    u16 resultCommand() const override;
    void onResultRefused() override;
    u32 bossKind() const;
    void onBossDamageCounted();
    void onWorldBossOverNotice(const cli_user_world_boss_over_noti_out* news);
    void onTDStatistics(Deed deed);

    // After a victory
    void showVictoryPanel();
    void onPanelVictoryDial(u32 price, int slot) override;
    void onPanelVictoryReturn() override;
    void onPanelVictoryClose() override;
    void onPanelCardSelectNewSlotClick(u32 price, u32 turn) override { onPanelVictoryDial(price, int(turn)); }
    void onPanelCardSelectNewClose() override { returnToTown(); }
    void onPanelCardSelectNewReturn() override { showExits(false); }
    void battleRestart(const Payload& news);

    BattleOptions options;
    std::vector<item_unit_t> dropLimits, thiefPrizes;

    MissionHud* missionHud = nullptr;
    BossHpBarLayer* bossBar = nullptr;
    PartnerHpBarLayer *partnerBar = nullptr, *friendBar = nullptr;

    std::optional<cli_user_one_wave_end_in> waveToTell; // until the server has counted it
    BattleReport told; // made at its end, once: it is sent again when the reply is lost
    u32 medicinesUsed = 0;
    const TaskConfig_t* killTask = nullptr; // the followed task, if it asks for kills
    int analyticsNumber = 0;                // the tower's floor, or the temple's wave from 1

    VictoryResult victory;
    Weak<Node> bossResult;
    Weak<CCBPanelVictoryNew1> victoryPanel;
    Weak<CCBPanelDialSelect> dialPanel;
    kUIMenuTag panelAfterDefeat = MenuTag::none;
    PendingRequest restarting{Cmd::battleStart, "BATTLESTART_NOTE"};

    Observer stopped{"BATTLE_STOP_NOTE", this, &BattleLayer::setBattleStop};
    Observer tutorialDue{"BATTLETUTORIA_NOTE", this, &BattleLayer::showTutoria};
    Observer storyTold{"BATTLEUIVISABLE_NOTE", this, &BattleLayer::onUIVisable};
    Observer stageEnded{"BATTLE_STAGE_END_NOTE", this, &BattleLayer::onBattleStageEnd};
    Observer killed{"KILLMONSTER_NOTE", this, &BattleLayer::onKillCount};
    Observer medicineWanted{"AI_EAT_MED_NOTE", this, &BattleLayer::onUseMedicine};
    Observer partnerWanted{"BATTLEADDPARTNER_NOTE", this, &BattleLayer::createPartnerSprite};
    Observer waveEnded{"USER_ONEWAVE_NOTE", this, &BattleLayer::onWaveEnd};
    Observer waveCounted{"USER_ONEWAVECBK_NOTE", this, &BattleLayer::onWaveEndCbk};
    Observer bossHurt{"USER_WORLD_BOSS_BTL_OVER_NOTE", this, &BattleLayer::onBossDamageCounted};
    Observer bossGone{"USER_WORLD_BOSS_OVER_NOTI_NOTE", this, &BattleLayer::onWorldBossOverNotice};
};
