/*
 * Builds a popup that announces a function, from one row of the tutorial table. The static
 * create() looks the row up by step and refuses an unknown one, so the constructor can rely on
 * having it. The constructor then takes the words of the plate and the picture from two helpers,
 * which go by the number of the step as well as by its function.
 */
#include "Tutorial/LaunchTutorial.h"

#include "Controlls/Placement.h"
#include "ResourcesManager/Functions.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "Tutorial/MenuFunctions.h"
#include "UserData.h"
#include "Utility/FormatText.h"
#include "Utility/LocalLanguage.h"

// These three steps show the skill that the player learned last instead of a function's icon. The
// skill's id is cut by its last three digits: 12003 gives skillicon_12.png.
static std::string imageOf(const TutorialConfig_t& step) {
    const bool teachesSkill = step.step == 7 || step.step == 12 || step.step == 28;
    if (!teachesSkill) return getFuncImg(step.func_id);
    return formatText("skillicon/skillicon_%d.png", UserData::sharedInstance()->getLastSkill() / 1000);
}

unsigned previewedFunction(int step) {
    constexpr std::pair<int, unsigned> previews[] = {{68, Function::flySword},
                                                     {69, Function::arena},
                                                     {73, Function::guild},
                                                     {79, Function::teamMissions},
                                                     {81, Function::uniqueKungFu}};
    // Step 69 finds the arena; step 70 has no pair and gives 0.
    const auto found = std::ranges::find(previews, step, &std::pair<int, unsigned>::first);
    return found == std::end(previews) ? 0 : found->second;
}

static std::string plateOf(const TutorialConfig_t& step) {
    const unsigned function = previewedFunction(step.step);
    if (!function) return LocalLanguage::getLocalString("tutorial_unlocked");
    // Stays 0 on the plate if the lookup does not set it.
    int level = 0;
    GameData::pTutorialConfig->getTutorialConfByFuncID(function, &level);
    return LocalLanguage::formatLocalString("str_level_open", level);
}

LaunchTutorial* LaunchTutorial::create(int step) {
    if (const TutorialConfig_t* conf = GameData::getTutorialConfByStep(step))
        return new LaunchTutorial(*conf);
    logLine("Config file Error!");
    return nullptr;
}

LaunchTutorial::LaunchTutorial(const TutorialConfig_t& step) : TutorialPopup("public/tutorial_bg.png") {
    const Size size = getContentSize();
    placePedestal(size.centre() + Point{0, 10}, 1.5f);
    addTitlePlate(this, plateOf(step));
    addTitle(step.play_describe, 50, 2);

    const std::string image = imageOf(step);
    // A missing picture is only logged: the popup still appears, with its plate and title.
    if (image.empty()) logLine("There is not Res!");
    else if (!setIcon(image)) logLine("apple...func id : %d %s", step.func_id, image.c_str());
}
