// A fight in the running game: from the loading screen to the prizes, and all the ways back to the town.

#include "BattleScene/BattleLayer.h"
#include "BattleScene/BattleLoot.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/SportLayer.h"
#include "Community/CommunityLayer.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/All.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/settings.h"
#include "engine/touches.h"
#include "localserver/Heroes.h"
#include "tests/support/launched/LaunchedGame.h"
#include "tests/support/online/Agreement.h"
#include "tests/support/online/SecondPlayer.h"

using namespace std::chrono_literals;
using testing::Contains, testing::ElementsAre, testing::IsEmpty, testing::SizeIs, testing::AssertionResult;

namespace {

// The item that a tap on the medicine pad uses up; its count before and after a fight shows how
// many taps have worked.
constexpr u32 battleMedicine = 10001;
// Touch numbers: one finger can hold an arrow while the other strikes, and pressing again with the
// same number moves that finger.
enum Thumb { leftThumb, rightThumb };

// Drives whole fights in the running game, from the request to the server to the return to the
// town. startMission() waits until the world moves; then a test plays on with playOn() and
// playUntil(), or cuts the fight short with winAtOnce() or fallAtOnce(). After a victory
// waitForTheDial() waits for the prizes, and arriveInTown() tells which panel the town was asked
// to open. resultsSent() shows what the server has been told, so that lost and doubled reports are
// noticed.
struct BattleStories : LaunchedGame {
    BattleLayerBase* battle() const { return game.getBattleLayer<BattleLayerBase>(); }
    // This and hero() dereference without a check: use them only after waitForTheFight(), and ask
    // again after a retry, which builds both anew.
    BattleMapUnits& world() const { return *battle()->getWorld(); }
    HeroSprite& hero() const { return *battle()->getHero(); }

    void startMission(u32 missionId, const BattleOptions& options = {}) {
        struct Asker : Object {};
        const ::Ref<Asker> asker = new Asker;
        const auto enter = [&](Asker*, const Payload& news) {
            enterBattle(missionId, *news.as<cli_user_battle_start_out>(), options);
        };
        // The observer must be in place before the request goes out, or a quick reply would be
        // missed. It needs an object as its target, which is all that Asker is for, and it ends
        // with this function.
        const Observer started("BATTLESTART_NOTE", asker, Callback<const Payload&>(&*asker, enter));
        OnlineManager::sharedManager()->userBattleStart(missionId, 0, 0, 0);
        waitForTheFight();
    }

    void waitForTheFight() {
        // The first frame counts as the start; until then there may be a loading screen, or a
        // layer without a hero. The order of the checks keeps hero and world from being asked of a
        // null layer.
        ASSERT_TRUE(
            player.waitUntil([&] { return battle() && battle()->getHero() && world().getFrameCount() > 0; }));
        readOn();
    }

    // Through a story, and past the hint at a new skill.
    void readOn() {
        // Once a result is on its way the world stands still for a reason that no tap removes, so
        // the loop ends there; 60 taps are the limit in any other case.
        for (int taps = 0; taps < 60 && world().getisStop() && !battle()->status.sendingResult; ++taps)
            player.tap(Point{480, 400});
    }

    // Only the living count, so an empty answer can mean that a wave is beaten as well as that it
    // has not come yet.
    std::vector<BattleUnitSprite*> unitsOf(std::initializer_list<u32> types) const {
        std::vector<BattleUnitSprite*> units;
        for (Node* node : world().getChildren())
            if (auto* unit = dynamic_cast<BattleUnitSprite*>(node))
                if (unit->isAlive() && std::ranges::count(types, unit->getUnitType())) units.push_back(unit);
        return units;
    }

    // A tenth of a second of a plain player: towards the nearest foe, else onwards; and strike when he is
    // near.
    void playOn() {
        // Signed: a negative way means that the unit is to his left.
        const auto wayTo = [&](const BattleUnitSprite* unit) {
            return unit->getCenterPosition().x - hero().getCenterPosition().x;
        };
        // With no foe on the screen the way stays at 1000, which sends him to the right, out of
        // reach of anything to strike.
        float way = 1000;
        for (const BattleUnitSprite* foe :
             unitsOf({UnitType::monster, UnitType::boss, UnitType::thief, UnitType::breakable}))
            if (foe->isOnScreen() && std::abs(wayTo(foe)) < std::abs(way)) way = wayTo(foe);

        if (player.find("PadRight")) player.press(leftThumb, way < 0 ? "PadLeft" : "PadRight");
        // isFlipX() is true when he looks left, so both comparisons agree only if he faces the
        // foe. With a foe 90 to the left the way is -90: he holds PadLeft, and strikes once he has
        // turned.
        const bool strikes = std::abs(way) < 130 && (way < 0) == hero().isFlipX();
        if (strikes && player.find("PadAttack")) player.press(rightThumb, "PadAttack");
        else player.release(rightThumb);
        player.step(0.1);
    }

    // Gives up after 2000 tenths, which are 200 seconds of the game, or when the battle layer has
    // gone. done() is asked once more afterwards, so it decides the answer in each case, and the
    // fingers are lifted so that no arrow stays held.
    AssertionResult playUntil(const std::function<bool()>& done) {
        for (int tenths = 0; tenths < 2000 && battle() && !done(); ++tenths) playOn();
        letGo();
        return AssertionResult(done());
    }

    void letGo() {
        player.release(leftThumb);
        player.release(rightThumb);
    }

    static bool mustWait() { return QzTopLayer::getInstance()->getChildByTag(QzTopLayer::waitingTag); }

