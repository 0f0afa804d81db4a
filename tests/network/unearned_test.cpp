// Nobody gets what he has not earned, nor anything twice, nor what is another's. The game offers none of it,
// so only a bare connection can ask.
#include "Network/Messages/All.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/ArenaRules.h"
#include "Rules/BookCollection.h"
#include "Rules/BossRules.h"
#include "Rules/BountyRules.h"
#include "Rules/CommerceRules.h"
#include "Rules/EventRules.h"
#include "Rules/GiftRules.h"
#include "Rules/PastimeRules.h"
#include "Rules/WelfareRules.h"
#include "engine/clock.h"
#include "localserver/Errors.h"
#include "localserver/Heroes.h"
#include "localserver/Rules/Cultivation.h"
#include "localserver/Rules/Guild.h"
#include "tests/support/online/OnlineGame.h"
#include "tests/support/online/SecondPlayer.h"

namespace {

class Unearned : public testing::Test {
protected:
    using Role = Server::Role;
    using enum Server::Error;

    struct Case {
        const char* what;
        Server::Error refusal;
        u32 result;
    };
    // The requests have already been sent when this runs. The entries of a braced list are
    // evaluated from left to right, so a table is also a script: each row meets the state that the
    // rows above it left behind.
    static void expectRefused(std::initializer_list<Case> cases) {
        for (const auto& [what, refusal, result] : cases) EXPECT_EQ(result, u32(refusal)) << what;
    }

    // Once more than it is granted.
    template <class In, class Out>
    u32 again(Command<In, Out> command, const std::type_identity_t<In>& request = {}, u32 granted = 1) {
        // The granted tries must succeed, and only the result of the one after them is returned.
        // With granted = 2, three requests are sent.
        for (u32 time = 0; time < granted; ++time) EXPECT_EQ(mei.result(command, request), 0u);
        return mei.result(command, request);
    }
    // Takes both parts of a claim from the caller and returns the bare result, so it fits into a
    // row of a table.
    u32 claim(u32 type, u32 id) { return mei.result(Cmd::claimBonus, {type, id}); }
    u32 claimAgain(u32 type, u32 id = 0) { return again(Cmd::claimBonus, {type, id}); }

    // Returns how the start went and then ends the battle, so that the next try does not begin
    // inside this one. The end is sent even if the start was refused, so its own result is
    // ignored.
    u32 fightWithFriend() {
        const u32 result = mei.result(Cmd::battleStart, {teamMission, 0, 1, helper});
        mei.result(Cmd::battleOver, {teamMission});
        return result;
    }
    // Wins the tower's first fight and then asks to go back to its foot. The fight has to succeed,
    // and only the answer to the reset is handed back.
    u32 climbAndReturn() {
        mei.ask(Cmd::battleStart, {towersFoot});
        mei.ask(Cmd::battleOver, {towersFoot, 1});
        return mei.result(Cmd::resetTower);
    }

    static constexpr u32 towersFoot = 20001, teamMission = 80101, helper = 7;

