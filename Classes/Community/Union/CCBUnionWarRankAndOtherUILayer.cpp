// The guild war once its boss has come: the way to the fight, and afterwards the ranks and their rewards.
#include "Community/Control/ClaimButton.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Bonus.h"
#include "Network/Messages/Boss.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Rules/BossRules.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/CommonUtility.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/control_button.h"

using namespace BossRules;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Leads to the guild's boss and, once it is over, shows the ranks with their rewards. The route's
// tag sets the page, and each renewal asks the server for the war's state and whether the boss can
// be fought. onWarState closes a page that no longer fits the state; otherwise it hands the ranks
// to one WarStanding for the guild and, after the fight, to another for the player. Each half
// claims its own reward. A separate window lists what each rank brings.
class CCBUnionRankItem : public LayoutPanel<CCBUnionRankItem, Node> {
public:
    static constexpr auto layoutFile = "BonusNew/UnionRankItem.ccbi";

    void setContent(u32 rank, const simpl_rank_info_t& entry) {
        sprFirst->visible = rank == 1;
        RankLevel->text = std::to_string(rank);
        RankName->text = fitToShow(entry.nick);
        RankNumber->text = std::to_string(entry.value);
    }

private:
    CCB_NODES(Node, sprFirst)
    CCB_NODES(Label, RankLevel, RankName, RankNumber)
};

// One half of the window: the guilds' ranks or the members', with the reward of the player's own.
class WarStanding : public LayoutPanel<WarStanding, Node> {
public:
    static constexpr auto layoutFile = "Union/WarStanding.ccbi";

    // Must come before show, which takes from the kind both the rewards and whether to look for
    // the guild by name.
    void setReward(WarReward kind) {
        reward = kind;
        LblTitle->text = getLocalString(reward == ofGuild ? "union_rank_label_1" : "union_rank_label_3");
    }

    // The word has the rank that is paid in its low half, and in the high one whether he has claimed. Without
    // one, his guild stands where the list has it.
    void show(u32 word, const UList<simpl_rank_info_t>& ranks) {
        // For example 65541 is 65536 + 5: rank 5, already claimed. A plain 5 is rank 5 still to be
        // claimed, and 0 is no paid rank.
        const u32 paidRank = bitField(word, 0, 16);
        // Kept apart on purpose: ownRank may be filled in from the list and is for showing, while
        // paidRank alone decides about claiming.
        u32 ownRank = paidRank, rank = 0;
        // For the guild alone; a member without a paid rank gets the dash.
        if (ownRank == 0 && reward == ofGuild) {
            const auto own =
                std::ranges::find(ranks,
                                  UserData::sharedInstance()->guildName,
                                  [](const simpl_rank_info_t& entry) { return entry.nick.str(); });
            if (own != ranks.end()) ownRank = own - ranks.begin() + 1;
        }
        Ranks->fill(ranks, [&](const simpl_rank_info_t& entry) {
            CCBUnionRankItem* const row = CCBUnionRankItem::create();
            if (row) row->setContent(++rank, entry);
            return row;
        });

        LblRank->text = ownRank == 0 ? "–" : std::to_string(ownRank);
        // The rank may lie beyond the list that was sent: with rank 120 and 50 entries the
        // contribution is left as it was, while rank and rewards are still shown.
        if (ownRank >= 1 && ownRank <= ranks.size()) showContribution(ranks[ownRank - 1].value);
        if (ownRank == 0) Rewards->show({});
        else Rewards->showRecipe(recipeOf(reward, ownRank));
        // A guild found merely by its name sees the rewards of its place, but its button stays at
        // not yet.
        BtnGet->setState(paidRank == 0 ? ClaimState::notYet
                         : word >> 16  ? ClaimState::claimed
                                       : ClaimState::claimable,
                         getLocalString("union_war_no_rank"));
    }

    void showContribution(u32 value) { LblContribution->text = std::to_string(value); }

private:
    CCB_NODES(Label, LblTitle, LblRank, LblContribution)
    CCB_NODES(ListBox, Ranks)
    CCB_NODES(RewardSlots, Rewards)
    CCB_NODES(ClaimButton, BtnGet)
    CCB_SELECTORS(onGet, onTable)

    void onTable() {
        // The two tags must match those that CCBUnionWarRewardRankLayer tells apart in onRouted.
        GuildViews::open(reward == ofGuild ? MenuTag::guildWarRewards2 : MenuTag::guildWarRewards1);
    }
    void onGet() { claiming.send(PlatformBonusType::guildBoss, reward, {this, &Self::getBonusSucc}); }

