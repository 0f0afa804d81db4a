// The replies by which the player gains, wears and pays for things.
#include "Network/Messages/Activity.h"
#include "Network/Messages/Bag.h"
#include "Network/Messages/Cultivation.h"
#include "Network/Messages/Forging.h"
#include "Network/Messages/Session.h"
#include "Network/Messages/Shop.h"
#include "Network/Messages/StarStone.h"
#include "Network/Messages/Sword.h"
#include "Network/Wearing.h"
#include "ResourcesManager/ItemConfig.h"
#include "tests/network/ConnectedPlayer.h"

#include <ranges>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;

using Bag = ConnectedPlayer;

// The reply to a count request does not say which panel asked, so the game remembers the purposes
// in the order of the requests. Of the four purposes here only training and gems have a note; 16
// and -1 are accepted and pass without one.
TEST_F(Bag, EachCountIsPostedForThePanelThatAskedForIt) {
    const Ref<Heard> heard =
        Heard::of({"GET_HAMMER_COUNT_NOTE", "GET_DIAMOND_COUNT_NOTE", "GET_TRAINITEM_COUNT_NOTE"});
    const int purposes[] = {CountFor::training, 16, -1, CountFor::gems};
    for (const int purpose : purposes) online.userGetItemListCountToOnline({10001}, purpose);
    for (std::size_t reply = 0; reply < std::size(purposes); ++reply) arrives(Cmd::countItems);
    EXPECT_THAT(heard->take(), ElementsAre("GET_TRAINITEM_COUNT_NOTE", "GET_DIAMOND_COUNT_NOTE"));
}

// The count of a used or exchanged item is changed in memory from the reply, before the bag that
// is fetched afterwards has come.
TEST_F(Bag, UsingAndExchangingShowAtOnceAndFetchTheBag) {
    user.setBagItems({{1, 10001, 2}});
    user.setBagStuff({{2, 21101, 7}});

    // A gain of silver goes to the purse as 500, while the four of 10005 become bag items, and one
    // of the two used items is gone.
    arrives(Cmd::useItem, {.used_item_id = 10001, .gains = {{0, ItemId::silver, 500}, {3, 10005, 4}}});
    EXPECT_EQ(user.getItemCount(10001), 1);
    EXPECT_EQ(user.getItemCount(10005), 4);
    EXPECT_EQ(user.getyxb(), 500);

    // The reply names only what was gained. That 7 becomes 4, a cost of three of 21101 for one of
    // 21102, has to come from elsewhere than the message.
    arrives(Cmd::swap, {.gains = {{4, 21102, 1}}});
    EXPECT_EQ(user.getItemCount(21101), 4);
    EXPECT_EQ(user.getItemCount(21102), 1);
    EXPECT_THAT(sentCommands(), ElementsAre(Cmd::getPackage, Cmd::getPackage));
}

TEST_F(Bag, ACellIsFreeOnlyWhenAllOfItIsSold) {
    arrives(Cmd::getPackage, {.used_cells = 2, .items = {{1, 10001, 5}}, .equipment = {{2, 40001}}});

    // Each sale gives key, item, count and silver. Selling 2 of 5 keeps the cell, an unknown key 9
    // frees nothing yet still pays its 10, the last 3 free the cell, and the piece of equipment
    // always takes a whole one. The silver adds up to 20 + 10 + 30 + 100 = 160.
    const std::pair<cli_user_sell_item_out, int> sales[] = {
        {{1, 10001, 2, 20}, 2}, {{9, 10001, 1, 10}, 2}, {{1, 10001, 3, 30}, 1}, {{2, 40001, 1, 100}, 0}};
    for (const auto& [sale, cellsUsed] : sales) {
        arrives(Cmd::sellItem, sale);
        EXPECT_EQ(user.bagUsed, cellsUsed) << "for " << sale.silver_gain;
    }
    EXPECT_EQ(user.getyxb(), 160);
}

