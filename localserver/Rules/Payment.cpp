// Buying gold. No money is behind it, and nobody to ask: a bill counts as paid when the game first has it
// checked. So none is ever listed as open, or the game would check, and get, what the player has cancelled.
#include "Network/Messages/Activity.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Rules/GiftRules.h"
#include "Rules/WelfareRules.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Common.h"

#include <fmt/format.h>

namespace Server {

namespace {

using namespace CommerceRules;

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

// The gifts that this payment has earned. The game counts the same when it hears of it.
void offerGifts(World& world, Role& role, u32 gold) {
    using EventRules::notReached, EventRules::claimable;
    login_extension_t& kept = role.progress.extension;
    u32& flags = role.progress.recharge_flags;

    WelfareRules::countPayment(role.progress.new_target, kept.week_targets[0], gold);
    GiftRules::startGratitude(kept.triple_first_recharge);

    setBit(flags, hasPaid);
    setBit(flags, paidToday);
    world.push(role.user_id,
               Cmd::systemMessages,
               {List<sys_noti_info_t>{{SysMsg::tripleBonusUsed, flags >> firstTripleUsed},
                                      {SysMsg::rechargedToday, 1}}});

    if (kept.chaos_prize_state == notReached) {
        kept.chaos_prize_state = claimable;
        world.push(
            role.user_id, Cmd::getEventCount, {.event_id = DailyEvent::chaosPrize, .value = claimable});
    }
    if (const bool isFirst = role.buy_gold == gold; isFirst || kept.second_recharge_state != notReached)
        return;
    kept.second_recharge_state = claimable;
    kept.second_recharge_value = u16(gold);
    world.push(role.user_id,
               Cmd::getEventCount,
               {.event_id = DailyEvent::secondRecharge, .value = claimable, .value_b = gold});
}

// A product's first purchase brings its gold three times over; for the VIP level it counts once.
cli_user_check_pay_bill_no_out settle(World& world, Role& role, u32 billId, const std::string& billNo) {
    const Bill* const bill = findBy(role.bills, &Bill::bill_id, billId);
    if (!bill || bill->bill_no != billNo) return {BillState::closed, billId, balanceOf(role)};

    const u32 product = bill->product, gold = priceOf(product, world.hasRoundPrices) * goldPerYuan;
    const bool isTriple = !hasBit(role.progress.recharge_flags, tripleBitOf(product));
    role.give(ItemId::gold, goldWithBonus(product, gold, isTriple));
    role.buy_gold += gold;
    setBit(role.progress.recharge_flags, tripleBitOf(product));
    eraseBy(role.bills, &Bill::bill_id, billId);
    offerGifts(world, role, gold);

    cli_user_check_pay_bill_no_out reply = {BillState::paid, billId, balanceOf(role)};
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
