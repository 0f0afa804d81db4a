#include "Utility/ShowMemoryLayer.h"

#include "Utility/CommonUtility.h"
#include "Utility/FormatText.h"
#include "engine/timers.h"

ShowMemoryLayer::ShowMemoryLayer() : readOut(addChild(Label::create("", "Arial", 16))) {
    readOut->color = Colors::red;
    readOut->anchor = {0, 0};
    readOut->position = {50, 5};
    schedule(this, &ShowMemoryLayer::showUserdMemory, everyFrame());
}

void ShowMemoryLayer::showUserdMemory() {
    readOut->text = formatText("used memory: %fM / %fM", usedMemory(), availableMemory());
}