// The reply carries only the price, so the new size is taken from the oldest request that still
// waits. The growth in the tip is measured from the size at that moment: 40 to 45 is 5, then 45 to
// 52 is 7.
TEST_F(Bag, GrowsToWhatEachRequestAskedFor) {
    user.bagCapacity = 40;
    user.setGold(100);
    online.userExpandPackageToOnline(45);
    online.userExpandPackageToOnline(52);

    arrives(Cmd::expandPackage, {.gold_cost = 10});
    EXPECT_EQ(user.bagCapacity, 45);
    arrives(Cmd::expandPackage, {.gold_cost = 20});
    EXPECT_THAT(tips, ElementsAre(HasSubstr("by 5, to 45"), HasSubstr("by 7, to 52")));
    EXPECT_EQ(user.getGold(), 70);

    // With no request left there is no size to grow to, and the capacity has to stay at 52.
    arrives(Cmd::expandPackage); // unasked
    EXPECT_EQ(user.bagCapacity, 52);
}

// Gives the hero a weapon and a book in the first slot and the bag one of each to change them for.
// A worn key is the role times 1000 plus the slot, so 2001 is slot 1 of role 2, and the hero's
// maps are keyed by the slot alone.
class Wear : public ConnectedPlayer {
protected:
    static constexpr u32 oldWeapon = 40001, newWeapon = 40002, oldBook = 70001, newBook = 70007;
    static constexpr u32 role = 2, firstSlot = 2001, cell = 7;

    // The old weapon is strengthened to 4, so that a test can tell whether a piece keeps its own
    // data while it moves.
    Wear() {
        hero.addEquipItem({.key = firstSlot, .item_id = oldWeapon, .strengthen_level = 4});
        hero.addUniqueKungFuItem({firstSlot, oldBook});
        arrives(Cmd::getPackage,
                {.used_cells = 2, .equipment = {{cell, newWeapon}}, .books = {{cell + 1, newBook}}});
    }

    // The tuple holds copies, not references. A snapshot taken before the replies would otherwise
    // change along with the player and always compare equal.
    auto belongings() const {
        return std::tuple(hero.equipment, hero.books, user.bagEquips, user.bagBooks, user.bagUsed);
    }

    // Bound before the constructor's body runs, which already uses it. It does not follow if
    // user.hero is later made to point elsewhere.
    HeroData& hero = *user.hero;
};

TEST_F(Wear, APieceChangesPlacesWithTheWornOne) {
    // The keys come in pairs of target and source: the bag's piece goes from 7 to 2001 and the
    // worn one from 2001 to 7. Both must be picked up before either is put down, or one would
    // overwrite the other.
    arrives(Cmd::changeEquipment, {Wearing::on, role, firstSlot, cell, cell, firstSlot});
    EXPECT_THAT(hero.equipment, ElementsAre(Pair(1, package_equipment_t{firstSlot, newWeapon})));
    EXPECT_THAT(user.bagEquips, ElementsAre(Pair(cell, package_equipment_t{cell, oldWeapon, 4})));
    EXPECT_EQ(user.lastEquips.at(cell).item_id, oldWeapon); // it is no new find
    EXPECT_EQ(user.bagUsed, 2);

    // Taking off has one pair only, from 2001 to cell 20, so the bag holds one piece more.
    arrives(Cmd::changeEquipment, {Wearing::off, role, 20, firstSlot});
    EXPECT_THAT(hero.equipment, IsEmpty());
    EXPECT_EQ(user.bagEquips.at(20).item_id, newWeapon);
    EXPECT_EQ(user.bagUsed, 3);

    // The slot is empty now, so nothing comes back and one cell is freed. The old weapon returns
    // with its strengthening intact.
    arrives(Cmd::changeEquipment, {Wearing::on, role, firstSlot, cell});
    EXPECT_EQ(hero.equipment.at(1).strengthen_level, 4);
    EXPECT_EQ(user.bagUsed, 2);
    // As long as all keys are known, the moves are made locally and the bag need not be fetched.
    EXPECT_THAT(sentCommands(), IsEmpty());
}

