/*
 * Builds the town's menu buttons from one table and keeps their places, dots and countdowns
 * current. reSortMenu decides where each button stands and whether it is seen, from the fold, the
 * withheld tag, what is offered and the button the tutorial's hand points at; folding and
 * withholding both end there. Notes lead to a full refresh or to the dots alone, and updateTimer
 * watches for offers that begin or end. A button's tag is its identity throughout: it finds the
 * button, its caption and the window that a press opens.
 */
#include "Community/CmtLayer/CmtBtnLayer.h"

#include "Community/CmtLayer/MenuBadges.h"
#include "Community/Control/NoticeCoat.h"
#include "Community/MenuTag.h"
#include "Community/SubLayerManager.h"
#include "Controlls/Placement.h"
#include "Controlls/QzScaleButton.h"
#include "Controlls/QzToggleButton.h"
#include "Global.h"
#include "TimerManager.h"
#include "Tutorial/MenuFunctions.h"
#include "Tutorial/QzTutorialLayer.h"
#include "UserDataEx.h"
#include "Utility/LocalLanguage.h"
#include "engine/actions.h"

// Within a group, the first stands nearest to the screen's right edge or to the toggle.
const CmtBtnLayer::Entry CmtBtnLayer::entries[] = {
    {MenuTag::guild, "BtnGuild", "gang.png", Group::lowerFold},
    {MenuTag::smithy, "BtnSmithy", "strengthen_unselect.png", Group::lowerFold},
    {MenuTag::skills, "BtnSkills", "skill_unselect.png", Group::lowerFold},
    {MenuTag::followers, "BtnFollowers", "knight_unselect.png", Group::lowerFold},
    {MenuTag::settings, "BtnSettings", "system_unselect.png", Group::lowerFold},

    {MenuTag::mainTasks, "BtnTasks", "task_btn.png", Group::upperFold},
    {MenuTag::flySword, "BtnSword", "flysword.png", Group::upperFold},
    {MenuTag::starStones, "BtnStars", "star_house.png", Group::upperFold},
    {MenuTag::uniqueKungFu, "BtnKungFu", "unique_kungfu.png", Group::upperFold},
    {MenuTag::friends, "BtnFriends", "friend.png", Group::upperFold},
    {MenuTag::heroTitles, "BtnTitles", "herotitle.png", Group::upperFold},

    {MenuTag::worldMap, "BtnMap", "map_unselect.png", Group::topRow},
    {MenuTag::welfare, "BtnWelfare", "welfare_unselect.png", Group::topRow},
    {MenuTag::rankings, "BtnRankings", "hero_rank_unselect.png", Group::topRow},
    {MenuTag::functions, "BtnFunctions", "play_icon.png", Group::topRow},
    {MenuTag::arena, "BtnArena", "sports.png", Group::topRow},
    {MenuTag::activities, "BtnActivities", "daily_btn.png", Group::topRow},
    {MenuTag::onlineBonus, "BtnOnlineBonus", "online_bonus.png", Group::topRow},

    {MenuTag::updateGift, "BtnUpdateGift", "update_gift_icon.png", Group::secondRow},
    {MenuTag::eventBoardTab9, "BtnDoubleExp", "exp2.png", Group::secondRow},

    {MenuTag::bag, "BtnBag", "role_unselect.png", Group::besideToggle},
    {MenuTag::followerDraws, "BtnFollowerDraws", nullptr, Group::besideToggle},
    {MenuTag::mallItems, "BtnMall", "store_unselect.png", Group::aboveToggle},

    {MenuTag::eventBoard, "BtnEvents", "bulletinboard.png", Group::column},
    {MenuTag::flySwordPreview, "BtnSwordPreview", nullptr, Group::column},
    {MenuTag::arenaPreview, "BtnArenaPreview", nullptr, Group::column},
    {MenuTag::guildPreview, "BtnGuildPreview", nullptr, Group::column},
    {MenuTag::dharmaPreview, "BtnTemplePreview", nullptr, Group::column},
    {MenuTag::teamPreview, "BtnTeamPreview", nullptr, Group::column},
    {MenuTag::uniqueKungFuPreview, "BtnKungFuPreview", nullptr, Group::column},

    {MenuTag::activityPreview, "BtnFirstGift", nullptr, Group::gift},
    {MenuTag::secondActivityPreview, "BtnSecondGift", nullptr, Group::gift},
};

