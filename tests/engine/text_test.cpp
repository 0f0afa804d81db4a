/*
 * Checks text from measuring through to the drawn pixels. The font tests call Fonts directly; the
 * label tests change a label's fields and then read its size or draw it through rendered() and
 * look for ink and colours in the image. The expected sizes rest on two proportions: a Chinese
 * character is as wide as the font size, and a line is 1.2 times as high, so size 20 gives 20 by
 * 24. Many picture checks therefore compute the place or extent of the ink from these and allow a
 * small deviation.
 */
#include "engine/canvas.h"
#include "engine/label.h"
#include "engine/screen.h"
#include "tests/engine/Pixels.h"
#include "tests/support/Mutations.h"

namespace {

constexpr Size paper{200, 100};

// Moves the label to the middle of the paper on each call, so a position set by a test before does
// not survive.
Image rendered(Label* label) {
    label->position = paper.centre();
    return Screen::render(label, paper);
}

int countOf(const Image& image, Rgba color) {
    return int(std::ranges::count_if(image.pixels, [&](Rgba pixel) { return isAbout(pixel, color); }));
}

TEST(Fonts, SizesAreTheSameOnEveryMachine) {
    EXPECT_EQ(Fonts::measure("", Fonts::bold, 20), Size{});
    EXPECT_EQ(Fonts::measure("飞剑，", "Thonburi", 20), (Size{60, 24}));
    // Three lines of 36 make 108, the empty one included, and the widest holds two characters of
    // 30. The "\r" adds neither width nor a line.
    EXPECT_EQ(Fonts::measure("一\r\n\n二三", Fonts::bold, 30), (Size{60, 108}));
    EXPECT_EQ(Fonts::measure("0000000000", "Helvetica", 20).width, 111);
    EXPECT_EQ(Fonts::measure("0000000000", "Helvetica-Bold", 20).width, 118);
}

TEST(Fonts, BreaksLines) {
    const struct {
        const char* text;
        float width;
        std::vector<std::string_view> lines;
    } cases[] = {
        {"one two   three", 80, {"one two", "three"}},
        {"天下武功唯快不破", 60, {"天下武", "功唯快", "不破"}},
        {"天下武，功《唯快》", 60, {"天下", "武，功", "《唯", "快》"}},
        {"获得gold三个", 60, {"获得", "gold", "三个"}},
        {"0000000", 35, {"000", "000", "0"}},
        {"天下", 1, {"天", "下"}},
        {"a\n\n b ", 0, {"a", "", " b "}},
    };
    for (const auto& [text, width, expected] : cases) {
        std::vector<std::string_view> lines;
        for (const Fonts::Line& line : Fonts::breakLines(text, Fonts::regular, 20, width))
            lines.push_back(line.text);
        EXPECT_EQ(lines, expected);
    }
}

TEST(Label, SizeIsRightAtOnceAfterEachChange) {
    Label* const label = Label::create("天下武功");
    EXPECT_EQ(label->getContentSize(), (Size{80, 24}));
    label->fontSize = 10;
    EXPECT_EQ(label->getContentSize(), (Size{40, 12}));
    label->outline.width = 2;
    // The outline counts on both sides: 40 + 2 × 2 and 12 + 2 × 2.
    EXPECT_EQ(label->getContentSize(), (Size{44, 16}));
    label->box.width = 40;
    // The outline takes 4 of the 40, leaving room for three characters of 10. The fourth needs a
    // second line: 2 × 12 + 4 = 28.
    EXPECT_EQ(label->getContentSize(), (Size{40, 28}));
    label->shrinksToFit = true;
    // At size 9 the four characters take exactly the free 36, so one line is enough: 10.8 + 4,
    // rounded to 15.
    EXPECT_EQ(label->getContentSize(), (Size{40, 15}));
    label->text.clear();
    EXPECT_EQ(label->getContentSize(), (Size{40, 0}));
}

TEST(Label, LettersFillWhatWasMeasuredAndStandInItsMiddle) {
    for (const char* text : {"国家田园", "AVAVAVAVAVAVAV", "XXXXXXXXXXXXXXX"}) {
        Label* const label = Label::create(text);
        const Rect ink = inkedBox(rendered(label));
        EXPECT_NEAR(ink.width, label->getContentSize().width - 3, 3) << text;
        EXPECT_NEAR(ink.centre().x, paper.centre().x, 1) << text;
        EXPECT_NEAR(ink.centre().y, paper.centre().y, 1) << text;
    }
}

TEST(Label, AlignsInItsBoxAndLeavesOutLinesBelowIt) {
    Label* const label = Label::create("国");
    label->box = paper;
    label->align = Align::left;
    // The box covers the whole paper, so the first character, 20 by 24, has its middle at 10, 12.
    // Rows of the image count downwards, which is why the bottom line below is expected at 88.
    EXPECT_LT((inkedBox(rendered(label)).centre() - Point{10, 12}).length(), 1.5f);
    label->align = Align::right;
    label->verticalAlign = VerticalAlign::bottom;
    EXPECT_LT((inkedBox(rendered(label)).centre() - Point{190, 88}).length(), 1.5f);

    label->text = "国\n国\n国\n国";
    label->box.height = 50;
    // Two lines of 24 fit into 50 and a third would need 72. The ink is a little lower than the 48
    // of the two lines.
    EXPECT_NEAR(inkedBox(rendered(label)).height, 44, 2);
}

TEST(Label, ShrinksRatherThanCutAWord) {
    Label* const label = Label::create("Greymuzzle");
    label->box = {80, 48};
    label->shrinksToFit = true;
    // The box has room for two lines, so a word cut in two would show ink higher than one line of
    // 24.
    EXPECT_LT(inkedBox(rendered(label)).height, 24);
}

TEST(Label, ColourOutlineShadowAndGradient) {
    Label* const label = Label::create("H", Fonts::bold, 60);
    label->color = Colors::red;
    const Rect plain = inkedBox(rendered(label));
    EXPECT_GT(countOf(rendered(label), red), 500);

    label->outline = {3, blue};
    EXPECT_NEAR(inkedBox(rendered(label)).width, plain.width + 6, 1);
    label->color = Colors::green;
    label->shadow = {{5, -5}, black};
    const Image dressed = rendered(label);
    // The outline reaches 3 further and the shadow 5 further down. As rows count downwards, top(),
    // the larger y, is the lower edge here, and a shadow offset of -5 raises it.
    EXPECT_NEAR(inkedBox(dressed).top(), plain.top() + 8, 1);
    EXPECT_EQ(countOf(dressed, red), 0);
    for (const Rgba color : {green, blue, black}) EXPECT_GT(countOf(dressed, color), 200);

    label->gradient = {Colors::red, Colors::blue};
    const Image graded = rendered(label);
    EXPECT_GT(graded.at(int(plain.x) + 4, int(plain.y) + 2).r, 200);
    EXPECT_GT(graded.at(int(plain.x) + 4, int(plain.top()) - 3).b, 200);
}

TEST(Label, IsDrawnAtTheResolutionItIsShownIn) {
    Label* const large = Label::create("田", Fonts::bold, 60);
    Label* const scaled = Label::create("田", Fonts::bold, 20);
    rendered(scaled);
    scaled->setScale(3);
    // The order matters: the first drawing after the change of scale still stretches the letters
    // made for size 20, the second shows them made anew for 20 × 3 = 60, like the large label.
    const int stretched = countOf(rendered(scaled), white), atRest = countOf(rendered(scaled), white);
    EXPECT_EQ(atRest, countOf(rendered(large), white));
    EXPECT_LT(stretched, atRest);
}

TEST(Label, BrokenTextIsHarmless) {
    Canvas canvas(nullptr, Rect::of(paper), 1);
    for (const std::string& text : mutations("Sword 飞剑，\n😀 é\t12", 200)) {
        Label* const label = Label::create(text);
        label->box.width = 90;
        label->visit(canvas);
        // Damaged text must still be broken within the width, so no line may exceed the 90 given.
        ASSERT_LE(Fonts::measure(text, Fonts::bold, 20, 90).width, 90);
    }
}

} // namespace
