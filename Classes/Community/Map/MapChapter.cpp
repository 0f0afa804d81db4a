// The chapter map, where the road of the missions begins: one of five lands, with a landmark for each of its
// chapters, its tally of stars, and the player's energy.
#include "Community/Control/NoticeCoat.h"
#include "Community/Map/CCBCollectStarLayer.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Activity.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MapConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/MissionRules.h"
#include "Tutorial/Controls/ControlTipsEx.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/control_button.h"
#include "engine/pictures.h"

namespace {

// Everything on the panel follows from shown.mapId: loadMapWithId draws the land, its landmarks,
// the arrows and the stars for it. shown is the user's own record, so the choice of map and
// chapter is shared with the windows opened from here.
class MapChapter : public LayoutPanel<MapChapter>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "Map/MapChapter.ccbi";

private:
    static constexpr int priority = -30, buttonPriority = -35;
    static constexpr int chapterTag = 300;      // plus the chapter
    // A chapter at 480, 320 stands in the middle of the screen, whatever the screen's size.
    static constexpr Size tableSpace{960, 640}; // in which the table gives the places of chapters

    CCB_NODES(Sprite, Land, MapName)
    CCB_NODES(Node, Chapters)
    CCB_NODES(ControlButton, BtnPrevious, BtnNext, BtnBox)
    CCB_NODES(Label, LblStars)
    CCB_SELECTORS(goPrevious, goNext, onBoxBtn, addEnery, onReturn)
    CCB_OBSERVE("GETMISSIONCOMPLETE_NOTE", refreshStar)
    CCB_OBSERVE("GET_MISSION_STARS_PRIZE", refreshStar)
    CCB_RENEW(loadMapWithId(shown.mapId))

    static bool isMap(int id) { return id >= 1 && id <= int(StarMap::mapCount); }

    void loadLayer() override {
        touch(priority, buttonPriority);
        // A valid map from an earlier visit is kept; otherwise the player's current one is taken.
        if (!isMap(shown.mapId)) shown.mapId = int(user.getCurCommunityID());
        // Has to be known before createMapItems runs, which looks for the lesson's landmark.
        lesson = takeLesson();
    }

    // A lesson begins on the first map. The town's button leads to a reward, if one waits anywhere.
    void onRouted(kUIMenuTag, int stepClosed) override {
        // The wish is cleared in any case, but during a lesson it is not acted on.
        const bool wantsRewards = std::exchange(user.ex->showStarRewards, false) && !stepClosed;
        const auto reward = wantsRewards ? user.ex->hasCanGetMapStarReward() : std::nullopt;

        // The map has to be set before the popup opens, because the popup takes its map from this
        // same record.
        if (stepClosed || reward) shown.mapId = stepClosed ? 1 : int(reward->mapId);
        if (reward) showCollectionStar(reward->hard);
    }

    void loadMapWithId(int id) {
        // An id outside the maps leads to the first one.
        shown.mapId = isMap(id) ? id : 1;
        showLand();
        createMapItems();
        refreshUI();
    }

    void showLand() {
        const std::string own = formatText("Map/map_%d.jpg", shown.mapId);
        Land->setPicture(Pictures::exists(own) ? own : "Map/map.jpg");

        // The size is read after the picture has been set. Width and height are scaled separately
        // to fill the screen, so a picture half as wide as the screen gets scaleX 2, and
        // proportions may change. The lower bound of 1 avoids dividing by zero.
        const Size picture = Land->getContentSize(), screen = getContentSize();
        Land->scaleX = screen.width / std::max(picture.width, 1.f);
        Land->scaleY = screen.height / std::max(picture.height, 1.f);
    }

    void createMapItems() {
        Chapters->removeAllChildren();
        const MapConf_t* const map = GameData::pMapConf->getMaps().find(shown.mapId);
        if (!map) return logLine("There is no map %d", shown.mapId);

        const MissionConf_t* const next = GameData::getNextMainMission(std::max(user.ex->getMaxMission(), 0));
        // The farthest mission the player may enter: the one after his best, or his best itself
        // when none follows.
        const int reach = next ? int(next->ID) : user.ex->getMaxMission();
        for (const auto& [id, chapter] : map->chapters) {
            // A chapter opens with its first mission. With a reach of 5, chapters starting at 1
            // and 5 are open and one starting at 9 is closed. A chapter without missions stays
            // closed.
            const bool open = !chapter.missions.empty() && reach >= chapter.missions.begin()->first;
            Node* const landmark = addLandmark(chapter, open);
            if (map->id == lesson.mapId && id == lesson.chapterId)
                ControlTipsEx::create()->bindSiblingTarget(
                    landmark, LocalLanguage::getLocalString("str_click_here"), {.alignment = tipRight});
        }
    }

    // Moves a lesson on that has led here, and answers where its mission lies; else nowhere.
    static MissionChapter takeLesson() {
        TutorialManager& tutorial = *TutorialManager::getInstance();
        if (!tutorial.isCurTutorial(2, 1, false) && !tutorial.isCurTutorial(9, 1, false)) return {};

        // Saved at once, so the lesson moves on as soon as the map has been opened, before any
        // landmark is pressed.
        tutorial.setCurSubStepAndSave(2);
        int map = 0;
        // The call also fills in map, which the return below needs.
        const int mission = GameData::getMissionIdByTutorialStep(tutorial.getCurStep(), &map);
        return {map, CommonUtility::getChapterIdByMissionId(map, mission)};
    }

