// The game is left open in the evening, and taken up again the next morning.

#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Network/Messages/Raid.h"
#include "Network/OnlineManager.h"
#include "Rules/EventRules.h"
#include "TimerManager.h"
#include "engine/clock.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

using testing::ElementsAre, testing::IsEmpty;

namespace {

struct Midnight : LaunchedGame {
    void tapAndSettle(const std::string& what) {
        ASSERT_TRUE(player.wait(what));
        player.tap(what);
        settle();
    }

    void open(kUIMenuTag menu, int tab = 0) {
        Node* const panel = game.showLayerWithMenuType(menu, ShowSubLayerType::fresh);
        if (tab != 0) dynamic_cast<RoutedPanel&>(*panel).selectActivity(tab);
        settle();
    }

    std::vector<int> openMenus() const {
        std::vector<int> tags;
        for (const Node* const panel : game.getCommunityLayer()->getMenuNode()->getChildren())
            tags.push_back(panel->tag);
        return tags;
    }

    void sleepUntilMorning() {
        const i64 night = Clock::midnight() + Clock::secondsADay + 9 * 3600 - Clock::now();
        Director::enterBackground();
        Clock::advance(double(night));
        server.advanceTime(night);
        Director::enterForeground();
        settle();
        player.step(1.1);
        settle();
    }

    void returnToTown() {
        game.enterCommunity();
        ASSERT_TRUE(player.waitUntil([&] { return game.getCommunityLayer()->getHero(); }));
        player.step(0.5);
        settle();
    }
};

TEST_F(Midnight, TheNewDayBringsItsTradesAndItsHourOfDoubleExperience) {
    enterTown(Server::makeVeteran);
    open(MenuTag::eventBoard, EventKind::giftExchange);
    for (const char* const day : {"the first", "the second"}) {
        SCOPED_TRACE(day);
        EXPECT_NEAR(TimerManager::getInstance()->getDoubleExpTimer(), 3600, 40);
        ASSERT_TRUE(player.find("Trades"));
        tapAndSettle("BtnGet");
        EXPECT_TRUE(player.sees("( 1 / 2 )"));
        expectAgreement(server);
        sleepUntilMorning();
    }
}

TEST_F(Midnight, TheDaysSignInComesOnceAndNeverInPlaceOfWhatWasAskedFor) {
    enterTown(Server::makeVeteran);
    returnToTown();
    EXPECT_THAT(openMenus(), IsEmpty());
    logInAgainToSignIn();
    EXPECT_THAT(openMenus(), IsEmpty());

    sleepUntilMorning();
    EXPECT_THAT(openMenus(), IsEmpty()) << "he stands in the town, and is left in peace";
    game.enterCommunity();
    game.getCommunityLayer()->panelAfterBattle = MenuTag::temple;
    ASSERT_TRUE(player.wait("btnFight"));
    settle();
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::temple));

    returnToTown();
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::loginStreak));
    logInAgainToSignIn();
    EXPECT_THAT(openMenus(), ElementsAre(MenuTag::loginStreak)) << "he has not closed it himself";
    for (const char* const farewell : {"BtnClose", "BtnGet"}) {
        SCOPED_TRACE(farewell);
        tapAndSettle(farewell);
        returnToTown();
        EXPECT_THAT(openMenus(), IsEmpty());
        sleepUntilMorning();
        returnToTown();
    }
}

} // namespace
