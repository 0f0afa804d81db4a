// The scenery of a fight. Its four layers are children of the world, and the units stand between them.
#pragma once

#include "engine/node.h"

struct SceneConf_t;
struct SceneLayer_t;

// One layer: a row of pictures.
class BattleSubBGNode : public Node {
public:
    static BattleSubBGNode* createNearScene(const SceneLayer_t& layer); // null without a picture

    void slideWith(float view, float mapLength);
    void recreateBackGround(float speed); // runs on by itself, as an endless band

private:
    explicit BattleSubBGNode(const SceneLayer_t& layer);

    const float width; // that it slides by; its content size is what its pictures take
};

class BattleMap {
public:
    BattleMap(Node& world, const SceneConf_t& scene, float highestLift = 0); // starts its music too

    float getBattleMapLength() const;
    void resetBackGroud(); // each frame, after the camera
    void convertoBlack(float seconds);

private:
    Node& world;
    const SceneConf_t& scene;
    BattleSubBGNode *const farLayer, *const midLayer, *const landLayer, *const nearLayer; // each may be null
};
