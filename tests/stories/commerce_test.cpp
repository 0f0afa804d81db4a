// Buying gold, the gifts and funds that it opens, the shops and the chests.

#include "Community/Control/ClaimRow.h"
#include "Community/Control/StuffTips.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Controlls/GoodsCountMessageBox.h"
#include "Global.h"
#include "Network/Messages/Bag.h"
#include "Network/Messages/Shop.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/VipConf.h"
#include "Rules/CommerceRules.h"
#include "Rules/CostFormulas.h"
#include "Rules/Limits.h"
#include "engine/clock.h"
#include "engine/touches.h"
#include "localserver/Heroes.h"
#include "platform/PluginChannel.h"
#include "platform/SDKInterface.h"
#include "tests/support/FakeKit.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

#include <fmt/format.h>

namespace {

using Server::Role;

// The item ids that the stories put into the bag or count there. A day is in seconds, 24 * 3600 =
// 86400, as server.advanceTime takes it.
constexpr u32 bun = 10003, woodenChest = 10091, woodenKey = 10092, ruby = 20701, day = 24 * 3600;

// Two copies of the player are compared here: user is what the running game knows, and stored() is
// what the server holds. A story calls enterWithGold first, then opens windows and taps, or passes
// the windows by and sends a request itself through changesThePurse.
struct Commerce : LaunchedGame {
    // The numbers go to onSelectTab as they are, so they have to match the tabs of the activity
    // window.
    enum Page { firstGift = 4, dailyGift = 6, freshmanFund = 7, levelFund = 8, secondGift = 10 };

    // Every menu is open to him, his bag is empty, and he has never paid.
    void enterWithGold(u32 gold, const Prepare& prepare = {}) {
        // The order matters: makeVeteran comes first so that the bag and the payments can be
        // emptied after it, and prepare comes last so that a story may overrule it all, as with
        // buy_gold for a VIP level. Without a prepare the default is empty and must not be called.
        enterTown([&](Role& role) {
            Server::makeVeteran(role);
            role.stacks.clear();
            role.gold = gold;
            role.buy_gold = role.buy_gold_spec = 0;
            if (prepare) prepare(role);
        });
    }

    // The payments that a level needs. Put into role.buy_gold, they bring the player to that VIP
    // level.
    static u32 goldForVip(int level) { return GameData::getVipFunction(level, vipNeedGold); }
    // Returns a copy, so a Role taken before a request keeps its old values for comparison.
    Role stored() { return server.role(user.userId); }

    // Other windows are removed first, so that a name tapped later is found in this one. The
    // replies are taken in before the half second in which the window can show them.
    Node* open(kUIMenuTag tag) {
        game.removeAllSubLayersAndResetHero();
        Node* const panel = game.showLayerWithMenuType(tag, ShowSubLayerType::fresh);
        settle();
        player.step(0.5);
        return panel;
    }

    // The cast is to a reference, so a window that is no RoutedPanel throws std::bad_cast at once
    // and no tab is chosen.
    void openPage(Page page) { dynamic_cast<RoutedPanel&>(*open(MenuTag::activityWindow)).onSelectTab(page); }

    // Here time passes before settle(), unlike in open(), so that what the tap sets off has begun
    // when the replies are awaited.
    void tapAndSettle(const std::string& what) {
        player.tap(what);
        player.step(0.5);
        settle();
    }

    // Leaves the recharge window open, so a story that wants another page has to open it again
    // afterwards. Once a kit with tills is set, the purchase still waits for a tap on a btnPay
    // button.
    void pay(u32 product) {
        open(MenuTag::recharge);
        tapAndSettle("btnBuyGold" + std::to_string(product));
        player.step(1);
        settle();
    }

    // Sends without any window and compares the server's gold and silver before and after. False
    // means that neither has moved; a reward of items alone would also read as false.
    template <class Send> bool changesThePurse(Send send) {
        const Role before = stored();
        send(*OnlineManager::sharedManager());
        settle();
        return stored().gold != before.gold || stored().silver != before.silver;
    }

