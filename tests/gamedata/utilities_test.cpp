/*
 * Runs the game's general helpers against small inputs whose results can be worked out by hand.
 * The helpers keep their state in globals such as Settings, GameData, Files, Device and
 * UserDataEx, so the tests first write the tables or set the values they need and then call the
 * helper. Chat history goes out through Settings and is read back after a reload; mission order
 * and chapters come from two tiny tables written on the spot. Code that runs over time is driven
 * by hand: Director::frame advances an action, and runPostedWork delivers finished downloads.
 */
#include "HelpUtility.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/MissionRules.h"
#include "UpdateAbility.h"
#include "UserData.h"
#include "Utility/CCShark.h"
#include "Utility/CommonUtility.h"
#include "Utility/HttpGetImg.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/director.h"
#include "engine/files.h"
#include "engine/main_thread.h"
#include "engine/node.h"
#include "engine/notifications.h"
#include "engine/pictures.h"
#include "engine/settings.h"
#include "tests/support/HttpPeer.h"
#include "tests/support/Sandbox.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

using testing::ElementsAre;

// Fifty-one messages go into a history that holds fifty, so the last one has to take the place of
// an older one. Slots are filled from 0, which makes the slot number equal to the line number up
// to 49.
TEST(ChatHistory, SurvivesARestartWithTheOldestReplaced) {
    UserData::MessageStore store;
    for (u32 line = 0; line <= 50; ++line) {
        const u32 time = line == 7 || line == 9 ? 1 : 100 + line;
        // The user id does not fit into a signed 32-bit number, and the markup characters and the
        // line break must be escaped to come back whole from the stored XML attribute.
        const messageBody body{
            4'000'000'000, time, "<林 & \"Co\">", 2, 3, 4, 5, 6, true, "line\n" + std::to_string(line)};
        CommonUtility::insertMessage(store, "Global", 3, 77, body);
    }
    EXPECT_EQ(store.at(7).Msg, "line\n50");

    Settings::reload();
    UserData::MessageStore loaded;
    // Runs one slot past the last used one. Had the 51st message been stored under slot 50 as
    // well, loaded would have an extra entry and differ from store.
    for (int slot = 0; slot <= 50; ++slot) {
        if (messageBody body; CommonUtility::loadMessage("Global", 3, 77, slot, body)) loaded[slot] = body;
    }
    EXPECT_EQ(loaded, store);

    // A free slot is used before any message is replaced or a new slot begun, so the message lands
    // in slot 2. Fields left out are still written, with their defaults.
    store.erase(2);
    CommonUtility::insertMessage(store, "Global", 3, 77, {.UserID = 1, .Msg = "gap"});
    EXPECT_EQ(
        Settings::getText("Global3Message77Body2"),
        R"(<body UserID="1" Time="0" Nick="" Level="0" UnitID="0" VipLevel="0" ChannelID="0" TargetID="0" )"
        R"(IsJson="false" Msg="gap"/>)");
    CommonUtility::clearMessage("Global", 3, 77);
    EXPECT_FALSE(CommonUtility::loadMessage("Global", 3, 77, 49, store[0]));
}

// A failed decode leaves nothing of the earlier contents behind: the 5 set here is 0 afterwards. A
// damaged attribute is not a failure. Level="high" reads as 0, and a missing UnitID becomes 1,
// although a fresh messageBody has 0 there.
TEST(ChatHistory, ADamagedSlotIsSkippedOrFilledUp) {
    messageBody body{.UserID = 5};
    EXPECT_FALSE(CommonUtility::decodeMessageBody("<body", body));
    EXPECT_FALSE(CommonUtility::decodeMessageBody("<!-- nothing -->", body));
    EXPECT_EQ(body.UserID, 0u);
    EXPECT_TRUE(CommonUtility::decodeMessageBody(R"(<body UserID="9" Level="high"/>)", body));
    EXPECT_EQ(body, (messageBody{.UserID = 9, .UnitID = 1}));
}

TEST(ChatHistory, AColouredTextKeepsItsColours) {
    const std::vector<Color> colors{{1, 2, 3}, Colors::red};
    const auto read = CommonUtility::readJsonMessage(CommonUtility::getJsonMessage("你好$\"hero\"", colors));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->text, "你好$\"hero\"");
    EXPECT_EQ(read->colors, colors);
    // Valid JSON is not enough; an array is refused where the message object is expected.
    EXPECT_FALSE(CommonUtility::readJsonMessage("[1]"));
}

