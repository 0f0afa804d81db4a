// What a panel implements if it matters how it was opened. So neither the router nor anybody who opens it has
// to know its class.
#pragma once

#include "Community/Control/PanelOpening.h"

class Node;

class RoutedPanel {
public:
    // Where somebody leads the player on to, once the panel is open.
    enum class Page {
        report,        // of the arena and the escort
        worship,       // of the arena, without its award
        rewardCentre,  // welfare activity 6
        friendChannel, // of the chat, as soon as its list of friends has come
        nearPlayers,   // of the friends' window
        upgrade,       // tab 2 of the smithy and of the flying sword
        socket,        // the smithy's tab 4
        combine,       // its tab 5
        refine,        // its tab 6
        prayer,        // activity 10 of the event board
        firstPartner,  // the second role of the bag's window
    };

    // Does nothing for null, and for a panel that has no such page.
    static void turnTo(Node* panel, Page page);

    // After loadLayer(), before the panel is placed and added. stepClosed is the tutorial step that this
    // opening has ended, or 0.
    virtual void onRouted(kUIMenuTag /*tag*/, int /*stepClosed*/) {}
    virtual void showPage(Page) {}

    // For the ways from a goal to its place. Each panel numbers its own tabs and parameters.
    virtual void onSelectTab(int /*tab*/) {}
    virtual void selectActivity(int /*activity*/) {}
    virtual void selectMissionByMissionID(int /*missionId*/) {}
    virtual void setShowParameter(int, int, int) {}

protected:
    virtual ~RoutedPanel() = default;
};
