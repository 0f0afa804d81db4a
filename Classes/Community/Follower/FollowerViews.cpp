/*
 * Turns card ids and follower records into what the screens show: configuration, attributes, fight
 * points, pictures and list rows. The lookups lead from a card to its partner, and give null or a
 * blank record when the card is unknown. Attributes are gathered into zeroed arrays, which
 * followerRows pairs with their gains for display. Nothing is cached here: assistsFrom reads the
 * user's followers at each call, drawn nodes hang on the holder passed in, and the selection among
 * rows rests on the tags given at creation.
 */
#include "Community/Follower/FollowerViews.h"

#include "Community/Control/QzTipsLayer.h"
#include "Community/Control/SkillTips.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/QualityColors.h"
#include "Rules/AttributeFormulas.h"
#include "Rules/CostFormulas.h"
#include "UserDataEx.h"
#include "Utility/FormatText.h"

using namespace LIB_FORMULA;

const PartnerConf_t* partnerOfCard(u32 cardId) {
    const item* const card = GameData::getItem(cardId);
    return card ? GameData::getPartnerConf(u32(card->partnerID)) : nullptr;
}

FollowerFullInfo fullInfoOf(const follower_info_t& follower) {
    const item* const card = GameData::getItem(follower.item_id);
    // Items of other classes get the blank record too, so a caller that compares fields needs no
    // separate check.
    if (!card || card->itemClass() != ItemClass::card) return {};
    return {.followerId = i32(follower.follower_id),
            .itemId = i32(follower.item_id),
            .exp = i32(follower.exp),
            .position = follower.position,
            .skillLevel = follower.skill_level,
            .itemLevel = card->level,
            .level = i32(get_follower_level(follower)),
            .quality = card->quarty,
            .partnerId = card->partnerID,
            .feedExp = i32(get_follower_feed_exp(follower))};
}

AttrArray attributesOfCard(u32 cardId, u32 level) {
    AttrArray attrs{};
    get_follower_attrs(cardId, level, attrs);
    return attrs;
}

static int get_card_factor(const follower_info_t& follower) {
    const item* const card = GameData::getItem(follower.item_id);
    if (follower.position != followerIdle) return follower.position;
    // Smaller factors sort first. Level 3 with quality 5 gives 1000500 and level 2 with quality 9
    // gives 1010100, so level outweighs quality while quality stays below 100. An unknown card
    // gets 1031000 and comes after the known ones; deployed followers return their small position
    // number and lead the list.
    return 1031000 - (card ? card->level * 10000 + card->quarty * 100 : 0);
}

bool cardsort(const follower_info_t& a, const follower_info_t& b) {
    const int first = get_card_factor(a), second = get_card_factor(b);
    // At equal factors the more experienced comes first. Two equal followers give false in both
    // directions, as a sort requires of its comparison.
    return first != second ? first < second : a.exp > b.exp;
}

AttrArray assistsFrom(u8 firstPosition) {
    AttrArray lent{};
    for (const follower_info_t& helper : UserDataEx::shareInstance()->followers) {
        // The window is three positions wide: a first position of 2 takes in 2, 3 and 4. The
        // helpers add up in the one array.
        if (helper.position >= firstPosition && helper.position < firstPosition + 3)
            get_follower_assist_attrs(helper.item_id, get_follower_level(helper), lent);
    }
    return lent;
}

int fightPointsOf(const follower_info_t& follower) {
    const int own =
        getBattleFollowerFightPoint(follower.item_id, get_follower_level(follower), follower.skill_level);
    // Only the fighter is credited with his helpers' attributes; anyone else counts for his own
    // points alone.
    return own + (follower.position == followerFights
                      ? cal_role_fight_by_attrs(assistsFrom(followerHelpsFighter))
                      : 0);
}

// The kinds are listed in display order, and each gets a row even when its value is zero. A
// lenderId of 0 marks none; otherwise the kinds in that card's helper list are marked.
std::vector<AttributeRows::Row> followerRows(const AttrArray& values, const AttrArray& gains, u32 lenderId) {
    const item* const lender = lenderId != 0 ? GameData::getItem(lenderId) : nullptr;
    std::vector<AttributeRows::Row> rows;
    for (const u32 kind :
         {attrHp, attrCrit, attrToughness, attrInAttack, attrOutAttack, attrInDefence, attrOutDefence})
        rows.push_back({kind,
                        values[kind],
                        gainText(gains[kind]),
                        lender && std::ranges::count(lender->helper, kind) > 0});
    return rows;
}

