// The world of one fight: its map, everybody on it, and the rule that says when it is won or lost. It knows
// nothing of the HUD or the server. Its layer calls battleMapUpdate() once a frame, and hears:
//
//     "UNITHPCHANGE_NOTE"        with the unit
//     "KILLMONSTER_NOTE"
//     "BATTLE_STAGE_END_NOTE"    with the index of the stage that was cleared
//     "USER_ONEWAVE_NOTE"        a wave of the temple was; the next waits for nextWaveStart()
//     "BATTLEADDPARTNER_NOTE"    the follower has fallen, and may come back now
//     "BATTLEUIVISABLE_NOTE"     false while a story clip plays, true when it has finished
//     "BATTLEEND_NOTE"           with "1" or "0": the fight is decided, also by the clock. Two slow seconds
//     later: "BATTLEWIN_NOTE", "BATTLELOST_NOTE"
#pragma once

#include "BattleScene/BattleConfig.h"
#include "Network/BattleReport.h"
#include "Tutorial/MovieClip.h"
#include "engine/layer.h"
#include "engine/notifications.h"

#include <bitset>

struct MissionConf_t;
class AiUnitSprite;
class BattleCamera;
class BattleLoot;
class BattleUnitSprite;
class ComboControl;
class GoForwardTip;
class HeroSprite;
class Missiles;
class MonsterContainer;
class MonsterWaves;
class Terrain;
class TrapContainer;
class UnitContainer;

// What the world asks of the layer that shows it.
class BattleWorldDelegate {
public:
    virtual void flyItemToPortrait(u32 /*itemId*/, Point /*onScreen*/) {}
    virtual void onWaveBegins(int /*wave*/) {} // from 0; for the analytics, as the one before is completed
    virtual void showComboSkill(bool /*ready*/) {} // once a second
    virtual void onComboSkillOver() {}             // the buttons come back

protected:
    virtual ~BattleWorldDelegate() = default;
};

// Whoever stops the world lifts only his own stop.
enum class StopReason { hint, tutorial, story };

class BattleMapUnits : public Layer, public MovieOver {
public:
    enum class State { fighting = 1, won, lost };

    // The sheets must be loaded (BattleCacheManager). Null when the mission has no stage or no scene.
    static BattleMapUnits*
    create(const MissionConf_t& mission, kBattleType type, BattleWorldDelegate* delegate = nullptr);
    ~BattleMapUnits() override;

    const MissionConf_t& mission;
    const kBattleType battleType;

    // Setting it up. Each unit gets its type here. What the tables cannot show is not made: null.

    void setConfig(std::vector<item_unit_t> dropLimits, std::vector<item_unit_t> thiefPrizes);
    void setCurrentWave(int wave); // of the temple; loads its sheets
    void createSelf(HeroSprite* hero);
    BattleUnitSprite* createPartner(UnitBaseConf record, int skillLevel, int quality);
    BattleUnitSprite* createFriend(UnitBaseConf record, const SkillCodes& skills);
    BattleUnitSprite* createEmeryHero(UnitBaseConf record, const SkillCodes& skills);
    BattleUnitSprite* createEmeryPartner(UnitBaseConf record, int skillLevel, int quality);
    BattleUnitSprite* createWorldBoss(UnitBaseConf record); // the guild's, if the battle's type says so
    void takePlaces(); // all as they will stand in the first frame, which a countdown holds up

    // Running it

    void battleMapUpdate(float seconds); // a frame of no length moves nothing
    bool getisStop() const { return stops.any(); }
    bool isStoppedBy(StopReason reason) const { return stops[std::size_t(reason)]; }
    void setisStop(StopReason reason, bool stopped);
    void onMovieOver(bool finished) override;
    void nextWaveStart();
    void decide(bool won); // what comes first stands: a death, or the layer's clock
    void breakOff();       // at once, without a word or an outcome; nothing after an end
    void revive();         // after a defeat
    void collectAllItems();
    void setAttacRectShow(bool shown); // for the debug panel

    // How it stands

    State getState() const { return state; }
    bool isFighting() const { return state == State::fighting; }
    bool isDecided() const { return decided; }
    bool isOver() const; // decided, or between two waves of the temple
    int getCurrentWave() const;
    int getStageIndex() const;
    int getFrameCount() const { return frameCount; }
    double getSeconds() const { return secondsFought; } // no pause counts
    float getMapLength() const;
    u32 getKillsOf(u32 monsterId) const;
    i64 getBossHurHp() const;
    BattleReport makeReport() const; // all but the result and the medicines; experience within its limit

    HeroSprite* getHero() const { return hero; }
    BattleUnitSprite* getPartner() const; // while it lives
    BattleUnitSprite* getEnemyHero() const { return enemyHero; }
    BattleWorldDelegate* getDelegate() const { return delegate; }

    // Its parts, for each other and for the units

    UnitContainer& ownUnits() const;
    MonsterContainer& monsters() const;
    TrapContainer& traps() const;
    Terrain& terrain() const;
    BattleCamera& camera() const;
    MonsterWaves& waves() const;
    Missiles& missiles() const;
    BattleLoot& loot() const;

    // What they tell it

    void addMonster(AiUnitSprite& monster, int z); // where it stands, facing the hero
    void checkWin(const BattleUnitSprite& slain);
    void onWinNotice();
    void removeBattleUnit(BattleUnitSprite& unit); // its body has faded
    void beginComboSkill();
    bool isKillCountReached() const;

    // What lies in front of what.
    enum Depth : int {
        trapZ = 4,
        monsterZ,
        thiefZ,
        bossZ,
        companionZ,
        heroZ,
        hitEffectZ = heroZ,
        missileZ = 12,
        dropZ,
        tipZ,
    };

protected:
    void onExit() override;

private:
    struct Parts;

    BattleMapUnits(const MissionConf_t& mission, kBattleType type, BattleWorldDelegate* delegate);

    void addOwnUnit(AiUnitSprite& unit, int z);
    void followHero(); // with the view and the scenery
    void mapUnitsUpdate();
    void onUnitAttack(BattleUnitSprite& unit);
    void updateMonsters();
    void updateFriend();
    const BattleUnitSprite*
    getNearestMonster(const BattleUnitSprite& unit, float range, bool onScreenOnly) const;
    void updateComboControlPos();
    void enableGoForwardTip(const bool* enabled);
    void refillPartner();

    void end(State outcome);
    void battleWin();
    void showWinPanel();
    void showLosePanel();
    void exchangeTextures();

    void cToWhite();
    void iscomboOver();

    const Weak<BattleWorldDelegate> delegate;
    const std::unique_ptr<Parts> parts;

    HeroSprite* hero = nullptr;
    Weak<BattleUnitSprite> partner, enemyHero;
    GoForwardTip* const goForwardTip;
    ComboControl* const comboCounter;

    State state = State::fighting;
    bool decided = false;
    std::bitset<3> stops; // by reason
    int winKills = 0;     // of the type that the mission asks for
    int frameCount = 0;
    double secondsFought = 0;
    bool comboSkillHasStruck = false;

    Observer tipSwitch{"BATTLE_CHECK_GO_FORWARD_TIP", this, &BattleMapUnits::enableGoForwardTip};
};