TEST_F(Wear, ABookChangesPlacesWithTheWornOne) {
    // The message for books has no role. The old book goes to cell 30 and not to the cell 8 just
    // freed, which shows that the target is read from the reply.
    arrives(Cmd::changeBook, {Wearing::on, firstSlot, cell + 1, 30, firstSlot});
    EXPECT_THAT(hero.books, ElementsAre(Pair(1, package_book_t{firstSlot, newBook})));
    EXPECT_THAT(user.bagBooks, ElementsAre(Pair(30, package_book_t{30, oldBook})));
    EXPECT_EQ(user.bagUsed, 2);

    arrives(Cmd::changeBook, {Wearing::off, 31, firstSlot});
    EXPECT_THAT(hero.books, IsEmpty());
    EXPECT_EQ(user.bagUsed, 3);
}

// Neither 99 in the bag nor 2005 on the hero exists. In the first and third reply the second pair
// is valid, yet it must not be carried out alone, as half an exchange would lose track of a piece.
// Each of the four replies fetches the bag once.
TEST_F(Wear, AKeyThatTheGameDoesNotHoldChangesNothingAndFetchesTheBag) {
    const auto before = belongings();
    arrives(Cmd::changeEquipment, {Wearing::on, role, firstSlot, 99, 20, firstSlot});
    arrives(Cmd::changeEquipment, {Wearing::off, role, 20, 2005});
    arrives(Cmd::changeBook, {Wearing::on, firstSlot, 99, 20, firstSlot});
    arrives(Cmd::changeBook, {Wearing::off, 20, 2005});
    EXPECT_EQ(belongings(), before);
    EXPECT_EQ(sentCommands(), std::vector<u16>(4, Cmd::getPackage));
}

TEST_F(Wear, ABoughtPieceIsPaidAtTheTablesPrice) {
    const Ref<Heard> heard = Heard::of({"BUY_NPC_ITEM_NOTE", "ATTRBITECHANGE_NOTE"});
    // One silver more than the price, so that the 1 left over proves that the table's price was
    // paid exactly once.
    user.setyxb(GameData::getItem(40601)->price_buy + 1);
    // A reply without pieces, and one for role 9, which is not the hero's, must neither charge nor
    // post a note.
    arrives(Cmd::changeEquipment, {.mode = Wearing::buyAndOn, .role_id = role});
    arrives(Cmd::changeEquipment, {.mode = Wearing::buyAndOn, .role_id = 9, .pieces = {{9002, 40601}}});
    EXPECT_THAT(heard->take(), IsEmpty());

    arrives(Cmd::changeEquipment, {.mode = Wearing::buyAndOn, .role_id = role, .pieces = {{2002, 40601}}});
    EXPECT_TRUE(hero.hasEquipItem(2));
    EXPECT_EQ(user.getyxb(), 1);
    EXPECT_THAT(heard->take(), ElementsAre("BUY_NPC_ITEM_NOTE", "ATTRBITECHANGE_NOTE"));
}

using Growth = ConnectedPlayer;

TEST_F(Growth, ASkillIsPaidAndLearned) {
    user.setyxb(100);
    user.setPower(50);
    // A skill is kept as its id times 1000 plus its level, here 2100003. The first price leaves 60
    // silver; the second is far above that and takes just those 60. Read as a signed number it
    // would be -1 and add silver.
    arrives(Cmd::upgradeSkill, {.skill_id = 2100, .level = 3, .silver_cost = 40, .power_cost = 20});
    arrives(Cmd::upgradeSkill, {.skill_id = 2002, .level = 5, .silver_cost = UINT32_MAX});
    EXPECT_EQ(user.hero->skills[0], 2100003);
    EXPECT_EQ(user.hero->getSKillLv(2002), 5);
    EXPECT_EQ(user.getPower(), 30);
    EXPECT_EQ(user.getyxb(), 0); // no price, however high, is a gain
}

