// The elite bosses of all chapters in one list, which grows as the player gets on. They can be fought only so
// often a day, and more often at a higher VIP level.
#include "Community/Control/PriceCheck.h"
#include "Community/Mission/MissionListPanel.h"
#include "Controlls/QzMessageBox.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/VipConf.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString, LocalLanguage::getLocalString;

namespace {

// Asks the server for the missions, turns the reply into tiles and then picks the one shown at the
// bottom. The shared UserData supplies the progress and the fights left; the base class calls the
// overrides for what differs from other mission lists.
class CCBEliteBossLayer : public LayoutPanel<CCBEliteBossLayer, MissionListPanel> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/CCBEliteBossLayer.ccbi";

private:
    CCB_NODES(Label, lblFightsLeft, vipLevelT, vipCountT)
    CCB_OBSERVE("GET_BOSS_MISSION_NOTE", getMissionComplete)
    CCB_RENEW(showNextVip())

    void showNextVip() {
        // At the highest level there is no next one, so the player's own level and its number of
        // fights are shown.
        const int nextVip = std::min<int>(user.getVipLevel() + 1, VipConf::maxLevel);
        vipLevelT->text = formatText("%d", nextVip);
        vipCountT->text = formatText("%d", GameData::getVipFunction(nextVip, vipEliteFights));
    }

    kBattleType battleType() const override { return BattleType::elite; }
    void askForMissions() override { OnlineManager::sharedManager()->userGetBossMissionInfo(1); }

    // Also for each step of a raid, whose manager asks for it.
    void getMissionComplete(const cli_user_get_mission_out* list) {
        if (!list) return;
        records = list->missions;
        lblFightsLeft->text = formatLocalString("str_today_left_cnt", user.ex->eliteLeft);

        const std::vector<MissionPages::Tile> tiles = createMissions();
        Pages->show(tiles);
        // createMissions() puts in at least the first boss, so this happens only when the game
        // data lists none. The calls to front() below rely on it.
        if (tiles.empty()) return;

        constexpr int eliteLesson = 54;
        TutorialManager& tutorial = *TutorialManager::getInstance();
        // The lesson overrides the usual choice: it moves on to sub-step 3, takes the first boss
        // and leaves before the general hint, which is thus not used up.
        if (tutorial.isCurTutorial(eliteLesson, 2, false)) {
            tutorial.setCurSubStepAndSave(3);
            setBottomInfo(tiles.front().missionId);
            return pointAt(startBtn, "str_click_here", tipRight);
        }

        // A new list, as after each step of a raid, must not move the player off his selection
        // while that is still there and open.
        const MissionButton* const wanted = Pages->getTile(selected);
        if (wanted && wanted->isUnlocked()) {
            setBottomInfo(selected);
        } else { // the one to beat first
            // Searched from the end: with open, open, closed it finds the second. If none is open,
            // the first is shown although closed.
            const auto lastOpen =
                std::ranges::find(tiles.rbegin(), tiles.rend(), true, &MissionPages::Tile::open);
            setBottomInfo(lastOpen == tiles.rend() ? tiles.front().missionId : lastOpen->missionId);
        }
        // Without a fight left today, the hand waits for the next.
        if (user.ex->eliteLeft > 0 && std::exchange(hinted, false))
            pointAt(startBtn, "str_click_here", tipRight);
    }

    // Those that are beaten; the next, once its normal twin is won; and then a glimpse of the one after it.
    std::vector<MissionPages::Tile> createMissions() const {
        // Elite ids are the normal ones plus an offset, so adding it to the last normal win gives
        // the highest elite id that win can open.
        const u32 beaten = user.ex->getMaxEliteMission(),
                  reach = user.ex->getMaxMission() + eliteMissionOffset;
        std::vector<MissionPages::Tile> tiles;
        bool nextIsOpen = false;

        for (const u32 id : GameData::getBossMissionIDVec()) {
            // Relies on ascending ids. With bosses 1 to 4, 1 beaten and a reach of 3, boss 1 is
            // open as beaten and 2 as the next; 3 is within reach but closed, since 2 is still
            // unbeaten, and ends the list as the glimpse.
            const bool open = id <= beaten || (!nextIsOpen && id <= reach);
            // A closed boss gets in only behind an open unbeaten one, or as the very first, so
            // that the list is not empty for a beginner.
            if (open || nextIsOpen || tiles.empty()) tiles.push_back({id, open, int(recordOf(id).stars)});
            if (!open) break;
            nextIsOpen = id > beaten;
        }
        return tiles;
    }

    std::string whyClosed(const MissionConf_t&) const override { return getLocalString("mission_tip3"); }

    bool isOldEnoughToRaid() override {
        constexpr int raidLevel = 20;
        // The cast keeps the subtraction signed: level 17 lacks 3, and level 25 gives -5 and
        // passes.
        const int lacking = raidLevel - int(user.hero->getLV());
        if (lacking <= 0) return true;

        const std::string message = formatLocalString("str_lv_not_fit_to_raid", lacking);
        QzMessageBox::create(QzMessageBox::okOnly, "", message)->showMessageBox();
        return false;
    }

    bool hasFightsLeft() override {
        // The offer itself adds no fight; it only leads to the VIP page. The count is then read
        // again for the answer.
        if (user.ex->eliteLeft <= 0) offerMoreFights();
        return user.ex->eliteLeft > 0;
    }

    void offerMoreFights() {
        // A higher VIP level is all there is to offer, so at the top the box has no way on.
        if (user.getVipLevel() >= VipConf::maxLevel) {
            QzMessageBox::create(QzMessageBox::okOnly, "", getLocalString("str_eliteboss_no_left_cnt"))
                ->showMessageBox();
            return;
        }
        QzMessageBox* const box = QzMessageBox::create(QzMessageBox::okAndCancel,
                                                       "",
                                                       getLocalString("str_eliteboss_vip_add_cnt"),
                                                       {this, &CCBEliteBossLayer::onGotoVip});
        box->setOKBtnText(getLocalString("str_up_vip"));
        box->showMessageBox();
    }

    void onGotoVip() { showVipPrivileges(ShowSubLayerType::fresh); }

    UserData& user = *UserData::sharedInstance();
};

} // namespace

// The route for eliteBosses finds the panel by this name as a string, so renaming the class means
// changing the table too.
CCB_PANEL(CCBEliteBossLayer)
