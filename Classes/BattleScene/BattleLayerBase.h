// The root of a battle's scene: what missions (BattleLayer) and duels (SportLayer) have in common. It loads,
// puts the world, the hero and the controls on stage, hands the player's input to the hero, keeps the clock,
// and sees to it that exactly one result reaches the server.
#pragma once

#include "BattleScene/BattleMapUnits.h"
#include "BattleScene/BattleUnitSprite.h"
#include "BattleScene/ResultPopups.h"
#include "BattleScene/SubLayer/BattleUILayer.h"
#include "Community/Control/PanelOpening.h"
#include "LoginLayer/RunningBattle.h"
#include "Network/Commands.h"
#include "engine/random.h"

#include <functional>

class HpBarLayer;

class BattleLayerBase : public Layer,
                        public RunningBattle,
                        public BattleOperateDelegate,
                        public BattleWorldDelegate,
                        public CCBBodyguardCompleteLayerDelegate {
public:
    kBattleType getBattleType() const { return battleType; }
    u32 getMissionId() const;

    // These three are null while it is loading.
    BattleMapUnits* getWorld() const { return world; }
    HeroSprite* getHero() const { return hero; }
    BattleUILayer* getHud() const { return hud; }

    Node* getMapLayer() override;
    void restartBattle() override {}
    bool onBackKey() override;

    bool showsAttackAreas = false; // for the developer's panel

protected:
    enum ZOrder { hudZ = 8, panelZ = 9, warningZ = 50, loadingZ = 130 };

    explicit BattleLayerBase(const MissionConf_t& mission);

    // Building it

    // Shows the loading screen, with the sheets of another player's hero too. When it has finished, these
    // five follow each other. Where the tables cannot show the world or the hero, the player goes back to the
    // town.
    void loadResource(const Fighter* guest = nullptr);
    virtual void createUI();
    virtual void createUnitHpBar() = 0;
    virtual UnitBaseConf heroRecord() const;
    virtual void prepareHero() {} // before he enters the world
    virtual void createbattle() = 0;

    template <class Bar> Bar* addBar(Bar* bar, Point topLeft) {
        bar->position = topLeft;
        return addChild(bar, hudZ);
    }

    // The fight

    virtual void onStart();
    virtual void showUnitHp(BattleUnitSprite* unit);
    virtual void hpWarning();
    virtual void stopHpWarning();
    void cancelAutoFight();

    void startClock(int seconds);
    virtual void showTime() = 0;

    virtual QzScaleButton* getPauseBt() const { return nullptr; } // without one, only the back key pauses
    void showPauseBox(const char* titleKey, const char* questionKey);
    virtual void onPause() = 0;
    virtual void onBack() = 0; // the player leaves from the pause

    // Its end

    virtual void onBattleEnd(); // it is decided; the outcome follows two slow seconds later
    virtual void battleWin() = 0;
    virtual void battleLose() = 0;
    void closeFight(); // before the result's panels; who has not won or lost by now never will

    // Sends the result now, or after the next login. Its reply, or a refusal, ends the wait.
    void beforeSendBattleResult(int result);
    virtual void sendBattleResult(int result) = 0;
    virtual u16 resultCommand() const = 0;
    virtual void onResultRefused() = 0;
    void acceptResult(); // the reply has come
    void onReConnect();
    bool isOnline() const;

    // A panel of another feature. Null, and the player is on his way to that one of the town, without it.
    Node* addPopup(const char* className, kUIMenuTag otherwise, const char* layout = "");
    void showRewards(bool won, const List<item_unit_t>& rewards, kUIMenuTag then, const char* layout = "");

    const MissionConf_t& mission;
    kBattleType battleType = BattleType::ordinary;
    SkillCodes skills;                // the hero's in this battle
    std::optional<int> pendingResult; // until it is answered
    int timeLeft = 0;                 // seconds

    BattleMapUnits* world = nullptr;
    HeroSprite* hero = nullptr;
    BattleUILayer* hud = nullptr;
    HpBarLayer* heroBar = nullptr;

private:
    void onEnter() override;
    void onExit() override;
    bool needsKeys() const;
    bool goesOnUnseen() const;
    void LoadcreateBattle();
    void update(float seconds);
    void updatelastTime();

    void directMoveOutside() override;
    void directTouchEnd() override;
    void onAttackTouchBegan() override;
    void onAttackTouchEnded() override;
    void onRollTouchBegan(QzRollButton* pad) override;
    void onSkillTouchBegan(QzRollButton* pad) override;
    void onAutoFightTouchBegan(QzToggleButton* toggle) override;
    void onComboSkillBegan(QzRollButton* pad) override;

    void endTaps();
    void doSoon(std::function<bool()> deed);
    void tryDeed();

    void flyItemToPortrait(u32 itemId, Point onScreen) override;
    void showComboSkill(bool ready) override { hud->ShowComboSkill(ready); }
    void onComboSkillOver() override;

    void onMpChange();
    void onAIPlaySkill(const int* slot);
    void onAIPlayComboSkill();
    void oneTickProtoRecived();
    void onRefused(const Refusal* refusal);
    void onBodyguardCompleteLayerGetBonus() override;

    void calmDown();
    void showEndFlash();

    bool attackPressed = false;
    double lastStrike = -1; // when it was pressed
    bool tapsOn = false;    // soon after the press before
    BattleUILayer::Direction walking{};
    std::function<bool()> awaited; // a roll or a skill that a blow holds up; true when it has begun
    double awaitedUntil = 0;

    Weak<Node> autoFightLayer, warningFrame;
    kUIMenuTag panelAfterRewards{};

    std::optional<u32> firstServerTime;
    float sinceKeepAlive = 0;
    Dice decoration;

    Observer hurt{"UNITHPCHANGE_NOTE", this, &BattleLayerBase::showUnitHp};
    Observer raged{"MP_CHANGE_NOTE", this, &BattleLayerBase::onMpChange};
    Observer skillUsed{"AI_SKILL_NOTE", this, &BattleLayerBase::onAIPlaySkill};
    Observer comboUsed{"COMBO_SKILL_USE_NOTE", this, &BattleLayerBase::onAIPlayComboSkill};
    Observer ended{"BATTLEEND_NOTE", this, &BattleLayerBase::onBattleEnd};
    Observer won{"BATTLEWIN_NOTE", this, &BattleLayerBase::battleWin};
    Observer lost{"BATTLELOST_NOTE", this, &BattleLayerBase::battleLose};
    Observer keptAlive{"KEEP_ALIVE_NOTE", this, &BattleLayerBase::oneTickProtoRecived};
    Observer reconnected{"BATTLERECONNECT_NOTE", this, &BattleLayerBase::onReConnect};
    Observer refused{"REFUSED_NOTE", this, &BattleLayerBase::onRefused};
};
