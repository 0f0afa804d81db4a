// Names in the colour of their quality, readable on the dark windows.
#pragma once

#include <cstdint>

class Label;

void showQuality(Label* label, int quality);
void showItemName(Label* label, std::uint32_t itemId); // text and colour; empty for an unknown item

// Most of these colours are lost on a dark ground: a label in such a one is lit from above, and outlined.
void keepReadable(Label* label);
