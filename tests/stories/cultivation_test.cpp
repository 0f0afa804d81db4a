// The hero's growth, played by taps: his bag, training, name, skills, meridians, star stones and books.

#include "Community/Control/ItemView.h"
#include "Community/MenuTag.h"
#include "Community/Star/StarBag.h"
#include "Controlls/QzNumberView.h"
#include "Network/Messages/All.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/CostFormulas.h"
#include "Utility/LocalLanguage.h"
#include "engine/control_button.h"
#include "localserver/Heroes.h"
#include "localserver/Rules/Cultivation.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"

namespace {

using LIB_FORMULA::starShards;
using LIB_FORMULA::trainingPill;
using Server::Role;

// Plays the growth of one hero in the launched client against the local server, and looks at both
// sides afterwards. A test prepares the role on the server through enterAs, opens a window by its
// tag and taps buttons by name; user holds what the client believes, kept() what the server has
// stored. Expected sums start from the round figures that enterAs sets, 1'000'000 silver and 1000
// gold. Where a test changes one side by hand, it has to bring the other into line, because
// TearDown compares the two.
class Cultivation : public LaunchedGame {
protected:
    // Settling comes first: an answer still under way would make the two sides differ although
    // nothing is wrong. The tests of this class therefore need no comparison of their own at their
    // end.
    void TearDown() override {
        settle();
        expectAgreement(server);
    }

    // A veteran, to whom everything is open; with an empty bag, and without books and stones.
    void enterAs(const std::function<void(Role&)>& prepare) {
        // The order matters: makeVeteran fills the role, the lines after it empty the bag and set
        // the purse, and prepare comes last so that a test can override whatever it needs, as the
        // skill test does with its silver.
        enterTown([&](Role& role) {
            Server::makeVeteran(role);
            role.stacks.clear();
            role.spare_equipment.clear();
            role.spare_books.clear();
            role.spare_stars.clear();
            role.silver = 1'000'000;
            role.gold = 1000;
            role.star_stone_exp = 0;
            role.bag_capacity = 60;
            prepare(role);
        });
    }

    void open(kUIMenuTag tag) {
        // A failed ASSERT leaves just this helper, not the test that called it, so the taps that
        // follow would still be tried and fail in their turn.
        ASSERT_TRUE(game.showLayerWithMenuType(tag, ShowSubLayerType::fresh));
        settle();
    }

    // One after the other, each when the server has answered the one before.
    void tap(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            player.tap(button);
            settle();
            player.step(0.6); // what flies has landed
        }
    }

    // The result keeps the order in which Player::nodes() walks the tree. The predicate runs last,
    // so it sees nodes of the right type that are on show and need not check for either.
    template <class T> std::vector<T*> shown(auto matches) {
        std::vector<T*> found;
        for (Node* node : Player::nodes())
            if (auto* one = dynamic_cast<T*>(node); one && one->isShown() && matches(*one))
                found.push_back(one);
        return found;
    }

    void tapItem(u32 itemId) {
        // Several views may show the same item; the last in tree order gets the tap.
        const auto views = shown<ItemView>([&](ItemView& view) { return view.getItemId() == itemId; });
        ASSERT_FALSE(views.empty()) << "item " << itemId;
        player.tap(views.back());
    }

    // A seat's stone has a place, one of the bag has none.
    void tapStone(u32 itemId, bool worn) {
        // The same item_id can lie in the bag and sit in a seat at once, so worn decides which is
        // meant: slot 0 is the bag, anything else a seat.
        const auto squares = shown<StarBagItem>([&](StarBagItem& square) {
            return square.getStone().item_id == itemId && (square.getStone().slot != 0) == worn;
        });
        ASSERT_FALSE(squares.empty()) << "stone " << itemId;
        player.tap(squares.front()->toWorld({}));
    }

    std::size_t stonesInBag() {
        // Empty squares of the bag are nodes too and are left out by hasStone; the slot test
        // leaves out the seats.
        return shown<StarBagItem>(
                   [](StarBagItem& square) { return square.hasStone() && !square.getStone().slot; })
            .size();
    }

