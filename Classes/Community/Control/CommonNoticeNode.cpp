/*
 * Keeps a list of waiting messages and draws up to three of them as icons. Entries come from the
 * settings at the start, and later through notes from the server and the town. Changes go through
 * pushMsg() or removeMsg(), followed by refreshNoticeIcon(), which draws the row anew. A tap first
 * takes the message off the list, then explains it in a box whose OK button leads to the panel
 * that the table names.
 */
#include "Community/Control/CommonNoticeNode.h"

#include "Community/MenuTag.h"
#include "Community/RoutedPanel.h"
#include "Community/SubLayerManager.h"
#include "Controlls/CRUtils.h"
#include "Controlls/Placement.h"
#include "Controlls/QzButton.h"
#include "Controlls/QzMessageBox.h"
#include "Network/OnlineManager.h"
#include "UserData.h"
#include "Utility/LocalLanguage.h"
#include "engine/settings.h"

using LocalLanguage::formatLocalString;
using LocalLanguage::getLocalString;

namespace {

// What the box says about a type and where it leads. The text is formatted with the message's
// value; without a page, the panel is opened but not turned.
struct Meaning {
    int type;
    const char* textKey;
    kUIMenuTag panel;
    std::optional<RoutedPanel::Page> page;
};

// A type without an entry gets no box: a tap on its icon just removes it.
constexpr Meaning meanings[] = {
    {SysMsg::escortRobbed, "notice_msg_bodyguard", MenuTag::escort, RoutedPanel::Page::report},
    {SysMsg::escortArrived, "notice_msg_bodyguard_award", MenuTag::escort},
    {SysMsg::arenaChallenged, "notice_msg_sport", MenuTag::arena, RoutedPanel::Page::report},
    {SysMsg::worldBossReward, "notice_msg_worldboss", MenuTag::welfare, RoutedPanel::Page::rewardCentre},
    {SysMsg::giftsWaiting, "notice_msg_openselfgift", MenuTag::welfare, RoutedPanel::Page::rewardCentre},
    {SysMsg::offlineExp, "notice_msg_offline_exp", MenuTag::offlineExp},
    {SysMsg::friendReward, "notice_msg_add_friend_reward", MenuTag::friendRecommendations},
};

const Meaning* meaningOf(int type) {
    const auto found = std::ranges::find(meanings, type, &Meaning::type);
    return found == std::end(meanings) ? nullptr : found;
}

// The player may have claimed them since the message came.
u32 giftsLeft() { return UserDataEx::shareInstance()->giftBoxes; }

std::string explanation(const Meaning& meaning, int value) {
    // For gifts the present count replaces the message's value. If 3 were announced and all are
    // opened by now, the text for none is shown.
    if (meaning.type != SysMsg::giftsWaiting) return formatLocalString(meaning.textKey, value);
    return formatLocalString(giftsLeft() ? meaning.textKey : "notice_msg_openselfgift_isempty", giftsLeft());
}

std::string settingsKeyOf(int type) {
    return UserData::sharedInstance()->settingsKey(formatText("msg_type_%d", type));
}

} // namespace

CommonNoticeNode::CommonNoticeNode() {
    anchor = Anchor::right;
    // Zero in the settings stands for no message, which is how removeMsg() clears one.
    for (int type = 0; type <= int(lastSysMsgType); ++type) {
        if (const int value = Settings::getInt(settingsKeyOf(type))) pushMsg(type, value);
    }
    refreshNoticeIcon();
}

void CommonNoticeNode::onGetSysMsgCbk(const cli_user_sys_msg_noti_out* news) {
    if (!news) return;
    for (const sys_noti_info_t& message : news->messages) {
        // A stored value goes before the one that arrives: with 5 in the settings and 2 in the
        // message, 5 is listed.
        const int kept = Settings::getInt(settingsKeyOf(message.msg_type)); // with what came before
        pushMsg(message.msg_type, kept ? kept : int(message.value));
    }
    refreshNoticeIcon();
}

void CommonNoticeNode::onAddOtherMsgCbk(const std::map<int, int>* values) {
    if (!values) return;
    for (const auto& [type, value] : *values) pushMsg(type, value);
    refreshNoticeIcon();
}

