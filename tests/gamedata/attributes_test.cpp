/*
 * Dresses a hero so that each source of attributes brings known numbers, then checks sums, fight
 * points and what panels show. The fixture loads the tables, outfit() sets the sources on a role,
 * and sheetOf() recomputes the role and reads ten values. Tests take one source away, add
 * multipliers on top, or ask the formulas for a single share. The last two tests need no hero:
 * they call cost and training formulas directly, the latter with draws chosen by the test.
 */
#include "ResourcesManager/FlySwordConfig.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/RoleNerveConfig.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "Utility/Bits.h"
#include "tests/gamedata/SmallWorld.h"

using namespace LIB_FORMULA;
using testing::ElementsAre;

// HP, outer attack and defence, inner attack and defence, toughness, crit, recovery, reduction, bonus.
using Sheet = std::array<i64, 10>;

// Recomputes before reading, so changes made straight to the fields of a role are in the sheet.
static Sheet sheetOf(RoleData* role) {
    role->refreshBaseAttr();
    return {role->getMaxHp(),
            role->getOutAttack(),
            role->getOutDefence(),
            role->getInAttack(),
            role->getInDefence(),
            role->getToughness(),
            role->getCrit(),
            role->getRecoverHP(),
            role->getReduceHurt(),
            role->getAddhurt()};
}

class HeroAttributes : public SmallWorld {
protected:
    HeroAttributes() {
        loadGear();
        load(GameData::pSwordAttrConf, "");
        load(GameData::pFlySwordConfig, R"(<strong><param lv="1" name="a" effect="10"/></strong>)");
        // Level 10 is the only row, so a hero at any other level gets nothing from this table, and
        // the first case below sees the whole row vanish.
        load(GameData::pRoleAttrConf, R"(<ROLE_TYPE ID="1">
            <LEVEL LV="10" life="1000" outAttack="100" outDef="50" inAttack="80" inDef="40" toughness="30"
                   crit="20" recoverHP="7" reduceHurt="5" addhurt="6"/></ROLE_TYPE>)");
        load(GameData::pSkillConf, R"(<SKILL ID="1009" name="a">
            <LEVEL skillLevel="1" costPower="1" desc="a" HPValue="1"/>
            <LEVEL skillLevel="2" costPower="1" desc="a" HPValue="50" OutAttackValue="5" OutDefValue="7"
                   InAttackValue="6" InDefValue="4" defCritValue="2" CritPrecent="3" ReducehurtValue="1"
                   AddhurtValue="8"/></SKILL>)");
        // Only the row with index 9 belongs to the bit that outfit() sets. The others carry 77777
        // so that one counted by mistake stands out at once in the HP.
        load(GameData::pGuildSkillConf, R"(
            <SKILL index="9" ID="901" name="a" HpValue="300" OutAttackValue="1" OutDefValue="2"
                   InAttackValue="3" InDefValue="4" ToughnessValue="5" CritValue="6"/>
            <SKILL index="2" ID="9" name="b" HpValue="77777"/>
            <SKILL index="513" ID="10" name="c" HpValue="77777"/>
            <SKILL index="0" ID="11" name="d" HpValue="77777"/>)");
        // Numbers up to 1 work as shares of the sum and 25 is added as it is, as the test of the
        // title shows.
        load(GameData::pHeroTitleConfig, R"(<param id="1" hp="0.5" outatk="25" indef="1" rhurt="0.5">
            <extern><condition id="2"/></extern></param>)");

        std::string points;
        // Four points, of which outfit() opens three: 100 HP, 9 crit and 3 recovery. The fourth,
        // worth 1000 outer attack, must not count.
        for (int id = 0; const auto& [kind, value] : {std::pair(1, 100), {7, 9}, {8, 3}, {2, 1000}})
            points += formatText(R"(<NERVE id="%d" name="a" need_air="1" rate="1" cooldown="0" need_level="1"
                                    effect_type="%d" effect_value="%d"/>)",
                                 ++id,
                                 kind,
                                 value);
        load(GameData::pRoleNerveConfig, points);
    }

    // Sets every source again on each call, so a test can take one away and start afresh with the
    // same role.
    void outfit(HeroData* role) {
        role->roleId = 1;
        // Level 10 begins at 900, so 950 stands in the middle of it.
        role->setExp(950);
        role->trainAttribute = {200, 10, 11, 12, 13, 14};
        role->setNerveLevel(3);
        role->skillLvChange(1009, 2);
        role->addEquipItem(blade);
        role->starStones[4] = {.item_id = 110001, .level = 3};
        role->swordLevel = 1;
        role->swordStars = 10;
        role->swordStrengthen = 1;
        // Bit 8 stands for index 9: the bits count from 0, the indexes from 1.
        setBit(role->guildSkillBits, 8);
        if (role->isOwn) player->guildId = 4;
        (role->isOwn ? ex->followers : role->followers) = followers;
    }

    // Kind 2 appears twice to show that equal kinds add up, 10 + 5. The entry of kind 0 is a gap
    // in the middle, and its 99 must not count anywhere. The 1 between the gems is no gem and adds
    // nothing.
    const package_equipment_t blade{.item_id = 40010,
                                    .strengthen_level = 4,
                                    .attach_attrs = {{{2, 10}, {2, 5}, {0, 99}, {7, 3}}},
                                    .gem_slots = {20701, 1, 20702}};
    // The fighter, a helper of his, the hero's three, and one too many.
    const std::vector<follower_info_t> followers{{1, 60001, 150, 1, 3},
                                                 {2, 60002, 0, 5},
                                                 {3, 60001, 0, 2},
                                                 {4, 60001, 100, 3},
                                                 {5, 60002, 0, 4},
                                                 {6, 60002, 0, 4}};
    // The HP, for example, are 1000 from the level, 200 training, 100 meridians, 50 skill, 242
    // blade, 90 star stone, 66 helpers, 300 guild and 2178 sword, together 4226.
    const Sheet outfitted{4226, 371, 196, 274, 196, 399, 199, 16, 13, 27};
};

