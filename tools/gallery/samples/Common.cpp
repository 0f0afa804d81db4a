// What all features lean on: the award popup, a long column of tabs, the figure of the panels.

#include "Community/Control/ItemView.h"
#include "Community/Control/SkillHero.h"
#include "Community/Control/TabColumn.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Utility/FormatText.h"
#include "tools/gallery/SampleStage.h"

SAMPLE(CCBPrayAward) {
    // Waits four seconds in place of the usual one before the picture is taken. The popup belongs
    // to the top overlay, which the stage has already put on the scene and empties when it ends.
    stage.settlingTime = 4;
    QzTopLayer::getInstance()->ShowAwardLayer(
        {{0, 5000}, {2, 50}, {21001, 3}, {21002, 2}, {21003, 1}, {10097, 1}, {60001, 1}, {102001, 5}}, false);
}

SAMPLE(FewAwards) { QzTopLayer::getInstance()->ShowAwardLayer({{2, 50}, {21102, 3}}, false); }

SAMPLE(TabsAndFigures) {
    Node* const window = addNinePatch(stage.scene, "public/window.png", 40, {480, 320}, {900, 600});
    auto* const tabs = place(window, TabColumn::create({170, 520}), {30, 40}, Anchor::bottomLeft);
    tabs->badge = TabColumn::Badge::fire;
    for (int id = 0; id < 15; ++id) {
        tabs->addTabWithText(id, formatText("Tab %d", id));
        // The marks run through the values 0 to 3 and start again, so tab 7 has 3 and tab 8 has 0.
        // Every third tab, from 0 to 12, gets a badge.
        tabs->setMark(id, TabColumn::Mark(id % 4));
        tabs->setBadge(id, id % 3 == 0);
    }
    tabs->select(8);

    for (int hero = 1; hero <= 3; ++hero) {
        SkillHero* const figure = window->addChild(SkillHero::create(hero));
        if (!figure) continue;
        // The figures stand 210 apart, at 340, 550 and 760; a missing one leaves its gap.
        figure->position = {130.f + 210 * hero, 260};
        if (hero == 1) figure->playrun();
        else figure->playPassiveSkill(hero);
    }
    float x = 180;
    // x grows before it is used, so the four items stand at 320, 460, 600 and 740.
    for (const u32 itemId : {21001, 21002, 21003, 21103})
        place(window, ItemView::create(0, true), {x += 140, 120})->setItem(itemId);
}
