// Buying gold. No money is behind it, and nobody to ask: a bill counts as paid when the game first has it
// checked. So none is ever listed as open, or the game would check, and get, what the player has cancelled.
#include "Network/Messages/Activity.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CommerceRules.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Common.h"

#include <fmt/format.h>

namespace Server {

namespace {

using namespace CommerceRules;

enum BillState : u32 { paid, stillOpen, closed };

constexpr std::size_t mostBills = 20;

gold_balance_t balanceOf(const Role& role) {
    return {.balance = role.gold,
            .save_amt = role.buy_gold,
            .spec_gold = role.buy_gold_spec,
            .vip_level = role.vipLevel()};
}

cli_user_get_gold_balance_out getGoldBalance(World&, Role& role) { return {balanceOf(role)}; }

cli_user_check_charge_out checkCharge(World&, Role& role) { return {balanceOf(role)}; }

const Bill& writeBill(World& world, Role& role, u32 product) {
    require(product >= 1 && product <= productCount, Error::badData);
    const u32 id = ++world.last_bill_id;
    appendAtMost(
        role.bills, {id, fmt::format("{}-{}-{}", dateOf(world.now()), role.user_id, id), product}, mostBills);
    return role.bills.back();
}

// The game counts the same when it hears of the payment.
void countPayment(Role& role, u32 gold) {
    constexpr u32 mostCounted = 15, daysOfThanks = 7;
    login_extension_t& kept = role.progress.extension;
    const auto countIn = [&](u32& word) {
        setBitField(word, 16, 8, std::min(bitField(word, 16, 8) + 1, mostCounted));
    };
    countIn(role.progress.new_target);

    u32& week = kept.week_targets[0];
    countIn(week);
    setBitField(week, 0, 16, std::min(bitField(week, 0, 16) + gold, lowBits(16)));

    if (kept.triple_first_recharge >> 16 == 0) kept.triple_first_recharge = daysOfThanks << 16;
}

// The gifts that this payment has earned.
void offerGifts(World& world, Role& role, u32 gold) {
    constexpr u8 notEarned = 0, ready = 1;
    constexpr u32 triplesUsedNews = 6, paidTodayNews = 7;
    login_extension_t& kept = role.progress.extension;
    u32& flags = role.progress.recharge_flags;

    setBit(flags, hasPaid);
    setBit(flags, paidToday);
    world.push(role.user_id,
               Cmd::systemMessages,
               {List<sys_noti_info_t>{{triplesUsedNews, flags >> firstTripleUsed}, {paidTodayNews, 1}}});

    if (kept.chaos_prize_state == notEarned) {
        kept.chaos_prize_state = ready;
        world.push(role.user_id, Cmd::getEventCount, {.event_id = DailyEvent::chaosPrize, .value = ready});
    }
    if (const bool isFirst = role.buy_gold == gold; isFirst || kept.second_recharge_state != notEarned)
        return;
    kept.second_recharge_state = ready;
    kept.second_recharge_value = u16(gold);
    world.push(role.user_id,
               Cmd::getEventCount,
               {.event_id = DailyEvent::secondRecharge, .value = ready, .value_b = gold});
}

// A product's first purchase brings its gold three times over; for the VIP level it counts once.
cli_user_check_pay_bill_no_out settle(World& world, Role& role, u32 billId, const std::string& billNo) {
    const Bill* const bill = findBy(role.bills, &Bill::bill_id, billId);
    if (!bill || bill->bill_no != billNo) return {closed, billId, balanceOf(role)};

    const u32 product = bill->product, gold = priceOf(product, world.hasRoundPrices) * goldPerYuan;
    const bool isTriple = !hasBit(role.progress.recharge_flags, tripleBitOf(product));
    role.give(ItemId::gold, isTriple ? 3 * gold : gold + bonusGoldOf(product));
    role.buy_gold += gold;
    setBit(role.progress.recharge_flags, tripleBitOf(product));
    eraseBy(role.bills, &Bill::bill_id, billId);
    countPayment(role, gold);
    offerGifts(world, role, gold);

    cli_user_check_pay_bill_no_out reply = {paid, billId, balanceOf(role)};
    reply.gold.new_amt = gold;
    return reply;
}

cli_user_get_pay_bill_no_out orderBill(World& world, Role& role, const cli_user_get_pay_bill_no_in& request) {
    const Bill& bill = writeBill(world, role, request.item_id);
    return {bill.bill_id, bill.bill_no};
}

cli_user_get_spec_plat_pay_bill_no_out
orderPlatformBill(World& world, Role& role, const cli_user_get_spec_plat_pay_bill_no_in& request) {
    const Bill& bill = writeBill(world, role, request.item_id);
    return {bill.bill_id, bill.bill_no};
}

cli_user_check_pay_bill_no_out
checkBill(World& world, Role& role, const cli_user_check_pay_bill_no_in& request) {
    return settle(world, role, request.bill_id, request.bill_no);
}

cli_user_check_pay_bill_no_out
checkReceipt(World& world, Role& role, const cli_user_check_iap_receipt_in& request) {
    return settle(world, role, request.bill_id, request.bill_no);
}

const Rules paymentRules = {
    rule(Cmd::getGoldBalance, getGoldBalance),
    rule(Cmd::checkCharge, checkCharge),
    rule(Cmd::orderBill, orderBill),
    rule(Cmd::orderPlatformBill, orderPlatformBill),
    rule(Cmd::checkBill, checkBill),
    rule(Cmd::checkReceipt, checkReceipt),
};

} // namespace

void pushGoldBalance(World& world, const Role& role) {
    world.push(role.user_id, Cmd::getGoldBalance, {balanceOf(role)});
}

} // namespace Server
