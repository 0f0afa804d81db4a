// The missions that are fought with a friend, and their prizes. Its start button leads to the choice of that
// friend.
#include "Community/Control/RewardSlots.h"
#include "Community/Mission/CCBInviteFriendLayer.h"
#include "Community/Mission/MissionPages.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemLists.h"
#include "UserData.h"
#include "Utility/FormatText.h"

namespace {

// A tap on a tile comes to onTile(), which either selects the mission or only shows its
// description as a tip. select() fills the window from the mission's row and keeps the id in
// selected, from where onStartFight() hands it to the choice of a friend.
class TeamMissionLayer : public LayoutPanel<TeamMissionLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/TeamMissionLayer.ccbi";

private:
    static constexpr u32 firstMission = 80101, sealedMission = 80107; // the last is only shown

    CCB_NODES(Sprite, worldBgSp)
    CCB_NODES(MissionPages, Pages)
    CCB_NODES(Label, curEntry, lblStory)
    CCB_NODES(RewardSlots, PassPrizes, FirstPrizes)
    CCB_SELECTORS(onStartFight, onHeart)
    CCB_OBSERVE("SETUSERATTR_NOTE", showHearts)
    CCB_RENEW(OnlineManager::sharedManager()->getUserAttrToOnline()) // each day brings new hearts

    void loadLayer() override {
        touch(-30, -35);
        coverScreen(worldBgSp);
        showHearts();

        std::vector<MissionPages::Tile> tiles;
        // The range includes both ends: seven tiles, 80101 to 80107, of which the last gets false
        // as its flag.
        for (u32 id = firstMission; id <= sealedMission; ++id) tiles.push_back({id, id != sealedMission});
        Pages->show(tiles);
        Pages->onTap = {this, &TeamMissionLayer::onTile};
        // selected is still 0 here, so the first mission gets past the test in select() and fills
        // the story and both rows of prizes.
        select(firstMission);
    }

    void showHearts() { curEntry->text = formatText("%d", UserData::sharedInstance()->getredHearts()); }

    void onTile(MissionButton* tile) {
        if (tile->isUnlocked()) select(tile->tag);
        else QzTopLayer::getInstance()->ShowTip(GameData::getBattleMission(tile->tag)->desc);
    }

    void select(u32 missionId) {
        const MissionConf_t* const mission = GameData::getBattleMission(missionId);
        // An id without a row, or a tap on the mission that is selected already, leaves the window
        // as it is.
        if (!mission || missionId == selected) return;

        selected = missionId;
        Pages->select(missionId);
        lblStory->text = mission->desc;
        PassPrizes->show(itemsOf(mission->passPrize));
        FirstPrizes->show(itemsOf(mission->firstPrize));
    }

    // Keeps the order and adds nothing together: two drops of the same item stay two entries.
    static std::vector<item_unit_t> itemsOf(const std::vector<itemDrop_t>& prizes) {
        std::vector<item_unit_t> items;
        for (const itemDrop_t& prize : prizes) items.push_back({prize.item_id, u32(prize.count)});
        return items;
    }

    void onStartFight() {
        if (auto* const invitation = addChild(CCBInviteFriendLayer::create(), 100))
            invitation->setMissionId(selected);
    }

    void onHeart() { offerRedHearts(); }

    u32 selected = 0;
};

} // namespace

CCB_PANEL(TeamMissionLayer)
