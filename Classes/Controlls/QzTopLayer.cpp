/*
 * Shows tips, flying rewards, popups and boxes above the rest of the game, all by way of one
 * shared layer. Tips and reward cards carry their whole life in one action sequence that ends in
 * their own removal, so nobody has to keep track of them. Lists of rewards go through flyItems(),
 * which numbers the items that fly, and flyItemToPortrait(), which turns the number into a delay.
 * The waiting mark is instead one lasting node, put on and taken off the stage.
 */
#include "Controlls/QzTopLayer.h"

#include "Community/Control/AwardDetailLayer.h"
#include "Community/Control/ItemSprite.h"
#include "Community/Control/QzTips.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/CardReveal.h"
#include "Controlls/ColorLabelTTF.h"
#include "Controlls/ItemIcons.h"
#include "Controlls/LayoutPanel.h"
#include "Controlls/PanelHooks.h"
#include "Controlls/Placement.h"
#include "Controlls/QualityLabel.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzMessageBox.h"
#include "Controlls/QzWaitForConnectLayer.h"
#include "Controlls/RemindMessageBox.h"
#include "Global.h"
#include "Network/MessageBox.h"
#include "ResourcesManager/EffectResource.h"
#include "ResourcesManager/GameData.h"
#include "ResourcesManager/ItemConfig.h"
#include "ResourcesManager/SwapItemConfig.h"
#include "UserData.h"
#include "Utility/CommonUtility.h"
#include "Utility/LocalLanguage.h"
#include "Utility/Saturating.h"
#include "engine/actions.h"
#include "engine/director.h"
#include "engine/random.h"
#include "platform/OcProxy.h"

#include <cmath>

using LocalLanguage::getLocalString;

QzTopLayer* QzTopLayer::getInstance() {
    static auto* const instance = forever(new QzTopLayer);
    return instance;
}

QzTopLayer::QzTopLayer() : waiting(QzWaitForConnectLayer::WaitLayerInit()) {
    swallowsTouches = false;
    asksTopmostFirst = true;
    setTouchPriority(Priority::topOverlay);
    setTouchEnabled(true);
}

QzTopLayer::~QzTopLayer() = default;

// The waiting mark

void QzTopLayer::ShowWaiting() {
    // Calls are not counted: after three ShowWaiting() calls a single RemoveWaiting() takes the
    // mark away.
    if (waiting->getParent()) return;
    addChild(waiting, waitingZ, waitingTag);
    waiting->runLoading();
}

void QzTopLayer::RemoveWaiting() { waiting->detach(Cleanup::no); }

// Tips

constexpr int tipTextTag = 1;
constexpr Size tipTextRoom{560, 44}; // the dark part of the band, clear of its lines

// Goes down through every depth but leaves out the node it is given, whose own fade is a step of
// riseAndFade(). The 0.4 seconds fit into that step's 0.5, so the text is gone before the tip is
// removed.
static void fadeLbl(Node* tip) {
    for (Node* part : tip->getChildren()) {
        part->runAction(Act::fadeOut(0.4));
        fadeLbl(part); // the pieces of a coloured text
    }
}

// Lasts two seconds: 0.5 rising, 1 standing still, 0.5 fading. The children are looked up only
// when the call step runs, 1.5 seconds in, so text added after this function returns still fades;
// addTipBand() relies on that.
static void riseAndFade(Node* tip) {
    tip->runAction(Act::sequence({Act::moveBy(0.5, {0, 60}),
                                  Act::delay(1),
                                  Act::call(tip, fadeLbl),
                                  Act::fadeOut(0.5),
                                  Act::removeSelf()}));
}

Point QzTopLayer::getTipPosition() const { return Director::designSize().centre(); }

Node* QzTopLayer::addTipBand() {
    Sprite* const band = place(this, Sprite::create(), getTipPosition() - Point{0, 20});
    band->setPicture("public/tips_bg.png");
    riseAndFade(band);
    return band;
}

void showLocalTip(std::string_view textKey) {
    QzTopLayer::getInstance()->ShowTip(LocalLanguage::getLocalString(textKey));
}

void QzTopLayer::ShowTip(const std::string& text) {
    Node* const band = addTipBand();
    Label* const label = addLabel(band, text, 20, band->getContentSize().centre());
    label->tag = tipTextTag;
    label->box = tipTextRoom;
    label->shrinksToFit = true;
    label->verticalAlign = VerticalAlign::centre;
}

void QzTopLayer::ShowTip(const std::string& text, const std::vector<Color>& colors, Color other) {
    Node* const band = addTipBand();
    Node* const label = ColorLabelTTF::createParagraph(text, 20, other, colors);
    place(band, label, band->getContentSize().centre())->tag = tipTextTag;
    shrinkInto(label, tipTextRoom);
}

