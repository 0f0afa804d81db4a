/*
 * Runs the town scene from its loading to the events in it. The constructor gathers the picture
 * sheets and gives createCommunity to a progress layer as its callback. createCommunity builds the
 * map and the notices, and in an ordinary town goes on to loadCommunityView, which subscribes to
 * the notes, builds the controls and starts the tutorial. From then on the observers drive the
 * scene. panelAfterBattle, hasJustFought and skipsWantedEffect carry facts from the start of the
 * scene to the first handler that needs them, which uses them up.
 */
#include "Community/CommunityLayer.h"

#include "AudioResource.h"
#include "Community/CCBCommunityHeroSprite.h"
#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CmtLayer/FightPoiControl.h"
#include "Community/Control/CommonNoticeNode.h"
#include "Community/Control/NoticeNode.h"
#include "Community/FindRoadControl.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Community/TownTutorial.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "LoginLayer/ProgressLayerNew.h"
#include "LoginLayer/QzHttpBridge.h"
#include "Network/Membership.h"
#include "Network/Messages/Bonus.h"
#include "Network/Messages/Friend.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TaskConfig.h"
#include "Rules/WelfareRules.h"
#include "TimerManager.h"
#include "Tutorial/QzTutorialLayer.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "engine/pictures.h"
#include "engine/settings.h"

namespace {
// fightPointsZ orders a child of QzTopLayer, so it is not to be compared with the other three,
// which order the town's own children.
enum TownZOrder { mapZ = -1, noticeZ = 128, fightPointsZ = 250, loadingZ = 1000 };

// May be null. The callers here check for that and go without the map, the extra sheets or the
// music.
const CommunitymapConf_t* currentTown() {
    return GameData::getCmdMapConf(UserData::sharedInstance()->getCurCommunityID());
}

// He may leave and come back before he gains any experience.
bool isFirstWelcome() {
    // The flag is written and flushed before the answer is given, so a later call says false even
    // if the game ends right after this one.
    const std::string key = UserData::sharedInstance()->settingsKey("welcomed");
    if (Settings::getBool(key)) return false;
    Settings::setBool(key, true);
    Settings::flush();
    return true;
}

// What every panel of the town may show without asking.
void loadCommonSheets() {
    Pictures::loadSheet("item/items.plist");
    Pictures::loadSheet("cardicon/cardicon.plist");
    for (int hero = 1; hero <= 3; ++hero)
        Pictures::loadSheet(formatText("action/player_1/Role_stay_%d.plist", hero));
}

// Gives the loader its paths: first the town's own sheets, so that "a.plist" becomes
// "Community/a.plist", then the looks of its NPCs. An NPC without a config or a look is passed
// over. Two NPCs with the same look put the same path into the list twice.
std::vector<std::string> sheetsOf(const CommunitymapConf_t& town) {
    constexpr int gateLook = 1;

    std::vector<std::string> sheets;
    for (const std::string& sheet : town.plists) sheets.push_back("Community/" + sheet);
    for (const int id : town.npcIds) {
        const CommunityNPC_t* const npc = GameData::getNpcConf(id);
        if (!npc || npc->ResourceID == gateLook) continue;
        if (const CmtNPCResource_t* const look = GameData::getNpcResourceConf(npc->ResourceID))
            sheets.push_back("npc/" + look->roleFile);
    }
    return sheets;
}

void playTownMusic() {
    if (const CommunitymapConf_t* const town = currentTown(); town && !town->music.empty())
        AudioResource::shareAudioResource()->playBgSound("music/" + town->music);
}

// Four times in his life the player is rewarded for making friends. While such a reward waits, this asks whom
// he might befriend, and puts a notice into the town.
class FriendRecommender : public Node {
public:
    // The observers are members with initialisers, so they are already in place when this body
    // sends the first request.
    FriendRecommender() { askIfRewardWaits(); }

private:
    static bool doesRewardWait() {
        const UserData* const user = UserData::sharedInstance();
        return WelfareRules::openFriendBracket(user->hero->getLV(), user->ex->recommendFlags).has_value();
    }

    void askIfRewardWaits() {
        if (doesRewardWait()) ask();
    }

    // At level 10, 15, 20 or 25 a change of experience asks for a new list without looking whether
    // a reward waits. onGetFriendInfo looks before it posts.
    void onExpChange() {
        const u32 level = UserData::sharedInstance()->hero->getLV();
        if (level >= 10 && level <= 25 && level % 5 == 0) ask();
    }

    static void ask() { OnlineManager::sharedManager()->userGetFriendListToOnline(FriendList::recommended); }

