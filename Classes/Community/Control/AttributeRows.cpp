/*
 * Lays out attributes as labels and stars in a grid, and registers itself as a kind that layouts
 * can create. The registration runs when the program starts its static objects. show throws away
 * the old rows and measures the box anew, so size, columns and fontSize must be set before it is
 * called.
 */
#include "Community/Control/AttributeRows.h"

#include "Community/Control/QzTips.h"
#include "Controlls/Placement.h"
#include "Rules/EquipAttribute.h"
#include "Utility/FormatText.h"
#include "engine/layout.h"

#include <algorithm>

static const bool attributeRowsAreAKind = Layouts::addKind("AttributeRows", [](LayoutProperties& from) {
    AttributeRows* const rows = AttributeRows::create();
    from.read("columns", rows->columns);
    from.read("fontSize", rows->fontSize);
    return rows;
});

void AttributeRows::show(const std::vector<Row>& rows) {
    removeAllChildren();
    if (rows.empty()) return;
    // Rounds up: 5 rows in 2 columns need 3 lines. columns must be at least 1.
    const int lines = (int(rows.size()) + columns - 1) / columns;
    constexpr float columnGap = 14;
    // A box 420 wide with 2 columns gives cells of (420 + 14) / 2 - 14 = 203, and 203 + 14 + 203
    // fills it again.
    const Size box = getContentSize(),
               cell{(box.width + columnGap) / float(columns) - columnGap, box.height / float(lines)};
    // One marked row indents them all, so that the names stay aligned.
    const float indent = std::ranges::any_of(rows, &Row::marked) ? fontSize + 4 : 0,
                gap = columns > 1 ? 12 : 0, width = cell.width - indent - gap;

    for (int index = 0; index < std::ssize(rows); ++index) {
        const Row& row = rows[index];
        const Point start{float(index / lines) * (cell.width + columnGap),
                          box.height - (float(index % lines) + 0.5f) * cell.height};
        const auto addText = [&](const std::string& text, Color textColor, float from, float to) {
            Label* const label = addLabel(
                this, text, fontSize, start + Point{indent + from * width, 0}, textColor, Anchor::left);
            shrinkInto(label, {(to - from) * width - (to < 1 ? 8 : 0), box.height});
        };
        addText(attrcal::EquipAttribute::getTypeName(row.kind), Colors::gold, 0, 0.5f);
        addText(std::to_string(row.value), Colors::white, 0.5f, 0.75f);
        addText(row.remark, Colors::lightGreen, 0.75f, 1);
        if (Sprite* const mark =
                row.marked ? place(this, Sprite::create("public/star.png"), start, Anchor::left) : nullptr)
            shrinkInto(mark, {fontSize, fontSize});
    }
}

std::string gainText(std::int64_t gain) { return gain > 0 ? formatText("+%d", gain) : ""; }
