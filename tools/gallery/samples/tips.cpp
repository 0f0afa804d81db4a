// The tips of items, equipment, skills, swords and rewards.

#include "Community/Control/EquipTips.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/RewardTips.h"
#include "Community/Control/SkillTips.h"
#include "Community/Control/StuffTips.h"
#include "Community/Control/SwordTips.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "tools/gallery/SampleStage.h"

namespace {

// The hero belongs to the shared user, so callers must not delete it, and changes made through
// this pointer reach all other users of it.
HeroData* hero() { return UserData::sharedInstance()->hero; }

// Shows an item as one the hero owns: a bag record is built around the id, and the hero is passed
// along with it.
StuffTips* fromBag(u32 itemId) {
    StuffTips* const tip = StuffTips::create();
    tip->setStuffInfo(hero(), {1, itemId, 3}, nullptr);
    return tip;
}

// Calls another overload of setStuffInfo, by id and count instead of a bag record. The hero is
// null, so the tip describes goods that are not tied to him.
StuffTips* fromShop(u32 itemId, int count) {
    StuffTips* const tip = StuffTips::create();
    tip->setStuffInfo(nullptr, itemId, count, false, false, true);
    return tip;
}

// The mode tells the tip where the piece is, in the bag or worn; the other settings are the same
// for both uses in this file.
EquipTips* equipment(const package_equipment_t& piece, EquipTips::Mode mode) {
    EquipTips* const tip = EquipTips::create();
    tip->setEquipInfo(hero(), piece, mode, nullptr, true, true);
    return tip;
}

SkillTips* skill(u32 id, int level, int index) {
    SkillTips* const tip = SkillTips::create();
    tip->setSkill(id, level, index);
    return tip;
}

SwordTips* sword(int swordId, int stars) {
    SwordTips* const tip = SwordTips::create();
    tip->setSwordInfo(hero(), swordId, stars, nullptr);
    return tip;
}

// Takes exactly three tips through their common base, so tips of different kinds can stand side by
// side.
void showThree(SampleStage& stage, std::array<QzTips*, 3> tips) {
    // x starts at -315 and moves on by 315, so the tips are shifted by -315, 0 and 315.
    for (float x = -315; QzTips * tip : tips) {
        // Centring comes first because the shift is added to the centred position; in the other
        // order, centring would wipe it out.
        centre(stage.show(tip));
        // exchange returns the old x and stores the next one, so the first tip is moved by -315
        // and not by 0.
        tip->position.x += std::exchange(x, x + 315);
    }
}

} // namespace

SAMPLE(StuffTips) { showThree(stage, {fromBag(10105), fromBag(10093), fromBag(30104)}); }
SAMPLE(StuffTipsOfMaterials) { showThree(stage, {fromBag(20748), fromBag(21108), fromBag(10061)}); }
SAMPLE(StuffTipsInShops) { showThree(stage, {fromShop(10203, 2), fromShop(102003, 10), fromShop(2, 500)}); }

// Goes by item id through the shared entry point, so the tip is chosen and shown there and not by
// the helpers above.
SAMPLE(EquipTips) { QzTips::showItemTip(42925, QzTips::noPrice, 1, nullptr, true); }

SAMPLE(EquipTipsCompared) {
    // begin() is dereferenced at once, so the sample bag must hold at least one piece. at(1)
    // throws std::out_of_range if the hero wears nothing there, instead of making an empty entry.
    showTip(equipment(UserData::sharedInstance()->bagEquips.begin()->second, EquipTips::inBag),
            equipment(hero()->equipment.at(1), EquipTips::wornUnload));
}

SAMPLE(SkillTips) {
    // The three calls differ in the last argument as well: partner, hero, and a plain index of 1.
    showThree(stage,
              {skill(1003, 4, SkillTips::ofPartner), skill(2002, 7, SkillTips::ofHero), skill(1001, 1, 1)});
}

SAMPLE(SwordTips) { showTip(sword(10, 7), sword(3, 2)); }

// Pairs the id with its finished text: rewardLine(21003, 20) gives the item's name followed by "
// X20". The item is dereferenced unchecked, so the id must be in the game data.
static std::pair<u32, std::string> rewardLine(u32 itemId, int count) {
    return {itemId, formatText("%s X%d", GameData::getItem(itemId)->item_name, count)};
}

// Three kinds of box are filled, each through its own setContent, before any is shown; showThree
// then needs to know them only as QzTips.
SAMPLE(RewardTips) {
    CommonTips* const box = CommonTips::create();
    box->setContent(LocalLanguage::formatLocalString("txt_new_if_open_got", said("Jeweller's Box")),
                    {rewardLine(20703, 1), rewardLine(21003, 20)},
                    nullptr);
    OnlineTips* const chest = OnlineTips::create();
    chest->setContent({rewardLine(0, 5000), rewardLine(2, 10), rewardLine(10003, 1)}, nullptr);
    BodyguardInfoTips* const caravan = BodyguardInfoTips::create();
    caravan->setContent(4);
    showThree(stage, {box, chest, caravan});
}

SAMPLE(GiftTips) {
    // Filled before it is shown, so showTip receives a tip with its content in place.
    GiftTips* const tip = GiftTips::create();
    tip->setGiftInfo(10202);
    showTip(tip);
}
