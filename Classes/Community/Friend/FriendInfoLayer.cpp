/*
 * Shows the profile of a player: his hero with equipment, attributes and skills, and his
 * followers, each of whom can be tapped to take the hero's place in the view. showProfile() opens
 * the popup and sends the request, and nothing is filled in until a reply for the same user
 * arrives. The reply is turned into a HeroData, its followers are sorted into it, and both views
 * then read from that one object. Hero and follower share the same nodes, so each view starts with
 * showHeading(), which clears the figure and hides the title before new ones are set.
 */
#include "Community/Friend/FriendInfoLayer.h"

#include "Community/Control/EquipTips.h"
#include "Community/Control/ItemView.h"
#include "Community/Control/ListBox.h"
#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/SkillHero.h"
#include "Community/Control/SkillTips.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzTopLayer.h"
#include "Network/Messages/Town.h"
#include "Network/OnlineManager.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/HeroTitleConfig.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/PartnerSkillConf.h"
#include "ResourcesManager/SkillConf.h"
#include "Rules/AttributeFormulas.h"
#include "UserData.h"
#include "Utility/ForeignText.h"
#include "Utility/LocalLanguage.h"
#include "engine/files.h"

using namespace LIB_FORMULA;
using LocalLanguage::formatLocalString;

namespace {

using Profile = cli_user_get_other_user_out;

// Counts the numbered helper nodes as well as the consecutive positions that showHelpers() looks
// through, so the layout has to offer as many.
constexpr int helperPlaces = 3;

// Copies the reply into a HeroData, so that the getters used for one's own hero, such as
// getFightPoint(), also work out the numbers of this one. The followers are not set here, but by
// the caller.
HeroData* heroIn(const Profile& profile) {
    HeroData* const hero = HeroData::create();
    hero->isOwn = false;
    hero->roleId = profile.unit_id;
    hero->unit.name = fitToShow(profile.nick);
    // The reply tells a level, while the hero is given experience. The table supplies the
    // experience that belongs to the level.
    hero->setExp(GameData::getLVExp(profile.level));
    hero->setInForceExp(profile.in_force_exp);
    hero->setNerveLevel(profile.nerve_level);
    // The names are bound by the order in which the members are declared, not by their own names.
    // Another order in `base_attrs` would still compile and swap the values. The hit points come
    // from a field of their own and lead the list.
    const auto& [outAttack, outDefence, inAttack, inDefence, toughness] = profile.base_attrs;
    hero->trainAttribute = {profile.hp, outAttack, outDefence, inAttack, inDefence, toughness};
    hero->swordLevel = profile.sword_level;
    hero->swordStars = profile.sword_stars;
    hero->swordStrengthen = profile.sword_strengthen;
    hero->passiveLevels = profile.skill_levels;
    hero->guildSkillBits = profile.guild_skill_bits;
    hero->titleIndex = profile.title;
    // The millions of the code have to be the hero's own unit: for unit 12 that is 12,000,000 to
    // 12,999,999. Anything else leaves the first skill as it was created.
    if (profile.ultimate_skill / 1'000'000 == profile.unit_id) // not every server tells it
        hero->skills[0] = profile.ultimate_skill;
    // Place 0 belongs to the ultimate skill, so the others start at 1. The copy doesn't check the
    // room at its target, which has to hold one more than the reply brings.
    std::ranges::copy(profile.skills, hero->skills.begin() + 1);
    std::ranges::copy(profile.slots, hero->starStones.begin());
    for (const package_book_t& book : profile.books) hero->addUniqueKungFuItem(book);
    // The type of the item is the key under which createUserItem() looks for the slot. A piece
    // without a record is left out, and of two with the same type the later one stays.
    for (const package_equipment_t& piece : profile.equipment) // addEquipItem() would announce a change
        if (const item* const record = GameData::getItem(piece.item_id))
            hero->equipment[record->item_type] = piece;
    return hero;
}

// Those who hold a position come first, in its order; then the finer cards, and the more experienced.
std::vector<follower_info_t> inShownOrder(std::vector<follower_info_t> followers) {
    // Has to come before the sort, whose key reads the card without a test. entryFor() passes on
    // the same followers, so showFollower() relies on it too.
    std::erase_if(followers, [](const follower_info_t& one) { return !GameData::getItem(one.item_id); });
    // Stable, so followers equal in all five parts of the key keep the order of the reply.
    std::ranges::stable_sort(followers, {}, [](const follower_info_t& one) {
        const item& card = *GameData::getItem(one.item_id);
        const bool isIdle = one.position == followerIdle;
        // The parts are compared from left to right, and the lower goes first. False precedes
        // true, so those with a position lead whatever number followerIdle has. The minus turns
        // the rest round: 500 and 200 experience become -500 and -200, and 500 leads. Widening to
        // i64 first makes that a true negative number even for an unsigned value. The card's level
        // weighs more than its quality.
        return std::tuple(isIdle, one.position, -card.level, -card.quarty, -i64(one.exp));
    });
    return followers;
}

// A skill's icon with its name and level beside it.
class ProfileSkill : public LayoutPanel<ProfileSkill, Node> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/FriendInfoSkill.ccbi";

