#include "engine/action.h"

#include "engine/actions.h"

#include <algorithm>

namespace {

constexpr double tolerance = 1e-6;

// During a frame `running` stands still: new actions wait in `started`, ended ones stay until the next.
struct Lists {
    std::vector<Ref<Action>> running, started;
};

Lists& lists() {
    static auto& all = *new Lists;
    return all;
}

} // namespace

void Action::beginFrame() {
    auto& [running, started] = lists();
    std::ranges::move(started, std::back_inserter(running));
    started.clear();
    std::erase_if(running, [](const Action* action) { return !action->isRunning(); });
}

void Action::runAll(double seconds) {
    for (Action* action : lists().running) {
        Node* const node = action->target;
        if (!node || !node->isOnStage() || node->paused) continue;
        bool ended = true; // also by an exception
        contained([&] { ended = action->advanceTo(action->elapsed += seconds); });
        if (ended) action->cancel();
    }
}

// Itself while nobody else has it, or a copy: two users must not share one state.
Action* Action::unused() {
    Action* const action = holderCount() == 0 ? this : copy();
    // Lengths are often computed. A negative one would cut its sequence short, and 0 / 0 would never end.
    if (!(action->duration > 0)) action->duration = 0;
    return action;
}

Action* Action::runOn(Node* node) {
    Action* const action = unused();
    if (action != this) action->original = this;
    action->elapsed = 0;
    lists().started.emplace_back(action);
    node->actions.push_back(action);
    action->begin(node);
    return action;
}

void Action::begin(Node* node) {
    target = node;
    start();
}

bool Action::advanceTo(double seconds) {
    const bool ends = seconds + tolerance >= duration;
    seek(ends ? duration : seconds);
    return ends;
}

void Action::seek(double seconds) { update(duration > 0 ? seconds / duration : 1); }

void Action::end() {
    if (!target) return;
    contained([this] { stop(); });
    target = nullptr;
}

void Action::cancel() {
    if (target) std::erase(target->actions, this);
    end();
}

ActionPart::ActionPart(Action* action) : action(action ? action->unused() : Act::delay(0)) {}

bool ActionPart::advanceTo(Node* target, double seconds) {
    if (!action->isRunning()) action->begin(target);
    const bool ends = action->advanceTo(seconds);
    if (ends) action->end();
    return ends;
}

void ActionPart::overshoot(Node* target, double seconds) {
    if (!action->isRunning()) action->begin(target);
    action->seek(seconds);
}
