// The game enters what a reply means by itself, and the server does the same by its rules. Afterwards the two
// must agree.
#include "Network/BattleReport.h"
#include "Network/Messages/Battle.h"
#include "Network/Messages/Cultivation.h"
#include "Network/Messages/Forging.h"
#include "Network/Messages/Shop.h"
#include "Network/Wearing.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Rules/ActiveDegree.h"
#include "Rules/StartingEquipment.h"
#include "localserver/Heroes.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/Payloads.h"

using testing::IsEmpty;
using testing::SizeIs;

// Every test ends with the check that the server has refused nothing. One that provokes a refusal
// on purpose has to clear the list itself, or it fails here.
class Agreement : public OnlineGame {
protected:
    void TearDown() override { EXPECT_THAT(refused->refusals, IsEmpty()); }

    // The reply overwrites the game's bag with the server's. The copy taken before is what the
    // game had worked out by itself, and the tuple holds copies and not references, or it would be
    // compared with itself.
    void expectSameBagWhenFetched() {
        const auto bag = [&] {
            return std::tuple(user.bagEquips, user.bagBooks, user.bagItems, user.bagUsed);
        };
        const auto ours = bag();
        online.userGetPackageToOnline();
        settle();
        EXPECT_EQ(bag(), ours);
    }
};

// Sets something in each part of the role that can add to the fight points, so that a part that
// one side leaves out shows up as a difference. One trained value is negative, since it has to be
// subtracted on both sides too.
TEST_F(Agreement, OnAVeteranWithFightPointsFromEverySource) {
    logIn([](Server::Role& role) {
        Server::makeVeteran(role);
        const u32 book = role.spare_books.back().item_id, stone = role.spare_stars.back().item_id;
        // The book and the stone are taken from the role's own spares, so both are real items. The
        // book goes under the key of the slot that its type belongs to.
        role.books = {{role.wornKey(GameData::getItem(book)->item_type), book}};
        role.star_stones[0] = {{role.newKey(), stone, role.wornKey(1), 1}};
        role.followers.back().position = followerHelpsHero;
        role.nerve_level = 63;
        role.sword_value = 2;
        role.trained_hp = 300;
        role.trained_in_defence = -4;
        role.sword_strengthen = 5;
        role.guild_id = 7;
        role.guild_skill_bits[0] = 0b111;
        role.progress.extension.active_title = 50;
        role.equipment[0].gem_slots[0] = 20716;
        role.equipment[0].attach_attrs[0] = {attrCrit, 77};
    });
    EXPECT_EQ(user.hero->getLV(), 70u);
    EXPECT_EQ(user.curMapId, 5u);
    EXPECT_LT(user.bagUsed, user.bagCapacity);
    // No step of the tutorial may still be locked for a hero of this level.
    for (const auto& [step, conf] : GameData::pTutorialConfig->getStepMap())
        EXPECT_TRUE(user.ex->isStepEnabled(step)) << step;
    expectAgreement(server);
}

// The list has to come first, as it gives the group and the id by which the box is taken.
TEST_F(Agreement, OnAGiftBoxThatIsTakenOnce) {
    logIn();
    const auto lists = Payloads<cli_user_gift_box_info_out>::of("GET_GIFT_BOX_NOTE");
    online.userGetGiftBoxInfo(1);
    settle();
    const cli_user_gift_box_info_out list = lists->values.at(0).value();
    ASSERT_THAT(list.boxes, SizeIs(1));
    EXPECT_EQ(user.ex->giftBoxes, 1u);

    const u32 silverBefore = user.getyxb();
    // Both requests leave before the first reply is in, so the game cannot hold the second back.
    // The server refuses it, and the game must enter the silver and take the box off once.
    for (int tap = 0; tap < 2; ++tap) online.userRecieveGiftBox(list.group, list.boxes[0].box_id);
    settle();
    // Takes the expected refusal out of the list, which TearDown() wants empty.
    EXPECT_THAT(std::exchange(refused->refusals, {}), SizeIs(1));
    EXPECT_GT(user.getyxb(), silverBefore);
    EXPECT_EQ(user.ex->giftBoxes, 0u);
    expectAgreement(server);
}

// The task to strengthen is accepted and needs two, the one to raise a skill is merely offered.
// Both deeds succeed, but the offered task must not move.
TEST_F(Agreement, OnWhatADeedCountsFor) {
    constexpr u16 raiseASkill = 5, strengthenTwice = 4;
    logIn([](Server::Role& role) {
        Server::makeVeteran(role);
        role.progress.wanted[0] = {.task_id = strengthenTwice, .goal = 2, .state = wantedAccepted};
        role.progress.wanted[1] = {.task_id = raiseASkill, .goal = 1, .state = wantedOffered};
    });
    const package_equipment_t weapon = user.hero->equipment.at(1);
    // No piece has the key 0. What is refused must not count as a deed, which is checked in the
    // server's own role before the real requests go out.
    online.sendDataToOnline(Cmd::strengthenEquipment, {.key = 0}); // refused
    settle();
    refused->refusals.clear();
    server.edit(me.userId, [](Server::Role& role) { EXPECT_EQ(role.progress.wanted[0].progress, 0); });

    online.sendDataToOnline(Cmd::strengthenEquipment, {.key = weapon.key, .item_id = weapon.item_id});
    online.sendDataToOnline(Cmd::upgradeSkill, {.skill_id = 1001, .level = kept().skillLevel(1001) + 1});
    settle();
    const cli_user_login_ex_out progress = kept().progress;
    EXPECT_EQ(progress.wanted[0].progress, 1);
    EXPECT_EQ(progress.wanted[0], user.ex->wantedTasks.at(strengthenTwice));
    EXPECT_EQ(progress.wanted[1].progress, 0) << "it is not accepted";
    // The kinds of activity count from 1 and the counters from 0.
    EXPECT_EQ(progress.activity_counters[ActiveDegree::strengthen - 1], 1);
    EXPECT_EQ(progress.activity_counters, user.ex->activityCounters);
}