    // A missing label gives "no " and its name, so that a failed comparison tells which one was
    // absent. Visibility is asked of the parent, because a blinking label is itself hidden half of
    // the time.
    std::string textOf(const std::string& name) {
        for (const Node* node : Player::nodes()) // a label may be blinking
            if (node->name == name && node->getParent()->isShown()) return node->shownText();
        return "no " + name;
    }
    // Reading stops at the first character that is no digit, and a sign counts: "-50" gives -50. A
    // missing label gives 0, so an expected 0 proves little.
    int numberOf(const std::string& name) { return std::atoi(textOf(name).c_str()); }
    static const std::string& text(const char* key) { return LocalLanguage::getLocalString(key); }
    // A copy of the role at the moment of the call; later changes need a new call.
    Role kept() { return server.role(user.userId); }
};

// The role window

TEST_F(Cultivation, AnEmptySlotWearsWhatFitsOrOffersToBuyAndASaleBringsWhatItsBoxSaid) {
    constexpr u32 hat = 40602, hatForLater = 40610, fanOfAnother = 40001, amuletTask = 13;
    enterAs([&](Role& role) {
        role.equipment.clear();
        std::erase(role.tasks_done, amuletTask);
        role.give({{fanOfAnother, 1}, {hatForLater, 1}, {hat, 1}});
        // The hat was given last, so back() is the hat. Its level 9 goes into the promised price
        // further down.
        role.spare_equipment.back().strengthen_level = 9;
    });
    // Guards the test's own data: if this hat could be worn already, the slot would have two
    // candidates and the next check would prove nothing.
    ASSERT_GT(GameData::getItem(hatForLater)->level, 70);
    open(MenuTag::bag);

    tap({"Hat"});
    EXPECT_EQ(user.hero->equipment.at(2).item_id, hat);
    tap({"Amulet"});
    EXPECT_TRUE(player.sees(text("bag_worm_title_word")));
    // The first OK closes the message about the amulet. The bag holds a weapon, but for another
    // profession, so the weapon slot offers to buy one, which the second OK accepts.
    tap({"OK", "Weapon", "OK"});
    EXPECT_EQ(GameData::getItem(user.hero->equipment.at(1).item_id)->profession, 1);

    tap({"Hat", text("equiptip_15").c_str(), "Equipment"});
    tapItem(hat);
    tap({"Sell"});
    // Read after the weapon was bought, so that its price does not disturb the sum.
    const u32 before = user.getyxb();
    const u32 promised = LIB_FORMULA::get_equipment_sell_price(*GameData::getItem(hat), 9);
    EXPECT_TRUE(player.sees(LocalLanguage::formatLocalString("bag_can_get_YXB", promised)));
    tap({"OK"});
    EXPECT_EQ(user.getyxb(), before + promised);
    // The fan and the hat for later are left; the bought weapon is worn and takes no place.
    EXPECT_EQ(textOf("lblBagCount"), "2/60");
}

TEST_F(Cultivation, TheBagUsesCombinesAndGrowsAndANewPieceShinesUntilItWasClosed) {
    enterAs([](Role& role) { role.give({{10002, 1}, {21101, 3}}); });
    open(MenuTag::bag);
    tapItem(10002);
    tap({"Use"});
    // The item brings 10'000 silver on top of the 1'000'000 of enterAs.
    EXPECT_EQ(user.getyxb(), 1'010'000u);

    tap({"Materials"});
    tapItem(21101);
    tap({"Fuse", "btn_sythesis_sigle"});
    // Three pieces of 21101 make one of 21102.
    EXPECT_EQ(user.getItemCount(21102), 1u);
    if (player.find("btn_close")) tap({"btn_close"});

    tap({"BtnAddBag"});
    // The number is set on the control itself instead of by tapping. Three places at 2 gold make
    // the 6 gold of the text, and 1000 - 6 leaves 994.
    shown<QzNumberView>([](auto&) { return true; }).at(0)->setTimes(3);
    player.step(1);
    EXPECT_TRUE(player.sees("6 gold"));
    tap({"Buy"});
    EXPECT_EQ(user.getGold(), 994u);
    // One stack, the fused 21102, in a bag that grew from 60 to 63 places.
    EXPECT_EQ(textOf("lblBagCount"), "1/63");

    // The piece is added behind the client's back, so the bag has to be asked for before the
    // client can know of it and mark it as new.
    server.edit(user.userId, [](Role& role) { role.give(40602, 1); });
    OnlineManager::sharedManager()->userGetPackageToOnline();
    settle();
    EXPECT_TRUE(player.find("newPiece"));
    tap({"btnClose"});
    open(MenuTag::bag);
    EXPECT_FALSE(player.find("newPiece"));
}

