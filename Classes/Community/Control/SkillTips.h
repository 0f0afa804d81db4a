// The tip of a skill: what it does at this level and at the next. It can be filled again for another.
#pragma once

#include "Community/Control/QzTips.h"
#include "Controlls/LayoutPanel.h"

struct SkillBaseConf_t;

class SkillTips : public LayoutPanel<SkillTips, QzTips> {
public:
    static constexpr auto layoutFile = "Tips/SkillTips.ccbi";

    // Partners and the heroes' skills share numbers. Where an id is both, the index tells what is meant: the
    // partner's skill, the hero's, or from 1 on the card of that one of the player's followers.
    static constexpr int ofPartner = 0, ofHero = -1;
    void setSkill(u32 id, int level, int index);

private:
    CCB_NODES(Sprite, icon)
    CCB_NODES(Node, details)
    CCB_NODES(Label, nameLabel, levelLabel, effectLabel, nextEffectLabel, descriptionLabel)

    void showSkill(const SkillBaseConf_t& skill, int level);
    void showFollower(const follower_info_t& follower);
    void showHeader(const std::string& picture, const std::string& title, int level);
};
