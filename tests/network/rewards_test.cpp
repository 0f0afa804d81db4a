// Claims, counters, system messages and payments.
#include "Network/Messages/Activity.h"
#include "Network/Messages/Bonus.h"
#include "Network/Messages/Payment.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/EventRules.h"
#include "engine/settings.h"
#include "tests/network/ConnectedPlayer.h"

using testing::ElementsAre;
using testing::IsEmpty;

using Claims = ConnectedPlayer;

// Adding the items, showing a tip and celebrating are separate choices of the type. The row of
// titlePrize makes none of them and leaves the display to whoever hears its note.
TEST_F(Claims, TheTypeSaysWhetherTheItemsAreAddedShownOrLeftToThePanel) {
    using namespace PlatformBonusType;
    struct Case {
        u32 type;
        const char* note;
        bool added, tipped, celebrated;
    };
    const Case cases[] = {
        {onlineTime, "GET_BONUS_DAILY_ONLINE_TYPE", true, false, false},
        {dailyVip, "GET_DAILY_VIP_FAKE_NOTE", false, true, false},
        {activeDegree, "GET_ACTIVE_DEGREE_NOTE", true, false, true},
        {blueVip, "QQ_BLUE_VIP_GIFT_NOTE", true, false, true},
        {titlePrize, "GET_PLATFORM_HEROTITLE_PRIZE", false, false, false},
    };
    for (const Case& claim : cases) {
        SCOPED_TRACE(claim.type);
        bool tipped = false, celebrated = false;
        hooks.showRewardTip = [&](auto&&) { tipped = true; };
        hooks.showAwardLayer = [&](auto&&, bool) { celebrated = true; };
        const Ref<Heard> heard =
            Heard::of({claim.note, "GET_PLATFORM_ONLINE_BONUS_NOTE", "GET_PLATFORM_BONUS_NOTE"});
        user.setGold(0);

        arrives(Cmd::claimBonus, {.bonus_type = claim.type, .bonus_id = 20, .items = {{ItemId::gold, 50}}});
        EXPECT_EQ(user.getGold(), claim.added ? 50 : 0);
        EXPECT_EQ(tipped, claim.tipped);
        EXPECT_EQ(celebrated, claim.celebrated);
        // The note of the type comes first and the two common ones follow, in this order for the
        // five types in the table.
        EXPECT_THAT(heard->take(),
                    ElementsAre(claim.note, "GET_PLATFORM_ONLINE_BONUS_NOTE", "GET_PLATFORM_BONUS_NOTE"));
    }
    // The gift's number is counted from 1 and its bit from 0, so the bonus_id 20 sets bit 19.
    EXPECT_EQ(ex.blueVipLevelGifts, 1 << 19);
    EXPECT_EQ(ex.titlePrize, EventRules::claimed);
}

TEST_F(Claims, AnyOtherTypeGoesByItsRecipe) {
    const auto& recipes = GameData::pSwapItemConfig->getSwapMap();
    const auto bought = std::ranges::find_if(recipes, [](const auto& entry) {
        return !entry.second.itemsIn.empty() && entry.second.itemsIn[0].item_id == ItemId::prestige;
    });
    ASSERT_NE(bought, recipes.end());
    // One more than the recipe takes, so the 1 left over shows that the price was deducted once
    // and in full.
    user.setPrestige(bought->second.itemsIn[0].count + 1);
    arrives(Cmd::claimBonus, {.recipe_id = bought->first});
    EXPECT_EQ(user.getPrestige(), 1);

    constexpr u32 rewardOfTask2 = 30002;
    // The reply lists 50 nerve, but the value stays at 0 while a partner joins and experience is
    // gained.
    arrives(Cmd::claimBonus, {.recipe_id = rewardOfTask2, .items = {{60005, 1}, {ItemId::nerve, 50}}});
    EXPECT_GT(user.hero->getExp(), 0);
    EXPECT_EQ(user.partners.size(), 1);
    EXPECT_EQ(user.getNerveValue(), 0);
}

using Counters = ConnectedPlayer;

