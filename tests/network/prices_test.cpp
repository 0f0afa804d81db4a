// The prices and limits by which game and server both go, in figures. Both work them out with the same code,
// so one that is wrong is wrong on both sides, and no story that they play together notices it.
#include "Network/Messages/Friend.h"
#include "Network/Messages/Guild.h"
#include "Network/Messages/Shop.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerSynthesisConf.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/ArenaRules.h"
#include "Rules/BossRules.h"
#include "Rules/BountyRules.h"
#include "Rules/CommerceRules.h"
#include "Rules/CostFormulas.h"
#include "Rules/EscortRules.h"
#include "Rules/EventRules.h"
#include "Rules/FarmRules.h"
#include "Rules/GiftRules.h"
#include "Rules/MissionRules.h"
#include "Rules/PastimeRules.h"
#include "Rules/StarRewards.h"
#include "Rules/WelfareRules.h"

#include <gmock/gmock.h>

using namespace LIB_FORMULA;

namespace {

// Loads the configuration tables before each test. If that fails, the fatal assertion in SetUp()
// keeps the test's body from running, and so from reading rows that are not there.
struct Prices : testing::Test {
    void SetUp() override { ASSERT_TRUE(GameData::loadAllConf()); }
};

// clang-format off

TEST_F(Prices, AreTheseFigures) {
    // The second column is the constant in the rules, the third the figure written out by hand.
    // Changing a rule on purpose means changing its figure here too; a figure must not be replaced
    // by the constant, or the row would compare it with itself.
    const struct {
        const char* what;
        // One wide signed type for both columns, so that levels, seconds and sums in silver can
        // stand in the same table.
        i64 price, figure;
    } rows[] = {
        {"energy of a fight", MissionRules::energyPerFight, 5},
        {"energy that grows back at once", MissionRules::energyPerPeriod, 5},
        {"seconds until it does", MissionRules::energyPeriod, 1200},
        {"energy that is bought", MissionRules::energyPerPurchase, 40},
        {"medicines in a fight", MissionRules::mostMedicines, 3},
        {"seconds of a raid's round", MissionRules::secondsPerRound, 60},
        {"floors of the tower", MissionRules::towerFloors, 150},
        {"its resets a day", MissionRules::towerResetsPerDay, 1},
        {"gold for red hearts", MissionRules::redHeartsPrice, 300},
        {"waves of the temple", Temple::waves, 120},
        {"its revivals a day", Temple::mostRevives, 10},

        {"energy of a duel", ArenaRules::energyPerDuel, 5},
        {"duels for the day's prize", ArenaRules::duelsForPrize, 5},
        {"prestige that it holds", ArenaRules::prestigeForDuels, 2000},
        {"level for the world's boss", BossRules::worldBossLevel, 27},
        {"level for the guild war", BossRules::guildWarLevel, 45},
        {"attacks on its cities a day", BossRules::attacksPerDay, 5},
        {"seconds until a boss is fought again", BossRules::freeReviveSeconds, 18},
        {"seconds for one who pays", BossRules::paidReviveSeconds, 5},
        {"gold that he pays", BossRules::reviveGold, 10},
        {"seconds on the escort's road", EscortRules::roadSeconds, 600},
        {"caravans a day", EscortRules::escortsADay, 5},
        {"interceptions a day", EscortRules::interceptionsADay, 10},
        {"interceptions of one caravan", EscortRules::interceptionsOfACaravan, 2},
        {"gold for the best caravan", EscortRules::goldForTheBest, 50},

        {"gold for other bounties", Bounty::refreshGold, 10},
        {"gold for five stars", Bounty::raiseGold, 100},
        {"VIP level for five stars", Bounty::raiseVipLevel, 10},
        {"silver for a bounty done at once", Bounty::rushSilver, 500'000},
        {"throws of the dice a day", Pastimes::diceThrows, 3},
        {"energy of a small throw", Pastimes::smallThrow, 10},
        {"energy of a big throw", Pastimes::bigThrow, 20},
        {"plots of the farm", Farm::plotCount, 9},
        {"plots of a new farm", Farm::firstPlots, 2},
        {"VIP level that need not wait for plants", Farm::vipWithoutWait, 5},

        {"gold for the freshman fund", CommerceRules::freshmanFund.price, 500},
        {"gold for the level fund", CommerceRules::levelFund.price, 1000},
        {"VIP level for the funds", CommerceRules::fundVipLevel, 3},
        {"gold for the secret shop's next goods", secretShopRefreshGold, 30},
        {"gold for a prayer", EventRules::onePrayer.gold, 20},
        {"gold for ten prayers", EventRules::tenPrayers.gold, 180},
        {"slips for ten prayers", EventRules::tenPrayers.slips, 9},
        {"seconds of double experience", EventRules::doubledSeconds, 3600},
        {"days until the god of wealth's bag opens", EventRules::wealthDays, 5},
        {"silver for all star stones at one tap", mostSilverForAllDraws, 100'000},
        {"gold for a missed sign-in", WelfareRules::repairPrice, 70},
        {"days until the free VIP gift", WelfareRules::freeVipDays, 7},

        {"friends", FriendList::mostFriends, 50},
        {"energy of a friend's gift", FriendList::energyPerGift, 5},
        {"such gifts a day", FriendList::mostGiftsADay, 40},
        {"gold for a guild", guildFoundingGold, 500},
        {"silver for a guild", guildFoundingSilver, 2'000'000},
        {"gold for impeaching its leader", guildImpeachmentGold, 500},
        {"gold for its shop's next goods", guildShopRefreshGold, 20},
        {"its officers", mostGuildOfficers, 2},
        {"donations a day", GuildDonation::aDay, 6},
        {"silver of a donation", GuildDonation::silver, 20'000},
        {"gold of a donation", GuildDonation::gold, 20},

        {"gold for a cool forge", forgeCoolingGold, 20},
        {"level of a sword that is strengthened", firstTemperedSword, 5},
        {"followers", mostFollowers, 100},
        {"foods at once", mostFed, 6},
        {"seconds between free draws", freeDrawWait, 600},
        {"cells for ten draws", get_draw_cells(true), 4},
        {"gold for qi that cannot fail", nerveSureCostGold, 5},
        {"star stones in the bag", starBagSize, 16},
        {"levels of a star stone", topStarLevel, 24},
        {"gold for calling an astrologer", callAstrologerCostGold, 50},
    };
    // EXPECT and not ASSERT: the loop goes on after a wrong row, and one run names all that
    // differ.
    for (const auto& [what, price, figure] : rows) EXPECT_EQ(price, figure) << what;
}

// Tries each rule on both sides of the points where it changes. With 71 per cent of life left a
// fight gives three stars, with 70 two; with 41 still two, with 40 one. A `>` turned into `>=`
// moves the step by one and fails here, where a figure from the middle of a range would not
// notice.
TEST_F(Prices, ChangeExactlyAtTheirBounds) {
    // The rows also count on from these ids: `yam + 2` can still be promoted and `yam + 3` cannot,
    // so the first id must be the lowest of its follower's qualities.
    constexpr u32 yam = 60001, moth = 60057, greenTea = 69001, dimOx = 110001;
    constexpr u32 frostIron = 20201, pupilRobe = 40701, dragonBlade = 40010;
    using namespace BossRules;
    // Several rows check a limit besides a slope. At 5 energy a round, 23 energy gives 4 rounds
    // and 249 gives 49, but 300 gives 50 and not 60. Changing a caravan is free up to 4 changes,
    // then costs 2 gold more each time: 2 at 5, 8 at 8, 10 at 9, and still 10 at 30.
    const struct {
        const char* what;
        // Gives plain functions and lambdas one shape: one number in, one out. Rules with more
        // arguments are wrapped in a lambda that fixes the others. A bool arrives as 0 or 1, and
        // -1 is an answer of its own, as for a tenth plot of the farm, which cannot be bought.
        std::function<i64(u32)> price;
        // Pairs of argument and expected result. For cells the price is a running sum: from 60 to
        // 63 it is 1 + 2 + 3 = 6, and to 150 it is 1 + 2 + ... + 90 = 4095, where it stays for
        // 151. For ores it is 2 gold for each one missing out of ten: 20 with none, 2 with nine,
        // and 0, not less, with eleven.
        std::vector<std::pair<u32, i64>> figures;
    } rows[] = {
        {"energy, by mission", MissionRules::energyFor,
         {{101, 5}, {10101, 5}, {30101, 5}, {20001, 0}, {80101, 0}, {90002, 0}}},
        {"gold for a raid's round, by mission", MissionRules::goldPerRound,
         {{101, 5}, {10101, 20}, {30101, 10}, {90001, 5}, {90002, 9}, {90004, 9}}},
        {"rounds of a raid, by energy", [](u32 energy) { return MissionRules::mostRoundsNow(101, energy); },
         {{4, 0}, {5, 1}, {23, 4}, {249, 49}, {300, 50}}},
        {"stars, by the life that is left", [](u32 percent) { return MissionRules::starsFor(percent, 0); },
         {{71, 3}, {70, 2}, {41, 2}, {40, 1}}},
        {"stars, by medicines", [](u32 used) { return MissionRules::starsFor(100, used); }, {{0, 3}, {1, 1}}},
        {"gold for a sweep up to this floor", [](u32 best) { return MissionRules::towerSweepPrice(1, best); },
         {{0, 0}, {1, 5}, {10, 50}, {150, 750}}},
        {"per cent more from treasures, by VIP level", MissionRules::treasureBonusPercent,
         {{0, 0}, {1, 5}, {16, 80}}},
        {"gold for a revival in the temple", Temple::reviveGold, {{0, 10}, {9, 100}}},

        {"bounties a day, by VIP level", Bounty::perDay,
         {{2, 8}, {3, 10}, {5, 10}, {6, 12}, {8, 12}, {9, 14}, {11, 14}, {12, 16}, {13, 16}, {14, 18},
          {15, 20}}},
        {"gold for energy, by purchases", cal_buy_energy_cost_gold,
         {{0, 20}, {1, 30}, {4, 30}, {5, 40}, {9, 40}, {10, 50}}},
        {"gold for hammers, by purchases", cal_buy_hammer_cost_gold, {{0, 10}, {3, 25}}},
        {"gold for another caravan, by changes", EscortRules::goldForReroll,
         {{4, 0}, {5, 2}, {8, 8}, {9, 10}, {30, 10}}},
        {"prestige, by rank in the arena", get_arena_rank_prize,
         {{0, 0}, {1, 300}, {2, 280}, {3, 265}, {4, 255}, {5, 245}, {6, 235}, {7, 230}, {8, 225}, {9, 220},
          {10, 215}, {15, 209}, {100, 200}, {101, 198}, {999, 181}, {1000, 170}, {9999, 81}, {10000, 80}}},

        {"silver for a plot of the farm", get_expand_land_cost_yxb,
         {{2, 0}, {3, 480'000}, {4, 810'000}, {5, 1'250'000}, {6, 1'815'000}, {7, 2'520'000}, {8, 3'380'000},
          {9, 5'760'000}, {10, -1}}},
        {"level for a plot", get_expand_land_open_level,
         {{2, 0}, {3, 32}, {4, 34}, {5, 36}, {6, 38}, {7, 40}, {8, 42}, {9, 44}, {10, -1}}},
        {"gold for ripening a plant", Farm::ripeningGold,
         {{10059, 0}, {10060, 5}, {10061, 10}, {10062, 15}, {10063, 5}, {10068, 15}, {10069, 0}}},
        {"what is harvested, by the seed's type", Farm::harvestOf, {{305, 0}, {306, 4}, {307, 3}}},

        {"seconds until the forge is cool",
         [](u32 count) { return get_cooldown_time(strengthenCooldown, count); },
         {{1, 10}, {10, 190}}},
        {"runes for a gem, by its level", cal_compose_gem_req_rune_num,
         {{1, 999999}, {2, 1}, {15, 14}, {16, 999999}}},
        {"gold for ten ores, by those that he has",
         [](u32 ores) { return getNeedGold({{frostIron, 10}}, [=](u32) { return ores; }); },
         {{0, 20}, {9, 2}, {11, 0}}},
        {"silver for a piece of level 10 that is sold",
         [](u32 piece) { return get_equipment_sell_price(*GameData::getItem(piece), 10); },
         {{pupilRobe, 51'936}, {dragonBlade, 153'354}}}, // no more than it has cost
        {"a sword's stars, by its level", getSowrdMaxLevel, {{1, 2}, {4, 8}, {5, 10}, {12, 10}}},
        {"notes for a follower's skill, by its level", get_follower_skill_upgrade_fragment_cost_count,
         {{1, 10}, {2, 20}, {3, 40}, {4, 80}, {5, 120}, {6, 160}, {7, 240}, {8, 360}, {9, 720}, {10, 0}}},
        {"what he eats of three foods, by the hero's level",
         [](u32 level) {
             // One food with an item id and two that carry experience, in this order. The order
             // matters to the result, since `eaten` tells how many of them are taken.
             const std::vector<follower_info_t> foods{{.item_id = greenTea}, {.exp = 9}, {.exp = 9}};
             // The hero's level limits how much the follower can take in: nothing at level 4, one
             // food at level 5, all three at level 6.
             const auto feeding = get_feeding({.item_id = yam}, foods, level);
             // No feeding at all becomes -1, so that it cannot be confused with a feeding that ate
             // 0 foods.
             return feeding ? i64(feeding->eaten) : -1;
         },
         {{4, -1}, {5, 1}, {6, 3}}},
        {"experience of two who become one, by the hero's level",
         [](u32 level) { return get_united_exp(yam, 50, 700, level); }, {{1, 71}, {5, 737}, {6, 750}}},
        {"gold for a Moth made of nobody, by wild fragments",
         [](u32 wild) {
             // The row is read through the pointer in the next statement, so the loaded table must
             // contain this follower.
             const auto* const row = GameData::pPartnerSynthesisConf->getSynthesisConfByID(moth);
             // The empty braces mean that he owns nothing towards it. Each wild fragment then
             // saves 150 gold: 2550 without, 2550 - 4 * 150 = 1950 with four, 1800 with five.
             return get_synthesis_bill(*row, {}, wild, 50).gold;
         },
         {{0, 2550}, {4, 1950}, {5, 1800}}},
        {"cards that cannot be promoted", is_follower_top_quality, {{yam, 0}, {yam + 2, 0}, {yam + 3, 1}}},

        {"gold for cells, by what the bag will hold",
         [](u32 cells) { return get_bag_cells_cost_gold(60, cells); },
         {{60, 0}, {61, 1}, {63, 6}, {150, 4095}, {151, 4095}}},
        {"gold for a sure try, by its rate",
         [](u32 rate) {
             // A point made by hand instead of one from the tables, so the rate can be set right
             // at the bound.
             RoleNerveConf_t point;
             point.rate = rate;
             // `true` asks for the try that cannot fail. It costs 5 gold at a rate of 99 and
             // nothing at 100, where there is no risk left to pay for.
             return get_nerve_cost_gold(point, true);
         },
         {{99, 5}, {100, 0}}},
        {"gold for rested meridians, by seconds", get_nerve_cooldown_cost_gold,
         {{0, 0}, {1, 1}, {60, 1}, {61, 2}}},
        {"silver for a star stone, by astrologer", get_astrology_cost_yxb,
         {{0, 0}, {1, 10'000}, {2, 20'000}, {3, 40'000}, {4, 60'000}, {5, 100'000}, {6, 0}}},
        {"level for a star's seat", get_star_seat_open_level, {{1, 25}, {6, 50}}},

        {"what a star stone is worth, by its level",
         [](u32 level) { return get_star_ston_worth(*GameData::getItem(dimOx), level); },
         {{1, 30}, {2, 150}, {9, 30'630}, {10, 30'630}}},
        {"starlight for its next level",
         [](u32 level) { return get_star_ston_upgrade_cost(*GameData::getItem(dimOx), level); },
         {{1, 120}, {2, 240}, {9, 30'720}, {10, 30'720}}},

        {"yuan, by product", [](u32 product) { return CommerceRules::priceOf(product, false); },
         {{1, 6}, {2, 30}, {3, 98}, {4, 198}, {5, 328}, {6, 648}}},
        {"round yuan, by product", [](u32 product) { return CommerceRules::priceOf(product, true); },
         {{1, 10}, {2, 50}, {3, 100}, {4, 500}, {5, 1000}, {6, 2000}}},
        {"the first 100 gold, by product",
         [](u32 product) { return CommerceRules::goldWithBonus(product, 100, true); },
         {{1, 300}, {6, 300}}},
        {"100 gold more", [](u32 product) { return CommerceRules::goldWithBonus(product, 100, false); },
         {{1, 100}, {2, 100}, {3, 149}, {4, 298}, {5, 592}, {6, 1396}}},
        {"a good that is cheaper from VIP 3 on",
         [](u32 vip) {
             // Both prices in one good, told apart by the buyer's VIP level. The level named
             // belongs to the cheaper side: VIP 2 pays 9, VIP 3 already 7.
             const shop_item_info_t good{.price = 9, .vip_price = 7, .vip_level = 3};
             return CommerceRules::unitPriceOf(good, vip);
         },
         {{2, 9}, {3, 7}}},
        {"gold of the free VIP gift, by VIP level", WelfareRules::freeVipGold, {{0, 100}, {1, 500}}},
        {"friends to recommend, by level",
         [](u32 level) { return WelfareRules::openFriendBracket(level, 0).value_or(99); },
         {{9, 99}, {10, 0}, {14, 0}, {15, 1}, {20, 2}, {29, 2}, {30, 3}}},

        {"a guild's points for a share, by its level", GuildDonation::pointsAShare, {{1, 6}, {5, 10}}},
        {"stars of 21 for each reward", [](u32 reward) { return starThresholds(21)[reward - 1]; },
         {{1, 7}, {2, 14}, {3, 21}}},
        {"days in a row, by the week's bits", [](u32 days) { return WelfareRules::longestStreak(days << 8); },
         {{0b1011011, 2}, {0b1110011, 3}, {0b1111111, 7}}},

        // The recipes behind claims; what each pays stands in swap.xml.
        {"for a hero's level", GiftRules::levelRecipe, {{1, 3007}, {14, 3020}}},
        {"for fight points", GiftRules::fightPointRecipe, {{1, 3021}, {18, 3038}}},
        {"for a VIP level", GiftRules::vipRecipe, {{1, 3118}, {15, 3132}, {16, 3233}}},
        {"for the day's activity", GiftRules::activityRecipe, {{1, 10501}, {4, 10504}}},
        {"for time on line", WelfareRules::onlineRecipe, {{1, 3046}, {7, 3052}}},
        {"for signing in", WelfareRules::dayRecipe, {{1, 3171}, {7, 3177}}},
        {"for days in a row", WelfareRules::streakRecipe, {{1, 3178}, {3, 3180}}},
        {"for a target of the first days", WelfareRules::targetRecipe, {{1, 4601}, {16, 4616}}},
        {"for a follower's goal", WelfareRules::partnerGoalRecipe, {{1, 3162}, {3, 3164}}},
        {"for recommended friends", WelfareRules::friendRecipe, {{0, 10110}, {3, 10113}}},
        {"for paying on a weekday", CommerceRules::dailyGiftRecipe, {{0, 22027}, {1, 22021}, {6, 22026}}},
        {"for a rank in the arena", ArenaRules::recipeOfRankReward, {{1, 50010}, {10, 50001}}},
        {"for a guild's rank in its war", [](u32 rank) { return recipeOf(ofGuild, rank); },
         {{1, 8001}, {4, 8004}, {9, 8004}}},
        {"for a member's", [](u32 rank) { return recipeOf(ofMember, rank); },
         {{1, 8011}, {3, 8013}, {4, 8014}, {20, 8014}, {21, 8015}}},
    };
    // The last rows are recipe numbers, and they do not always run on evenly. VIP levels 1 to 15
    // lead to 3118 up to 3132, but 16 to 3233; weekday 0 comes after 6, with 22027 behind 22026. A
    // guild's rank from 4 on shares recipe 8004. That is why the odd ends stand beside the first
    // and last regular ones.
    for (const auto& [what, price, figures] : rows) {
        // Prints the argument beside the row's name, since one row holds several cases. For the
        // days in a row it is the bit pattern as a number: 0b1110011 has runs of two and three
        // days and must give 3.
        for (const auto& [of, figure] : figures) EXPECT_EQ(price(of), figure) << what << ": " << of;
    }
}

// The same kind of table for prices that consist of items. The results are lists, so a wrong item
// is found as well as a wrong count.
TEST_F(Prices, AreTakenInTheseItems) {
    using Items = std::vector<item_unit_t>;
    // `silver` and `nothing` are both 0. An entry of `nothing` therefore means item 0 with count
    // 0, which is how these functions say that there is no price; what tells it from silver is the
    // count.
    constexpr u32 silver = 0, gold = 2, qi = 4, prestige = 6, nothing = 0;
    const struct {
        const char* what;
        // Returns a list even where the rule gives a single item; the lambdas wrap it in braces.
        // Results of several parts are laid out in a fixed order that the figures repeat.
        std::function<Items(u32)> price;
        std::vector<std::pair<u32, Items>> figures;
    } rows[] = {
        {"a wash, by its mode", [](u32 mode) { return Items{get_wash_price(mode)}; },
         {{1, {{silver, 20'000}}}, {2, {{gold, 10}}}, {3, {{nothing, 0}}}}},
        {"what is fused, with its result",
         [](u32 material) {
             // Empty for a material that cannot be fused, such as 21003 or 20715, the ends of
             // their rows.
             const auto fusing = get_fusing(material);
             // The result comes first, then what is used up: four of 21001 and two of 10082 make
             // one 21002. Putting the result into the list checks that the step leads to the right
             // item.
             return fusing ? Items{{fusing->result, 1}, fusing->material, fusing->runes} : Items{};
         },
         {{21001, {{21002, 1}, {21001, 4}, {10082, 2}}},
          {21002, {{21003, 1}, {21002, 4}, {10082, 2}}}, {21003, {}},
          {20701, {{20702, 1}, {20701, 2}, {10082, 1}}},
          {20714, {{20715, 1}, {20714, 2}, {10082, 14}}}, {20715, {}}}},
        {"refining, with its result",
         [](u32 piece) {
             // Holds nothing for a piece that has no refined form. Piece 42701, itself the result
             // of refining 40701, is such a case.
             const auto refining = get_refining(piece);
             // Has to come before the unpacking below, which reads the value and may not do so
             // when there is none.
             if (!refining) return Items{};
             const auto [result, price, materials] = *refining;
             // Result, silver, then the two materials: 40001 becomes 42001 for 1,000,000 silver
             // with 50 each of 20001 and 20002.
             return Items{{result, 1}, {silver, price}, materials[0], materials[1]};
         },
         {{40001, {{42001, 1}, {silver, 1'000'000}, {20001, 50}, {20002, 50}}},
          {40701, {{42701, 1}, {silver, 1'000'000}, {20001, 50}, {20005, 50}}},
          {42701, {}}}}, // the tables end there
        {"whetstones from three patterns", [](u32 pattern) { return Items{get_pattern_extract(pattern, 3)}; },
         {{30004, {{21001, 12}}}, {30626, {{21001, 600}}}}},
        {"a sword's tenth star, by its level",
         [](u32 level) { return Items{get_sword_train_cost(level, 9).material}; },
         {{0, {{nothing, 0}}}, {1, {{21104, 10}}}, {2, {{21104, 30}}},
          {12, {{21104, 230}}}, {13, {{nothing, 0}}}}},
        {"a sword's next level", [](u32 level) { return Items{get_sword_upgrade_cost(level).material}; },
         {{0, {{nothing, 0}}}, {1, {{21101, 15}}}, {2, {{21101, 20}}}, {3, {{21101, 35}}}, {4, {{21102, 55}}},
          {5, {{21102, 90}}}, {6, {{21102, 150}}}, {7, {{21103, 200}}}, {8, {{21103, 290}}},
          {9, {{21103, 390}}}, {10, {{21103, 500}}}, {11, {{21103, 660}}}, {12, {{nothing, 0}}}}},
        {"a bow to one of the arena's three, with its prestige",
         [](u32 place) {
             // Places count from 1 and the array from 0, hence the subtraction; at() throws for a
             // place beyond the array instead of reading past it.
             const ArenaRules::Worship& terms = ArenaRules::worships.at(place - 1);
             // Gold and silver are both listed even when one is 0, so a row also proves that the
             // other currency is not asked for: the first place takes 50 gold and no silver, the
             // third 20,000 silver and no gold.
             return Items{{gold, terms.gold}, {silver, terms.silver}, {prestige, terms.prestige}};
         },
         {{1, {{gold, 50}, {silver, 0}, {prestige, 3000}}},
          {2, {{gold, 20}, {silver, 0}, {prestige, 2000}}},
          {3, {{gold, 0}, {silver, 20'000}, {prestige, 1000}}}}},
        {"the prize of a great boss's round, by rank",
         [](u32 rank) {
             // Ranks 4 and 10 share a prize and 11 gets the next lower one, so the row checks both
             // ends of that group.
             const BossRules::Prize prize = BossRules::prizeOfRank(rank);
             return Items{{silver, prize.silver}, {qi, prize.nerve}};
         },
         {{1, {{silver, 200'000}, {qi, 5000}}}, {2, {{silver, 150'000}, {qi, 4000}}},
          {3, {{silver, 100'000}, {qi, 3000}}}, {4, {{silver, 60'000}, {qi, 2000}}},
          {10, {{silver, 60'000}, {qi, 2000}}}, {11, {{silver, 30'000}, {qi, 1000}}}}},
        {"ten draws, one, and one with a tally",
         [](u32 kind) {
             // Fixes what the three cases have in common and leaves open whether ten are drawn and
             // how many tallies he has.
             const auto price = [&](bool ten, u64 tallies) {
                 // The inner lambda answers the question how many he owns with the same number for
                 // any item, so the rule itself has to pick the right tally for the kind.
                 return get_draw_price(kind, ten, false, [=](u32) { return tallies; });
             };
             // Nine tallies are one too few for ten draws, so these cost gold: 360 for the first
             // kind, the price of nine single draws at 40. Without a tally one draw costs 40 gold;
             // with one it takes the tally 10005 and no gold.
             return Items{price(true, 9), price(false, 0), price(false, 1)};
         },
         {{1, {{gold, 360}, {gold, 40}, {10005, 1}}}, {2, {{gold, 1620}, {gold, 180}, {10006, 1}}}}},
        {"training, by its kind",
         [](u32 kind) {
             const TrainingTerms terms = get_train_terms(kind);
             // Pills and gold are listed together because some kinds take both. Kinds 3 and 4 ask
             // ten times what 1 and 2 do: 50 pills instead of 5, and 10 gold instead of 1 for the
             // kinds that cost gold.
             return Items{{100100, terms.pills}, {gold, terms.gold}};
         },
         {{1, {{100100, 5}, {gold, 0}}}, {2, {{100100, 5}, {gold, 1}}},
          {3, {{100100, 50}, {gold, 0}}}, {4, {{100100, 50}, {gold, 10}}}}},
        {"a book's pages, by its quality",
         [](u32 quality) { return Items{get_book_decompose_gain(int(quality))}; },
         {{1, {{nothing, 0}}}, {2, {{21105, 5}}}, {5, {{21108, 5}}}, {6, {{nothing, 0}}}}},
        {"a caravan's load at level 30, by its quality",
         [](u32 quality) { return get_escore_gift(30, quality, 0); },
         {{1, {{silver, 11'000}, {69001, 5}, {10092, 2}}}, {2, {{silver, 12'200}, {69001, 8}, {10092, 2}}},
          {3, {{silver, 14'000}, {69002, 5}, {10094, 2}}}, {4, {{silver, 17'000}, {69003, 3}, {10096, 2}}},
          {5, {{silver, 35'000}, {69003, 10}, {10098, 4}}}, {6, {}}}},
    };
    // A quality outside the known ones is part of the figures too: a book of quality 1 or 6 gives
    // item 0 with count 0, while a caravan of quality 6 gives an empty list. The two answers are
    // different and must not be exchanged.
    for (const auto& [what, price, figures] : rows) {
        // Vectors are compared entry by entry, so the order within a price counts, and so does an
        // entry too many or too few.
        for (const auto& [of, figure] : figures) EXPECT_EQ(price(of), figure) << what << ": " << of;
    }
}

// clang-format on

} // namespace