Sprite* showCard(Node* place, u32 cardId, u32 level, u32 skillLevel) {
    // The place is emptied first, so it can be reused without cards piling up.
    place->removeAllChildren();
    return place->addChild(CommonUtility::createFollowerCardIcon(cardId, int(level), int(skillLevel), false));
}

void showStandby(Node* holder, u32 cardId) {
    constexpr float belowHisFeet = 14;
    // Clearing comes before the picture is looked up, so a card without one leaves the holder
    // empty instead of showing the previous partner.
    holder->removeAllChildren();
    if (const int picture = CommonUtility::getPartnerResourceId(cardId); picture > 0)
        place(holder,
              Sprite::create(formatText("standby/sprite_%d.png", picture)),
              {0, -belowHisFeet},
              Anchor::bottom);
}

std::string getBattleFlagResName(u8 position) {
    if (position == followerIdle) return {};
    return position == followerFights ? "CCBFollower/battleFlag.png" : "CCBFollower/assistFlag.png";
}

void showSkillOfCard(u32 cardId, u32 level) {
    const PartnerConf_t* const partner = partnerOfCard(cardId);
    SkillTips* const tip = partner ? SkillTips::create() : nullptr;
    if (!tip) return;
    tip->setSkill(u32(partner->ID), int(level), SkillTips::ofPartner);
    showTip(tip);
}

void openFollowerDraws() {
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::followerDraws, ShowSubLayerType::push);
}

void showOverWindow(Node* opener, Node* popup) {
    // The climb starts at the opener itself and stops at the nearest GrayLayer, or at the topmost
    // ancestor if there is none. Order 1 puts the popup above children of the default order 0.
    Node* window = opener;
    while (window->getParent() && !dynamic_cast<GrayLayer*>(window)) window = window->getParent();
    window->addChild(popup, 1);
}

// Rows

FollowerRow* FollowerRow::create(const Look& look, int tag, Callback<Node*> onTap) {
    auto* const row = new FollowerRow;
    row->setSelected(false);
    row->tag = tag;
    row->onTouchEnd = std::move(onTap);

    // Head and frame share this node so that one scale fits both: a head limited to 74 ends up
    // about 62 wide. The frame is added second and so lies over the head.
    Node* const portrait = place(row, Node::create(), {44, 40});
    portrait->setScale(0.84f);
    if (Sprite* const head = portrait->addChild(Sprite::create(look.head))) {
        shrinkInto(head, {74, 74});
        head->grey = look.grey;
    }
    portrait->addChild(Sprite::create(formatText("CCBFollower/follower_frame_%d.png", look.quality)));

    // With a level the name moves up to 54 to leave room for the level line at 24; without one it
    // sits at 40, level with the portrait.
    Label* const name =
        addLabel(row, look.name, 20, {88, look.level ? 54.f : 40.f}, Colors::white, Anchor::left);
    if (look.quality > 1) {
        const FollowerLabelColors colors = followerQualityColors(look.quality);
        name->color = colors.text;
        name->outline = {2, Rgba::of(colors.outline)};
        keepReadable(name);
    }
    // The name starts at 88, so a width of 108 ends it at 196, short of the badge placed at 216;
    // the wider 144 would reach 232.
    shrinkInto(name, {look.badge.empty() || look.level ? 144.f : 108.f, 40}); // beside the badge, or above it
    if (look.level) addLabel(row, formatText("Lv.%d", look.level), 17, {90, 24}, Colors::gold, Anchor::left);
    if (!look.badge.empty()) place(row, Sprite::create(look.badge), {216, 22});
    return row;
}

void FollowerRow::setSelected(bool selected) {
    setButtonBgImage(selected ? "public/row_light.png" : "public/row.png", "public/row_light.png");
}

void selectRow(const std::vector<Weak<FollowerRow>>& rows, int tag) {
    // A tag that no row carries clears the whole selection. Rows that are already gone are
    // skipped.
    for (FollowerRow* const row : rows)
        if (row) row->setSelected(row->tag == tag);
}
