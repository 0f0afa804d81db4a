#include "engine/main_thread.h"

#include "engine/log.h"

#include <algorithm>
#include <mutex>
#include <vector>

static std::mutex guard;

static std::vector<std::function<void()>>& posted() {
    static auto& all = *new std::vector<std::function<void()>>; // a worker may post while the program ends
    return all;
}

void postToMain(std::function<void()> work) {
    const std::scoped_lock lock(guard);
    posted().push_back(std::move(work));
}

void runPostedWork() {
    std::vector<std::function<void()>> due;
    {
        const std::scoped_lock lock(guard);
        due.swap(posted());
    }
    for (const auto& work : due) contained(work);
}

static std::vector<const Awaited*>& awaited() {
    static auto& all = *new std::vector<const Awaited*>;
    return all;
}

bool Awaited::heldBack = false;

Awaited::Awaited(std::function<bool()> pending) : pending(std::move(pending)) { awaited().push_back(this); }

Awaited::~Awaited() { std::erase(awaited(), this); }

bool Awaited::any() {
    return std::ranges::any_of(awaited(), [](const Awaited* one) { return !one->pending || one->pending(); });
}
