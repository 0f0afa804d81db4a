/*
 * Fills the panel with a skill or with a follower's card. setSkill() settles what the id means, as
 * the same number can belong to a partner and to a skill. showSkill() and showFollower() then
 * share showHeader(), and each sets the visibility of the details, so the panel can be filled
 * again with the other kind.
 */
#include "Community/Control/SkillTips.h"

#include "Controlls/ItemIcons.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSkillConf.h"
#include "ResourcesManager/SkillConf.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"

CCB_PANEL(SkillTips)

void SkillTips::setSkill(u32 id, int level, int index) {
    const PartnerConf_t* const partner = GameData::getPartnerConf(id);
    const SkillBaseConf_t* skill = GameData::getSkillConf(id);
    const std::vector<follower_info_t>& followers = UserDataEx::shareInstance()->followers;

    // The partner's own skill is shown for ofPartner, or whenever the id is not a skill. If the id
    // is both, ofHero keeps the skill found above, and other indexes count the followers from 1:
    // index 2 shows followers[1]. An index outside the list ends in the log line.
    if (partner && (!skill || index == ofPartner)) {
        skill = GameData::getPartnerSkillConf(partner->skillID);
    } else if (partner && index != ofHero) {
        if (index >= 1 && index <= std::ssize(followers)) return showFollower(followers[index - 1]);
        skill = nullptr;
    }
    if (skill) showSkill(*skill, level);
    else logLine("There is no skill %u (%d) to describe", id, index);
}

// Empty above the highest level.
static std::string effectOf(u32 skillId, u32 level) {
    using namespace LIB_FORMULA;
    using LocalLanguage::formatLocalString;
    // A skill with a configuration takes its text from the row of that level, and a missing row
    // gives an empty text. Others are described by formula, where the top level has to be checked
    // explicitly.
    if (GameData::getSkillConf(skillId)) {
        const SkillLevelBase_t* const row = GameData::getSkillConf(skillId, level);
        return row ? row->desc : "";
    }
    if (level > topFollowerSkill) return {};
    return formatLocalString("skilltip_2", int(get_follower_skill_blow(level))) + "\n" +
           formatLocalString("skilltip_3", int(get_follower_skill_trigger_probability(level)));
}

void SkillTips::showSkill(const SkillBaseConf_t& skill, int level) {
    // Asks for one level more; an empty answer means that the highest is reached, and a fixed text
    // takes its place.
    const std::string next = effectOf(skill.ID, level + 1);
    showHeader(formatText("skillicon/skillicon_%d.png", skill.ID), skill.name, level);
    effectLabel->text = effectOf(skill.ID, level);
    nextEffectLabel->text = next.empty() ? LocalLanguage::getLocalString("skill_12") : next;
    descriptionLabel->text = skill.desc;
    details->visible = true;
}

// The level is worked out from the follower's experience and the card's quarty.
void SkillTips::showFollower(const follower_info_t& follower) {
    const item* const card = GameData::getItem(follower.item_id);
    if (!card) return logLine("There is no card %u to describe", follower.item_id);
    showHeader(CommonUtility::getItemIcon(card->item_id),
               card->item_name,
               GameData::getFollowerLevelByExp(follower.exp, card->quarty));
    // Hides the effect texts, which may still be those of a skill shown before.
    details->visible = false;
}

void SkillTips::showHeader(const std::string& picture, const std::string& title, int level) {
    icon->setPicture(picture);
    nameLabel->text = title;
    levelLabel->text = formatText("Lv.%d", level);
}
