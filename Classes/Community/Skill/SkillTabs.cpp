/*
 * Fills the lists of attacks, ultimates and passive skills and passes on the player's choice. A
 * list finds its SkillRow children, joins their buttons to one QzGroup and turns a row's tag into
 * a skill id for the current hero. updateSkill reads level and configuration afresh and shows each
 * row as unknown, locked or learned, without touching the choice. Choosing goes through the group
 * to onSelectSkill, which needs delegate to be set beforehand. Attacks and ultimates share one
 * class, in which kind decides what a tag means.
 */
#include "Community/Skill/SkillTabs.h"

#include "Community/Control/PanelEffects.h"
#include "Community/Skill/ValuePromote.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "ResourcesManager/TutorialConfig.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

const HeroData& learner() { return *UserData::sharedInstance()->hero; }
// Ids are built from the hero and the skill's number: role 3 and number 2 give 3002.
int heroSkill(int number) { return learner().roleId * 1000 + number; }
std::string iconOfSkill(int skillId) { return formatText("skillicon/skillicon_%d.png", skillId); }

// One skill of a list: locked, or at its level, with an arrow when the player can afford the next.
class SkillRow : public LayoutPanel<SkillRow, Node> {
public:
    static constexpr auto layoutFile = "CCBSkillResource/SkillRow.ccbi";

    void join(QzGroup* group) {
        // The group reports the button, not the row, so the button must carry the skill's number
        // too.
        Button->tag = tag;
        group->addBtn(Button);
    }

    void choose(QzGroup* group) { group->btnTouch(Button); }

    void shine() {
        constexpr unsigned focusEffect = 23;
        place(Icon, EffectResource::spriteWithEffect(focusEffect, 5), Icon->getContentSize().centre());
    }

    void
    showLearned(const SkillConf_t& skill, const std::string& icon, int level, const std::string& remark) {
        show(icon, skill.name, formatLocalString("skill_level", level), false);
        LblRemark->text = remark;
        // Must follow show(), which hides the arrow. canPromoteSkill refuses level 0, so an open
        // passive skill not yet learned is judged as if at level 1.
        Arrow->visible = ValuePromote::canPromoteSkill(skill.ID, std::max(level, 1));
    }

    void showLocked(const SkillConf_t& skill, const std::string& icon, const std::string& condition) {
        show(icon, skill.name, condition, true);
        LblRemark->text = skill.desc;
    }

    void showUnknown() { show("public/mark_1.png", getLocalString("skill_unknown"), {}, false); }

private:
    CCB_NODES(QzSelectButton, Button)
    CCB_NODES(Sprite, Icon, Lock, Arrow)
    CCB_NODES(Label, LblName, LblLevel, LblRemark)

    void loadLayer() override { Arrow->runAction(PanelEffects::bobbing()); }

    // Rows are reused at each update, so the state of the lock, the grey icon, the arrow and the
    // colour is set every time; only showLearned may bring the arrow back.
    void show(const std::string& icon, const std::string& title, const std::string& level, bool locked) {
        constexpr Color lockedColor{255, 106, 85};
        Icon->setPicture(icon);
        Icon->grey = Lock->visible = locked;
        Arrow->visible = false;
        LblName->text = title;
        LblLevel->text = level;
        LblLevel->color = locked ? lockedColor : Colors::title;
    }
};

std::vector<SkillRow*> skillRowsIn(const Node* list) {
    std::vector<SkillRow*> rows;
    for (Node* child : list->getChildren())
        if (auto* row = dynamic_cast<SkillRow*>(child)) rows.push_back(row);
    return rows;
}

// A skill is taught with a step of the tutorial.
std::string unlockText(u32 step) {
    const TutorialConfig_t* const lesson = GameData::getTutorialConfByStep(step);
    return lesson ? lesson->opening() : "";
}

} // namespace

CCB_KIND(SkillRow)

int firstSuperSkill() { return learner().skills[0] ? int(learner().skills[0] / 1000) : heroSkill(100); }
// skills[0] packs id and level as id * 1000 + level: 1100005 is skill 1100 at level 5. An empty
// slot gives level 0, and firstSuperSkill then falls back to number 100 of the hero.
int superSkillLevel() { return int(learner().skills[0] % 1000); }

// Attacks

void CCBAttackSkillLayer::loadLayer() {
    // Rows of both lists join the same group; a tag alone doesn't tell them apart, so skillOf and
    // onSelectSkill rely on kind.
    for (const Node* list : std::array<Node*, 2>{NormalSkill, SuperSkill})
        for (SkillRow* row : skillRowsIn(list)) row->join(group);
    group->onSelect = {this, &CCBAttackSkillLayer::onSelectSkill};
}

int CCBAttackSkillLayer::skillOf(int number) const {
    // Ultimates run on from the first, which has number 1: if that is 1100, row 2 stands for 1101.
    return kind == normalSkills ? heroSkill(number) : firstSuperSkill() + number - 1;
}

