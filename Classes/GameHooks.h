// What the game data asks of the rooms above it. The launch code fills these in; until then, and in tests,
// they do nothing.
#pragma once

#include "Utility/Hook.h"

#include <cstdint>
#include <string>

class Node;

struct GameHooks {
    // The screens.
    Hook<void(const std::string& text)> showTip;
    Hook<void()> checkShowTaskTips; // the town's task guide, with true
    Hook<Node*()> topOverlay;
    Hook<Node*()> townHero; // the player's own figure
    Hook<void()> tellOfDamagedFiles;
    Hook<void()> showBindAccount; // CCBPlayWithTry, on the overlay

    // The judge of the opening-server event.
    Hook<void(int strengthenLevel)> equipmentLvChange;
    Hook<void()> partnerExpChange;
    Hook<void(int nerveLevel)> nerveUpgrade;

    // Requests to the game server.
    Hook<void()> requestBag;
    Hook<void()> requestTaskList;
    Hook<bool()> requestEnergyRecovery; // whether it was sent
    Hook<void(bool hidden)> requestHidePlayer;
    Hook<void(std::uint32_t mapId)> requestMissions;     // with chapter id 0
    Hook<void(std::uint32_t mapId)> requestHardMissions; // likewise
    Hook<void(std::uint32_t userId)> requestVillaInfo;
};

inline GameHooks& gameHooks() {
    static auto* const hooks = new GameHooks;
    return *hooks;
}
