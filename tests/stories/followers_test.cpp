// Followers, played by taps.

#include "Community/Control/ClaimButton.h"
#include "Community/Control/QzTips.h"
#include "Community/Follower/FollowerViews.h"
#include "Community/MenuTag.h"
#include "HelpUtility.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerSynthesisConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "Utility/FormatText.h"
#include "engine/clock.h"
#include "engine/control_button.h"
#include "tests/stories/GearStory.h"

using namespace LIB_FORMULA;
using testing::ElementsAre, testing::Field, testing::SizeIs;

namespace {

constexpr u32 yam = 60001, wren = 60005, ox = 60009, moth = 60057;
constexpr u32 tally = 10005, greenTea = 69001, wrenFragment = 102002;

class Followers : public GearStory {
protected:
    // The first that is of this card.
    follower_info_t own(u32 cardId) {
        const auto found = std::ranges::find(user.ex->followers, cardId, &follower_info_t::item_id);
        return found == user.ex->followers.end() ? follower_info_t{} : *found;
    }

    void watchTheDealing() {
        const auto isOver = [&] { return player.find<ControlButton>("btnDraw")->enabled; };
        ASSERT_TRUE(player.find("btnDraw"));
        for (int turn = 0; turn < 40 && !isOver(); ++turn) {
            pause(0.7);
            if (isShown("CardReveal")) player.tap(Point{480, 320});
        }
        ASSERT_TRUE(isOver());
    }

    void chooseSynthesis(u32 cardId) {
        tap({"Synthesis"});
        for (FollowerRow* row : shown<FollowerRow>())
            if (std::cmp_equal(row->tag, cardId)) row->touchEnd();
    }

