// The town's buttons: a row along the top, a group that folds out of a toggle in the lower right corner, and
// above that the previews of what opens soon. A button's tag is that of the menu which it opens, and it shows
// once that menu is open to the player.
//
// It posts "TOWN_BAR_FOLD_NOTE" with true when it folds, and with false when it unfolds.
#pragma once

#include "Community/Control/PanelOpening.h"
#include "TimerDelegate.h"
#include "engine/node.h"
#include "engine/notifications.h"

#include <deque>

class QzToggleButton;

// The word below a button of the bar or an icon of its pop-up.
Label* addMenuCaption(Node* button, kUIMenuTag menu);

class CmtBtnLayer : public Node, public TimerDelegate {
public:
    static constexpr int buttonPriority = -16;

    // The gift for a first or second payment stands at `giftPlace`, among the head block's buttons.
    static CmtBtnLayer* create(Point giftPlace) { return new CmtBtnLayer(giftPlace); }

    void refreshMenu(); // which buttons show, where, and with what dot; it follows the news by itself
    Node* getBtnByTag(kUIMenuTag tag) const; // null for one that the player has not got now

    bool isFolded() const { return folded; }
    void openToggleMenu(bool fold, bool animate);
    void foldAway();                    // unless the tutorial's hand points at a button that would go
    void bringIntoView(kUIMenuTag tag); // folds or unfolds, as that button needs it
    void withhold(kUIMenuTag tag);      // keeps its place empty, until it is called with none

    void updateIconEffect(kUIMenuTag tag, bool hide); // its red dot, until the next refresh
    bool hasIconEffect(kUIMenuTag tag) const;

private:
    enum class Group {
        lowerFold,
        upperFold,
        topRow,
        secondRow,
        besideToggle, // these leave the screen for the group that unfolds
        aboveToggle,
        column, // stacked above that
        gift,
    };

    struct Entry {
        kUIMenuTag tag;
        const char* name;
        const char* picture; // null: the icon of its function
        Group group;
    };
    static const Entry entries[];
    static bool unfolds(Group group) { return group == Group::lowerFold || group == Group::upperFold; }

    explicit CmtBtnLayer(Point giftPlace);

    void createMenuItem(const Entry& entry);
    void reSortMenu(bool animate);
    Point placeOf(Group group, int index) const;
    const Entry* entryPointedAt() const;
    void showDailyCommonTip();
    void updateTimer(float) override;
    void showCountdown(kUIMenuTag tag, int seconds);

    void onToggle();
    void onButtonClick(Node* button);

    const Point giftPlace;
    QzToggleButton* toggle = nullptr;
    Node* toggleBadge = nullptr; // the dot of the friends' button, which may be folded away
    bool folded = true;
    kUIMenuTag withheld{};
    std::deque<Observer> observers;
};
