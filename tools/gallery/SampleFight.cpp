#include "tools/gallery/SampleFight.h"

#include "BattleScene/BattleCacheManager.h"
#include "BattleScene/BattleEntry.h"
#include "BattleScene/BattleLayer.h"
#include "BattleScene/HeroSprite.h"
#include "BattleScene/SportLayer.h"
#include "LoginLayer/GameManager.h"
#include "Network/Messages/Battle.h"
#include "Network/Messages/Raid.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/BattleMissionConf.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/ItemLists.h"
#include "ResourcesManager/SkillConf.h"
#include "ResourcesManager/TableSlot.h"
#include "Rules/StartingEquipment.h"
#include "UserData.h"
#include "engine/clock.h"
#include "engine/director.h"
#include "engine/pictures.h"
#include "engine/random.h"
#include "localserver/Heroes.h"
#include "localserver/Role.h"
#include "localserver/Rules/Boss.h"
#include "tools/gallery/SamplePlayer.h"

// The hero

static void refine(package_equipment_t& piece, u32 level) {
    // Climbs to the next item id as long as it exists, has the same type and is not above the
    // level. With grades at levels 10 and 15 under neighbouring ids, a hero of level 14 stays at
    // the first.
    const auto isNextGrade = [&](const item* next) {
        return next && next->item_type == GameData::getItem(piece.item_id)->item_type &&
               std::cmp_less_equal(next->level, level);
    };
    while (isNextGrade(GameData::getItem(piece.item_id + 1))) ++piece.item_id;
    piece.strengthen_level = level;
}

// Server::outfit() gives the story's hero, who is returned as he is. The other two outfits start
// from him: one is set back to first-level skills and starting equipment, the other has skills and
// equipment raised to his level.
static Server::Role roleOf(const SampleHero& sample) {
    Server::Role role;
    role.role_id = sample.job;
    Server::outfit(role, sample.level);
    if (!sample.follower) role.followers.clear();
    if (sample.outfit == SampleHero::story) return role;

    const bool isTrained = sample.outfit == SampleHero::trained;
    // Skills that the role has not learnt stay at 0.
    for (const SkillConf_t* skill : GameData::getHeroSkillVec(sample.job))
        if (role.skillLevel(skill->ID) > 0) role.setSkillLevel(skill->ID, isTrained ? sample.level : 1);
    if (!isTrained) {
        role.equipment = startingEquipment(sample.job);
        role.sword_level = 0;
    }
    for (package_equipment_t& piece : role.equipment)
        if (isTrained) refine(piece, sample.level);
    return role;
}

// Overwrites the shared player. loadSamplePlayer() comes first because the role is laid over what
// it loads, and refreshBaseAttr() last, when experience, skills and equipment are in place.
void SampleHero::become() const {
    loadSamplePlayer();
    const Server::Role role = roleOf(*this);
    UserData& user = *UserData::sharedInstance();
    HeroData& hero = *user.hero;

    hero.roleId = i32(job);
    hero.setExp(role.exp);
    hero.swordLevel = role.sword_level;
    hero.swordStars = role.sword_value;
    // The skill of slot 0 stands first and the others follow from index 1; asFighter() starts at
    // that same index and so leaves the first out.
    hero.skills = {role.skill_slot_0};
    std::ranges::copy(role.skills, hero.skills.begin() + 1);
    hero.passiveLevels = role.passive_levels;
    hero.equipment.clear();
    for (const package_equipment_t& piece : role.equipment) hero.addEquipItem(piece);

    user.ex->initFollowerList(role.followers, {});
    user.medicineCount = outfit == starting ? 0 : i32(MissionRules::mostMedicines);
    hero.refreshBaseAttr();
}

// Uses the shared player as a workshop: becomes this hero, then reads the fighter from the result.
// Whoever needs the player's own hero must call become() on it afterwards.
Fighter SampleHero::asFighter() const {
    become();
    HeroData& hero = *UserData::sharedInstance()->hero;
    Fighter fighter{.unit = hero.unit,
                    .followers = UserData::sharedInstance()->ex->followers,
                    .fightPoints = u32(hero.getFightPoint())};
    fighter.unit.name = "Su Qing";
    fighter.unit.unitId = fighter.unit.resourceId = job;
    std::copy_n(hero.skills.begin() + 1, fighter.skills.size(), fighter.skills.begin());
    return fighter;
}

// The fight

// Hears what the world announces.
class SampleFight::Referee : public Object {
public:
    FightOutcome::End end = FightOutcome::undecided;
    std::optional<int> lastBlow; // its frame
    // The referee raises the first count and step() the second; a difference means that a wave
    // still waits for its answer.
    int wavesCleared = 0, wavesAnswered = 0;
    // Set by the constructor once the fight is loaded; onLastBlow() and onLost() need it.
    Weak<BattleMapUnits> world;

private:
    void onLastBlow() { lastBlow = world->getFrameCount(); }
    void onWon() { end = FightOutcome::won; }
    // A defeat with the hero still alive is taken as time running out.
    void onLost() { end = world->getHero()->isAlive() ? FightOutcome::outOfTime : FightOutcome::lost; }
    void onWave() { ++wavesCleared; }

    // The observers are declared after the data, so they are created last and destroyed first, and
    // their handlers find the fields alive.
    Observer decided{"BATTLEEND_NOTE", this, &Referee::onLastBlow};
    Observer won{"BATTLEWIN_NOTE", this, &Referee::onWon};
    Observer lost{"BATTLELOST_NOTE", this, &Referee::onLost};
    Observer wave{"USER_ONEWAVE_NOTE", this, &Referee::onWave};
};