TEST_F(Cultivation, TrainingCountsOnlyWhenItIsSavedAndLeadsToTheArenaWithoutPills) {
    enterAs([](Role& role) {
        // The number is chosen for three trainings: 5 pills leave 54, 50 more leave 4, and 4 are
        // too few for the cheapest kind.
        role.give(trainingPill, 59);
        role.trained_out_attack = role.trained_out_defence = role.trained_in_attack =
            role.trained_in_defence = 0;
    });
    open(MenuTag::role);
    // The first count of the items is answered with an error. The three seconds and the settling
    // below give the window time to get over it before its numbers are read.
    server.script(Cmd::countItems, {.result = 10024}); // busy
    tap({"btnTrain"});
    player.step(3);
    settle();
    const int attack = numberOf("LblOutAttackBase"), defence = numberOf("LblInDefenceBase");
    const int potential = numberOf("lblTrainTimes");

    tap({"BtnTrain", "BtnCancle"});
    EXPECT_EQ(numberOf("LblOutAttackBase"), attack);
    // The pills are gone although the result was cancelled: 59 - 5. Attack and potential stay as
    // they were.
    EXPECT_EQ(numberOf("lblTrainDan"), 54);
    EXPECT_EQ(numberOf("lblTrainTimes"), potential);

    tap({"Kind3", "BtnTrain"});
    // Between training and saving, these labels show the change and not the total. Potential is
    // used up, so its label is negative and the sign is turned to get the amount.
    const int attackGain = numberOf("LblOutAttack"), defenceGain = numberOf("LblInDefence");
    const int potentialUsed = -numberOf("lblTrainTimes");
    EXPECT_GE(attackGain, 10);
    EXPECT_EQ(textOf("lblTrainDan"), "-50");
    tap({"BtnSave"});
    EXPECT_EQ(numberOf("LblOutAttackBase"), attack + attackGain);
    EXPECT_EQ(numberOf("LblInDefenceBase"), defence + defenceGain);
    EXPECT_EQ(numberOf("lblTrainTimes"), potential - potentialUsed);
    EXPECT_EQ(numberOf("lblTrainDan"), 4);

    // Clears the trainings made above, so that the empty list at the end speaks for this last tap
    // alone.
    server.forgetRequests();
    tap({"Kind1", "BtnTrain"});
    EXPECT_TRUE(player.sees(text("train_warning_2")));
    EXPECT_TRUE(server.requests(Cmd::train).empty());
}

TEST_F(Cultivation, WithoutPotentialNothingIsPaidForTraining) {
    enterAs([](Role& role) {
        role.give(trainingPill, 50);
        // Uses up the potential but for one point: with 40 left, 39 are added. One point is enough
        // for the window to offer training.
        role.trained_out_attack += i32(role.count(LIB_FORMULA::trainingPotential)) - 1;
    });
    open(MenuTag::role);
    tap({"btnTrain"});
    EXPECT_TRUE(player.find("BtnTrain"));

    // The last point is taken on both sides by hand and without a message. The open window still
    // shows its button, and the two sides agree at the end.
    server.edit(user.userId, [](Role& role) { ++role.trained_out_attack; });
    ++user.hero->trainAttribute.outAttack;
    tap({"BtnTrain"});
    // The tap finds no potential, so the 50 pills stay, and the window replaces its button by the
    // notice.
    EXPECT_EQ(numberOf("lblTrainDan"), 50);
    EXPECT_TRUE(player.find("NoPotential"));
    EXPECT_FALSE(player.find("BtnTrain"));
}

