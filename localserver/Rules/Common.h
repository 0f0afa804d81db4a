// What one family of rules asks of another.
#pragma once

#include "Network/Messages/Bag.h"
#include "Network/Messages/Battle.h"
#include "localserver/Rules.h"

struct item;

namespace Server {

// Session. Logging in throws an Error when session, zone or role will not do.
Role& admit(World& world, u32 accountId, u32 version, const cli_user_login_in& request);
cli_user_login_out arrive(World& world, Role& role);
void depart(World& world, u32 userId);
void pushAttributes(World& world, Role& role);
void pushProgress(World& world, Role& role); // these, and all that a new day brings

// Retries. Follows the rule, unless he has paid for this or won it, and the reply was lost: he gets that.
std::vector<u8> answerOnce(World& world,
                           Role& role,
                           u16 command,
                           std::span<const u8> request,
                           const std::function<std::vector<u8>()>& followRule);
void payForReply(Role& role, List<item_unit_t> price); // of which nothing else tells: lost, it costs nothing

// Bag
List<item_unit_t> outcomeOf(World& world, const SwapItem_t& recipe); // its outputs, or the one that is drawn
void pushBag(World& world, const Role& role); // after a gift for which the game would not ask by itself
void pushGoods(World& world,
               const Role& role,
               const List<item_unit_t>& gifts); // and the followers, after cards

// In any town that is open to him. Answers the silver paid.
u32 buyFromMerchant(Role& role, u32 itemId, u32 count);

// What can wait, a raid or a claim, needs room: this throws when the bag has run over, unless it holds no
// more than it did before. What cannot is given all the same, and where the reply has a word for it, that
// says so. A fight, and taking off what is worn, needs a free cell.
void requireRoom(const Role& role, u32 usedBefore = 0);
void requireFreeCell(const Role& role);
bool hasRunOver(const Role& role);

// Deeds. The first is done for every rule, the second by countForTasks().
void countDeed(Role& role, u16 command, std::span<const u8> reply);
void countVictory(Role& role, const cli_user_battle_over_in& victory);

// Follower
void pushFollowers(World& world, const Role& role);

// Board. Double experience: whether it ran at a time since his last request, and the rewards' once more,
// which answers how much that was.
bool isExperienceDoubled(const Role& role, u32 time);
u32 doubleExperience(Role& role, const List<item_unit_t>& rewards);

// GiftBox. The title is the ID of one in assets/config/practice.xml. Of too many boxes the oldest makes way,
// so nothing paid for is sent then. What was earned earlier bears that time.
constexpr std::size_t mostGiftBoxes = 100;
void sendGiftBox(World& world,
                 Role& role,
                 std::string_view title,
                 List<item_unit_t> rewards,
                 std::optional<u32> earned = {});
u32 noonOfLastVisit(const Role& role); // for what he earned then; on a new day only

// Mission
u32 bestMission(const Role& role, i32 kind); // the highest won of a MissionKind, or 0
u32 eliteFightsLeft(const Role& role);

// Payment
void pushGoldBalance(World& world, const Role& role); // only so does the game learn a new VIP level

// Task
List<task_info_t> tasksOf(const Role& role); // accepted and offered
bool hasOpened(const Role& role, u32 functionId);
void countForTasks(Role& role, const cli_user_battle_over_in& victory);

// Temple
u32 mondayOf(const World& world); // the date on which the week began

// Town
void enterTown(World& world, const Role& role, u32 town);
void leaveTown(World& world, const Role& role);
cli_user_chat_out chatLine(const World& world, const Role& sender, u32 kind, u32 targetId = 0);
void announceTo(World& world, const Role& role, std::string_view text); // in the street and in the chat

// Friend
bool hasRelation(const Role& role, u32 otherId, RelationKind kind);

// Team
void leaveTeam(World& world, u32 userId);
bool letResidentStart(World& world);                         // unasked; true while a player waits for him
cli_user_start_arena_battle_out fighterOf(const Role& role); // as he fights on the device of another

} // namespace Server
