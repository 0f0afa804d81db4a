/*
 * Runs a panel of buttons that switch the display of attack areas, restart the battle or return to
 * town. The switch's state lives in the battle, and showState words the button from it.
 */
#include "BattleScene/SubLayer/UiControlLayer.h"

#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayerBase.h"
#include "Utility/LocalLanguage.h"

UiControlLayer* UiControlLayer::create(BattleLayerBase* battle) {
    UiControlLayer* const panel = LayoutPanel::create();
    if (!panel) return nullptr;
    panel->battle = battle;
    // Reads the battle, so it has to follow the assignment.
    panel->showState();
    return panel;
}

void UiControlLayer::showState() {
    const bool shown = battle->showsAttackAreas;
    BtnAreas->setTitle(
        LocalLanguage::getLocalString(shown ? "str_hide_attack_area" : "str_show_attack_area"));
    BtnAreas->setTitleColor(shown ? Color{130, 190, 255} : Colors::yellow);
}

void UiControlLayer::onShowAttackRect() {
    battle->showsAttackAreas = !battle->showsAttackAreas;
    // Without a world the choice is still kept in the battle.
    if (BattleMapUnits* const world = battle->getWorld()) world->setAttacRectShow(battle->showsAttackAreas);
    showState();
}

void UiControlLayer::onResetGame() {
    removeFromParent();
    battle->restartBattle();
}

void UiControlLayer::onReturn() { returnToTown(); }

void UiControlLayer::closeWith(const char* note) {
    removeFromParent();
    post(note);
}
