/*
 * Draws the loading screens and does the loading they show. The base constructor starts a timer,
 * and the subclass constructor then builds the picture and sets bar, which has to be done before
 * loadNext first runs. loadNext takes one sheet per call and moves the bar; after the last sheet
 * it schedules finish, which calls back and removes the layer. Places are measured from the middle
 * of the screen, where the owner puts the layer.
 */
#include "LoginLayer/ProgressLayerNew.h"

#include "Controlls/Placement.h"
#include "Global.h"
#include "ResourcesManager/ResourcesManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/pictures.h"
#include "engine/progress.h"
#include "engine/random.h"
#include "engine/timers.h"

using LocalLanguage::getLocalString;

static constexpr auto titlePicture = "CCBLoginResource/game_icon.png";

Progress* addLoadingBar(Node* parent, Point barPlace, Point tipPlace) {
    place(parent, Sprite::create("CCBCommunityResource/progress_slot.png"), barPlace);
    Progress* const bar =
        place(parent, Progress::create(Sprite::create("CCBCommunityResource/progress_bar.png")), barPlace);
    bar->tag = 1000;
    // Anchored at the left end, the bar grows in x alone.
    bar->midpoint = {0, 0};
    bar->changeRate = {1, 0};

    // The tips are numbered from 0, so a count of 5 would give 0 to 4.
    const int tip = Random::below(std::atoi(getLocalString("str_loading_words_cnt").c_str()));
    const std::string& words = getLocalString(formatText("str_loading_words_%d", tip));
    addLabel(parent, words, 22, tipPlace)->outline.width = 2;
    return bar;
}

// As large as it takes to reach every edge of the screen, of which its parent stands in the middle.
static void addBackground(Node* parent, const std::string& picture, float y) {
    Sprite* const background = place(parent, Sprite::create(picture), {0, y});
    if (!background) return;
    const Size size = background->getContentSize();
    // The larger ratio covers both directions and keeps the picture's proportions. Shifted by y,
    // the picture falls short by that much on one side, so it needs twice that in height: a screen
    // of 640 with y at -36 takes 712.
    background->setScale(std::max(Global::_screen_width / size.width,
                                  (Global::_screen_height + 2 * std::abs(y)) / size.height));
}

// The loading itself

SheetLoadingLayer::SheetLoadingLayer(Sheets sheets, Callback<> finished, double lingering)
    : sheets(std::move(sheets)), finished(std::move(finished)), lingering(lingering) {
    setPrority(Priority::messageBox - 1);
    schedule(this, &SheetLoadingLayer::loadNext, everyFrame());
}

void SheetLoadingLayer::loadNext() {
    // An empty list skips this block, and with it a division by zero, and goes straight on to
    // finish.
    if (loaded < sheets.size()) {
        Pictures::loadSheet(sheets[loaded++]);
        // The earlier action is stopped first, or two would move the bar at once. With 4 sheets it
        // aims at 25, 50, 75 and 100, and takes 0.025 seconds for each step.
        bar->stopAllActions();
        bar->runAction(Act::progressTo(0.1 / sheets.size(), 100.0f * loaded / sheets.size()));
    }
    if (loaded == sheets.size()) {
        unschedule(this, &SheetLoadingLayer::loadNext);
        schedule(this, &SheetLoadingLayer::finish, after(lingering));
    }
}

void SheetLoadingLayer::finish() {
    // Called before the removal, which may free the layer together with this callback.
    finished();
    removeFromParent();
}

// With the runners

ProgressLayerNew* ProgressLayerNew::create(Sheets sheets, bool showIcon, Callback<> finished) {
    // Added for every caller, so the list is never empty here.
    sheets.emplace_back("item/battle_items.plist");
    return new ProgressLayerNew(std::move(sheets), showIcon, std::move(finished));
}

ProgressLayerNew::ProgressLayerNew(Sheets sheets, bool showIcon, Callback<> finished)
    : SheetLoadingLayer(std::move(sheets), std::move(finished), 0) {
    const float width = Global::_screen_width, height = Global::_screen_height;
    // Turns a share of the height, counted from the bottom, into a distance from the middle: 0.26
    // of 640 becomes -153.6.
    const auto up = [height](float share) { return (share - 0.5f) * height; };

    addChild(ColorLayer::create({0, 0, 0, 255}, {width + 2000, height + 2000}), -1)->position = {-1000,
                                                                                                 -1000};
    addBackground(this, formatText("CCBCommunityResource/progress_bg_%d.jpg", Random::below(3)), up(0.443f));
    if (showIcon) place(this, Sprite::create(titlePicture), {0.01f * width, 0.25f * height});

    constexpr int heroKinds = 3, demon = 44;
    // With any other role id the demon runs alone.
    if (const int hero = UserData::sharedInstance()->hero->roleId; hero >= 1 && hero <= heroKinds)
        addRunner(hero, {-135, up(0.299f)}, 0.8f, 0.75f);
    addRunner(demon, {135, up(0.299f)}, 0.75f, 1);

    bar = addLoadingBar(this, {0, up(0.26f)}, {0, up(0.208f)});
}

void ProgressLayerNew::addRunner(unsigned unitId, Point feet, float scale, float shadowScale) {
    const UnitResource_t* const unit = ResourcesManager::getUnitResConf(unitId);
    if (!unit) return;
    // Loaded at once and not through the list, because the runners are on show while the list is
    // still loading.
    for (const std::string& sheet : unit->sourceFiles) Pictures::loadSheet(sheet);

    if (Sprite* const shadow = place(this, Sprite::create("BattleUI/shadow.png"), feet))
        shadow->setScale(shadowScale);

    // The sprite is placed by its middle, so it is raised by half its scaled height to stand on
    // its feet: 200 high at 0.75 gives 75.
    const Point middle = feet + Point{0, scale * unit->contentSize.height / 2};
    if (Sprite* const runner = place(this, ResourcesManager::getUnitSprite(unitId), middle)) {
        runner->setScale(scale);
        runner->runAction(Act::forever(ResourcesManager::createAnimate(unitId, kAnimationRun)));
    }
}

// The plain one

ProgressLayer*
ProgressLayer::create(const std::string& background, Sheets sheets, bool showIcon, Callback<> finished) {
    return new ProgressLayer(background, std::move(sheets), showIcon, std::move(finished));
}

ProgressLayer::ProgressLayer(const std::string& background, Sheets sheets, bool showIcon, Callback<> finished)
    : SheetLoadingLayer(std::move(sheets), std::move(finished), 1) {
    const Point corner = Global::_screen_middle; // the upper right one

    addBackground(this, background, 0);
    // Centred 200 and 100 in from the corner, a box of 380 by 180 keeps 10 clear on both sides.
    if (showIcon) shrinkInto(place(this, Sprite::create(titlePicture), corner - Point{200, 100}), {380, 180});
    bar = addLoadingBar(this, {0, 100 - corner.y}, {0, 50 - corner.y});
}