// Three replies that nobody asked for in order to grow stronger can still change the attributes.
// Each take() empties the record, so each reply has to post its own note.
TEST_F(Growth, MightThatChangesByItselfIsAnnounced) {
    const Ref<Heard> heard = Heard::of({"ATTRBITECHANGE_NOTE"});
    arrives(Cmd::changeSkill, {.skill_slots = {2001001, 2002001}}); // a task has taught the second
    EXPECT_THAT(heard->take(), SizeIs(1));
    arrives(Cmd::getEventCount, {.event_id = DailyEvent::titles, .value = 0}); // a title has ended
    EXPECT_THAT(heard->take(), SizeIs(1));
    arrives(Cmd::loginEx, {}); // a reply was lost with the line
    EXPECT_THAT(heard->take(), SizeIs(1));
}

// The fields for level, stars and price count only for some operations. Strengthening sends 9, 9
// and 30, but must leave level 2 and 5 stars and charge nothing: only the forced star costs, 100 -
// 30 = 70.
TEST_F(Growth, StrengtheningTheSwordLeavesItsLevelAndTheSilverAlone) {
    const Ref<Heard> heard = Heard::of({"SWORD_ON_NOTE", "SWORD_STARUP_NOTE", "SWORD_STRONGUP_NOTE"});
    user.setyxb(100);
    arrives(Cmd::flySword, {SwordOperation::show, 2, 4});
    arrives(Cmd::flySword, {SwordOperation::forceStar, 2, 5, 30});
    arrives(Cmd::flySword, {SwordOperation::strengthen, 9, 9, 30});
    EXPECT_EQ(user.swordState, UserData::swordWorn);
    EXPECT_EQ(user.hero->swordLevel, 2);
    EXPECT_EQ(user.hero->swordStars, 5);
    EXPECT_EQ(user.hero->swordStrengthen, 1u);
    EXPECT_EQ(user.getyxb(), 70);
    EXPECT_THAT(heard->take(), ElementsAre("SWORD_ON_NOTE", "SWORD_STARUP_NOTE", "SWORD_STRONGUP_NOTE"));
}

TEST_F(Growth, APriceWaitsWithItsRequestAndIsPaidOnce) {
    user.setGold(100);
    online.userBuyGoodsInShop(7, 3, {{ItemId::gold, 30}});
    // Both replies bring 3 times 100 silver, 600 in all, but only the first finds a waiting
    // request and charges gold. It takes the reply's 27, not the 30 named in the request.
    for (int reply = 0; reply < 2; ++reply)
        arrives(Cmd::buyInShop,
                {.count = 3, .shop_kind = 1, .price = 27, .contents = {{ItemId::silver, 100}}});
    EXPECT_EQ(user.getyxb(), 600);
    EXPECT_EQ(user.getGold(), 73) << "the reply knows the price";
}

// The worn stone still takes up its place in the list, shown as key 0, so the third stone does not
// move up into the second square.
TEST_F(Growth, AWornStarStoneLeavesItsSquareEmpty) {
    arrives(Cmd::getStars, {.stones = {{1, 110001, 0, 1}, {2, 110002, 2001, 1}, {3, 110003, 0, 1}}});
    const auto keys =
        ex.spareStars | std::views::transform(&star_ston_info_t::star_key) | std::views::take(3);
    EXPECT_THAT(std::vector(keys.begin(), keys.end()), ElementsAre(1, 0, 3));
}

TEST_F(Growth, OnlyASealedGiftLowersTheCountOfThoseThatWait) {
    ex.giftBoxes = 2;
    // The reply does not tell which kind of box was opened, so the kind is remembered with the
    // request. Kind 1 lowers the count from 2 to 1; kind 2, sent to the server as 1, leaves it
    // there. Both pay 5 gold.
    online.userRecieveGiftBox(1, 11);
    online.userRecieveGiftBox(2, 12);
    // Takes the first request out of the way, so that the second one is compared.
    server.receive();
    EXPECT_EQ(server.expect(Cmd::receiveGiftBox), (cli_user_gift_box_get_in{1, 12}));

    for (int box = 0; box < 2; ++box) {
        arrives(Cmd::receiveGiftBox, {.rewards = {{ItemId::gold, 5}}});
        EXPECT_EQ(ex.giftBoxes, 1);
    }
    EXPECT_EQ(user.getGold(), 10);
}
