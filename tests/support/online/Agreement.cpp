#include "tests/support/online/Agreement.h"

#include "Network/Messages/Shared.h"
#include "ResourcesManager/ItemConfig.h"
#include "TimerManager.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/record_dump.h"
#include "localserver/LocalServer.h"
#include "localserver/Role.h"
#include "localserver/World.h"

#include <gmock/gmock.h>

#include <ranges>

using Server::Role;
using std::views::values;

namespace {

// In no order, and readable when they differ.
std::multiset<std::string> described(auto&& records) {
    std::multiset<std::string> lines;
    for (const auto& record : records) lines.insert(RecordDump::of(record));
    return lines;
}

void expectSameWealth(const UserData& user, const Role& kept) {
    EXPECT_EQ(user.getyxb(), kept.silver);
    EXPECT_EQ(user.getGold(), kept.gold);
    EXPECT_EQ(user.getPower(), kept.power);
    EXPECT_EQ(user.getPrestige(), kept.prestige);
    EXPECT_EQ(user.getNerveValue(), kept.nerve_value);
    EXPECT_EQ(user.getStarStoneExp(), kept.star_stone_exp);
    EXPECT_EQ(user.getredHearts(), kept.red_hearts);
    EXPECT_EQ(user.getEnery(), kept.energy);
    EXPECT_EQ(user.getVipLevel(), kept.vipLevel());
}

void expectSameBag(const UserData& user, const Role& kept) {
    std::map<u32, u32> countsInGame, countsKept; // by item id
    for (const auto* stacks : {&user.bagItems, &user.bagStuff})
        for (const package_item_t& stack : values(*stacks)) countsInGame[stack.item_id] += stack.count;
    for (const package_item_t& stack : kept.stacks)
        if (Server::takesCell(stack.item_id)) countsKept[stack.item_id] = stack.count;

    EXPECT_EQ(countsInGame, countsKept);
    EXPECT_EQ(described(values(user.bagEquips)), described(kept.spare_equipment));
    EXPECT_EQ(described(values(user.bagBooks)), described(kept.spare_books));
    EXPECT_EQ(u32(user.bagCapacity), kept.bag_capacity);
    EXPECT_EQ(u32(user.bagUsed), kept.usedCells());
}

void expectSameHero(const UserData& user, const Role& kept) {
    HeroData& hero = *user.hero;
    EXPECT_EQ(hero.getExp(), kept.exp);
    EXPECT_EQ(hero.getNerveLevel(), kept.nerve_level);
    EXPECT_EQ(described(values(hero.equipment)), described(kept.equipment));
    EXPECT_EQ(described(values(hero.books)), described(kept.books));
    for (std::size_t seat = 0; seat < hero.starStones.size(); ++seat) {
        const star_ston_info_t &inGame = hero.starStones[seat], onServer = kept.star_stones[seat];
        EXPECT_EQ(std::pair(inGame.item_id, inGame.level), std::pair(onServer.item_id, onServer.level))
            << "the star stone of seat " << seat;
    }
    if (const auto& squares = user.ex->spareStars; !squares.empty()) { // the star window has been open
        EXPECT_EQ(described(squares | std::views::filter(&star_ston_info_t::item_id)),
                  described(kept.spare_stars));
    }
    for (const u32 slot : {0, 1, 2, 3, 4, 8, 9, 10, 11})
        EXPECT_EQ(u32(hero.getSKillLv(slot)), kept.skillLevel(slot)) << "the skill of slot " << slot;

    EXPECT_EQ(user.swordState, kept.sword_state);
    EXPECT_EQ(hero.swordLevel, kept.sword_level);
    EXPECT_EQ(hero.swordStars, kept.sword_value);
    EXPECT_EQ(user.hero->swordStrengthen, kept.sword_strengthen);
    EXPECT_EQ(described(user.ex->followers), described(kept.followers));
    EXPECT_EQ(user.hero->titleIndex, kept.progress.extension.active_title);
    EXPECT_EQ(u32(hero.getFightPoint()), kept.fightPoints());
}

void expectSameGuild(const UserData& user, const Role& kept) {
    EXPECT_EQ(user.guildId, kept.guild_id);
    EXPECT_EQ(user.guildName, kept.guild_name.str());
    if (kept.guild_id != 0) { // else only the game knows how he has lost the last one
        EXPECT_EQ(user.guildPost, kept.guild_post);
    }
    EXPECT_THAT(user.hero->guildSkillBits, testing::ElementsAreArray(kept.guild_skill_bits));
    EXPECT_EQ(user.ex->contribution, kept.guild_contribution);
    EXPECT_EQ(user.ex->donationsToday, kept.progress.extension.guild_donations_today);
}

// Once he has looked for a guild, those at which he has applied.
void expectSameApplications(const UserData& user, LocalServer& server) {
    if (user.ex->guildListTime == 0) return;
    std::set<u32> kept;
    server.edit([&](Server::World& world) {
        for (const Server::Guild& guild : world.guilds)
            if (std::ranges::count(guild.applicants, user.userId)) kept.insert(guild.id);
    });
    const auto ids = user.ex->guildApplied | std::views::transform(&guild_simpl_t::guild_id);
    EXPECT_EQ(std::set<u32>(ids.begin(), ids.end()), kept);
}

// Offers follow from his level and his deeds, so that only what he has accepted is kept.
void expectSameTasks(const UserDataEx& ex, const cli_user_login_ex_out& kept) {
    const auto isAccepted = [](const task_info_t& task) { return task.state == taskAccepted; };
    EXPECT_EQ(described(values(ex.tasks) | std::views::filter(isAccepted)), described(kept.tasks));
    const auto isThere = &award_task_info_t::task_id;
    EXPECT_EQ(described(values(ex.wantedTasks) | std::views::filter(isThere)),
              described(kept.wanted | std::views::filter(isThere)));
}

// Of a word that also counts, only the bits that say what is claimed.
void expectSameClaims(const UserDataEx& ex, const cli_user_login_ex_out& kept) {
    const login_extension_t& more = kept.extension;
    EXPECT_EQ(ex.loginBonus % 10000, kept.login_bonus % 10000);
    EXPECT_EQ(ex.weekLogin, more.sealed_login_bits);
    EXPECT_EQ(hasBit(ex.giveVip, 8), hasBit(more.give_vip, 8));
    EXPECT_EQ(ex.levelClaimed, kept.sealed_level_claimed);
    EXPECT_EQ(ex.fightClaimed, kept.sealed_fight_claimed);
    EXPECT_EQ(ex.giftBoxes, kept.sealed_extra);
    EXPECT_EQ(ex.recommendFlags, more.recommendation_rewards);
    EXPECT_EQ(ex.helpClaimed, kept.help_award_claimed);
    EXPECT_EQ(ex.normalStarClaimed, more.normal_star_claimed);
    EXPECT_EQ(ex.hardStarClaimed, more.hard_star_claimed);
    EXPECT_EQ(bitField(ex.newTarget, 0, 16), bitField(kept.new_target, 0, 16));
    EXPECT_EQ(bitField(ex.openServer, 7, 4), bitField(kept.open_server_window, 7, 4));
    EXPECT_EQ(bitField(ex.openServer, 24, 8), bitField(kept.open_server_window, 24, 8));
    EXPECT_EQ(bitField(ex.rechargeActivity, 0, 8), bitField(kept.recharge_activity, 0, 8));
    EXPECT_EQ(bitField(ex.consumeActivity, 0, 8), bitField(kept.consume_activity, 0, 8));
    EXPECT_EQ(bitField(ex.rechargeFlags, 0, 17), bitField(kept.recharge_flags, 0, 17));
    EXPECT_EQ(hasBit(ex.rechargeFlags, 19), hasBit(kept.recharge_flags, 19));
    EXPECT_EQ(ex.secondRecharge, more.second_recharge_state);
    EXPECT_EQ(hasBit(ex.gratitude, 0), hasBit(more.triple_first_recharge, 0));
    EXPECT_EQ(ex.vipGiftClaimed, kept.vip_gift_claimed);
    EXPECT_EQ(ex.freshFundClaimed, more.freshman_fund_claimed);
    EXPECT_EQ(ex.levelFundClaimed, more.level_fund_claimed);
    EXPECT_EQ(ex.fairy, kept.worship);
    EXPECT_EQ(bitField(ex.invite, 0, 8), bitField(kept.invite, 0, 8));
    EXPECT_EQ(ex.titlePrize, more.title_prize_state);
    EXPECT_EQ(ex.chaosPrize, more.chaos_prize_state);
    EXPECT_EQ(ex.treasureBowl, more.treasure_bowl);
    EXPECT_EQ(ex.prayCount, more.pray_count);
    EXPECT_EQ(ex.moneyTree[0], i32(kept.money_tree));
    EXPECT_EQ(ex.donationsToday, more.guild_donations_today);
    EXPECT_EQ(TimerManager::getInstance()->getOnlineBonusID(), int(kept.online_bonus_id));
}

} // namespace

void expectAgreement(LocalServer& server) {
    const UserData& user = *UserData::sharedInstance();
    const Role kept = server.role(user.userId);
    expectSameWealth(user, kept);
    expectSameBag(user, kept);
    expectSameHero(user, kept);
    expectSameGuild(user, kept);
    expectSameApplications(user, server);
    expectSameTasks(*user.ex, kept.progress);
    expectSameClaims(*user.ex, kept.progress);
    if (user.ex->collected != decltype(user.ex->collected){}) { // the atlas has been open
        EXPECT_EQ(user.ex->collectionClaimed, kept.atlas_claimed);
    }
}
