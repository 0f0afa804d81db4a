// What a star stone's tip shows and offers: one of the bag can be converted or worn, a worn one raised or
// taken off.
#include "Community/Star/StarStoneTips.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/StarStone.h"
#include "ResourcesManager/ItemConfig.h"

#include "Community/Control/PriceCheck.h"
#include "Community/Star/StarBagItem.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

// Dust is known by its shown name, so the item record and the text starcalc_7 must match letter
// for letter. StarStoneConvertTips::setStone picks its panel by this.
bool isStarDust(const item& stone) {
    return std::string(stone.item_name) == LocalLanguage::getLocalString("starcalc_7");
}
bool isStarShard(const item& stone) {
    return std::string(stone.item_name) == LocalLanguage::getLocalString("starcalc_8");
}

namespace {

// The head that all four have.
class StarStoneTip : public LayoutPanel<StarStoneTip, Node> {
protected:
    void showStone(const star_ston_info_t& shown) {
        // The copy comes first because record() looks up its item id. From then on the tip works
        // on its own copy, which upgradeStar raises.
        stone = shown;
        setButtonPriorities(this, Priority::itemTip);
        Item->setPicture(formatText("item_%d.png", stone.item_id));
        LblName->text = record().item_name;
        LblLevel->text = formatText("Lv.%d", stone.level);
    }

    const item& record() const { return *GameData::getItem(stone.item_id); }

    static void showLines(const Numbered<Label>& labels, const std::array<std::string, 2>& lines) {
        labels[0]->text = lines[0];
        labels[1]->text = lines[1];
    }

    void onClose() {
        // A tip inside a QzTips closes that host, one placed elsewhere removes only itself.
        // Callers do this last, as they still read the stone before it.
        if (auto* host = dynamic_cast<QzTips*>(getParent())) host->close();
        else removeFromParent();
    }

    OnlineManager& online = *OnlineManager::sharedManager();
    star_ston_info_t stone;

private:
    CCB_NODES(Sprite, Item)
    CCB_NODES(Label, LblName, LblLevel)
    CCB_SELECTORS(onClose)
};

// Star dust.
class CCBStarStoneConvertTips1 : public LayoutPanel<CCBStarStoneConvertTips1, StarStoneTip> {
public:
    static constexpr auto layoutFile = "Star/StarStoneConvertTips1.ccbi";

    // The seat is ignored here and matters only to the override, which setStone reaches through a
    // pointer to this class.
    virtual void setItem(const star_ston_info_t& shown, StarSeat) {
        showStone(shown);
        LblExp->text = UserData::getShortNum(LIB_FORMULA::get_star_ston_worth(record(), stone.level));
    }

private:
    CCB_NODES(Label, LblExp)
    CCB_SELECTORS(onConvert)

    void onConvert() {
        online.userTransformStar(stone.star_key);
        onClose();
    }
};

// Any other stone of the bag.
class CCBStarStoneConvertTips : public LayoutPanel<CCBStarStoneConvertTips, CCBStarStoneConvertTips1> {
public:
    static constexpr auto layoutFile = "Star/StarStoneConvertTips.ccbi";

    void setItem(const star_ston_info_t& shown, StarSeat offered) override {
        CCBStarStoneConvertTips1::setItem(shown, offered);
        showLines(LblAttr, starAttributeLines(record(), stone.level));
        seat = offered;
        // Without a seat to offer only the convert button is left, and it moves to the middle: in
        // a panel 300 wide to x 150.
        BtnWear->visible = seat.state != StarSeat::notOffered;
        if (!BtnWear->visible) BtnConvert->position.x = getContentSize().width / 2;
    }

private:
    CCB_NUMBERED(Label, LblAttr, 0, 1)
    CCB_NODES(Node, BtnConvert, BtnWear)
    CCB_SELECTORS(onWear)

    void onWear() {
        // With all seats taken nothing is sent yet: the note makes the equip page let the player
        // choose which worn stone to replace. Locked seats give a hint, and otherwise the stone
        // goes straight to the offered place. The tip closes in all three cases.
        if (seat.state == StarSeat::allTaken) post("REPLACE_STAR_STONE_NOTE", int(stone.star_key));
        else if (seat.state == StarSeat::allLocked) showLocalTip("starcalc_13");
        else online.userEquipStar(StarOperation::wear, stone.star_key, seat.place);
        onClose();
    }

    StarSeat seat;
};

// A worn stone at its top level.
class CCBStarStoneUpgradeTips1 : public LayoutPanel<CCBStarStoneUpgradeTips1, StarStoneTip> {
public:
    static constexpr auto layoutFile = "Star/StarStoneUpgradeTips1.ccbi";

