// The hub's sixth tab: a follower of renown is made of up to eight parts, which are idle followers and wild
// fragments. Gold buys most of those that are missing.
#include "Community/Control/ListBox.h"
#include "Community/Control/PanelEffects.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Follower/CardPickers.h"
#include "Community/Follower/FollowerViews.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "HelpUtility.h"
#include "Network/AskCounts.h"
#include "Network/Messages/Follower.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerSynthesisConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// Such a card is offered to everybody; a finer one to who has its first part.
constexpr int firstRenownedQuality = 3;

// A row of the table, and the followers who are to go into it.
class SynthesisPlan {
public:
    using Given = std::array<follower_info_t, 8>; // by slot; without an id: nobody

    // Takes those who are wanted and still there, and else proposes the least experienced for each part.
    SynthesisPlan(const PartnerSynthesisConf_t& row, const Given& wanted) : row(&row) {
        // First the player's own choices, matched by id against those who are still candidates;
        // whoever has gone or is no longer idle drops out. This pass has to finish before the
        // next, or a proposal for an early slot could take a follower whom he put into a later
        // one.
        for (std::size_t slot = 0; slot < given.size(); ++slot)
            for (const follower_info_t& one : candidatesFor(slot))
                if (one.follower_id == wanted[slot].follower_id) given[slot] = one;
        // The candidates are worked out anew for each slot, so nobody is proposed twice. If two
        // slots want the same card and there are followers with 100 and 300 experience, the first
        // slot gets 100 and the second 300.
        for (std::size_t slot = 0; slot < given.size(); ++slot) {
            const std::vector<follower_info_t> fitting = candidatesFor(slot);
            if (given[slot].follower_id == 0 && !fitting.empty())
                given[slot] = std::ranges::min(fitting, {}, &follower_info_t::exp);
        }
    }

    u32 target() const { return u32(row->ID); }
    int quality() const { return GameData::getItem(target())->quarty; }
    item_unit_t part(std::size_t slot) const { return row->parts[slot]; }

    // Idle, of that card, and not meant for another slot.
    std::vector<follower_info_t> candidatesFor(std::size_t slot) const {
        // A count of 0 marks a slot that this target does not use.
        if (part(slot).count == 0) return {};
        std::vector<follower_info_t> fitting =
            UserDataEx::shareInstance()->getAllUnEquippedCards(part(slot).item_id);
        // Drops those who sit in another slot but keeps the one in this slot, so that the picker
        // can offer the present choice too.
        std::erase_if(fitting, [&](const follower_info_t& one) {
            return one != given[slot] && std::ranges::count(given, one) > 0;
        });
        return fitting;
    }

    std::vector<follower_info_t> followers() const {
        std::vector<follower_info_t> all;
        // The follower id itself is the condition: 0, an empty slot, counts as false and is left
        // out.
        std::ranges::copy_if(given, std::back_inserter(all), std::identity(), &follower_info_t::follower_id);
        return all;
    }

    // Worked out at each call from the given followers, the wild fragments in hand and the hero's
    // level, so a plan never holds an outdated price.
    SynthesisBill bill() const {
        return get_synthesis_bill(*row,
                                  followers(),
                                  u32(HelpUtility::getItemCountByID(wildFragment)),
                                  UserData::sharedInstance()->hero->getLV());
    }

    bool isConfSynthesisWithoutGold() const {
        const SynthesisBill due = bill();
        return due.possible && due.gold == 0;
    }

    Given given{};

private:
    // A pointer and not a reference, so that plans can be assigned, which sorting them needs. The
    // table row has to outlive the plan.
    const PartnerSynthesisConf_t* row;
};

} // namespace

// refreshLeftList rebuilds plans from the user data and from the choices kept in chosen, and shown
// is an index into the result. Since each rebuild can change the order, the target is remembered
// by card id in wantedId. A synthesis holds the list still through making, until the new card is
// shown or the request is refused.
class CCBFollowerSynthesis : public LayoutPanel<CCBFollowerSynthesis, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerSynthesis.ccbi";