namespace {
constexpr double foldSeconds = 0.3;
// Moves and turns run under this tag, so they can be stopped without ending other actions on the
// same button.
constexpr std::uint32_t foldAction = 10000;
constexpr int menuCaptionTag = 100;

bool isPreviewTag(int tag) {
    // This relies on the numbering of the tags: whatever lies between these two counts as a
    // preview.
    return tag >= MenuTag::activityPreview && tag <= MenuTag::secondActivityPreview;
}

bool isOffered(kUIMenuTag tag) {
    const TimerManager* const clock = TimerManager::getInstance();
    // These two follow the clock alone and never ask isIgnorMenu. The first gift must pass both
    // its own test and the general one.
    if (tag == MenuTag::onlineBonus) return clock->getOnlineBonusID() != 0;
    if (tag == MenuTag::eventBoardTab9) return clock->getDoubleExpTimer() > 0;
    if (tag == MenuTag::activityPreview && UserDataEx::shareInstance()->hasRechargeFirstBonusGotYet())
        return false;
    return !isIgnorMenu(tag);
}

std::string menuCaptionOf(kUIMenuTag menu) {
    // The key is made from the tag's number, so a tag of 12 reads "town_menu_12". Renumbering the
    // tags would mix up the captions.
    return LocalLanguage::getLocalString(formatText("town_menu_%d", int(menu)));
}
} // namespace

Label* addMenuCaption(Node* button, kUIMenuTag menu) {
    Label* const caption = addLabel(button, menuCaptionOf(menu), 16, {button->getContentSize().width / 2, 2});
    // showCountdown finds the label again by this tag.
    caption->tag = menuCaptionTag;
    caption->outline = {2, {38, 21, 38, 255}};
    caption->box = {76, 0};
    caption->shrinksToFit = true;
    return caption;
}

// Building

CmtBtnLayer::CmtBtnLayer(Point giftPlace) : giftPlace(giftPlace) {
    // The toggle must be there before refreshMenu runs, since placeOf measures from its position.
    // It lies at depth 1, over the buttons at 0 and under its badge at 2.
    toggle = addChild(new QzToggleButton, 1);
    toggle->initWithFile("CCBCommunityResource/community_btn.png", buttonPriority - 1); // others fly past it
    toggle->name = "BtnToggle";
    toggle->position = {Global::_screen_width - 46, 52};
    toggle->rotation = -90;
    toggle->onTouchEnd = {this, &CmtBtnLayer::onToggle};

    // The badge is a node of its own beside the toggle, not its child, so the dot does not turn
    // when the toggle does.
    toggleBadge = place(this, Node::create(), toggle->position);
    toggleBadge->setContentSize(toggle->getContentSize());
    toggleBadge->setZOrder(2);

    for (const Entry& entry : entries) createMenuItem(entry);
    refreshMenu();

    TimerManager::getInstance()->addTimerDelegate(this);
    // These notes work out the places anew, as they may change what is offered. Those of the next
    // list touch only the dots.
    for (const char* const note :
         {"HAS_DAILY_NOTE", "UPDATE_TASK_LIST_NOTE", "EXPCHANGE_NOTE", "LVCHANGE_AWARD", "SWORD_GET_NOTE"})
        observers.emplace_back(note, this, &CmtBtnLayer::refreshMenu);
    for (const char* const note : {"FRIEND_REQUEST_NOTE",
                                   "GETMISSIONCOMPLETE_NOTE",
                                   "WANTED_TASK_FINISH_NODE",
                                   "LIMIT_SHOP_STATE_UPDATE"})
        observers.emplace_back(note, this, &CmtBtnLayer::showDailyCommonTip);
}

void CmtBtnLayer::createMenuItem(const Entry& entry) {
    // An entry without a picture gets the one that getMenuImg names for its tag.
    const std::string picture =
        entry.picture ? std::string("CCBCommunityResource/") + entry.picture : getMenuImg(entry.tag);
    QzScaleButton* const button = addChild(QzScaleButton::create(picture, buttonPriority), 0, entry.tag);
    // The entry then simply has no button; the methods that look one up by tag allow for null.
    if (!button) return;

    const Size size = button->getContentSize();
    button->name = entry.name;
    button->setScaleValue(1.2f);
    // The area reaches 10 points below the picture and ends at its top: for a height of 80, from
    // -10 to 80.
    button->setTouchRect({0, -10, size.width, size.height + 10}); // with its caption
    button->onTouchEnd = {this, &CmtBtnLayer::onButtonClick};
    // These lie beneath the windows' ways out; the others, where a thumb taps a talk away.
    button->isHarmless = entry.group == Group::topRow || entry.group == Group::secondRow;
    addMenuCaption(button, entry.tag);
}

// Where the buttons stand

void CmtBtnLayer::refreshMenu() {
    // This goes first, since both the places and the dots ask isIgnorMenu.
    refreshIgnorMenu();
    reSortMenu(false);
    showDailyCommonTip();

    const TimerManager* const clock = TimerManager::getInstance();
    showCountdown(MenuTag::onlineBonus, clock->getOlineBonusTimer());
    showCountdown(MenuTag::eventBoardTab9, clock->getDoubleExpTimer());
}

