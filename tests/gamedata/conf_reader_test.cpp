/*
 * Checks how table files are verified, decoded and turned into records. The XmlEncrypt tests write
 * files with and without a digest trailer, or in scrambled form, and ask whether they load. The
 * ConfReader tests feed short texts to the single parsers and whole XML files to loadTable, which
 * fills the Part and Sample records declared here.
 */
#include "GameHooks.h"
#include "ResourcesManager/ItemLists.h"
#include "Utility/ConfReader.h"
#include "Utility/Deployment.h"
#include "Utility/Md5.h"
#include "Utility/XmlEncrypt.h"
#include "Utility/XmlTools.h"
#include "Utility/XmlTrailer.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "tests/support/Sandbox.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

bool reads(const std::string& name, const std::string& bytes) {
    return XmlEncrypt::getXmlDocPtr(writeFile(name, bytes)) != nullptr;
}

// Builds the digest by hand, with the salt appended to the text before hashing, so that a test can
// choose the bytes placed around it.
std::string digestOf(const std::string& text) { return md5Hex(text + Deployment::salt()); }

struct Part {
    CONF_FIELDS((u8, kind, required))
};

struct Sample {
    CONF_FIELDS((i32, id, required),
                (i32, count, 7),
                (Str<4>, name),
                (u64, big),
                (WholeFloat, whole),
                (Rect, box, optional, "rect"),
                (Elements<Part>, parts, optional, "part"))
};

} // namespace

TEST(XmlEncrypt, AcceptsEveryFormOfTheTrailer) {
    const std::string text = "<a/> and what follows";
    // The digest may follow the text directly or after a line break that is not part of the
    // digested text, and the one byte behind it may differ: a zero byte here, '>' on the next
    // line.
    EXPECT_TRUE(reads("a.dat", text + digestOf(text) + '\0'));
    EXPECT_TRUE(reads("b.dat", text + '\n' + digestOf(text) + '>'));
    EXPECT_THAT(Device::messageBoxes(), testing::IsEmpty());
}

TEST(XmlEncrypt, WritesATableThatLoads) {
    for (const char* text : {"<a/>", "<a/>\n", "<a/>\n\n"}) {
        const std::string path = writeFile("config_dat/a.xml", text);
        ASSERT_EQ(XmlEncrypt::md5XmlFile(path), 1);
        // The source is overwritten with text that is no XML, so loading by the same path succeeds
        // only if the table made by md5XmlFile is read in its place.
        writeFile("config_dat/a.xml", "it is the table beside this that is read");
        EXPECT_TRUE(XmlEncrypt::getXmlDocPtr(path));
    }
    EXPECT_EQ(XmlEncrypt::md5XmlFile(Files::writableFolder() + "none.xml"), -1);
}

TEST(XmlEncrypt, OneDamagedTableRefusesAllLaterOnes) {
    int timesTold = 0;
    gameHooks().tellOfDamagedFiles = [&] { ++timesTold; };
    const std::string good = XmlEncrypt::withTrailer("<a n='1'/>");
    std::string damaged = good;
    // Index 6 is the digit inside n='1', so the XML stays well formed and nothing but the digest
    // can tell that it was changed.
    damaged[6] = '9';
    EXPECT_TRUE(reads("good.dat", good));
    EXPECT_FALSE(reads("damaged.dat", damaged));
    // These are the same bytes that loaded two lines earlier. One mismatch is remembered and
    // refuses later tables as well, while the hook is told a single time.
    EXPECT_FALSE(reads("good.dat", good));
    EXPECT_EQ(timesTold, 1);

    // Plain files still load, wherever the game lives.
    EXPECT_TRUE(reads(".config/.data/lang/en/local_string.xml", "<a/>"));
}

// Four bytes cannot hold the 32 digits of an MD5 digest, so the length has to be checked before
// the trailer is cut off.
TEST(XmlEncrypt, RefusesAFileTooShortForATrailer) { EXPECT_FALSE(reads("short.dat", "<a/>")); }

TEST(XmlEncrypt, ScrambledAndEncipheredCopiesComeBack) {
    const std::string text = "<longer-than-one-block/>", folder = Files::writableFolder();
    const std::string path = writeFile("conf/deep/a.xml", text), copy = folder + "copy";
    ASSERT_TRUE(XmlEncrypt::encryptXmlFile1(path, copy));
    EXPECT_NE(Files::readPath(copy), text);
    EXPECT_TRUE(XmlEncrypt::getXmlDocPtr(copy, true));
    // The scrambled copy loads when getXmlDocPtr is given true, but readEncryptXmlFile expects
    // another form and refuses it.
    EXPECT_FALSE(XmlEncrypt::readEncryptXmlFile(copy));

    ASSERT_TRUE(XmlEncrypt::listDir(folder + "conf"));
    // One listDir call fills both folders and keeps the subfolder: the 24 characters become 36
    // bytes in conf_out, and conf_in holds the plain text again.
    EXPECT_EQ(Files::readPath(folder + "conf_out/deep/a.xml").value_or("").size(), 4u + 32);
    EXPECT_EQ(Files::readPath(folder + "conf_in/deep/a.xml"), text);
}

