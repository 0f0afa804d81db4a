/*
 * Rebuilds the follower rows from the user data and keeps one of them chosen. Taps, select and
 * refresh all end in onCellClick, which stores the id, marks the row and tells the owner through
 * onChosen. The id outlives the rows, so a choice made before they exist is applied by the first
 * refresh.
 */
#include "Community/Follower/CCBFollowerListPanel.h"

#include "Controlls/ItemIcons.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/FormatText.h"

static int rowId(FollowerRow* row) { return row->tag; }

void CCBFollowerListPanel::refresh() {
    const UserData& user = *UserData::sharedInstance();
    std::vector<follower_info_t>& followers = user.ex->followers;
    // Sorts the user's own list in place, so its other readers see this order too.
    std::ranges::stable_sort(followers, cardsort);
    LblCount->text = formatText("%d/%d", followers.size(), LIB_FORMULA::mostFollowers);

    const auto chosen = [this] { return std::ranges::find(rows, int(selectedId), rowId); };
    // Must be read before the rows are cleared. If the player had scrolled the chosen row out of
    // sight, it is chosen again below without scrolling back to it.
    const bool hasScrolledAway = chosen() != rows.end() && !(*chosen())->visible;
    rows.clear();
    const auto addRow = [this](const FollowerRow::Look& look, u32 id) {
        rows.emplace_back(FollowerRow::create(look, int(id), {this, &Self::onCellClick}));
    };
    if (showsHero) {
        addRow({.head = formatText("CCBCommunityResource/role_sprite_%d.png", user.hero->roleId),
                .name = user.nickname,
                .level = user.hero->getLV()},
               hero);
    }
    for (const follower_info_t& follower : followers) {
        const item* const card = GameData::getItem(follower.item_id);
        // Followers without a known partner card get no row, though the count above includes them.
        if (!card || !partnerOfCard(card->item_id)) continue;
        addRow({.head = CommonUtility::getItemIcon(card->item_id),
                .name = card->item_name,
                .quality = card->quarty,
                .level = LIB_FORMULA::get_follower_level(follower),
                .badge = getBattleFlagResName(follower.position)},
               follower.follower_id);
    }
    listViewBg->fill(rows, [](FollowerRow* row) { return row; });
    if (hasScrolledAway && chosen() != rows.end()) onCellClick(*chosen());
    else select(selectedId);
}

void CCBFollowerListPanel::select(u32 followerId) {
    if (rows.empty()) return void(selectedId = followerId); // to be chosen on stage
    auto row = std::ranges::find(rows, int(followerId), rowId);
    // An unknown id falls back to the first row, which is the hero where he is shown.
    if (row == rows.end()) row = rows.begin();

    listViewBg->scrollToRow(int(row - rows.begin()));
    onCellClick(*row);
}

void CCBFollowerListPanel::onCellClick(Node* row) {
    selectedId = u32(row->tag);
    selectRow(rows, row->tag);
    onChosen(selectedId);
}

void CCBFollowerListPanel::onDown() {
    // Chooses the last row as well as scrolling to it.
    if (!rows.empty()) select(u32(rows.back()->tag));
}
