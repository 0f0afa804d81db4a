// The skill window's two lists: what the hero strikes with, and what strengthens him all the time.
#pragma once

#include "Controlls/ButtonHolder.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/QzGroup.h"
#include "Rules/HeroFormulas.h"

struct SkillLevel_t;

// Hears which skill the player has chosen.
class SkillDelegate {
public:
    virtual void selectIndex(int skillId, bool animate) = 0;
    virtual void selectSupIndex(int skillId, bool animate) = 0; // an ultimate

protected:
    virtual ~SkillDelegate() = default;
};

// The hero has one level for all his ultimates.
int firstSuperSkill();
int superSkillLevel();
inline constexpr auto superSkillIcon = "skillicon/skillicon_1900.png";

// A list's rows are the children of its layout that have a skill's number as their tag.
class SkillTab : public ButtonHolder {
public:
    Weak<SkillDelegate> delegate;

    virtual void updateSkill() = 0;
};

class CCBAttackSkillLayer : public LayoutPanel<CCBAttackSkillLayer, SkillTab> {
public:
    static constexpr auto layoutFile = "CCBSkillResource/CCBAttackSkillLayer.ccbi";
    enum Kind { normalSkills = 1, superSkills };

    void setSkill(Kind shown);       // and chooses the newest skill, or the first ultimate
    void setSkillFocus(int skillId); // one that is not shown changes nothing
    void updateSkill() override;

private:
    CCB_NODES(Node, NormalSkill, SuperSkill)

    void loadLayer() override;
    void onSelectSkill(Node* button);
    int skillOf(int number) const;

    Kind kind = normalSkills;
    const Ref<QzGroup> group = QzGroup::create();
};

class CCBBuffSkillLayer : public LayoutPanel<CCBBuffSkillLayer, SkillTab> {
public:
    static constexpr auto layoutFile = "CCBSkillResource/CCBBuffSkillLayer.ccbi";
    static constexpr int firstNumber = LIB_FORMULA::firstPassiveSlot;

    void setSkill();                 // chooses the first
    void setSkillFocus(int skillId); // likewise, and lets it shine
    void updateSkill() override;

private:
    void loadLayer() override;
    void onSelectSkill(Node* button);
    static std::string getBuffDesc(const SkillLevel_t* row, bool learned);

    const Ref<QzGroup> group = QzGroup::create();
};
