#include "BattleScene/Results/CCBComboRaise.h"

#include "UserData.h"
#include "Utility/FormatText.h"
#include "engine/actions.h"

CCB_PANEL(CCBComboRaise);

static constexpr double recordFanfare = 1.3;

// The row swings out to one side, round to the other's place, and settles there.
static void swingRow(Node* row, Point goal, float side) {
    const Point bend = (row->position + goal) / 2 + Point{65 * side, 0}, nudge{-10 * side, 0};
    row->runAction(Act::sequence({Act::delay(recordFanfare),
                                  Act::moveBy(0.2, nudge),
                                  Act::moveBy(0.1, -nudge),
                                  Act::curveTo(0.5, bend, bend, goal),
                                  Act::moveBy(0.1, nudge),
                                  Act::moveBy(0.2, -nudge)}));
}

void CCBComboRaise::setContent(int combo, const std::string& holder, int oldRecord, Callback<> onClosed) {
    closed = std::move(onClosed);

    const UserData& user = *UserData::sharedInstance();
    LblMyName->text = user.nickname;
    LblMyCombo->text = std::to_string(combo);
    LblYourName->text = holder;
    LblYourCombo->text = std::to_string(oldRecord);

    const std::string portrait = formatText("CCBCommunityResource/role_sprite_%d.png", user.hero->roleId);
    MyPortrait->setPicture(portrait);
    YourPortrait->setPicture(portrait);
    YourPortrait->visible = holder == user.nickname; // of another the server does not say what he looks like

    Light->setScale(0);
    Light->runAction(Act::sequence(
        {Act::scaleTo(0.2, 2.2f), Act::scaleTo(0.1, 2), Act::rotateBy(1, 90), Act::removeSelf()}));
    Over->visible = false;
    Over->runAction(Act::sequence({Act::delay(0.3), Act::show(), Act::delay(1), Act::removeSelf()}));

    Node* const mine = MyPortrait->getParent();
    Node* const his = YourPortrait->getParent();
    if (!mine || !his) return;
    swingRow(mine, his->position, -1);
    swingRow(his, mine->position, 1);
}

void CCBComboRaise::onClose() {
    closed();
    removeFromParent();
}