    // This is a real claim and not a mere question: when it returns true the reward has been
    // handed out, and the same call then finds it taken.
    bool isGranted(u32 type, u32 id) {
        return changesThePurse([=](OnlineManager& online) { online.userGetPlatformBonusToOnline(type, id); });
    }
};

TEST_F(Commerce, AProductBringsThreeTimesItsGoldOnceAndThenItsBonus) {
    enterWithGold(0);
    pay(1);
    // Product 1 is worth 60 gold: the first purchase brings 3 * 60 = 180, the second a plain 60,
    // which makes 240.
    EXPECT_EQ(user.getGold(), 180u);
    EXPECT_EQ(user.getVipLevel(), 1);
    pay(1);
    EXPECT_EQ(user.getGold(), 240u);

    // The tripling is counted for each product by itself: product 3 still brings 3 * 980 = 2940
    // although product 1 has used up its own. Its second purchase brings 980 + 49, so he ends with
    // 240 + 2940 + 1029 = 4209.
    pay(3);
    EXPECT_TRUE(player.sees("and 49 more"));
    pay(3);
    EXPECT_EQ(user.getGold(), 240u + 3 * 980 + 980 + 49);
    EXPECT_EQ(user.ex->rechargeFlags, stored().progress.recharge_flags);
    EXPECT_EQ(user.ex->newTarget, stored().progress.new_target);
    expectAgreement(server);
}

TEST_F(Commerce, GoldThatCouldNotBeKeptIsNotSold) {
    // Room is left for 100. A plain 60 would fit, but the first purchase brings 180, so the check
    // has to reckon with the tripled amount, and it has to do so before a bill is ordered.
    enterWithGold(Limits::mostHeld - 100);
    pay(1);
    EXPECT_THAT(server.requests(Cmd::orderBill), testing::IsEmpty());
}

TEST_F(Commerce, TheFirstGiftMakesWayForTheSecondWhichDoublesItsPayment) {
    enterWithGold(0);
    // Asked for before any payment, the gift must be refused by the server itself, whatever the
    // window shows.
    EXPECT_FALSE(isGranted(CommerceRules::giftType, CommerceRules::firstGiftId));
    pay(1);
    openPage(firstGift);
    tapAndSettle("BtnGet");
    expectAgreement(server);

    pay(2);
    openPage(secondGift);
    EXPECT_FALSE(player.sees("First top-up"));
    // Read after the payment, so that the difference is the gift alone. Product 2 is worth 300
    // gold, which the gift has to bring once more at least.
    const u32 before = user.getGold();
    tapAndSettle("BtnGet");
    EXPECT_GE(user.getGold(), before + 300);
    expectAgreement(server);

    // A new login rebuilds the player from the server's copy, so both gifts must be known there as
    // taken.
    logInAgain();
    open(MenuTag::activityWindow);
    EXPECT_FALSE(player.sees("First top-up"));
    EXPECT_FALSE(player.sees("Second top-up"));
}

TEST_F(Commerce, AnOfferThatHasLedToTheMallDoesNotOpenAgain) {
    enterWithGold(0);
    openPage(levelFund);
    // Shows that the offer was really open; without this the last check would also pass if the
    // page had never appeared.
    ASSERT_TRUE(player.find("BtnBuy"));
    tapAndSettle("BtnGuide");
    tapAndSettle("BtnClose");
    tapAndSettle("HTRecharge");
    EXPECT_FALSE(player.find("BtnBuy"));
}

TEST_F(Commerce, TheDailyGiftNeedsAPaymentOfItsOwnDay) {
    enterWithGold(0);
    // The date reads as year, month, day. The silver depends on the weekday, and the page has to
    // take that from this date and not from the local clock, or it would show Monday's amount.
    user.ex->lastLoginDate = 20260602; // a Tuesday where the server stands, and here still Monday
    openPage(dailyGift);
    EXPECT_TRUE(player.sees("X30000") && player.sees("X35000")) << "today's and tomorrow's silver";

    pay(1);
    openPage(dailyGift);
    tapAndSettle("BtnGet");
    EXPECT_TRUE(player.sees("Claimed"));
    expectAgreement(server);
    EXPECT_FALSE(isGranted(CommerceRules::giftType, CommerceRules::dailyGiftId));

    // Yesterday's payment no longer counts on the new day, so the claim fails until he has paid
    // again.
    server.advanceTime(day);
    EXPECT_FALSE(isGranted(CommerceRules::giftType, CommerceRules::dailyGiftId));
    pay(1);
    EXPECT_TRUE(isGranted(CommerceRules::giftType, CommerceRules::dailyGiftId));
}

TEST_F(Commerce, ABillReachesTheChosenTillWithItsOwnPrice) {
    // It is static because the channel is handed its address and lives on after the body of this
    // test.
    static FakeKit kit;
    PluginChannel::getInstance()->setKit(&kit);
    SDKInterface::getInstance()->init();
    enterWithGold(0);
    Global::_open_alipay = true;

    // Button and till numbers cross: btnPay1 leads to secondTill and btnPay2 to firstTill. The
    // second bill is made while the first is unanswered, so a price shared between them would show
    // up as a wrong 30 or 6.
    pay(2);
    tapAndSettle("btnPay1");
    pay(1);
    tapAndSettle("btnPay2");
    ASSERT_EQ(kit.secondTill.products.size(), 1u);
    ASSERT_EQ(kit.firstTill.products.size(), 1u);
    EXPECT_EQ(kit.secondTill.products[0].at("Product_Price"), "30");
    EXPECT_EQ(kit.firstTill.products[0].at("Product_Price"), "6");

    // The later bill is answered first, and cancelled. Only product 2 may then bring gold, 3 * 300
    // = 900, with nothing from the 180 of product 1.
    kit.firstTill.answer(PayResultListener::kPayCancel, kit.firstTill.products[0]);
    kit.secondTill.answer(PayResultListener::kPaySuccess, kit.secondTill.products[0]);
    player.step(0.5);
    settle();
    EXPECT_EQ(user.getGold(), 900u);
    expectAgreement(server);
}

TEST_F(Commerce, ThePackagesArrowsStopAtBothEndsAndItsButtonLeadsToTheProducts) {
    enterWithGold(0);
    open(MenuTag::rechargePackage);
    // The first tap to the left must stay on the lowest band, and the third to the right on the
    // highest. The last tap shows that the arrows still work after they have met an end.
    for (const auto& [arrow, band] : {std::pair{"BtnLeft", "100-200"},
                                      {"BtnRight", "200-500"},
                                      {"BtnRight", "500-1000"},
                                      {"BtnRight", "500-1000"},
                                      {"BtnLeft", "200-500"}}) {
        tapAndSettle(arrow);
        EXPECT_TRUE(player.sees(band)) << arrow;
    }
    tapAndSettle("BtnRecharge");
    EXPECT_TRUE(player.find("btnBuyGold1"));
}

TEST_F(Commerce, BelowVipThreeNoFundIsSold) {
    // 2000 gold would be enough, as both funds together cost 1500, so only the VIP level can be
    // the reason for the refusal.
    enterWithGold(2000, [](Role& role) { role.buy_gold = goldForVip(2); });
    openPage(levelFund);
    tapAndSettle("BtnBuy");
    EXPECT_TRUE(player.sees("Funds are sold from VIP 3 on."));
    EXPECT_FALSE(changesThePurse([](OnlineManager& online) { online.userBuyFundWithType(1); }));
}

TEST_F(Commerce, TheLevelFundPaysAtOnceAndTheFreshmanFundAfterItsDays) {
    enterWithGold(3000, [](Role& role) { role.buy_gold = goldForVip(3); });
    // The level fund comes last so that its page is still open for the claim below. Both cost 3000
    // - 1500 = 1500 gold.
    for (const Page page : {freshmanFund, levelFund}) {
        openPage(page);
        tapAndSettle("BtnBuy");
        tapAndSettle("OK");
    }
    EXPECT_EQ(user.getGold(), 1500u);
    EXPECT_FALSE(changesThePurse([](OnlineManager& online) { online.userBuyFundWithType(1); }));

    // The text is only a label within a row, so the search climbs from it to the ClaimRow around
    // it, or ends at null if there is none.
    Node* row = player.find("10");
    while (row && !dynamic_cast<ClaimRow*>(row)) row = row->getParent();
    ASSERT_TRUE(row);
    // The button is aimed at by its place in this one row, 88 in from the right edge.
    player.tap(row->getWorldBox().at(Anchor::right) - Point{88, 8});
    settle();
    EXPECT_GT(user.getGold(), 1500u);
    expectAgreement(server);

    const u32 claimType = CommerceRules::freshmanFund.claimType;
    // The first claim is refused after two days and granted after three, once only; the second
    // claim is not yet due by then.
    server.advanceTime(2 * day);
    EXPECT_FALSE(isGranted(claimType, 1));
    server.advanceTime(day);
    EXPECT_TRUE(isGranted(claimType, 1));
    EXPECT_FALSE(isGranted(claimType, 1));
    EXPECT_FALSE(isGranted(claimType, 2));
}

struct Mall : Commerce {
    // The label and its button share a parent, so the button is found from there: 38 above the
    // middle of the parent's lower edge.
    void tapBuyUnder(const std::string& name) {
        const Node* const label = player.find(name);
        ASSERT_TRUE(label);
        player.tap(label->getParent()->getWorldBox().at(Anchor::bottom) + Point{0, 38});
        player.step(0.5);
    }

