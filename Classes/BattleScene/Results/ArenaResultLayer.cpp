#include "BattleScene/Results/ArenaResultLayer.h"

#include "Controlls/Placement.h"
#include "Utility/LocalLanguage.h"
#include "engine/sprite.h"

using LocalLanguage::getLocalString;

ArenaResultLayer::ArenaResultLayer(bool won, int silver, int prestige, Answer confirmed)
    : BaseMessageBox({}, {}, false, std::move(confirmed), {}) {
    const auto banner = won ? "BattleResultNew/banner_won.png" : "BattleResultNew/banner_lost.png";
    place(window, Sprite::create(banner), middle() + Point{16, 136});
    addOutlinedLabel(window,
                     getLocalString(won ? "str_victory" : "str_defeat"),
                     46,
                     middle() + Point{0, 140},
                     Colors::gold);

    addLabel(window, getLocalString("txt_get_prize"), 20, middle() + Point{0, 50});
    addGain("item_0.png", silver, -100);
    addGain("item_6.png", prestige, 100);
    setBtnText(1, getLocalString("txt_confirm"));
}

void ArenaResultLayer::addGain(const std::string& icon, int amount, float x) {
    const Point at = middle() + Point{x, -10};
    place(window, Sprite::create("public/public_num_bg.png"), at);
    if (Sprite* const picture = place(window, Sprite::create(icon), at - Point{56, 0}))
        picture->setScale(0.5f);
    addLabel(window, std::to_string(amount), 18, at + Point{10, 0});
}
