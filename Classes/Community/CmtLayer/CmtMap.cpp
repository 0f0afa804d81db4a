/*
 * Runs one town: builds its street, gates and townsfolk, walks the player and his follower through
 * it, and shows the others who are there. A touch on the ground ends in heroGo(), one on an NPC or
 * a gate in onCallNpcID(), which sends him there; the hero's note on arrival then leads through
 * chatNpc() to talkTo(), which picks a dialogue, a panel, a clip or another town. Every three
 * seconds a changed goal is reported, and the other figures are sent after the positions in
 * CmtPlayersData. Walkers' positions are in the ground's own coordinates, whatever its scroll or
 * scale.
 */
#include "Community/CmtLayer/CmtMap.h"

#include "AudioResource.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/CmtLayer/CmtNpc.h"
#include "Community/CmtLayer/CmtPartner.h"
#include "Community/CmtLayer/CmtPlayersData.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RelateTips.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Town.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Tutorial/MovieClip.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/particles.h"
#include "engine/random.h"
#include "engine/timers.h"
#include "engine/touches.h"

#include <cmath>

namespace {
constexpr Point townEntrance{420, 150}; // clear of the task guide, and his follower's name of the gate's sign
constexpr float streetMargin = 100;     // at either end, where nobody walks
constexpr double secondsBetweenReports = 3;
constexpr int gateLabelZ = 1000, weatherZ = 2000; // walkers stand below a thousand

// What an NPC's id says of him.
constexpr int worldBossNpc = 9901, guildBossNpc = 10001;
// A gate's id is a hundred times that of the town beyond: 300 leads to town 3. Some ids pass two
// of these tests, as 10000 is in the bosses' range too, so the order in which talkTo() asks
// matters.
bool isGateId(int id) { return id % 100 == 0; }
bool showsWayToMissions(int id) { return id % 100 == 99; }
bool isBossId(int id) { return id >= 9900 && id <= 10099; }

// Side by side; the row becomes as large as they are together.
void layOutStrips(Node* row, const std::vector<std::string>& pictures) {
    constexpr float overlap = 2; // or a seam shows while they move
    for (const std::string& picture : pictures) {
        // The row's width so far is where the next strip begins: two strips of 500 stand at 0 and
        // 498, and the row is then 996 wide. A picture that cannot be loaded ends the row there.
        const float x = row->getContentSize().width;
        const Sprite* const strip = place(row, Sprite::create(picture), {x, 0}, {0, 0});
        if (!strip) break;
        row->setContentSize({x + strip->getContentSize().width - overlap, strip->getContentSize().height});
    }
}

// It sets in at every height at once, so that nobody has to wait for it.
ParticleRecipe snowOver(Size street) {
    ParticleRecipe snow = ParticleRecipe::snow();
    // Enough for all the flakes alive at once: 60 a second for at most 6.5 seconds make 390.
    snow.total = 400;
    snow.rate = 60;
    snow.life = {5, 1.5f};
    // Measured from the top of the street, where addWeather() puts the system: from 0.9 of its
    // height below that to 0.1 above.
    snow.start = {{0, -0.4f * street.height}, {0, 0.5f * street.height}};
    snow.speed = {45, 15};
    snow.angle = {-105, 12};
    snow.startSize = {10, 5};
    return snow;
}

// A task that is not in the list does not count as unfinished.
bool isUnfinished(const auto& tasks, int id) {
    const auto found = tasks.find(id);
    return found != tasks.end() && found->second.progress < found->second.goal;
}
} // namespace

// Building

CmtMap* CmtMap::create(const CommunitymapConf_t& town, bool isFromMission) {
    return new CmtMap(town, isFromMission);
}

