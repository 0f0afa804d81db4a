// The player's state: who he is, what he owns and where he stands. Replies write it, panels read it, and
// changes that panels must see are posted. Progress and rewards are in `ex`. Main thread only.
#pragma once

#include "HeroData.h"
#include "PartnerData.h"
#include "UserDataEx.h"
#include "Utility/messageBody.h"

#include <optional>

struct MissionConf_t;

// Where the hero walks by himself; -1 for none.
struct FindTarget {
    i32 mapId = -1;
    i32 pointId = -1;   // an NPC or a portal
    i32 missionId = -1; // whose list opens there
};

// A chapter of the missions. Map 0: none yet.
struct MissionChapter {
    i32 mapId = 0, chapterId = 0;
};

struct Training {
    u32 kind = 0;
    TrainAttribute changes, before;
};

class UserData : public Replaceable {
public:
    static UserData* sharedInstance();

    // Begins afresh, before a login fills it. What outlasts that is listed in this function.
    void resetData(u32 nextUserId = 0);

    Ref<HeroData> hero = HeroData::create();
    UserDataEx* ex = UserDataEx::shareInstance();

    // Account and session

    u32 accountId = 0; // at the account service
    std::string accountName;
    std::string sdkAccountId; // at the platform
    std::string sessionToken; // 32 hexadecimal digits
    i32 zoneId = -1;          // the chosen game server
    std::string zoneName;
    i32 loginRoleId = -1;
    u32 userId = 0; // at the game server
    std::string nickname;
    u64 shownExp = 0;   // that the town's bar last ran to; the hero keeps his own
    u32 loginExtra = 0; // only kept

    std::string settingsKey(const std::string& word) const; // for a setting of this player on this server

    // Currencies. Every adder posts "SETUSERATTR_NOTE" and stops at 0; a negative amount spends.

    u32 getyxb() const { return yxb; } // silver
    u32 getGold() const { return gold; }
    u32 getPower() const { return power; } // pays for training
    u32 getPrestige() const { return prestige; }
    u32 getNerveValue() const { return nerveValue; } // pays for meridians
    u32 getStarStoneExp() const { return starStoneExp; }
    u32 getredHearts() const { return redHearts; }

    // The first four warn the player when he hoards too much.
    void setyxb(u32 value);
    void setPower(u32 value);
    void setPrestige(u32 value);
    void setNerveValue(u32 value);
    void setGold(u32 value) { gold = value; }
    void setStarStoneExp(u32 value) { starStoneExp = value; }
    void setredHearts(u32 value); // posts

    void addYXB(i64 amount);
    void addGold(i64 amount); // counts what is spent
    void addPower(i64 amount);
    void addPrestige(i64 amount);
    void addNerve(i64 amount);
    void addStarStoneExp(i64 amount);

    // A number as the player reads it: from 100000 on in tens of thousands.
    static std::string getShortNum(u32 number) { return getShortNum64(number); }
    static std::string getShortNum64(u64 number);

    // Gold in all, and the VIP level that it buys

    i32 getCostGold() const { return costGold; }
    u32 getBuyGold() const { return buyGold; }
    u32 getBuyGoldSpec() const { return buyGoldSpec; } // credited without a payment
    u16 getVipLevel() const { return vipLevel; }

    void setCostGold(i32 value) { costGold = value; }
    void setBuyGold(u32 value) { buyGold = std::max(buyGold, value); }
    void resetBuyGold(u32 value) { buyGold = value; }
    void setBuyGoldSpec(u32 value); // works out the VIP level, and posts
    void setVipLevel(u16 level) { vipLevel = level; }

    // Energy

    u32 getEnery() const { return energy; }
    u32 getMaxEnery() const { return maxEnergy; }
    i32 getEneryTime() const { return energyTime; }
    u32 getBuyEneryCount() const { return buyEnergyCount; } // today

    void setEnery(u32 value); // posts, with false
    void addEnery(i64 amount);
    void setMaxEnery(u32 value) { maxEnergy = value; }
    void setEneryTime(i32 seconds); // counts them down, then asks the server for what has grown back
    void setBuyEneryCount(u32 count);
    void addBuyEneryCount(int count);

    // Roles

    std::map<int, Ref<PartnerData>> battlePartners; // by slot, 1 to 3
    std::vector<Ref<PartnerData>> partners;         // the others

    std::vector<RoleData*> getBattleRoleArray() const; // the hero, then the battle partners
    std::vector<RoleData*> getAllRoleArray() const { return {hero}; }
    std::vector<PartnerData*> getAllPartner(int exceptRoleId = -1) const;
    PartnerData* getBattleRoleData(int slot) const;
    RoleData* getRoleByID(u32 roleId) const;
    RoleData* getBattleRoleByID(u32 roleId) const;
    void removePartnerByID(int roleId);

    void addExp(u64 amount);  // to every role in battle
    u32 getLastSkill() const; // the code in the hero's highest battle slot, or 0

    void nerveUpgrade(u32 nerveCost, u32 goldCost, u32 pointsOpened); // as the server has done it

