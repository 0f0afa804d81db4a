// Wearing equipment and working on it. What forging costs and changes is entered by the smithy's panels.
#include "Network/Messages/Forging.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "Network/Wearing.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "Utility/Reward.h"

// Requests

int OnlineManager::equipmentWashToOnline(u32 mode, u32 key, u32 itemId) {
    return sendDataToOnline(Cmd::washEquipment, {.mode = mode, .key = key, .item_id = itemId});
}

int OnlineManager::equipmentChangeToOnline(u32 roleId, u32 key, u32 itemId, u32 mode) {
    return sendDataToOnline(Cmd::changeEquipment,
                            {.mode = mode, .role_id = roleId, .key = key, .item_id = itemId});
}

int OnlineManager::equipmentStrengthenToOnline(u32 key, u32 itemId, bool confirmed) {
    return sendDataToOnline(Cmd::strengthenEquipment,
                            {.confirmed = confirmed, .key = key, .item_id = itemId});
}

int OnlineManager::equipmentUpgradeToOnline(u32 key, u32 itemId, u32 option) {
    return sendDataToOnline(Cmd::upgradeEquipment, {.option = option, .key = key, .item_id = itemId});
}

int OnlineManager::equipmentWearToOnline(u32 itemId) {
    return sendDataToOnline(Cmd::wearEquipment, {.item_id = itemId});
}

int OnlineManager::userPunchEquipment(u32 key, u32 itemId, u32 slot) {
    return sendDataToOnline(Cmd::punchEquipment, {.key = key, .item_id = itemId, .slot = slot});
}

int OnlineManager::userInlayGem(u32 mode, u32 key, u32 itemId, u32 slot, u32 gemId) {
    return sendDataToOnline(Cmd::inlayGem,
                            {.mode = mode, .key = key, .item_id = itemId, .slot = slot, .gem_id = gemId});
}

int OnlineManager::userComposeGem(u32 gemId) { return sendDataToOnline(Cmd::composeGem, {.gem_id = gemId}); }

int OnlineManager::userComposeGemAll(u32 gemId) {
    return sendDataToOnline(Cmd::composeAllGems, {.gem_id = gemId});
}

int OnlineManager::userExtractBook(u32 mode, u32 bookKind, u32 count) {
    return sendDataToOnline(Cmd::extractBook, {.mode = mode, .book_kind = bookKind, .count = count});
}

int OnlineManager::userConvertEquipment(u32 key, u32 itemId) {
    return sendDataToOnline(Cmd::convertEquipment, {.key = key, .item_id = itemId});
}

// Replies

static void equipmentWashToOnlineCbk(const cli_user_train_equipment_out& reply) {
    networkHooks().equipmentWashToOnlineSucc(reply.piece);
}

static void buyAndWear(RoleData& role, const package_equipment_t& piece) {
    if (const item* record = GameData::getItem(piece.item_id)) applyCost(ItemId::silver, record->price_buy);
    post("BUY_NPC_ITEM_NOTE");
    role.addEquipItem(piece);
}

static void equipmentChangeToOnlineCbk(const cli_user_change_equipment_out& reply) {
    RoleData* const role = UserData::sharedInstance()->getRoleByID(reply.role_id);
    if (!role) return;

    const Wearing::KeyChange moved = {reply.acted_key, reply.new_key};
    switch (reply.mode) {
    case Wearing::off:
        Wearing::takeOff<package_equipment_t>(*role, moved);
        break;
    case Wearing::on:
        Wearing::putOn<package_equipment_t>(
            *role, moved, {reply.displaced_worn_key, reply.displaced_bag_key});
        break;
    case Wearing::buyAndOn:
        if (reply.pieces.empty()) return;
        buyAndWear(*role, reply.pieces.front());
        break;
    }
    post("ATTRBITECHANGE_NOTE");
}

static void equipmentUpgradeToOnlineCbk(const cli_user_upgrade_equipment_out& reply) {
    networkHooks().equipmentUpgradeToOnlineSucc(reply);
}

static void equipmentWearToOnlineCbk(const cli_user_train_equipment_out& reply) {
    UserData::sharedInstance()->hero->addEquipItem(reply.piece);
    post("WEAR_EQUIPMENT_NOTE");
}

static const Replies replies = {
    handled(Cmd::washEquipment, equipmentWashToOnlineCbk, checked),
    handled(Cmd::changeEquipment, equipmentChangeToOnlineCbk),
    posted(Cmd::strengthenEquipment, "EQUIPMENT_STRENGTHEN_SUCC_NOTE", checked),
    handled(Cmd::upgradeEquipment, equipmentUpgradeToOnlineCbk, checked),
    handled(Cmd::wearEquipment, equipmentWearToOnlineCbk),
    signalled(Cmd::punchEquipment, "PUNCH_EQUIPMENT_NOTE"),
    posted(Cmd::inlayGem, "INLAY_GEM_SUCC_NOTE"),
    posted(Cmd::composeGem, "COMPOSE_GEM_SUCC_NOTE"),
    posted(Cmd::composeAllGems, "COMPOSE_GEM_ALL_SUCC_NOTE"),
    posted(Cmd::extractBook, "EXTRACT_BOOK_NODE"),
    posted(Cmd::convertEquipment, "CONVERT_EQUIPMENT_NOTE", checked),
};