    void winAtOnce() { world().onWinNotice(); }
    // The death alone leaves the fight to be judged later; checkWin() has it judged now.
    void fallAtOnce() {
        hero().putToDeath();
        world().checkWin(hero());
    }

    void waitForTheDial(double seconds = 10) {
        ASSERT_TRUE(player.wait("BtnDial", seconds));
        settle();
    }

    // Answers the panel that the town was asked for.
    kUIMenuTag arriveInTown() {
        EXPECT_TRUE(player.waitUntil([&] { return game.getCommunityLayer() != nullptr; }));
        // The lines below need the layer. The failure is already recorded, and `none` lets the
        // calling test go on to its own checks.
        if (!game.getCommunityLayer()) return MenuTag::none;
        // The wish is taken out as it is read, so the town has no panel left to open over what the
        // test does next.
        const kUIMenuTag panel = std::exchange(game.getCommunityLayer()->panelAfterBattle, MenuTag::none);
        EXPECT_TRUE(player.waitUntil([&] { return game.getCommunityLayer()->getHero() != nullptr; }));
        player.step(0.5);
        return panel;
    }

    std::vector<u32> resultsSent() {
        std::vector<u32> results;
        for (const auto& report : server.requests(Cmd::battleOver)) results.push_back(report.result);
        return results;
    }

