// The two lists of a chapter's missions, the normal and the hard one, which replace each other by their tabs.
#include "Community/MenuTag.h"
#include "Community/Mission/MissionListPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzTopLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TaskConfig.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

namespace {

constexpr int missionLesson = 2, hardMissionLesson = 9; // steps of the tutorial

// Holds what both lists share; the subclasses add which missions are open, why others are closed
// and which one to select. settleChapter fixes the map and chapter, askForMissions requests the
// player's records for them, and getMissionComplete turns the reply into tiles and a selection.
class ChapterMissionPanel : public LayoutPanel<ChapterMissionPanel, MissionListPanel> {
protected:
    CCB_NODES(ControlButton, normalFightBtn, hardFightBtn)

    virtual bool isOpen(const MissionConf_t& mission, std::size_t index) const = 0;
    virtual int takeLessonsMission() = 0; // that a lesson leads to, or none
    virtual int chooseMission() = 0;      // where nobody has asked for one

    void loadLayer() override {
        (isHard() ? hardFightBtn : normalFightBtn)->selected = true;
        // Comes before the base's loadLayer, so that whatever this sets off finds a valid chapter
        // and the list of its missions.
        settleChapter();
        MissionListPanel::loadLayer();
    }

    UserData& user = *UserData::sharedInstance();
    TutorialManager& tutorial = *TutorialManager::getInstance();
    std::vector<u32> missions; // of the chapter; never empty when one is chosen
    // While it is set, getMissionComplete points the way at any level, not just at the low ones.
    bool isLesson = false;

private:
    CCB_SELECTORS(onNormalFight, onHardFight, onClose)
    CCB_OBSERVE("GETMISSIONCOMPLETE_NOTE", getMissionComplete)

    bool isHard() const { return battleType() == BattleType::hard; }
    MissionType listType() const { return isHard() ? MissionType::hard : MissionType::main; }

    // Whoever opens a list without the map may have named no chapter yet.
    void settleChapter() {
        const MapConf::Maps& maps = GameData::pMapConf->getMaps();
        // A map that does not exist is replaced by the player's current one, and a curMapId of 0
        // becomes 1. As shown refers to the user's own chapter, the correction outlasts this
        // panel.
        if (!maps.find(shown.mapId)) shown.mapId = std::max<int>(user.curMapId, 1);
        const MapConf_t* const map = maps.find(shown.mapId);
        // Chapters are looked up within their map, so one that was valid on another map may be
        // missing here and falls back to the first.
        if (map && !map->chapters.find(shown.chapterId)) shown.chapterId = 1;

        missions = GameData::pMapConf->getMissions(listType(), shown.mapId, shown.chapterId);
        if (const Chapter_t* chapter = map ? map->chapters.find(shown.chapterId) : nullptr)
            lblName->text = chapter->chapter_name;
    }

    void askForMissions() override {
        OnlineManager& online = *OnlineManager::sharedManager();
        if (isHard()) online.userGetHardMissionToOnline(shown.mapId, shown.chapterId);
        else online.userGetMissionToOnline(shown.mapId, shown.chapterId);
    }

    // The town and the map ask for lists too.
    void getMissionComplete(const cli_user_get_mission_out* list) {
        // A reply for another map, chapter or difficulty must not get through, or its records
        // would decide which of these missions are open.
        if (!list || list->map_id != u32(shown.mapId) || list->chapter_id != u32(shown.chapterId) ||
            list->is_hard != isHard())
            return;
        // The records have to be stored before the tiles are made, because isOpen and the stars
        // read them.
        records = list->missions;
        createMissions();
        // chooseMission takes the first or last mission of the chapter, which an empty list does
        // not have.
        if (missions.empty()) return;

        // Asked once for each reply, since the call itself may advance the tutorial. The lesson's
        // mission is selected only if the present selection has no tile here, but the hint is
        // turned on either way.
        if (const int taught = takeLessonsMission(); Pages->getTile(taught)) {
            if (!Pages->getTile(selected)) selected = taught;
            hinted = true;
        }
        // A selection that still has a tile survives a new list; otherwise the subclass chooses.
        setBottomInfo(Pages->getTile(selected) ? selected : chooseMission());

        constexpr u32 lastLedLevel = 6;
        // Without a lesson the pointer appears up to level 6 only: a hinted player of level 7 gets
        // none, but would during a lesson.
        if (hinted && (isLesson || user.hero->getLV() <= lastLedLevel)) pointOn();
    }

