/*
 * Fills a popup with follower cards, keeps track of the chosen one and hands him to a callback on
 * confirmation. Loading offers an empty list; a subclass then gathers followers and calls offer
 * again, which replaces candidates, cells and choice together. A tap runs from the cell to
 * onSelect, which stores the id and redraws the marks. The follower id ties this together: it is
 * the cell's tag, the stored choice and the key by which confirmation searches the candidates. The
 * subclasses differ in whom they offer and how they answer a touch or a missing choice.
 */
#include "Community/Follower/CardPickers.h"

#include "Community/Follower/FollowerViews.h"
#include "Controlls/CRUtils.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

using namespace LIB_FORMULA;
using LocalLanguage::getLocalString;

CCB_PANEL(CCBFollowerHelperSelectorLayer)
CCB_PANEL(CCBFollowerSelectCardLayer)

// One follower: his card, his position, and what he lends as a helper. Its tag is his id.
class CCBFollowerCard : public LayoutPanel<CCBFollowerCard, Node> {
public:
    static constexpr auto layoutFile = "CCBFollower/CCBFollowerCard.ccbi";

    Callback<Node*> onTap;

    void setFollower(const follower_info_t& follower) {
        const item* const card = GameData::getItem(follower.item_id);
        if (!card) return;
        const u32 level = get_follower_level(follower);
        tag = int(follower.follower_id);
        LblName->text = card->item_name;
        showCard(CardPlace, card->item_id, level, follower.skill_level);
        // An idle follower fails the first test, so no picture is requested for him. For the
        // others the flag appears only if setPicture reports success.
        Flag->visible =
            follower.position != followerIdle && Flag->setPicture(getBattleFlagResName(follower.position));

        AttrArray lent{};
        get_follower_assist_attrs(card->item_id, level, lent);
        std::vector<AttributeRows::Row> rows;
        // Kinds that the card does not lend are left out here, whereas followerRows keeps its rows
        // even at zero.
        for (const u32 kind : allAttributes)
            if (lent[kind] > 0) rows.push_back({kind, lent[kind]});
        Assists->show(rows);
    }

    void setSelected(bool selected) {
        Highlight->visible = Tick->visible = selected;
        // The old pulse is stopped first, so choosing the same card twice does not run two at
        // once, and a card that loses the choice stops pulsing.
        Highlight->stopAllActions();
        if (selected) Highlight->runAction(CRUtils::createPulse());
    }

private:
    CCB_NODES(Label, LblName)
    CCB_NODES(Node, CardPlace, Highlight, Tick)
    CCB_NODES(Sprite, Flag)
    CCB_NODES(AttributeRows, Assists)
    CCB_SELECTORS(onCard)

    void onCard() { onTap(this); }
};

// The picker

void FollowerCardPicker::loadLayer() {
    touch(FollowerPriority::popup, FollowerPriority::popupButtons);
    // Until a subclass offers its own followers, the popup is in its empty state: no confirm
    // button, but the one that leads to the draws.
    offer("str_select_partner", {});
}

void FollowerCardPicker::offer(const char* titleKey,
                               std::vector<follower_info_t> followers,
                               u32 chosenFollower) {
    candidates = std::move(followers);
    chosenId = chosenFollower;
    LblTitle->text = getLocalString(titleKey);
    confirmBtn->visible = !candidates.empty();
    btnGotoDailCard->visible = candidates.empty();

    // The weak references to the previous cells go before the list is refilled, as the lambda
    // appends one for each new cell.
    cells.clear();
    Cards->fill(candidates, [this](const follower_info_t& follower) {
        CCBFollowerCard* const cell = CCBFollowerCard::create();
        if (!cell) return cell;
        cell->setFollower(follower);
        cell->onTap = {this, &FollowerCardPicker::onSelect};
        cells.emplace_back(cell);
        return cell;
    });
    // This has to follow the fill, because the marks are set on the cells that it has just
    // created.
    showChoice();
}

void FollowerCardPicker::onSelect(Node* card) {
    chosenId = u32(card->tag);
    showChoice();
    // The hook runs after the choice is stored and marked, so an override can comment on the touch
    // but the card stays chosen.
    onTouched(UserDataEx::shareInstance()->getFollowerInfo(chosenId));
}

void FollowerCardPicker::showChoice() {
    // Each cell is set, not just the tapped one, which also clears the previous mark. A weak
    // reference is empty once its cell is gone, hence the test.
    for (CCBFollowerCard* const cell : cells)
        if (cell) cell->setSelected(u32(cell->tag) == chosenId);
}