    // The life decides how a duel ends: 2000 is soon gone, while 4'000'000'000 outlasts the clock.
    // He serves as an opponent and as a friend at his side.
    static Fighter rival(u32 life) {
        return fighterOf({.user_id = 77,
                          .unit_id = 2,
                          .nick = "Mei",
                          .level = 70,
                          .hp = life,
                          .battle_attrs = {1, 1, 1, 1},
                          .skills = {2001001, 999'999},
                          .followers = {{1, 60005, 0, followerFights, 1}}});
    }
};

TEST_F(BattleStories, ANewHeroFightsHisFirstMissionWithTwoThumbsAndTakesThePrizes) {
    enterTown([](Server::Role& role) {
        role.gold = 500;
        role.skills[0] = 1001001;
    });
    startMission(101);
    EXPECT_TRUE(player.sees("Stage 1 / 2"));

    player.step(0.5);
    player.tap("PadSkill1");
    EXPECT_LT(hero().getMp(), 50);
    // Time for the skill to end before he rolls.
    player.step(3);
    player.tap("PadRoll");
    EXPECT_EQ(hero().getAction(), RoleAction::roll);

    // Stages are counted from 0 but shown from 1, so index 1 is "Stage 2 / 2".
    ASSERT_TRUE(playUntil([&] { return world().getStageIndex() == 1; }));
    EXPECT_TRUE(player.sees("Stage 2 / 2"));
    // Arrives in the middle of the fight and must be kept until he is in the town, where it is
    // shown without its leading digits.
    server.push(Cmd::chat, {.kind = 619, .text = "1234Closing at noon"});
    ASSERT_TRUE(playUntil([&] { return world().isOver(); }));
    // A victory is worth one star at least, so only the other two are looked for. The number picks
    // the praise below: one star gives index 0, "A narrow win".
    const int stars = 1 + !!player.find("Star2") + !!player.find("Star3");
    waitForTheDial();
    player.step(4);

    const cli_user_battle_over_in report = server.requests(Cmd::battleOver).at(0);
    // The server must hear of each kind of monster in the mission with its full number, as the
    // game's own tables have it.
    for (const auto& [monster, count] : GameData::getMonsterCountInfo(101))
        EXPECT_THAT(report.kills, Contains(kill_monster_info_t{u16(monster), u16(count)}));
    EXPECT_EQ(player.find<Label>("Word")->text,
              (std::array{"A narrow win", "Well fought", "Flawless"}[stars - 1]));
    EXPECT_EQ(player.find<Label>("LblCombo")->text, std::to_string(report.max_combo));

    player.tap("BtnDial");
    ASSERT_TRUE(player.wait("Taken"));
    player.step(1);
    player.tap("Buy all");
    ASSERT_TRUE(player.wait("Close"));
    player.tap("Close");
    EXPECT_FALSE(player.find("BtnRetry"));
    player.tap("Back to town");
    arriveInTown();
    EXPECT_TRUE(player.sees("Closing at noon")) << "what the server wants read has waited";
    settle();
    expectAgreement(server);
}

TEST_F(BattleStories, ARecordComesBeforeTheVictoryWhichIsCreditedOnce) {
    enterTown([](Server::Role& role) {
        // The lowest record that can be beaten: a combo of 2 is already a new one.
        role.missions.push_back({.mission_id = 101, .stars = 1, .wins = 1, .best_combo = 1});
    });
    startMission(101);
    ASSERT_TRUE(playUntil([&] { return hero().getMaxCombo() > 1; }));
    // 77 pieces, forced into the loot so that chance has no part in it. With the 2 of the prize
    // the panel must show 79 in one sum.
    world().loot().addDropItem({{69001, 77, 100}}, hero().position, BattleLoot::forced);
    winAtOnce();
    ASSERT_TRUE(player.wait("A new combo record"));
    settle();
    player.tap("OK");
    EXPECT_TRUE(player.sees("X79")) << "what a thief has dropped, on the two of the prize";

    // The first turn of the dial is refused. The button must come back to life by itself, or he
    // could not try again.
    server.script(Cmd::getCardPrize, {.result = 10028});
    player.tap("BtnDial");
    ASSERT_TRUE(player.waitUntil([&] { return player.find<Control>("BtnDial")->enabled; })) << "a refusal";
    player.step(3);
    settle();
    expectAgreement(server);
}

TEST_F(BattleStories, TheOpeningTeachesWithLentSkillsAndAsksTheServerNothing) {
    enterTown();
    // The opening lends him other skills; his own are compared with these once he is in the town.
    const auto ownSkills = user.hero->skills;
    game.enterBattleLayer(MissionId::opening);
    ASSERT_TRUE(player.wait("Tap here"));
    EXPECT_FALSE(player.find("PadAttack") || player.find("BtnPause") || player.find("PadMedicine"));
    const Point rim{260, 130}; // of an arrow, which the page covers there
    // Raw touches with the time of each press, so that the game can judge how quickly the second
    // follows the first.
    for (int tap = 0; tap < 2; ++tap) {
        Touches::beginByHand(leftThumb, rim, Clock::elapsed());
        Touches::end(leftThumb, rim);
        player.step(0.1);
    }
    EXPECT_TRUE(player.find("PadAttack")) << "the arrow has heard a hand in haste";

    ASSERT_TRUE(playUntil([&] { return player.find("PadSkill4") != nullptr; }));
    readOn();
    player.step(2);
    player.tap("PadSkill1");
    EXPECT_EQ(hero().getAttackSkill().id(), 1001u);

    ASSERT_TRUE(playUntil([&] { return player.sees("Lord Hush:"); }));
    player.step(0.5); // before that the talk takes no tap
    for (int taps = 0; taps < 5 && battle(); ++taps) player.tap(Point{480, 400});
    arriveInTown();
    // The opening is no mission of the server's: a report about it would be one too many.
    EXPECT_THAT(resultsSent(), IsEmpty());
    EXPECT_EQ(user.hero->skills, ownSkills);
}

TEST_F(BattleStories, AHastyHandLeavesTheHintAtANewSkillToBeRead) {
    enterTown([](Server::Role& role) { role.skills[0] = 1001001; });
    startMission(101);
    // Set after startMission(), which has already tapped past any hint; with 0 the hint can come
    // once more.
    Settings::setInt(user.settingsKey("skill"), 0);
    const Point pad = player.find("PadAttack")->getWorldBox().centre();
    for (int tap = 0; tap < 2; ++tap) {
        Touches::beginByHand(rightThumb, pad, Clock::elapsed());
        Touches::end(rightThumb, pad);
        // The hint thus appears between two quick taps at the same place. The second was meant for
        // the pad and must not close it.
        if (tap == 0) post("BATTLEUIVISABLE_NOTE", true); // a story has ended
    }
    EXPECT_TRUE(player.seesPartly("You have learned"));
}

TEST_F(BattleStories, WhoOnlyStandsLosesAndIsShownWhatIsOpenToHim) {
    enterTown();
    const u32 medicines = user.getItemCount(battleMedicine);
    startMission(101);
    // A medicine taken without need would be wasted and would cost a star: the tap must do
    // neither.
    player.tap("PadMedicine"); // he is unhurt
    EXPECT_TRUE(player.find("Star3"));
    ASSERT_TRUE(playUntil([&] { return !unitsOf({UnitType::monster}).empty(); }));

    // Brings him to exactly 1, so that the healing can be read off: one dose gives half of the
    // maximum. The second tap falls into the cooling and adds nothing, and the final count is
    // therefore lower by one only.
    hero().addHp(1 - hero().getHp());
    player.tap("PadMedicine");
    player.tap("PadMedicine"); // it is cooling down
    EXPECT_EQ(hero().getHp(), 1 + hero().getMaxHp() / 2);
    EXPECT_FALSE(player.find("Star2"));

    // Shorter than the five minutes of the mission's clock, so this defeat comes from the foes and
    // not from the time.
    ASSERT_TRUE(player.wait("Defeat", 290));
    EXPECT_FALSE(hero().isAlive());
    EXPECT_FALSE(player.find("BtnRenew"));
    // A beginner must not be sent to what he cannot use yet; general advice has to be there in its
    // place.
    EXPECT_FALSE(player.find("skillup") || player.find("discipleup") || player.find("recharge_package"));
    EXPECT_TRUE(player.find("LblFirstAdvice"));
    player.tap("BtnReturn2");
    EXPECT_EQ(arriveInTown(), MenuTag::none);
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::lost));
    EXPECT_EQ(server.role(user.userId).count(battleMedicine), medicines - 1);
    settle();
    expectAgreement(server);
}

TEST_F(BattleStories, InTheTowerHePaysRisesAndWins) {
    enterTown(Server::makeVeteran);
    server.edit(user.userId, [](Server::Role& role) {
        // Ids from 20000 to 29999 give 2, and that is where the tower's missions lie. Without his
        // victories there the veteran starts at the first one.
        std::erase_if(role.missions, [](const auto& won) { return won.mission_id / 10000 == 2; });
    });
    startMission(20001, {.type = BattleType::tower});
    const u32 gold = user.getGold();

    // Each revival costs more than the last: 20 and 40, which together are the 60 missing from his
    // gold.
    for (const auto price : {"20", "40"}) {
        fallAtOnce();
        ASSERT_TRUE(player.wait("BtnRenew"));
        EXPECT_EQ(player.find<Label>("lblneedGold")->text, price);
        player.tap("BtnRenew");
        ASSERT_TRUE(player.waitUntil([&] { return hero().isAlive(); }));
        player.step(2);
    }
    EXPECT_EQ(user.getGold(), gold - 60);

    player.tap("BtnAutoFight");
    waitForTheDial(120);
    player.tap("BtnClose");
    player.tap("Back to town");
    EXPECT_EQ(arriveInTown(), MenuTag::tower);
    settle();
    expectAgreement(server);
}