TEST_F(Cultivation, ACardRenamesTheHeroToWhatWasSent) {
    // Takes the name on the server before the hero asks for it.
    server.addPlayer("Mei");
    enterAs([](Role& role) { role.give(10300, 1); });
    open(MenuTag::bag);
    tapItem(10300);
    tap({"Use now"});

    player.fillIn("btnEdit", "abcdefg");
    // The field cuts the seventh letter off.
    EXPECT_EQ(textOf("btnEdit"), "abcdef");
    // Nothing at all, a full-width comma and a space inside are refused by the client itself,
    // which is why no request is found afterwards.
    for (const char* name : {"", "云，风", "a b"}) {
        player.fillIn("btnEdit", name);
        tap({"btnSure"});
    }
    EXPECT_TRUE(server.requests(Cmd::changeNick).empty());
    // A space at the end is treated differently from one inside: this name does get sent.
    player.fillIn("btnEdit", "Mei ");
    tap({"btnSure"});
    EXPECT_EQ(server.requests(Cmd::changeNick).size(), 1u) << "which finds the name taken";
    EXPECT_EQ(user.nickname, "Li");

    // Six characters, as many as the field takes, though they fill 18 bytes in UTF-8: the limit
    // counts characters.
    player.fillIn("btnEdit", "一剑霜寒九州");
    tap({"btnSure"});
    EXPECT_FALSE(player.find("btnSure"));
    EXPECT_EQ(textOf("lblName"), "一剑霜寒九州");
    // The one card was still there after the refused names, or this renaming could not have been
    // paid.
    EXPECT_EQ(user.getItemCount(10300), 0u);

    tap({"btnClose"});
    EXPECT_TRUE(player.sees("一剑霜寒九州"));
    EXPECT_FALSE(player.sees("Li"));
}

// Skills

TEST_F(Cultivation, ASkillRisesForExactlyItsPriceUpToTheHerosLevel) {
    // The row for level 70 holds the price of the step from 69 to 70. The role gets precisely this
    // silver and power, so a price that is one too high would stop the tap.
    const SkillLevel_t& price = *GameData::pSkillConf->getSkillLevel(1004, 70);
    enterAs([&](Role& role) {
        role.setSkillLevel(1001, 5);
        role.setSkillLevel(1004, 69);
        role.silver = price.costYXB;
        role.power = price.costPower;
    });
    open(MenuTag::skills);
    tap({"BtnUpgrade"});
    EXPECT_EQ(user.hero->getSKillLv(1004), 70);
    // Both amounts are unsigned, so a sum of 0 stands for two empty purses.
    EXPECT_EQ(user.getyxb() + user.getPower(), 0u);
    EXPECT_FALSE(player.find("BtnUpgrade"));
    EXPECT_TRUE(player.find("lblMaxLv"));

    tap({"Leaf Sweep", "BtnUpgrade"});
    EXPECT_TRUE(player.sees(text("skill_14"))) << "silver is looked at first";
    // The upgrade of 1004 is the one request; the second tap was stopped by the client.
    EXPECT_EQ(server.requests(Cmd::upgradeSkill).size(), 1u);
}

// Meridians

