// Wearing equipment and working on it. What the smith takes and changes is entered here, before his panels
// hear of it: on the piece that the request named, whatever is selected by then.
#include "Network/Messages/Forging.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "Network/Wearing.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "UserData.h"

// Requests

int OnlineManager::equipmentWashToOnline(u32 mode, u32 key, u32 itemId) {
    // The mode and the key are kept along with the request: the handler must know which piece was
    // washed and whether this was a wash or the word to keep one.
    const cli_user_train_equipment_in request = {.mode = mode, .key = key, .item_id = itemId};
    return sendDataToOnline(Cmd::washEquipment, request, request);
}

int OnlineManager::equipmentChangeToOnline(u32 roleId, u32 key, u32 itemId, u32 mode) {
    return sendDataToOnline(Cmd::changeEquipment,
                            {.mode = mode, .role_id = roleId, .key = key, .item_id = itemId});
}

int OnlineManager::equipmentStrengthenToOnline(u32 key, u32 itemId, bool oneKey) {
    // Only the key is kept, as it is enough to find the piece again when the reply comes.
    return sendDataToOnline(
        Cmd::strengthenEquipment, {.one_key = oneKey, .key = key, .item_id = itemId}, key);
}

int OnlineManager::equipmentUpgradeToOnline(u32 key, u32 itemId, u32 goldCost) {
    return sendDataToOnline(
        Cmd::upgradeEquipment, {.gold_cost = goldCost, .key = key, .item_id = itemId}, key);
}

int OnlineManager::equipmentWearToOnline(u32 itemId) {
    return sendDataToOnline(Cmd::wearEquipment, {.item_id = itemId});
}

int OnlineManager::userPunchEquipment(u32 key, u32 itemId, u32 slot) {
    const cli_user_punch_equipment_in request = {.key = key, .item_id = itemId, .slot = slot};
    return sendDataToOnline(Cmd::punchEquipment, request, request);
}

int OnlineManager::userInlayGem(u32 mode, u32 key, u32 itemId, u32 slot, u32 gemId) {
    return sendDataToOnline(Cmd::inlayGem,
                            {.mode = mode, .key = key, .item_id = itemId, .slot = slot, .gem_id = gemId});
}

int OnlineManager::userComposeGem(u32 gemId) { return sendDataToOnline(Cmd::composeGem, {.gem_id = gemId}); }

int OnlineManager::userComposeGemAll(u32 gemId) {
    return sendDataToOnline(Cmd::composeAllGems, {.gem_id = gemId});
}

int OnlineManager::userExtractBook(u32 mode, u32 patternId, u32 count) {
    return sendDataToOnline(Cmd::extractBook, {.mode = mode, .pattern_id = patternId, .count = count});
}

int OnlineManager::userConvertEquipment(u32 key, u32 itemId) {
    return sendDataToOnline(Cmd::convertEquipment, {.key = key, .item_id = itemId}, key);
}

// Replies

static void equipmentWashToOnlineCbk(const cli_user_train_equipment_out& reply,
                                     const cli_user_train_equipment_in& request) {
    UserData& user = *UserData::sharedInstance();
    auto* const piece = user.findWornPiece(request.key);
    // A wash has two steps. The first leaves the piece as it is and holds the result in washed;
    // the second, with the mode keep, puts the attributes on the worn piece and clears what was
    // held.
    if (piece && request.mode == WashMode::keep) {
        piece->attach_attrs = reply.piece.attach_attrs;
        user.washed = {};
    } else {
        user.washed = reply.piece;
    }
    OnlineManager::sharedManager()->getUserAttrToOnline(); // the reply does not say what it has cost
    networkHooks().equipmentWashToOnlineSucc(reply.piece);
}

static void buyAndWear(RoleData& role, const package_equipment_t& piece) {
    // The price is read from the item's own record, as this handler gets none from the server. An
    // item without a record costs nothing here but is still worn.
    if (const item* record = GameData::getItem(piece.item_id)) applyCost(ItemId::silver, record->price_buy);
    post("BUY_NPC_ITEM_NOTE");
    role.addEquipItem(piece);
}

static void equipmentChangeToOnlineCbk(const cli_user_change_equipment_out& reply) {
    RoleData* const role = UserData::sharedInstance()->getRoleByID(reply.role_id);
    // For an unknown role nothing is changed, and the held wash keeps its key.
    if (!role) return;

    // A wash that waits for his word goes with its piece.
    u32& washed = UserData::sharedInstance()->washed.key;
    // With acted key 9, new key 4 and displaced bag key 12, a wash held for 4 moves to 12 and one
    // held for 9 moves to 4. It must be one or the other: when two pieces swap keys, a second test
    // would turn the first change back. A key of 0 means that no wash is held, and the second test
    // leaves it alone.
    if (washed == reply.new_key) washed = reply.displaced_bag_key;
    else if (washed != 0 && washed == reply.acted_key) washed = reply.new_key;

    const Wearing::KeyChange moved = {reply.acted_key, reply.new_key};
    switch (reply.mode) {
    case Wearing::off:
        Wearing::takeOff<package_equipment_t>(*role, moved);
        break;
    case Wearing::on:
        // Putting on needs two pairs of keys: the old and new key of the piece itself, and the
        // worn and bag key of the piece that makes room for it.
        Wearing::putOn<package_equipment_t>(
            *role, moved, {reply.displaced_worn_key, reply.displaced_bag_key});
        break;
    case Wearing::buyAndOn:
        // Without a piece in the reply there is nothing to pay for or wear, so it ends before the
        // note about changed attributes.
        if (reply.pieces.empty()) return;
        buyAndWear(*role, reply.pieces.front());
        break;
    }
    post("ATTRBITECHANGE_NOTE");
}