TEST_F(BattleStories, ABusyServerHoldsUpARevivalButNoFight) {
    enterTown(Server::makeVeteran);
    startMission(20001, {.type = BattleType::tower});
    constexpr u32 busy = 10024;
    OnlineManager& online = *OnlineManager::sharedManager();
    // None of these requests is one that he waits for. Each is refused as busy and has to be
    // repeated quietly.
    for (const u16 command : {Cmd::recoverEnergy.id, Cmd::loginEx.id, Cmd::getCreateRoleTime.id})
        server.script(command, {.result = busy});
    online.userRecoverEneryToOnline();
    online.userLoginExToOnline();
    // Seven seconds in steps of a tenth, so that even a brief appearance of the waiting mark is
    // caught.
    for (int tenths = 0; tenths < 70; ++tenths) {
        ASSERT_FALSE(mustWait()) << tenths;
        player.step(0.1);
        settle();
    }
    // The refused request and its repetition.
    EXPECT_THAT(server.requests(Cmd::getCreateRoleTime), SizeIs(2));

    server.script(Cmd::recoverEnergy, {.result = busy});
    online.userRecoverEneryToOnline();
    fallAtOnce();
    ASSERT_TRUE(player.wait("BtnRenew"));
    // Now he does wait, for the revival. While it is held up the mark has to be there, and it must
    // go as soon as the hero lives again.
    server.script(Cmd::reviveInBattle, {.result = busy});
    player.tap("BtnRenew");
    for (int refusal = 0; refusal < 3; ++refusal) server.script(Cmd::recoverEnergy, {.result = busy});
    online.userRecoverEneryToOnline();
    settle();
    EXPECT_TRUE(mustWait());
    ASSERT_TRUE(player.waitUntil([&] { return hero().isAlive(); }));
    EXPECT_FALSE(mustWait());
}

TEST_F(BattleStories, AResultThatHasToWaitForABusyLoginShowsTheMark) {
    enterTown();
    startMission(101);
    loseConnection();
    player.step(0.1);
    // Two refusals stretch the login, so that the fight can be won before it is complete.
    for (int refusal = 0; refusal < 2; ++refusal) server.script(Cmd::loginEx, {.result = 10024});
    comeBack();
    player.step(1);
    // As long as he fights, a slow login is no concern of his, and no mark may cover the screen.
    EXPECT_FALSE(mustWait());

    winAtOnce();
    ASSERT_TRUE(player.waitUntil([&] { return battle()->status.sendingResult; }));
    // The result cannot leave before the login is through. The mark is checked at each tenth,
    // because it must not flicker between two attempts.
    for (int tenths = 0; tenths < 20; ++tenths) {
        player.step(0.1);
        ASSERT_TRUE(mustWait()) << tenths;
    }
    waitForTheDial();
    EXPECT_FALSE(mustWait());
}

TEST_F(BattleStories, ThePauseStopsAllARetryStartsAfreshAndNothingIsLeftBehind) {
    enterTown(Server::makeVeteran);
    player.step(1);
    // Counted in the town before the first fight, and compared at the end: whatever the fights
    // have registered must be gone by then.
    const std::size_t observers = Observer::count();

    startMission(101);
    player.step(5);
    winAtOnce();
    waitForTheDial();
    player.tap("BtnClose");

    const u32 energy = user.getEnery();
    // Only the game's own number is changed; it is put back before the retry, as the server would
    // otherwise disagree.
    user.setEnery(0);
    player.tap("Once more");
    EXPECT_TRUE(player.seesPartly("Not enough energy to fight."));
    player.tap("Go");
    ASSERT_TRUE(player.wait("Cancel"));
    EXPECT_TRUE(player.seesPartly("energy for"));
    player.tap("Cancel");
    user.setEnery(energy);

    player.tap("Once more");
    // The second tap must not start another fight: the server may see two starts in all, the first
    // fight and this retry.
    player.tap("Once more");
    // Waits for the old hero to go. Without this waitForTheFight() would be content with the fight
    // that is already over.
    ASSERT_TRUE(player.waitUntil([&] { return !battle()->getHero(); }));
    waitForTheFight();
    EXPECT_TRUE(player.sees("05:00"));
    EXPECT_THAT(server.requests(Cmd::battleStart), SizeIs(2));

    EXPECT_TRUE(Director::needsKeys);
    player.back();
    const int frames = world().getFrameCount();
    player.step(3);
    // Three seconds have passed without a single frame of the world. The clock proves the same
    // below: after 1.5 seconds of play it has gone from 05:00 to 04:59 and no further.
    EXPECT_EQ(world().getFrameCount(), frames);
    player.tap("Fight on");
    player.step(1.5);
    EXPECT_TRUE(player.sees("04:59"));

    // The same key opens the pause and closes it.
    for (const bool pauses : {true, false}) {
        player.strike(SDL_SCANCODE_ESCAPE);
        EXPECT_EQ(player.find("Fight on") != nullptr, pauses);
    }
    player.tap("BtnPause");
    player.tap("Leave");
    arriveInTown();
    // The retry that he leaves is reported as well, after the victory before it.
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::won, BattleReport::left));
    EXPECT_FALSE(Director::isPaused() || Director::needsKeys || Touches::isMultiTouch());
    EXPECT_DOUBLE_EQ(Director::frameInterval, 1.0 / 60);
    EXPECT_EQ(Observer::count(), observers);
    settle();
    expectAgreement(server);
}