    void getBonusSucc(const PendingClaim::Reply& reply) {
        // Set from the reply at once, without waiting for the next war state.
        BtnGet->setState(ClaimState::claimed);
        // Items named in the reply come first. Without them the recipe's output is shown, and an
        // unknown recipe shows nothing.
        if (!reply.items.empty()) return QzTopLayer::getInstance()->ShowRewards(reply.items);
        if (const SwapItem_t* const recipe = GameData::getSwapItem(reply.recipe_id))
            QzTopLayer::getInstance()->ShowRewards(recipe->itemsOut);
    }

    WarReward reward = ofGuild;
    PendingClaim claiming;
};

// One window for three pages, told apart by page. setCurLayer decides what is visible, and the
// answers from the server fill it in.
class CCBUnionWarRankAndOtherUILayer : public LayoutPanel<CCBUnionWarRankAndOtherUILayer, GuildWindow>,
                                       public RoutedPanel {
public:
    static constexpr auto layoutFile = "Union/CCBUnionWarRankAndOtherUi.ccbi";

    void onRouted(kUIMenuTag tag, int) override {
        // Any tag but the first and third page leads to the page with the boss.
        setCurLayer(tag == MenuTag::guildWarPage1   ? bossUpcoming
                    : tag == MenuTag::guildWarPage3 ? bossOver
                                                    : bossComing);
    }

private:
    enum eUnionWarBossFlag { bossUpcoming = 1, bossComing, bossOver };

    CCB_NODES(Node, GroupPlace, PersonalPlace, sprBoss)
    CCB_NODES(CountdownLabel, comingUp_time)
    CCB_NODES(ControlButton, btnCrusade)
    CCB_SELECTORS(onCrusade)
    CCB_OBSERVE("UNOIN_WAR_GROUP_REWARD_STATE", onWarState)
    CCB_OBSERVE("USER_CHECK_WORLD_BOSS_NOTE", onCheckUnionBoss)
    CCB_OBSERVE("USER_GET_WORLD_BOSS_INFO_NOTE", getUnionBossInfoFinished)
    CCB_OBSERVE("USER_WORLD_BOSS_OVER_NOTI_NOTE", renew)
    CCB_RENEW(online().userUnionBossStateAndRank())
    CCB_RENEW(online().userCheckWorldBoss(BossKind::guild, true))

    static OnlineManager& online() { return *OnlineManager::sharedManager(); }

    void loadLayer() override {
        // Either half is null if it could not be made, so the methods that fill them test the
        // pointers.
        if ((group = GroupPlace->addChild(WarStanding::create()))) group->setReward(ofGuild);
        if ((personal = PersonalPlace->addChild(WarStanding::create()))) personal->setReward(ofMember);
        GuildWindow::loadLayer();
    }

    void setCurLayer(eUnionWarBossFlag shown) {
        constexpr int upcomingSeconds = 20;
        page = shown;
        sprBoss->visible = page != bossOver;
        PersonalPlace->visible = page == bossOver;
        btnCrusade->visible = page == bossComing;
        // Only the upcoming page has this short countdown. The page with the boss gets its time
        // from the server in onWarState.
        if (page != bossUpcoming) return;
        comingUp_time->format = getLocalString("union_boss_comes_in");
        comingUp_time->start(upcomingSeconds, {this, &Self::turnToTheBoss});
    }

    void turnToTheBoss() {
        // The removal may end this object, so nothing after it may touch a member; the call that
        // follows needs none.
        removeFromParent();
        GuildViews::open(MenuTag::guildWarPage2);
    }

    // The town's head block opens the page for the state next. Left under that, this one would ask again on
    // every return, and so could never be closed.
    void onWarState(const cli_guild_wareve_state_out* war) {
        if (!war || !isOnStage()) return;
        // Only two pairs fit: the boss is out on its own page, or rewards wait on the last one.
        // The upcoming page fits no state, so any answer with content closes it while it is on
        // stage.
        const bool isCurrent =
            war->state == bossIsOut ? page == bossComing : war->state == rewardsWait && page == bossOver;
        if (!isCurrent) return removeFromParent();

        if (group) group->show(war->guild_standing, war->guild_ranks);
        // Without time left the countdown is not started. It has no callback here, so nothing is
        // opened at its end.
        if (page == bossComing && war->seconds_left > 0) comingUp_time->start(war->seconds_left);
        if (page != bossOver || !personal) return;
        personal->show(war->member_standing, war->member_ranks);
        // Asked after the list has been shown, so that the player's own harm arrives later and
        // replaces the value taken from the ranks.
        online().userGetWorldBossInfo(BossKind::guild);
    }

    void getUnionBossInfoFinished(const cli_user_get_world_boss_info_out* boss) {
        // A harm of 0 is passed over, which leaves the number from the rank list standing.
        if (boss && boss->own_harm != 0 && personal) personal->showContribution(boss->own_harm);
    }

    void onCheckUnionBoss(const cli_user_check_world_boss_out* reply) {
        if (!reply) return;
        // A state with several values rather than a yes or no; it is kept because onCrusade
        // chooses its answer by it.
        bossState = reply->closed;
        btnCrusade->setTitle(
            getLocalString(bossState <= notNow ? "txt_union_boss_go_to_kill" : "txt_world_boss_is_over"));
        // Grey for every state but the one that allows a fight. The button still takes the press,
        // and onCrusade then says why not.
        CommonUtility::setNodeGrayState(btnCrusade->getBackground(), bossState != canBeFought);
    }

    void onCrusade() {
        // The level comes first, so a player below it gets this message whatever the boss's state.
        if (UserData::sharedInstance()->hero->getLV() < guildWarLevel)
            QzTopLayer::getInstance()->showOKMsgBox(getLocalString("txt_union_boss_lever_is_low"),
                                                    Align::centre,
                                                    {},
                                                    getLocalString("str_known"));
        else if (bossState == canBeFought) online().userCheckWorldBoss(BossKind::guild, false);
        else
            showLocalTip(bossState == notNow ? "txt_world_boss_is_close_plzWait"
                                             : "txt_world_boss_wait_next");
    }

    eUnionWarBossFlag page = bossComing;
    // Until the first answer the boss counts as open, so an early press is passed on to the
    // server.
    u32 bossState = canBeFought;
    WarStanding *group = nullptr, *personal = nullptr;
};

