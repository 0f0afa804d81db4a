// Files, settings, the language, chance, and texts by characters.

#include "engine/device.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/log_file.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/utf8.h"
#include "tests/support/Sandbox.h"

#include <gtest/gtest.h>

namespace {

TEST(Files, AreFoundInTheOrderOfThePathsAndNeverOutside) {
    const std::string root = Files::writableFolder();
    writeFile("old/a.txt", "old");
    writeFile("new/a.txt", "new");
    const std::string secret = writeFile("secret.txt", "secret");
    Files::setWritableFolder(root + "new");

    Files::setSearchPaths({root + "old", root + "new"});
    EXPECT_EQ(Files::read("a.txt"), "old");
    Files::setSearchPaths({root + "new", root + "old"});
    EXPECT_EQ(Files::read("a.txt"), "new");
    EXPECT_EQ(Files::read(root + "old/a.txt"), "old");
    const std::string outside[] = {
        secret, root + "old/../secret.txt", "../secret.txt", "", ".", "/etc/passwd"};
    for (const std::string& name : outside) EXPECT_FALSE(Files::exists(name)) << name;
}

TEST(Settings, OutlastARestartAndADamagedFile) {
    const std::string chat = std::string(5000, '\n') + "3:x" + '\0' + "\xE4";
    Settings::setText("chat", chat);
    Settings::setInt("level", -7);
    ASSERT_TRUE(Settings::write());
    Settings::setBool("unwritten", true);
    Settings::reload();
    EXPECT_EQ(Settings::getText("chat"), chat);
    EXPECT_EQ(Settings::getInt("level"), -7);
    EXPECT_EQ(Settings::getInt("chat", 3), 3);
    EXPECT_FALSE(Settings::getBool("unwritten"));

    LogCapture log;
    writeFile("settings", "5:level\n1:9\n6:volume\n18446744073709551615:1");
    Settings::reload();
    EXPECT_EQ(Settings::getInt("level"), 9);
    EXPECT_EQ(log.count("damaged"), 1);
    ASSERT_TRUE(Settings::write());
    EXPECT_NE(Files::read(Files::writableFolder() + "settings.damaged-1").value().find("volume"),
              std::string::npos);
}

TEST(Device, SpeaksTheLanguageThatTheSystemNamesFirst) {
    using enum Device::Language;
    const struct {
        const char *locale, *liked, *forced;
        Device::Language language;
    } cases[] = {{"zh_CN.UTF-8", "", "", chinese},
                 {"en_US.UTF-8", "zh_CN:en", "", chinese}, // as desktops set it
                 {"zh_CN.UTF-8", "en_GB:zh_CN", "", english},
                 {"fr_FR.UTF-8", "fr:zh_TW:en", "", chinese},
                 {"zh_CN.UTF-8", "zh_CN", "C.UTF-8", english},
                 {"", "", "", english}};
    unsetenv("LC_MESSAGES");
    for (const auto& [locale, liked, forced, language] : cases) {
        setenv("LANG", locale, true);
        setenv("LANGUAGE", liked, true);
        setenv("LC_ALL", forced, true);
        EXPECT_EQ(Device::language(), language) << locale << " " << liked << " " << forced;
    }
}

TEST(Log, ItsFileMakesWayForTheNextAndOnlyTheLastOneStays) {
    const std::string file = Files::writableFolder() + "new/log";
    keepLogIn(file);
    const LogCapture alsoHeard;
    for (int line = 0; line < 30'000; ++line) logLine("%0100d", line);
    const std::string latest = Files::readPath(file).value(), before = Files::readPath(file + ".old").value();
    EXPECT_TRUE(latest.ends_with("29999\n"));
    for (const std::string& part : {latest, before}) EXPECT_LT(part.size(), 1'100'000u);
}

TEST(Random, DrawsWhatTheSystemWouldAndKeepsAFixedSeed) {
    Random::fixSeed(42);
    Random::seed(7);
    srand48(42);
    for (int draw = 0; draw < 100; ++draw) ASSERT_EQ(Random::next(), lrand48());
}

TEST(Utf8, CountsBrokenBytesOneByOne) {
    for (const auto& [text, length] :
         {std::pair{"a剑é😀", 4u}, {"\xE5\x89", 2u}, {"\xC0\x80", 2u}, {"\xFF!", 2u}})
        EXPECT_EQ(Utf8::length(text), length) << text;
    EXPECT_EQ(Utf8::first("a剑云", 2), "a剑");
}

} // namespace
