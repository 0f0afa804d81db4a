// Every kind of button and label, and the states of the small shared widgets.

#include "Community/Control/ClaimButton.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/TabColumn.h"
#include "Controlls/BYGraySprite.h"
#include "Controlls/CRUtils.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/HRichLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QzDownButton.h"
#include "Controlls/QzLblButton.h"
#include "Controlls/QzLinkLabel.h"
#include "Controlls/QzScaleButton.h"
#include "Controlls/QzToggleButton.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

using LocalLanguage::getLocalString;

namespace {

// Rows of nodes on a dark sheet, each behind its heading.
class Sheet {
public:
    // The sheet goes on the stage at once, and the stage holds it; this object merely keeps a
    // pointer to it for adding rows. It can therefore be a local of the sample and end before the
    // picture is taken.
    explicit Sheet(SampleStage& stage) : paper(stage.show(ColorLayer::create({0x24, 0x28, 0x2c, 255}))) {}

    // Fills the sheet from the top down. The first row of height 80 has its middle at 630 - 40 =
    // 590 and leaves the top at 550 for the next. The heights of one sheet must not add up to more
    // than 630, or the last rows fall below the bottom edge; the fullest one below takes 620.
    void row(const std::string& heading, float height, const std::vector<Node*>& nodes) {
        const float middle = top - height / 2;
        addLabel(paper, heading, 17, {16, middle}, Colors::gold, Anchor::left);
        // Nodes begin here in each row, whatever the length of the heading, which has from 16 to
        // 190 for itself.
        float x = 190;
        for (Node* node : nodes) {
            // A node is placed by its left edge, and the next begins 24 past its right one: a node
            // 100 wide at 190 puts the next at 314. If place returns nothing, the node takes no
            // room and the row closes up.
            if (place(paper, node, {x, middle}, Anchor::left)) x += node->getBoundingBox().width + 24;
        }
        top -= height;
    }

private:
    Node* paper;
    float top = 630;
};

// Changes a node and hands it back, so that it can be made, altered and listed in one expression.
// A null node is passed on untouched, and row then leaves it out. T stays the type that was
// created, even where the change takes a pointer to its base class.
template <class T, class Change> T* with(T* node, Change change) {
    if (node) change(node);
    return node;
}

} // namespace

SAMPLE(Buttons) {
    // This and the makers below give a new node at each call, since a node can have one parent
    // only and the same button is shown in several states.
    const auto red = [](const char* key) { return QzButton::createRed(key, 0); };
    // Takes the base class, so it serves the red buttons and the round ones alike.
    const auto disable = [](QzBaseButton* button) { button->setEnable(false); };
    const auto select = [](QzSelectButton* button) { button->selet(); };
    // The key is captured by value, and the words are set once the button exists.
    const auto tab = [](const char* key) {
        return with(
            QzSelectButton::create("public/public_btn_menu.png", "public/public_btn_menu_sele.png", 0, true),
            [key](QzBaseButton* button) { button->setLbl(getLocalString(key)); });
    };
    const auto slot = [] {
        return with(QzSpecialSelectButton::create(
                        "public/public_frame_3.png", "public/public_bag_frame_sele.png", 0, false),
                    [](QzBaseButton* button) { button->setImage("item_10002.png"); });
    };
    const auto tickBox = [] {
        return QzToggleButton::create("public/tick_box.png", "public/ticket_green.png", 0);
    };
    const auto round = [] { return QzScaleButton::create("public/setting_music_icon.png", 0); };
    // The picture is put in under the cool-down tag and hidden before the cool-down of 4 is set,
    // and the progress sprite is shown last. The order matters, for the later calls work on what
    // the earlier ones put in place.
    const auto cool = [](QzScaleButton* button) {
        button->addImage("public/circle_bg.png", 0, QzBaseButton::coolDownImageTag)->visible = false;
        button->setCD(4, true);
        button->showProgressSprite();
    };

    Sheet sheet(stage);
    // The same words plain, lit and disabled, then a longer text to see how it fits.
    sheet.row("QzButton",
              80,
              {red("word_ok"),
               with(red("word_ok"), [](QzButton* button) { button->setButtonLight(true); }),
               with(red("word_ok"), disable),
               red("example_tab_festival")});
    // The longer text again, now on a button stretched to 320 by 64, to compare with the last one
    // above.
    sheet.row("stretched", 80, {with(red("example_tab_festival"), [](QzButton* button) {
                  button->stretchTo({320, 64});
              })});
    // Both kinds of select button, each first selected and then not.
    sheet.row("QzSelectButton",
              110,
              {with(tab("word_buy"), select), tab("word_sell"), with(slot(), select), slot()});
    sheet.row("QzToggleButton",
              70,
              {tickBox(), with(tickBox(), [](QzToggleButton* box) { box->setselect(true); })});
    sheet.row("QzDownButton",
              80,
              {QzDownButton::create("public/public_btn_red_reduce.png", "", 0),
               QzDownButton::create("public/public_btn_red_add.png", "", 0)});
    // The round button as it is, disabled and cooling down, followed by two related kinds with
    // pictures of their own.
    sheet.row("QzScaleButton",
              110,
              {round(),
               with(round(), disable),
               with(round(), cool),
               QzBattleButton::create("public/setting_sound_icon.png", 0),
               QzRollButton::createWithFileAndPriority("public/public_leave.png", "", "", 0)});
    // Three classes that show words to press. The first and the last are given a line, the middle
    // one is left as it is created.
    sheet.row("links",
              70,
              {with(QzLblButton::create("QzLblButton", Fonts::bold, 22, 0),
                    [](QzLblButton* link) {
                        link->setColor(Colors::green);
                        link->setLine(true, 2);
                    }),
               QzLinkLabel::create("QzLinkLabel", Fonts::bold, 22),
               with(QzMenuItemLabel::create(Label::create("QzMenuItemLabel"), {}),
                    [](QzMenuItemLabel* item) { item->setLine(true); })});
}