// Null also for a button that exists but is not offered now.
Node* CmtBtnLayer::getBtnByTag(kUIMenuTag tag) const { return isOffered(tag) ? getChildByTag(tag) : nullptr; }

void CmtBtnLayer::reSortMenu(bool animate) {
    const Entry* const pointedAt = entryPointedAt();
    // Counts the places given out in each group. An entry that is not offered takes none, so the
    // next one moves up. One that is merely folded away or withheld keeps its place, and the row
    // shows a gap there instead of shifting.
    std::map<Group, int> taken;
    for (const Entry& entry : entries) {
        Node* const button = getChildByTag(entry.tag);
        if (!button) continue;
        if (!isOffered(entry.tag)) {
            button->stopActionByTag(foldAction);
            button->visible = false;
            continue;
        }

        const bool makesWay = entry.group == Group::besideToggle || entry.group == Group::aboveToggle;
        // The groups that unfold are seen while the menu is open, those that make way while it is
        // folded, and the rest in both states. The withheld button is seen in neither.
        const bool shown = entry.tag != withheld && (folded ? !unfolds(entry.group) : !makesWay);
        const Point goal = placeOf(entry.group, taken[entry.group]++);

        // An earlier flight has to end here, or its closing show or hide would undo what is
        // decided now.
        button->stopActionByTag(foldAction);
        const bool flies = animate && &entry != pointedAt; // or the hand would point at another meanwhile
        if (flies && goal != button->position) {
            // A button that is to appear is seen from the start of its flight; one that is to
            // vanish stays visible until it lands.
            button->visible |= shown;
            button->runAction(
                Act::sequence({Act::moveTo(foldSeconds, goal), shown ? Act::show() : Act::hide()}),
                foldAction);
        } else {
            button->position = goal;
            button->visible = shown;
        }
        // The button pointed at has jumped to its goal instead of flying, so the hand can be sent
        // there at once.
        if (&entry == pointedAt && shown) QzTutorialLayer::getInstance()->setControlTipPos(toWorld(goal));
    }
}

Point CmtBtnLayer::placeOf(Group group, int index) const {
    constexpr float across = 80, up = 88;

    const Point corner = toggle->position;
    const Point top{corner.x, Global::_screen_height - 44};
    const Point leftwards{-across * float(index), 0};
    // While the menu is open, the groups that make way are pushed 260 to the right. The first one
    // beside the toggle then stands at corner.x - 80 + 260, which is 134 beyond the screen's edge.
    const Point aside{folded ? 0 : 3 * across + 20, 0};
    switch (group) {
    case Group::lowerFold:
        // Folded, all of them lie on the toggle itself. Unfolded, index 0 is 80 to its left and
        // index 2 is 240.
        return folded ? corner : corner + leftwards + Point{-across, 0};
    case Group::upperFold:
        return folded ? corner : corner + leftwards + Point{0, up};
    case Group::topRow:
        return top + leftwards;
    case Group::secondRow:
        // The second row starts under the third button of the top row, at 160 to the left and 88
        // down.
        return top + leftwards + Point{-2 * across, -up};
    case Group::besideToggle:
        return corner + leftwards + Point{-across, 0} + aside;
    case Group::aboveToggle:
        return corner + Point{0, up} + aside;
    case Group::column:
        // Index 0 stands 176 above the toggle, which leaves the place at 88 to the upper fold and
        // to the button above the toggle.
        return corner + Point{0, up * float(index + 2)};
    case Group::gift:
        break;
    }
    // The index plays no part here: the gift group has a single place, given to the constructor.
    return giftPlace;
}

void CmtBtnLayer::withhold(kUIMenuTag tag) {
    // One tag at a time: withholding another brings the former back under the usual rules.
    withheld = tag;
    reSortMenu(false);
}

// Folding

void CmtBtnLayer::onToggle() { openToggleMenu(!folded, true); }

void CmtBtnLayer::foldAway() {
    const Entry* const pointedAt = entryPointedAt();
    // If the hand points at a button that folding would hide, the menu stays open.
    if (!pointedAt || !unfolds(pointedAt->group)) openToggleMenu(true, true);
}

void CmtBtnLayer::openToggleMenu(bool fold, bool animate) {
    // Without a change nothing moves and no note is sent, so those who listen hear of real changes
    // only.
    if (fold == folded) return;

    folded = fold;
    reSortMenu(animate);
    toggle->stopActionByTag(foldAction);
    toggle->runAction(Act::rotateTo(animate ? foldSeconds : 0, fold ? -90 : 0), foldAction);
    // The chat's bar in the town listens to this: it fades in when the menu folds and out when it
    // opens.
    post("TOWN_BAR_FOLD_NOTE", fold);
}

