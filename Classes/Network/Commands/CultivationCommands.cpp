// The hero's training, skills, inner force and meridians, and the cool-downs.
#include "Network/AskCounts.h"
#include "Network/Messages/Cultivation.h"
#include "Network/NetworkHooks.h"
#include "Network/Replies.h"
#include "ResourcesManager/ItemConfig.h"
#include "Reward.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"

// Requests

int OnlineManager::userTrainToOnline(u32 roleId, u32 trainKind) {
    // The kind is sent and also kept with the request, as the third argument. The reply's handler
    // gets it back as kind and stores it beside the result.
    return sendDataToOnline(Cmd::train, {.role_id = roleId, .train_kind = trainKind}, trainKind);
}

int OnlineManager::userTrainConfirmToOnline() { return sendDataToOnline(Cmd::confirmTraining); }

int OnlineManager::userGetSkillToOnline() {
    return sendDataToOnline(Cmd::getSkills, {.user_id = UserData::sharedInstance()->userId});
}

int OnlineManager::userUpgradeSkillToOnline(u32 skillId, u32 level) {
    return sendDataToOnline(Cmd::upgradeSkill, {.skill_id = skillId, .level = level});
}

int OnlineManager::userChangeSkillToOnline(u32 first, u32 second) {
    return sendDataToOnline(Cmd::changeSkill, {.value_a = first, .value_b = second});
}

int OnlineManager::userUpgradeForce(bool firstKind, u32 value) {
    // The choice goes out as a number: true is kind 1, false is kind 2.
    return sendDataToOnline(Cmd::upgradeForce, {.force_kind = firstKind ? 1u : 2u, .value = value});
}

int OnlineManager::nerveUpgradeToOnline(u32 nerveKind, u32 targetLevel, bool oneKey) {
    return sendDataToOnline(Cmd::upgradeNerve,
                            {.one_key = oneKey, .target_level = targetLevel, .nerve_kind = nerveKind});
}

int OnlineManager::getCDTimeToOnline(u32 kind) { return sendDataToOnline(Cmd::getCooldown, {.kind = kind}); }

int OnlineManager::cancelCoolDownToOnline(u32 kind, u32 goldCost) {
    return sendDataToOnline(Cmd::clearCooldown, {.kind = kind, .gold_cost = goldCost});
}

// Replies

static void userTrainToOnlineCbk(const cli_user_train_base_attr_out& reply, u32 kind) {
    UserData& user = *UserData::sharedInstance();
    // The result is only held here, together with the attributes the hero has at this moment.
    // Nothing is added to the hero until the training is confirmed.
    user.trained = {kind,
                    {.hp = reply.hp,
                     .outAttack = reply.out_attack,
                     .outDefence = reply.out_defence,
                     .inAttack = reply.in_attack,
                     .inDefence = reply.in_defence,
                     .toughness = reply.toughness},
                    user.hero->trainAttribute};
    post("HEROTRAIN_ADD_NOTE", reply);
    askOutsideCounts({LIB_FORMULA::trainingPill});
    OnlineManager::sharedManager()->getUserAttrToOnline(); // the reply does not say what it has cost
}

static void userTrainConfirmToOnlineCbk(const cli_user_train_base_attr_out& reply) {
    UserData& user = *UserData::sharedInstance();
    RoleData* const named = user.getRoleByID(reply.role_id);
    // A role id that is not found falls back to the hero, so the gains always land on someone.
    TrainAttribute& trained = (named ? named : user.hero)->trainAttribute;
    // The held result is dropped without being read: what is added below comes from the reply to
    // the confirmation.
    user.trained.reset();
    // The sum is made as a double, which holds the sum of two i32 values exactly, and is brought
    // back to i32 by truncated. So the addition itself cannot overflow. A value of 120 with a
    // change of -15 becomes 105.
    const auto add = [](i32& value, i32 change) { value = truncated<i32>(double(value) + change); };
    trained.hp += reply.hp;
    add(trained.outAttack, reply.out_attack);
    add(trained.outDefence, reply.out_defence);
    add(trained.inAttack, reply.in_attack);
    add(trained.inDefence, reply.in_defence);
    add(trained.toughness, reply.toughness);
    askOutsideCounts({LIB_FORMULA::trainingPotential});
    post("HEROTRAIN_CONFIRM_NOTE", reply);
    post("ATTRBITECHANGE_NOTE");
}