TEST_F(BattleStories, OnlyAFightByHandNeedsTheKeysAndNoneThatTheServersClockEnds) {
    enterTown(Server::makeVeteran);
    startMission(101);
    EXPECT_TRUE(Director::needsKeys());
    // Each tap switches the automatic fight: on, off, on. While it is on, nobody has to hold a
    // key, and the fight may go on unseen.
    for (const bool byHand : {false, true, false}) {
        player.tap("BtnAutoFight");
        EXPECT_EQ(Director::needsKeys(), byHand);
        EXPECT_EQ(Director::goesOnUnseen(), !byHand);
    }
    // A story has to be read, so even an automatic fight must wait for him while one is shown.
    world().setisStop(StopReason::story, true);
    EXPECT_FALSE(Director::goesOnUnseen());
    world().setisStop(StopReason::story, false);

    loseConnection();
    winAtOnce();
    EXPECT_FALSE(Director::needsKeys()) << "the victory may come";
    ASSERT_TRUE(player.waitUntil([] { return !Director::goesOnUnseen(); }));
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::won)) << "before it rests";
    // Ten minutes in the background after the report has gone out. The dial must still come, and
    // without a second report.
    Director::enterBackground();
    Clock::advance(600);
    Director::enterForeground();
    waitForTheDial();
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::won));

    // The two duels differ already while they load: the arena waits for the player, an
    // interception goes on without him.
    for (const auto type : {BattleType::arena, BattleType::interception}) {
        ASSERT_TRUE(enterDuel(type, rival(2000)));
        player.step(0.1);
        EXPECT_EQ(Director::needsKeys(), type == BattleType::arena) << "while it loads";
        EXPECT_EQ(Director::goesOnUnseen(), type == BattleType::interception);
    }
    ASSERT_TRUE(enterBossBattle(BattleType::guildBoss));
    waitForTheFight();
    EXPECT_FALSE(Director::needsKeys());
    EXPECT_TRUE(Director::goesOnUnseen());
}

TEST_F(BattleStories, TheArrowsFollowTheFingerThatPressedThem) {
    using enum BattleUILayer::Direction;
    enterTown();
    startMission(101);
    const BattleUILayer& hud = *battle()->getHud();

    player.press(leftThumb, "PadLeft");
    // The same finger without a release in between: it has slid from one arrow to the other. The
    // other finger, pressed and lifted beside the pads, must not stop him.
    player.press(leftThumb, "PadRight");
    player.press(rightThumb, Point{500, 400});
    player.press(rightThumb, Point{600, 400});
    player.release(rightThumb);
    EXPECT_EQ(hud.getHeldDirection(), forward) << "a stray finger";

    player.step(0.2);
    // The touches are taken away without a release, and he must not run on.
    Touches::cancelAll();
    EXPECT_EQ(hud.getHeldDirection(), none);
    EXPECT_NE(hero().getAction(), RoleAction::run);

    player.tap("BtnAutoFight");
    EXPECT_TRUE(player.seesPartly("opens at level 10"));
    EXPECT_FALSE(hud.getAutoFightButton()->getTurnOn() || hero().aiEnabled);
}

TEST_F(BattleStories, ACutConnectionNeitherEndsTheFightNorLosesOrDoublesItsPrizes) {
    enterTown();
    startMission(101);
    // Kept to be compared by address: after the reconnection it must be this very fight and not a
    // new one.
    const BattleLayerBase* const fought = battle();

    loseConnection();
    player.step(0.1);
    OnlineManager::sharedManager()->onReconnectOnline();
    ASSERT_TRUE(player.waitUntil([&] { return !fought->status.disconnected; }));
    ASSERT_EQ(battle(), fought);
    EXPECT_THAT(resultsSent(), IsEmpty());

    settle();
    // While the mark is up the back key has to be swallowed, or the game would be paused under a
    // cover that hides the way back.
    QzTopLayer::getInstance()->ShowWaiting();
    player.back();
    ASSERT_FALSE(Director::isPaused()) << "behind the waiting mark";
    QzTopLayer::getInstance()->RemoveWaiting();

    loseConnection();
    winAtOnce();
    waitForTheDial();
    player.step(1);
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::won));
    settle();
    expectAgreement(server);

    // He leaves his free turn unused. The first login takes one prize off the dial and makes a
    // gift of it; the second must find nothing more to give, so the difference is one after both.
    const std::size_t prizes = server.role(user.userId).fight.dial.size();
    const u32 gifts = user.ex->giftBoxes;
    for (int login = 0; login < 2; ++login) logInAgain();
    EXPECT_THAT(server.role(user.userId).fight.dial, SizeIs(prizes - 1)) << "the dial's free turn";
    EXPECT_EQ(user.ex->giftBoxes, gifts + 1) << "has become a gift";
    expectAgreement(server);
}

TEST_F(BattleStories, WhoIsSentOffByAnotherDeviceStaysOutWhenHisFightIsOver) {
    enterTown();
    startMission(101);
    // The player's own credentials: a second device on the same account.
    SecondPlayer other(server, {user.accountId, user.sessionToken, u32(user.zoneId), user.userId});
    const auto isOut = [] {
        return CMDProcessor::sharedInstance()->getConnectStatus() == ConnectStatus::kicked;
    };
    ASSERT_TRUE(waitUnasked(isOut));
    // A victory has to be reported and would thus be a reason to connect again. He must stay out
    // all the same, and the other device must not be sent off in its turn.
    winAtOnce();
    player.step(20);
    EXPECT_TRUE(isOut());
    EXPECT_FALSE(other.hasReceived(Cmd::kicked));
    player.tap("Quit");
    EXPECT_EQ(game.getSceneType(), SceneType::login);
}