    void createMissions() {
        std::vector<MissionPages::Tile> tiles;
        for (const u32 id : missions) {
            // The number of tiles made so far is the index of this mission, so the third one is
            // judged with index 2. A mission without a configuration still gets its tile, as a
            // closed one, which keeps the indexes in step.
            const MissionConf_t* const mission = GameData::getBattleMission(id);
            tiles.push_back({id, mission && isOpen(*mission, tiles.size()), int(recordOf(id).stars)});
        }
        Pages->show(tiles);
    }

    virtual void pointOn() { pointAt(startBtn, "str_click_here", tipLeft); }

    void onNormalFight() {
        if (isHard()) turnTo(MenuTag::missions);
    }

    void onHardFight() {
        if (!isHard() && user.ex->isFuncEnabled(Function::hardMissions, true)) turnTo(MenuTag::hardMissions);
    }

    static void turnTo(kUIMenuTag list) {
        SubLayerManager::getInstance()->showSubLayerByTag(list, ShowSubLayerType::replace);
    }

    void onClose() {
        removeFromParent();
        if (hasTaskToHandIn()) GameManager::sharedInstance()->taskFindRoad(user.ex->getCurTask());
    }

    // One that was done in these missions, for somebody in their town.
    bool hasTaskToHandIn() const {
        constexpr i32 findItems = 3;
        const auto task = user.ex->tasks.find(user.ex->getCurTask());
        // Only a task whose progress equals its goal counts, and having no current task answers
        // false as well.
        if (task == user.ex->tasks.end() || task->second.progress != task->second.goal) return false;

        const TaskConfig_t* const conf = GameData::getTaskConf(task->first);
        // The hundreds of an NPC's id give its map: NPC 1204 belongs to map 12. The task's type
        // must also lie between killMonsters and findItems.
        return conf && conf->finishNPC / 100 == user.findTarget.mapId &&
               conf->finishType >= TaskConfig_t::killMonsters && conf->finishType <= findItems;
    }

    // A reference and not a copy: what settleChapter changes here is changed for everyone who
    // reads user.chapter.
    MissionChapter& shown = user.chapter;
};

// A mission opens with the one before it, and at its level.
class CCBSelectMissionLayerNew : public LayoutPanel<CCBSelectMissionLayerNew, ChapterMissionPanel> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/CCBSelectMissionLayerNew.ccbi";

private:
    kBattleType battleType() const override { return BattleType::ordinary; }

    bool isOpen(const MissionConf_t& mission, std::size_t index) const override {
        // These two rules come before any progress. cmp_less compares the values correctly even if
        // one side is signed and the other is not.
        if (isSpent(mission.ID) || std::cmp_less(user.hero->getLV(), mission.enterLevel)) return false;

        const i32 furthest = user.ex->getMaxMission();
        // No records although the player has won missions elsewhere: then the position says
        // nothing, and only the mission that follows the furthest one is open. If none follows,
        // all are.
        if (records.empty() && furthest != 0 && user.getCurCommunityID() != 1) {
            const MissionConf_t* const next = GameData::getNextMainMission(furthest);
            return !next || next->ID == mission.ID;
        }
        // With 3 records the indexes 0 to 3 are open, which are the three recorded missions and
        // the next. Without any it is the first alone.
        return index <= records.size();
    }

