/*
 * Shows the hero or one of his followers, with figures, helpers and the buttons that fit. The
 * list's choice drives it: show picks the hero's or the follower's view, and both end in setHelper
 * for the helper slots. Changes of position all pass through sendPosition, and nothing is moved
 * here ahead of the server's reply; the followers' list in the player's data remains the source.
 */
#include "Community/Follower/CCBFollowerAttribute.h"

#include "Community/Control/SkillHero.h"
#include "Community/Follower/CCBFollowerLayer.h"
#include "Community/Follower/CCBFollowerLvUpLayer.h"
#include "Community/Follower/CardPickers.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "Rules/AttributeFormulas.h"
#include "Tutorial/TutorialManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"

using LocalLanguage::getLocalString;

static Node* openFromHub(kUIMenuTag tag, ShowSubLayerType type = ShowSubLayerType::push) {
    return SubLayerManager::getInstance()->showSubLayerByTag(tag, type);
}

CCBFollowerAttribute::CCBFollowerAttribute()
    : placing(Cmd::placeFollower, "USER_SETPOSITION_FOR_FOLLOWER_SUCC") {}

void CCBFollowerAttribute::loadLayer() {
    list = addChild(CCBFollowerListPanel::create());
    list->showsHero = true;
    list->onChosen = {this, &Self::show};
}

Node* CCBFollowerAttribute::selectDefaultFollowerCard() {
    const std::vector<follower_info_t>& followers = UserDataEx::shareInstance()->followers;
    // The minimum of an empty range is undefined, so this has to be ruled out first.
    if (followers.empty()) return nullptr;
    // The least by cardsort is the card that sorts first. Once it is selected, the result is the
    // button that sends it to fight, or null if it fights already.
    select(std::ranges::min(followers, cardsort).follower_id);
    return selected().position == followerFights ? nullptr : static_cast<ControlButton*>(btnFight);
}

// Showing

void CCBFollowerAttribute::show(u32 followerId) {
    HeroButtons->visible = followerId == CCBFollowerListPanel::hero;
    FollowerButtons->visible = !HeroButtons->visible;
    if (HeroButtons->visible) showHero();
    else showFollower(selected());
}

// His own figures hold what his helpers lend already.
void CCBFollowerAttribute::showHero() {
    const UserData& user = *UserData::sharedInstance();
    HeroData& hero = *user.hero;
    showInfo(user.nickname, hero.getLV(), GameData::getLVLimit(), hero.getFightPoint());
    Figure->removeAllChildren();
    if (SkillHero* const figure = Figure->addChild(SkillHero::create(hero.roleId))) figure->playstand();

    // Filled by position, so the order must match the attribute numbers, beginning with an unused
    // 0. Places not listed are zero.
    const AttrArray values = {0,
                              u32(hero.getMaxHp()),
                              u32(hero.getOutAttack()),
                              u32(hero.getOutDefence()),
                              u32(hero.getInAttack()),
                              u32(hero.getInDefence()),
                              u32(hero.getToughness()),
                              u32(hero.getCrit())};
    // The helpers' share goes in as a remark and is not added, unlike in showFollower, where the
    // card's figures come without it.
    Attributes->show(followerRows(values, assistsFrom(followerHelpsHero)));
    setHelper(followerHelpsHero);
}

void CCBFollowerAttribute::showFollower(const follower_info_t& follower) {
    const item* const card = GameData::getItem(follower.item_id);
    // For an unknown item the name, figure and attributes stay as they were.
    if (!card) return;
    const u32 level = LIB_FORMULA::get_follower_level(follower),
              topLevel = GameData::getFollowerMaxLv(card->quarty);
    const bool fights = follower.position == followerFights;
    showInfo(card->item_name, level, topLevel, fightPointsOf(follower));
    showStandby(Figure, card->item_id);

    // Helpers lend to the one who fights; for the others the share is all zero and the helper
    // slots are hidden below.
    const AttrArray lent = fights ? assistsFrom(followerHelpsFighter) : AttrArray{};
    AttrArray values = attributesOfCard(card->item_id, level);
    // A card with 100 of its own and 20 lent shows 120, with the 20 passed along separately for
    // the remark.
    for (const u32 kind : allAttributes) values[kind] += lent[kind];
    Attributes->show(followerRows(values, lent, card->item_id));
    setHelper(fights ? followerHelpsFighter : followerIdle);

    btnFight->setTitle(getLocalString(fights ? "str_out_battle" : "str_in_battle"));
    btnLevelUp->visible = level < topLevel;
    // This button serves those placed beyond followerFights; the fighter himself leaves by
    // btnFight, whose title has changed to match.
    btnClickout->visible = follower.position > followerFights;
}

