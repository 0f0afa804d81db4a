// The guild's skills: lasting bonuses, learned one after the other for contribution and power. Each level of
// the guild opens a tier of five pages.
#include "Community/Control/QzTips.h"
#include "Community/MenuTag.h"
#include "Community/Union/GuildWindow.h"
#include "Controlls/ButtonHolder.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzListScrollView.h"
#include "Controlls/QzTopLayer.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/GuildSkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/EquipAttribute.h"
#include "UserData.h"
#include "Utility/Bits.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

namespace {

// Shows the guild's skills on 45 pages, nine tiers of five, and lets the player learn them. The
// functions at the top turn a page into skill ids and the hero's bits into a status; a panel draws
// one page and keeps its chosen place, and the layer scrolls the panels and shows what the choice
// costs and brings. Each choice in a panel comes back through onSelection to showSelection. A
// learned skill goes the same way: the panel refreshes, chooses again, and so renews the layer's
// texts.
constexpr int pagesATier = 5, guildSkillPages = 9 * pagesATier;

// Pages count from 0 and tiers from 1: pages 0 to 4 are tier 1, page 5 opens tier 2, and page 44
// is in tier 9. The result can be compared directly with the guild's level.
constexpr int tierOfPage(int page) { return page / pagesATier + 1; }

// Every tier has as many as the first.
int skillsOnPage(int page) {
    const std::vector<int>& counts = GameData::pGuildSkillConf->getPageCounts();
    // Page 7 takes the third count, as page 2 does. A page without a count has no skills, so the
    // loops over its places do nothing.
    return page % pagesATier < std::ssize(counts) ? counts[page % pagesATier] : 0;
}

// An id is the tier times 100 plus the skill's number within the tier, counted from 1 across its
// pages. If the first two pages hold 8 and 10 skills, page 7, the third of tier 2, begins at 201 +
// 8 + 10 = 219. The skills of a tier must therefore stay below a hundred.
int firstSkillOfPage(int page) {
    int id = tierOfPage(page) * 100 + 1;
    for (int before = page - page % pagesATier; before < page; ++before) id += skillsOnPage(before);
    return id;
}

bool isLearned(int skillId) {
    const GuildSkill_t* const skill = GameData::getGuildSkillData(skillId);
    // The index counts from 1 and the bits from 0, so index 1 is bit 0. An id without a table
    // entry counts as not learned.
    return skill && hasBit(UserData::sharedInstance()->hero->guildSkillBits, skill->index - 1);
}

enum class eUnionSkillStatus { locked = 1, learnable, learned };

eUnionSkillStatus statusOf(const GuildSkill_t& skill) {
    if (isLearned(skill.ID)) return eUnionSkillStatus::learned;
    // A 0 is an unused slot and asks for nothing, so a skill with only zeros can be learned from
    // the start. A named skill that has no table entry keeps this one locked.
    const bool prepared =
        std::ranges::all_of(skill.preSkill, [](int id) { return id == 0 || isLearned(id); });
    return prepared ? eUnionSkillStatus::learnable : eUnionSkillStatus::locked;
}

// A skill raises one attribute.
struct GuildBonus {
    EquipAttributeType_t kind;
    // Goes into the name of the skill's picture, as in Union/skill_hp.png.
    const char* look;
    int value;

