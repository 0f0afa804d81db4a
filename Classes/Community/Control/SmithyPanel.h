// Where an item's tip leads the player on to in the smithy, which it knows only by its menu tag. A tab by
// itself is a RoutedPanel::Page.
#pragma once

#include <array>
#include <cstdint>

struct SmithyPanel {
    virtual ~SmithyPanel() = default;

    virtual void setSelect(int roleId, int slot) = 0;
    virtual void setDiamondEquipmentType(std::array<std::int32_t, 2> slots) = 0; // that the gem fits
    virtual void openExtractLayer(std::uint32_t patternId) = 0;
};
