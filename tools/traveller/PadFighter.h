// Fights by the pads, as somebody does who has understood them and no more: one thumb walks to the nearest
// foe, the other strikes, casts what is ready, and takes a medicine when it is nearly too late. He never
// rolls. A clumsy one only walks up and strikes.
#pragma once

#include <optional>

class BattleMapUnits;
class BattleUnitSprite;
class Driver;
class Node;
class QzScaleButton;

class PadFighter {
public:
    PadFighter(Driver& driver, bool isClumsy) : driver(driver), isClumsy(isClumsy) {}

    void glance(const BattleMapUnits& world, Node& hud); // and moves his thumbs accordingly
    void letGo();

    // From the hero to the nearest thing on the screen that asks for a blow; negative to his left.
    static std::optional<float> wayToNearestFoe(const BattleMapUnits& world);
    static bool tapIfReady(Driver& driver, const QzScaleButton* pad);

private:
    struct Thumb {
        int finger;
        const Node* pad = nullptr; // that it holds down
    };

    void hold(Thumb& thumb, const Node* pad); // null lifts it

    Driver& driver;
    const bool isClumsy;
    Thumb left{1}, right{2};
};