TEST(CommonUtility, CutsTexts) {
    // Start and length count characters, not bytes: 你 and 好 take three bytes apiece in UTF-8. A
    // start at or past the end gives an empty text, and so does a text with a broken byte, even
    // though a z follows it.
    EXPECT_EQ(CommonUtility::getUTF8Substring("a你好b", 1, 2), "你好");
    EXPECT_EQ(CommonUtility::getUTF8Substring("a你好b", 2), "好b");
    EXPECT_EQ(CommonUtility::getUTF8Substring("a你", 3), "");
    EXPECT_EQ(CommonUtility::getUTF8Substring("a\x80z", 2), "");
    // Only spaces are trimmed. The tab stops the trimming at the end and stays.
    EXPECT_EQ(CommonUtility::trim("  a b\t "), "a b\t");
    EXPECT_EQ(CommonUtility::trim("  "), "");
    // The two splits differ. This one cuts at any single character of the second argument and
    // keeps empty pieces, so ",;" leaves an empty text between a and b. The free split below takes
    // ",;" as one separator, and an empty separator leaves the text in one piece.
    EXPECT_THAT(CommonUtility::split("a,;b,", ",;"), ElementsAre("a", "", "b", ""));
    EXPECT_THAT(split("a,;b,", ",;"), ElementsAre("a", "b,"));
    EXPECT_THAT(split("", ","), ElementsAre(""));
    EXPECT_THAT(split("ab", ""), ElementsAre("ab"));
    // 36 * 35 is 35 times 36 with nothing left over, which gives the digits z and 0.
    EXPECT_EQ(CommonUtility::snprintf_hex36(36 * 35), "z0");
    // The pairs are 4a, 4B and z1. The last yields 1, and the 7 without a partner is dropped.
    EXPECT_EQ(hex2str("4a4Bz17"), "JK\x01");
}

