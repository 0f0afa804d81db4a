#include "localserver/State.h"

#include "engine/log.h"

namespace Server {

static std::map<std::string, const StateKind*>& allStateKinds() {
    static auto& kinds = *new std::map<std::string, const StateKind*>;
    return kinds;
}

StateKind::StateKind(std::string name) : name(std::move(name)) {
    const bool isFirst = allStateKinds().emplace(this->name, this).second;
    SOFT_ASSERT(isFirst, "two states have one name");
}

const StateKind* StateKind::named(const std::string& name) {
    const auto found = allStateKinds().find(name);
    return found == allStateKinds().end() ? nullptr : found->second;
}

} // namespace Server
