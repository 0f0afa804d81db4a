// The great bosses and the guild war.

#include "BattleScene/ResultPopups.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Controlls/LayoutPanel.h"
#include "Network/Messages/Boss.h"
#include "Network/Messages/Guild.h"
#include "ResourcesManager/GameData.h"
#include "Rules/BossRules.h"
#include "UserData.h"
#include "tools/gallery/SampleStage.h"

namespace {

// Listed from the highest harm to the lowest, the order of a ranking.
UList<simpl_rank_info_t> fighters() {
    return {{said("Cloud Sage"), 912'400},
            {said("Lady Frost"), 480'000},
            {said("Lone Goose"), 200'000},
            {said("Loud Han"), 96'300}};
}
UList<simpl_rank_info_t> guilds() {
    return {{said("Azure Summit"), 52'000}, {said("River Lanterns"), 8400}, {said("Idle Bamboo"), 120}};
}

// Guild and level are set before the window is made, so that it finds a player who may take part.
// The tag is routed before the window is shown; it lets one class serve several samples, as with
// guildWarPage2 and guildWarPage3.
void showWarWindow(SampleStage& stage, const char* name, kUIMenuTag tag) {
    UserData::sharedInstance()->guildId = 1;
    UserData::sharedInstance()->hero->setExp(GameData::getLVExp(BossRules::guildWarLevel));
    Node* const window = CCBDefine::createCCBNode(name);
    if (auto* const routed = dynamic_cast<RoutedPanel*>(window)) routed->onRouted(tag, 0);
    stage.show(window);
}

} // namespace

SAMPLE(WorldBossLayer) {
    // The numbers agree with each other: the boss has lost 4,000,000 - 2,311,300 = 1,688,700,
    // which is the sum of the four fighters' harm, and the player's own 200,000 equals the entry
    // of Lone Goose.
    stage.answer(Cmd::getBoss,
                 {.boss_kind = BossKind::world,
                  .max_hp = 4'000'000,
                  .hp = 2'311'300,
                  .own_harm = 200'000,
                  .own_silver = 5000,
                  .seconds = 412,
                  .player_count = 9,
                  .ranks = fighters()});
    stage.show(CCBDefine::createCCBNode("WorldBossLayer"));
}

SAMPLE(BossBattleResultLayer) {
    cli_user_world_boss_over_noti_out result = {BossKind::world, 4'000'000, 0, 3, 200'000, 100'000, 3000};
    // The last three entries fall from 200,000 to 100,000, while the first, with 80,000, stands
    // outside that order. The 100,000 and 3000 in the result above return in the entry of Lone
    // Goose.
    result.tops = {{{said("Loud Han"), 80'000, 2000},
                    {said("Cloud Sage"), 200'000, 5000},
                    {said("Lady Frost"), 150'000, 4000},
                    {said("Lone Goose"), 100'000, 3000}}};
    // The result is loaded once the popup is on the stage. If the panel made is of another class,
    // it is shown without one.
    if (auto* const popup =
            dynamic_cast<BossResultPopup*>(stage.show(CCBDefine::createCCBNode("BossBattleResultLayer"))))
        popup->loadData(result);
}

SAMPLE(CCBUnionWarActivityUILayer) { showWarWindow(stage, "CCBUnionWarActivityUILayer", MenuTag::guildWar); }
SAMPLE(CCBUnionWarRewardRankLayer) {
    showWarWindow(stage, "CCBUnionWarRewardRankLayer", MenuTag::guildWarRewards1);
}

SAMPLE(CCBUnionWarMainUILayer) { showWarWindow(stage, "CCBUnionWarMainUILayer", MenuTag::guildWarField); }

SAMPLE(GuildWarCitiesFallen) {
    // The answer has to be set before the window opens and sends its request. Fields not named
    // here keep their defaults. CCBUnionWarMainUILayer opens the same window without this answer.
    stage.answer(Cmd::getGuild, {{.war_attacks = 2, .war_progress = 100}});
    showWarWindow(stage, "CCBUnionWarMainUILayer", MenuTag::guildWarField);
}

SAMPLE(CCBUnionWarRankAndOtherUILayer) {
    stage.answer(Cmd::getGuildBoss,
                 {.state = BossRules::bossIsOut, .seconds_left = 412, .guild_ranks = guilds()});
    showWarWindow(stage, "CCBUnionWarRankAndOtherUILayer", MenuTag::guildWarPage2);
}

SAMPLE(GuildWarRewards) {
    // The shift binds before the or, so the third value is 65,538: a 1 above the low 16 bits and a
    // 2 within them.
    stage.answer(Cmd::getGuildBoss, {BossRules::rewardsWait, 0, 1 << 16 | 2, 3, guilds(), fighters()});
    showWarWindow(stage, "CCBUnionWarRankAndOtherUILayer", MenuTag::guildWarPage3);
}
