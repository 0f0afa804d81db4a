// What a star stone's tip shows and offers: one of the bag can be converted or worn, a worn one raised or
// taken off. Their hosts, which choose among the four, are in Control/StarStoneTips.h.
#include "Community/Control/PriceCheck.h"
#include "Community/Control/StarStoneTips.h"
#include "Community/Star/CCBStarEquip.h"
#include "Controlls/ButtonLooks.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/ItemConfig.h"
#include "UserData.h"
#include "Utility/CostFormulas.h"
#include "Utility/LocalLanguage.h"

namespace {

// The head that all four have.
class StarStoneTip : public LayoutPanel<StarStoneTip, Node> {
protected:
    void showStone(const item& shown, u32 key, u32 shownLevel, int priority) {
        stone = shown;
        stoneKey = key;
        setButtonPriorities(this, priority);
        Item->setPicture(formatText("item_%d.png", stone.item_id));
        LblName->text = stone.item_name;
        setLevel(shownLevel);
    }

    void setLevel(u32 reached) {
        level = reached;
        LblLevel->text = formatText("Lv.%d", level);
    }

    static void showLines(const Numbered<Label>& labels, const std::array<std::string, 2>& lines) {
        labels[0]->text = lines[0];
        labels[1]->text = lines[1];
    }

    void onClose() {
        if (auto* host = dynamic_cast<QzTips*>(getParent())) host->close();
        else removeFromParent();
    }

    OnlineManager& online = *OnlineManager::sharedManager();
    item stone;
    u32 stoneKey = 0, level = 1;

private:
    CCB_NODES(Sprite, Item)
    CCB_NODES(Label, LblName, LblLevel)
    CCB_SELECTORS(onClose)
};

// Star dust.
class CCBStarStoneConvertTips1 : public LayoutPanel<CCBStarStoneConvertTips1, StarStoneTip>,
                                 public StarStoneConvertPanel {
public:
    static constexpr auto layoutFile = "Star/StarStoneConvertTips1.ccbi";

    void setItem(const item& shown, u32 key, int shownLevel, int, bool, int, int priority) override {
        showStone(shown, key, shownLevel, priority);
        LblExp->text = UserData::getShortNum(LIB_FORMULA::get_star_ston_worth(stone, level));
    }

private:
    CCB_NODES(Label, LblExp)
    CCB_SELECTORS(onConvert)

    void onConvert() {
        online.userTransformStar(stoneKey);
        onClose();
    }
};

// Any other stone of the bag.
class CCBStarStoneConvertTips : public LayoutPanel<CCBStarStoneConvertTips, CCBStarStoneConvertTips1> {
public:
    static constexpr auto layoutFile = "Star/StarStoneConvertTips.ccbi";

    void setItem(const item& shown,
                 u32 key,
                 int shownLevel,
                 int freeSeat,
                 bool canWear,
                 int seatOfSameKind,
                 int priority) override {
        CCBStarStoneConvertTips1::setItem(
            shown, key, shownLevel, freeSeat, canWear, seatOfSameKind, priority);
        showLines(LblAttr, starAttributeLines(stone, level));
        seat = seatOfSameKind != 0 ? seatOfSameKind : freeSeat;
        BtnWear->visible = canWear;
        if (!canWear) BtnConvert->position.x = getContentSize().width / 2;
    }

private:
    CCB_NUMBERED(Label, LblAttr, 0, 1)
    CCB_NODES(Node, BtnConvert, BtnWear)
    CCB_SELECTORS(onWear)

    void onWear() {
        if (seat == CCBStarEquip::allTaken) post("REPLACE_STAR_STONE_NOTE", int(stoneKey));
        else if (seat == CCBStarEquip::allLocked) showLocalTip("starcalc_13");
        else online.userEquipStar(StarOperation::wear, stoneKey, seat);
        onClose();
    }

    int seat = CCBStarEquip::allLocked;
};

// A worn stone at its top level.
class CCBStarStoneUpgradeTips1 : public LayoutPanel<CCBStarStoneUpgradeTips1, StarStoneTip>,
                                 public StarStoneUpgradePanel {
public:
    static constexpr auto layoutFile = "Star/StarStoneUpgradeTips1.ccbi";

    void setItem(const item& shown, u32 key, int shownLevel, int wornAt, bool noRoom, int priority) override {
        showStone(shown, key, shownLevel, priority);
        seat = wornAt;
        bagFull = noRoom;
        setLvInfo();
    }

protected:
    virtual void setLvInfo() { showLines(LblAttrBefore, starAttributeLines(stone, level)); }

private:
    CCB_NUMBERED(Label, LblAttrBefore, 0, 1)
    CCB_SELECTORS(onDrop)

    void onDrop() {
        if (bagFull) return showLocalTip("starcalc_24");
        online.userEquipStar(StarOperation::takeOff, stoneKey, seat);
        onClose();
    }

    int seat = 0;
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
        return {ItemId::starExp, LIB_FORMULA::get_star_ston_upgrade_cost(stone, level)};
    }

    void setLvInfo() override {
        CCBStarStoneUpgradeTips1::setLvInfo();
        showLines(LblAttrAfter, nextStarAttributeLines(stone, level));
        if (level < LIB_FORMULA::topStarLevel) {
            LblExp->text = std::to_string(price().count);
            LblExp->color = canPay(price()) ? Colors::white : Colors::lightRed;
            return;
        }
        LblExp->text = LocalLanguage::getLocalString("starcalc_25");
        BtnUpgrade->setTitle(LocalLanguage::getLocalString("starcalc_21"), ControlButton::State::disabled);
        CommonUtility::setButtonEnableState(
            BtnUpgrade, false, "public/public_btn_gray.png", 22, {this, &CCBStarStoneUpgradeTips::onFullLv});
    }

    void onUpgrade() {
        if (canPay(price())) online.userUpgradeStar(stoneKey);
        else showLocalTip("starcalc_23");
    }

    void upgradeStar(const cli_user_upgrade_star_out* raised) {
        if (!raised || raised->star_key != stoneKey) return;
        setLevel(level + 1);
        setLvInfo();
    }

    void onFullLv() { showLocalTip("starcalc_22"); }
};

} // namespace

CCB_PANEL(CCBStarStoneConvertTips)
CCB_PANEL(CCBStarStoneConvertTips1)
CCB_PANEL(CCBStarStoneUpgradeTips)
CCB_PANEL(CCBStarStoneUpgradeTips1)