TEST(CommonUtility, DatesAreLocalWithSummerTime) {
    // One hour ahead of UTC, two from the last Sunday in March to the last Sunday in October.
    // Local midnight of 1 January 2014 is therefore 23:00 UTC on the day before, 3600 seconds less
    // than UTC midnight.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", true);
    EXPECT_EQ(CommonUtility::GetTimeStamp(20140101), 1'388'530'800);
    EXPECT_EQ(CommonUtility::getTimeStamp(2014, 7, 1, 2, 3, 4), 1'404'172'984);
    EXPECT_EQ(Clock::fromLocal(CommonUtility::convertDateTime(20140101)), 1'388'530'800);

    // Also where 32 bits of seconds have run out.
    const struct {
        i64 stamp;
        int date, hour, weekday;
    } moments[] = {{2'147'486'400, 20380119, 5, 2},
                   {2'216'246'400, 20400325, 1, 0},
                   {2'216'250'000, 20400325, 3, 0}, // summer time has just begun
                   {4'102'437'600, 20991231, 23, 4},
                   {4'107'538'800, 21000301, 0, 1}};
    // Goes both ways, from stamp to local time and back. The second and third rows lie 3600
    // seconds apart but show the hours 1 and 3, because the clock jumps over 2.
    for (const auto& [stamp, date, hour, weekday] : moments) {
        const std::tm time = Clock::local(stamp);
        EXPECT_EQ(CommonUtility::encodeDate(time.tm_year + 1900, time.tm_mon + 1, time.tm_mday), date);
        EXPECT_EQ(std::pair(time.tm_hour, time.tm_wday), std::pair(hour, weekday)) << date;
        EXPECT_EQ(Clock::fromLocal(time), stamp);
    }
    EXPECT_EQ(CommonUtility::getTimeStamp(2040, 3, 25, 2, 0, 0), 2'216'250'000); // the hour that is skipped
    // Month 13 of 2099 is January 2100, and its day 0 is the last of December 2099, so this is the
    // fourth row's moment again.
    EXPECT_EQ(CommonUtility::getTimeStamp(2099, 13, 0, 23, 0, 0), 4'102'437'600);
}

TEST(CommonUtility, FindsTheWayThroughTheMissions) {
    std::string missions;
    // Only 201 gets fancy="1". The ids from 10101 and 30101 on repeat 101 and 102 with 10000 or
    // 30000 added.
    for (int id : {101, 102, 201, 10101, 10102, 30101, 30102}) {
        missions += fmt::format(
            R"(<MISSION ID="{}" name="m" missionType="1" passTime="9" communityID="2" fancy="{:d}"/>)",
            id,
            id == 201);
    }
    ASSERT_TRUE(GameData::pBattleMissionConf.load(writeFile("missions.xml", "<r>" + missions + "</r>")));
    ASSERT_TRUE(GameData::pMapConf.load(writeFile("maps.xml", R"(<r><map id="2">
        <chapter id="4"><mission id="101"/></chapter><chapter id="5"><mission id="102"/></chapter></map></r>)")));

    // With nothing passed the first mission comes up. After 102 the answer stays 102, since the
    // fancy 201 does not count as the next one.
    for (const auto& [passed, next] : {std::pair{0, 101}, {101, 102}, {102, 102}, {201, 201}}) {
        UserDataEx::shareInstance()->setMaxMission(passed);
        EXPECT_EQ(CommonUtility::getNextMainMissionID(), next) << passed;
    }
    // Progress stands at 101 and 30101. Missions already reached and the next of their row, 102
    // and 30102, are open; 10102 waits for 102, 201 is fancy, and 20101 is not in the table.
    for (const auto& [id, may] : {std::pair{101, true},
                                  {102, true},
                                  {201, false},
                                  {10101, true},
                                  {10102, false},
                                  {30102, true},
                                  {20101, false}}) {
        EXPECT_EQ(CommonUtility::canPlayerEnterTeam(0, 101, 30101, id), may) << id;
    }
    // A map of -1 searches all maps. 10102 is found through 102 in chapter 5 and 30101 through 101
    // in chapter 4, as the maps list only the plain ids. The answer is -1 for an unknown map or a
    // mission in no chapter.
    for (const auto& [map, id, chapter] :
         {std::tuple{2, 101, 4}, {-1, 10102, 5}, {-1, 30101, 4}, {2, 201, -1}, {3, 101, -1}, {-1, 555, -1}}) {
        EXPECT_EQ(CommonUtility::getChapterIdByMissionId(map, id), chapter) << id;
    }
}

TEST(CommonUtility, DownloadsAreSearchedFirstAndTheLanguagesOwnTablesBeforeTheOthers) {
    CommonUtility::setSearchpath();
    // The second call must replace the paths, not add to them; the list would otherwise hold six
    // entries.
    CommonUtility::setSearchpath();
    const std::string writable = Files::writableFolder();
    EXPECT_THAT(Files::searchPaths(), ElementsAre(writable + "res/", Files::resourceFolder(), writable));

    writeFile("res/config_dat/new.dat", "English");
    writeFile("res/lang/zh/config_dat/new.dat", "Chinese");
    const std::pair<Device::Language, const char*> cases[] = {{Device::Language::chinese, "Chinese"},
                                                              {Device::Language::other, "Chinese"},
                                                              {Device::Language::english, "English"}};
    for (const auto& [language, table] : cases) {
        Device::setLanguage(language);
        // The language takes effect on the search only when the paths are set again. Any language
        // but English gets the Chinese table here.
        CommonUtility::setSearchpath();
        EXPECT_EQ(Files::read("config_dat/new.dat"), table);
    }
}

TEST(UpdateAbility, ChangesThePlayersOwnValuesAndLeavesItems) {
    ASSERT_TRUE(GameData::loadAllConf());
    // Adding 10 + id and then taking 3 leaves 7 + id, with heroExp as the one exception. Item
    // 40001 rides along in the first call to show that it is passed over.
    for (u32 id = ItemId::silver; id <= ItemId::starExp; ++id) {
        const u64 before = HelpUtility::getItemCountByID(id);
        UpdateAbility::Update({{id, 10 + id}, {40001, 2}});
        UpdateAbility::Update({{id, 3}}, true);
        EXPECT_EQ(HelpUtility::getItemCountByID(id) - before, id == ItemId::heroExp ? 11 : 7 + id) << id;
    }
    EXPECT_EQ(HelpUtility::getItemCountByID(40001), 0u);

    int posts = 0;
    const Ref<Node> owner = Node::create();
    const Observer observer(
        "SETUSERATTR_NOTE", owner, Callback<const Payload&>(&*owner, [&](Node*) { ++posts; }));
    UpdateAbility::Update({{40001, 2}});
    EXPECT_EQ(posts, 0);
    UpdateAbility::Update({{ItemId::forceExp, 1}, {40001, 2}});
    // At least one post is required, not exactly one, so the number of notes per update is left
    // open.
    EXPECT_GE(posts, 1);
}

TEST(CCShark, SwingsAboutTheStartAndLeavesXAlone) {
    for (const auto& [decaying, swing] : {std::pair{false, 10.f}, {true, 2.80f}}) {
        const Ref<Node> map = Node::create();
        map->enterStage();
        map->position = {0, 100};
        map->runAction(CCShark::create(1, 1, 10, decaying));
        // Moved only after the action has started, so an action that wrote its whole starting
        // position back would return x to 0.
        map->position.x = 55;
        // A quarter of the way through, the swing stands at its full 10, or at 2.80 when it
        // decays. The remaining 0.75 brings it back to the start.
        Director::frame(0.25);
        EXPECT_NEAR(map->position.y, 100 + swing, 0.01);
        Director::frame(0.75);
        EXPECT_NEAR(map->position.y, 100, 0.05);
        EXPECT_EQ(map->position.x, 55);
        map->leaveStage();
    }
}

TEST(HttpGetImgThreads, OnlyWhatHasComeIsHandedOn) {
    HttpPeer peer;
    peer.answer("/face", {.body = Image::filled(3, 2).toPng()});
    peer.answer("/news", {.body = "hello"});

    std::vector<std::string> heard;
    const Ref<Node> panel = Node::create();
    const Observer observer(
        "GET_QQFRIEND_ICON_NOTE", panel, Callback<const Payload&>(&*panel, [&](Node*, const Payload& key) {
            heard.push_back(std::to_string(*key.as<int>()));
        }));
    for (const auto& [path, key] : {std::pair{"/face", 12}, {"/missing", 13}})
        HttpGetImg::GetHttpImg(peer.url(path), key);
    // Unlike the picture download, which stays silent about a failure, the file download calls
    // back with an empty text.
    for (const char* path : {"/news", "/missing"}) {
        HttpGetImg::GetHttpFile(peer.url(path),
                                {&*panel, [&](Node*, const std::string& bytes) { heard.push_back(bytes); }});
    }
    // Results are delivered as posted work on this thread, so the loop must go on running it until
    // nothing is awaited. Downloads may finish in any order, hence the unordered comparison.
    for (; Awaited::any(); std::this_thread::sleep_for(std::chrono::milliseconds(1))) runPostedWork();

    EXPECT_THAT(heard, testing::UnorderedElementsAre("12", "hello", ""));
    ASSERT_TRUE(Pictures::findKept("12"));
    EXPECT_EQ(Pictures::findKept("12")->fullSize, (Size{3, 2}));
}
