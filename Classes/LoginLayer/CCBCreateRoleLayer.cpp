// Another way to pick a hero: the three stand on a carousel, and the one in front is chosen. Nothing in the
// game opens it.
#include "LoginLayer/RoleCreationPanel.h"
#include "engine/timers.h"

#include <cmath>
#include <numbers>

class CCBCreateRoleLayer : public LayoutPanel<CCBCreateRoleLayer, RoleCreationPanel> {
public:
    static constexpr auto layoutFile = "CCBLoginResource/CCBCreateRoleLayer.ccbi";

private:
    CCB_NUMBERED(Sprite, Role, 0, 2) // by type, about their parent's origin
    CCB_NODES(Sprite, spr_role_desc)
    CCB_NODES(ControlButton, BtnLeft, BtnRight)
    CCB_SELECTORS(onLeft, onRight)

    void loadLayer() override;
    void onLeft() { turn(-1); }
    void onRight() { turn(+1); }
    void turn(int steps);
    void update();
    void arrange();

    int direction = 0;
    int turnLeft = 0; // of a quarter turn, in degrees
};

CCB_PANEL(CCBCreateRoleLayer)

namespace {

constexpr Size halfAxes{250, 60};
constexpr int quarter = 90, degreesPerFrame = 6;

// The chosen one is in front, at 90°; the next type waits to its right, and the one before to its left.
float angleOf(int type, int chosen) { return std::array{90, 0, 180}[(type - chosen + 3) % 3]; }
int stepped(int type, int steps) { return (type - 1 + steps + 3) % 3 + 1; }

} // namespace

void CCBCreateRoleLayer::loadLayer() {
    RoleCreationPanel::loadLayer();
    arrange();
}

void CCBCreateRoleLayer::turn(int steps) {
    roleType = stepped(roleType, steps);
    RoleType->setPicture(HeroKind::of(roleType).title);
    spr_role_desc->setPicture(HeroKind::of(roleType).motto);

    direction = steps;
    turnLeft = quarter;
    BtnLeft->enabled = BtnRight->enabled = false;
    schedule(this, &CCBCreateRoleLayer::update, everyFrame());
}

void CCBCreateRoleLayer::update() {
    turnLeft -= degreesPerFrame;
    arrange();
    if (turnLeft > 0) return;

    unschedule(this, &CCBCreateRoleLayer::update);
    BtnLeft->enabled = BtnRight->enabled = true;
}

void CCBCreateRoleLayer::arrange() {
    for (int type = HeroKind::flower; type <= HeroKind::spear; ++type) {
        const float goal = angleOf(type, roleType), start = angleOf(type, stepped(roleType, -direction));
        const float way = std::abs(goal - start) * direction; // from side to side it goes round the back
        const float angle = (goal - way * turnLeft / quarter) * std::numbers::pi_v<float> / 180;

        Sprite* const role = Role[type - 1];
        const float scale = 0.6f + 0.4f * (std::sin(angle) + 1) / 2;
        const auto grey = static_cast<std::uint8_t>(scale * scale * 255);
        role->position = {halfAxes.width * std::cos(angle), -halfAxes.height * std::sin(angle)};
        role->setScale(scale);
        role->color = {grey, grey, grey};
        role->setZOrder(grey);
    }
}
