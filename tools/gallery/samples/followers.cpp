/*
 * Opens the follower panels on the sample player's data and, where a sample needs a later state,
 * taps their buttons as a player would. Most samples go through showHub, which enlarges the
 * company, creates the hub and picks a tab, in that order, so the hub is built on the enlarged
 * data. The extra followers go into the shared user data, while the counts and atlas are handed to
 * the stage as answers to commands.
 */
#include "Community/Follower/CCBFollowerLayer.h"
#include "Community/Follower/CCBFollowerLvUpLayer.h"
#include "Community/Follower/CardPickers.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Activity.h"
#include "Network/Messages/Bag.h"
#include "Network/Messages/Follower.h"
#include "UserDataEx.h"
#include "engine/control_button.h"
#include "tools/gallery/SampleStage.h"

using Hub = CCBFollowerLayer;

// Twins, parts for a synthesis, fragments and notes beside what the sample player has.
static void growCompany(SampleStage& stage) {
    // Bound by reference: with a plain auto the insert would fill a copy and the shared list would
    // stay as it was.
    auto& followers = UserDataEx::shareInstance()->followers;
    // This appends without looking for records already there, so a second call in the same sample
    // would add 4 to 7 again.
    followers.insert(
        followers.end(),
        {{4, 60001, 700, 0, 1}, {5, 60014, 2400, 0, 2}, {6, 60069, 9000, 5, 4}, {7, 60137, 0, 0, 1}});
    stage.answer(Cmd::countItems, {{{101000, 55}, {102000, 9}, {102001, 12}, {102002, 4}, {102015, 6}}});
    // The first collected word has bits 0, 1 and 5 set, the second has bit 2, and claimed has bit
    // 0.
    stage.answer(Cmd::getAtlas, {.collected = {0b0010'0011, 0b0100}, .claimed = {0b1}});
}

static Hub* showHub(SampleStage& stage, Hub::Tab tab) {
    growCompany(stage);
    Hub* const hub = stage.show(Hub::create());
    hub->onSelectTab(tab);
    return hub;
}

// Walks the tree depth first and taps each button of that name, not just the first. A button's
// children are fetched after its tap, so what the tap puts beneath it is searched as well.
static void tapNamed(Node* branch, const std::string& name) {
    if (auto* const button = dynamic_cast<ControlButton*>(branch); button && button->name == name)
        button->tap();
    for (Node* const child : branch->getChildren()) tapNamed(child, name);
}

SAMPLE(CCBFollowerLayer) { showHub(stage, Hub::attributeTab); }
SAMPLE(CCBFollowerAttribute) { showHub(stage, Hub::attributeTab)->showFollower(1); }
SAMPLE(FollowerWhoHelps) { showHub(stage, Hub::attributeTab)->showFollower(2); }
SAMPLE(CCBFollowerSkill) { showHub(stage, Hub::skillTab); }
SAMPLE(CCBFollowerQuality) { showHub(stage, Hub::qualityTab); }
SAMPLE(CCBFollowerCombine) { showHub(stage, Hub::combineTab); }
SAMPLE(CCBFollowerMap) { showHub(stage, Hub::mapTab); }
SAMPLE(CCBFollowerSynthesis) { showHub(stage, Hub::synthesisTab); }

SAMPLE(FollowerPromotion) {
    // The three taps depend on their order. Each starts again from the hub, so it can find buttons
    // that the tap before it has added below.
    Hub* const hub = showHub(stage, Hub::qualityTab);
    tapNamed(hub, "manCardBtn");
    tapNamed(hub, "BtnCard");
    tapNamed(hub, "confirmBtn");
}

SAMPLE(CCBFollowerHelperSelectorLayer) {
    growCompany(stage);
    stage.show(CCBFollowerHelperSelectorLayer::create())->setBattlePos(followerHelpsHero);
}

SAMPLE(CCBFollowerLvUpLayer) {
    growCompany(stage);
    auto* const panel = stage.show(CCBFollowerLvUpLayer::create());
    panel->setManCard(1);
    tapNamed(panel, "oneAddBtn");
}

SAMPLE(CCBShowFollowInfo) { QzTopLayer::getInstance()->showFollowerInfo(60069, -1); }
SAMPLE(FollowerComparison) { QzTopLayer::getInstance()->showFollowerInfo(60137, 60138); }

SAMPLE(CCBFollowerGetLayer) {
    stage.answer(Cmd::getEventCount,
                 {.event_id = DailyEvent::firstFollowerDraw, .value_b = 425, .value_c = 2});
    stage.show(CCBDefine::createCCBNode("CCBFollowerGetLayer"));
}

SAMPLE(CCBFollowerGetResult) {
    // draw_count is not derived from the list: the loop below pushes ten cards, and the two must
    // be changed together. Repeated ids such as 69001 stay separate entries.
    cli_user_follower_draw_card_out ten = {.draw_kind = 1, .draw_count = 10};
    for (const u32 itemId : {102001, 69001, 101000, 102004, 69002, 69001, 102000, 102006, 101000, 102002})
        ten.cards.push_back({itemId, 3});
    // The answer has to be in place before the tap below asks for a draw.
    stage.answer(Cmd::drawFollower, ten);
    stage.settlingTime = 7;
    tapNamed(stage.show(CCBDefine::createCCBNode("CCBFollowerGetLayer")), "btnGet10_1");
}
