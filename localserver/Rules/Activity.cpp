// The daily counters, and the first bonus. The game tells their replies apart by what they name.
#include "Network/Messages/Activity.h"
#include "Network/Messages/Bonus.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

// The game takes each of these over, so they must tell the same as the login.
cli_user_get_daily_event_out getCounter(World&, Role& role, const cli_user_get_daily_event_in& request) {
    const login_extension_t& kept = role.progress.extension;
    const u32 id = request.event_id;
    const auto threeWords = [id](const std::array<u32, 3>& words) {
        return cli_user_get_daily_event_out{id, words[0], words[1], words[2]};
    };

    switch (id) {
    case DailyEvent::secondRecharge:
        return {id, kept.second_recharge_state, kept.second_recharge_value};
    case DailyEvent::tripleRecharge:
        return {id, role.progress.recharge_flags >> 24};
    case DailyEvent::energyPurchases:
        return {id, kept.energy_purchases, kept.energy_purchases};
    case DailyEvent::titlePrize:
        return {id, kept.title_prize_state};
    case DailyEvent::chaosPrize:
        return {id, kept.chaos_prize_state};
    case DailyEvent::tutorialStep:
        return threeWords(kept.tutorial_words);
    case DailyEvent::tutorialStepEx:
        return threeWords(decoded<std::array<u32, 3>>(kept.tutorial_bytes));
    default:
        return {id};
    }
}

// The opening story claims the welcome, which a role has had since it was created.
cli_user_get_platform_bonus_out claimBonus(World&, Role&, const cli_user_get_platform_bonus_in& request) {
    constexpr cli_user_get_platform_bonus_in welcome = {.bonus_type = 1103, .bonus_id = 33};
    require(request == welcome, Error::notOpen);
    return {.bonus_type = request.bonus_type, .bonus_id = request.bonus_id};
}

const Rules rules = {
    rule(Cmd::getDailyEvent, getCounter),
    rule(Cmd::getEventCount, getCounter),
    rule(Cmd::claimBonus, claimBonus),
};

} // namespace

} // namespace Server