void CommonNoticeNode::onRemoveMsgCbk(const int* type) {
    if (!type) return;
    removeMsg(*type);
    refreshNoticeIcon();
}

void CommonNoticeNode::onNoticeClick(Node* icon) {
    const auto listed = std::ranges::find(messages, icon->tag, &Message::type);
    if (listed == messages.end()) return;
    // A copy, since removeMsg() erases the entry that was found.
    const Message message = *listed;
    // The message is gone whichever button of the box is pressed. The tapped icon goes too with
    // the refresh, so it must not be used below.
    removeMsg(message.type);
    refreshNoticeIcon();

    const Meaning* const meaning = meaningOf(message.type);
    if (!meaning) return;
    auto* const box = QzMessageBox::create(QzMessageBox::okAndCancel,
                                           getLocalString("dialog_notice_title"),
                                           explanation(*meaning, message.value),
                                           {this, [type = message.type](auto*) { onViewMsgClick(type); }});
    box->setMsgAlignment(Align::centre);
    box->setOKBtnText(getLocalString("dialog_notice_ok"));
    box->setCancelBtnText(getLocalString("dialog_notice_cancel"));
    box->showMessageBox();
}

void CommonNoticeNode::onViewMsgClick(int type) {
    // The gifts may be used up by the time he presses OK, and then there is nothing to open.
    if (type == SysMsg::giftsWaiting && !giftsLeft()) return;
    // Not null, since the box is opened only for a type that has a meaning.
    const Meaning& meaning = *meaningOf(type);
    Node* const panel =
        SubLayerManager::getInstance()->showSubLayerByTag(meaning.panel, ShowSubLayerType::fresh);
    if (meaning.page) RoutedPanel::turnTo(panel, *meaning.page);
}

void CommonNoticeNode::pushMsg(int type, int value) {
    if (!hasSysMsgIcon(type)) return;
    const auto listed = std::ranges::find(messages, type, &Message::type);
    // A repeated type takes the new value but keeps its place in the row.
    if (listed == messages.end()) messages.push_back({type, value});
    else listed->value = value;
}

void CommonNoticeNode::removeMsg(int type) {
    const bool wasListed =
        std::erase_if(messages, [type](const Message& message) { return message.type == type; });
    // The server is told only about a message that was listed, and only for types up to this one.
    if (wasListed && type <= int(SysMsg::rechargedToday)) {
        const Unasked receipt;
        OnlineManager::sharedManager()->userSetReadSysMsg(type);
    }
    // Done even if the type was not listed, or a stored value would bring the icon back with the
    // next node.
    Settings::setInt(settingsKeyOf(type), 0);
    Settings::flush();
}

void CommonNoticeNode::refreshNoticeIcon() {
    constexpr int mostIcons = 3;
    constexpr float spacing = 80;

    removeAllChildren();
    int count = 0;
    for (const Message& message : messages) {
        // A message for the locked arena stays in the list without using up one of the three
        // places. A refresh after the unlocking shows it.
        if (message.type == SysMsg::arenaChallenged && SubLayerManager::isLocked(MenuTag::arena)) continue;
        addIcon(message.type, {count * spacing, 0});
        if (++count == mostIcons) break;
    }
    // The width reaches from the first icon's position to the last one's: 160 for three icons, 0
    // for one or none.
    setContentSize({std::max(count - 1, 0) * spacing, 1});
}

void CommonNoticeNode::addIcon(int type, Point position) {
    // Ring and icon both carry the type as their tag; onNoticeClick() finds the message by the
    // icon's.
    Sprite* const ring = addChild(Sprite::create("public/notice_btn_effect.png"), 1, type);
    ring->position = position;
    ring->runAction(CRUtils::createPulse());

    const bool isFight = type == SysMsg::escortRobbed || type == SysMsg::arenaChallenged;
    constexpr int behindPanels = Priority::routedPanel + 1;
    QzButton* const icon = addChild(QzButton::create("public/notice_bg.png", behindPanels), 2, type);
    icon->position = position;
    icon->setImage(isFight ? "public/battle_notice.png" : "public/common_notice.png");
    icon->onTouchEnd = {this, &CommonNoticeNode::onNoticeClick};
}
