/*
 * Item ids become pictures here, and pictures become icons, follower cards and head buttons.
 * getPartnerResourceId is the base: its result decides whether an item is shown by a partner's
 * picture or by its own. createButton builds an icon in layers by depth: light at -2, frame at -1,
 * effect at 0, corner texts and fore frame at 10; both createItemSprite functions go through it.
 * The builders of icons, cards and heads return null when the record or the base sprite is
 * missing, so callers must check.
 */
#include "Controlls/ItemIcons.h"

#include "Controlls/HRichLabelTTF.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzTopLayer.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/PartnerConfig.h"
#include "ResourcesManager/QualityColors.h"
#include "Rules/AttributeFormulas.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

using LocalLanguage::formatLocalString;

std::string headOfRole(u32 role) { return formatText("headicon/headicon_%d.png", knownRole(role)); }

namespace CommonUtility {

constexpr int cardFragmentType = 402;

static std::string followerFrame(int quality) {
    return formatText("CCBFollower/follower_frame_%d.png", quality);
}

// A fragment is first resolved to the card that it belongs to. The result is -1 for what is no
// card or has a negative partner id, 0 for a card whose partner is not configured, and otherwise
// the resource number less 2000, so 2015 gives 15. Callers tell -1 and 0 apart, so keep both.
int getPartnerResourceId(u32 itemId) {
    const item* card = GameData::getItem(itemId);
    if (card && card->itemClass() == ItemClass::fragment) card = GameData::getItem(card->card_id);
    if (!card || card->itemClass() != ItemClass::card || card->partnerID < 0) return -1;
    const PartnerConf_t* const partner = GameData::getPartnerConf(card->partnerID);
    return partner ? partner->resourceID - 2000 : 0;
}

std::string getItemIcon(u32 itemId) {
    const int resource = getPartnerResourceId(itemId);
    // Item 500 without a partner gives "item_500.png"; a card or fragment with resource 15 gives
    // "cardicon_15.jpg".
    return resource > 0 ? formatText("cardicon_%d.jpg", resource) : formatText("item_%d.png", itemId);
}

std::string getPartnerCard(u32 itemId) {
    // The class is checked first, because getPartnerResourceId would also answer for a fragment,
    // which is to have no full card. An empty path is the sign for that.
    const int resource = itemClassOf(itemId) == ItemClass::card ? getPartnerResourceId(itemId) : 0;
    return resource > 0 ? formatText("card/card_%d.jpg", resource) : "";
}

// Icons

static Sprite* addCentred(Node* parent, Sprite* sprite, int z = 0, int tag = -1) {
    // place sets the position, and the outer call the depth and the tag.
    return parent->addChild(place(parent, sprite, parent->getContentSize().centre()), z, tag);
}

void addFragmentFlag(Node* icon) {
    place(icon,
          Sprite::create("CCBFollower/fragment_flag.png"),
          icon->getContentSize().centre() + Point{-25, 26});
}

static bool isCardFragment(const item& record) {
    return record.itemClass() == ItemClass::fragment && record.item_type == cardFragmentType;
}

static void addFrame(Node* icon, const item& record, IconLook look) {
    // A back frame excludes the fore frame, even if the look asks for both.
    if (look.withFrame) {
        std::string frame = "public/public_frame_0.png";
        if (record.itemClass() == ItemClass::card) frame = followerFrame(record.quarty);
        else if (isCardFragment(record)) frame = followerFrame(1);
        addCentred(icon, Sprite::create(frame), -1);
    } else if (look.foreFrame && getPartnerResourceId(record.item_id) > 0) {
        addCentred(icon, Sprite::create(formatText("public/fore_frame_%d.png", record.quarty)), 10);
    }
}

static void addEffects(Node* icon, const item& record, IconLook look) {
    static constexpr const char* lights[] = {"green", "blue", "purple", "orange", "red"}; // qualities 1 to 5
    const bool shines = record.itemClass() == ItemClass::card && record.item_type != 0;
    // Quality 1 takes the first light and 5 the last. The check keeps the index inside the array,
    // and other qualities get no light.
    if (shines && record.quarty >= 1 && record.quarty <= std::ssize(lights)) {
        const std::string picture = formatText("CCBFollower/%s_light_bg.png", lights[record.quarty - 1]);
        if (Sprite* const light = addCentred(icon, Sprite::create(picture), -2, iconLightTag)) {
            light->setScale(1.5f);
            light->runAction(Act::forever(Act::rotateBy(1, 360)));
        }
    }
    // Only -1 counts here: a card without a configured partner gives 0, and gets the effect only
    // with a fore frame.
    if (look.foreFrame || getPartnerResourceId(record.item_id) == -1)
        addCentred(
            icon, EffectResource::spriteWithEffect({.id = 37, .loop = true, .speed = 3}), 0, iconEffectTag);
}

static void addCornerText(Node* icon, const std::string& text, Point corner, Point inset, int tag) {
    const Point position = icon->getContentSize().at(corner) + inset;
    Label* const label = addLabel(icon, text, 18, position, Colors::white, corner);
    label->outline.width = 2; // many icons are as light as the text
    icon->addChild(label, 10, tag);
}

// Icons stand as close as 110 points: a longer name shrinks, and then takes a second line.
static void fitName(Label* name) {
    constexpr Size room{106, 34};
    // Names that fit keep their natural size; the box is set only on longer ones.
    if (name->getContentSize().width <= room.width) return;
    name->box = room;
    name->shrinksToFit = true;
    name->verticalAlign = VerticalAlign::centre;
}

ItemSprite* createButton(u32 itemId, int count, Callback<Node*> onTap, int priority, IconLook look) {
    const item* const record = GameData::getItem(itemId);
    ItemSprite* const icon = record ? ItemSprite::create(getItemIcon(itemId), priority) : nullptr;
    if (!icon) return nullptr;
    // The tap handler gets just a node, so the id and the count travel on the icon.
    icon->itemId = itemId;
    icon->count = count;
    icon->onTouchEnd = onTap;

    if (isCardFragment(*record) && itemId != wildFragment) addFragmentFlag(icon);
    addFrame(icon, *record, look);
    if (look.withEffect) addEffects(icon, *record, look);

    // A count of 1 or less is not printed, even when the look asks for counts.
    if (look.withCount && count > 1)
        addCornerText(icon, "X" + UserData::getShortNum(count), Anchor::bottomRight, {-3, -2}, iconCountTag);
    if (itemId >= 20701 && itemId <= 21000)
        addCornerText(
            icon, formatLocalString("d_grade", record->level), Anchor::topRight, {-5, 0}, iconGradeTag);

    if (look.withName) {
        const Point below{icon->getContentSize().width / 2, -20};
        // Default arguments do not apply through a function pointer, so colour and anchor are
        // spelled out. Both helpers must keep the same signature for the choice to compile.
        Label* const name = (look.richName ? addOutlinedLabel : addLabel)(
            icon, record->item_name, 18, below, Colors::white, Anchor::centre);
        name->tag = iconNameTag;
        fitName(name);
    }
    return icon;
}

// Taps go to the shared top layer; the overload below leaves them to the caller's handler.
ItemSprite* createItemSprite(u32 itemId, int count, int priority, IconLook look) {
    return createButton(itemId, count, {QzTopLayer::getInstance(), &QzTopLayer::onItem}, priority, look);
}

ItemSprite* createItemSprite(u32 itemId, int count, Point position, bool withCount, Callback<Node*> onTap) {
    ItemSprite* const icon =
        createButton(itemId, count, onTap, -31, {.withCount = withCount, .foreFrame = true});
    if (!icon) return nullptr;
    icon->tag = 5000;
    icon->position = position;
    return icon;
}

// Followers

static void addNumber(Node* parent, int number, Point position) {
    place(parent,
          DigitLabel::create(std::to_string(number), "BonusNew/number.png", {22, 29}),
          position,
          Anchor::left);
}

static void addSkillIcon(Node* card, const item& record) {
    constexpr Point at{62, 118};
    Node* const skill = card->addChild(Node::create(), 0, 101);
    // createFollowerCardIcon has made sure that the partner is configured before it calls this.
    const int skillId = GameData::getPartnerConf(record.partnerID)->skillID;
    place(skill, Sprite::create(formatText("skillicon/skillicon_%d.png", skillId)), at);
    place(skill, Sprite::create(followerFrame(1)), at);
}

Sprite* createFollowerCardIcon(u32 itemId, int level, int skillLevel, bool showLevelText) {
    constexpr int bestFrame = 6; // each quality above it is a star
    // This path is the check for what follows: it is empty unless the id is a card with a
    // configured partner, so the lookups of the record below and of the partner in addSkillIcon
    // find something.
    const std::string picture = getPartnerCard(itemId);
    if (picture.empty()) return nullptr;
    const item& record = *GameData::getItem(itemId);
    const int frame = std::min(record.quarty, bestFrame);
    Sprite* const card = Sprite::create(formatText("CCBFollower/card_frame_%d.png", frame));
    if (!card) return nullptr;
    addCentred(card, Sprite::create(picture), -1);

    if (Sprite* banner =
            place(card, Sprite::create(formatText("CCBFollower/card_frame_%d_0.png", frame)), {45, 400})) {
        const std::string kind = formatText("CCBFollower/card_frame_type_%d.png", record.item_type);
        place(banner, Sprite::create(kind), banner->getContentSize().centre() + Point{0, 10});
    }
    if (Sprite* sign = place(card, Sprite::create("CCBFollower/txt_fightvalue.png"), {135, 30})) {
        sign->tag = 102;
        sign->setScale(0.85f);
        sign->opacity = showLevelText ? 0 : 255;
        addNumber(sign, LIB_FORMULA::getBattleFollowerFightPoint(itemId, level, skillLevel), {65, 16});
    }
    if (showLevelText) {
        Label* const caption = addLabel(
            card, formatLocalString("txt_arena_cur_card_fight", level), 24, {98, 30}, {250, 164, 42});
        caption->box = {122, 0};
        caption->shrinksToFit = true;
    }
    addSkillIcon(card, record);
    if (Sprite* sign = place(card, Sprite::create("CCBCommunityResource/LV.png"), {232, 90}))
        addNumber(sign, level, sign->getContentSize().centre() - Point{5, 0});

    addNinePatch(card, followerFrame(record.quarty), 18, card->getContentSize().centre(), {310, 480});
    // Quality 8 uses frame 6 and gets two stars, at heights 445 and 407; up to quality 6 the loop
    // does not run.
    for (int star = 0; star < record.quarty - bestFrame; ++star) {
        if (Sprite* sprite =
                place(card, Sprite::create("BattleResultNew/star.png"), {275, 445.f - 38 * star}))
            sprite->setScale(0.5f);
    }
    return card;
}

QzBaseButton* createFollowerHeadIcon(
    const follower_info_t& follower, int priority, bool showName, Callback<Node*> onTap, bool showPlainName) {
    const item* const record = GameData::getItem(follower.item_id);
    QzBaseButton* const button =
        record ? QzBaseButton::create(followerFrame(record->quarty), priority) : nullptr;
    if (!button) return nullptr;
    button->tag = 129;
    button->onTouchEnd = onTap;

    const bool isExperienceCard = follower.item_id > 69000;
    if (Sprite* head = addCentred(button, Sprite::create(getItemIcon(follower.item_id)), 0, 10000)) {
        // The upper left of the head: 5 points out to the left and 10 below its top.
        const Point corner{-5, head->getContentSize().height - 10};
        if (Sprite* badge = place(head, Sprite::create("CCBCommunityResource/role_type_bg_1.png"), corner)) {
            // The level is worked out from the follower's experience for this quality, not taken
            // from the item's record.
            const u32 level = GameData::getFollowerLevelByExp(follower.exp, record->quarty);
            addLabel(badge, std::to_string(level), 16, badge->getContentSize().centre());
            // Experience cards keep the badge as a hidden child, so their level does not show.
            badge->visible = !isExperienceCard;
        }
    }

    if (showName || showPlainName) {
        const FollowerLabelColors colors = followerQualityColors(record->quarty);
        auto* const name = HRichLabelTTF::create(record->item_name, Fonts::bold, 20, colors.text);
        // With both flags set the name is outlined; the plain one needs showName to be false.
        if (showName) name->setStroke(colors.outline, 2);
        keepReadable(name);
        fitName(place(button, name, {button->getContentSize().width / 2, -16}));
    }
    return button;
}

} // namespace CommonUtility
