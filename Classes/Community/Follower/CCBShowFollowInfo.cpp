// What a follower's card is worth: at level 1 and at its top level, or beside the card that it can become. It
// is the tip of every card and fragment, and closes at any touch.
#include "Community/Follower/FollowerViews.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzTopLayer.h"
#include "Global.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSkillConf.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "Utility/LocalLanguage.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;

// A negative betterId has the two columns show one card at level 1 and at its top level; otherwise
// they show two cards, each at its own top level. Name, picture and skill come from the right-hand
// card in both cases.
class CCBShowFollowInfo : public LayoutPanel<CCBShowFollowInfo, GrayLayer>, public FollowerInfoPopup {
public:
    static constexpr auto layoutFile = "CCBHeroResource/ShowFollowerInfoLayer.ccbi";

    // `betterId` is the card to compare with, or negative.
    void setItem(int itemId, int betterId) override {
        // Both lookups and the partner check come before the first change to a label, so an id
        // that leads to no card or partner leaves the popup as it was loaded.
        const item* const left = GameData::getItem(u32(itemId));
        const item* const right = betterId < 0 ? left : GameData::getItem(u32(betterId));
        const PartnerConf_t* const partner = right ? partnerOfCard(right->item_id) : nullptr;
        if (!left || !partner) return;
        // A later press on the skill reads this id, so it must name the card whose skill is shown
        // here.
        cardId = right->item_id;

        const u32 top = GameData::getFollowerMaxLv(right->quarty);
        LblName->text = right->item_name;
        if (Node* const card =
                LeftCard->addChild(CommonUtility::createFollowerCardIcon(right->item_id, int(top), 1, true)))
            card->removeChildByTag(skillIconOfCard);

        const u32 leftLevel = betterId < 0 ? 1 : GameData::getFollowerMaxLv(left->quarty);
        LowLvlLab->text = betterId < 0 ? formatLocalString("txt_new_show_attribute", 1) : starTitle(*left);
        HightLvlLab->text =
            betterId < 0 ? formatLocalString("txt_new_show_attribute", top) : starTitle(*right);
        showColumn(FirstAttribute, fightPt1, left->item_id, leftLevel);
        showColumn(HightestAttribute, fightPt2, right->item_id, top);
        showSkill(*partner);
    }

private:
    static constexpr int skillIconOfCard = 101;

    CCB_NODES(Node, LeftCard)
    CCB_NODES(Label, LblName, LowLvlLab, HightLvlLab, fightPt1, fightPt2, LblSkill)
    CCB_NODES(AttributeRows, FirstAttribute, HightestAttribute)
    CCB_NODES(QzButton, nodeskill1)
    CCB_NODES(Label, nextDamageBoostLbl_l, nextDamageBoostLbl_r, nextProbabilityLbl_l, nextProbabilityLbl_r)
    CCB_SELECTORS(showSkillTips)

    void loadLayer() override { touch(Priority::itemTip, Priority::itemTip - 1); }
    void touchEnded(const Touch&) override { removeFromParent(); }
    void showSkillTips() { showSkillOfCard(cardId); }

    // Stars begin above the last colour; a card without any goes by its name.
    static std::string starTitle(const item& card) {
        // One test covers both ends. Quality 6 gives index 0, the first numeral; quality 5 gives
        // -1, which wraps to 4294967295 as a u32, fails the size check and falls back to the name.
        const u32 stars = u32(card.quarty - 6);
        if (stars >= Global::_str_chinese_numerral.size()) return card.item_name;
        return formatLocalString("x_star_full_title", Global::_str_chinese_numerral[stars]);
    }

    void showColumn(AttributeRows* rows, Label* fightPoints, u32 shownId, u32 level) {
        // The array must start at zero, since the rule adds to what it already holds; assistsFrom
        // relies on the same thing to sum several helpers.
        AttrArray lent{};
        get_follower_assist_attrs(shownId, level, lent);
        rows->show(followerRows(attributesOfCard(shownId, level), lent, shownId));
        // Both columns use skill level 1, so their points differ only by card and level.
        fightPoints->text = formatLocalString(
            "follower_level_and_points", level, getBattleFollowerFightPoint(shownId, level, 1));
    }

    void showSkill(const PartnerConf_t& partner) {
        nodeskill1->setImage(formatText("skillicon/skillicon_%d.png", partner.skillID));
        // If the skill has no configuration, the label keeps its earlier text while the picture
        // and the percentages are still set.
        if (const PartnerSkillConf_t* const skill = GameData::getPartnerSkillConf(u32(partner.skillID)))
            LblSkill->text = skill->name;
        // The cast drops the fraction, so 12.9 would read 12%. The left labels take skill level 1
        // and the right ones topFollowerSkill; the partner is not passed, so the figures do not
        // depend on the card.
        nextDamageBoostLbl_l->text = formatText("%d%%", int(get_follower_skill_blow(1)));
        nextDamageBoostLbl_r->text = formatText("%d%%", int(get_follower_skill_blow(topFollowerSkill)));
        nextProbabilityLbl_l->text = formatText("%d%%", int(get_follower_skill_trigger_probability(1)));
        nextProbabilityLbl_r->text =
            formatText("%d%%", int(get_follower_skill_trigger_probability(topFollowerSkill)));
    }

    u32 cardId = 0;
};

CCB_PANEL(CCBShowFollowInfo)