// Whether the player wanted to buy is remembered for each command by itself. The daily reply comes
// first and finds its own true, then the two event replies find true and false. One common queue
// would hold true, false, true and swap the last two notes. The 9 in the daily reply must not
// touch the purchase count.
TEST_F(Counters, TheEnergyCounterRemembersWhoWantedToBuy) {
    const Ref<Heard> heard = Heard::of({"GET_AND_BUY_ENERY_COUNT", "GET_ENERY_COUNT"});
    online.getEventCountToOnline(DailyEvent::energyPurchases, true);
    online.getEventCountToOnline(DailyEvent::energyPurchases, false);
    online.getDailyEvent(DailyEvent::energyPurchases, true);

    arrives(Cmd::getDailyEvent, {DailyEvent::energyPurchases, 1, 9});
    EXPECT_EQ(user.getBuyEneryCount(), 0);
    arrives(Cmd::getEventCount, {DailyEvent::energyPurchases, 1, 4});
    arrives(Cmd::getEventCount, {DailyEvent::energyPurchases, 1, 4});
    EXPECT_EQ(user.getBuyEneryCount(), 4);
    EXPECT_THAT(heard->take(),
                ElementsAre("GET_AND_BUY_ENERY_COUNT", "GET_AND_BUY_ENERY_COUNT", "GET_ENERY_COUNT"));
}

TEST_F(Counters, EachIsKeptOrPostedInItsOwnWay) {
    const auto dice = Payloads<int>::of("ACTIVITY_DICE_COUNT_NOTE");
    const auto prize = Payloads<cli_user_get_daily_event_out>::of("GET_CHAOS_PRIZE_INFO");
    arrives(Cmd::getEventCount, {DailyEvent::diceThrows, 3});
    arrives(Cmd::getDailyEvent, {DailyEvent::diceThrows, 4}); // not one of this command's
    arrives(Cmd::getEventCount, {DailyEvent::chaosPrize, 1, 8});
    // 258 is 0x102, and just its low byte 2 is kept as the state. The 60 goes to a field of its
    // own.
    arrives(Cmd::getEventCount, {DailyEvent::secondRecharge, 258, 60});
    EXPECT_THAT(dice->values, ElementsAre(3));
    EXPECT_EQ(prize->values.at(0).value().value_b, 8);
    EXPECT_EQ(ex.chaosPrize, 1);
    EXPECT_EQ(ex.secondRecharge, 2);
    EXPECT_EQ(ex.secondRechargeGold, 60);
}

TEST_F(Counters, SystemMessagesSetTheirFlagsOrAreCountedOnTheDevice) {
    // Pairs of a type and a number. The two entries of type 9 add up, 2 + 1 = 3. The 0b101 of type
    // 6 becomes the top byte 0x05 of the flags, and type 7 sets the 0x04 in the byte below.
    arrives(Cmd::systemMessages, {{{5, 3}, {9, 2}, {6, 0b101}, {7, 1}, {9, 1}, {202, 1}}});
    EXPECT_EQ(ex.giftBoxes, 3);
    EXPECT_EQ(ex.rechargeFlags, 0x05040000);
    // Reads the settings anew, so the counts checked next are the stored ones and not leftovers in
    // memory.
    Settings::reload();
    EXPECT_EQ(Settings::getInt("3_70001_msg_type_9"), 3);
    EXPECT_EQ(Settings::getInt("3_70001_msg_type_202"), 0) << "nothing shows it";

    // A zero clears the flag of type 7, but the bits that type 6 has set remain.
    arrives(Cmd::systemMessages, {{{6, 0}, {7, 0}}});
    EXPECT_EQ(ex.rechargeFlags, 0x05000000);
}

class Payments : public ConnectedPlayer {
protected:
    static constexpr u32 bill = 17, paid = 0, stillOpen = 1;

    // Answers whether the game asks again when the time has come.
    bool checksAgainAfter(const cli_user_check_pay_bill_no_out& answer) {
        // The wait goes just past the ten seconds between two checks. Whatever command was sent in
        // that time counts as asking again.
        arrives(Cmd::checkBill, answer);
        Stage::seconds(10.1);
        return !sentCommands().empty();
    }
};

