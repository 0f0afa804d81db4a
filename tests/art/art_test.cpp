// The tools that draw the pictures and make the sounds, and what they make of the shipped descriptions.
#include "engine/files.h"
#include "engine/log.h"
#include "engine/particles.h"
#include "engine/pictures.h"
#include "tests/support/Sandbox.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <tinyxml2.h>

#include <filesystem>
#include <sstream>

namespace {

using testing::EndsWith;
using testing::HasSubstr;

// Runs a tool in the writable folder, and answers what it said; "FAILED" is added if it did. A font
// cache lands there, too: where it has no place, the tool would also say that.
std::string run(const std::string& tool, const std::string& arguments) {
    // Both output streams of the tool go into the file "said", so a test sees errors and ordinary
    // messages alike.
    const std::string command = fmt::format("cd {} && XDG_CACHE_HOME=. {} {} >said 2>&1",
                                            shellWord(Files::writableFolder()),
                                            shellWord(programPath(tool)),
                                            arguments);
    const bool good = std::system(command.c_str()) == 0;
    // The tool has changed files behind the engine's back, so lookups made before it ran may no
    // longer hold.
    Files::forgetLookups();
    return Files::read("said").value() + (good ? "" : "FAILED");
}

std::string draw(const std::string& descriptions) {
    writeFile("descriptions/test.xml", "<pictures>\n" + descriptions + "</pictures>");
    return run("draw_pictures", "--tables tables --names sources --record record descriptions .");
}

std::string play(const std::string& sound) {
    writeFile("score.xml", "<sounds>\n" + sound + "</sounds>");
    return run("make_sounds", ". score.xml");
}

// Skips the first 44 bytes and takes the rest as 16-bit samples in the machine's own byte order. A
// file that is missing or shorter than that throws, which fails the test.
std::vector<std::int16_t> samplesOf(const std::string& file) {
    const std::string data = Files::read(file).value().substr(44);
    std::vector<std::int16_t> samples(data.size() / 2);
    std::memcpy(samples.data(), data.data(), data.size());
    return samples;
}

// Visits matching elements at any depth, in document order and a parent before its children, so
// rows may sit inside groups. The starting element itself is not visited.
void forEach(const char* name,
             const tinyxml2::XMLElement* parent,
             const std::function<void(const tinyxml2::XMLElement*)>& visit) {
    for (auto* child = parent->FirstChildElement(); child; child = child->NextSiblingElement()) {
        if (child->Name() == std::string_view(name)) visit(child);
        forEach(name, child, visit);
    }
}

// The assertion leaves only this function: with a table that does not load, the failure is
// recorded, no row is visited and the calling test goes on.
void forEachRow(const std::string& table,
                const char* name,
                const std::function<void(const tinyxml2::XMLElement*)>& visit) {
    tinyxml2::XMLDocument document;
    ASSERT_EQ(document.LoadFile((Files::resourceFolder() + "../tables/" + table + ".xml").c_str()),
              tinyxml2::XML_SUCCESS);
    forEach(name, document.RootElement(), visit);
}

constexpr Rgba red{255, 0, 0, 255}, blue{0, 0, 255, 255};

TEST(DrawPictures, FamiliesComeFromRangesAndTableRows) {
    writeFile("tables/pets.xml",
              R"(<pets><kind fur="#0000ff"><pet id="2007"/><pet id="3001"/></kind></pets>)");
    // The range makes a_2 and a_3, with $1 as the number and the colours taken in turn. The second
    // description of a_3 changes nothing, as the first one wins. Pet 2007 lies within the
    // condition and becomes pet_7, its colour coming from the element around it; pet 3001 is left
    // out. That makes three pictures.
    EXPECT_EQ(draw(R"x(<style name="plain" painter="solid" size="9 9"/>
                      <picture name="a_{2..3}.png" like="plain" size="$1 4" colour="#ff0000|#0000ff"/>
                      <picture name="a_3.png" like="plain"/>
                      <picture rows="pets:pet" where="id=2000..2999" name="pet_$(id-2000).jpg" like="plain" colour="$fur"/>)x"),
              "Drew 3 of 3 pictures and sheets.\n");
    EXPECT_EQ(Image::load("a_2.png")->pixels, std::vector(2 * 4, red));
    EXPECT_EQ(Image::load("a_3.png")->pixels, std::vector(3 * 4, blue));
    EXPECT_EQ(Image::load("pet_7.jpg")->pixels, std::vector(9 * 9, blue));
}

TEST(DrawPictures, WhatDiffersInChineseIsDrawnTwice) {
    writeFile("tables/inns.xml", R"(<inns><inn id="1" name="Inn"/></inns>)");
    writeFile("tables/zh/inns.xml", R"(<inns><inn id="1" name="客栈"/></inns>)");
    // The sign differs by its own text.zh and the inn by its row in tables/zh, so each counts
    // twice; the wall has no text and counts once: 2 + 2 + 1 = 5.
    EXPECT_EQ(draw(R"(<picture name="sign.png" painter="lettering" size="90 60" text="Open" text.zh="开门"/>
                      <picture rows="inns:inn" name="inn_$id.png" painter="lettering" size="90 60" text="$name"/>
                      <picture name="wall.png" painter="solid" size="9 9"/>)"),
              "Drew 5 of 5 pictures and sheets.\n");
    for (const std::string name : {"sign.png", "inn_1.png"})
        EXPECT_NE(Image::load(name)->pixels, Image::load("lang/zh/" + name)->pixels) << name;
}

TEST(DrawPictures, TheEngineGetsBackWhatWasPackedAndTrimmed) {
    // Starting at 9, two frames are dot_09 and dot_10, and with a single drawing both show the
    // same one.
    draw(R"(<sheet name="s/all.plist">
              <picture name="dot_%02d.png" size="40 30" first="9" frames="2" drawings="1">
                <layer painter="solid" box="5 7 2 3" colour="#ff0000"/>
              </picture>
              <picture name="full.png" painter="solid" size="8 8" colour="#0000ff/50"/>
            </sheet>)");
    ASSERT_TRUE(Pictures::loadSheet("s/all.plist"));

    const SpriteFrame* dot = Pictures::find("dot_10.png");
    EXPECT_EQ(dot->fullSize, (Size{40, 30}));
    // Only a patch of 2 by 3 is painted, yet it must come back at its old place within the full 40
    // by 30, so its six pixels are all red.
    EXPECT_EQ(dot->getImage().part({5, 7, 2, 3}).pixels, std::vector(6, red));
    EXPECT_TRUE(dot->texture == Pictures::find("dot_09.png")->texture) << "a held drawing is packed once";
    // An opacity of 50 percent is 127.5 of 255, rounded up to 128.
    EXPECT_EQ(Pictures::find("full.png")->getImage().pixels, std::vector(64, Rgba{0, 0, 255, 128}));
}

TEST(DrawPictures, AMaskedPictureCarriesItsMaskInTheLowerHalf) {
    draw(
        R"(<picture name="bust.jpg" size="2 1" masked="yes"><layer painter="solid" box="0 0 1 1" colour="#0000ff"/></picture>)");
    const Image image = Image::load("bust.jpg").value();
    // Must hold before the pixels of the second row are read.
    ASSERT_EQ(image.height, 2);
    EXPECT_EQ(image.at(0, 0), blue);
    // The mask is white under the painted left pixel and black under the bare right one.
    EXPECT_EQ(image.at(0, 1), (Rgba{255, 255, 255, 255}));
    EXPECT_EQ(image.at(1, 1), (Rgba{0, 0, 0, 255}));
}

TEST(DrawPictures, ANameInUseGetsAWildcardsPictureOrAReportedDefault) {
    writeFile("sources/Panel.cpp",
              R"(show("new/ok_btn.png", "tab_5.png", "item_%d.png", "_light.png", "a/../../up.png");)");
    // The names are found in the source text. tab_5 fits the wildcard, and $1 makes it 5 wide;
    // new/ok_btn fits nothing, so it gets a default and is reported. The pattern, the bare ending
    // and the path that climbs out of the folder are neither drawn nor reported.
    EXPECT_THAT(
        draw(R"(<picture name="tab_*.png" painter="solid" size="$1 1"/>)"),
        EndsWith("Drew 2 of 2 pictures and sheets.\nNot yet described in assets/pictures: new/ok_btn.png\n"));
    EXPECT_EQ(Image::load("tab_5.png")->width, 5);
    EXPECT_TRUE(Image::load("new/ok_btn.png"));
}

TEST(DrawPictures, OnlyWhatChangedIsDrawnAgain) {
    const std::string plain = R"(<picture name="plain.png" painter="solid" size="4 4"/>)";
    // The emblem uses the outline through two shapes, so a change to the inner one has to be
    // noticed through the outer one.
    const auto sign = [](const char* outline) {
        return fmt::format(
            R"(<shape name="inner"><part d="{}"/></shape><shape name="outer"><part shape="inner"/></shape>
                              <picture name="sign.png" painter="emblem" emblem="outer" size="20 20"/>)",
            outline);
    };
    EXPECT_THAT(draw(plain + sign("O50 50 40")), HasSubstr("Drew 2 of 2"));
    // With nothing to draw, the tool says nothing at all.
    EXPECT_EQ(draw(plain + sign("O50 50 40")), "");
    EXPECT_THAT(draw(plain + sign("O50 50 20")), HasSubstr("Drew 1 of 2"));

    // A picture that has gone missing is drawn again though its description is the same, and one
    // that is no longer described is deleted.
    std::filesystem::remove(Files::fullPath("plain.png"));
    EXPECT_THAT(draw(plain), HasSubstr("Drew 1 of 1"));
    EXPECT_FALSE(Files::exists("sign.png"));
}

TEST(DrawPictures, AWrongDescriptionStopsTheBuildWithItsLineEveryTime) {
    for (const char* wrong : {R"(name="a.png" size="4 4" painter="nobody")",
                              R"(name="a.png" size="4 4" painter="solid" colour="mauve")",
                              R"(name="a.png" size="4 4" painter="emblem" emblem="nothing")",
                              R"(name="a.png" size="4")",
                              R"(name="a.png" size="-4 4")",
                              R"(name="a.png" size="4 4" like="nothing")",
                              R"(name="a{1,2.png" size="4 4")",
                              R"(name="../a.png" size="4 4")",
                              R"x(name="a$(id/0).png" size="4 4")x"}) {
        // The second build shows that a failure is not recorded as done, which would let the same
        // mistake pass the next time.
        for (int build = 0; build < 2; ++build)
            EXPECT_THAT(draw(fmt::format("<picture {}/>", wrong)),
                        testing::AllOf(HasSubstr("test.xml:2: "), EndsWith("FAILED")))
                << wrong;
    }
}

TEST(ShippedPictures, EveryItemUnitAndTownsmanHasItsFrames) {
    ASSERT_TRUE(Pictures::loadSheet("item/items.plist"));
    forEachRow("item", "ITEM", [](auto* item) {
        EXPECT_TRUE(Pictures::find(fmt::format("item_{}.png", item->Attribute("item_id"))));
    });

    // Frame numbers have four digits: a start of 3 and a count of 2 ask for 0003 and 0004 after
    // the prefix. Without a frameCount the attribute reads as 0 and nothing is checked.
    const auto expectFrames = [](const char* prefix, auto* range) {
        for (int i = 0; i < range->IntAttribute("frameCount"); ++i)
            EXPECT_TRUE(
                Pictures::find(fmt::format("{}{:04}.png", prefix, range->IntAttribute("frameStart") + i)));
    };
    ASSERT_TRUE(Pictures::loadSheet("action/AttackHit.plist"));
    forEachRow("sprite_resource", "SPRITE", [&](auto* unit) {
        // The unit's sheets must be loaded before its frames are looked up below.
        forEach("SOURCE", unit, [](auto* source) {
            EXPECT_TRUE(Pictures::loadSheet(source->Attribute("file")));
        });
        forEach("ANIMAT", unit, [&](auto* range) {
            // A range may name its own prefix; otherwise the unit's applies.
            const char* const effect = range->Attribute("fileHead");
            expectFrames(effect ? effect : unit->Attribute("resFile"), range);
        });
    });
    forEachRow("community_config", "NPC", [&](auto* look) {
        if (!look->Attribute("plistFile")) return;
        EXPECT_TRUE(Pictures::loadSheet(std::string("npc/") + look->Attribute("plistFile")));
        expectFrames(look->Attribute("resFile"), look);
    });
}

// What has no icon does not drop, and a sound that is missing is only silence.
TEST(ShippedPictures, AFightHasTheIconsOfItsDropsAndItsSounds) {
    ASSERT_TRUE(Pictures::loadSheet("item/battle_items.plist"));
    // Places 0, 3, 6 and so on hold the items: "12,1,50,7,2,30" asks for item_12 and item_7. A
    // missing attribute reads as an empty list and asks for nothing.
    const auto expectIcons = [](const char* drops) { // item, count, rate, item …
        std::istringstream numbers(drops ? drops : "");
        std::string number;
        for (int place = 0; std::getline(numbers, number, ','); ++place)
            EXPECT_TRUE(place % 3 || Pictures::findInSheets("item_" + number + ".png")) << number;
    };
    forEachRow("monster_config", "MONSTER", [&](auto* monster) { expectIcons(monster->Attribute("drop")); });
    forEachRow("mission_config", "TRAP", [&](auto* trap) { expectIcons(trap->Attribute("drop")); });
    forEachRow("mission_config", "THIEF_DROP", [&](auto* thief) {
        expectIcons(thief->FirstChildElement("DROP_LIMIT")->Attribute("itemList"));
    });

    for (const char* element : {"SPRITE", "ATTACK_ACTION"}) {
        forEachRow("sprite_resource", element, [](auto* row) {
            // Either attribute may be absent, which passes; one that is given must name a file in
            // the music folder.
            for (const char* sound : {row->Attribute("music"), row->Attribute("diemusic")})
                EXPECT_TRUE(!sound || Files::exists(std::string("music/") + sound)) << sound;
        });
    }
}

TEST(ShippedPictures, TheParticleFilesLoad) {
    // Set up before loading, so that a file which loads but logs a complaint fails the test as
    // well.
    LogCapture log;
    for (const char* name : {"fire",
                             "synthesis_effect_1",
                             "synthesis_effect_2",
                             "card_flower",
                             "flower_fly_effect",
                             "battle_fire"}) {
        const ParticleSystem* system = ParticleSystem::create(fmt::format("effect/{}.plist", name));
        EXPECT_TRUE(system && Pictures::find(system->recipe.picture)) << name;
    }
    EXPECT_THAT(log.take(), testing::IsEmpty());
}

TEST(MakeSounds, ANoteHasItsPitchAndALoopItsLength) {
    // A rest of one beat and a note of three make four beats of half a second, so the loop lasts 2
    // seconds, or 44100 samples.
    ASSERT_EQ(
        play(
            R"(<sound name="a.mp3" beat="0.5" peak="0.5" loop="yes"><part voice="flute" notes="- | F#4:3"/></sound>)"),
        "");
    const auto samples = samplesOf("a.mp3");
    constexpr int second = 22050;
    ASSERT_EQ(samples.size(), 2u * second);
    // Sample 10 lies within the opening rest, so it can only sound if the note's tail is carried
    // round to the start.
    EXPECT_NE(samples[10], 0) << "the end of the note rings into the beginning";

    int waves = 0, loudest = 0;
    // Each rise through zero is one wave. The note begins after half a second and fills the whole
    // second counted here, so the count is its pitch in hertz: about 370 for F#4.
    for (int i = second; i < 2 * second; ++i) waves += samples[i - 1] < 0 && samples[i] >= 0;
    for (const int sample : samples) loudest = std::max(loudest, std::abs(sample));
    EXPECT_NEAR(waves, 370, 1);
    // A peak of 0.5 is half of the 16-bit range, 32768 / 2 = 16384, give or take the rounding.
    EXPECT_NEAR(loudest, 16384, 1);
}

TEST(MakeSounds, AWrongScoreStopsTheBuildWithItsLine) {
    // An unknown voice, a note that does not exist, a negative length and a part without notes.
    for (const char* wrong : {R"(voice="kazoo" notes="A4")",
                              R"(voice="bell" notes="H4")",
                              R"(voice="bell" notes="A4:-1")",
                              R"(voice="bell")"})
        EXPECT_THAT(play(fmt::format(R"(<sound name="a.mp3"><part {}/></sound>)", wrong)),
                    testing::AllOf(HasSubstr("score.xml:2: "), EndsWith("FAILED")))
            << wrong;
}

} // namespace
