#include "engine/director.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/pictures.h"
#include "engine/screen.h"
#include "engine/sprite.h"
#include "tests/engine/Pixels.h"
#include "tests/support/Mutations.h"
#include "tests/support/Sandbox.h"

#include <SDL_image.h>

namespace {

constexpr auto sheetText = R"(<?xml version="1.0" encoding="UTF-8"?>
<plist version="1.0"><dict>
  <key>texture</key><string>sheet.png</string>
  <key>frames</key><dict>
    <key>plain.png</key><dict>
      <key>x</key><integer>0</integer><key>y</key><integer>0</integer>
      <key>width</key><integer>1</integer><key>height</key><integer>2</integer>
    </dict>
    <key>trimmed.png</key><dict>
      <key>x</key><integer>1</integer><key>y</key><integer>1</integer>
      <key>width</key><integer>2</integer><key>height</key><integer>1</integer>
      <key>left</key><integer>1</integer><key>top</key><integer>0</integer>
      <key>fullWidth</key><integer>3</integer><key>fullHeight</key><integer>2</integer>
    </dict>
  </dict>
</dict></plist>)";

void writeSheet() {
    writeFile("test/sheet.png", imageOf({"RKK", "RGB"}).toPng());
    writeFile("test/sheet.plist", sheetText);
}

std::string jpegOf(Image image) {
    std::string bytes(4096, '\0');
    SDL_RWops* const sink = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    SDL_Surface* const surface = SDL_CreateRGBSurfaceWithFormatFrom(
        image.pixels.data(), image.width, image.height, 32, image.width * 4, SDL_PIXELFORMAT_RGBA32);
    IMG_SaveJPG_RW(surface, sink, false, 95);
    bytes.resize(std::size_t(SDL_RWtell(sink)));
    SDL_FreeSurface(surface);
    SDL_RWclose(sink);
    return bytes;
}

Sketch shownAs(const std::string& name) { return sketchOf(Pictures::find(name)->getImage()); }

TEST(Image, ReadsPngAndJpegWhateverTheName) {
    const Image image{2, 1, {{10, 20, 30, 40}, {250, 0, 7, 255}}};
    writeFile("really-png.jpg", image.toPng());
    writeFile("really-jpeg.png", jpegOf(Image::filled(9, 5, blue)));

    EXPECT_EQ(Image::load("really-png.jpg").value().pixels, image.pixels);
    EXPECT_EQ(sketchOf(Image::load("really-jpeg.png").value()), Sketch(5, "BBBBBBBBB"));

    const std::string photograph = jpegOf(Image::filled(300, 300, blue));
    EXPECT_TRUE(Image::decode(photograph));
    EXPECT_FALSE(Image::decode(photograph.substr(0, photograph.size() - 300))) << "it was cut off";
}

// Else a few bytes get past the limit, and the decoder asks for gigabytes.
TEST(Image, IsMeasuredAsTheDecoderFindsIt) {
    using namespace std::string_literals;
    const std::string frame = "\0\x11\x08\0\x1E\0\x28\3"s; // 40 x 30
    for (const std::string& before :
         {"\xFF\xC0"s, "\xFF\1\xFF\xC2"s, "\xFF\xD0\xFF\xFF\xC9"s, "\xFF\xE0\0\3-\xFF\xC1"s})
        EXPECT_EQ(Image::measure("\xFF\xD8" + before + frame), (Size{40, 30}));
    EXPECT_FALSE(Image::measure("\xFF\xD8\xFF\0\0\2\xFF\xC0"s + frame));

    std::string png = Image::filled(2, 1).toPng();
    EXPECT_EQ(Image::measure(png), (Size{2, 1}));
    EXPECT_FALSE(Image::measure(png.insert(8, "\0\0\0\x08tEXt\0\0\0\1\0\0\0\1\0\0\0\0"s)));
}

TEST(Image, DamagedBytesAreOneLogLine) {
    const Image image = imageOf({"RGBW", "K.RG", "BWK."});
    for (const std::string& good : {image.toPng(), jpegOf(image), Files::read("public/white.png").value()}) {
        for (const std::string& bytes : mutations(good, 300)) {
            LogCapture log;
            const auto decoded = Image::decode(bytes);
            ASSERT_EQ(log.take().size(), decoded ? 0u : 1u);
        }
    }
}

TEST(Pictures, SheetsComeBeforeKeptPicturesAndThoseBeforeFiles) {
    writeSheet();
    writeFile("trimmed.png", imageOf({"W"}).toPng());
    EXPECT_EQ(shownAs("trimmed.png"), Sketch{"W"});
    EXPECT_EQ(Pictures::find("trimmed.png"), Pictures::find("trimmed.png"));

    Pictures::keep("trimmed.png", imageOf({"K"}));
    EXPECT_EQ(shownAs("trimmed.png"), Sketch{"K"});

    ASSERT_TRUE(Pictures::loadSheet("test/sheet.plist"));
    EXPECT_EQ(shownAs("trimmed.png"), (Sketch{".GB", "..."}));
}

