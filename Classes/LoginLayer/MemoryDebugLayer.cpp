/*
 * Puts up two buttons, of which the upper shows what dropping the unused pictures frees and the
 * lower enters the town.
 */
#include "LoginLayer/MemoryDebugLayer.h"

#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "LoginLayer/GameManager.h"
#include "engine/director.h"
#include "engine/pictures.h"

MemoryDebugLayer::MemoryDebugLayer() {
    const auto addButton = [this](float y, auto handler) {
        QzButton* const button = QzButton::create("public/public_btn_smallred_light.png", 0);
        if (place(this, button, {480, y})) button->onTouchEnd = {this, handler};
    };
    addButton(320, &MemoryDebugLayer::memoryDesc);
    addButton(160, &MemoryDebugLayer::replacemomory);
}

void MemoryDebugLayer::memoryDesc() {
    Pictures::logLoaded();
    Pictures::dropUnused();
    // The second list waits for the end of the frame; set against the first, it shows what has
    // gone.
    Director::afterFrame(Pictures::logLoaded);
}

void MemoryDebugLayer::replacemomory() { GameManager::sharedInstance()->enterCommunity(); }
