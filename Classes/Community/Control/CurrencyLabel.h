// How much the player has of a currency or an item. It keeps itself up to date while it is on stage, and
// blinks green when that grows and red when it shrinks.
//
//     <CurrencyLabel item="2" style="text" at="80,20"/>        the ids are those of ItemId, or an item's
#pragma once

#include "engine/label.h"
#include "engine/notifications.h"

#include <deque>

class CurrencyLabel : public Label {
public:
    // While there is one, no label shows a gain: what a game is still drawing stays its secret.
    class Secret {
    public:
        Secret() { ++alive; }
        ~Secret();
        Secret(const Secret&) = delete;

    private:
        friend CurrencyLabel;
        static inline int alive = 0;
    };

    CurrencyLabel();
    static CurrencyLabel* create(std::uint32_t itemId, float fontSize = 18);

    void setItem(std::uint32_t id); // without a blink
    void refresh();

protected:
    void onEnter() override;
    void onExit() override;

private:
    void endBlink();

    std::uint32_t itemId = 0;
    std::uint64_t amount = 0;
    bool isKnown = false;          // the server has told him
    std::optional<Color> ownColor; // while it blinks
    std::deque<Observer> observers;
};