private:
    CCB_NODES(ListBox, Targets)
    CCB_NODES(Node, Workshop, Avatar, AvatarMiddle)
    CCB_NODES(Label, LblName, LblLv, LblMaxLv, LblGold)
    CCB_NODES(DigitLabel, FightPoints)
    CCB_NUMBERED(MaterialButton, Part, 0, 7)
    CCB_NODES(ControlButton, BtnSynthesis)
    CCB_SELECTORS(onAvatarClicked, onSynthesis)
    CCB_OBSERVE("REFRESH_ALLITEM_COUNT_NOTE", refreshLeftList)
    CCB_OBSERVE("USER_GET_FOLLOWER_LIST_NOTE", refreshLeftList)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)
    CCB_RENEW(askForParts())

    void loadLayer() override { refreshLeftList(); }

    void askForParts() {
        findMade();
        askOutsideCounts({wildFragment});
        OnlineManager::sharedManager()->userGetFollowerList();
    }

    // The targets: first those that need no gold, and of these the finest.

    void refreshLeftList() {
        if (making) return; // its end does it
        // Taken before the plans are cleared, because shown means nothing without them. It tells
        // below whether the list has to scroll.
        const u32 shownBefore = plans.empty() ? 0 : plans[shown].target();
        plans.clear();
        for (const auto& [cardId, row] : GameData::pPartnerSynthesisConf->getSynthesisMap()) {
            if (!partnerOfCard(cardId)) continue;
            // For a target that he has not touched, the map creates an empty entry, and the plan
            // then proposes somebody for each slot where it can.
            const SynthesisPlan plan(row, chosen[cardId]);
            if (plan.quality() == firstRenownedQuality || plan.given.front().follower_id != 0)
                plans.push_back(plan);
        }
        // Descending, with the bill ahead of quality: a target of quality 3 that needs no gold
        // stands before one of quality 5 that does. The card id comes last and settles ties.
        std::ranges::sort(plans, std::greater(), [](const SynthesisPlan& plan) {
            return std::tuple(plan.isConfSynthesisWithoutGold(), plan.quality(), plan.target());
        });

        rows.clear();
        const auto rowOf = [this](const SynthesisPlan& plan) -> Node* {
            const FollowerRow::Look look = {.head = CommonUtility::getItemIcon(plan.target()),
                                            .name = GameData::getItem(plan.target())->item_name,
                                            .quality = plan.quality(),
                                            .grey = !plan.isConfSynthesisWithoutGold()};
            return rows.emplace_back(
                FollowerRow::create(look, int(plan.target()), {this, &Self::onTargetClicked}));
        };
        Targets->fill(plans, rowOf);
        selectTargetCard(wantedId);
        // Scrolls only when another target is shown than before, so an ordinary refresh leaves the
        // list where the player has moved it.
        if (!plans.empty() && plans[shown].target() != shownBefore) Targets->scrollToRow(int(shown));
    }

    void onTargetClicked(Node* row) {
        // The choice is stored in wantedId as well, so that the next rebuild finds the same target
        // again.
        if (!making) selectTargetCard(wantedId = u32(row->tag));
    }

    void selectTargetCard(u32 cardId) {
        const auto found = std::ranges::find(plans, cardId, &SynthesisPlan::target);
        // A target that is not in the list, or the id 0, falls back to the first plan.
        shown = found == plans.end() ? 0 : std::size_t(found - plans.begin());
        Workshop->visible = !plans.empty();
        if (plans.empty()) return;
        selectRow(rows, int(plans[shown].target()));
        updateTargetInfo();
    }

    void updateTargetInfo() {
        const SynthesisPlan& plan = plans[shown];
        const SynthesisBill bill = plan.bill();
        // The bill also holds the follower who would come out. His level and skill level depend on
        // who is given, so they change when a part is exchanged.
        const u32 level = get_follower_level(bill.result);
        showStandby(Avatar, plan.target());
        LblName->text = GameData::getItem(plan.target())->item_name;
        LblLv->text = formatText("Lv.%d", level);
        LblMaxLv->text = formatLocalString("str_max_level", GameData::getFollowerMaxLv(plan.quality()));
        LblGold->text = bill.gold > 0 ? formatLocalString("follower_synthesis_gold", bill.gold) : "";
        FightPoints->text =
            std::to_string(getBattleFollowerFightPoint(plan.target(), level, bill.result.skill_level));
        for (std::size_t slot = 0; slot < plan.given.size(); ++slot) showPart(plan, slot);
    }

    void showPart(const SynthesisPlan& plan, std::size_t slot) {
        MaterialButton* const button = Part[int(slot)];
        const item_unit_t part = plan.part(slot);
        // The same buttons serve each target in turn, so the handler of the former one has to go
        // first.
        button->onTap = {}; // so that it shows its tip
        // Three cases: a follower is in the slot and can be exchanged by a tap; the part is wanted
        // but nobody is there, so the need is shown; or the target does not use the slot, which
        // gets a lock.
        if (plan.given[slot].follower_id != 0) {
            button->onTap = {this, [slot](Self* self) { self->onPartClicked(slot); }};
            button->showFollower(plan.given[slot]);
        } else if (part.count > 0) {
            button->setNeed(part);
        } else {
            button->clear();
            place(button,
                  Sprite::create("CCBPartnerResource/partner_lock.png"),
                  button->getContentSize().centre());
        }
    }

    void onPartClicked(std::size_t slot) {
        CCBSelectPartCard* const picker = making ? nullptr : CCBSelectPartCard::create();
        if (!picker) return;
        picker->setSlotAndPartInfo(plans[shown].candidatesFor(slot), plans[shown].given[slot].follower_id);
        picker->onChosen = {this, [slot](Self* self, const follower_info_t& follower) {
                                self->onSelectCardOK(slot, follower);
                            }};
        showOverWindow(this, picker);
    }

    void onSelectCardOK(std::size_t slot, const follower_info_t& follower) {
        // The list may have been rebuilt while the picker was open, so that shown now means
        // another target. A follower whose card does not fit the slot is then ignored.
        if (plans.empty() || plans[shown].part(slot).item_id != follower.item_id) return;
        plans[shown].given[slot] = follower;
        wantedId = plans[shown].target();
        // Keeps all slots and not just the changed one, so the proposals that he saw beside his
        // choice survive the next rebuild too.
        chosen[wantedId] = plans[shown].given;
        updateTargetInfo();
    }

    void onAvatarClicked() {
        const SynthesisPlan& plan = plans[shown];
        if (plan.quality() <= firstRenownedQuality)
            QzTopLayer::getInstance()->showFollowerInfo(int(plan.target()), -1);
        else QzTopLayer::getInstance()->showFollowerInfo(int(plan.part(0).item_id), int(plan.target()));
    }

    // The synthesis

    void onSynthesis() {
        // A copy, because the answer to the box may come after plans has been rebuilt. The
        // followers and the gold that he agreed to are then the ones sent.
        const SynthesisPlan plan = plans[shown];
        const SynthesisBill bill = plan.bill();
        // A missing part that gold cannot buy stops it here, before any question about the price.
        if (!bill.possible) return showLocalTip("follower_part_not_sold");
        if (bill.gold == 0) return doSynthesisImpl(plan, 0);
        QzTopLayer::getInstance()->showOKCancelMsgBox(
            formatLocalString("str_partner_synthesis_need_gold", bill.gold),
            Align::centre,
            {},
            getLocalString("str_partner_synthesis_ok"),
            {},
            {this, [plan, gold = bill.gold](Self* self) { self->doSynthesisImpl(plan, gold); }});
    }

    void doSynthesisImpl(const SynthesisPlan& plan, u32 gold) {
        if (!checkPrice({ItemId::gold, gold}, "str_partner_synthesis_lack_gold")) return;
        List<u32> followerIds;
        for (const follower_info_t& follower : plan.followers()) followerIds.push_back(follower.follower_id);
        // Target and copies already held are noted before the request goes out, since afterwards
        // the new card could not be told from the old ones.
        asked = plan.target();
        hadBefore = UserDataEx::shareInstance()->followers;
        std::erase_if(hadBefore, [this](const follower_info_t& one) { return one.item_id != asked; });
        // What send returns decides: if nothing was sent, making is false again at once and the
        // button stays usable.
        setMaking(exchanging.send(
            [&] {
                return OnlineManager::sharedManager()->userFollowerExchange(plan.target(), gold, followerIds);
            },
            {this, [plan](Self* self, const Payload& news) {
                 self->onFollowerExchangeSucc(plan, news.as<cli_user_follower_exchange_out>()->follower);
             }}));
    }

    void setMaking(bool isMaking) {
        making = isMaking;
        BtnSynthesis->enabled = !making;
        // Catches up on the refreshes that were skipped while making was set.
        if (!making) refreshLeftList();
    }

    void onRefused(const Refusal* refusal) {
        // The note can concern other commands as well; only a refused exchange ends the synthesis.
        if (!refusal || refusal->command != Cmd::exchangeFollowers) return;
        // Has to come before askForParts, because findMade does nothing while making is set.
        setMaking(false);
        if (refusal->denies(Cmd::exchangeFollowers)) askForParts();
    }

    // Perhaps only the reply was lost.
    void findMade() {
        if (making) return;
        // Taking asked out and leaving 0 means that one request is looked for only once.
        const u32 cardId = std::exchange(asked, 0);
        // The new card is the one of that kind whose id was not there before: if he had 7 and 9
        // and now has 7, 9 and 12, it is 12.
        for (const follower_info_t& one : UserDataEx::shareInstance()->followers)
            if (one.item_id == cardId &&
                !std::ranges::count(hadBefore, one.follower_id, &follower_info_t::follower_id))
                return doFollowerExchange(one);
    }

    void onFollowerExchangeSucc(const SynthesisPlan& plan, const follower_info_t& made) {
        std::vector<Node*> used;
        // Lights start from each slot that the target uses, whether a follower, a fragment or gold
        // has filled it.
        for (std::size_t slot = 0; slot < plan.given.size(); ++slot)
            if (plan.part(slot).count > 0) used.push_back(Part[int(slot)]);
        PanelEffects::playLights(used, AvatarMiddle, {});
        // The new follower is copied into the action, which needs him 3.5 seconds later. Until
        // then making stays set and the list does not move.
        runAction(Act::sequence(
            {Act::delay(3.5), Act::call(this, [made](Self* self) { self->doFollowerExchange(made); })}));
    }

    // Shows the new card, and goes on to what can be made of it.
    void doFollowerExchange(const follower_info_t& made) {
        // The card is accounted for, so findMade must not show it a second time.
        asked = 0;
        QzTopLayer::getInstance()->popCardLayer(made.item_id, {}, get_follower_level(made), made.skill_level);
        wantedId = 0;
        // Looks for a target whose first part is the new card; if there are several, the last in
        // the map wins. With none, wantedId stays 0 and the first plan is shown.
        for (const auto& [cardId, row] : GameData::pPartnerSynthesisConf->getSynthesisMap())
            if (row.parts.front().item_id == made.item_id) wantedId = cardId;
        // Rebuilds the list around wantedId, which therefore has to be set by now.
        setMaking(false);
        Targets->scrollToRow(int(shown));
    }

    std::vector<SynthesisPlan> plans;
    std::vector<Weak<FollowerRow>> rows; // likewise
    // An index into plans, with a meaning only while that is not empty.
    std::size_t shown = 0;
    u32 wantedId = 0;                           // the target that the player has chosen; 0: the first
    std::map<u32, SynthesisPlan::Given> chosen; // by target, whom he has put into its slots
    u32 asked = 0;                              // that card, until it is known whether he has got it
    std::vector<follower_info_t> hadBefore;     // of that card, when he asked
    bool making = false;                        // from the request until the new card is shown
    PendingRequest exchanging{Cmd::exchangeFollowers, "FOLLOWER_EXCHANGE_SUCC"};
};

CCB_PANEL(CCBFollowerSynthesis)
