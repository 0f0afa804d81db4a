#include "Controlls/QualityLabel.h"

#include "ResourcesManager/GameData.h"
#include "ResourcesManager/QualityColors.h"
#include "engine/label.h"

void showQuality(Label* label, int quality) {
    label->color = itemQualityColor(std::clamp(quality, 1, 6));
    keepReadable(label);
}

void showItemName(Label* label, u32 itemId) {
    const item* const named = GameData::getItem(itemId);
    label->text = named ? named->item_name.c_str() : "";
    showQuality(label, named ? named->quarty : 1);
}

void keepReadable(Label* label) {
    constexpr int blue = 3, purple = 4;
    constexpr Label::Outline paleRim{1.5f, {240, 236, 250, 255}};
    if (label->color == itemQualityColor(blue) || label->color == itemQualityColor(purple))
        label->outline = paleRim;
    else if (label->outline == paleRim) label->outline = {paleRim.width};
}