// The strips come first, since the ground's width gives the walk limit, the breadth of the weather
// and the place of the gate that leads on. The front row takes its scale from the ground, so it
// has to wait for reachTop().
CmtMap::CmtMap(const CommunitymapConf_t& town, bool isFromMission) : communityId(town.ID) {
    layOutStrips(ground, town.landPictures);
    layOutStrips(front, town.nearPictures);
    reachTop(ground);
    front->setScale(ground->scaleX);
    resetWalkLimit();
    addWeather(town.effect);
    for (const int id : town.npcIds) isGateId(id) ? createGate(id) : createNPC(id);

    createHero(isFromMission);
    // Without a hero the map stays a mere picture, for the timers and observers below use him
    // unchecked. The townsfolk can already be touched by then, which is why onCallNpc() and
    // onCallNpcID() check for him.
    if (!hero) return;
    createPartner();
    CmtPlayersData::sharedInstance()->setCommunity(communityId);
    createOtherHeros();

    // No time passes in this call; it scrolls the street to the hero before the first frame.
    update(0);
    setTouchEnabled(true);
    schedule(this, &CmtMap::update, everyFrame());
    schedule(this, &CmtMap::updateOtherHeros, every(secondsBetweenReports));
    // The reply to the first report is what shows who else is here.
    schedule(this, &CmtMap::uploadMyPostion, every(secondsBetweenReports).firstAfter(0));

    // dressHero() reads name, level, robe, sword and title anew, so one handler serves all of
    // these.
    for (const char* const note : {"SETUSERATTR_NOTE",
                                   "EQUIPCHANGE_NOTE",
                                   "SWORD_GET_NOTE",
                                   "SWORD_ON_NOTE",
                                   "SWORD_OFF_NOTE",
                                   "SWORD_LEVELUP_NOTE",
                                   "HEROTITLE_EFFECT_REFRESH",
                                   "MESSAGE_FOR_CHANGE_NAME"})
        observers.emplace_back(note, this, &CmtMap::dressHero);
    observers.emplace_back("USER_FINDROAD_NOTE", this, &CmtMap::showFindRoad);
    observers.emplace_back("CMPPARNTER_CHANGE", this, &CmtMap::createPartner);
    observers.emplace_back("CHAT_NPC_MSG", this, &CmtMap::chatNpc);
    observers.emplace_back("POST_USER_CNT_NOTE", this, &CmtMap::createOtherHeros);
    observers.emplace_back("CHANGEHIDDENPLAYER_NOTE", this, &CmtMap::showOrHideOtherHeros);
    observers.emplace_back("RENEW_NOTE", this, &CmtMap::reportAnew);
    observers.emplace_back("ADD_FRIEND_NOTE", this, &CmtMap::onFriendAsked);
}

void CmtMap::onExit() {
    // Otherwise an NPC's voice could go on after the town is gone.
    stopEffect();
    Layer::onExit();
}

// In the ground's own units, before scaling: a street of 2000 can be walked from 100 to 1900.
void CmtMap::resetWalkLimit() { walkLimit = std::trunc(ground->getContentSize().width - streetMargin); }

void CmtMap::addWeather(const std::string& effect) {
    if (effect.empty()) return;

    const Size street = ground->getContentSize();
    ParticleSystem* const weather = effect == "snow" ? ParticleSystem::create(snowOver(street))
                                                     : ParticleSystem::create("effect/" + effect);
    if (!weather) return;
    weather->recipe.positions = ParticleRecipe::Positions::grouped;
    // Half the width to either side of the middle covers the whole street. Being a child of the
    // ground, the weather scrolls along with it.
    weather->recipe.start.variance.x = street.width / 2;
    weather->position = {street.width / 2, street.height};
    ground->addChild(weather, weatherZ);
}

void CmtMap::createNPC(int id) {
    const CommunityNPC_t* const record = GameData::getNpcConf(id);
    CmtNpc* const npc = record ? CmtNpc::create(*record, npcPriority) : nullptr;
    if (!npc) return logLine("NPC %d cannot be shown", id);

    npc->flipX = id == worldBossNpc || id == guildBossNpc;
    if (id == guildBossNpc) npc->setScale(1.6f);
    npc->onTouchEnd = {this, &CmtMap::onCallNpc};
    npcs[id] = ground->addChild(npc);
}

