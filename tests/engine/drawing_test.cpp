#include "engine/director.h"
#include "engine/label.h"
#include "engine/layer.h"
#include "engine/pictures.h"
#include "engine/progress.h"
#include "engine/screen.h"
#include "tests/engine/Pixels.h"

#include <SDL_render.h>

namespace {

SpriteFrame* frameOf(const Sketch& rows) { return SpriteFrame::create(Texture::create(imageOf(rows))); }

template <class T> T* atOrigin(T* node) {
    node->anchor = Anchor::bottomLeft;
    return node;
}

Image rendered(Node* node) { return Screen::render(atOrigin(node), node->getBoundingBox().size()); }

// Each case runs with OpenGL, and with the renderer of last resort.
class Drawing : public testing::TestWithParam<std::string> {
    void SetUp() override {
        setenv("SDL_RENDER_DRIVER", GetParam().c_str(), true);
        ASSERT_TRUE(Screen::openOffscreen({96, 64}));
        SDL_RendererInfo info;
        SDL_GetRendererInfo(Screen::renderer(), &info);
        ASSERT_EQ(info.name, GetParam());
    }
    void TearDown() override { Screen::close(); }
};

INSTANTIATE_TEST_SUITE_P(With, Drawing, testing::Values("opengl", "software"), [](const auto& run) {
    return run.param;
});

TEST_P(Drawing, TrimmedFrameKeepsItsPlaceWhenFlippedOrCut) {
    SpriteFrame* const frame =
        SpriteFrame::create(Texture::create(imageOf({"KKK", "KRG", "KBW"})), {1, 1, 2, 2});
    frame->fullSize = {4, 3};
    frame->trimmed = {0, 1};
    Sprite* const sprite = Sprite::create(frame);

    EXPECT_EQ(sketchOf(rendered(sprite)), (Sketch{"....", "RG..", "BW.."}));
    EXPECT_EQ(sketchOf(frame->getImage()), sketchOf(rendered(sprite)));
    EXPECT_EQ(sketchOf(rendered(Sprite::create(frame->part({1, 0, 2, 2})))), (Sketch{"..", "G."}));
    sprite->flipX = true;
    EXPECT_EQ(sketchOf(rendered(sprite)), (Sketch{"....", "..GR", "..WB"}));
    sprite->flipY = true;
    EXPECT_EQ(sketchOf(rendered(sprite)), (Sketch{"..WB", "..GR", "...."}));
}

TEST_P(Drawing, FineStripesShownSmallAreAnEvenGrey) {
    Image stripes = Image::filled(81, 80, black);
    for (int y = 0; y < stripes.height; y += 2) std::fill_n(&stripes.at(0, y), stripes.width, white);
    Sprite* const sprite = Sprite::create(SpriteFrame::create(Texture::create(stripes)));
    for (const float scale : {0.5f, 0.35f, 0.2f}) {
        sprite->setScale(scale);
        const Image picture = rendered(sprite);
        EXPECT_THAT(picture.part({0, 0, 80 * scale, 80 * scale}).pixels,
                    testing::Each(IsAbout(Rgba{128, 128, 128, 255})))
            << scale;
    }
}

TEST_P(Drawing, TintOpacityGreyAndBlendModes) {
    constexpr Rgba ground{100, 100, 100, 255};
    const struct {
        const char* what;
        void (*change)(Sprite&);
        Rgba expected;
    } cases[] = {
        {"tint",
         [](Sprite& sprite) {
             sprite.color = {128, 0, 255};
         },
         {100, 0, 0, 255}},
        {"opacity", [](Sprite& sprite) { sprite.opacity = 128; }, {150, 100, 50, 255}},
        {"grey", [](Sprite& sprite) { sprite.grey = true; }, {119, 119, 119, 255}},
        {"grey and back", [](Sprite&) {}, {200, 100, 0, 255}},
        {"additive", [](Sprite& sprite) { sprite.blend = Blend::additive; }, {255, 200, 100, 255}},
        {"multiply", [](Sprite& sprite) { sprite.blend = Blend::multiply; }, {78, 39, 0, 255}},
        {"half multiply",
         [](Sprite& sprite) { sprite.blend = Blend::multiply, sprite.opacity = 128; },
         {89, 70, 50, 255}},
    };
    SpriteFrame* const frame =
        SpriteFrame::create(Texture::create({2, 1, {{200, 100, 0, 255}, {255, 255, 255, 0}}}));
    for (const auto& [what, change, expected] : cases) {
        ColorLayer* const layer = ColorLayer::create(ground, {2, 1});
        change(*layer->addChild(atOrigin(Sprite::create(frame))));
        EXPECT_THAT(rendered(layer).pixels, testing::ElementsAre(IsAbout(expected), IsAbout(ground))) << what;
    }
}

TEST_P(Drawing, ScaledSpriteHasNoFringeAndNothingOfItsNeighbours) {
    Texture* const sheet = Texture::create(imageOf({"GR..", "GRR.", "GRRR", "GGGG"}));
    Sprite* const sprite = Sprite::create(sheet, {1, 0, 3, 3});
    sprite->setScale(8);

    const Image image = rendered(sprite);
    EXPECT_THAT(image.at(0, 23), IsAbout(red));
    for (const Rgba pixel : image.pixels) {
        if (pixel.a < 100) continue;
        ASSERT_THAT(Rgba::of(pixel.color()), IsAbout(red));
    }
}

TEST_P(Drawing, SpriteBetweenPixelsStaysSharpAndNearestFilterStaysHard) {
    Sprite* const sprite = atOrigin(Sprite::create(frameOf({"RG"})));
    sprite->position = {0.6f, 0.3f};
    EXPECT_EQ(sketchOf(Screen::render(sprite, {4, 2})), (Sketch{"....", ".RG."}));

    sprite->position = {};
    sprite->setScale(2);
    sprite->getTexture()->smooth = false;
    EXPECT_EQ(sketchOf(rendered(sprite)), (Sketch{"RRGG", "RRGG"}));
}

TEST_P(Drawing, NinePatchKeepsItsCorners) {
    NinePatch* const patch = NinePatch::create(frameOf({"RKG", "KWK", "BKR"}));
    patch->setContentSize({6, 4});
    EXPECT_EQ(sketchOf(rendered(patch)), (Sketch{"RKKKKG", "KWWWWK", "KWWWWK", "BKKKKR"}));

    patch->setFrame(frameOf({"KKKKK", "KRRWG", "KBBWB"}), {1, 1, 4, 2}, {2, 1, 1, 1});
    EXPECT_EQ(sketchOf(rendered(patch)), (Sketch{"RRWWWG", "BBWWWB", "BBWWWB", "BBWWWB"}));
}

TEST_P(Drawing, ClipsNestAndEnd) {
    Node* const root = Node::create();
    Node* const outer = root->addChild(ClippingNode::create({4, 2}));
    outer->position = {1, 0};
    outer->addChild(ColorLayer::create(red))->position = {-9, -9};
    Node* const inner = outer->addChild(ClippingNode::create({9, 9}));
    inner->position = {2, 1};
    inner->addChild(ColorLayer::create(green))->position = {-9, -9};
    Node* const outside = outer->addChild(ClippingNode::create({1, 1}));
    outside->position = {-1, 2};
    outside->addChild(ColorLayer::create(white));
    root->addChild(ColorLayer::create(blue, {1, 1}))->position = {5, 2};

    EXPECT_EQ(sketchOf(Screen::render(root, {6, 3})), (Sketch{".....B", ".RRGG.", ".RRRR."}));
}

TEST_P(Drawing, Lines) {
    struct Shape : Node {
        void draw(Canvas& canvas) override { canvas.line({2, 4}, {12, 4}, 2, red); }
    };
    EXPECT_EQ(inkedBox(Screen::render(new Shape, {20, 20})), (Rect{2, 15, 10, 2}));
}

TEST_P(Drawing, ProgressBar) {
    const struct {
        float percentage;
        Point midpoint, changeRate;
        Sketch expected;
    } cases[] = {
        {50, Anchor::left, {1, 0}, {"RG..", "BW.."}},
        {25, Anchor::right, {1, 0}, {"...K", "...R"}},
        {50, Anchor::centre, {1, 0}, {".GB.", ".WK."}},
        {50, Anchor::bottom, {0, 1}, {"....", "BWKR"}},
        {250, Anchor::left, {1, 0}, {"RGBK", "BWKR"}},
        {-5, Anchor::left, {1, 0}, {"....", "...."}},
    };
    Progress* const bar = Progress::create(Sprite::create(frameOf({"RGBK", "BWKR"})));
    for (const auto& [percentage, midpoint, changeRate, expected] : cases) {
        bar->percentage = percentage;
        bar->midpoint = midpoint;
        bar->changeRate = changeRate;
        EXPECT_EQ(sketchOf(rendered(bar)), expected) << percentage;
    }
}

TEST_P(Drawing, ProgressSweepsEitherWayRound) {
    Progress* const dial =
        Progress::create(Sprite::create(frameOf(Sketch(20, std::string(20, 'R')))), Progress::Kind::radial);
    const auto eighthsShown = [&](float percentage) {
        dial->percentage = percentage;
        const Image image = rendered(dial);
        std::string shown;
        for (const auto& [x, y] :
             {std::pair{13, 2}, {17, 6}, {17, 13}, {13, 17}, {6, 17}, {2, 13}, {2, 6}, {6, 2}})
            shown += image.at(x, y).a ? '#' : '.';
        return shown;
    };
    EXPECT_EQ(eighthsShown(12.5f), "#.......");
    EXPECT_EQ(eighthsShown(50), "####....");
    EXPECT_EQ(eighthsShown(87.5f), "#######.");
    dial->reversed = true;
    EXPECT_EQ(eighthsShown(62.5f), "...#####");
}

TEST_P(Drawing, DigitsAreCellsOfTheStrip) {
    Pictures::keep("digits", imageOf({"RRGGBB"}));
    EXPECT_EQ(sketchOf(rendered(DigitLabel::create("20-71", "digits", {2, 1}))), (Sketch{"BBRR....GG"}));
    EXPECT_EQ(DigitLabel::create("1", "none", {2, 1}), nullptr);
}

TEST_P(Drawing, BarsFillWhatTheDesignSizeLeavesAndTexturesOutliveTheScreen) {
    Sprite* const sprite = atOrigin(Sprite::create(frameOf({"R"})));
    sprite->setScale(2000);
    EXPECT_EQ(Screen::capture(sprite).at(0, 0), red);

    ASSERT_TRUE(Screen::openOffscreen({12, 4}));
    EXPECT_EQ(sketchOf(Screen::capture(sprite)), Sketch(4, "KKKRRRRRRKKK"));
    EXPECT_LT((Screen::toWorld({3, 0}) - Point{0, 640}).length(), 0.01f);
    EXPECT_LT((Screen::toWorld({9, 4}) - Point{960, 0}).length(), 0.01f);
}

TEST(Canvas, OneSheetIsOneCallAndWhatIsNotSeenIsNone) {
    const auto callsFor = [](Node* root) {
        Canvas canvas(nullptr, Rect::of(Director::designSize()), 1);
        root->visit(canvas);
        return canvas.callCount();
    };
    Texture* const sheet = Texture::create(imageOf({"RGB"}));
    Node* const root = Node::create();
    for (int i = 0; i < 30; ++i) {
        root->addChild(Sprite::create(sheet, {float(i % 3), 0, 1, 1}))->position = {float(i), 10};
        root->addChild(Label::create("off screen"))->position = {-200, 10};
    }
    root->addChild(ClippingNode::create({5, 5}))->addChild(Sprite::create(frameOf({"W"})))->position = {50,
                                                                                                        50};
    EXPECT_EQ(callsFor(root), 1);

    root->addChild(Label::create("seen"));
    EXPECT_EQ(callsFor(root), 2);
}

TEST(Screen, NoDisplayIsNoWindowButPicturesCanStillBeTaken) {
    for (const char* variable : {"DISPLAY", "WAYLAND_DISPLAY", "XDG_RUNTIME_DIR", "SDL_VIDEODRIVER"})
        unsetenv(variable);
    const LogCapture log;
    EXPECT_FALSE(Screen::openWindow("Test", {96, 64}));
    EXPECT_EQ(log.count("No window"), 1);
    EXPECT_EQ(Screen::capture(ColorLayer::create(green)).at(959, 639), green);
    EXPECT_EQ(Screen::window(), nullptr);
}

} // namespace
