// The town, its settings and the loading screens.

#include "Community/CmtLayer/CmtBtnLayer.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Global.h"
#include "LoginLayer/ImproveTipPanel.h"
#include "LoginLayer/LoadingLayer.h"
#include "LoginLayer/ProgressLayerNew.h"
#include "LoginLayer/QzSettings.h"
#include "ResourcesManager/GameData.h"
#include "UserData.h"
#include "engine/pictures.h"
#include "engine/settings.h"
#include "tools/gallery/SampleStage.h"

// So many that the bar is under way when the picture is taken.
static const SheetLoadingLayer::Sheets manySheets(100, "item/items.plist");

SAMPLE(ProgressLayerNew) {
    UserData::sharedInstance()->hero->roleId = 2;
    stage.show(ProgressLayerNew::create(manySheets, true, {}))->position = Global::_screen_middle;
}

SAMPLE(ProgressLayer) {
    stage.show(ProgressLayer::create("CCBCommunityResource/progress_bg_1.jpg", manySheets, true, {}))
        ->position = Global::_screen_middle;
}

SAMPLE(LoadingLayer) { stage.show(LoadingLayer::create()); }

SAMPLE(CmtMap) {
    UserData* const user = UserData::sharedInstance();
    user->hero->roleId = 1;
    user->hero->setExp(GameData::getLVExp(12) + 500);
    user->setCurCommunityID(1, UserData::inTown);
    Pictures::loadSheet("Community/town_1.plist");
    stage.show(CmtMap::create(*GameData::getCmdMapConf(1), false));
    stage.show(CmtBtnLayer::create());
    stage.settlingTime = 4;
}

SAMPLE(QzSettings) {
    Settings::setText("LastLogin", "Bell Lake");
    stage.show(QzSettings::create());
}

SAMPLE(ImproveTipPanel) {
    stage.show(ColorLayer::create({244, 236, 216, 255}));
    stage.show(ImproveTipPanel::create({"Strengthen your gear", "Open a meridian", "Find a follower"}))
        ->position = Global::_screen_middle - Point{340, 175};
}
