/*
 * Splits a caravan's load into silver, boxes and keys, less what was robbed.
 */
#include "Rules/EscortRules.h"

#include "Rules/CostFormulas.h"

namespace EscortRules {

item_unit_t Load::goods(u32 loss) const {
    return loss == Loss::boxes ? boxes : loss == Loss::keys ? keys : item_unit_t{};
}

Load loadOf(u32 heroLevel, u32 quality, u32 taken) {
    // Asked for with nothing taken, since used-up goods would drop out of the list and shift the
    // places read below.
    const std::vector<item_unit_t> whole = LIB_FORMULA::get_escore_gift(heroLevel, quality, 0);
    if (whole.size() != 3) return {};

    const auto rest = [&](item_unit_t goods, Loss loss) {
        // Held to the count so that the subtraction cannot wrap.
        return item_unit_t{goods.item_id, goods.count - std::min(goods.count, countOf(loss, taken))};
    };
    return {whole[0].count, rest(whole[1], boxes), rest(whole[2], keys)};
}

} // namespace EscortRules