// What each rank brings

class CCBUnionWarRewardCell : public LayoutPanel<CCBUnionWarRewardCell, Node> {
public:
    static constexpr auto layoutFile = "Union/UnionWarRewardCell.ccbi";

    // The rank is the first of its row and stands for all in it, for the name as for the rewards.
    // Ranks 1 to 3 have a row each. A row from 4 on takes a fixed text: one for guilds, and for
    // members one for the row from 4 and another for the row from 21.
    void setContent(WarReward reward, u32 firstRank) {
        const char* const lowRanks = reward == ofGuild ? "rank_number_1"
                                     : firstRank == 4  ? "rank_number_2"
                                                       : "rank_number_3";
        rankName->text =
            firstRank <= 3 ? formatLocalString("rank_number", firstRank) : getLocalString(lowRanks);
        Rewards->showRecipe(recipeOf(reward, firstRank));
    }

private:
    CCB_NODES(Label, rankName)
    CCB_NODES(RewardSlots, Rewards)
};

class CCBUnionWarRewardRankLayer : public LayoutPanel<CCBUnionWarRewardRankLayer, GuildWindow>,
                                   public RoutedPanel {
public:
    static constexpr auto layoutFile = "Union/CCBUnionWarRewardRank.ccbi";

    void onRouted(kUIMenuTag tag, int) override {
        setCurCell(tag == MenuTag::guildWarRewards1 ? ofMember : ofGuild);
    }

private:
    CCB_NODES(Label, lbltext1, lbltext2)
    CCB_NODES(ListBox, Rows)

    void setCurCell(WarReward reward) {
        lbltext1->text = getLocalString(reward == ofGuild ? "union_rank_label_1" : "union_rank_label_3");
        lbltext2->text = getLocalString(reward == ofGuild ? "union_rank_label_2" : "union_rank_label_4");
        // Guilds have four rows, the last for rank 4 and below. Members have a fifth, so their
        // fourth covers 4 to 20 and the last begins at 21.
        std::vector<u32> firstRanks = {1, 2, 3, 4};
        if (reward == ofMember) firstRanks.push_back(21);
        Rows->fill(firstRanks, [=](u32 rank) {
            CCBUnionWarRewardCell* const cell = CCBUnionWarRewardCell::create();
            if (cell) cell->setContent(reward, rank);
            return cell;
        });
    }
};

} // namespace

CCB_PANEL(CCBUnionWarRankAndOtherUILayer)
CCB_PANEL(CCBUnionWarRewardRankLayer)