void CCBAttackSkillLayer::setSkill(Kind shown) {
    // Must be set first, since updateSkill and setSkillFocus both pick their rows by it.
    kind = shown;
    NormalSkill->visible = kind == normalSkills;
    SuperSkill->visible = kind == superSkills;
    updateSkill();
    // The last skill is packed like skills[0]; the division drops its level and leaves the id.
    setSkillFocus(kind == normalSkills ? UserData::sharedInstance()->getLastSkill() / 1000
                                       : firstSuperSkill());
}

void CCBAttackSkillLayer::setSkillFocus(int skillId) {
    for (SkillRow* row : skillRowsIn(kind == normalSkills ? NormalSkill : SuperSkill))
        if (skillOf(row->tag) == skillId) row->choose(group);
}

void CCBAttackSkillLayer::updateSkill() {
    // Tutorial steps whose opening text a locked skill shows, by the row's number: tag 3 gives
    // index (3 - 1) % 4 = 2 and so step 12. The remainder keeps the index within the four entries.
    static constexpr u32 normalSteps[] = {0, 7, 12, 28}, superStep = 83;
    const bool isSuper = kind == superSkills;

    for (SkillRow* row : skillRowsIn(isSuper ? SuperSkill : NormalSkill)) {
        const int id = skillOf(row->tag);
        const int level = isSuper ? superSkillLevel() : learner().getSKillLv(id);
        const std::string icon = isSuper ? superSkillIcon : iconOfSkill(id);
        const SkillConf_t* const skill = GameData::getSkillConf(id);
        if (!skill) row->showUnknown();
        else if (level > 0) row->showLearned(*skill, icon, level, skill->desc);
        else
            row->showLocked(*skill, icon, unlockText(isSuper ? superStep : normalSteps[(row->tag - 1u) % 4]));
    }
}

void CCBAttackSkillLayer::onSelectSkill(Node* button) {
    if (!delegate) return;
    if (kind == normalSkills) delegate->selectIndex(skillOf(button->tag), true);
    else delegate->selectSupIndex(skillOf(button->tag), true);
}

// Passive skills

void CCBBuffSkillLayer::loadLayer() {
    for (SkillRow* row : skillRowsIn(this)) row->join(group);
    group->onSelect = {this, &CCBBuffSkillLayer::onSelectSkill};
}

void CCBBuffSkillLayer::setSkill() {
    // Rows are filled before one is chosen, so the choice falls on a row that already shows its
    // skill.
    updateSkill();
    if (auto* first = getChildByTag<SkillRow>(firstNumber)) first->choose(group);
}

void CCBBuffSkillLayer::setSkillFocus(int skillId) {
    // Turns an id back into a tag: for role 2, skill 2008 becomes 8. An id of another hero
    // normally finds no row, and the choice stays as it is.
    auto* const row = getChildByTag<SkillRow>(skillId - heroSkill(0));
    if (!row) return;
    row->choose(group);
    row->shine();
}

void CCBBuffSkillLayer::updateSkill() {
    for (SkillRow* row : skillRowsIn(this)) {
        const int id = heroSkill(row->tag), level = learner().getSKillLv(id);
        const SkillConf_t* const skill = GameData::getSkillConf(id);
        // The remark describes the level to come. Levels 0 and 1 both look up the row of level 2,
        // in line with the arrow in showLearned.
        const SkillLevel_t* const next = GameData::pSkillConf->getSkillLevel(id, std::max(level, 1) + 1);
        if (!skill) row->showUnknown();
        else if (learner().getLV() < skill->LEVEL)
            row->showLocked(*skill, iconOfSkill(id), formatLocalString("skill_open", skill->LEVEL));
        else row->showLearned(*skill, iconOfSkill(id), level, getBuffDesc(next, level > 0));
    }
}

// Names the first bonus in the list that is not zero; later ones are ignored, so the order
// matters. For a skill not yet learned the row still picks the text, but the number shown is 0. A
// null row, past the last level, gives an empty text.
std::string CCBBuffSkillLayer::getBuffDesc(const SkillLevel_t* row, bool learned) {
    if (!row) return {};
    const SkillLevelBase_t& gives = row->base;
    const std::pair<const char*, u32> bonuses[] = {{"skill_1", gives.AddhurtValue},
                                                   {"skill_2", gives.ReducehurtValue},
                                                   {"skill_3", gives.CritPrecent},
                                                   {"skill_4", gives.HPValue},
                                                   {"skill_5", gives.InAttackValue},
                                                   {"skill_6", gives.OutAttackValue},
                                                   {"skill_7", gives.InDefValue}};
    for (const auto& [textKey, value] : bonuses)
        if (value != 0) return formatLocalString(textKey, learned ? value : 0);
    return {};
}

void CCBBuffSkillLayer::onSelectSkill(Node* button) {
    if (delegate) delegate->selectIndex(heroSkill(button->tag), true);
}
