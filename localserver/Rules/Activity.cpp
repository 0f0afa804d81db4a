// The daily counters. The game tells their replies apart by the counter that they name.
#include "Network/Messages/Activity.h"
#include "localserver/Rules.h"

namespace Server {

namespace {

enum Counter : u32 { productsBought = 1122, energyPurchases = 1136 };

cli_user_get_daily_event_out getCounter(World&, Role& role, const cli_user_get_daily_event_in& request) {
    cli_user_get_daily_event_out reply = {.event_id = request.event_id};
    if (request.event_id == productsBought) reply.value = role.progress.recharge_flags >> 24;
    if (request.event_id == energyPurchases)
        reply.value = reply.value_b = role.progress.extension.energy_purchases;
    if (request.event_id == DailyEvent::tutorialStep) {
        const auto& words = role.progress.extension.tutorial_words;
        return {request.event_id, words[0], words[1], words[2]};
    }
    if (request.event_id == DailyEvent::tutorialStepEx)
        reply.value = role.progress.extension.tutorial_bytes[0]; // the only byte that holds steps
    return reply;
}

const Rules rules = {
    rule(Cmd::getDailyEvent, getCounter),
    rule(Cmd::getEventCount, getCounter),
};

} // namespace

} // namespace Server