TEST_F(BattleStories, AVictoryWhoseReplyWasLostIsCelebratedAfterTheLogin) {
    enterTown(Server::makeVeteran);
    const u32 gifts = user.ex->giftBoxes;
    for (const bool turnsTheDial : {true, false}) {
        startMission(101);
        server.forgetRequests();
        // The server takes in the victory, but its reply is cut before the first byte. The game
        // cannot know that and has to report again, hence the two results below.
        server.script(Cmd::battleOver, {.delay = 1ms, .cutAfter = 0});
        server.script(Cmd::login, {.result = 10030}); // it has yet to notice that he was cut off
        // His life differs between the first report and the second, so a report made up anew from
        // the hero as he is now would not match the one that the server has.
        hero().setHp(hero().getMaxHp() / 2);
        winAtOnce();
        // The line is asked about first, and then the login that was refused once; either question
        // holds everything up until it is answered.
        for (const char* question : {"not_far_away", "user_login_repeat"}) {
            ASSERT_TRUE(player.waitUntil(
                [&] { return bool(player.seesPartly(LocalLanguage::getLocalString(question))); }, 30));
            EXPECT_FALSE(Director::goesOnUnseen()) << "he is asked";
            hero().setHp(hero().getMaxHp()); // he has rested meanwhile
            player.tap(LocalLanguage::getLocalString("word_ok"));
        }
        waitForTheDial(30);
        EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::won, BattleReport::won));
        expectAgreement(server);

        if (turnsTheDial) player.tap("BtnDial");
        settle();
        // Without a tap the turn is still open here. Closing the panel takes it, so that the login
        // at the end has none to turn into a gift.
        EXPECT_EQ(server.role(user.userId).fight.free_turns, turnsTheDial ? 0 : 1);
        player.step(3);
        player.tap("BtnClose");
        player.tap("Back to town");
        arriveInTown();
        settle();
    }
    logInAgain();
    EXPECT_EQ(user.ex->giftBoxes, gifts) << "no turn is left over";
    expectAgreement(server);
}

TEST_F(BattleStories, TheKeysTakeTheFreeTurnBeforeTheyCloseTheVictory) {
    enterTown();
    // Both keys take the free turn first. Return turns the dial and leaves the panel open, so it
    // needs a second press after the turning; Escape closes the panel at once and shows the prize
    // in flight.
    for (const auto key : {SDL_SCANCODE_RETURN, SDL_SCANCODE_ESCAPE}) {
        startMission(101);
        winAtOnce();
        waitForTheDial();
        player.strike(key);
        settle();
        EXPECT_EQ(server.role(user.userId).fight.free_turns, 0);
        if (key == SDL_SCANCODE_RETURN) {
            player.strike(key);
            EXPECT_TRUE(player.find("BtnDial")) << "it turns";
            player.step(2);
            player.strike(key);
        } else {
            EXPECT_TRUE(QzTopLayer::getInstance()->areRewardsFlying()) << "he is told";
        }
        EXPECT_FALSE(player.find("BtnDial"));
        // Neither key may buy the remaining prizes.
        EXPECT_THAT(server.requests(Cmd::getAllBattlePrizes), IsEmpty());
        player.tap("Back to town");
        arriveInTown();
    }
    expectAgreement(server);
}

TEST_F(BattleStories, WhoClosesTheVictoryBeforeHisFreeTurnIsToldWhatItBringsAndThatHisBagIsFull) {
    enterTown();
    startMission(101);
    winAtOnce();
    waitForTheDial();
    // Changed at the server only, after the victory: the game learns that there is no room when
    // the prize comes.
    server.edit(user.userId, [](Server::Role& role) { role.bag_capacity = 0; });
    player.tap("BtnClose");
    settle();
    EXPECT_TRUE(QzTopLayer::getInstance()->areRewardsFlying());
    EXPECT_TRUE(player.sees("Your bag is full"));
    expectAgreement(server);
}

TEST_F(BattleStories, AfterAVictoryTheWaysOutLeadWhereTheySay) {
    enterTown(Server::makeVeteran);
    const auto win = [this] {
        startMission(101);
        winAtOnce();
        waitForTheDial();
        player.tap("BtnClose");
    };
    win();
    // Full in the game's view only; the true number is put back before the next fight begins.
    const int used = std::exchange(user.bagUsed, user.bagCapacity);
    player.tap("Once more");
    player.tap("Open the bag");
    ASSERT_TRUE(player.wait("BtnAddBag"));
    user.bagUsed = used;
    SubLayerManager::getInstance()->removeAllSubLayers();

    win();
    // Without energy he is offered more of it for gold, and without gold he is led on to the
    // recharge panel, which is a panel of the town and so comes only after the change of scene.
    user.setEnery(0);
    user.setGold(0);
    player.tap("Once more");
    player.tap("Go");
    ASSERT_TRUE(player.wait("Top up"));
    player.tap("Top up");
    ASSERT_TRUE(player.waitUntil([&] { return game.getCommunityLayer() != nullptr; }));
    ASSERT_TRUE(player.waitUntil([&] {
        return game.getCommunityLayer()->getMenuNode()->getChildByTag(MenuTag::recharge) != nullptr;
    }));
}