void QzTopLayer::ShowSimpleTip(const std::vector<std::string>& lines, Color color) {
    if (lines.empty()) return;
    constexpr float width = 368, margin = 65;
    Node* const tip = place(this, Node::create(), getTipPosition());
    tip->tag = tipTextTag;
    float y = margin;
    for (const std::string& line : lines) {
        Label* const label = addOutlinedLabel(tip, line, 24, {width / 2, y}, color, Anchor::bottom);
        y += label->getContentSize().height;
    }
    tip->setContentSize({width, y + margin});
    riseAndFade(tip);
}

// Rewards

void QzTopLayer::ShowRewards(const Items& items) { flyItems(items, getTipPosition(), false); }

void QzTopLayer::ShowRewards(const std::vector<package_item_t>& stacks) {
    ShowRewards(CommonUtility::toItemUnitVector(stacks));
}

void QzTopLayer::ShowRecipeRewards(int exchangeId) {
    if (const SwapItem_t* const recipe = GameData::getSwapItem(exchangeId)) ShowRewards(recipe->itemsOut);
    else logLine("QzTopLayer::ShowRecipeRewards: there is no recipe %d", exchangeId);
}

void QzTopLayer::ShowSingleTip(u32 itemId, u32 count) {
    // Tested here as well as in flyItems(), which plays its burst once for any list, even one in
    // which nothing flies.
    if (!isItemNoIcon(itemId)) ShowRewards(Items{{itemId, count}});
}

void QzTopLayer::ShowBoxTip(const std::vector<package_item_t>& stacks, Point from) {
    flyItems(CommonUtility::toItemUnitVector(stacks), from, true);
}

void QzTopLayer::flyItems(const Items& items, Point from, bool bounce) {
    int turn = 0;
    for (const item_unit_t& unit : items) {
        // Only items that fly use up a turn, so one without an icon leaves no pause: if it is the
        // second of three, the others get turns 0 and 1.
        if (!isItemNoIcon(unit.item_id))
            flyItemToPortrait(unit.item_id, unit.count, from, turn++, bounce, true);
    }
    showTipEffect(from);
}

constexpr int rewardCardTag = 1002;

// True while at least one card is a child here; a card goes when its sequence ends. Sprites sent
// by flySpritToPortrait() are not given this tag.
bool QzTopLayer::areRewardsFlying() const { return getChildByTag(rewardCardTag); }

void QzTopLayer::showTipEffect(Point point) {
    constexpr int burst = 41;
    place(this, EffectResource::spriteWithEffect({.id = burst}), point == Point{} ? getTipPosition() : point);
}

// An item that the tables lack gets its frame and its count all the same.
static Node* createRewardCard(u32 itemId, u32 count) {
    Sprite* const card = Sprite::create();
    card->setPicture("public/tip_frame.png");
    const Size size = card->getContentSize();
    const Point below{size.width / 2, -12};

    if (const item* const record = GameData::getItem(itemId)) {
        Sprite* const band = place(card, Sprite::create("public/tip_bottom.png"), below);
        Label* const name = addOutlinedLabel(card, record->item_name, 16, below);
        showQuality(name, record->quarty);
        // Widens the band to the name plus 15 on either side, but never narrows it: a name 150
        // wide on a band of 120 gives 1.5, a name 60 wide gives 1. Without a band there is no
        // width to divide by.
        if (band)
            band->scaleX = std::max(1.f, (name->getContentSize().width + 30) / band->getContentSize().width);

        place(card, Sprite::create(CommonUtility::getItemIcon(itemId)), size.centre());
        if (record->itemClass() != ItemClass::card && CommonUtility::getPartnerResourceId(itemId) > 0)
            CommonUtility::addFragmentFlag(card);
    } else {
        logLine("QzTopLayer::flyItemToPortrait: there is no item %u", itemId);
    }
    const std::string amount = "X" + UserData::getShortNum(count);
    addOutlinedLabel(card, amount, 18, {size.width - 5, 5}, Colors::white, Anchor::bottomRight);
    return card;
}

// Somewhere on the upper half of a circle, for a flight to swing out to.
static Point randomSwing() {
    constexpr int radius = 200;
    const float dx = Random::below(2 * radius) - radius;
    // By the circle's equation a dx of 120 gives a height of 160, and a dx of -200 gives 0. The
    // height is never negative, so the caller alone decides between up and down.
    return {dx, std::sqrt(radius * radius - dx * dx)};
}

