// The time that is left, as 01:02:03, with the days in front where there are any. It goes by the clock, so it
// is right after a battle or a stay in the background too.
//
//     <CountdownLabel name="LblTime" format="@sale_ends_in" style="text"/>        the format takes one %s
//     LblTime->start(secondsLeft, {this, &Sale::onOver});
#pragma once

#include "engine/label.h"

class CountdownLabel : public Label {
public:
    static CountdownLabel* create() { return new CountdownLabel; }
    static std::string timeText(std::int64_t seconds);
    static const std::string& daysAgoText(std::uint32_t days); // "Yesterday"

    std::string format; // empty: the time alone

    // `ended` is called once, on stage, and never from within start().
    void start(std::int64_t seconds, Callback<> ended = {});
    void stop(); // its text stays
    std::int64_t secondsLeft() const;

private:
    void show();
    void tick();

    std::int64_t end = 0; // milliseconds
    Callback<> onEnd;
};