void CmtMap::createGate(int id) {
    const CommunitymapConf_t* const beyond = GameData::getCmdMapConf(id / 100);
    QzBaseTouchSprite* const gate = QzBaseTouchSprite::create("public/onePixels.png", npcPriority);
    if (!beyond || !gate) return logLine("Gate %d cannot be shown", id);

    // The town numbers decide the side: in town 3, gate 200 leads back and stands 150 from the
    // left end, while gate 400 leads on and stands 150 from the right one.
    const bool leadsBack = beyond->ID < communityId;
    gate->name = leadsBack ? "GateBack" : "GateOn";
    gate->position = {leadsBack ? 150 : ground->getContentSize().width - 150, 250};
    gate->setTouchRect({-110, -120, 220, 200});
    gate->onTouchEnd = {this, &CmtMap::onCallNpc};
    gate->addChild(EffectResource::spriteWithEffect({.id = 2, .loop = true}));
    // The id goes in as the tag too, from which onCallNpc() and talkTo() read it.
    npcs[id] = ground->addChild(gate, 0, id);

    // The way on ends where the buttons at the screen's edge begin.
    Label* const sign = addLabel(
        ground,
        LocalLanguage::formatLocalString(leadsBack ? "CmtMap_tip_1" : "CmtMap_tip_2", beyond->name.c_str()),
        20,
        gate->position + Point{leadsBack ? 0.f : 50.f, 70},
        Colors::white,
        leadsBack ? Anchor::centre : Anchor::right);
    sign->outline.width = 2;
    sign->setZOrder(gateLabelZ);
}

void CmtMap::createHero(bool isFromMission) {
    const UserData* const user = UserData::sharedInstance();
    // A higher previous number means that he returns from a later town, so he starts near the
    // right end, 400 from it, and looks left. Coming from a mission he takes up his saved place
    // instead; zero there means that none was saved.
    const bool comesFromBeyond = !isFromMission && user->prevMapId > user->curMapId;

    Point start = townEntrance;
    if (isFromMission && user->ex->savedPos != Point{}) start = user->ex->savedPos;
    if (comesFromBeyond) start.x = ground->getContentSize().width - 400;

    hero = ground->addChild(CmtHero::create(user->hero->roleId, user->nickname, start, true));
    if (!hero) return;
    hero->setFlipX(comesFromBeyond);
    dressHero();
}

// The robe's series number is the look of its aura; without a robe, or with a series that
// setEquip() does not know, there is none. A sword that is not worn counts as level 0, which takes
// it away.
void CmtMap::dressHero() {
    constexpr int robeSlot = 3;

    const UserData* const user = UserData::sharedInstance();
    const auto worn = user->hero->equipment.find(robeSlot);
    const item* const robe =
        worn == user->hero->equipment.end() ? nullptr : GameData::getItem(worn->second.item_id);

    hero->setName(user->nickname);
    hero->setVIPLV(user->getVipLevel());
    hero->setEquip(robe ? robe->series : 0);
    hero->setupFlySword(user->swordState == UserData::swordWorn ? user->hero->swordLevel : 0);
    hero->refreshHT(user->hero->titleIndex);
}

// A note without a value hides the sign.
void CmtMap::showFindRoad(const bool* shown) { hero->showFindRoad(shown && *shown); }

void CmtMap::createPartner() {
    // The old follower goes even when no other one fights now, so the hero may be left without
    // any.
    if (partner) partner->removeFromParent();

    const std::vector<follower_info_t>& followers = UserDataEx::shareInstance()->followers;
    const auto fighter = std::ranges::find(followers, followerFights, &follower_info_t::position);
    constexpr Point downTheStreet{-90, -60}; // there the task guide hides no name, wherever he comes back to
    if (fighter != followers.end())
        partner = ground->addChild(CmtPartner::create(fighter->item_id, hero->position + downTheStreet));
}

// Walking

void CmtMap::update(float seconds) {
    // The follower is given the place where the hero stood before this frame's step. followHero()
    // comes after that step, so that the view keeps to where he is now.
    if (partner) partner->updatePartner(hero->position, seconds);
    for (const auto& [userId, other] : others) other->updateHero(seconds);
    hero->updateHero(seconds); // which may end this town, at a gate
    followHero();
}

