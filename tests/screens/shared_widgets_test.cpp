// The widgets that panels share, played through the two example panels against the local server.

#include "Community/Control/ClaimButton.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/RewardSlots.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Bag.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "engine/clock.h"
#include "tests/support/Player.h"
#include "tests/support/online/OnlineGame.h"
#include "tools/gallery/SampleStage.h"

namespace {

using testing::ElementsAre;
using enum ClaimState;

// Each test starts with this purse, and the amounts below build on it: 128,400 silver less a price
// of 50,000 gives 78,400, and 860 gold is the exact limit for a price.
struct SharedWidgets : SampleStage, OnlineGame {
    SharedWidgets() {
        logIn([](Server::Role& role) {
            role.silver = 128'400;
            role.gold = 860;
            role.prestige = 410;
            role.power = 5200;
        });
    }

    Node* open(const char* panel) { return show(CCBDefine::createCCBNode(panel)); }

    // Searches the nodes anew on each call and keeps their order, so an index such as [1] names
    // the same button here as in claims().
    template <class T> static std::vector<T*> all() {
        std::vector<T*> found;
        for (Node* node : Player::nodes()) {
            if (auto* one = dynamic_cast<T*>(node)) found.push_back(one);
        }
        return found;
    }

    static bool shows(const std::string& kind) {
        return std::ranges::count(Player::nodes(), kind, Player::kindOf) > 0;
    }

    static std::vector<ClaimState> claims() {
        std::vector<ClaimState> states;
        for (const ClaimButton* button : all<ClaimButton>()) states.push_back(button->getState());
        return states;
    }

    // Player::tap() would wait for the server's answer.
    static void tap(const Node* node) { Stage::tapOn(node); }

    // The server has no rule for the gifts of the example.
    void grant(u32 recipe) { server.reply(Cmd::swap, {.recipe_id = recipe}); }

