// Notices, broadcasts, the feedback form and the where-to-get guide, played against the local server.

#include "Community/Control/CCBGetGuideLayer.h"
#include "Community/Control/CommonNoticeNode.h"
#include "Community/Control/NoticeNode.h"
#include "Community/Control/NoticeTexts.h"
#include "Community/MenuTag.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/QualityColors.h"
#include "engine/settings.h"
#include "tests/screens/RoutedTown.h"
#include "tests/support/online/OnlineGame.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Both sets of hooks are filled before the login, so that they are in place for whatever the
// server sends from then on.
struct TownPopups : RoutedTown, OnlineGame {
    TownPopups() {
        fillOverlayHooks();
        NoticeNode::fillNetworkHooks();
        logIn();
    }

    // Each call builds a new row, so calling it after Settings::reload() shows what was really
    // kept and not what an older row still remembers.
    Node* showIcons() {
        Node* const row = stage.show(CommonNoticeNode::create());
        row->position = {480, 160};
        return row;
    }

    // Settles before it returns, so a test can look at the icons on the very next line.
    void pushMessages(const List<sys_noti_info_t>& messages) {
        server.push(Cmd::systemMessages, {messages});
        settle();
    }

    // An icon's tag is the type of its message. Children that take no touches are passed over, and
    // the order is that of the children, which the tests compare as well.
    static std::vector<int> typesIn(const Node* row) {
        std::vector<int> types;
        for (const Node* child : row->getChildren())
            if (child->isTouchEnabled()) types.push_back(child->tag);
        return types;
    }
};

// Builds the content as the server packs it: the words as raw bytes, then the text with nothing
// between. {1, 500} with "Cranes" makes 8 + 6 = 14 bytes. The string is sized up front and written
// over, so the zero bytes of a word like 0 stay part of it.
cli_user_chat_out broadcast(u32 kind, std::vector<u32> words = {}, const std::string& text = {}) {
    std::string content(words.size() * sizeof(u32), 0);
    std::ranges::copy(std::as_bytes(std::span(words)), reinterpret_cast<std::byte*>(content.data()));
    return {.nick = "Mei", .kind = kind, .text = content + text};
}

TEST_F(TownPopups, AMessageSurvivesARestartAndLeadsToItsPanel) {
    pushMessages({{SysMsg::offlineExp, 1}});
    Settings::reload();

    player.tap(showIcons()->getChildByTag(SysMsg::offlineExp));
    EXPECT_TRUE(player.sees(text("notice_msg_offline_exp")));
    player.tap(text("dialog_notice_ok"));
    EXPECT_EQ(shownTag(), MenuTag::offlineExp);

    // A second restart shows that reading the message took it out of the kept settings too, not
    // just off the row.
    Settings::reload();
    EXPECT_THAT(typesIn(showIcons()), IsEmpty());
}

TEST_F(TownPopups, ThreeMessagesAreShownAndEachIsReadOnce) {
    const Node* const row = showIcons();
    locked = {{MenuTag::arena, 1015}};
    // Of these, 6 comes with a count of zero and 3 stays away while the arena is locked. The rest
    // take the three places in the order they came, so 4 finds none left. The second message of
    // type 1 adds to the first, which is why its text says 1 + 5 = 6.
    pushMessages({{6, 0}, {1, 1}, {3, 1}, {2, 1}, {77, 1}, {4, 1}, {1, 5}});
    EXPECT_THAT(typesIn(row), ElementsAre(1, 2, 77));

    player.tap(row->getChildByTag(77));
    EXPECT_FALSE(player.sees(text("dialog_notice_ok"))) << "nothing explains an unknown one";
    player.tap(row->getChildByTag(1));
    EXPECT_TRUE(player.sees(LocalLanguage::formatLocalString("notice_msg_bodyguard", 6)));

    post("USER_REMOVE_SYS_MSG_NOTE", 4); // must not change where the open box leads
    player.tap(text("dialog_notice_ok"));
    ASSERT_EQ(shownTag(), MenuTag::escort);
    EXPECT_EQ(shown()->page, RoutedPanel::Page::report);
    // The tap on 77 opened no box, yet it used the icon up, and 4 did not move into a free place
    // because it was removed by the post above.
    EXPECT_THAT(typesIn(row), ElementsAre(2));

    settle();
    using Read = cli_user_set_read_sys_msg_in;
    // Type 1 is reported once though it came twice, and the unknown 77 is not reported at all.
    EXPECT_THAT(server.requests(Cmd::readSystemMessage), ElementsAre(Read{1}, Read{4}));
}