    // Replies for other kinds of list come with the same note and must not overwrite the friend
    // list here. The reward is tested again because the state may have changed since the request.
    void onGetFriendInfo(const cli_user_get_friend_list_out* reply) {
        if (!reply || reply->list_kind != FriendList::recommended) return;

        UserData::sharedInstance()->setfriendList(reply->friends);
        if (doesRewardWait()) post("UPDATE_OTHER_MSG_NOTE", std::map<int, int>{{SysMsg::friendReward, 1}});
    }

    Observer lists{"GET_FRIEND_LIST_NOTE", this, &FriendRecommender::onGetFriendInfo};
    Observer levelsCelebrated{"LVCHANGE_AWARD", this, &FriendRecommender::askIfRewardWaits};
    Observer expChanges{"EXPCHANGE_NOTE", this, &FriendRecommender::onExpChange};
};
} // namespace

// Building

CommunityLayer::CommunityLayer(bool isFromMission)
    : communityId(UserData::sharedInstance()->getCurCommunityID()), isFromMission(isFromMission),
      hasJustFought(isFromMission), skipsWantedEffect(!isFromMission),
      menuNode(addChild(Node::create(), SubLayerManager::panelZOrder)) {
    loadCommonSheets();
    EffectResource::sharedInstance()->updateEffectInQueue(this);

    const CommunitymapConf_t* const town = currentTown();
    // createCommunity runs as the progress layer's callback. Until then the map, the notice node
    // and the controls are null, and whoever asks the town for them must expect that.
    Node* const loading = ProgressLayerNew::create(
        town ? sheetsOf(*town) : std::vector<std::string>{}, true, {this, &CommunityLayer::createCommunity});
    addChild(loading, loadingZ)->position = Global::_screen_middle;
}

void CommunityLayer::onExit() {
    SubLayerManager::getInstance()->cleanAllTag(); // it may keep panels of this town
    Layer::onExit();
}

// The menu that he has unfolded closes first, unless the tutorial's hand holds it open.
bool CommunityLayer::onBackKey() {
    const bool isMenuOpen = btnLayer && btnLayer->isShown() && !btnLayer->isFolded();
    // False hands the key press on. That happens when there is no open menu to close, and also
    // while a panel is open in menuNode.
    if (!isMenuOpen || !menuNode->getChildren().empty()) return false;
    btnLayer->foldAway();
    // foldAway may leave the menu open, so the state is read again, and the press counts as used
    // only if the menu did close.
    return btnLayer->isFolded();
}

// The map has to be built first, because createUI later passes it to the guide.
void CommunityLayer::createCommunity() {
    // With a screen height of 640 this lies at 160, and the common notice, 345 further, at 505.
    const Point lowerMiddle{Global::_screen_middle.x, Global::_screen_height / 4};

    if (const CommunitymapConf_t* const town = currentTown())
        map = addChild(CmtMap::create(*town, isFromMission), mapZ);
    addFixture("RaidsNode", Global::_screen_middle + Point{0, 95}); // below the notices
    addFixture("MicroChatControl", {0, 5});
    QzTopLayer::getInstance()->addChild(FightPoiControl::create(), fightPointsZ)->position = lowerMiddle;
    addChild(TimerManager::getInstance());
    // Above the walkers. It keeps clear of the head block and of the bar, whose taps it would take, and of
    // the task's mark over whoever stands beside the hero.
    addChild(CommonNoticeNode::create(), noticeZ)->position = lowerMiddle + Point{120, 345};
    noticeNode = addChild(NoticeNode::create(), noticeZ); // last, or those icons would hide its words

    // IDs from worldBossMap upwards are the maps of the bosses. They get music and the boss's
    // layer and skip loadCommunityView, so they have no observers of this class, and btnLayer,
    // headBlock and guide stay null on them.
    if (communityId < UserData::worldBossMap) return loadCommunityView();
    playTownMusic();
    addFixture("WorldBossLayer");
}

// What a feature adds to the town.
Node* CommunityLayer::addFixture(const std::string& className, Point position) {
    // If no node could be made, null is returned and the town goes on without that fixture.
    Node* const fixture = addChild(CCBDefine::createCCBNode(className));
    if (fixture) fixture->position = position;
    return fixture;
}

