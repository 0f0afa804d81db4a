#include "engine/files.h"
#include "engine/image.h"
#include "engine/random.h"
#include "tests/support/DrivenGame.h"
#include "tests/support/HttpPeer.h"
#include "tests/support/Sandbox.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>
#include <filesystem>

namespace {

constexpr auto sample = "host_sample";
constexpr Color night{0, 0, 80};

Image shot(DrivenGame& game) {
    const std::string file = Files::writableFolder() + "shot.png";
    const Json::Value size = game.must("shot " + file)["size"];
    const Image picture = Image::load(file).value();
    EXPECT_EQ(size[0], picture.width);
    EXPECT_EQ(size[1], picture.height);
    return picture;
}

Color colorAt(const Image& picture, Point place) {
    return picture.at(place.x, picture.height - place.y).color();
}

int whitePixels(const Image& picture, Rect box) {
    box.y = picture.height - box.top();
    return std::ranges::count_if(picture.part(box).pixels, [](Rgba pixel) { return pixel.r > 200; });
}

TEST(Drive, ASceneIsTappedDraggedAndTypedIntoAndItsPictureShowsIt) {
    constexpr Rect field{330, 295, 300, 50};
    DrivenGame game(sample);
    const Image before = shot(game);
    ASSERT_EQ(before.width, 960);
    ASSERT_EQ(before.height, 640);
    EXPECT_EQ(colorAt(before, {850, 550}), Colors::red);
    EXPECT_EQ(colorAt(before, {150, 150}), Colors::yellow);
    EXPECT_EQ(colorAt(before, {150, 300}), night) << "the list is clipped";
    EXPECT_EQ(whitePixels(before, field), 0);

    const Json::Value button = game.must("tap \"Light the lamp\"")["taken"];
    EXPECT_EQ(button["kind"], "ControlButton");
    EXPECT_EQ(button["name"], "BtnLight");
    EXPECT_EQ(button["tag"], -1);
    EXPECT_TRUE(game.must("tap 900 20")["taken"].isNull());

    EXPECT_EQ(game.must("drag 150 240 150 60")["taken"]["kind"], "ScrollView");
    game.must("step 1");
    EXPECT_EQ(game.must("tree Content")["rect"][1].asDouble(), 50 - 200);

    EXPECT_TRUE(game.must("type nobody listens")["taken"].isNull());
    game.must("tap Field");
    EXPECT_EQ(game.must("type 李 ")["taken"]["name"], "Field");
    game.must("type Bai\\n");
    EXPECT_EQ(game.must("tree Status")["text"], "Hello, 李 Bai");
    game.must("tap Field");
    EXPECT_EQ(game.must("back")["taken"]["name"], "Field");
    EXPECT_EQ(game.must("back")["taken"]["kind"], "SampleLayer");

    const Image after = shot(game);
    EXPECT_EQ(colorAt(after, {850, 550}), Colors::green);
    EXPECT_EQ(colorAt(after, {150, 150}), Colors::white);
    EXPECT_GT(whitePixels(after, field), 50);

    const Json::Value lines = game.must("log")["lines"];
    EXPECT_EQ(lines[lines.size() - 1], "Back");
    EXPECT_EQ(game.must("log")["lines"], Json::Value(Json::arrayValue));
    EXPECT_EQ(game.must("quit"), Json::Value(Json::objectValue));
    EXPECT_FALSE(game.readLine());
}

TEST(Drive, APressedFingerStaysAndMovesUntilItIsReleased) {
    DrivenGame game(sample);
    EXPECT_EQ(game.must("press 1 BtnLight")["taken"]["name"], "BtnLight");
    game.must("step 1");
    EXPECT_EQ(game.must("tree Status")["text"], "Ready");
    game.must("press 1 10 630");
    game.must("release 1");
    EXPECT_EQ(game.must("tree Status")["text"], "Ready") << "it has slid off the button";

    game.must("press 1 BtnLight");
    game.must("release 2");
    game.must("release 1");
    EXPECT_EQ(game.must("tree Status")["text"], "Lit");
}

TEST(Drive, TimePassesOnlyInStepAndWait) {
    DrivenGame game(sample);
    game.must("tap BtnLight");
    EXPECT_EQ(game.must("step 0.5")["time"].asDouble(), 0.5);
    EXPECT_EQ(game.must("tree Late")["visible"], false);
    EXPECT_TRUE(game.ask("tap Late").isMember("error"));

    EXPECT_EQ(game.ask("wait Late 1")["found"], false);
    EXPECT_NEAR(game.must("wait \"Better late\"")["time"].asDouble(), 2, 0.02);
    EXPECT_NEAR(game.ask("wait \"Better\"")["time"].asDouble(), 12, 0.02);
}

TEST(Drive, TheClockOutrunsNoAnswerAndDoesNotHangOnOneThatNeverComes) {
    HttpPeer peer;
    peer.answer("/", {.body = "Here \xff"});
    peer.answer("/", {.status = 0, .hangs = true});
    DrivenGame game(sample, {"--server", peer.url("/")});

    game.must("tap BtnAsk");
    game.must("step 0.5");
    EXPECT_EQ(game.must("tree Status")["text"], "Here \uFFFD");

    game.must("tap BtnAsk");
    EXPECT_LT(game.must("step 0.05")["time"].asDouble(), 0.6);
    EXPECT_EQ(game.must("tree Status")["text"], "Here \uFFFD");
}

TEST(Drive, WhatFailsIsAnErrorAndTheGameGoesOn) {
    DrivenGame game(sample);
    for (const char* line : {"",
                             "dance",
                             "step",
                             "step -1",
                             "step nan",
                             "step 1 2",
                             "tap",
                             "tap Nobody",
                             "tap 5",
                             "tap \"Ready",
                             "tap \"\"",
                             "tree Nobody",
                             "wait Late soon",
                             "drag 1 2 3",
                             "press BtnLight",
                             "press 0 BtnLight",
                             "release",
                             "shot",
                             "shot /proc/no/where.png"})
        EXPECT_TRUE(game.ask(line)["error"].isString()) << line;
    EXPECT_EQ(game.must("tree")["kind"], "Scene");
}

TEST(Drive, OptionsReachTheGameAndItsDataOutlastsIt) {
    const std::string script = writeFile("script", "log\ntree\n");
    const std::string data = Files::writableFolder() + "data";
    for (const int launch : {1, 2}) {
        Process game(sample,
                     {"--drive", script, "--data", data, "--lang", "zh", "--seed", "7", "--size", "568x320"});
        EXPECT_EQ(game.readJson()["lines"][0],
                  fmt::format("Launch {}, Chinese, chance {}", launch, Dice(7).next()));
        EXPECT_EQ(game.readJson()["rect"][2].asDouble(), 1136);
        EXPECT_EQ(game.finish(), 0);
    }
}

TEST(Drive, AFolderOfDataServesOneGameAtATimeAndIsFreeAfterACrash) {
    const std::vector<std::string> arguments{"--drive", "-", "--data", Files::writableFolder() + "data"};
    Process game(sample, arguments);
    game.writeLine("step 1");
    game.readJson();
    EXPECT_EQ(Process(sample, arguments).finish(), 1);
    game.sendSignal(SIGKILL);
    game.finish();
    EXPECT_EQ(Process(sample, arguments).finish(), 0);
}

TEST(Drive, EndedFromOutsideItLeavesNothingBehind) {
    const std::string folder = Files::writableFolder() + "tmp";
    std::filesystem::create_directory(folder);
    setenv("TMPDIR", folder.c_str(), true);
    DrivenGame game(sample);
    game.must("step 1");
    EXPECT_FALSE(std::filesystem::is_empty(folder));
    game.sendSignal(SIGTERM);
    EXPECT_EQ(game.finish(), 0);
    EXPECT_TRUE(std::filesystem::is_empty(folder));
}

TEST(Drive, BadOptionsAreRefused) {
    const std::vector<std::string> mistakes[] = {{"--size", "15x640"},
                                                 {"--size", "960x8193"},
                                                 {"--size", "960"},
                                                 {"--lang", "fr"},
                                                 {"--seed", "x"},
                                                 {"--seed", "4294967296"},
                                                 {"--drive"},
                                                 {"--dance"}};
    for (const auto& arguments : mistakes) EXPECT_EQ(Process(sample, arguments).finish(), 2) << arguments[0];
    EXPECT_EQ(Process(sample, {"--drive", "/no/such/file"}).finish(), 1);
    EXPECT_EQ(Process(sample, {"--help"}).finish(), 0);
}

} // namespace
