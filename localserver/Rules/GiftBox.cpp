// Gift boxes: what was sent to a player, and waits until he takes it.
#include "Network/Messages/Activity.h"
#include "Network/Messages/Shop.h"
#include "ResourcesManager/ItemConfig.h"
#include "Utility/CommonUtility.h"
#include "engine/clock.h"
#include "localserver/Rules/Common.h"
#include "localserver/State.h"

namespace Server {

namespace {

constexpr u32 countedGroup = 1; // the game counts down no box of group 2

RECORD(GiftBoxes, (u32, last_id), (List<gift_box_t>, waiting))
const RoleState<GiftBoxes> giftBoxesOf("gift_boxes");

cli_user_gift_box_info_out getGiftBoxes(World& world, Role& role, const cli_user_gift_box_info_in&) {
    List<gift_box_t> boxes = giftBoxesOf(role).waiting;
    boxes.resize(std::min(boxes.size(), mostGiftBoxes));
    for (gift_box_t& box : boxes)
        if (const GiftTitle* const gift = findBy(world.words.gifts, &GiftTitle::ID, box.title.view()))
            box.title = gift->title;
    return {countedGroup, std::move(boxes)};
}

// What did not fit into the bag may wait here, so it is taken only when there is room.
cli_user_gift_box_get_out receiveGiftBox(World& world, Role& role, const cli_user_gift_box_get_in& request) {
    List<gift_box_t>& waiting = giftBoxesOf(role).waiting;
    const gift_box_t box =
        required(findBy(waiting, &gift_box_t::box_id, request.box_id), Error::alreadyTaken);
    eraseBy(waiting, &gift_box_t::box_id, box.box_id);
    role.progress.sealed_extra = waiting.size();

    const u32 usedBefore = role.usedCells();
    role.give(box.rewards);
    requireRoom(role, usedBefore);
    pushGoods(world, role, box.rewards);
    return {.box_kind = request.box_kind, .box_id = box.box_id, .rewards = box.rewards};
}

void sendPartingGift(World& world, Role& role) {
    constexpr u32 medicine = 10001, whetstone = 21001;
    sendGiftBox(world, role, "school", {{ItemId::silver, 2000}, {medicine, 3}, {whetstone, 5}});
}

const Rules giftBoxRules = {
    rule(Cmd::getGiftBoxes, getGiftBoxes),
    rule(Cmd::receiveGiftBox, receiveGiftBox),
    at(Occasion::creation, sendPartingGift),
};

} // namespace

void sendGiftBox(
    World& world, Role& role, std::string_view title, List<item_unit_t> rewards, std::optional<u32> earned) {
    GiftBoxes& boxes = giftBoxesOf(role);
    appendAtMost(boxes.waiting,
                 {.box_id = ++boxes.last_id,
                  .time = earned.value_or(world.now()),
                  .title = title,
                  .rewards = std::move(rewards)},
                 mostGiftBoxes);
    role.progress.sealed_extra = boxes.waiting.size();
    world.push(role.user_id, Cmd::systemMessages, {List<sys_noti_info_t>{{SysMsg::giftsWaiting, 1}}});
}

u32 noonOfLastVisit(const Role& role) {
    return u32(CommonUtility::GetTimeStamp(role.progress.last_login_date) + Clock::secondsADay / 2);
}

} // namespace Server
