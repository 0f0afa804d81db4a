// The arena: the hero on its stage, the ladder just above him, and the ways to all that prestige is good for.

#include "AudioResource.h"
#include "BattleScene/BattleEntry.h"
#include "Community/Arena/CCBWorShipLayer.h"
#include "Community/Arena/RankRow.h"
#include "Community/CmtLayer/CmtHero.h"
#include "Community/Control/CCBIntroduction.h"
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PendingRequest.h"
#include "Community/Mission/FightStart.h"
#include "Community/RoutedPanel.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "LoginLayer/GameManager.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/CommunitymapConf.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/ArenaRules.h"
#include "Rules/CostFormulas.h"
#include "Tutorial/TutorialManager.h"
#include "Tutorial/TutorialUIDelegate.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"
#include "engine/timers.h"

namespace {

// One rung of the ladder. Another player's is a button, tagged with his id.
class ChallengeEntry : public LayoutPanel<ChallengeEntry, Node> {
public:
    static constexpr auto layoutFile = "CCBSportsResource/ChallengeEntry.ccbi";

    // Null if the layout cannot be made, which showLadder takes as the end of the ladder.
    static ChallengeEntry* of(const user_arena_rank_info_t& hero, Callback<Node*> challenge) {
        ChallengeEntry* const entry = create();
        if (entry) entry->show(hero, challenge);
        return entry;
    }

    CCB_NODES(QzButton, BtnFight)

private:
    CCB_NODES(Sprite, OwnGround, Head, Trend, Luck, Swords)
    CCB_NODES(Label, LblRank, LblLuck, LblName, LblLevel, LblFight, LblPrize)

    void show(const user_arena_rank_info_t& hero, Callback<Node*> challenge) {
        const bool isOwn = hero.user_id == UserData::sharedInstance()->userId;
        OwnGround->visible = isOwn;
        BtnFight->visible = Swords->visible = !isOwn;
        // The way the opponent's id gets to the request: onFight receives just the button and
        // reads the tag back.
        BtnFight->tag = i32(hero.user_id);
        BtnFight->onTouchEnd = challenge;

        Head->setPicture(headOfRole(hero.head_icon));
        LblRank->text = std::to_string(hero.rank);
        LblName->text = fitToShow(hero.nick);
        LblLevel->text = std::to_string(hero.level);
        LblFight->text = LocalLanguage::formatLocalString("txt_arena_fight", hero.fight_point);
        if (isOwn) LblFight->color = {250, 164, 42};
        // The same formula gives the player's own prize under the ladder, so the two agree for
        // equal ranks.
        LblPrize->text = formatText("+%d", LIB_FORMULA::get_arena_rank_prize(int(hero.rank)));

        // 1 shows the arrow up and other values but 0 the arrow down. At 0 the layout's own
        // picture is left alone.
        if (hero.trend != 0)
            Trend->setPicture(hero.trend == 1 ? "public/public_arrow_upgrade.png"
                                              : "public/public_arrow_downgrade.png");
        Luck->visible = LblLuck->visible = hero.lucky != 0;
        if (hero.lucky) Luck->runAction(Act::forever(Act::rotateBy(3, 180)));
    }
};

// Renewing asks for the ladder and the state of the worship, and the replies come back as news to
// showLadder and showWorshipState. A fight runs from an entry's button through onFight to
// beginDuel. The other panels are opened on top as children.
class CCBSportsLayer : public LayoutPanel<CCBSportsLayer>, public RoutedPanel, public TutorialUIDelegate {
public:
    static constexpr auto layoutFile = "CCBSportsResource/CCBSportsLayer.ccbi";

    // Lets a caller open the arena with one of its popups already on top. Pages other than these
    // two leave the arena as it is.
    void showPage(Page page) override {
        if (page == Page::report) onReport();
        if (page == Page::worship) onWorship();
    }

private:
    CCB_NODES(Sprite, bgPic)
    CCB_NODES(Node, heroPic, sprRank)
    CCB_NODES(Label, lblName, lblLv, lblRank, lblAwardPower)
    CCB_NODES(ListBox, rankNode)
    CCB_NODES(ItemInfoControl, node_item_info)
    CCB_NODES(ControlButton, btnAward, btnWorship, btnClose)
    CCB_SELECTORS(onRefresh, onRank, onReport, onAward, onShop, onWorship, onRules, onClose)
    CCB_OBSERVE("ANENAINFO_NOTE", showLadder)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)
    CCB_OBSERVE("WORSHIPINFO_NOTE", showWorshipState)
    CCB_RENEW(lblLv->text = formatText("Lv.%d", user.hero->getLV()))
    CCB_RENEW(onRefresh())
    CCB_RENEW(worshipKnown = false; online.userGetWorshipInfo())