    void setItem(const star_ston_info_t& shown, bool noRoom) {
        showStone(shown);
        bagFull = noRoom;
        // Virtual, so the upgrade panel adds its next level and price here as well.
        setLvInfo();
    }

protected:
    virtual void setLvInfo() { showLines(LblAttrBefore, starAttributeLines(record(), stone.level)); }

private:
    CCB_NUMBERED(Label, LblAttrBefore, 0, 1)
    CCB_SELECTORS(onDrop)

    void onDrop() {
        // A stone taken off needs a free square, so with a full bag the tip stays open and no
        // request is sent. bagFull was fixed when the tip opened.
        if (bagFull) return showLocalTip("starcalc_24");
        online.userEquipStar(StarOperation::takeOff, stone.star_key, stone.slot);
        onClose();
    }

    bool bagFull = false;
};

// Any other worn stone. It stays open while the stone is raised.
class CCBStarStoneUpgradeTips : public LayoutPanel<CCBStarStoneUpgradeTips, CCBStarStoneUpgradeTips1> {
public:
    static constexpr auto layoutFile = "Star/StarStoneUpgradeTips.ccbi";

private:
    CCB_NUMBERED(Label, LblAttrAfter, 0, 1)
    CCB_NODES(Label, LblExp)
    CCB_NODES(ControlButton, BtnUpgrade)
    CCB_SELECTORS(onUpgrade)
    CCB_OBSERVE("UPGRADE_STAR_NOTE", upgradeStar)

    item_unit_t price() const {
        // Worked out anew from the current level, so after each raise it gives the cost of the
        // next one.
        return {ItemId::starExp, LIB_FORMULA::get_star_ston_upgrade_cost(record(), stone.level)};
    }

    void setLvInfo() override {
        CCBStarStoneUpgradeTips1::setLvInfo();
        showLines(LblAttrAfter, nextStarAttributeLines(record(), stone.level));
        if (stone.level < LIB_FORMULA::topStarLevel) {
            LblExp->text = std::to_string(price().count);
            LblExp->color = canPay(price()) ? Colors::white : Colors::lightRed;
            return;
        }
        // setStone does not open this panel for a stone at the top, but raising one here can reach
        // it, so the same panel must then change to its final state.
        LblExp->text = LocalLanguage::getLocalString("starcalc_25");
        BtnUpgrade->setTitle(LocalLanguage::getLocalString("starcalc_21"), ControlButton::State::disabled);
        CommonUtility::setButtonEnableState(
            BtnUpgrade, false, "public/public_btn_gray.png", 22, {this, &CCBStarStoneUpgradeTips::onFullLv});
    }

    void onUpgrade() {
        // The level is not touched here. It rises in upgradeStar once the note confirms it.
        if (canPay(price())) online.userUpgradeStar(stone.star_key);
        else showLocalTip("starcalc_23");
    }

    void upgradeStar(const cli_user_upgrade_star_out* raised) {
        // The note may carry nothing or be about another stone, and then the shown level must
        // stay. Otherwise a stone of level 4 becomes 5 in the tip's own copy, and the redraw takes
        // level, attributes and price from that.
        if (!raised || raised->star_key != stone.star_key) return;
        ++stone.level;
        showStone(stone);
        setLvInfo();
    }

    void onFullLv() { showLocalTip("starcalc_22"); }
};

} // namespace

void StarStoneUpgradeTips::setStone(const star_ston_info_t& stone, bool bagFull) {
    CCBStarStoneUpgradeTips1* const panel = stone.level < LIB_FORMULA::topStarLevel
                                                ? CCBStarStoneUpgradeTips::create()
                                                : CCBStarStoneUpgradeTips1::create();
    if (host(panel)) panel->setItem(stone, bagFull);
}

void StarStoneConvertTips::setStone(const star_ston_info_t& stone, StarSeat seat, Node* icon) {
    setSelectFrame(icon, true);
    // Dust has no attribute lines and no wear button, so it takes the simpler panel.
    CCBStarStoneConvertTips1* const panel = isStarDust(*GameData::getItem(stone.item_id))
                                                ? CCBStarStoneConvertTips1::create()
                                                : CCBStarStoneConvertTips::create();
    if (host(panel)) panel->setItem(stone, seat);
}

CCB_PANEL(CCBStarStoneConvertTips)
CCB_PANEL(CCBStarStoneConvertTips1)
CCB_PANEL(CCBStarStoneUpgradeTips)
CCB_PANEL(CCBStarStoneUpgradeTips1)
