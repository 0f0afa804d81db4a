// A town's street in its weather. The player's hero walks to where he touches it, and the view follows.
#pragma once

#include "engine/layer.h"

class CmtHero;
struct CommunitymapConf_t;

class CmtMap : public Layer {
public:
    static CmtMap* create(const CommunitymapConf_t& town, bool isFromMission);

    CmtHero* getHero() const { return hero; } // null when the player's kind has no figure

    bool touchBegan(const Touch& touch) override;
    void touchMoved(const Touch& touch) override;

private:
    CmtMap(const CommunitymapConf_t& town, bool isFromMission);

    void createHero(bool isFromMission);
    void addWeather(const std::string& effect);
    Point placeToStand(Point wanted) const;
    void followHero();

    Node* const ground = addChild(Node::create());
    Node* const front = addChild(Node::create()); // nearer, and so passes faster
    CmtHero* hero = nullptr;
};