TEST_F(TownPopups, UrgentBroadcastsCrossTheScreenFirst) {
    stage.show(NoticeNode::create());
    server.push(Cmd::chat, broadcast(NoticeKind::announcement, {}, "Rain tomorrow"));
    server.push(Cmd::chat, broadcast(NoticeKind::silent));
    // Pushed last but expected first. The silent one before it must not take up a turn on the
    // screen.
    server.push(Cmd::chat, broadcast(NoticeKind::found, {0, 10091}));
    settle();

    player.step(1.1);
    EXPECT_TRUE(player.seesPartly("Wooden Chest"));
    EXPECT_FALSE(player.sees("Rain tomorrow"));
    EXPECT_TRUE(player.wait("Rain tomorrow"));
    EXPECT_FALSE(player.seesPartly("Wooden Chest"));
    // By now the announcement has left as well, and an empty screen also proves that the silent
    // broadcast brought no text.
    player.step(7);
    EXPECT_THAT(player.texts(), IsEmpty());
}

// No NoticeNode is shown here, so nothing takes lines out of the queues while they are counted.
TEST_F(TownPopups, AnAnnouncementThatWaitsIsNotQueuedAgainButEachFindIs) {
    for (const char* text : {"Rain tomorrow", "Rain tomorrow", "Snow tonight", "Rain tomorrow"}) {
        server.push(Cmd::chat, broadcast(NoticeKind::announcement, {}, text));
        server.push(Cmd::chat, broadcast(NoticeKind::found, {0, 10091}));
    }
    settle();
    const auto& [first, second] = UserDataEx::shareInstance()->noticeQueues;
    // Four equal finds make four entries. Of the announcements only "Rain tomorrow" and "Snow
    // tonight" remain: the last "Rain tomorrow" is refused although snow came in between, so the
    // whole queue is searched and not just its end.
    EXPECT_EQ(first.size(), 4u);
    EXPECT_EQ(second.size(), 2u);
}

TEST_F(TownPopups, BroadcastsAreWordedFromTheirContent) {
    using namespace NoticeKind;
    constexpr u32 chest = 10091, key = 10092, ruby3 = 20703;
    // The dollar signs enclose the pieces that get a colour of their own. A count of 1 is left
    // unsaid, while 2 and 3 become X2 and X3. Too few words or an id that no table knows must give
    // no text instead of a broken sentence.
    const std::pair<cli_user_chat_out, const char*> cases[] = {
        {broadcast(found, {1, chest, 3}), "What luck! $Mei$ has found $Wooden Chest$ X3!"},
        {broadcast(product, {chest, ruby3, 2}), "$Mei$ used Wooden Chest and got a level 3 $Ruby$ X2!"},
        {broadcast(product, {chest, key, 1}), "$Mei$ used Wooden Chest and got $Wooden Key$!"},
        {broadcast(strengthened, {12, key}), "$Mei$ has strengthened $Wooden Key$ to +12!"},
        {broadcast(guildNews, {1, 500}, "Cranes"), "$Mei$ has given 500 gold to the guild $Cranes$!"},
        {broadcast(NoticeKind::flySword, {2}), "The flying sword of $Mei$ has become $Autumn Water$!"},
        {broadcast(teamWanted), "A team for $Mei$ is looking for heroes!"},
        {broadcast(guildFounded, {}, "Li"), "$Li$ has founded the guild $$!"}, // cut short
        {broadcast(urgentAnnouncement, {5}, "Welcome!"), "Welcome!"},
        {broadcast(urgentAnnouncement, {0}, "Never"), ""},
        {broadcast(guildNews, {3}), ""},
        {broadcast(forged, {999999}), ""},
        {broadcast(bossSlain, {999999}), ""},
        {broadcast(activityBegins, {999999}), ""},
    };
    for (const auto& [line, words] : cases)
        EXPECT_EQ(makeNoticeText(line).value_or(NoticeText()).text, words);

    // Index 0 is the colour of $Mei$ and index 1 that of $Ruby$; the chest is not marked and so
    // has no entry.
    EXPECT_EQ(makeNoticeText(cases[1].first)->colours.at(1),
              itemQualityColor(GameData::getItem(ruby3)->quarty));
    constexpr u32 starredFollower = 60138;
    EXPECT_EQ(makeNoticeText(broadcast(forged, {starredFollower}))->colours.at(1), Colors::red);
}

TEST_F(TownPopups, TheLimitedShopOpensThoughItsBroadcastHasNoWords) {
    // Has to listen before the push, or the event would be gone by the time anyone asks.
    const Ref<Heard> heard = Heard::of({"LIMIT_SHOP_STATE_UPDATE"});
    server.push(Cmd::chat, broadcast(NoticeKind::limitedShop, {2}));
    settle();
    EXPECT_EQ(heard->take().size(), 1u);
}

