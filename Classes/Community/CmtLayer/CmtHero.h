// A player's figure: his name, VIP level and title above him, the aura of his robe, and the sword that he
// rides. The town's map makes it walk; panels show it standing.
//
//     stand->addChild(CmtHero::create(roleId, nickname, {80, 10}, false));
#pragma once

#include "Community/CmtLayer/CmtWalker.h"

class Label;

class CmtHero : public CmtWalker {
public:
    static constexpr float farthestY = 300; // where the street ends

    // Null for a unit that has no figure. The player's own name is green.
    static CmtHero* create(unsigned unitId,
                           const std::string& name,
                           Point position,
                           bool isSelf,
                           int vipLevel = 0,
                           int equipLook = 0,
                           int titleIndex = 0);

    // Walking. On reaching a `target` he posts "CHAT_NPC_MSG" with it. True when the point lay beyond the
    // street, and he goes only to its edge.
    bool runing(Point to, Node* target = nullptr);
    void updateHero(float seconds);
    void playrun() override;   // a rider keeps standing
    void playstand() override; // where he is
    Point getGoal() const { return goal; }
    bool isOnHisWay() const { return goal != position; }

    // His looks. Each does nothing when nothing changes; 0 takes the thing away.
    void setName(const std::string& text);
    void setVIPLV(int level);
    void setEquip(int look); // 1 to 3
    void setupFlySword(int level);
    void refreshHT(int index);
    void showFindRoad(bool shown); // says that he walks by himself
    void setFlipX(bool facesLeft) override;

    int runSecond = 0; // for the map: its ticks since he last set off

private:
    CmtHero(const UnitResource_t& unit, bool isSelf);

    void showPose() override;
    void stackSigns();

    const bool isSelf;
    Point goal;
    Weak<Node> target;

    int equipLook = 0, swordLevel = 0, titleIndex = 0;
    Sprite* const aura;
    Weak<Sprite> sword;

    // Above his head, from the bottom up.
    Label* nameLabel = nullptr;
    Label* vipLabel = nullptr;
    Weak<Node> title;
    Label* findRoadMark = nullptr;
};