TEST(Pictures, ADrawnFileIsReadAgainForItsPixelsAndKeepsItsSizeWhateverBecameOfIt) {
    for (const char* name : {"same.png", "replaced.png", "damaged.png"}) {
        writeFile(name, imageOf({"RG"}).toPng());
        Screen::render(Sprite::create(name), {2, 1});
    }
    writeFile("replaced.png", imageOf({"B", "W"}).toPng());
    writeFile("damaged.png", "no picture");

    EXPECT_EQ(shownAs("same.png"), Sketch{"RG"});
    EXPECT_EQ(shownAs("replaced.png"), Sketch{"B."});
    EXPECT_EQ(shownAs("damaged.png"), Sketch{".."});
    Screen::close();
}

TEST(Texture, WhatWasDrawnLongestAgoMakesRoomAndComesBackWhenItIsDrawn) {
    constexpr int side = 1024, fitting = Texture::renderersShare / (side * side * sizeof(Rgba));
    std::vector<int> made(fitting + 1);
    std::vector<Ref<Sprite>> sprites;
    for (int& times : made) {
        const auto source = [&times] { return ++times, Image::filled(side, side, red); };
        sprites.push_back(Sprite::create(SpriteFrame::create(Texture::create({side, side}, source))));
    }
    const auto drawn = [](Node* node) { return sketchOf(Screen::render(node, {1, 1})); };

    for (Sprite* sprite : sprites) drawn(sprite);
    EXPECT_EQ(Texture::bytesInRenderer(), Texture::renderersShare);
    drawn(sprites[1]);
    EXPECT_EQ(drawn(sprites[0]), Sketch{"R"});
    EXPECT_EQ(made[1], 1);
    EXPECT_EQ(made[0], 2);

    // One frame that needs more does not make them anew each time.
    const Ref<Node> all = Node::create();
    for (Sprite* sprite : sprites) all->addChild(sprite);
    drawn(all);
    const std::vector<int> before = made;
    drawn(all);
    EXPECT_EQ(made, before);
    Screen::close();
}

TEST(Pictures, MissingOneIsNullAndASetterKeepsTheOld) {
    const LogCapture log;
    EXPECT_FALSE(Pictures::exists("nothing.png"));
    EXPECT_EQ(log.count("nothing.png"), 0);
    EXPECT_EQ(Sprite::create("nothing.png"), nullptr);
    EXPECT_EQ(log.count("nothing.png"), 1);
    EXPECT_EQ(NinePatch::create(""), nullptr);

    Sprite* const sprite = Sprite::create(Pictures::keep("old", imageOf({"RG"})));
    EXPECT_FALSE(sprite->setPicture("nothing.png"));
    EXPECT_EQ(sprite->getFrame(), Pictures::find("old"));
}

TEST(Pictures, SpriteKeepsItsFrameWhenTheSheetIsDropped) {
    writeSheet();
    Pictures::loadSheet("test/sheet.plist");
    const Ref<Sprite> sprite = Sprite::create("plain.png");
    Pictures::dropSheet("test/sheet.plist");
    endFrame();

    EXPECT_FALSE(Pictures::exists("plain.png"));
    EXPECT_EQ(sketchOf(sprite->getFrame()->getImage()), (Sketch{"R", "R"}));
}

TEST(Pictures, DroppingUnusedWaitsForRemovedNodesAndSparesWhatWasAskedForSince) {
    writeSheet();
    Pictures::loadSheet("test/sheet.plist");
    for (const char* name : {"removed", "asked for", "partly shown"}) Pictures::keep(name, imageOf({"RG"}));
    const Ref<Node> root = Node::create();
    root->addChild(Sprite::create("plain.png"));
    root->addChild(Sprite::create("partly shown", {0, 0, 1, 1}));
    Node* const removed = root->addChild(Sprite::create("removed"));

    Pictures::dropUnused();
    removed->removeFromParent();
    Pictures::find("asked for");
    Pictures::keep("new", imageOf({"B"}));
    Director::frame(0);

    EXPECT_FALSE(Pictures::exists("removed"));
    for (const char* name : {"asked for", "new", "partly shown", "trimmed.png"})
        EXPECT_TRUE(Pictures::exists(name)) << name;

    root->removeAllChildren();
    Pictures::dropUnused();
    Director::frame(0);
    EXPECT_EQ(Pictures::loadedBytes(), 0u);
}

TEST(Pictures, DamagedSheetIsOneLogLineOrHasFramesWithinItsTexture) {
    writeSheet();
    for (const std::string& bytes : mutations(sheetText, 400)) {
        writeFile("test/sheet.plist", bytes);
        LogCapture log;
        const bool loaded = Pictures::loadSheet("test/sheet.plist");
        ASSERT_EQ(log.take().size(), loaded ? 0u : 1u) << bytes;
        if (const SpriteFrame* const frame = Pictures::findInSheets("trimmed.png")) {
            ASSERT_TRUE(frame->rect.x >= 0 && frame->rect.right() <= 3 && frame->rect.top() <= 2) << bytes;
        }
        Pictures::dropSheet("test/sheet.plist");
    }
}

} // namespace
