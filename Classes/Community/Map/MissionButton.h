// A mission's tile: its country, its boss, its name and the stars won there. A closed one is grey and locked,
// but still answers, so that its panel can say why.
#pragma once

#include "Controlls/QzButton.h"

struct MissionConf_t;

class MissionButton : public QzButton {
public:
    static constexpr auto framePicture = "SelectMissionResources/btn_mission.png";

    static MissionButton* create(const MissionConf_t* mission, bool unlocked, int stars, int priority);
    static std::string countryPicture(const MissionConf_t& mission);

    void createBossImage(); // nothing for a mission without a boss

    bool isUnlocked() const { return unlocked; }

private:
    MissionButton(const MissionConf_t& mission, bool unlocked) : mission(mission), unlocked(unlocked) {}

    void addCountry();
    void addName();
    void addStars(int stars);

    const MissionConf_t& mission;
    const bool unlocked;
};
