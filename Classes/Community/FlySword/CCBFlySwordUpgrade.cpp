// The flying sword's window. Sword stones light its stars; with all of them lit, shards raise it to the next
// of the twelve swords; and from the fifth on it can be tempered. The last tab shows all twelve.
#include "Community/Control/ItemInfoControl.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/PanelEffects.h"
#include "Community/Control/PriceCheck.h"
#include "Community/Control/SwordTips.h"
#include "Community/Control/SythesisPopup.h"
#include "Community/Control/TabColumn.h"
#include "Community/FlySword/SwordStrengthenTab.h"
#include "Community/FlySword/SwordViews.h"
#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Sword.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwordAttrConf.h"
#include "Rules/CostFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

// What the next level adds, for the player to confirm.
class CCBFlySwordUpInfo : public LayoutPanel<CCBFlySwordUpInfo, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBFlySword/CCBFlySwordUpInfo.ccbi";

    // Set by the window after it has created the popup; run by onConfirm alone, so closing the
    // popup in another way raises nothing.
    Callback<> confirmed;

private:
    CCB_NODES(Label, lblTitle)
    CCB_NODES(AttributeRows, nodeAtt)
    CCB_SELECTORS(onConfirm)

    void loadLayer() override {
        touch(-60, -61);
        const HeroData& hero = *UserData::sharedInstance()->hero;
        const AttrArray now = swordAttributes(hero.swordLevel, hero.swordStars, hero.swordStrengthen);
        // A new level starts without stars but keeps its tempering, so a sword of level 3 is
        // compared with level 4 at 0 stars. gainFromTo shows 0 for an attribute that would fall.
        const AttrArray then = swordAttributes(hero.swordLevel + 1u, 0, hero.swordStrengthen);
        lblTitle->text = swordName(hero.swordLevel);
        nodeAtt->show(swordRows(now, gainFromTo(now, then)));
    }

    void onConfirm() {
        // The callback goes first, because the removal may destroy the popup and the callback with
        // it.
        confirmed();
        removeFromParent();
    }
};

// The window keeps no figures of its own: level() and stars() read the hero each time, and
// updateInfo redraws from them when a note arrives. The operations go through send, which locks
// the button until the answer; the handlers for success add effects or titles. Checks on stars and
// price are made at the tap, before anything is sent.
class CCBFlySwordUpgrade : public LayoutPanel<CCBFlySwordUpgrade, GrayLayer>, public RoutedPanel {
public:
    static constexpr auto layoutFile = "CCBFlySword/CCBFlySwordUpgrade.ccbi";

    void onSelectTab(int tab) override { Tabs->select(tab); }
    // Other pages are ignored and leave the shown tab as it is.
    void showPage(Page page) override {
        if (page == Page::upgrade) onSelectTab(levelTab);
    }

private:
    // The numbers matter outside this enum: they complete the text keys sword_tab1 to sword_tab4,
    // and callers of onSelectTab pass them as plain integers.
    enum Tab { starTab = 1, levelTab, strengthenTab, guideTab };
    static constexpr u32 topLevel = SwordAttrConf::swordCount, firstShard = 21101;
    static constexpr int buttonPriority = -40;

    CCB_NODES(TabColumn, Tabs)
    CCB_NODES(ItemInfoControl, Purse)
    CCB_NODES(Node, nodeSword, nodeStar, nodeLevel, nodeStrong, nodeGuide)

    // The sword as it is, beside the first three tabs
    CCB_NODES(Node, nodeHero1, nodeStar1)
    CCB_NODES(Label, labName1)
    CCB_NODES(AttributeRows, nodeAtt)
    CCB_NODES(ControlButton, btnSwordShow)

    // The next star, the next level, and all twelve
    CCB_NODES(Node, NextStar, AllStars, nodeStar2)
    CCB_NODES(Sprite, sprS2)
    CCB_NODES(MaterialButton, sprS1, nodeFragment)
    CCB_NODES(AttributeRows, nodeAtt1)
    CCB_NODES(Label, labMoney, labName4)
    CCB_NODES(Node, NextLevel, TopLevel, nodeHero3, nodeStar3)
    CCB_NODES(ControlButton, btnStarUp, btnLevelUp, btnSythesis)
    CCB_NODES(ListBox, Swords)

