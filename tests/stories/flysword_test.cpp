// The flying sword, played by taps.

#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "tests/stories/GearStory.h"

using namespace LIB_FORMULA;
using testing::Contains, testing::IsEmpty;

namespace {

constexpr u32 ironShard = 21101, swordStone = 21104;

struct FlyingSword : GearStory {};

TEST_F(FlyingSword, ItsLessonEndsInItsWindowWhoseCloseLeadsToTheTown) {
    enterTownAtLesson(17, {33});
    server.script(Cmd::flySword, {.result = 10006});
    EXPECT_THAT(followTheHand(), Contains("btnSwordGet"));
    EXPECT_LT(user.swordState, UserData::swordWorn);

    tap({"btnSwordGet"});
    pause(4);
    ASSERT_TRUE(isShown("CCBFlySwordUpgrade"));
    EXPECT_EQ(user.swordState, UserData::swordWorn);
    tap({"btnSwordShow"});
    EXPECT_EQ(user.swordState, UserData::swordHidden);
    EXPECT_TRUE(player.sees("Ride"));

    tap({"btnStarUp"});
    EXPECT_TRUE(player.sees("Not enough sword stones."));
    tap({"btnClose", "btnClose"});
    EXPECT_THAT(SubLayerManager::getInstance()->getMenuNav(), IsEmpty());
    EXPECT_FALSE(isShown("CCBFlySwordUpgrade") || isShown("CCBFlySwordGet"));
}

TEST_F(FlyingSword, StarsAndShardsRaiseItUntilItCanBeTempered) {
    enterWith(
        {{swordStone, 999}, {ironShard, 15 + 20 + 35 + 3 * 55}, {wildFragment, 1}, {ItemId::silver, 100}},
        [](Role& role) {
            role.sword_state = UserData::swordWorn;
            role.sword_level = 1;
        });
    open(MenuTag::flySword);

    for (u32 level = 1; level < firstTemperedSword; ++level) {
        tap({"Temper"});
        EXPECT_FALSE(player.find("btnStrong"));
        tap({"Stars"});
        for (u32 star = 0; star < getSowrdMaxLevel(level); ++star) tap({"btnStarUp"});
        tap({"btnStarUp", "OK"}); // leads on to the level's tab
        if (level == 4) tap({"btnSythesis", "btn_sythesis_all", "btn_close"});
        tap({"btnLevelUp", "btnConfirm"});
        ASSERT_EQ(user.hero->swordLevel, level + 1);
    }
    EXPECT_EQ(user.getItemCount(ironShard), 0u);

    tap({"Temper", "btnStrong", "btnStrong"});
    EXPECT_EQ(user.hero->swordStrengthen, 1u) << "the second lacked its fragments";
    AttrArray totals{};
    get_fly_sword_attrs(firstTemperedSword, 0, 1, totals);
    for (const u32 kind : allAttributes) EXPECT_TRUE(player.sees(std::to_string(totals[kind]))) << kind;
}

} // namespace
