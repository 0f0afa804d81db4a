// The controls of a great boss's map. The hero walks up to the boss, fights it or takes a quick result, waits
// to get up again, and so on until the server ends the round. All else on the map is the town's.
#include "BattleScene/BattleEntry.h"
#include "BattleScene/ResultPopups.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/CmtLayer/CmtMap.h"
#include "Community/CommunityLayer.h"
#include "Community/Control/CountdownLabel.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Mission/FightStart.h"
#include "Community/SubLayerManager.h"
#include "Community/WorldBoss/BossWidgets.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/GameData.h"
#include "Rules/BossRules.h"
#include "Tutorial/QzTutorialLayer.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/clock.h"
#include "engine/particles.h"
#include "engine/pictures.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "engine/timers.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// One attack passes through onStartWorldBattle, its question, attack and onStartBattleCbk. The
// boss's news, asked for on a timer, and the round's result come independently of that path and
// may fall between any two of its steps. So the steps share a few members: waiting while the hero
// lies fallen, blocksTouches while a quick result is shown, and isOver once the fighting has
// ended, which is never taken back.
class WorldBossLayer : public LayoutPanel<WorldBossLayer, Node>, public AutoBattleDelegate {
public:
    static constexpr auto layoutFile = "worldboss/WorldBossLayer.ccbi";

private:
    CCB_NODES(Node, BarPlace, RankPlace)
    CCB_NODES(CountdownLabel, LblTime)
    CCB_NODES(Label, LblPlayers)
    CCB_SELECTORS(onCloseClick)
    CCB_OBSERVE("POST_USER_CNT_NOTE", refreshPlayerCnt)
    CCB_OBSERVE("USER_GET_WORLD_BOSS_INFO_NOTE", refreshBossInfo)
    CCB_OBSERVE("USER_START_WORLD_BOSS_NOTE", onStartWorldBattle)
    CCB_OBSERVE("USER_WORLD_BOSS_BTL_OVER_NOTE", noteHavingFought) // its harm comes with the boss's next news
    CCB_OBSERVE("USER_WORLD_BOSS_OVER_NOTI_NOTE", onShowBattleResult)

    static UserData& user() { return *UserData::sharedInstance(); }

    const CommunityLayer* town() const { return dynamic_cast<const CommunityLayer*>(getParent()); }
    CmtMap* map() const { return town() ? town()->getMap() : nullptr; }
    CmtHero* hero() const { return map() ? map()->getHero() : nullptr; }

    void loadLayer() override {
        constexpr int askEvery = 6;
        Pictures::loadSheet("BattleUI/battle_ui.plist");
        settleInfo = RankPlace->addChild(BattleSettleInfo::create());
        if ((hpBar = BarPlace->addChild(BossHpBarControl::create()))) hpBar->setKind(kind);
        refreshPlayerCnt();
        askForBoss();
        schedule(this, &Self::askForBoss, every(askEvery));
    }

    void onEnter() override {
        LayoutPanel::onEnter();
        // A result that came before this layer was listening is kept in the user data. It is taken
        // before onShowWaiting, so that isOver already keeps the waiting panel away.
        if (const auto& result = user().ex->bossResult) onShowBattleResult(&*result); // it came on the way
        onShowWaiting();
    }

    void onExit() override {
        // The block lies on the shared QzTutorialLayer and would outlast this layer if it left
        // during the 1.3 seconds after a quick result.
        blockTouches(false);
        Node::onExit();
    }

    // Over the notices, which stand over the map.
    template <class Panel> Panel* addPanel(Panel* panel) {
        return getParent()->addChild(panel, SubLayerManager::panelZOrder);
    }

    void onCloseClick() { GameManager::sharedInstance()->exitWorldBossCommunity(false); }

    // The boss's state

    void askForBoss() {
        const Unasked poll;
        OnlineManager::sharedManager()->userGetWorldBossInfo(kind);
    }

    void refreshPlayerCnt() {
        LblPlayers->text = formatLocalString("cur_player_cnt", std::max(user().bossPlayerCount, 1u));
    }

    void refreshBossInfo(const cli_user_get_world_boss_info_out* boss) {
        // Both kinds of boss report under the same note, so news of the other kind is dropped.
        if (!boss || boss->boss_kind != kind) return;
        if (hpBar) hpBar->setBar(boss->hp, boss->max_hp);
        if (settleInfo) settleInfo->loadData(*boss);
        refreshPlayerCnt();
        showTime(boss->seconds);
        if (boss->hp == 0) endFighting();

        UserDataEx& ex = *user().ex;
        ex.bossHp = boss->hp;
        ex.bossUnit.maxHP = boss->max_hp;
        ex.bossUnit.outAttack = boss->out_attack;
        ex.bossUnit.inAttack = boss->in_attack;
        ex.bossUnit.outDef = boss->out_defence;
        ex.bossUnit.inDef = boss->in_defence;
        ex.bossUnit.addHurt = boss->add_hurt;
    }