TEST_F(BattleStories, WhatCannotBeFoughtOrIsNotHonouredEndsInTheTown) {
    enterTown();
    game.enterBattleLayer(4711);
    ASSERT_TRUE(player.wait("This battle cannot be fought just now"));
    arriveInTown();

    // An opponent whose looks do not exist: the duel must be declined before any scene is changed.
    Fighter faceless = rival(1);
    faceless.unit.resourceId = 4711;
    EXPECT_FALSE(enterDuel(BattleType::arena, faceless));

    // The first report is refused, the second answered with the outcome of another kind of
    // mission. Both fights must lead to the town without prizes, and neither report may be
    // repeated.
    server.script(Cmd::battleOver, {.result = 10100});
    server.reply(Cmd::battleOver, {.mission_kind = MissionKind::tower, .outcome = 1});
    for (int fight = 0; fight < 2; ++fight) {
        startMission(101);
        winAtOnce();
        arriveInTown();
    }
    EXPECT_THAT(resultsSent(), SizeIs(2));
}

TEST_F(BattleStories, OneDuelIsWonAndAnotherTimesOutWithOneResultEach) {
    enterTown(Server::makeVeteran);
    const u32 prestige = user.getPrestige();
    server.reply(Cmd::endArenaBattle, {.won = 1, .gains = {{6, 30}}});
    ASSERT_TRUE(enterDuel(BattleType::arena, rival(2000)));
    waitForTheFight();
    EXPECT_THAT(unitsOf({UnitType::partner, UnitType::enemyPartner, UnitType::enemyHero}), SizeIs(3));
    player.tap("BtnAutoFight");
    ASSERT_TRUE(player.waitUntil([&] { return user.getPrestige() == prestige + 30; }, 120));
    EXPECT_THAT(server.requests(Cmd::endArenaBattle), ElementsAre(cli_user_over_arena_battle_in{1, 77}));

    // The server does not answer at all, so a repeated report would show up in the list of
    // requests.
    server.script(Cmd::endInterception, {.silent = true});
    ASSERT_TRUE(enterDuel(BattleType::interception, rival(4'000'000'000)));
    waitForTheFight();
    // The duel multiplies the life of both sides, which takes 4'000'000'000 beyond 32 bits; it
    // must not wrap round to a small number.
    EXPECT_GT(world().getEnemyHero()->getHp(), i64(UINT32_MAX));
    hero().setAndOpenAngry(400);
    ASSERT_TRUE(player.waitUntil([&] { return battle()->status.sendingResult; }, 303));
    EXPECT_TRUE(hero().isAlive());
    // The clock has decided and the loss is on its way. A victory declared now must change
    // nothing: one report, with 0 for the result.
    world().onWinNotice(); // too late
    player.step(3);
    EXPECT_THAT(server.requests(Cmd::endInterception), ElementsAre(cli_user_over_arena_battle_in{0, 77}));
}

TEST_F(BattleStories, WhatTheClockEndsStaysQuietAndCreditsWhatItReports) {
    enterTown(Server::makeVeteran);
    const auto& mission = *GameData::getBattleMission(101);
    server.edit([&](Server::World&) {
        // The tables are constant for the game, hence the casts. Twelve seconds and a billion of
        // life make sure that the clock ends the fight before the foes fall.
        const_cast<f32&>(mission.passTime) = 12;
        for (const auto& [id, count] : GameData::getMonsterCountInfo(101)) {
            auto& foe = const_cast<MonsterUnitConf&>(*GameData::getMonsterConf(id));
            foe.maxHP = 1'000'000'000;
            foe.drop = {{0, 1, 100}};
        }
    });

    server.script(Cmd::battleOver, {.result = 10100});
    startMission(101);
    ASSERT_TRUE(player.wait("Defeat", 15));
    EXPECT_TRUE(player.seesPartly("Time is up")) << "he is unhurt, and needs no pills";
    // Little life would normally raise an alarm on the screen. The fight is decided, so the number
    // of children must stay as it is.
    const std::size_t shown = battle()->getChildren().size();
    hero().addHp(1 - hero().getHp());
    hero().addHp(1); // he recovers a little
    EXPECT_EQ(battle()->getChildren().size(), shown) << "no alarm";
    player.tap("Train skills"); // the words are as good as their picture
    EXPECT_EQ(arriveInTown(), MenuTag::skills) << "although the report is refused";

    // With this value the end of the time is a victory, as the second result shows.
    server.edit([&](Server::World&) { const_cast<i32&>(mission.fancy) = 1; });
    startMission(101);
    ASSERT_TRUE(playUntil([&] { return !unitsOf({UnitType::monster}).empty(); }));
    ASSERT_TRUE(player.waitUntil([&] { return world().isDecided(); }, 15));
    // The foe falls after the decision but before the report. Its silver must be in that report,
    // or the game and the server would differ by it.
    unitsOf({UnitType::monster}).at(0)->putToDeath();
    waitForTheDial();
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::lost, BattleReport::won));
    EXPECT_GT(server.requests(Cmd::battleOver).back().silver, 0u);
    settle();
    expectAgreement(server);
}

TEST_F(BattleStories, TheTemplesWavesFollowTheirReplies) {
    enterTown(Server::makeVeteran);
    // The first reply lets the next wave come, the second closes the temple.
    server.reply(Cmd::endTempleWave, {});
    server.reply(Cmd::endTempleWave, {.temple_state = 3});
    server.reply(Cmd::battleOver, {.mission_kind = MissionKind::temple});
    // Waves are counted from 0, so 2 is shown as "Wave 3". The life is in parts of ten thousand:
    // 6500 gives a share of 0.65.
    enterBattle(MissionId::temple, {}, {.type = BattleType::temple, .wave = 2, .lifePrecent = 6500});
    waitForTheFight();
    EXPECT_TRUE(player.sees("Wave 3"));
    EXPECT_NEAR(hero().getHpShare(), 0.65, 0.001);

    player.tap("BtnAutoFight");
    ASSERT_TRUE(player.wait("Wave 4", 90));
    ASSERT_TRUE(player.wait("The temple has closed its gates for today.", 90));
    player.tap("OK");
    EXPECT_EQ(arriveInTown(), MenuTag::temple);

    const auto waves = server.requests(Cmd::endTempleWave);
    ASSERT_THAT(waves, SizeIs(2));
    EXPECT_EQ(waves[0].wave, 3u);
    EXPECT_NEAR(waves[0].hp_ratio, 6500, 1500);
    // Closing gates are no defeat: the fight counts as left.
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::left));
}