    static constexpr int lesson = 47, challengeHint = 2;

    void loadLayer() override {
        touch(Priority::routedPanel, Priority::routedPanel - 5);
        coverScreen(bgPic);
        node_item_info->loadView({ItemId::gold, ItemId::silver, ItemId::prestige}, getPrority(), false);

        lblName->text = user.nickname;
        heroPic->addChild(CmtHero::create(user.hero->roleId, "", {}, true));

        // The rewards are looked up in the user's data on each frame, so whatever changes them
        // need not tell this panel. setGlow has to be harmless when repeated for this to work.
        schedule(this, &CCBSportsLayer::showAwardState, everyFrame());
        // The shop is added as a child, so the arena lies ready beneath it when it is closed.
        if (GameManager::sharedInstance()->getIsOpenCCBPrestigeShop()) onShop();
    }

    void onEnter() override {
        LayoutPanel::onEnter();
        AudioResource::shareAudioResource()->playBgSound("music/bossmusic.mp3");
    }

    // A duel takes the town away with it, and brings music of its own.
    void onExit() override {
        const CommunitymapConf_t* const town = GameData::getCmdMapConf(user.getCurCommunityID());
        // The town's music returns only if there still is a town and its entry names a piece; an
        // empty name would leave just the folder as the path.
        if (GameManager::sharedInstance()->getCommunityLayer() && town && !town->music.empty())
            AudioResource::shareAudioResource()->playBgSound("music/" + town->music);
        TouchLayer::onExit();
    }

    // The ladder

    void onRefresh() { online.userGetArenaInfo(); }

    // Rebuilds the whole ladder from the reply. The own rank and the weakest opponent are picked
    // up on the way, for the labels and for the lesson.
    void showLadder(const cli_user_get_arena_info_out* arena) {
        if (!arena) return;
        std::vector<Node*> entries;
        // Cleared first, because the old entries are about to be replaced and the new ladder may
        // hold no opponent.
        weakestOpponent = nullptr;
        for (const user_arena_rank_info_t& hero : arena->opponents) {
            ChallengeEntry* const entry =
                hero.user_id ? ChallengeEntry::of(hero, {this, &CCBSportsLayer::onFight}) : nullptr;
            // An id of 0 marks the end of the places in use. With the ids 11, 12, his own, 14 and
            // 0, four entries are made and 14 is the weakest opponent.
            if (!entry) break;
            entries.push_back(entry);
            // If he is not in the list, the rank from an earlier one stays.
            if (hero.user_id == user.userId) ownRank = int(hero.rank);
            else weakestOpponent = entry;
        }
        rankNode->setCells(entries);

        sprRank->visible = true;
        lblRank->text = LocalLanguage::formatLocalString("str_arena_own_rank", ownRank);
        lblAwardPower->text = std::to_string(LIB_FORMULA::get_arena_rank_prize(ownRank));

        // The hand may have come before the list did.
        if (TutorialManager::getInstance()->isCurTutorial(lesson, challengeHint, true))
            onShowTutorial(lesson, challengeHint);
    }

    void onFight(Node* button) {
        // Checked first, so that a fight he may not begin neither ends the lesson nor sends a
        // request.
        if (!mayFight({.energy = ArenaRules::energyPerDuel})) return;

        endLesson();
        challenging.send([&] { return online.userStartArenaBattle(button->tag, user.hero->getFightPoint()); },
                         {this, &CCBSportsLayer::beginDuel});
    }

    // The opponent may have moved out of reach meanwhile.
    void onRefused(const Refusal* refusal) {
        // The news of a refusal is not meant for the arena alone, so the command is checked.
        // Fetching the ladder again brings the opponents he can challenge now.
        if (refusal && refusal->denies(Cmd::startArenaBattle)) onRefresh();
    }

    // Turns the reply into the opponent's fighter and enters the battle. News without a reply of
    // this type leaves the arena open.
    void beginDuel(const Payload& news) {
        const auto* const reply = news.as<cli_user_start_arena_battle_out>();
        if (!reply) return;
        enterDuel(BattleType::arena, fighterOf(*reply));
    }

    // What waits for him

