// What all features lean on, in the running game.

#include "Community/Control/EnergyOffer.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/QzTopLayer.h"
#include "Network/AskCounts.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/VipConf.h"
#include "Utility/ForeignText.h"
#include "tests/support/launched/LaunchedGame.h"

namespace {

// Adds nothing to the launched game and only gives these stories a suite of their own. The first
// three enter the town; the last needs no more than the text helpers.
struct CommonGround : LaunchedGame {};

TEST_F(CommonGround, ARewardShowsItsIconsAfterAPanelWasOpen) {
    enterTown();
    game.showLayerWithMenuType(MenuTag::settings, ShowSubLayerType::fresh)->removeFromParent();
    player.step(0.1);

    // Nothing is expected of 999'999, but its entry must not keep the one after it from being
    // shown.
    QzTopLayer::getInstance()->ShowAwardLayer({{21001, 2}, {999'999, 1}, {60001, 1}}, false);
    player.step(1);
    EXPECT_TRUE(player.sees("Whetstone"));
    EXPECT_TRUE(player.sees(GameData::getItem(60001)->item_name));
    player.tap("btnGet");
    EXPECT_FALSE(player.find("sprBg"));
}

TEST_F(CommonGround, EnergyIsOfferedUpToTheDaysLimit) {
    enterTown([](Server::Role& role) { role.gold = 5000; });
    const u32 allowed = GameData::getVipFunction(0, vipEnergyPurchases);
    // Each purchase has to be counted before the next offer, so that the offer after the last
    // allowed one meets the limit.
    for (u32 bought = 1; bought <= allowed; ++bought) {
        offerEnergy();
        player.tap("OK");
        ASSERT_TRUE(player.waitUntil([&] { return user.getBuyEneryCount() == bought; }));
    }
    offerEnergy();
    EXPECT_TRUE(player.seesPartly("no more energy today"));
    EXPECT_EQ(user.getGold(), server.role(user.userId).gold);
}

TEST_F(CommonGround, CountsOutsideTheBagAreKnownOnceAskedForAndFollowTheBag) {
    constexpr u32 shard = 100033;
    enterTown();
    OnlineManager::sharedManager()->userCheatItem(shard, 3);
    // The server has the shards already, but a count outside the bag is unknown until it is asked
    // for, and unknown means that he cannot pay.
    EXPECT_FALSE(canPay({shard, 1}));
    askOutsideCounts({shard});
    ASSERT_TRUE(player.waitUntil([] { return canPay({shard, 3}); }));

    OnlineManager::sharedManager()->userCheatItem(shard, 2);
    // Only the bag is fetched here, yet the shard's count has to follow: 3 + 2 = 5, and the check
    // against 6 shows that it is no more.
    OnlineManager::sharedManager()->userGetPackageToOnline();
    EXPECT_TRUE(player.waitUntil([] { return canPay({shard, 5}); }));
    EXPECT_FALSE(canPay({shard, 6}));
}

TEST_F(CommonGround, AnotherPlayersTextIsOnlyText) {
    // Dollar signs become full-width ones and a bare icon name gets a space, so neither can act as
    // markup. Each control character turns into one space, and each byte of the cut-off character
    // into one question mark.
    for (const auto& [written, shown] : std::vector<std::pair<std::string, std::string>>{
             {"$GOLD_ICON$%s%n", "＄GOLD_ICON＄%s%n"},
             {"GOLD_ICON", "GOLD_ICON "},
             {"a\nb\r\tc", "a b  c"},
             {"云\xE4\xBA", "云??"},
         }) {
        // The label's own $ signs enclose the foreign text and vanish when shown; one left in that
        // text would end the coloured part early.
        const auto* const label =
            ColorLabelTTF::createParagraph("<$" + fitToShow(written) + "$>", 20, {}, {Colors::green});
        EXPECT_EQ(label->shownText(), "<" + shown + ">");
    }
}

} // namespace