static void userUpgradeSkillToOnlineCbk(const cli_user_upgrade_skill_out& reply) {
    // Both costs are those the reply names, not a price worked out from the request.
    applyCost(ItemId::silver, reply.silver_cost);
    applyCost(ItemId::power, reply.power_cost);

    // A combo skill is known by the last three digits of its id: 5100 % 1000 is 100, so it is one,
    // while 5101 is not. For 5100 at level 3 the logged number is 5100003.
    const bool isComboSkill = reply.skill_id % 1000 == 100;
    if (isComboSkill) logLine("%u", reply.skill_id * 1000 + reply.level);
    UserData::sharedInstance()->hero->skillLvChange(int(reply.skill_id), int(reply.level));
    post("SKILLCHANGE_NOTE", reply);
}

static void userChangeSkillToOnlineCbk(const cli_user_change_skill_out& reply) {
    // The copy starts at the second element, so the first skill of the hero is never touched by
    // this reply. skills must hold at least one element more than skill_slots, because the copy
    // does not check the room.
    std::ranges::copy(reply.skill_slots, UserData::sharedInstance()->hero->skills.begin() + 1);
    post("ATTRBITECHANGE_NOTE"); // a task may have taught one
    post("SKILLLOADCOMPLETE_NOTE");
    post("SKILL_NEW_OPEN_NOTE");
}

static void userUpgradeForceCbk(const cli_user_upgrade_force_out& reply) {
    // The experience is given whatever was paid with. The gold is taken only if the reply says
    // that gold was the means, so gold_cost has no effect for another pay_kind.
    applyReward(ItemId::forceExp, reply.exp_gain);
    if (reply.pay_kind == ItemId::gold) applyCost(ItemId::gold, reply.gold_cost);
    post("UPGRADE_FORCE_NOTE", reply);
}

static void nerveUpgradeToOnlineCbk(const cli_user_upgrade_nerve_out& reply) {
    // A failed attempt still passes its costs on, but opens nothing: with a level_gain of 2 and no
    // success, opened is 0. The costs and the levels go into one call, before the hook hears of
    // the reply.
    const u32 opened = reply.success ? reply.level_gain : 0;
    UserData::sharedInstance()->nerveUpgrade(reply.nerve_cost, reply.gold_cost, opened);
    networkHooks().nerveUpgradeToOnlineSucc(reply);
}

static void getCDTimeToOnlineCbk(const cli_user_get_cooldown_out& reply) {
    networkHooks().getCDTimeToOnlineSucc(reply.kind, reply.cd_locked, reply.cd_seconds);
}

// The reply has the form of the request, so the kind and the gold come back from the server and
// nothing has to be kept while waiting.
static void cancelCoolDownToOnlineCbk(const cli_user_clear_cooldown_in& reply) {
    applyCost(ItemId::gold, reply.gold_cost);
    networkHooks().cancelCoolDownToOnlineSucc(reply.kind);
}

// The skill list has no handler of its own in this table; its reply is just posted under a note.
// The other replies pass through a handler that updates the user's data or calls a hook.
static const Replies cultivationReplies = {
    handled(Cmd::train, userTrainToOnlineCbk, checked),
    handled(Cmd::confirmTraining, userTrainConfirmToOnlineCbk, checked),
    posted(Cmd::getSkills, "GETSKILLCOMPLETE_NOTE"),
    handled(Cmd::upgradeSkill, userUpgradeSkillToOnlineCbk, checked),
    handled(Cmd::changeSkill, userChangeSkillToOnlineCbk, checked),
    handled(Cmd::upgradeForce, userUpgradeForceCbk, checked),
    handled(Cmd::upgradeNerve, nerveUpgradeToOnlineCbk, checked),
    handled(Cmd::getCooldown, getCDTimeToOnlineCbk, checked),
    handled(Cmd::clearCooldown, cancelCoolDownToOnlineCbk, checked),
};
