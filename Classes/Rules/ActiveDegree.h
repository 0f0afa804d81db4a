// The doings that count towards the day's activity, by their position in UserDataEx::activityCounters.
#pragma once

namespace ActiveDegree {
enum : int {
    mission = 4,
    strengthen = 5,
    limitedShop = 6,
    hardMission = 7,
    moneyTree = 8,
    plant = 9,
    eliteMission = 10,
    train = 12,
    arena = 13,
    wash = 14,
    astrology = 15,
    tower = 16,
    wantedTask = 17,
    boss = 19,
    escort = 20,
};
}