    Player player;
};

TEST_F(SharedWidgets, AGiftIsClaimedByItsOwnReply) {
    open("ExampleGifts");
    ASSERT_THAT(claims(), ElementsAre(claimed, claimable, notYet, notYet, notYet));
    const auto hasBadge = [&] { return player.find("Renown")->getChildByTag(2048)->visible; };
    EXPECT_TRUE(hasBadge());

    player.tap(all<ClaimButton>()[2]);
    EXPECT_TRUE(player.sees("You have not earned this yet."));

    // The answer is laid ready before the tap. The three posts after it belong to another command,
    // another recipe and a refusal of something else, so none may turn the gift to claimed;
    // settle() then brings the reply to recipe 3161.
    grant(3161);
    tap(all<ClaimButton>()[1]);
    post("SWAPCOMPLETE_NOTE", cli_user_use_item_out{});
    post("SWAPCOMPLETE_NOTE", cli_user_swap_out{.recipe_id = 1});
    post("REFUSED_NOTE", Refusal{Cmd::useItem, 7});
    EXPECT_EQ(claims()[1], claimable);

    settle();
    EXPECT_EQ(claims()[1], claimed);
    EXPECT_FALSE(hasBadge());
}

TEST_F(SharedWidgets, TabsChangeThePageAndTimeEndsTheOffer) {
    open("ExampleGifts");
    EXPECT_TRUE(player.sees("Ends in 1d 02:00:00"));
    player.tap("Lantern festival");
    EXPECT_TRUE(player.sees("Nothing here today."));
    player.tap("Training");
    EXPECT_THAT(claims(), ElementsAre(claimable, notYet));

    // The offer runs 26 hours. All but 61 seconds pass here, which leaves 00:01:01, and the second
    // advance ends it. The step after each lets the panel read the clock.
    Clock::advance(26 * 3600 - 61);
    player.step(0.2);
    EXPECT_TRUE(player.sees("Ends in 00:01:01"));
    Clock::advance(61);
    player.step(0.2);
    EXPECT_THAT(claims(), ElementsAre(expired, expired));
}

TEST_F(SharedWidgets, AListScrollsFromItsButtonsAndHidesNoneOfThePanels) {
    const Weak<Node> panel = open("ExampleGifts");
    const Point button = all<ClaimButton>()[2]->getWorldBox().centre();
    player.drag(button, button + Point{0, 260});
    player.step(1);
    EXPECT_GT(all<ClaimButton>()[2]->getWorldBox().y, button.y + 150);
    // The drag began on a button, and its message would show that the button took the release for
    // a tap.
    EXPECT_FALSE(player.sees("You have not earned this yet."));

    const Node* const window = player.find("Tabs")->getParent();
    player.tap(window->getWorldBox().at(Anchor::topRight) -
               Point{25, 25}); // over the rows that have scrolled away
    // The tap passed the rows that are clipped away and closed the panel, which empties the Weak
    // pointer.
    EXPECT_EQ(panel, nullptr);
}

TEST_F(SharedWidgets, APurchaseIsSentOnceAndPaidOnlyWhenItSucceeds) {
    open("ExampleMarket");
    const std::vector<QzButton*> buy = all<QzButton>();
    Label* const silver = player.find<Label>(UserData::getShortNum(128'400));
    const Color resting = silver->color;

    // Result 1 refuses the purchase. While the first tap waits for it, the next two send nothing,
    // not even the one on the other button, and the success posted afterwards answers no open
    // request and costs nothing.
    server.script(Cmd::swap, {.result = 1});
    tap(buy[0]), tap(buy[0]), tap(buy[1]);
    settle();
    EXPECT_EQ(server.requests(Cmd::swap).size(), 1u);
    post("SWAPCOMPLETE_NOTE", cli_user_swap_out{.recipe_id = 21001});
    EXPECT_EQ(user.getyxb(), 128'400u);

    tap(buy[0]);
    settle();
    EXPECT_EQ(kept().silver, 78'400u);
    EXPECT_EQ(silver->text, "78400");
    // The colour marks the payment only for a while and must come back to resting, the value read
    // before.
    EXPECT_EQ(silver->color, Colors::red);
    Stage::seconds(1.2);
    EXPECT_EQ(silver->color, resting);
    EXPECT_TRUE(silver->visible);
}

TEST_F(SharedWidgets, APanelThatClosesWhileItWaitsHoldsNobodyUp) {
    Node* const market = open("ExampleMarket");
    grant(21001);
    tap(all<QzButton>()[0]);
    // The panel goes before its reply has come. If its request stayed on as the one being waited
    // for, the claim below would be held back.
    market->removeFromParent();
    endFrame();

    open("ExampleGifts");
    grant(3161);
    tap(all<ClaimButton>()[1]);
    settle();
    EXPECT_EQ(claims()[1], claimed);
}

TEST_F(SharedWidgets, WhatIsLackingLeadsToMore) {
    EXPECT_TRUE(checkPrice({ItemId::gold, 860}));
    // Gold is added up over the list: 800 and 61 are 861, one more than there is, though either
    // alone could be paid.
    EXPECT_FALSE(checkPrices({{ItemId::gold, 800}, {ItemId::silver, 1}, {ItemId::gold, 61}}));
    EXPECT_TRUE(shows("GoldGuideMessageBox"));

    EXPECT_TRUE(checkPrice({ItemId::silver, 100'000}));
    EXPECT_FALSE(shows("CCBGetGuideLayer"));
    EXPECT_FALSE(checkPrice({ItemId::silver, UINT32_MAX}));
    EXPECT_TRUE(shows("CCBGetGuideLayer"));

    EXPECT_FALSE(checkPrice({10002, 100'000}));
    EXPECT_TRUE(player.sees("Not enough: " + GameData::getItem(10002)->item_name + "."));
}

TEST_F(SharedWidgets, RewardsStayInTheirBoxHoweverMany) {
    RewardSlots* const slots = RewardSlots::create({300, 140}, 0);
    // An id that gets no view: with count at 1 the list holds two entries, and one view is
    // expected.
    std::vector<item_unit_t> items{{999'999, 1}};
    for (std::size_t count = 1; count <= 14; ++count) {
        items.push_back({10002, 2});
        slots->show(items);
        const std::vector<Node*> views = slots->getChildren();
        ASSERT_EQ(views.size(), count);
        for (const Node* view : views) {
            const Rect box = view->getBoundingBox();
            EXPECT_TRUE(slots->getBounds().contains(box.origin()) &&
                        slots->getBounds().contains(box.at(Anchor::topRight)));
            // Each box meets itself, so one hit means that no other overlaps it.
            EXPECT_EQ(std::ranges::count_if(
                          views, [&](const Node* other) { return other->getBoundingBox().intersects(box); }),
                      1);
        }
    }
}

} // namespace
