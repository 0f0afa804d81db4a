/*
 * Follows one fighter at a time and turns his life into bar lengths. showUnit calls the virtual
 * attachUnit when the fighter changes, and then resetHpBar, which checks and clamps the life and
 * hands it to the virtual setBar. Between changes of fighter, resetHpBar alone is enough to
 * refresh. The unit is held weakly, so a bar whose fighter is gone simply stays as it was.
 */
#include "BattleScene/SubLayer/HpBars.h"

#include "BattleScene/BattleUnitSprite.h"
#include "BattleScene/UnitKinds.h"
#include "ResourcesManager/UnitResource.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"
#include "engine/timers.h"

#include <fmt/format.h>

#include <cmath>

static constexpr float fullBar = 99.9f;

void HpBarBase::showUnit(BattleUnitSprite* shown, int layers) {
    if (shown != unit) attachUnit(shown, layers);
    resetHpBar();
}

void HpBarBase::attachUnit(BattleUnitSprite* shown, int) {
    // A hide still pending from the last fighter's death would otherwise take away the new one's
    // bar.
    unschedule(this, &HpBarBase::hideSelf);
    unit = shown;
    visible = true;
    Portrait->setPicture(shown->getResource().headImage);
    LblName->text = shown->getUnitConf().name;
    LblLevel->text = formatText("Lv.%d", shown->getUnitConf().level);
    if (!shown->isAlive() && shown->getUnitType() != UnitType::hero)
        schedule(this, &HpBarBase::hideSelf, after(2));
}

void HpBarBase::detachUnit() {
    unit = nullptr;
    visible = false;
}

void HpBarBase::resetHpBar() {
    // The downcast holds because attachUnit alone sets a unit, and always from a BattleUnitSprite.
    const auto* const shown = static_cast<BattleUnitSprite*>(static_cast<Node*>(unit));
    if (!shown || shown->getMaxHp() <= 0) return;
    const i64 hp = std::clamp<i64>(shown->getHp(), 0, shown->getMaxHp());
    setBar(hp, shown->getMaxHp());

    // Heroes and followers may rise again, and so keep their bars.
    using namespace UnitType;
    const u32 type = shown->getUnitType();
    if (hp > 0 || type == hero || type == partner || type == enemyHero || type == enemyPartner) return;
    // Forgetting the unit makes later refreshes return early, so the three seconds run from the
    // first one that finds him dead.
    unit = nullptr;
    schedule(this, &HpBarBase::hideSelf, after(3));
}

void HpBarBase::setBarFlipX(bool flip) {
    flipX = flip;
    for (Node* part : getChildren()) {
        // In a frame 200 wide, a part at x 30 anchored by its left edge moves to 170 and is
        // anchored by its right.
        part->position.x = getContentSize().width - part->position.x;
        part->anchor.x = 1 - part->anchor.x;
        if (auto* const bar = dynamic_cast<Progress*>(part)) bar->midpoint = {1, 0};
        if (auto* const label = dynamic_cast<Label*>(part)) label->align = Align::right;
    }
}

// The 100.0 keeps the division out of integers. Full life gives 100 and is capped at 99.9.
float HpBarBase::shareOf(i64 hp, i64 maxHp) { return std::min(float(100.0 * hp / maxHp), fullBar); }

void HpBarBase::glideTo(Progress* bar, float percentage) {
    // The glide starts from wherever the last one had got to, and takes time by distance: from 80
    // to 30 in half a second.
    bar->stopAllActions();
    bar->runAction(Act::progressTo(std::abs(bar->percentage - percentage) / 100, percentage));
}

// A hero's

void HpBarLayer::attachUnit(BattleUnitSprite* shown, int layers) {
    HpBarBase::attachUnit(shown, layers);
    // Set at once, so that the bar does not glide from the previous fighter's life to this one's.
    if (shown->getMaxHp() > 0) Life->percentage = shareOf(shown->getHp(), shown->getMaxHp());
}

