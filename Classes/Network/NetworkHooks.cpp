/*
 * Holds the one set of hooks, built on first use and kept.
 */
#include "Network/NetworkHooks.h"

NetworkHooks& networkHooks() {
    static auto* const hooks = new NetworkHooks;
    return *hooks;
}