    // The count is set on the box directly. The climb from its Cancel button ends only at a
    // GoodsCountMessageBox or at null, which is why the static_cast after the check holds.
    void buyBuns(int count) {
        tapBuyUnder("Steamed Bun");
        Node* box = player.find("Cancel");
        while (box && !dynamic_cast<GoodsCountMessageBox*>(box)) box = box->getParent();
        ASSERT_TRUE(box);
        static_cast<GoodsCountMessageBox*>(box)->setBuyCount(count);
        tapAndSettle("Buy");
    }
};

TEST_F(Mall, ALimitFallsByTheCountBoughtAndADragFetchesMore) {
    enterWithGold(100);
    open(MenuTag::mallItems);
    // A bun costs 20, so three leave 100 - 60 = 40 gold, and of the five allowed in a day two are
    // left.
    buyBuns(3);
    EXPECT_EQ(user.getGold(), 40u);
    EXPECT_EQ(stored().count(bun), 3u);
    EXPECT_TRUE(player.sees("2 left today"));
    expectAgreement(server);

    player.step(3);
    // The drag pulls the list 500 to the left. The reply with further goods is taken in by
    // settle(), and the step after it gives them time to appear.
    player.drag({800, 330}, {300, 330});
    player.step(1);
    settle();
    player.step(1);
    EXPECT_TRUE(player.sees("Prayer Slip"));
}

TEST_F(Mall, WhatTheBagHasNoRoomForWaitsInAGiftBox) {
    // The capacity equals the cells in use, so not one is free.
    enterWithGold(100, [](Role& role) { role.bag_capacity = role.usedCells(); });
    const u32 boxes = user.ex->giftBoxes;
    open(MenuTag::mallItems);
    buyBuns(1);
    EXPECT_TRUE(player.seesPartly("wait in a gift box"));
    EXPECT_EQ(stored().count(bun), 0u);
    EXPECT_EQ(user.ex->giftBoxes, boxes + 1);
    expectAgreement(server);
}

TEST_F(Mall, ALimitedGoodIsBoughtOnce) {
    enterWithGold(1000);
    open(MenuTag::mallItems);
    tapAndSettle("Sale");
    // Two goods are on sale. Once the first is sold its button no longer reads Buy, so the same
    // tap reaches the second. A question comes up for some purchases only, hence the condition.
    for (int good = 0; good < 2; ++good) {
        tapAndSettle("Buy");
        if (player.seesPartly("Buy this for")) tapAndSettle("OK");
    }
    EXPECT_FALSE(player.sees("Buy"));
    EXPECT_LT(user.getGold(), 1000u);
    expectAgreement(server);

    const auto sales = server.requests(Cmd::buyInShop);
    ASSERT_EQ(sales.size(), 2u);
    // The order is repeated past the window, so it is the server that has to know that the good is
    // already his.
    EXPECT_FALSE(
        changesThePurse([&](OnlineManager& online) { online.userBuyGoodsInShop(sales[0].goods_id, 1); }));
    logInAgain();
    EXPECT_FALSE(user.ex->limitShop);
    open(MenuTag::mallItems);
    // The length is given because the text holds zero bytes; made from the bare literal, the
    // string would end after its first byte.
    server.push(Cmd::chat, {.kind = 615, .text = std::string("\4\0\0\0", 4)});
    settle();
    EXPECT_FALSE(player.sees("Sale")) << "there was none that could close";
    server.push(Cmd::chat, {.kind = 615, .text = std::string("\2\0\0\0", 4)});
    settle();
    EXPECT_TRUE(player.sees("Sale"));
}

TEST_F(Mall, TheServerRefusesWhatIsNotOnOffer) {
    enterWithGold(2000);
    constexpr u32 buns = 1001, guildNameCard = 1024, herosPack = 2007;
    // Pairs of good and count. For the buns, 0 and 6 lie just outside the allowed 1 to 5. Gold is
    // no reason for a refusal there, as six would cost only 120.
    const std::pair<u32, u32> orders[] = {{buns, 0}, {buns, 6}, {999, 1}, {guildNameCard, 7}, {herosPack, 1}};
    for (const auto& order : orders)
        EXPECT_FALSE(changesThePurse([&](OnlineManager& online) {
            online.userBuyGoodsInShop(order.first, order.second);
        })) << order.first
            << " x " << order.second;
    // Comes last because it uses up the day's limit, and shows that 5 is still accepted where 6
    // was not.
    EXPECT_TRUE(changesThePurse([](OnlineManager& online) { online.userBuyGoodsInShop(buns, 5); }));
}

TEST_F(Commerce, TheSecretShopSellsItsNewGoodsAtTheirOwnPrices) {
    enterWithGold(100);
    open(MenuTag::secretShop);
    tapAndSettle("BtnBuy");
    EXPECT_TRUE(player.find("Sold out"));

    tapAndSettle("BtnRefresh");
    tapAndSettle("OK");
    // Only the refresh has cost gold, so the good bought before it was paid for in something else.
    EXPECT_EQ(user.getGold(), 100 - secretShopRefreshGold);
    EXPECT_FALSE(player.find("Sold out"));
    tapAndSettle("BtnBuy");
    EXPECT_TRUE(player.find("Sold out"));
    expectAgreement(server);
}

// Each last tap sends a request, and the reply finds the panel gone.
TEST_F(Commerce, WhoLeavesBeforeTheReplyHasPaidAndReceivedAllTheSame) {
    // VIP 3 opens the level fund to him, and the prestige gives the arena shop something to take.
    enterWithGold(5000, [](Role& role) {
        role.buy_gold = goldForVip(3);
        role.prestige = 50'000;
    });
    const std::pair<kUIMenuTag, std::vector<const char*>> deeds[] = {
        {MenuTag::secretShop, {"BtnBuy"}},
        {MenuTag::secretShop, {"BtnRefresh", "OK"}},
        {MenuTag::activityWindow, {"Level fund", "BtnBuy"}},
        {MenuTag::activityWindowTab1, {"BtnGet"}},
        {MenuTag::fairy, {"BtnVisit"}},
        {MenuTag::moneyTree, {"BtnShake"}},
        {MenuTag::arena, {"btnShop", "BtnGet"}},
        {MenuTag::starStones, {"BtnCalc"}},
    };
    // The deeds pay and reward in different kinds, so all four values are compared and a change in
    // one of them is enough.
    const auto purse = [&] {
        const Role role = stored();
        return std::tuple(role.gold, role.silver, role.prestige, role.spare_stars.size());
    };
    for (const auto& [menu, taps] : deeds) {
        SCOPED_TRACE(fmt::format("{} of menu {}", taps.back(), int(menu)));
        open(menu);
        const auto before = purse();
        for (const char* const what : taps) {
            // Waits between the taps for what the one before has opened, but not after the last,
            // so that its request is still under way when the panels are removed.
            if (what != taps.front()) settle();
            player.tap(what);
        }
        game.removeAllSubLayersAndResetHero();
        settle();
        EXPECT_NE(purse(), before);
        expectAgreement(server);
    }
}

// What nobody orders twice is paid for once, even where words and button stay as they were.
TEST_F(Commerce, AHastySecondTapPaysOnlyWhereOneTapsOnAndOn) {
    // One player goes through all the cases in turn, so their order matters: the first uses up his
    // two rubies, and a second tap then finds nothing to fuse.
    enterWithGold(5000, [](Role& role) {
        role.give({{ruby, 2}, {ruby + 1, 7}, {LIB_FORMULA::fusingRune, 30}});
    });
    const struct {
        kUIMenuTag window;
        std::vector<const char*> taps; // the last is the hasty one
        u16 command;
        // How many requests of this command the two taps may cause: 1 where the second must be
        // swallowed, 2 where tapping on is meant. The type is that of the count it is compared
        // with.
        std::ptrdiff_t sent;
    } cases[] = {
        {MenuTag::smithy, {"Fuse", "btn_synthesis"}, Cmd::composeGem, 1}, // his last two of the kind
        {MenuTag::smithy, {"Fuse", "btn_synthesis_all"}, Cmd::composeAllGems, 1},
        {MenuTag::smithy, {"Fuse", "btn_synthesis"}, Cmd::composeGem, 2},
        {MenuTag::npcShop, {"BtnBuy"}, Cmd::buyItem, 1},
        {MenuTag::secretShop, {"BtnRefresh", "OK", "BtnRefresh"}, Cmd::flushMagicStore, 1},
        {MenuTag::wantedTasks, {"refreshBtn"}, Cmd::refreshWantedTasks, 1},
        {MenuTag::escort, {"btnBodyguard", "btnRefresh"}, Cmd::refreshHorse, 1},
        {MenuTag::meridians, {"BtnOneInject"}, Cmd::upgradeNerve, 1},
        {MenuTag::heroTitles, {"BtnGet"}, Cmd::useHeroTitle, 1},
        {MenuTag::meridians, {"BtnInject"}, Cmd::upgradeNerve, 2},
    };
    for (const auto& [window, taps, command, sent] : cases) {
        SCOPED_TRACE(fmt::format("{} of menu {}", taps.back(), int(window)));
        open(window);
        for (const char* const what : std::span(taps).first(taps.size() - 1)) tapAndSettle(what);
        const Node* const button = player.find(taps.back());
        ASSERT_TRUE(button);
        // The place is kept from before the first tap, so the second lands on the same spot even
        // if the button has changed or gone; a search by name could miss it.
        const Point place = button->getWorldBox().centre();
        // Drops the requests of opening and of the earlier taps, so that only the two below are
        // counted.
        server.forgetRequests();
        for (int tap = 0; tap < 2; ++tap) {
            Touches::beginByHand(0, place, Clock::elapsed());
            Touches::end(0, place);
            // The first reply has arrived before the second tap, but no player.step lies between
            // them.
            settle();
        }
        const auto asked = server.requests();
        EXPECT_EQ(std::ranges::count(asked, command, [](auto& request) { return request.head.cmd; }), sent);
    }
}

// Puts the opening popup onto the bag by hand, with the same 12 chests and 3 keys that the server
// was given.
struct Chests : Commerce {
    void openWithFreeCells(u32 cells) {
        enterWithGold(100, [=](Role& role) {
            role.give({{woodenChest, 12}, {woodenKey, 3}});
            // Has to follow give(), so that the cells taken by chests and keys are counted and
            // exactly the wanted number stays free.
            role.bag_capacity = role.usedCells() + cells;
        });
        Node* const popup = open(MenuTag::bag)->addChild(CCBDefine::createCCBNode("CCBBoxOpen"), 1000);
        dynamic_cast<BoxOpenPopup&>(*popup).setContent(0, woodenChest, 12, 3);
        player.step(1);
    }
};

TEST_F(Chests, OneOpensForAKeyAndTenForGold) {
    openWithFreeCells(30);
    tapAndSettle("BtnOpen");
    EXPECT_EQ(stored().count(woodenKey), 2u);
    player.step(4);

    // Two keys are too few for ten chests, so all ten are paid for at 9 gold each and the keys
    // stay: 100 - 90 = 10 gold, and 12 - 1 - 10 = 1 chest.
    tapAndSettle("BtnOpen10");
    EXPECT_TRUE(player.seesPartly("Pay 90 gold"));
    tapAndSettle("OK");
    EXPECT_EQ(stored().count(woodenChest), 1u);
    EXPECT_EQ(stored().count(woodenKey), 2u);
    EXPECT_EQ(stored().gold, 10u);
    expectAgreement(server);
}

TEST_F(Chests, KeysThatComeMeanwhileOpenThem) {
    openWithFreeCells(30);
    // Pushed on top and not opened afresh, so the popup stays beneath with its old count of 3
    // keys. With the 7 that arrive he has 10, and the popup has to notice on the way back, or it
    // would ask for gold.
    game.showLayerWithMenuType(MenuTag::eventBoard, ShowSubLayerType::push);
    settle();
    server.edit(user.userId, [](Role& role) { role.give(woodenKey, 7); });
    player.back();
    settle();
    tapAndSettle("BtnOpen10");
    EXPECT_EQ(stored().count(woodenKey), 0u);
    EXPECT_EQ(stored().gold, 100u);
    expectAgreement(server);
}

TEST_F(Chests, TenNeedTenFreeCells) {
    // Five free cells are fewer than the ten needed, and the game has to say so before it sends
    // anything.
    openWithFreeCells(5);
    tapAndSettle("BtnOpen10");
    EXPECT_TRUE(player.sees("Your bag has too little room."));
    EXPECT_TRUE(server.requests(Cmd::useItem).empty());
}

} // namespace
