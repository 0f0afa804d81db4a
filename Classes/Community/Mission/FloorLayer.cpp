/*
 * Builds the column once, in the constructor: five floors, each with its pictures and an empty
 * number sign, and then the hero. Afterwards resetFloorLayer() changes only the texts of the
 * signs, through the labels kept in `numbers`.
 */
#include "Community/Mission/FloorLayer.h"

#include "Community/CmtLayer/CmtHero.h"
#include "Controlls/Placement.h"
#include "UserData.h"
#include "engine/sprite.h"

static constexpr Size floorSize{360, 321};
static constexpr int heroFloor = 1; // from below

FloorLayer::FloorLayer(int stage) {
    // The lowest floor lies at -321, the hero's at 0 and the highest at 963.
    for (int index = 0; index < std::ssize(numbers); ++index)
        numbers[index] = addFloor(stage, {0, float(index - heroFloor) * floorSize.height});
    addHero();
    resetFloorLayer(1);
}

Label* FloorLayer::addFloor(int stage, Point middle) {
    const bool top = stage == 2;
    const Point half{floorSize.width / 2, 0};
    place(this, Sprite::create(top ? "tower/tower_floor_top.png" : "tower/tower_floor.jpg"), middle);
    place(this, Sprite::create(top ? "tower/left_top.png" : "tower/left.png"), middle - half, Anchor::right);
    place(this, Sprite::create(top ? "tower/right_top.png" : "tower/right.png"), middle + half, Anchor::left);

    const Point sign = middle + Point{0, 62};
    addNinePatch(this, top ? "tower/txt_background_top.png" : "tower/txt_background.png", 14, sign, {76, 40});
    return addLabel(this, "", 22, sign, Colors::gold);
}

void FloorLayer::addHero() {
    const u32 unitId = UserData::sharedInstance()->hero->roleId;
    CmtHero* const hero = addChild(CmtHero::create(unitId, "", {0, 36 - floorSize.height / 2}, true));
    if (!hero) return;
    hero->setScale(0.8f);
    hero->setFlipX(true);
}

// Counts up from one below the given floor. 7 gives the signs 6 to 10, and 1 gives an empty sign
// and then 1 to 4, since numbers below 1 are not shown.
void FloorLayer::resetFloorLayer(int floor) {
    for (int number = floor - heroFloor; Label * sign : numbers) {
        sign->text = number > 0 ? std::to_string(number) : "";
        ++number;
    }
}
