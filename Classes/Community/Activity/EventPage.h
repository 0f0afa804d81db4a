// A page of the event board that is made from what the server says of its event.
#pragma once

#include "Network/Messages/Activity.h"

class CountdownLabel;
class Node;

class EventPage {
public:
    using Heading = bulletin_templet_data_head_t;
    using Lines = std::vector<bulletin_node_t>;

    virtual void setContent(const Heading& heading, const Lines& lines) = 0;

    static bool isEndless(const Heading& heading);
    static std::string datesOf(const Heading& heading);
    static i64 secondsUntilEndOf(u32 date); // by the server's clock; 0 once that day is over
    static void showTimeLeft(CountdownLabel* label, const Heading& heading); // until the board asks anew
    static std::string descriptionOf(const Heading& heading);                // with real line feeds
    static std::string dayText(i64 time);                                    // month and day

    // The board then asks for its tabs again.
    static void reloadBoard();

protected:
    virtual ~EventPage() = default;
};

// The banner at the top of a page: the event's dates, its countdown, what it is about, and the way to it.
void showEventHeader(Node* page, const EventPage::Heading& heading);