// Takes the place of the server's reply to the start of a battle. The drop limits come from the
// mission's own entry, which must exist.
static cli_user_battle_start_out startReplyFor(const FightPlan& plan) {
    cli_user_battle_start_out reply{.thief_prizes = plan.thiefPrizes};
    for (const itemDrop_t& limit : GameData::getBattleMission(plan.mission)->dropLimit)
        reply.drop_limits.push_back({limit.item_id, u32(limit.count)});
    return reply;
}

// The switch of scenes drops every sheet that nobody asks for in this frame, and reading them again would
// take longer than the fight.
static void keepSheets() {
    for (const std::string& sheet : BattleCacheManager::sharedInstance()->getResourcesVec())
        Pictures::loadSheet(sheet);
    for (const char* sheet : {"BattleUI/battle_ui.plist",
                              "item/battle_items.plist",
                              "item/items.plist",
                              "cardicon/cardicon.plist"})
        Pictures::loadSheet(sheet);
}

// Goes through the game's own change of scene, so the factories have to be registered before the
// battle is entered.
static BattleLayerBase* enter(const FightPlan& plan, const std::optional<Fighter>& opponent) {
    GameManager* const game = GameManager::sharedInstance();
    game->setSceneFactory(SceneType::battle, [](bool, int mission) { return BattleLayer::create(mission); });
    game->setSceneFactory(SceneType::pvpBattle, [](bool, int) { return SportLayer::create(); });

    if (opponent) enterDuel(BattleType::arena, *opponent);
    else enterBattle(plan.mission, startReplyFor(plan), plan.options);
    keepSheets();
    return game->getBattleLayer<BattleLayerBase>();
}

// Adds the battle to a given stage without changing the scene, and configures the layer directly.
static BattleLayerBase* putOn(Node& stage, const FightPlan& plan, const std::optional<Fighter>& opponent) {
    if (opponent) {
        SportLayer* const duel = stage.addChild(SportLayer::create());
        duel->loadLayer(BattleType::arena, *opponent);
        return duel;
    }
    BattleLayer* const mission = stage.addChild(BattleLayer::create(plan.mission));
    mission->setConfig(startReplyFor(plan), plan.options);
    return mission;
}

SampleFight::SampleFight(const FightPlan& plan, Node* stage) : plan(plan), referee(new Referee) {
    // From here on time moves only with the frames. A clock that is already stopped keeps its
    // time.
    if (!Clock::isStopped()) Clock::stopAt(Clock::now());
    // Messages to the server are dropped; step() posts the one answer that the fight waits for.
    OnlineManager::sharedManager()->serverStandIn = [](u16, const std::any&) {};

    // The opponent comes before the player's hero, because asFighter() overwrites the same shared
    // data.
    const std::optional<Fighter> opponent =
        plan.opponent ? std::optional(plan.opponent->asFighter()) : std::nullopt;
    plan.hero.become();
    // The boss is made from the same role as the hero and starts at full life, before the battle
    // is opened.
    if (isBossBattle(plan.options.type)) {
        UserDataEx& ex = *UserData::sharedInstance()->ex;
        ex.bossUnit = Server::bossFor(roleOf(plan.hero));
        ex.bossHp = u32(ex.bossUnit.maxHP);
    }
    // The pointer is weak and the scene owns the layer, so layer() checks it at every use, also
    // while loading.
    battle = stage ? putOn(*stage, plan, opponent) : enter(plan, opponent);
    while (!layer().getHero()) Director::frame(frameSeconds);

    referee->world = &world();
    Random::fixSeed(plan.seed); // only now: the loading screen draws too
    hero().setAutoFight(plan.hands == FightPlan::autoFight);
    hero().attackHeld = plan.hands == FightPlan::holdsAttack;
    if (hero().attackHeld) hero().attackBegin();
}

// Defined here, where Referee is complete; the header only declares it.
SampleFight::~SampleFight() = default;

BattleLayerBase& SampleFight::layer() const {
    if (!battle) throw std::logic_error("The fight's scene has gone");
    return *battle;
}

BattleMapUnits& SampleFight::world() const { return *layer().getWorld(); }
HeroSprite& SampleFight::hero() const { return *layer().getHero(); }

void SampleFight::step(int frames) {
    for (; frames > 0; --frames) {
        if (world().isStoppedBy(StopReason::hint)) layer().getHud()->removeTip(); // that of a new skill
        Director::frame(frameSeconds);
        if (referee->wavesCleared == referee->wavesAnswered) continue;

        // With waves = 3 the first two are answered, which lets the fight go on; the third ends it
        // as a win and gets no answer.
        if (++referee->wavesAnswered >= plan.waves) referee->end = FightOutcome::won;
        else post("USER_ONEWAVECBK_NOTE", cli_user_one_wave_end_out{});
    }
}

// The condition is tested before each frame and once more after the last, so a limit of 0 still
// tests it once.
bool SampleFight::stepUntil(const std::function<bool()>& condition, int mostFrames) {
    for (; !condition(); step())
        if (mostFrames-- == 0) return false;
    return true;
}

bool SampleFight::hasEnded() const { return referee->end != FightOutcome::undecided; }

FightOutcome SampleFight::play(int mostFrames) {
    // Running out of frames is no error: the outcome then stays undecided.
    stepUntil([this] { return hasEnded(); }, mostFrames);
    return {.end = referee->end,
            .frames = referee->lastBlow.value_or(world().getFrameCount()),
            .life = hero().getHpShare(),
            .report = world().makeReport()};
}