TEST_F(HeroAttributes, EachSourceAddsItsShareAndNothingElse) {
    const struct {
        const char* source;
        std::function<void()> takeAway;
        // What the sheet loses when the source goes. Numbers left out at the end are 0, as in any
        // array initialised with fewer values.
        Sheet share;
    } sources[] = {
        {"level", [&] { hero->setExp(0); }, {1000, 100, 50, 80, 40, 30, 20, 7, 5, 6}},
        {"training", [&] { hero->trainAttribute = {}; }, {200, 10, 11, 12, 13, 14}},
        {"training lost", [&] { hero->trainAttribute.outAttack = -1; }, {0, 11}},
        {"meridians", [&] { hero->setNerveLevel(0); }, {100, 0, 0, 0, 0, 0, 9, 3}},
        {"passive skill", [&] { hero->skillLvChange(1009, 0); }, {50, 5, 7, 6, 4, 2, 3, 0, 1, 8}},
        {"washing", [&] { hero->equipment[3].attach_attrs = {}; }, {0, 15, 0, 0, 0, 0, 3}},
        {"gems", [&] { hero->equipment[3].gem_slots = {}; }, {0, 0, 0, 17, 0, 21}},
        {"the whole piece", [&] { hero->removeEquipItem(3); }, {242, 100, 0, 17, 25, 21, 32}},
        {"star stone", [&] { hero->starStones = {}; }, {90, 0, 12, 0, 0, 0, 0, 0, 0, 6}},
        {"helpers", [&] { ex->followers.resize(2); }, {66, 22, 0, 28, 0, 0, 3}},
        {"sword", [&] { hero->swordLevel = 0; }, {2178, 133, 114, 128, 110, 327, 126, 6, 7, 7}},
        {"its strengthening", [&] { hero->swordStrengthen = 0; }, {198, 12, 10, 11, 10, 29, 11}},
        {"guild", [&] { player->guildId = 0; }, {300, 1, 2, 3, 4, 5, 6}},
    };
    for (const auto& [source, takeAway, share] : sources) {
        outfit(hero);
        // Also proves that outfit() has put back what the round before took away; without that the
        // difference below would mean nothing.
        ASSERT_EQ(sheetOf(hero), outfitted);
        takeAway();
        Sheet rest = sheetOf(hero);
        // Writes the differences over the second operand: each place of rest becomes outfitted
        // minus rest.
        std::ranges::transform(outfitted, rest, rest.begin(), std::minus());
        EXPECT_EQ(rest, share) << source;
    }
}

