/*
 * Shows the smithy on its different tabs, together with the confirmation and number pop-ups that
 * go with such work. The samples of tabs share showSmithy, which raises the user's progress before
 * it creates the panel and then selects the tab. A sample that needs special equipment or gems
 * therefore changes the shared user first and calls showSmithy last.
 */
#include "Community/Control/CCBNumberSelect.h"
#include "Community/Equipment/CCBEquipmentTitleLayer.h"
#include "PartnerData.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

using Smithy = CCBEquipmentTitleLayer;

static Smithy* showSmithy(SampleStage& stage, Smithy::Tab tab) {
    UserData& user = *UserData::sharedInstance();
    user.ex->lastMainTask = 41; // every tab is open
    Smithy* const smithy = stage.show(Smithy::create());
    smithy->onSelectTab(tab);
    return smithy;
}

SAMPLE(CCBEquipmentTitleLayer) { showSmithy(stage, Smithy::strengthenTab); }
SAMPLE(SmithyUpgrade) { showSmithy(stage, Smithy::upgradeTab); }
SAMPLE(SmithyWash) { showSmithy(stage, Smithy::washTab); }
SAMPLE(SmithyFusing) { showSmithy(stage, Smithy::fusingTab); }
SAMPLE(SmithyRefining) { showSmithy(stage, Smithy::refiningTab); }
SAMPLE(CCBExtractBookLayer) { showSmithy(stage, Smithy::strengthenTab)->openExtractLayer(30004); }

SAMPLE(SmithyLocked) {
    showSmithy(stage, Smithy::strengthenTab);
    // Posted after the panel is up: a note sent earlier would find no panel to receive it.
    post("GET_EQUIPMENT_STRENGTHEN_CD_SUCC_NOTE", std::vector{1, 1830});
}

// With more gems than are in sight, and a partner to turn to.
SAMPLE(SmithyGems) {
    UserData& user = *UserData::sharedInstance();
    // The -1 wraps to the largest u32, 4294967295.
    user.hero->equipment[1].gem_slots[2] = u32(-1);
    std::vector<package_item_t> gems;
    // Runs from {100, 20746, 9} to {106, 20752, 3}. The counts are unsigned, so with more than ten
    // steps 9 - level would wrap to a huge number.
    for (u32 level = 0; level < 7; ++level) gems.push_back({100 + level, 20746 + level, 9 - level});
    user.setBagStuff(gems);
    PartnerData* const partner = PartnerData::create();
    partner->roleId = 1002;
    // The partner gets its role and its place in the user's data before the panel is created.
    user.battlePartners[1] = partner;
    showSmithy(stage, Smithy::inlayTab);
}

SAMPLE(SmithyTopGrade) {
    // Replaces the item in the hero's own record, which the panel then shows.
    UserData::sharedInstance()->hero->equipment[1].item_id = 42025;
    showSmithy(stage, Smithy::refiningTab);
}

SAMPLE(CCBEquipmentConfirm) {
    HeroData& hero = *UserData::sharedInstance()->hero;
    // A copy, so that raising the item id below leaves the hero's piece unchanged and the pop-up
    // can compare the two.
    package_equipment_t after = hero.equipment[1];
    ++after.item_id;
    stage.show(CCBEquipmentConfirm::create())->setContent(EquipmentConfirmType::upgrade, hero, after, {});
}

SAMPLE(CCBNumberSelect) {
    using LocalLanguage::getLocalString;
    stage.show(CCBNumberSelect::create())
        ->setTimes(getLocalString("CCBExtractBookLayer_tip_2"),
                   getLocalString("CCBExtractBookLayer_tip_3"),
                   getLocalString("CCBExtractBookLayer_tip_4"),
                   3,
                   12,
                   -110);
}
