/*
 * Each experience notice restarts follow, which compares the shown level with the hero's. While
 * the shown one is lower, the bar fills, the level rises by one, the bar empties and follow runs
 * again; the last run glides to the hero's real percentage.
 */
#include "Controlls/ExpBarControl.h"

#include "Controlls/Placement.h"
#include "HeroData.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "engine/actions.h"

namespace {

constexpr double secondsToFill = 0.5;
constexpr float full = 99.9f;

u64 heroExp() { return UserData::sharedInstance()->hero->getExp(); }
int heroLevel() { return int(GameData::getLV(heroExp())); }
float heroPercentage() { return 100 * GameData::getExpPercent(heroExp()); }

} // namespace

ExpBarControl::ExpBarControl() {
    addChild(Sprite::create("CCBCommunityResource/lv_slot.png"));
    bar = addChild(Progress::create(Sprite::create("CCBCommunityResource/lv_bar.png")));
    bar->midpoint = Anchor::left;
    bar->changeRate = {1, 0};
    bar->percentage = heroPercentage();
    label = addLabel(this, "", 18, {});
    label->outline.width = 1;
    setLv(heroLevel());
}

void ExpBarControl::setLv(int level) {
    shownLevel = level;
    label->text = std::to_string(level);
}

void ExpBarControl::follow() {
    bar->stopAllActions();
    // From level 3 to 5 the bar fills twice and then glides to its place in level 5. A shown level
    // above the hero's drops to his at once.
    if (shownLevel >= heroLevel()) {
        setLv(heroLevel());
        bar->runAction(Act::progressTo(secondsToFill, heroPercentage()));
        return;
    }
    const auto levelUp = [](ExpBarControl* self) {
        self->setLv(self->shownLevel + 1);
        self->bar->percentage = 0;
        self->follow();
    };
    bar->runAction(Act::sequence({Act::progressTo(secondsToFill, full), Act::call(this, levelUp)}));
}
