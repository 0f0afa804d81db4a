/*
 * Shows how many stars a map has earned and lets the player claim the rewards for them. Choosing a
 * tab sets the difficulty in shown and renews the popup, which draws the prizes and asks the
 * server for a tally it does not have yet. The answer and a completed claim both lead back to
 * showStars, which reads everything afresh from the user data.
 */
#include "Community/Map/CCBCollectStarLayer.h"

#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Bonus.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(CCBCollectStarLayer)

// Null until the server has told it.
static const StarInfo* tallyOf(StarMap map) {
    const UserDataEx& ex = *UserDataEx::shareInstance();
    const auto& tallies = map.hard ? ex.hardStars : ex.normalStars;
    const auto found = tallies.find(map.mapId);
    return found == tallies.end() ? nullptr : &found->second;
}

static u32 claimedMaskOf(StarMap map) {
    const UserDataEx& ex = *UserDataEx::shareInstance();
    return map.hard ? ex.hardStarClaimed : ex.normalStarClaimed;
}

void CCBCollectStarLayer::loadLayer() {
    touch(-50, -51);
    // The stored map may lie outside the valid range, for instance at 0.
    shown.mapId = std::clamp<int>(UserData::sharedInstance()->chapter.mapId, 1, StarMap::mapCount);
    selectTab(normalTab);
}

void CCBCollectStarLayer::selectTab(int tab) {
    shown.hard = tab == hardTab;
    // The button of the tab on show is disabled, the other one enabled.
    btn_Normal->enabled = shown.hard;
    btn_Hard->enabled = !shown.hard;
    renew();
}

void CCBCollectStarLayer::refreshInfo() {
    for (int reward = 1; reward <= StarMap::rewardCount; ++reward) {
        const u32 recipe = shown.recipeOf(reward);
        if (!GameData::getSwapItem(recipe)) logLine("Map %u has no star reward %d", shown.mapId, reward);
        Prizes[reward]->showRecipe(recipe);
    }
    // Drawn before the request, so that the popup is filled while the answer is under way.
    showStars();
    if (tallyOf(shown)) return;

    OnlineManager& online = *OnlineManager::sharedManager();
    if (shown.hard) online.userGetHardMissionToOnline(shown.mapId, 0);
    else online.userGetMissionToOnline(shown.mapId, 0);
}

void CCBCollectStarLayer::showStars() {
    // An unknown tally counts as no stars out of the map's full number.
    const StarInfo stars = tallyOf(shown) ? *tallyOf(shown) : StarInfo{.total = shown.totalStars()};
    labStars->text = formatText("%d/%d", stars.got, stars.total);
    // The 1 prevents a division by zero.
    StarBar->percentage = 100 * float(stars.got) / float(std::max(stars.total, 1u));

    for (int reward = 1; reward <= StarMap::rewardCount; ++reward) {
        const u32 needed = starThresholds(stars.total)[reward - 1];
        Threshold[reward]->text = formatText("%d", needed);

        if (shown.isClaimed(claimedMaskOf(shown), reward)) btnGift[reward]->setState(ClaimState::claimed);
        else if (needed > 0 && stars.got >= needed) btnGift[reward]->setState(ClaimState::claimable);
        else
            btnGift[reward]->setState(ClaimState::notYet,
                                      LocalLanguage::formatLocalString("stars_needed", needed));
    }
}

void CCBCollectStarLayer::getGift(int reward) {
    claiming.send(PlatformBonusType::missionStars,
                  shown.claimId(reward),
                  {this, &CCBCollectStarLayer::getStarsPrizeComplete});
}

void CCBCollectStarLayer::getStarsPrizeComplete(const PendingClaim::Reply& reply) {
    QzTopLayer::getInstance()->ShowRewards(reply.items);
    showStars();
}