// Both rows scroll by the same share of what each has outside the screen, so they reach their ends
// together. With a screen of 800, a ground of 2000 and the hero at 1000, all as shown on screen,
// the share is (1000 - 400) / 1200 = 0.5: the ground goes to -600, and a front row of 2600 to
// -900, which makes it pass faster. Near the ends the share stays at 0 or 1, and he leaves the
// middle of the screen.
void CmtMap::followHero() {
    const auto hidden = [](const Node* row) {
        return std::max(row->getBoundingBox().width - Global::_screen_width, 0.0f);
    };
    if (hidden(ground) == 0) return;

    const float centred = hero->position.x * ground->scaleX - Global::_screen_middle.x;
    const float share = std::clamp(centred / hidden(ground), 0.0f, 1.0f);
    ground->position.x = -share * hidden(ground);
    front->position.x = -share * hidden(front);
}

bool CmtMap::touchBegan(const Touch& touch) {
    const Point touched = ground->fromWorld(touch.location);
    // Choosing his own way ends the one that leads him to the find target.
    UserData::sharedInstance()->resetFindTarget();
    showCmtHeroInfo(touched);
    heroGo(touched);
    return true;
}

void CmtMap::touchMoved(const Touch& touch) { heroGo(ground->fromWorld(touch.location)); }

void CmtMap::heroGo(Point to) {
    // A point off the walkable street is ignored, not moved to its edge, so a finger dragged out
    // there leaves the last goal standing. As no target is passed on, a meeting that he was
    // walking to is off.
    if (to.x < streetMargin || to.x > walkLimit || to.y > CmtHero::farthestY) return;
    hero->runing(to);

    // A dragged finger sets goal after goal; the mark moves along instead of leaving a trail.
    if (clickMark) clickMark->removeFromParent();
    clickMark = place(ground, Sprite::create(), to);
    clickMark->runAction(Act::sequence({EffectResource::createEffectAnimate(1), Act::removeSelf()}));
}

// After a lost connection the server sees him at the entrance, and the game sees nobody.
void CmtMap::reportAnew() {
    // Zeroing the last report makes it differ from his goal, so that the goal is sent again though
    // he has not moved.
    uploaded = {};
    uploadMyPostion();
}

// Sends his goal, not the place that he has reached. exchange() stores the new goal and yields the
// old one, so nothing is sent while the goal stays the same, and of several goals between two
// ticks the last one counts.
void CmtMap::uploadMyPostion() {
    if (std::exchange(uploaded, hero->getGoal()) != hero->getGoal())
        OnlineManager::sharedManager()->userActionToOnline(uploaded.x, uploaded.y, TownAction::moves, 0);
}

// Townsfolk and gates

void CmtMap::onCallNpc(Node* npc) {
    if (!hero || npc->position.x > walkLimit) return;
    // Dropped here and not in onCallNpcID(), because openMissionOfTask(), which that may call,
    // still has to read the find target.
    UserData::sharedInstance()->resetFindTarget();
    onCallNpcID(npc->tag);
}

void CmtMap::onCallNpcID(int id) {
    constexpr float withinEarshot = 60;
    if (!hero || QzTopLayer::getInstance()->getChildByTag(MovieClip::clipTag)) return;

    const auto found = npcs.find(id);
    if (found == npcs.end()) {
        // A gate that this town lacks stands for a far town, whose mission may be opened without
        // walking.
        if (isGateId(id)) openMissionOfTask(id / 100);
        return;
    }

    Node* const npc = found->second;
    // His usual stop beside an NPC is (120, 30) off, about 124, and so outside this range. Called
    // again from there, he gets the spot where he already stands as his goal, and the next update
    // starts the talk.
    if ((npc->position - hero->position).length() < withinEarshot) {
        hero->playstand();
        return talkTo(npc);
    }

    // He stops a little before the other, so that both can be seen, and their names be read.
    Point beside{hero->position.x < npc->position.x ? -120.0f : 120.0f, -30};
    // He comes to 50 below a gate, which is within earshot, so a second call from there takes him
    // through at once.
    if (isGateId(id)) beside = {0, -50};
    if (id == guildBossNpc) beside = {-200, 150};
    hero->runing(npc->position + beside, npc);
}

void CmtMap::heroGoOtherCity(bool toPrevious) {
    // From town 3 this makes 400, or 200 for the way back. Where the town has no such gate,
    // nothing happens.
    const int gate = (communityId + (toPrevious ? -1 : 1)) * 100;
    if (npcs.contains(gate)) onCallNpcID(gate);
}

