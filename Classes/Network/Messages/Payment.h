// Bills, and the gold that they bring.
#pragma once

#include "Utility/Records.h"

RECORD(cli_user_update_pay_token_in,
       (Text<64>, pay_account),
       (Secret<Str<256>>, pay_text_1),
       (Secret<Str<256>>, pay_text_2),
       (Secret<Str<4096>>, pay_text_3),
       (Secret<Str<256>>, pay_text_4))

RECORD(gold_balance_t,
       (u32, balance), // the gold now held
       (u32, gen_balance),
       (u32, first_save),
       (u32, save_amt),  // recharged in all
       (u32, spec_gold), // the second total that counts for the VIP level
       (u32, vip_level),
       (u32, new_amt)) // by this recharge

RECORD(cli_user_get_gold_balance_out, (gold_balance_t, gold))
RECORD(cli_user_check_charge_out, (gold_balance_t, gold))

namespace BillState {
enum : u32 { paid, stillOpen, closed }; // the last one unpaid
}

RECORD(cli_user_get_pay_bill_no_in, (u32, item_id))
RECORD(cli_user_get_pay_bill_no_out, (u32, bill_id), (Str<64>, bill_no))

RECORD(cli_user_check_pay_bill_no_in, (u32, bill_id), (Str<64>, bill_no))
RECORD(cli_user_check_pay_bill_no_out,
       (u32, check_ret), // a BillState
       (u32, bill_id),
       (gold_balance_t, gold))

RECORD(bill_no_info_t, (u32, bill_id), (Str<64>, bill_no))
RECORD(cli_user_get_bill_no_list_out, (u32, value), (List<bill_no_info_t>, bills))

RECORD(cli_user_check_iap_receipt_in, (u32, bill_id), (Str<64>, bill_no), (Secret<Str<>>, receipt))

RECORD(cli_user_get_spec_plat_pay_bill_no_in,
       (u32, item_id),
       (Text<48>, product_text),
       (f32, price),
       (Text<32>, extra_text))
RECORD(cli_user_get_spec_plat_pay_bill_no_out,
       (u32, bill_id),
       (Str<64>, bill_no),
       (Str<64>, text_b),
       (Str<256>, text_c))

RECORD(cli_get_vip_shop_state_out, (u32, state))