void CCBFollowerAttribute::showInfo(const std::string& who, u32 level, u32 topLevel, int fightPoints) {
    LblName->text = who;
    LblLevel->text = formatText("Lv.%d", level);
    LblMaxLevel->text = LocalLanguage::formatLocalString("str_max_level", topLevel);
    FightPoints->text = std::to_string(fightPoints);
}

void CCBFollowerAttribute::setHelper(u8 firstPosition) {
    Helpers->visible = firstPosition != followerIdle;
    NoHelpers->visible = !Helpers->visible;
    if (!Helpers->visible) return;

    const std::vector<follower_info_t>& followers = UserDataEx::shareInstance()->followers;
    for (int number = 1; number <= Helper.size(); ++number) {
        SlotButton* const slot = Helper[number];
        // The slots stand for consecutive positions: if the first is 5, slot 3 is position 7.
        const u8 position = u8(firstPosition + number - 1);
        // The same slots serve the hero and the fighter, so the handler is replaced at each
        // showing and carries the position by value.
        slot->onTap = {this, [position](Self* self) { self->onHelperSelect(position); }};

        const auto helper = std::ranges::find(followers, position, &follower_info_t::position);
        if (helper != followers.end()) {
            slot->showFollower(*helper);
            continue;
        }
        slot->clear();
        const Point middle = slot->getContentSize().centre();
        // The plus lies over the slot's middle and would catch the tap there, so it gets the
        // slot's own handler.
        if (auto* const add =
                place(slot, QzButton::create("CCBFollower/add_helper.png", slot->getTouchPriority()), middle))
            add->onTouchEnd = slot->onTap;
        if (Sprite* const ring = place(slot, Sprite::create("public/public_bag_frame_sele.png"), middle))
            ring->runAction(CRUtils::createPulse());
    }
}

// Positions

follower_info_t CCBFollowerAttribute::selected() const {
    // Returned by value: what the caller holds does not follow later changes to the list.
    return UserDataEx::shareInstance()->getFollowerInfo(list->getSelected());
}

void CCBFollowerAttribute::onFight() {
    const follower_info_t follower = selected();
    // One button for both ways: a follower who does not fight is sent in, the one who does is
    // taken out. The position named is followerFights in either case.
    sendPosition(follower.position != followerFights, followerFights, follower);
    TutorialManager::getInstance()->trySkipShowStepAndFinish(
        CCBFollowerLayer::lessonStep, CCBFollowerLayer::sendToFight, true);
}

// Names the place he holds now as the one to leave.
void CCBFollowerAttribute::onClickout() { sendPosition(false, selected().position, selected()); }

void CCBFollowerAttribute::onHelperSelect(u8 position) {
    auto* const picker = CCBFollowerHelperSelectorLayer::create();
    if (!picker) return;
    picker->setBattlePos(position);
    picker->onChosen = {this, [position](Self* self, const follower_info_t& helper) {
                            // Choosing the helper who already has this place would change nothing,
                            // so no request is made. One from another place is sent with the new
                            // position.
                            if (helper.position != position) self->sendPosition(true, position, helper);
                        }};
    showOverWindow(this, picker);
}

// The list refreshes itself when the reply has moved them.
void CCBFollowerAttribute::sendPosition(bool on, u8 position, const follower_info_t& follower) {
    OnlineManager& online = *OnlineManager::sharedManager();
    // The lambda refers to this call's arguments instead of copying them, so it is valid only
    // while send is running.
    placing.send(
        [&] { return online.userFollowerOnBattle(on, position, follower.follower_id, follower.item_id); },
        {});
}

// Ways out

void CCBFollowerAttribute::onLevelUp() {
    // Read before the other window opens, since that may close this panel and its list. The id is
    // handed on once the new panel exists.
    const u32 followerId = list->getSelected();
    TutorialManager::getInstance()->trySkipStepAndFinish(CCBFollowerLayer::lessonStep);
    if (auto* const panel = dynamic_cast<CCBFollowerLvUpLayer*>(
            openFromHub(MenuTag::followerLevelUp, ShowSubLayerType::fresh)))
        panel->setManCard(followerId);
}

void CCBFollowerAttribute::onUpSkill() { openFromHub(MenuTag::skills); }
void CCBFollowerAttribute::onUpEquip() { openFromHub(MenuTag::smithy); }
void CCBFollowerAttribute::onUpSword() { openFromHub(MenuTag::flySword); }
