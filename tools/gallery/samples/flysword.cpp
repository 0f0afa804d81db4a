/*
 * Puts the sword panel up on one of its tabs, or the info pop-up, for a hero with chosen sword
 * values. The hero is changed before the node is created, so the panel can read the new values
 * while it is being built.
 */
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Bag.h"
#include "UserData.h"
#include "tools/gallery/SampleStage.h"

static void giveSword(u8 level, u16 stars, u32 strengthenLevel) {
    UserData& user = *UserData::sharedInstance();
    user.hero->swordLevel = level;
    user.hero->swordStars = stars;
    user.hero->swordStrengthen = strengthenLevel;
}

static void
showSwordWindow(SampleStage& stage, int tab, u8 level = 5, u16 stars = 3, u32 strengthenLevel = 2) {
    giveSword(level, stars, strengthenLevel);
    stage.answer(Cmd::countItems, {{{102000, 9}}});
    // The cast is to a reference, so a node that is no RoutedPanel throws std::bad_cast here
    // instead of yielding a null pointer.
    dynamic_cast<RoutedPanel&>(*stage.show(CCBDefine::createCCBNode("CCBFlySwordUpgrade"))).onSelectTab(tab);
}

SAMPLE(CCBFlySwordUpgrade) { showSwordWindow(stage, 1); }
SAMPLE(SwordLevel) { showSwordWindow(stage, 2, 3, 6, 0); }
SAMPLE(SwordTempering) { showSwordWindow(stage, 3); }
SAMPLE(SwordGuide) { showSwordWindow(stage, 4); }
SAMPLE(SwordAtTheTop) { showSwordWindow(stage, 3, 12, 10, 20); }

SAMPLE(CCBFlySwordUpInfo) {
    giveSword(3, 6, 0);
    stage.show(CCBDefine::createCCBNode("CCBFlySwordUpInfo"));
}
