// The bars that show a fighter's life beside his portrait. Each is hidden until it is given a unit, and only
// watches that.
#pragma once

#include "Controlls/LayoutPanel.h"
#include "Utility/byte_array.h"
#include "engine/label.h"
#include "engine/progress.h"
#include "engine/sprite.h"

class BattleUnitSprite;

class HpBarBase : public PanelBase<Sprite> {
public:
    void showUnit(BattleUnitSprite* shown, int layers = 0); // attaches it if it is another, and refreshes

    virtual void attachUnit(BattleUnitSprite* shown, int layers); // only a boss's bar has layers
    void detachUnit();
    void resetHpBar();

    virtual void setBar(i64 hp, i64 maxHp) = 0;

    // Mirrors all that is in the frame, so that its bars fill from the right. The frame itself ends up
    // flipped or not, as asked.
    virtual void setBarFlipX(bool flip);

protected:
    static float shareOf(i64 hp, i64 maxHp);
    static void glideTo(Progress* bar, float percentage); // a whole bar in one second

    CCB_NODES(Sprite, Portrait)
    CCB_NODES(Label, LblLevel, LblName)

private:
    void hideSelf() { visible = false; }

    Weak<Node> unit;
};

// A hero's, with his rage below his life.
class HpBarLayer : public LayoutPanel<HpBarLayer, HpBarBase> {
public:
    static constexpr auto layoutFile = "BattleUI/HeroBar.ccbi";

    static HpBarLayer* createArena() { return create("BattleUI/ArenaBar.ccbi"); }

    void attachUnit(BattleUnitSprite* shown, int layers) override;
    void setBar(i64 hp, i64 maxHp) override { glideTo(Life, shareOf(hp, maxHp)); }
    void setMp(float mp, float maxMp);
    void setBarFlipX(bool flip) override; // for an opponent, whose rage is his secret

private:
    CCB_NODES(Progress, Life, Rage, RageGain)
};

// A follower's or a friend's.
class PartnerHpBarLayer : public LayoutPanel<PartnerHpBarLayer, HpBarBase> {
public:
    static constexpr auto layoutFile = "BattleUI/PartnerBar.ccbi";

    void setBar(i64 hp, i64 maxHp) override { glideTo(Life, shareOf(hp, maxHp)); }

private:
    CCB_NODES(Progress, Life)
};

// A boss's life lies in coloured layers that drain one after the other, with a pale trail behind.
class BossHpBarLayer : public LayoutPanel<BossHpBarLayer, HpBarBase> {
public:
    static constexpr auto layoutFile = "BattleUI/BossBar.ccbi";

    void changeHPLen(int count);

    void attachUnit(BattleUnitSprite* shown, int count) override; // an unhurt one may bring more layers
    void setBar(i64 hp, i64 maxHp) override;

private:
    CCB_NODES(Node, Layers)
    CCB_NODES(Label, LblLayers, LblHp)

    void loadLayer() override { changeHPLen(1); }
    Progress* addLayer(int picture, int z);
    float shareOfLayer(int index, i64 hp, i64 maxHp) const;

    std::vector<Progress*> layers; // the lowest first
    Progress* trail = nullptr;
};