TEST_F(HeroAttributes, BooksThenTheTitleRaiseTheSumAndSkillsCountForFightPoints) {
    outfit(hero);
    hero->addUniqueKungFuItem({2, 70002});
    hero->addUniqueKungFuItem({1, 70001});
    // The books are percentages that multiply one another: 4226 × 1.1 × 1.5 gives 6972, where
    // adding 10 and 50 first would give 6761. Outer attack rises by a fifth, from 371 to 445.
    EXPECT_EQ(sheetOf(hero), (Sheet{6972, 445, 196, 274, 196, 399, 218, 16, 13, 27}));

    hero->titleIndex = 9;
    // The title works on the sum the books have already raised: 6972 × 1.5 = 10458 HP, 445 + 25
    // outer attack, inner defence doubled, and 13 × 1.5 cut to 19.
    EXPECT_EQ(sheetOf(hero), (Sheet{10458, 470, 196, 274, 392, 399, 218, 16, 19, 27}));
    EXPECT_EQ(hero->getFightPoint(), 9604);

    for (const auto& [skill, level] : {std::pair(1100, 2), {1001, 3}, {1004, 5}, {1005, 9}, {1012, 7}})
        hero->skillLvChange(skill, level);
    // The two levels of 1100 count 100 each, and the 3 + 5 levels of 1001 and 1004 count 50 each.
    // 1005 and 1012 add nothing.
    EXPECT_EQ(hero->getFightPoint(), 9604 + 2 * 100 + 8 * 50);
    // Skill and level in one number: 1004 × 1000 + 5.
    EXPECT_EQ(player->getLastSkill(), 1004005u);
    EXPECT_EQ(hero->getSKillLv(1009), 2);
    EXPECT_EQ(hero->getSKillLv(1012), 0) << "there is no such slot";

    EXPECT_EQ(hero->getEquipBaseAddedFightPoint(), 469);
    // 17 inner attack count threefold and 21 toughness once: 51 + 21 = 72.
    EXPECT_EQ(hero->getEquipmentDiamondAddedFightPoint(), 72);
    EXPECT_EQ(hero->getEquipmentAttachedFightPoint(), 49);
    EXPECT_EQ(hero->getStarAddedFightPoint(), 99);
    EXPECT_EQ(hero->getTrainAddedFightPoint(), 228);
}

TEST_F(HeroAttributes, AnotherPlayerBringsHisOwnFollowersSwordGuildAndTitle) {
    HeroData* const other = HeroData::create();
    other->isOwn = false;
    // For a role that is not the player's own, outfit() fills his own list of followers and leaves
    // the player's guild and followers alone.
    outfit(other);
    hero->titleIndex = 9;
    // The title given to the hero must not reach the other player; his own, set next, raises 4226
    // by half to 6339.
    EXPECT_EQ(sheetOf(other), outfitted);
    other->titleIndex = 9;
    EXPECT_EQ(sheetOf(other)[0], 6339);

    PartnerData* const partner = PartnerData::create();
    partner->addEquipItem(blade);
    // The blade gives the partner its 242 HP, yet he has no fight points of his own.
    EXPECT_EQ(partner->getFightPoint(), 0);
    EXPECT_EQ(partner->getMaxHp(), 242);
}

TEST_F(HeroAttributes, TheFightingFollowerHasHisOwnHelpers) {
    // The first follower fights: his 150 experience pass the 100 of level 1, so he is level 2,
    // with a skill of level 3.
    const auto fighter = ex->partnerUnitConf(followers);
    ASSERT_TRUE(fighter);
    const UnitBaseConf& unit = fighter->unit;
    EXPECT_EQ(std::tuple(unit.unitId, unit.name, unit.level, unit.resourceId, unit.aiId, fighter->skillLevel),
              std::tuple(1001u, "Mei", 2u, 2001u, 31, 3));
    // His own 100 plus the table's 20 for level 2, times his factor 2 and times 4, make 260; the
    // helper adds 66. Outer attack follows the same way: 20 + 4 × 1.5 × 4 = 44.
    EXPECT_EQ(unit.maxHP, 260u + 66);
    EXPECT_THAT(
        (std::vector{unit.outAttack, unit.outDef, unit.inAttack, unit.inDef, unit.toughness, unit.crit}),
        ElementsAre(44, 18, 54, 23, 14, 13 + 3));
    // Without the first follower nobody in the list fights, so there is no unit to answer.
    EXPECT_FALSE(ex->partnerUnitConf({followers.begin() + 1, followers.end()}));

    // His skill strikes 22 times in a hundred for half as much again: the attacks count as 48 and 59.
    EXPECT_EQ(getBattleFollowerFightPoint(60001, 2, 0), 539);
    EXPECT_EQ(getBattleFollowerFightPoint(60001, 2, 3), 566);

    ex->followers = {{1, 60001, 5, 2}, {2, 60001, 20}, {3, 60001, 10}, {4, 60001, 10}, {5, 60002, 0}};
    // Card 1 has the least experience but is in use. Of the free ones 3 and 4 share the least, 10,
    // and the earlier wins. For a card he does not own the answer is 0.
    EXPECT_EQ(ex->getWorstUnEquippedCard(60001), 3u);
    EXPECT_EQ(ex->getWorstUnEquippedCard(60003), 0u);
}

