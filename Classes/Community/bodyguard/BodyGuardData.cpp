/*
 * Keeps the caravans on the road and counts each down in whole seconds as the timer calls.
 * setHorse replaces the list without a note, while addHorse, which increaseHorse uses too,
 * announces every caravan it adds. updateTimer first announces those that have arrived and only
 * then erases them.
 */
#include "Community/bodyguard/BodyGuardData.h"

#include "TimerManager.h"
#include "engine/notifications.h"

BodyGuardData* BodyGuardData::sharedInstance() {
    static auto* const instance = forever(new BodyGuardData);
    return instance;
}

BodyGuardData::BodyGuardData() { TimerManager::getInstance()->addTimerDelegate(this); }

void BodyGuardData::setHorse(List<escort_info> caravans) {
    std::ranges::stable_sort(caravans, {}, &escort_info::seconds_left);
    horses.clear();
    for (const escort_info& caravan : caravans) horses.emplace_back(new BodyguardHorseData(caravan));
}

void BodyGuardData::increaseHorse(const List<escort_info>& caravans) {
    // The new ones count as well: with 19 on the road and 5 fresh, the first 2 are taken.
    constexpr std::size_t room = 21;
    const auto ownerOf = [](const BodyguardHorseData* horse) { return horse->info.user_id; };

    List<escort_info> fresh;
    for (const escort_info& caravan : caravans)
        if (horses.size() + fresh.size() < room && !std::ranges::count(horses, caravan.user_id, ownerOf))
            fresh.push_back(caravan);

    std::ranges::stable_sort(fresh, {}, &escort_info::seconds_left);
    for (const escort_info& caravan : fresh) addHorse(caravan);
}

void BodyGuardData::addHorse(const escort_info& caravan) {
    auto* const horse = new BodyguardHorseData(caravan);
    horses.emplace_back(horse);
    post("LAYER_ADD_HORSE_NOTE", horse);
}

void BodyGuardData::updateTimer(float seconds) {
    const u32 step = u32(seconds);
    if (step == 0) return;

    // Runs over a copy, so a listener to the note may change the list meanwhile.
    for (BodyguardHorseData* horse : std::vector(horses)) {
        // Of an absence, what had passed when the caravan was told must not count again.
        const u32 passed = step > 1 ? u32(std::clamp<i64>(Clock::now() - horse->toldAt, 0, step)) : step;
        // The seconds are unsigned, so 3 left and 5 passed must give 0 and not wrap.
        horse->info.seconds_left -= std::min(horse->info.seconds_left, passed);
        if (horse->info.seconds_left == 0) post("LAYER_REMOVE_HORSE_NOTE", int(horse->info.user_id));
    }
    std::erase_if(horses, [](const BodyguardHorseData* horse) { return horse->info.seconds_left == 0; });
}
