/*
 * Makes the one PanelHooks at the first call, and never deletes it.
 */
#include "Controlls/PanelHooks.h"

PanelHooks& panelHooks() {
    static auto* const hooks = new PanelHooks;
    return *hooks;
}
