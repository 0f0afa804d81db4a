/*
 * Fills the tip of a flying sword from its id and its number of stars. The nodes come from the
 * layout, and the stars and attributes are made anew under two of them. Both places are emptied
 * before they are filled, so the same tip can show one sword after another.
 */
#include "Community/Control/SwordTips.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/RoleAttrConf.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

CCB_PANEL(SwordTips)

std::string swordName(u32 level) { return getLocalString(formatText("txt_sword%d", level)); }

void SwordTips::setSwordInfo(RoleData*, int swordId, int stars, Node* icon) {
    setSelectFrame(icon, true);
    swordIcon->setPicture(formatText("flysword/swordicon%d.png", swordId));
    nameLabel->text = swordName(swordId);

    // Each sword has two slots more than the one before, so sword 3 has 6, until half the highest
    // level caps the pairs. The same number picks the text about the next sword.
    const int starPairs = std::min(swordId, SwordAttrConf::maxLevel / 2);
    showStars(2 * starPairs, stars);
    nextSwordLabel->text = swordId >= SwordAttrConf::swordCount
                               ? getLocalString("sword_top_level")
                               : LocalLanguage::formatLocalString(formatText("txt_sword_star%d", starPairs),
                                                                  swordName(swordId + 1));

    attributePlace->removeAllChildren();
    const RoleAttrConf_t* const adds = GameData::pSwordAttrConf->getSwordAttr(swordId, stars);
    // The old attributes are gone by now, so a sword without an entry shows none instead of those
    // of the last one.
    if (!adds) return;
    const std::pair<const char*, u64> attributes[] = {
        {"txt_hp", adds->hp},
        {"txt_def_crit", adds->toughness},
        {"txt_out_attack", adds->outAttack},
        {"txt_out_defend", adds->outDef},
        {"txt_in_attack", adds->inAttack},
        {"txt_in_defend", adds->inDef},
        {"txt_crit", adds->crit},
        {"txt_recover_hp", adds->recoverHP},
        {"txt_reduce_hurt", adds->reduceHurt},
        {"txt_add_hurt", adds->addHurt},
    };
    for (int index = 0; const auto& [nameKey, value] : attributes) setAttr(nameKey, value, index++);
}

void SwordTips::showStars(int slots, int lit) {
    starPlace->removeAllChildren();
    for (int i = 0; i < slots; ++i) {
        // Five stars a row: the one with index 7 is third in the second row, at 80, -32.
        const Point at{40.f * (i % 5), -32.f * (i / 5)};
        place(starPlace, Sprite::create("CCBFlySword/star1.png"), at);
        // A lit star covers the empty one, and stars beyond the slots are not drawn.
        if (i < lit) place(starPlace, Sprite::create("public/star.png"), at);
    }
}

void SwordTips::setAttr(const char* nameKey, u64 value, int index) {
    constexpr Size cell{180, 24};
    // Even indexes go left and odd ones right: index 3 starts at 188, -26, in the second row.
    const Point left{(cell.width + 8) * (index % 2), -26.f * (index / 2)};
    addNinePatch(attributePlace, "public/public_label_shade.png", 6, left + Point{cell.width / 2, 0}, cell);
    addLabel(attributePlace, getLocalString(nameKey), 16, left + Point{2, 0}, Colors::gold, Anchor::left);
    addLabel(attributePlace,
             std::to_string(value),
             16,
             left + Point{cell.width - 2, 0},
             Colors::white,
             Anchor::right);
}