TEST_F(Payments, ABillIsCheckedUntilItIsPaidAndThenCountsOnce) {
    const auto orders = Payloads<cli_user_get_pay_bill_no_out>::of("GET_ORDER_BILL_NOTE");
    online.userGetOrderBillNo(3);
    arrives(Cmd::orderBill, {bill, "B-17"});
    const cli_user_get_pay_bill_no_out order = orders->values.at(0).value();
    online.userCheckPayBillNo(order.bill_id, order.bill_no);

    for (int check = 0; check < 2; ++check) {
        EXPECT_EQ(server.expect(Cmd::checkBill).bill_no, "B-17");
        arrives(Cmd::checkBill, {stillOpen, bill});
        Stage::seconds(10.1);
    }
    EXPECT_EQ(server.expect(Cmd::checkBill).bill_no, "B-17");
    EXPECT_FALSE(
        checksAgainAfter({paid, bill, {.balance = 320, .save_amt = 300, .vip_level = 2, .new_amt = 300}}));

    EXPECT_EQ(user.getGold(), 320);
    EXPECT_EQ(user.getVipLevel(), 2);
    EXPECT_EQ(ex.gratitude, 0x70000);
    EXPECT_EQ(ex.secondRecharge, EventRules::notReached);
    EXPECT_THAT(tips, ElementsAre(testing::HasSubstr("gold")));
}

TEST_F(Payments, AnOpenBillIsGivenUpAfterThirtyChecks) {
    arrives(Cmd::getOpenBills, {.bills = {{bill, "B-17"}}});
    EXPECT_THAT(sentCommands(), ElementsAre(Cmd::checkBill));
    // The list of open bills has set off the first check already, hence the 1. The thirtieth open
    // answer is followed by none. The bound of 40 lets a game that goes on asking fail the test
    // instead of hanging it.
    int checks = 1;
    while (checks < 40 && checksAgainAfter({stillOpen, bill})) ++checks;
    EXPECT_EQ(checks, 30);
}

TEST_F(Payments, ACheckThatWasNeverAnsweredIsRepeatedAfterTheLogin) {
    online.userCheckPayBillNo(bill, "B-17");
    // Takes the first check off the line and leaves it unanswered. The empty list of open bills
    // then makes the game repeat the check it still remembers.
    server.receive();
    arrives(Cmd::getOpenBills, {});
    EXPECT_EQ(server.expect(Cmd::checkBill).bill_no, "B-17");
}

TEST_F(Payments, TheBillsOfAPlayerWhoHasLeftAreForgotten) {
    online.userCheckPayBillNo(bill, "B-17");
    server.receive();
    arrives(Cmd::checkBill, {stillOpen, bill});
    // Comes while the next check is already due in ten seconds. Neither that one nor the late
    // answer below may bring the bill back.
    online.resetBillInfos();
    EXPECT_FALSE(checksAgainAfter({stillOpen, bill}));
}

TEST_F(Payments, TheCountersOfRechargesStopAtTheirEnds) {
    online.setGoldBalance({.balance = 5, .save_amt = 60});
    EXPECT_EQ(ex.weekTarget[0], 0);
    EXPECT_THAT(tips, IsEmpty());

    // Both start close to their ends. 0x000E0000 is 917504; one recharge of 70000 makes 987504,
    // and a second would make 1057504, so weekTarget stops at 0x000FFFFF, which is 1048575. The
    // upper half of newTarget stops at 0x000F, and its lower half keeps the 3.
    ex.newTarget = 0x000E0003;
    ex.weekTarget[0] = 0x000E0000;
    for (int recharge = 0; recharge < 2; ++recharge)
        online.setGoldBalance({.save_amt = 200000, .new_amt = 70000});
    EXPECT_EQ(ex.newTarget, 0x000F0003);
    EXPECT_EQ(ex.weekTarget[0], 0x000FFFFF);
    EXPECT_EQ(ex.rechargeActivity >> 8, 140000);
    EXPECT_EQ(ex.secondRecharge, EventRules::claimable);
}