void CmtMap::chatNpc(Node* npc) {
    if (npc) talkTo(npc);
}

void CmtMap::talkTo(Node* npc) {
    const Node* const panels = panelHooks().menuNode();
    // While a panel is open he arrives without a word, and just the sign of the automatic walk
    // goes out.
    if (panels && !panels->getChildren().empty()) return hero->showFindRoad(false);

    const int id = npc->tag;
    UserData* const user = UserData::sharedInstance();
    GameManager* const game = GameManager::sharedInstance();
    if (isGateId(id)) {
        // The find target outlasts a trip that succeeds; it is dropped when the gate does not let
        // him through.
        if (!travelTo(id / 100)) user->resetFindTarget();
        return;
    }

    user->resetFindTarget();
    if (TutorialManager::getInstance()->isTownStepComing()) return; // it would close the talk at once

    const std::vector<TaskState> tasks = user->ex->getNpcTasks(id);
    // The order decides for ids that fit twice: 9999 lies in the bosses' range but opens the world
    // map. With others, the first task decides: in the state npcTaskTarget it plays its clip, and
    // in any other case the dialogue opens.
    if (showsWayToMissions(id)) {
        game->showLayerWithMenuType(MenuTag::worldMap, ShowSubLayerType::fresh);
    } else if (isBossId(id)) {
        post("USER_START_WORLD_BOSS_NOTE", npc);
    } else if (!tasks.empty() && tasks.front().state == npcTaskTarget) {
        game->showMovie(tasks.front().taskId, kClipState::inTown);
    } else if (auto* const dialog = dynamic_cast<NpcTalkPanel*>(
                   game->showLayerWithMenuType(MenuTag::npcDialog, ShowSubLayerType::fresh))) {
        dialog->loadData(id, tasks);
        if (const CommunityNPC_t* const record = GameData::getNpcConf(id); record && !record->music.empty())
            playEffect("music/" + record->music);
    }
}

// Called with 7 for gate 700, say. The mission opens if the find target lies in that town and the
// task still lacks progress; the wanted task is looked at if there is one, else the current one.
void CmtMap::openMissionOfTask(int townId) {
    const UserData* const user = UserData::sharedInstance();
    const UserDataEx& ex = *user->ex;
    hero->showFindRoad(false);

    const bool isWanted = ex.getIsWantedTask() ? isUnfinished(ex.wantedTasks, ex.getWantedTask())
                                               : isUnfinished(ex.tasks, ex.getCurTask());
    if (user->findTarget.mapId != townId || !isWanted) return;

    hero->playstand();
    SubLayerManager::getInstance()->showMission(user->findTarget.missionId);
}

bool CmtMap::travelTo(unsigned townId) {
    UserData* const user = UserData::sharedInstance();
    const CommunitymapConf_t* const town = GameData::getCmdMapConf(townId);
    if (!town) return false;
    // std::cmp_less() compares the values correctly even if one type is signed and the other is
    // not.
    if (std::cmp_less(user->hero->getLV(), town->needLevel)) {
        QzTopLayer::getInstance()->ShowTip(
            LocalLanguage::formatLocalString("tip_goto_community", town->needLevel, town->name.c_str()));
        return false;
    }

    // The new town is stored and reported before enterCommunity(), which stands last because it
    // may end this map.
    user->setCurCommunityID(townId, UserData::inTown);
    OnlineManager::sharedManager()->userActionToOnline(0, 0, TownAction::enters, townId);
    GameManager::sharedInstance()->enterCommunity();
    return true;
}

void CmtMap::playEffect(const std::string& file) {
    // One voice at a time: the next NPC cuts the former short.
    stopEffect();
    voice = AudioResource::shareAudioResource()->playEffect(file);
}

void CmtMap::stopEffect() {
    // The handle becomes 0 as the voice is stopped, so a second call does nothing.
    if (voice) AudioResource::shareAudioResource()->stopEffect(std::exchange(voice, 0));
}

// Other players

