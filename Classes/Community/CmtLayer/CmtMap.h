// A town's street in its weather, with its townsfolk, its gates and the other players. The hero walks to
// where the player touches it, or to whom he is sent, and the view follows him.
#pragma once

#include "engine/audio.h"
#include "engine/layer.h"
#include "engine/notifications.h"

#include <deque>
#include <map>

class CmtHero;
class CmtPartner;
struct CommunitymapConf_t;
struct TaskState;

// What the map tells the panel of a talk, which it opens by its tag.
struct NpcTalkPanel {
    virtual ~NpcTalkPanel() = default;
    virtual void loadData(int npcId, std::vector<TaskState> tasks) = 0;
};

class CmtMap : public Layer {
public:
    static constexpr int npcPriority = -7;

    // After a battle the hero stands where he stood before it.
    static CmtMap* create(const CommunitymapConf_t& town, bool isFromMission);

    CmtHero* getHero() const { return hero; }  // null when the player's kind has no figure
    Node* getGround() const { return ground; } // as large as the street; all who walk are its children
    float getWalkLimit() const { return walkLimit; }
    void setWalkLimit(float x) { walkLimit = x; } // touches beyond it, also on an NPC, do nothing
    void resetWalkLimit();

    // Walks to an NPC and talks, or to a gate and passes it. The town's own hundred, which is neither, stands
    // for the mission that the player is being led to.
    void onCallNpcID(int id);
    void heroGoOtherCity(bool toPrevious);

    // Leaves for that town, or tells the player which level it takes and answers false.
    static bool travelTo(unsigned townId);

    void playEffect(const std::string& file); // in place of the one before
    void stopEffect();

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;

private:
    CmtMap(const CommunitymapConf_t& town, bool isFromMission);
    void onExit() override;

    void createNPC(int id);
    void createGate(int id);
    void createHero(bool isFromMission);
    void dressHero();
    void showFindRoad(const bool* shown);
    void createPartner();
    void addWeather(const std::string& effect);

    void update(float seconds);
    void followHero();
    void heroGo(Point to);
    void reportAnew();
    void uploadMyPostion();

    void onCallNpc(Node* npc);
    void chatNpc(Node* npc);
    void talkTo(Node* npc);
    void openMissionOfTask(int townId);

    void createOtherHeros();
    void updateOtherHeros();
    void showOrHideOtherHeros();
    void showCmtHeroInfo(Point touched);
    void onFriendAsked(const bool* toBlackList);

    const int communityId;
    Node* const ground = addChild(Node::create());
    Node* const front = addChild(Node::create()); // nearer, and so passes faster
    float walkLimit = 0;

    CmtHero* hero = nullptr;
    Weak<CmtPartner> partner;
    std::map<int, Node*> npcs;           // and gates, by id
    std::map<unsigned, CmtHero*> others; // by user id
    Weak<Node> clickMark;

    Point uploaded;
    Audio::EffectId voice = 0;
    std::deque<Observer> observers;
};
