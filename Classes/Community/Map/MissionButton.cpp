/*
 * Builds a tile on top of its frame picture: the country, the name on its plate, the stars, and a
 * lock if the mission is closed. create() does all of this except the boss, whose bust is added by
 * a separate call to createBossImage(). The tile holds a reference to the mission, so that record
 * has to outlive it.
 */
#include "Community/Map/MissionButton.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/MonsterConf.h"
#include "ResourcesManager/ResourcesManager.h"
#include "ResourcesManager/UnitResource.h"
#include "Utility/FormatText.h"

static constexpr float nameHeight = 0.12f; // of the tile's

MissionButton* MissionButton::create(const MissionConf_t* mission, bool unlocked, int stars, int priority) {
    if (!mission) return nullptr;
    auto* const tile = new MissionButton(*mission, unlocked);
    // The frame has to come first: the country and the stars are laid out by the tile's content
    // size.
    if (!tile->initWithFile(framePicture, priority)) return nullptr;

    tile->addCountry();
    tile->addName();
    tile->addStars(stars);
    if (!unlocked) tile->addImage("public/public_lock.png", 11, 1, 0.72f, 0.6f);
    return tile;
}

std::string MissionButton::countryPicture(const MissionConf_t& mission) {
    // A whole-number division: 1203 gives map_12.jpg, as does everything from 1200 to 1299.
    return formatText("SelectMissionResources/map_%d.jpg", mission.scenesResourceID / 100);
}

void MissionButton::addCountry() {
    constexpr float rim = 8;
    Sprite* const country = setImage(countryPicture(mission), -1);
    if (!country) return;

    shrinkInto(country, {getContentSize().width - rim, getContentSize().height - rim});
    country->grey = !unlocked;
    if (!unlocked) country->color = Colors::grey;
}

void MissionButton::addName() {
    addImage("SelectMissionResources/mission_title.png", 1, 1, 0.5f, nameHeight);
    setLbl(mission.name);
    setLblColor(unlocked ? Colors::title : Colors::grey);
    setLblPosition(0.5f, nameHeight);
}

void MissionButton::addStars(int stars) {
    // Above three nothing is drawn at all, and at zero or below the loop does not run.
    if (stars > 3) return;
    const float middle = getContentSize().width * 0.72f;
    for (int star = 0; star < stars; ++star) {
        // Keeps the row centred, 30 apart: three stars stand at -30, 0 and 30 from the middle, two
        // at -15 and 15, one at 0.
        const float x = middle + 15 * float(2 * star + 1 - stars);
        place(this, Sprite::create("SelectMissionResources/star.png"), {x, 52});
    }
}

void MissionButton::createBossImage() {
    const MonsterUnitConf* const boss = GameData::getMonsterConf(mission.bossID);
    // A missing monster record or a missing look leaves the tile as it was.
    const UnitResource_t* const look = boss ? ResourcesManager::getUnitResConf(boss->resourceId) : nullptr;
    if (!look) return;

    Sprite* const bust = unlocked ? setBustImage(look->bustImage, 0) : setBustGayImage(look->bustImage, 0);
    if (!bust) return;
    bust->position = {5, 8};
    bust->setScale(0.31f);
    bust->grey = !unlocked;
}