void CommunityLayer::loadCommunityView() {
    UserData* const user = UserData::sharedInstance();
    GameManager* const game = GameManager::sharedInstance();

    // A deque does not move its elements when it grows at the end, so an Observer stays where it
    // was made. They end together with the layer.
    observers.emplace_back("LVCHANGE_NOTE", this, &CommunityLayer::userLevelUp);
    observers.emplace_back("RENEW_NOTE", this, &CommunityLayer::renew);
    observers.emplace_back("LVCHANGE_SHOWTASKACTION", this, &CommunityLayer::showTaskActionAfterLevelUpAward);
    observers.emplace_back("CMTHEROSTOPRUN_NOTE", this, &CommunityLayer::onHeroStopped);
    observers.emplace_back("CMT_HERO_START_RUN_NOTE", this, &CommunityLayer::onHeroStartedRunning);
    observers.emplace_back("GET_TASK_AWARD_NOTE", this, &CommunityLayer::showTaskDoneEffect);
    observers.emplace_back("WANTED_TASK_FINISH_NODE", this, &CommunityLayer::showWantedTaskEffect);
    observers.emplace_back("GET_PLATFORM_ONLINE_BONUS_NOTE", this, &CommunityLayer::getOnlineBonus);

    createUI();
    addChild(TownTutorial::create(this))->start();
    // When showStartAni returns true, neither the music nor the welcome is started here.
    if (!QzTutorialLayer::getInstance()->showStartAni()) {
        playTownMusic();
        if (user->hero->getExp() == 0) {
            TutorialManager::getInstance()->resetStep();
            // isFirstWelcome must stand last in the condition, because asking it uses up the one
            // welcome. If it came first, a false getIsShowLvupAward would waste it. The tutorial's
            // step, by contrast, is reset at each load while the hero has no experience.
            if (game->getIsShowLvupAward() && isFirstWelcome())
                showSubLayerByTag(MenuTag::levelUpGift, ShowSubLayerType::fresh);
        }
    }
    // Catches up with what happened before the observers existed, by the same path that a
    // RENEW_NOTE takes.
    renew();

    OnlineManager::sharedManager()->userGetFriendMsgCnt();
    addChild(new FriendRecommender);
    if (user->ex->giftBoxes != 0)
        post("UPDATE_OTHER_MSG_NOTE", std::map<int, int>{{SysMsg::giftsWaiting, 1}});

    if (!isFromMission && guide) guide->findRoad(); // a walk from another town goes on
    // When getHaveShowLvupAward is true the call is left out here, and the method waits for
    // "LVCHANGE_SHOWTASKACTION".
    if (!game->getHaveShowLvupAward()) showTaskActionAfterLevelUpAward();
}

// The head block comes before the menu, which is placed at a position that the block works out.
// Without a block the menu gets the origin. The guide takes the map, which is null if the town has
// no config.
void CommunityLayer::createUI() {
    headBlock = addChild(CCBCommunityHeroSprite::create());
    btnLayer = addChild(CmtBtnLayer::create(headBlock ? headBlock->getAvailableBtnPosition() : Point{}));
    guide = addChild(FindRoadControl::create());
    if (guide) guide->setMap(map);
    if (Node* const judge = addFixture("ServerStartJudgeNode")) judge->tag = startJudgeTag;
    QzHttpBridge::getInstance()->getCfg();
}

// New levels, and what follows a battle

void CommunityLayer::userLevelUp() { celebrateLevel(ShowSubLayerType::fresh); }

// What has come about in a fight, on another device, or while there was no line. He then returns to what he
// had open.
void CommunityLayer::renew() {
    TimerManager::getInstance()->synchFarmlandTime();
    UserDataEx::shareInstance()->checkMapStarReward();
    if (UserDataEx::shareInstance()->hasLevelToCelebrate()) celebrateLevel(ShowSubLayerType::push);
    tellGuildNews();
}

void CommunityLayer::celebrateLevel(ShowSubLayerType type) {
    constexpr unsigned pillarOfLight = 27;

    UserData* const user = UserData::sharedInstance();
    // Fills the first skill slot if it is still empty once the function is open. The ID is built
    // from the role: roleId 2 gives 2 * 1000 + 100 = 2100. A filled slot is left alone, since this
    // runs at every celebration.
    if (user->hero->skills[0] == 0 && user->ex->isFuncEnabled(Function::ultimateSkill))
        user->hero->skillLvChange(user->hero->roleId * 1000 + 100, 1);

    showSubLayerByTag(MenuTag::levelUpGift, type);
    EffectResource::sharedInstance()->showEffectInQueue(pillarOfLight, true);
    AudioResource::shareAudioResource()->playEffect("music/levelup.mp3");
}

