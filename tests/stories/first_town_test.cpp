// The first town as a newcomer plays it: by taps alone, with real fights, and with nothing given to him. The
// bench's rows "longRoad" take the same player on to the last bell.

#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "engine/device.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tools/traveller/Traveller.h"

namespace {

struct FirstTown : LaunchedGame {};

TEST_F(FirstTown, IsPlayedFromTheRegistrationToItsGate) {
    constexpr int taskAtTheFerry = 10, weaponSlot = 1;
    Traveller traveller(server);
    traveller.watcher = [](const std::string& deed) {
        if (deed != "reads LaunchTutorial") return;
        EXPECT_FALSE(QzTopLayer::getInstance()->areRewardsFlying()) << "they cover the announcement";
    };

    traveller.signUp(2);
    traveller.travelThrough(2);
    server.edit(user.userId,
                [](Server::Role& role) { role.energy = 0; }); // the town is too short to tire him
    traveller.travelThrough(taskAtTheFerry);
    if (player.wait("btnSure", 5)) player.tap("btnSure"); // the way may have brought a level

    const Traveller::Journal& journal = traveller.journal;
    EXPECT_EQ(user.getCurCommunityID(), 2u);
    EXPECT_GT(journal.secondsAway, 0);
    EXPECT_LE(journal.mostDefeatsInOneMission(), 5);
    EXPECT_THAT(journal.confusions, testing::IsEmpty());
    EXPECT_THAT(
        journal.stepsShown,
        testing::IsSupersetOf({2, 5, 6, 7, 9, 10, 11, 12, 15, 25, 43, 44, 50, 51, 66, 68, 70, 71, 77}));

    EXPECT_THAT(user.hero->equipment, testing::SizeIs(4));
    const package_equipment_t& weapon = user.hero->equipment.at(weaponSlot);
    EXPECT_EQ(GameData::getItem(weapon.item_id)->level, 10) << "the story has paid for its upgrade";
    EXPECT_GT(weapon.strengthen_level, 2u);
    EXPECT_THAT(Device::messageBoxes(), testing::IsEmpty());
    settle();
    expectAgreement(server);
}

} // namespace