    // `tipId` and `tipIndex` are those of SkillTips::setSkill().
    static Node* of(const SkillBaseConf_t* skill, int level, u32 tipId, int tipIndex) {
        // A skill that the tables don't know gives null, so callers can pass on the result of a
        // lookup untested.
        ProfileSkill* const view = skill ? create() : nullptr;
        if (!view) return nullptr;
        view->LblName->text = skill->name;
        view->LblLevel->text = formatText("Lv.%d", level);
        view->BtnSkill->setImage(formatText("skillicon/skillicon_%d.png", skill->ID));
        // The tap comes long after of() has returned, so the lambda holds its numbers by value.
        view->BtnSkill->onTouchEnd = {view, [=](ProfileSkill*) {
                                          SkillTips* const tip = SkillTips::create();
                                          if (!tip) return;
                                          tip->setSkill(tipId, level, tipIndex);
                                          showTip(tip);
                                      }};
        return view;
    }

private:
    CCB_NODES(QzButton, BtnSkill)
    CCB_NODES(Label, LblName, LblLevel)
};

class FriendInfoLayer : public LayoutPanel<FriendInfoLayer, GrayLayer> {
public:
    static constexpr auto layoutFile = "CCBHeroResource/FriendInfoLayer.ccbi";

    // Both values are stored before the request goes out. The reply is checked against the id, and
    // a refusal against the command that belongs to the source.
    void setUserID(u32 id, ProfileFrom source) {
        userId = id;
        from = source;
        OnlineManager* const online = OnlineManager::sharedManager();
        if (from == ProfileFrom::thisServer) online->userGetOtherUser(userId);
        else online->userGetOtherUserInOtherServer(userId);
    }

private:
    CCB_NODES(Node, Content, spriteHero, weap2, followSkill, Helpers)
    CCB_NODES(Sprite, HeroTitle)
    CCB_NODES(Label, lblName, lblLevel, lblVIPLevel, lblHightestLevel, LblBoost, LblChance, LblNoHelpers)
    CCB_NODES(DigitLabel, lblFightPoint)
    CCB_NODES(ListBox, Followers, nodeskill1)
    CCB_NUMBERED(ItemView, Slot, 1, 8)
    CCB_NUMBERED(ItemView, Helper, 1, helperPlaces)
    CCB_NUMBERED(Label, Value, attrHp, attrCrit) // by the kind of attribute, as the next two
    CCB_NUMBERED(Label, Lent, attrHp, attrCrit)
    CCB_NUMBERED(Sprite, Gift, attrHp, attrCrit)
    CCB_OBSERVE("GET_OTHER_USER_NOTE", onGetOtherComplete)
    CCB_OBSERVE("REFUSED_NOTE", onRefused)

    void loadLayer() override { touch(-100, -102); }

    // Closes the window only if its own request was refused and no profile is shown yet. Refusals
    // of other commands, or those that come after the reply, leave it open.
    void onRefused(const Refusal* refusal) {
        const u16 asked = from == ProfileFrom::thisServer ? u16(Cmd::getOtherUser) : u16(Cmd::getRemoteUser);
        if (refusal && refusal->command == asked && !hero) removeFromParent();
    }

    void onGetOtherComplete(const Profile* profile) {
        // The note may carry the profile of another player, asked for elsewhere, so only the id
        // that this window waits for is taken.
        if (!profile || profile->user_id != userId) return;
        hero = heroIn(*profile);
        hero->followers = inShownOrder(profile->followers);
        lblVIPLevel->text = formatLocalString("CmtHero_tip_1", profile->vip_level);

        // On another server the same id is somebody else.
        UserData& user = *UserData::sharedInstance();
        hero->isOwn = userId == user.userId && from == ProfileFrom::thisServer;
        // One's own profile brings a new list of followers, so the stored one is replaced by it,
        // sorted and without unknown cards.
        if (hero->isOwn) user.ex->followers = hero->followers;

        Content->visible = true;
        createUserItem();
        Followers->fill(hero->followers, [&](const follower_info_t& one) { return entryFor(one); });
        showHero();
    }

