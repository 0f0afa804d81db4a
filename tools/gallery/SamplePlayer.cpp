/*
 * Fills the shared user data with one fixed player, so that panels have something to show without
 * a server. Texts and tables are loaded on the first call alone, while the player is wiped and
 * built anew on every call. The order matters: the hero's experience and the slots of his
 * equipment are looked up in the loaded tables, so these come before he is dressed.
 */
#include "tools/gallery/SamplePlayer.h"

#include "Global.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ResourcesManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/director.h"
#include "engine/pictures.h"
#include "platform/DesktopHost.h"

// A swordsman of level 36, in the equipment of his level; the blade is washed and holds a gem. He has the
// second flying sword.
static void dressHero(HeroData& hero) {
    hero.roleId = 2;
    hero.setExp(GameData::getLVExp(36));
    for (const u32 itemId : {40004, 40303, 40604, 40704, 40803, 40903, 41003, 41103}) {
        // The item type from the table serves as the slot, and key and strengthening follow from
        // it: slot 1 gets key 2001 and level 31.
        const u32 slot = GameData::getItem(itemId)->item_type;
        hero.addEquipItem({.key = 2000 + slot, .item_id = itemId, .strengthen_level = 32 - slot});
    }
    package_equipment_t& blade = hero.equipment[1];
    blade.attach_attrs[0] = {attrOutDefence, 48};
    blade.attach_attrs[1] = {attrHp, 320};
    blade.attach_attrs[2] = {attrCrit, 35};
    blade.gem_slots[0] = 20718;
    hero.swordLevel = 2;
    hero.swordStars = 1;
    // Comes last, so that level, equipment, gem and sword are in place when the attributes are
    // refreshed.
    hero.refreshBaseAttr();
}

static void fillBag(UserData& user) {
    // One counter runs through all the bags, so no key repeats: items take 1 to 9, stuff 10 to 17,
    // the card 18, equipment 19 and 20, the martial art 21.
    u32 key = 0;
    const auto stacks = [&](std::initializer_list<item_unit_t> units) {
        std::vector<package_item_t> all;
        for (const auto& [itemId, count] : units) all.push_back({++key, itemId, count});
        return all;
    };
    // A pill, purses, buns, a tally, seeds, chests and a key, a bundle, a gift
    user.setBagItems(stacks({{10001, 8},
                             {10002, 12},
                             {10003, 3},
                             {10005, 2},
                             {10060, 6},
                             {10091, 4},
                             {10092, 1},
                             {10107, 1},
                             {10202, 5}}));
    // Essence, ore, gems, whetstones, shards, a pattern, a keepsake
    user.setBagStuff(stacks(
        {{20001, 5}, {20202, 14}, {20701, 7}, {20748, 2}, {21001, 60}, {21101, 9}, {30004, 1}, {22001, 1}}));
    user.setBagCards(stacks({{60005, 1}}));
    user.setEquips({{.key = ++key, .item_id = 42004, .strengthen_level = 12},
                    {.key = ++key, .item_id = 40705, .strengthen_level = 1}});
    user.setBagUniqueKungFu({{++key, 70001}});
    // The last key given out is also the number of entries made, here 21.
    user.bagUsed = key;
    user.bagCapacity = 100;

    // One who fights, one who helps, one who waits; and tea for them.
    user.ex->initFollowerList({{1, 60009, 5200, 1, 3}, {2, 60005, 900, 2, 1}, {3, 60001, 0, 0, 1}},
                              {{69001, 6}, {69002, 2}});
}

void loadSamplePlayer() {
    // The exchange returns the old value, so the block is entered once in a run of the program.
    if (static bool loaded = false; !std::exchange(loaded, true)) {
        LocalLanguage::loadLocalString();
        DesktopHost::getInstance()->appName = LocalLanguage::getLocalString("game_title");
        Global::initGlobalParams(Director::designSize().width, Director::designSize().height);
        ResourcesManager::initResources();
        GameData::loadAllConf();
    }
    Pictures::loadSheet("item/items.plist");
    Pictures::loadSheet("cardicon/cardicon.plist");

    UserData* const user = UserData::sharedInstance();
    user->resetData();
    user->zoneId = 1;
    user->userId = user->loginRoleId = 10001;
    user->nickname = LocalLanguage::getLocalString("example_player");
    user->setyxb(128'400);
    user->setGold(860);
    user->setPower(5200);
    user->setPrestige(310);
    user->setNerveValue(940);
    user->setMaxEnery(120);
    user->setEnery(85);
    user->swordState = UserData::swordWorn;
    user->hero->swordStrengthen = 0;
    dressHero(*user->hero);
    // Read after dressHero, which sets the experience that the level comes from.
    user->ex->celebratedLevel = user->hero->getLV();
    fillBag(*user);
}
