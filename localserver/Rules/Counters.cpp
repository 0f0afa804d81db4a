// The counters that repeat a word of the login, and the first bonus. The game takes each of these over, so
// they must tell the same.
#include "Rules/CommerceRules.h"
#include "Rules/GiftRules.h"
#include "localserver/Rules/Claims.h"

namespace Server {

namespace {

Counter secondRecharge(World&, Role& role) {
    const login_extension_t& kept = role.progress.extension;
    return {.value = kept.second_recharge_state, .value_b = kept.second_recharge_value};
}

Counter triplesUsed(World&, Role& role) {
    return {.value = role.progress.recharge_flags & CommerceRules::tripleBits};
}

Counter energyPurchases(World&, Role& role) {
    const u32 purchases = role.progress.extension.energy_purchases;
    return {.value = purchases, .value_b = purchases};
}

Counter titlePrize(World&, Role& role) { return {.value = role.progress.extension.title_prize_state}; }

Counter chaosPrize(World&, Role& role) { return {.value = role.progress.extension.chaos_prize_state}; }

Counter threeWords(const std::array<u32, 3>& words) { return {0, words[0], words[1], words[2]}; }

Counter tutorialWords(World&, Role& role) { return threeWords(role.progress.extension.tutorial_words); }

Counter tutorialBytes(World&, Role& role) {
    return threeWords(decoded<std::array<u32, 3>>(role.progress.extension.tutorial_bytes));
}

// The opening story claims the welcome, which a role has had since it was created.
Claim claimWelcome(World&, Role&, u32) { return {}; }

const Rules countersRules = {
    counter(DailyEvent::secondRecharge, secondRecharge),
    counter(DailyEvent::tripleRecharge, triplesUsed),
    counter(DailyEvent::energyPurchases, energyPurchases),
    counter(DailyEvent::titlePrize, titlePrize),
    counter(DailyEvent::chaosPrize, chaosPrize),
    counter(DailyEvent::tutorialStep, tutorialWords),
    counter(DailyEvent::tutorialStepEx, tutorialBytes),
    claim(PlatformBonusType::welcome, GiftRules::welcomeId, GiftRules::welcomeId, claimWelcome),
};

} // namespace

} // namespace Server