    // Tests in the same order as isOpen, so the player reads the first reason that applies.
    std::string whyClosed(const MissionConf_t& mission) const override {
        if (isSpent(mission.ID)) return LocalLanguage::getLocalString("mission_tip1");
        if (std::cmp_less(user.hero->getLV(), mission.enterLevel))
            return LocalLanguage::formatLocalString("mission_tip2", mission.enterLevel);
        return LocalLanguage::getLocalString("mission_tip3");
    }

    int takeLessonsMission() override {
        const int step = tutorial.getCurStep();
        // The sub step is saved as 4 below, so the lesson leads to its mission once and later
        // lists answer none.
        if ((step != missionLesson && step != hardMissionLesson) || tutorial.getCurSubStep() > 3) return none;

        tutorial.setCurSubStepAndSave(4);
        isLesson = leadsToHardTab = step == hardMissionLesson;
        // The step for hard missions names a hard one, which has no tile in this list. Taking off
        // the offset gives its normal twin, and pointOn then points at the hard tab instead of the
        // start button.
        return GameData::getMissionIdByTutorialStep(step) - (leadsToHardTab ? hardMissionOffset : 0);
    }

    void pointOn() override {
        if (leadsToHardTab) pointAt(hardFightBtn, "str_select_hard", tipRight);
        else pointAt(startBtn, "str_click_here", tipLeft);
    }

    // The one after the last that was won.
    int chooseMission() override {
        if (records.empty()) return missions.front();

        const u32 last = records.back().mission_id;
        // At the end of the chapter it stays on the last mission, unless that is spent; then it
        // takes the id before it, such as 1009 for 1010.
        if (last == missions.back()) return isSpent(last) ? last - 1 : last;

        const MissionConf_t* const next = GameData::getNextMainMission(last);
        // The next mission may belong to another chapter and have no tile here, in which case the
        // last one won stays selected.
        return next && Pages->getTile(next->ID) ? next->ID : last;
    }

    bool leadsToHardTab = false;
};

// A hard mission opens with its normal twin.
class CCBHardMissionLayerNew : public LayoutPanel<CCBHardMissionLayerNew, ChapterMissionPanel> {
public:
    static constexpr auto layoutFile = "SelectMissionResources/CCBHardMissionLayerNew.ccbi";

private:
    kBattleType battleType() const override { return BattleType::hard; }

    // Opening the list ends the step, which will have moved on by the time that the missions come.
    void onRouted(kUIMenuTag, int stepClosed) override { isLesson = stepClosed == hardMissionLesson; }

    bool isOpen(const MissionConf_t& mission, std::size_t) const override {
        // Taking off the offset gives the normal twin's id. If the furthest mission is 1005, the
        // twin of 1005 is open and that of 1006 is closed.
        return std::cmp_greater_equal(user.ex->getMaxMission(), mission.ID - hardMissionOffset);
    }

    std::string whyClosed(const MissionConf_t&) const override {
        return LocalLanguage::getLocalString("mission_tip15");
    }

    // The step stays the current one until the next begins, long after its mission may be won.
    int takeLessonsMission() override {
        const int taught = GameData::getMissionIdByTutorialStep(hardMissionLesson);
        // Can only clear the flag that onRouted set: once the mission has stars, this panel's
        // later lists lead nowhere either.
        isLesson &= recordOf(taught).stars == 0;
        return isLesson ? taught : none;
    }

    int chooseMission() override {
        // Looks for the first mission whose record has the id 0, which stands for no record. With
        // records for the first and third it picks the second, and with all recorded the last.
        const auto unwon = std::ranges::find(missions, 0u, [&](u32 id) { return recordOf(id).mission_id; });
        return unwon == missions.end() ? missions.back() : *unwon;
    }
};

} // namespace

CCB_PANEL(CCBSelectMissionLayerNew)
CCB_PANEL(CCBHardMissionLayerNew)
