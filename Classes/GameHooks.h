// What the game data asks of the rooms above it. The launch code fills these in; until then, and in tests,
// they do nothing.
#pragma once

#include "engine/geometry.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

class Node;

struct GameHooks {
    // The screens.
    std::function<void(const std::string& text)> showTip = [](const std::string&) {};
    std::function<void()> checkShowTaskTips = [] {}; // the town's task guide, with true
    std::function<bool()> isBattleShowing = [] { return false; };
    std::function<Node*()> topOverlay = []() -> Node* { return nullptr; };
    std::function<Node*()> townHero = []() -> Node* { return nullptr; }; // the player's own figure
    std::function<void()> showBindAccount = [] {
    }; // CCBPlayWithTry: priority -20, z 129, centred on the overlay

    // A ColorLabelTTF of size 24 whose pieces "$" separates, yellow where the colours run out.
    std::function<Node*(const std::string& text, const std::vector<Color>& colors, Size box)>
        createChatLabel =
            [](const std::string&, const std::vector<Color>&, Size) -> Node* { return nullptr; };

    // The judge of the opening-server event.
    std::function<void(int strengthenLevel)> equipmentLvChange = [](int) {};
    std::function<void()> partnerExpChange = [] {};

    // Requests to the game server.
    std::function<void()> requestBag = [] {};
    std::function<void()> requestTaskList = [] {};
    std::function<bool()> requestEnergyRecovery = [] { return false; }; // whether it was sent
    std::function<void(bool hidden)> requestHidePlayer = [](bool) {};
    std::function<void(std::uint32_t mapId)> requestMissions = [](std::uint32_t) {};     // with chapter id 0
    std::function<void(std::uint32_t mapId)> requestHardMissions = [](std::uint32_t) {}; // likewise
    std::function<void(std::uint32_t userId)> requestVillaInfo = [](std::uint32_t) {};
};

inline GameHooks& gameHooks() {
    static auto* const hooks = new GameHooks;
    return *hooks;
}
