// The town's settings and the loading screens.

#include "Global.h"
#include "LoginLayer/ImproveTipPanel.h"
#include "LoginLayer/LoadingLayer.h"
#include "LoginLayer/ProgressLayerNew.h"
#include "LoginLayer/QzSettings.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/settings.h"
#include "tools/gallery/SampleStage.h"

// So many that the bar is under way when the picture is taken.
static const SheetLoadingLayer::Sheets manySheets(100, "item/items.plist");

SAMPLE(ProgressLayerNew) {
    // The role is changed before the screen is created, so a screen that depends on it is built
    // for role 2.
    UserData::sharedInstance()->hero->roleId = 2;
    stage.show(ProgressLayerNew::create(manySheets, true, {}))->position = Global::_screen_middle;
}

SAMPLE(ProgressLayer) {
    stage.show(ProgressLayer::create("CCBCommunityResource/progress_bg_1.jpg", manySheets, true, {}))
        ->position = Global::_screen_middle;
}

SAMPLE(LoadingLayer) { stage.show(LoadingLayer::create()); }

SAMPLE(QzSettings) {
    // Stored first, so the panel can read the name while it is created.
    Settings::setText("LastLogin", said("Azure Summit"));
    stage.show(QzSettings::create());
}

SAMPLE(ImproveTipPanel) {
    // A plain backdrop of opaque colour, shown before the panel so that the panel comes on top of
    // it.
    stage.show(ColorLayer::create({244, 236, 216, 255}));
    std::vector<std::string> texts;
    // The panel takes finished texts, so the keys are translated here.
    for (const char* key : {"str_defeat_skills", "str_defeat_followers", "str_defeat_package"})
        texts.push_back(LocalLanguage::getLocalString(key));
    // Shifted by 340 and 175 from the middle, unlike the loading screens, whose position is the
    // middle itself.
    stage.show(ImproveTipPanel::create(texts))->position = Global::_screen_middle - Point{340, 175};
}