TEST_F(Cultivation, MeridiansGoRoundAndAFailureCostsItsQi) {
    enterAs([](Role& role) { role.nerve_level = 63; });
    open(MenuTag::meridians);
    tap({"OptGold", "OK", "BtnInject"});
    EXPECT_EQ(textOf("LblNerveName"), "Governing, round 1");
    // After the first point the level is 64, and the window shows the price of the point that
    // comes next, 65.
    EXPECT_EQ(numberOf("NerveValueCost"), GameData::getRoleNerve(65)->need_air);

    tap({"BtnInject"});
    // The change to the next meridian takes time to play; the name is read when that is over.
    player.step(4);
    EXPECT_EQ(textOf("LblNerveName"), "Yang Heel, round 2");
    tap({"BtnOneInject"});
    EXPECT_EQ(user.hero->getNerveLevel(), 72u);
    // From 63 to 72 are nine points at 5 gold: two by single taps, the other seven by
    // BtnOneInject.
    EXPECT_EQ(user.getGold(), 1000u - 9 * 5);
    EXPECT_TRUE(player.find("BtnInject")) << "a short rest locks nothing";

    // Chance would decide over a failure, so the answer is prescribed. The server does not work
    // out this request itself, hence the next line takes the same 239 from its role; otherwise the
    // sides would disagree in TearDown.
    server.reply(Cmd::upgradeNerve, {.success = 0, .nerve_cost = 239});
    server.edit(user.userId, [](Role& role) { role.nerve_value -= 239; });
    tap({"OptGold", "BtnInject"});
    EXPECT_TRUE(player.sees(text("CCBNerveDetailNew_tip_1")));
}

TEST_F(Cultivation, GoldIsTakenOnlyWhereAPointMayFail) {
    enterAs([](Role& role) { role.nerve_level = 7; });
    open(MenuTag::meridians);
    tap({"OptGold", "OK", "BtnInject"});
    // The eighth point costs no gold although the option is on; the ninth costs 5.
    EXPECT_EQ(user.getGold(), 1000u);
    tap({"BtnInject"});
    EXPECT_EQ(user.hero->getNerveLevel(), 9u);
    EXPECT_EQ(user.getGold(), 995u);
}

TEST_F(Cultivation, EndingTheMeridiansRestCostsItsStartedMinutes) {
    enterAs([](Role&) {});
    server.edit([&](Server::World& world) {
        // The end is reckoned from the server's own clock. 62 seconds are one full minute and a
        // started one, so ending the rest costs 2 gold and leaves 998.
        Server::nerveRestOf(world.roles.edit(user.userId)) = {.until = world.now() + 62, .locked = true};
    });
    open(MenuTag::meridians);
    EXPECT_FALSE(player.find("BtnInject"));
    tap({"BtnCancelCoolDown", "OK"});
    EXPECT_EQ(user.getGold(), 998u);
    EXPECT_TRUE(player.find("BtnInject"));
}

// Star stones