    // Below 0, they are the seconds for which the fire line still stands.
    void showTime(i64 seconds) {
        // For -40 the label counts down 40 seconds and openArea comes after 41, one second behind
        // the label. From 0 upwards the number is the time left, and the fire line goes.
        LblTime->format = getLocalString(seconds < 0 ? "worldboss_1" : "left_time_str_format");
        LblTime->start(std::abs(seconds));
        unschedule(this, &Self::openArea);
        if (seconds < 0) {
            setBossSplite();
            schedule(this, &Self::openArea, after(1 - seconds));
        } else if (!isOver) {
            // Not once the fighting is over: a late answer must not put out the line that
            // onShowBattleResultDetail has lit.
            quenchFireLine();
        }
    }

    void setBossSplite() {
        if (!map()) return;
        map()->setWalkLimit(1200);
        // While the wait lasts, each answer of the poll comes through here. The line is made once,
        // and restarted only if it has stopped, so the flames do not start afresh every six
        // seconds.
        if (!fireLine)
            fireLine =
                place(map()->getGround(), ParticleSystem::create("effect/fire_line.plist"), {1250, 150});
        else if (!fireLine->isEmitting()) fireLine->restart();
    }

    void quenchFireLine() {
        if (fireLine) fireLine->stopEmitting();
        if (map()) map()->resetWalkLimit();
    }

    void openArea() {
        // Opens without waiting for the server. If the answer still gives seconds below 0,
        // showTime closes the area again and sets a new timer.
        quenchFireLine();
        askForBoss();
    }

    // An attack

    void onStartBattle(bool forGold) override {
        // Only remembered here. The hero must first reach the boss and the player answer the
        // question before attack reads it.
        goldRevive = forGold;
        const CommunitymapConf_t* const field = GameData::getCmdMapConf(user().getCurCommunityID());
        if (!field || field->npcIds.empty())
            return logLine("Not find WorldBoss NPC when call onStartBattle!");
        if (map()) map()->onCallNpcID(field->npcIds.front());
    }

    void onStartWorldBattle(Node* npc) {
        constexpr int reminder = 23;
        bossNpc = npc;
        if (isOver) return showLocalTip("worldboss_2");
        // Turns away a second tap while a request is out, the hero lies fallen or the last harm is
        // still being shown.
        if (attacking.isWaiting() || waiting || blocksTouches || !mayFight({})) return;
        RemindMessageBox* const question =
            RemindMessageBox::create(reminder,
                                     getLocalString("worldboss_3"),
                                     {this, [](Self* self) { self->attack(false); }},
                                     {this, [](Self* self) { self->attack(true); }});
        question->setBtnText(1, getLocalString("worldboss_quick"));
        question->setBtnText(2, getLocalString("worldboss_in_full"));
        question->addCloseButton();
        openQuestion = question;
        question->showMessageBox();
    }

    void attack(bool inFull) {
        // The walk and the question take time, so the need to pay is judged again at sending. If
        // he chose gold with 5 seconds to wait and attacks 8 seconds later, he has risen by
        // himself and gold is 0.
        const bool stillFallen = Clock::now() < user().ex->bossRevivals[kind];
        const u32 gold = goldRevive && stillFallen ? BossRules::reviveGold : 0;
        const auto onReply = [](Self* self, const Payload& news) {
            self->onStartBattleCbk(*news.as<cli_user_world_boss_btl_start_out>());
        };
        attacking.send(
            [&] { return OnlineManager::sharedManager()->userWorldBossBTLStart(gold, inFull, kind); },
            {this, onReply});
    }

    void noteHavingFought() {
        const char* const word = kind == BossKind::world ? "worldbosskey" : "unionbosskey";
        Settings::setInt(formatText("%s_%d", word, user().userId), 1);
    }

    void onStartBattleCbk(const cli_user_world_boss_btl_start_out& reply) {
        noteHavingFought();
        // Any reply uses up the choice to pay, even one that comes too late, so the next attack
        // costs nothing unless gold is chosen again.
        goldRevive = false;
        if (isOver) return showLocalTip("worldboss_2");
        if (reply.in_full)
            return void(
                enterBossBattle(kind == BossKind::world ? BattleType::worldBoss : BattleType::guildBoss));

        if (hpBar) hpBar->setBar(reply.hp_left, 0);
        if (settleInfo) settleInfo->addAttack(reply.harm, reply.silver_gain, reply.ranks);
        showHarm(reply.harm);
        if (reply.hp_left == 0) return endFighting();
        blockTouches(true);
        // The number flies for 0.2 + 0.3 + 0.3 = 0.8 seconds, so it is gone when the waiting panel
        // comes. Until then touches are off, and onShowWaiting turns them on again.
        schedule(this, &Self::onShowWaiting, after(1.3));
    }