    Node* addLandmark(const Chapter_t& chapter, bool open) {
        const Size screen = getContentSize();
        const Point spot{float(chapter.posx) * screen.width / tableSpace.width,
                         float(chapter.posy) * screen.height / tableSpace.height};

        const std::string picture =
            formatText(open ? "Map/icon_%da.png" : "Map/icon_%db.png", chapter.icon_id);
        ControlButton* const landmark = place(Chapters, ControlButton::create("", picture), spot);
        // onSelectChapter gets the chapter back from the tag: chapter 3 carries 303.
        landmark->tag = chapterTag + chapter.id;
        landmark->name = formatText("Chapter%d", chapter.id);
        // A closed landmark does not react to presses itself; touchEnded answers for it.
        landmark->enabled = open;
        landmark->setTouchPriority(buttonPriority);
        landmark->setHandler({this, &MapChapter::onSelectChapter});

        const Point below = spot - Point{0, 84};
        place(Chapters, Sprite::create(open ? "Map/chapter_open.png" : "Map/chapter_closed.png"), below);
        Label* const title =
            addLabel(Chapters, formatText("%d  %s", chapter.id, chapter.chapter_name), 22, below);
        title->outline = {2, {38, 21, 38, 255}};
        return landmark;
    }

    void refreshUI() {
        const int map = shown.mapId;
        MapName->setPicture(formatText("Map/city_name_%d.png", map));
        // The arrows vanish at the first and the last map.
        BtnPrevious->visible = isMap(map - 1);
        BtnNext->visible = isMap(map + 1);

        // Asked for only while the tally is missing. The answer arrives as GETMISSIONCOMPLETE_NOTE
        // and runs refreshStar again.
        if (!user.ex->normalStars.contains(map))
            OnlineManager::sharedManager()->userGetMissionToOnline(map, 0);
        refreshStar();
    }

    void refreshStar() {
        const StarMap map{u32(shown.mapId)};
        const auto tally = user.ex->normalStars.find(map.mapId);
        // Until the server has answered, an empty tally is shown.
        const StarInfo stars = tally != user.ex->normalStars.end() ? tally->second : StarInfo{};
        LblStars->text = formatText("%d/%d", stars.got, stars.total);

        setNoticeCoat(BtnBox, user.ex->hasStarReward(map));
    }

    void goPrevious() { loadMapWithId(shown.mapId - 1); }
    void goNext() { loadMapWithId(shown.mapId + 1); }

    void onSelectChapter(Node* landmark) {
        // Stored before the missions window opens, so that the choice is already in the user's
        // record by then.
        shown.chapterId = landmark->tag - chapterTag;
        SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::missions, ShowSubLayerType::push);
    }

    // What is not open cannot be pressed, but says why.
    void touchEnded(const Touch& touch) override {
        // Chapters also holds signs and titles; the cast passes over them, and enabled landmarks
        // are left to their own handler.
        for (const Node* node : Chapters->getChildren())
            if (const auto* const landmark = dynamic_cast<const ControlButton*>(node))
                if (!landmark->enabled && landmark->getWorldBox().contains(touch.location))
                    QzTopLayer::getInstance()->ShowTip(LocalLanguage::getLocalString("mission_tip3"));
    }

    void onBoxBtn() { showCollectionStar(false); }

    void showCollectionStar(bool hard) {
        if (CCBCollectStarLayer* const popup = addChild(CCBCollectStarLayer::create(), 100))
            popup->selectTab(hard ? CCBCollectStarLayer::hardTab : CCBCollectStarLayer::normalTab);
    }

    void addEnery() {
        OnlineManager::sharedManager()->getEventCountToOnline(DailyEvent::energyPurchases, true);
    }

    void onReturn() {
        post("HAS_DAILY_NOTE");
        removeFromParent();
    }

    UserData& user = *UserData::sharedInstance();
    // A reference, not a copy: what is changed here outlives the panel.
    MissionChapter& shown = user.chapter;
    MissionChapter lesson; // at which the hand points
};

// The player's energy of his most, in red when none is left. For the map's layout and those of the lists.
class EnergyLabel : public Label {
public:
    static EnergyLabel* create() { return new EnergyLabel; }

private:
    // Refreshed on entering as well, so the label is right from its first appearance and not only
    // after the next change of the user's attributes.
    void onEnter() override {
        Label::onEnter();
        refreshEnery();
    }

    void refreshEnery() {
        const UserData& user = *UserData::sharedInstance();
        text = formatText("%d/%d", user.getEnery(), user.getMaxEnery());
        color = user.getEnery() == 0 ? Colors::lightRed : Colors::white;
    }

    Observer changes{"SETUSERATTR_NOTE", this, &EnergyLabel::refreshEnery};
};

} // namespace

CCB_PANEL(MapChapter)
CCB_KIND(EnergyLabel)