    std::string name() const { return attrcal::EquipAttribute::getTypeName(kind); }
};

GuildBonus bonusOf(const GuildSkill_t& skill) {
    const GuildBonus bonuses[] = {{attrHp, "hp", skill.HpValue},
                                  {attrInAttack, "in_attack", skill.InAttackValue},
                                  {attrInDefence, "in_defence", skill.InDefValue},
                                  {attrOutAttack, "out_attack", skill.OutAttackValue},
                                  {attrOutDefence, "out_defence", skill.OutDefValue},
                                  {attrCrit, "crit", skill.CritValue},
                                  {attrToughness, "toughness", skill.ToughnessValue}};
    // The first positive value in the order above wins, should a skill have several.
    const auto* const given = std::ranges::find_if(bonuses, [](GuildBonus bonus) { return bonus.value > 0; });
    // A skill without any positive value yields health with 0, so callers need no test for a
    // missing bonus.
    return given == std::end(bonuses) ? GuildBonus{attrHp, "hp", 0} : *given;
}

// The page with the skill that follows the last one learned, as far as he has learned without a wide gap.
int openingPage() {
    const auto& bits = UserData::sharedInstance()->hero->guildSkillBits;
    int highest = 0;
    // Stops at the first empty byte, so a skill learned beyond such a gap does not count. The
    // lowest bit comes first: bytes 255, 3, 0 give 8 at first and then 8 + 2 = 10.
    for (int byte = 0; byte < std::ssize(bits) && bits[byte] != 0; ++byte)
        highest = 8 * byte + std::bit_width(bits[byte]);

    int page = 0;
    // Capped at the size of the table, so a player who has learned everything gets the page of the
    // last skill. The loop then takes off page after page: with 8 and 10 skills on the first two,
    // skill 11 leaves 3 after page 0 and nothing after page 1, so page 1 opens. This counts on the
    // indexes following the order of the pages.
    int next = std::min<int>(highest + 1, GameData::pGuildSkillConf->getGuildSkillVec().size());
    while (page + 1 < guildSkillPages && (next -= skillsOnPage(page)) > 0) ++page;
    return page;
}

// One page. In its layout the skill at place i has the tag 201 + i, and the line to it from place p has
// 10101 + 100 * p + i.
class CCBUnionSkillPanel : public LayoutPanel<CCBUnionSkillPanel, Node> {
public:
    // Five layouts serve every tier: page 7 loads UnionSkillPanel3 and names tier 2 in its title.
    // Returns null if the layout yields no panel.
    static CCBUnionSkillPanel* ofPage(int page) {
        CCBUnionSkillPanel* const panel =
            create(formatText("Union/UnionSkillPanel%d.ccbi", page % pagesATier + 1));
        if (!panel) return nullptr;
        // Must be set before refresh, which reads from the tag which skills belong here. The layer
        // also finds its panel by this tag.
        panel->tag = page;
        panel->LblSkillName->text = getLocalString(formatText("unionskill_desc_%02d", tierOfPage(page))) +
                                    LocalLanguage::formatLocalString("unionskill_6", page % pagesATier + 1);
        panel->refresh();
        return panel;
    }

    // Called after each choice, by touch or by refresh. During the refresh in ofPage it is not yet
    // set, so the layer calls showSelection itself once its panels stand.
    Callback<> onSelection;

    const GuildSkill_t* selectedSkill() const {
        // The place is 0 at first even on a page without skills, so it is checked against the
        // count here.
        return selected < skillsOnPage(tag) ? skillAt(selected) : nullptr;
    }

    // What is learned has its colours, and so have the lines that lead on from it. The first that can be
    // learned is chosen.
    void refresh() {
        std::optional<int> firstLearnable;
        for (int place = 0; place < skillsOnPage(tag); ++place) {
            const GuildSkill_t* const skill = skillAt(place);
            if (!skill) continue;
            showSkill(place, *skill);
            if (!firstLearnable && statusOf(*skill) == eUnionSkillStatus::learnable) firstLearnable = place;

            // Every pair is tried, though a layout draws only some of the lines. The one from
            // place 2 to place 5 has the tag 10101 + 200 + 5 = 10306, and it stays grey until the
            // skill at place 2 is learned.
            for (int from = 0; from < skillsOnPage(tag); ++from)
                if (auto* line = sprBg->getChildByTag<Sprite>(firstLineTag + 100 * from + place))
                    line->grey = !isLearned(firstSkillOfPage(tag) + from);
        }
        // With nothing to learn on this page the former choice stays. After a skill has been
        // learned, this moves the choice on to the first one now open.
        select(firstLearnable.value_or(selected));
    }

private:
    static constexpr int firstIconTag = 201, firstLineTag = 10101, pictureTag = 100, captionTag = 101;

    CCB_NODES(Node, sprBg)
    CCB_NODES(Label, LblSkillName)
    CCB_SELECTORS(onSkill)

    const GuildSkill_t* skillAt(int place) const {
        return GameData::getGuildSkillData(firstSkillOfPage(tag) + place);
    }

    void showSkill(int place, const GuildSkill_t& skill) {
        const Node* const icon = sprBg->getChildByTag(firstIconTag + place);
        if (!icon) return;
        // Picture and caption are each optional in the layout; one that is not there is passed
        // over.
        if (auto* picture = icon->getChildByTag<Sprite>(pictureTag)) {
            picture->setPicture(formatText("Union/skill_%s.png", bonusOf(skill).look));
            picture->grey = !isLearned(skill.ID);
        }
        if (auto* caption = icon->getChildByTag<Label>(captionTag))
            caption->text = formatText("%s +%d", bonusOf(skill).name(), bonusOf(skill).value);
    }

    // Works because the layout tags each icon with 201 plus its place: 204 chooses place 3.
    void onSkill(Node* icon) { select(icon->tag - firstIconTag); }

