/*
 * Gives labels the colour of an item's quality and makes dark colours readable. showItemName()
 * sets the text and goes on to showQuality(), which sets the colour and ends in keepReadable().
 */
#include "Controlls/QualityLabel.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/QualityColors.h"
#include "engine/label.h"

void showQuality(Label* label, int quality) {
    label->color = itemQualityColor(quality);
    keepReadable(label);
}

void showItemName(Label* label, u32 itemId) {
    const item* const named = GameData::getItem(itemId);
    label->text = named ? named->item_name.c_str() : "";
    // An unknown item is coloured as quality 1.
    showQuality(label, named ? named->quarty : 1);
}

static Color paler(Color color, float share) {
    // Goes that share of the way to 255: 55 with a share of 0.75 becomes 205.
    const auto lift = [share](std::uint8_t part) { return std::uint8_t(part + (255 - part) * share); };
    return {lift(color.r), lift(color.g), lift(color.b)};
}

void keepReadable(Label* label) {
    constexpr float darkBelow = 148;
    const Color own = label->color;
    // Cleared first, so that a label used again in a bright colour loses the old gradient.
    label->gradient.reset();
    // Weighs the parts by how bright they look: full red gives 76.5 and is lit, full green gives
    // about 150 and stays plain.
    if (0.3f * own.r + 0.59f * own.g + 0.11f * own.b >= darkBelow) return;
    label->gradient = {paler(own, 0.75f), paler(own, 0.3f)};
    if (label->outline.width <= 0) label->outline.width = 1;
}