    void showHarm(u32 harm) {
        Node* const number =
            bossNpc ? CommonUtility::createUIntAtlasLabel(harm, "BattleUI/role_harm_num.png") : nullptr;
        if (!number) return;
        place(bossNpc->getParent(), number, bossNpc->position + Point{0, 250})->setZOrder(INT16_MAX);
        // Empties itself when removeSelf ends the flight, and onShowBattleResult reads it to see
        // whether a number is still in the air.
        harmShown = number;
        place(number, Sprite::create("BattleUI/role_reduce.png"), {0, 16}, Anchor::right);
        number->setScale(3);
        number->opacity = 0;
        const Point drift{Random::below(200) - 100.f, 100};
        number->runAction(Act::sequence({Act::together({Act::scaleTo(0.2, 1.2f), Act::fadeIn(0.2)}),
                                         Act::scaleTo(0.3, 1.5f),
                                         Act::together({Act::moveBy(0.3, drift), Act::fadeOut(0.3)}),
                                         Act::removeSelf()}));
    }

    void blockTouches(bool blocks) {
        // Passes on changes only. onEnter and onExit ask for false even without a block of their
        // own, and must not switch on touches that something else has switched off.
        if (std::exchange(blocksTouches, blocks) != blocks)
            QzTutorialLayer::getInstance()->setUITouchEnable(!blocks);
    }

    void onShowWaiting() {
        constexpr Point fallenAt{100, 100};
        blockTouches(false);
        // A revival time far ahead is cut to freeReviveSeconds, and one already past gives 0 or
        // less, which the next test turns away. So the cast to u32 below gets a number above 0.
        const i64 seconds =
            std::min<i64>(user().ex->bossRevivals[kind] - Clock::now(), BossRules::freeReviveSeconds);
        if (isOver || waiting || seconds <= 0) return;
        if ((waiting = addPanel(WaitingPanel::create()))) {
            waiting->setDelegate(this);
            waiting->setTimeLeft(u32(seconds));
        }
        if (!hero()) return;
        hero()->position = fallenAt;
        hero()->runing(fallenAt);
    }

    // The end

    void endFighting() {
        // May run twice, at 0 life and again with the result. The weak handles are empty the
        // second time, so nothing is removed twice.
        isOver = true;
        if (hero()) hero()->playstand();
        if (waiting) waiting->removeFromParent();
        if (openQuestion) openQuestion->removeFromParent();
    }

    void onShowBattleResult(const cli_user_world_boss_over_noti_out* news) {
        if (!news || news->boss_kind != kind) return;
        endFighting();
        unschedule(this, &Self::askForBoss);
        // Left running, openArea would put out the fire line that the result lights, and ask for
        // the boss again.
        unschedule(this, &Self::openArea);
        LblTime->stop();
        // Copied, because the news is read again after the timer and the message box, when the
        // pointer may no longer hold.
        outcome = *news;
        schedule(this, &Self::tellResult, after(harmShown ? 1 : 0)); // his own last blow is seen first
    }

    void tellResult() {
        QzTopLayer::getInstance()->showOKMsgBox(
            formatLocalString("worldboss_4", outcome.seconds / 60, outcome.seconds % 60),
            Align::centre,
            {},
            {},
            {this, &Self::onShowBattleResultDetail});
    }

    void onShowBattleResultDetail() {
        Node* const panel = addPanel(CCBDefine::createCCBNode("BossBattleResultLayer"));
        if (auto* const popup = dynamic_cast<BossResultPopup*>(panel)) popup->loadData(outcome);
        if (hpBar) hpBar->setBar(outcome.hp_left, outcome.max_hp);
        setBossSplite();
    }

    // Fixed when the layer is made. It also picks the entry of bossRevivals, so both kinds of boss
    // have their own waiting time.
    const u32 kind = user().getCurCommunityID() == UserData::guildBossMap ? BossKind::guild : BossKind::world;
    BossHpBarControl* hpBar = nullptr;
    BattleSettleInfo* settleInfo = nullptr;
    Weak<WaitingPanel> waiting;
    Weak<ParticleSystem> fireLine;
    Weak<Node> bossNpc;      // once the hero has reached it
    Weak<Node> openQuestion; // how to fight it
    Weak<Node> harmShown;    // flying off the boss
    cli_user_world_boss_over_noti_out outcome;
    bool goldRevive = false; // the next attack pays for it
    bool blocksTouches = false;
    bool isOver = false;
    PendingRequest attacking{Cmd::startBossBattle, "USER_WORLD_BOSS_BTL_START_NOTE"};
};

} // namespace

CCB_PANEL(WorldBossLayer)
