// Buying gold. The game orders a bill, the channel charges the player, and the game has the server check the
// bill. A channel may confirm late, so a bill that is still open is checked again for some minutes.
#include "Network/Messages/Payment.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Rules/WelfareRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"
#include "engine/timers.h"
#include "platform/OcProxy.h"
#include "platform/TDInterface.h"

namespace {

constexpr double pollSeconds = 10;
// The first check goes out at once, so 30 checks have 29 waits between them: at 10 seconds each
// that is 290 seconds, plus the time the replies take.
constexpr u32 mostChecks = 30;

struct PendingBill {
    std::string number;
    // Counts the checks sent, not those answered.
    u32 checks = 0;
};

std::map<u32, PendingBill> pendingBills; // by id
// Ids whose last check found them still open and which wait for the next round. It holds no
// numbers; those are looked up in pendingBills.
std::vector<u32> billsToPoll;

} // namespace

// Requests

int OnlineManager::userUpdatePayToken(std::string_view account,
                                      std::string_view text1,
                                      std::string_view text2,
                                      std::string_view text3,
                                      std::string_view text4) {
    return sendDataToOnline(Cmd::updatePayToken,
                            {.pay_account = account,
                             .pay_text_1 = text1,
                             .pay_text_2 = text2,
                             .pay_text_3 = text3,
                             .pay_text_4 = text4});
}

int OnlineManager::userGetGoldBalance() { return sendDataToOnline(Cmd::getGoldBalance); }

int OnlineManager::userGetOrderBillNo(u32 itemId) {
    return sendDataToOnline(Cmd::orderBill, {.item_id = itemId});
}

int OnlineManager::userGetOrderBillNoEx(u32 itemId,
                                        std::string_view productText,
                                        float price,
                                        std::string_view extraText) {
    return sendDataToOnline(
        Cmd::orderPlatformBill,
        {.item_id = itemId, .product_text = productText, .price = price, .extra_text = extraText});
}

int OnlineManager::userCheckPayBillNo(u32 billId, const std::string& billNo) {
    logLine("userCheckPayBillNo:bill_id=%d,bill_no=%s", billId, billNo.c_str());
    // A bill already known keeps its entry and its count, so repeated checks run towards the
    // limit. A new one starts at 0 and is at 1 after the next line.
    PendingBill& bill = pendingBills.try_emplace(billId, PendingBill{billNo}).first->second;
    ++bill.checks;
    return sendDataToOnline(Cmd::checkBill, {.bill_id = billId, .bill_no = billNo});
}

int OnlineManager::userGetBillNoList() {
    logLine("userGetBillNoList");
    return sendDataToOnline(Cmd::getOpenBills);
}

int OnlineManager::userCheck_Charge() { return sendDataToOnline(Cmd::checkCharge); }

// A receipt is not entered in pendingBills, and its reply goes to applyCheck directly, so it is
// not polled again. The log gets the size of the receipt, not its content.
int OnlineManager::userCheckIAP(u32 billId, const std::string& billNo, const std::string& receipt) {
    logLine("%s", billNo.c_str());
    logLine("bill_no size=%zu，receipt size=%zu", billNo.size(), receipt.size());
    return sendDataToOnline(Cmd::checkReceipt, {.bill_id = billId, .bill_no = billNo, .receipt = receipt});
}

int OnlineManager::getVipShopState() { return sendDataToOnline(Cmd::getVipShopState); }

// Open bills

void OnlineManager::queryBillInfos() {
    // The timer repeats and may fire when no bill is waiting.
    if (billsToPoll.empty()) return;
    logLine("queryBillInfos:size=%d", int(billsToPoll.size()));
    // The list is emptied before the first check is sent, so a bill that is queued again meanwhile
    // goes into the next round and does not disturb this loop. An id that has left pendingBills is
    // skipped; checking it would enter it afresh.
    for (const u32 id : std::exchange(billsToPoll, {}))
        if (const auto bill = pendingBills.find(id); bill != pendingBills.end())
            userCheckPayBillNo(id, bill->second.number);
}

// Forgets the open bills and stops the timer together. A check still under way may be answered
// later; userCheckPayBillNoCbk then finds no entry and does not queue it again.
void OnlineManager::resetBillInfos() {
    pendingBills.clear();
    billsToPoll.clear();
    unschedule(this, &OnlineManager::queryBillInfos);
}

// The balance

