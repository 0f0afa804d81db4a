// The game's own connection and state against the local server: after each step both must agree.
#include "Network/BattleReport.h"
#include "Network/CommandInfo.h"
#include "Network/Messages/All.h"
#include "ResourcesManager/GameData.h"
#include "localserver/World.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/SecondPlayer.h"

using namespace testing;

namespace {

constexpr u32 medicine = 10001, robe = 40701;

class PlayingThreads : public OnlineGame {};

TEST_F(PlayingThreads, LoginBringsWhatTheServerKeeps) {
    logIn([](Server::Role& role) {
        role.gold = 777;
        role.equipment = {{role.wornKey(3), robe, 4}};
        role.give(medicine, 5);
        role.progress.extension.tutorial_words = {7, 8, 9};
    });

    EXPECT_EQ(loginsCompleted, 1);
    EXPECT_EQ(user.userId, me.userId);
    EXPECT_EQ(user.nickname, "Li");
    EXPECT_EQ(user.getGold(), 777u);
    EXPECT_EQ(user.getCurCommunityID(), 1u);
    EXPECT_EQ(user.hero->equipment.at(3).strengthen_level, 4u);
    EXPECT_EQ(user.getItemCount(medicine), kept().count(medicine));
    EXPECT_EQ(user.ex->getCurTask(), 1);
    EXPECT_EQ(user.ex->lastLoginDate, 20260601u);
    EXPECT_FALSE(waitingShown);
    EXPECT_THAT(tips, IsEmpty());
}

} // namespace
