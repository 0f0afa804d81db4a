// The smithy, played by taps.

#include "Community/Control/EquipTips.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/SlotButtons.h"
#include "Community/Control/StuffTips.h"
#include "Community/MenuTag.h"
#include "Network/OnlineManager.h"
#include "Network/Wearing.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/CostFormulas.h"
#include "Rules/MissionRules.h"
#include "Utility/LocalLanguage.h"
#include "engine/control_button.h"
#include "localserver/World.h"
#include "tests/stories/GearStory.h"

using namespace LIB_FORMULA;
using testing::IsSupersetOf, testing::SizeIs;

namespace {

constexpr u32 whetstone = 21001, fineWhetstone = 21002, ruby = 20701, amethyst = 20746, weaponPattern = 30004;
// Upgrading turns emberFan into lanternFan, and refining adds 2000 to the id: 40205 becomes 42205.
constexpr u32 emberFan = 40204, lanternFan = 40205, copper = 20202;
constexpr int weaponSlot = 1, ringSlot = 6;

// Looks at a piece from both sides: weaponOf takes it from the server's role, worn from the
// client's hero, and shownPiece tells which one the smithy displays. Changes of gear go straight
// to the OnlineManager, past the smithy, which has to keep up with them by itself.
class Smithy : public GearStory {
protected:
    // The result of the search is used unchecked, so the role has to wear a weapon. It returns a
    // reference, and assigning to it replaces the piece on the server.
    static package_equipment_t& weaponOf(Role& role) {
        return *std::ranges::find(role.equipment, role.wornKey(weaponSlot), &package_equipment_t::key);
    }
    const package_equipment_t& worn(int slot) { return user.hero->equipment.at(slot); }
    u32 shownPiece() { return player.find<ItemView>("Item")->getItemId(); }

    void change(u32 mode, const package_equipment_t& piece) {
        OnlineManager::sharedManager()->equipmentChangeToOnline(
            user.hero->roleId, piece.key, piece.item_id, mode);
    }
    // Returns a copy, which stays valid while the bag changes. Without such a piece in the bag it
    // is an empty one, so stories give him the item first.
    package_equipment_t spare(u32 itemId) {
        for (const auto& [key, piece] : user.bagEquips)
            if (piece.item_id == itemId) return piece;
        return {};
    }