    // The server must be declared before mei, who connects to it while she is built and leaves
    // before it is torn down.
    LocalServer server{testServerSettings()};
    SecondPlayer mei{server, "Mei"};
};

TEST_F(Unearned, AsksForWhatHeHasNotEarned) {
    using namespace CommerceRules;
    constexpr u32 unfinished = 4, offered = 1, fightTask = 2, secondTown = 201;
    constexpr u32 medicine = 10001, seed = 10060, ruby = 20701, robe = 40701, fan = 40210, dimOx = 110001;

    // For each of these he lacks one thing, and has the rest.
    server.edit(mei.userId, [](Role& role) {
        // Level 10 is what the rows marked "above" are measured against. He is given plenty of
        // silver, prestige and the like, so that his level is what stops him there.
        role.exp = GameData::getLVExp(10);
        role.created -= 2 * Clock::secondsADay;
        role.silver = 9'000'000;
        role.gold = 30;
        role.prestige = role.power = role.nerve_value = 9000;
        // The order of the gifts settles the places used below: the robe becomes the first spare
        // piece and the fan the second. The gem can be set only after the robe is there.
        role.give({{seed, 1}, {robe, 1}, {fan, 1}, {dimOx, 1}});
        role.spare_equipment[0].gem_slots[0] = ruby;
        // He has a friend to help him but no heart to pay with, so the refusal concerns the heart
        // and not the friend.
        role.red_hearts = 0;
        role.relations.push_back({helper, Server::befriended});
        // Two missions with three stars each make six, one short of the seven that the reward asks
        // for.
        role.missions = {{101, 3, 1}, {107, 3, 1}};
        role.tasks_done = {1};
        // One bounty is accepted but stands at 1 of 2, the other is merely on offer, so neither
        // can be paid.
        role.progress.wanted[0] = {unfinished, 1, 2, 1, wantedAccepted};
        role.progress.wanted[1] = {offered, 0, 1, 1, wantedOffered};
    });
    // Read after the edit, because the server hands out the keys when it gives the pieces.
    const Role role = server.role(mei.userId);
    const u32 robeKey = role.spare_equipment[0].key, fanKey = role.spare_equipment[1].key,
              starKey = role.spare_stars[0].star_key;
    // The shop lists more than it sells today. The entry at limitedOnSale is the first one behind
    // today's goods.
    const u32 tomorrows = mei.ask(Cmd::getShop, {limitedShop}).goods.at(limitedOnSale).goods_id;
    // These requests build up the states that the rows need: a task already taken, a plant still
    // growing, an arena that he has looked at and a tower that he has gone back down from once.
    mei.ask(Cmd::acceptTask, {fightTask});
    mei.ask(Cmd::plant, {seed, 1});
    mei.ask(Cmd::getArena);
    mei.ask(Cmd::buyEnergy, {20});
    climbAndReturn();
    // Buys the fund only when its row is reached. Done any earlier, it would spoil the row that
    // expects the fund to be closed, which stands above it.
    const auto claimWithFund = [&](u32 stage) {
        server.edit(mei.userId, [](Role& role) { role.progress.extension.level_fund_bought = 1; });
        return claim(levelFund.claimType, stage);
    };

    expectRefused({
        {"the pay of an unfinished bounty", notEarned, mei.result(Cmd::finishWantedTask, {unfinished})},
        {"the end of a fight's task, on his word", badData, mei.result(Cmd::setTask, {fightTask, 1})},
        {"the same task twice", taskTaken, mei.result(Cmd::acceptTask, {fightTask})},
        {"the reward for seven stars, with six", notEarned, claim(PlatformBonusType::missionStars, 0x101)},
        {"the prize for five duels", notEarned, mei.result(Cmd::getArenaPrize, {ArenaRules::forFiveDuels})},
        {"a title", notEarned, mei.result(Cmd::useHeroTitle, {40})},
        {"a wave outside the temple", notInMission, mei.result(Cmd::endTempleWave, {1, 5000})},
        {"a wave's prize", notEarned, mei.result(Cmd::getTemplePrize, {Temple::wavePrize, 1})},
        {"the week's first prize", notEarned, mei.result(Cmd::getTemplePrize, {Temple::weekPrize, 1})},
        {"the god of wealth's bag, too early", notEarned, claim(PlatformBonusType::godOfWealth, 1)},
        {"the reward for a payment", notEarned, claim(EventRules::rechargeClaim, 1)},
        {"the freshman fund's pay", notOpen, claim(freshmanFund.claimType, 1)},
        {"the level fund's pay", notOpen, claim(levelFund.claimType, 1)},

        {"its stage above his level", levelTooLow, claimWithFund(2)},
        {"a fight above it", levelTooLow, mei.result(Cmd::battleStart, {secondTown})},
        {"a skill above it", levelTooLow, mei.result(Cmd::upgradeSkill, {1008, 1})},
        {"meridians above it", levelTooLow, mei.result(Cmd::upgradeNerve, {0, 1, NerveKind::withGold})},
        {"a plot above it", levelTooLow, mei.result(Cmd::expandLand, {3})},
        {"a trade above it", levelTooLow, mei.result(Cmd::swap, {26007, 1})},
        {"a star's seat above it", levelTooLow, mei.result(Cmd::equipStar, {1, starKey, 1001})},
        {"a fan above it", levelTooLow, mei.result(Cmd::changeEquipment, {1, 1, fanKey, fan})},
        {"a finer one", levelTooLow, mei.result(Cmd::upgradeEquipment, {0, fanKey, fan})},

        {"help without a heart", heartsLacking, fightWithFriend()},
        {"hearts at his own price", wrongPrice, mei.result(Cmd::buyRedHearts, {1})},
        {"a ripe plant at his own price", wrongPrice, mei.result(Cmd::speedPlant, {seed, 1, 1})},
        {"a harvest of medicine", badData, mei.result(Cmd::plant, {medicine, 2})},
        {"a sweep at his own price", wrongPrice, mei.result(Cmd::sweepTower, {1})},
        {"gold for a stake that he has not", goldLacking, claim(PlatformBonusType::treasureBowl, 1)},
        {"silver for a piece with its gem", badData, mei.result(Cmd::sellItem, {robeKey, robe, 1})},
        {"five stars without the VIP level", notOpen, mei.result(Cmd::upgradeWantedTask, {offered})},
        {"tomorrow's goods", notOpen, mei.result(Cmd::buyInShop, {tomorrows, 1})},
    });
}

TEST_F(Unearned, AsksOnceMoreThanHeMay) {
    using namespace CommerceRules;
    using namespace PlatformBonusType;
    using namespace WelfareRules;
    constexpr u32 done = 1, offered = 4, firstMission = 101, temple = 90011, tradeOnceADay = 22134;
    server.edit(Server::addResidents);
    server.edit(mei.userId, [](Role& role) {
        Server::makeVeteran(role);
        // The meridians rest for another hour, far longer than the time that passes before their
        // row is reached.
        Server::nerveRestOf(role) = {.until = u32(Clock::now()) + 3600, .locked = true};
        role.buy_gold = 1'000'000;
        role.red_hearts = 2;
        role.relations.push_back({helper, Server::befriended});
        role.sword_level = 2;
        // He is one bounty short of the day's limit. The row that collects the finished one fills
        // it, so the row after it finds no room for another.
        role.bounties_today = Bounty::perDay(role.vipLevel()) - 1;
        role.progress.wanted[0] = {done, 2, 2, 1, wantedAccepted};
        role.progress.wanted[1] = {offered, 0, 1, 1, wantedOffered};
        role.progress.activity_counters.fill(50);
        role.progress.money_tree = 99;
        // The level sits in the upper 16 bits, so 30 << 16 stores a 30 there and leaves the lower
        // half at 0.
        role.progress.open_server_window = 30 << 16; // his follower's level
        login_extension_t& kept = role.progress.extension;
        kept.pray_count = 9999;
        kept.level_fund_bought = 1;
        // Three neighbouring bits, 9 to 11, are set. That is exactly the length of the streak
        // claimed below.
        kept.sealed_login_bits = 0b1110 << 8; // from Tuesday to Thursday
        GiftRules::startGratitude(kept.triple_first_recharge);
    });
    // The first climb and the first fight with the friend are used up here. The rows that call
    // these helpers again are therefore the second tries.
    climbAndReturn();
    fightWithFriend();
    mei.ask(Cmd::getArena);
    mei.ask(Cmd::checkBoss, {BossKind::world});
    const u32 book = server.role(mei.userId).spare_books.at(0).item_id;
    // The price is read from the shop, because an invented one would be refused for itself before
    // the limit was ever tested.
    const u32 price = mei.ask(Cmd::getMagicStore).goods.at(0).price;
    const auto caravans = mei.ask(Cmd::getEscortRoad).caravans;
    // Robs each caravan twice and stops at the first refusal. Since next starts at 2, next / 2
    // runs 1, 1, 2, 2 and so on. The first caravan is left out because the row above has already
    // robbed it as often as allowed.
    const auto robAll = [&] {
        u32 result = 0;
        for (std::size_t next = 2; result == 0 && next < 2 * caravans.size(); ++next)
            result = mei.result(Cmd::startInterception, {caravans[next / 2].user_id});
        return result;
    };
    // Moves the server's clock before the blow. The clock is not turned back, so the two calls add
    // up to 610 seconds, and their rows stand near the end where this harms no others.
    const auto strikeAfter = [&](u32 seconds, u32 gold = 0) {
        server.advanceTime(seconds);
        return mei.result(Cmd::startBossBattle, {BossKind::world, gold});
    };
    // The raid goes on after its row, so this has to be the last fight that the table asks for.
    const auto fightDuringRaid = [&] {
        mei.ask(Cmd::startRaid, {firstMission, 1});
        return mei.result(Cmd::battleStart, {firstMission});
    };
    // Ends the run in the temple and tries to go in again. The rows that need him inside must come
    // before it.
    const auto fallInTemple = [&] {
        mei.ask(Cmd::battleOver, {temple});
        return mei.result(Cmd::battleStart, {temple});
    };
    // He is inside with the first wave behind him. Wave 3 would therefore skip one, and the first
    // wave's prize can be taken once.
    mei.ask(Cmd::battleStart, {temple});
    mei.ask(Cmd::endTempleWave, {1, 5000});
    // The week's prize goes by the rank held, so the rank is read after the wave has been counted.
    const u32 weekRank = mei.ask(Cmd::getTemple).week_rank;

    expectRefused({
        {"a wave after one that he has skipped", badData, mei.result(Cmd::endTempleWave, {3, 5000})},
        {"a wave's prize", alreadyTaken, again(Cmd::getTemplePrize, {Temple::wavePrize, 1})},
        {"the week's prize", alreadyTaken, again(Cmd::getTemplePrize, {Temple::weekPrize, weekRank})},
        {"life in the temple", limitReached, again(Cmd::reviveInBattle, {}, Temple::mostRevives)},
        {"the temple after his fall", limitReached, fallInTemple()},
        {"the tower's foot", limitReached, climbAndReturn()},
        {"the same friend's help", limitReached, fightWithFriend()},
        {"the same caravan", caravanSpared, again(Cmd::startInterception, {caravans.at(0).user_id}, 2)},
        {"another caravan", tooManyInterceptions, robAll()},

        {"a bounty's pay", taskNotTaken, again(Cmd::finishWantedTask, {done})},
        {"another bounty", limitReached, mei.result(Cmd::acceptWantedTask, {offered})},
        {"the prize for his rank", alreadyTaken, again(Cmd::getArenaPrize, {ArenaRules::forRankHeld})},
        {"a bow to the champion", alreadyTaken, again(Cmd::worship, {1})},
        {"a good of the secret shop", limitReached, again(Cmd::buyMagicItem, {1, price})},
        {"a throw of the dice", limitReached, again(Cmd::throwDice, {}, Pastimes::diceThrows)},
        {"the money tree", limitReached, mei.result(Cmd::shakeMoneyTree)},
        {"resting meridians", coolingDown, mei.result(Cmd::upgradeNerve, {0, 1, NerveKind::withGold})},

        {"a prayer", limitReached, claim(goldPackage, EventRules::onePrayer.claimId)},
        {"a trade", limitReached, claimAgain(tradeOnceADay)},
        {"the bowl's first stake", alreadyTaken, claimAgain(treasureBowl, 1)},
        {"an hour of double experience", alreadyTaken, claimAgain(weekend, 2)},
        {"the fairy's gift", alreadyTaken, claimAgain(fairy)},
        {"a login day", alreadyTaken, claimAgain(loginDays, 1)},
        {"a sign-in", alreadyTaken, claimAgain(signInType, todayIds + 1)},
        {"three days in a row", alreadyTaken, claimAgain(signInType, streakIds + 1)},
        {"a level's gift", alreadyTaken, claimAgain(levelTarget, 1)},
        {"the gift for fight points", alreadyTaken, claimAgain(fightTarget, 1)},
        {"the day's chest", alreadyTaken, claimAgain(activeDegree, 1)},
        {"the day's thanks", alreadyTaken, claimAgain(gratitude)},
        {"a VIP level's gift", alreadyTaken, claimAgain(GiftRules::vipGiftType, 1)},
        {"the gift for VIP 6", alreadyTaken, claimAgain(vipSixType)},
        {"the free VIP gift", alreadyTaken, claimAgain(giveVip)},
        {"the first payment's gift", alreadyTaken, claimAgain(giftType, firstGiftId)},
        {"a fund's stage", alreadyTaken, claimAgain(levelFund.claimType, 1)},
        {"a target of the first days", alreadyTaken, claimAgain(targetType, 1)},
        {"a follower's goal", alreadyTaken, claimAgain(partnerGoalType, 1)},
        {"a book's reward", alreadyTaken, claimAgain(bookCollection, BookCollection::numberOf(book))},
        {"a blow at the boss, at his own price", wrongPrice, strikeAfter(10, 1)},
        {"a blow after its end", bossHasGone, strikeAfter(600)},
        {"a fight during a raid", raidRunning, fightDuringRaid()},
    });
}

TEST_F(Unearned, AsksForWhatIsAnothersRight) {
    using namespace BossRules;
    constexpr u32 firstSkill = 101, secondSkill = 102, laterSkill = 201;
    SecondPlayer bo(server, "Bo"), an(server, "An");
    // Mei and An both need the means to found a guild. Bo stays an ordinary newcomer, so that he
    // is refused for his post or his level.
    for (const u32 leader : {mei.userId, an.userId}) server.edit(leader, Server::makeVeteran);
    const u32 guild = mei.ask(Cmd::createGuild, {"Pines"}).guild_id;
    an.ask(Cmd::createGuild, {"Oaks"});
    bo.ask(Cmd::applyToGuild, {guild});
    mei.ask(Cmd::answerGuildApplicant, {bo.userId});
    // Sets both numbers afresh before the attack, so that one row fails on the count of attacks
    // and the other on the war's progress, without either disturbing the other.
    const auto attackCity = [&](u32 attacks, u32 progress) {
        server.edit([&](Server::World& world) {
            Server::standingOf(world.roles.edit(mei.userId)).war_attacks = attacks;
            world.guilds.edit(guild).war_progress = progress;
        });
        return mei.result(Cmd::battleStart, {firstCity});
    };
    // Bo learns a valid price while he is still a member and then leaves. What is refused is thus
    // his missing guild, not the price. The rows that need him as a member must stand above this
    // one.
    const auto buyOnceGone = [&] {
        bo.ask(Cmd::getGuild);
        const u32 price = bo.ask(Cmd::getMagicStore).goods.at(0).price;
        bo.ask(Cmd::quitGuild);
        return bo.result(Cmd::buyMagicItem, {1, price});
    };

    const u16 room = mei.ask(Cmd::createTeam, {teamMission}).team_id;
    // The result is kept for a later row, because Bo joins on the next line and the captain is
    // then no longer alone.
    const u32 startAlone = mei.result(Cmd::startTeamBattle);
    bo.ask(Cmd::joinTeam, {room, teamMission});

    // The order carries the guild skills: the first is asked for without any contribution, then
    // the donations provide it, the second is tried while the first is still unlearned, and at
    // last the first is learned once and asked for again. Moving a row changes what the later ones
    // are refused for.
    expectRefused({
        {"a member gives a post", notLeader, bo.result(Cmd::assignGuildPost, {mei.userId})},
        {"he expels", notOfficer, bo.result(Cmd::expelFromGuild, {mei.userId})},
        {"he writes the bulletin", notLeader, bo.result(Cmd::setGuildBulletin, {"Mine"})},
        {"he renames the guild", notLeader, bo.result(Cmd::renameGuild, {"Mine"})},
        {"he attacks a city below its level", levelTooLow, bo.result(Cmd::battleStart, {firstCity})},
        {"he buys in its shop once he has left", notInGuild, buyOnceGone()},
        {"the leader expels another guild's", unknownMember, mei.result(Cmd::expelFromGuild, {an.userId})},
        {"he founds a second guild", alreadyInGuild, mei.result(Cmd::createGuild, {"Elms"})},
        {"he applies to another", alreadyInGuild, mei.result(Cmd::applyToGuild, {an.userId})},
        {"he leaves his without a leader", badData, mei.result(Cmd::quitGuild)},

        {"a skill for nothing", contributionLacking, mei.result(Cmd::learnGuildSkill, {firstSkill})},
        {"a donation too many", limitReached, again(Cmd::donateToGuild, {}, GuildDonation::aDay)},
        {"a skill before the one below it", notOpen, mei.result(Cmd::learnGuildSkill, {secondSkill})},
        {"a skill of a higher guild", notOpen, mei.result(Cmd::learnGuildSkill, {laterSkill})},
        {"a skill again", alreadyLearned, again(Cmd::learnGuildSkill, {firstSkill})},
        {"the reward of a war that is not won", notEarned, claim(PlatformBonusType::guildBoss, ofGuild)},
        {"an attack too many", limitReached, attackCity(attacksPerDay, 0)},
        {"a city while the boss is out", bossHasGone, attackCity(0, 100)},

        {"a captain starts alone", notTeamMember, startAlone},
        {"his member starts", notCaptain, bo.result(Cmd::startTeamBattle)},
        {"he opens a second room", alreadyInTeam, mei.result(Cmd::createTeam, {teamMission})},
    });
}

} // namespace
