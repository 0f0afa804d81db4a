// Names in the colour of their quality, readable on the dark windows.
#pragma once

#include <cstdint>

class Label;

void showQuality(Label* label, int quality);
void showItemName(Label* label, std::uint32_t itemId); // text and colour; empty for an unknown item

// Blue and purple are lost on a dark ground: a label in one of these gets a pale rim, any other has it dark.
void keepReadable(Label* label);