void FollowerCardPicker::onConfirm() {
    // An id of 0 or one that is not among the candidates counts as no choice: the subclass gives
    // its message and the popup stays open.
    const auto chosen = std::ranges::find(candidates, chosenId, &follower_info_t::follower_id);
    if (chosen == candidates.end()) return onNobodyChosen();
    removeFromParent();
    onChosen(*chosen);
}

void FollowerCardPicker::onNobodyChosen() {
    QzTopLayer::getInstance()->showOKMsgBox(getLocalString("str_select_partner"));
}

void FollowerCardPicker::onGotoDailCard() {
    removeFromParent();
    openFollowerDraws();
}

// Helpers

void CCBFollowerHelperSelectorLayer::setBattlePos(u8 position) {
    // This is a copy, so removing the fighter below does not touch the user's own list.
    std::vector<follower_info_t> followers = UserDataEx::shareInstance()->followers;
    std::erase_if(followers,
                  [](const follower_info_t& follower) { return follower.position == followerFights; });
    const auto holder = std::ranges::find(followers, position, &follower_info_t::position);
    // The id is taken out now because the list that the iterator points into is moved away on the
    // next line. Zero means that nobody holds the slot, and no card starts out marked.
    const u32 holderId = holder == followers.end() ? 0 : holder->follower_id;
    offer("follower_pick_helper", std::move(followers), holderId);
}

void CCBFollowerHelperSelectorLayer::onNobodyChosen() { showLocalTip("str_select_help_partner"); }

// Promotions

// Keeps the cards of one partner together, the higher rank and quality first.
static void insertSort(std::vector<follower_info_t>& list, const follower_info_t& follower) {
    const FollowerFullInfo added = fullInfoOf(follower);
    auto at = list.begin();
    for (; at != list.end(); ++at) {
        const FollowerFullInfo entry = fullInfoOf(*at);
        const bool isKin = entry.partnerId == added.partnerId,
                   isPeer = isKin && entry.itemLevel == added.itemLevel;
        // The end is checked before at[1] is read, since the last entry has no successor.
        const bool endsItsKin = at + 1 != list.end() && fullInfoOf(at[1]).partnerId != added.partnerId;
        // Rank outweighs quality: a kin of level 2 is lesser than one of level 3 whatever their
        // qualities, and quality decides only at equal level.
        const bool isLesser =
            (isKin && entry.itemLevel < added.itemLevel) || (isPeer && entry.quality < added.quality);

        if (entry.position >= added.position && isLesser) break;
        if (entry.position < added.position || (isPeer && entry.position == added.position && endsItsKin)) {
            ++at;
            break;
        }
    }
    list.insert(at, follower);
}

static std::vector<follower_info_t> twinsOf(const follower_info_t& main) {
    // A card of top quality has nothing to be promoted to, so it has no twins to offer.
    if (is_follower_top_quality(main.item_id)) return {};
    std::vector<follower_info_t> twins = UserDataEx::shareInstance()->getAllUnEquippedCards(main.item_id);
    // The main card shares its own item id and may be in the list, so it is taken out by follower
    // id.
    std::erase_if(twins, [&](const follower_info_t& twin) { return twin.follower_id == main.follower_id; });
    return twins;
}

void CCBFollowerSelectCardLayer::setSelectCardType(const follower_info_t* main) {
    if (main) return offer("str_select_partner_2", twinsOf(*main));

    const std::vector<follower_info_t>& all = UserDataEx::shareInstance()->followers;
    std::vector<follower_info_t> promotable;
    for (const follower_info_t& follower : all) {
        // The count includes the follower himself, so two means that one other copy exists and a
        // single copy is left out.
        if (!is_follower_top_quality(follower.item_id) &&
            std::ranges::count(all, follower.item_id, &follower_info_t::item_id) > 1)
            insertSort(promotable, follower);
    }
    offer("str_select_main_partner", std::move(promotable));
}

std::optional<follower_info_t> CCBFollowerSelectCardLayer::findFitfollow(const follower_info_t& main) {
    const std::vector<follower_info_t> twins = twinsOf(main);
    // std::ranges::min must not be given an empty range. With experience 300, 120 and 120 it
    // returns the first of the two 120s.
    if (twins.empty()) return {};
    return std::ranges::min(twins, {}, &follower_info_t::exp);
}

void CCBFollowerSelectCardLayer::onTouched(const follower_info_t& follower) {
    if (follower.position != followerIdle)
        QzTopLayer::getInstance()->showOKMsgBox(
            getLocalString("follower_pick_deployed"), Align::centre, getLocalString("word_tip"));
}
