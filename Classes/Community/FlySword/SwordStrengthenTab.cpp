/*
 * Shows the tempering the hero has beside the next one, and asks the server for that next one.
 * Both rows are looked up from the hero's own tempering level, and a missing next row means the
 * top, which swaps the list for the closing view. The window calls refreshStrongGUI when the
 * figures change; playAction adds nothing but the effect.
 */
#include "Community/FlySword/SwordStrengthenTab.h"

#include "Community/Control/PanelEffects.h"
#include "Community/Control/PriceCheck.h"
#include "Community/FlySword/SwordViews.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/QzTopLayer.h"
#include "Network/AskCounts.h"
#include "Network/Messages/Sword.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/FlySwordConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"

// Null before the first, and after the last.
static const FlySwordStrong_t* temperingRow(u32 ahead) {
    return GameData::getFlySwordStrongInfo(UserData::sharedInstance()->hero->swordStrengthen + ahead);
}

static std::string bonusText(const FlySwordStrong_t* row) {
    // Without a row, as before the first tempering, this reads +0%; an effect of 15 reads +15%.
    return formatText("+%d%%", row ? row->effect : 0);
}

SwordStrengthenTab::SwordStrengthenTab() : tempering(Cmd::flySword, "SWORD_STRONGUP_NOTE") {}

void SwordStrengthenTab::loadLayer() {
    Rays->runAction(Act::forever(Act::rotateBy(30, 360)));
    TopSword->runAction(PanelEffects::floating());
    askOutsideCounts({wildFragment});
}

void SwordStrengthenTab::refreshStrongGUI() {
    const FlySwordStrong_t *const now = temperingRow(0), *const next = temperingRow(1);
    const u32 swordLevel = UserData::sharedInstance()->hero->swordLevel;
    nodeStrongList->visible = next;
    nodeStrongMax->visible = !next;
    btnStrong->setBackground(next ? "public/public_btn_red.png" : "public/public_btn_gray.png");
    // At the top there are no materials and no next name to show, so the rest is skipped.
    if (!next) {
        showSword(TopSword, swordLevel);
        LblTopBonus->text = bonusText(now);
        return;
    }

    sprItem3->setPicture(formatText("flysword/swordicon%d.png", swordLevel));
    LblNameNow->text = now ? now->name.c_str() : "Lv.0";
    LblBonusNow->text = bonusText(now);
    LblNameNext->text = next->name;
    LblBonusNext->text = bonusText(next);
    // Slots count from 1 and materials from 0. The smaller of the two counts ends the loop, so a
    // row with more materials than slots cannot run past them.
    for (int number = 1; number <= std::min(sprItem.size(), int(next->items.size())); ++number) {
        const item_unit_t material = next->items[number - 1];
        sprItem[number]->setNeed(material);
        spr[number]->setPicture(CommonUtility::getItemIcon(material.item_id));

        // A label that keeps its item is left alone: it may be about to blink.
        const int id = int(material.item_id);
        // The tag remembers the item last set. exchange stores the new id and returns the old: if
        // both are 7 the label is left alone, if 7 becomes 8 it is set.
        if (std::exchange(lbl[number]->tag, id) != id) lbl[number]->setItem(material.item_id);
    }
}

void SwordStrengthenTab::onBtnStrong() {
    const FlySwordStrong_t* const next = temperingRow(1);
    // The gray button still takes taps at the top, where there is no row to read prices from.
    if (!next) return showLocalTip("starcalc_78");
    if (!checkPrices(next->items)) return;
    tempering.send(
        [] { return OnlineManager::sharedManager()->userProcessSword(SwordOperation::strengthen); },
        {this, &Self::playAction});
}

void SwordStrengthenTab::playAction() { PanelEffects::playFusing(sprItem[1], sprItem[2], sprItem3); }

void SwordStrengthenTab::onBtnAdd() {
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::prestigeShop, ShowSubLayerType::push);
}