    CCB_SELECTORS(onStarUp, onLevelUp, onSythesis, onSwordShow)
    CCB_OBSERVE("ATTRBITECHANGE_NOTE", updateInfo)
    CCB_OBSERVE("REFRESH_ALLITEM_COUNT_NOTE", updateInfo)
    CCB_OBSERVE("SWORD_ON_NOTE", setTitleForBtnShow)
    CCB_OBSERVE("SWORD_OFF_NOTE", setTitleForBtnShow)
    CCB_RENEW(setupSwords(); updateInfo(); setTitleForBtnShow())

    void loadLayer() override {
        strengthenLayer = nodeStrong->addChild(SwordStrengthenTab::create());
        Purse->loadView({ItemId::silver}, buttonPriority, true);
        for (int tab = starTab; tab <= guideTab; ++tab) Tabs->addTab(tab, formatText("sword_tab%d", tab));
        touch(-30, buttonPriority);

        // The floating runs on the holders, not on the swords in them, so it goes on when
        // showSword replaces their children.
        nodeHero1->runAction(PanelEffects::floating());
        nodeHero3->runAction(PanelEffects::floating());
        // The handler must be in place before the first select, or the opening tab would never
        // reach showTab.
        Tabs->onSelect = {this, &Self::showTab};
        Tabs->select(starTab);
        OnlineManager::sharedManager()->userGetPackageToOnline();
    }

    u32 level() const { return user.hero->swordLevel; }
    u32 stars() const { return user.hero->swordStars; }
    bool hasAllStars() const { return stars() >= getSowrdMaxLevel(level()); }

    // Showing

    void showTab(int tab) {
        // shownTab is written only after this check, so it still names the tab he came from, and
        // selecting that one puts the column back in step with the page.
        if (tab == strengthenTab && level() < firstTemperedSword) {
            QzTopLayer::getInstance()->ShowTip(
                formatLocalString("txt_sword_strongup_limit", swordName(firstTemperedSword)),
                {Colors::yellow},
                Colors::white);
            return Tabs->select(shownTab);
        }
        shownTab = tab;
        nodeSword->visible = tab != guideTab;
        nodeStar->visible = tab == starTab;
        nodeLevel->visible = tab == levelTab;
        nodeStrong->visible = tab == strengthenTab;
        nodeGuide->visible = tab == guideTab;
        // The cards are built anew at each visit, so the frame marks the sword he has now, even
        // after a level gained in between.
        if (tab == guideTab) loadGoods();
    }

    void setupSwords() {
        showSwordRider(nodeHero1, level());
        // At the top there is no next sword, and the second rider gets the top one again.
        showSwordRider(nodeHero3, std::min(level() + 1, topLevel));
    }

    void updateInfo() {
        // With the tempering included. The rows below compare this with the same sword untempered,
        // so their remark is the tempering's share: 100 without it and 115 with it show 115 and a
        // gain of 15.
        const AttrArray totals = swordAttributes(level(), stars(), user.hero->swordStrengthen);
        labName1->text = swordName(level());
        setNodeStar(nodeStar1, stars(), level());
        nodeAtt->show(swordRows(totals, gainFromTo(swordAttributes(level(), stars()), totals)));
        showNextStar(totals);
        showNextLevel();
        if (strengthenLayer) strengthenLayer->refreshStrongGUI();
    }

    void showNextStar(const AttrArray& now) {
        // The two attributes that a star raises, round and round.
        static constexpr std::array<u32, 2> raised[] = {{attrHp, attrCrit},
                                                        {attrInAttack, attrToughness},
                                                        {attrOutAttack, attrAddHurt},
                                                        {attrInDefence, attrReduceHurt},
                                                        {attrOutDefence, attrRecoverHp}};
        sprS2->setPicture(formatText("flysword/swordicon%d.png", level()));
        setNodeStar(nodeStar2, stars(), level());
        AllStars->visible = hasAllStars();
        NextStar->visible = !hasAllStars();
        // With all stars lit the button stays, because onStarUp then offers the way to the level
        // tab. It goes only when the top sword is full as well.
        btnStarUp->visible = !hasAllStars() || level() < topLevel;
        // Past the last star there is neither a next value nor a price to ask for.
        if (hasAllStars()) return;

        const AttrArray then = swordAttributes(level(), stars() + 1, user.hero->swordStrengthen);
        std::vector<AttributeRows::Row> rows;
        // The star about to be lit picks the pair by its place in rounds of five: with 0 stars it
        // is attrHp and attrCrit, with 7 it is 7 % 5 = 2, so attrOutAttack and attrAddHurt. Each
        // row shows the value now and, after the arrow, the value with one star more.
        for (const u32 kind : raised[stars() % std::size(raised)])
            rows.push_back({kind, now[kind], formatText("→ %d", then[kind])});
        nodeAtt1->show(rows);

        const SwordCost cost = get_sword_train_cost(level(), stars());
        sprS1->setNeed(cost.material);
        labMoney->text = std::to_string(cost.silver);
    }