SAMPLE(Labels) {
    const auto rich = [](const char* text) { return HRichLabelTTF::create(text, Fonts::bold, 32); };
    // Marked pieces take their colours in order: the name is green, the lord is {255, 106, 85},
    // and the third piece is an icon and needs none.
    const std::string english =
        "$Lin Yun$ has defeated the $Lord of the Northern Marshes$ and takes home $GOLD_ICON$ 500, "
        "a flying sword and the thanks of every village along the river.";
    // The same sentence with the same three marks, but hardly a space in it, so it must be broken
    // into lines between characters and not between words.
    const std::string chinese =
        "$林云$击败了$北泽之主$，获得$YXB_ICON$五万银两、一柄飞剑，以及沿河各村百姓的感激。";
    const std::vector<Color> colors{Colors::green, {255, 106, 85}};

    Sheet sheet(stage);
    // One effect to each label, so that they can be judged apart. The gradient runs over Latin and
    // Chinese letters together.
    sheet.row("HRichLabelTTF",
              90,
              {with(rich("Outline"),
                    [](HRichLabelTTF* label) {
                        label->setStroke({160, 40, 30}, 2);
                    }),
               with(rich("Shadow"), [](HRichLabelTTF* label) { label->setShadow(3, Colors::black); }),
               with(rich("Gradient 渐变"), [](HRichLabelTTF* label) {
                   label->setGradientColor(Colors::title, {255, 110, 30});
               })});
    // Icons count among the marked pieces, so the first two colours are left empty and the green
    // falls to the third piece, the word wait.
    sheet.row("ColorLabelTTF",
              60,
              {ColorLabelTTF::create("Pay $GOLD_ICON$ 20, or $YXB_ICON$ 5000, or $wait$.",
                                     "$",
                                     Colors::white,
                                     {{}, {}, Colors::green})});
    // Widths of 380 and 260 force both texts over several lines, with the colours carried across
    // the breaks.
    sheet.row("as a paragraph",
              200,
              {ColorLabelTTF::createParagraph(english, 20, Colors::white, colors, 380),
               ColorLabelTTF::createParagraph(chinese, 20, Colors::white, colors, 260)});
    sheet.row("BYGraySprite", 100, {BYGraySprite::create("public/gift.png")});
    sheet.row("stars", 70, {CRUtils::createStar(7, 4, "public/star.png", "public/star_empty.png")});
    sheet.row("names",
              60,
              {Label::create(CRUtils::randomName()),
               Label::create(CRUtils::randomName()),
               Label::create(CRUtils::randomName())});
}

SAMPLE(SharedWidgets) {
    const auto claim = [](ClaimState state) {
        return with(ClaimButton::create(0, {}), [state](ClaimButton* button) { button->setState(state); });
    };
    // The size is fixed at creation, while named is set before showRecipe so that it already holds
    // when the slots are filled. The recipe is the same throughout, so the rows differ by room and
    // names alone.
    const auto rewards = [](Size size, bool named) {
        return with(RewardSlots::create(size, 0), [named](RewardSlots* slots) {
            slots->named = named;
            slots->showRecipe(3161);
        });
    };

    Sheet sheet(stage);
    using enum ClaimState;
    // The same button once for each of four states.
    sheet.row("ClaimButton", 110, {claim(notYet), claim(claimable), claim(claimed), claim(expired)});
    sheet.row("TabColumn", 90, {with(TabColumn::create({600, 52}, true), [](TabColumn* tabs) {
                  // Ids are counted from 0 in the order of the keys, so the tab selected below is
                  // word_buy, and the badge with id 1 goes to word_sell. Both calls follow the
                  // loop because the tabs they name must exist.
                  int id = 0;
                  for (const char* key : {"word_buy", "word_sell", "example_tab_festival"})
                      tabs->addTab(id++, key);
                  tabs->select(0);
                  tabs->setBadge(1, true);
              })});
    sheet.row("RewardSlots", 140, {rewards({720, 120}, true)});
    // Room that is first too low and then too narrow for the layout above, without names, to see
    // how the slots make do.
    sheet.row("in little room", 150, {rewards({300, 60}, false), rewards({220, 140}, false)});
    // An empty view first, then one with twelve of an item and one with a follower.
    sheet.row(
        "ItemView",
        130,
        {ItemView::create(0),
         with(ItemView::create(0, true), [](ItemView* view) { view->setItem(20703, 12); }),
         with(ItemView::create(0, true), [](ItemView* view) { view->setFollower({.item_id = 60005}); })});
}
