/*
 * Turns a caravan's quality and losses into the pictures, names and numbers that panels show. The
 * look-ups by quality share one clamp, so a quality of 0 is shown as 1 and cannot index before the
 * colour table. The load itself is worked out by EscortRules and only displayed here.
 */
#include "Community/bodyguard/Caravan.h"

#include "Controlls/ItemIcons.h"
#include "Utility/LocalLanguage.h"

CCB_KIND(CaravanLoad)

static u32 shownQuality(u32 quality) { return std::clamp(quality, 1u, EscortRules::bestQuality); }

std::string caravanPicture(u32 quality) {
    return formatText("Bodyguard/bodyguard_horse_%d.png", shownQuality(quality));
}

std::string caravanGlow(u32 quality) {
    return formatText("Bodyguard/bodyguard_horse_light%d.png", shownQuality(quality));
}

const std::string& caravanName(u32 quality) {
    // The table needs an entry for each quality up to bestQuality; quality 5 reads index 4,
    // orange.
    constexpr const char* colours[] = {"white", "green", "blue", "purple", "orange"};
    return LocalLanguage::getLocalString(
        formatText("txt_new_bodyguard_%s_car", colours[shownQuality(quality) - 1]));
}

void CaravanLoad::show(u32 heroLevel, u32 quality, u32 taken) {
    using namespace EscortRules;
    const Load load = loadOf(heroLevel, quality, taken);
    // No silver means no load: the whole widget hides, and its labels keep their old texts.
    visible = load.silver > 0;
    if (!visible) return;
    lblYXB->text = formatText("X%d", load.silver);

    const auto showGoods = [&](Loss kind, Sprite* icon, Label* count, Label* lost) {
        const item_unit_t goods = load.goods(kind);
        icon->setPicture(CommonUtility::getItemIcon(goods.item_id));
        count->text = formatText("X%d", goods.count);
        lost->text = formatText("(-%d)", countOf(kind, taken));
        icon->visible = count->visible = goods.count > 0;
        lost->visible = goods.count > 0 && countOf(kind, taken) > 0;
    };
    showGoods(boxes, sprBox, lblBox, lblBoxLost);
    showGoods(keys, sprKey, lblKey, lblKeyLost);
}
