/*
 * Creates the hooks on first use and never destroys them.
 */
#include "platform/PlatformHooks.h"

PlatformHooks& platformHooks() {
    static auto& hooks = *new PlatformHooks;
    return hooks;
}
