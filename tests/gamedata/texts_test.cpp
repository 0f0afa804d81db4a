/*
 * Checks how texts are formatted, looked up in the device's language and packed from topic files.
 * Lookups read what the last loadLocalString left behind, so a test sets the language and puts its
 * files in place first, then loads, then asks. The packing tests run pack_texts as a separate
 * program on the writable folder and read its result back through the same lookups.
 */
#include "Utility/LocalLanguage.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "tests/support/Sandbox.h"

#include <gmock/gmock.h>

using namespace LocalLanguage;
using testing::HasSubstr;

TEST(FormatText, PrintsAsPrintfDoes) {
    EXPECT_EQ(formatText("%s:%02d:%-3d|%+d %u%%", std::string("t"), 5, 7, 1u, 80), "t:05:7  |+1 80%");
    EXPECT_EQ(formatText("%.1f %5.2s %c %x %lld", 1.25f, "abc", 'z', -1, 1LL << 40),
              "1.2    ab z ffffffff 1099511627776");
    EXPECT_EQ(formatText("%2$s %1$d %2$s", 1, "a"), "a 1 a");
}

TEST(FormatText, AWrongFormatGivesAPoorText) {
    // The argument's own type wins over the letter in the format: a number prints under %s, a text
    // under %d, and -2.9 is cut to -2. Nothing is read as a type it does not have.
    EXPECT_EQ(formatText("%s %d %d %.1f", 7, "text", -2.9, 3), "7 text -2 3.0");
    EXPECT_EQ(formatText("%d %d", 4'000'000'000u, UINT64_MAX), "4000000000 18446744073709551615");
    EXPECT_EQ(formatText("%s|%s|%9$d", static_cast<const char*>(nullptr)), "||");
    // Directives that are not supported stay in the text as they are and use up no argument.
    EXPECT_EQ(formatText("%n %p %*d 50% damage %", 1), "%n %p %*d 50% damage %");
    EXPECT_LE(formatText("%99999999999d%.99999999999f", 1, 1.0).size(), 5000u);
    // The result is cut at 100 * 1024 - 1 characters.
    EXPECT_EQ(formatText("%s", std::string(200'000, 'x')).size(), 102'399u);
}

TEST(LocalLanguage, FollowsTheDeviceAndFallsBackOnChinese) {
    EXPECT_EQ(getLocalString("word_ok"), "");
    using enum Device::Language;
    // English comes back after the fallback to Chinese, which shows that a load replaces the texts
    // of the one before.
    for (const auto& [language, ok] :
         {std::pair{english, "OK"}, {other, "确定"}, {english, "OK"}, {chinese, "确定"}}) {
        Device::setLanguage(language);
        loadLocalString();
        EXPECT_EQ(getLocalString("word_ok"), ok);
    }
    EXPECT_EQ(formatLocalString("TD_TASK_MAIN", 12), "主线任务12");
    EXPECT_EQ(formatLocalString("unknown", 12), "");
    EXPECT_EQ(getLocalString(nullptr), "");

    // With only the writable folder left, the shipped texts are out of reach and the load fails.
    // The Chinese file written next then serves a device that is still set to English.
    Files::setSearchPaths({Files::writableFolder()});
    Device::setLanguage(english);
    const LogCapture log;
    loadLocalString();
    EXPECT_EQ(log.count("Load local setting error!"), 1);
    writeFile("lang/zh/local_string.xml", R"(<r><string name="word_ok">好</string></r>)");
    loadLocalString();
    EXPECT_EQ(getLocalString("word_ok"), "好");
}

TEST(LocalLanguage, ADownloadedFileIsReadOverTheShippedOne) {
    Device::setLanguage(Device::Language::english);
    loadLocalString();
    const std::string tooLong(3000, 'x');
    writeFile("lang/en/local_string.xml",
              R"(<any><string name="word_ok">Yes</string><string name="word_ok">Aye</string>
                 <string name="escapes">a\nb\\c\q&amp;\</string><string>nameless</string>
                 <group><string name="deep">no entry</string></group>
                 <string name=")" +
                  tooLong + "\">" + tooLong + "</string></any>");
    loadLocalString();

    EXPECT_EQ(getLocalString("word_ok"), "Aye");
    EXPECT_EQ(getLocalString("word_cancel"), "Cancel");
    // The raw string passes its backslashes on to the file. An unknown escape such as \q loses
    // only the backslash, and a single one at the end vanishes.
    EXPECT_EQ(getLocalString("escapes"), "a\nb\\cq&");
    EXPECT_EQ(getLocalString(""), "nameless");
    EXPECT_EQ(getLocalString("deep"), "");
    // Names and texts of 3000 characters are both cut to 2047, so the cut name is the key.
    EXPECT_EQ(getLocalString(tooLong.substr(0, 2047)), tooLong.substr(0, 2047));
}

namespace {

// Packs files with these entries into the writable folder. Answers whether it went well, and what was said.
std::pair<bool, std::string> pack(const std::vector<std::string>& files) {
    std::string command = shellWord(programPath("pack_texts")) + " " + shellWord(Files::writableFolder());
    for (std::size_t i = 0; i < files.size(); ++i) {
        command += " " + shellWord(writeFile(std::to_string(i) + ".xml", "<texts>" + files[i] + "</texts>"));
    }
    // std::system returns only a status, so the messages go through a file. The shell creates it
    // even if the program says nothing, and the read below relies on that.
    const std::string said = Files::writableFolder() + "said";
    const bool good = std::system((command + " 2>" + shellWord(said)).c_str()) == 0;
    return {good, *Files::readPath(said)};
}

} // namespace

TEST(PackTexts, MergesTopicsAndKeepsTheFirstOfARepeatedKey) {
    // The translations may take the arguments in a different order, because zh numbers its own.
    const auto [good, said] =
        pack({R"(<text key="a" en=" %s &lt; %d\n" zh="%2$u %1$s"/><text key="gap" en=" " zh=""/>)",
              R"(<text key="a" en="again" zh="又"/>)"});
    EXPECT_TRUE(good);
    EXPECT_THAT(said, HasSubstr("1.xml:1: warning: 'a'"));
    Device::setLanguage(Device::Language::english);
    loadLocalString();
    EXPECT_EQ(formatLocalString("a", "x", 2), " x < 2\n");
    EXPECT_EQ(getLocalString("gap"), " ");
}

TEST(PackTexts, RefusesWhatWouldReadBadly) {
    for (const char* entry : {R"(<text key="a" en="only"/>)",
                              R"(<text en="no" zh="key"/>)",
                              R"(<text key="a" en="%s %d" zh="%d %s"/>)",
                              R"(<text key="a" en="%d" zh="none"/>)",
                              "<text"}) {
        const auto [good, said] = pack({entry});
        EXPECT_FALSE(good) << entry;
        EXPECT_THAT(said, HasSubstr("0.xml"));
        // A refused entry must not leave an output file behind.
        EXPECT_FALSE(Files::readPath(Files::writableFolder() + "lang/en/local_string.xml"));
    }
}