TEST_F(HeroAttributes, WhatPanelsShowOfOneSource) {
    AttrArray attrs{};
    get_equipment_attrs(blade, attrs);
    // Places are numbered by kind, so the first stays 0. Crit is 29 and not 32, because the 3
    // washed in stand behind the gap.
    EXPECT_THAT(attrs, ElementsAre(0, 242, 100, 0, 0, 25, 0, 29, 0, 0, 0)) << "no gems, nothing after a gap";
    // -1 tells an unknown item from a known one that merely lacks the attribute, which answers 0.
    EXPECT_EQ(get_equipment_base_attr(40011, 0, attrHp), -1);
    EXPECT_EQ(get_equipment_base_attr(40010, 4, attrRecoverHp), 0);

    attrs = {};
    get_fly_sword_attrs(1, 10, 1, attrs);
    // The same numbers that the hero loses when his sword is taken away.
    EXPECT_THAT(attrs, ElementsAre(0, 2178, 133, 114, 128, 110, 327, 126, 6, 7, 7));
    EXPECT_EQ(get_role_hero_title_attr(9, attrReduceHurt, 13), 19u);

    EXPECT_EQ(getFightPointForSeriesEquipments(2, 20), 1029);
    // The ruby's 17 × 3 counts three times and the jade's 21 six times.
    EXPECT_EQ(getFightPointForAllDiamonds(1), 17 * 3 * 3 + 21 * 6);
    // At level 3 the stone was worth 99, so 33 for each level; level 10 makes 330.
    EXPECT_EQ(getFightPointForAllStarStone(10), 330);

    std::vector<int> limits;
    // Goes one past the kinds at both ends, where the limit must be 0.
    for (u32 kind = 0; kind <= 11; ++kind) limits.push_back(get_equipment_train_max_attr(40150, kind));
    EXPECT_THAT(limits, ElementsAre(0, 14779, 2356, 2247, 2356, 2247, 1967, 491, 152, 365, 540, 0));
}

TEST(Costs, StepWhereTheirTablesDo) {
    EXPECT_EQ(get_equipment_strengthen_cost(1, 0), 500u);
    EXPECT_EQ(get_equipment_strengthen_cost(3, 10), 13651u);
    EXPECT_EQ(get_sword_train_cost(1, 10).material, item_unit_t{});
    EXPECT_EQ(attrcal::MissionAttribute::getMissionExp(10), 451u);

    EXPECT_THAT(get_escore_gift(30, 2, 0x01'08'02),
                ElementsAre(item_unit_t{0, 12200}, item_unit_t{10092, 1}));
    EXPECT_THAT(get_escore_gift(30, 6, 0), ElementsAre());
    // Only item 0 is asked for: 5 and 7 in the first entry and 1 in the second. The 9 belong to
    // item 1.
    EXPECT_EQ(getItemCount({{1, 0, {{0, 5}, {1, 9}}, {{0, 7}}}, {1, 0, {}, {{0, 1}}}}, 0), 13u);
}

// Feeds the training formula with a fixed draw and records the limit of each request, so both the
// result and the chances behind it are checked. A draw below n answers 0 to n - 1 and stands for a
// change of 1 to n.
TEST(Training, GainsEarlyAndRisksLossesLate) {
    const struct {
        u32 type, kind, current;
        bool onlyGain;
        std::vector<i32> limits; // of the draws that it takes
        i32 drawn;
        int change;
    } cases[] = {
        {1, attrHp, 49, false, {10}, 9, 10},
        {1, attrHp, 50, false, {100, 2}, 48, -1},
        {1, attrHp, 99, false, {100, 10}, 49, 10},
        {1, attrHp, 100, false, {5}, 4, -5},
        {1, attrOutAttack, 900, true, {4}, 0, 1},
        {2, attrHp, 250, false, {5}, 3, 0},
        {4, attrToughness, 0, false, {4}, 3, 4},
        {5, attrHp, 999, false, {}, 0, 32},
        {6, attrHp, 0, false, {}, 0, 0},
        {1, attrCrit, 0, false, {}, 0, 0},
    };
    for (const auto& session : cases) {
        SCOPED_TRACE(&session - cases);
        std::vector<i32> limits;
        // Notes the limit, then answers the chosen number reduced to the range, so one number can
        // serve two draws with different limits.
        const Chance below = [&](i32 limit) { return limits.push_back(limit), session.drawn % limit; };
        EXPECT_EQ(get_role_train_attr_value(
                      session.type, session.kind, session.current, 1000, session.onlyGain, below),
                  session.change);
        EXPECT_EQ(limits, session.limits);
    }
}