    void showNextLevel() {
        TopLevel->visible = level() >= topLevel;
        NextLevel->visible = btnLevelUp->visible = !TopLevel->visible;
        // Set ahead of the return below, so that it turns gray at the top too. A gray button still
        // answers a tap: onSythesis tells why there is nothing to make.
        btnSythesis->setBackground(lesserShard() ? "public/button_jade.png" : "public/button_jade_gray.png");
        if (TopLevel->visible) return;
        labName4->text = swordName(level() + 1);
        // The next sword begins with its places empty, and it may have another number of them than
        // the present one.
        setNodeStar(nodeStar3, 0, level() + 1);
        nodeFragment->setNeed(get_sword_upgrade_cost(level()).material);
    }

    void loadGoods() {
        std::vector<Node*> cards;
        for (u32 sword = 1; sword <= topLevel; ++sword) cards.push_back(createGoodsItem(sword));
        Swords->setCells(std::move(cards));
    }

    Node* createGoodsItem(u32 sword) const {
        Sprite* const card =
            Sprite::create(sword == level() ? "CCBFlySword/flyBgKuang.png" : "CCBFlySword/flyBg.png");
        if (!card) return nullptr;
        const Size size = card->getContentSize();
        // The blade needs a holder of its own, as showSword empties the node it is given.
        // showSword doubles the sword, so at 0.8 it appears at 1.6 times its size.
        Node* const blade = place(card, Node::create(), size.centre());
        blade->setScale(0.8f);
        showSword(blade, sword);
        addLabel(card,
                 formatLocalString("str_sword_prefix", sword),
                 17,
                 {size.width / 2, size.height - 20},
                 Colors::gold);
        addOutlinedLabel(card, swordName(sword), 20, {size.width / 2, 22}, Colors::yellow);
        return card;
    }

    // Asking. The button waits for the reply.

    void send(PendingRequest& pending, u32 operation, ControlButton* button, void (Self::*done)()) {
        const auto giveBack = [button](Self*) { button->enabled = true; };
        // send tells whether the request is on its way, and the button is enabled just when it is
        // not. Both handlers give it back; on success that comes before the follow-up, which
        // therefore finds the button usable.
        button->enabled =
            !pending.send([=] { return OnlineManager::sharedManager()->userProcessSword(operation); },
                          {this,
                           [=](Self* self) {
                               giveBack(self);
                               (self->*done)();
                           }},
                          {this, giveBack});
    }

    void ask(const char* questionKey, Callback<Node*> ok) {
        // The callback goes to the box's confirming side; cancelling leaves the window as it was.
        QzTopLayer::getInstance()->showOKCancelMsgBox(
            getLocalString(questionKey), Align::centre, {}, {}, {}, std::move(ok));
    }

    // Stars

    void onStarUp() {
        // A full sword cannot take another star, so the tap becomes an offer to switch to the
        // level tab. onLevelUp does the reverse while stars are missing.
        if (hasAllStars())
            return ask("str_up_sword_confirm2", {this, [](Self* self) { self->onSelectTab(levelTab); }});
        const SwordCost cost = get_sword_train_cost(level(), stars());
        // The stones are checked first, and the silver only if they suffice, so that one shortage
        // is raised at a time. Nothing is sent unless both pass.
        if (checkPrice(cost.material, "str_lack_stone_confirm") &&
            checkPrice({ItemId::silver, cost.silver}, "str_lack_money_to_up_sword"))
            send(raisingStar, SwordOperation::raiseStar, btnStarUp, &Self::onStarRaised);
    }

