// A figure that stands or runs, with its shade. Its position is that of its feet. Walkers go in straight
// lines, and on a map the lower one stands in front.
#pragma once

#include "engine/node.h"

class Sprite;
struct UnitResource_t;

class CmtWalker : public Node {
public:
    static constexpr float speed = 600; // points a second
    static int depthAt(float y) { return int(1000 - y); }

    bool isRunning() const { return pose == Pose::running; }
    virtual void playrun() { takePose(Pose::running); }
    virtual void playstand() { takePose(Pose::standing); }

    virtual void setFlipX(bool facesLeft);
    void setOpacity(std::uint8_t value);

protected:
    enum class Pose { none, standing, running };

    // Loads the unit's sheets. Null for one that has no figure.
    static const UnitResource_t* loadUnit(unsigned unitId);
    explicit CmtWalker(const UnitResource_t& unit);

    virtual void showPose(); // from its first frame
    float getHeight() const;
    void stepTowards(Point goal, float distance);

    const UnitResource_t& unit;
    Sprite* const shade;
    Node* const figure; // all that leaves the ground with it
    Sprite* const body;

private:
    void takePose(Pose wanted);

    Pose pose = Pose::none;
};
