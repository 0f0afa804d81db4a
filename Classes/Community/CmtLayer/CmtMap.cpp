#include "Community/CmtLayer/CmtMap.h"

#include "Community/CmtLayer/CmtHero.h"
#include "Controlls/Placement.h"
#include "Global.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "UserData.h"
#include "engine/actions.h"
#include "engine/particles.h"
#include "engine/sprite.h"
#include "engine/timers.h"

static constexpr Point entrance{300, 200};
static constexpr float margin = 100, nearestY = 40, farthestY = 280; // of where one can stand

// Side by side; the row becomes as large as they are together.
static void layOut(Node* row, const std::vector<std::string>& pictures) {
    constexpr float overlap = 2; // or a seam shows while they move
    for (const std::string& picture : pictures) {
        const float x = row->getContentSize().width;
        const Sprite* const strip = place(row, Sprite::create(picture), {x, 0}, {0, 0});
        if (!strip) break;
        row->setContentSize({x + strip->getContentSize().width - overlap, strip->getContentSize().height});
    }
}

// It sets in at every height at once, so that nobody has to wait for it.
static ParticleRecipe snowOver(Size street) {
    ParticleRecipe snow = ParticleRecipe::snow();
    snow.total = 400;
    snow.rate = 60;
    snow.life = {5, 1.5f};
    snow.start = {{0, -0.4f * street.height}, {0, 0.5f * street.height}};
    snow.speed = {45, 15};
    snow.angle = {-105, 12};
    snow.startSize = {10, 5};
    return snow;
}

CmtMap* CmtMap::create(const CommunitymapConf_t& town, bool isFromMission) {
    return new CmtMap(town, isFromMission);
}

CmtMap::CmtMap(const CommunitymapConf_t& town, bool isFromMission) {
    layOut(ground, town.landPictures);
    layOut(front, town.nearPictures);
    if (const float height = ground->getContentSize().height; height > 0) {
        ground->setScale(Global::_screen_height / height);
        front->setScale(ground->scaleX);
    }
    addWeather(town.effect);
    createHero(isFromMission);
    if (!hero) return;

    followHero();
    schedule(this, &CmtMap::followHero, every(0)); // after the hero's own step
    schedule(this, [](CmtMap* map, float seconds) { map->hero->updateHero(seconds); }, everyFrame());
    setTouchEnabled(true);
}

void CmtMap::createHero(bool isFromMission) {
    const UserData* const user = UserData::sharedInstance();
    const Point saved = user->ex->savedPos;
    const Point start = isFromMission && saved != Point{} ? saved : entrance;
    hero = ground->addChild(CmtHero::create(user->hero->roleId, user->nickname, start, true), 1);
}

void CmtMap::addWeather(const std::string& effect) {
    if (effect.empty()) return;
    const Size street = ground->getContentSize();
    ParticleSystem* const weather = effect == "snow" ? ParticleSystem::create(snowOver(street))
                                                     : ParticleSystem::create("effect/" + effect);
    if (!weather) return;

    weather->recipe.positions = ParticleRecipe::Positions::grouped;
    weather->recipe.start.variance.x = street.width / 2;
    weather->position = {street.width / 2, street.height};
    ground->addChild(weather, 2);
}

Point CmtMap::placeToStand(Point wanted) const {
    const float rightEnd = std::max(margin, ground->getContentSize().width - margin);
    return {std::clamp(wanted.x, margin, rightEnd), std::clamp(wanted.y, nearestY, farthestY)};
}

bool CmtMap::touchBegan(const Touch& touch) {
    const Point goal = placeToStand(ground->fromWorld(touch.location));
    hero->runing(goal);

    if (Sprite* const ripple = place(ground, Sprite::create("Community/footfall.png"), goal)) {
        ripple->setScale(0.4f);
        ripple->runAction(Act::sequence(
            {Act::together({Act::easeSineOut(Act::scaleTo(0.5, 1)), Act::fadeOut(0.5)}), Act::removeSelf()}));
    }
    return true;
}

void CmtMap::touchMoved(const Touch& touch) { hero->runing(placeToStand(ground->fromWorld(touch.location))); }

void CmtMap::followHero() {
    const auto hidden = [](const Node* row) {
        return std::max(row->getBoundingBox().width - Global::_screen_width, 0.0f);
    };
    if (hidden(ground) == 0) return;

    const float centred = hero->position.x * ground->scaleX - Global::_screen_middle.x;
    const float share = std::clamp(centred / hidden(ground), 0.0f, 1.0f);
    ground->position.x = -share * hidden(ground);
    front->position.x = -share * hidden(front);
}