static Action* flight(Point swing, Point end, float scale) {
    return Act::together({Act::scaleTo(0.5, scale), Act::curveTo(0.5, swing, swing, end)});
}

// Gives a card one sequence: wait for its turn, appear, bounce if asked, fly, go. Without a bounce
// a card is on view for 0.9 seconds and the next follows after 0.5, so they overlap; with a bounce
// it takes 2.9 seconds and the next waits 3.5, so each has the stage to itself.
void QzTopLayer::flyItemToPortrait(
    u32 itemId, u32 count, Point from, int index, bool bounce, bool normalSize) {
    const Point start = fromWorld(from);
    Node* const card = place(this, createRewardCard(itemId, count), start);
    card->tag = rewardCardTag;
    card->setScale(normalSize ? 1 : 1.5f);

    const auto appear = [&](Node* part) {
        // Hidden at once, not when the action starts, or the card would be seen throughout its
        // delay. Index 2 waits 1.4 seconds, or 7.4 with a bounce.
        part->opacity = 0;
        return Act::sequence({Act::delay(index * (bounce ? 3.5 : 0.5) + 0.4), Act::fadeIn(0.2)});
    };
    for (Node* part : card->getChildren()) part->runAction(appear(part));

    std::vector<Action*> steps{appear(card), Act::delay(0.2)};
    if (bounce)
        steps.push_back(
            Act::repeat(Act::sequence({Act::moveBy(0.5, {0, 20}), Act::moveBy(0.5, {0, -20})}), 2));

    const Size screen = Director::designSize();
    const Point bag{screen.width - 90, 60}, portrait{60, screen.height - 60};
    const Point swing = randomSwing();
    // The height is negated, so a card swings out below its start, while flySpritToPortrait()
    // swings upwards. With a menu node the goal is the bag at the lower right, else the portrait
    // at the upper left. The scale of 0.5 is the final one, also for a card that began at 1.5.
    steps.push_back(flight(start + Point{swing.x, -swing.y}, panelHooks().menuNode() ? bag : portrait, 0.5f));
    steps.push_back(Act::removeSelf());
    card->runAction(Act::sequence(steps));
}

void QzTopLayer::flySpritToPortrait(Node* sprite, Point from, Point to) {
    if (!place(this, sprite, fromWorld(from), Anchor::bottomLeft)) return;
    sprite->opacity = 0;
    // Built after place(), because the swing is measured from the position that place() gave the
    // sprite.
    sprite->runAction(Act::sequence({Act::delay(0.1),
                                     Act::fadeIn(0.2),
                                     Act::delay(0.2),
                                     flight(sprite->position + randomSwing(), to, 0.7f),
                                     Act::removeSelf()}));
}

// Popups

constexpr std::size_t compactAwardCapacity = 10;

void QzTopLayer::ShowAwardLayer(const Items& items, bool merge) {
    // Fourteen entries with eight different ids shrink to eight and fit the compact popup; with
    // twelve ids they stay too long and go to the detailed layer. A list of ten or fewer keeps its
    // order and its repeated ids.
    showCompactAwardLayer(merge && items.size() > compactAwardCapacity ? mergeItemUnit(items) : items);
}

void QzTopLayer::showCompactAwardLayer(const Items& items) {
    Node* const popup = items.size() <= compactAwardCapacity ? showPopupLayer("CCBPrayAward") : nullptr;
    // A dynamic_cast of null is null, so a list too long and a panel that could not be made both
    // lead to AwardDetailLayer.
    if (auto* const compact = dynamic_cast<AwardPopup*>(popup)) compact->loadAwards(items);
    else addChild(AwardDetailLayer::createAward(items));
}

// The map starts each id at 0 and keeps ids sorted, so {5, 2}, {3, 1}, {5, 4} become {3, 1}, {5,
// 6}. The counts go through saturatingSum() because a plain u32 sum would wrap round to a small
// number.
QzTopLayer::Items QzTopLayer::mergeItemUnit(const Items& items) {
    std::map<u32, u32> totals;
    for (const item_unit_t& unit : items)
        totals[unit.item_id] = saturatingSum(totals[unit.item_id], unit.count);
    Items merged;
    for (const auto& [itemId, count] : totals) merged.push_back({itemId, count});
    return merged;
}

Node* QzTopLayer::showPopupLayer(const std::string& className, const std::string& layoutFile, bool centred) {
    Node* const popup = CCBDefine::createCCBNode(className, layoutFile);
    addPopup(popup, centred);
    return popup;
}

void QzTopLayer::addPopup(Node* popup, bool centred) {
    if (popup && centred) centre(popup);
    addChild(popup);
}