TEST_F(TownPopups, FeedbackIsCheckedSentAndPutOnTopOfTheHistory) {
    // The history is put on the server before the panel opens, because the panel asks for it then.
    server.edit(user.userId, [](Server::Role& role) {
        role.feedbacks = {{0, 1000, 2000, "first", "an answer"},
                          {0, 3000, 0, "second"},
                          {0, 4000, 0, "third"},
                          {0, 5000, 0, "fourth"}};
    });
    open(MenuTag::feedback);
    settle();

    player.tap("BtnSubmit");
    EXPECT_TRUE(player.sees(text("CCBFeedback_tip_2")));
    player.tap("BtnContent");
    player.type("More hats");
    EXPECT_FALSE(player.sees(text("CCBFeedback_hint")));
    // A letter in the number is refused, but an empty number is accepted, as the next submission
    // shows.
    player.fillIn("qqBox", "12a");
    player.tap("BtnSubmit");
    EXPECT_TRUE(player.sees(text("CCBFeedback_tip_3")));

    player.tap("BtnEmptyQQ");
    player.tap("BtnAdvice");
    player.tap("BtnSubmit");
    settle();
    const auto sent = server.requests(Cmd::addFeedback);
    // One request after three taps on the button: the two refused ones never reached the server.
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0], (cli_user_add_feedback_in{online.getVersion(), "", 3, "More hats"}));

    // The hint is back, so the content was cleared once it had been sent.
    EXPECT_TRUE(player.sees(text("CCBFeedback_hint")));
    EXPECT_GT(player.find("More hats")->getWorldBox().centre().y,
              player.find("fourth")->getWorldBox().centre().y);
    // Dragging upwards by 280 twice uncovers the older end of the list, which stops at "second".
    for (int i = 0; i < 2; ++i) player.drag({700, 180}, {700, 460});
    player.step(2);
    EXPECT_TRUE(player.sees("second"));
    EXPECT_FALSE(player.sees("first"));
}

TEST_F(TownPopups, TheGuideLeadsOnlyToWhatIsOpen) {
    // Opens the guide only if it is not there yet, since a way that is refused leaves it open for
    // the next try. The button of a way is the last child of the node that also holds its label.
    const auto go = [&](GuideType type, const char* wayKey) {
        if (!player.sees("Lacking")) CCBGetGuideLayer::showGetGuideLayer(type, "Lacking");
        player.tap(player.find(text(wayKey))->getParent()->getChildren().back());
    };

    open(MenuTag::smithy, ShowSubLayerType::fresh);
    go(GuideType::gems, "CCBGetGuideLayer_tip_13");
    EXPECT_TRUE(player.sees("Lacking")) << "the tower is not open yet";
    EXPECT_THAT(wayBack(), ElementsAre(MenuTag::smithy));

    // With task 41 done the same way works: the guide closes and the tower is laid over the
    // smithy, which stays in the way back.
    user.ex->lastMainTask = 41;
    go(GuideType::gems, "CCBGetGuideLayer_tip_13");
    EXPECT_FALSE(player.sees("Lacking"));
    EXPECT_THAT(wayBack(), ElementsAre(MenuTag::smithy, MenuTag::tower));

    go(GuideType::gems, "CCBGetGuideLayer_tip_14");
    // The mall replaces the way back instead of adding to it.
    EXPECT_THAT(wayBack(), ElementsAre(MenuTag::mallItems));

    go(GuideType::prestige, "CCBGetGuideLayer_tip_18");
    EXPECT_EQ(shown()->page, RoutedPanel::Page::worship);

    go(GuideType::silver, "CCBGetGuideLayer_tip_9");
    EXPECT_EQ(shownTag(), MenuTag::missions);
    EXPECT_EQ(shown()->mission, 101);

    go(GuideType::silver, "CCBGetGuideLayer_tip_25");
    EXPECT_EQ(shownTag(), MenuTag::temple);

    user.ex->setMaxMission(103);
    // The target follows what was won: nothing leads to 30101, and 30101 leads to 30103, so it is
    // not found by adding one. After 30103 it stays there.
    for (const auto& [won, next] : {std::pair(0, 30101), {30101, 30103}, {30103, 30103}}) {
        user.ex->setMaxHardMission(won);
        go(GuideType::fragments, "CCBGetGuideLayer_tip_10");
        EXPECT_EQ(shownTag(), MenuTag::hardMissions);
        EXPECT_EQ(shown()->mission, next);
    }

    // A locked function is left out of the list, unlike the tower above, which was listed but led
    // nowhere.
    locked = {{MenuTag::farm, 1012}};
    CCBGetGuideLayer::showGetGuideLayer(GuideType::nerve, "Lacking");
    EXPECT_TRUE(player.sees(text("CCBGetGuideLayer_tip_9")));
    EXPECT_FALSE(player.sees(text("CCBGetGuideLayer_tip_5")));
}

} // namespace
