// Star stones and the astrologers. The star bag is kept by its panels.
#include "Network/Messages/StarStone.h"
#include "Network/Replies.h"
#include "UserDataEx.h"
#include "Utility/ActiveDegree.h"

// Requests

int OnlineManager::userGetStarList() { return sendDataToOnline(Cmd::getStars); }

int OnlineManager::userAstrology(u32 drawMode, u32 astrologer) {
    return sendDataToOnline(Cmd::astrology, {.draw_mode = drawMode, .astrologer = astrologer});
}

int OnlineManager::userTransformStar(u32 starKey) {
    return sendDataToOnline(Cmd::transformStar, {.star_key = starKey});
}

int OnlineManager::userAutoTransformStar(u32 quality) {
    return sendDataToOnline(Cmd::autoTransformStars, {.quality = quality});
}

int OnlineManager::userEquipStar(u32 operation, u32 starKey, u32 slot) {
    return sendDataToOnline(Cmd::equipStar, {.operation = operation, .star_key = starKey, .slot = slot});
}

int OnlineManager::userUpgradeStar(u32 starKey) {
    return sendDataToOnline(Cmd::upgradeStar, {.star_key = starKey});
}

int OnlineManager::userCallAstrologer() { return sendDataToOnline(Cmd::callAstrologer); }

// Replies

static void userAstrologyCbk(const cli_user_astrology_out& reply) {
    UserDataEx::shareInstance()->setActiveDgreeValue(ActiveDegree::astrology, int(reply.stones.size()));
    post("ASTROLOGY_NOTE", reply);
}

static const Replies replies = {
    posted(Cmd::getStars, "GET_STAR_LIST_NOTE", checked),
    handled(Cmd::astrology, userAstrologyCbk, checked),
    posted(Cmd::transformStar, "TRANSFORM_STAR_NOTE", checked),
    posted(Cmd::autoTransformStars, "AUTO_TRANSFORM_STAR_NOTE", checked),
    posted(Cmd::equipStar, "EQUIP_STAR_NOTE", checked),
    posted(Cmd::upgradeStar, "UPGRADE_STAR_NOTE", checked),
    posted(Cmd::callAstrologer, "CALL_ASTROLOGER_NOTE", checked),
};