void QzTopLayer::showFollowerInfo(int itemId, int value) {
    Node* const popup = CCBDefine::createCCBNode("CCBShowFollowInfo");
    if (auto* const info = dynamic_cast<FollowerInfoPopup*>(popup)) info->setItem(itemId, value);
    addPopup(popup, true);
}

void QzTopLayer::onItem(Node* itemSprite) {
    if (auto* const icon = dynamic_cast<ItemSprite*>(itemSprite))
        QzTips::showItemTip(icon->itemId, icon->price, icon->count, icon, true);
}

void QzTopLayer::popCardLayer(u32 cardId, Callback<Node*> touched, u32 level, u32 skillLevel) {
    addChild(CardReveal::create(cardId, touched, int(level), int(skillLevel)), 0, cardRevealTag);
}

// Boxes

static const std::string& orUsual(const std::string& text, const char* key) {
    // The result may refer to the caller's own text, so it must not outlive that string.
    return text.empty() ? getLocalString(key) : text;
}

BaseMessageBox* QzTopLayer::showOKMsgBox(const std::string& message,
                                         Align alignment,
                                         const std::string& title,
                                         const std::string& okText,
                                         Answer ok,
                                         bool keepPlace) {
    BaseMessageBox* const box = BaseMessageBox::create(orUsual(title, "default_title"), message, false, ok);
    box->setBtnText(1, orUsual(okText, "default_ok_text"));
    box->setMsgAlignment(alignment);
    if (!keepPlace) box->moveMessage({0, 20});
    return addChild(box);
}

BaseMessageBox* QzTopLayer::showOKCancelMsgBox(const std::string& message,
                                               Align alignment,
                                               const std::string& title,
                                               const std::string& okText,
                                               const std::string& cancelText,
                                               Answer ok,
                                               Answer cancel) {
    BaseMessageBox* const box =
        BaseMessageBox::create(orUsual(title, "default_title"), message, true, ok, cancel);
    box->setBtnText(1, orUsual(okText, "default_ok_text"));
    box->setBtnText(2, orUsual(cancelText, "default_cancel_text"));
    box->setMsgAlignment(alignment);
    return addChild(box);
}

void QzTopLayer::showRemindMsgBox(int key, const std::string& message, Answer ok, Answer cancel) {
    RemindMessageBox::create(key, message, ok, cancel)->showMessageBox();
}

bool QzTopLayer::HasShowAnyKindOfBox() const {
    // Looks only for direct children with these two tags; other boxes do not count.
    return getChildByTag(MessageBox::connectionLost) || getChildByTag(MessageBox::kicked);
}

static void prompt(QzMessageBox::Kind kind, const std::string& message, BaseMessageBox::Answer ok) {
    QzMessageBox* const box = QzMessageBox::create(kind, {}, message, ok);
    box->setMsgAlignment(Align::centre);
    box->showMessageBox();
}

// Mode 3 hands over to the platform and shows no box. Only mode 1 offers a cancel button; any
// other number gets OK alone, just as forcedUpdate does.
void QzTopLayer::ShowUpdate(int mode) {
    logLine("QzTopLayer::ShowUpdate=%d", mode);
    if (mode == updateByPhone) return OcProxy::Inst()->versionUpdate();
    prompt(mode == optionalUpdate ? QzMessageBox::okAndCancel : QzMessageBox::okOnly,
           LocalLanguage::formatLocalString("new_version_need_update", OcProxy::Inst()->getAppName()),
           {this, &QzTopLayer::goUpdate});
}

void QzTopLayer::goUpdate() { OcProxy::Inst()->nativeOpenForum(Global::_update_url); }

namespace {

// Its button tries again, so the back key leaves it alone, and asks whether to quit.
struct RetryBox : BaseMessageBox {
    explicit RetryBox(Answer retry) : BaseMessageBox({}, getLocalString("net_fail_retry"), false, retry, {}) {
        setMsgAlignment(Align::centre);
        setBtnText(1, getLocalString("word_ok"));
        button1->name = KeyNames::mainDeed;
    }
    bool onBackKey() override { return false; }
};

} // namespace

void QzTopLayer::ShowNetClose(Answer retry) { (new RetryBox(retry))->showMessageBox(); }

void QzTopLayer::goExit(const std::string& message) {
    prompt(QzMessageBox::okOnly, message, {this, [](QzTopLayer*) { Director::end(); }});
}

void QzTopLayer::showBulletinDelay() {
    SubLayerManager::getInstance()->showSubLayerByTag(MenuTag::eventBoard, ShowSubLayerType::fresh);
}
