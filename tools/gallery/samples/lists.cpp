// Lists, pages, numbers, and the small widgets of the kit.
#include "Controlls/CellButton.h"
#include "Controlls/ChatLayer.h"
#include "Controlls/ExpBar.h"
#include "Controlls/ExpBarControl.h"
#include "Controlls/FlashSprite.h"
#include "Controlls/Placement.h"
#include "Controlls/QzEditBox.h"
#include "Controlls/QzListScrollView.h"
#include "Controlls/QzListView.h"
#include "Controlls/QzNumberView.h"
#include "Controlls/QzRollNum.h"
#include "Controlls/QzRollNumEx.h"
#include "Controlls/TipLayer.h"
#include "Controlls/ZQTextLink.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/ParticleResource.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

namespace {

// The size is set after creation, so the nine-patch picture is stretched to it and one small
// picture serves for windows, rows and buttons.
Node* plate(const char* picture, Size size) {
    NinePatch* const patch = NinePatch::create(picture);
    patch->setContentSize(size);
    return patch;
}

// Returns the window so that the samples can place their widgets in it; positions given to place
// are then relative to the window, not to the screen.
Node* showWindow(SampleStage& stage) {
    Node* const window = stage.show(plate("public/window.png", {900, 560}));
    centre(window);
    return window;
}

Node* numberedPlate(int number, Size size) {
    Node* const row = plate("public/row.png", size);
    addLabel(row, std::to_string(number), 28, size.centre(), Colors::gold);
    return row;
}

// Both a node and the maker of the grid's cells. Being a node, it can be added to the window,
// which keeps it in the tree as long as the window while the grid calls back into it.
struct Cells : Node, ScrollViewChildCreator {
    // The index counts from 0 and the label from 1, so index 0 shows "1".
    Node* createScrollViewChild(QzListScrollView*, int index, int, int, int) override {
        return numberedPlate(index + 1, {120, 130});
    }
};

} // namespace

SAMPLE(QzListView) {
    Node* const window = showWindow(stage);
    QzListView::Items rows;
    // Twenty rows of 80 are 1600 high before any gaps, against a view of 480, so most of them lie
    // out of sight and the list has something to scroll.
    for (int number = 1; number <= 20; ++number) rows.push_back(numberedPlate(number, {360, 80}));
    QzListView* const list =
        place(window, QzListView::createWith(-22, {360, 480}), {40, 40}, Anchor::bottomLeft);
    // Set before resetarr receives the rows, so the value is there when they are taken in.
    list->distence = 8;
    list->resetarr(rows, true, true, 9);

    // An empty node that gives the pages their place and area. It draws nothing, so its size has
    // to be set by hand before createEx receives it.
    Node* const gridPlace = place(window, Node::create(), {440, 90}, Anchor::bottomLeft);
    gridPlace->setContentSize({420, 430});
    // addChild hands back the new Cells, so one expression both puts it in the window and passes
    // it to the grid as its cell maker.
    const ScrollViewConfig grid{3, 3, 70, 75, 15, 15, window->addChild(new Cells)};
    QzListScrollView* const pages = QzListScrollView::createEx(-22, gridPlace, 23, grid);
    pages->setScrollPage({650, 60});
    pages->setListIndex(1, true);
}

SAMPLE(QzNumberView) {
    Node* const window = showWindow(stage);
    place(window, QzNumberView::create(99, -22), {450, 440}, Anchor::bottomLeft)->setTimes(4);

    // Both rolling counters below take their digits from this one strip.
    constexpr auto strip = "CCBAcitveResource/bowl_num.png";
    place(window, QzRollNumEx::create(strip, 0, 6, 0.4f, 0.2f, 20), {666, 330})->setNumber(120589);
    place(window, QzRollNum::create(strip), {666, 140})->setNumber(120341);
    // Leaves the counters time to roll towards their numbers before the picture is taken.
    stage.settlingTime = 2.5;
}

SAMPLE(SmallWidgets) {
    using LocalLanguage::getLocalString;
    Node* const window = showWindow(stage);

    TipLayer* const tip = place(window, TipLayer::create(), {240, 370}, Anchor::bottomLeft);
    tip->addString(getLocalString("ChatLayer_intro_1"), Colors::title);
    tip->addString(getLocalString("ChatLayer_intro_2"), Colors::white);

    place(window, QzEditBox::create({400, 48}, NinePatch::create("public/input.png")), {240, 170})
        ->placeholder = getLocalString("ChatLayer_intro_2");
    // Just the middle part has a colour and a callback; the others keep the defaults of Part. The
    // callback is empty, so a tap on the link changes nothing. The space added to the first part
    // keeps it from running into the name after it.
    const std::vector<ZQTextLink::Part> parts{
        {getLocalString("ChatLayer_intro_1") + " "},
        {getLocalString("ChatLayer_users"), Colors::green, {window, [](Node*) {}}},
        {getLocalString("ChatLayer_intro_4")}};
    place(window, ZQTextLink::create(parts, 400, 22, -22), {40, 120}, Anchor::topLeft);

    place(window, ExpBarControl::create(), {670, 480});
    // 750 of 1000 leaves the bar three quarters full, so both its filled and its empty part can be
    // seen.
    place(window, ExpBar::create("CCBCommunityResource/lv_bar.png"), {670, 420})->setValue(750, 1000, true);
    place(window, CellButton::create("public/public_frame_0.png", {}, {}), {600, 310}, Anchor::bottomLeft)
        ->appendItem(10001);
    place(window,
          FlashButton::create("public/circle_bg.png", "public/star.png", "public/light.png", 1, 0.3f, -22),
          {740, 310});

    // A plain plate in the look of a button, not a control. It must have its size before the next
    // line, which takes the bounds for the fire from it.
    Node* const button = place(window, plate("public/public_btn_red.png", {140, 50}), {600, 140});
    ParticleResource::createFireEffect(button, button->getBounds(), 0.5f);
    // Looped, so the effect is still playing when the settling time has passed.
    place(window, EffectResource::spriteWithEffect({.id = 35, .loop = true}), {780, 140});
    stage.settlingTime = 1.4;
}

SAMPLE(ChatLayer) {
    // setChannel is given the translated text, not its key.
    stage.show(ChatLayer::create())->setChannel(LocalLanguage::getLocalString("txt_world_chat"));
}
