/*
 * Builds a framed tip that is filled line by line, and a layer that removes itself when touched.
 */
#include "Controlls/TipLayer.h"

#include "Controlls/Placement.h"
#include "engine/sprite.h"

namespace {

constexpr Size frame{400, 300};
constexpr float leftMargin = 30, topOffset = 50, lineHeight = 30;

} // namespace

TipLayer* TipLayer::create() {
    auto* const tip = new TipLayer;
    tip->background = tip->addChild(NinePatch::create("public/public_bottom_frame.png", {}, {30, 30, 2, 2}));
    // addString hangs its labels on the background, so without one no tip is handed out.
    if (!tip->background) {
        logLine("TipLayer::init() error!");
        return nullptr;
    }
    tip->background->setContentSize(frame);
    tip->anchor = Anchor::bottomLeft;
    return tip;
}

void TipLayer::addString(const std::string& text, Color color) {
    // Heights count from the bottom of the frame: the first line stands at 300 - 50 = 250, the
    // second at 220, the ninth at 10. A tenth would be at -20, below the frame.
    const Point corner{leftMargin, frame.height - topOffset - float(lineCount++) * lineHeight};
    addLabel(background, text, 18, corner, color, Anchor::bottomLeft);
}

bool TipsDetailLayer::touchBegan(const Touch&) {
    removeFromParent();
    return true;
}
