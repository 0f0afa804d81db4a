// The rules of the smith, the flying sword and the followers, asked by a bare connection.
#include "Network/Messages/All.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/CostFormulas.h"
#include "localserver/Role.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/SecondPlayer.h"

using namespace LIB_FORMULA;
using testing::Each, testing::ElementsAre, testing::Ne, testing::Test;

namespace {

// A real local server with one player. The tests set up her role directly with edit(), send
// requests in her name and judge by the result code, where 0 is success, or by the role the server
// then holds.
class GearRulesThreads : public Test {
protected:
    using Role = Server::Role;
    static constexpr u32 ruby = 20701, amethyst = 20746, weaponPattern = 30004, emberFan = 40204;
    static constexpr u32 yam = 60001, wren = 60005, moth = 60057, echo = 60137;

    // Must stand before the player, who is given a reference to it: members are built in this
    // order and destroyed in the reverse one.
    LocalServer server{testServerSettings()};
    SecondPlayer mei{server, "Mei"};
};

TEST_F(GearRulesThreads, PricesChangeExactlyAtTheirBounds) {
    // Each bound is tested on both sides. The stone changes at levels 40 and 70, its number rises
    // within a band, as from 1 at level 19 to 2 at level 20, and at level 100 there is nothing
    // more to pay.
    for (const auto& [level, stones] : std::vector<std::pair<u32, item_unit_t>>{{0, {21001, 1}},
                                                                                {19, {21001, 1}},
                                                                                {20, {21001, 2}},
                                                                                {39, {21001, 3}},
                                                                                {40, {21002, 1}},
                                                                                {69, {21002, 3}},
                                                                                {70, {21003, 1}},
                                                                                {99, {21003, 3}},
                                                                                {100, {}}})
        EXPECT_EQ(get_strengthen_stones(level), stones) << level;

    // own counts the card's own fragments, and an empty wildNeeded means that it cannot be
    // composed at all.
    struct Case {
        u32 card, own, wildHeld;
        std::optional<u32> wildNeeded;
    };
    // Yam takes 10 fragments, and wild ones fill the gap: 1 of its own and 9 wild will do, 8 wild
    // will not. At least one must be its own, so even 99 wild ones alone fail. For moth the wild
    // ones replace nothing: it takes 10 of its own and 10 wild ones besides.
    for (const Case& one : std::vector<Case>{{yam, 10, 0, 0},
                                             {yam, 1, 9, 9},
                                             {yam, 1, 8, {}},
                                             {yam, 0, 99, {}},
                                             {moth, 10, 99, 10},
                                             {moth, 9, 99, {}}}) {
        // Every id but that of the wild fragment is answered with the card's own count, so the
        // case need not know the id of the card's fragment.
        const auto held = [&](u32 itemId) { return itemId == wildFragment ? one.wildHeld : one.own; };
        EXPECT_EQ(get_wild_fragments_needed(one.card, held), one.wildNeeded) << one.card << " " << one.own;
    }
}

TEST_F(GearRulesThreads, FreeDrawsLieApartAndReturnWithTheDayUntilTheHouseIsFull) {
    const auto drawFree = [&](u8 kind) { return mei.result(Cmd::drawFollower, {kind, 1, 0}); };
    // The order of the calls matters, and a braced list guarantees it from left to right. Each
    // kind gives one free draw, and the second try is refused with 10098.
    EXPECT_THAT((std::vector{drawFree(1), drawFree(1), drawFree(2), drawFree(2)}),
                ElementsAre(0, 10098, 0, 10098));
    EXPECT_EQ(mei.ask(Cmd::getEventCount, {DailyEvent::firstFollowerDraw}),
              (cli_user_get_daily_event_out{DailyEvent::firstFollowerDraw, 0, freeDrawWait, 1}));
    // The first kind is free again after this wait, the second only after the whole day that
    // passes below.
    server.advanceTime(freeDrawWait);
    EXPECT_THAT((std::vector{drawFree(1), drawFree(2)}), ElementsAre(0, 10098));
    server.advanceTime(24 * 60 * 60);
    EXPECT_EQ(drawFree(2), 0u);

    // Fills the house and adds the fragments for a yam, so that composing can fail only for want
    // of room. Both ways to a new follower must answer with the same 10041.
    server.edit(mei.userId, [](Role& role) {
        role.give(yam, mostFollowers);
        role.give(GameData::getItem(yam)->chip_id, 10);
    });
    EXPECT_EQ(drawFree(1), 10041u);
    EXPECT_EQ(mei.result(Cmd::composeFollower, {yam, 0}), 10041u);
}

TEST_F(GearRulesThreads, NoFollowerPassesTheHeroAndFourCardsEarnTheSet) {
    constexpr u32 tea = 69001, cloudTea = 69003;
    server.edit(mei.userId, [](Role& role) {
        // The hero stands at level 5, which is the limit for his followers. The four yam cards,
        // from yam to yam + 3, make up the set claimed at the end.
        role.exp = GameData::getLVExp(5);
        role.give({{yam, 1}, {yam + 1, 1}, {yam + 2, 1}, {yam + 3, 1}, {tea, 2}, {cloudTea, 1}});
    });
    // The server gives out the follower's id, so it has to be asked for. The first in the list is
    // the yam, which was given first.
    const u32 fed = mei.ask(Cmd::getFollowers).followers.at(0).follower_id;
    const auto feed = [&](u32 with) { return mei.result(Cmd::upgradeFollower, {fed, yam, {{0, with}}}); };
    // The cloud tea is refused at the start. One tea brings the follower to level 5, and the
    // second is then refused with the same 10011.
    EXPECT_THAT((std::vector{feed(cloudTea), feed(tea), feed(tea)}), ElementsAre(10011, 0, 10011));
    EXPECT_EQ(GameData::getFollowerLevelByExp(mei.ask(Cmd::getFollowers).followers.at(0).exp, 2), 5u);
    EXPECT_EQ(mei.ask(Cmd::claimAtlasReward, {1001, 10}).rewards, GameData::getSwapItem(20019)->itemsOut);
}

TEST_F(GearRulesThreads, TheSwordComesWithItsTaskAndGrowsInOrder) {
    using namespace SwordOperation;
    const auto work = [&](u32 operation) { return mei.result(Cmd::flySword, {operation}); };
    // Before its task the sword cannot be had, whatever the player owns.
    EXPECT_EQ(work(obtain), 10068u);
    // Sets the task as done and gives plenty of material, so the refusals of the level and of the
    // later steps come from the order of growth.
    server.edit(mei.userId, [](Role& role) {
        role.progress.last_main_task = 17;
        role.give({{21104, 99}, {21101, 99}, {wildFragment, 9}});
    });
    // The sword is given once, and a second try returns 10028. Its level cannot be raised yet, and
    // the later operations are still closed.
    EXPECT_THAT(
        (std::vector{work(obtain), work(obtain), work(raiseLevel), work(forceStar), work(strengthen)}),
        ElementsAre(0, 10028, 10093, 10068, 10068));
    // Two stars can be raised and the third is refused. After them raiseLevel succeeds, which
    // returned 10093 before.
    EXPECT_THAT((std::vector{work(raiseStar), work(raiseStar), work(raiseStar), work(raiseLevel)}),
                ElementsAre(0, 0, 10012, 0));
}

TEST_F(GearRulesThreads, AnAmuletIsNotSoldAndWhoeverLacksTheStorysGetsItAtHisLogin) {
    constexpr u32 amulet = 41101, refinedAmulet = 43101, itsTask = 13;
    server.edit(mei.userId, [](Role& role) { role.give(amulet, 1); });
    // The server chooses the key of a spare piece, so it is read back from the role.
    const u32 key = server.role(mei.userId).spare_equipment.at(0).key;
    EXPECT_EQ(mei.result(Cmd::sellItem, {key, amulet, 1}), 10007u);

    // The amulet is due once task 13 is done. The seller has it done and owns none, so he gets
    // one. The wearer and the carrier have the refined form, which counts as well: the wearer gets
    // nothing into his bag, and the carrier still has one piece and not two.
    const struct {
        const char* who;
        u32 lastTask, worn, carried;
        std::size_t carriedThen;
    } cases[] = {
        {"Beginner", itsTask - 1, 0, 0, 0},
        {"Seller", itsTask, 0, 0, 1},
        {"Wearer", itsTask, refinedAmulet, 0, 0},
        {"Carrier", itsTask, 0, refinedAmulet, 1},
    };
    for (const auto& [who, lastTask, worn, carried, carriedThen] : cases) {
        const Server::Credentials player = server.addPlayer(who);
        // The role is prepared before the player's login, since it is the login that hands out a
        // missing amulet.
        server.edit(player.userId, [&](Role& role) {
            role.tasks_done = {lastTask};
            if (worn != 0) role.equipment = {{role.wornKey(7), worn, 1}};
            if (carried != 0) role.give(carried, 1);
        });
        // A temporary: the login is all that is needed, and it has ended before the role is read.
        SecondPlayer(server, player);
        EXPECT_EQ(server.role(player.userId).spare_equipment.size(), carriedThen) << who;
    }
}

TEST_F(GearRulesThreads, MadeUpRequestsToTheSmithAreRefusedAndChangeNothing) {
    server.edit(mei.userId, [](Role& role) {
        role.exp = GameData::getLVExp(50);
        // The fan has an amethyst in its first socket and the robe has none. Requests below mix up
        // the two pieces, their sockets and their keys.
        role.equipment = {{1001, emberFan, 1, 0, 0, {}, {amethyst}}, {1003, 40701, 1}};
        role.give(
            {{ItemId::silver, 900'000}, {ItemId::gold, 500}, {ruby, 1}, {fusingRune, 9}, {weaponPattern, 1}});
        // Leaves no free cell, so a gem that is taken out has nowhere to go. This must follow the
        // giving, as it counts the cells then in use.
        role.bag_capacity = role.usedCells();
    });
    // Leaves a wash of the robe waiting for its answer, so that keeping a wash of the fan can be
    // tried below.
    mei.ask(Cmd::washEquipment, {WashMode::forSilver, 1003, 40701});
    // A copy, taken after the wash, whose price therefore does not count as a change.
    const Role before = server.role(mei.userId);

    // Only a refusal is demanded, not a certain code. Among the cases are a gem composed from a
    // single ruby, a book taken out of a ruby, which is no pattern, and two patterns used where
    // one is held. All of them run against the same role, so a request that wrongly took something
    // would show in the comparison below.
    EXPECT_THAT(
        (std::vector{
            mei.result(Cmd::strengthenEquipment, {1, 1001, emberFan}), // no whetstones
            mei.result(Cmd::strengthenEquipment, {0, 2001, emberFan}), // another's key
            mei.result(Cmd::upgradeEquipment, {1, 1001, emberFan}),    // too little for the ore
            mei.result(Cmd::convertEquipment, {1001, emberFan}),
            mei.result(Cmd::washEquipment, {WashMode::keep, 1001, emberFan}),    // the robe's wash
            mei.result(Cmd::washEquipment, {WashMode::forGold, 1001, emberFan}), // nothing to draw anew
            mei.result(Cmd::inlayGem, {InlayMode::inlay, 1001, emberFan, 1, ruby}),
            mei.result(Cmd::inlayGem, {InlayMode::inlay, 1003, 40701, 3, ruby}),
            mei.result(Cmd::inlayGem, {InlayMode::takeOut, 1001, emberFan, 0, amethyst}), // no room
            mei.result(Cmd::composeGem, {ruby + 1}),
            mei.result(Cmd::composeAllGems, {ruby}),
            mei.result(Cmd::extractBook, {ExtractMode::chosen, ruby, 1}),
            mei.result(Cmd::extractBook, {ExtractMode::chosen, weaponPattern, 2}),
        }),
        Each(Ne(0u)));
    const Role after = server.role(mei.userId);
    // Compares what the smith could take or change: the worn pieces with their gems, the stacks,
    // the silver and the gold.
    EXPECT_EQ(std::tie(after.equipment, after.stacks, after.silver, after.gold),
              std::tie(before.equipment, before.stacks, before.silver, before.gold));
}

TEST_F(GearRulesThreads, MadeUpRequestsAboutFollowersAreRefusedAndChangeNothing) {
    // The followers are written in with fixed ids from 1 to 5, so the requests can name them. The
    // second yam holds the fighting place; the two echoes differ only in their ids.
    server.edit(mei.userId, [](Role& role) {
        role.exp = GameData::getLVExp(50);
        role.followers = {{1, yam, 0, 0, 1},
                          {2, yam, 0, followerFights, 1},
                          {3, wren, 0, 0, 1},
                          {4, echo, 0, 0, 1},
                          {5, echo, 0, 0, 1}};
        // Gold, wild fragments and notes are plentiful, so that the requests fail by their rules
        // and not for want of means.
        role.give({{ItemId::gold, 90'000}, {wildFragment, 500}, {skillNotes, 99}});
        role.collect(yam);
    });
    // Claimed once before the copy is taken, so that the same claim in the list below is a second
    // one.
    mei.ask(Cmd::claimAtlasReward, {1001, 2});
    const Role before = server.role(mei.userId);

    // The requests break one rule each: a draw of kind 3, a follower fed to himself or named twice
    // in one meal, the fighter used as food, an id paired with another's place. Paying for an Echo
    // fails with gold and also with two followers, which is one too many.
    EXPECT_THAT((std::vector{
                    mei.result(Cmd::drawFollower, {1, 10, 1}),
                    mei.result(Cmd::drawFollower, {3, 1, 0}),
                    mei.result(Cmd::placeFollower, {1, 8, 1, yam}),
                    mei.result(Cmd::placeFollower, {0, followerFights, 1, yam}),        // another's place
                    mei.result(Cmd::upgradeFollower, {1, yam, {{3, wren}, {3, wren}}}), // twice
                    mei.result(Cmd::upgradeFollower, {1, yam, {{1, yam}}}),             // himself
                    mei.result(Cmd::upgradeFollower, {1, yam, {{2, yam}}}),             // the fighter
                    mei.result(Cmd::upgradeFollower, {1, yam, {{0, wildFragment}}}),    // no tea
                    mei.result(Cmd::promoteFollower, {1, yam, 1, yam}),
                    mei.result(Cmd::promoteFollower, {1, yam, 3, wren}),
                    mei.result(Cmd::promoteFollower, {4, echo, 5, echo}),
                    mei.result(Cmd::upgradeFollowerSkill, {1, 2}),
                    mei.result(Cmd::composeFollower, {yam, 1}), // of wild ones alone
                    mei.result(Cmd::exchangeFollowers, {moth, 1, {}}),
                    mei.result(Cmd::exchangeFollowers, {echo + 1, 0, {}}),     // gold buys no Echo
                    mei.result(Cmd::exchangeFollowers, {echo + 1, 0, {4, 5}}), // one too many
                    mei.result(Cmd::claimAtlasReward, {1001, 2}),
                    mei.result(Cmd::claimAtlasReward, {1001, 10}),
                }),
                Each(Ne(0u)));
    const Role after = server.role(mei.userId);
    // No follower may have been used up, moved or raised, and nothing may have been paid.
    EXPECT_EQ(std::tie(after.followers, after.stacks, after.gold),
              std::tie(before.followers, before.stacks, before.gold));
}

} // namespace