    void createUserItem() {
        // Slots are numbered from 1, and the number is also the key in `equipment`. An empty slot
        // is cleared, so a second reply leaves no old icon behind.
        for (int slot = 1; slot <= Slot.size(); ++slot) {
            Slot[slot]->onTap = {
                this, [slot](FriendInfoLayer* self, Node* icon) { self->onEquipInfo(slot, icon); }};
            if (hero->hasEquipItem(slot)) Slot[slot]->setItem(hero->equipment.at(slot).item_id);
            else Slot[slot]->clear();
        }
    }

    void onEquipInfo(int slot, Node* icon) {
        EquipTips* const tip = EquipTips::create();
        tip->setEquipInfo(hero, hero->equipment.at(slot), EquipTips::noButtons, icon, false, true);
        showTip(tip);
    }

    Node* entryFor(const follower_info_t& follower) {
        Node* const entry = Node::create();
        entry->setContentSize({116, 112});
        ItemView* const head = place(entry, ItemView::create(0), {58, 68});
        head->nameWidth = 112;
        // Holds a copy of the record, so the tap doesn't depend on the list from which the entry
        // was made.
        head->onTap = {this, [follower](FriendInfoLayer* self) { self->showFollower(follower); }};
        head->setFollower(follower);
        if (follower.position != followerIdle) {
            const char* const flag =
                follower.position == followerFights ? "Friend/fights.png" : "Friend/helps.png";
            place(entry, Sprite::create(flag), {94, 96});
        }
        return entry;
    }

    // The two that can be shown

    void showHero() {
        lblFightPoint->text = std::to_string(hero->getFightPoint());
        showHeading(hero->unit.name, hero->getLV(), GameData::getLVLimit(), true);
        showQuality(lblName, 1);
        if (SkillHero* const figure = spriteHero->addChild(SkillHero::create(hero->roleId)))
            figure->playstand();

        // The title stays hidden, as showHeading() left it, unless it is known, its picture exists
        // and the picture can be set. The file is tested first, so a missing one is never loaded.
        if (const HeroTitleinfo_t* const worn = GameData::getHTFromIndex(hero->titleIndex)) {
            const std::string picture = formatText("Bonus/ht_%d.png", worn->id);
            HeroTitle->visible = Files::exists(picture) && HeroTitle->setPicture(picture);
        }

        // The values are found by the kind of attribute, and the 0 in front fills the place before
        // attrHp. The order has to follow the kinds up to attrCrit, or numbers would stand beside
        // the wrong names. There is no card, so no gift is marked.
        showAttributes({0,
                        hero->getMaxHp(),
                        hero->getOutAttack(),
                        hero->getOutDefence(),
                        hero->getInAttack(),
                        hero->getInDefence(),
                        hero->getToughness(),
                        hero->getCrit()},
                       showHelpers(followerHelpsHero),
                       nullptr);
        // Takes places 1 to 4 and so leaves out the ultimate skill at 0. A code holds the skill
        // and its level in the last three digits: 12003 is skill 12 at level 3.
        nodeskill1->fill(std::span(hero->skills).subspan(1, 4), [](u32 code) {
            return ProfileSkill::of(
                GameData::getSkillConf(code / 1000), code % 1000, code / 1000, SkillTips::ofHero);
        });
    }

