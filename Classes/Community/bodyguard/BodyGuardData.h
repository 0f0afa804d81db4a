// The game's picture of the caravan road, as the server last told it and counted down since. It posts:
//
//     "LAYER_ADD_HORSE_NOTE"       with the BodyguardHorseData, unless the whole road was replaced
//     "LAYER_REMOVE_HORSE_NOTE"    with the owner's id, when a caravan has arrived
#pragma once

#include "Network/Messages/Escort.h"
#include "TimerDelegate.h"
#include "engine/clock.h"
#include "engine/notifications.h"
#include "engine/object.h"

struct BodyguardHorseData : Object {
    explicit BodyguardHorseData(const escort_info& info) : info(info) {}

    escort_info info;
    const i64 toldAt = Clock::now();
};

class BodyGuardData : public Object, public TimerDelegate {
public:
    static BodyGuardData* sharedInstance();

    const std::vector<Ref<BodyguardHorseData>>& getHorses() const { return horses; }

    // Each list is taken in the order of arrival.
    void setHorse(List<escort_info> caravans);
    void increaseHorse(const List<escort_info>& caravans); // those that are new, while there is room
    void addHorse(const escort_info& caravan);

    void updateTimer(float seconds) override;

private:
    BodyGuardData();
    void clear() { horses.clear(); }

    std::vector<Ref<BodyguardHorseData>> horses;
    Observer playerGone{"PLAYER_GONE_NOTE", this, &BodyGuardData::clear};
};