TEST_F(BattleStories, AWaveThatEndsWithoutAConnectionCountsThoughTheHeroFallsRightAfterIt) {
    enterTown(Server::makeVeteran);
    startMission(MissionId::temple, {.type = BattleType::temple});
    player.tap("BtnAutoFight");
    loseConnection();
    ASSERT_TRUE(player.waitUntil(
        [&] {
            // Done at each poll, since foes can still appear while the wave is running.
            for (BattleUnitSprite* foe : unitsOf({UnitType::monster, UnitType::boss})) foe->putToDeath();
            return world().isOver();
        },
        60));
    fallAtOnce();
    ASSERT_TRUE(player.wait("btnRelife"));
    settle();
    player.tap("btnRelife");
    ASSERT_TRUE(player.waitUntil([&] { return !unitsOf({UnitType::monster}).empty(); }))
        << "of the next wave";
    // The report waited for the connection and was sent once. The foes after his revival belong to
    // the next wave, so the beaten one has counted.
    EXPECT_THAT(server.requests(Cmd::endTempleWave), SizeIs(1));
    expectAgreement(server);
}

TEST_F(BattleStories, ABossIsToldItsDamageAndAFriendFightsAlong) {
    enterTown(Server::makeVeteran);
    // So much life that the boss outlasts the test: the fight ends with the hero's fall, and only
    // the damage is told.
    user.ex->bossHp = user.ex->bossUnit.maxHP = 900'000'000;
    server.reply(Cmd::endBossBattle, {});
    ASSERT_TRUE(enterBossBattle(BattleType::guildBoss));
    waitForTheFight();
    EXPECT_FALSE(player.find("BtnPause"));
    player.tap("BtnAutoFight");
    ASSERT_TRUE(player.waitUntil([&] { return world().getBossHurHp() > 0; }));
    loseConnection(); // the damage waits for the next login
    fallAtOnce();
    arriveInTown();
    // The report of the damage has survived both the lost connection and the return to the town.
    const auto told = server.requests(Cmd::endBossBattle);
    ASSERT_THAT(told, SizeIs(1));
    EXPECT_EQ(told[0].boss_kind, BossKind::guild);
    EXPECT_GT(told[0].result, 0u);

    startMission(101, {.type = BattleType::withFriend, .companion = rival(5000)});
    EXPECT_TRUE(player.sees("Mei"));
    EXPECT_THAT(unitsOf({UnitType::friendHero}), SizeIs(1));
    fallAtOnce();
    arriveInTown();
    EXPECT_THAT(resultsSent(), ElementsAre(BattleReport::lost));
}

TEST(BattleRules, ABossesBarHasMoreLayersTheFurtherHeStands) {
    // Mission, step and expected layers. 90011 stands here three times: its layers grow with the
    // step, from 5 at 0 to 15 at 23 and 30 at 60.
    for (const auto& [mission, step, layers] : std::vector<std::tuple<u32, int, int>>{{101, 0, 5},
                                                                                      {111, 0, 10},
                                                                                      {207, 0, 5},
                                                                                      {10201, 0, 20},
                                                                                      {30215, 0, 20},
                                                                                      {540, 0, 30},
                                                                                      {30550, 0, 5},
                                                                                      {20301, 0, 5},
                                                                                      {20011, 11, 10},
                                                                                      {90011, 0, 5},
                                                                                      {90011, 23, 15},
                                                                                      {90011, 60, 30},
                                                                                      {81002, 0, 40}})
        EXPECT_EQ(BattleLayer::checkAndReturnBosslen(mission, step, step), layers) << mission;
}

TEST(BattleRules, ADuelHelpsTheLowerLevelAndFavoursTheMoreFightPoints) {
    // He is five levels below the other and has fewer fight points, so each of the two rules has
    // one side to favour.
    const Fighter weak{.unit = {.level = 40, .maxHP = 1000, .crit = 100}, .fightPoints = 8000};
    const Fighter strong{.unit = {.level = 45, .maxHP = 1000, .crit = 100}, .fightPoints = 10000};
    // The flag decides how far life is stretched: 1000 becomes 5000 with it and 11000 without.
    // Without it the higher level gets only 8000, which is the help for the lower one.
    EXPECT_EQ(SportLayer::balanced(weak, strong, true).maxHP, 5000u);
    EXPECT_EQ(SportLayer::balanced(weak, strong, false).maxHP, 11000u);
    EXPECT_EQ(SportLayer::balanced(strong, weak, false).maxHP, 8000u);
    EXPECT_FLOAT_EQ(SportLayer::balanced(weak, strong, true).crit, 100);
    // The side with more fight points gains a fifth, 100 to 120; the other keeps its 100.
    EXPECT_FLOAT_EQ(SportLayer::balanced(strong, weak, false).crit, 120);
}

} // namespace