TEST_F(Cultivation, DrawingFillsTheStarBagAndConvertingFeedsTheExchange) {
    constexpr u32 green = 110001, orange = 110031, dust = 110098, shard = 110099;
    enterAs([](Role& role) { role.give({{green, 1}, {orange, 1}, {dust, 1}, {shard, 10}}); });
    open(MenuTag::starStones);
    const u32 purse = user.getyxb();
    tap({"Draw for 100K"});
    EXPECT_GT(stonesInBag(), 13u);
    // What is drawn is left to chance, so the price has bounds instead of a fixed sum.
    EXPECT_THAT(purse - user.getyxb(), testing::AllOf(testing::Gt(0u), testing::Le(100'000u)));
    // How many taps fill the 16 places depends on chance. The limit of 12 ends the loop if the bag
    // stops filling, and the check behind it then fails.
    for (int taps = 0; taps < 12 && stonesInBag() < 16; ++taps) {
        player.step(3);
        tap({"BtnOneCalc"});
    }
    player.step(3);
    EXPECT_EQ(stonesInBag(), 16u);
    tap({"BtnCalc"});
    EXPECT_TRUE(player.sees(text("starcalc_1")));

    tap({"BtnOneConvert", "BtnOk"});
    EXPECT_EQ(stonesInBag(), kept().spare_stars.size());
    // Converting everything at once spares the orange stone.
    EXPECT_EQ(kept().count(orange), 1u);
    // A lower bound, because the stones drawn by chance add to the experience.
    EXPECT_GE(user.getStarStoneExp(), 330u);
    const u32 shards = kept().count(starShards);
    EXPECT_EQ(numberOf("StarStone"), int(shards));

    tap({"BtnExchange"});
    // The button that opened the exchange has the same name as those of its offers. The tag of the
    // parent, an item's id, tells which offer is meant.
    const auto offer =
        shown<Node>([](Node& node) { return node.name == "BtnExchange" && node.getParent()->tag == 21104; });
    player.tap(offer.at(0));
    settle();
    EXPECT_EQ(numberOf("LblStarStoneHave"), int(shards - 10));
    tap({"BtnClose"});
    EXPECT_EQ(stonesInBag(), kept().spare_stars.size());

    server.reply(Cmd::astrology, {.astrologer = 1});
    tap({"BtnCalc"});
    EXPECT_TRUE(player.find<ControlButton>("BtnCalc")->enabled) << "after a draw without a stone";
}

TEST_F(Cultivation, AStoneIsWornRaisedAndReplacedInAFullSet) {
    enterAs([](Role& role) {
        // Seats 1 to 5 get the stones 110001 to 110005, seat n at index n - 1. One seat is left,
        // index 5, and the 360 experience pay for raising the stone that goes there.
        role.give({{110006, 1}, {110007, 1}, {110011, 1}, {ItemId::starExp, 360}});
        for (u32 seat = 1; seat <= 5; ++seat)
            role.star_stones[seat - 1] = {{role.newKey(), 110000 + seat, role.wornKey(seat), 1}};
    });
    const auto& seats = user.hero->starStones;
    open(MenuTag::starStones);
    tap({"BtnEquip"});

    tapStone(110006, false);
    tap({"BtnWear"});
    tapStone(110006, true);
    // Two taps raise the stone from level 1 to 3 and the third is turned down with a message.
    tap({"BtnUpgrade", "BtnUpgrade", "BtnUpgrade"});
    EXPECT_TRUE(player.sees(text("starcalc_23")));
    EXPECT_EQ(seats[5].level, 3u);
    tap({"BtnClose"});

    tapStone(110007, false);
    tap({"BtnWear"});
    // With six seats taken, wearing another stone first asks which one shall give way. Until then
    // a mask catches taps beside the seats, as this one shows.
    EXPECT_EQ(player.tap("BtnToAstrologers")->name, "MaskLayer");
    tapStone(110006, true);
    settle();
    player.step(0.6);
    EXPECT_EQ(seats[5].item_id, 110007u);

    tapStone(110011, false);
    tap({"BtnWear"});
    EXPECT_EQ(seats[0].item_id, 110011u) << "in place of the one of its kind";

    tapStone(110002, true);
    tap({"BtnDrop"});
    tapStone(110006, false);
    tap({"BtnConvert"});
    EXPECT_EQ(user.getStarStoneExp(), 30u + 360) << "what raising it has cost comes back";
    // 110001 was replaced and 110002 taken off. 110006 was converted, and 110007 and 110011 are
    // worn.
    EXPECT_EQ(stonesInBag(), 2u);
}

// Martial arts

TEST_F(Cultivation, BooksAreSoldOnceWornComposedAndRewardedOnce) {
    constexpr u32 tiger = 70014, composed = 70001;
    enterAs([](Role& role) { role.give({{70002, 2}, {tiger, 1}, {21105, 20}}); });
    const u32 silver = user.getyxb();
    // Brings the attack up to date before it is read, as the value without a book is the base for
    // the 7% at the end.
    user.hero->refreshBaseAttr();
    const int attack = user.hero->getOutAttack();

    open(MenuTag::bag);
    tap({"Equipment"});
    tapItem(tiger);
    tap({"Go", "BtnSoldAll", "BtnOk"});
    // The two books 70002 are sold and the tiger stays. It is not offered for decomposing either,
    // so the list there is empty.
    EXPECT_EQ(user.getyxb(), silver + 2 * GameData::getItem(70002)->price_sell);
    tap({"BtnDecomposeAll", "BtnOk"});
    EXPECT_TRUE(player.sees(text("txt_kungfu_tip_err_empty")));
    tap({"BtnCancel", "SprItem2"});
    EXPECT_TRUE(player.sees("Outer attack +7%"));

    tap({"BtnLibrary"});
    EXPECT_EQ(textOf("BtnGet"), "Not owned");
    tap({"BtnCompose", "BtnOK"});
    // Composing costs 20 gold; the reward of 10 then comes once for two taps, which gives 990.
    EXPECT_EQ(user.getGold(), 980u);
    EXPECT_EQ(kept().count(composed), 1u);
    tap({"BtnGet", "BtnGet"});
    EXPECT_EQ(user.getGold(), 990u);
    tap({"BtnSlots", "BtnLibrary"});
    EXPECT_EQ(textOf("BtnGet"), "Claimed");

    tap({"BtnClose"});
    EXPECT_EQ(textOf("lblBagCount"), "1/60") << "the bag's window has waited behind";
    open(MenuTag::role);
    // The label shows a whole number, so the product may be off by rounding: 1000 would become
    // 1070.
    EXPECT_NEAR(numberOf("lblOutAttackNum"), attack * 1.07, 2);
}

// Requests that no button sends

TEST_F(Cultivation, WhatIsNotEarnedIsRefusedAndChangesNothing) {
    enterAs([](Role& role) {
        // A hero of a low level, for whom some seats are still locked.
        role.exp = GameData::getLVExp(37);
        role.give({{110001, 1}, {110011, 1}, {110098, 1}, {70030, 1}, {trainingPill, 5}});
    });
    OnlineManager& online = *OnlineManager::sharedManager();
    // Copied before one is worn, because the keys are needed afterwards. Index 0 and 1 are of one
    // kind, index 2 is dust.
    const List<star_ston_info_t> stones = kept().spare_stars;
    const package_book_t book = kept().spare_books.front();
    // Uses up the 5 pills and saves the result, so that a second saving and a further training
    // have nothing left to work with.
    online.userTrainToOnline(1, 1);
    online.userTrainConfirmToOnline();
    open(MenuTag::starStones);
    online.userEquipStar(StarOperation::wear, stones[0].star_key, 1001);
    settle();

    // The requests run later, in the loop, and in this order. They rest on the state made above:
    // stone 0 in seat 1001, no pills, no card.
    const std::pair<const char*, std::function<int()>> requests[] = {
        {"a second saving", [&] { return online.userTrainConfirmToOnline(); }},
        {"training without pills", [&] { return online.userTrainToOnline(1, 1); }},
        {"a name without a card", [&] { return online.userAskForChangeUserName("Yun"); }},
        {"a point out of turn", [&] { return online.nerveUpgradeToOnline(1, 6000, false); }},
        {"a locked seat", [&] { return online.userEquipStar(1, stones[1].star_key, 1004); }},
        {"another's seat", [&] { return online.userEquipStar(1, stones[1].star_key, 2002); }},
        {"a second of a kind", [&] { return online.userEquipStar(1, stones[1].star_key, 1002); }},
        {"wearing dust", [&] { return online.userEquipStar(1, stones[2].star_key, 1002); }},
        {"converting what is worn", [&] { return online.userTransformStar(stones[0].star_key); }},
        {"raising an empty seat", [&] { return online.userUpgradeStar(0); }},
        {"an astrologer who is not on duty", [&] { return online.userAstrology(1, 5); }},
        {"another's book", [&] { return online.uniqueKungFuChangeToOnline(book.key + 99, book.item_id, 1); }},
        {"one book twice",
         [&] {
             // The same key twice in one request, which must not be paid for twice.
             return online.uniqueKungFuDeal({book, book}, dealSell);
         }},
        {"decomposing the best", [&] { return online.uniqueKungFuDeal({book}, dealDecompose); }},
        {"a book never owned", [&] { return online.userGetPlatformBonusToOnline(1411, 29); }},
    };
    // Listening starts after the preparations, so their notes are not counted. Each request has to
    // bring exactly one refusal.
    const Ref<Heard> refusals = Heard::of({"REFUSED_NOTE"});
    for (const auto& [what, request] : requests) {
        request();
        settle();
        EXPECT_EQ(refusals->take().size(), 1u) << what;
    }
    // Two of three stones are still in the bag, as the first is worn: the refused requests moved
    // none.
    EXPECT_EQ(kept().spare_stars.size(), 2u);
}

} // namespace
