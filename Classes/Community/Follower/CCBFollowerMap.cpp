// The hub's fifth tab, the atlas: which of each partner's four cards the player has ever had. Each of them
// earns a reward, and all four another.
#include "Community/Control/ClaimButton.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/NoticeCoat.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/RewardSlots.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Control/TabColumn.h"
#include "Community/Follower/FollowerViews.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Follower.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "Rules/CostFormulas.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

using namespace LIB_FORMULA;
using LocalLanguage::getLocalString;

// Control runs from the class tab to the list and on to one card: createList fills listed,
// selectPartner sets partner, and onQuarty shows one of his cards with both rewards. Collected
// cards and claimed rewards are read from the user data each time, so after a claim a redraw is
// enough.
class CCBFollowerMap : public LayoutPanel<CCBFollowerMap, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerMap.ccbi";

private:
    enum PartnerClass { plain = 1, renowned };

    CCB_NODES(TabColumn, Classes)
    CCB_NODES(ListBox, Partners)
    CCB_NODES(Label, LblCount, LblWays)
    CCB_NODES(Node, CardPlace)
    CCB_NUMBERED(SlotButton, Quality, 0, 3)
    CCB_NODES(RewardSlots, SlotReward, SetReward)
    CCB_NODES(ClaimButton, BtnGetAward, BtnGetAllAward)
    CCB_SELECTORS(onGetAward, onGetAllAward, onSkill)
    CCB_OBSERVE("USER_FOLLOWER_GETATLAS_NOTE", takeAtlas)
    CCB_RENEW(OnlineManager::sharedManager()->userFollowGetAtlasInfo())

    void loadLayer() override {
        // Slots 0 to 3 are the four cards. atlasSetSlot is the number after them and stands for
        // the whole set, so the same methods serve both kinds of reward.
        for (int slot = 0; slot < atlasSetSlot; ++slot)
            Quality[slot]->onTap = {this, [slot](Self* self) { self->onQuarty(slot); }};
        Classes->addTab(plain, "str_card_class1");
        Classes->addTab(renowned, "str_card_class2");
        Classes->onSelect = {this, &Self::createList};
        Classes->select(plain);
    }

    // The partners

    static PartnerClass classOf(const PartnerConf_t& partner) {
        return partner.level == 0 ? plain : renowned;
    }

    // The window opens at what waits, and later stays with whom he looks at.
    void takeAtlas() {
        // The exchange returns the old value: false at the first answer, which builds and sorts
        // the list, and true at later ones, which only redraw it.
        if (std::exchange(isKnown, true)) refresh();
        else createList();
    }

    // Those with a reward waiting come first, then those who are known.
    void createList() {
        listed.clear();
        // listed points into the partner map instead of copying its entries, so it relies on the
        // map staying in place.
        for (const auto& [id, candidate] : GameData::getPartnerMap())
            if (classOf(candidate) == Classes->getSelected()) listed.push_back(&candidate);
        // Pairs in descending order: a waiting reward (true, true) comes first, then a known
        // partner (false, true), then an unknown one (false, false). Equals stay in the order of
        // the map.
        std::ranges::stable_sort(listed, std::greater(), [this](const PartnerConf_t* one) {
            return std::pair(atlas.hasAward(one->ID), atlas.isCollectOne(one->ID));
        });
        Partners->setCells({});
        showList();
        if (!listed.empty()) selectPartner(listed.front()->ID);
    }

    // Draws the rows in the order that listed already has. As nothing is sorted here, a partner
    // keeps his place when his reward has just been claimed.
    void showList() {
        rows.clear();
        const auto rowOf = [this](const PartnerConf_t* one) -> Node* {
            const FollowerRow::Look look = {.head = CommonUtility::getItemIcon(u32(one->item_id[0])),
                                            .name = one->name,
                                            .badge =
                                                atlas.hasAward(one->ID) ? "CCBFollower/getAward.png" : "",
                                            .grey = !atlas.isCollectOne(one->ID)};
            // The row carries the partner's id as its tag, which is how the tap finds its way back
            // to him.
            return rows.emplace_back(FollowerRow::create(
                look, one->ID, {this, [](Self* self, Node* row) { self->selectPartner(row->tag); }}));
        };
        Partners->fill(listed, rowOf);

        const auto known = std::ranges::count_if(
            listed, [this](const PartnerConf_t* one) { return atlas.isCollectOne(one->ID); });
        LblCount->text = formatText("%d/%d", known, listed.size());
        // Searches the whole map and not listed, because the tab that is not open needs its badge
        // as well.
        for (const PartnerClass shown : {plain, renowned}) {
            Classes->setBadge(shown, std::ranges::any_of(GameData::getPartnerMap(), [&](const auto& entry) {
                                  return classOf(entry.second) == shown && atlas.hasAward(entry.second.ID);
                              }));
        }
    }

    // Opens at a card whose reward waits, or else at one that is still to be found.
    void selectPartner(int partnerId) {
        partner = GameData::getPartnerConf(u32(partnerId));
        // An unknown id leaves partner null, which onQuarty, claim and onSkill check for.
        if (!partner) return;
        selectRow(rows, partnerId);
        // The greatest pair wins: not claimed but collected, then not collected, then already
        // claimed. With slot 0 claimed, 1 missing and 2 waiting, it opens at 2; without the
        // waiting one, at 1. Among equals the lowest slot is taken, so a finished set opens at 0.
        const auto urgency = [&](int slot) {
            return std::pair(!atlas.isAward(partnerId, slot), atlas.isCollect(partnerId, slot));
        };
        onQuarty(std::ranges::max({0, 1, 2, 3}, {}, urgency));
    }

    // One partner

    void onQuarty(int slot) {
        const item* const card = partner ? GameData::getItem(u32(partner->item_id[slot])) : nullptr;
        // Without a partner or a card for this slot, the panel and shownSlot stay as they were.
        if (!card) return;
        shownSlot = slot;
        showCard(CardPlace, card->item_id, 1, 1);
        // All four are drawn again, since a claim can change the notice on any of them and the
        // mark has to leave the former card.
        for (int other = 0; other < atlasSetSlot; ++other) {
            Quality[other]->showItem(u32(partner->item_id[other]));
            Quality[other]->setGray(!atlas.isCollect(partner->ID, other));
            Quality[other]->setSelected(other == slot);
            setNoticeCoat(Quality[other], stateOf(other) == ClaimState::claimable);
        }

        LblWays->text.clear();
        for (const auto way : card->way) {
            // The first 0 ends the list of ways. The text keys count from 0, so way 3 reads
            // str_way_to_collect_card2.
            if (way == 0) break;
            LblWays->text += getLocalString(formatText("str_way_to_collect_card%d", way - 1)) + '\n';
        }
        showReward(SlotReward, BtnGetAward, slot);
        showReward(SetReward, BtnGetAllAward, atlasSetSlot);
    }

    // Needs a partner. Asks first whether the card is collected, so an award can only show as
    // claimed for one that is. showReward also passes atlasSetSlot, for the set as a whole.
    ClaimState stateOf(int slot) const {
        if (!atlas.isCollect(partner->ID, slot)) return ClaimState::notYet;
        return atlas.isAward(partner->ID, slot) ? ClaimState::claimed : ClaimState::claimable;
    }

    void showReward(RewardSlots* goods, ClaimButton* button, int slot) {
        goods->showRecipe(get_atlas_recipe(*partner, slot));
        button->setState(stateOf(slot), getLocalString("str_uncollected"));
    }

    void onSkill() {
        if (partner) showSkillOfCard(u32(partner->item_id[0]));
    }

    // Claiming

    void onGetAward() { claim(shownSlot); }
    void onGetAllAward() { claim(atlasSetSlot); }

    // Both claim buttons end here. The award is worked out from the same partner and slot that the
    // panel shows, and goes along with the request.
    void claim(int slot) {
        if (!partner) return;
        claiming.send(
            [&] {
                return OnlineManager::sharedManager()->userFollowerCollectReward(
                    u32(partner->ID), get_atlas_award(*partner, slot));
            },
            {this, &Self::onClaimed});
    }

    void onClaimed(const Payload& news) {
        const auto* const reply = news.as<cli_user_follower_collect_reward_out>();
        // The reward box appears only while the panel is on stage. The refresh below happens in
        // either case, so the panel is right when he comes back to it.
        if (reply && isOnStage()) QzTopLayer::getInstance()->ShowRewards(reply->rewards);
        refresh();
    }

    // Needs a selected partner. Keeps him and the shown card, where createList would jump to the
    // first row.
    void refresh() {
        showList();
        selectRow(rows, partner->ID);
        onQuarty(shownSlot);
    }

    // A reference, so new data from the server is seen here without being copied over.
    const UserDataEx& atlas = *UserDataEx::shareInstance();
    std::vector<const PartnerConf_t*> listed; // of the class that is shown
    std::vector<Weak<FollowerRow>> rows;      // likewise
    const PartnerConf_t* partner = nullptr;
    int shownSlot = 0;
    bool isKnown = false; // the server has told the atlas
    PendingRequest claiming{Cmd::claimAtlasReward, "USER_FOLLOWER_COLLECT_NOTE"};
};

CCB_PANEL(CCBFollowerMap)