    void select(int place) {
        constexpr unsigned ripples = 35;
        selected = place;
        // The old mark goes first, so that at most one skill on the page carries it.
        if (mark) mark->removeFromParent();
        // The parameter hides the function of the same name, hence the :: in front of place.
        if (Node* icon = sprBg->getChildByTag(firstIconTag + place))
            mark = ::place(icon,
                           EffectResource::spriteWithEffect({.id = ripples, .loop = true, .speed = 2}),
                           icon->getContentSize().centre());
        // Told even if the layout has no icon at this place, since the choice has changed all the
        // same.
        onSelection();
    }

    int selected = 0;
    // Weak, because the mark belongs to the icon it was added to; once the icon is gone there is
    // nothing left to remove.
    Weak<Node> mark;
};

class CCBUnionSkillLayer : public LayoutPanel<CCBUnionSkillLayer, GuildWindow>, public QzScrollDelegate {
public:
    static constexpr auto layoutFile = "Union/CCBUnionSkill.ccbi";

private:
    CCB_NODES(Node, listNodeBg)
    CCB_NODES(Label, lblUnionLv, lblUnionDonation, lblPowerCount)
    CCB_NODES(Label, curBonusLbl, nextBonusValueLbl, requiredLevelLbl, requiredDonationLbl, requiredPowerLbl)
    CCB_NODES(Label, lifeLbl, outerAtkLbl, outerDefLbl, innerAtkLbl, innerDefLbl, criticalLbl, toughnessLbl)
    CCB_NODES(ControlButton, btnActivate)
    CCB_SELECTORS(onLeft, onRight, onActivate, onDonate)
    CCB_OBSERVE("UNION_SKILL_LEARN_SUCC", onLearned)
    CCB_RENEW(showSelection())

    void loadLayer() override;
    void onLeft() { turnTo(page - 1); }
    void onRight() { turnTo(page + 1); }
    void turnTo(int wanted);
    void scrollViewIndex(int reached) override;
    void showPage(int shown);
    // Found by its tag, the page number. Null if that page's panel could not be made, so callers
    // test it. Needs pageView, which loadLayer sets.
    CCBUnionSkillPanel* shownPanel() const {
        return pageView->getContainer()->getChildByTag<CCBUnionSkillPanel>(page);
    }
    const GuildSkill_t* selectedSkill() const {
        return shownPanel() ? shownPanel()->selectedSkill() : nullptr;
    }

    void showSelection();
    void showSums();
    const char* obstacleTo(const GuildSkill_t& skill) const;
    void onActivate();
    void onLearned();
    void onDonate() { GuildViews::open(MenuTag::guildDonations); }