// The better robe takes the slot and the plain one moves into the bag, all without a list from the
// server. Then the fight points, the slot and the bag have to match.
TEST_F(Agreement, OnAPieceWornOverAnother) {
    constexpr u32 plainRobe = 40701, betterRobe = 42701, robeSlot = 3;
    logIn([](Server::Role& role) {
        role.equipment = startingEquipment(role.role_id);
        role.give(betterRobe, 1);
    });
    const u32 fightPointsBefore = user.hero->getFightPoint();

    // The hero wears his starting pieces, so the robe he was given is the one piece of equipment
    // in the bag and begin() finds it.
    online.equipmentChangeToOnline(user.hero->roleId, user.bagEquips.begin()->first, betterRobe, Wearing::on);
    settle();
    EXPECT_EQ(user.hero->equipment.at(robeSlot).item_id, betterRobe);
    EXPECT_EQ(user.getItemCount(plainRobe), 1);
    EXPECT_THAT(kept().equipment, testing::Contains(user.hero->equipment.at(robeSlot)));
    EXPECT_GT(user.hero->getFightPoint(), fightPointsBefore);
    expectAgreement(server);
    expectSameBagWhenFetched();
}

// The first sale leaves a part of the stack under its key and the second uses it up, so both the
// lower count and the removal are compared.
TEST_F(Agreement, OnAStackSoldInParts) {
    constexpr u32 medicine = 10001;
    logIn([](Server::Role& role) { role.give(medicine, 5); });
    const package_item_t stack = user.getFirstItem(medicine).value();

    // The stack is a copy from before the first sale, so its count less 2 is what remains for the
    // second.
    for (const u32 count : {2u, stack.count - 2}) {
        online.userSellItemToOnline(stack.key, medicine, count);
        settle();
        EXPECT_EQ(user.getyxb(), kept().silver);
        expectSameBagWhenFetched();
    }
}

// The reply to the start says how much may be found. The game picks up the full amount of silver,
// which the server must accept.
TEST_F(Agreement, OnAMissionThatIsWon) {
    constexpr u32 mission = 101;
    logIn();
    const auto starts = Payloads<cli_user_battle_start_out>::of("BATTLESTART_NOTE");
    online.userBattleStart(mission, user.hero->getFightPoint());
    settle();
    const List<item_unit_t> toFind = starts->values.at(0).value().drop_limits;
    const auto silver = std::ranges::find(toFind, ItemId::silver, &item_unit_t::item_id);
    // The end of the list must not be read below, so a mission without silver stops the test here.
    ASSERT_NE(silver, toFind.end());

    const u32 silverBefore = user.getyxb();
    online.battleOverToOnline({.missionId = mission,
                               .result = BattleReport::won,
                               .pickedItems = {{ItemId::silver, silver->count}},
                               .hpPercent = 100});
    settle();
    EXPECT_EQ(user.ex->getMaxMission(), mission);
    // The victory may bring silver beyond what was picked up, so this is a lower bound; the exact
    // sum is compared with the server's.
    EXPECT_GE(user.getyxb(), silverBefore + silver->count);
    EXPECT_EQ(user.getyxb(), kept().silver);
    EXPECT_EQ(user.hero->getExp(), kept().exp);
}

// The bill counts as open for the first two checks, and the game has to keep asking by itself. The
// third check gets the server's own answer, and then the gold and the VIP level are entered once,
// with a single tip.
TEST_F(Agreement, OnABillThatIsPaidLate) {
    constexpr u32 product = 2, stillOpen = 1;
    logIn();
    const u32 goldBefore = user.getGold();
    const auto orders = Payloads<cli_user_get_pay_bill_no_out>::of("GET_ORDER_BILL_NOTE");
    online.userGetOrderBillNo(product);
    settle();
    const cli_user_get_pay_bill_no_out bill = orders->values.at(0).value();

    // Must be laid down before the game first asks, or that check would already get the real
    // answer.
    server.reply(Cmd::checkBill, {stillOpen, bill.bill_id});
    server.reply(Cmd::checkBill, {stillOpen, bill.bill_id});
    online.userCheckPayBillNo(bill.bill_id, bill.bill_no);
    // The answer is let in before the clock moves on. The rounds go on after the third check, so
    // asking again once the bill is paid would raise the count above 3.
    for (int poll = 0; poll < 5; ++poll) {
        settle();
        Stage::seconds(10.1);
    }
    settle();

    EXPECT_THAT(server.requests(Cmd::checkBill), SizeIs(3));
    EXPECT_GT(user.getGold(), goldBefore);
    EXPECT_EQ(user.getGold(), kept().gold);
    EXPECT_GT(user.getVipLevel(), 0);
    EXPECT_EQ(user.getVipLevel(), kept().vipLevel());
    EXPECT_THAT(tips, SizeIs(1));
}
