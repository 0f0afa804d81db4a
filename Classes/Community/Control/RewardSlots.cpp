/*
 * Lays out item icons in a centred grid that shrinks to fit the box. showRecipe() gathers the
 * items of a recipe and hands them to show(), which drops unknown ones, chooses the grid and adds
 * an ItemView for each. The size, the touch priority and the public options are read during
 * show(), so a later change to them needs another call.
 */
#include "Community/Control/RewardSlots.h"

#include "Community/Control/ItemView.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RewardTips.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "Utility/LocalLanguage.h"
#include "engine/layout.h"

#include <algorithm>
#include <numeric>

static const bool rewardSlotsIsAKind = Layouts::addKind("RewardSlots", [](LayoutProperties& from) {
    RewardSlots* const slots = RewardSlots::create({}, 0);
    from.read("align", slots->align, {"left", "centre", "right"});
    from.read("named", slots->named);
    return slots;
});

namespace {

// The starting values matter for a box without room: no arrangement beats a scale of 0, and the
// single column keeps show() from dividing by zero.
struct Grid {
    int columns = 1;
    float scale = 0;
};

// As few lines as give the largest icons.
Grid largestGrid(Size box, Size cell, int count) {
    Grid best;
    // With 8 cells of 80x80 in a box of 400x82, one line fits at 400/640 = 0.625 and two lines
    // only at 82/160 = 0.51, so one line wins. At equal scale the fewer lines stay, as only a
    // larger fit replaces the best.
    for (int lines = 1; lines <= count; ++lines) {
        const int across = (count + lines - 1) / lines;
        const float fit = std::min(
            {1.f, box.width / (float(across) * cell.width), box.height / (float(lines) * cell.height)});
        if (fit > best.scale) best = {across, fit};
    }
    return best;
}

} // namespace

static bool isGift(u32 itemId) { return itemId >= 10202 && itemId <= 10218; }

// The cast holds because show() sets this handler on ItemViews only. A gift's effect is the id of
// its recipe; without one the tap does nothing.
static void showContents(RewardSlots*, Node* view) {
    const item* const gift = GameData::getItem(static_cast<ItemView*>(view)->getItemId());
    const SwapItem_t* const recipe = gift ? GameData::getSwapItem(gift->effect) : nullptr;
    if (!recipe) return;
    CommonTips* const tip = CommonTips::create();
    tip->setContent(LocalLanguage::formatLocalString("txt_new_if_open_got", gift->item_name),
                    CommonTips::linesOf(recipe->itemsOut),
                    view);
    showTip(tip);
}

RewardSlots* RewardSlots::create(Size size, int priority) {
    auto* const slots = new RewardSlots;
    slots->setContentSize(size);
    slots->setTouchPriority(priority);
    return slots;
}

void RewardSlots::showRecipe(u32 recipeId) {
    std::vector<item_unit_t> items;
    if (const SwapItem_t* recipe = GameData::getSwapItem(recipeId)) {
        items = recipe->itemsOut;
        for (const RandItemUint_t& lot : recipe->randItemsOut) items.push_back({lot.item_id, lot.count});
    }
    // An unknown recipe arrives here as an empty list, which clears the slots.
    show(items);
}

void RewardSlots::show(const std::vector<item_unit_t>& rewards) {
    removeAllChildren();
    std::vector<item_unit_t> items = rewards;
    // This has to come before the count, so that the grid has no gaps, and it allows the names
    // below to be read without a null check.
    std::erase_if(items, [](const item_unit_t& reward) { return !GameData::getItem(reward.item_id); });
    const int count = int(items.size());
    if (count == 0) return;

    constexpr Size plainCell{ItemView::side + 8, ItemView::side + 8}, namedCell{120, ItemView::side + 32};
    constexpr float smallestName = 0.65f;

    const Size box = getContentSize();
    // Names are dropped for all the items or for none: below the smallest scale the grid is worked
    // out anew with the smaller plain cells.
    Grid grid = largestGrid(box, named ? namedCell : plainCell, count);
    const bool showsNames = named && grid.scale >= smallestName;
    if (named && !showsNames) grid = largestGrid(box, plainCell, count);

    const auto [columns, scale] = grid;
    const Size cell = (showsNames ? namedCell : plainCell) * scale;
    std::vector<float> widths(count, cell.width);
    // Widths differ only when everything stands in one line, since further lines need even
    // columns. In a box of 400, widths of 120, 120 and 240 add up to 480 and shrink to 100, 100
    // and 200; they are never stretched.
    if (showsNames && columns == count) { // long names share the room that is left
        std::ranges::transform(items, widths.begin(), [&](const item_unit_t& reward) {
            const std::string& name = GameData::getItem(reward.item_id)->item_name;
            return std::max(cell.width,
                            (Label::create(name, Fonts::bold, 18)->getContentSize().width + 8) * scale);
        });
        const float wanted = std::accumulate(widths.begin(), widths.end(), 0.f);
        for (float& width : widths) width *= std::min(1.f, box.width / wanted);
    }
    // Two lines of 80 in a box 200 high start at (200 + 160) / 2 = 180, which leaves 20 above and
    // below.
    const float top = (box.height + float((count + columns - 1) / columns) * cell.height) / 2;
    float left = 0;
    for (int index = 0; index < count; ++index) {
        const int line = index / columns, end = std::min((line + 1) * columns, count);
        // Each line is aligned by itself, so a shorter last one is centred or pushed right too.
        // The value of align serves as the number of halves of the free room to put on the left.
        if (index % columns == 0)
            left = (box.width - std::accumulate(&widths[index], widths.data() + end, 0.f)) * float(align) / 2;

        ItemView* const view = addChild(ItemView::create(getTouchPriority()), 0, index);
        // Divided by the scale because the view as a whole is scaled below.
        view->nameWidth = showsNames ? widths[index] / scale - 4 : 0;
        if (opensGifts && isGift(items[index].item_id)) view->onTap = {this, showContents};
        view->price = price;
        view->setItem(items[index].item_id, int(items[index].count));
        view->setScale(scale);
        view->position = {left + widths[index] / 2,
                          top - float(line) * cell.height - (ItemView::side / 2 + 4) * scale};
        left += widths[index];
    }
}