    // Just the effect. The figures are left to updateInfo, which has its own notes to listen for.
    void onStarRaised() { PanelEffects::playFire(sprS2); }

    // Levels

    void onLevelUp() {
        if (!hasAllStars())
            return ask("str_up_sword_confirm", {this, [](Self* self) { self->onSelectTab(starTab); }});
        // The stars have been checked by now, so a player who lacks both stars and shards is told
        // of the stars first.
        if (!canPay(get_sword_upgrade_cost(level()).material))
            return ask("str_lack_chip_to_up_sword", {this, &Self::openHelper});
        if (CCBFlySwordUpInfo* const popup = addChild(CCBFlySwordUpInfo::create(), 1)) {
            // Bound to the window and not to the popup, since the popup removes itself right after
            // calling it. Until he confirms, no request exists.
            popup->confirmed = {this, [](Self* self) {
                                    self->send(self->raisingLevel,
                                               SwordOperation::raiseLevel,
                                               self->btnLevelUp,
                                               &Self::onLevelRaised);
                                }};
        }
    }

    void openHelper() {
        constexpr int whereToFindThings = 4;
        Node* const helper =
            SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::helper, ShowSubLayerType::fresh);
        // The cast gives null both when no window came back and when it is one without tabs to
        // route to; it then stays on the page it opened with.
        if (auto* const routed = dynamic_cast<RoutedPanel*>(helper)) routed->onSelectTab(whereToFindThings);
    }

    // The swords change behind a pillar of light.
    void onLevelRaised() {
        // The light is put beside each rider, in the parent. Half a second later setupSwords
        // empties the holders, and an effect inside them would be cut short.
        for (Node* const rider : std::array<Node*, 2>{nodeHero1, nodeHero3})
            place(rider->getParent(),
                  EffectResource::spriteWithSwordupEffect(),
                  rider->position + Point{0, 80});
        runAction(Act::sequence({Act::delay(0.5), Act::call(this, &Self::setupSwords)}));
        post("HAS_DAILY_NOTE");
    }

    // Of which the shards for the next level are made; 0 while they are the plainest, and at the top.
    u32 lesserShard() const {
        const u32 needed = get_sword_upgrade_cost(level()).material.item_id;
        // Shard ids run on by one per grade: if 21104 is needed, 21103 is what it is made of. For
        // 21101 itself there is nothing lesser, and the answer is 0.
        return needed > firstShard ? needed - 1 : 0;
    }

    void onSythesis() {
        const u32 shard = lesserShard();
        // Zero has two causes, and the level tells them apart: below the top the shards needed are
        // the plainest, at the top none are needed.
        if (shard == 0)
            return showLocalTip(level() < topLevel ? "txt_sword_fragement1" : "txt_sword_fragement2");
        if (auto* const popup = addChild(CCBSwordSythesisLayer::create(), 1))
            popup->loadView(shard, int(user.getItemCount(shard)));
    }

    // Riding it, or not

    void onSwordShow() {
        // The state is read at the tap, so one button serves both ways. The title follows when the
        // reply is in, not before.
        if (user.swordState == UserData::swordWorn)
            send(hiding, SwordOperation::hide, btnSwordShow, &Self::setTitleForBtnShow);
        else send(showing, SwordOperation::show, btnSwordShow, &Self::setTitleForBtnShow);
    }

    void setTitleForBtnShow() {
        btnSwordShow->setTitle(
            getLocalString(user.swordState == UserData::swordWorn ? "str_unload" : "str_summon"));
    }

    // A reference to the shared player data and not a copy, so each read sees the latest state.
    const UserData& user = *UserData::sharedInstance();
    SwordStrengthenTab* strengthenLayer = nullptr;
    int shownTab = starTab;
    // All four requests use the same command and are told apart by their notes. One object for
    // each lets every button wait for its own reply.
    PendingRequest raisingStar{Cmd::flySword, "SWORD_STARUP_NOTE"},
        raisingLevel{Cmd::flySword, "SWORD_LEVELUP_NOTE"};
    PendingRequest showing{Cmd::flySword, "SWORD_ON_NOTE"}, hiding{Cmd::flySword, "SWORD_OFF_NOTE"};
};

CCB_PANEL(CCBFlySwordUpgrade)
CCB_PANEL(CCBFlySwordUpInfo)