    // Enter what the smith has done to a worn piece, and take his silver, as far as there is any.
    package_equipment_t* findWornPiece(u32 key) const;
    void strengthenEquipment(u32 key, u32 silver, u32 levels);
    void upgradeEquipment(u32 key, u32 newKey, u32 itemId, u32 strengthenLevel);
    void announceForging();

    // What is paid for, and waits until he keeps it or does not.
    package_equipment_t washed; // a worn piece as it would be; without a key none waits
    void findWashed();          // with the first bag after a login
    std::optional<Training> trained;

    // The bag. Its maps go by the records' keys.

    using ItemMap = std::map<u32, package_item_t>;
    using EquipmentMap = std::map<u32, package_equipment_t>;

    i32 bagUsed = 0, bagCapacity = 0; // cells
    bool isBagFull() const { return ::isBagFull(u32(bagUsed), u32(bagCapacity)); }
    ItemMap bagItems; // consumables and boxes
    ItemMap bagStuff; // gems and materials
    ItemMap bagCards;
    EquipmentMap bagEquips;
    std::map<u32, package_book_t> bagBooks;
    i32 medicineCount = 0; // left in this battle

    u32 getItemCount(u32 itemId) const;
    std::optional<package_item_t> getFirstItem(u32 itemId) const;
    bool existMedicine(int /*kind*/) const { return false; }

    void setBagItems(const std::vector<package_item_t>& items);
    void setBagStuff(const std::vector<package_item_t>& items);
    void setBagCards(const std::vector<package_item_t>& items);
    void setEquips(const std::vector<package_equipment_t>& pieces);
    void setBagUniqueKungFu(const std::vector<package_book_t>& books);

    void increaseBag(package_item_t stack); // to the first cell from its key on that can take it
    void reduceBag(u32 key, u32 itemId, u32 count);
    void removeBagItemByID(int itemId); // one of them
    void addBagEquipItem(const package_equipment_t& piece);
    void removeBagEquipItem(u32 key);
    void addBagUniqueKungFuItem(const package_book_t& book);
    void removeBagUniqueKungFuItem(u32 key);

    // All equipment, in the bag and worn, as it was when the player last looked.
    EquipmentMap lastEquips;
    bool getHasLastEquips() const { return hasLastEquips; }
    void setHasLastEquips(bool taken) { hasLastEquips = taken; }
    void setLastEquips(); // unless they are taken already

    // The flying sword; its level and stars are the hero's.
    enum SwordState : u8 { swordWorn = 3, swordHidden = 4 }; // below these it is not yet obtained
    u8 swordState = 0;

    // Where the player is

    static constexpr u32 worldBossMap = 99, guildBossMap = 100;
    enum MapType : int { inTown, atWorldBoss, atGuildBoss };

    u32 curMapId = 0; // the town, also while he is away at a boss
    u32 prevMapId = 0;
    i32 worldBossMark = 0, guildBossMark = 0; // that map's id while he is there
    u32 battleMapId = 0;                      // where a battle returns to
    u32 bossPlayerCount = 0;

    u32 getCurCommunityID() const; // the town or the boss map
    void setCurCommunityID(u32 townId, int mapType);
    u32 getCurBattleCommunityID(); // the town, unless another was set
    void setCurBattleCommunityID(u32 townId) { battleMapId = townId; }

    FindTarget findTarget;
    bool hasTarget() const { return findTarget.mapId != -1; }
    void resetFindTarget();

    MissionChapter chapter; // at which the map and the lists of missions open
    void turnToChapterOf(const MissionConf_t& mission);

    // Other people

    using MessageStore = std::map<int, messageBody>; // by slot
    MessageStore globalMessages, friendMessages, unionMessages;
    std::map<int, int> friendMessageCounts; // unread, by the friend's user id
    std::map<u32, std::string> addressees;  // the names of those he writes to, by user id

    u32 inviteCodeUsed = 0; // not 0: an inviter's code was entered, and the friend window hides its tab

    const std::vector<friend_info_t>& getfriendList() const { return friendList; }
    void setfriendList(std::vector<friend_info_t> friends) { friendList = std::move(friends); }

    u32 guildId = 0; // 0: in none
    std::string guildName;
    u8 guildPost = 0; // 0 member, 1 deputy, 2 leader; 10 to 12: has just left
    u32 guildLeaveTime = 0;

    // Choices

    bool hiddenPlayer = false; // other players are not shown in town
    void setHiddenPlayer(bool hidden);

    std::map<int, int> noWarningFlags; // by the kind of reminder; 1: do not ask again
    void resetNoWarningFlags();

private:
    UserData();

    void refreshEnery();
    std::vector<PartnerData*> partnersInBattle() const;

    u32 yxb = 0, gold = 0, power = 0, prestige = 0, nerveValue = 0, starStoneExp = 0, redHearts = 0;
    i32 costGold = 0;
    u32 buyGold = 0, buyGoldSpec = 0;
    u16 vipLevel = 0;
    u32 energy = 0, maxEnergy = 0, buyEnergyCount = 0;
    i32 energyTime = 0;
    bool hasLastEquips = false;
    EquipmentMap allEquips() const; // in the bag and worn
    EquipmentMap equipsBeforeLogin;
    std::vector<friend_info_t> friendList;
};