void CmtMap::createOtherHeros() {
    // Brings the figures in line with the list of players: those who left are removed, newcomers
    // are made, and the rest get name and looks again, as these may have changed. A newcomer whose
    // position is zero gets no figure yet and waits for a later call.
    const auto& players = CmtPlayersData::sharedInstance()->players;
    std::erase_if(others, [&](const auto& other) {
        if (players.contains(other.first)) return false;
        other.second->removeFromParent();
        return true;
    });
    for (const auto& [userId, player] : players) {
        if (!others.contains(userId)) {
            if (player.position == Point{}) continue;
            CmtHero* const newcomer = CmtHero::create(player.unitId, "", player.position, false);
            if (!newcomer) continue;
            // At one tick in three seconds, a start at 0 keeps him from strolling for 33 seconds,
            // while one at 10 or more lets him go on the first tick.
            newcomer->runSecond = Random::below(30); // so that they do not all set off together
            others[userId] = ground->addChild(newcomer);
        }
        CmtHero* const other = others[userId];
        other->setName(fitToShow(player.nickname));
        other->setVIPLV(player.vipLevel);
        other->setEquip(player.equipLook);
        other->setupFlySword(player.swordLevel);
    }
    showOrHideOtherHeros();
}

// Those who have gone somewhere follow; of those who have stood for long, a few take a stroll.
void CmtMap::updateOtherHeros() {
    constexpr int longStand = 10, mostStrollers = 3, strollChance = 40;

    int setOff = 0;
    for (auto& [userId, player] : CmtPlayersData::sharedInstance()->players) {
        const auto found = others.find(userId);
        if (found == others.end() || player.position == Point{}) continue;

        CmtHero* const other = found->second;
        ++other->runSecond;
        // Compared with his goal and not with his place, so that one who is still on the way is
        // not sent again. Differences of up to 50 are let pass. setOff also counts those who
        // follow a real move, so after three of these nobody strolls in this tick.
        if ((player.position - other->getGoal()).length() <= 50) {
            if (other->isOnHisWay() || other->runSecond <= longStand || setOff >= mostStrollers ||
                Random::below(100) >= strollChance)
                continue;
            // Written into the player's record, or the next tick would find his goal far from it
            // and send him back. In a street of 2000, x comes out between 0 and 1699.
            player.position = {float(Random::below(int(ground->getContentSize().width) - 300)),
                               float(Random::below(int(CmtHero::farthestY)))};
        }
        other->runing(player.position);
        other->runSecond = 0;
        ++setOff;
    }
}

void CmtMap::showOrHideOtherHeros() {
    // Hidden figures go on walking, so they are in the right place when they show again.
    for (const auto& [userId, other] : others) other->visible = !UserData::sharedInstance()->hiddenPlayer;
}

// Of several under the finger, the one in front.
void CmtMap::showCmtHeroInfo(Point touched) {
    const auto& players = CmtPlayersData::sharedInstance()->players;
    const CmtHero* nearest = nullptr;
    u32 nearestId = 0;
    for (const auto& [userId, other] : others) {
        // His position is at his feet, so the box reaches 200 up from there and 25 to either side.
        const Rect body{other->position.x - 25, other->position.y, 50, 200};
        // Figures and list are matched in createOtherHeros(), and the list may have changed since;
        // without this check at() below could throw.
        if (!other->visible || !body.contains(touched) || !players.contains(userId)) continue;
        // A lower y is nearer to the viewer: of two at 120 and 80, the one at 80 is taken.
        if (nearest && nearest->position.y <= other->position.y) continue;
        nearest = other;
        nearestId = userId;
    }
    if (!nearest) return;

    MapFriendRelateTips* const tip = MapFriendRelateTips::create();
    if (tip->setTip(nearestId, players.at(nearestId).nickname)) showTip(tip);
}

// Only in the street: a panel that wants to say so does.
void CmtMap::onFriendAsked(const bool* toBlackList) {
    const Node* const panels = panelHooks().menuNode();
    const bool isInTheStreet = panels && panels->getChildren().empty();
    // A note without a value shows nothing, and neither does one for the black list.
    if (isInTheStreet && toBlackList && !*toBlackList) showLocalTip("str_succeed_to_send_invitation");
}