    void showFollower(const follower_info_t& follower) {
        const item& card = *GameData::getItem(follower.item_id);
        const u32 level = get_follower_level(follower);
        showHeading(card.item_name, level, GameData::getFollowerMaxLv(card.quarty), false);
        showQuality(lblName, card.quarty);
        const std::string picture =
            formatText("standby/sprite_%d.png", CommonUtility::getPartnerResourceId(card.item_id));
        if (Sprite* const figure = place(spriteHero, Sprite::create(picture), {0, -30}, Anchor::bottom))
            shrinkInto(figure, {380, 290});

        // Only the one who fights has helpers to show. For everyone else followerIdle hides them,
        // and what is lent stays 0.
        const AttrArray lent =
            showHelpers(follower.position == followerFights ? followerHelpsFighter : followerIdle);
        AttrArray own{}, helped{};
        get_follower_attrs(card.item_id, level, own);
        ByAttribute<i64> values{};
        // With 100 of his own and 20 lent, the value reads 120 and the remark beside it +20.
        // `helped` holds the same sums in the type that the formula below takes.
        for (const u32 kind : allAttributes) values[kind] = helped[kind] = own[kind] + lent[kind];
        showAttributes(values, lent, &card);
        // The first part doesn't know of the helpers, so the worth of what they lend is added as a
        // difference. If it gives 5000, and the attributes are worth 1300 with help and 1200
        // without, 5100 is shown.
        lblFightPoint->text =
            std::to_string(getBattleFollowerFightPoint(card.item_id, level, follower.skill_level) +
                           cal_role_fight_by_attrs(helped) - cal_role_fight_by_attrs(own));

        const PartnerConf_t* const partner = GameData::getPartnerConf(card.partnerID);
        // A card without a partner has no skill either, and ProfileSkill::of() then answers null.
        const auto* const skill = partner ? GameData::getPartnerSkillConf(partner->skillID) : nullptr;
        nodeskill1->setCells(
            {ProfileSkill::of(skill, follower.skill_level, card.partnerID, SkillTips::ofPartner)});
        LblBoost->text = formatLocalString("skilltip_2", int(get_follower_skill_blow(follower.skill_level)));
        LblChance->text = formatLocalString(
            "skilltip_3", int(get_follower_skill_trigger_probability(follower.skill_level)));
    }

    // What both have

    void showHeading(const std::string& shownName, u32 level, u32 topLevel, bool isHero) {
        lblName->text = shownName;
        lblLevel->text = formatText("Lv.%d", level);
        lblHightestLevel->text = formatLocalString("profile_top_level", topLevel);
        // The hero's weapon and VIP level, and the follower's skill, take turns: one side is
        // hidden whenever the other is shown.
        weap2->visible = lblVIPLevel->visible = isHero;
        followSkill->visible = !isHero;
        HeroTitle->visible = false;
        spriteHero->removeAllChildren();
    }

    // Of a follower's card, the attributes that he lends when he helps are marked.
    void showAttributes(const ByAttribute<i64>& values, const AttrArray& lent, const item* card) {
        // Value, Lent and Gift are numbered by the same kinds, both ends included, so one index
        // serves all three. A lent amount of 0 leaves its remark empty, and without a card every
        // mark is hidden.
        for (u32 kind = attrHp; kind <= attrCrit; ++kind) {
            Value[kind]->text = std::to_string(values[kind]);
            Lent[kind]->text = lent[kind] > 0 ? formatText("+%d", lent[kind]) : "";
            Gift[kind]->visible = card && std::ranges::count(card->helper, kind) > 0;
        }
    }

    // Those of the three positions from this one on, or none for followerIdle. Answers what they lend.
    AttrArray showHelpers(FollowerPosition first) {
        Helpers->visible = first != followerIdle;
        LblNoHelpers->visible = !Helpers->visible;

        AttrArray lent{};
        for (int number = 1; number <= helperPlaces && Helpers->visible; ++number) {
            // The numbers of the nodes start at 1, hence the -1: from a first position of 5, node
            // 2 looks for position 6.
            const auto helper =
                std::ranges::find(hero->followers, first + number - 1, &follower_info_t::position);
            // Cleared before the search is judged, so a position without a helper doesn't keep the
            // one from the view before.
            Helper[number]->clear();
            if (helper == hero->followers.end()) continue;

            // Keeps the id of the card, not the iterator, which would not outlive a change of the
            // list.
            Helper[number]->onTap = {this, [card = helper->item_id](FriendInfoLayer*, Node* icon) {
                                         QzTips::showItemTip(card, 0, 1, icon, true);
                                     }};
            Helper[number]->setFollower(*helper);
            // The same `lent` goes through every round and gathers what the helpers give at their
            // own levels. Empty positions add nothing.
            get_follower_assist_attrs(helper->item_id, get_follower_level(*helper), lent);
        }
        return lent;
    }

    u32 userId = 0;
    ProfileFrom from = ProfileFrom::thisServer;
    Ref<HeroData> hero; // null until the reply
};

} // namespace

CCB_PANEL(FriendInfoLayer)

void showProfile(u32 userId, ProfileFrom from) {
    // The request is sent only after the popup exists, so that there is a window to take the
    // reply. If none could be opened, nothing is asked.
    if (auto* const profile = QzTopLayer::getInstance()->showPopup<FriendInfoLayer>())
        profile->setUserID(userId, from);
}