    const UserData& user = *UserData::sharedInstance();
    QzListScrollView* pageView = nullptr;
    int page = 0;
};

// The pages

void CCBUnionSkillLayer::loadLayer() {
    GuildWindow::loadLayer();
    const Size size = listNodeBg->getContentSize();
    Node* const pages = Node::create();
    // As wide as all 45 pages, though no more than three are filled at a time, so that the whole
    // range can be scrolled.
    pages->setContentSize({size.width * guildSkillPages, size.height});
    pageView = listNodeBg->addChild(
        QzHorizeListScrollView::create(0, guildSkillPages, size.width, buttonPriority - 1, size, pages));
    pageView->scrollDelegate = this;
    pageView->setListIndex(openingPage(), false);
    // Calls showPage rather than scrollViewIndex, so that opening the window brings no tip about
    // the guild's level.
    showPage(openingPage());
}

void CCBUnionSkillLayer::turnTo(int wanted) {
    if (wanted < 0 || wanted >= guildSkillPages) return;
    pageView->setListIndex(wanted, true);
    // Called here directly, so that panel and texts change with the button press and do not wait
    // for the scrolling.
    scrollViewIndex(wanted);
}

void CCBUnionSkillLayer::scrollViewIndex(int reached) {
    // A tip and no more: the page can be looked at, while obstacleTo keeps its skills from being
    // learned. A guild of level 3 gets the tip from page 15 on, the first of tier 4.
    if (user.ex->getUnionLevel() < tierOfPage(reached)) showLocalTip("unionskill_7");
    showPage(reached);
}

// Only this page exists, and the two that a finger can pull in.
void CCBUnionSkillLayer::showPage(int shown) {
    // Set first, because showSelection at the end looks up the panel by this number.
    page = shown;
    Node* const pages = pageView->getContainer();
    // Every panel is made anew on a turn, so a neighbour comes with its current state, and a
    // choice made by hand on a page is not kept.
    pages->removeAllChildren();
    // Cut off at both ends: page 0 gets 0 and 1, page 44 gets 43 and 44.
    for (int near = std::max(page - 1, 0); near <= std::min(page + 1, guildSkillPages - 1); ++near) {
        CCBUnionSkillPanel* const panel = pages->addChild(CCBUnionSkillPanel::ofPage(near));
        if (!panel) continue;
        panel->position.x = listNodeBg->getContentSize().width * near;
        panel->onSelection = {this, &Self::showSelection};
        setButtonPriorities(panel, buttonPriority);
    }
    showSelection();
}

// The chosen skill

void CCBUnionSkillLayer::showSelection() {
    // Before the return below, because standing and sums are to be shown even when no skill is
    // chosen.
    showSums();
    const GuildSkill_t* const skill = selectedSkill();
    btnActivate->visible = skill != nullptr;
    if (!skill) return;

    const bool learned = isLearned(skill->ID);
    curBonusLbl->text = learned ? getLocalString("unionskill_12") : bonusOf(*skill).name();
    nextBonusValueLbl->text = learned ? "" : formatText("+%d", bonusOf(*skill).value);

    // Having exactly what is needed is enough, as in obstacleTo. Both amounts are widened to i64,
    // so signed and unsigned numbers are not mixed in the comparison.
    const auto showNeed = [](Label* label, i64 needed, i64 held) {
        label->text = std::to_string(needed);
        label->color = held < needed ? Colors::lightRed : Colors::white;
    };
    showNeed(requiredLevelLbl, skill->guild_level, user.ex->getUnionLevel());
    showNeed(requiredDonationLbl, skill->tribute, user.ex->contribution);
    showNeed(requiredPowerLbl, skill->costPower, user.getPower());

    // A grey button still answers, to say why.
    const char* const look = obstacleTo(*skill) ? "public/public_btn_gray.png" : "public/public_btn_red.png";
    btnActivate->setBackground(look);
    // The pressed state gets the same picture, so a grey button does not change its look under the
    // finger.
    btnActivate->setBackground(look, ControlButton::State::highlighted);
}

void CCBUnionSkillLayer::showSums() {
    lblUnionLv->text = std::to_string(user.ex->getUnionLevel());
    lblUnionDonation->text = std::to_string(user.ex->contribution);
    lblPowerCount->text = UserData::getShortNum(user.getPower());

    // Summed up again before the values are read, so that a skill just learned is already counted.
    user.hero->sumAllUnionSkillAttributes();
    const HeroUnionSkillAttrConf_t& sums = user.hero->unionSkillAttr;
    lifeLbl->text = std::to_string(sums.hp);
    outerAtkLbl->text = std::to_string(sums.outAttack);
    outerDefLbl->text = std::to_string(sums.outDefence);
    innerAtkLbl->text = std::to_string(sums.inAttack);
    innerDefLbl->text = std::to_string(sums.inDefence);
    criticalLbl->text = std::to_string(sums.crit);
    toughnessLbl->text = std::to_string(sums.toughness);
}

// The key of the text that says why he cannot learn it; null when he can.
const char* CCBUnionSkillLayer::obstacleTo(const GuildSkill_t& skill) const {
    // The order decides which reason is given when several hold: the guild's level, then already
    // learned, then missing earlier skills, and the cost last. showSelection takes the button's
    // look from the same answer, so look and reason agree.
    if (user.ex->getUnionLevel() < skill.guild_level) return "unionskill_8";
    if (statusOf(skill) == eUnionSkillStatus::learned) return "unionskill_11";
    if (statusOf(skill) == eUnionSkillStatus::locked) return "unionskill_10";
    const bool canAfford =
        i64(user.getPower()) >= skill.costPower && i64(user.ex->contribution) >= skill.tribute;
    return canAfford ? nullptr : "unionskill_9";
}

void CCBUnionSkillLayer::onActivate() {
    const GuildSkill_t* const skill = selectedSkill();
    if (!skill) return;
    // Tested again at the press, because level, contribution and power may have changed since the
    // button was drawn.
    if (const char* const obstacle = obstacleTo(*skill)) GuildViews::inform(obstacle);
    else OnlineManager::sharedManager()->userLearnNewUnionSkill(skill->ID);
}

void CCBUnionSkillLayer::onLearned() {
    // This is enough for the layer's texts too, since the refresh ends in a choice, which calls
    // showSelection. The neighbours are made anew when the page is turned.
    if (shownPanel()) shownPanel()->refresh();
}

} // namespace

CCB_PANEL(CCBUnionSkillLayer)