    void dismissReveal(double after) {
        pause(after);
        ASSERT_TRUE(isShown("CardReveal"));
        player.tap(Point{480, 320});
    }
};

TEST_F(Followers, TheLessonLeadsFromTheFirstDrawToTheFirstFighter) {
    enterTownAtLesson(5, {50, 51, 77});
    Names tapped = followTheHand();
    std::erase(tapped, "BtnToggle");
    EXPECT_THAT(tapped,
                ElementsAre("BtnFollowerDraws", "btnGet_2", "btnClose", "btnClose", "btnFight", "btnClose"));
    EXPECT_THAT(user.ex->followers, ElementsAre(Field(&follower_info_t::position, followerFights)));
    EXPECT_FALSE(isShown("CCBFollowerLayer"));
}

TEST_F(Followers, TheLessonGoesOnInAHubThatIsOpenedAnew) {
    enterTownAtLesson(5, {50, 51, 77});
    for (const char* last : {"btnClose", "btnClose"}) followTheHand(last);
    pause(2);
    ASSERT_TRUE(handsTarget());
    open(MenuTag::recharge);
    open(MenuTag::followers);
    EXPECT_THAT(followTheHand(), ElementsAre("btnFight", "btnClose"));
    EXPECT_THAT(user.ex->followers, ElementsAre(Field(&follower_info_t::position, followerFights)));
}

TEST_F(Followers, ADrawIsFreeThenTakesATallyThenGold) {
    enterWith({{tally, 1}, {ItemId::gold, get_draw_terms(1).tenGold + 1}});
    open(MenuTag::followerDraws);

    tap({"btnGet_1"});
    watchTheDealing();
    EXPECT_THAT(user.ex->followers, SizeIs(1)) << "the first draw is a follower";
    EXPECT_EQ(user.getItemCount(tally), 1u);
    EXPECT_EQ(player.find<Label>("lblPrice1")->text, "1") << "it costs the tally";
    tap({"btnDraw"});
    watchTheDealing();
    EXPECT_EQ(user.getItemCount(tally), 0u);
    tap({"btnClose"});
    EXPECT_TRUE(player.seesPartly("Free again in 00:09"));

    tap({"btnGet10_1"});
    watchTheDealing();
    EXPECT_THAT(shown<ItemView>(), SizeIs(10));
    EXPECT_EQ(user.getGold(), 1u);
    tap({"btnDraw"});
    EXPECT_TRUE(player.sees("Not enough gold to call followers."));
    EXPECT_THAT(server.requests(Cmd::drawFollower), SizeIs(3));
}

TEST_F(Followers, ARefusedPositionMovesNobodyAndFeedingTakesExactlyWhatWasChosen) {
    enterWith({{yam, 1}, {wren, 1}, {ox, 2}, {greenTea, 4}});
    open(MenuTag::followers);
    tap({"Little Yam", "btnFight"});
    server.script(Cmd::placeFollower, {.result = 10006});
    tap({"Sister Wren", "btnFight", "Little Yam", "Helper2"});
    EXPECT_EQ(player.tap(Point{910, 595})->kind, "ControlButton") << "the picker's own, over the hub's";
    ASSERT_TRUE(isShown("CCBFollowerLayer"));
    tap({"Helper2", "Sister Wren", "confirmBtn"});
    EXPECT_EQ(own(yam).position, followerFights);
    EXPECT_EQ(own(wren).position, followerHelpsFighter + 1);

    tap({"btnLevelUp"});
    for (int cup = 0; cup < 3; ++cup) tapItem(greenTea);
    std::vector<ItemView*> oxen = shown<ItemView>();
    std::erase_if(oxen, [](ItemView* view) { return view->getItemId() != ox; });
    ASSERT_THAT(oxen, SizeIs(2));
    const Point place = oxen.back()->getWorldBox().centre();
    const auto tapByHand = [](Point where) {
        Touches::beginByHand(0, where, Clock::elapsed());
        Touches::end(0, where);
    };
    for (int tap = 0; tap < 2; ++tap) tapByHand(place); // a hasty hand's second does not take him back
    tapItem(ox, 1);
    tap({"lvUpBtn", "OK"});
    pause(1.5);
    EXPECT_THAT(user.ex->followers, SizeIs(2));
    EXPECT_EQ(user.ex->expCards[0], 1u);
    EXPECT_EQ(own(yam).exp, 3 * 500 + 2 * 400u);

    const Point corner = player.find("BtnClose")->getWorldBox().centre();
    tapByHand(corner);
    pause(0.3);
    EXPECT_TRUE(player.sees("Rest")) << "the hub is back, at the one who was fed";
    tapByHand(corner);
    pause(0.3);
    EXPECT_FALSE(isShown("CCBFollowerLayer")) << "a quick hand closes one window after the other";
    tapByHand(corner);
    EXPECT_TRUE(isShown("MapChapter")) << "and opens what has lain beneath them";
}

TEST_F(Followers, WhatHeHasEatenIsNoLongerChosenWhenTheReplyWasLost) {
    enterWith({{yam, 1}, {greenTea, 4}});
    open(MenuTag::followers);
    tap({"Little Yam", "btnLevelUp"});
    tapItem(greenTea);
    loseReply(Cmd::upgradeFollower, [&] { player.tap("lvUpBtn"); });
    EXPECT_TRUE(player.sees("X3"));
    tap({"lvUpBtn"});
    EXPECT_EQ(own(yam).exp, 500u);

    tapItem(greenTea);
    loseTheLine();
    tap({"lvUpBtn"});
    EXPECT_EQ(own(yam).exp, 2 * 500u) << "what is only chosen stays so";
}

TEST_F(Followers, WhoWasMadeIsShownAndNotOfferedAgainWhenTheReplyWasLost) {
    const auto& parts = GameData::pPartnerSynthesisConf->getSynthesisConfByID(moth)->parts;
    enterWith({{yam, 2}, {parts[0].item_id, 2}, {ItemId::gold, 90'000}});
    open(MenuTag::followers);

    tap({"Promote", "manCardBtn", "BtnCard", "confirmBtn"});
    loseReply(Cmd::promoteFollower, [&] { player.tap("btnLevelUp"); });
    EXPECT_TRUE(player.find("MainName"));
    EXPECT_FALSE(player.find("SecondName"));

    chooseSynthesis(moth);
    tap({"BtnSynthesis"});
    loseReply(Cmd::exchangeFollowers, [&] { player.tap("Synthesise"); });
    dismissReveal(0.1);
    EXPECT_NE(own(moth).follower_id, 0u);
    EXPECT_NE(player.find<Label>("LblName")->text, GameData::getItem(moth)->item_name);
}

TEST_F(Followers, WhoeverIsChosenForASynthesisStaysChosenAndHisExperienceIsSeen) {
    const auto& parts = GameData::pPartnerSynthesisConf->getSynthesisConfByID(moth)->parts;
    enterWith({{parts[0].item_id, 2}, {parts[1].item_id, 1}, {wildFragment, parts[2].count}}, [](Role& role) {
        role.exp = GameData::getLVExp(40);
        role.followers[1].exp = GameData::pFollowerConfig->getExpAtEndOf(20, 3);
    });
    open(MenuTag::followers);
    chooseSynthesis(moth);
    const auto level = [&] { return player.find<Label>("LblLv")->text; };
    EXPECT_EQ(level(), "Lv.1");
    tap({"Part0", "BtnCard", "confirmBtn"});
    const std::string promised = level();
    EXPECT_NE(promised, "Lv.1");
    OnlineManager::sharedManager()->userGetFollowerList();
    settle();
    EXPECT_EQ(level(), promised);

    tap({"BtnSynthesis"});
    pause(4);
    ASSERT_TRUE(isShown("CardReveal"));
    EXPECT_TRUE(player.sees(promised.substr(3)));
    dismissReveal(0);
    EXPECT_EQ(formatText("Lv.%d", get_follower_level(own(moth))), promised);
}

TEST_F(Followers, AHeroBeyondTheirTopLevelFeedsThemNoMoreThanTheyNeed) {
    const u32 most = GameData::pFollowerConfig->getFollowerMaxExp(2);
    enterWith({{yam, 1}, {greenTea, 7}}, [=](Role& role) {
        role.exp = GameData::getLVExp(75);
        role.followers[0].exp = most - 1;
    });
    open(MenuTag::followers);
    tap({"Little Yam", "btnLevelUp", "oneAddBtn", "lvUpBtn"});
    pause(1.5);
    EXPECT_EQ(own(yam).exp, most);
    EXPECT_EQ(user.ex->expCards[0], 6u);
}

TEST_F(Followers, FillingUpChoosesNoMoreThanAFollowerMayEat) {
    enterWith({{yam, 1}, {greenTea, 2}}, [](Role& role) { role.exp = GameData::getLVExp(5); });
    open(MenuTag::followers);
    tap({"Little Yam", "btnLevelUp", "oneAddBtn"});
    EXPECT_TRUE(player.sees("X1"));
    tap({"lvUpBtn"});
    pause(1.5);
    EXPECT_EQ(own(yam).exp, 500u);

    tap({"oneAddBtn"});
    EXPECT_TRUE(player.seesPartly("No follower may pass your level"));
    EXPECT_TRUE(player.sees("X1"));
}

TEST_F(Followers, ARefusedSynthesisShowsWhoIsStillThere) {
    const auto& parts = GameData::pPartnerSynthesisConf->getSynthesisConfByID(moth)->parts;
    enterWith({{parts[0].item_id, 2}, {ItemId::gold, 90'000}});
    open(MenuTag::followers);
    chooseSynthesis(moth);
    server.edit(user.userId, [](Role& role) { role.followers.clear(); });
    tap({"BtnSynthesis", "Synthesise"});
    EXPECT_THAT(user.ex->followers, testing::IsEmpty());
    EXPECT_TRUE(player.find<ControlButton>("BtnSynthesis")->enabled);
}

TEST_F(Followers, APromotedFighterHasHisNewColourInTheStreet) {
    enterWith({{yam, 2}}, [](Role& role) { role.followers.front().position = followerFights; });
    const auto colour = [&] { return player.find<Label>("Little Yam")->color; };
    const Color before = colour();
    const follower_info_t fighter = user.ex->followers.at(0), twin = user.ex->followers.at(1);
    OnlineManager::sharedManager()->userFollowerPromote(
        fighter.follower_id, fighter.item_id, twin.follower_id, twin.item_id);
    settle();
    EXPECT_NE(colour(), before);
}

TEST_F(Followers, TheyArePromotedTrainedCombinedSynthesisedAndCollected) {
    const auto& parts = GameData::pPartnerSynthesisConf->getSynthesisConfByID(moth)->parts;
    const u32 partGold = GameData::getPartnerSynthesisPartNeedGold(parts[1].item_id, 1);
    enterWith({{yam, 2},
               {parts[0].item_id, 1},
               {skillNotes, 10},
               {wrenFragment, 7},
               {wildFragment, 3 + parts[2].count},
               {ItemId::gold, partGold}},
              [](Role& role) {
                  role.exp = GameData::getLVExp(40);
                  for (follower_info_t& follower : role.followers)
                      follower.exp = GameData::pFollowerConfig->getExpAtEndOf(role.level(), 2);
              });
    open(MenuTag::followers);

    tap({"Promote", "manCardBtn", "BtnCard", "confirmBtn", "btnLevelUp"});
    pause(4.5);
    EXPECT_EQ(own(yam).follower_id, 0u);
    EXPECT_NE(own(yam + 1).follower_id, 0u);
    EXPECT_EQ(get_follower_level(own(yam + 1)), user.hero->getLV()) << "though both knew as much";

    tap({"Skill", "Little Yam", "btnLevelUp"});
    pause(1);
    tap({"OK", "btnLevelUp"});
    EXPECT_EQ(own(yam + 1).skill_level, 2);
    EXPECT_TRUE(player.sees("Not enough skill notes."));

    tap({"OK", "Fragments", "Use wild", "OK"});
    dismissReveal(0.1);
    EXPECT_NE(own(wren).follower_id, 0u);
    EXPECT_EQ(HelpUtility::getItemCountByID(wildFragment), parts[2].count);

    chooseSynthesis(moth);
    server.script(Cmd::exchangeFollowers, {.result = 10006});
    tap({"BtnSynthesis", "Synthesise", "BtnSynthesis", "Synthesise"});
    dismissReveal(4);
    EXPECT_NE(own(moth).follower_id, 0u);
    EXPECT_EQ(user.getGold(), 0u);

    tap({"Atlas", "Renowned", "BtnGetAward", "BtnGetAward"});
    EXPECT_TRUE(player.sees("1/7"));
    EXPECT_EQ(player.find<ClaimButton>("BtnGetAward")->getState(), ClaimState::claimed);
    EXPECT_THAT(server.requests(Cmd::claimAtlasReward), SizeIs(1));
    EXPECT_GT(user.getGold(), 0u);
}

TEST_F(Followers, AFragmentsTipIsItsFollowersAndItsSkillTipStandsBeforeIt) {
    enterWith({});
    QzTips::showItemTip(wrenFragment, QzTips::ownPrice, 1, nullptr, true);
    tap({"nodeskill1"});
    EXPECT_EQ(player.tap(Point{20, 20})->kind, "QzTipsLayer");
    EXPECT_EQ(player.tap(Point{20, 20})->kind, "CCBShowFollowInfo");
    EXPECT_FALSE(isShown("CCBShowFollowInfo"));
}

} // namespace
