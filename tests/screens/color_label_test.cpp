/*
 * ColorLabelTTF cuts a text at its separator into coloured pieces and icons, and lays them out in
 * lines. The tests read the result back from the label's children, whose tags count the pieces
 * from 0 in reading order. Widths and positions follow from the 20-point letters, in which a
 * Chinese character is 20 wide.
 */
#include "Controlls/ColorLabelTTF.h"
#include "engine/sprite.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using namespace Colors;

// The walk stops at the first missing tag, so a gap in the numbering would hide the pieces after
// it.
std::vector<std::string> piecesOf(const Node* label) {
    std::vector<std::string> texts;
    for (int tag = 0; const Node* piece = label->getChildByTag(tag); ++tag)
        texts.push_back(dynamic_cast<const Sprite*>(piece) ? "icon" : piece->shownText());
    return texts;
}

TEST(ColorLabel, EverySecondSegmentTakesAColour) {
    const auto colorsOf = [](const char* text) {
        std::vector<Color> colors;
        for (const Node* piece : ColorLabelTTF::create(text, "$", white, {red, blue})->getChildren())
            colors.push_back(piece->color);
        return colors;
    };
    // B and D use up the two colours, so F falls back to white. An empty segment, as in the next
    // line, makes no piece but still counts as a turn.
    EXPECT_THAT(colorsOf("A$B$C$D$E$F"), ElementsAre(white, red, white, blue, white, white));
    EXPECT_THAT(colorsOf("A$$B"), ElementsAre(white, white));
    EXPECT_THAT(colorsOf("GOLD_ICON$ 500"), ElementsAre(white, red));
}

TEST(ColorLabel, AChatLineWrapsAtAHundredPoints) {
    const auto* const line =
        ColorLabelTTF::create("我出$GOLD_ICON$$五百两", "$", white, {red, blue}, "", 20, false, {100, 0});
    // The text takes 40 and the icon 37, which leaves 23 of the 100 points: room for one more
    // character, and the other two wrap.
    ASSERT_THAT(piecesOf(line), ElementsAre("我出", "icon", "五", "百两"));

    const float icon = 37, height = Fonts::lineHeight(20);
    EXPECT_EQ(line->getChildByTag(1)->position, (Point{40, icon / 2}));
    EXPECT_EQ(line->getChildByTag(2)->position, (Point{40 + icon, icon / 2}));
    EXPECT_EQ(line->getChildByTag(3)->position, (Point{0, -18 - height / 2}));
    EXPECT_EQ(line->getChildByTag(3)->color, blue);
    // The width is 40, not the 97 that the first line takes.
    EXPECT_EQ(line->getContentSize(), (Size{40, icon + height}));
    EXPECT_EQ(line->getLineCount(), 2);
}

TEST(ColorLabel, EnglishWrapsBetweenWordsAndStaysInItsBox) {
    const std::string plain = "Lin Yun has defeated the Lord of the Marshes, and goes home.";
    // Stepping the width makes the breaks fall at many different places in the sentence.
    for (float width = 110; width < 300; width += 7) {
        auto* const text =
            ColorLabelTTF::createParagraph("$Lin Yun$ has defeated the $Lord of the Marshes,$ and goes home.",
                                           20,
                                           white,
                                           {red, blue},
                                           width);
        EXPECT_EQ(text->shownText(), plain) << width;
        EXPECT_LE(text->getContentSize().width, width);
        EXPECT_GT(text->getLineCount(), 1);
        for (const Node* piece : text->getChildren()) {
            const Rect box = piece->getBoundingBox();
            // The intersection equals the box only if the whole piece lies inside the label.
            EXPECT_EQ(text->getBounds().intersection(box), box) << piece->shownText();
        }

        const int lines = text->getLineCount();
        text->setStroke(black, 2);
        text->refresh();
        EXPECT_EQ(text->getLineCount(), lines);
    }
    // No letter fits into a width of 1, yet each must get its line and the loop must end.
    EXPECT_THAT(piecesOf(ColorLabelTTF::createParagraph("ab\nc", 20, white, {}, 1)),
                ElementsAre("a", "b", "c"));
}

TEST(ColorLabel, AMarkHangsOverAFullLineRatherThanBeginTheNext) {
    const auto paragraph = [](const char* text) {
        return ColorLabelTTF::createParagraph(text, 20, white, {red}, 100);
    };
    // Five characters fill the 100 points exactly, and the full stop hangs over.
    EXPECT_EQ(paragraph("我出$五百两$。")->getLineCount(), 1);
    EXPECT_THAT(piecesOf(paragraph("我出$五百两$，买马")), ElementsAre("我出", "五百两", "，", "买马"));
    EXPECT_EQ(paragraph("我出$五百两$，买马")->getLineCount(), 2);
}

TEST(ColorLabel, WhatWouldBeTooHighIsBrokenInSmallerLetters) {
    auto* const text = ColorLabelTTF::createParagraph("", 20, white, {}, 300);
    const float twoLines = 2 * Fonts::lineHeight(20);
    text->setText("Lin Yun has defeated the Lord of the Marshes, and goes home to the town of bells.",
                  twoLines);
    EXPECT_LE(text->getContentSize().height, twoLines);
    // Shrinking a finished block would leave its lines short; the text has to be wrapped anew at
    // the smaller size.
    EXPECT_GT(text->getContentSize().width, 250) << "each line is full";
    text->setText("Home", twoLines);
    EXPECT_EQ(text->getContentSize().height, Fonts::lineHeight(20)) << "the next is not";
}

TEST(ColorLabel, AChangedPieceMovesTheOthers) {
    auto* const label = ColorLabelTTF::create("1$YXB_ICON$left", "$", white, {});
    const float before = label->getChildByTag(2)->position.x;
    label->setStringWithNodeTag("1000", 0);
    EXPECT_GT(label->getChildByTag(2)->position.x, before + 20);

    LogCapture log;
    // Piece 1 is the icon, which has no text to change, so the call only logs.
    label->setStringWithNodeTag("no", 1);
    EXPECT_EQ(log.count("setStringWithNodeTag : "), 1);
}

} // namespace
