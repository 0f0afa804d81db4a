// What the protocol asks of the rooms above it. The launch code fills these in; until then, and in tests,
// they do nothing.
#pragma once

#include "Network/MessageBox.h"
#include "Utility/Hook.h"
#include "Utility/Records.h"
#include "engine/geometry.h"

#include <optional>

class Object;
struct cli_user_battle_over_out;
struct cli_user_upgrade_equipment_out;
struct cli_user_upgrade_nerve_out;
struct escort_info;
struct user_pos_info_t;

struct BattleStatus {
    bool isArena = false;
    bool isOver = false; // its panels are all that is left to tap
    bool sendingResult = false;
    bool resultReceived = false;
    bool disconnected = false;
};

// What the town's notice bar makes of a notice.
struct NoticeText {
    std::string text;
    std::vector<Color> colours; // of its segments
    bool recognised = false;
};

struct NetworkHooks {
    // QzTopLayer
    Hook<void()> showWaiting;
    Hook<void()> removeWaiting;
    Hook<void(const std::string& text)> showTip;
    Hook<void(const List<item_unit_t>& items)> showRewardTip;
    Hook<void(const std::vector<std::string>& lines, Color colour)> showSimpleTip;
    Hook<void(const List<item_unit_t>& items, bool merge)> showAwardLayer;
    Hook<void(int kind)> showUpdate;
    Hook<void(const std::string& text)> goExit;
    Hook<Object*(const MessageBox& box)> showBox; // answers the box that now stands on the overlay
    Hook<bool(MessageBox::Tag tag)> isBoxShown;
    Hook<void(MessageBox::Tag tag)> removeBox;

    // NoticeNode
    Hook<void(const cli_user_chat_out& line)> pushNotice;
    Hook<std::optional<NoticeText>(const cli_user_chat_out& line)> makeNoticeText;

    // GameManager
    Hook<void()> enterLoginLayer; // with true
    Hook<void()> enterCommunity;
    Hook<void(int bossKind)> enterWorldBossCommunity;
    Hook<void()> exitWorldBossCommunity;
    Hook<bool()> isInTown;
    Hook<std::optional<BattleStatus>()> battle; // nothing outside one
    Hook<void(int taskId)> taskFindRoad;
    Hook<bool()> getHaveShowLvupAward;

    // LogicManager
    Hook<void()> connectOnlineSuccess;     // logs in, once a role is chosen
    Hook<void()> disconnectOnlineOnBattle; // every frame while the connection is lost
    Hook<void()> loginToOnlineSucc;
    Hook<void(const package_equipment_t& piece)> equipmentWashToOnlineSucc;
    Hook<void(const cli_user_upgrade_equipment_out& reply)> equipmentUpgradeToOnlineSucc;
    Hook<void(const cli_user_upgrade_nerve_out& reply)> nerveUpgradeToOnlineSucc;
    Hook<void(u32 kind, u32 locked, u32 seconds)> getCDTimeToOnlineSucc;
    Hook<void(u32 kind)> cancelCoolDownToOnlineSucc;
    Hook<void()> userCheatItemSucc;
    Hook<void(const cli_user_battle_over_out& reply)> battleOverToOnlineSucc;
    Hook<void(const item_unit_t& prize, bool extra)> getCardPrizeToOnlineSucc;

    // TutorialManager
    Hook<void(const std::array<u32, 3>& words, const std::array<u8, 12>& bytes)> loadTutorialValues;
    Hook<u32(u32 index)> getServerStepValue;
    Hook<u16()> getCurSubStep;
    Hook<int()> getTutorialStatus;

    // CmtPlayersData
    Hook<void(u32 community)> setPlayersCommunity;
    Hook<void(int action, const user_pos_info_t& player)> setplayer;

    // BodyGuardData
    Hook<void(const List<escort_info>& caravans)> setHorse;
    Hook<void(const List<escort_info>& caravans)> increaseHorse;
    Hook<void(const escort_info& caravan)> addHorse;

    Hook<void(u32 seconds)> resetRecharge; // RechargeManger
};

NetworkHooks& networkHooks();
