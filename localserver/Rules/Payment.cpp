// Buying gold. No money is behind it, and nobody to ask: a bill counts as paid when the game first has it
// checked. So none is ever listed as open, or the game would check, and get, what the player has cancelled.
#include "ResourcesManager/ItemConfig.h"
#include "Utility/Bits.h"
#include "localserver/Rules/Common.h"

#include <fmt/format.h>

namespace Server {

namespace {

enum BillState : u32 { paid, stillOpen, closed };

// By product, from 1.
constexpr std::array<u32, 6> goldFor = {60, 300, 980, 1980, 3280, 6480};
constexpr std::array<u32, 6> roundGoldFor = {100, 500, 1000, 5000, 10000, 20000};

constexpr u32 firstTripleBit = 24; // of the recharge flags: that product has been bought before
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
    require(product >= 1 && product <= goldFor.size(), Error::badData);
    const u32 id = ++world.last_bill_id;
    appendAtMost(
        role.bills, {id, fmt::format("{}-{}-{}", dateOf(world.now()), role.user_id, id), product}, mostBills);
    return role.bills.back();
}

// A product's first purchase brings its gold three times over; for the VIP level it counts once.
cli_user_check_pay_bill_no_out settle(World& world, Role& role, u32 billId, const std::string& billNo) {
    const Bill* const bill = findBy(role.bills, &Bill::bill_id, billId);
    if (!bill || bill->bill_no != billNo) return {closed, billId, balanceOf(role)};

    const u32 gold = (world.hasRoundPrices ? roundGoldFor : goldFor).at(bill->product - 1);
    const u32 tripleBit = firstTripleBit + bill->product - 1;
    role.give(ItemId::gold, hasBit(role.progress.recharge_flags, tripleBit) ? gold : 3 * gold);
    role.buy_gold += gold;
    setBit(role.progress.recharge_flags, tripleBit);
    eraseBy(role.bills, &Bill::bill_id, billId);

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

const Rules rules = {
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