// A gain shows in red at once, and is slowly filled in.
void HpBarLayer::setMp(float mp, float maxMp) {
    // The gain is measured from what the bar shows now. With 40 showing and 60 of 100 given,
    // RageGain jumps to 60 and Rage follows in 20 * 0.05 = 1 second; a loss takes 0.2 seconds,
    // whatever its size.
    const float share = 100 * mp / maxMp, gain = share - Rage->percentage;
    RageGain->percentage = share;
    Rage->stopAllActions();
    Rage->runAction(Act::progressTo(gain > 0 ? gain * 0.05 : 0.2, share));
}

void HpBarLayer::setBarFlipX(bool flip) {
    constexpr int rageFrameTag = 1;
    HpBarBase::setBarFlipX(flip);
    Rage->visible = RageGain->visible = false;
    removeChildByTag(rageFrameTag);
}

// A boss's

Progress* BossHpBarLayer::addLayer(int picture, int z) {
    Progress* const layer = Layers->addChild(
        Progress::create(Sprite::create(formatText("BattleUI/ui_hp_boss_%d.png", picture))), z);
    layer->anchor = Anchor::bottomLeft;
    layer->midpoint = layer->changeRate = {1, 0};
    layer->percentage = fullBar;
    return layer;
}

void BossHpBarLayer::changeHPLen(int count) {
    constexpr int lastColour = 1, colours[] = {2, 4, 5}, trailColour = 3;
    Layers->removeAllChildren();
    layers.clear();
    for (int i = 0; i < count; ++i)
        layers.push_back(addLayer(i == 0 ? lastColour : colours[(i - 1) % 3], 2 * i + 3));
    trail = addLayer(trailColour, 2 * count);
    LblLayers->text = formatText("X%d", count);
}

float BossHpBarLayer::shareOfLayer(int index, i64 hp, i64 maxHp) const {
    // All layers together count 100 each. At 500 of 1000 with three layers that is 150, so the
    // lowest gets 100, the next 50 and the top 0. maxHp must be positive, which both callers'
    // paths ensure.
    return float(std::clamp(std::trunc(100.0 * hp * layers.size() / maxHp) - 100.0 * index, 0.0, 100.0));
}

void BossHpBarLayer::attachUnit(BattleUnitSprite* shown, int count) {
    HpBarBase::attachUnit(shown, count);
    const i64 hp = shown->getHp(), maxHp = shown->getMaxHp();
    if (maxHp <= 0) return;
    // Layers are added only at full life, so a wounded boss who is shown again keeps the number he
    // has.
    if (hp == maxHp && count > int(layers.size())) changeHPLen(count);

    for (std::size_t i = 0; i < layers.size(); ++i) layers[i]->percentage = shareOfLayer(int(i), hp, maxHp);
    trail->stopAllActions();
    trail->percentage = 0;
}

void BossHpBarLayer::setBar(i64 hp, i64 maxHp) {
    constexpr double secondsPerPercent = 0.005, trailLag = 0.5;
    LblHp->text = fmt::format("{}/{}", hp, maxHp);
    // Rounded up, so a layer counts until it is empty: 1.5 layers read X2.
    LblLayers->text = formatText("X%d", int(std::ceil(double(hp) * layers.size() / maxHp)));

    double delay = 0;
    // From the top down, each layer waits for those above it through delay. Falling from full to
    // half of three layers, the top drains in 0.5 seconds, then the middle loses 50 in 0.25.
    for (int i = int(layers.size()) - 1; i >= 0; --i) {
        Progress* const layer = layers[i];
        layer->stopAllActions();
        const float from = layer->percentage, to = shareOfLayer(i, hp, maxHp);
        // Shares are whole percents, so above 99 means a full layer. Those skipped add no delay.
        if (to > 99 || to == from) continue;

        const double seconds = std::abs(from - to) * secondsPerPercent;
        layer->runAction(Act::sequence({Act::delay(delay), Act::progressTo(seconds, to)}));

        // There is one trail: it ends up under the lowest layer that drains.
        trail->stopAllActions();
        trail->setZOrder(layer->getZOrder() - 1);
        trail->percentage = from;
        trail->runAction(Act::sequence({Act::delay(delay + trailLag), Act::progressTo(seconds, to - 0.1f)}));
        delay += seconds;
    }
}
