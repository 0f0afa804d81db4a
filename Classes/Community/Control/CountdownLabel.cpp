/*
 * Counts down to a fixed moment of the clock instead of subtracting ticks. start() stores that
 * moment and shows the time at once; then each tick works out anew what is left, and the one that
 * finds nothing stops the timer and calls back.
 */
#include "Community/Control/CountdownLabel.h"

#include "Utility/LocalLanguage.h"
#include "engine/clock.h"
#include "engine/layout.h"
#include "engine/timers.h"

static const bool countdownLabelIsAKind = Layouts::addKind("CountdownLabel", [](LayoutProperties& from) {
    CountdownLabel* const label = CountdownLabel::create();
    from.readText("format", label->format);
    return label;
});

std::string CountdownLabel::timeText(std::int64_t seconds) {
    constexpr int day = Clock::secondsADay;
    // 90061 seconds are 1 day and 3661 seconds, so the time reads 01:01:01 with one day added.
    const int days = int(seconds / day), rest = int(seconds % day);
    const std::string time = formatText("%02d:%02d:%02d", rest / 3600, rest / 60 % 60, rest % 60);
    return days > 0 ? LocalLanguage::formatLocalString("countdown_days", days, time) : time;
}

const std::string& CountdownLabel::daysAgoText(std::uint32_t days) {
    constexpr const char* keys[] = {
        "txt_new_today", "txt_new_yesterday", "txt_new_double_days_ago", "txt_new_three_days_ago"};
    // From three days on, the last text serves for all.
    return LocalLanguage::getLocalString(keys[std::min<std::size_t>(days, std::size(keys) - 1)]);
}

void CountdownLabel::start(std::int64_t seconds, Callback<> ended) {
    end = Clock::milliseconds() + seconds * 1000;
    onEnd = std::move(ended);
    show();
    // Often, since its seconds do not begin with the timer's.
    schedule(this, &CountdownLabel::tick, every(0.1).firstAfter(0));
}

void CountdownLabel::stop() { unschedule(this, &CountdownLabel::tick); }

std::int64_t CountdownLabel::secondsLeft() const {
    // Rounded up, so 1 millisecond still counts as a second and zero means that the end is
    // reached.
    return std::max<std::int64_t>((end - Clock::milliseconds() + 999) / 1000, 0);
}

void CountdownLabel::show() {
    const std::string time = timeText(secondsLeft());
    text = format.empty() ? time : formatText(format, time);
}

void CountdownLabel::tick() {
    const bool over = secondsLeft() == 0;
    show();
    if (!over) return;
    // Stopped before the callback, so that no later tick calls it again.
    stop();
    onEnd();
}