// Picks at most one sequel: none while the tutorial shows, else the panel that waits, else the end
// of a task in this town. The wanted task's effect is decided apart from that and can come on top.
void CommunityLayer::showTaskActionAfterLevelUpAward() {
    const UserData* const user = UserData::sharedInstance();
    const TaskConfig_t* const task = GameData::getTaskConf(user->ex->getCurTask());
    // Read and cleared in one step, so that a second run, after a level-up award for instance,
    // does not take the same battle for a new one.
    const bool hasFought = std::exchange(hasJustFought, false);
    // A waiting hand comes before a task that is only offered.
    const bool isFree = !TutorialManager::getInstance()->isHandWaiting() || user->ex->getCurGotTask() != -1;

    // The sign-in of the day yields to a panel that was already chosen.
    if (panelAfterBattle == MenuTag::none && user->ex->getTodayFirstLogin() &&
        user->ex->isFuncEnabled(Function::dailySignIn))
        panelAfterBattle = MenuTag::loginStreak;
    // The tutorial discards the panel and does not put it off; a later run will not find it.
    if (TutorialManager::getInstance()->getTutorialStatus() == Tutorial_status::show)
        panelAfterBattle = MenuTag::none;
    else if (panelAfterBattle != MenuTag::none) showPanelAfterBattle(hasFought);
    else if (hasFought && isFree && task && std::cmp_equal(task->finishNPC / 100, user->getCurCommunityID()))
        GameManager::sharedInstance()->getFinishTask();

    if (user->ex->hasFinishWantedTask()) showWantedTaskEffect();
}

void CommunityLayer::showPanelAfterBattle(bool hasFought) {
    // Cleared before anything opens, so that the panel is shown once, even if this is reached
    // again.
    const kUIMenuTag tag = std::exchange(panelAfterBattle, MenuTag::none);
    UserDataEx::shareInstance()->walkDeferred = false; // it would close the panel
    onHeroStopped();
    // The two mission panels need the world map beneath them. It is opened fresh, and the panel is
    // then pushed on top; other panels open fresh by themselves.
    const bool liesOnMap = tag == MenuTag::missions || tag == MenuTag::hardMissions;
    if (liesOnMap) showSubLayerByTag(MenuTag::worldMap, ShowSubLayerType::fresh);
    auto* const panel = dynamic_cast<RoutedPanel*>(
        showSubLayerByTag(tag, liesOnMap ? ShowSubLayerType::push : ShowSubLayerType::fresh));
    // The cast gives null if nothing was opened or if it is no RoutedPanel, and the choice of a
    // tab is then skipped. Without a fight the helper keeps the tab it opens with.
    if (panel && hasFought && tag == MenuTag::helper) panel->onSelectTab(2);
}

// What others ask of it

Node* CommunityLayer::showSubLayerByTag(kUIMenuTag tag, ShowSubLayerType type) {
    return SubLayerManager::getInstance()->showSubLayerByTag(tag, type);
}

Node* CommunityLayer::getHero() const { return map ? map->getHero() : nullptr; }

void CommunityLayer::stopHero() {
    if (getHero()) map->getHero()->playstand();
}

// False hides the controls and true brings them back. Each pointer is checked because a boss's map
// has none of them. Of the head block only the buttons are switched. The note goes out last, when
// the town's own controls are already set.
void CommunityLayer::onMovieOver(bool finished) {
    for (Node* const controls : std::initializer_list<Node*>{btnLayer, guide})
        if (controls) controls->visible = finished;
    if (headBlock) headBlock->setButtonVisisble(finished);
    QzTutorialLayer::getInstance()->setControlTipVisible(finished);
    post("TOWN_MOVIE_NOTE", finished);
}

// News

void CommunityLayer::onHeroStopped() {
    // Also called by showPanelAfterBattle to end a walk. The target is dropped as well as the
    // movement, so that no old goal is left behind.
    UserData::sharedInstance()->resetFindTarget();
    stopHero();
}

void CommunityLayer::onHeroStartedRunning() { btnLayer->foldAway(); }

void CommunityLayer::showTaskDoneEffect() { EffectResource::spriteWithFrameAnim(21); }

void CommunityLayer::showWantedTaskEffect() {
    // The first call takes the flag down. Unless he came from a battle, that call shows nothing
    // and later ones do; after a battle the flag starts as false, and the first effect is already
    // shown.
    if (!std::exchange(skipsWantedEffect, false)) showTaskDoneEffect();
}

// Claims of other bonus types come with the same note and are ignored here.
void CommunityLayer::getOnlineBonus(const cli_user_get_platform_bonus_out* claim) {
    if (claim && claim->bonus_type == PlatformBonusType::onlineTime)
        QzTopLayer::getInstance()->ShowRecipeRewards(int(claim->recipe_id));
}