    static void setGlow(Node* button, bool lit) {
        constexpr int glowTag = 1001;
        if (!lit) return button->removeChildByTag(glowTag);
        if (button->getChildByTag(glowTag)) return;
        Sprite* const glow =
            EffectResource::spriteWithEffect({.id = 19, .loop = true, .removeWhenDone = false});
        // Stops before glow is used below, in case the effect could not be made.
        if (!place(button, glow, button->getContentSize().centre())) return;
        glow->tag = glowTag;
        // Widens the glow to 1.3 times the button, whatever the effect's own size. For a button
        // 120 wide and an effect 60 wide that is 1.3 * 120 / 60 = 2.6. The height is not touched.
        glow->scaleX = 1.3f * button->getContentSize().width / glow->getContentSize().width;
    }

    void showAwardState() {
        const UserDataEx& ex = *user.ex;
        // One bit for each rewarded rank: reached, not yet taken, and within the table. With three
        // such ranks the mask is (1 << 3) - 1 = 7; reached 7 and taken 3 leave 4, so one reward is
        // waiting and the button glows.
        const int ranksWaiting = ex.arenaRankRewardReached & ~ex.arenaRankRewardTaken &
                                 ((1 << ArenaRules::rewardedRanks.size()) - 1);
        setGlow(btnAward,
                ranksWaiting || ex.arenaPrize2State > 0 || ex.arenaPrize3State > 0 ||
                    ex.arenaPrize4State > 0);
    }

    // As he comes in; the first two places are enough to put it out.
    void showWorshipState(const cli_user_get_worship_info_out* state) {
        // The worship popup asks for the same news, and worshipKnown lets just the first reply
        // after a renewal decide. A null state does not use that up, as the exchange is then not
        // reached. Flags 3 and 7 put the glow out; 1 and 5 light it, since the second place is
        // still open.
        if (state && !std::exchange(worshipKnown, true)) setGlow(btnWorship, (state->worship_flags & 3) != 3);
    }

    // The other panels

    void onRank() { addChild(CCBDefine::createCCBNode("CCBArenaRankLayer")); }
    void onReport() { addChild(CCBDefine::createCCBNode("CCBArenaReportLayer")); }
    void onAward() { addChild(CCBDefine::createCCBNode("CCBArenaReward")); }
    void onShop() { addChild(CCBDefine::createCCBNode("CCBPrestigeShop")); }

    void onWorship() {
        // Later news of the worship no longer changes the glow, so the popup has to report when
        // the last place is done.
        if (CCBWorShipLayer* const popup = addChild(CCBWorShipLayer::create()))
            popup->onAllWorshipped = {this, [](CCBSportsLayer* arena) { setGlow(arena->btnWorship, false); }};
    }

    void onRules() {
        CCBIntroduction* const rules = addChild(CCBIntroduction::create());
        if (!rules) return;
        centre(rules);
        rules->setContent(kIntroductionType::arena, getPrority() - 10);
    }

    // The lesson is ended here as well, since the close button is what the hint points at while
    // there is no opponent.
    void onClose() {
        endLesson();
        removeFromParent();
    }

    // The lesson

    Node* getTutorialNodeWhenNoneStatus(int step, int subStep, NodeTipCtrlInfo& info) override {
        if (step != lesson) return nullptr;
        if (subStep != challengeHint) {
            // The other steps of this lesson have no node in the arena, so the next status is set
            // to confirm instead.
            TutorialManager::getInstance()->setNextTutorialStatus(Tutorial_status::confirm);
            return nullptr;
        }
        if (!weakestOpponent) return btnClose;
        // The offset and scale suit a ladder entry; for the close button info stays as it came.
        info = {.dx = 110, .scale = 0.3f};
        return weakestOpponent;
    }

    // Called both on a fight and on closing, the two ways out of the hint.
    static void endLesson() {
        TutorialManager::getInstance()->trySkipShowStepAndFinish(lesson, challengeHint, true);
    }

    UserData& user = *UserData::sharedInstance();
    OnlineManager& online = *OnlineManager::sharedManager();
    PendingRequest challenging{Cmd::startArenaBattle, "ARENAFIGHT_NOTE"};
    // Stays 0 until a ladder has come that holds the player.
    int ownRank = 0;
    Weak<Node> weakestOpponent; // the last of the ladder, whom a newcomer can beat
    // Reset with each renewal, just before the worship's state is asked for.
    bool worshipKnown = false;
};

} // namespace

CCB_PANEL(CCBSportsLayer);