    // As the bag shows it.
    void tapInTipOf(u32 itemId, const char* textKey) {
        StuffTips* const tip = StuffTips::create();
        // The item is taken from the bag unchecked, so he must own at least one.
        tip->setStuffInfo(user.hero, *user.getFirstItem(itemId), nullptr);
        showTip(tip);
        // Taps by the text that the language file gives for the key, not by a node's name.
        tap({LocalLanguage::getLocalString(textKey).c_str()});
    }
};

TEST_F(Smithy, TheFirstLessonLeadsThroughAStrengthening) {
    enterTownAtLesson(3, {5, 6}, [](Role& role) {
        role.equipment = {{role.wornKey(weaponSlot), 40201, 1}};
        role.give(whetstone, 10);
    });
    // He starts with a weapon at level 1, so a single strengthening on the way makes it level 2.
    EXPECT_THAT(followTheHand(), IsSupersetOf({"BtnSmithy", "BtnStrengthen", "BtnClose"}));
    EXPECT_EQ(worn(weaponSlot).strengthen_level, 2u);
    EXPECT_FALSE(isShown("CCBEquipmentTitleLayer"));
}

TEST_F(Smithy, TheLessonOfUpgradingLeadsThroughItsPopup) {
    enterTownAtLesson(9, {10, 11}, [](Role& role) {
        role.equipment = {{role.wornKey(weaponSlot), 40201, 1}, {role.wornKey(3), 40701, 1}};
        role.give({{30001, 1}, {20201, 6}});
    });
    EXPECT_THAT(followTheHand(), IsSupersetOf({"BtnSmithy", "Upgrade", "BtnUpgrade", "BtnOk", "BtnClose"}));
    EXPECT_EQ(worn(weaponSlot).item_id, 40202u);
}

TEST_F(Smithy, TheLessonOfGemsFindsAPieceThatTheGemFits) {
    enterTownAtLesson(20, {36, 37}, [](Role& role) {
        // He wears a weapon as well, but the gem ends up in the piece of slot 3. The lesson has to
        // choose that piece and not the first one.
        role.equipment = {{role.wornKey(weaponSlot), 40201, 1}, {role.wornKey(3), 40701, 1}};
        role.give(ruby, 1);
    });
    EXPECT_THAT(followTheHand("Set gems"), testing::Contains("BtnSmithy"));
    pause(1);
    // He wanders off to the weapon and another tab before he returns to the right slot. The hand
    // must pick up the lesson from there.
    tap({"Slot1", "Fuse", "Set gems", "Slot1", "Slot3"}); // he looks around first
    EXPECT_THAT(followTheHand(), IsSupersetOf({"Set it", "BtnClose"}));
    EXPECT_EQ(worn(3).gem_slots[0], ruby);
}

TEST_F(Smithy, ALessonThatIsLeftHalfWayLeavesNoHandAndTheNextStillComes) {
    enterTownAtLesson(28, {63, 64, 52, 53}, [](Role& role) {
        role.equipment = {{role.wornKey(weaponSlot), 40201, 1}};
    });
    followTheHand("BtnSmithy");
    pause(1);
    ASSERT_TRUE(handsTarget());
    // The lesson is broken off exactly here, with the hand pointing at a tab of the smithy that is
    // about to close.
    EXPECT_EQ(handsTarget()->shownText(), "Wash");
    tap({"BtnClose"});
    EXPECT_FALSE(handsTarget());

    // The last task is set on both sides, so the next lesson is due without playing the tasks
    // between.
    server.edit(user.userId, [](Role& role) { role.progress.last_main_task = 35; });
    user.ex->lastMainTask = 35;
    EXPECT_THAT(followTheHand(), IsSupersetOf({"BtnSmithy", "Refine"}));
    EXPECT_TRUE(player.sees("True Essence"));
}

TEST_F(Smithy, OneKeyGoesAsFarAsThePopupSaysAndGoldOpensALockedForge) {
    // Enough for three levels, from 39 to 42. The whetstones last for two, so they set the limit
    // and the silver of the third level is left over.
    const u32 silver = get_strengthen_silver(emberFan, 39) + get_strengthen_silver(emberFan, 40) +
                       get_strengthen_silver(emberFan, 41);
    enterWith({{whetstone, 3}, {fineWhetstone, 1}, {ItemId::silver, silver}, {ItemId::gold, 20}},
              [](Role& role) {
                  weaponOf(role) = {role.wornKey(weaponSlot), emberFan, 39};
              });
    // The forge stays locked for another 1790 seconds, just under half an hour, and opening it
    // takes the whole 20 gold.
    server.edit(
        [&](Server::World& world) { world.roles.edit(user.userId).forge_cools_until = world.now() + 1790; });
    open(MenuTag::smithy);

    tap({"BtnOneStrengthen"});
    EXPECT_TRUE(player.sees("Level: +39 → +41"));
    EXPECT_TRUE(player.seesPartly(formatText("Silver X%d", silver - get_strengthen_silver(emberFan, 41))));
    // The window has to catch a tap beside its buttons, or the smithy beneath would react.
    EXPECT_EQ(player.tap(Point{125, 69})->kind, "CCBEquipmentConfirm") << "no tap passes it";
    server.script(Cmd::strengthenEquipment, {.result = 10006});
    // The first OK is refused and the window stays; the second goes through and closes it.
    tap({"BtnOk", "BtnOk"});
    // A single request takes the piece up both levels, so the two are the refused one and the one
    // that worked.
    EXPECT_THAT(server.requests(Cmd::strengthenEquipment), SizeIs(2)) << "one was refused";
    EXPECT_FALSE(isShown("CCBEquipmentConfirm"));
    EXPECT_EQ(worn(weaponSlot).strengthen_level, 41u);
    EXPECT_EQ(user.getyxb(), get_strengthen_silver(emberFan, 41));

    tap({"BtnCancelCoolDown", "OK"});
    EXPECT_EQ(user.getGold(), 0u);
    EXPECT_FALSE(player.find("BtnCancelCoolDown"));
    tap({"BtnStrengthen"});
    EXPECT_TRUE(player.sees("Not enough whetstones."));
    // The count has not moved: the client sees for itself that the stones are gone and does not
    // ask.
    EXPECT_THAT(server.requests(Cmd::strengthenEquipment), SizeIs(2));
}

TEST_F(Smithy, GoldBuysTheOreThatAnUpgradeLacksAndRefiningEndsAtTheTop) {
    enterWith({{weaponPattern, 1},
               {copper, 9},
               {20001, 50},
               {20002, 50},
               {ItemId::silver, 1'032'000},
               {ItemId::gold, 10}},
              [](Role& role) {
                  weaponOf(role) = {role.wornKey(weaponSlot), emberFan, 7, 0, 0, {}, {amethyst}};
              });
    open(MenuTag::smithy);

    tap({"Upgrade", "BtnUpgrade"});
    EXPECT_TRUE(player.sees("Buy the missing materials for 4 gold?"));
    tap({"OK", "BtnOk"});
    EXPECT_EQ(worn(weaponSlot).item_id, lanternFan);
    EXPECT_EQ(user.getGold(), 6u);

    tap({"Refine", "BtnUpgrade", "BtnOk"});
    // The whole piece is compared: only the id may change, while key, level 7 and the gem stay.
    EXPECT_EQ(worn(weaponSlot), (package_equipment_t{1001, lanternFan + 2000, 7, 0, 0, {}, {amethyst}}));
    EXPECT_TRUE(player.find("TopGrade"));
    EXPECT_FALSE(player.find("BtnUpgrade"));
}

TEST_F(Smithy, AnUpgradeIsNoLongerOfferedWhenOnlyItsReplyWasLost) {
    // Ten copper, so nothing has to be bought and the window opens at once.
    enterWith({{weaponPattern, 1}, {copper, 10}, {ItemId::silver, 1'032'000}},
              [](Role& role) { weaponOf(role).item_id = emberFan; });
    open(MenuTag::smithy);
    tap({"Upgrade", "BtnUpgrade"});
    loseTheLine();
    ASSERT_TRUE(isShown("CCBEquipmentConfirm"));
    // The server has done the upgrade and only its answer is gone. After the return the client
    // must see the new piece and drop the window, or he could confirm the same upgrade again.
    loseReply(Cmd::upgradeEquipment, [&] { player.tap("BtnOk"); });
    EXPECT_EQ(shownPiece(), lanternFan);
    EXPECT_FALSE(isShown("CCBEquipmentConfirm"));
}

TEST_F(Smithy, AMaterialsTipLeadsToTheMissionThatDropsIt) {
    constexpr u32 opensRefining = 501, essence = 20001;
    enterWith({}, [](Role& role) {
        weaponOf(role).item_id = emberFan;
        // Takes the normal missions after 501 from his record and leaves the others, so the tips
        // have to choose among what he can reach.
        std::erase_if(role.missions, [](const Server::MissionRecord& won) {
            return won.mission_id > opensRefining && MissionRules::isNormal(won.mission_id);
        });
    });
    open(MenuTag::smithy);
    tap({"Upgrade", "Material2", "Find it"});
    EXPECT_TRUE(isShown("CCBSelectMissionLayerNew"));
    EXPECT_TRUE(player.seesPartly(GameData::getBattleMission(207)->name));

    open(MenuTag::smithy);
    tap({"Refine", "Material1", "Find it"});
    ASSERT_TRUE(player.find("Prize2"));
    EXPECT_EQ(player.find<ItemView>("Prize2")->getItemId(), essence);
}

TEST_F(Smithy, TipsLeadToTheirTabsWhereGemsAreSetFusedAndExtracted) {
    enterWith({{amethyst, 1}, {ruby, 5}, {fusingRune, 2}, {weaponPattern, 2}, {blankPattern, 1}});
    // The measure for the gem: setting it must raise the points, and taking it out must bring back
    // exactly this number.
    const int bare = user.hero->getFightPoint();

    tapInTipOf(amethyst, "word_inset");
    tapItem(amethyst);
    tap({"Set it"});
    EXPECT_EQ(worn(weaponSlot).gem_slots[0], amethyst);
    EXPECT_GT(user.hero->getFightPoint(), bare);
    tap({"diamond_Item1", "Take out"});
    EXPECT_EQ(user.hero->getFightPoint(), bare);
    EXPECT_EQ(user.getItemCount(amethyst), 1u);

    tap({"Fuse", "btn_synthesis_all"});
    EXPECT_EQ(user.getItemCount(ruby), 1u);
    // Five rubies make two of the next id, two for each, and 5 - 2 * 2 = 1 stays behind.
    EXPECT_EQ(user.getItemCount(ruby + 1), 2u);

    tapInTipOf(weaponPattern, "word_extract");
    // The first extraction uses one of two patterns without a question. The second would use the
    // last one, so it asks.
    tap({"BtnExtract", "btnSure", "btnGet", "BtnExtract"});
    EXPECT_TRUE(player.sees("Turn this pattern into whetstones?")) << "his last";
    tap({"OK", "btnGet", "BtnAutoExtract", "OK", "btnGet"});
    // Two patterns give 4 each and the blank one 200, 208 together.
    EXPECT_EQ(user.getItemCount(whetstone), 2 * 4u + 200); // as the blank one says
    tap({"BtnClose", "BtnClose"});

    EquipTips* const tip = EquipTips::create();
    tip->setEquipInfo(user.hero, worn(ringSlot), EquipTips::wornUnload, nullptr, true, true);
    showTip(tip);
    tap({"Strengthen"});
    // The smithy opens on the ring of the tip and not on the weapon.
    EXPECT_EQ(shownPiece(), worn(ringSlot).item_id);
}

TEST_F(Smithy, AWashCountsOnlyWhenItHasComeAndIsKept) {
    enterWith({{ItemId::silver, 40'000}, {ItemId::gold, 10}});
    open(MenuTag::smithy);
    tap({"Wash", "BtnWash"});
    // The wash has come but is not kept yet, so the piece itself is unchanged.
    EXPECT_EQ(worn(weaponSlot).attach_attrs[0].attr_kind, attrNone);
    // Keeping a wash goes by the same command as washing. The first tap on Save is refused, and
    // the second still finds the result there to keep.
    server.script(Cmd::washEquipment, {.result = 10006});
    tap({"BtnSave", "BtnSave"});
    EXPECT_FALSE(player.find("BtnSave"));
    // A copy, to compare with after the washes that are not kept.
    const package_equipment_t washed = worn(weaponSlot);
    EXPECT_NE(washed.attach_attrs[2].attr_kind, attrNone);

    tap({"BtnGoldText", "BtnWash", "OK"});
    EXPECT_TRUE(player.find("BtnSave"));
    server.script(Cmd::washEquipment, {.result = 10006});
    // The weapon's new wash still waits while the ring's is refused. The ring must not offer the
    // weapon's result, and its button must be free again.
    tap({"Slot6", "BtnWash"});
    EXPECT_FALSE(player.find("BtnSave"));
    EXPECT_TRUE(player.find<ControlButton>("BtnWash")->enabled);
    EXPECT_EQ(worn(weaponSlot), washed);
    EXPECT_EQ(worn(ringSlot).attach_attrs[0].attr_kind, attrNone);
}

TEST_F(Smithy, AWashWaitsForHisWordWhateverHePutsOnMeanwhile) {
    enterWith({{ItemId::silver, 20'000}, {lanternFan, 1}});
    open(MenuTag::smithy);
    tap({"Wash", "BtnWash"});
    const u32 washed = worn(weaponSlot).item_id;
    // Another piece is taken off, which must not cost the weapon its waiting wash.
    change(Wearing::off, worn(ringSlot));
    settle();
    EXPECT_TRUE(player.find("BtnSave"));
    // With another weapon in the slot there is nothing to save. The wash belongs to the piece and
    // not to the slot.
    change(Wearing::on, spare(lanternFan));
    settle();
    EXPECT_FALSE(player.find("BtnSave"));
    change(Wearing::on, spare(washed));
    settle();
    // Two pieces now share one id, so only the key tells which of them was washed.
    server.edit(user.userId, [=](Role& role) { role.give(washed, 1); }); // its twin, new in the bag
    loseTheLine();
    tap({"BtnSave"});
    EXPECT_NE(worn(weaponSlot).attach_attrs[0].attr_kind, attrNone);
}

TEST_F(Smithy, AWashStaysWithItsPieceWhateverReplyIsLost) {
    enterWith({{ItemId::silver, 40'000}, {lanternFan, 1}});
    open(MenuTag::smithy);
    tap({"Wash", "BtnWash", "Slot6"});
    // The ring is washed twice with the answer lost each time. Neither try may leave a result to
    // save there, nor disturb the one that waits at the weapon.
    for (int tries = 0; tries < 2; ++tries) loseReply(Cmd::washEquipment, [&] { player.tap("BtnWash"); });
    EXPECT_EQ(user.getyxb(), 20'000u);
    EXPECT_FALSE(player.find("BtnSave"));

    // Kept as a number, because the slot holds another piece after the next line.
    const u32 washed = worn(weaponSlot).item_id;
    loseReply(Cmd::changeEquipment, [&] { change(Wearing::on, spare(lanternFan)); });
    tap({"Slot1"});
    EXPECT_EQ(shownPiece(), lanternFan);
    EXPECT_FALSE(player.find("BtnSave"));
    // The washed weapon returns by a change whose answer is lost too, and its result must still be
    // there to save.
    loseReply(Cmd::changeEquipment, [&] { change(Wearing::on, spare(washed)); });
    tap({"BtnSave"});
    EXPECT_NE(worn(weaponSlot).attach_attrs[0].attr_kind, attrNone);
}

} // namespace