void CmtBtnLayer::bringIntoView(kUIMenuTag tag) {
    const Entry* const entry = std::ranges::find(entries, tag, &Entry::tag);
    if (entry == std::end(entries)) return;

    // Nothing is animated here, so when this returns the button already stands where a hand can
    // point at it. The groups that are seen in both states need no change of the fold.
    if (unfolds(entry->group)) openToggleMenu(false, false);
    if (entry->group == Group::besideToggle || entry->group == Group::aboveToggle)
        openToggleMenu(true, false);
    reSortMenu(false); // it may have been on its way
}

const CmtBtnLayer::Entry* CmtBtnLayer::entryPointedAt() const {
    const QzTutorialLayer* const overlay = QzTutorialLayer::getInstance();
    const Node* const button = overlay->getControlTipTarget();
    // A forced hand has lifted it out, to its own side.
    if (!button || (button->getParent() != this && button->getParent() != overlay)) return nullptr;
    const Entry* const entry = std::ranges::find(entries, button->tag, &Entry::tag);
    // Null too when the hand points at something outside the table, such as the toggle.
    return entry == std::end(entries) ? nullptr : entry;
}

// Dots and countdowns

void CmtBtnLayer::showDailyCommonTip() {
    for (const Entry& entry : entries) updateIconEffect(entry.tag, !hasMenuDot(entry.tag));
    // The friends' button is out of sight while the menu is folded, so its dot is repeated on the
    // toggle.
    setNoticeCoat(toggleBadge, hasMenuDot(MenuTag::friends));
}

void CmtBtnLayer::updateIconEffect(kUIMenuTag tag, bool hide) {
    // A menu that isIgnorMenu leaves out gets no dot, whatever the caller asks for.
    if (Node* const button = getChildByTag(tag)) setNoticeCoat(button, !hide && !isIgnorMenu(tag));
}

bool CmtBtnLayer::hasIconEffect(kUIMenuTag tag) const {
    const Node* const button = getChildByTag(tag);
    // Tells what the button wears at the moment, not whether hasMenuDot would give it a dot.
    return button && button->getChildByTag(noticeCoatTag);
}

void CmtBtnLayer::updateTimer(float) {
    const TimerManager* const clock = TimerManager::getInstance();
    const bool waitsForBonus = clock->getOnlineBonusID() != 0 && clock->getOlineBonusTimer() > 0;
    // True for one tick only, when the wait ends. While time is left the flag becomes true; on the
    // first tick at 0 the exchange answers true and stores false, and on the next it answers
    // false. The flag is global, so it outlasts this layer.
    const bool bonusHasCome =
        std::exchange(Global::_isShow_onlineBonus_effct, waitsForBonus) && !waitsForBonus;
    const Node* const doubleExp = getChildByTag(MenuTag::eventBoardTab9);
    // The double experience has no such flag. Its button's visibility is compared with the offer
    // instead, and a difference asks for a refresh.
    if (bonusHasCome || (doubleExp && doubleExp->visible != isOffered(MenuTag::eventBoardTab9)))
        refreshMenu();

    showCountdown(MenuTag::onlineBonus, clock->getOlineBonusTimer());
    showCountdown(MenuTag::eventBoardTab9, clock->getDoubleExpTimer());
}

// In place of the caption, while there is time left.
void CmtBtnLayer::showCountdown(kUIMenuTag tag, int seconds) {
    const Node* const button = getChildByTag(tag);
    Label* const caption = button ? button->getChildByTag<Label>(menuCaptionTag) : nullptr;
    if (!caption) return;

    // The label shows one second less than is left: 61 appears as one minute, and 1 as zero. At 0
    // the caption comes back.
    if (seconds > 0) TimerManager::showTimeWithFormat(caption, "", kTimeHoursMinutesSeconds, seconds - 1);
    else caption->text = menuCaptionOf(tag);
}

// A press

void CmtBtnLayer::onButtonClick(Node* button) {
    const auto tag = kUIMenuTag(button->tag);
    UserDataEx* const ex = UserDataEx::shareInstance();

    QzTutorialLayer::getInstance()->removeControlTip();
    post("CMTHEROSTOPRUN_NOTE");
    if (isPreviewTag(tag)) {
        // The preview is noted as known before its dot is taken off, and the dot goes at once
        // without waiting for the next refresh.
        ex->setForeshowKnown(tag);
        updateIconEffect(tag, true);
    }
    // Set before the window opens, so that it is in place while the map is being built.
    if (tag == MenuTag::worldMap) ex->showStarRewards = true;
    SubLayerManager::getInstance()->showSubLayerByTag(tag, ShowSubLayerType::fresh);
}
