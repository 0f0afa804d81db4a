// Small tables whose numbers can be followed by hand, a player who lives by them, and a journal of what his
// state announces.
#pragma once

#include "GameHooks.h"
#include "ResourcesManager/FollowerConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/LVConf.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/TableSlot.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/notifications.h"
#include "tests/gamedata/TableFiles.h"

#include <list>

// Notifications and calls to the rooms above, in the order in which they came.
class Journal : public Object {
public:
    // Signs up for the notifications listed here and replaces the hooks of the game with ones that
    // write lines. A notification missing from the list leaves no trace in the journal, so a test
    // of a new one has to add its name.
    Journal() {
        for (const char* name : {"SETUSERATTR_NOTE",
                                 "ATTRBITECHANGE_NOTE",
                                 "EXPCHANGE_NOTE",
                                 "LVCHANGE_NOTE",
                                 "EQUIPCHANGE_NOTE",
                                 "EQUIPMENT_CHANGE_NOTE",
                                 "BAGEQUIPCHANGE_NOTE",
                                 "BAGITEMCHANGE_NOTE",
                                 "BAGCARDCHANGE_NOTE",
                                 "BAGSTUFFCHANGE_NOTE",
                                 "BAGSIZECHANGE_NOTE",
                                 "HAS_DAILY_NOTE",
                                 "CURRENT_TASK_NOTE",
                                 "WANTED_TASK_FINISH_NODE",
                                 "USER_FINDROAD_NOTE",
                                 "CHANGEHIDDENPLAYER_NOTE"}) {
            // Catches the name by value: the loop variable is gone when the notification comes,
            // but the literal it points to is not.
            const auto write = [name](Journal* self, const Payload& news) {
                // An int or bool sent along follows the name, as in "LVCHANGE_NOTE 3" or
                // "HAS_DAILY_NOTE true". Any other payload leaves the bare name, so its content
                // goes unchecked.
                std::string& line = self->lines.emplace_back(name);
                if (const int* number = news.as<int>()) line += " " + std::to_string(*number);
                if (const bool* flag = news.as<bool>()) line += *flag ? " true" : " false";
            };
            observers.emplace_back(name, this, Callback<const Payload&>(this, write));
        }

        // The hooks set below refer to this journal's own lines, so they may be called only while
        // it lives.
        GameHooks& hooks = gameHooks();
        hooks.showTip = [this](const std::string& text) { lines.push_back("tip: " + text); };
        hooks.checkShowTaskTips = call("task tips");
        hooks.equipmentLvChange = call("strengthened");
        hooks.partnerExpChange = call("partner grew");
        hooks.requestBag = call("ask bag");
        hooks.requestTaskList = call("ask tasks");
        hooks.requestHidePlayer = call("ask hide");
        hooks.requestVillaInfo = call("ask villa");
    }

    // Empties the journal, so each look at it covers just what has come since the last one.
    std::vector<std::string> take() { return std::exchange(lines, {}); }

private:
    // One type for hooks that pass nothing and hooks that pass a number, which is appended to the
    // name. Its operators can be const and still write, because they change the list behind the
    // reference and not the Call.
    struct Call {
        void operator()() const { lines.push_back(name); }
        void operator()(i64 value) const { lines.push_back(name + " " + std::to_string(value)); }

        std::vector<std::string>& lines;
        std::string name;
    };
    Call call(const char* name) { return {lines, name}; }

    // Must stay ahead of the observers: members are destroyed in reverse order, so the observers
    // are gone before the lines they write to.
    std::vector<std::string> lines;
    std::list<Observer> observers;
};

// Gives each test a level table, a hero with a role and a journal. The members below are
// initialised before the constructor's body, so the journal already listens while tables are
// loaded and a derived fixture sets itself up.
class SmallWorld : public testing::Test {
protected:
    SmallWorld() {
        LocalLanguage::loadLocalString();
        // 120 levels of 100 experience each, which lets setLevel() reckon without looking at the
        // table.
        load(GameData::pLVConf, numbered(120, R"(<LEVEL LV="#" EXP="100"/>)"));
        hero->roleId = 1;
    }

    // Writes each table under the same name and reads it back at once, so a file lasts only until
    // the next call. A failed assertion leaves this function alone; the constructor that called it
    // goes on.
    template <class Table> static void load(TableSlot<Table>& table, const std::string& rows) {
        ASSERT_TRUE(table.load(writeTable("small", rows)));
    }

    // The numbers here are the ground for sums in the tests, so changing one means reckoning those
    // again. 60001 and 60002 share a partnerID: they are two cards of one partner, at levels 1 and
    // 2.
    static void loadGear() {
        load(GameData::pItemConfig, R"(<ITEMS_KIND>
            <ITEM item_id="40010" item_name="Blade" item_type="3" level="20" series="2" equip_fac="0.5"
                  base_hp="40" base_outatt="12.5" base_indef="4" base_crit="3"/>
            <ITEM item_id="20701" item_name="Ruby" item_type="104" level="1" effect="17" Position="1"/>
            <ITEM item_id="20702" item_name="Jade" item_type="106" level="1" effect="21" Position="1"/>
            <ITEM item_id="110001" item_name="Star" quarty="5" base_hp="30" base_outdef="4" addhurt="2"/>
            <ITEM item_id="70001" item_name="Tiger" item_type="1" life="10" outAtt="20"/>
            <ITEM item_id="70002" item_name="Crane" item_type="2" life="50" crit="10"/>
            <ITEM item_id="60001" item_name="Mei" level="1" quarty="2" quarty_fac="1" partnerID="1001"
                  helper="2,11,4,0,5"/>
            <ITEM item_id="60002" item_name="Elder Mei" level="2" quarty="2" quarty_fac="1" partnerID="1001"
                  helper="1,7"/>
        </ITEMS_KIND>)");
        load(GameData::pPartnerConfig, R"(
            <PARTNER ID="1001" resourceID="2001" aiID="31" name="Mei" level="1" skillID="1"
                     life="100" outAtt="20" inAtt="30" outDef="10" inDef="15" crit="5" toughness="8"
                     life_fac="2" outAtt_fac="1.5" inAtt_fac="1" outDef_fac="0.5" inDef_fac="0.25" crit_fac="1"
                     toughness_fac="0.75"/>)");
        load(GameData::pFollowerConfig, R"(
            <LEVEL LV="1" green_exp="100" life="10" outAttack="2" outDef="2" inAttack="3" inDef="4" crit="1"
                   toughness="1"/>
            <LEVEL LV="2" green_exp="200" life="20" outAttack="4" outDef="4" inAttack="6" inDef="8" crit="2"
                   toughness="2"/>
            <LEVEL LV="3" green_exp="0"/>)");
    }

    // Sets the least experience of that level: level 10 begins at 900. Levels run from 1 to 120,
    // as in the table.
    void setLevel(int level) { hero->setExp(100 * (level - 1)); }

    // Expects exactly these lines in this order and empties the journal. Without arguments it
    // demands that nothing was announced.
    template <class... Lines> void expectNews(const Lines&... lines) {
        EXPECT_THAT(journal->take(), testing::ElementsAre(lines...));
    }

    // Has to stand before ex and hero, which are read from it as the members are initialised in
    // order.
    UserData* const player = UserData::sharedInstance();
    UserDataEx* const ex = player->ex;
    HeroData* const hero = player->hero;
    const Ref<Journal> journal = new Journal;
};