static void equipmentStrengthenToOnlineCbk(const cli_user_strengthen_equipment_out& reply, u32 key) {
    // The levels come as a gain and not as a new total, so this must run once for each reply.
    UserData::sharedInstance()->strengthenEquipment(key, reply.silver_cost, reply.levels_gained);
    OnlineManager::sharedManager()->userGetPackageToOnline();
    post("EQUIPMENT_STRENGTHEN_SUCC_NOTE", reply);
}

static void equipmentUpgradeToOnlineCbk(const cli_user_upgrade_equipment_out& reply, u32 key) {
    // The piece is found by its old key, kept from the request, because the upgrade gives it a new
    // key and a new item id.
    UserData::sharedInstance()->upgradeEquipment(
        key, reply.new_key, reply.new_item_id, reply.strengthen_level);
    applyCost(ItemId::gold, reply.gold_cost);
    networkHooks().equipmentUpgradeToOnlineSucc(reply);
}

static void equipmentWearToOnlineCbk(const cli_user_train_equipment_out& reply) {
    // This reply has the same form as that of a wash. The piece goes to the hero himself, as the
    // request names no role.
    UserData::sharedInstance()->hero->addEquipItem(reply.piece);
    post("WEAR_EQUIPMENT_NOTE");
}

static void userPunchEquipmentCbk(const no_body&, const cli_user_punch_equipment_in& request) {
    auto* const piece = UserData::sharedInstance()->findWornPiece(request.key);
    // The slot is tested against the size first, since it indexes the sockets next. Only a locked
    // socket is opened, so a socket that already holds a gem does not lose it when the reply comes
    // twice.
    if (piece && request.slot < piece->gem_slots.size() &&
        GemSocket::isLocked(piece->gem_slots[request.slot]))
        piece->gem_slots[request.slot] = GemSocket::emptied;
    post("PUNCH_EQUIPMENT_NOTE");
}

// The reply repeats the request, so the mode, the slot and the gem are taken from it and nothing
// is kept while waiting.
static void userInlayGemCbk(const cli_user_inlay_gem_in& reply) {
    if (auto* const piece = UserData::sharedInstance()->findWornPiece(reply.key)) {
        auto& sockets = piece->gem_slots;
        // Taking all out ignores the slot and empties just the sockets that hold a gem; the others
        // keep their state.
        if (reply.mode == InlayMode::takeAllOut)
            std::ranges::replace_if(sockets, GemSocket::holdsGem, GemSocket::emptied);
        else if (reply.slot < sockets.size())
            sockets[reply.slot] = reply.mode == InlayMode::inlay ? reply.gem_id : GemSocket::emptied;
    }
    OnlineManager::sharedManager()->userGetPackageToOnline();
    post("ATTRBITECHANGE_NOTE");
    post("INLAY_GEM_SUCC_NOTE", reply);
}

static void userConvertEquipmentCbk(const cli_user_convert_equipment_out& reply, u32 key) {
    UserData& user = *UserData::sharedInstance();
    applyCost(ItemId::silver, reply.silver_cost);
    // The piece stays in its place and takes a new key and item id; its other fields are kept as
    // they were. If it is no longer worn, the silver is still taken and the new bag asked for.
    if (auto* const piece = user.findWornPiece(key)) {
        piece->key = reply.new_key;
        piece->item_id = reply.new_item_id;
    }
    OnlineManager::sharedManager()->userGetPackageToOnline();
    user.announceForging();
    post("CONVERT_EQUIPMENT_NOTE", reply);
}

// For what changes nothing but the bag.
template <class In, class Out>
static ReplyRoute postedWithNewBag(Command<In, Out> command, const char* name) {
    // The route keeps the pointer to the name, not a copy of the text, so the name must live as
    // long as the route. The string literals in the table do. The second argument, what was kept
    // with the request, is not used.
    return decodedFor<Out>(command, unchecked, [name](const Out& reply, const std::any&) {
        OnlineManager::sharedManager()->userGetPackageToOnline();
        post(name, reply);
    });
}

// The three replies that touch only the bag share one route. The others need handlers, because
// they change worn pieces, the held wash or what the player owns.
static const Replies forgingReplies = {
    handled(Cmd::washEquipment, equipmentWashToOnlineCbk, checked),
    handled(Cmd::changeEquipment, equipmentChangeToOnlineCbk),
    handled(Cmd::strengthenEquipment, equipmentStrengthenToOnlineCbk, checked),
    handled(Cmd::upgradeEquipment, equipmentUpgradeToOnlineCbk, checked),
    handled(Cmd::wearEquipment, equipmentWearToOnlineCbk),
    handled(Cmd::punchEquipment, userPunchEquipmentCbk),
    handled(Cmd::inlayGem, userInlayGemCbk),
    postedWithNewBag(Cmd::composeGem, "COMPOSE_GEM_SUCC_NOTE"),
    postedWithNewBag(Cmd::composeAllGems, "COMPOSE_GEM_ALL_SUCC_NOTE"),
    postedWithNewBag(Cmd::extractBook, "EXTRACT_BOOK_NODE"),
    handled(Cmd::convertEquipment, userConvertEquipmentCbk, checked),
};
