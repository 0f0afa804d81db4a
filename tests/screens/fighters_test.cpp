// The rules of a blow, and what units, missiles and traps do with them.
#include "BattleScene/BattleLoot.h"
#include "BattleScene/Missiles.h"
#include "BattleScene/TrapSprite.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/UnitBaseConf.h"
#include "Utility/FormatText.h"
#include "engine/clock.h"
#include "tests/gamedata/TableFiles.h"
#include "tests/screens/SmallFight.h"

using Fighters = SmallFight;

// Three ways of dealing a blow run over one table of cases, with a small skill table that holds
// only the rows needed. A code such as 1001001 is skill 1001 at level 1.
TEST(Damage, FollowsTheAttackersKindAndTheSkillsRow) {
    loadTables({{"skill", R"(
        <SKILL ID="1001" name="Sweep"><LEVEL skillLevel="1" costPower="1" desc="-" OutAttackPrecent="0.5" AddhurtValue="7"/></SKILL>
        <SKILL ID="1100" name="Storm"><LEVEL skillLevel="1" costPower="1" desc="-" OutAttackPrecent="0.5"/></SKILL>)"}});
    using namespace CalculateDamage;
    enum Kind { plain, skill, thrown };
    struct Case {
        const char* what;
        u32 attacker;
        Kind kind;
        SkillCode code;
        f32 defence; // against the outer part, and half of it against the inner one
        i64 hurt;    // a defender of level 1 takes one more from each of the two parts
    };
    // The blow weighs the outer part by 1 and the inner by 0.5. A plain one deals 100 - 20 = 80
    // and (40 - 10) * 0.5 = 15, and 2 for the level, which makes 97. Skill 1001 applies its 0.5
    // twice: 100 * 1.5 * 1.5 - 20 = 205, and its 7 comes last, for 229. The combo skill takes 0.5
    // instead of the whole attack, 50 - 20 = 30, and drops the inner part.
    const Case cases[] = {
        {"both parts, each by its factor", UnitType::hero, plain, {}, 20, 80 + 15 + 2},
        {"a defence that stops all", UnitType::monster, plain, {}, 500, 2},
        {"a trap", UnitType::strikingTrap, plain, {}, 20, 1},
        {"a trap's missile", UnitType::strikingTrap, thrown, {}, 20, 0},
        {"a skill's percentage, in the attack and on top",
         UnitType::hero,
         skill,
         1001001,
         20,
         205 + 15 + 2 + 7},
        {"the combo skill's, in the place of a plain blow", UnitType::hero, skill, 1100001, 20, 30 + 0 + 2},
        {"an unknown skill", UnitType::hero, skill, 1999001, 20, 97},
        {"a follower's, by its level", UnitType::partner, skill, 5001002, 20, 97 * 50 / 100},
        {"a monster's missile knows no skill", UnitType::boss, thrown, 1001001, 20, 97},
        {"a friend's missile", UnitType::friendHero, thrown, 1001001, 20, 229},
    };
    for (const Case& c : cases) {
        const UnitBaseConf attacker{.unitType = c.attacker, .outAttack = 100, .inAttack = 40};
        const UnitBaseConf defender{.level = 1, .outDef = c.defence, .inDef = c.defence / 2};
        const Blow blow{attacker, defender, 1, 0.5f};
        const Hurt hurt = c.kind == plain   ? getNormalAttackHurt(blow)
                          : c.kind == skill ? getSkillAttackHurt(blow, c.code)
                                            : getThrowAttackHurt(blow, c.code);
        EXPECT_EQ(hurt, Hurt{c.hurt}) << c.what << ": " << hurt.amount;
    }

    // So large a crit makes the chance as good as certain. The giant's hurt is beyond 32 bits, and
    // a float of that size moves in steps of 1024, so the last 2 survives only if it is added to
    // an integer.
    const UnitBaseConf keen{.outAttack = 5, .crit = 1e12f}, giant{.outAttack = 1e10f}, victim{.level = 1};
    EXPECT_EQ(getNormalAttackHurt({keen, victim}), (Hurt{10, true})); // 7 and a half as much again
    EXPECT_EQ(getNormalAttackHurt({giant, victim}).amount, 10'000'000'002);

    const UnitBaseConf lucky{.crit = 300}, tough{.level = 2, .toughness = 200};
    // The chance is 300 / 1200 = 0.25: the defender's toughness and 100 for each of his levels
    // swell the divisor.
    EXPECT_FLOAT_EQ(lucky.getCritChance(0, tough), 300.f / (300 + 200 + 2 * 100 + 500));
}

// This one reads the game's own tables, so a changed row whose text was not changed with it fails
// here. With a percentage of 0.5 the skill deals 1.5 * 1.5 = 2.25 times the attack, and the text
// would have to say 125% more.
TEST(Damage, ASkillsTextSaysHowMuchMoreItDeals) {
    ASSERT_TRUE(GameData::loadAllConf());
    const UnitBaseConf victim{.level = 1};
    for (const u32 level : {1u, 12u, 110u}) {
        const SkillCode skill{1001, level};
        // An attack of a million makes the few points added for level and skill vanish in whole
        // percents. The flat value of the row is put into the divisor, so that only the percentage
        // is left.
        const f32 attack = 1e6f, raised = attack + f32(skill.row()->OutAttackValue);
        const UnitBaseConf hero{.unitType = UnitType::hero, .outAttack = attack};
        const i64 dealt = CalculateDamage::getSkillAttackHurt({hero, victim, 1, 0}, skill).amount;
        EXPECT_THAT(skill.row()->desc,
                    testing::HasSubstr(formatText(" %.0f%% more", double(dealt) / raised * 100 - 100)));
    }
}

// Blows

TEST_F(Fighters, AHeldButtonChainsBlowsThatHitOnceEachAndEndByThrowingTheFoe) {
    begin();
    // Only the first stands within reach on the side that he faces; the other two must stay
    // unhurt.
    const auto near = addFoe(100), behind = addFoe(-150), far = addFoe(700);
    const int rage = hero->getMp(), blows = int(hero->getResource().attacks.size());
    const float stoodAt = near->position.x;

    // One attackBegin is enough: while the button is held, each blow leads to the next, up to the
    // last one, which throws the foe.
    hero->attackHeld = true;
    hero->attackBegin();
    ASSERT_TRUE(stepUntil([&] { return near->getAction() == RoleAction::flying; }));
    // Let go at once, or he would start another chain and spoil the counts below.
    hero->attackHeld = false;

    EXPECT_EQ(near->getBeHitCount(), blows);
    EXPECT_EQ(behind->getBeHitCount() + far->getBeHitCount(), 0);
    EXPECT_EQ(hero->getCombo(), blows);
    // Each hit brings 2 points of rage.
    EXPECT_EQ(hero->getMp(), rage + 2 * blows);
    EXPECT_EQ(hero->getDamage(), near->getHurtHp());

    const float thrownFrom = near->position.x;
    ASSERT_TRUE(stepUntil([&] { return near->getAction() == RoleAction::getUp; }));
    EXPECT_GT(thrownFrom, stoodAt + 20) << "each blow pushes it away from the hero";
    EXPECT_GT(near->position.x, thrownFrom) << "and so does the throw";
    EXPECT_FALSE(near->canUnderAttack());
    ASSERT_TRUE(stepUntil([&] { return near->getAction() == RoleAction::stand; }));
    EXPECT_FALSE(near->canUnderAttack()) << "he has a moment to strike back";

    // The pause is a little over three seconds at 60 steps a second. It ends both the foe's
    // protection and the combo count.
    step(190); // too long a pause for the count
    EXPECT_TRUE(near->canUnderAttack());
    near->position.x = hero->position.x + 100;
    strikeWith(hero);
    EXPECT_EQ(hero->getCombo(), 1);
    EXPECT_EQ(hero->getMaxCombo(), blows);

    // The clock runs on but the fight is not stepped, so the combo must not run out and the next
    // hit makes it 2.
    Clock::advance(10); // the game is paused
    near->position.x = hero->position.x + 100;
    strikeWith(hero);
    EXPECT_EQ(hero->getCombo(), 2);
}

TEST_F(Fighters, AFoesBlowShakesAHeroWhoStandsButNeitherOneWhoRollsNorOneWhoCasts) {
    begin();
    const auto foe = addFoe(90, UnitType::hundredHits); // whom nothing moves
    // Brings the foe to one step before its hit, so that each case below can choose what the hero
    // does at the last moment. The hero is put back at 90 points each time, since hits and rolls
    // move him.
    const auto untilItHits = [&] {
        ASSERT_TRUE(stepUntil([&] { return foe->canChangeTo(RoleAction::attackBegin); }));
        hero->position.x = foe->position.x - 90;
        foe->attackBegin();
        // The action runs at 35 frames a second and the fight at 60 steps: 7 frames, for example,
        // take 12 steps.
        const int windUp = foe->getCurrentAttack()->selfActions[0].frameCount * 60 / 35;
        step(windUp - 1);
    };

    untilItHits();
    step(4);
    EXPECT_EQ(hero->getAction(), RoleAction::hurt);
    EXPECT_EQ(hero->getBeHitCount(), 1);
    step(60);

    untilItHits();
    ASSERT_TRUE(hero->roll());
    step(60);
    EXPECT_EQ(hero->getBeHitCount(), 1);

    hero->setFlipX(false);
    untilItHits();
    ASSERT_TRUE(hero->skillAttack(0));
    step(4);
    // The hit counts, but it does not break off the skill that he is casting.
    EXPECT_EQ(hero->getBeHitCount(), 2);
    EXPECT_TRUE(hero->getAttackSkill());
}

TEST_F(Fighters, ARefusedSkillChangesNothing) {
    begin();
    // Counts the notes from here on. The one good cast posts one, and the five refusals must add
    // none.
    const auto started = NoteCount::of("AI_SKILL_NOTE");
    ASSERT_TRUE(hero->skillAttack(0));
    ASSERT_TRUE(stepUntil([&] { return hero->getAction() == RoleAction::stand; }));

    const auto expectRefused = [&](int slot, const char* why) {
        const int rage = hero->getMp();
        EXPECT_FALSE(hero->skillAttack(slot)) << why;
        EXPECT_FALSE(hero->getAttackSkill()) << why;
        EXPECT_EQ(hero->getMp(), rage) << why;
    };
    expectRefused(0, "it is cooling down");
    expectRefused(2, "the slot is empty");
    expectRefused(3, "no table has it");
    expectRefused(4, "there is no such slot");
    hero->setMp(1);
    expectRefused(1, "he lacks the rage");
    EXPECT_EQ(started->times, 1);

    // Rage is filled up first, so that only the cooling could still stand in the way.
    hero->setMp(100);
    step(60 * int(SkillCode(heroSkills[0]).row()->cdTime));
    EXPECT_TRUE(hero->skillAttack(0));
}

TEST_F(Fighters, OnlyTheLifeThatABossHadCountsAsDamage) {
    begin();
    mission.killCnt = 0;
    const auto small = addFoe(400, UnitType::boss, 1000), great = addFoe(500, UnitType::boss, 50'000'000'000);
    // He has 10 points left, less than the blow deals. Only those 10 may be added to the 990, so
    // this boss counts for 1000 in all.
    small->addHp(-990);
    great->addHp(-10'000'000'000);
    small->position.x = hero->position.x + 100;
    strikeWith(hero);

    ASSERT_TRUE(stepUntil([&] { return !small->getParent(); }));
    // Six tenths of the sum count, here 6,000,000,600, which needs more than 32 bits.
    EXPECT_EQ(world->getBossHurHp(), (1000 + 10'000'000'000) * 6 / 10);
}

TEST_F(Fighters, TheComboSkillHurtsEveryFoeOnceAndInParts) {
    begin();
    // The far foe is well out of reach of a blow, but the combo skill does not ask for distance.
    // The urn's kind is left out of it.
    const auto near = addFoe(100), far = addFoe(1200), urn = addFoe(150, UnitType::twentyHits);
    ASSERT_TRUE(hero->comboSkillAttck());
    EXPECT_FALSE(hero->canUnderAttack());

    step(300);
    for (const auto& foe : {near, far}) EXPECT_EQ(foe->getBeHitCount(), 5);
    EXPECT_EQ(urn->getBeHitCount(), 0);
    EXPECT_FALSE(hero->isInComboSkill());
    EXPECT_TRUE(hero->canUnderAttack());
    EXPECT_FALSE(hero->comboSkillAttck()); // for half a minute
}

// Trees

TEST_F(Fighters, ATreeThatLeadsNowhereLeavesItsFighterStanding) {
    // Builds a tree of one judging node, so that the cases differ only in where its branches lead.
    const auto judge = [](const char* branches) {
        return fmt::format(R"(<TREE_NODE nodeID="1" nodeType="JUDGE" judgeType="3">{}</TREE_NODE>)",
                           branches);
    };
    // In turn: a node that leads to itself, a tree that leads to itself, children that do not
    // exist, a tree that does not exist with no branch for 0, and a tree without nodes. Each
    // search must end and answer stand.
    const std::string lost[] = {
        judge(R"(<AI_JUDGE judgeValue="1" childId="1"/><AI_JUDGE judgeValue="0" childId="1"/>)"),
        judge(R"(<AI_JUDGE judgeValue="1" nextTreeID="2"/><AI_JUDGE judgeValue="0" nextTreeID="2"/>)"),
        judge(R"(<AI_JUDGE judgeValue="1" childId="9"/><AI_JUDGE judgeValue="0" childId="0"/>)"),
        judge(R"(<AI_JUDGE judgeValue="1" nextTreeID="77"/>)"),
        "",
    };
    std::string trees;
    // The place in the list gives the ID, so the second entry must stay second: its branches name
    // tree 2.
    for (int id = 1; const std::string& nodes : lost)
        trees += fmt::format(R"(<AI_TREE ID="{}">{}</AI_TREE>)", id++, nodes);
    writeTable("ai_config", trees);
    begin();

    const auto foe = addFoe(100);
    // One step past the end asks for a tree that the table does not have.
    for (u16 tree = 1; tree <= std::size(lost) + 1; ++tree) {
        for (const BattleUnitSprite* target : {static_cast<BattleUnitSprite*>(hero), {}}) {
            // Fresh for each question, or an earlier choice could answer in place of the tree.
            AiMemory memory;
            EXPECT_EQ(AiManager::getUnitAIPolicy({*foe, target}, tree, memory).policy, AiPolicy::stand)
                << tree;
        }
    }
}

TEST_F(Fighters, AFighterKeepsToItsChoiceForItsFramesAndPutsOffOneMadeWhileHurt) {
    // Node 2 leaves no choice but policy 5. Node 3 draws between policies 1 and 14 with even odds,
    // and each holds for 30 frames.
    writeTable("ai_config", R"(<AI_TREE ID="1">
        <TREE_NODE nodeID="1" nodeType="JUDGE" judgeType="2">
            <AI_JUDGE judgeValue="1" childId="2"/><AI_JUDGE judgeValue="0" childId="3"/></TREE_NODE>
        <TREE_NODE nodeID="2" nodeType="POLICY"><AI_POLICY policyResult="5" randEnd="100"/></TREE_NODE>
        <TREE_NODE nodeID="3" nodeType="POLICY">
            <AI_POLICY policyResult="1" randEnd="50" runFrames="30"/>
            <AI_POLICY policyResult="14" randStart="50" randEnd="100" runFrames="30"/></TREE_NODE></AI_TREE>)");
    begin();
    const auto foe = addFoe(100);
    foe->aiEnabled = true;

    // A choice that is kept for 30 frames is followed by the next one 31 frames later, so all
    // changes share one remainder. A change that came early would add a second number to the set.
    std::set<int> changes; // of its mind, by the frame within a round of 31
    for (int frame = 0; frame < 600; ++frame) {
        const kRoleActionType before = foe->getAction();
        step();
        if (foe->getAction() != before) changes.insert(frame % 31);
    }
    EXPECT_THAT(changes, testing::SizeIs(1));

    foe->position.x = hero->position.x + 30;
    hero->attackBegin();
    ASSERT_TRUE(stepUntil([&] { return foe->getAction() == RoleAction::hurt; }));
    ASSERT_TRUE(stepUntil([&] { return foe->getAction() != RoleAction::hurt; }));
    // The first thing that he does after the hurt is to attack, so the choice was kept and not
    // lost.
    EXPECT_EQ(foe->getAction(), RoleAction::attackBegin);
}

// Missiles

class Missile : public SmallFight {
protected:
    // The numbers are the IDs of the rows that SetUp writes, so the two must agree.
    enum Row : u16 { exploding = 1, single, ranged, endless, timed, following, curved, falling };

    void SetUp() override {
        // What ends the missile goes into attackType and its measure into attackValue, while kind
        // is the way it flies.
        const auto row = [](int id, int end, int value, std::string_view motion, int kind = 1) {
            return fmt::format(
                R"(<THROW_ATTACK ID="{}" resID="1" throwType="{}" attackType="{}" attackValue="{}">{}
                                  </THROW_ATTACK>)",
                id,
                kind,
                end,
                value,
                motion);
        };
        const auto speed = [](int x, int down = 0) {
            return fmt::format(
                R"(<THROW_SPEED throwSpeedX="{}" throwSpeedY="0" throwSpeedAddX="0" throwSpeedAddY="{}"/>)",
                x,
                -down);
        };
        // By attackType, 1 bursts at a hit, 2 ends at its first hit, 3 flies 400 points through
        // whoever it meets, 4 has no such end, and 5 lasts for its value in seconds.
        writeTable("throw_attack_config",
                   row(exploding, 1, 0, speed(10)) + row(single, 2, 0, speed(10)) +
                       row(ranged, 3, 400, speed(10)) + row(endless, 4, 0, speed(10)) +
                       row(timed, 5, 2, speed(0)) +
                       row(following, 5, 60, R"(<THROW_FOLLOW throwFollowX="8" throwFollowY="8"/>)", 3) +
                       row(curved, 2, 0, R"(<THROW_BEZIER throwSpeed="300" throwHeight="500"/>)", 2) +
                       row(falling, 2, 0, speed(1, 1)));
        writeTable(
            "throw_resource_config",
            R"(<THROW_RESOURCE ID="1" contentSize="20,20" explodeSize="300,100" attackCount="2" hitRecover="0"
                                      underAttackIndex="0"/>)");
        begin();
    }

    Weak<ThrowSprite> launch(Row row, BattleUnitSprite* thrower) {
        world->missiles().addThrowSprite(
            row, {blow, {}, thrower->getUnitConf(), thrower, thrower->position, thrower->isFlipX()});
        // The newest missile is the last in the list. The Weak does not keep it alive, so a test
        // can see when it is gone.
        return static_cast<ThrowSprite*>(world->missiles().all().back());
    }

    const AttackInfo_t blow{.outAttackCorrect = 1, .hitRecover = 0.1f, .speedX = 1};
};

TEST_F(Missile, EndsAsItsRowSays) {
    struct Case {
        Row row;
        std::vector<int> struck; // of those at -200, 200, 300 and 700
    };
    const std::vector<Ref<MonsterSprite>> foes{addFoe(-200), addFoe(200), addFoe(300), addFoe(700)};
    // The burst is 300 wide, so from the foe at 200 it also reaches the one at 300. The ranged one
    // gives out at 400, before the last foe, and the falling one is on the ground before it meets
    // anybody. The foe at -200 is behind the thrower.
    const Case cases[] = {{exploding, {0, 1, 1, 0}},
                          {single, {0, 1, 0, 0}},
                          {ranged, {0, 1, 1, 0}},
                          {endless, {0, 1, 1, 1}},
                          {falling, {0, 0, 0, 0}}};
    for (const Case& c : cases) {
        // Whether a foe was struck is read from his missing life, so the wounds of the last round
        // must be healed.
        for (const auto& foe : foes) foe->setHp(foe->getMaxHp());
        const Weak<ThrowSprite> missile = launch(c.row, hero);
        EXPECT_TRUE(stepUntil([&] { return !missile; }, 200)) << c.row;

        std::vector<int> struck;
        for (const auto& foe : foes) struck.push_back(foe->getHp() < foe->getMaxHp());
        EXPECT_EQ(struck, c.struck) << c.row;
    }
}

TEST_F(Missile, OfAFoeBlastsTheHeroAndSparesItsOwnSide) {
    // Both are near enough to the hero to stand in the blast.
    const auto thrower = addFoe(100), bystander = addFoe(-60);
    const float stoodAt = hero->position.x;
    const Weak<ThrowSprite> missile = launch(exploding, thrower);
    ASSERT_TRUE(stepUntil([&] { return !missile; }));
    EXPECT_GT(hero->getHurtHp(), 0);
    EXPECT_LT(hero->position.x, stoodAt) << "pushed away from it";
    EXPECT_EQ(thrower->getHurtHp() + bystander->getHurtHp(), 0);
}

TEST_F(Missile, ThatLingersHitsAgainAfterItsInterval) {
    const auto foe = addFoe(0);
    // With no speed it stays on the foe for its 2 seconds, which are 120 steps. It is still there
    // after 115 and gone after 125, and the ten paused seconds do not count.
    const Weak<ThrowSprite> missile = launch(timed, hero);
    step(5);
    Clock::advance(10); // the game is paused
    step(110);
    EXPECT_TRUE(missile);
    step(10);
    EXPECT_FALSE(missile);
    EXPECT_EQ(hero->getCombo(), 4); // twice a second
}

TEST_F(Missile, OutlivesItsThrowerUnlessItFollowsHim) {
    Ref<MonsterSprite> thrower = addFoe(700);
    const Weak<ThrowSprite> shot = launch(single, thrower), guard = launch(following, thrower);
    const Weak<ThrowSprite> lob = launch(curved, thrower);
    thrower->position.x += 20;
    // The guard follows at 8 points a step, so it makes up the 20 in three steps and must not
    // overshoot.
    step(3);
    EXPECT_EQ(guard->position, thrower->position);

    // The exchange empties the test's own reference, yet the unit lives until the call is done.
    // After that the shot and the lob must fly on without him.
    world->removeBattleUnit(*std::exchange(thrower, nullptr));
    step(30);
    EXPECT_FALSE(guard);
    ASSERT_TRUE(lob);
    EXPECT_GT(lob->position.y, hero->position.y); // in its arc, although it is thrown to the left
    EXPECT_TRUE(stepUntil([&] { return !shot && !lob; }));
    EXPECT_GT(hero->getHurtHp(), 0);
}

// What stands in the way

TEST_F(Fighters, AnObstacleStopsWhoWalksAndLiftsWhoStandsOnItBeneathTheSameSky) {
    loadWorld();
    const float ground = mission.horizonHeight;
    // The first one lies under the hero's start and lifts him by 90. He walks off its end at 400,
    // drops to the ground, and is stopped by the second at 700.
    mission.obstacles = {{.pos = {0, ground}, .width = 400, .height = 90},
                         {.pos = {700, ground}, .width = 100, .height = 200}};
    begin();
    step(60);
    EXPECT_NEAR(hero->getUnitRect().y, ground + 90, 0.1);
    EXPECT_NEAR(world->position.y, -60, 1);
    // The world has moved down with the climb, and the backmost picture must still reach the top
    // of the screen.
    EXPECT_GE(world->getChildren().front()->getWorldBox().top(), Global::_screen_height);

    // The comma makes the condition false each time, so he walks for all 200 steps.
    stepUntil([&] { return hero->goForward(), false; }, 200);
    EXPECT_NEAR(hero->getUnitRect().right(), 700, 0.1);
    EXPECT_NEAR(hero->getUnitRect().y, ground, 0.1);
}

class Trap : public SmallFight {
protected:
    // The trap has to be in the mission before begin(), which builds the fight from it. The stage
    // is made 4000 long so that a trap can stand far out and still be walked past.
    Ref<TrapSprite> beginWith(u32 type, u32 look, float x, bool blocks) {
        loadWorld();
        TrapUnit& record = mission.traps.emplace_back();
        record.unitType = type;
        record.resourceId = look;
        record.maxHP = 3;
        record.pos = {x, 230};
        record.attackInterval = 2;
        record.judgeCollide = blocks;
        record.drops = {{0, 1, 100}};
        mission.stages[0].clipScreenLen = 4000;
        begin();
        return world->traps().getTrapSpriteVec().front();
    }

    static constexpr u32 crate = 1001, spikes = 1002;
};

TEST_F(Trap, ACrateBarsTheWayUntilItsThirdBlow) {
    const auto box = beginWith(UnitType::breakable, crate, 3000, true); // where a float is coarse
    stepUntil([&] { return hero->goForward(), false; }, 700);
    EXPECT_NEAR(hero->getUnitRect().right(), box->getUnitRect().x, 0.1);
    EXPECT_NEAR(hero->getUnitRect().y, mission.horizonHeight, 0.1);

    hero->stopRunning();
    // As many blows as the crate's maxHP of 3.
    for (int blow = 0; blow < 3; ++blow) strikeWith(hero);
    // He gets past the place only if the broken crate no longer blocks it.
    EXPECT_TRUE(stepUntil([&] { return hero->goForward(), hero->position.x > 3200; }));
    // The silver is waited for, as it need not be counted at the moment when the crate breaks.
    EXPECT_TRUE(stepUntil([&] { return world->makeReport().silver == 1; }));
}

TEST_F(Trap, OneOfNoKnownTypeIsAWall) {
    // A hero's type is not one of a trap's. The thing bars the way, but a blow takes nothing from
    // it.
    const auto wall = beginWith(UnitType::hero, crate, 500, true);
    stepUntil([&] { return hero->goForward(), false; }, 200);
    strikeWith(hero);
    EXPECT_EQ(wall->getHp(), 3);
    EXPECT_NEAR(hero->getUnitRect().right(), wall->getUnitRect().x, 0.1);
}

TEST_F(Trap, SpikesStrikeInTimeAndCannotBeBroken) {
    const auto trap = beginWith(UnitType::strikingTrap, spikes, 200, false);
    strikeWith(hero);
    EXPECT_EQ(trap->getHp(), 3);

    // He is set back onto the spikes before each step, as a hit may push him off. Six seconds at
    // an interval of 2 give three hits.
    stepUntil([&] { return hero->position.x = 200, false; }, 60 * 6);
    EXPECT_EQ(hero->getBeHitCount(), 3);
}

TEST_F(Trap, ABoobyTrapGoesOffWhenItIsNearlyBroken) {
    const auto trap = beginWith(UnitType::boobyTrap, spikes, 260, false);
    strikeWith(hero);
    // The second of its three points is enough: the trap goes off, hits the hero once and is
    // removed.
    hero->attackBegin();
    EXPECT_TRUE(stepUntil([&] { return !trap->getParent(); }));
    EXPECT_EQ(hero->getBeHitCount(), 1);
}