TEST(ConfReader, ReadsLists) {
    // With a limit of 3, " 3;4;;5;6" skips the empty entry and drops the 6. A minus sign counts
    // before the first number but not later, so "-1,-2" gives -1 and 2.
    const std::pair<const char*, std::vector<i32>> integers[] = {{"5,7|9", {5, 7, 9}},
                                                                 {"-1,-2", {-1, 2}},
                                                                 {" 3;4;;5;6", {3, 4, 5}},
                                                                 {"x8,", {8}},
                                                                 {"-", {}},
                                                                 {"", {}}};
    for (const auto& [text, numbers] : integers) EXPECT_EQ(Conf::parseIntList(text, 3), numbers) << text;

    // Unlike the integer lists, both numbers of a point keep their sign. A missing second number
    // is 0 and a third is ignored.
    const std::pair<const char*, Point> points[] = {
        {"1.5,-2", {1.5, -2}}, {"7", {7, 0}}, {"-20 35 9", {-20, 35}}, {"(1|2)", {1, 2}}, {"--", {}}};
    for (const auto& [text, point] : points) EXPECT_EQ(Conf::Syntax<Point>::parse(text), point) << text;

    // An empty field is skipped, whereas a field that is no number takes a place as 0. Short lists
    // are filled up with zeros and long ones cut at three.
    EXPECT_THAT(Conf::Syntax<CommaList<3>>::parse("3,,-5"), ElementsAre(3, -5, 0));
    EXPECT_THAT(Conf::Syntax<CommaList<3>>::parse("1,x,3,4"), ElementsAre(1, 0, 3));
}

TEST(ConfReader, CutsATextBetweenItsCharacters) {
    // Each of the two characters takes three bytes in UTF-8. A capacity of 5 would split the
    // second one, so it is dropped whole, and a capacity of 2 leaves nothing.
    const std::pair<std::size_t, const char*> cases[] = {{6, "剑云"}, {5, "剑"}, {3, "剑"}, {2, ""}};
    for (const auto& [capacity, text] : cases) EXPECT_EQ(Conf::parseText("剑云", capacity), text);
}

TEST(ConfReader, FillsRecordsUpToTheFirstThatLacksSomething) {
    writeFile("sample.xml", R"(<!DOCTYPE root [<!ENTITY e "cdef">]><root>
        <row id=" 1x" name="&lt;b&e;" big="3000000000" whole="2.9" rect="1,-2,3"><part kind="4"/><!-- --><other/></row>
        <row id="1" count="0"/> <Row/> <row id="2" count=""/> <row id="3"><part/></row> <row id="4"/></root>)");
    RecordMap<u32, Sample> rows;
    LogCapture log;
    // The part in row 3 lacks its required kind, which ends the load with false. Rows 1 and 2 stay
    // in the map and row 4 is not read; <Row/> does not match "row", or its missing id would have
    // ended the load sooner.
    EXPECT_FALSE(loadTable(
        "sample.xml", false, {""}, [&](ConfReader root) { return root.readMap("row", rows, &Sample::id); }));
    EXPECT_EQ(log.count("xml parse error: prop=kind"), 1);
    ASSERT_EQ(rows.size(), 2u);

    // The second row with id 1 did not replace the first, since its count is 0 and the default 7
    // is still found here.
    const Sample& first = *rows.find(1);
    EXPECT_EQ(first.count, 7);
    // The entities expand to "<bcdef", which Str<4> cuts to four bytes.
    EXPECT_EQ(first.name, "<bcd");
    EXPECT_EQ(first.big, 3'000'000'000u);
    EXPECT_EQ(first.whole, 2);
    EXPECT_EQ(first.box, (Rect{1, -2, 3, 0}));
    ASSERT_EQ(first.parts.size(), 1u);
    EXPECT_EQ(first.parts[0].kind, 4);
    // An attribute that is present but empty reads as 0; the default 7 is for an absent one.
    EXPECT_EQ(rows.find(2)->count, 0);
}

TEST(ConfReader, SaysWhyThereIsNothingToRead) {
    writeFile("text.xml", "no tag at all");
    writeFile("rootless.xml", "<?xml version='1.0'?>");
    const std::pair<const char*, const char*> cases[] = {
        {"missing.xml", "unreadable"}, {"text.xml", "Failed parse"}, {"rootless.xml", "rootless.xml error!"}};
    for (const auto& [file, line] : cases) {
        LogCapture log;
        // The callback would answer true, so false has to come from loadTable itself. Each cause
        // logs a different line, and only the unreadable file uses the message given by the
        // caller.
        EXPECT_FALSE(loadTable(file, false, {"unreadable"}, [](ConfReader) { return true; }));
        EXPECT_EQ(log.count(line), 1) << file;
    }
}