void OnlineManager::setGoldBalance(const gold_balance_t& gold) {
    UserData& user = *UserData::sharedInstance();
    UserDataEx& ex = *user.ex;

    // The new amount is added to what is stored, whereas the balance and the sums below replace
    // the old values. Applying the same payment twice would therefore count it twice here.
    addToBitField(ex.rechargeActivity, 8, 24, gold.new_amt);
    user.setGold(gold.balance);
    user.setBuyGold(gold.save_amt);
    user.setBuyGoldSpec(gold.spec_gold);
    user.setVipLevel(u16(gold.vip_level));
    post("SETUSERATTR_NOTE");

    // A new amount of 0 is a mere look at the balance: no payment is counted and no tip is shown.
    if (gold.new_amt != 0) {
        WelfareRules::countPayment(ex.newTarget, ex.weekTarget[0], gold.new_amt);
        setBit(ex.rechargeFlags, CommerceRules::hasPaid);
        // The saved sum includes the new payment, so both are equal on the first one: 60 of 60 is
        // a first payment, 60 of 180 is not. A later payment opens the second reward only from
        // notReached, so one in another state is not opened again.
        const bool isFirst = gold.new_amt >= gold.save_amt;
        if (!isFirst && ex.secondRecharge == EventRules::notReached)
            ex.secondRecharge = EventRules::claimable;
        networkHooks().showTip(LocalLanguage::getLocalString(
            OcProxy::Inst()->isOnDesktop() ? "recharge_suc_on_desktop" : "recharge_suc"));
    }
    post("HAS_DAILY_NOTE");
}

// Replies

template <class Reply> static void applyBalance(const Reply& reply) {
    // A template, because the replies have different types and share just their gold field.
    OnlineManager::sharedManager()->setGoldBalance(reply.gold);
}

static void applyCheck(const cli_user_check_pay_bill_no_out& reply) {
    const gold_balance_t& gold = reply.gold;
    logLine(
        "userCheckPayBillNoCbk:check_ret=%d,bill_id=%d,balance=%d,gen_balance=%d,first_save=%d,save_amt=%d,"
        "vip_level=%d,new_amt=%d,spec_gold=%d",
        reply.check_ret,
        reply.bill_id,
        gold.balance,
        gold.gen_balance,
        gold.first_save,
        gold.save_amt,
        gold.vip_level,
        gold.new_amt,
        gold.spec_gold);
    // Any other state has changed no balance, so it is only logged. Whether the bill is asked
    // about again is decided in userCheckPayBillNoCbk.
    if (reply.check_ret != BillState::paid) return;

    applyBalance(reply);
    UserDataEx::shareInstance()->startGratitude();
    TDInterface::getInstance()->onChargeSuccess(std::to_string(i32(reply.bill_id)));
}

static void userCheckPayBillNoCbk(const cli_user_check_pay_bill_no_out& reply) {
    applyCheck(reply);

    const auto bill = pendingBills.find(reply.bill_id);
    if (bill == pendingBills.end()) return;
    // A bill leaves the map once it is paid, has any state but open, or has used its checks. After
    // the 29th check it is still queued; after the 30th it is dropped, even if open.
    if (reply.check_ret == BillState::stillOpen && bill->second.checks < mostChecks) {
        billsToPoll.push_back(reply.bill_id);
        scheduleFree(OnlineManager::sharedManager(), &OnlineManager::queryBillInfos, every(pollSeconds));
    } else {
        pendingBills.erase(bill);
    }
}

static void userGetBillNoListCbk(const cli_user_get_bill_no_list_out& reply) {
    logLine("userGetBillNoListCbk:size=%d", int(reply.bills.size()));
    for (const bill_no_info_t& bill : reply.bills) {
        // The entry is replaced, not merged, so a bill that the server lists starts again at 0
        // checks and has all 30 before it. Unlisted ones keep their count.
        pendingBills[bill.bill_id] = {bill.bill_no};
        logLine("userGetBillNoListCbk:billInfo={bill_id=%d,bill_no=%s}", bill.bill_id, bill.bill_no.c_str());
    }

    // Also those that the server does not list: their check may have gone down with the last connection.
    billsToPoll.clear();
    // The queue was cleared just above, so that a bill already waiting there is not checked twice
    // in this round.
    for (const auto& [id, bill] : pendingBills) billsToPoll.push_back(id);
    // Called directly, so the first check does not wait for the timer.
    OnlineManager::sharedManager()->queryBillInfos();
}

static void getVipShopStateCbk(const cli_get_vip_shop_state_out& reply) {
    UserDataEx::shareInstance()->vipShop = reply.state;
}

// A stored token is followed at once by a request for the balance, whose reply ends in
// setGoldBalance. The routes for bills and receipts differ on purpose: only the first one polls.
static const Replies paymentReplies = {
    handled(Cmd::updatePayToken, [] { OnlineManager::sharedManager()->userGetGoldBalance(); }),
    handled(Cmd::getGoldBalance, applyBalance<cli_user_get_gold_balance_out>, checked),
    handled(Cmd::checkCharge, applyBalance<cli_user_check_charge_out>),
    posted(Cmd::orderBill, "GET_ORDER_BILL_NOTE"),
    posted(Cmd::orderPlatformBill, "GET_ORDER_BILL_EX_NOTE"),
    handled(Cmd::checkBill, userCheckPayBillNoCbk),
    handled(Cmd::checkReceipt, applyCheck),
    handled(Cmd::getOpenBills, userGetBillNoListCbk),
    handled(Cmd::getVipShopState, getVipShopStateCbk),
};
